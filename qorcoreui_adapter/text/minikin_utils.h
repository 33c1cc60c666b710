#pragma once

#include <cstdint>
#include <string>

#include "include/core/SkFont.h"
#include "include/core/SkFontMetrics.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace minikin {
class FontFakery;
class Layout;
class MinikinFont;
enum class Bidi : uint8_t;
enum class EndHyphenEdit : uint8_t;
enum class StartHyphenEdit : uint8_t;
struct MinikinPaint;
}  // namespace minikin

namespace KIVO::QOR {

/// Measures text, finds offsets in it and lays it out. Minikin does the work; these functions pass
/// it the font and the other values of a QORPaint.
///
/// The text is UTF-16: the `length` units of `buf`. The functions that measure look at the range
/// [start, end). The letters around it count only where they change how those of the range are
/// joined. `rtl` is the direction of a text in which no letter has a direction. Measuring ignores
/// the paint's direction and its hyphen edits, the hyphens at the ends of a line.
class MinikinUtils {
public:
    static minikin::MinikinPaint PrepareMinikinPaint(const QORPaint& paint);

    /// Returns the advance of the range. `advances` receives one for each unit of the range, if it
    /// is not null. Returns -1, and logs nothing, if the text is null or does not contain the
    /// range.
    static float MeasureText(const QORPaint& paint, const uint16_t* buf, unsigned length,
                             unsigned start, unsigned end, bool rtl, float* advances);
    static float MeasureText(const QORPaint& paint, const std::u16string& text, unsigned start,
                             unsigned end, bool rtl, float* advances);

    static minikin::Layout DoLayout(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                    minikin::Bidi bidi, minikin::StartHyphenEdit startHyphen,
                                    minikin::EndHyphenEdit endHyphen);
    /// Lays out the text in the paint's direction, without hyphen edits.
    static minikin::Layout DoLayout(const QORPaint& paint, const std::u16string& text);

    // The functions whose names begin with MeasureAdvance and MeasureOffset log an error and return
    // -1 if the text is null or does not contain the range.

    /// Returns the advance from `start` to `offset`.
    static float MeasureAdvanceForOffset(const QORPaint& paint, const uint16_t* buf,
                                         unsigned length, unsigned start, unsigned end, bool rtl,
                                         unsigned offset);
    static float MeasureAdvanceForOffset(const QORPaint& paint, const std::string& text,
                                         unsigned start, unsigned end, bool rtl, unsigned offset);
    static float MeasureAdvanceForOffset(const QORPaint& paint, const std::wstring& text,
                                         unsigned start, unsigned end, bool rtl, unsigned offset);

    /// Returns the offset whose advance from `start` is nearest to `advance`.
    static int MeasureOffsetForAdvance(const QORPaint& paint, const uint16_t* buf, int length,
                                       unsigned start, unsigned end, bool rtl, float advance);
    static int MeasureOffsetForAdvance(const QORPaint& paint, const std::u16string& text,
                                       unsigned start, unsigned end, bool rtl, float advance);

    /// Returns the cursor position after, before or at `offset`. `moveOpt` says which: it is a
    /// minikin::GraphemeBreak::MoveOpt.
    static int MeasureOffsetForCursor(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                      unsigned start, unsigned end, bool rtl, unsigned offset,
                                      unsigned moveOpt);
    static int MeasureOffsetForCursor(const QORPaint& paint, const std::u16string& text,
                                      unsigned start, unsigned end, bool rtl, unsigned offset,
                                      unsigned moveOpt);

    /// Writes the metrics of the paint's font to `metrics`. Returns false and writes nothing if
    /// that font has no typefaces.
    static bool GetSkFontMetrics(const QORPaint& paint, SkFontMetrics& metrics);
    /// Returns the metrics of the paint's font. All are 0 if that font has no typefaces.
    static QORPaint::FontMetrics GetDefaultFontMetrics(const QORPaint& paint);

    /// Makes `skFont` draw with the typeface of `font`, with fake bold or italic if `fakery` asks
    /// for it. If `font` is null, Skia's default typeface is used.
    static void PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                               minikin::FontFakery fakery);
};

}  // namespace KIVO::QOR
