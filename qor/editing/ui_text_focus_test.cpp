// What a text does when its focus or its state changes.
#include <chrono>
#include <functional>
#include <memory>

#include "gtest/gtest.h"
#include "qor/editing/text_editing_fixture.h"
#include "qor/layer/ui_element_layer.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;

TEST_F(TextEditing, LosingFocusEndsSelectionCursorAndBubbles) {
    const std::function<void(UIText&)> ways[] = {
        [](UIText& text) { text.ClearFocus(); },
        [](UIText& text) { text.SetEnabled(false); },
        [](UIText& text) { text.SetVisibility(UIText::INVISIBLE); },
        [](UIText& text) { text.GetParent()->SetVisibility(UIText::INVISIBLE); },
    };
    for (const auto& lose : ways) {
        // `lose` is a reference into the array, so the subtraction gives the index of the way that
        // failed, for example 2 for hiding the text itself.
        SCOPED_TRACE(&lose - ways);
        UIText& text = AddFocused(RepeatA(6));
        text.SetSelectText(1, 1);  // the cursor must not return to this place
        text.SetSelectText(2, 4);
        ASSERT_TRUE(Controller().IsBubbleShowing());

        lose(text);

        EXPECT_FALSE(text.IsFocused());
        Draw();
        // The selection from 2 to 4 collapses to its end. Offset 2 would mean that it collapsed to
        // the start, and 1 that the earlier cursor came back.
        EXPECT_EQ(SelectionOf(text), Ends(4, 4));
        EXPECT_FALSE(text.IsTextSelected());
        EXPECT_EQ(text.GetCursorLayer()->GetAlpha(), 0);
        EXPECT_EQ(Controller().GetTargetBubble(Bubble::LEFT)->GetParent(), nullptr);
    }
}

TEST_F(TextEditing, DisablingStopsInputOnlyOfFocusedText) {
    int stops = 0;
    auto& inputMethod = *UIInputMethodWrapper::GetInstance()->GetCallback();
    inputMethod.isAvailable = [] { return true; };
    // Counts the calls, so that a second stop for the same loss of focus would show as well.
    inputMethod.stopInput = [&](int) { return ++stops; };
    UIText& other = AddField(u"", {0, 50, 100, 20});
    UIText& text = AddFocused(u"");

    // This text has no focus, so the bubbles are not attached to it and ClearFocusWhenDisabled
    // must leave the input running.
    other.SetEnabled(false);
    EXPECT_EQ(stops, 0);
    text.SetEnabled(false);
    EXPECT_EQ(stops, 1);
}

TEST_F(TextEditing, SelectionChangeTakesBubblesBackFromOtherWindow) {
    UIText& other = AddField(RepeatA(6), {0, 50, 100, 20});
    UIText& text = AddFocused(RepeatA(6));
    Controller().SetFocusedText(&other);  // as if `other` had the focus in another window
    // The key still goes to `text`, whose cursor moves from 0 to 1. That change alone must make
    // the controller point to `text` again.
    Press(KeyCode::DPAD_RIGHT);
    EXPECT_TRUE(Controller().IsCurrentComponentMatch(&text));
    EXPECT_EQ(text.GetCursorPosition(), 1u);
    EXPECT_EQ(other.GetCursorPosition(), 0u);
}

TEST_F(TextEditing, ElementSharedByBubblesMayBeDestroyed) {
    UIText& text = AddFocused(RepeatA(6));
    auto knob = std::make_unique<ShapeElement>();
    text.SetSelectionLeftBubbleElement(knob.get());
    text.SetSelectionRightBubbleElement(knob.get());
    // Both bubbles hold the same element, so releasing it on the left must not take it from the
    // right.
    text.SetSelectionLeftBubbleElement(nullptr);
    EXPECT_EQ(Controller().GetBubbleElement(Bubble::RIGHT), knob.get());
    // The test owns the element and the text got only a raw pointer. After this, the getter must
    // fall back to the default element instead of returning the old address.
    knob.reset();
    EXPECT_EQ(text.GetSelectionRightBubbleElement(),
              Controller().GetDefaultBubbleElement(Bubble::RIGHT));
}

TEST_F(TextEditing, MarqueeRunsWhileFocusedOrSelected) {
    // Because of the gap, GetInkBounds changes when the text moves.
    UIText& label = AddText(u"A" + std::u16string(40, u' ') + RepeatA(20), {0, 0, 100, 20});
    label.SetEllipsize(QORPaint::MARQUEE);
    label.SetFocusableInTouchMode(true);
    // Watches up to 30 frames of 100 ms, so false means that the ink stayed in place for 3
    // seconds.
    const auto isMoving = [&] {
        const RectT<int> before = GetInkBounds();
        for (int frame = 0; frame < 30; ++frame) {
            Tick(100ms);
            if (GetInkBounds() != before) {
                return true;
            }
        }
        return false;
    };
    EXPECT_FALSE(isMoving());
    // Selection starts the marquee in SetSelected, while focus starts it through OnFocusChanged,
    // so each is tried without the other.
    label.SetSelected(true);
    EXPECT_TRUE(isMoving());
    label.SetSelected(false);
    EXPECT_FALSE(isMoving());
    label.RequestFocus();
    EXPECT_TRUE(isMoving());
    label.ClearFocus();
    EXPECT_FALSE(isMoving());
}

}  // namespace
}  // namespace KIVO::QOR
