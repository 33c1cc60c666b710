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

TEST(LineBreaker, UnionsCountLinesAndUnitsOfAllParagraphs) {
    const std::string first = "aaa bb ccc";
    const std::wstring second = L"dd eee";
    // The lines are "aaa ", "bb " and "ccc", then "dd " and "eee".
    LineBreaker::ResultUnion lines;
    lines.AddResult(LineBreaker().ComputeLineBreaks(Measure(first), first, Cells(3.5f)));
    lines.AddResult({});  // a result without lines changes nothing
    lines.AddResult(LineBreaker().ComputeLineBreaks(Measure(second), second, Cells(3.5f)));
    // The letters of the second paragraph are twice as large here, to tell them from the first.
    MeasuredTextUnion advances;
    advances.AddMeasuredText(Measure(first));
    advances.AddMeasuredText(MeasuredText());
    advances.AddMeasuredText(Measure(second, 40));

    EXPECT_EQ(lines.GetLineCount(), 5u);
    // Line 3 is "dd ". It ends 3 units after the 10 of the first paragraph. Its width leaves out
    // the space.
    EXPECT_EQ(lines.GetLineBreakOffset(3), 13);
    EXPECT_EQ(lines.GetLineWidth(3), Cells(2));
    // Letters reach further above the baseline, which counts as negative, than below it.
    EXPECT_LT(lines.GetLineAscent(3), -lines.GetLineDescent(3));
    // Offset 9 is the last letter of the first paragraph, and 10 the first of the second.
    EXPECT_EQ(advances.GetCharWidthAt(9), Cells(1));
    EXPECT_NEAR(advances.GetCharWidthAt(10), Cells(2), 1);

    // Lines and units beyond the end are not logged.
    const std::string log = CaptureLog([&] {
        EXPECT_EQ(lines.GetLineBreakOffset(5), 0);
        EXPECT_EQ(lines.GetLineWidth(5), 0);
        EXPECT_EQ(advances.GetAdvances(16), nullptr);
    });
    EXPECT_EQ(log, "");
}

TEST(LineBreaker, InvalidTextsAndLinesAreLogged) {
    const std::string log = CaptureLog([] {
        MeasuredTextBuilder builder(/*text=*/nullptr, /*length=*/3);
        builder.AppendStyleRun(QORPaint(), /*length=*/3, /*isRtl=*/false);
        const MeasuredText nothing = builder.Build();
        const auto breakText = [&](const char16_t* text) {
            return LineBreaker().ComputeLineBreaks(nothing, text, /*length=*/3, /*width=*/9);
        };
        EXPECT_EQ(breakText(nullptr).GetLineCount(), 0u);
        const LineBreaker::Result none = breakText(u"abc");
        EXPECT_EQ(none.GetLineBreakOffset(0), 0);
        EXPECT_EQ(none.GetLineWidth(0) + none.GetLineAscent(0) + none.GetLineDescent(0), 0);
    });
    for (const char* line : {"Measured text is nullptr.", "Text is null, return the result zero.",
                             "MinikinMeasuredText is null.", "Invalid line break offset index.",
                             "Invalid line width index.", "Invalid font ascent index.",
                             "Invalid font descent index."}) {
        EXPECT_THAT(log, HasSubstr(line));
    }
}

}  // namespace
}  // namespace KIVO::QOR
