#include "qor/text/rich/rich_text.h"

#include <optional>

#include "gmock/gmock.h"
#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/paragraph_styles.h"
#include "qor/text/rich/text_form_rich_style.h"
#include "testing/capture_log.h"

namespace KIVO::QOR {
namespace {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using TypeID = RichStyle::TypeID;
using Range = std::pair<uint32_t, uint32_t>;

constexpr Range GONE = {99, 99};  // stands for a style that the text does not have
constexpr uint8_t START = RangedRichStyle::INCLUDE_START;
constexpr uint8_t END = RangedRichStyle::INCLUDE_END;

Range RangeOf(const RichText& text, const RichStyle& style) {
    const auto range = text.GetRangedRichStyle(&style);
    return range != nullptr ? Range(range->start, range->end) : GONE;
}

std::vector<RichStyle*> StylesAt(const RichText& text, Range range,
                                 uint32_t capability = RichStyle::ANY) {
    RichText::RangedStyles found;
    text.GetRangedRichStylesByCapability(range.first, range.second, capability, found);
    std::vector<RichStyle*> styles;
    for (const auto& ranged : found) {
        styles.push_back(ranged->style.Get());
    }
    return styles;
}

TextForm FormOfSize(int size) {
    TextForm form;
    form.SetTextSize(size);
    return form;
}

TEST(RichText, StyleRangesFollowEdits) {
    const struct {
        Range replaced;
        uint32_t inserted;  // how many characters take its place
        Range before;       // of the style
        uint8_t flag;       // of the style
        Range after;        // of the style
    } cases[] = {
        // Insertions. A style grows if the new text is inside it, or at an end that its flag
        // includes. An empty style takes in what is inserted at its place.
        {{3, 3}, 2, {0, 2}, END, {0, 2}},
        {{3, 3}, 2, {0, 3}, 0, {0, 3}},
        {{3, 3}, 2, {0, 3}, END, {0, 5}},
        {{3, 3}, 2, {3, 5}, 0, {5, 7}},
        {{3, 3}, 2, {3, 5}, START, {3, 7}},
        {{3, 3}, 2, {3, 3}, 0, {3, 5}},
        {{3, 3}, 2, {1, 5}, 0, {1, 7}},
        {{3, 3}, 2, {4, 5}, START, {6, 7}},
        // Deletions. A style disappears if nothing of its text is left.
        {{2, 6}, 0, {3, 5}, 0, GONE},
        {{2, 6}, 0, {2, 6}, START | END, GONE},
        {{2, 6}, 0, {0, 4}, 0, {0, 2}},
        {{2, 6}, 0, {4, 9}, 0, {2, 5}},
        {{2, 6}, 0, {1, 8}, 0, {1, 4}},
        // Replacements. A style that covers all of the replaced text covers the new text too. One
        // that covers only a part of it disappears, unless it also covers other text. Then it keeps
        // that, and grows if its flag includes the end where the new text is. A style that only
        // touches the replaced text does not grow.
        {{2, 6}, 2, {2, 6}, 0, {2, 4}},
        {{2, 6}, 2, {2, 5}, 0, GONE},
        {{2, 6}, 2, {3, 6}, 0, GONE},
        {{2, 6}, 2, {2, 2}, 0, GONE},
        {{2, 6}, 2, {6, 6}, 0, GONE},
        {{2, 6}, 2, {0, 2}, END, {0, 2}},
        {{2, 6}, 2, {0, 4}, END, {0, 4}},
        {{2, 6}, 2, {0, 6}, 0, {0, 4}},
        {{2, 6}, 2, {2, 9}, 0, {2, 7}},
        {{2, 6}, 2, {4, 9}, 0, {4, 7}},
        {{2, 6}, 2, {4, 9}, START, {2, 7}},
        {{2, 6}, 2, {6, 9}, START, {4, 7}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        RichText text(u"012345678");
        StrikeThroughRichStyle style;
        text.SetRichStyle(&style, c.before.first, c.before.second, c.flag);
        // Inserts none or both of the letters "xy".
        text.Replace(c.replaced.first, c.replaced.second, u"-xy", 1, 1 + c.inserted);
        EXPECT_EQ(RangeOf(text, style), c.after);
    }
}

TEST(RichText, PartOfRichTextKeepsItsStyles) {
    StrikeThroughRichStyle outside, clipped, inside;
    RichText source(u"abcdef");
    source.SetRichStyle(&outside, 0, 2);
    source.SetRichStyle(&clipped, 1, 6, 0x80 | END);  // a bit without a meaning is ignored
    source.SetRichStyle(&inside, 3, 4);

    RichText text(u"XY");
    text.Insert(1, source, 2, 5);  // "cde"
    EXPECT_EQ(text.GetText(), u"XcdeY");
    EXPECT_EQ(RangeOf(text, outside), GONE);
    EXPECT_EQ(RangeOf(text, clipped), Range(1, 4));
    EXPECT_EQ(text.GetRangedRichStyle(&clipped)->GetFlag(), END);
    EXPECT_EQ(RangeOf(text, inside), Range(2, 3));
}

TEST(RichText, CuttingCopyDownLeavesOriginal) {
    StrikeThroughRichStyle style;
    RichText text(u"abcde");
    text.SetRichStyle(&style, 2, 3);

    RichText copy = text;
    copy.SubRichText(2, 4);
    EXPECT_EQ(copy.GetText(), u"cd");
    EXPECT_EQ(RangeOf(copy, style), Range(0, 1));
    EXPECT_EQ(RangeOf(text, style), Range(2, 3));
}

TEST(RichText, CuttingDownToEmptyRangeRemovesAllStyles) {
    StrikeThroughRichStyle style;
    RichText text(u"cd");
    text.SetRichStyle(&style, 0, 1);
    text.SubRichText(1, 1);
    EXPECT_EQ(text.Length(), 0u);
    EXPECT_THAT(StylesAt(text, {0, 0}), IsEmpty());
}

TEST(RichText, RichTextCanBeInsertedIntoItself) {
    StrikeThroughRichStyle style;
    RichText text(u"a");
    text.Append(u"bc", &style);
    text.Insert(0, text);
    EXPECT_EQ(text.GetText(), u"abcabc");
    EXPECT_EQ(RangeOf(text, style), Range(1, 3));

    text.Replace(1, 2, text.GetText(), 2, 6);  // "b" by "cabc"
    EXPECT_EQ(text.GetText(), u"acabccabc");
}

TEST(RichText, InvalidRangesAreLoggedAndChangeNothing) {
    StrikeThroughRichStyle style;
    RichText text(u"abc");
    EXPECT_THAT(CaptureLog([&] { text.Replace(0, 1, u"xy", 2, 1); }),
                HasSubstr("End is less than start ."));
    const char* const beyond = "Start or end is greater than total length.";
    EXPECT_THAT(CaptureLog([&] { text.Insert(4, u"x"); }), HasSubstr(beyond));
    EXPECT_THAT(CaptureLog([&] { text.SubRichText(4, 4); }), HasSubstr(beyond));
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(text.SetRichStyle(&style, 0, 4)); }),
                HasSubstr(beyond));
    EXPECT_EQ(text.GetText(), u"abc");
    EXPECT_EQ(RangeOf(text, style), GONE);
}

TEST(RichText, ParagraphStylesCoverWholeParagraphs) {
    const std::pair<Range, Range> cases[] = {
        // These begin at the line break of a paragraph, and so leave out that paragraph.
        {{2, 2}, {3, 3}},
        {{2, 4}, {3, 6}},
        {{8, 8}, {9, 9}},
        // These become whole paragraphs.
        {{4, 4}, {3, 6}},
        {{1, 2}, {0, 3}},
        {{1, 7}, {0, 9}},
        {{3, 6}, {3, 6}},
        {{0, 0}, {0, 3}},
        // An empty range right after a line break stays empty.
        {{3, 3}, {3, 3}},
        {{9, 9}, {9, 9}},
        {{10, 10}, {10, 10}},
    };
    RichText text(u"ab\ncd\nef\n\n");
    AlignmentRichStyle style(QORPaint::ALIGN_RIGHT);
    for (const auto& [given, snapped] : cases) {
        text.SetRichStyle(&style, given.first, given.second);
        EXPECT_EQ(RangeOf(text, style), snapped) << given.first;
    }
}

TEST(RichText, EmptyParagraphStyleTakesInAppendedText) {
    RichText text(u"ab\ncd\nef\n\n");
    AlignmentRichStyle style(QORPaint::ALIGN_RIGHT);
    text.SetRichStyle(&style, 10, 10);  // at the end
    EXPECT_THAT(StylesAt(text, {0, 9}), IsEmpty());
    text.Append(u"x");
    EXPECT_EQ(RangeOf(text, style), Range(10, 11));
}

TEST(RichText, LookupsFindOverlappingStylesInOrderOfApplication) {
    ForegroundColorRichStyle first(1), third(2);
    UnderlineRichStyle second;
    SubscriptRichStyle empty;
    RichText text(u"0123456789");
    text.SetRichStyle(&first, 0, 1);
    text.SetRichStyle(&second, 2, 5);
    text.SetRichStyle(&third, 0, 3);
    text.SetRichStyle(&empty, 5, 5);
    // A style that is set again gets a new range, but keeps its place in the order.
    text.SetRichStyle(&first, 4, 8);

    EXPECT_THAT(StylesAt(text, {0, 10}), ElementsAre(&first, &second, &third, &empty));
    EXPECT_THAT(StylesAt(text, {3, 4}), ElementsAre(&second));
    // If the query or the range of the style is empty, it is enough that they meet at an edge.
    EXPECT_THAT(StylesAt(text, {3, 3}), ElementsAre(&second, &third));
    EXPECT_THAT(StylesAt(text, {5, 6}), ElementsAre(&first, &empty));
    EXPECT_THAT(StylesAt(text, {0, 10}, RichStyle::UPDATE_PAINT | RichStyle::DECORATION),
                ElementsAre(&second));

    // The results are appended to the list, which has one entry already.
    RichText::RangedStyles found = {nullptr};
    text.GetRangedRichStylesByTypeID(0, 4, TypeID::FOREGROUND_COLOR, found);
    EXPECT_THAT(found, ElementsAre(nullptr, text.GetRangedRichStyle(&third)));
}

TEST(RichText, StylesAreRemovedByAddressTypeOrCapability) {
    UnderlineRichStyle underline;
    ForegroundColorRichStyle color(1), otherColor(2);
    StrikeThroughRichStyle strikeThrough;
    SubscriptRichStyle subscript;
    RichText text(u"0123456789");
    text.SetRichStyle(&underline, 2, 5);
    text.SetRichStyle(&color, 0, 3);
    text.SetRichStyle(&otherColor, 4, 8);
    text.SetRichStyle(&strikeThrough, 2, 5);
    text.SetRichStyle(&subscript, 5, 5);

    text.RemoveRichStyle(&underline);
    EXPECT_THAT(StylesAt(text, {0, 10}),
                ElementsAre(&color, &otherColor, &strikeThrough, &subscript));
    EXPECT_EQ(RangeOf(text, color), Range(0, 3));

    text.RemoveRichStyleByTypeID(TypeID::FOREGROUND_COLOR);
    EXPECT_THAT(StylesAt(text, {0, 10}), ElementsAre(&strikeThrough, &subscript));

    text.RemoveRichStyleByCapability(RichStyle::DECORATION);
    EXPECT_THAT(StylesAt(text, {0, 10}), ElementsAre(&subscript));

    text.RemoveRichStyleByCapability(RichStyle::ANY);
    EXPECT_THAT(StylesAt(text, {0, 10}), IsEmpty());
    EXPECT_EQ(text.Length(), 10u);
}

/// Returns the points between 2 and 8 at which an underline begins or ends.
std::vector<uint32_t> UnderlineTransitions(const RichText& text) {
    std::vector<uint32_t> points;
    text.FindAllTransitionPointsByTypeID(2, 8, TypeID::UNDERLINE, points);
    return points;
}

TEST(RichText, TransitionPointsAreEdgesOfStylesAndEndOfQuery) {
    UnderlineRichStyle late, early;
    SubscriptRichStyle other;
    RichText text(u"0123456789");
    text.SetRichStyle(&late, 5, 9);
    text.SetRichStyle(&early, 2, 5);
    text.SetRichStyle(&other, 0, 3);
    EXPECT_THAT(UnderlineTransitions(text), ElementsAre(5, 8));
    EXPECT_EQ(text.FindNextTransitionPointByTypeID(0, 8, TypeID::UNDERLINE), 2u);
    EXPECT_EQ(text.FindNextTransitionPointByTypeID(5, 8, TypeID::UNDERLINE), 8u);

    // The results are appended to the list, which has one entry already.
    std::vector<uint32_t> points = {77};
    text.FindAllTransitionPointsByCapability(2, 8, RichStyle::ANY, points);
    EXPECT_THAT(points, ElementsAre(77, 3, 5, 8));
    EXPECT_EQ(text.FindNextTransitionPointByCapability(2, 8, RichStyle::ANY), 3u);
}

TEST(RichText, TransitionPointsOfUnknownTypeLackEndOfQuery) {
    RichText text(u"0123456789");
    EXPECT_THAT(UnderlineTransitions(text), IsEmpty());
    EXPECT_EQ(text.FindNextTransitionPointByTypeID(2, 8, TypeID::UNDERLINE), 8u);

    UnderlineRichStyle style;
    text.SetRichStyle(&style, 2, 5);
    text.RemoveRichStyleByTypeID(TypeID::UNDERLINE);
    EXPECT_THAT(UnderlineTransitions(text), ElementsAre(8)) << "a removed type is still known";
    text.DeleteRichStyles();
    EXPECT_THAT(UnderlineTransitions(text), IsEmpty());
}

TEST(RichText, ReusedAddressDoesNotReviveDestroyedStyle) {
    std::optional<UnderlineRichStyle> style(std::in_place);
    SubscriptRichStyle other;
    RichText text(u"abcdef");
    text.SetRichStyle(&*style, 1, 2);
    text.SetRichStyle(&other, 0, 6);
    const RichText copy = text;

    style.emplace();  // a new style at the same address
    EXPECT_EQ(RangeOf(text, *style), GONE);
    EXPECT_THAT(StylesAt(copy, {0, 6}), ElementsAre(&other));
    EXPECT_EQ(text.FindNextTransitionPointByCapability(0, 6, RichStyle::ANY), 6u);

    // The new style can be applied like any other.
    text.SetRichStyle(&*style, 3, 4);
    EXPECT_THAT(StylesAt(text, {0, 6}), ElementsAre(&other, &*style));
    text.Insert(0, u"x");
    EXPECT_EQ(RangeOf(text, *style), Range(4, 5));
}

TEST(RichText, SegmentsHaveTextFormThatWasAppliedLast) {
    RichText text(u"0123456789");
    EXPECT_THAT(text.GetTextList(), IsEmpty());

    TextForm doubled = FormOfSize(15);
    doubled.SetRelativeSize(2);  // a paint gets size 30
    doubled.SetTextColor(0xFF123456);
    doubled.SetUnderline(true);
    TextFormRichStyle late(FormOfSize(10)), early(FormOfSize(20)), over(doubled);
    text.SetRichStyle(&late, 7, 9);
    text.SetRichStyle(&early, 0, 5);
    text.SetRichStyle(&over, 2, 3);

    EXPECT_THAT(text.GetTextList(), ElementsAre(L"01", L"2", L"34", L"56", L"78", L"9"));
    const auto sizes = [](const auto& list) {
        std::vector<int> result;
        for (const auto& entry : list) {
            result.push_back(entry.GetTextSize());
        }
        return result;
    };
    // Where no form applies, the default size is 24 for a paint and 60 for a text form.
    EXPECT_THAT(sizes(text.GetPaintList()), ElementsAre(20, 30, 20, 24, 10, 24));
    EXPECT_THAT(sizes(text.GetStyleList()), ElementsAre(20, 15, 20, 60, 10, 60));
    EXPECT_EQ(text.GetPaintList()[1].GetColor(), 0xFF123456);
    EXPECT_TRUE(text.GetPaintList()[1].IsUnderline());
}

TEST(RichText, LeadingMarginComesFromLastIndentStyle) {
    RichText text(u"ab");
    EXPECT_EQ(text.GetLeadingMargin(/*first=*/true), 0u);

    IndentRichStyle first({1, 2}), last({30});
    BulletRichStyle bullet({5, 5}, /*radius=*/1);  // its indents do not count
    for (RichStyle* style : std::initializer_list<RichStyle*>{&first, &last, &bullet}) {
        text.SetRichStyle(style, 0, 2);
    }
    EXPECT_EQ(text.GetLeadingMargin(/*first=*/true), 30u);
    EXPECT_EQ(text.GetLeadingMargin(/*first=*/false), 0u) << "the style has only one indent";

    last.SetIndents({3, 4});
    EXPECT_EQ(text.GetLeadingMargin(/*first=*/false), 4u);
}

}  // namespace
}  // namespace KIVO::QOR
