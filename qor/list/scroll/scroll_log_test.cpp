// Components that scroll log no errors in ordinary use, except for a line for each spring.
#include <sstream>

#include "qor/event/rotation_event.h"
#include "qor/label/ui_text.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/pager/ui_page_slider.h"
#include "qor/widget/picker/ui_picker.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/capture_log.h"
#include "testing/fixed_pages.h"
#include "testing/list_fixture.h"
#include "testing/mouse_wheel.h"
#include "testing/square_rows.h"

namespace KIVO::QOR {
namespace {

using Point = TouchPlayer::Point;

const RectT<int> WINDOW(0, 0, 200, 200);

class ScrollLogTest : public ListFixture {
protected:
    ScrollLogTest() { root_.RemoveComponent(&list_); }  // each test adds what it scrolls

    /// Each new spring logs its duration, as an error that is no fault.
    static bool IsFromSpring(const std::string& line) {
        return line.find("PhysicalSpringInterpolator: duration") != std::string::npos;
    }
    /// Returns the errors that the call logs, without those of springs.
    static std::string ErrorsOf(const std::function<void()>& call) {
        std::string errors;
        std::istringstream log(CaptureLog(call));
        for (std::string line; std::getline(log, line);) {
            if (line.starts_with("[ERROR]") && !IsFromSpring(line)) {
                errors.append(line).append("\n");
            }
        }
        return errors;
    }
    /// Returns how many springs the call starts.
    static int CountSprings(const std::function<void()>& call) {
        int springs = 0;
        std::istringstream log(CaptureLog(call));
        for (std::string line; std::getline(log, line);) {
            springs += IsFromSpring(line) ? 1 : 0;
        }
        return springs;
    }

    /// Scrolls the component with a finger, the wheel and the crown, and expects no errors in the
    /// log. Then removes the component from the root. It has to fill the window.
    void ExpectNoErrors(UIComponent& scroller) {
        const std::string errors = ErrorsOf([&] {
            RunUntilIdle();
            // Fast and slow drags, in both directions of each axis.
            for (const float step : {-16.0f, -5.0f, 16.0f, 5.0f}) {
                Drag({0, step});
                Drag({step, 0});
            }
            for (const float turn : {-1.0f, 1.0f}) {
                Turn(scroller, turn);
            }
        });
        EXPECT_EQ(errors, "") << scroller.GetClassName();
        root_.RemoveComponent(&scroller);
    }

    /// Drags by ten steps, one in each frame. The middle of the way is the middle of the window.
    void Drag(Point step) {
        Point finger(100 - 5 * step.x, 100 - 5 * step.y);
        touch_.Down(finger);
        for (int i = 0; i < 10; ++i) {
            Tick();
            touch_.Move(finger += step);
        }
        touch_.Up();
        RunUntilIdle();
    }

    /// Turns both the wheel and the crown by four steps.
    void Turn(UIComponent& scroller, float turn) {
        for (int i = 0; i < 4; ++i) {
            root_.DispatchMouseEvent(WheelAt({100, 100}, turn, turn));
            scroller.DispatchRotationEvent({turn, SourceDevice::ROTATION, /*deviceId=*/L"",
                                            /*inputDeviceId=*/0, /*occurredTime=*/0});
            Tick();
        }
        scroller.OnNonTouchScrollEnd();
        RunUntilIdle();
    }
};

TEST_F(ScrollLogTest, ScrollingScrollViewLogsNoError) {
    for (const auto& [width, height] : {std::pair(200, 500), {500, 200}, {500, 500}}) {
        auto& view = Add<UINestedScrollView>(root_, WINDOW);
        UIStackLayoutConfig config;
        view.AddComponent(&Make<Tile>(width, height), &config);
        view.SetReboundEffect(true);
        ExpectNoErrors(view);
    }
}

TEST_F(ScrollLogTest, ScrollingListLogsNoError) {
    for (const bool horizontal : {false, true}) {
        if (horizontal) {
            MakeHorizontal();
        }
        Place(root_, list_, WINDOW);
        list_.SetReboundEffect(true);
        Show(20);
        ExpectNoErrors(list_);
    }
}

TEST_F(ScrollLogTest, ScrollingListContainerLogsNoError) {
    for (const auto orientation : {UILayoutManager::VERTICAL, UILayoutManager::HORIZONTAL}) {
        auto& container = Add<UIListContainer>(root_, WINDOW);
        container.SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        container.SetOrientation(orientation);
        container.SetReboundEffect(true);
        container.SetProvider(&Make<SquareRows>());
        ExpectNoErrors(container);
    }
}

TEST_F(ScrollLogTest, ScrollingPageSliderLogsNoError) {
    auto& slider = Add<UIPageSlider>(root_, WINDOW);
    // A page slider needs a holder, with a container for each page.
    auto& holder = Make<UIDirectionalLayout>();
    slider.AddComponent(&holder);
    for (int i = 0; i < 5; ++i) {
        holder.AddComponent(&Make<UIStackLayout>());
    }
    slider.SetReboundEffect(true);
    slider.SetProvider(&Make<FixedPages<5>>());
    ExpectNoErrors(slider);
}

TEST_F(ScrollLogTest, ScrollingDrawerLogsNoError) {
    auto& drawer = Add<UISlideDrawer>(root_, WINDOW);
    // The content of the page, and a drawer at its start.
    for (const auto side :
         {UISlideDrawer::SlideDirection::NONE, UISlideDrawer::SlideDirection::START}) {
        const UISlideDrawerConfig config(100, MATCH_PARENT, side);
        Tile& tile = Make<Tile>();
        tile.SetLayoutConfig(&config);
        drawer.AddComponent(&tile);
    }
    ExpectNoErrors(drawer);
}

TEST_F(ScrollLogTest, ScrollingPickerLogsNoError) {
    auto& picker = Add<UIPicker>(root_, WINDOW);
    picker.SetMaxValue(9);
    ExpectNoErrors(picker);
}

TEST_F(ScrollLogTest, ScrollingTextLogsNoError) {
    auto& text = Add<UIText>(root_, WINDOW);
    text.SetMultipleLine(true, /*updateConversion=*/true);
    text.SetText(std::u16string(50, u'\n'));
    text.SetScrollable(true);
    ExpectNoErrors(text);
}

// Springs. ----------------------------------------------------------------------------------------

TEST_F(ScrollLogTest, DraggedViewGetsSpringOnlyOnMovingAxis) {
    auto& view = Add<UIScrollView>(root_, WINDOW);
    UIStackLayoutConfig config;
    view.AddComponent(&Make<Tile>(500, 500), &config);
    view.SetReboundEffect(true);
    RunUntilIdle();

    // Pulls the content beyond its left end. A spring brings it back when the finger is lifted.
    EXPECT_EQ(CountSprings([&] { Drag({5, 0}); }), 1);
}

TEST_F(ScrollLogTest, SmoothScrolledListGetsSpringOnlyOnMovingAxis) {
    Place(root_, list_, WINDOW);
    list_.SetReboundEffect(true);
    Show(20);

    const auto scroll = [&] {
        list_.SmoothScrollBy(0, 1000);  // beyond the end, from where a spring brings the list back
        RunUntilIdle();
    };
    EXPECT_EQ(CountSprings(scroll), 1);
}

}  // namespace
}  // namespace KIVO::QOR
