#include "qor/layout/ui_page_slider_directional_layout.h"

#include <algorithm>

namespace KIVO::QOR {

UIPageSliderDirectionalLayout::UIPageSliderDirectionalLayout() {
    SetClassName("UIPageSliderDirectionalLayout");
}

void UIPageSliderDirectionalLayout::OnMeasureMaxWidthAndHeight(uint32_t widthSpec,
                                                               uint32_t heightSpec, int& maxWidth,
                                                               int& maxHeight) {
    const SharedDataPointer<UIComponent> self(this);
    ForEachVirtualChild([&](UIComponent& page) { page.Measure(widthSpec, heightSpec); });
    if (!self) {
        return;
    }
    ForEachVirtualChild([&](const UIComponent& page) {
        maxWidth = std::max(maxWidth, page.GetMeasuredWidth());
        maxHeight = std::max(maxHeight, page.GetMeasuredHeight());
    });
    maxWidth = std::max(maxWidth, GetSuggestedMinimumWidth());
    maxHeight = std::max(maxHeight, GetSuggestedMinimumHeight());
}

}  // namespace KIVO::QOR
