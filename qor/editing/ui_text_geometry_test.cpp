// Where the letters and the selection of a text are, and which letter or link a tap finds.
#include <functional>
#include <utility>

#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/text/rich/interactive_styles.h"
#include "qor/text/rich/rich_text.h"

namespace KIVO::QOR {
namespace {

TEST_F(TextEditing, TapBehindConvertedTextMovesCursorToEnd) {
    UIText& text = AddFocused(u"stra\u00DFe", {0, 0, 150, 20});  // 6 letters, but 7 in capitals
    text.SetTextConversion(UIText::ConversionType::UPPER_CASE);
    Draw();
    touch_.Tap({140, 10});
    EXPECT_EQ(SelectionOf(text), Ends(6, 6));

    // A long press that is moved behind the text selects up to its end.
    LongPress(text, {5, 10});
    touch_.Move({140, 10});
    touch_.Up();
    EXPECT_EQ(SelectionOf(text), Ends(0, 6));
}

TEST_F(TextEditing, BoundingRectIncludesAdditivePadding) {
    struct Boxed : UIText {
        using UIText::UIText;
        int GetAdditivePaddingLeft() const override { return 30; }
    };
    Boxed& text = AddText<Boxed>(RepeatA(3), {0, 0, 150, 20});
    text.SetPadding(5, 0, 0, 0);
    const RectT<int> ink = GetInkBounds();
    Rect bounds;
    text.GetBoundingRect(/*line=*/0, bounds);
    EXPECT_EQ(bounds.x, ink.x);
}

TEST_F(TextEditing, OffsetsAndPointsMapBothWays) {
    const struct {
        std::u16string source;
        bool multiple;
        Vector2<int> scroll;
    } cases[] = {
        {RepeatA(30), false, {70, 0}},
        {std::u16string(30, u'\u05D0'), false, {-70, 0}},
        {RepeatA(60), true, {0, 20}},
    };
    for (const auto& test : cases) {
        SCOPED_TRACE(&test - cases);
        UIText& text = AddText(test.source, {20, 30, 120, 60});
        text.SetMultipleLine(test.multiple, /*updateConversion=*/true);
        text.SetPadding(15, 10, 5, 10);
        text.SetScrollable(true);
        Draw();
        text.ScrollTo(test.scroll.x, test.scroll.y);
        ASSERT_EQ(Vector2<int>(text.GetScrollX(), text.GetScrollY()), test.scroll);

        // Offset 12 is in view. If there are several lines, of ten letters each, it is in line 1.
        // The text lies at (20, 30), and its coordinates begin there.
        const Vector2<int> point =
            text.GetAbsoluteCursorCoordsByPosition(12) - Vector2<int>(20, 30);
        const Vector2<float> local(point.x, point.y + 5);
        EXPECT_TRUE(text.GetContentRect().Contains({point.x, point.y, 0, 20}));
        EXPECT_EQ(text.GetOffsetByCoordinates(local.x, local.y), 12u);
        EXPECT_TRUE(text.IsClickOnText(local));
        EXPECT_EQ(text.GetLineAtMotionY(local.y), test.multiple ? 1u : 0u);
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(12));
        EXPECT_TRUE(text.IsTargetCursorOffsetOutOfRange(text.Length()));
        EXPECT_FALSE(text.IsTargetCursorOffsetOutOfRange(text.FindNearestCursor(text.Length())));
    }
}

TEST_F(TextEditing, SelectionRectangleSurroundsTheHighlight) {
    UIText& text = AddFocused(RepeatA(25), {20, 30, 110, 70}, MULTIPLE_LINES);
    text.SetPadding(10, 10, 0, 0);
    // A line has room for ten letters. The first line begins at (30, 40).
    text.SetSelectText(5, 2, Rgb(SK_ColorGREEN));
    Draw();
    Controller().HandleEnded();  // hides the bubbles, which lie over the highlight
    const RectT<int> highlight = GetInkBounds(SK_ColorGREEN);
    RectT<int> rect;
    text.GetSelectionRect(rect);
    EXPECT_EQ(rect, RectT<int>(50, 40, 30, 20));
    EXPECT_EQ(rect, highlight);

    // This selection covers a part of two lines, so the rectangle is as wide as both together.
    text.SetSelectText(12, 22);
    text.GetSelectionRect(rect);
    EXPECT_EQ(rect, RectT<int>(30, 60, 100, 40));
}

TEST_F(TextEditing, LinksAndTouchStylesRespondInScrolledText) {
    ClickRichStyle& link = Make<ClickRichStyle>();
    TouchRichStyle& spot = Make<TouchRichStyle>();
    RichText& rich = Make<RichText>(RepeatA(30));
    rich.SetRichStyle(&link, 11, 13);
    rich.SetRichStyle(&spot, 11, 13);
    int clicks = 0;
    int touches = 0;
    link.SetOnClickCallback([&](auto) { ++clicks; });
    spot.SetOnTouchCallback([&](auto, auto&) {
        ++touches;
        return false;
    });
    UIText& text = AddText(u"", {10, 0, 150, 20});
    text.SetRichText(&rich);
    text.SetPadding(30, 0, 0, 0);
    text.SetScrollable(true);
    Draw();
    text.ScrollTo(100, 0);

    // The link lies on letters 11 and 12. Scrolled by 100, they are between 50 and 70.
    touch_.Tap({130, 10});
    EXPECT_EQ(text.GetScrollX(), 100) << "a tap does not scroll";
    EXPECT_EQ(clicks + touches, 0);

    touch_.Tap({60, 10});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(touches, 2);  // the finger goes down and up
}

TEST_F(TextEditing, RowIsClickableAgainWhenTextLosesLink) {
    ClickRichStyle& link = Make<ClickRichStyle>();
    std::string opened;
    link.SetOnClickCallback([&](auto) { opened = "link"; });
    RichText& linked = Make<RichText>(RepeatA(9));
    linked.SetRichStyle(&link, 0, 9);
    RichText& plain = Make<RichText>(RepeatA(9));
    auto& row = Add<UIComponentContainer>(root_, {0, 0, 200, 20});
    row.SetOnClickCallback([&](UIComponent*) { opened = "row"; });
    UIText& text = Make<UIText>();
    Place(row, text, {0, 0, 200, 20});
    const std::function<void()> removeLink[] = {
        [&] { text.SetText(u"AAA"); },
        [&] { text.SetRichText(&plain); },
    };
    for (const auto& remove : removeLink) {
        for (const bool isClickable : {false, true}) {
            text.SetClickable(isClickable);
            text.SetRichText(&linked);
            Draw();
            touch_.Tap({10, 10});
            EXPECT_EQ(std::exchange(opened, {}), "link");

            remove();
            Draw();
            touch_.Tap({10, 10});
            // A text that is clickable without links keeps the tap from the row.
            EXPECT_EQ(std::exchange(opened, {}), isClickable ? "" : "row");
        }
    }
}

TEST_F(TextEditing, TapsAndKeysStayOnTheirWrappedLine) {
    const std::u16string source = RepeatA(4) + u" " + RepeatA(8);
    UIText& field = AddFocused(source, {0, 0, 100, 40}, MULTIPLE_LINES);
    // The first line breaks at the space, which is offset 4. The second line begins at offset 5.
    touch_.Tap({80, 10});
    EXPECT_EQ(SelectionOf(field), Ends(4, 4));
    Press(KeyCode::MOVE_HOME);
    Press(KeyCode::MOVE_END);
    EXPECT_EQ(SelectionOf(field), Ends(4, 4));
    Press(KeyCode::DPAD_DOWN);
    EXPECT_EQ(SelectionOf(field), Ends(9, 9));
    Press(KeyCode::DPAD_UP, SHIFT);
    EXPECT_EQ(SelectionOf(field), Ends(9, 4));
}

TEST_F(TextEditing, TapBehindLineMissesLinkOnNextLine) {
    const std::u16string source = RepeatA(4) + u" " + RepeatA(8);
    ClickRichStyle& link = Make<ClickRichStyle>();
    RichText& rich = Make<RichText>(source);
    rich.SetRichStyle(&link, 5, 13);
    int clicks = 0;
    link.SetOnClickCallback([&](auto) { ++clicks; });
    UIText& label = AddText(u"", {0, 100, 100, 40});
    label.SetMultipleLine(true, /*updateConversion=*/true);
    label.SetRichText(&rich);
    Draw();
    // Behind the first line, and then on the link, which fills the second line.
    touch_.Tap({70, 110});
    EXPECT_EQ(clicks, 0);
    touch_.Tap({70, 130});
    EXPECT_EQ(clicks, 1);
}

TEST_F(TextEditing, TapFindsLetterInScaledOrRotatedText) {
    // Letter 7 begins at 90. The text is scaled and rotated about its centre, which is (95, 30),
    // and its group is scaled about (0, 0).
    const struct {
        float scale, rotation, groupScale;
        TouchPlayer::Point besideLetter7;  // just to the right of where letter 7 begins
    } cases[] = {{1, 0, 1, {92, 30}},
                 {2, 0, 1, {89, 30}},
                 {1, 90, 1, {95, 27}},
                 {1, 180, 1, {98, 30}},
                 {1, 0, 2, {184, 60}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        UIComponentContainer& group = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
        group.SetPivotX(0);
        group.SetPivotY(0);
        group.SetScaleX(c.groupScale);
        group.SetScaleY(c.groupScale);
        UIText& text = AddField(RepeatA(12), {20, 20, 150, 20});
        root_.RemoveComponent(&text);
        group.AddComponent(&text);
        text.SetPivotX(75);
        text.SetPivotY(10);
        text.SetScaleX(c.scale);
        text.SetScaleY(c.scale);
        text.SetRotation(c.rotation);
        Draw();
        touch_.Tap(c.besideLetter7);
        EXPECT_EQ(SelectionOf(text), Ends(7, 7));

        // A long press there drags the selected letters. They are dropped where they were, so the
        // selection stays.
        text.SetSelectText(5, 9);
        Draw();
        LongPress(text, c.besideLetter7);
        touch_.Up();
        EXPECT_EQ(SelectionOf(text), Ends(5, 9));
        root_.RemoveComponent(&group);
    }
}

}  // namespace
}  // namespace KIVO::QOR
