#pragma once

#include <cstdint>
#include <string>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

/// The layout inside a page slider that holds the pages.
class UIPageSliderDirectionalLayout : public UIDirectionalLayout {
    QOR_TYPE(UIPageSliderDirectionalLayout, UIDirectionalLayout)

public:
    UIPageSliderDirectionalLayout();

    std::string GetClassName() const override { return "UIPageSliderDirectionalLayout"; }

    /// Measures all pages with these specs, even hidden ones. Raises `maxWidth` and `maxHeight` to
    /// the greatest width and height of a page, and to the suggested minimum of this layout.
    void OnMeasureMaxWidthAndHeight(uint32_t widthSpec, uint32_t heightSpec, int& maxWidth,
                                    int& maxHeight) {
        MeasureLargestPage(*this, widthSpec, heightSpec, maxWidth, maxHeight);
    }
    /// Like OnMeasureMaxWidthAndHeight, but for any directional layout that holds pages.
    static void MeasureLargestPage(UIDirectionalLayout& layout, uint32_t widthSpec,
                                   uint32_t heightSpec, int& maxWidth, int& maxHeight);
};

}  // namespace KIVO::QOR
