#include "qor/editing/ui_text_bubble_controller.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "gmock/gmock.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/ui_relief.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layout/table/ui_table_layout_manager.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_dependent_layout_manager.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/layout/ui_flex_layout_manager.h"
#include "qor/layout/ui_stack_layout_manager.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "testing/capture_log.h"
#include "testing/field_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using std::pair;
using testing::HasSubstr;
using Point = TouchPlayer::Point;

/// A bubble without a window, where 1 vp is 3 pixels. Its frame contains a margin, the knob and the
/// stem. "Bubble" is the knob in the names of the functions, and "Handle" the stem.
class BubbleTest : public EngineFixture {
protected:
    static constexpr int WIDTH = 120;  // also the height of the frame without the stem
    static constexpr int KNOB = 48;
    static constexpr int KNOB_X = (WIDTH - KNOB) / 2;
    static constexpr int MARGIN = 12;  // above the left knob, and above the line of the right one
    static constexpr int STEM_WIDTH = 6;
    static constexpr int STEM_X = (WIDTH - STEM_WIDTH) / 2;
    /// The stem is longer than the line by this, on the side away from the knob.
    static constexpr int OVERHANG = 3;

    // The place of the cursor in the parent.
    static constexpr int X = 100;
    static constexpr int LINE_TOP = 200;
    static constexpr int LINE_HEIGHT = 30;
    static constexpr int STEM_HEIGHT = LINE_HEIGHT + OVERHANG;
};

TEST_F(BubbleTest, NewBubbleIsHidden) {
    Bubble left(Bubble::LEFT);
    EXPECT_EQ(left.GetRect(), RectT<int>(0, 0, WIDTH, WIDTH));
    EXPECT_EQ(left.GetVisibility(), UIComponent::HIDDEN);
}

TEST_F(BubbleTest, LeftKnobEndsWhereLineBegins) {
    Bubble left(Bubble::LEFT);
    left.SetBubblePosition(X, LINE_TOP, LINE_HEIGHT);

    EXPECT_EQ(left.GetRect(),
              RectT<int>(X - STEM_X, LINE_TOP - KNOB - MARGIN, WIDTH, WIDTH + STEM_HEIGHT));
    EXPECT_EQ(left.GetBubbleLayer().GetRect(), RectT<int>(KNOB_X, MARGIN, KNOB, KNOB));
    EXPECT_EQ(left.GetHandleLayer().GetRect(),
              RectT<int>(STEM_X, MARGIN + KNOB, STEM_WIDTH, STEM_HEIGHT));
}

TEST_F(BubbleTest, RightKnobBeginsWhereLineEnds) {
    Bubble right(Bubble::RIGHT);
    right.SetBubblePosition(X, LINE_TOP, LINE_HEIGHT);

    EXPECT_EQ(right.GetContentPosition(), Vector2(X - STEM_X, LINE_TOP - MARGIN));
    EXPECT_EQ(right.GetHandleLayer().GetRect(),
              RectT<int>(STEM_X, MARGIN - OVERHANG, STEM_WIDTH, STEM_HEIGHT));

    // A higher line makes the stem longer, and moves the knob down.
    constexpr int GROWTH = 10;
    right.SetExcactPosition({5, 6}, LINE_HEIGHT + GROWTH);

    EXPECT_EQ(right.GetRect(), RectT<int>(5, 6, WIDTH, WIDTH + STEM_HEIGHT + GROWTH));
    EXPECT_EQ(right.GetBubbleLayer().GetPosition(), Vector2(KNOB_X, MARGIN + LINE_HEIGHT + GROWTH));
}

/// A field with twelve letters, in a line from y = 80 to 100. The cursor at offset n is at
/// x = 20 + 10 * n. The left edge of a stem there is one pixel to the left of that.
///
/// A bubble takes touches only close to its knob, not in the rest of its frame.
class BubblesTest : public FieldFixture {
protected:
    static constexpr SkColor BLUE = 0xFF0A59F7;  // of the stems, and of the ring around a knob
    static constexpr int KNOB_SIZE = 16;

    Bubble& GetBubble(Bubble::BubbleType type) { return *controller_.GetTargetBubble(type); }

    /// Returns a letter for each visible bubble: C, L or R.
    std::string GetVisibleBubbles() {
        std::string letters;
        for (const auto type : {Bubble::CURSOR, Bubble::LEFT, Bubble::RIGHT}) {
            if (controller_.IsTargetBubbleVisible(type)) {
                letters += "CLR"[type];
            }
        }
        return letters;
    }

    /// Returns the left edge of a stem at this offset of the text.
    static constexpr int ExpectedStemX(int offset) { return 20 + 10 * offset - 1; }

    int StemX(Bubble::BubbleType type) { return GetBubble(type).GetHandleLayer().GetAbsX(); }

    Point GetKnobCenter(Bubble::BubbleType type) {
        const Vector2<int> corner = GetBubble(type).GetBubbleLayer().GetAbsPosition();
        return {static_cast<float>(corner.x + KNOB_SIZE / 2),
                static_cast<float>(corner.y + KNOB_SIZE / 2)};
    }

    /// Draws two frames. After the first, the bubbles find out where the text is and what covers
    /// it. The second shows them there.
    void DrawWithBubbles() {
        Draw();
        Draw();
    }

    void PassTime(std::chrono::milliseconds time) {
        Draw();
        Advance(time);
        Draw();
    }

    void TapAt(int offset) {
        touch_.Tap({20.0f + 10 * offset, 85});
        Draw();
    }

    void Select(int start, int end) {
        field_->RequestFocus();
        field_->SetSelectText(start, end);
        Draw();
    }

    void Grab(Bubble::BubbleType type) { touch_.Down(finger_ = GetKnobCenter(type)); }

    /// Moves the finger sideways in steps of one pixel, with four steps in each frame.
    void Slide(int distance) {
        for (int step = 1; step <= std::abs(distance); ++step) {
            finger_.x += distance < 0 ? -1 : 1;
            touch_.Move(finger_);
            if (step % 4 == 0) {
                Draw();
            }
        }
        Draw();
    }

    void LetGo() {
        touch_.Up();
        Draw();
    }

    UITextBubbleController& controller_ = *UITextBubbleController::GetInstance();
    HostOwned<UITextField>& field_ = AddField(std::u16string(12, u'A'));
    Point finger_;
};

TEST_F(BubblesTest, CursorBubbleHidesFiveSecondsAfterLastTap) {
    Select(3, 3);
    EXPECT_EQ(GetVisibleBubbles(), "");  // the focus alone does not show the bubble

    TapAt(1);
    PassTime(3s);
    TapAt(9);
    PassTime(4900ms);
    EXPECT_EQ(GetVisibleBubbles(), "C");
    EXPECT_EQ(GetBubble(Bubble::CURSOR).GetBubbleLayer().GetWidth(), KNOB_SIZE);
    EXPECT_EQ(GetKnobCenter(Bubble::CURSOR), Point(110, 108));  // at offset 9, below the line
    EXPECT_EQ(received.At(110, 114), BLUE);                     // the ring around the knob

    PassTime(100ms);
    EXPECT_EQ(GetVisibleBubbles(), "");
    EXPECT_EQ(received.At(110, 114), SK_ColorWHITE);
}

TEST_F(BubblesTest, TouchesOnLineBesideCursorReachText) {
    TapAt(4);
    TapAt(5);  // inside the frame of the bubble that the first tap has shown
    EXPECT_EQ(SelectionOf(*field_), pair(5, 5));
    EXPECT_EQ(GetVisibleBubbles(), "C");

    touch_.Down({65, 85});
    Advance(600ms);
    touch_.Up();
    Draw();
    EXPECT_EQ(SelectionOf(*field_), pair(0, 12));  // the long press has selected the only word
}

TEST_F(BubblesTest, TapBesideSelectionPlacesCursor) {
    for (const int offset : {1, 11}) {
        Select(2, 10);
        TapAt(offset);
        EXPECT_EQ(SelectionOf(*field_), pair(offset, offset));
    }
}

TEST_F(BubblesTest, TapBesideKnobReachesOtherField) {
    UITextField& above = *AddField(u"A", {20, 32, 160, 25});
    UITextField& below = *AddField(u"A", {20, 128, 160, 25});
    const auto tap = [&] { TapAt(4); };
    const auto tapFocusedField = [&] {
        Select(4, 4);
        TapAt(4);
    };
    const auto selectLetters = [&] { Select(4, 6); };
    for (const auto& showBubbles :
         std::initializer_list<std::function<void()>>{tap, tapFocusedField, selectLetters}) {
        for (UITextField* other : {&above, &below}) {
            showBubbles();
            ASSERT_NE(GetVisibleBubbles(), "");
            touch_.Tap({65, static_cast<float>(other->GetTop() + 5)});
            Draw();
            EXPECT_TRUE(other->IsFocused()) << other->GetTop();
        }
    }
}

TEST_F(BubblesTest, FingerBesideKnobDragsBubble) {
    Select(4, 6);
    finger_ = GetKnobCenter(Bubble::RIGHT) + Point(12, 12);  // the knob has a radius of 8 pixels
    touch_.Down(finger_);
    Slide(20);
    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(4, 8));
}

TEST_F(BubblesTest, TypingHidesTheCursorBubble) {
    UITextField& below = *AddField(u"", {20, 105, 160, 25});  // the knob covers a part of it
    TapAt(4);
    ASSERT_EQ(GetVisibleBubbles(), "C");

    KeyEvent key = KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::A);
    key.character = 'A';
    root_.DispatchKeyEvent(key);
    Draw();
    EXPECT_EQ(GetVisibleBubbles(), "");
    touch_.Tap({70, 110});  // where the knob would be after the new letter
    EXPECT_TRUE(below.IsFocused());
}

TEST_F(BubblesTest, BubblesHideWhenTextBecomesUnselectable) {
    Select(2, 10);
    field_->SetTextSelectable(false);
    Draw();
    EXPECT_EQ(GetVisibleBubbles(), "");
    EXPECT_TRUE(field_->IsFocused());
}

TEST_F(BubblesTest, EmptyAndTransparentComponentsDoNotHideBubbles) {
    Select(2, 10);
    UIComponentContainer& layer = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
    Add(layer, {0, 0, 200, 200});
    UIComponent& faded = Add(layer, {0, 0, 200, 200});
    Paint(faded, SK_ColorRED);
    faded.SetAlpha(0);
    DrawWithBubbles();
    EXPECT_EQ(GetVisibleBubbles(), "LR");
}

TEST_F(BubblesTest, BubblesHideWhilePanelCoversTheirLetters) {
    Select(2, 10);
    EXPECT_EQ(GetVisibleBubbles(), "LR");

    // The left letter is at x = 40, and the right one at 120.
    UIComponentContainer& layer = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
    UIComponent& panel = Add(layer, {0, 60, 100, 60});
    Paint(panel, SK_ColorGREEN);
    DrawWithBubbles();
    EXPECT_EQ(GetVisibleBubbles(), "R");
    EXPECT_EQ(received.At(39, 70), SK_ColorGREEN);  // where the left knob was

    layer.RemoveComponent(&panel);
    DrawWithBubbles();
    EXPECT_EQ(GetVisibleBubbles(), "LR");
}

TEST_F(BubblesTest, BubblesFollowOffsetsInScaledText) {
    field_->SetPivotX(0);
    field_->SetPivotY(0);
    field_->SetScaleX(0.5f);
    field_->SetScaleY(0.5f);
    Draw();
    Select(2, 8);
    Draw();
    // In the scaled text, offset n is at x = 20 + 5 * n. The line is 10 pixels high, and the stem
    // one pixel longer.
    EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)), pair(29, 59));  // offsets 2 and 8
    EXPECT_EQ(GetBubble(Bubble::RIGHT).GetHandleLayer().GetHeight(), 11);

    Grab(Bubble::RIGHT);
    Slide(10);  // by two letters
    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(2, 10));
}

TEST_F(BubblesTest, LayoutManagersOfRootIgnoreBubbles) {
    root_.SetPadding(15, 10, 0, 0);
    UIComponent& next = Add(root_, {20, 130, 20, 20});
    UILayoutManager* const managers[] = {
        root_.GetLayoutManager(),          &Make<UIDirectionalLayoutManager>(),
        &Make<UIStackLayoutManager>(),     &Make<UIFlexLayoutManager>(),
        &Make<UIDependentLayoutManager>(), &Make<UITableLayoutManager>(),
    };
    for (UILayoutManager* manager : managers) {
        SCOPED_TRACE(std::ranges::find(managers, manager) - std::begin(managers));
        root_.SetLayoutManager(manager);
        field_->ClearFocus();
        Draw();
        const Vector2<int> nextBefore = next.GetLocationOnScreen();

        Select(2, 8);
        root_.BringChildToFront(&next);  // bubbles that take room would now move it
        DrawWithBubbles();

        EXPECT_EQ(next.GetLocationOnScreen(), nextBefore);
        const Vector2<int> corner = field_->GetLocationOnScreen();
        EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)),
                  pair(corner.x + 19, corner.x + 79));  // offsets 2 and 8
        // The stem begins one pixel above the line.
        EXPECT_EQ(GetBubble(Bubble::RIGHT).GetHandleLayer().GetAbsY(), corner.y - 1);
        EXPECT_EQ(GetBubble(Bubble::RIGHT).GetWidth(), 40);  // its own width
    }
}

TEST_F(BubblesTest, SpecialRootsKeepBubblesAsDirectChildren) {
    Bubble bubble(Bubble::CURSOR);
    // Other children of these two go to a container inside them.
    UIAdaptiveBoxLayout boxes;
    UISlideDrawer drawer;
    for (UIComponentContainer* root :
         std::initializer_list<UIComponentContainer*>{&boxes, &drawer}) {
        EXPECT_TRUE(root->AddComponent(&bubble));
        EXPECT_EQ(bubble.GetParent(), root);
        EXPECT_TRUE(IsFloating(bubble));
        EXPECT_TRUE(root->RemoveComponent(&bubble));
        EXPECT_EQ(bubble.GetParent(), nullptr);
    }
}

TEST_F(BubblesTest, RootPaddingDoesNotClipBubbles) {
    root_.SetPadding(15, 0, 0, 0);
    field_->SetPosition({0, 80});
    Draw();
    Select(0, 4);
    Draw();
    const Point knob = GetKnobCenter(Bubble::LEFT);
    // The left half of the knob lies over the padding. Its ring is blue.
    EXPECT_EQ(received.At(static_cast<int>(knob.x) - 7, static_cast<int>(knob.y)), BLUE);
}

TEST_F(BubblesTest, BubblesIgnoreTransitionOfRoot) {
    UIComponentTransition transition;
    root_.SetComponentTransition(&transition);  // fades other children in and out
    Select(2, 8);
    Draw();
    EXPECT_EQ(GetBubble(Bubble::RIGHT).GetAlpha(), 1);
    field_->ClearFocus();
    EXPECT_FALSE(GetBubble(Bubble::RIGHT).IsAddedToScene());
    root_.SetComponentTransition(nullptr);
}

TEST_F(BubblesTest, BubblesAreAboveRaisedComponents) {
    UIComponent& card = Add(root_, {20, 106, 160, 60});
    card.GetRelief().SetTranslationZ(5);
    Paint(card, SK_ColorGREEN);
    Select(2, 8);
    Draw();
    EXPECT_EQ(received.At(99, 114), BLUE);  // the ring around the right knob

    card.SetClickable(true);  // so the card would take the finger if it was above the bubble
    Grab(Bubble::RIGHT);
    Slide(20);
    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(2, 10));
}

TEST_F(BubblesTest, ScrollMovesBubblesAndCallsListener) {
    field_->SetText(std::u16string(40, u'A'));
    field_->SetOnScrollChangeCallback(EventRecorder("scroll"));
    Draw();
    Select(8, 4);
    field_->ScrollTo(20, 0);
    Draw();
    EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)),
              pair(ExpectedStemX(4) - 20, ExpectedStemX(8) - 20));
    EXPECT_EQ(TakeEvents(), "scroll");
}

TEST_F(BubblesTest, SelectionBubblesHideOutOfView) {
    field_->SetText(std::u16string(40, u'A'));
    Draw();
    Select(8, 2);  // backwards, but the left bubble is at 2 all the same
    EXPECT_EQ(GetVisibleBubbles(), "LR");
    EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)),
              pair(ExpectedStemX(2), ExpectedStemX(8)));
    field_->ScrollTo(50, 0);
    Draw();
    EXPECT_EQ(GetVisibleBubbles(), "R");
    EXPECT_EQ(received.At(ExpectedStemX(8) - 50, 98), BLUE);

    // The hidden bubble must not request frames for ever.
    for (int frame = 0; frame < 200; ++frame) {
        Tick();
    }
    EXPECT_FALSE(IsFrameRequested());
}

TEST_F(BubblesTest, HandleEndedHidesVisibleBubbles) {
    Select(2, 8);
    ASSERT_EQ(GetVisibleBubbles(), "LR");
    controller_.HandleEnded();
    EXPECT_EQ(GetVisibleBubbles(), "");

    EXPECT_THAT(CaptureLog([&] { controller_.HandleEnded(); }),
                HasSubstr("No visible bubble to hide."));
}

TEST_F(BubblesTest, BubblesFollowMovedText) {
    Select(2, 8);
    field_->SetPosition({5, 100});
    DrawWithBubbles();
    EXPECT_EQ(received.At(24, 118), BLUE);          // the left stem
    EXPECT_EQ(received.At(39, 90), SK_ColorWHITE);  // where the left stem was
}

TEST_F(BubblesTest, BubblesAreNotFocusable) {
    Select(2, 8);
    EXPECT_FALSE(GetBubble(Bubble::RIGHT).CanTakeFocus());
}

TEST_F(BubblesTest, BubblesLeaveRootWithRemovedText) {
    Select(2, 8);
    root_.RemoveComponent(field_.get());
    EXPECT_EQ(GetBubble(Bubble::RIGHT).GetParent(), nullptr);
}

TEST_F(BubblesTest, CursorAtTheEdgeMovesInside) {
    Select(0, 0);
    // The text is 160 pixels wide, and the cursor 2.
    const struct {
        bool multipleLine;
        int left, fixedLeft;
    } cases[] = {
        {false, -1, 0},
        {false, -2, 0},
        {false, 160, 158},
        // A single line can scroll sideways. Further outside, its cursor is out of view, and stays.
        {false, -3, -3},
        {false, 161, 161},
        {true, -10, 0},
        {true, 169, 158},
    };
    for (const auto& [multipleLine, left, fixedLeft] : cases) {
        field_->SetMultipleLine(multipleLine, /*updateConversion=*/true);
        Vector2 position(left + 1, 10);  // the middle of the cursor, and the top of its line
        int shift = 0;
        controller_.CalculateFixWidth(position, shift);
        EXPECT_EQ(position, Vector2(fixedLeft, 9)) << left;  // it begins one pixel above the line
        EXPECT_EQ(shift, fixedLeft - left) << left;
    }
}

TEST_F(BubblesTest, EachTextHasItsOwnBubbleLook) {
    ShapeElement& knob = Make<ShapeElement>();
    field_->SetSelectionLeftBubbleElement(&knob);
    field_->SetLeftBubbleSize(10, 50);
    Select(2, 8);
    EXPECT_EQ(controller_.GetBubbleElement(Bubble::LEFT), &knob);
    // The knob is centred in a frame 40 pixels wide, one pixel below its top.
    EXPECT_EQ(GetBubble(Bubble::LEFT).GetBubbleLayer().GetRect(), RectT<int>(15, 1, 10, 50));

    AddField(u"A", {20, 140, 160, 25})->RequestFocus();
    EXPECT_EQ(controller_.GetBubbleElement(Bubble::LEFT),
              controller_.GetDefaultBubbleElement(Bubble::LEFT));
    EXPECT_EQ(GetBubble(Bubble::LEFT).GetBubbleLayer().GetHeight(), KNOB_SIZE);
}

TEST_F(BubblesTest, DestroyedElementLeavesDefaultKnob) {
    Select(2, 8);
    for (const auto type : {Bubble::LEFT, Bubble::RIGHT}) {
        auto knob = std::make_unique<ShapeElement>();
        knob->SetColor(Colors::RgbColor::FromArgbInt(SK_ColorRED));
        field_->SetSelectionLeftBubbleElement(knob.get());
        field_->SetSelectionRightBubbleElement(knob.get());
        const auto getKnobColor = [&] {
            Draw();
            return received.At(static_cast<int>(GetKnobCenter(type).x),
                               static_cast<int>(GetKnobCenter(type).y));
        };
        EXPECT_EQ(getKnobColor(), SK_ColorRED);

        knob.reset();
        EXPECT_EQ(controller_.GetBubbleElement(type), controller_.GetDefaultBubbleElement(type));
        EXPECT_EQ(getKnobColor(), SK_ColorWHITE);
    }
}

TEST_F(BubblesTest, CursorFollowsDraggedBubble) {
    TapAt(2);
    field_->SetOnCursorChangeCallback(
        [](uint32_t start, uint32_t) { Note(std::to_string(start)); });
    Grab(Bubble::CURSOR);
    Slide(5);
    EXPECT_FALSE(controller_.IsBubbleDragging());  // a drag begins after more than 5 pixels

    Slide(28);
    EXPECT_EQ(TakeEvents(), "3, 4, 5");
    EXPECT_EQ(StemX(Bubble::CURSOR), ExpectedStemX(2) + 5 + 28);  // the bubble follows the finger
    // Only a drag shows the stem.
    EXPECT_EQ(GetBubble(Bubble::CURSOR).GetHandleLayer().GetAlpha(), 1);

    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(5, 5));
    EXPECT_EQ(StemX(Bubble::CURSOR), ExpectedStemX(5));
    EXPECT_EQ(GetBubble(Bubble::CURSOR).GetHandleLayer().GetAlpha(), 0);
}

TEST_F(BubblesTest, BubblesSwapWhenDraggedPastEachOther) {
    ShapeElement& knob = Make<ShapeElement>();
    field_->SetSelectionLeftBubbleElement(&knob);
    Select(2, 4);
    Bubble& dragged = GetBubble(Bubble::LEFT);

    Grab(Bubble::LEFT);
    Slide(60);                                       // from offset 2 to 8
    EXPECT_EQ(&GetBubble(Bubble::RIGHT), &dragged);  // the left bubble has become the right one
    EXPECT_EQ(SelectionOf(*field_), pair(4, 8));
    LetGo();
    EXPECT_FALSE(controller_.IsBubbleDragging());
    EXPECT_EQ(controller_.GetBubbleElement(Bubble::LEFT), &knob);  // each end keeps its own look

    Grab(Bubble::RIGHT);
    Slide(-70);  // from offset 8 to 1
    LetGo();
    EXPECT_EQ(std::minmax({field_->GetSelectionStart(), field_->GetSelectionEnd()}), pair(1, 4));
    EXPECT_EQ(GetVisibleBubbles(), "LR");
    EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)),
              pair(ExpectedStemX(1), ExpectedStemX(4)));
}

TEST_F(BubblesTest, BubblesFollowOffsetsInRightToLeftWindow) {
    root_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    Select(2, 4);
    Draw();
    const auto x = [&](int offset) { return field_->GetAbsoluteCursorCoordsByPosition(offset).x; };
    EXPECT_EQ(pair(StemX(Bubble::LEFT), StemX(Bubble::RIGHT)), pair(x(2) - 1, x(4) - 1));

    Grab(Bubble::RIGHT);
    Slide(30);
    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(2, 7));
}

TEST_F(BubblesTest, RemovedBubblesReturnToRoot) {
    Select(2, 4);
    root_.RemoveComponent(&GetBubble(Bubble::LEFT));
    controller_.CheckBubbleParentState();
    EXPECT_EQ(GetBubble(Bubble::LEFT).GetParent(), &root_);

    // A new selection returns them too, and writes the type of the missing bubble to the log.
    root_.RemoveComponent(&GetBubble(Bubble::RIGHT));
    EXPECT_THAT(CaptureLog([&] { field_->SetSelectText(2, 5); }), HasSubstr("parent gone: 2"));
    EXPECT_EQ(GetBubble(Bubble::RIGHT).GetParent(), &root_);
}

TEST_F(BubblesTest, LongPressDragsBubble) {
    Select(2, 4);
    Grab(Bubble::RIGHT);
    Advance(600ms);
    ASSERT_TRUE(controller_.IsBubbleDragging());
    Slide(40);
    LetGo();
    EXPECT_EQ(SelectionOf(*field_), pair(2, 8));
    EXPECT_FALSE(controller_.IsBubbleDragging());
}

TEST_F(BubblesTest, DragEndsAfterSecondWithoutTouchEvent) {
    Select(2, 4);
    Grab(Bubble::RIGHT);
    Slide(23);
    PassTime(900ms);
    touch_.Move(finger_);  // an event counts even if the finger has not moved
    PassTime(900ms);
    EXPECT_TRUE(controller_.IsBubbleDragging());

    EXPECT_THAT(CaptureLog([&] { PassTime(100ms); }), HasSubstr("drag action terminated."));

    Slide(30);
    EXPECT_FALSE(controller_.IsBubbleDragging());
    EXPECT_EQ(StemX(Bubble::RIGHT), ExpectedStemX(6));  // where the drag has ended
    LetGo();
}

TEST_F(BubblesTest, BubbleDraggedBeyondEdgeExtendsSelectionSlowly) {
    field_->SetText(std::u16string(500, u'A'));
    Draw();
    Select(2, 10);
    Grab(Bubble::RIGHT);
    Slide(70);                       // to x = 190, beyond the end of the field at 180
    for (int i = 0; i < 100; ++i) {  // a trembling finger must not speed it up
        touch_.Move(finger_ + Point(static_cast<float>(i % 2), 0));
    }
    const int end = field_->GetSelectionEnd();
    EXPECT_LE(end, 18);  // 16 letters fit into the field

    for (int i = 0; i < 60; ++i) {  // a second, in which the selection grows by some 25 letters
        Advance(FRAME);
        Draw();
    }
    EXPECT_GT(field_->GetSelectionEnd(), end + 10);
    EXPECT_LT(field_->GetSelectionEnd(), end + 40);

    LetGo();
    const int last = field_->GetSelectionEnd();
    PassTime(500ms);
    EXPECT_EQ(SelectionOf(*field_), pair(2, last));  // it has stopped growing
}

TEST_F(BubblesTest, TextMayBeDestroyedDuringDrag) {
    TapAt(2);
    field_->SetOnCursorChangeCallback([&](uint32_t, uint32_t) { field_.reset(); });
    Grab(Bubble::CURSOR);
    Slide(20);
    LetGo();
    EXPECT_TRUE(controller_.IsInvalid());
    EXPECT_FALSE(controller_.IsBubbleDragging());
    EXPECT_EQ(GetBubble(Bubble::CURSOR).GetParent(), nullptr);

    AddField(u"AA")->RequestFocus();
    EXPECT_EQ(GetVisibleBubbles(), "");  // the next text does not inherit the bubble
}

TEST_F(BubblesTest, BubblesMoveBetweenWindows) {
    UIComponentContainer& otherRoot = Make<UIComponentContainer>();
    OpenWindow(otherRoot);
    UITextField& other = Add<UITextField>(otherRoot, FIELD);
    Select(2, 4);

    controller_.SetFocusedText(&other);
    EXPECT_EQ(GetBubble(Bubble::LEFT).GetParent(), &otherRoot);
    field_->SetSelectText(2, 4);
    EXPECT_EQ(GetBubble(Bubble::LEFT).GetParent(), &root_);
    EXPECT_EQ(GetVisibleBubbles(), "LR");
}

}  // namespace
}  // namespace KIVO::QOR
