/*
 * Measures text for a paint and moves it according to the paint's alignment. The measuring
 * functions pass the paint itself to MinikinUtils, so the current settings decide the result and
 * none of these functions changes them. The overloads of MeasureText lead to the one with a range,
 * and BreakText builds on the widths from GetAdvanceWidths. A wrong range is logged and gives -1,
 * which callers must tell apart from a real width or offset.
 */
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "base/text_utils.h"
#include "platform/minikin/Layout.h"
#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/text/minikin_utils.h"
#include "qorcoreui_adapter/text/text.h"

namespace KIVO::QOR {

namespace {

// Because `start` may not exceed `end`, testing `end` against the length covers both. In a text of
// 4 units, the empty range from 4 to 4 passes, but 5 to 5 does not.
bool IsRange(unsigned start, unsigned end, const std::u16string& text) {
    return start <= end && end <= text.length();
}

}  // namespace

// `x` is the place to which the text is aligned, and the result is its left edge. The centre flag
// is tested first and wins if ALIGN_RIGHT is set too.
float QORPaint::MoveByHorizontalAlign(float width, float x) const {
    if ((textAlignment_ & ALIGN_HORIZONTAL_CENTER) != 0) {
        return x - width * 0.5f;
    }
    return (textAlignment_ & ALIGN_RIGHT) != 0 ? x - width : x;
}

float QORPaint::MoveByVerticalAlign(float height, float y) const {
    if ((textAlignment_ & ALIGN_VERTICAL_CENTER) != 0) {
        return y - height * 0.5f;
    }
    return (textAlignment_ & ALIGN_BOTTOM) != 0 ? y - height : y;
}

float QORPaint::MeasureText(const std::wstring& text, bool rtl) const {
    return MeasureText(TextUtils::WstringToU16(text), rtl);
}

float QORPaint::MeasureText(const std::u16string& text, bool rtl) const {
    return MeasureText(text, 0, static_cast<unsigned>(text.length()), rtl);
}

float QORPaint::MeasureText(const std::u16string& text, unsigned start, unsigned end,
                            bool rtl) const {
    // This must come before the test for an empty range, or 5 to 5 in a text of 4 units would give
    // 0 and not -1.
    if (!IsRange(start, end, text)) {
        LogError("Index out of bounds.");
        return -1;
    }
    return start == end
               ? 0
               : MinikinUtils::MeasureText(*this, text, start, end, rtl, /*advances=*/nullptr);
}

float QORPaint::GetAdvanceWidths(const std::u16string& text, float* widths, bool rtl) const {
    if (text.empty()) {
        LogError("QORPaint : text length is 0");
        return -1;
    }
    return MinikinUtils::MeasureText(*this, text, 0, static_cast<unsigned>(text.length()), rtl,
                                     widths);
}

int QORPaint::BreakText(const std::u16string& text, bool forwards, float maxWidth, float* widths,
                        bool rtl) const {
    if (text.empty()) {
        return 0;
    }
    GetAdvanceWidths(text, widths, rtl);
    const int length = static_cast<int>(text.length());
    int fitting = 0;
    float sum = 0;
    for (int i = 0; i < length; ++i) {
        const float width = widths[forwards ? i : length - 1 - i];
        sum += width;
        // A negative limit stops at the first unit, so the result is 0.
        if (sum > maxWidth) {
            break;
        }
        // Units without a width belong to the character before them: from the end, they count only
        // together with it.
        if (forwards || width != 0) {
            fitting = i + 1;
        }
    }
    return fitting;
}

int QORPaint::MeasureOffsetForCursor(const std::u16string& text, unsigned start, unsigned end,
                                     bool rtl, unsigned offset, unsigned moveOption) const {
    if (!IsRange(start, end, text)) {
        LogError("MeasureOffsetForCursor Index out of bounds.");
        return -1;
    }
    return MinikinUtils::MeasureOffsetForCursor(*this, text, start, end, rtl, offset, moveOption);
}

int QORPaint::MeasureOffsetForAdvance(const std::u16string& text, unsigned start, unsigned end,
                                      bool rtl, float advance) const {
    if (!IsRange(start, end, text)) {
        LogError("MeasureOffsetForAdvance Index out of bounds.");
        return -1;
    }
    return MinikinUtils::MeasureOffsetForAdvance(*this, text, start, end, rtl, advance);
}

RectT<int> QORPaint::GetTextBounds(const std::u16string& text) const {
    const minikin::MinikinRect ink = MinikinUtils::DoLayout(*this, text).getBounds();
    // Rounding outwards keeps all ink inside the box: from -0.3 to 12.2 becomes -1 to 13, a width
    // of 14.
    const int left = TruncToInt(std::floor(ink.mLeft));
    const int top = TruncToInt(std::floor(ink.mTop));
    // The right and bottom edges have 64 bits so that the subtractions below cannot overflow
    // before SaturatedInt limits them.
    const int64_t right = TruncToInt(std::ceil(ink.mRight));
    const int64_t bottom = TruncToInt(std::ceil(ink.mBottom));
    return RectT<int>(left, top, SaturatedInt(right - left), SaturatedInt(bottom - top));
}

QORPaint::FontMetrics QORPaint::GetFontMetrics() const {
    return MinikinUtils::GetDefaultFontMetrics(*this);
}

void QORPaint::GetTextPath(const std::u16string& text, float x, float y, QORPath* path) const {
    Text::GetTextPath(*this, text, x, y, path);
}

}  // namespace KIVO::QOR
