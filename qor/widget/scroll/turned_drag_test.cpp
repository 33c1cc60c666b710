// Tests of components that a finger drags while somebody turns the crown.
#include <chrono>
#include <numeric>

#include "qor/event/rotation_event.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"
#include "testing/square_rows.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Point = TouchPlayer::Point;

const RectT<int> WINDOW{0, 0, 200, 200};

struct Pages : UIPageSliderProvider {
    size_t GetCount() const override { return 10; }
    uint64_t InstantiateItem(UIComponentContainer&, size_t position) override { return position; }
    void DestroyItem(UIComponentContainer&, size_t, uint64_t) override {}
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }
};

class TurnedDragTest : public InputFixture {
protected:
    /// Returns how far the content is scrolled.
    using PositionGetter = std::function<int()>;

    /// Drags the component in steps of `step`, which is 10 pixels long, and turns the crown in
    /// between. Expects that the drag goes on from where the crown has left the content.
    void ExpectDragToContinue(UIComponent& component, const PositionGetter& getPosition, Point step,
                              Point finger = {100, 100}) {
        const RotationEvent turn(-0.4f, SourceDevice::ROTATION, L"", 0, 0);  // scrolls forwards
        Draw();
        const auto move = [&] {
            touch_.Move(finger += step);
            Draw();
        };
        touch_.Down(finger);
        for (int i = 0; i < 4; ++i) {
            move();
        }
        for (const auto rest : {0ms, 200ms}) {  // after 200 ms, the scroll by the crown has ended
            SCOPED_TRACE(rest.count());
            const int start = getPosition();
            // The base class does not check whether the component has the focus.
            component.UIComponent::DispatchRotationEvent(turn);
            Draw();
            EXPECT_GT(getPosition(), start);
            Advance(rest);
            const int turned = getPosition();
            move();
            EXPECT_NEAR(getPosition(), turned + 10, 2);
            move();
            EXPECT_NEAR(getPosition(), turned + 20, 3);
        }
        touch_.Up();
        RunUntilIdle();
    }
};

TEST_F(TurnedDragTest, ScrollViewDragContinuesAfterCrownTurn) {
    const auto test = [&](UIScrollView& view) {
        UIStackLayoutConfig config;
        view.AddComponent(&Make<Tile>(200, 5000), &config);
        ExpectDragToContinue(view, [&] { return view.GetScrollY(); }, {0, -10});
    };
    test(Add<UIScrollView>(root_, WINDOW));
    test(Add<UINestedScrollView>(root_, WINDOW));
}

TEST_F(TurnedDragTest, DataContainerDragContinuesAfterCrownTurn) {
    SquareRows& rows = Make<SquareRows>();
    auto& list = Add<UIListContainer>(root_, WINDOW);
    list.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list.SetProvider(&rows);
    ExpectDragToContinue(list, [&] { return list.GetScrollY(); }, {0, -10});
}

TEST_F(TurnedDragTest, PageSliderDragContinuesAfterCrownTurn) {
    Pages& pages = Make<Pages>();
    auto& holder = Make<UIDirectionalLayout>();
    auto& slider = Add<UIPageSlider>(root_, WINDOW);
    slider.AddComponent(&holder);
    for (int i = 0; i < 5; ++i) {  // containers for its pages
        holder.AddComponent(&Make<UIStackLayout>());
    }
    slider.SetProvider(&pages);
    ExpectDragToContinue(slider, [&] { return -holder.GetLeft(); }, {-10, 0});
    slider.SetProvider(nullptr);
}

/// Returns how far the rows of a picker have moved. A row is 40 high. The rows move up with the
/// finger. When that selects the next value, they jump back by one row.
int GetRowScroll(const UIPicker& picker) {
    const UIComponent& firstVisibleRow = *picker.GetChildAt(1);  // child 0 is hidden above it
    return static_cast<int>(picker.GetValue()) * 40 - firstVisibleRow.GetTop();
}

TEST_F(TurnedDragTest, PickerDragContinuesAfterCrownTurn) {
    auto& picker = Add<UIPicker>(root_, WINDOW);
    picker.SetMaxValue(100);
    ExpectDragToContinue(picker, [&] { return GetRowScroll(picker); }, {0, -10});
}

TEST_F(TurnedDragTest, TimePickerDragContinuesAfterCrownTurn) {
    auto& time = Add<UITimePicker>(root_, WINDOW);
    const UIPicker& hours = time.GetPicker(UITimePicker::HOUR);
    const PositionGetter getPosition = [&] { return GetRowScroll(hours); };
    const Point onHours{30, 100};  // the hours are on the left
    ExpectDragToContinue(time, getPosition, {0, -10}, onHours);
}

}  // namespace
}  // namespace KIVO::QOR
