#include "qor/layout/ui_page_slider_directional_layout.h"

#include <algorithm>

namespace KIVO::QOR {

UIPageSliderDirectionalLayout::UIPageSliderDirectionalLayout() {
    SetClassName("UIPageSliderDirectionalLayout");
}

void UIPageSliderDirectionalLayout::MeasureLargestPage(UIDirectionalLayout& layout,
                                                       uint32_t widthSpec, uint32_t heightSpec,
                                                       int& maxWidth, int& maxHeight) {
    layout.ForEachVirtualChild([&](UIComponent& page) { page.Measure(widthSpec, heightSpec); });
    // Measuring a page can call the host, which may change the others. So read the sizes only now.
    layout.ForEachVirtualChild([&](const UIComponent& page) {
        maxWidth = std::max(maxWidth, page.GetMeasuredWidth());
        maxHeight = std::max(maxHeight, page.GetMeasuredHeight());
    });
    maxWidth = std::max(maxWidth, layout.GetSuggestedMinimumWidth());
    maxHeight = std::max(maxHeight, layout.GetSuggestedMinimumHeight());
}

}  // namespace KIVO::QOR
