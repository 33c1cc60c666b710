#pragma once

#include <cstdint>
#include <string>

#include "qor/layout/ui_directional_layout.h"

namespace KIVO::QOR {

/// The strip that holds the pages of a page slider.
class UIPageSliderDirectionalLayout : public UIDirectionalLayout {
    QOR_TYPE(UIPageSliderDirectionalLayout, UIDirectionalLayout)

public:
    UIPageSliderDirectionalLayout();

    std::string GetClassName() const override { return "UIPageSliderDirectionalLayout"; }

    /// Measures all pages, also the hidden ones, with these very specs. Raises the two sizes to
    /// those of the largest, and to the strip's own minimum.
    void OnMeasureMaxWidthAndHeight(uint32_t widthSpec, uint32_t heightSpec, int& maxWidth,
                                    int& maxHeight) {
        MeasureLargestPage(*this, widthSpec, heightSpec, maxWidth, maxHeight);
    }
    /// For any layout that serves as such a strip.
    static void MeasureLargestPage(UIDirectionalLayout& strip, uint32_t widthSpec,
                                   uint32_t heightSpec, int& maxWidth, int& maxHeight);
};

}  // namespace KIVO::QOR
