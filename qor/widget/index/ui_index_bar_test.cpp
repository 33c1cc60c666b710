#include "qor/widget/index/ui_index_bar.h"

#include <chrono>
#include <cmath>
#include <numbers>

#include "qoranimation/interpolators.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "testing/box_paint.h"
#include "testing/capture_log.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;

constexpr SkColor RING = SK_ColorBLUE;
constexpr SkColor STRING = SK_ColorRED;
constexpr SkColor DOT = SK_ColorGREEN;
constexpr SkColor SELECTED = SK_ColorBLACK;

float Ease(float fraction) {
    return CubicBezierInterpolator(0.2f, 0, 0.2f, 1).Interpolate(fraction);
}

/// A bar with 10 strings in 30 slots of 12 degrees. The ring has a radius of 70 and a width of 20
/// pixels, and its centre is at (110, 100).
///
/// The collapsed bar shows four strings, and in slot 4 the open key. The expanded bar shows all
/// strings, and in the slot after them the close key.
class IndexBarTest : public InputFixture {
protected:
    IndexBarTest() { SetUpBar(); }

    void SetUpBar() {
        bar_->InitIndexBar();
        QORPaint ring = PaintOf(RING);
        ring.SetStyle(SkPaint::kStroke_Style);
        bar_->SetIndexPaint(ring);
        bar_->SetSelectedPaint(PaintOf(DOT));
        bar_->SetStringSelectedPaint(PaintOf(SELECTED));
        bar_->SetSelectedCallback([](int index) { Note(std::to_string(index)); });
        SetStrings(10);
    }

    static QORPaint PaintOf(SkColor color) {
        QORPaint paint = Testing::MakeBoxPaint();
        paint.SetTextSize(14);
        paint.SetColor(color);
        paint.SetStrokeWidth(20);
        return paint;
    }

    /// Returns different strings that look the same: a box after zero-width spaces.
    static std::vector<std::wstring> Strings(int count) {
        std::vector<std::wstring> strings;
        for (int i = 0; i < count; ++i) {
            strings.push_back(std::wstring(i, L'\u200B').append(L"A"));
        }
        return strings;
    }

    void SetStrings(int count) { bar_->SetIndexString(Strings(count), count, PaintOf(STRING)); }

    /// Returns the point in the middle of a slot, at a distance from the centre. Slot 2 is on the
    /// right.
    static Vector2<float> Slot(float slot, float radius = 70, float anglePerSlot = 12) {
        const float angle = (90 + (slot - 2) * anglePerSlot) * std::numbers::pi_v<float> / 180;
        return {110 + radius * std::sin(angle), 100 - radius * std::cos(angle)};
    }

    /// Returns the colour of that point.
    SkColor At(float slot, float radius = 70) {
        const Vector2<float> point = Slot(slot, radius);
        return received.At(TruncToInt(point.x), TruncToInt(point.y));
    }

    /// Draws a frame without moving the clock. Otherwise the timer of the bar would add ticks to
    /// those of the test.
    void Draw() {
        Director().ScheduleDoFrame(/*force=*/false);
        Tick(/*time=*/{});
        FinishDrawing();
    }

    void Tap(const Vector2<float>& point) {
        Draw();
        touch_.Down(point);
        Draw();
        touch_.Up();
        Draw();
    }

    /// Continues the animation to its end. Returns the number of ticks.
    int Finish() {
        int ticks = 0;
        for (; bar_->IsTimerRunning() && ticks < 100; ++ticks) {
            Step();
        }
        return ticks;
    }

    /// Plays one tick and draws a frame.
    void Step() {
        bar_->OnUpdate();
        Draw();
    }

    void Expand(bool expand) {
        bar_->SetIndexBarExpandedStatus(expand);
        Finish();
    }

    HostOwned<UIIndexBar>& bar_ = AddHostOwned<UIIndexBar>({30, 20, 160, 160});
};

TEST_F(IndexBarTest, ShowsFourStringsCollapsedAndAllExpanded) {
    Draw();
    EXPECT_EQ(bar_->GetIndexRadius(), 70);
    EXPECT_EQ(bar_->GetArcSweep(), 48);  // 4 slots
    for (const float slot : {0.f, 1.f, 2.f, 3.f}) {
        EXPECT_EQ(At(slot), STRING) << slot;
    }
    EXPECT_EQ(At(-0.5f), RING) << "a round end";
    EXPECT_NE(At(2, 57), SK_ColorWHITE) << "the glow beside the ring";
    EXPECT_EQ(At(9), SK_ColorWHITE);

    Expand(true);
    EXPECT_EQ(At(9), STRING);
    EXPECT_EQ(At(9.5f, 77), RING);
    EXPECT_EQ(At(15), SK_ColorWHITE);
}

TEST_F(IndexBarTest, ChangedBarLooksLikeNewBar) {
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"size", [&] { bar_->SetWidth(120), bar_->SetHeight(100); }},
        {"paddings", [&] { bar_->SetPadding(30, 0, 0, 20); }},
        {"strings", [&] { SetStrings(3); }},
        {"slots", [&] { bar_->SetMaxCount(40); }},
        {"radius", [&] { bar_->SetIndexRadius(40); }},
        {"ring", [&] { bar_->SetIndexPaint(PaintOf(SK_ColorMAGENTA)); }},
    };
    for (const auto& [name, change] : changes) {
        std::vector<uint32_t> pictures[2];
        for (const bool isShownBefore : {false, true}) {
            bar_ = HostOwned<UIIndexBar>(new UIIndexBar);
            SetUpBar();
            if (isShownBefore) {
                Place(root_, *bar_, {30, 20, 160, 160});
                Draw();
                change();
            } else {
                bar_->SetWidth(160);
                bar_->SetHeight(160);
                change();
                Place(root_, *bar_, {30, 20, bar_->GetWidth(), bar_->GetHeight()});
            }
            Draw();
            pictures[isShownBefore] = received.last.pixels;
        }
        EXPECT_TRUE(pictures[0] == pictures[1]) << name;
    }
}

TEST_F(IndexBarTest, SweepOfOpenBarFollowsMaximumCount) {
    Expand(true);
    bar_->SetMaxCount(40);
    EXPECT_EQ(bar_->GetArcSweep(), 90);  // 10 slots of 9 degrees
}

TEST_F(IndexBarTest, NewPaintsShowAtOnce) {
    Tap(Slot(3));
    QORPaint ring = PaintOf(SK_ColorMAGENTA);
    ring.SetStyle(SkPaint::kStroke_Style);
    bar_->SetIndexPaint(ring);
    Draw();

    EXPECT_EQ(At(-0.5f), SK_ColorMAGENTA);
    bar_->SetStringSelectedPaint(PaintOf(SK_ColorCYAN));
    Draw();
    EXPECT_EQ(At(3), SK_ColorCYAN);
}

TEST_F(IndexBarTest, RingStaysClockwiseFromRightToLeft) {
    bar_->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    Tap(Slot(3));
    ASSERT_TRUE(bar_->IsLayoutRtl());
    EXPECT_EQ(TakeEvents(), "3");
    EXPECT_EQ(At(0), STRING);
    EXPECT_EQ(At(3), SELECTED);
}

TEST_F(IndexBarTest, KeyPointsAlongRing) {
    // With 32 slots, the close key after 10 strings is at the bottom. Its arrow has to point to the
    // right: the ring runs to the left there, and the key points back. The strings are spaces, so
    // that only the key is seen.
    QORPaint paint;
    paint.SetColor(STRING);
    bar_->SetMaxCount(32);
    bar_->SetIndexString(std::vector<std::wstring>(10, L" "), 10, paint);
    Expand(true);
    // Returns the height of the arrow in this column of pixels.
    const auto arrowHeight = [&](int x) {
        std::vector<int> rows;
        for (int y = 158; y < 180; ++y) {
            if (SkColorGetR(received.At(x, y)) > SkColorGetB(received.At(x, y))) {
                rows.push_back(y);
            }
        }
        return rows.empty() ? 0 : rows.back() - rows.front();
    };
    EXPECT_GT(arrowHeight(114), 0);  // near the tip
    EXPECT_GT(arrowHeight(105), arrowHeight(114) + 3);
}

TEST_F(IndexBarTest, SweepFollowsNumberOfStrings) {
    // The angles, at 12 degrees for a slot. Up to 4 strings need no open key: the arc ends at the
    // last string, and an open bar collapses. With 29 strings, the close key fills the circle.
    const struct {
        int count;
        float collapsed;
        float expanded;
    } cases[] = {{4, 36, 36}, {5, 48, 60}, {28, 48, 336}, {29, 48, 360}};
    for (const auto& [count, collapsed, expanded] : cases) {
        Expand(false);
        SetStrings(count);
        EXPECT_EQ(bar_->GetArcSweep(), collapsed) << count;

        SetStrings(10);
        Expand(true);
        SetStrings(count);
        EXPECT_EQ(bar_->GetArcSweep(), expanded) << count;
        EXPECT_EQ(bar_->GetIndexBarStatus() == UIIndexBar::EXPANDED, count > 4);
    }
}

TEST_F(IndexBarTest, CloseKeyMayTakeLastSlotOfFullCircle) {
    Expand(true);
    SetStrings(29);
    Tap(Slot(28));
    Tap(Slot(-0.3f));  // still belongs to slot 0
    EXPECT_EQ(TakeEvents(), "28, 0");

    Tap(Slot(29));  // the close key
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::CLOSING);
}

TEST_F(IndexBarTest, OpenKeyLetsArcGrowAndStringsFadeIn) {
    Tap(Slot(4));
    ASSERT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::OPENING);

    // The arc grows from 4 slots (48 degrees) to 10 slots (120 degrees) in 45 ticks.
    int appeared = 0;  // the tick of the fifth string, which then fades in for 15 ticks
    for (int tick = 1; tick < 40; ++tick) {
        Step();
        EXPECT_NEAR(bar_->GetArcSweep(), 48 + 72 * Ease(tick / 45.f), 1e-3);
        if (appeared == 0 && bar_->GetArcSweep() >= 54) {  // 4.5 slots, which round to 5
            appeared = tick;
        } else if (appeared != 0) {
            EXPECT_NEAR(SkColorGetR(At(4)), 255 * Ease(std::min((tick - appeared) / 15.f, 1.f)), 3);
        }
        EXPECT_EQ(At(3), STRING);
    }
    EXPECT_EQ(Finish(), 6);                         // 45 ticks in all
    EXPECT_FLOAT_EQ(bar_->GetArcSweep(), 119.99f);  // callers may rely on this value
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(IndexBarTest, CloseKeyLetsArcShrink) {
    Expand(true);
    Tap(Slot(10));
    ASSERT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::CLOSING);
    // The arc shrinks again in 35 ticks.
    for (int tick = 1; tick <= 5; ++tick) {
        Step();
        EXPECT_NEAR(bar_->GetArcSweep(), 120 - 72 * Ease(tick / 35.f), 1e-3);
        EXPECT_EQ(At(4), STRING) << "appeared first, disappears last";
    }
    EXPECT_EQ(Finish(), 30);
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::COLLAPSED);
    EXPECT_EQ(bar_->GetArcSweep(), 48);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(IndexBarTest, StringThatAppearedLateFadesOutAtOnce) {
    // The first frame is drawn after tick 40 of 45, and only then does string 4 appear.
    bar_->SetIndexBarExpandedStatus(true);
    for (int tick = 0; tick < 40; ++tick) {
        bar_->OnUpdate();
    }
    Draw();
    Finish();

    bar_->SetIndexBarExpandedStatus(false);
    for (int tick = 1; tick <= 9; ++tick) {  // a string fades out in 9 ticks
        Step();
        EXPECT_NEAR(SkColorGetR(At(4)), 255 * (1 - Ease(tick / 9.f)), 3);
        EXPECT_EQ(At(3), STRING);
    }
}

TEST_F(IndexBarTest, TimerOpensBar) {
    bar_->SetIndexBarExpandedStatus(true);
    for (int tick = 0; tick < 45; ++tick) {
        EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::OPENING);
        Advance(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::EXPANDED);
    EXPECT_FALSE(bar_->IsTimerRunning());
}

TEST_F(IndexBarTest, TouchesOnArcSelectStrings) {
    Tap(Slot(0));
    Tap(Slot(0));  // selects nothing new
    Tap(Slot(2, /*radius=*/79));
    EXPECT_EQ(TakeEvents(), "0, 2");
    EXPECT_EQ(At(2), SELECTED);
    EXPECT_EQ(At(2, 77), DOT);
    EXPECT_EQ(At(0), STRING);
}

TEST_F(IndexBarTest, TouchesBesideArcSelectNothing) {
    Tap(Slot(2));
    // The arc lies between the radii 60 and 80, and counts from slot -0.5 to slot 4.5.
    for (const auto& point :
         {Slot(1, /*radius=*/58), Slot(1, /*radius=*/82), Slot(-0.7f), Slot(6)}) {
        Tap(point);
    }
    EXPECT_EQ(TakeEvents(), "2");
    EXPECT_EQ(At(2), SELECTED);
}

TEST_F(IndexBarTest, DisabledBarIgnoresTouches) {
    bar_->SetEnabled(false);
    Tap(Slot(3));
    Tap(Slot(4));
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::COLLAPSED);
}

TEST_F(IndexBarTest, NewStringsClearSelection) {
    Tap(Slot(2));
    EXPECT_EQ(TakeEvents(), "2");

    SetStrings(9);
    EXPECT_EQ(bar_->GetSelectedString(), L"");
    Tap(Slot(2));
    EXPECT_EQ(TakeEvents(), "2") << "the same index in the new list";
}

TEST_F(IndexBarTest, TapBetweenFramesSelectsString) {
    Draw();
    touch_.Tap(Slot(3));
    Draw();
    EXPECT_EQ(TakeEvents(), "3");
    EXPECT_EQ(At(3), SELECTED);
}

TEST_F(IndexBarTest, OpeningBarIgnoresTouches) {
    Draw();
    touch_.Tap(Slot(4));  // the open key
    touch_.Tap(Slot(2));
    Finish();
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(IndexBarTest, HotZoneIsScaledWithBar) {
    bar_->SetPivotX(static_cast<float>(110 - bar_->GetLeft()));
    bar_->SetPivotY(static_cast<float>(100 - bar_->GetTop()));
    bar_->SetScaleX(0.5f);
    bar_->SetScaleY(0.5f);
    Draw();
    Tap(Slot(2, 70));  // beside the ring, whose radius is 35 now
    Tap(Slot(3, 35));
    EXPECT_EQ(TakeEvents(), "3");
}

TEST_F(IndexBarTest, DragSelectsStringsAndOperatesKey) {
    Draw();
    touch_.Down(Slot(0));
    for (const float slot : {0.f, 1.8f, 2.f, 3.f, 4.f}) {  // slot 4 is the open key
        touch_.Move(Slot(slot));
        Draw();
    }
    touch_.Up();
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::OPENING);
    Finish();
    EXPECT_EQ(TakeEvents(), "0, 2, 3");
}

TEST_F(IndexBarTest, CallDuringAnimationTakesEffectAfterwards) {
    for (const bool expand : {true, false, true}) {
        bar_->SetIndexBarExpandedStatus(expand);
        Step();

        bar_->SetIndexBarExpandedStatus(!expand);  // while the bar still moves
        Finish();
        EXPECT_EQ(bar_->GetIndexBarStatus(), expand ? UIIndexBar::COLLAPSED : UIIndexBar::EXPANDED);
        bar_->SetIndexBarExpandedStatus(expand);
        Finish();
    }
}

TEST_F(IndexBarTest, SweepIsTheSameAfterOpeningAndClosing) {
    for (const int count : {2, 3, 4, 5}) {
        Expand(false);
        SetStrings(count);
        const float sweep = bar_->GetArcSweep();
        Expand(true);
        Expand(false);
        EXPECT_EQ(bar_->GetArcSweep(), sweep) << count;
    }
}

TEST_F(IndexBarTest, CollapsedBarMovesToStringThatIsSet) {
    Draw();
    bar_->SetSelectedCount(9);
    Draw();
    EXPECT_EQ(At(3, 77), DOT);
    Tap(Slot(0));
    EXPECT_EQ(TakeEvents(), "6") << "the bar shows 6 to 9";

    bar_->SetSelectedString(Strings(3)[2]);
    bar_->SetSelectedString(L"none");  // does nothing
    Tap(Slot(1));
    EXPECT_EQ(TakeEvents(), "3") << "the bar shows 2 to 5";
}

TEST_F(IndexBarTest, ClosedBarStillShowsSelectedString) {
    bar_->SetSelectedCount(5);  // the bar shows 2 to 5
    Expand(true);
    Tap(Slot(8));
    EXPECT_EQ(TakeEvents(), "8");
    Expand(false);
    Tap(Slot(0));
    EXPECT_EQ(TakeEvents(), "5") << "the bar shows 5 to 8";
}

TEST_F(IndexBarTest, TouchBeyondStringsSelectsNothing) {
    Expand(true);
    bar_->SetMaxCount(40);
    Tap(Slot(12, /*radius=*/70, /*anglePerSlot=*/9));
    EXPECT_EQ(TakeEvents(), "");
    Tap(Slot(9, /*radius=*/70, /*anglePerSlot=*/9));
    EXPECT_EQ(TakeEvents(), "9");
}

TEST_F(IndexBarTest, NewStringsDuringClosingShortenArc) {
    Expand(true);
    bar_->SetIndexBarExpandedStatus(false);
    SetStrings(2);  // the closed arc now ends at slot 1
    Finish();
    Expand(true);
    Expand(false);
    Tap(Slot(2));
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_NE(At(2), RING);
}

TEST_F(IndexBarTest, BarOpenedBeforeFirstDrawStaysOpen) {
    bar_->LanguageSwitch(Strings(12), 12);  // also opens the bar
    for (int tick = 0; tick < 45; ++tick) {
        bar_->OnUpdate();
    }
    Tap(Slot(11));
    EXPECT_EQ(TakeEvents(), "11");
    EXPECT_EQ(At(10), STRING);
}

TEST_F(IndexBarTest, InvalidValuesAreLoggedAndChangeNothing) {
    bar_->SetSelectedCount(5);
    bar_->SetDiameter(60, 80);
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { SetStrings(1); }, "length = [1], stringsize = [1]"},
        {[&] { SetStrings(30); }, "length = [30]"},
        {[&] { bar_->LanguageSwitch(Strings(3), 4); }, "length = [4], stringsize = [3]"},
        {[&] { bar_->SetSelectedCount(10); }, "SetSelectedCount is invalid. count = [10]"},
        {[&] { bar_->SetIndexRadius(0); }, "radius is invalid"},
        {[&] { bar_->SetDiameter(9, 8); }, "Diameter is invalid"},
        {[&] { bar_->SetSelectedCallback(nullptr), Tap(Slot(0)); }, "selectedCallback is nullptr"},
    };
    for (const auto& [call, message] : cases) {
        EXPECT_THAT(CaptureLog(call), HasSubstr(message));
    }
    EXPECT_EQ(bar_->GetIndexRadius(), 70);
    EXPECT_EQ(bar_->GetSelectedString(), Strings(10)[5]);
    EXPECT_EQ(bar_->GetIndexBarStatus(), UIIndexBar::COLLAPSED);
}

TEST_F(IndexBarTest, CountsOutsideTheirLimitsAreIgnored) {
    bar_->SetMaxCount(29);
    bar_->SetMaxCount(41);
    bar_->SetMinCount(30);  // as many as the maximum
    bar_->SetMinCountAndMaxCount(0, 35);
    EXPECT_EQ(bar_->GetMaxCount(), 30);
    EXPECT_EQ(bar_->GetMinCount(), 1);
}

TEST_F(IndexBarTest, CallbackMayReplaceStringsAndReleaseBar) {
    // The word is long enough to lie on the heap. A sanitizer then reports a callback that is
    // destroyed while it runs.
    bar_->SetSelectedCallback([this, word = std::string(40, 'w')](int) {
        bar_->SetSelectedCallback([this](int) { bar_.reset(); });
        SetStrings(2);
        Note(word);
    });

    Tap(Slot(3));
    EXPECT_EQ(TakeEvents(), std::string(40, 'w'));

    Tap(Slot(0));
    EXPECT_EQ(bar_, nullptr);
}

TEST_F(IndexBarTest, OpeningDoesNotMeasureOrDrawOtherComponents) {
    struct Neighbour : UIComponent {
        void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
            Note("measured");
            UIComponent::OnMeasureContent(widthSpec, heightSpec);
        }
        CanvasHolder canvas;
    };
    for (int i = 0; i < 1000; ++i) {
        Neighbour& other = Add<Neighbour>(root_, {i % 10, i / 10, 1, 1});
        other.SetDrawTaskOverContent(EventRecorder("drawn"), &other.canvas);
    }
    Draw();
    EXPECT_THAT(TakeEvents(), testing::AllOf(HasSubstr("measured"), HasSubstr("drawn")));

    Expand(true);
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(IndexBarTest, OpenBarRequestsNoFrames) {
    Draw();
    Expand(true);
    EXPECT_FALSE(bar_->IsTimerRunning());
    Tick();
    Tick();
    EXPECT_FALSE(IsFrameRequested());
}

}  // namespace
}  // namespace KIVO::QOR
