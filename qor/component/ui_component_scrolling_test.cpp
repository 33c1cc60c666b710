#include "qor/component/ui_component_tree_observer.h"
#include "qor/scroll/scroller.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using Mode = UIComponent::Mode;
using ScrollBarMode = UIComponent::ScrollBarMode;
using ScrollState = UIComponent::ScrollState;

constexpr SkColor THUMB = SK_ColorRED;
constexpr SkColor TRACK = SK_ColorBLUE;

class ScrollingTest : public InputFixture {
protected:
    /// Shows a quarter of its content on either axis.
    struct View : UIComponent {
        int GetScrollContentWidth() const override { return range; }
        int GetScrollContentHeight() const override { return range; }
        void OnScrollerFinished() override {
            Note("finished");
            UIComponent::OnScrollerFinished();
        }
        using UIComponent::overscroll_;

        int range = 800;
    };

    ScrollingTest() {
        view_->SetScrollbarColor(Colors::RgbColor::FromArgbInt(THUMB));
        view_->SetScrollbarBackgroundColor(Colors::RgbColor::FromArgbInt(TRACK));
        Draw();
    }

    SkColor DrawnAt(int x, int y) {
        Draw();
        return host.At(x, y);
    }

    HostOwned<View>& view_ = AddHostOwned<View>({0, 0, 200, 200});
};

TEST_F(ScrollingTest, ScrollToTellsCallbackListenersAndObserverOfAChange) {
    view_->SetOnScrollChangeCallback([](UIComponent*, int x, int y, int oldX, int oldY) {
        Note(testing::PrintToString(std::vector{x, y, oldX, oldY}));
    });
    UIComponent::ScrollCallback listener{EventRecorder("listener")};
    view_->AddScrollChangedCallback(&listener);
    view_->GetTreeObserver()->AddOnScrollChangedCallback(EventRecorder("observer"));
    view_->ScrollTo(1, 2);
    view_->ScrollTo(1, 2);
    EXPECT_EQ(TakeEvents(), "{ 1, 2, 0, 0 }, listener, observer");
    view_->RemoveScrollChangedCallback(&listener);
    view_->ScrollBy(10, -20);
    EXPECT_EQ(TakeEvents(), "{ 11, -18, 1, 2 }, observer");
}

TEST_F(ScrollingTest, AListenerMayRemoveItselfAndOthersOrDestroyTheComponent) {
    UIComponent::ScrollStateCallback first, second{EventRecorder("second")},
        third{EventRecorder("third")};
    first.function = [&](UIComponent*, ScrollState) {
        view_->RemoveScrollStateChangedCallback(&first);
        view_->RemoveScrollStateChangedCallback(&second);
    };
    for (auto* listener : {&first, &second, &third}) {
        view_->AddScrollStateChangedCallback(listener);
    }
    view_->SetOnScrollStateCallback(EventRecorder("callback"));
    view_->SetScrollState(ScrollState::DRAGGING);
    view_->SetScrollState(ScrollState::DRAGGING);
    EXPECT_EQ(TakeEvents(), "callback, third");

    UIComponent::ScrollCallback killer{[&](auto...) { view_.reset(); }},
        late{EventRecorder("late")};
    view_->AddScrollChangedCallback(&killer);
    view_->AddScrollChangedCallback(&late);
    view_->ScrollTo(0, 1);
    EXPECT_EQ(TakeEvents(), "late");
}

TEST_F(ScrollingTest, StraightBarsShowFromAScrollUntilItHasFinished) {
    view_->SetVerticalScrollBarEnabled(true);
    view_->SetHorizontalScrollBarEnabled(true);
    EXPECT_EQ(DrawnAt(195, 10), SK_ColorWHITE);

    view_->ScrollTo(200, 400);
    Draw();
    const std::tuple<int, int, SkColor> pixels[] = {
        {195, 99, TRACK}, {190, 100, THUMB}, {199, 149, THUMB},         {195, 150, TRACK},
        {49, 195, TRACK}, {50, 190, THUMB},  {189, 120, SK_ColorWHITE}, {100, 195, TRACK}};
    for (const auto& [x, y, color] : pixels) {
        EXPECT_EQ(host.At(x, y), color) << x << " " << y;
    }
    EXPECT_TRUE(view_->IsHitScrollBar(195, 120));
    EXPECT_FALSE(view_->IsHitScrollBar(70, 195));

    view_->OnScrollerFinished();
    EXPECT_EQ(DrawnAt(195, 120), SK_ColorWHITE);
    view_->SetScrollbarFadingEnabled(false);
    EXPECT_EQ(DrawnAt(195, 120), THUMB);
    view_->SetVerticalScrollBarEnabled(false);
    EXPECT_EQ(DrawnAt(195, 120), SK_ColorWHITE);
    view_->range = 0;
    view_->RequestLayout();
    EXPECT_EQ(DrawnAt(70, 195), SK_ColorWHITE);
}

TEST_F(ScrollingTest, ABarFollowsDirectionThicknessAndOverlap) {
    view_->SetScrollbarFadingEnabled(false);
    view_->SetScrollbarThickness(6);
    view_->SetScrollbarOverlapEnabled(false);
    view_->SetVerticalScrollBarEnabled(true);
    Draw();
    EXPECT_EQ(view_->GetVerticalScrollBar()->GetRect(), RectT(194, 0, 6, 200));
    EXPECT_EQ(view_->GetContentRect(), RectT(0, 0, 194, 200));
    view_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_EQ(DrawnAt(3, 10), THUMB);
    EXPECT_EQ(view_->GetContentRect(), RectT(6, 0, 194, 200));
}

TEST_F(ScrollingTest, ABarThatIsEnabledOnAnInvisibleComponentShowsWithIt) {
    view_->SetVisibility(UIComponent::INVISIBLE);
    view_->SetScrollbarFadingEnabled(false);
    view_->SetVerticalScrollBarEnabled(true);
    EXPECT_EQ(DrawnAt(195, 10), SK_ColorWHITE);
    view_->SetVisibility(UIComponent::VISIBLE);
    EXPECT_EQ(DrawnAt(195, 10), THUMB);
}

TEST_F(ScrollingTest, EnablingABarResetsTheOtherAxis) {
    view_->ScrollTo(5, 7);
    view_->SetHorizontalScrollBarEnabled(true);
    EXPECT_EQ(Vector2(view_->GetScrollX(), view_->GetScrollY()), Vector2(5, 0));
}

TEST_F(ScrollingTest, ARoundedBarIsAnArcAndTheOnlyOne) {
    view_->SetScrollbarStartAngle(10);
    EXPECT_EQ(view_->GetScrollbarStartAngle(), 0);
    view_->SetHorizontalScrollBarEnabled(true);
    view_->SetMode(Mode::OVAL);
    view_->SetVerticalScrollBarEnabled(true);
    EXPECT_EQ(view_->GetHorizontalScrollBar(), nullptr);

    // Three o'clock is the middle of the track, and (173, 39) lies at -40 degrees.
    view_->ScrollTo(0, 300);
    EXPECT_EQ(DrawnAt(195, 100), THUMB);
    EXPECT_EQ(host.At(173, 39), TRACK);
    EXPECT_EQ(host.At(185, 100), SK_ColorWHITE);
    EXPECT_EQ(host.At(195, 5), SK_ColorWHITE);
    EXPECT_FALSE(view_->IsHitScrollBar(195, 100));
    view_->SetScrollbarThickness(20);
    view_->ScrollTo(0, -50);
    EXPECT_EQ(DrawnAt(185, 100), TRACK);
    EXPECT_EQ(host.At(173, 39), THUMB);

    view_->SetScrollbarStartAngle(45);
    view_->SetScrollbarSweepAngle(90);
    view_->ScrollTo(0, 300);
    EXPECT_EQ(DrawnAt(100, 195), THUMB);
    EXPECT_EQ(host.At(195, 100), SK_ColorWHITE);
}

TEST_F(ScrollingTest, WhatIsSetBeforeABarIsEnabledHolds) {
    view_->SetScrollRadius(5);
    view_->SetScrollRoundRect(true);
    view_->SetVerticalScrollBarEnabled(true);
    const auto shapeOf = [](const UIElementLayer& layer) {
        return UIScrollBar::GetShapeElementFrom(&layer);
    };
    EXPECT_EQ(shapeOf(view_->GetVerticalScrollBar()->GetThumbLayer())->GetCornerRadius(), 5);

    view_->SetVerticalScrollBarEnabled(false);
    view_->SetMode(Mode::OVAL);
    view_->SetScrollbarStartAngle(45);
    view_->SetScrollbarSweepAngle(90);
    view_->SetVerticalScrollBarEnabled(true);
    const QORArc& track = shapeOf(view_->GetVerticalScrollBar()->GetTrackLayer())->GetArcData();
    EXPECT_EQ(track.startAngle, 45);
    EXPECT_EQ(track.sweepAngle, 90);
}

TEST_F(ScrollingTest, BarsTakeTheKindOfAnInheritedModeWhenTheyAreNextUsed) {
    view_->SetVerticalScrollBarEnabled(true);
    root_.SetMode(Mode::OVAL);
    EXPECT_EQ(view_->GetMode(), Mode::INHERIT);
    EXPECT_EQ(view_->GetScrollBarModeInternal(), ScrollBarMode::ROUNDED);
    view_->ScrollTo(9, 300);
    EXPECT_EQ(DrawnAt(173, 39), TRACK);
    EXPECT_EQ(host.At(100, 100), SK_ColorWHITE);
    EXPECT_EQ(view_->GetScrollX(), 9);

    view_->SetScrollBarMode(ScrollBarMode::STRAIGHT);
    view_->ScrollTo(0, 0);
    EXPECT_EQ(DrawnAt(195, 5), THUMB);
}

TEST_F(ScrollingTest, AScrollerMovesItsComponentAndFadesItsBars) {
    view_->SetVerticalScrollBarEnabled(true);
    view_->SetScrollbarFadingDelay(-1);
    EXPECT_EQ(view_->GetScrollbarFadingDelay(), 500);
    view_->SetScrollbarFadingDelay(34);
    view_->SetScrollbarFadingDuration(34);
    view_->ScrollTo(0, 1);
    Scroller scroller(*view_);
    for (const int white : {0, 0, 128, 255}) {
        EXPECT_NEAR(SkColorGetR(DrawnAt(195, 190)), white, 1);
    }

    scroller.StartScroll(0, 0, 0, 400, 0, 0);
    EXPECT_EQ(DrawnAt(195, 190), TRACK);
    while (scroller.IsActive()) {
        Draw();
    }
    EXPECT_EQ(view_->GetScrollY(), 400);
    EXPECT_EQ(TakeEvents(), "finished");
}

TEST_F(ScrollingTest, AScrollerStopsWhenItsComponentLeavesOrEnds) {
    std::make_unique<Scroller>(*view_).reset();
    Scroller scroller(*view_);
    scroller.StartScroll(0, 0, 0, 400, 0, 0);
    root_.RemoveComponent(view_.get());
    EXPECT_FALSE(scroller.IsActive());
    EXPECT_EQ(TakeEvents(), "finished");

    scroller.StartScroll(0, 0, 0, 400, 0, 0);
    view_->SetOnScrollChangeCallback([&](auto...) { view_.reset(); });
    Draw();
    RunTasks();
    EXPECT_FALSE(scroller.IsActive());
    TakeEvents();
    scroller.StartScroll(0, 0, 0, 0, 0, 0);
    scroller.Fling(0, 0, 0, 5000, 0, 0, 0, 9999);
    scroller.AbortAnimation();
    Draw();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(ScrollingTest, OverscrollIsDampedOnEachAxisByItself) {
    view_->overscroll_ = {-90, 180};
    EXPECT_EQ(Scroller::UpdateTouchEventForOverscroll(*view_, {-10, 10}, {}), Vector2(-6, 0));
    EXPECT_EQ(Scroller::UpdateTouchEventForOverscroll(UIComponent(), {-10, 10}, {}),
              Vector2(-10, 10));
}

}  // namespace
}  // namespace KIVO::QOR
