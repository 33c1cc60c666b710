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

/// Where a QORPaint becomes minikin's input: measures text, lays it out and finds places in it.
///
/// Text is UTF-16 in `buf`, `length` units long; a range [start, end) lies within it. All of the
/// text shapes the range. `rtl` is the direction of paragraphs whose text does not tell one.
/// Measuring ignores the paint's direction and hyphen edits.
class MinikinUtils {
public:
    static minikin::MinikinPaint PrepareMinikinPaint(const QORPaint& paint);

    /// The advance of the range; `advances`, when not null, receives one for each of its units. -1,
    /// without a log line, for a null text or a range that is not one of the text.
    static float MeasureText(const QORPaint& paint, const uint16_t* buf, unsigned length,
                             unsigned start, unsigned end, bool rtl, float* advances);
    static float MeasureText(const QORPaint& paint, const std::u16string& text, unsigned start,
                             unsigned end, bool rtl, float* advances);

    static minikin::Layout DoLayout(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                    minikin::Bidi bidi, minikin::StartHyphenEdit startHyphen,
                                    minikin::EndHyphenEdit endHyphen);
    /// In the paint's direction, without hyphen edits.
    static minikin::Layout DoLayout(const QORPaint& paint, const std::u16string& text);

    // The operations below log and return -1 for a null text or a range that is not one of the
    // text.

    /// The advance from `start` to `offset`.
    static float MeasureAdvanceForOffset(const QORPaint& paint, const uint16_t* buf,
                                         unsigned length, unsigned start, unsigned end, bool rtl,
                                         unsigned offset);
    static float MeasureAdvanceForOffset(const QORPaint& paint, const std::string& text,
                                         unsigned start, unsigned end, bool rtl, unsigned offset);
    static float MeasureAdvanceForOffset(const QORPaint& paint, const std::wstring& text,
                                         unsigned start, unsigned end, bool rtl, unsigned offset);

    /// The offset whose advance from `start` is nearest to `advance`.
    static int MeasureOffsetForAdvance(const QORPaint& paint, const uint16_t* buf, int length,
                                       unsigned start, unsigned end, bool rtl, float advance);
    static int MeasureOffsetForAdvance(const QORPaint& paint, const std::u16string& text,
                                       unsigned start, unsigned end, bool rtl, float advance);

    /// The next place for a cursor; `moveOpt` is minikin's GraphemeBreak::MoveOpt.
    static int MeasureOffsetForCursor(const QORPaint& paint, const uint16_t* buf, unsigned length,
                                      unsigned start, unsigned end, bool rtl, unsigned offset,
                                      unsigned moveOpt);
    static int MeasureOffsetForCursor(const QORPaint& paint, const std::u16string& text,
                                      unsigned start, unsigned end, bool rtl, unsigned offset,
                                      unsigned moveOpt);

    /// False, and `metrics` unchanged, when the paint's font has no fonts behind it.
    static bool GetSkFontMetrics(const QORPaint& paint, SkFontMetrics& metrics);
    /// All zero when the paint's font has no fonts behind it.
    static QORPaint::FontMetrics GetDefaultFontMetrics(const QORPaint& paint);

    /// Sets up `skFont` to draw with `font`, which may be null.
    static void PopulateSkFont(SkFont& skFont, const minikin::MinikinFont* font,
                               minikin::FontFakery fakery);
};

}  // namespace KIVO::QOR
