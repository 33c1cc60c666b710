#pragma once

#include <cstdint>

#include "base/shared_data_pointer.h"
#include "qor/text/rich/rich_style.h"
#include "qor/text/rich/rich_style_capabilities.h"

namespace KIVO::QOR {

class Element;

/// Shows an element in place of its characters, at the size of the element's bounds. If the element
/// has no bounds yet or was destroyed, the image has no size and draws nothing.
class ImageRichStyle : public RichStyle,
                       public ReplaceMentCapability,
                       public ReplaceDrawCapability {
public:
    /// The caller still owns the element. `alignment` is an ImageAlign.
    explicit ImageRichStyle(Element* element, uint8_t alignment = ALIGN_BOTTOM);

    void ReplaceDraw(CanvasHolder& canvas, const QORPaint::FontMetrics& metrics,
                     const QORPoint& point) const override;
    uint32_t GetWidth() const override;
    uint32_t GetHeight() const override;
    uint8_t GetImageAlign() const override { return alignment_; }
    Element* GetElement() const { return element_.Get(); }

private:
    bool HasBounds() const;

    SharedDataPointer<Element> element_;
    uint8_t alignment_;
};

}  // namespace KIVO::QOR
