#include "qor/text/lines/line_breaker.h"

#include "gmock/gmock.h"
#include "qor/text/lines/measured_text.h"
#include "qor/text/lines/test_cells.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using namespace Testing;
using ::testing::HasSubstr;

template <typename String>
MeasuredText Measure(const String& text, int size = 20) {
    MeasuredTextBuilder builder(text);
    builder.AppendStyleRun(MakeMultilineCellPaint(size), static_cast<uint32_t>(text.size()),
                           /*isRtl=*/false);
    return builder.Build();
}

// Two paragraphs, of 10 and 6 units.
const std::string FIRST = "aaa bb ccc";
const std::wstring SECOND = L"dd eee";

TEST(LineBreaker, ResultUnionCountsLinesOfAllParagraphs) {
    // The lines are "aaa ", "bb " and "ccc", then "dd " and "eee".
    LineBreaker::ResultUnion lines;
    lines.AddResult(LineBreaker().ComputeLineBreaks(Measure(FIRST), FIRST, Cells(3.5f)));
    lines.AddResult({});  // a result without lines changes nothing
    lines.AddResult(LineBreaker().ComputeLineBreaks(Measure(SECOND), SECOND, Cells(3.5f)));
    EXPECT_EQ(lines.GetLineCount(), 5u);
    // Line 3 is "dd ". It ends 3 units after the 10 of the first paragraph. Its width leaves out
    // the space.
    EXPECT_EQ(lines.GetLineBreakOffset(3), 13);
    EXPECT_EQ(lines.GetLineWidth(3), Cells(2));
    // Letters reach further above the baseline, which counts as negative, than below it.
    EXPECT_LT(lines.GetLineAscent(3), -lines.GetLineDescent(3));

    // There is no line 5. Unlike a Result, the union does not log that.
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(lines.GetLineBreakOffset(5), 0);
        EXPECT_EQ(lines.GetLineWidth(5), 0);
    });
    EXPECT_EQ(log, "");
}

TEST(MeasuredText, UnionCountsUnitsOfAllParagraphs) {
    // The letters of the second paragraph are twice as large, to tell them from the first.
    MeasuredTextUnion advances;
    advances.AddMeasuredText(Measure(FIRST));
    advances.AddMeasuredText(MeasuredText());  // a text without units changes nothing
    advances.AddMeasuredText(Measure(SECOND, 40));

    // Offset 9 is the last letter of the first paragraph, and 10 the first of the second.
    EXPECT_EQ(advances.GetCharWidthAt(9), Cells(1));
    EXPECT_NEAR(advances.GetCharWidthAt(10), Cells(2), 1);
    // The text ends at offset 16.
    EXPECT_EQ(CaptureLog([&] { EXPECT_EQ(advances.GetAdvances(16), nullptr); }), "");
}

TEST(MeasuredText, NullTextIsLoggedAndHasNoUnits) {
    const std::string log = CaptureLog([] {
        MeasuredTextBuilder builder(/*text=*/nullptr, /*length=*/3);
        builder.AppendStyleRun(QORPaint(), /*length=*/3, /*isRtl=*/false);
        EXPECT_EQ(builder.Build().GetSize(), 0u);
    });
    EXPECT_THAT(log, HasSubstr("Measured text is nullptr."));
}

TEST(LineBreaker, NullTextAndUnmeasuredTextAreLoggedAndHaveNoLines) {
    const auto countLines = [](const char16_t* text) {
        const MeasuredText unmeasured;
        return LineBreaker()
            .ComputeLineBreaks(unmeasured, text, /*length=*/3, /*width=*/9)
            .GetLineCount();
    };
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(countLines(nullptr), 0u); }),
                HasSubstr("Text is null, return the result zero."));
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(countLines(u"abc"), 0u); }),
                HasSubstr("MinikinMeasuredText is null."));
}

TEST(LineBreaker, MissingLineIsLogged) {
    const LineBreaker::Result withoutLines;
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(withoutLines.GetLineBreakOffset(0), 0); }),
                HasSubstr("Invalid line break offset index."));
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(withoutLines.GetLineWidth(0), 0); }),
                HasSubstr("Invalid line width index."));
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(withoutLines.GetLineAscent(0), 0); }),
                HasSubstr("Invalid font ascent index."));
    EXPECT_THAT(CaptureLog([&] { EXPECT_EQ(withoutLines.GetLineDescent(0), 0); }),
                HasSubstr("Invalid font descent index."));
}

}  // namespace
}  // namespace KIVO::QOR
