#include "qor/text/rich/image_rich_style.h"

#include <algorithm>

#include "qor/element/element.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {
namespace {

/// Returns the position of the image's origin below the baseline. `bottom` is the lower edge of the
/// image, measured from its origin.
float GetOffsetY(uint8_t alignment, const QORPaint::FontMetrics& metrics, int64_t bottom) {
    switch (alignment) {
        case ImageRichStyle::ALIGN_CENTER:
            return (metrics.top + metrics.bottom) / 2 - static_cast<float>(bottom / 2);
        case ImageRichStyle::ALIGN_BASELINE:
            return -static_cast<float>(bottom);
        case ImageRichStyle::ALIGN_BOTTOM:
            return metrics.bottom - static_cast<float>(bottom);
        default:  // ALIGN_TOP
            return metrics.top;
    }
}

}  // namespace

ImageRichStyle::ImageRichStyle(Element* element, uint8_t alignment)
    : RichStyle(TypeID::IMAGE, AFFECT_METRICS | REPLACEMENT | REPLACE_DRAW),
      element_(element),
      alignment_(alignment) {}

void ImageRichStyle::ReplaceDraw(CanvasHolder& canvas, const QORPaint::FontMetrics& metrics,
                                 const QORPoint& point) const {
    if (!HasBounds()) {
        return;
    }
    const RectT<int> bounds = element_->GetBounds();
    const int64_t bottom = int64_t{bounds.y} + bounds.height;
    canvas.Save();
    canvas.Translate(point.x, point.y + GetOffsetY(alignment_, metrics, bottom));
    // CanvasHolder::DrawElement draws only while recording, so a printed page would lack the image.
    if (const std::shared_ptr<IElementRenderPlugin> plugin =
            element_->CreateElementRenderPlugin()) {
        plugin->DrawElement(canvas, element_.Get(), bounds.width, bounds.height);
    }
    canvas.Restore();
}

uint32_t ImageRichStyle::GetWidth() const {
    return HasBounds() ? std::max(element_->GetBounds().width, 0) : 0;
}

uint32_t ImageRichStyle::GetHeight() const {
    return HasBounds() ? std::max(element_->GetBounds().height, 0) : 0;
}

bool ImageRichStyle::HasBounds() const {
    return element_ && element_->GetBounds() != Element::DEFAULT_BOUNDS_RECT;
}

}  // namespace KIVO::QOR
