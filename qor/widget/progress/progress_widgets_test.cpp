#include <algorithm>
#include <chrono>
#include <climits>
#include <cmath>
#include <set>
#include <tuple>

#include "qor/device/barrierfree_records.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/progress/ui_slider.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/capture_log.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

using Box = RectT<int>;
using testing::ElementsAre;
using testing::HasSubstr;

constexpr SkColor CYAN = 0xFF00FFFF;  // the default colour of the progress

/// Counts how often it is measured or laid out.
template <typename Widget>
struct Counted : Widget {
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++passes;
        Widget::OnMeasureContent(widthSpec, heightSpec);
    }
    void OnLayout(const RectT<int>& rect) override {
        ++passes;
        Widget::OnLayout(rect);
    }

    int passes = 0;
};

class ProgressFixture : public InputFixture {
protected:
    /// Returns the rectangles of the layers that show this element, from the bottom up. They count
    /// from the corner of the content, inside the padding.
    static std::vector<Box> GetLayerRects(const UIComponent& widget, const Element* element) {
        std::vector<Box> rects;
        const UILayerGroup& content = widget.GetContentLayerGroup();
        for (size_t i = 0; i < content.GetChildrenCount(); ++i) {
            if (content.GetChildByIndex(i)->GetElement() == element) {
                rects.push_back(content.GetChildByIndex(i)->GetRect());
            }
        }
        return rects;
    }

    /// Records what the observer manager gets: the old progress, the new one, and the difference.
    static void Observe(UIComponent& bar) {
        bar.SetObserverManager(std::make_shared<UIComponent::ObserverManager>());
        bar.GetObserverManager()->onChange = [](const auto&, const std::vector<int>& values) {
            Note(testing::PrintToString(values));
        };
    }

    static void NoteValue(UIComponent*, int progress, bool fromUser) {
        Note(std::to_string(progress) + (fromUser ? " by user" : ""));
    }

    static void Type(UIComponent& widget, int key) {
        for (const int action : {KeyEvent::KEY_DOWN, KeyEvent::KEY_UP}) {
            widget.DispatchKeyEvent(KeyEvent::obtain(action, key));
        }
    }

    /// Turns the crown so that it raises the progress, or lowers it with a negative number.
    static bool TurnCrown(UIComponent& widget, float steps) {
        return widget.DispatchRotationEvent({-steps, SourceDevice::ROTATION, L"", 0, 0});
    }

    ShapeElement& Shape(int width, int height) {
        ShapeElement& shape = Make<ShapeElement>();
        shape.SetBounds({0, 0, width, height});
        return shape;
    }

    /// Draws two frames, and returns whether no further one is requested.
    bool Settles() {
        Draw();
        Draw();
        return !IsFrameRequested();
    }
};

// The bar. ----------------------------------------------------------------------------------------

using ProgressBarTest = ProgressFixture;

TEST_F(ProgressBarTest, ProgressIsRoundedToStepThenClamped) {
    const struct {
        int min, max, step, given, stored;
    } cases[] = {
        {0, 100, 10, 44, 40},
        {0, 100, 10, 45, 50},
        {0, 100, 10, 105, 100},
        // A progress of 94 is rounded down to 90. One of 95 is rounded up to 100, and then clamped
        // to the maximum.
        {0, 94, 10, 94, 90},
        {0, 95, 10, 95, 95},
        {3, 100, 10, 9, 13},  // steps count from the minimum
        {50, 20, 1, 30, 20},  // a maximum below the minimum wins
        {0, INT_MAX, 1, INT_MAX, INT_MAX},
        {INT_MIN, INT_MAX, 1, 16'777'217, 16'777'217},  // a float can't hold this number
    };
    for (const auto& c : cases) {
        UIProgressBar bar;
        bar.SetMin(c.min);
        bar.SetMax(c.max);
        bar.SetStep(c.step);
        bar.SetProgress(c.given);
        EXPECT_EQ(bar.GetProgress(), c.stored) << c.given;
    }
}

TEST_F(ProgressBarTest, CrownChangesProgressByLargeStep) {
    auto& slider = Add<UISlider>(root_, {0, 0, 200, 20});
    const auto turn = [&](float steps) {
        EXPECT_TRUE(TurnCrown(slider, steps));
        return slider.GetProgress();
    };
    // A turn by one step changes the progress by a twentieth of the range, but at least by a
    // step.
    const struct {
        int max, step, from, to;
    } cases[] = {{100, 1, 30, 35}, {1000, 1, 300, 350}, {10, 1, 3, 4}, {100, 10, 30, 40}};
    for (const auto& [max, step, from, to] : cases) {
        SCOPED_TRACE(testing::Message() << max << " by " << step);
        slider.SetMax(max);
        slider.SetStep(step);
        slider.SetProgress(from);
        EXPECT_EQ(turn(1), to);
        EXPECT_EQ(turn(-1), from);
        // Small turns add up.
        for (int part = 0; part < 8; part++) {
            turn(0.125f);
        }
        EXPECT_EQ(slider.GetProgress(), to);
    }
}

TEST_F(ProgressBarTest, DisabledSliderIgnoresCrown) {
    auto& slider = Add<UISlider>(root_, {0, 0, 200, 20});
    slider.SetProgress(40);
    slider.SetEnabled(false);  // a disabled slider may still have the focus
    EXPECT_FALSE(TurnCrown(slider, 1));
    EXPECT_EQ(slider.GetProgress(), 40);
}

TEST_F(ProgressBarTest, ObserverIsNotifiedOfSetProgressAndCrownOnly) {
    auto& slider = Add<UISlider>(root_, {0, 0, 200, 20});
    Observe(slider);
    slider.SetValueChangedListener(NoteValue);
    slider.SetProgress(44);
    slider.SetStep(10);
    slider.SetMax(30);
    // SetProgress calls the listener and the observer, SetStep neither, and SetMax the listener.
    EXPECT_EQ(TakeEvents(), "44, { 0, 44, 44 }, 30");
    EXPECT_TRUE(TurnCrown(slider, -5));
    EXPECT_EQ(TakeEvents(), "0 by user, { 30, 0, -30 }");
}

TEST_F(ProgressBarTest, MaximumBetweenStepsLowersProgressToStep) {
    auto& slider = Add<UISlider>(root_, {0, 0, 200, 20});
    slider.SetStep(10);
    slider.SetProgress(100);
    Observe(slider);
    slider.SetValueChangedListener(NoteValue);
    slider.SetMax(94);
    EXPECT_EQ(TakeEvents(), "90");  // the last step below 94
}

/// Has a bar with a padding that leaves 160 x 160 pixels, from (20, 40) on. A quarter of the bar is
/// filled.
class PaddedProgressBarTest : public ProgressFixture {
protected:
    PaddedProgressBarTest() {
        bar_.SetProgress(25);
        Draw();
        bar_.SetPadding(20, 40, 20, 0);
        Draw();
    }

    UIProgressBar& bar_ = Add<UIProgressBar>(root_, {0, 0, 200, 200});
};

TEST_F(PaddedProgressBarTest, HorizontalLineFillsFromStart) {
    // By default, the bar is 10 high. It lies in the middle of the height.
    EXPECT_THAT(GetLayerRects(bar_, bar_.GetProgressElement()), ElementsAre(Box(0, 75, 40, 10)));
    EXPECT_EQ(received.At(40, 120), CYAN);

    bar_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_EQ(received.At(160, 120), CYAN);
    EXPECT_NE(received.At(40, 120), CYAN);
}

TEST_F(PaddedProgressBarTest, VerticalLineFillsFromBottom) {
    bar_.SetProgressWidth(20);
    bar_.SetOrientation(7);  // counts as vertical
    Draw();
    EXPECT_THAT(GetLayerRects(bar_, bar_.GetProgressElement()), ElementsAre(Box(70, 120, 20, 40)));
    EXPECT_THAT(GetLayerRects(bar_, bar_.GetBackElement()), ElementsAre(Box(70, 0, 20, 160)));
    EXPECT_EQ(received.At(100, 180), CYAN);
    EXPECT_NE(received.At(100, 100), SK_ColorWHITE);  // the background
}

TEST_F(PaddedProgressBarTest, LineFillsFromStartAgainAfterBarWasVertical) {
    bar_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    bar_.SetProgressWidth(20);
    bar_.SetOrientation(UIProgressBar::VERTICAL);
    Draw();
    bar_.SetOrientation(UIProgressBar::HORIZONTAL);
    Draw();
    EXPECT_EQ(received.At(165, 120), CYAN);
    EXPECT_TRUE(Settles());
}

TEST_F(ProgressBarTest, ShortLineStaysWithinTrack) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 200});
    bar.SetProgressWidth(40);
    const auto paint = [&](int orientation, bool rtl, int progress) {
        bar.SetOrientation(orientation);
        bar.SetLayoutDirection(rtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        bar.SetProgress(progress);
        Draw();
        return received.last.pixels;
    };
    constexpr int HORIZONTAL = UIProgressBar::HORIZONTAL;
    constexpr int VERTICAL = UIProgressBar::VERTICAL;
    for (const auto& [orientation, rtl] :
         {std::pair(HORIZONTAL, false), {HORIZONTAL, true}, {VERTICAL, false}}) {
        const std::vector<uint32_t> track = paint(orientation, rtl, /*progress=*/0);
        for (const int progress : {1, 5, 12, 22}) {
            const std::vector<uint32_t> filled = paint(orientation, rtl, progress);
            int pixelsOutside = 0;
            for (size_t i = 0; i < filled.size(); ++i) {
                pixelsOutside += track[i] == SK_ColorWHITE && filled[i] != SK_ColorWHITE;
            }
            EXPECT_EQ(pixelsOutside, 0) << orientation << rtl << ", " << progress;
            EXPECT_GT(std::ranges::count(filled, CYAN), 0);
        }
    }
}

TEST_F(ProgressBarTest, ShortRoundedElementStaysWithinTrack) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 200});
    for (const float radius : {20.0f, 8.0f}) {
        ShapeElement& track = Make<ShapeElement>();
        track.SetColor(Colors::RgbColor::FromArgbInt(SK_ColorGRAY));
        track.SetCornerRadius(radius);
        ShapeElement& fill = Make<ShapeElement>();
        fill.SetColor(Colors::RgbColor::FromArgbInt(SK_ColorRED));
        fill.SetCornerRadius(radius);
        bar.SetBackElement(&track);
        bar.SetProgressElement(&fill);
        bar.SetProgressWidth(40);
        bar.SetProgress(0);
        Draw();
        const std::vector<uint32_t> empty = received.last.pixels;
        for (const int progress : {1, 3, 8, 15}) {
            bar.SetProgress(progress);
            Draw();
            for (size_t i = 0; i < empty.size(); ++i) {
                ASSERT_TRUE(empty[i] != SK_ColorWHITE || received.last.pixels[i] == SK_ColorWHITE)
                    << radius << ", " << progress;
            }
            EXPECT_NE(received.last.pixels, empty) << progress;
        }
    }
}

TEST_F(ProgressBarTest, SecondaryProgressIsClamped) {
    UIProgressBar bar;
    bar.SetSecondaryProgress(150);
    EXPECT_EQ(bar.GetSecondaryProgress(), 100);
}

TEST_F(ProgressBarTest, IndeterminateBarIgnoresSecondaryProgress) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 10});
    bar.SetSecondaryProgress(60);
    bar.SetIndeterminate(true);
    bar.SetSecondaryProgress(90);
    EXPECT_EQ(bar.GetSecondaryProgress(), 0);
    bar.SetIndeterminate(false);
    EXPECT_EQ(bar.GetSecondaryProgress(), 60);
}

TEST_F(ProgressBarTest, SecondaryProgressIsSeenBehindProgress) {
    constexpr SkColor SECONDARY = 0xFF6BE3FF;  // the default colour of the secondary progress
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 10});
    bar.SetStep(25);
    bar.SetProgress(25);
    bar.SetSecondaryProgress(60);  // not rounded to a step
    bar.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    // From the right, the progress of 25 ends at x = 150, and the secondary one of 60 at 80.
    EXPECT_EQ(received.At(175, 5), CYAN);
    EXPECT_EQ(received.At(140, 5), SECONDARY);
    EXPECT_EQ(received.At(86, 5), SECONDARY);
    EXPECT_NE(received.At(76, 5), SECONDARY);
}

TEST_F(ProgressBarTest, AccessibilityEventHasRangeAndProgress) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 10});
    bar.SetProgress(25);
    bar.SetMin(-25);
    BarrierfreeEvent event;
    bar.InitBarrierfreeEventImpl(event);
    EXPECT_EQ(event.rangeSize, 125);
    EXPECT_EQ(event.rangeValue, 25);
}

/// Has a widget of each kind. They are measured and laid out, and then at rest.
class ProgressWidgetsAtRest : public ProgressFixture {
protected:
    ProgressWidgetsAtRest() {
        bar_.SetIndeterminateElement(&Shape(30, 20));
        bar_.SetHintText(u"Hint");
        bar_.EnableDividerLines(true);
        slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
        slider_.SetProgressTextFormatter(
            [](int value) { return std::u16string(value / 25, u'x'); });
        EXPECT_TRUE(Settles());
        passesAtRest_ = CountPasses();
        EXPECT_GE(passesAtRest_, 8);  // each of the four was measured and laid out
    }

    /// Returns how often the widgets were measured or laid out.
    int CountPasses() const { return ring_.passes + bar_.passes + slider_.passes + rating_.passes; }

    Counted<UIRoundProgressBar>& ring_ = Add<Counted<UIRoundProgressBar>>(root_, {0, 0, 60, 60});
    Counted<UIProgressBar>& bar_ = Add<Counted<UIProgressBar>>(root_, {70, 0, 130, 60});
    Counted<UISlider>& slider_ = Add<Counted<UISlider>>(root_, {0, 70, 170, 60});
    Counted<UIRating>& rating_ = Add<Counted<UIRating>>(root_, {0, 140, 200, 60});
    int passesAtRest_ = 0;
};

TEST_F(ProgressWidgetsAtRest, IndeterminateRingTurnsWithoutLayout) {
    // The blue arc of an indeterminate ring turns, so each frame requests the next.
    ring_.SetIndeterminate(true);
    std::set<SkColor> seen;
    for (int frame = 0; frame < 40; ++frame) {
        ASSERT_TRUE(IsFrameRequested());
        Draw();
        seen.insert(received.At(30, 50));  // a point of the ring
    }
    EXPECT_THAT(seen, testing::IsSupersetOf({SK_ColorWHITE, SK_ColorBLUE}));
    ring_.SetIndeterminate(false);
    EXPECT_TRUE(Settles());
    EXPECT_EQ(CountPasses(), passesAtRest_);
}

TEST_F(ProgressWidgetsAtRest, IndeterminateBarRequestsFramesButNoLayout) {
    bar_.SetIndeterminate(true);
    EXPECT_FALSE(Settles());
    bar_.SetIndeterminate(false);
    EXPECT_TRUE(Settles());
    EXPECT_EQ(CountPasses(), passesAtRest_);
}

TEST_F(ProgressWidgetsAtRest, NewProgressNeedsNoLayout) {
    // A finger drags the slider to its end, and the other widgets show its progress.
    touch_.Down({40, 100});
    for (const float x : {70.0f, 100.0f, 160.0f}) {
        touch_.Move({x, 100});
        bar_.SetProgress(slider_.GetProgress());
        ring_.SetProgress(slider_.GetProgress());
        Draw();
    }
    touch_.Up();
    touch_.Tap({150, 170});  // the second star
    EXPECT_EQ(ring_.GetProgress(), 100);
    EXPECT_EQ(rating_.GetRating(), 2);
    EXPECT_TRUE(Settles());
    EXPECT_EQ(CountPasses(), passesAtRest_);
}

TEST_F(ProgressBarTest, DividerLinesAreEvenlyDistributed) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 600, 100});
    bar.SetDividerLinesNumber(5);
    bar.EnableDividerLines(true);
    Draw();
    std::vector<int> xs;
    for (size_t i = 3; i < 8; ++i) {  // after the layers of the background and both progresses
        xs.push_back(bar.GetContentLayerGroup().GetChildByIndex(i)->GetX());
    }
    // The round ends of the line take 10, which leaves six parts of 590 / 6.
    EXPECT_THAT(xs, ElementsAre(98, 196, 295, 393, 491));
}

TEST_F(ProgressBarTest, HintAboveOrBelowMovesBar) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 600, 100});
    const auto topWith = [&](int alignment) {
        bar.SetHintTextAlignment(alignment);
        Draw();
        return GetLayerRects(bar, bar.GetBackElement()).at(0).y;
    };
    bar.SetHintText(u"Hint");
    EXPECT_EQ(topWith(CaptionLayer::VERTICAL_CENTER), 45);  // the bar of 10 is centred in 100
    // The hint is more than 50 high, and moves the bar by half its height.
    EXPECT_GT(topWith(CaptionLayer::TOP), 70);
    EXPECT_LT(topWith(CaptionLayer::BOTTOM), 20);
}

TEST_F(ProgressBarTest, EmptyHintLogsNoWarning) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 600, 100});
    const std::string log = CaptureLog([&] {
        for (const char16_t* hint : {u"", u"Hint", u""}) {
            bar.SetHintText(hint);
            Draw();
        }
    });
    EXPECT_THAT(log, testing::Not(HasSubstr("No text")));
}

TEST_F(ProgressBarTest, SettingPresentWidthKeepsBounds) {
    UIProgressBar bar;
    ShapeElement& fill = Make<ShapeElement>();
    fill.SetBounds({0, 0, 100, 30});
    bar.SetProgressElement(&fill);
    bar.SetProgressWidth(bar.GetProgressWidth());
    EXPECT_EQ(fill.GetBounds(), Box(0, 0, 100, 30));
    bar.SetProgressWidth(12);
    EXPECT_EQ(fill.GetBounds().height, 12);
}

TEST_F(ProgressBarTest, DefaultElementsHaveNoMeasuredLength) {
    UIProgressBar bar;
    bar.SetProgressWidth(120);
    bar.SetWidth(MATCH_CONTENT);
    bar.SetHeight(MATCH_CONTENT);
    bar.SetMaxHeight(110);
    bar.RequestLayout();
    bar.Measure(MeasureSpec::UNSPECIFIED, MeasureSpec::UNSPECIFIED);
    EXPECT_EQ(bar.GetMeasuredWidth(), 0);
    EXPECT_EQ(bar.GetMeasuredHeight(), 110);  // the maximum height
}

TEST_F(ProgressBarTest, BarFillsOnlyLimitedSpace) {
    constexpr int MINIMUM = 30;
    const struct {
        const char* parent;
        uint32_t spec;
        int width, height;
    } cases[] = {
        {"gives a size", Exactly(200), 200, 200},
        {"gives a limit", AtMost(200), 200, 200},
        {"scrolls down", Unspecified(200), 200, MINIMUM},
        {"gives no limit", Unspecified(), MINIMUM, MINIMUM},
        {"is a row of a list", AtMost(MEASURED_SIZE_MASK), MINIMUM, MINIMUM},
    };
    for (const auto& [parent, spec, width, height] : cases) {
        SCOPED_TRACE(parent);
        UIProgressBar bar;
        bar.SetWidth(MATCH_PARENT);
        bar.SetHeight(MATCH_PARENT);
        bar.SetMinWidth(MINIMUM);
        bar.SetMinHeight(MINIMUM);
        bar.Measure(spec, spec);
        EXPECT_EQ(bar.GetMeasuredWidth(), width);
        EXPECT_EQ(bar.GetMeasuredHeight(), height);
    }
}

TEST_F(ProgressBarTest, IndeterminateElementSweepsToTheRight) {
    auto& bar = Add<UIProgressBar>(root_, {0, 0, 200, 40});
    ShapeElement& element = Shape(30, 20);
    bar.SetIndeterminateElement(&element);
    Draw();
    bar.SetIndeterminate(true);
    Draw();
    // The layer is always 100 by 100, whatever the size of its element.
    EXPECT_THAT(GetLayerRects(bar, &element), ElementsAre(Box(-100, 10, 100, 100)));
    Draw();
    // It sweeps over 2 * PI * PI times its width in 60 frames, so it moves by almost 33 in each.
    EXPECT_THAT(GetLayerRects(bar, &element), ElementsAre(Box(-67, 10, 100, 100)));
}

TEST_F(ProgressBarTest, IndeterminateBarRequestsFramesOnlyWhileVisible) {
    auto& parent = Add<UIComponentContainer>(root_, {0, 0, 200, 200});
    auto& bar = Add<UIProgressBar>(parent, {0, 0, 200, 40});
    bar.SetIndeterminateElement(&Shape(30, 20));
    bar.SetIndeterminate(true);
    Draw();
    parent.SetVisibility(UIComponent::INVISIBLE);
    EXPECT_TRUE(Settles());
    parent.SetVisibility(UIComponent::VISIBLE);
    EXPECT_FALSE(Settles());
    parent.RemoveComponent(&bar);
    EXPECT_TRUE(Settles());
    parent.AddComponent(&bar);
    EXPECT_FALSE(Settles());
}

// The ring. ---------------------------------------------------------------------------------------

using RoundProgressBarTest = ProgressFixture;

TEST_F(RoundProgressBarTest, ArcsShowValues) {
    auto& ring = Add<UIRoundProgressBar>(root_, {0, 0, 200, 200});
    const ShapeElement& arc = *AsShape(ring.GetProgressElement());
    ring.SetProgress(25);
    ring.SetProgressWidth(20);
    Draw();
    // The first quarter is filled, clockwise from the top. The last quarter is not.
    EXPECT_EQ(received.At(163, 36), CYAN);
    EXPECT_EQ(received.At(36, 36), Colors::RgbPalette::LightGray().AsArgbInt());
    ring.SetMaxAngle(180);
    Draw();
    // A quarter of 180 degrees is filled, from the top.
    EXPECT_EQ(arc.GetArcData().startAngle, -90);
    EXPECT_EQ(arc.GetArcData().sweepAngle, 45);
}

TEST_F(RoundProgressBarTest, DividerLinesMakeArcsDashed) {
    auto& ring = Add<UIRoundProgressBar>(root_, {0, 0, 200, 200});
    const ShapeElement& arc = *AsShape(ring.GetProgressElement());
    ring.SetProgressWidth(20);
    Draw();
    const size_t layers = ring.GetContentLayerGroup().GetChildrenCount();
    ring.EnableDividerLines(true);
    Draw();
    // There are 100 dashes along a circle with the diameter 180. Each takes a fifth of its part.
    EXPECT_NEAR(arc.GetDashPath().intervals[0], 1.131, 0.001);
    EXPECT_NEAR(arc.GetDashPath().intervals[1], 4.524, 0.001);
    EXPECT_FALSE(arc.IsStrokeCapEnabled());
    EXPECT_EQ(ring.GetContentLayerGroup().GetChildrenCount(), layers);
    ring.SetDividerLinesNumber(0);
    Draw();
    EXPECT_THAT(arc.GetDashPath().intervals, ElementsAre(0, 0));
}

TEST_F(RoundProgressBarTest, IndeterminateArcTurnsOncePerSecond) {
    auto& ring = Add<UIRoundProgressBar>(root_, {0, 0, 50, 50});
    const QORArc& arc = AsShape(ring.GetIndeterminateElement())->GetArcData();
    Draw();
    ring.SetIndeterminate(true);
    Draw();
    // The length of the arc follows a curve, from 19 % of the ring to 64.125 % after half a turn.
    EXPECT_NEAR(arc.sweepAngle, 0.19 * 360, 0.01);
    for (int frame = 0; frame < 30; ++frame) {
        Draw();
    }
    EXPECT_EQ(arc.startAngle, 180);
    EXPECT_NEAR(arc.sweepAngle, 0.64125 * 360, 0.01);
}

TEST_F(RoundProgressBarTest, OnlyOvalBackgroundIsRotatedToStartAngle) {
    auto& ring = Add<UIRoundProgressBar>(root_, {0, 0, 50, 50});
    const UILayer& background = *ring.GetContentLayerGroup().GetChildByIndex(0);
    ShapeElement& oval = Shape(50, 50);
    oval.SetShape(ShapeElement::OVAL);
    ring.SetBackElement(&oval);
    ring.SetStartAngle(30);
    Draw();
    // The start angle counts from the top, which is at -90. Each oval is turned by 270 more.
    EXPECT_EQ(background.GetRotation(), 30 - 90 + 270);
    ring.SetBackElement(&Shape(50, 50));
    Draw();
    EXPECT_EQ(background.GetRotation(), 0);
}

TEST_F(RoundProgressBarTest, DrawTaskRunsOnceForSeveralChanges) {
    auto& ring = Add<UIRoundProgressBar>(root_, {0, 0, 50, 50});
    ring.SetDrawTaskOverIndeterminateLayer(EventRecorder("draw"), &Make<CanvasHolder>());
    ring.SetMax(50);
    ring.SetProgress(20);
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_TRUE(Settles());
    EXPECT_EQ(TakeEvents(), "draw");
}

// The slider. -------------------------------------------------------------------------------------

class SliderTest : public ProgressFixture {
protected:
    SliderTest() {
        slider_.SetValueChangedListener(NoteValue);
        slider_.SetTouchStartListener(EventRecorder("start"));
        slider_.SetTouchEndListener(EventRecorder("end"));
        slider_.SetStep(10);
        Draw();
    }

    /// Its bar reaches from x = 35 to 135, so a step of 10 is 10 pixels long.
    UISlider& slider_ = Add<UISlider>(root_, {0, 0, 170, 80});
};

TEST_F(SliderTest, TapRoundsUpToNextStep) {
    touch_.Tap({76, 10});  // at 41 %
    EXPECT_EQ(TakeEvents(), "start, 50 by user, end");
    EXPECT_FALSE(slider_.IsPressed());
    Draw();
    EXPECT_THAT(GetLayerRects(slider_, slider_.GetThumbElement()),
                ElementsAre(Box(55, 10, 60, 60)));
}

TEST_F(SliderTest, DragBeyondEndSetsMaximum) {
    touch_.Down({40, 10});
    touch_.Move({100, 10});
    touch_.Move({190, 10});
    touch_.Up();
    EXPECT_THAT(TakeEvents(), testing::MatchesRegex("start, .*100 by user, end"));
}

TEST_F(SliderTest, RightToLeftSliderBeginsOnTheRight) {
    slider_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    touch_.Tap({110, 10});  // at 25 %, which is rounded up
    EXPECT_EQ(slider_.GetProgress(), 30);
}

TEST_F(SliderTest, TouchesWorkAtAnyScaleAndRotation) {
    // The points in `half` are a little before the middle, as touches round up to the next
    // step.
    const struct {
        float scale, rotation;
        TouchPlayer::Point quarter, half;  // where these parts of the bar are on the screen
    } cases[] = {{1, 0, {60, 40}, {84, 40}},
                 {0.5f, 0, {70, 40}, {81, 40}},
                 {1, 180, {118, 70}, {94, 70}},
                 {1, 90, {85, 7}, {85, 31}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        slider_.SetScaleX(c.scale);
        slider_.SetScaleY(c.scale);
        slider_.SetRotation(c.rotation);
        slider_.SetProgress(0);
        Draw();
        touch_.Tap(c.half);
        EXPECT_EQ(slider_.GetProgress(), 50);
        // The finger moves from one point to the other in 10 steps, and then stays there for 10
        // more.
        touch_.Down(c.quarter);
        for (float step = 1; step <= 20; ++step) {
            const float share = std::min(step / 10, 1.0f);
            touch_.Move({c.quarter.x + (c.half.x - c.quarter.x) * share,
                         c.quarter.y + (c.half.y - c.quarter.y) * share});
        }
        touch_.Up();
        EXPECT_EQ(slider_.GetProgress(), 50);
    }
}

TEST_F(SliderTest, CancelledTouchEndsOnce) {
    touch_.Down({76, 10});
    touch_.Cancel();
    EXPECT_EQ(TakeEvents(), "start, end");

    touch_.Down({40, 10});
    touch_.Move({100, 10});
    touch_.Move({190, 10});
    touch_.Cancel();
    EXPECT_THAT(TakeEvents(), testing::MatchesRegex("start, ([0-9]+ by user, )+end"));
    EXPECT_FALSE(slider_.IsPressed());
}

TEST_F(SliderTest, DisabledSliderIgnoresTouches) {
    slider_.SetEnabled(false);
    touch_.Tap({76, 10});
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(SliderTest, EachTouchStartsAndEndsOnce) {
    // The button is at x = 125 to 135 and y = 35 to 45.
    slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
    slider_.SetValueChangedListener(nullptr);
    Draw();
    // A touch that goes down on the bar starts at once. One that goes down on the button starts
    // only with a tap or a drag beside it, and a slider that can't be clicked recognizes no taps.
    const struct {
        const char* name;
        std::function<void()> play;
        const char* eventsIfNotClickable;
    } touches[] = {
        {"tap",
         [&] {
             touch_.Tap({60, 40});
         },
         "start, end"},
        {"cancelled touch",
         [&] {
             touch_.Down({60, 40});
             touch_.Cancel();
         },
         "start, end"},
        {"from the bar onto the button",
         [&] {
             touch_.Down({123, 40});
             touch_.Move({127, 40});
             touch_.Up();
         },
         "start, end"},
        {"from the button onto the bar, as a tap",
         [&] {
             touch_.Down({127, 40});
             touch_.Move({123, 40});
             touch_.Up();
         },
         ""},
        {"from the button onto the bar, as a drag",
         [&] {
             touch_.Down({127, 40});
             touch_.Move({110, 40});
             touch_.Move({90, 40});
             touch_.Up();
         },
         "start, end"},
    };
    for (const bool clickable : {true, false}) {
        slider_.SetClickable(clickable);
        for (const auto& touch : touches) {
            SCOPED_TRACE(touch.name);
            touch.play();
            EXPECT_EQ(TakeEvents(), clickable ? "start, end" : touch.eventsIfNotClickable);
        }
    }
}

TEST_F(SliderTest, TouchEndsAlthoughItsStartListenerDisablesSlider) {
    slider_.SetTouchStartListener([&](UIComponent*) {
        Note("start");
        slider_.SetEnabled(false);
    });
    for (const bool clickable : {true, false}) {
        slider_.SetClickable(clickable);
        slider_.SetEnabled(true);
        touch_.Tap({60, 40});
        EXPECT_EQ(TakeEvents(), "start, end") << clickable;
    }
}

TEST_F(SliderTest, EnterAndSpaceClickWithoutChangingProgress) {
    slider_.SetOnClickCallback(EventRecorder("click"));
    Type(slider_, KeyCode::ENTER);
    Type(slider_, KeyCode::SPACE);
    EXPECT_EQ(TakeEvents(), "click, click");
    EXPECT_FALSE(slider_.IsPressed());
}

TEST_F(SliderTest, HeldThumbCanBeDraggedBesideStepButtons) {
    slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
    Draw();
    const auto holdAndDrag = [&] {
        touch_.Down({40, 40});
        Advance(std::chrono::seconds(1));
        for (const float x : {70.0f, 100.0f, 190.0f}) {
            touch_.Move({x, 40});
        }
        touch_.Up();
        return TakeEvents();
    };
    EXPECT_THAT(holdAndDrag(), testing::MatchesRegex("start, .*100 by user, end"));
    // With a listener for long clicks, the hold is a long click.
    slider_.SetOnLongClickCallback(EventRecorder("long click"));
    touch_.Down({40, 40});
    Advance(std::chrono::seconds(1));
    EXPECT_TRUE(slider_.IsLongPressActive());
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "start, long click, end");
}

TEST_F(SliderTest, HeldStepButtonRepeatsWithEachMotion) {
    slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
    Draw();
    touch_.Down({130, 40});
    Advance(std::chrono::seconds(1));
    ASSERT_TRUE(slider_.IsLongPressActive());
    touch_.Move({131, 40});
    touch_.Move({132, 40});
    touch_.Move({140, 40});
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "10, 20");  // the last motion is beside the button
    EXPECT_FALSE(slider_.IsPressed());
}

TEST_F(SliderTest, SliderIsLongClickableWhileAnyStepButtonRemains) {
    slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
    slider_.SetDecreaseButton(nullptr, /*callback=*/nullptr);
    EXPECT_TRUE(slider_.IsLongClickable());
    slider_.SetIncreaseButton(nullptr, /*callback=*/nullptr);
    EXPECT_FALSE(slider_.IsLongClickable());
}

TEST_F(SliderTest, ShortVerticalBarIsTouchedWhereDrawn) {
    slider_.SetPadding(70, 20, 0, 0);
    slider_.SetOrientation(UIProgressBar::VERTICAL);
    Draw();
    // The bar reaches from y = 20 to 80, in the middle of the width of 100. There is no free space
    // at its ends, so the thumb sticks out. The tap is at 75 %.
    touch_.Tap({100, 35});
    EXPECT_EQ(slider_.GetProgress(), 80);
    Draw();
    EXPECT_THAT(GetLayerRects(slider_, slider_.GetThumbElement()),
                ElementsAre(Box(20, -18, 60, 60)));
}

TEST_F(SliderTest, StepButtonRespectsPadding) {
    slider_.SetPadding(20, 20, 0, 0);
    slider_.SetIncreaseButton(&Shape(10, 10), /*callback=*/nullptr);
    Draw();
    touch_.Tap({130, 50});
    EXPECT_EQ(TakeEvents(), "10");
}

TEST_F(SliderTest, StepButtonMayReplaceItself) {
    const std::string text(100, 'x');  // lost if the callback is deleted while it runs
    slider_.SetDecreaseButton(&Shape(10, 10), [this, text](UIComponent*) {
        slider_.SetDecreaseButton(&Make<ShapeElement>(), EventRecorder("without bounds"));
        Note(text);
    });
    Draw();
    touch_.Tap({40, 40});
    EXPECT_EQ(TakeEvents(), text);
    Draw();
    touch_.Tap({40, 40});
    // The new button has no size, so the tap reaches the bar.
    EXPECT_EQ(TakeEvents(), "start, 10 by user, end");
}

TEST_F(SliderTest, SettingPresentThumbKeepsThumb) {
    slider_.SetThumbElement(slider_.GetThumbElement());
    EXPECT_NE(AsShape(slider_.GetThumbElement()), nullptr);
}

TEST_F(SliderTest, ThumbTextIsIndependentOfThumb) {
    slider_.SetThumbElement(nullptr);
    slider_.SetProgressTextFormatter([](int) { return u"\u2588"; });  // a full block
    Draw();
    // The text is centred at (30, 40), whether or not there is a thumb of 60 by 60 behind it.
    EXPECT_EQ(received.At(30, 40), SK_ColorBLACK);
    ShapeElement& thumb = Shape(60, 60);
    thumb.SetColor(Colors::RgbPalette::Red());
    slider_.SetThumbElement(&thumb);
    Draw();
    EXPECT_EQ(received.At(30, 40), SK_ColorBLACK);
    EXPECT_EQ(received.At(10, 40), SK_ColorRED);

    slider_.SetProgressTextFormatter(nullptr);
    Draw();
    EXPECT_EQ(received.At(30, 40), SK_ColorRED);
}

TEST_F(SliderTest, SliderGrowsWithThumb) {
    ShapeElement& thumb = Make<ShapeElement>();
    slider_.SetThumbElement(&thumb);
    slider_.SetHeight(MATCH_CONTENT);
    for (const int size : {100, 120, 90}) {
        thumb.SetBounds({0, 0, size, size});
        Draw();
        EXPECT_EQ(slider_.GetHeight(), size);
    }
    thumb.SetColor(Colors::RgbPalette::Red());
    EXPECT_FALSE(slider_.NeedLayout());
}

TEST_F(SliderTest, AccessibilityActionsChangeProgressByLargeStep) {
    slider_.SetStep(25);
    BarrierfreeNodeInfo node;
    slider_.InitBarrierfreeNodeInfoImpl(node);
    EXPECT_THAT(node.actions, ElementsAre(BarrierfreeAction::SCROLL_FORWARD));
    EXPECT_EQ(node.range.value().max, 100);
    BarrierfreeAction forward{.type = BarrierfreeAction::SCROLL_FORWARD};
    EXPECT_TRUE(slider_.PerformBarrierfreeActionImpl(forward));
    slider_.SetStep(1);  // the large step is 5 now, a twentieth of the range
    slider_.PerformBarrierfreeActionImpl(forward);
    slider_.SetEnabled(false);
    EXPECT_FALSE(slider_.PerformBarrierfreeActionImpl(forward));
    EXPECT_EQ(TakeEvents(), "25, 30");
}

TEST_F(SliderTest, ListenerMayDestroySlider) {
    auto& slider = AddHostOwned<UISlider>({0, 100, 170, 80});
    slider->SetValueChangedListener([&](UISlider*, int, bool) { slider.reset(); });
    slider->SetTouchEndListener(EventRecorder("end"));
    Draw();
    touch_.Tap({80, 120});
    EXPECT_EQ(slider, nullptr);
    EXPECT_EQ(TakeEvents(), "end");
    EXPECT_TRUE(Settles());
}

// The rating. -------------------------------------------------------------------------------------

/// Has a rating with five stars of 20 by 20, from (10, 20) on.
class RatingTest : public ProgressFixture {
protected:
    RatingTest() {
        rating_.SetPadding(10, 20, 0, 0);
        rating_.SetFilledElement(&filled_);
        rating_.SetHalfFilledElement(&half_);
        rating_.SetUnfilledElement(&Shape(20, 20));
        Draw();
    }

    /// Records new scores, and the start and the end of each touch.
    void RecordTouches() {
        rating_.SetRatingChangedListener(NoteValue);
        rating_.SetTouchStartListener(EventRecorder("start"));
        rating_.SetTouchEndListener(EventRecorder("end"));
    }

    ShapeElement& filled_ = Shape(20, 20);
    ShapeElement& half_ = Shape(20, 20);
    UIRating& rating_ = Add<UIRating>(root_, {0, 0, 110, 40});
};

TEST_F(RatingTest, HalfStarsFillFromTheStart) {
    EXPECT_EQ(rating_.GetRating(), 5);  // all stars are filled at first
    rating_.SetStepSize(0.5f);
    rating_.SetRating(1.4f);  // rounded to 1.5
    Draw();
    EXPECT_THAT(GetLayerRects(rating_, &filled_), ElementsAre(Box(0, 0, 20, 20)));
    EXPECT_THAT(GetLayerRects(rating_, &half_), ElementsAre(Box(20, 0, 20, 20)));
    rating_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    EXPECT_TRUE(Settles());
    EXPECT_THAT(GetLayerRects(rating_, &half_), ElementsAre(Box(60, 0, 20, 20)));
}

TEST_F(RatingTest, InvalidScoreIsLogged) {
    for (const float score : {-1.0f, 6.0f, NAN}) {
        EXPECT_THAT(CaptureLog([&] { rating_.SetRating(score); }),
                    HasSubstr("SetRating input param"));
    }
}

TEST_F(RatingTest, ScoreStaysWhenNumberOfStarsChanges) {
    rating_.SetRating(4);
    rating_.SetRatingChangedListener(NoteValue);
    // From the first SetStarsNum on, the progress counts half stars. So that call reports 8,
    // although the score stays 4.
    for (const auto& [stars, score, newProgress] :
         {std::tuple{10, 4, "8"}, {6, 4, ""}, {3, 3, "6"}, {5, 3, ""}}) {
        rating_.SetStarsNum(stars);
        EXPECT_EQ(rating_.GetMax(), 2 * stars);  // there is an element for half stars
        EXPECT_EQ(rating_.GetRating(), score);
        EXPECT_EQ(TakeEvents(), newProgress);
    }
}

TEST_F(RatingTest, RightToLeftStarsBeginOnTheRight) {
    auto& rating = Add<UIRating>(root_, {0, 60, 150, 96});  // 96 pixels for each star
    rating.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    for (const int stars : {1, 2}) {
        rating.SetStarsNum(stars);
        rating.SetRating(1);
        Draw();
        // The middle of the first star. By default, a filled star is blue.
        EXPECT_EQ(received.At(102, 108), SK_ColorBLUE) << stars;
        EXPECT_NE(received.At(20, 108), SK_ColorBLUE) << stars;
    }
    touch_.Tap({20, 108});
    EXPECT_EQ(rating.GetRating(), 2);
}

TEST_F(RatingTest, TouchOnScaledRatingFillsStarUnderFinger) {
    rating_.SetPivotX(0);
    rating_.SetPivotY(0);
    rating_.SetScaleX(0.5f);
    rating_.SetScaleY(0.5f);
    Draw();
    touch_.Tap({30, 15});  // the point (60, 30) of the rating, in the third star
    EXPECT_EQ(rating_.GetRating(), 3);
}

TEST_F(RatingTest, TouchFillsStarUnderFinger) {
    for (int star = 0; star < 5; ++star) {
        for (const int x : {2, 18}) {
            touch_.Tap({static_cast<float>(10 + 20 * star + x), 30});
            EXPECT_EQ(rating_.GetRating(), star + 1);
        }
    }
}

TEST_F(RatingTest, TapSetsScoreButEnterDoesNot) {
    RecordTouches();
    touch_.Tap({40, 30});
    EXPECT_EQ(TakeEvents(), "start, 2 by user, end");
    Type(rating_, KeyCode::ENTER);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(RatingTest, TouchEndsWithoutScoreWhenRatingStopsTakingTouches) {
    RecordTouches();
    const std::function<void()> refusals[] = {[&] { rating_.SetEnabled(false); },
                                              [&] { rating_.SetIsIndicator(true); }};
    for (const auto& refuse : refusals) {
        touch_.Down({40, 30});
        refuse();
        touch_.Up();
        EXPECT_EQ(TakeEvents(), "start, end");
        rating_.SetEnabled(true);
    }
}

TEST_F(RatingTest, IndicatorTakesOnlyClicks) {
    RecordTouches();
    rating_.SetIsIndicator(true);
    touch_.Tap({80, 30});
    EXPECT_EQ(TakeEvents(), "");

    // An indicator can be clicked if there is a listener.
    rating_.SetIsIndicator(false);
    rating_.SetOnClickCallback(EventRecorder("click"));
    rating_.SetIsIndicator(true);
    touch_.Tap({80, 30});
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(RatingTest, DragAlongStarsSetsScoreImmediately) {
    touch_.Down({12, 30});
    touch_.Move({52, 30});
    touch_.Move({72, 30});
    EXPECT_EQ(rating_.GetRating(), 4);
    touch_.Move({32, 30});
    EXPECT_EQ(rating_.GetRating(), 2);
    touch_.Up();
    EXPECT_EQ(rating_.GetRating(), 2);
}

TEST_F(RatingTest, ListenerMayDisableRating) {
    rating_.SetRatingChangedListener([&](auto...) { rating_.SetEnabled(false); });
    rating_.SetTouchEndListener(EventRecorder("end"));
    touch_.Tap({40, 30});
    touch_.Tap({80, 30});
    EXPECT_EQ(rating_.GetRating(), 2);
    EXPECT_EQ(TakeEvents(), "end");
}

TEST_F(RatingTest, SwipeThatScrollsPageKeepsScore) {
    auto& view = Add<UIScrollView>(root_, {0, 50, 200, 100});
    auto& page = Make<UIComponentContainer>();
    page.SetMinHeight(500);
    view.AddComponent(&page);
    auto& rating = Add<UIRating>(page, {0, 0, 200, 100});
    rating.SetTouchStartListener(EventRecorder("start"));
    rating.SetTouchEndListener(EventRecorder("end"));
    Draw();
    for (const bool indicator : {false, true}) {
        rating.SetIsIndicator(indicator);
        for (int i = 0; i < 2; ++i) {  // the first swipe must not change what the second one does
            touch_.Down({100, 140});
            touch_.Move({100, 100});
            touch_.Move({100, 60});
            touch_.Up();
            EXPECT_EQ(TakeEvents(), indicator ? "" : "start, end");
            EXPECT_EQ(rating.GetRating(), 5);
            EXPECT_GT(view.GetScrollY(), 0);
            view.ScrollTo(0, 0);
        }
    }
}

/// Has a red thumb of 30 by 30, and two filled stars. The thumb is 10 wider than a star, so there
/// is a gap of 5 before, between and after the stars, and above and below the thumb.
class WideThumbTest : public RatingTest {
protected:
    WideThumbTest() {
        thumb_.SetColor(Colors::RgbPalette::Red());
        rating_.SetWidth(MATCH_CONTENT);
        rating_.SetHeight(MATCH_CONTENT);
        rating_.SetRating(2);
        rating_.SetThumbElement(&thumb_);
        EXPECT_TRUE(Settles());
    }

    std::pair<int, int> GetSize() const { return {rating_.GetWidth(), rating_.GetHeight()}; }

    ShapeElement& thumb_ = Shape(30, 30);
    /// With the padding of 10 by 20, and with the gaps.
    const std::pair<int, int> sizeWithThumb_{10 + 5 + 5 * (20 + 5), 20 + 5 + 30 + 5};
};

TEST_F(WideThumbTest, ThumbSpreadsStarsAndMarksLastFilled) {
    EXPECT_EQ(GetSize(), sizeWithThumb_);
    EXPECT_THAT(GetLayerRects(rating_, &filled_),
                ElementsAre(Box(5, 10, 20, 20), Box(30, 10, 20, 20)));
    EXPECT_THAT(GetLayerRects(rating_, &thumb_), ElementsAre(Box(25, 5, 30, 30)));
    rating_.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Draw();
    EXPECT_THAT(GetLayerRects(rating_, &thumb_), ElementsAre(Box(75, 5, 30, 30)));
}

TEST_F(WideThumbTest, GapsLastAsLongAsThumb) {
    rating_.SetThumbElement(nullptr);
    Draw();
    EXPECT_EQ(GetSize(), std::pair(10 + 5 * 20, 20 + 20));
    EXPECT_EQ(thumb_.GetBounds(), Box());  // the rating leaves them empty

    thumb_.SetBounds({0, 0, 30, 30});
    rating_.SetThumbElement(&thumb_);
    Draw();
    EXPECT_EQ(GetSize(), sizeWithThumb_);
    EXPECT_EQ(received.At(37, 40), SK_ColorRED);
}

TEST_F(WideThumbTest, ThumbIsHiddenWhileNoStarIsFilled) {
    EXPECT_EQ(received.At(37, 40), SK_ColorRED);
    rating_.SetRating(0);
    Draw();
    EXPECT_EQ(received.At(12, 40), SK_ColorWHITE);
}

TEST_F(RatingTest, StarElementMayBeDeletedFirst) {
    auto star = std::make_unique<ShapeElement>();
    rating_.SetFilledElement(star.get());
    star.reset();
    rating_.SetRating(1);
    Draw();
    EXPECT_EQ(rating_.GetFilledElement(), nullptr);
    EXPECT_EQ(GetLayerRects(rating_, rating_.GetUnfilledElement()).size(), 4u);
}

}  // namespace
}  // namespace KIVO::QOR
