// Where the lines of a text component stand.
#include "qor/label/text_log.h"
#include "qor/label/ui_text.h"
#include "qor/label/whole_pixels.h"
#include "qor/text/ui_text_layer.h"

namespace KIVO::QOR {

int UIText::GetBaseLine() const {
    if (layout_ == nullptr) {
        TEXT_ERROR("%s layout is null.");
        return -1;
    }
    return CeilToInt(layout_->GetLineBaseLine(0)) != 0 ? GetBaseLine(0) : -1;
}

int UIText::GetBaseLine(uint32_t line) const {
    if (layout_ == nullptr) {
        return 0;
    }
    return SumOf(CeilToInt(layout_->GetLineBaseLine(line)), textLayer_->GetY());
}

void UIText::GetBoundingRect(uint32_t line, Rect& bounds) {
    if (layout_ == nullptr) {
        bounds = Rect(0, 0, 0, 0);
        return;
    }
    bounds = layout_->GetLineBounds(line);  // aligned in the layer already
    bounds.Move(static_cast<float>(GetCombinedPaddingLeft()),
                static_cast<float>(SumOf(GetPaddingTop(), textLayer_->GetY())));
}

}  // namespace KIVO::QOR
