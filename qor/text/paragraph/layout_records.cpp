#include "qor/text/paragraph/layout_records.h"

namespace KIVO::QOR {

HorizontalAlignment ToHorizontalAlignment(uint32_t flags) {
    constexpr uint32_t RELATIVE = 0x200;  // makes start and end of left and right
    constexpr uint32_t HORIZONTAL =
        RELATIVE | QORPaint::ALIGN_LEFT | QORPaint::ALIGN_HORIZONTAL_CENTER | QORPaint::ALIGN_RIGHT;
    switch (flags & HORIZONTAL) {
        case QORPaint::ALIGN_LEFT:
            return HorizontalAlignment::LEFT;
        case QORPaint::ALIGN_HORIZONTAL_CENTER:
            return HorizontalAlignment::CENTER;
        case QORPaint::ALIGN_RIGHT:
            return HorizontalAlignment::RIGHT;
        case RELATIVE | QORPaint::ALIGN_RIGHT:
            return HorizontalAlignment::END;
        default:
            return HorizontalAlignment::START;
    }
}

}  // namespace KIVO::QOR
