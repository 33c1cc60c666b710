#include "qorcoreui_adapter/text/minikin_utils.h"

#include "gmock/gmock.h"
#include "platform/minikin/GraphemeBreak.h"
#include "testing/box_paint.h"

namespace KIVO::QOR {
namespace {

using minikin::GraphemeBreak;
using Testing::MakeBoxPaint;  // each A is 50 pixels wide

TEST(MinikinUtils, MeasureTextWritesAdvancesOfRange) {
    const QORPaint paint = MakeBoxPaint();
    float advances[] = {-1, -1, -1};
    EXPECT_EQ(
        MinikinUtils::MeasureText(paint, u"AAAA", /*start=*/1, /*end=*/3, /*rtl=*/false, advances),
        100);
    EXPECT_THAT(advances, testing::ElementsAre(50, 50, -1));
}

TEST(MinikinUtils, MeasureTextWritesNothingForEmptyOrInvalidRange) {
    const QORPaint paint = MakeBoxPaint();
    float untouched = -1;
    EXPECT_EQ(MinikinUtils::MeasureText(paint, u"AAAA", /*start=*/2, /*end=*/2, /*rtl=*/false,
                                        &untouched),
              0);
    EXPECT_EQ(MinikinUtils::MeasureText(paint, /*buf=*/nullptr, /*length=*/4, /*start=*/0,
                                        /*end=*/1, /*rtl=*/false, &untouched),
              -1);
    EXPECT_EQ(MinikinUtils::MeasureText(paint, u"AAAA", /*start=*/3, /*end=*/5, /*rtl=*/false,
                                        &untouched),
              -1);
    EXPECT_EQ(untouched, -1);
}

TEST(MinikinUtils, MeasureTextAppliesSpacingButNoHyphens) {
    QORPaint paint = MakeBoxPaint();
    paint.SetScaleX(2);
    paint.SetLetterSpacing(0.125f);
    // These would add a hyphen at both ends.
    paint.SetStartHyphenEdit(1);
    paint.SetEndHyphenEdit(2);

    // Each letter has twice its width, and twice the letter spacing of 0.125 * 100 pixels.
    EXPECT_EQ(MinikinUtils::MeasureText(paint, u"AA", /*start=*/0, /*end=*/2, /*rtl=*/false,
                                        /*advances=*/nullptr),
              2 * (100 + 25));
}

TEST(MinikinUtils, MeasuresAdvanceForOffsetInTextOfEachStringType) {
    const QORPaint paint = MakeBoxPaint();
    EXPECT_EQ(MinikinUtils::MeasureAdvanceForOffset(paint, std::string("AAAA"), /*start=*/1,
                                                    /*end=*/4, /*rtl=*/false, /*offset=*/3),
              100);
    EXPECT_EQ(MinikinUtils::MeasureAdvanceForOffset(paint, std::wstring(L"AAAA"), /*start=*/1,
                                                    /*end=*/4, /*rtl=*/false, /*offset=*/3),
              100);
}

TEST(MinikinUtils, FindsOffsetNearestToAdvance) {
    const QORPaint paint = MakeBoxPaint();
    // From offset 1, offset 2 is at 50 and offset 3 at 100, which is nearer to 80.
    EXPECT_EQ(MinikinUtils::MeasureOffsetForAdvance(paint, u"AAAA", /*start=*/1, /*end=*/4,
                                                    /*rtl=*/false, /*advance=*/80),
              3);
}

TEST(MinikinUtils, CursorSkipsLetterWithItsAccent) {
    const QORPaint paint = MakeBoxPaint();
    // The second A has an accent, so it takes the units from 1 to 3.
    EXPECT_EQ(
        MinikinUtils::MeasureOffsetForCursor(paint, u"AA\u0301A", /*start=*/0, /*end=*/4,
                                             /*rtl=*/false, /*offset=*/1, GraphemeBreak::AFTER),
        3);
    EXPECT_EQ(
        MinikinUtils::MeasureOffsetForCursor(paint, u"AA\u0301A", /*start=*/0, /*end=*/4,
                                             /*rtl=*/false, /*offset=*/3, GraphemeBreak::BEFORE),
        1);
}

/// Calls each function that logs its errors, with `text` and a length of 2. Expects that it returns
/// -1. Returns the log.
std::string LogOfFailures(const uint16_t* text, unsigned start, unsigned end) {
    const QORPaint paint;
    constexpr unsigned LENGTH = 2;
    testing::internal::CaptureStdout();
    EXPECT_EQ(MinikinUtils::MeasureAdvanceForOffset(paint, text, LENGTH, start, end, /*rtl=*/false,
                                                    /*offset=*/0),
              -1);
    EXPECT_EQ(MinikinUtils::MeasureOffsetForAdvance(paint, text, LENGTH, start, end, /*rtl=*/false,
                                                    /*advance=*/0),
              -1);
    EXPECT_EQ(MinikinUtils::MeasureOffsetForCursor(paint, text, LENGTH, start, end, /*rtl=*/false,
                                                   /*offset=*/0, GraphemeBreak::AFTER),
              -1);
    return testing::internal::GetCapturedStdout();
}

TEST(MinikinUtils, NullTextIsLogged) {
    const std::string log = LogOfFailures(/*text=*/nullptr, /*start=*/0, /*end=*/1);
    for (const char* error :
         {"MeasureAdvanceForOffset Failed to measure advance because of buf is null.",
          "MeasureOffsetForAdvance Failed to measure offset because of buf is null.",
          "MeasureOffsetForCursor Failed to measure cursor offset because of buf is null."}) {
        EXPECT_THAT(log, testing::HasSubstr(error));
    }
}

TEST(MinikinUtils, InvalidRangeIsLogged) {
    const uint16_t text[] = {'a', 'b'};
    for (const std::string& log : {LogOfFailures(text, /*start=*/2, /*end=*/1),
                                   LogOfFailures(text, /*start=*/0, /*end=*/3)}) {
        for (const char* error : {"MeasureAdvanceForOffset Index out of bounds.",
                                  "MeasureOffsetForAdvance Index out of bounds.",
                                  "MeasureOffsetForCursor Index out of bounds."}) {
            EXPECT_THAT(log, testing::HasSubstr(error));
        }
    }
}

TEST(MinikinUtils, MetricsAreThoseOfThePaintsFont) {
    const QORPaint paint = MakeBoxPaint();
    const QORPaint::FontMetrics metrics = MinikinUtils::GetDefaultFontMetrics(paint);
    // The font is 0.8 em high above the baseline and 0.2 em below it. The text size is 100.
    EXPECT_NEAR(metrics.ascent, -80, 0.01f);
    EXPECT_NEAR(metrics.descent, 20, 0.01f);
}

TEST(MinikinUtils, FontWithoutTypefacesMeasuresZero) {
    const Font emptyFont;
    QORPaint paint = MakeBoxPaint();
    paint.SetFont(&emptyFont);
    SkFontMetrics unused;
    EXPECT_FALSE(MinikinUtils::GetSkFontMetrics(paint, unused));
    EXPECT_EQ(MinikinUtils::GetDefaultFontMetrics(paint).ascent, 0);
    EXPECT_EQ(MinikinUtils::MeasureText(paint, u"AAAA", /*start=*/0, /*end=*/4, /*rtl=*/false,
                                        /*advances=*/nullptr),
              0);
}

}  // namespace
}  // namespace KIVO::QOR
