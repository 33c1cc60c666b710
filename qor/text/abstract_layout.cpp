/*
 * Holds the text, paint and limits that a layout works on, taken from a text layer.
 */
#include "qor/text/abstract_layout.h"

#include "qor/text/rich/rich_text.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

void AbstractLayout::SetTextLayer(UITextLayer* layer) {
    textLayer_ = layer;
    if (layer == nullptr) {
        return;
    }
    richText_ = layer->GetRichText();
    // Points into the layer and makes no copy.
    text_ = &layer->GetPlainText();
    paint_ = layer->GetPaint();
    widthLimit_ = layer->GetWidthLimit();
    strategies_ = layer->GetStrategies();
}

void AbstractLayout::SetRichText(const RichText* richText) {
    richText_ = richText;
}

const std::u16string* AbstractLayout::GetText() const {
    // Rich text takes precedence over plain text.
    return richText_ ? &richText_->GetText() : text_;
}

bool AbstractLayout::CheckValidityOfInputData() const {
    // A limit of 0.5 is rejected, while 0, negative limits and 1 pass.
    return paint_ != nullptr && GetText() != nullptr && !(widthLimit_ > 0 && widthLimit_ < 1);
}

}  // namespace KIVO::QOR
