// The size of a text, and the positions of its lines and of the elements around it.
//
// In the texts of TextFixture, a line is 20 pixels high, and a letter A takes up 10 pixels of it.
// The ink of an A is 8 wide and 14 high, and begins 2 below the top of the line.
#include "gmock/gmock.h"
#include "qor/element/frame_animation_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/vector_element.h"
#include "qor/label/ui_text.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/text/paragraph/const_layout.h"
#include "testing/capture_log.h"
#include "testing/text_fixture.h"

namespace KIVO::QOR {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using Box = RectT<int>;
using Size = std::pair<int, int>;
using Sizes = std::vector<uint32_t>;
using Preparation = std::function<void(UIText&)>;

constexpr int CONTENT = MATCH_CONTENT;
constexpr uint32_t ANY = MeasureSpec::UNSPECIFIED;
constexpr uint32_t LEFT = UIText::ALIGN_LEFT;
constexpr uint32_t CENTER = UIText::ALIGN_HORIZONTAL_CENTER;
constexpr uint32_t RIGHT = UIText::ALIGN_RIGHT;
constexpr uint32_t TOP = UIText::ALIGN_TOP;
constexpr uint32_t MIDDLE = UIText::ALIGN_VERTICAL_CENTER;
constexpr uint32_t BOTTOM = UIText::ALIGN_BOTTOM;
constexpr uint32_t RELATIVE = UIText::ALIGN_LAYOUT_RELATIVE;

/// Latin, Thai, Arabic and Burmese letters. Each reaches higher or lower than the one before.
constexpr const char16_t* SCRIPTS[] = {u"a", u"\u0E1B\u0E39\u0E48", u"\u0628\u064A",
                                       u"\u1019\u103C"};

constexpr uint32_t Exactly(int size) {
    return MeasureSpec::Make(size, MeasureSpec::EXACTLY);
}

constexpr uint32_t AtMost(int size) {
    return MeasureSpec::Make(size, MeasureSpec::AT_MOST);
}

Size Measure(UIText& text, uint32_t width, uint32_t height) {
    text.Measure(width, height);
    return {text.GetMeasuredWidth(), text.GetMeasuredHeight()};
}

void Wrap(UIText& text) {
    text.SetMultipleLine(true, /*updateConversion=*/false);
}

/// A text with additive paddings, like a check box.
struct PaddedText : UIText {
    using UIText::UIText;
    int GetAdditivePaddingLeft() const override { return 1; }
    int GetAdditivePaddingTop() const override { return 2; }
    int GetAdditivePaddingRight() const override { return 4; }
    int GetAdditivePaddingBottom() const override { return 8; }
};

class TextLayoutTest : public TextFixture {
protected:
    ShapeElement* Icon(SkColor color, const Box& bounds) {
        ShapeElement& icon = Make<ShapeElement>();
        icon.SetColor(Rgb(color));
        icon.SetBounds(bounds);
        return &icon;
    }

    // AddSurroundedText sets these.
    static constexpr Sides PADDING{10, 20, 30, 40};
    static constexpr int ICON_GAP = 5;

    /// Adds a text of two letters with an element on each side, and draws it.
    PaddedText& AddSurroundedText() {
        PaddedText& text = AddText<PaddedText>(u"AA");
        text.SetPadding(PADDING.left, PADDING.top, PADDING.right, PADDING.bottom);
        text.SetAroundElementsPadding(ICON_GAP);
        text.SetAroundElements(
            Icon(SK_ColorRED, {0, 0, 10, 30}), Icon(SK_ColorGREEN, {0, 0, 40, 6}),
            Icon(SK_ColorBLUE, {0, 0, 20, 10}), Icon(SK_ColorCYAN, {0, 0, 10, 12}));
        Draw();
        return text;
    }
};

// Measuring. -------------------------------------------------------------------------------------

TEST_F(TextLayoutTest, TextMeasuresWithinSpecsAndLimits) {
    const struct {
        const char* name;
        Preparation setup;
        Size size;  // the expected size
        uint32_t width = ANY;
        uint32_t height = ANY;
        int lines = 1;  // also those that are cut off
    } cases[] = {
        // Without limits, the text of each case is 100 x 20 pixels: ten letters A in one line.
        // UIText::SetPadding counts a negative padding as 0, but UIComponent::SetPadding does not.
        {"unlimited", Wrap, {100, 20}},
        {"exact", Wrap, {150, 7}, Exactly(150), Exactly(7)},
        {"wrapped", Wrap, {30, 80}, AtMost(30), AtMost(500), /*lines=*/4},
        {"cut off", Wrap, {30, 50}, AtMost(30), AtMost(50), /*lines=*/4},
        {"one line", [](UIText&) {}, {30, 20}, AtMost(30)},
        {"padded", [](UIText& t) { t.SetPadding(1, 2, 4, -8); }, {105, 22}},
        {"negative padding", [](UIText& t) { t.UIComponent::SetPadding(-1, -2, -4, 0); }, {95, 18}},
        {"fixed width",
         [](UIText& t) { Wrap(t), t.SetTextWidth(50); },
         {50, 40},
         ANY,
         ANY,
         /*lines=*/2},
        {"fixed width above the spec",
         [](UIText& t) { t.SetTextWidth(170); },
         {160, 20},
         AtMost(160)},
        {"minimum size", [](UIText& t) { t.SetMinWidth(120), t.SetMinHeight(30); }, {120, 30}},
        {"max lines",
         [](UIText& t) { Wrap(t), t.SetMaxLines(3); },
         {10, 60},
         Exactly(10),
         ANY,
         /*lines=*/10},
        {"min lines",
         [](UIText& t) { Wrap(t), t.SetMinTextLines(5); },
         {50, 100},
         Exactly(50),
         ANY,
         /*lines=*/2},
        {"unlimited min lines",
         [](UIText& t) { t.SetMinTextLines(INT_MAX); },
         {100, 900},
         ANY,
         AtMost(900)},
        {"max pixels", [](UIText& t) { t.SetMaxTextWidth(60), t.SetMaxTextHeight(15); }, {60, 15}},
        {"min pixels",
         [](UIText& t) { t.SetMinTextWidth(110), t.SetMinTextHeight(25); },
         {110, 25}},
        {"unlimited max ems", [](UIText& t) { t.SetMaxWidthInEms(INT_MAX); }, {100, 20}},
        {"unlimited min ems",
         [](UIText& t) { t.SetMinWidthInEms(INT_MAX); },
         {900, 20},
         AtMost(900)},
    };
    for (const auto& [name, setup, size, width, height, lines] : cases) {
        SCOPED_TRACE(name);
        UIText& text = MakeText(RepeatA(10));
        setup(text);
        EXPECT_EQ(Measure(text, width, height), size);
        EXPECT_EQ(text.GetLineCount(), lines);
    }
}

TEST_F(TextLayoutTest, LabelIsHighEnoughForEachScript) {
    UIText& label = Add<UIText>(root_, WRAPPED);
    label.SetTextColor(Rgb(SK_ColorBLACK));
    label.SetTextSize(80);
    label.SetTextAlignment(LEFT | TOP);
    for (const char16_t* const text : SCRIPTS) {
        // The label shows the same ink when its height fits the text as when it has space to spare.
        label.SetText(text);
        label.SetHeight(CONTENT);
        const Box ink = GetInkBounds();
        label.SetHeight(WINDOW);
        EXPECT_EQ(GetInkBounds(), ink) << testing::PrintToString(text);
    }
}

TEST_F(TextLayoutTest, HiddenLinesDoNotChangeTheHeight) {
    UIText field;
    Wrap(field);
    field.SetScrollable(true);
    field.SetMaxLines(2);
    for (const std::u16string last : SCRIPTS) {
        field.SetText(u"a\n" + last);
        const int height = Measure(field, ANY, ANY).second;
        for (const std::u16string hidden : SCRIPTS) {
            field.SetText(u"a\n" + last + u"\n" + hidden);
            EXPECT_EQ(Measure(field, ANY, ANY).second, height);
        }
    }
}

TEST_F(TextLayoutTest, MeasuredWidthIncludesTabs) {
    for (const bool multipleLine : {false, true}) {
        UIText& text = MakeText(u"AA\tA");
        text.SetMultipleLine(multipleLine, /*updateConversion=*/false);
        EXPECT_EQ(Measure(text, ANY, ANY), Size(50, 20));  // the tab ends at 40
        EXPECT_EQ(text.GetLineCount(), 1);
    }
}

TEST_F(TextLayoutTest, EmIsTheWidthOfLetterM) {
    UIText text;
    text.SetText(u"MMMMMMMM");
    text.SetMaxWidthInEms(3);
    UIText three;
    three.SetText(u"MMM");
    EXPECT_EQ(Measure(text, ANY, ANY), Measure(three, ANY, ANY));
}

TEST_F(TextLayoutTest, OnlyAnEllipsisLimitsTheWidthOfALine) {
    UIText text;
    text.SetText(u"A line that is too long");
    constexpr int WIDTH = 80;
    Measure(text, Exactly(WIDTH), ANY);
    EXPECT_GT(text.GetTextWidth(), 200);  // the whole line

    text.SetEllipsize(QORPaint::TRUNCATE_END);
    Measure(text, Exactly(WIDTH), ANY);
    EXPECT_THAT(text.GetTextWidth(), testing::AllOf(testing::Gt(WIDTH / 2), testing::Le(WIDTH)));
}

TEST_F(TextLayoutTest, EllipsizedTextIsAsWideAsItsLongestParagraph) {
    const std::u16string whole = u"AAAAAA\nAAAA\nAAAAA\nAA";
    const struct {
        int mode;
        int lines;
        std::u16string end;  // the last visible line
    } cases[] = {
        // Each line fits. Only TRUNCATE_END adds an ellipsis, for the lines that follow.
        {QORPaint::TRUNCATE_END, 1, u"AAAAA…"},   {QORPaint::TRUNCATE_END, 2, u"AAA…"},
        {QORPaint::TRUNCATE_END, 3, u"AAAA…"},    {QORPaint::TRUNCATE_END, 4, u"AA"},
        {QORPaint::TRUNCATE_START, 1, u"AAAAAA"}, {QORPaint::TRUNCATE_MIDDLE, 1, u"AAAAAA"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.mode << " " << c.lines);
        UIText& text = AddText(whole);
        Wrap(text);
        text.SetMaxLines(c.lines);
        text.SetEllipsize(c.mode);
        RunUntilIdle();
        EXPECT_EQ(text.GetWidth(), 60);  // the six letters of the first paragraph
        const LineInfo& last = text.GetLayout()->GetLineInfos().back();
        EXPECT_EQ(text.GetLayout()->GetDisplayText().substr(last.start, last.end - last.start),
                  c.end);
    }
}

TEST_F(TextLayoutTest, ZeroMaxLinesAreRefused) {
    UIText text;
    EXPECT_THAT(CaptureLog([&] { text.SetMaxLines(0); }),
                HasSubstr("SetMaxLines Illegal param: 0"));
    EXPECT_EQ(text.GetMaxLines(), INT_MAX);
}

TEST_F(TextLayoutTest, InvalidAlignmentsAreRefused) {
    UIText text;
    constexpr uint32_t INVALID[] = {LEFT | CENTER, TOP | BOTTOM, 0x1, 0x400};  // two unknown flags
    for (const uint32_t alignment : INVALID) {
        EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(text.SetTextAlignment(alignment)); }),
                    HasSubstr("TextAlignment value is invalid"));
    }
    EXPECT_EQ(text.GetTextLayer()->GetTextAlignment(), UIText::ALIGN_DEFAULT);
}

// Alignment and scrolling. -----------------------------------------------------------------------

TEST_F(TextLayoutTest, AlignmentPlacesTheLine) {
    const struct {
        uint32_t alignment;
        int direction;
        int x;  // position of the line in the content
        int y;
    } cases[] = {
        // Relative to the layout, RIGHT is the end, and anything else the start.
        {UIText::ALIGN_DEFAULT, LAYOUT_DIRECTION_LTR, 0, 20},
        {LEFT | TOP, LAYOUT_DIRECTION_RTL, 0, 0},
        {CENTER | BOTTOM, LAYOUT_DIRECTION_LTR, 40, 40},
        {RIGHT | MIDDLE, LAYOUT_DIRECTION_LTR, 80, 20},
        {RELATIVE | RIGHT | TOP, LAYOUT_DIRECTION_LTR, 80, 0},
        {RELATIVE | RIGHT | TOP, LAYOUT_DIRECTION_RTL, 0, 0},
        {RELATIVE | CENTER | BOTTOM, LAYOUT_DIRECTION_RTL, 80, 40},
    };
    UIText& text = AddText(u"AA", {0, 0, 110, 70});
    const Sides padding{4, 3, 6, 7};  // leaves a content of 100 x 60 for a line of 20 x 20
    constexpr int SPARE_HEIGHT = 60 - 20;
    text.SetPadding(padding.left, padding.top, padding.right, padding.bottom);
    for (const auto& [alignment, direction, x, y] : cases) {
        SCOPED_TRACE(testing::Message() << std::hex << alignment << " " << direction);
        text.SetTextAlignment(alignment);
        root_.SetLayoutDirection(direction);
        EXPECT_EQ(GetInkBounds(), Box(padding.left + x, padding.top + y + 2, 18, 14));
        EXPECT_EQ(text.GetTextToTopSpace(), padding.top + y);
        EXPECT_EQ(text.GetTextToBottomSpace(), padding.bottom + SPARE_HEIGHT - y);
        EXPECT_EQ(text.GetBaseLine(), padding.top + y + 2 + 14);  // the lower end of the ink
        Rect line;
        text.GetBoundingRect(0, line);
        EXPECT_EQ(line, Box(padding.left + x, padding.top + y, 20, 20).ToRect());
    }
}

TEST_F(TextLayoutTest, DetachedTextFollowsLayoutDirectionWhenAddedAgain) {
    auto& box = Add<UIComponentContainer>(root_, {0, 0, 100, 20});
    UIText& text = MakeText(u"A");
    text.SetTextAlignment(RELATIVE | LEFT | TOP);
    Place(box, text, {0, 0, 100, 20});
    // The letter is at the start: at the left edge, or 10 pixels before the right one.
    for (const auto& [direction, x] : {std::pair(LAYOUT_DIRECTION_LTR, 0),
                                       {LAYOUT_DIRECTION_RTL, 90},
                                       {LAYOUT_DIRECTION_LTR, 0}}) {
        root_.RemoveComponent(&box);
        root_.SetLayoutDirection(direction);
        Draw();
        root_.AddComponent(&box);
        EXPECT_EQ(GetInkBounds().x, x);
    }
}

TEST_F(TextLayoutTest, RowAlignsBaselinesDespiteDifferentPaddings) {
    auto& row = Add<UIDirectionalLayout>(root_, {0, 0, WINDOW, WINDOW});
    row.SetOrientation(UILayoutManager::HORIZONTAL);
    row.SetLayoutBaselined(true);
    for (const int padding : {0, 30}) {
        UIText& text = MakeText(u"A");
        text.SetPadding(0, padding, 0, 0);
        Place(row, text, WRAPPED);
    }
    // Both letters stand at the height of the second, whose padding is 30.
    EXPECT_EQ(GetInkBounds(), Box(0, 32, 18, 14));
}

TEST_F(TextLayoutTest, AlignmentMovesLayerThatIsCutToMaxLines) {
    UIText& text = AddText(u"A\nAA\nAAA\nAAAA", {0, 0, 100, 60});
    Wrap(text);
    text.SetMaxLines(2);
    // The two visible lines take up 40 of the 60 pixels.
    for (const auto& [alignment, y] : {std::pair(TOP, 0), {MIDDLE, 10}, {BOTTOM, 20}}) {
        text.SetTextAlignment(LEFT | alignment);
        EXPECT_EQ(GetInkBounds(), Box(0, y + 2, 18, 34));
        EXPECT_EQ(text.GetTextLayer()->GetRect(), Box(0, y, 100, 40));
    }
    text.SetText(u"A");
    EXPECT_EQ(GetInkBounds(), Box(0, 42, 8, 14));  // one line at the bottom
}

TEST_F(TextLayoutTest, OverflowingTextScrollsByItsHiddenHeight) {
    UIText& text = AddText(u"A\nAA\nAAA", {0, 0, 100, 40});
    Wrap(text);
    text.SetScrollable(true);
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 18, 34));  // the first two lines
    EXPECT_EQ(text.GetDragMode(), UIComponent::DragMode::VERTICAL);

    // The text is 60 high in a view of 40, so it can scroll by 20.
    text.ScrollTo(5, 500);
    EXPECT_EQ(Size(text.GetScrollX(), text.GetScrollY()), Size(0, 20));
    EXPECT_EQ(GetInkBounds(), Box(0, 2, 28, 34));  // the last two lines

    text.SetText(u"A");  // now the text fits
    Draw();
    EXPECT_EQ(Size(text.GetScrollX(), text.GetScrollY()), Size(0, 0));
    EXPECT_EQ(text.GetDragMode(), UIComponent::DragMode::NONE);
}

TEST_F(TextLayoutTest, AlignmentWaitsWhileTextOverflows) {
    const std::u16string overflowing = u"A\nAA\nAAA";
    UIText& text = AddText(overflowing, {0, 0, 100, 40});
    Wrap(text);
    text.SetScrollable(true);
    text.SetTextAlignment(RIGHT | TOP);
    Draw();
    text.SetText(u"A");  // now the text fits
    EXPECT_EQ(GetInkBounds(), Box(90, 2, 8, 14));

    // While the text overflows, it begins at the top. Only a text that fits is at the bottom.
    text.SetTextAlignment(CENTER | BOTTOM);
    text.SetText(overflowing);
    EXPECT_EQ(GetInkBounds(), Box(40, 2, 18, 34));
    text.SetText(u"A");
    EXPECT_EQ(GetInkBounds(), Box(45, 22, 8, 14));
}

TEST_F(TextLayoutTest, ScrollOffsetIsClampedWhenTheLineShrinks) {
    // The marks make the line run from left to right, and from right to left. The scroll offsets of
    // a right-to-left line are negative.
    for (const auto& [mark, sign] : {std::pair(u"\u200E", 1), {u"\u200F", -1}}) {
        UIText& text = AddText(mark + RepeatA(10), {0, 0, 40, 20});
        text.SetScrollable(true);
        Draw();
        EXPECT_EQ(text.GetDragMode(), UIComponent::DragMode::HORIZONTAL);
        text.ScrollTo(-sign * 10, 10);  // before the start of the line, and below it
        EXPECT_EQ(Size(text.GetScrollX(), text.GetScrollY()), Size(0, 0));
        text.ScrollTo(sign * 500, 0);             // behind the end of the line
        EXPECT_EQ(text.GetScrollX(), sign * 60);  // 100 - 40

        text.SetText(mark + RepeatA(6));
        text.SetCursorPosition(UIText::NO_CURSOR);  // else the layout scrolls to the cursor
        EXPECT_EQ(GetInkBounds(), Box(0, 2, 38, 14));
        EXPECT_EQ(text.GetScrollX(), sign * 20);  // 60 - 40
        text.SetScrollable(false);
        EXPECT_EQ(text.GetScrollX(), 0);
        root_.RemoveComponent(&text);
    }
}

TEST_F(TextLayoutTest, CursorMatchesLettersOfAnOverflowingLine) {
    constexpr int LEFT_EDGE = 50;
    constexpr int RIGHT_EDGE = 150;
    for (const bool rtl : {false, true}) {
        for (const uint32_t alignment : {uint32_t{UIText::ALIGN_DEFAULT}, LEFT, CENTER, RIGHT}) {
            for (const auto& [letters, spaces] : {std::pair(10, 0), {15, 0}, {15, 3}, {9, 3}}) {
                SCOPED_TRACE(testing::Message() << (rtl ? "to the left, " : "") << alignment << ", "
                                                << letters << " letters, " << spaces);
                const std::u16string line = RepeatA(letters) + std::u16string(spaces, u' ');
                UIText& text = AddText((rtl ? u"\u200F" : u"\u200E") + line,
                                       {LEFT_EDGE, 0, RIGHT_EDGE - LEFT_EDGE, 20});
                text.SetEditable(true);
                text.SetScrollable(true);
                text.SetTextAlignment(alignment);
                text.SetCursorPosition(UIText::NO_CURSOR);  // else the layout scrolls to the cursor
                const auto xOf = [&](uint32_t offset) {
                    return LEFT_EDGE + text.GetCursorPositionByOffset(offset).x;
                };
                Box ink = GetInkBounds();
                // Offset 1 is behind the direction mark. Each A leaves 2 pixels free on its right.
                EXPECT_EQ(xOf(1), rtl ? RIGHT_EDGE : LEFT_EDGE);
                EXPECT_EQ(xOf(1), rtl ? ink.Right() + 2 : ink.x);

                // Scrolled to its end, the line leaves the width of the cursor free behind it.
                text.ScrollTo(rtl ? -500 : 500, 0);
                ink = GetInkBounds();
                EXPECT_EQ(xOf(text.Length()), rtl ? LEFT_EDGE + text.GetCursorWidth()
                                                  : RIGHT_EDGE - text.GetCursorWidth());
                if (spaces == 0) {
                    EXPECT_EQ(xOf(text.Length()), rtl ? ink.x : ink.Right() + 2);
                }
                root_.RemoveComponent(&text);
            }
        }
    }
}

TEST_F(TextLayoutTest, FieldWithContentWidthHasSpaceForTheCursor) {
    for (const bool multipleLine : {false, true}) {
        UIText& field = AddText(RepeatA(5));
        field.SetMultipleLine(multipleLine, /*updateConversion=*/true);
        field.SetEditable(true);
        field.SetScrollable(true);
        ASSERT_TRUE(field.RequestFocus());
        for (int letters = 5; letters < 8; ++letters) {
            EXPECT_EQ(GetInkBounds(), Box(0, 2, letters * 10 - 2, 14));
            EXPECT_EQ(field.GetWidth(), letters * 10 + field.GetCursorWidth());
            EXPECT_FALSE(field.CanDoTextScroll());
            field.Insert(u"A", UIText::AT_CURSOR);
        }
        field.SetEditable(false);
        Draw();
        EXPECT_EQ(field.GetWidth(), 80);  // eight letters, and no cursor
        root_.RemoveComponent(&field);
    }
}

TEST_F(TextLayoutTest, TrailingSpacesPushNoLetterOutOfALabel) {
    UIText& text = AddText(u"", {50, 0, 100, 20});
    for (const int spaces : {0, 1, 9}) {
        text.SetText(u"\u200F" + RepeatA(9) + std::u16string(spaces, u' '));
        EXPECT_EQ(GetInkBounds().Right(), 50 + 100 - 2) << spaces;  // an A ends with 2 free pixels
    }
}

// Automatic size. --------------------------------------------------------------------------------

TEST_F(TextLayoutTest, AutoSizeChoosesTheLargestCandidateThatFits) {
    const auto evenSizes = [](UIText& t) { t.SetAutoFontSizeConfiguration(2, 90, 2); };
    const struct {
        const char* name;
        size_t letters;
        Preparation setup;
        int size;  // in a box of 100 by 40, where an A is half as wide as its font size
    } cases[] = {
        // The default candidates are 5, 7, 9 and so on, and 40. The user's size is 20.
        {"default maximum", 2, [](UIText&) {}, 40},
        {"default steps", 10, [](UIText&) {}, 19},
        {"as high as the box", 1, evenSizes, 40},
        {"as wide as the box", 20, evenSizes, 10},
        {"the smallest does not fit", 200, [](UIText&) {}, 5},
        {"bounds", 1, [](UIText& t) { t.SetAutoFontSizeConfiguration(4, 13, 4); }, 13},
        {"huge maximum", 1,
         [](UIText& t) {
             t.SetAutoFontSizeConfiguration(1, 100'000'000, 1);
             EXPECT_LT(t.GetAutoFontSizeRuleSize(), 100'000u);
         },
         40},
        {"list", 6,
         [](UIText& t) {
             t.SetAutoFontSizePreSet({36, 10, 30, 20});
         },
         30},
        {"wrapped", 20, [&](UIText& t) { evenSizes(t), Wrap(t); }, 20},
        {"not wrapped", 20,
         [&](UIText& t) { evenSizes(t), Wrap(t), t.SetAutoFontWrapFirst(false); }, 10},
        {"max lines", 20, [&](UIText& t) { evenSizes(t), Wrap(t), t.SetMaxLines(1); }, 10},
        {"fits without an ellipsis", 20,
         [&](UIText& t) {
             evenSizes(t), Wrap(t), t.SetMaxLines(1), t.SetEllipsize(QORPaint::TRUNCATE_END);
         },
         10},
        {"the user's size fits", 2,
         [](UIText& t) { t.SetAutoFontSize(true, /*userSizeFirst=*/true); }, 20},
        {"the user's size does not", 20,
         [](UIText& t) { t.SetAutoFontSize(true, /*userSizeFirst=*/true); }, 9},
        {"only a minimum", 2, [](UIText& t) { t.SetAutoFontSizeMinSize(8); }, 40},
        {"only a step", 10, [](UIText& t) { t.SetAutoFontSizeStep(10); }, 15},
        {"only a maximum", 2, [](UIText& t) { t.SetAutoFontSizeMaxSize(30); }, 30},
    };
    for (const auto& [name, letters, setup, size] : cases) {
        SCOPED_TRACE(name);
        UIText& text = MakeText(RepeatA(letters));
        text.SetAutoFontSize(true, /*userSizeFirst=*/false);
        setup(text);
        Measure(text, Exactly(100), Exactly(40));
        EXPECT_EQ(text.GetTextSize(), size);
    }
}

TEST_F(TextLayoutTest, AutoSizeSearchFindsEachSizeFromEachStart) {
    UIText& text = MakeText(u"A");
    text.SetAutoFontSize(true, /*userSizeFirst=*/false);
    text.SetAutoFontSizeConfiguration(10, 60, 10);
    for (int from = 10; from <= 60; from += 10) {
        for (int to = 10; to <= 60; to += 10) {
            // Lays the text out for the size `from`, and then for `to`. The box has some pixels to
            // spare, but not enough for the next candidate.
            for (const int size : {from, to}) {
                text.RequestLayout();
                Measure(text, Exactly(100), Exactly(size + 5));
                EXPECT_EQ(text.GetTextSize(), size) << from << " to " << to;
            }
        }
    }
}

TEST_F(TextLayoutTest, DefaultAutoSizeCandidatesEndAtTheHeight) {
    UIText& text = AddText(u"A", {0, 0, 100, 12});
    text.SetAutoFontSize(true, /*userSizeFirst=*/false);
    Draw();
    EXPECT_EQ(text.GetAutoFontSizeRule(), (Sizes{5, 7, 9, 11, 12}));

    text.SetAutoFontSizeMinSize(10);  // the maximum still follows the height
    for (const int height : {16, 12}) {
        text.SetHeight(height);
        Draw();
        EXPECT_EQ(text.GetAutoFontSizeRule().back(), uint32_t(height));
    }
}

TEST_F(TextLayoutTest, InvalidAutoSizeSettingsLeaveTheCandidates) {
    UIText text;
    text.SetAutoFontSizeConfiguration(1, INT_MAX, INT_MAX - 2);
    const Sizes wide{1, INT_MAX - 1, INT_MAX};  // the minimum, one step more, and the maximum
    EXPECT_EQ(text.GetAutoFontSizeRule(), wide);

    text.SetAutoFontSizeConfiguration(5, 20, -1);
    text.SetAutoFontSizeConfiguration(5, 20, 0);
    text.SetAutoFontSizeConfiguration(-5, 20, 1);
    text.SetAutoFontSizeConfiguration(20, 5, 1);
    EXPECT_THAT(CaptureLog([&] {
                    text.SetAutoFontSizeMinSize(-1);
                    text.SetAutoFontSizeMaxSize(-1);
                    text.SetAutoFontSizeStep(-1);
                    text.SetAutoFontSizePreSet({});
                }),
                testing::ContainsRegex("minSize must.*maxSize must.*step must.*empty preset"));
    EXPECT_EQ(text.GetAutoFontSizeRule(), wide);
}

TEST_F(TextLayoutTest, PresetAutoSizesAreSortedAndIgnoreTheHeight) {
    UIText& text = AddText(u"A", {0, 0, 100, 12});
    text.SetAutoFontSize(true, /*userSizeFirst=*/false);
    Draw();
    text.SetAutoFontSizePreSet({9, 3});
    text.SetHeight(50);
    Draw();
    EXPECT_EQ(text.GetAutoFontSizeRule(), (Sizes{3, 9}));
}

TEST_F(TextLayoutTest, AutoSizeEnlargesTextOnlyInFixedBox) {
    UIText& text = AddText(u"AA", {0, 0, 100, 40});
    UIText& hint = AddText(u"", {0, 100, MATCH_CONTENT, MATCH_CONTENT});
    text.SetAutoFontSize(true, /*userSizeFirst=*/false);
    hint.SetAutoFontSize(true, /*userSizeFirst=*/false);
    hint.SetHint(u"AA");
    // In the box of 100 x 40, the font size doubles to 40. The hint has no fixed box, and keeps the
    // size 20.
    EXPECT_EQ(GetInkBounds(), Box(0, 4, 36, 28));
    EXPECT_EQ(hint.GetRect(), Box(0, 100, 20, 20));
    Draw();
    EXPECT_FALSE(IsFrameRequested());  // the sizes do not change any more
}

TEST_F(TextLayoutTest, SetSizeAppliesWhenAutoSizeEnds) {
    UIText& text = AddText(u"AA", {0, 0, 100, 40});
    text.SetAutoFontSize(true, /*userSizeFirst=*/false);
    Draw();
    text.SetTextSize(10);
    EXPECT_EQ(text.GetTextSize(), 40);
    EXPECT_FALSE(text.NeedLayout());

    text.SetAutoFontSize(false, /*userSizeFirst=*/false);
    EXPECT_EQ(GetInkBounds(), Box(0, 16, 9, 7));  // half of the ink at size 20
}

TEST_F(TextLayoutTest, AutoSizeIsChosenForTheFinalBox) {
    const std::pair<const char*, Preparation> cases[] = {
        {"bare", [](UIText&) {}},
        {"small", [](UIText& t) { t.SetAutoFontSizeMaxSize(12); }},
        {"large", [](UIText& t) { t.SetAutoFontSizeConfiguration(30, 40, 5); }},
        {"wrapped", [](UIText& t) { Wrap(t), t.SetMaxTextWidth(30); }},
        {"cut", [](UIText& t) { Wrap(t), t.SetMaxTextWidth(30), t.SetMaxLines(1); }},
        {"padded", [](UIText& t) { t.SetPadding(1, 2, 3, 4); }},
        {"cut and too large",
         [](UIText& t) {
             Wrap(t), t.SetTextWidth(30), t.SetMaxLines(1);
             t.SetAutoFontSizeConfiguration(30, 40, 5);
         }},
        {"with an icon",
         [&](UIText& t) {
             t.SetAroundElements(Icon(SK_ColorRED, {0, 0, 9, 30}), nullptr, nullptr,
                                 Icon(SK_ColorRED, {0, 0, 99, 9}));
         }},
    };
    for (const Size& size : {Size(CONTENT, CONTENT), {60, CONTENT}, {CONTENT, 90}, {60, 90}}) {
        for (const auto& [name, setup] : cases) {
            SCOPED_TRACE(testing::Message() << name << " in " << testing::PrintToString(size));
            UIText& text = AddText<PaddedText>(RepeatA(5), {0, 0, size.first, size.second});
            text.SetAutoFontSize(true, /*userSizeFirst=*/false);
            setup(text);
            // An error is logged if the text gets another size than the one that was measured.
            EXPECT_THAT(CaptureLog([&] { Draw(); }), testing::Not(HasSubstr("ERROR")));
            root_.RemoveComponent(&text);
        }
    }
}

// Around elements. -------------------------------------------------------------------------------

TEST_F(TextLayoutTest, AroundElementsAreAtTheEdgesOfTheContent) {
    PaddedText& text = AddSurroundedText();
    // The top element widens the text's box to 40, and the left one raises it to 30. Around that
    // box are the additive paddings, and the other elements with their gaps.
    const Box textBox(10 + ICON_GAP + 1, 6 + ICON_GAP + 2, 40, 30);
    const int width = textBox.Right() + 4 + ICON_GAP + 20;
    const int height = textBox.Bottom() + 8 + ICON_GAP + 12;
    EXPECT_EQ(text.GetTextLayer()->GetRect(), textBox);
    EXPECT_EQ(text.GetContentRect(), Box(PADDING.left, PADDING.top, width, height));

    // Each element is in the middle of its side of the content.
    const auto expectIcon = [&](SkColor color, const Box& inContent) {
        EXPECT_EQ(GetInkBounds(color), Box(PADDING.left + inContent.x, PADDING.top + inContent.y,
                                           inContent.width, inContent.height));
    };
    expectIcon(SK_ColorRED, {0, (height - 30) / 2, 10, 30});
    expectIcon(SK_ColorGREEN, {(width - 40) / 2, 0, 40, 6});
    expectIcon(SK_ColorBLUE, {width - 20, (height - 10) / 2, 20, 10});
    expectIcon(SK_ColorCYAN, {(width - 10) / 2, height - 12, 10, 12});
    // The line of 20 pixels is in the middle of the text's box. Its ink begins 2 pixels lower.
    expectIcon(SK_ColorBLACK, {textBox.x, textBox.y + (30 - 20) / 2 + 2, 18, 14});
}

TEST_F(TextLayoutTest, LayerOfAnAroundElementReachesToTheFarCornerOfItsBounds) {
    UIText& text = AddText(u"AA");
    text.SetAroundElements(nullptr, nullptr, nullptr, Icon(SK_ColorRED, {2, 3, 8, 9}));
    Draw();
    const Box layer = text.GetTargetElementLayer(UIText::ELEMENT_BOTTOM)->GetRect();
    EXPECT_EQ(Size(layer.width, layer.height), Size(2 + 8, 3 + 9));
}

TEST_F(TextLayoutTest, CombinedPaddingsIncludeAroundElementsAndGaps) {
    PaddedText& text = AddSurroundedText();
    EXPECT_EQ((Sides{text.GetCombinedPaddingLeft(), text.GetCombinedPaddingTop(),
                     text.GetCombinedPaddingRight(), text.GetCombinedPaddingBottom()}),
              (Sides{PADDING.left + 10 + ICON_GAP, PADDING.top + 6 + ICON_GAP,
                     PADDING.right + 20 + ICON_GAP, PADDING.bottom + 12 + ICON_GAP}));
}

TEST_F(TextLayoutTest, PossibleRectIsWhatCombinedPaddingsLeave) {
    PaddedText& text = AddSurroundedText();
    // The combined paddings are 80 wide and 88 high together. A height of MATCH_CONTENT has no
    // limit.
    EXPECT_EQ(text.GetPossibleRect(100, 50), Rect(0, 0, 20, static_cast<float>(INT_MAX - 88)));
    text.SetHeight(MATCH_PARENT);
    text.SetWidth(50);
    EXPECT_EQ(text.GetPossibleRect(100, 90), Rect(0, 0, 0, 2));
}

TEST_F(TextLayoutTest, NullRemovesAnAroundElement) {
    PaddedText& text = AddSurroundedText();
    text.SetAroundElementsRelative(nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(GetInkBounds(SK_ColorRED), Box());
    EXPECT_EQ(text.GetTargetElementLayer(UIText::ELEMENT_LEFT), nullptr);
}

TEST_F(TextLayoutTest, OnlyStartAndEndElementsFollowTheDirection) {
    Element* red = Icon(SK_ColorRED, {0, 0, 10, 20});
    for (const bool relative : {false, true}) {
        for (const int setIn : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            UIText& text = AddText(u"AA");
            root_.SetLayoutDirection(setIn);
            Draw();
            text.ResetRtlProperties();  // the setter has to find out the direction again
            if (relative) {
                text.SetAroundElementsRelative(red, nullptr, nullptr, nullptr);
            } else {
                text.SetAroundElements(red, nullptr, nullptr, nullptr);
            }
            const int otherDirection = 1 - setIn;
            for (const int direction : {setIn, otherDirection, setIn}) {
                SCOPED_TRACE(testing::Message() << relative << setIn << direction);
                root_.SetLayoutDirection(direction);
                const bool right = relative && direction == LAYOUT_DIRECTION_RTL;
                // The line is 20 wide, and the element 10.
                EXPECT_EQ(GetInkBounds(SK_ColorRED).x - text.GetLeft(), right ? 20 : 0);
                EXPECT_EQ(GetInkBounds().x - text.GetLeft(), right ? 0 : 10);
                EXPECT_EQ(text.GetAroundElements()[right ? 2 : 0], red);
                EXPECT_EQ(text.GetCombinedPaddingLeft(), right ? 0 : 10);
                EXPECT_EQ(text.VerifyTargetElement(red),
                          right ? UIText::ELEMENT_RIGHT : UIText::ELEMENT_LEFT);
            }
            root_.RemoveComponent(&text);
        }
    }
}

TEST_F(TextLayoutTest, ElementWithoutSizeTakesSpaceUntilDestroyed) {
    UIText& text = MakeText(u"AA");
    text.SetMaxTextHeight(10);
    auto icon = std::make_unique<ShapeElement>();
    text.SetAroundElements(icon.get(), nullptr, nullptr, nullptr);
    // The element gets 100 x 100, and the maximum height does not cut it off.
    EXPECT_EQ(Measure(text, ANY, ANY), Size(120, 100));
    icon.reset();
    EXPECT_EQ(Measure(text, ANY, ANY), Size(20, 10));
}

TEST_F(TextLayoutTest, ElementWhosePartsHaveNoBoundsIsAsLargeAsItsOwn) {
    const auto sizeAtLeft = [&](Element& icon) {
        UIText& text = MakeText(u"AA");
        text.SetAroundElements(&icon, nullptr, nullptr, nullptr);
        return Measure(text, ANY, ANY);
    };
    for (const bool hasBounds : {false, true}) {
        FrameAnimationElement& frames = Make<FrameAnimationElement>();
        frames.AddFrame(&Make<ShapeElement>(), /*durationMs=*/100);
        LayerElement& layers = Make<LayerElement>();
        layers.AddElement(&Make<ShapeElement>());
        for (Element* icon : {static_cast<Element*>(&frames), static_cast<Element*>(&layers)}) {
            if (hasBounds) {
                icon->SetBounds({0, 0, 50, 30});
            }
            // Without any bounds the element gets 100 x 100. The text is 20 x 20.
            EXPECT_EQ(sizeAtLeft(*icon), hasBounds ? Size(70, 30) : Size(120, 100));
        }
    }
}

TEST_F(TextLayoutTest, VectorThatLosesItsBoundsToSharedPropsGetsItsOptimalSize) {
    VectorElement& drawing = Make<VectorElement>();
    drawing.SetElementSize(/*viewportWidth=*/24, /*viewportHeight=*/24, /*width=*/50,
                           /*height=*/30);
    VectorElement& icon = Make<VectorElement>();
    icon.SetBounds({0, 0, 10, 10});
    icon.SetSharedProps(static_cast<VectorElement::VectorSharedProps*>(drawing.GetElementProps()),
                        /*copy=*/false);
    UIText& text = MakeText(u"AA");
    text.SetAroundElements(&icon, nullptr, nullptr, nullptr);
    EXPECT_EQ(Measure(text, ANY, ANY), Size(70, 30));  // the text is 20 x 20
    EXPECT_EQ(icon.GetBounds(), RectT<int>(0, 0, 50, 30));
}

TEST_F(TextLayoutTest, StyleElementForStartReplacesLeftElement) {
    Element* left = Icon(SK_ColorRED, {0, 0, 1, 1});
    Element* start = Icon(SK_ColorBLUE, {0, 0, 1, 1});
    UIText text;
    text.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    text.SetStyleElement(UIText::ELEMENT_LEFT, left);
    text.SetStyleElement(UIText::ELEMENT_START, start);
    for (int i = 0; i < 2; ++i) {
        text.ApplyStyleElementsFromAttr();  // the second call finds no stored elements
        // From right to left, the start element is on the right.
        EXPECT_THAT(text.GetAroundElements(), ElementsAre(nullptr, nullptr, start, nullptr));
    }
}

TEST_F(TextLayoutTest, StyleElementForLeftIsAtTheEndFromRightToLeft) {
    Element* left = Icon(SK_ColorRED, {0, 0, 1, 1});
    Element* top = Icon(SK_ColorBLUE, {0, 0, 1, 1});
    UIText text;
    text.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    text.SetStyleElement(UIText::ELEMENT_LEFT, left);
    text.SetStyleElement(UIText::ELEMENT_TOP, top);
    text.ApplyStyleElementsFromAttr();
    EXPECT_THAT(text.GetAroundElementsRelative(), ElementsAre(nullptr, top, left, nullptr));
}

TEST_F(TextLayoutTest, StyleElementsReplaceThoseOnAllSides) {
    Element* top = Icon(SK_ColorBLUE, {0, 0, 1, 1});
    UIText text;
    text.SetAroundElementsRelative(Icon(SK_ColorRED, {0, 0, 1, 1}), nullptr, nullptr, nullptr);
    text.SetStyleElement(UIText::ELEMENT_TOP, top);
    text.ApplyStyleElementsFromAttr();
    EXPECT_THAT(text.GetAroundElementsRelative(), ElementsAre(nullptr, top, nullptr, nullptr));
}

TEST_F(TextLayoutTest, StyleElementsHaveNoEffectWithHostObject) {
    Element* a = Icon(SK_ColorRED, {0, 0, 1, 1});
    Element* b = Icon(SK_ColorBLUE, {0, 0, 1, 1});
    UIText text;
    text.SetObjectBound();
    text.SetAroundElementsRelative(nullptr, b, a, nullptr);  // as the host object does itself
    text.SetStyleElement(UIText::ELEMENT_BOTTOM, a);
    text.ApplyStyleElementsFromAttr();
    EXPECT_THAT(text.GetAroundElementsRelative(), ElementsAre(nullptr, b, a, nullptr));
}

TEST_F(TextLayoutTest, BaselineDistancesWithinTheFontSetNoPadding) {
    UIText& text = AddText(u"A");
    text.SetPaddingForText(false);
    // The font alone needs as much above and below the baseline.
    text.SetFirstBaselineToTopHeight(16);
    text.SetLastBaselineToBottomHeight(3);
    EXPECT_FALSE(text.HasPadding());
}

TEST_F(TextLayoutTest, BaselineDistancesSetPaddings) {
    UIText& text = AddText(u"A");
    for (const bool fontPadding : {false, true}) {
        text.SetPaddingForText(fontPadding);
        text.SetFirstBaselineToTopHeight(50);
        text.SetLastBaselineToBottomHeight(30);
        EXPECT_EQ(GetInkBounds(), Box(0, 50 - 14, 8, 14));  // the ink stands on the baseline
        EXPECT_EQ(text.GetHeight(), 50 + 30);
    }
    EXPECT_EQ(text.GetFirstBaselineToTopHeight(), 50);
    EXPECT_EQ(text.GetLastBaselineToBottomHeight(), 30);
}

}  // namespace

}  // namespace KIVO::QOR
