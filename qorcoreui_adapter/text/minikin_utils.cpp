/*
 * Turns a QORPaint and UTF-16 text into calls to Minikin. The overloads for strings convert their
 * text and end in those that take a pointer and a length. Finding an advance, an offset or a
 * cursor position takes two steps: GetAdvances checks the range and fills an array with one
 * advance per unit, then a Minikin function works on that array. Font metrics take another path,
 * through an SkFont set up with the collection's base font. Nothing is kept here between calls.
 */
#include "qorcoreui_adapter/text/minikin_utils.h"

#include <algorithm>
#include <cstring>
#include <vector>

#include "base/logger.h"
#include "base/text_utils.h"
#include "platform/font/qor_minikin_font.h"
#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Layout.h"
#include "platform/minikin/Measurement.h"

namespace KIVO::QOR {
namespace {

// Borrows the string's memory, so the pointer is valid only while `text` lives and is not changed.
// The cast keeps the units as they are, since both types have 16 bits.
const uint16_t* Units(const std::u16string& text) {
    return reinterpret_cast<const uint16_t*>(text.data());
}

// Counts UTF-16 units, not characters: an emoji stored as a surrogate pair counts as 2.
unsigned Length(const std::u16string& text) {
    return static_cast<unsigned>(text.length());
}

// Empty ranges are valid, even at the end of the text. With length 5, the range 5 to 5 passes and
// 3 to 6 fails. A true result also means that `end - start` can't wrap around.
bool IsRange(unsigned start, unsigned end, unsigned length) {
    return start <= end && end <= length;
}

/// Writes an advance for each unit of the range to `advances`. Returns false if `buf` does not
/// contain the range, and logs an error that names the function `caller`.
bool GetAdvances(const char* caller, const QORPaint& paint, const uint16_t* buf, unsigned length,
                 unsigned start, unsigned end, bool rtl, std::vector<float>& advances) {
    if (!IsRange(start, end, length)) {
        LogError("%s Index out of bounds.", caller);
        return false;
    }
    // Element 0 belongs to the unit at `start`, not to the first unit of `buf`.
    advances.resize(end - start);
    // The result needs no check: the range was tested above, and the callers have already turned
    // away a null `buf`.
    MinikinUtils::MeasureText(paint, buf, length, start, end, rtl, advances.data());
    return true;
}

}  // namespace

// The direction and the hyphen edits are not part of the result. They go to minikin::Layout as
// separate arguments.
minikin::MinikinPaint MinikinUtils::PrepareMinikinPaint(const QORPaint& paint) {
    const Font& font = paint.GetFont();
    minikin::MinikinPaint result(font.GetFontCollection());
    result.size = static_cast<float>(paint.GetTextSize());
    result.scaleX = paint.GetScaleX();
    result.skewX = paint.GetSkewX();
    result.letterSpacing = paint.GetLetterSpacing();
    result.wordSpacing = paint.GetWordSpacing();
    result.localeListId = paint.GetLocaleListId();
    result.fontStyle = font.GetStyle();
    result.familyVariant = static_cast<minikin::FamilyVariant>(paint.GetFamilyVariant());
    result.fontFeatureSettings = paint.GetFontFeatureSettings();
    return result;
}

float MinikinUtils::MeasureText(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                unsigned start, unsigned end, bool rtl, float* advances) {
    if (!buf || !IsRange(start, end, length)) {
        return -1;
    }
    // The piece spans the whole text and the range selects a part of it, so `start` and `end`
    // count from the beginning of `buf`.
    return minikin::Layout::measureText(
        minikin::U16StringPiece(buf, length), minikin::Range(start, end),
        rtl ? minikin::Bidi::DEFAULT_RTL : minikin::Bidi::DEFAULT_LTR, PrepareMinikinPaint(paint),
        minikin::StartHyphenEdit::NO_EDIT, minikin::EndHyphenEdit::NO_EDIT, advances);
}

float MinikinUtils::MeasureText(const QORPaint& paint, const std::u16string& text, unsigned start,
                                unsigned end, bool rtl, float* advances) {
    return MeasureText(paint, Units(text), Length(text), start, end, rtl, advances);
}

// Checks nothing itself: `buf` must hold `length` units.
minikin::Layout MinikinUtils::DoLayout(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                       minikin::Bidi bidi, minikin::StartHyphenEdit startHyphen,
                                       minikin::EndHyphenEdit endHyphen) {
    return minikin::Layout(minikin::U16StringPiece(buf, length), minikin::Range(0, length), bidi,
                           PrepareMinikinPaint(paint), startHyphen, endHyphen);
}

minikin::Layout MinikinUtils::DoLayout(const QORPaint& paint, const std::u16string& text) {
    // The cast works only while the paint's flags have the same numbers as minikin::Bidi.
    return DoLayout(paint, Units(text), Length(text),
                    static_cast<minikin::Bidi>(paint.GetBidiFlags()),
                    minikin::StartHyphenEdit::NO_EDIT, minikin::EndHyphenEdit::NO_EDIT);
}

float MinikinUtils::MeasureAdvanceForOffset(const QORPaint& paint, const uint16_t* buf,
                                            unsigned length, unsigned start, unsigned end, bool rtl,
                                            unsigned offset) {
    if (!buf) {
        LogError("%s Failed to measure advance because of buf is null.", __func__);
        return -1;
    }
    std::vector<float> advances;
    if (!GetAdvances(__func__, paint, buf, length, start, end, rtl, advances)) {
        return -1;
    }
    // `offset` counts from the beginning of `buf`, as `start` does. If the range starts at 2 with
    // the advances 5, 6 and 7 for separate letters, offset 4 gives 5 + 6 = 11.
    return minikin::getRunAdvance(advances.data(), buf, start, end - start, offset);
}

float MinikinUtils::MeasureAdvanceForOffset(const QORPaint& paint, const std::string& text,
                                            unsigned start, unsigned end, bool rtl,
                                            unsigned offset) {
    // ASCIIToUtf16 stops at the first zero, so the length has to end there too.
    return MeasureAdvanceForOffset(paint, TextUtils::ASCIIToUtf16(text.c_str()).get(),
                                   static_cast<unsigned>(std::strlen(text.c_str())), start, end,
                                   rtl, offset);
}

float MinikinUtils::MeasureAdvanceForOffset(const QORPaint& paint, const std::wstring& text,
                                            unsigned start, unsigned end, bool rtl,
                                            unsigned offset) {
    // The converted text is a temporary, which lives until the end of this statement. That is long
    // enough for the call, but the pointer must not be kept.
    return MeasureAdvanceForOffset(paint, TextUtils::WstringToUtf16(text).get(),
                                   static_cast<unsigned>(text.length()), start, end, rtl, offset);
}

int MinikinUtils::MeasureOffsetForAdvance(const QORPaint& paint, const uint16_t* buf, int length,
                                          unsigned start, unsigned end, bool rtl, float advance) {
    if (!buf) {
        LogError("%s Failed to measure offset because of buf is null.", __func__);
        return -1;
    }
    std::vector<float> advances;
    // A negative length counts as 0, so only the range 0 to 0 passes. Without this, -1 would turn
    // into the largest unsigned number, and the check would accept ranges far beyond the text.
    if (!GetAdvances(__func__, paint, buf, static_cast<unsigned>(std::max(length, 0)), start, end,
                     rtl, advances)) {
        return -1;
    }
    // The result counts from the beginning of `buf`. If the range starts at 2 with three separate
    // letters of advance 10, an `advance` of 14 is nearer to 10 than to 20 and gives offset 3.
    return static_cast<int>(
        minikin::getOffsetForAdvance(advances.data(), buf, start, end - start, advance));
}

int MinikinUtils::MeasureOffsetForAdvance(const QORPaint& paint, const std::u16string& text,
                                          unsigned start, unsigned end, bool rtl, float advance) {
    return MeasureOffsetForAdvance(paint, Units(text), static_cast<int>(text.length()), start, end,
                                   rtl, advance);
}

int MinikinUtils::MeasureOffsetForCursor(const QORPaint& paint, const uint16_t* buf,
                                         unsigned length, unsigned start, unsigned end, bool rtl,
                                         unsigned offset, unsigned moveOpt) {
    if (!buf) {
        LogError("%s Failed to measure cursor offset because of buf is null.", __func__);
        return -1;
    }
    std::vector<float> advances;
    if (!GetAdvances(__func__, paint, buf, length, start, end, rtl, advances)) {
        return -1;
    }
    // The advances show Minikin where the font has joined units, which the characters alone can't
    // tell. With the option AT, Minikin returns the largest size_t if `offset` is inside a
    // grapheme. The cast makes that -1, the same value as for an error, but nothing is logged.
    return static_cast<int>(minikin::GraphemeBreak::getTextRunCursor(
        advances.data(), buf, start, end - start, offset,
        static_cast<minikin::GraphemeBreak::MoveOpt>(moveOpt)));
}

int MinikinUtils::MeasureOffsetForCursor(const QORPaint& paint, const std::u16string& text,
                                         unsigned start, unsigned end, bool rtl, unsigned offset,
                                         unsigned moveOpt) {
    return MeasureOffsetForCursor(paint, Units(text), Length(text), start, end, rtl, offset,
                                  moveOpt);
}

bool MinikinUtils::GetSkFontMetrics(const QORPaint& paint, SkFontMetrics& metrics) {
    const Font& font = paint.GetFont();
    if (!font.GetFontCollection()) {
        return false;
    }
    // Metrics depend on the base font for this style alone, not on fallback fonts that some
    // letters of a text may need.
    const minikin::FakedFont base = font.GetFontCollection()->baseFontFaked(font.GetStyle());
    if (!base.font) {
        return false;
    }
    SkFont skFont(/*typeface=*/nullptr, static_cast<float>(paint.GetTextSize()));
    skFont.setEdging(SkFont::Edging::kAlias);
    // Has to come before getMetrics, because `skFont` was created without a typeface.
    PopulateSkFont(skFont, base.font->typeface().get(), base.fakery);
    skFont.getMetrics(&metrics);
    return true;
}

QORPaint::FontMetrics MinikinUtils::GetDefaultFontMetrics(const QORPaint& paint) {
    SkFontMetrics metrics;
    if (!GetSkFontMetrics(paint, metrics)) {
        return {};
    }
    return {metrics.fTop, metrics.fBottom, metrics.fAscent, metrics.fDescent, metrics.fLeading};
}

// GetSkFontMetrics uses this too, so text drawn through it has the typeface and fakery that were
// measured.
void MinikinUtils::PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                                  minikin::FontFakery fakery) {
    QORMinikinFont::PopulateSkFont(skFont, font, fakery);
}

}  // namespace KIVO::QOR
