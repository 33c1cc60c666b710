/*
 * Tests a scrolling list against simulated fingers, keys, wheels, data changes and listeners,
 * mostly by reading where its rows lie. A provider hands out one component per id, and `Show`
 * fills it, connects it to the list and plays two frames. Helpers then scroll in the reading
 * direction, so that one test body runs for vertical, horizontal and mirrored lists with and
 * without boundary lines. A test usually prepares its rows, calls `Show`, lets something interfere
 * with a movement, plays frames or waits for rest, and compares row starts with worked out
 * numbers. The provider outlives a single `Show`, so settings made on a row earlier are still
 * there when the list takes it.
 */
#include "qor/widget/data/ui_list_container.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <numeric>
#include <random>
#include <set>
#include <tuple>

#include "base/call_if_set.h"
#include "qor/accessibility/barrierfree_delegate.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/drag_event.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/device/barrierfree_records.h"
#include "qor/element/shape_element.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/layout/table/ui_table_layout_manager.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/scroll/ui_scroll_bar.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "testing/capture_log.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"
#include "testing/mouse_wheel.h"

namespace KIVO::QOR {
namespace {

/// Provides rows. Each has a number as its id, and a component with the same id.
struct Rows : UIBaseItemProvider {
    // The count comes from `ids` alone. A derived provider with components of its own therefore
    // only needs to resize `ids` to announce how many rows it has.
    size_t GetCount() const override { return ids.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override { return ids[position]; }
    // The map creates a component at the first request for its id and returns the same one later.
    // Width and height get the same length, so the row fits vertical and horizontal lists alike.
    // `ids.at` throws for a position beyond the end, so a list that asks too far fails its test
    // instead of reading foreign memory.
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
        const int id = ids.at(position);
        // The id has been read before this call. A callback may therefore change `ids`, and the
        // list still receives the row that was at the position when it asked.
        CallIfSet(onTake);
        UIComponent& row = rows[id];
        row.SetId(id);
        row.SetWidth(lengthOf(id));
        row.SetHeight(lengthOf(id));
        return &row;
    }
    // Exchanges two ids. For neighbours that is the same as a move, and the tests in which a long
    // press moves a row drag it by one place.
    void OnItemMoved(size_t from, size_t to) override { std::swap(ids[from], ids[to]); }
    void Filter(const std::u16string& text) override { filtered = text; }

    std::u16string filtered;       // the last text of the filter
    std::function<void()> onTake;  // called when the list asks for a component
    std::vector<int> ids;
    // A map keeps its elements at fixed addresses while others come and go, so pointers that the
    // list holds stay valid. Erasing an entry destroys the component, and extracting it keeps the
    // component alive at its old address.
    std::map<int, UIComponent> rows;  // the components, by their ids
    /// Returns the width and height of the row with this id.
    std::function<int(int)> lengthOf = [](int) { return 40; };
};

/// A vertical list of 200 x 200 pixels with rows of 40 x 40 pixels. In central scroll mode, each
/// scroll ends with a row in the centre of the list.
class ListContainer : public InputFixture {
protected:
    // With these numbers a centred row starts at 80 and a row at the end at 160. Five rows fill
    // the list exactly, so without boundary lines the first five are in view at the start.
    static constexpr int ROW = 40;                    // length of a row
    static constexpr int LIST = 200;                  // length of the list
    static constexpr int CENTRED = (LIST - ROW) / 2;  // where a row in the centre starts
    static constexpr int AT_END = LIST - ROW;         // where a row at the end of the list starts

    /// Shows so many rows, with ids that count from 0.
    void Show(size_t count) {
        // Only the ids start over. Components in `rows_.rows` stay, with what a test has set on
        // them, such as whether they can have the focus. Tests that want the list itself to start
        // over call `SetProvider(nullptr)` first.
        rows_.ids.resize(count);
        std::iota(rows_.ids.begin(), rows_.ids.end(), 0);
        list_.SetLayoutManager(&manager_);
        list_.SetProvider(&rows_);
        Frames(2);
    }
    /// Plays frames. After each, lays out once more, because a layout may have requested another.
    void Frames(int count) {
        // A count of 0 plays nothing. Loops over frame counts use that to let a change arrive
        // before the first frame of a movement.
        while (count-- > 0) {
            Tick();
            Window().DoTraverseHierarchy();
        }
    }
    /// Gives the list this width and height, and plays frames.
    void Resize(int size, int frames = 0) {
        // Both sides change, so the same call shortens a vertical and a horizontal list. With the
        // default of no frames, the new size still waits for its layout when this returns, and a
        // test can add other changes before it.
        list_.SetWidth(size);
        list_.SetHeight(size);
        Frames(frames);
    }
    /// Drags by `step` pixels so many times, and plays a frame after each. A positive step leads to
    /// later rows, a negative one to earlier rows. Does not lift the finger.
    void Drag(int step, int times) {
        list_.HandleScrollStart({});
        for (int i = 1; i <= times; ++i) {
            // An update carries the whole way since the start of the drag, not the last step. With
            // a step of 20, the third update says 60.
            list_.HandleScrollUpdate(DragUpdate(Forward(step * i)));
            Frames(1);
        }
    }
    /// Like Drag, but all steps come before the next frame.
    void DragBetweenFrames(int step, int times) {
        list_.HandleScrollStart({});
        for (int i = 1; i <= times; ++i) {
            // The list gets several totals before it can lay out once. With a step of 30 and four
            // times, these are 30, 60, 90 and 120, and the next frame has to show the last of
            // them.
            list_.HandleScrollUpdate(DragUpdate(Forward(step * i)));
        }
    }
    /// Lifts the finger, and plays frames until the list is at rest.
    void Release(int velocity = 0) {
        // A positive velocity flings towards later rows, like a positive step in `Drag`. With 0
        // there is no fling, and what still moves afterwards is the list itself, for example when
        // it springs back or centres a row.
        list_.HandleScrollEnd(DragEnd(Forward(velocity)));
        RunUntilIdle();
    }
    /// Returns the movement of a finger that scrolls by so many pixels towards later rows.
    Vector2<int> Forward(int by) { return {list_.IsLayoutRtl() ? by : -by, -by}; }
    /// Scrolls by so many pixels towards later rows, without a finger.
    void ScrollForward(int by) { list_.ScrollBy(-Forward(by).x, by); }
    /// Returns the arrow key that leads to later rows.
    int GetForwardKey() {
        // A vertical list uses the same arrows in both layout directions. Only a horizontal one
        // swaps left and right in RTL.
        if (manager_.IsVertical()) {
            return KeyCode::DPAD_DOWN;
        }
        return list_.IsLayoutRtl() ? KeyCode::DPAD_LEFT : KeyCode::DPAD_RIGHT;
    }
    /// Returns the arrow key that leads to earlier rows.
    int GetBackwardKey() {
        if (manager_.IsVertical()) {
            return KeyCode::DPAD_UP;
        }
        return list_.IsLayoutRtl() ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_LEFT;
    }
    /// Returns the distance of the row from the start of the list, in the reading direction.
    /// INT_MIN if the row has no component.
    int StartOf(size_t position) {
        // In RTL the distance counts from the right edge. A row from x = 120 to 160 in a list 200
        // wide starts at 40 there, and at 120 in LTR. INT_MIN lies far from any real start, so a
        // missing row makes comparisons with expected places fail clearly.
        const UIComponent* item = list_.GetCachedComponent(position);
        return item == nullptr         ? INT_MIN
               : manager_.IsVertical() ? item->GetTop()
               : list_.IsLayoutRtl()   ? list_.GetWidth() - item->GetRight()
                                       : item->GetLeft();
    }

    /// Returns the start of the row that is nearest to the centre of the list.
    int StartOfCentreRow() { return StartOf(list_.GetItemPos(list_.GetCenterItemComponent())); }

    // These members are built before the constructors of derived fixtures run, so those may
    // already configure the list and its manager.
    Rows& rows_ = Make<Rows>();
    UIDirectionalLayoutManager& manager_ = Make<UIDirectionalLayoutManager>();
    UIListContainer& list_ = Add<UIListContainer>(root_, {0, 0, 200, 200});
};

// The parameter of the tests below. Its defaults describe a horizontal list in LTR without lines
// or extra rows, so a form names just what differs from that.
struct ListForm {
    // The test library finds this function by its name and prints the form with it when a test
    // fails. The second form below reads "vertical, RTL, lines, 2 extra".
    friend void PrintTo(const ListForm& form, std::ostream* out) {
        *out << (form.isVertical ? "vertical" : "horizontal") << (form.isRtl ? ", RTL" : "")
             << (form.hasLines ? ", lines" : "") << ", " << form.extraItems << " extra";
    }

    bool isVertical = false;
    bool isRtl = false;
    bool hasLines = false;  // boundary lines: before the first row, and after each
    int extraItems = 0;     // how many rows out of view have components, on each side
};

/// Runs each test with lists of different forms.
class ListForms : public ListContainer, public testing::WithParamInterface<ListForm> {
protected:
    // Only the settings of the list are made here. Rows appear when the test calls `Show`, which
    // sets the same manager again.
    ListForms() {
        const ListForm form = GetParam();
        // The manager comes before the orientation, because the orientation is set through the
        // list and the helpers read it back from `manager_`.
        list_.SetLayoutManager(&manager_);
        list_.SetOrientation(form.isVertical ? UILayoutManager::VERTICAL
                                             : UILayoutManager::HORIZONTAL);
        list_.SetLayoutDirection(form.isRtl ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list_.SetBoundarySwitch(form.hasLines);
        list_.SetExtraItemsNumber(form.extraItems);
    }
    /// Expects that Tab and the arrows lead to the row in the centre while nothing has the focus.
    /// With `hasLostFocus`, they start as if the list had lost it.
    void ExpectKeysToFocusCentredRow(bool hasLostFocus) {
        // Without this, the list itself could take the focus, and the keys would not have to
        // choose a row.
        list_.SetFocusable(0);
        Window().SetTouchMode(false);
        Show(50);
        list_.SetCentralScrollMode(true);
        list_.ScrollToItem(20);
        RunUntilIdle();
        for (const int key : {KeyCode::TAB, GetForwardKey(), GetBackwardKey()}) {
            if (hasLostFocus) {
                WindowFocus::StartKeysFrom(list_);
            }
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            RunUntilIdle();
            ASSERT_NE(root_.FindFocus(), nullptr);
            EXPECT_EQ(root_.FindFocus()->GetId(), 20) << key;
            // The next key has to find the page without a focus again. Otherwise the second key
            // would move on from row 20 instead of entering the list there.
            root_.ClearFocus();
        }
    }

    /// Returns how far the list has scrolled from its first row.
    int GetScrolledDistance() {
        // Adds up the rows before the window, and how far its first row has left the list.
        const size_t first = list_.GetBaseItemPos();
        // With boundary lines the result is -2 at rest, because row 0 starts behind the first
        // line. Callers compare two such values or take their difference, so this constant does
        // not matter. For a scroll of 100 without lines and row 2 as the first in the window: row
        // 2 starts at -20, which gives 20 + 2 * 40 = 100.
        int distance = -StartOf(first);
        for (size_t i = 0; i < first; ++i) {
            // Takes the position as the id. That holds only as long as the ids are those from
            // `Show`, so tests that insert or remove rows can't use this function.
            distance += rows_.lengthOf(static_cast<int>(i)) + line_;
        }
        return distance;
    }

    /// The thickness of a boundary line.
    const int line_ = GetParam().hasLines ? 2 : 0;
};
// Both axes appear with both layout directions. Lines occur in the two RTL forms, once with extra
// rows and once without, so an error in one setting can be told from an error in the other.
const auto LIST_FORMS =
    testing::Values(ListForm{.isVertical = true},
                    ListForm{.isVertical = true, .isRtl = true, .hasLines = true, .extraItems = 2},
                    ListForm{.extraItems = 2}, ListForm{.isRtl = true, .hasLines = true});
INSTANTIATE_TEST_SUITE_P(All, ListForms, LIST_FORMS);

// Drags and flings. -------------------------------------------------------------------------------

TEST_P(ListForms, ContentFollowsFingerWithManyMovesPerFrame) {
    Show(1000);
    EXPECT_LT(list_.GetItemCount(), 12u);  // only rows in view and near it have components

    // The last number in each expected start is the distance of the drags so far.
    Drag(7, 60);
    EXPECT_EQ(StartOf(11), line_ + 11 * (40 + line_) - 420);
    DragBetweenFrames(5, 10);
    Frames(1);
    EXPECT_EQ(StartOf(12), line_ + 12 * (40 + line_) - 470);
    DragBetweenFrames(30, 4);  // leads beyond the window that the first of these steps requests
    // The finger is still down. The drag of 4 * 30 pixels and these 10 add to the 470 from before,
    // and neither may swallow the other: 470 + 120 + 10 = 600.
    ScrollForward(10);
    Frames(3);
    EXPECT_EQ(StartOf(15), line_ + 15 * (40 + line_) - 600);
}

TEST_P(ListForms, ContentFollowsFingerPastLongRow) {
    // Row 3 is longer than the list. Without lines it reaches from 90 to 420, so between 90 and
    // 220 pixels of scrolling it fills the view alone, and no neighbour is in view to measure
    // from.
    rows_.lengthOf = [](int id) { return id == 3 ? 330 : 30; };
    Show(30);
    Drag(20, 18);
    Frames(3);
    // Row 4 begins behind 3 * 30 + 330 pixels and 5 lines. The drags have moved it by 18 * 20.
    EXPECT_EQ(StartOf(4), 420 + 5 * line_ - 360);
}

// The length of the rows must not show in the movement. The test plays the same gestures over
// equal and unequal rows and compares the distances frame by frame.
TEST_P(ListForms, UnequalRowsScrollSteadily) {
    // Returns where the list is after each frame of a drag and a fling, forward and back.
    const auto scroll = [&](int step, int velocity) {
        std::vector<int> distances;
        const auto playFrames = [&](int count) {
            while (count-- > 0) {
                // `Tick` alone, unlike `Frames`, adds no second layout. What is recorded is what
                // one frame has brought about.
                Tick();
                distances.push_back(GetScrolledDistance());
            }
        };
        for (const int direction : {1, -1}) {
            list_.HandleScrollStart({});
            for (int i = 1; i <= 20; ++i) {
                list_.HandleScrollUpdate(DragUpdate(Forward(direction * step * i)));
                playFrames(1);
            }
            list_.HandleScrollEnd(DragEnd(Forward(direction * velocity)));
            // The next direction starts when these frames are over, and its gesture is the same
            // for both kinds of rows. So the two recordings have the same length and can be
            // compared by index.
            playFrames(150);
        }
        return distances;
    };
    for (const auto& [step, velocity] : {std::pair(7, 1000), {30, 2500}, {90, 8000}}) {
        std::vector<int> distances[2];
        for (const bool isEqual : {true, false}) {
            rows_.lengthOf = [=](int id) {
                // The unequal rows are 150 pixels long at multiples of 16 and otherwise 10 to 100,
                // in a mixed order. For id 5, 35 % 11 is 2, which gives 10 + 2 * 9 = 28.
                return isEqual ? 40 : id % 16 == 0 ? 150 : 10 + id * 7 % 11 * 9;
            };
            // Without a provider the list drops its rows. The next `Show` then begins at row 0
            // instead of where the last fling ended.
            list_.SetProvider(nullptr);
            Show(2000);
            // The flag serves as the index: 0 for unequal rows and 1 for equal ones.
            distances[isEqual] = scroll(step, velocity);
        }
        for (size_t frame = 0; frame < distances[0].size(); ++frame) {
            // Positions count from the window of rows, so a fling may be rounded in another way.
            ASSERT_NEAR(distances[false][frame], distances[true][frame], 1) << step << " " << frame;
        }
    }
}

// The listener gets positions, old and new. Their difference has to be the way that the rows
// really moved, although the list can't know the lengths of rows that it has not loaded.
TEST_P(ListForms, ScrollListenerHearsHowFarUnequalRowsMove) {
    rows_.lengthOf = [](int id) { return 40 + id % 7 * 40; };
    Show(1000);
    int heard = 0;
    // In RTL, x falls while the list goes on to later rows, so the difference is taken the other
    // way round. The sum then grows towards later rows in each form.
    list_.SetOnScrollChangeCallback([&](auto*, int x, int y, int oldX, int oldY) {
        heard += manager_.IsVertical() ? y - oldY : list_.IsLayoutRtl() ? oldX - x : x - oldX;
    });
    Drag(20, 1);
    list_.HandleScrollEnd(DragEnd(Forward(2500)));
    // As if a bar beside the list came and went all the time, also when the fling has ended. With
    // each size, the list loads other rows.
    for (int frame = 0; frame < 300; ++frame) {
        const int before = GetScrolledDistance();
        heard = 0;
        // Even frames make the list 120 pixels long and odd ones 200, so the size changes in each
        // frame of the loop, the first included.
        Resize(frame % 2 == 0 ? 120 : 200, 1);
        // `heard` starts at 0 in each frame. Reports that come in both layouts of the frame add
        // up, and together they have to match the movement.
        ASSERT_EQ(heard, GetScrolledDistance() - before) << frame;
    }
}

// Removing rows above the view changes the scroll position but moves nothing that is visible. The
// listener therefore has to hear a new position with the same old one.
TEST_F(ListContainer, ScrollListenerHearsThatRowsAboveTheViewAreRemoved) {
    Show(50);
    Drag(ROW, 5);
    Release();
    // The five rows that are about to go make up the whole position of 200. Because `last` starts
    // with this value, the check for 0 at the end also fails if the listener is not called.
    int last = 5 * ROW;
    list_.SetOnScrollChangeCallback([&](auto*, int, int y, int, int oldY) {
        last = y;
        EXPECT_EQ(oldY, y) << "nothing in view moves";
    });
    rows_.ids.erase(rows_.ids.begin(), rows_.ids.begin() + 5);
    list_.OnItemRangeRemoved(0, 5);
    Frames(2);
    EXPECT_EQ(last, 0);
}

TEST_P(ListForms, DragAndFlingReachBothEndsOfUnequalRows) {
    // Rows 3, 10, 17 and 24 are longer than the list, and the others have 20 to 60 pixels. For the
    // last row, 29 % 7 is 1 and 29 % 5 is 4, so it has 20 + 4 * 10 = 60.
    rows_.lengthOf = [](int id) { return id % 7 == 3 ? 330 : 20 + id % 5 * 10; };
    Show(30);
    // The last row has 60 pixels, so at the end of the list it starts at 140. Only with the rebound
    // effect can the finger pull the content further.
    for (const bool rebound : {false, true}) {
        list_.SetReboundEffect(rebound);
        // 160 steps of 30 pixels are 4800, which is more than the length of all rows together. The
        // finger goes on pulling after the end has been reached.
        Drag(30, 160);
        EXPECT_EQ(StartOf(29) < 140 - line_, rebound);
        Release();
        EXPECT_EQ(StartOf(29), 140 - line_);
        // Three flings lead back to the start.
        for (int i = 0; i < 3; ++i) {
            // The step of one pixel puts the list into a drag, so that the release can start a
            // fling. It hardly adds to the way.
            Drag(-1, 1);
            Release(-6000);
        }
        EXPECT_EQ(StartOf(0), line_);
    }
}

TEST_P(ListForms, FlingLeavesNoGapAndEnds) {
    Show(5000);
    Drag(1, 1);
    list_.HandleScrollEnd(DragEnd(Forward(6000)));
    // Checks both edges in each frame, since a fling that loads its rows too late would leave a
    // gap for just one of them. A row that starts at 160 ends at 200, and the tolerance of `line_`
    // allows for a boundary line at either edge.
    for (int frame = 0; frame < 200; ++frame) {
        Frames(1);
        // The rows in view reach from the start of the list to its end.
        ASSERT_LE(StartOf(list_.GetFirstVisiblePosition()), line_) << frame;
        ASSERT_GE(StartOf(list_.GetLastVisiblePosition()), AT_END - line_) << frame;
    }
    // The fling passes more than 10 rows, and ends long before the last.
    EXPECT_GT(list_.GetFirstVisiblePosition(), 10u);
    EXPECT_LT(list_.GetFirstVisiblePosition(), 1000u);
}

// The fling has to follow the clock and its starting speed. Neither layouts in between nor a low
// frame rate may change how far it leads.
TEST_P(ListForms, ChangesAndFewFramesDoNotShortenFling) {
    rows_.lengthOf = [](int id) { return 40 + id % 7 * 40; };
    Show(1000);
    // Returns the distance of a fling with frames of `frameMs`. Calls `meanwhile` before each
    // frame.
    const auto fling = [&](int frameMs, const std::function<void()>& meanwhile) {
        list_.ScrollToItem(0);
        RunUntilIdle();
        list_.HandleScrollStart({});
        list_.HandleScrollUpdate(DragUpdate(Forward(20)));
        list_.HandleScrollEnd(DragEnd(Forward(2500)));
        // The loop covers the same time for each frame length: 188 frames of 16 ms, or 10 frames
        // of 320 ms.
        for (int time = 0; time < 3000; time += frameMs) {
            CallIfSet(meanwhile);
            Tick(std::chrono::milliseconds(frameMs));
            Window().DoTraverseHierarchy();
        }
        return GetScrolledDistance();
    };
    const int distance = fling(16, /*meanwhile=*/nullptr);
    EXPECT_GT(distance, 1500);
    // Row 900 is far from the view, so nothing visible changes. The report still interrupts the
    // fling with work in each frame.
    EXPECT_EQ(fling(16, [&] { list_.OnItemRangeChanged(900, 1); }), distance);
    EXPECT_EQ(fling(16, [&] { list_.OnChanged(); }), distance);
    // The lambda reads the present width and chooses the other size, so the list changes between
    // 200 and 170 before each frame.
    EXPECT_EQ(fling(16, [&] { Resize(list_.GetWidth() == 200 ? 170 : 200); }), distance);
    for (const int frameMs : {48, 100, 160, 320}) {
        EXPECT_EQ(fling(frameMs, /*meanwhile=*/nullptr), distance) << frameMs;
    }
}

TEST_P(ListForms, FewFramesDoNotShortenDrag) {
    for (const int length : {50, 400}) {
        // The rows have 50, 40 and 30 pixels in the first round and 400, 390 and 380 in the
        // second. Both rows shorter than the view and rows longer than it are passed.
        rows_.lengthOf = [=](int id) { return length - id % 3 * 10; };
        list_.SetProvider(nullptr);
        Show(1000);
        for (const int direction : {1, -1}) {
            const int start = GetScrolledDistance();
            // Twelve moves of 90 pixels are 1080, more than five views, and no frame comes between
            // them. The list has to cross rows that it has not loaded when the moves arrive.
            DragBetweenFrames(direction * 90, 12);  // more than the view is long
            int reports = 0;
            list_.SetOnScrollChangeCallback([&](auto&&...) { ++reports; });
            Frames(1);
            // The callback refers to `reports`, which ends with this round of the loop, so it is
            // taken away before the list scrolls again.
            list_.SetOnScrollChangeCallback(nullptr);
            EXPECT_EQ(GetScrolledDistance() - start, direction * 90 * 12) << length;
            EXPECT_LE(reports, 2) << "Frames(1) makes two layouts, and each reports one position";
            Release();
        }
    }
}

TEST_P(ListForms, LongDragPassesRowWhoseComponentIsGone) {
    // The last row has no length, so the list does not notice that its component is gone.
    rows_.lengthOf = [](int id) { return id == 9 ? 0 : ROW; };
    Show(10);
    list_.ScrollToItem(9);
    RunUntilIdle();
    // Erasing the entry destroys the component while the list is showing it. The list then has a
    // position in its window without a component behind it, and the drag has to get past it.
    ASSERT_EQ(rows_.rows.erase(9), 1u);
    list_.RequestLayout();
    Frames(1);
    DragBetweenFrames(LIST + ROW, 1);  // further than the list is long
    Release();
    // Without lines, nine rows of 40 pixels and one of 0 are 360 long. At the end the view begins
    // at 360 - 200 = 160, which is where row 4 starts.
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 4u);
}

TEST_P(ListForms, FlingBeyondStartSpringsBackThoughSizeChanges) {
    list_.SetReboundEffect(true);
    // Three rows are 120 pixels long and leave part of the view empty, so any movement already
    // leads beyond an end.
    Show(3);
    Drag(0, 1);
    list_.HandleScrollEnd(DragEnd(Forward(-2000)));
    // Wait until the list has turned around.
    for (int lastStart = line_; StartOf(0) >= lastStart; Frames(1)) {
        lastStart = StartOf(0);
    }
    ASSERT_GT(StartOf(0), line_);
    Resize(170, 1);
    // One frame after the change the row is still on its way. A list that simply laid its rows out
    // afresh would put it at `line_` at once.
    EXPECT_GT(StartOf(0), line_);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), line_);
}

TEST_P(ListForms, PulledRowsFollowFingerThoughDataChange) {
    list_.SetReboundEffect(true);
    Show(20);
    list_.ScrollToItem(19);
    RunUntilIdle();
    // Row 19 already lies at the end of the list, so this first step pulls it beyond. The steps in
    // the loop go on from there, with totals of 20 to 90.
    Drag(10, 1);
    for (int step = 2; step < 10; ++step) {
        const int start = StartOf(19);
        list_.OnItemRangeChanged(18, 1);
        list_.HandleScrollUpdate(DragUpdate(Forward(10 * step)));
        Frames(1);
        // The test asks only for some movement in each step and not for a distance, because a
        // pulled list need not follow the finger by the full step.
        EXPECT_LT(StartOf(19), start) << step;
    }
}

TEST_P(ListForms, PulledListGlidesToItsEndThoughDataAndSizeChange) {
    // The third change leaves the list at 230 pixels, and the fourth brings it back to 200. So
    // their order matters, and the fourth round starts with the longer list.
    const std::function<void()> changes[] = {
        [&] { list_.OnItemRangeChanged(18, 1); },
        [&] { list_.OnChanged(); },
        [&] { Resize(LIST + 30); },
        [&] { Resize(LIST); },
    };
    list_.SetReboundEffect(true);
    Show(20);
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        list_.ScrollToItem(19);
        RunUntilIdle();
        Drag(20, 8);
        list_.HandleScrollEnd({});
        // After three frames the list is on its way back but has not arrived, so the change meets
        // a running spring back.
        Frames(3);
        const int start = StartOf(19);
        change();
        Frames(2);
        // Beyond the end, the start of row 19 is too small and grows on the way back. The two
        // bounds together exclude a list that has stopped and one that has jumped to its place.
        EXPECT_GT(StartOf(19), start);
        EXPECT_LT(StartOf(19), start + 20);
        RunUntilIdle();
        // The height stands for the length in horizontal lists too, because `Resize` keeps both
        // sides equal. After the change to 230 pixels, the row starts at 190 without lines.
        EXPECT_EQ(StartOf(19), list_.GetHeight() - ROW - line_);
    }
}

TEST_P(ListForms, PulledRowsStayUnderRestingFingerThoughDataChange) {
    list_.SetReboundEffect(true);
    Show(20);
    Drag(-20, 8);
    list_.HandleScrollEnd({});
    Frames(3);
    list_.HandleScrollDown({});  // a finger holds the list while it springs back
    const int start = StartOf(0);
    EXPECT_GT(start, line_ + 20);
    list_.OnItemRangeChanged(2, 1);
    Frames(5);
    // While the finger rests, neither the five frames nor the reported change may move the rows.
    // The exact comparison would notice a single pixel.
    EXPECT_EQ(StartOf(0), start);
    list_.HandleScrollCancel({});  // the finger is lifted
    Frames(2);
    // Letting go starts the spring again instead of putting the rows in their place. That is why
    // row 0 has not arrived after two frames.
    EXPECT_GT(StartOf(0), line_);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), line_);
}

TEST_P(ListForms, NextRowTakesThePlaceOfOneRemovedFromPulledView) {
    list_.SetReboundEffect(true);
    // A row of 190 pixels nearly fills the list. Removing it takes away what the pulled view is
    // made of, and its neighbour has to appear at the same pulled place.
    rows_.lengthOf = [](int) { return LIST - 10; };
    Show(6);
    for (const bool isAtEnd : {false, true}) {
        for (const bool isHeld : {false, true}) {
            SCOPED_TRACE(testing::Message() << isAtEnd << isHeld);
            // Nothing puts removed rows back between the rounds. The four rounds start with 6, 5,
            // 4 and 3 rows, so the last position is worked out anew each time.
            const size_t last = rows_.ids.size() - 1;
            const size_t removed = isAtEnd ? last : 0;
            list_.ScrollToItem(removed);
            RunUntilIdle();
            Drag(isAtEnd ? 20 : -20, 8);
            if (!isHeld) {
                list_.HandleScrollEnd({});
            }
            const int start = StartOf(removed);
            rows_.ids.erase(rows_.ids.begin() + static_cast<ptrdiff_t>(removed));
            list_.OnItemRangeRemoved(removed, 1);
            Frames(1);
            // After a removal at the end, the row before it is the last one, at `last - 1`. At the
            // start, the next row moves up to position 0. A held list must not move at all, while
            // a released one may have sprung back by a few pixels in this frame.
            EXPECT_NEAR(StartOf(isAtEnd ? last - 1 : 0), start, isHeld ? 0 : 10);
            list_.HandleScrollEnd({});
            RunUntilIdle();
        }
    }
}

TEST_P(ListForms, FewerRowsBeginAtTheStartOfListPulledBeyondItsEnd) {
    list_.SetReboundEffect(true);
    // In both cases the remaining rows fit into the view: three are 120 pixels long, and one is
    // 40. They can't stay aligned with the end of the list, so they have to begin at its start
    // although the finger still pulls.
    for (const auto& [before, after] : {std::pair(30, 3), {3, 1}}) {
        Show(before);
        list_.ScrollToItem(before - 1);
        RunUntilIdle();
        Drag(20, 8);
        rows_.ids.resize(after);
        list_.OnChanged();
        Frames(1);
        EXPECT_EQ(StartOf(0), line_) << before;
        list_.HandleScrollEnd({});
        RunUntilIdle();
    }
}

TEST_P(ListForms, RowsPulledOutOfViewStayThereThoughDataChange) {
    list_.SetReboundEffect(true);
    Show(1);
    // The finger covers 240 pixels, and the single row has 40. With the rebound effect it leaves
    // the view completely, and the list then shows no row from which it could tell where it is.
    Drag(20, 12);
    const int start = StartOf(0);
    ASSERT_LT(start, -ROW);
    list_.OnChanged();
    Frames(1);
    EXPECT_EQ(StartOf(0), start);
}

// A scroll to a row, an inserted row and a finger that goes on pulling all act on the same pulled
// list. When the finger lets go, the new first row has to lie at the start.
TEST_P(ListForms, ScrollToItemOfPulledListLeadsToItsStartThoughRowIsInserted) {
    list_.SetReboundEffect(true);
    Show(2);
    Drag(-10, 4);
    list_.ScrollToItem(0);
    Frames(1);
    // The id 9 is not in use, so the new row gets a component of its own. Row 0 moves on to
    // position 1.
    rows_.ids.insert(rows_.ids.begin(), 9);
    list_.OnItemRangeInserted(0, 1);
    // The totals go on from the 40 pixels of the drag above, from 50 to 80, as if the finger had
    // stayed down during the insertion.
    for (int step = 5; step < 9; ++step) {
        list_.HandleScrollUpdate(DragUpdate(Forward(-10 * step)));
        Frames(1);
    }
    list_.HandleScrollEnd({});
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), line_);
}

TEST_P(ListForms, PulledListSetsOutToItemWithoutJump) {
    enum Finger { LIFTED, HOLDS, CATCHES };  // what the finger does after the pull
    list_.SetReboundEffect(true);
    for (const Finger finger : {LIFTED, HOLDS, CATCHES}) {
        // Rows 0 and 3 are in view when the scroll is requested, and row 15 is not. So the list
        // has to set out both to rows that it has and to one that it must load.
        for (const size_t item : {0, 3, 15}) {
            SCOPED_TRACE(testing::Message() << finger << " " << item);
            list_.SetProvider(nullptr);
            Show(50);
            Drag(-20, 8);
            if (finger != HOLDS) {
                list_.HandleScrollEnd({});
                Frames(3);
            }
            if (finger == CATCHES) {
                list_.HandleScrollDown({});
            }
            const int start = StartOf(0);
            ASSERT_GT(start, line_ + 20);
            list_.ScrollToItem(item);
            Frames(1);
            // The pulled distance may shrink gently in the first frame but must not vanish. The
            // earlier check has made sure that it is more than 20 pixels, so a jump to the start
            // would be noticed.
            EXPECT_NEAR(StartOf(0), start, 20);
            if (finger == CATCHES) {
                // The finger that has caught the list now begins a drag. That ends the scroll to
                // the item, so this case comes to rest at row 0 and not at the item.
                list_.HandleScrollStart({});
                EXPECT_NEAR(StartOf(0), start, 20);
                list_.HandleScrollEnd({});
            }
            RunUntilIdle();
            const size_t first = finger == CATCHES ? 0 : item;
            // Row 0 comes to rest behind the boundary line before it. Another row that is scrolled
            // to lies directly at the start of the view, and the line before it is outside.
            EXPECT_EQ(StartOf(first), first == 0 ? line_ : 0);
        }
    }
}

// The spring is under way when the reason for it disappears, because the view no longer reaches
// beyond the data. It must not stop dead or turn around.
TEST_P(ListForms, SpringBackEndsGentlyThoughNothingIsPulledAnyMore) {
    const std::function<void()> changes[] = {
        [&] { Resize(LIST - 80); },  // the end of the data moves beyond the view
        [&] {                        // other rows fill the space after the last one
            rows_.ids.insert(rows_.ids.end(), {100, 101, 102, 103, 104, 105});
            list_.OnItemRangeInserted(20, 6);
        },
    };
    list_.SetReboundEffect(true);
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        list_.SetProvider(nullptr);
        Resize(LIST);
        Show(20);
        list_.ScrollToItem(19);
        RunUntilIdle();
        Drag(20, 8);
        list_.HandleScrollEnd({});
        Frames(6);
        int start = StartOf(19);
        change();
        int lastStep = 0;  // the last one that has moved anything
        for (int frame = 0; frame < 80; ++frame) {
            Frames(1);
            // Stores the present start for the next frame and subtracts the previous one, so
            // `step` is the movement of this frame alone.
            const int step = StartOf(19) - std::exchange(start, StartOf(19));
            EXPECT_GE(step, 0) << frame;
            // Frames without movement are left out, so the check after the loop sees the last step
            // that was really made. A stop from a higher speed would leave a number above 2 here.
            lastStep = step != 0 ? step : lastStep;
        }
        EXPECT_LE(lastStep, 2);
    }
}

// A report in each frame makes the list work on its rows all the time. If each report began the
// spring anew, the list would not arrive within the 60 frames.
TEST_P(ListForms, PulledListReachesItsStartThoughDataChangeInEachFrame) {
    list_.SetReboundEffect(true);
    Show(20);
    Drag(-20, 8);
    list_.HandleScrollEnd({});
    for (int frame = 0; frame < 60; ++frame) {
        list_.OnItemRangeChanged(1, 1);
        Frames(1);
    }
    EXPECT_EQ(StartOf(0), line_);
}

TEST_P(ListForms, KeyDuringPullLeavesListAtItsStart) {
    for (int id = 0; id < 3; ++id) {
        // Asking the map for a row creates its component, before the list has requested it. The
        // list then finds these settings when it takes the row.
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    list_.SetReboundEffect(true);
    Show(3);
    Drag(10, 4);
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    Frames(25);  // the scroll to the focused row has nearly ended
    // The finger has been down since the drag of 40 pixels above. It goes on to totals of 50 to 90
    // after the key has started a scroll of its own.
    for (int step = 5; step < 10; ++step) {
        list_.HandleScrollUpdate(DragUpdate(Forward(10 * step)));
        Frames(1);
    }
    ASSERT_LT(StartOf(0), 0);
    list_.HandleScrollEnd({});
    RunUntilIdle();
    // All three rows fit into the view, so the start is the only place where the list can rest,
    // whatever the key and the finger have done before.
    EXPECT_EQ(StartOf(0), line_);
}

TEST_P(ListForms, FlingPassesEndSteadily) {
    list_.SetReboundEffect(true);
    for (int velocity = 2000; velocity < 4000; velocity += 100) {
        list_.SetProvider(nullptr);
        Show(30);
        Drag(20, 1);
        list_.HandleScrollEnd(DragEnd(Forward(velocity)));
        int last = GetScrolledDistance();
        int lastStep = INT_MAX;
        // Row 29 has no component until the fling comes near it, and its start is INT_MIN until
        // then. So the loop waits for the row to be loaded, and after that for it to pass its
        // final place.
        while (StartOf(29) == INT_MIN || StartOf(29) > AT_END - line_) {
            Frames(1);
            const int step = GetScrolledDistance() - std::exchange(last, GetScrolledDistance());
            // Keeps the step for the next comparison and checks that it is not longer than the one
            // before. The fling may only slow down, also in the frame in which the end of the data
            // comes into reach.
            ASSERT_LE(step, std::exchange(lastStep, step)) << velocity;
            // A fling that has stopped short of the end would otherwise keep the loop running
            // forever.
            ASSERT_GT(step, 0);
        }
        Frames(1);
        // The frame in which the list has passed its end made no shorter step than the next one.
        EXPECT_LE(GetScrolledDistance() - last, lastStep) << velocity;
        RunUntilIdle();
        EXPECT_EQ(StartOf(29), AT_END - line_);
    }
}

TEST_P(ListForms, ListThatHasJustSprungBackStaysWhenItShrinks) {
    // All rows are needed to fill the list, but not after it has shrunk.
    rows_.lengthOf = [](int id) { return id == 0 ? 30 : 60; };
    list_.SetReboundEffect(true);
    for (int frames = 10; frames < 60; frames += 5) {  // the last frames of the spring move nothing
        list_.SetProvider(nullptr);
        Resize(LIST);
        Show(5);
        Drag(40, 6);
        list_.HandleScrollEnd({});
        // The later of these moments fall into the part of the spring where positions no longer
        // change although it still runs. There the list could take itself to be pulled when it is
        // not.
        Frames(frames);
        const size_t first = list_.GetFirstVisiblePosition();
        const int start = StartOf(first);
        Resize(LIST - 20, 2);
        EXPECT_NEAR(StartOf(first), start, 10) << frames;
    }
}

TEST_P(ListForms, SlowFlingToCentreGoesOnWhenRowIsAdded) {
    // Near its end, the fling makes frames without a step.
    for (int frames = 20; frames < 100; ++frames) {
        list_.SetProvider(nullptr);
        Show(12);
        list_.SetCentralScrollMode(true);
        Frames(2);
        Drag(10, 2);
        list_.HandleScrollEnd(DragEnd(Forward(500)));
        // The rising number of frames lets the new row arrive at 80 different moments of the same
        // fling.
        Frames(frames);
        const size_t centre = list_.GetItemPos(list_.GetCenterItemComponent());
        const int start = StartOf(centre);
        rows_.ids.push_back(99);
        // The new row goes behind rows 0 to 11. The row in the centre therefore keeps its position
        // number, and its start can be compared directly.
        list_.OnItemRangeInserted(12, 1);
        Frames(1);
        ASSERT_NEAR(StartOf(centre), start, 10) << frames;
    }
}

TEST_P(ListForms, ListenerAlignsFirstRowAtTheEndOfEachScroll) {
    list_.SetReboundEffect(true);
    Show(50);
    int ends = 0;
    list_.SetOnScrollFinishedCallback([&] {
        // The listener starts a scroll when one ends, so each call could lead to another. The
        // limit keeps a failing list from running on forever, and the check for fewer than 4 ends
        // tells whether it was needed.
        if (++ends < 10) {
            list_.ScrollToItem(list_.GetFirstVisiblePosition());
        }
    });
    Drag(1, 1);
    Release(1000);
    // The fling has left row 0 behind, so the aligned row starts at 0 without a line before it.
    EXPECT_EQ(StartOf(list_.GetFirstVisiblePosition()), 0);
    EXPECT_LT(ends, 4);

    // A finger holds a pulled list, which ends the spring back.
    list_.SetOnScrollFinishedCallback(nullptr);
    list_.ScrollToItem(0);
    RunUntilIdle();
    Drag(-20, 8);
    list_.HandleScrollEnd({});
    Frames(3);
    // Set only now, so the listener hears no end before the one that the finger causes. From
    // inside that call, it sends the list to row 0 while the rows are still pulled.
    list_.SetOnScrollFinishedCallback([&] { list_.ScrollToItem(0); });
    int start = StartOf(0);
    list_.HandleScrollDown({});
    for (int frame = 0; frame < 20; ++frame) {
        Frames(1);
        // Compares with the frame before and not with the beginning. The rows may travel the whole
        // way back, but in no frame by more than 20 pixels.
        EXPECT_NEAR(StartOf(0), start, 20);
        start = StartOf(0);
    }
}

TEST_F(ListContainer, ListenerThatAlignsFirstRowDoesNotHoldBackDrag) {
    Show(50);
    list_.SetOnScrollFinishedCallback([&] { list_.ScrollToItem(list_.GetFirstVisiblePosition()); });
    list_.ScrollToItem(10);
    // Stops as soon as row 10 lies in its place, which can be before the scroll itself has ended.
    // The limit of 100 frames guards against a list that does not get there.
    for (int frame = 0; frame < 100 && StartOf(10) != 0; ++frame) {
        Frames(1);
    }
    Drag(10, 3);  // ends the scroll, whose last frames move nothing
    // The drag ends the scroll, which calls the listener, which asks for row 10 again. The three
    // steps of 10 pixels have to count in full all the same.
    EXPECT_EQ(StartOf(10), -30);
}

// A listener that starts the next scroll at the end of each one keeps the list going as long as
// there is a way to go. When nothing can move, it must not be called without end.
TEST_P(ListForms, ListenerLeadsListRoundAndRound) {
    // Returns how often the listener has come back to the first row. The last rows can't get to the
    // start of the list.
    const auto countRounds = [this](size_t rows) {
        list_.SetProvider(nullptr);
        Show(rows);
        int rounds = 0;
        size_t next = 0;
        list_.SetOnScrollFinishedCallback([&] {
            // Counts up and returns to 0 after the last row. With 8 rows the targets are 1 to 7
            // and then 0, which makes one round.
            next = (next + 1) % rows;
            rounds += next == 0 ? 1 : 0;
            list_.ScrollToItem(next);
        });
        list_.ScrollToItem(0);
        Frames(1000);
        // `next` and `rounds` end with this function, and the callback refers to them.
        list_.SetOnScrollFinishedCallback(nullptr);
        return rounds;
    };
    // Eight rows are 320 pixels long and leave 120 to scroll, while three rows have 120 and fit.
    // So only the first list can go on moving.
    EXPECT_GT(countRounds(8), 2);
    EXPECT_LT(countRounds(3), 2) << "all rows are in view, so the list rests";
}

TEST_P(ListForms, RowLoadedWithFocusDoesNotStopFling) {
    bool requestsFocus = false;
    rows_.lengthOf = [&](int id) {
        // The provider calls `lengthOf` twice for a row, for its width and its height. The
        // exchange lets only the first call request the focus, in the middle of loading the row.
        if (id == 20 && std::exchange(requestsFocus, false)) {
            rows_.rows[id].SetFocusableInTouchMode(true);
            rows_.rows[id].RequestFocus();
        }
        return 40;
    };
    // Flings from the first row. Returns the first position in the window afterwards.
    const auto fling = [&] {
        list_.ScrollToItem(0);
        RunUntilIdle();
        Drag(20, 1);
        Release(2500);
        return list_.GetBaseItemPos();
    };

    Show(1000);
    const size_t basePosition = fling();
    ASSERT_GT(basePosition, 30u);

    requestsFocus = true;
    // Compares with the same fling without a focus request. A list that turned aside to show row
    // 20 would end at another position.
    EXPECT_EQ(fling(), basePosition);
    // The flag is cleared when row 20 is measured. This proves that the fling has loaded the row,
    // so that the comparison above means something.
    EXPECT_FALSE(requestsFocus);
}

TEST_P(ListForms, TapThatStopsScrollClicksNothing) {
    list_.SetOnClickCallback(EventRecorder("list"));
    list_.SetOnItemClickCallback(EventRecorder("click"));
    list_.SetOnItemLongClickCallback(EventRecorder("long click"));
    Show(1000);
    // Rows are 40 pixels wide and lie at the right edge in RTL. The point is 20 pixels from the
    // start of the list on both axes, so it hits a row in each form.
    const TouchPlayer::Point finger(list_.IsLayoutRtl() ? 180 : 20, 20);
    const std::function<void()> scrolls[] = {
        [&] {
            Drag(1, 1);
            list_.HandleScrollEnd(DragEnd(Forward(6000)));
        },
        [&] { list_.ScrollToItem(900); },
    };
    for (const auto& startScroll : scrolls) {
        // The 600 ms are long enough for a long press, and 0 gives a tap. Neither may be reported
        // when the touch has stopped a moving list.
        for (const int ms : {0, 600}) {  // a tap and a long press
            startScroll();
            Frames(6);
            const size_t first = list_.GetFirstVisiblePosition();
            touch_.Down(finger);
            Advance(std::chrono::milliseconds(ms));
            touch_.Up();
            EXPECT_EQ(TakeEvents(), "");
            Frames(20);
            // The finger is up again, and 20 more frames pass. The same first row shows that the
            // touch has ended the scroll and not just paused it.
            EXPECT_EQ(list_.GetFirstVisiblePosition(), first);
            // The next tap meets a list at rest and has to click as usual. So the touch that was
            // swallowed leaves nothing behind.
            touch_.Tap(finger);
            EXPECT_EQ(TakeEvents(), "click");
        }
    }
}

TEST_F(ListContainer, ScrollToStopsFling) {
    Show(100);
    Drag(20, 5);
    list_.HandleScrollEnd(DragEnd(Forward(2000)));
    Frames(3);
    // Called while the fling still has a long way to go. If the fling lived on, it would carry the
    // list away from the start again before the rest.
    list_.ScrollTo(0, 0);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), 0);
}

// Leaving the page has to end the pull, whichever way it came about. On its return the list lies
// at its start, without playing the rest of the movement.
TEST_F(ListContainer, ListRemovedWhilePulledBeyondStartReturnsAtRest) {
    list_.SetReboundEffect(true);
    Show(100);
    int start = 0;
    const std::function<void()> pulls[] = {
        [&] { Drag(-20, 3); },  // the finger holds the content
        [&] {                   // the content springs back
            Drag(-20, 3);
            list_.HandleScrollEnd({});
            Frames(2);
        },
        [&] {  // a fling leads beyond the start
            Drag(30, 1);
            // The raw speed points down, which leads to earlier rows in a vertical list. The drag
            // before it has moved the list off its start, so the fling first comes back and then
            // passes the start.
            list_.HandleScrollEnd(DragEnd({0, 5000}));
            // Waits until row 0 lies at least 20 pixels beyond its place, but for no more than 100
            // frames. The check after the pull fails if the fling has not led that far.
            for (int i = 0; i < 100 && StartOf(0) < start + 20; ++i) {
                Frames(1);
            }
        },
    };
    for (const bool isCentral : {false, true}) {
        list_.SetCentralScrollMode(isCentral);
        // In central scroll mode, row 0 rests at (200 - 40) / 2 = 80, so the place that counts as
        // not pulled differs.
        start = isCentral ? CENTRED : 0;
        list_.ScrollToItem(0);
        RunUntilIdle();
        for (const auto& pull : pulls) {
            pull();
            EXPECT_GT(StartOf(0), start) << &pull - pulls;

            root_.RemoveComponent(&list_);
            Frames(1);
            root_.AddComponent(&list_);
            Frames(2);
            EXPECT_EQ(StartOf(0), start) << isCentral << &pull - pulls;
            // The lifted finger does not move the list any more.
            list_.HandleScrollEnd({});
            RunUntilIdle();
            EXPECT_EQ(StartOf(0), start) << isCentral << &pull - pulls;
        }
    }
}

// A finger stops the spring back halfway. Its release without a movement has to start the spring
// again, as nothing else would bring the list to its start.
TEST_F(ListContainer, InterruptedSpringBackContinuesAfterRelease) {
    list_.SetReboundEffect(true);
    Show(100);
    Drag(-20, 3);
    list_.HandleScrollEnd({});
    Frames(2);

    list_.HandleScrollStart({});
    EXPECT_GT(StartOf(0), 0);
    Release();
    EXPECT_EQ(StartOf(0), 0);
}

TEST_F(ListContainer, SpringBackWithoutReboundEndsAtStart) {
    list_.SetReboundEffect(true);
    Show(100);
    Drag(-20, 3);
    list_.HandleScrollEnd({});
    Frames(2);

    // The effect is turned off while its own movement runs. The list must not stay where it was
    // pulled to.
    list_.SetReboundEffect(false);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), 0);
}

TEST_F(ListContainer, PullingBeyondStartLogsNoError) {
    list_.SetReboundEffect(true);
    Show(50);
    // The function getRate logs an error for a negative distance.
    EXPECT_THAT(CaptureLog([&] { Drag(-10, 4); }), testing::Not(testing::HasSubstr("getRate")));
    // Without this check the test would also pass if the drag had not pulled the list at all,
    // since then there would be nothing to log.
    EXPECT_GT(StartOf(0), 10);
}

TEST_F(ListContainer, RowDraggedOutOfViewWorksAfterListReturns) {
    Show(100);
    int clicked = -1;
    for (int id = 0; id < 5; ++id) {
        rows_.rows[id].SetOnClickCallback([&](UIComponent* row) { clicked = row->GetId(); });
    }

    // The finger drags row 4 out of view. It rests before it is lifted, so there is no fling.
    touch_.Down({20, 180});
    for (float y = 170; y > -200; y -= 10) {
        touch_.Move({20, y});
        Frames(1);
    }
    Frames(60);
    touch_.Up();
    RunUntilIdle();
    // The row under the finger has left the view during the touch, so the list had to deal with a
    // row that was still in use. The rest of the test looks for traces of that.
    ASSERT_LT(StartOf(4), -40);

    // The list leaves the page and returns, which gives it a reason to let go of its rows and to
    // take them again.
    root_.RemoveComponent(&list_);
    Frames(1);
    root_.AddComponent(&list_);
    Frames(2);

    list_.ScrollToItem(0);
    RunUntilIdle();
    touch_.Tap({20, 180});
    EXPECT_EQ(clicked, 4);
    EXPECT_EQ(rows_.rows[4].GetWidth(), 40);
}

TEST_F(ListContainer, NestedViewPassesRemainingScrollToList) {
    // Row 0 is a nested scroll view of 180 pixels, with a content of 210.
    struct NestedFirst : Rows {
        UIComponent* GetComponent(size_t position, UIComponent* old,
                                  UIComponentContainer* parent) override {
            // The first row is the scroll view and lives in this struct. The other positions go
            // through the base class and get ordinary rows.
            return position == 0 ? &view : Rows::GetComponent(position, old, parent);
        }
        Tile content{200, 210};
        UINestedScrollView view;
    };
    auto& rows = Make<NestedFirst>();
    rows.ids.resize(50);
    std::iota(rows.ids.begin(), rows.ids.end(), 0);
    UIStackLayoutConfig config;
    rows.view.AddComponent(&rows.content, &config);
    rows.view.SetWidth(200);
    rows.view.SetHeight(180);
    list_.SetLayoutManager(&manager_);
    list_.SetProvider(&rows);
    Frames(2);
    // With 210 pixels of content in 180, the view can scroll by 30 itself. If it had taken another
    // height for its content, the split of the drag below would mean nothing.
    ASSERT_EQ(rows.view.GetScrollContentHeight(), 210);

    // The finger moves by 120 pixels in all. The view uses up to 30 of them, and the list gets
    // what remains after that and after the way that it takes to recognise a drag.
    touch_.Down({100, 170});
    for (float y = 160; y >= 50; y -= 10) {
        touch_.Move({100, y});
        Frames(1);
    }
    EXPECT_EQ(rows.view.GetScrollY(), 210 - 180);  // the end of its content
    const int start = StartOf(0);
    EXPECT_LT(start, -50);

    // The view is at its end now, so the next 10 pixels go to the list undivided.
    touch_.Move({100, 40});
    Frames(1);
    EXPECT_EQ(StartOf(0), start - 10);
    touch_.Cancel();
}

// Scrolls by the application. ---------------------------------------------------------------------

TEST_P(ListForms, ScrollToItemReachesDistantRows) {
    Show(1000);
    for (const size_t position : {500, 3}) {
        list_.ScrollToItem(position);
        RunUntilIdle();
        EXPECT_EQ(StartOf(position), 0);
        // Rows that the scroll has passed have to be given back. A list that kept them would have
        // hundreds of items after the way to row 500.
        EXPECT_LT(list_.GetItemCount(), 14u);
    }
}

TEST_P(ListForms, ScrollToItemWithoutPositionReachesEnd) {
    Show(1000);
    // NONE is not a valid position, and the list takes it as a request for its end. The last row
    // then lies before the closing boundary line, at 160 or 158.
    list_.ScrollToItem(UIListContainer::NONE);
    RunUntilIdle();
    EXPECT_EQ(StartOf(999), AT_END - line_);
}

TEST_P(ListForms, ScrollToItemArrivesThoughListChanges) {
    const std::function<void()> changes[] = {
        [&] { Resize(150); },
        [&] { Resize(230); },
        [&] {
            // Shrinks the list from 200 to 144 pixels in steps of 4, with a frame for each. So 15
            // layouts with different sizes fall into the scroll.
            for (int size = 200; size > 140; size -= 4) {
                Resize(size, 1);
            }
        },
        [&] { list_.SetPadding(0, 20, 0, 20); },
        [&] {
            list_.OnChanged();
            Resize(150);
        },
        [&] {
            root_.RemoveComponent(&list_);
            Frames(1);
            root_.AddComponent(&list_);
        },
    };
    Show(100);
    for (const bool isCentral : {false, true}) {
        list_.SetCentralScrollMode(isCentral);
        for (const auto& change : changes) {
            // The three ways lead back, forward, and to a row that can't reach the start of the
            // view because nothing follows it.
            for (const auto& [from, to] :
                 {std::pair(90, 50), std::pair(10, 50), std::pair(60, 99)}) {
                // The list changes before the first frame of the scroll, or during it.
                for (const int frames : {0, 6}) {
                    // Earlier changes leave other paddings and sizes behind. Both are put back
                    // before the scroll to the starting row, so that each combination begins
                    // alike.
                    list_.SetPadding(0, 0, 0, 0);
                    Resize(200);
                    list_.ScrollToItem(from);
                    RunUntilIdle();
                    list_.ScrollToItem(to);
                    Frames(frames);
                    change();
                    RunUntilIdle();
                    // The content area is the size without the paddings. With 20 pixels above and
                    // below, a vertical list of 200 has 160 left, and row starts count from the
                    // beginning of that area.
                    const int viewLength =
                        manager_.IsVertical() ? list_.GetContentHeight() : list_.GetContentWidth();
                    // The last row can't reach the start of the list.
                    const int targetStart = to == 99 ? viewLength - 40 - line_ : 0;
                    // In central mode the middle of the row lies in the middle of the content
                    // area, also for the last row. With a length of 150 that is 75 - 20 = 55.
                    EXPECT_EQ(StartOf(to), isCentral ? viewLength / 2 - 20 : targetStart)
                        << isCentral << " " << &change - changes << " " << from << " " << frames;
                    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
                }
            }
        }
    }
}

TEST_P(ListForms, ResizingDoesNotEndShortScrollToItem) {
    // Rows 0 to 2 are loaded together, because row 2 is longer than the list.
    rows_.lengthOf = [](int id) { return id == 2 ? 300 : ROW; };
    Show(10);
    Drag(30, 4);
    Release();
    // The drag of 120 pixels has passed rows 0 and 1, which are 80 pixels long together. They have
    // left the view, but the way back to them is short.
    ASSERT_EQ(list_.GetFirstVisiblePosition(), 2u);
    list_.ScrollToItem(0);
    Frames(3);
    Resize(180);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), line_);
}

// Row 6 doubles its length while the scroll is running. The list has to correct the way that
// remains, or row 40 would end up 40 pixels away from its place.
TEST_P(ListForms, ScrollToItemArrivesThoughRowOnTheWayGrows) {
    Show(60);
    list_.ScrollToItem(40);
    Frames(6);
    rows_.rows[6].SetWidth(2 * ROW);
    rows_.rows[6].SetHeight(2 * ROW);
    RunUntilIdle();
    EXPECT_EQ(StartOf(40), 0);
}

TEST_P(ListForms, NextScrollToItemBeginsWhereTheLastOneLeads) {
    Show(200);
    for (const size_t position : {40, 80, 120}) {  // as when a finger runs down an index bar
        list_.ScrollToItem(position);
        Frames(1);
        // One frame after each request the list is at most 40 rows before the new target, which is
        // where the previous target was. It must not continue slowly from wherever the previous
        // scroll had got to.
        EXPECT_GE(list_.GetFirstVisiblePosition() + 40, position);
        Frames(5);
    }
}

TEST_P(ListForms, DragDuringScrollToItemBeginsWhereTheListIs) {
    Show(1000);
    for (const int frames : {3, 8, 20}) {
        for (const size_t position : {500, 3}) {
            list_.ScrollToItem(position);
            Frames(frames);
            // Notes which row lies in the middle while the list is moving. The finger then has to
            // move this very row, from where it was seen last.
            const size_t row = list_.GetItemPos(list_.GetCenterItemComponent());
            const int start = StartOf(row);
            Drag(10, 1);
            EXPECT_EQ(StartOf(row), start - 10) << position << " after " << frames;
            // Six rows of 40 pixels can touch a view of 200, so first and last differ by 5 at
            // most. A larger number would mean that the view has two separate groups of rows with
            // positions missing between them.
            EXPECT_LE(list_.GetLastVisiblePosition() - list_.GetFirstVisiblePosition(), 5u)
                << "the view is full, and no row is missing in it";
            Release();
        }
    }
}

TEST_P(ListForms, ScrollToItemByScrollListenerArrives) {
    rows_.lengthOf = [](int id) { return 40 + id % 7 * 40; };
    Show(200);
    for (int report = 1; report <= 20; ++report) {
        list_.ScrollToItem(100);
        RunUntilIdle();
        int reports = 0;
        // The listener interferes in exactly one report, and the outer loop moves that moment from
        // the first report to the twentieth. So the new scroll starts during the drag in some
        // rounds and during the fling in others.
        list_.SetOnScrollChangeCallback([&](auto&&...) {
            if (++reports == report) {
                list_.ScrollToItem(150);
            }
        });
        Drag(20, 1);
        Release(2500);
        EXPECT_EQ(StartOf(150), 0) << report;
        list_.SetOnScrollChangeCallback(nullptr);
    }
}

// New rows above the view shift the positions of those below. The row under the finger has to stay
// there all the same, while the drag still runs.
TEST_P(ListForms, RowsFollowFingerWhileScrollListenerAddsOthersAbove) {
    Show(30);
    list_.ScrollToItem(7);
    RunUntilIdle();
    int id = 1000;
    list_.SetOnScrollChangeCallback([&](auto&&...) {  // as in a chat, which loads older messages
        // Adds rows until five or more lie before the view, but not more than 20 in one call. The
        // limit ends the loop if the first visible position does not grow.
        for (int i = 0; i < 20 && list_.GetFirstVisiblePosition() < 5; ++i) {
            rows_.ids.insert(rows_.ids.begin(), id++);
            list_.OnItemInserted(0);
        }
    });
    list_.HandleScrollStart({});
    for (int way = 10; way < LIST; way += 10) {
        list_.HandleScrollUpdate(DragUpdate(Forward(-way)));
        Frames(1);
        // The position of id 7 changes with each insertion, so it is looked up again. The row
        // began at 0, and its start has to equal the way of the finger.
        EXPECT_EQ(StartOf(std::ranges::find(rows_.ids, 7) - rows_.ids.begin()), way);
    }
    // Shows that the listener has really inserted something. Otherwise the test would check only
    // an ordinary drag.
    EXPECT_GT(id, 1000);
}

TEST_P(ListForms, RowRemovedByScrollListenerLeavesNoGap) {
    Show(100);
    list_.SetOnScrollChangeCallback([&](auto&&...) {
        // Picks the second row in view, so the gap would open in the visible part and not at an
        // edge. The list gets this report while it is still telling about its scroll.
        const size_t second = list_.GetFirstVisiblePosition() + 1;
        rows_.ids.erase(rows_.ids.begin() + static_cast<ptrdiff_t>(second));
        list_.OnItemRangeRemoved(second, 1);
    });
    list_.HandleScrollStart({});
    for (int frame = 1; frame <= 20; ++frame) {
        list_.HandleScrollUpdate(DragUpdate(Forward(15 * frame)));
        // `Frames` would lay out a second time and could close a gap that this frame shows. `Tick`
        // leaves the list as the user would see it.
        Tick();
        const size_t first = list_.GetFirstVisiblePosition();
        EXPECT_EQ(StartOf(first + 1), StartOf(first) + ROW + line_) << frame;
        EXPECT_EQ(StartOf(first + 2), StartOf(first + 1) + ROW + line_) << frame;
    }
}

TEST_P(ListForms, ScrollListenerHearsNoDistanceWhenFingerStopsScrollToItem) {
    Show(100);
    list_.ScrollToItem(80);
    RunUntilIdle();
    list_.ScrollToItem(0);
    Frames(3);
    const size_t row = list_.GetItemPos(list_.GetCenterItemComponent());
    const int start = StartOf(row);
    list_.SetOnScrollChangeCallback([&](auto*, int x, int y, int oldX, int oldY) {
        // The list may report a position when the finger stops it, but the old and the new one
        // have to agree, because nothing visible has moved.
        EXPECT_EQ(Vector2(x, y), Vector2(oldX, oldY));
    });
    list_.HandleScrollDown({});
    EXPECT_EQ(StartOf(row), start);
}

TEST_P(ListForms, ScrollToItemArrivesThoughFingerDragsTheOtherWay) {
    Show(60);
    for (const int step : {5, 15, 30, 50}) {
        list_.ScrollToItem(20);
        RunUntilIdle();
        Drag(-step, 5);
        // The finger stays down and has moved 5 steps towards earlier rows. The scroll to the last
        // row starts under it, and the finger goes on in the opposite direction.
        list_.ScrollToItem(59);
        for (int i = 6; i <= 15; ++i) {
            list_.HandleScrollUpdate(DragUpdate(Forward(-step * i)));
            Frames(1);
        }
        Release();
        EXPECT_EQ(StartOf(59), AT_END - line_) << step;
    }
}

TEST_P(ListForms, ResizingDoesNotDelayScrollToItem) {
    Show(100);
    list_.ScrollToItem(40);  // takes less than the 60 frames of the loop
    // Sizes from 200 down to 141 make 60 frames, with a new size in each of them. If each change
    // restarted the scroll, it would still be running after the loop.
    for (int size = 200; size > 140; --size) {
        Resize(size, 1);
    }
    EXPECT_EQ(StartOf(40), 0);
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
}

TEST_P(ListForms, ScrollToFirstRowArrivesThoughFocusedRowChanges) {
    // The start offset leaves 30 pixels free before the first row. Row 0 therefore rests at 30, or
    // at 32 with a boundary line, and not at the edge of the list.
    list_.SetContentStartOffset(30);
    Show(100);
    const std::function<void(int)> changes[] = {
        [](int) {},
        [&](int row) { rows_.NotifyObservers(&UIDataSetObserver::OnItemRangeChanged, row, 1); },
        [&](int) { rows_.NotifyObservers(&UIDataSetObserver::OnChanged); }};
    for (const auto& change : changes) {
        // Row 3 is near the start, and 12 and 40 are further away. The focused row is thus
        // sometimes close to the target of the scroll and sometimes far outside its view.
        for (const int row : {3, 12, 40}) {
            list_.ScrollToItem(row);
            RunUntilIdle();
            // The component belongs to the provider, so this reference stays valid when the list
            // lets go of the row.
            UIComponent& focused = *list_.GetCachedComponent(row);
            focused.SetFocusableInTouchMode(true);
            ASSERT_TRUE(focused.RequestFocus());
            RunUntilIdle();

            // The row changes after the next scroll has begun.
            list_.ScrollToItem(0);
            change(row);
            RunUntilIdle();
            EXPECT_EQ(StartOf(0), 30 + line_) << &change - changes << " " << row;

            // The row changes before the scroll.
            ASSERT_TRUE(focused.RequestFocus());
            RunUntilIdle();
            change(row);
            list_.ScrollToItem(0);
            RunUntilIdle();
            EXPECT_EQ(StartOf(0), 30 + line_) << &change - changes << " before, " << row;
        }
    }
}

TEST_F(ListContainer, ScrollToFirstRowArrivesThoughFocusedRowIsReplaced) {
    constexpr int COUNT = 30;
    for (int id = 0; id < COUNT; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(COUNT);
    list_.ScrollToItem(20);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[22].RequestFocus());

    // After the change, the provider returns new components for the rows in view.
    rows_.NotifyObservers(&UIDataSetObserver::OnChanged);
    std::map<int, UIComponent> replaced;  // the list still has these
    for (const int id : {20, 21, 22, 23, 24}) {
        // Extracting an entry leaves the component at its address, so the list can still use it.
        // The next line then makes a new component with the same id, which the provider will
        // return from now on.
        replaced.insert(rows_.rows.extract(id));
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    list_.ScrollToItem(0);
    RunUntilIdle();

    EXPECT_EQ(StartOf(0), 0);
    // The focused component has been replaced, and the scroll leads far away from it. Some
    // component of the page still has to hold the focus, or the next key would have nowhere to
    // start from.
    EXPECT_TRUE(root_.HasFocus());
}

TEST_F(ListContainer, ScrollBeforeFirstLayoutMovesNothing) {
    // At this point the list has neither a manager nor a provider. The second call below comes
    // after both are set but before the first layout, and neither may be kept for later.
    list_.ScrollBy(0, 50);
    rows_.ids = {0, 1, 2, 3, 4, 5, 6, 7};
    list_.SetLayoutManager(&manager_);
    list_.SetProvider(&rows_);
    list_.ScrollBy(0, 5);
    Frames(2);
    EXPECT_EQ(StartOf(0), 0);
}

TEST_F(ListContainer, ScrollToItemArrivesDuringNestedScroll) {
    Show(100);
    list_.NestedScrollStarted();
    // A nested scroll has been announced and not ended. The scroll by the application must not
    // wait for it.
    list_.ScrollToItem(20);
    RunUntilIdle();
    EXPECT_EQ(StartOf(20), 0);
}

TEST_F(ListContainer, NestedScrollContinuesFromPresentPosition) {
    Show(1000);
    // The position lies far from the rows that are loaded, so the list gets there without having
    // measured the ones between.
    list_.ScrollTo(0, 4010);  // row 100 begins at 4000
    Frames(1);
    list_.NestedScrollStarted();
    list_.ScrollTo(0, list_.GetScrollY() + 5);
    Frames(1);
    EXPECT_EQ(StartOf(100), -15);  // 10 pixels from ScrollTo, and 5 from the nested scroll
}

// Central scroll mode. ----------------------------------------------------------------------------

TEST_P(ListForms, DragEndsWithCentredRowInCentralMode) {
    list_.SetCentralScrollMode(true);
    Show(200);
    // With the mode set before the first layout, row 0 starts in the centre at 80 and leaves the
    // space before it empty.
    EXPECT_EQ(StartOf(0), CENTRED);
    // The velocities stand for a release without a fling, one in the direction of the drag, and
    // one against it. The drag itself is 117 pixels, which does not end on a row.
    for (const int velocity : {0, 900, -400}) {
        Drag(13, 9);
        Release(velocity);
        EXPECT_EQ(StartOfCentreRow(), CENTRED) << velocity;
    }
}

TEST_P(ListForms, ScrollToItemCentresRowInCentralMode) {
    list_.SetCentralScrollMode(true);
    Show(200);
    // The last and the first row can be centred as well, because this mode allows empty space
    // beyond both ends.
    for (const size_t position : {100, 199, 0}) {
        list_.ScrollToItem(position);
        RunUntilIdle();
        EXPECT_EQ(StartOf(position), CENTRED) << position;
    }
}

TEST_P(ListForms, CentralModeChangesWhileListIsShown) {
    for (const int count : {200, 4}) {  // more rows than fit into the list, and fewer
        list_.SetProvider(nullptr);
        Show(count);
        // For 200 rows the second position is 100, and for 4 rows it is 2. So the mode is switched
        // on both at the start and in the middle of the data.
        for (const size_t position : {size_t{0}, list_.GetTotalCount() / 2}) {
            list_.ScrollToItem(position);
            RunUntilIdle();
            list_.SetCentralScrollMode(true);
            RunUntilIdle();
            EXPECT_EQ(StartOfCentreRow(), CENTRED) << position;
            list_.ScrollToItem(0);
            RunUntilIdle();
            list_.SetCentralScrollMode(false);
            RunUntilIdle();
            // Leaving the mode has to close the empty space before row 0. Four rows are only 160
            // pixels long, so in that case the list could otherwise leave them anywhere in the
            // view.
            EXPECT_EQ(StartOf(0), line_);
        }
    }
}

TEST_P(ListForms, CentralModeStartsTogetherWithScroll) {
    Show(100);
    const auto scroll = [&] { ScrollForward(100); };
    const auto startCentralMode = [&] { list_.SetCentralScrollMode(true); };
    // Both orders happen without a frame between the calls. The result must not depend on which of
    // them the list hears first.
    const std::pair<std::function<void()>, std::function<void()>> orders[] = {
        {scroll, startCentralMode}, {startCentralMode, scroll}};
    for (const auto& [first, second] : orders) {
        list_.SetCentralScrollMode(false);
        RunUntilIdle();
        list_.ScrollToItem(10);
        RunUntilIdle();
        // Row 12 starts two rows behind row 10, at 80, or at 84 with lines. After a scroll by 100
        // pixels it would start near -20, before the correction that centres a row.
        const int before = StartOf(12);
        first();
        second();
        RunUntilIdle();
        // To centre a row, the list moves by up to half a row more.
        EXPECT_NEAR(StartOf(12), before - 100, 25);
    }
}

TEST_P(ListForms, CentralModeEndsTogetherWithResize) {
    Show(100);
    list_.SetCentralScrollMode(true);
    list_.ScrollToItem(10);
    RunUntilIdle();
    const int before = StartOf(10);
    Resize(160);
    list_.SetCentralScrollMode(false);
    RunUntilIdle();
    // In the centre of the smaller list, the row would start 20 pixels earlier.
    EXPECT_NEAR(StartOf(10), before, 25);
}

TEST_P(ListForms, RepeatedScrollToItemKeepsRowCentred) {
    list_.SetCentralScrollMode(true);
    for (unsigned seed = 0; seed < 12; ++seed) {
        std::mt19937 random(seed);
        std::vector<int> lengths(13);
        // The lengths are 20 to 70 pixels in steps of 10. Each seed gives other rows, and a
        // failure can be repeated from the seed in the message.
        std::ranges::generate(lengths, [&] { return 20 + static_cast<int>(random() % 6) * 10; });
        rows_.lengthOf = [&](int id) { return lengths.at(id); };
        list_.SetProvider(nullptr);
        Show(lengths.size());
        // These rows lie near the end of 13, where the empty space behind the last row belongs to
        // the view. Each of them is also reached from another one nearby.
        for (const int position : {10, 11, 9}) {
            for (const bool again : {false, true}) {
                // The second request finds the row in its place already. It must not move the list
                // by a pixel through rounding.
                list_.ScrollToItem(position);
                RunUntilIdle();
                // The middle of the row is in the middle of the list.
                EXPECT_EQ(StartOf(position) + lengths[position] / 2, 100)
                    << seed << " to " << position << (again ? " again" : "");
            }
        }
    }
}

TEST_P(ListForms, InterruptedScrollStillCentresRow) {
    list_.SetCentralScrollMode(true);
    Show(200);
    const auto startScroll = [&] {
        list_.ScrollToItem(50);
        Frames(8);
    };
    // The rounds follow each other without a reset, so each interruption starts from the row that
    // the previous one has left in the centre.
    const std::function<void()> interruptions[] = {
        // A tap stops a fling.
        [&] {
            Drag(13, 9);
            list_.HandleScrollEnd(DragEnd(Forward(900)));
            Frames(4);
            // The tap is in the middle of the list and stops the fling between two rows. As no
            // further movement is to come, the stop itself has to lead to a centred row.
            touch_.Tap({100, 100});
        },
        // The list leaves the scene for a frame.
        [&] {
            startScroll();
            root_.RemoveComponent(&list_);
            Frames(1);
            root_.AddComponent(&list_);
        },
        // The padding changes for a frame.
        [&] {
            startScroll();
            list_.SetPadding(3, 3, 3, 3);
            Frames(1);
            list_.SetPadding(0, 0, 0, 0);
        },
        // The size changes twice before the next frame.
        [&] {
            startScroll();
            for (const int size : {150, 200}) {
                Resize(size);
            }
        },
        // The finger of an earlier drag is lifted during the scroll.
        [&] {
            Drag(13, 3);
            startScroll();
            list_.HandleScrollEnd({});
        },
        // The last row in the window gets the focus.
        [&] {
            // With forms that have extra rows, this item can lie outside the view, so the focus
            // makes the list travel to it.
            UIComponent* last = list_.GetItemAt(list_.GetItemCount() - 1);
            last->SetFocusableInTouchMode(true);
            last->RequestFocus();
        },
    };
    for (const auto& interrupt : interruptions) {
        interrupt();
        RunUntilIdle();
        EXPECT_EQ(StartOfCentreRow(), CENTRED) << &interrupt - interruptions;
        EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
    }
}

TEST_F(ListContainer, PendingCentringSurvivesScrollToPoint) {
    list_.SetCentralScrollMode(true);
    Show(100);
    // The drag leads out of the window, so the list has to load other rows before it centres one.
    DragBetweenFrames(50, 4);
    list_.HandleScrollEnd({});
    // Comes when the drag has ended but its centring is still waiting. The position 2010 is no
    // multiple of the row length of 40, so without the centring no row would rest at 80.
    list_.ScrollToPoint({0, 2010});
    RunUntilIdle();
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
    EXPECT_EQ(list_.GetCenterItemComponent()->GetTop(), CENTRED);
}

TEST_P(ListForms, ListRemovedDuringFlingReturnsWithCentredRow) {
    list_.SetCentralScrollMode(true);
    rows_.lengthOf = [](int id) { return 30 + id % 5 * 10; };
    Show(60);
    for (int frames = 1; frames < 20; ++frames) {
        Drag(13, 3);
        list_.HandleScrollEnd(DragEnd(Forward(900)));
        // Removes the list at 19 different moments of the same gesture, with no frame between
        // leaving and returning.
        Frames(frames);
        root_.RemoveComponent(&list_);
        root_.AddComponent(&list_);
        RunUntilIdle();
        const size_t position = list_.GetItemPos(list_.GetCenterItemComponent());
        // The middle of the row is in the middle of the list.
        EXPECT_EQ(StartOf(position) + rows_.lengthOf(static_cast<int>(position)) / 2, 100)
            << frames;
    }
}

TEST_P(ListForms, CentredRowStaysCentredAfterResize) {
    list_.SetCentralScrollMode(true);
    Show(60);
    for (const size_t position : {0, 30, 59}) {
        list_.ScrollToItem(position);
        RunUntilIdle();
        for (const int size : {110, 170, 60, 200}) {
            Resize(size, 1);
            // One frame after the change the row has to be centred already, without a glide. For a
            // size of 110 that is 55 - 20 = 35.
            EXPECT_EQ(StartOf(position), size / 2 - 20) << position << " at size " << size;
        }
    }
}

TEST_P(ListForms, FlingEndsWithCentredRowAfterResize) {
    list_.SetCentralScrollMode(true);
    Show(60);
    list_.ScrollToItem(59);
    RunUntilIdle();
    Drag(1, 1);
    list_.HandleScrollEnd(DragEnd(Forward(-4000)));
    Frames(10);
    // Waits for a fixed 100 frames. The fling has to end within that time although the size has
    // changed on its way.
    Resize(130, /*frames=*/100);
    EXPECT_EQ(StartOfCentreRow(), 130 / 2 - 20);
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
}

TEST_P(ListForms, FocusedRowIsCentredInCentralMode) {
    for (int id = 0; id < 30; ++id) {
        rows_.rows[id].SetFocusableInTouchMode(true);
    }
    list_.SetCentralScrollMode(true);
    Show(30);
    ASSERT_TRUE(list_.GetCachedComponent(0)->RequestFocus());
    for (int step = 1; step <= 20; ++step) {
        // Goes on to row 15, and then back to row 10.
        const bool isBackwards = step > 15;
        ASSERT_NE(list_.FindFocus(), nullptr) << step;
        list_.FindFocus()->FindRequestNextFocus(isBackwards ? UIComponent::FOCUS_PREVIOUS
                                                            : UIComponent::FOCUS_NEXT);
        RunUntilIdle();
        ASSERT_EQ(StartOf(isBackwards ? 30 - step : step), CENTRED) << step;
    }
}

TEST_P(ListForms, RowFocusedDuringScrollIsCentredInCentralMode) {
    for (int id = 0; id < 30; ++id) {
        rows_.rows[id].SetFocusableInTouchMode(true);
    }
    list_.SetCentralScrollMode(true);
    Show(30);
    // The last row in the window gets the focus during a scroll to another row.
    for (const int frames : {0, 1, 2, 5, 20}) {
        SCOPED_TRACE(frames);
        list_.ScrollToItem(0);
        RunUntilIdle();
        list_.ScrollToItem(3);
        Frames(frames);
        size_t last = 29;
        // Looks for the last row that has a component. How many are loaded depends on the form and
        // on how far the scroll has come, so the position can't be fixed.
        while (list_.GetCachedComponent(last) == nullptr) {
            --last;
        }
        UIComponent* item = list_.GetCachedComponent(last);
        // A row may refuse the focus at some moments, and then there is nothing to check. If it
        // accepts, it has to keep the focus and come to the centre instead of row 3.
        if (item->RequestFocus()) {
            RunUntilIdle();
            EXPECT_TRUE(item->IsFocused());
            EXPECT_EQ(StartOf(last), CENTRED);
        }
    }
}

TEST_F(ListContainer, RowOutOfViewCanTakeFocusDuringScroll) {
    list_.SetCentralScrollMode(true);
    Show(12);
    list_.ScrollToItem(2);
    Frames(2);
    UIComponent* const last = list_.GetVirtualChildAt(list_.GetVirtualChildCount() - 1);
    last->SetFocusableInTouchMode(true);
    // Makes sure that the row is below the view. A row that is visible could take the focus
    // without a special rule.
    ASSERT_GE(last->GetTop(), list_.GetHeight());
    EXPECT_TRUE(last->RequestFocus());
    RunUntilIdle();
    EXPECT_TRUE(last->IsFocused());
    // Accepting the focus commits the list to show the row, so it becomes the centred one although
    // the scroll was meant for row 2.
    EXPECT_EQ(list_.GetCenterItemComponent(), last);
}

TEST_P(ListForms, ArrowIgnoresUnfocusableRowsInCentralMode) {
    for (int id = 5; id < 8; ++id) {
        rows_.rows[id].SetFocusable(0);
    }
    Show(8);
    list_.SetCentralScrollMode(true);
    // Row 4 is the last one that can have the focus, and is centred already.
    list_.ScrollToItem(4);
    RunUntilIdle();
    ASSERT_TRUE(list_.GetCachedComponent(4)->RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    RunUntilIdle();
    // The arrow finds no row to go to. The list must not scroll on to the rows without focus
    // either, because row 4 would then leave the centre.
    EXPECT_EQ(StartOf(4), CENTRED);
}

TEST_F(ListContainer, ProviderMayBeReplacedWhenArrowStopsScrollInCentralMode) {
    // Lies directly below the list and can have the focus. An arrow that left the list would
    // therefore go there and be noticed.
    Add<UIComponent>(root_, {0, 200, 200, 20}).SetFocusable(UIComponent::FOCUSABLE);
    Window().SetTouchMode(false);
    for (int id = 0; id < 50; ++id) {
        rows_.rows[id].SetFocusable(0);
    }
    Show(50);
    list_.SetCentralScrollMode(true);
    ASSERT_TRUE(list_.RequestFocus());
    list_.FindRequestNextFocus(UIComponent::FOCUS_DOWN);
    Frames(3);
    // The second arrow is meant to interrupt a scroll that is still running, because that is what
    // leads to the report of IDLE.
    ASSERT_EQ(list_.GetScrollState(), UIComponent::ScrollState::SETTLING);
    list_.SetOnScrollStateCallback([&](auto*, UIComponent::ScrollState state) {
        if (state == UIComponent::ScrollState::IDLE) {
            // Takes all rows away and brings them back while the list is still handling the key.
            // Anything that it has remembered about its rows before this call is out of date
            // afterwards.
            list_.SetProvider(nullptr);
            list_.SetProvider(&rows_);
        }
    });
    list_.FindRequestNextFocus(UIComponent::FOCUS_DOWN);
    EXPECT_TRUE(list_.IsFocused()) << "the arrow does not lead out of the list";
}

TEST_P(ListForms, FirstKeyFocusesCentredRowInCentralMode) {
    ExpectKeysToFocusCentredRow(/*hasLostFocus=*/true);
}

TEST_P(ListForms, KeyFromOutsideFocusesCentredRowInCentralMode) {
    ExpectKeysToFocusCentredRow(/*hasLostFocus=*/false);
}

// Keys and the focus. -----------------------------------------------------------------------------

TEST_P(ListForms, HeldArrowKeyKeepsFocusInView) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Show(100);

    for (const bool isCentral : {false, true}) {
        list_.SetCentralScrollMode(isCentral);
        list_.ScrollToItem(0);
        RunUntilIdle();
        ASSERT_TRUE(list_.GetCachedComponent(0)->RequestFocus());
        for (int id = 1; id <= 45; ++id) {
            // The key repeats in every second frame.
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
            for (int frame = 0; frame < 2; ++frame) {
                // Two frames are too few for the scroll that a key starts, so each further key
                // meets a list that is still moving. The focus must not run ahead of the view.
                Tick(std::chrono::milliseconds(16));
            }
            const UIComponent& focused = *root_.FindFocus();
            ASSERT_EQ(focused.GetId(), id);
            EXPECT_TRUE(list_.GetRectOnScreen().Overlaps(focused.GetRectOnScreen())) << id;
            // The rows that the key has passed are released.
            EXPECT_TRUE(isCentral || list_.GetItemCount() < 30) << list_.GetItemCount();
        }
    }
}

TEST_P(ListForms, KeysScrollSmoothly) {
    rows_.lengthOf = [](int id) { return 30 + id % 4 * 15; };
    for (int id = 0; id < 60; ++id) {
        // In each group of five rows, the last two can't have the focus. The keys therefore lead
        // over different distances, and rows without focus pass by.
        rows_.rows[id].SetFocusable(id % 5 < 3 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(60);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    for (const int key : {GetForwardKey(), GetBackwardKey()}) {
        for (int presses = 0; presses < 30; ++presses) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            int way = 0;
            int longestStep = 0;
            for (int frame = 0; frame < 60; ++frame) {
                // The second row in view is followed, since the first may leave the view and lose
                // its component during the frame.
                const size_t inView = list_.GetFirstVisiblePosition() + 1;
                const int before = StartOf(inView);
                Frames(1);
                ASSERT_NE(StartOf(inView), INT_MIN) << "most of the rows in view stay there";
                way += StartOf(inView) - before;
                longestStep = std::max(longestStep, std::abs(StartOf(inView) - before));
            }
            // A smooth scroll takes more than half a second, and begins and ends slowly.
            EXPECT_LE(longestStep, std::abs(way) / 8 + 1) << key << " " << presses;
            EXPECT_LT(list_.GetItemCount(), 20u) << "the rows that the key has passed are released";
        }
    }
}

TEST_P(ListForms, ArrowPastLastFocusableRowMayFollowDuringScroll) {
    for (int id = 0; id < 30; ++id) {
        rows_.rows[id].SetFocusable(id == 1 || id == 16 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(30);
    list_.ScrollToItem(16);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[16].RequestFocus());
    for (int presses = 0; presses < 2; ++presses) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
        // Six frames are less than the scroll to row 1 takes. The second key comes while the list
        // is still far from the row that has the focus.
        Frames(6);
    }
    RunUntilIdle();
    // Row 1 is the first that can have the focus. The second key finds none before it and may only
    // scroll on to the start of the data, with the focus staying where it is.
    EXPECT_TRUE(rows_.rows[1].IsFocused());
    EXPECT_GE(StartOf(0), 0);
}

TEST_P(ListForms, KeyAlignsRowAlsoIfAnotherOneEndsBesideTheView) {
    // The lines between the rows are so thick that the view begins within one.
    constexpr int LINE = 30;
    list_.SetBoundarySwitch(true);
    list_.SetBoundaryThickness(LINE);
    for (int id = 0; id < 30; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(30);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    for (int presses = 0; presses < 10; ++presses) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        RunUntilIdle();
    }
    // Without counting the view, row 10 begins at 30 + 10 * 70 = 730. To show it at 160, the view
    // begins at 570, inside the line from 560 to 590 that follows row 7.
    EXPECT_EQ(StartOf(10), AT_END);
    // A reload has to find the same place again, although no row but only a line lies at the start
    // of the view.
    list_.OnChanged();
    Frames(1);
    EXPECT_EQ(StartOf(10), AT_END);
}

TEST_P(ListForms, KeyShowsRowThatIsLongerThanTheListFromItsStart) {
    rows_.lengthOf = [](int id) { return id == 6 ? 313 : 45; };
    for (int id = 0; id < 9; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(9);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    // Presses until row 6 has the focus instead of counting, because an arrow may first have to
    // scroll before it reaches the next row.
    while (!rows_.rows[6].IsFocused()) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        RunUntilIdle();
    }
    // The row has 313 pixels and can't be shown whole. Aligning its end with the end of the list,
    // as for shorter rows, would hide its beginning.
    EXPECT_EQ(StartOf(6), 0);
}

TEST_P(ListForms, ShiftTabFindsDistantFocusableRows) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(id % 20 == 2 ? UIComponent::FOCUSABLE : 0u);
    }
    UIComponent& behind = Add<UIComponent>(root_, {200, 200, 20, 20});
    behind.SetFocusable(UIComponent::FOCUSABLE);
    list_.SetFocusable(0);
    Window().SetTouchMode(false);
    Show(100);

    for (const bool isCentral : {false, true}) {
        SCOPED_TRACE(isCentral);
        list_.SetCentralScrollMode(isCentral);
        list_.ScrollToItem(0);
        RunUntilIdle();
        // `behind` comes after the list in the focus order. From there, a search backwards enters
        // the list at its last row.
        ASSERT_TRUE(behind.RequestFocus());

        // Only the rows 2, 22, 42, 62 and 82 can have the focus. Shift+Tab searches backwards.
        for (const int id : {82, 62, 42}) {
            root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
            if (id == 82 && !isCentral) {
                // The list does not show its end first, to scroll back from there.
                Frames(1);
                EXPECT_NEAR(StartOf(id), 0, line_);
            }
            RunUntilIdle();
            // None of these rows is loaded when its search begins, as they are 20 rows apart. The
            // list has to load rows until it finds one that can have the focus.
            ASSERT_EQ(root_.FindFocus()->GetId(), id);
        }
    }
}

TEST_P(ListForms, TabFromListItselfFindsDistantFocusableRows) {
    for (int id = 0; id < 100; ++id) {
        // Rows 2, 42 and 82 can have the focus. From a view that begins at row 20, the next one is
        // 42 and the previous one is 2.
        rows_.rows[id].SetFocusable(id % 40 == 2 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(100);
    for (const auto& [side, id] :
         {std::pair(UIComponent::FOCUS_NEXT, 42), {UIComponent::FOCUS_PREVIOUS, 2}}) {
        list_.ScrollToItem(20);  // no row in view can have the focus
        RunUntilIdle();
        ASSERT_TRUE(list_.RequestFocus());
        ASSERT_TRUE(list_.IsFocused());
        list_.FindRequestNextFocus(side);
        RunUntilIdle();
        EXPECT_EQ(root_.FindFocus()->GetId(), id);
    }
}

TEST_P(ListForms, TabLeavesListWhereItWasIfNoFurtherRowIsFocusable) {
    for (int id = 0; id < 300; ++id) {
        rows_.rows[id].SetFocusable(id == 20 || id == 21 ? UIComponent::FOCUSABLE : 0u);
    }
    UIComponent& behind = Add<UIComponent>(root_, {200, 200, 20, 20});
    behind.SetFocusable(UIComponent::FOCUSABLE);
    Window().SetTouchMode(false);
    Show(300);
    for (const bool isCentral : {false, true}) {
        SCOPED_TRACE(isCentral);
        list_.SetCentralScrollMode(isCentral);
        list_.ScrollToItem(19);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[21].RequestFocus());
        RunUntilIdle();
        const int start = StartOf(21);

        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        RunUntilIdle();
        EXPECT_TRUE(behind.IsFocused());
        // The search has gone through nearly 280 rows in vain. The list has to come back to the
        // very pixel, since the user has asked to leave it and not to scroll it.
        EXPECT_EQ(StartOf(21), start);
        EXPECT_EQ(StartOf(100), INT_MIN) << "the search has left its rows in the list";

        // The first step comes back from `behind` to row 21, and the second goes on to row 20. So
        // the unsuccessful search has not spoiled the way back into the list.
        for (const int id : {21, 20}) {
            root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
            RunUntilIdle();
            EXPECT_EQ(root_.FindFocus()->GetId(), id);
        }
    }
}

TEST_P(ListForms, TabEndsIfListShrinksDuringSearch) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(id == 4 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(100);
    ASSERT_TRUE(rows_.rows[4].RequestFocus());  // the last row in view
    RunUntilIdle();
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
    // The key has found no other row in view, and the size changes before the next frame. Two rows
    // fit into the list now, and row 4 was the last of five.
    Resize(2 * ROW);
    RunUntilIdle();
    EXPECT_TRUE(rows_.rows[4].IsFocused());
    EXPECT_TRUE(list_.GetRectOnScreen().Contains(rows_.rows[4].GetRectOnScreen()));
}

TEST_P(ListForms, ArrowPastLastFocusableRowLeavesWayBack) {
    for (int id = 0; id < 30; ++id) {
        rows_.rows[id].SetFocusable(id == 2 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(30);
    ASSERT_TRUE(rows_.rows[2].RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    RunUntilIdle();
    EXPECT_TRUE(list_.IsFocused());  // so that the arrows scroll through the other rows
    EXPECT_LE(list_.GetFirstVisiblePosition(), 5u) << "no row has been skipped";
    // The way back may take several presses, as each scrolls through rows without focus first. Ten
    // are enough if no press goes in the wrong direction.
    for (int presses = 0; presses < 10 && !rows_.rows[2].IsFocused(); ++presses) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
        RunUntilIdle();
    }
    EXPECT_TRUE(rows_.rows[2].IsFocused());
}

TEST_P(ListForms, RowLosesTheFocusIfAnArrowScrollsMostOfItAway) {
    rows_.lengthOf = [](int) { return 65; };  // three rows leave 5 pixels of the one before them
    for (int id = 0; id < 7; ++id) {
        rows_.rows[id].SetFocusable(id < 4 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(7);
    ASSERT_TRUE(rows_.rows[3].RequestFocus());
    RunUntilIdle();
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    RunUntilIdle();
    EXPECT_TRUE(list_.IsFocused()) << "Enter would click what the user does not see";
}

TEST_P(ListForms, SecondArrowInAFrameDoesNotLeadBack) {
    for (int id = 0; id < 30; ++id) {
        // Rows 0 to 2 are still in view when the second arrow comes, because no frame has been
        // played. The list must not offer them as targets, since it is already leading away from
        // them.
        rows_.rows[id].SetFocusable(id < 3 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(30);
    ASSERT_TRUE(rows_.rows[2].RequestFocus());
    for (int presses = 0; presses < 3; ++presses) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        EXPECT_TRUE(list_.IsFocused()) << presses;
    }
}

TEST_P(ListForms, ArrowLeadsOutIfOnlyEmptySpaceFollows) {
    for (int id = 0; id < 10; ++id) {
        // Row 9 is the last and can't have the focus, and 30 free pixels follow it.
        rows_.rows[id].SetFocusable(id < 9 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    list_.SetContentEndOffset(30);
    Show(10);
    for (const bool areRowsWider : {false, true}) {
        if (areRowsWider) {
            // Makes the list 30 pixels wide across its scroll axis, which is less than the rows
            // have. No row is then wholly in view, and that must not count as something left to
            // scroll to.
            manager_.IsVertical() ? list_.SetWidth(ROW - 10) : list_.SetHeight(ROW - 10);
        }
        list_.ScrollToItem(0);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[0].RequestFocus());
        for (int presses = 1; presses < 12; ++presses) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
            RunUntilIdle();
            // Presses 1 to 8 reach the rows with these numbers. Presses 9 to 11 leave the focus on
            // row 8, and the list does not take it over just to show empty space.
            EXPECT_TRUE(rows_.rows[std::min(presses, 8)].IsFocused()) << presses;
        }
    }
}

TEST_P(ListForms, ArrowsShowFreeSpaceBesideFirstAndLastRow) {
    for (int id = 0; id < 20; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    list_.SetContentStartOffset(30);
    list_.SetContentEndOffset(20);
    Show(20);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    const auto press = [this](int key) {
        // Nineteen presses lead from row 0 to row 19, and as many lead back.
        for (int presses = 0; presses < 19; ++presses) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            RunUntilIdle();
        }
    };
    press(GetForwardKey());
    // The free space of 20 pixels behind the last row has to come into view together with it, so
    // the row ends at 180 and starts at 140.
    EXPECT_EQ(StartOf(19), AT_END - 20);
    press(GetBackwardKey());
    EXPECT_EQ(StartOf(0), 30);
}

TEST_P(ListForms, ArrowsShowAllRowsIfNoneIsFocusable) {
    // Focusable components on all four sides of the list. An arrow leads to one of them once the
    // list can't scroll any further.
    for (const RectT<int>& area : {RectT<int>(0, -20, 200, 20), RectT<int>(0, 200, 200, 20),
                                   RectT<int>(-20, 0, 20, 200), RectT<int>(200, 0, 20, 200)}) {
        Add<UIComponent>(root_, area).SetFocusable(UIComponent::FOCUSABLE);
    }

    // The arrows to later and to earlier rows.
    UIComponent::FocusSide forward = UIComponent::FOCUS_DOWN;
    UIComponent::FocusSide backward = UIComponent::FOCUS_UP;
    if (!manager_.IsVertical()) {
        forward = UIComponent::FOCUS_RIGHT;
        backward = UIComponent::FOCUS_LEFT;
        if (list_.IsLayoutRtl()) {
            std::swap(forward, backward);
        }
    }

    for (int id = 0; id < 25; ++id) {
        rows_.rows[id].SetFocusable(0);
    }
    // Mixes rows that are longer than half the view, rows that are more than three times as long
    // as it, and short ones. The last row is long too, so the way to the end goes through a row
    // that does not fit.
    rows_.lengthOf = [](int id) { return id < 5 ? 130 : id == 7 || id == 24 ? 700 : 30; };
    Window().SetTouchMode(false);
    Show(25);

    // Divides each row into parts of 10 pixels, and records those that are in view. A row that fits
    // into the list counts only while all of it is in view.
    std::map<int, std::set<int>> seen;
    const auto recordParts = [&] {
        for (int id = 0; id < 25; ++id) {
            const int start = StartOf(id);
            const int length = rows_.lengthOf(id);
            for (int part = 0; start != INT_MIN && part < length; part += 10) {
                // Only a row that is longer than the list is checked part by part. For a shorter
                // one, each part stands for the whole row, so a row cut off by an edge adds
                // nothing.
                const int from = length > LIST ? start + part : start;
                const int to = length > LIST ? from + 10 : start + length;
                if (from >= 0 && to <= LIST) {
                    seen[id].insert(part);
                }
            }
        }
    };

    for (const UIComponent::FocusSide side : {forward, backward}) {
        seen.clear();
        ASSERT_TRUE(list_.RequestFocus());
        // The arrow leaves the list when there is nothing more to show, which ends the loop. The
        // parts are recorded before each press, so the view from which the focus leaves counts
        // too.
        for (int presses = 0; list_.IsFocused(); ++presses) {
            ASSERT_LT(presses, 20);
            recordParts();
            list_.FindRequestNextFocus(side);
            RunUntilIdle();
        }
        for (int id = 0; id < 25; ++id) {
            // A row of 130 pixels needs 13 parts and one of 700 needs 70. A page that was skipped
            // would leave some of them out.
            EXPECT_EQ(static_cast<int>(seen[id].size()), rows_.lengthOf(id) / 10) << id;
        }
    }
}

TEST_P(ListForms, FocusMovesThroughRowsOutOfView) {
    Show(1000);
    list_.ScrollToItem(3);
    RunUntilIdle();
    // The focus moves on from row 3 to row 23.
    list_.GetCachedComponent(3)->SetFocusableInTouchMode(true);
    ASSERT_TRUE(list_.GetCachedComponent(3)->RequestFocus());
    for (int i = 0; i < 20; ++i) {
        // Makes each row able to have the focus just before its turn. Rows further on can't have
        // it yet, so the focus can't skip one.
        rows_.rows[4 + i].SetFocusableInTouchMode(true);
        list_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        Frames(50);
    }
    EXPECT_EQ(list_.FindFocus()->GetId(), 23);
    EXPECT_EQ(StartOf(23), AT_END);
}

/// Lists with 30 focusable rows, which begin with row 12 in view.
class ListFormsWithFocusableRows : public ListForms {
protected:
    // Stands for a focus that lies outside the rows, which includes the list itself.
    static constexpr int NO_ROW = -1;

    // Row 12 as the first in view leaves rows on both sides, so keys in both directions have
    // somewhere to go.
    ListFormsWithFocusableRows() {
        for (int id = 0; id < 30; ++id) {
            rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        }
        Window().SetTouchMode(false);
        Show(30);
        list_.ScrollToItem(12);
        RunUntilIdle();
    }
    /// Returns the id of the row with the focus afterwards, or NO_ROW.
    int Press(int32_t key) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        // Gives the scroll of the key a fixed time instead of waiting for rest, which is long
        // enough to show the focused row.
        Frames(60);
        const UIComponent* focused = root_.FindFocus();
        // Only direct children of the list are rows. If the list itself has the focus, its parent
        // is the page, and the result is NO_ROW.
        return focused != nullptr && focused->GetParent() == &list_ ? focused->GetId() : NO_ROW;
    }
};
// A suite with parameters belongs to one fixture class. This one derives from another and still
// needs its own values, or its tests would not run.
INSTANTIATE_TEST_SUITE_P(All, ListFormsWithFocusableRows, LIST_FORMS);

TEST_P(ListFormsWithFocusableRows, ArrowsLeadFromListToItsRowsInOrder) {
    list_.SetFocusable(UIComponent::FOCUSABLE);
    ASSERT_TRUE(list_.RequestFocus());
    for (int id = 12; id < 20; ++id) {
        // The first press goes from the list to the first row in view and not to row 0. The
        // following ones take one row at a time.
        EXPECT_EQ(Press(GetForwardKey()), id);
    }
}

TEST_P(ListFormsWithFocusableRows, KeysDoNotScrollDisabledList) {
    const int start = StartOf(14);
    for (UIComponent* focused : {static_cast<UIComponent*>(&list_), &rows_.rows[14]}) {
        // The list is enabled while the focus is given and disabled afterwards. In the second
        // round it comes disabled from the first one.
        list_.SetEnabled(true);
        ASSERT_TRUE(focused->RequestFocus());
        list_.SetEnabled(false);
        for (const int key : {int{KeyCode::TAB}, GetForwardKey(), GetBackwardKey()}) {
            Press(key);
            EXPECT_TRUE(focused->IsFocused());
            EXPECT_EQ(StartOf(14), start) << key;
        }
    }
}

TEST_P(ListFormsWithFocusableRows, KeysPassCollapsedList) {
    UIComponent& behind = Add<UIComponent>(root_, {150, 150, 20, 20});
    behind.SetFocusable(UIComponent::FOCUSABLE);
    // At size 0 the list still has a provider with 30 rows that could have the focus, but none of
    // them can be seen. Keys must not get lost in it.
    Resize(0, /*frames=*/2);
    ASSERT_TRUE(behind.RequestFocus());
    for (const int key : {int{KeyCode::TAB}, GetForwardKey(), GetBackwardKey()}) {
        Press(key);
        EXPECT_TRUE(behind.IsFocused()) << key;
    }
}

TEST_P(ListFormsWithFocusableRows, TabLeavesListThatCollapsesAroundFocus) {
    UIComponent& behind = Add<UIComponent>(root_, {150, 150, 20, 20});
    behind.SetFocusable(UIComponent::FOCUSABLE);
    ASSERT_TRUE(rows_.rows[14].RequestFocus());
    // The focused row is left without any space. Tab has to find the way out from a place that is
    // not visible any more.
    Resize(0, /*frames=*/2);
    Press(KeyCode::TAB);
    EXPECT_TRUE(behind.IsFocused());
}

TEST_P(ListFormsWithFocusableRows, ArrowAcrossLeadsToNoOtherRow) {
    const bool isVertical = manager_.IsVertical();
    UIComponent& row = rows_.rows[14];
    ASSERT_TRUE(row.RequestFocus());
    // Asks the list directly as well, because a key that changes nothing could also have been
    // stopped elsewhere.
    EXPECT_EQ(list_.FindFocusableComponent(
                  &row, isVertical ? UIComponent::FOCUS_RIGHT : UIComponent::FOCUS_DOWN),
              nullptr);
    EXPECT_NE(Press(isVertical ? KeyCode::DPAD_RIGHT : KeyCode::DPAD_DOWN), 15);
}

TEST_F(ListContainer, HeldTabDoesNotScrollBackFromTheEnd) {
    // The page has nothing but the list, so Tab leads from the last row back into the list.
    for (int id = 0; id < 20; ++id) {
        rows_.rows[id].SetFocusable(id % 4 == 3 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(20);
    ASSERT_TRUE(rows_.rows[3].RequestFocus());
    const auto pressTab = [&] {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        // Two frames are less than a scroll takes, so the presses overlap with it as when a key is
        // held.
        Frames(2);
    };
    while (!rows_.rows[19].IsFocused()) {
        pressTab();
    }
    for (int presses = 0; presses < 6; ++presses) {
        pressTab();
        // With the last row at its end, the list shows rows 15 to 19. Going back to the first rows
        // would take the view far below position 14.
        EXPECT_GE(list_.GetFirstVisiblePosition(), 14u) << presses;
    }
}

TEST_F(ListContainer, TabVisitsFocusableChildrenOfRows) {
    // Each row is a form with two fields. The ids go on through all of them: 0 for the first form,
    // 1 and 2 for its fields, 3 for the second form. The list makes the forms clickable, so Tab
    // visits them too.
    struct Forms : Rows {
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            UIComponentContainer& form = forms[position];
            // The list asks for a form again when it comes back into the window. Fields are added
            // only while the form has none, so they are not added twice.
            if (form.GetChildCount() == 0) {
                form.SetId(static_cast<int>(position * 3));
                form.SetWidth(200);
                form.SetHeight(80);
                for (int i = 1; i < 3; ++i) {
                    UIComponent& field = fields[position * 3 + i];
                    field.SetId(static_cast<int>(position * 3) + i);
                    field.SetFocusable(UIComponent::FOCUSABLE);
                    field.SetWidth(50);
                    field.SetHeight(40);
                    form.AddComponent(&field);
                }
            }
            return &form;
        }
        std::map<size_t, UIComponent> fields;
        std::map<size_t, UIComponentContainer> forms;
    };
    Window().SetTouchMode(false);
    Forms& forms = Make<Forms>();
    // The ids stay 0 and are not used, because this provider makes its own components. Only their
    // number counts, as the number of forms.
    forms.ids.resize(20);
    list_.SetLayoutManager(&manager_);
    list_.SetProvider(&forms);
    Frames(2);
    ASSERT_TRUE(forms.fields[1].RequestFocus());

    // Tab leads on to the component 29, and then Shift+Tab leads back to the component 1.
    for (const int step : {1, -1}) {
        // Each form has three stops, the form and its two fields. Form 9 has the id 27 and its
        // fields 28 and 29, so the way leads through ten forms, most of which are loaded only on
        // the way.
        for (int id = step > 0 ? 2 : 28; id > 0 && id < 30; id += step) {
            root_.FindFocus()->FindRequestNextFocus(step > 0 ? UIComponent::FOCUS_NEXT
                                                             : UIComponent::FOCUS_PREVIOUS);
            Frames(60);
            ASSERT_NE(root_.FindFocus(), nullptr);
            ASSERT_EQ(root_.FindFocus()->GetId(), id);
        }
    }
}

TEST_F(ListContainer, KeyScrollsNoFurtherThanToTheNextEnabledRow) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        // Disabled rows can be asked for the focus but can't take it. The search has to pass over
        // two of them each time.
        rows_.rows[id].SetEnabled(id % 3 == 0);
    }
    rows_.lengthOf = [](int id) { return id % 3 == 0 ? 30 : 50; };
    Show(100);
    Window().SetTouchMode(false);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    for (int id = 3; id < 60; id += 3) {
        root_.FindFocus()->FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        Frames(60);
        ASSERT_TRUE(rows_.rows[id].IsFocused()) << id;
        // Row 3 begins at 30 + 50 + 50 = 130 and ends at 160, so it is in view from the start and
        // nothing scrolls. The later ones come up from below and stop as soon as their end is in
        // view, at 200 - 30 = 170.
        EXPECT_EQ(rows_.rows[id].GetTop(), id == 3 ? 130 : LIST - 30) << id;
    }
}

TEST_F(ListContainer, ArrowAcrossDoesNotScrollATable) {
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        // In three columns, this enables just the middle one. Row 31 has the disabled rows 30 and
        // 32 as its neighbours in the line.
        rows_.rows[id].SetEnabled(id % 3 == 1);
    }
    Show(60);
    auto& table = Make<UITableLayoutManager>();
    table.SetOrientation(UILayoutManager::HORIZONTAL);
    table.SetColumnCount(3);
    list_.SetLayoutManager(&table);
    Frames(2);
    Window().SetTouchMode(false);
    ASSERT_TRUE(rows_.rows[31].RequestFocus());
    Frames(60);
    const int top = rows_.rows[31].GetTop();
    for (const auto side : {UIComponent::FOCUS_LEFT, UIComponent::FOCUS_RIGHT}) {
        rows_.rows[31].FindRequestNextFocus(side);
        Frames(60);
        EXPECT_TRUE(rows_.rows[31].IsFocused());
        // The search to the left and right finds no enabled item in the line. It must not take
        // that as a reason to scroll for items in other lines.
        EXPECT_EQ(rows_.rows[31].GetTop(), top);
    }
}

TEST_F(ListContainer, KeyDuringScrollToItemStaysInView) {
    for (int id = 0; id < 600; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Show(600);
    Window().SetTouchMode(false);
    for (const int start : {30, 500}) {
        list_.ScrollToItem(start);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[start].RequestFocus());
        list_.ScrollToItem(0);
        Frames(1);
        // The scroll has just begun, and its target is the view with rows 0 to 4. The key has to
        // search there and not around the place that the list is passing, so it finds row 4, which
        // is the nearest when coming from below.
        rows_.rows[start].FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
        RunUntilIdle();
        EXPECT_TRUE(rows_.rows[4].IsFocused()) << "the last row in view";
        EXPECT_EQ(list_.GetFirstVisiblePosition(), 0u);
    }
}

TEST_F(ListContainer, KeysDuringScrollToItemLeadOn) {
    for (int id = 0; id < 600; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Show(600);
    Window().SetTouchMode(false);
    list_.ScrollToItem(30);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[30].RequestFocus());
    list_.ScrollToItem(300);
    Frames(1);
    // The focused row 30 lies before the target view, which has rows 300 to 304. A step backwards
    // enters that view at its end, at row 304.
    rows_.rows[30].FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
    // No frame is played between these keys. Each step has to go on from the row of the last one,
    // although the list has hardly moved yet.
    for (int id = 304; id > 297; --id) {
        ASSERT_TRUE(rows_.rows[id].IsFocused()) << id;
        rows_.rows[id].FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
    }
    RunUntilIdle();
    EXPECT_TRUE(rows_.rows[297].IsFocused());
    // The last key leads to row 297, three rows before the view that was asked for. The scroll has
    // to end there and not at row 300.
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 297u);
}

TEST_F(ListContainer, KeysEndWhereListenerAlignsFirstRow) {
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    // The lengths of 15, 19 and 23 pixels do not divide the list evenly. A row aligned at the
    // start leaves another cut off at the end, so the focus and the listener want different
    // places.
    rows_.lengthOf = [](int id) { return 15 + 4 * (id % 3); };
    Show(60);
    Window().SetTouchMode(false);
    int ends = 0;
    list_.SetOnScrollFinishedCallback([&] {
        ++ends;
        list_.ScrollToItem(list_.GetFirstVisiblePosition());
    });
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    for (int key = 0; key < 20; ++key) {
        // The focus can be outside the list at some moments, and then this round plays its frames
        // without a key.
        if (UIComponent* focused = list_.FindFocus()) {
            focused->FindRequestNextFocus(UIComponent::FOCUS_DOWN);
        }
        Frames(6);
    }
    RunUntilIdle();
    EXPECT_LT(ends, 100) << "the focus and the listener stop each other's scrolls without end";
    list_.SetOnScrollFinishedCallback(nullptr);
}

TEST_F(ListContainer, TabDuringScrollToItemShowsRowThatItReaches) {
    for (int id = 0; id < 60; ++id) {
        // Row 13 is the only one that can have the focus, and it lies between the rows in view and
        // the target of the scroll.
        rows_.rows[id].SetFocusable(id == 13 ? UIComponent::FOCUSABLE : 0u);
    }
    Show(60);
    Window().SetTouchMode(false);
    list_.ScrollToItem(4);
    RunUntilIdle();
    ASSERT_TRUE(list_.RequestFocus());
    list_.ScrollToItem(40);
    Frames(1);
    list_.FindRequestNextFocus(UIComponent::FOCUS_NEXT);
    RunUntilIdle();
    EXPECT_TRUE(rows_.rows[13].IsFocused());
    // The key has replaced the scroll to row 40. If that went on, the focused row would be left
    // far behind the view.
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 13u);
}

TEST_F(ListContainer, ListMayBeHiddenWhileShiftAndTabLoadItsEnd) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        // Just one row can take the focus, and it is near the start. A search from the end of the
        // list therefore has to come all the way back.
        rows_.rows[id].SetEnabled(id == 1);
    }
    UIComponent& behind = Make<UIComponent>();
    behind.SetFocusable(UIComponent::FOCUSABLE);
    behind.SetWidth(LIST);
    behind.SetHeight(ROW);
    root_.AddComponent(&behind);
    Show(100);
    Window().SetTouchMode(false);
    ASSERT_TRUE(behind.RequestFocus());
    // Runs while the list loads rows for the search. After the first call the list is hidden, so
    // none of its rows may receive the focus that the search was for.
    rows_.onTake = [this] {
        list_.SetVisibility(UIComponent::HIDDEN);
        rows_.ids[1] = 500;  // so the list gets another component when it goes back to the start
    };
    behind.FindRequestNextFocus(UIComponent::FOCUS_PREVIOUS);
    Frames(2);
    EXPECT_TRUE(behind.IsFocused());
}

TEST_F(ListContainer, TabVisitsAllEnabledCardsOfListsInRows) {
    // Each row is a list across with six cards. The last two are disabled and out of view.
    struct Shelves : Rows {
        // Members are destroyed in reverse order, so the list goes first and its manager and its
        // cards after it.
        struct Shelf {
            Rows cards;
            UIDirectionalLayoutManager manager;
            UIListContainer list;
        };
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            Shelf& shelf = shelves[position];
            // Sets up a shelf when it is asked for the first time. Later requests return the same
            // list, which keeps its own scroll position and cards.
            if (shelf.cards.ids.empty()) {
                for (int i = 0; i < 6; ++i) {
                    // Gives each card a number of its own among all shelves: card 2 of shelf 3 has
                    // the id 32.
                    const int id = static_cast<int>(position) * 10 + i;
                    shelf.cards.ids.push_back(id);
                    shelf.cards.rows[id].SetFocusable(UIComponent::FOCUSABLE);
                    shelf.cards.rows[id].SetEnabled(i < 4);
                }
                // Two cards of 90 pixels fit into a shelf of 200, and a third shows 20 pixels. The
                // other enabled card has to be scrolled to inside the shelf.
                shelf.cards.lengthOf = [](int) { return 90; };
                shelf.list.SetWidth(200);
                shelf.list.SetHeight(90);
                shelf.list.SetLayoutManager(&shelf.manager);
                shelf.list.SetOrientation(UILayoutManager::HORIZONTAL);
                shelf.list.SetProvider(&shelf.cards);
            }
            return &shelf.list;
        }
        std::map<size_t, Shelf> shelves;
    };
    Window().SetTouchMode(false);
    Shelves& shelves = Make<Shelves>();
    shelves.ids.resize(20);
    list_.SetLayoutManager(&manager_);
    list_.SetProvider(&shelves);
    Frames(2);
    ASSERT_TRUE(shelves.shelves[0].cards.rows[0].RequestFocus());

    // Tab leads on to the last shelf, and Shift+Tab back to the first.
    for (const int step : {1, -1}) {
        // Counts only the enabled cards, four in each of the 20 shelves, so 79 is the last one.
        // The way back starts at 78, since the focus is on 79 already.
        for (int card = step > 0 ? 1 : 78; card >= 0 && card < 80; card += step) {
            do {  // Tab also visits the shelves themselves
                root_.FindFocus()->FindRequestNextFocus(step > 0 ? UIComponent::FOCUS_NEXT
                                                                 : UIComponent::FOCUS_PREVIOUS);
                Frames(60);
                ASSERT_NE(root_.FindFocus(), nullptr);
            } while (IsInstanceOf<UIListContainer>(root_.FindFocus()));
            // Turns the count into an id. Card 7 is in shelf 7 / 4 = 1 at place 7 % 4 = 3 and has
            // the id 13.
            ASSERT_EQ(root_.FindFocus()->GetId(), card / 4 * 10 + card % 4);
        }
    }
}

TEST_F(ListContainer, KeysContinueInViewAfterScrollFromFocus) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(100);
    // Each entry takes the focused row out of view in another way. The last two also change the
    // height, before the scroll is laid out or between two drags.
    const std::function<void()> scrolls[] = {
        [&] {
            Drag(30, 20);
            Release();
        },
        [&] { list_.ScrollBy(0, 1000); },
        [&] { list_.ScrollToItem(30); },
        [&] {
            Drag(1, 1);
            Release(4000);
        },
        [&] {
            list_.ScrollBy(0, 1000);
            list_.SetHeight(150);
        },
        [&] {
            Drag(30, 2);
            list_.SetHeight(160);
            Drag(30, 20);
            Release();
        },
    };
    for (const auto& scroll : scrolls) {
        list_.ScrollToItem(0);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[2].RequestFocus());

        scroll();
        RunUntilIdle();
        // The focused row has left the view, so the list itself has the focus.
        EXPECT_TRUE(list_.IsFocused()) << &scroll - scrolls;
        const size_t first = list_.GetFirstVisiblePosition();
        EXPECT_GT(first, 5u) << &scroll - scrolls;

        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN));
        // The arrow has to enter the rows that are in view now and not go back to the neighbour of
        // row 2. One row more or less depends on whether the first one is cut off.
        EXPECT_NEAR(static_cast<double>(root_.FindFocus()->GetId()), first, 1) << &scroll - scrolls;
    }
}

TEST_F(ListContainer, ArrowBringsNextRowIntoViewDuringResize) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    rows_.lengthOf = [](int) { return 45; };  // so row 4, from 180 to 225, is not wholly in view
    Window().SetTouchMode(false);
    Show(100);
    for (const int height : {190, 170, 230}) {
        // The size changes before the scroll of the key has started, in its first frame, or a
        // little later.
        for (const int frames : {0, 1, 3}) {
            list_.SetHeight(200);
            list_.ScrollToItem(0);
            RunUntilIdle();
            ASSERT_TRUE(list_.GetCachedComponent(3)->RequestFocus());
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN));
            Frames(frames);
            list_.SetHeight(height);
            RunUntilIdle();
            EXPECT_EQ(list_.GetFocusedChild(), list_.GetCachedComponent(4));
            // The row ends at the end of the list or before it. With a height of 230 it fits
            // without any scroll, and with 170 it has to come up further than the key has planned.
            EXPECT_LE(StartOf(4), height - 45) << height << " " << frames;
        }
    }
}

TEST_P(ListForms, FocusedRowStaysInViewAfterResize) {
    for (int id = 0; id < 200; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    const std::function<void()> changes[] = {
        [&] { Resize(110); },
        [&] {
            // Goes from 200 down to 67 pixels, with one frame for each size, so the focused row at
            // the end would be cut off again and again.
            for (int size = 200; size > 60; size -= 7) {
                Resize(size, 1);
            }
        },
        [&] { list_.SetPadding(30, 30, 30, 30); },
        [&] {
            // At size 0 no row is in view. The list has to remember which row it should show when
            // it grows again.
            Resize(0);
            Frames(2);
            Resize(150);
        },
    };
    for (const auto& change : changes) {
        SCOPED_TRACE(&change - changes);
        list_.SetProvider(nullptr);
        list_.SetPadding(0, 0, 0, 0);
        Resize(200);
        Show(100);
        list_.ScrollToItem(20);
        RunUntilIdle();
        // Takes the last row in view, because that is the one which a shorter list would hide
        // first. Its number depends on the boundary lines.
        const int last = static_cast<int>(list_.GetLastVisiblePosition());
        ASSERT_TRUE(rows_.rows[last].RequestFocus());
        RunUntilIdle();

        change();
        RunUntilIdle();
        EXPECT_TRUE(rows_.rows[last].IsFocused());
        EXPECT_TRUE(list_.GetRectOnScreen().Contains(rows_.rows[last].GetRectOnScreen()));

        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        RunUntilIdle();
        // The focus has to be usable after the change and not just visible, so the next key goes
        // on from it by one row.
        EXPECT_TRUE(rows_.rows[last + 1].IsFocused());
    }
}

TEST_P(ListForms, ReaddedListKeepsPositionWhenRowGetsFocus) {
    rows_.lengthOf = [](int) { return 70; };
    Show(60);
    UIComponent& row = *list_.GetCachedComponent(2);
    row.SetFocusableInTouchMode(true);
    ASSERT_TRUE(row.RequestFocus());
    RunUntilIdle();
    const int start = StartOf(2);
    // The focus has scrolled the list until the whole row is in view.
    ASSERT_EQ(start + 70, 200);

    root_.RemoveComponent(&list_);
    Frames(1);
    root_.AddComponent(&list_);
    // Requested after the list has come back and before it is laid out. The list knows the place
    // of its rows only from before, and must not scroll for a row that will be in view anyway.
    row.RequestFocus();
    RunUntilIdle();
    EXPECT_TRUE(row.IsFocused());
    EXPECT_EQ(StartOf(2), start);
}

TEST_F(ListContainer, DataChangesDoNotScrollToFocusedRow) {
    for (int id = 0; id < 200; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(100);
    list_.ScrollToItem(20);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[24].RequestFocus());

    // Rows are inserted between the first row in view and the focused one.
    for (int id = 100; id < 140; ++id) {
        rows_.ids.insert(rows_.ids.begin() + 21, id);
    }
    list_.OnItemRangeInserted(21, 40);
    RunUntilIdle();
    // The focused row has moved from position 24 to 64 and is far out of view. Following it would
    // take away what the user is looking at.
    EXPECT_EQ(StartOf(20), 0);

    std::ranges::reverse(rows_.ids);
    list_.OnChanged();
    RunUntilIdle();
    // The order is reversed, so position 20 now holds another row. What stays is the place of that
    // position at the start of the view.
    EXPECT_EQ(StartOf(20), 0);
}

TEST_P(ListForms, NewRowDoesNotPushFocusedRowOutOfView) {
    rows_.lengthOf = [](int id) { return id == 101 ? 300 : ROW; };
    for (int id = 0; id < 200; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(100);
    list_.ScrollToItem(20);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[23].RequestFocus());
    for (int i = 0; i < 3; ++i) {
        // The three keys come without a frame between them, and the focus goes from row 23 over 24
        // and 25 to 26.
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    }
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[26].IsFocused());
    const int start = StartOf(26);  // the last row in view

    rows_.ids.insert(rows_.ids.begin() + 25, 100);
    list_.OnItemRangeInserted(25, 1);
    Frames(1);
    // The row with the id 26 is now at position 27. It keeps its place at the end of the view, and
    // the rows before it make room for the new one.
    EXPECT_EQ(StartOf(27), start);
    rows_.ids.insert(rows_.ids.begin() + 25, 101);
    list_.OnChanged();
    Frames(1);
    // The second new row has 300 pixels, more than the view. It is reported only as a change of
    // everything, so the list has to find its focused row again by itself, now at position 28.
    EXPECT_EQ(StartOf(28), start);
    EXPECT_TRUE(rows_.rows[26].IsFocused());
}

TEST_P(ListForms, NewRowOnTheWayOfAKeyDoesNotHideFocusedRow) {
    // The new row has the usual length in the first round. In the second it is longer than the
    // view, so the scroll has much further to go than when it started.
    for (const int length : {40, 250}) {
        rows_.lengthOf = [=](int id) { return id >= 100 ? length : 40; };
        for (int id = 0; id < 100; ++id) {
            rows_.rows[id].SetFocusable(id % 10 == 4 ? UIComponent::FOCUSABLE : 0u);
        }
        Window().SetTouchMode(false);
        Show(100);
        list_.ScrollToItem(20);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[24].RequestFocus());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        Frames(6);
        ASSERT_TRUE(rows_.rows[34].IsFocused());
        // Position 31 lies between the view and row 34, where the key is leading. The id 100 gets
        // its length from the rule above.
        rows_.ids.insert(rows_.ids.begin() + 31, 100);
        list_.OnItemRangeInserted(31, 1);
        Frames(1);
        EXPECT_NE(StartOf(31), INT_MIN) << "the new row shows when the scroll passes it";
        RunUntilIdle();
        EXPECT_TRUE(rows_.rows[34].IsFocused());
        EXPECT_TRUE(list_.GetRectOnScreen().Contains(rows_.rows[34].GetRectOnScreen()));
        // Takes the row out again, so the second round has the same ids for the same positions.
        rows_.ids.erase(rows_.ids.begin() + 31);
        list_.OnItemRangeRemoved(31, 1);
        RunUntilIdle();
    }
}

TEST_P(ListForms, NewDataDoNotTakeFocusFromRowToWhichAKeyScrolls) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(id % 10 == 4 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(100);
    ASSERT_TRUE(rows_.rows[4].RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    Frames(3);
    ASSERT_TRUE(rows_.rows[14].IsFocused());
    // The provider returns a new component for the row.
    std::map<int, UIComponent> replaced;  // the list still has it
    // The old component lives on in `replaced` and still has the focus. The list has to pass the
    // focus to the new component when it reloads the row.
    replaced.insert(rows_.rows.extract(14));
    rows_.rows[14].SetFocusable(UIComponent::FOCUSABLE);
    list_.OnChanged();
    RunUntilIdle();
    EXPECT_TRUE(rows_.rows[14].IsFocused());
    EXPECT_TRUE(list_.GetRectOnScreen().Contains(rows_.rows[14].GetRectOnScreen()));
}

TEST_P(ListForms, KeyScrollArrivesThoughRowsChangeTheirLength) {
    for (const size_t changed :
         {21, 26, 28, 33}) {  // rows that the scroll has passed or is to pass
        rows_.lengthOf = [](int) { return ROW; };
        for (int id = 0; id < 100; ++id) {
            rows_.rows[id].SetFocusable(id % 10 == 4 ? UIComponent::FOCUSABLE : 0u);
        }
        Window().SetTouchMode(false);
        Show(100);
        list_.ScrollToItem(20);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[24].RequestFocus());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        Frames(9);
        const size_t inView = list_.GetFirstVisiblePosition() + 1;
        const int start = StartOf(inView);
        UIComponent& row = rows_.rows[static_cast<int>(changed)];
        // Gives the row twice its length in the middle of the scroll, without a report from the
        // provider. The list notices it only through the layout.
        row.SetWidth(2 * ROW);
        row.SetHeight(2 * ROW);
        Frames(1);
        EXPECT_NEAR(StartOf(inView), start, ROW) << "the rows in view stay there";
        RunUntilIdle();
        EXPECT_TRUE(rows_.rows[34].IsFocused()) << changed;
        // The growth by 40 pixels must not reach the end result: the focused row ends at the end
        // of the list, wherever the longer row is.
        EXPECT_EQ(StartOf(34), AT_END) << changed;
        // The component is used again in the next round, so it gets its usual length back.
        row.SetWidth(ROW);
        row.SetHeight(ROW);
    }
}

TEST_P(ListForms, ListThatLeavesDuringAKeyScrollAsksForNoRow) {
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(60);
    for (const bool areRowsRemoved : {false, true}) {
        list_.ScrollToItem(20);
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[20].RequestFocus());
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
        Frames(6);
        const std::vector<int> ids = rows_.ids;
        if (areRowsRemoved) {
            rows_.ids.clear();
        }
        // Armed just for the moment of removal. A running scroll needs rows to go on, but a list
        // that leaves must not load them.
        rows_.onTake = [] { ADD_FAILURE() << "the application may have released its data"; };
        root_.RemoveComponent(&list_);
        // Disarmed before the list returns, as it has to ask for its rows then. The ids also have
        // to be back by that time.
        rows_.onTake = nullptr;
        rows_.ids = ids;
        root_.AddComponent(&list_);
        RunUntilIdle();
        // The key was leading to row 19. The scroll was cut off by the removal, and the list still
        // arrives where it was going.
        EXPECT_EQ(StartOf(19), 0) << areRowsRemoved;
    }
}

TEST_P(ListForms, DragDuringAKeyScrollBeginsWhereTheListIs) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(id % 10 == 4 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(100);
    ASSERT_TRUE(rows_.rows[4].RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    Frames(6);
    // The first drag meets the scroll of the key, and the second follows it in the other direction
    // without a release between them.
    for (const int step : {100, -100}) {
        // The fourth row from the start of the view is used, so it keeps its component during a
        // drag of 100 pixels in either direction.
        const size_t row = list_.GetFirstVisiblePosition() + 3;
        const int start = StartOf(row);
        Drag(step, 1);
        EXPECT_EQ(StartOf(row), start - step);
    }
}

TEST_P(ListForms, KeyScrollEndsThoughItsRowIsHidden) {
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Window().SetTouchMode(false);
    Show(60);
    list_.ScrollToItem(20);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[20].RequestFocus());
    int ends = 0;
    list_.SetOnScrollFinishedCallback([&] { ++ends; });
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
    Frames(6);
    ASSERT_TRUE(rows_.rows[19].IsFocused());
    // The scroll loses the row that it was leading to. It must not start again and again in search
    // of it, which would call the listener many times.
    rows_.rows[19].SetVisibility(UIComponent::HIDDEN);
    Frames(100);
    EXPECT_LE(ends, 2);
}

TEST_F(ListContainer, ChangeDuringScrollToItemMovesNothingInCentralMode) {
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(0);
    }
    Show(60);
    list_.SetCentralScrollMode(true);
    list_.ScrollToItem(18);
    RunUntilIdle();
    list_.ScrollToItem(27);
    // The scroll over nine rows is close to its end after 36 frames, so a restart would be easy to
    // see.
    Frames(36);
    const int start = StartOf(27);
    ASSERT_NEAR(start, CENTRED, ROW) << "the scroll has nearly ended";
    // Row 30 is near the centred row, so the report leads to a layout of the rows in view. It must
    // not centre whichever row is in the middle just now.
    list_.OnItemRangeChanged(30, 1);
    Frames(1);
    EXPECT_NEAR(StartOf(27), start, ROW / 2);
}

TEST_P(ListForms, RowLosesTheFocusIfNewRowsPushItOutAfterATouch) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        rows_.rows[id].SetFocusableInTouchMode(true);
    }
    // After a touch, the list does not hold on to the focused row as it does after keys, where new
    // rows leave that row in its place.
    Window().SetTouchMode(true);
    Show(50);
    const int last = static_cast<int>(list_.GetLastVisiblePosition());
    ASSERT_TRUE(rows_.rows[last].RequestFocus());
    RunUntilIdle();
    // Five rows go in behind row 0 and push the focused row beyond the end of the view.
    rows_.ids.insert(rows_.ids.begin() + 1, {60, 61, 62, 63, 64});
    list_.OnItemRangeInserted(1, 5);
    RunUntilIdle();
    EXPECT_FALSE(rows_.rows[last].IsFocused()) << "Enter would click it out of view";
}

TEST_P(ListForms, ScrollByDuringAKeyScrollBeginsWhereTheListIs) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(id % 10 == 4 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(100);
    ASSERT_TRUE(rows_.rows[4].RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
    Frames(6);
    const size_t row = list_.GetFirstVisiblePosition() + 2;
    const int start = StartOf(row);
    ScrollForward(30);
    RunUntilIdle();
    // The remaining way of the key's scroll is dropped. The rows move by 30 pixels from where they
    // were seen last, and not from where the key was leading.
    EXPECT_EQ(StartOf(row), start - 30);
}

TEST_P(ListForms, KeysReachEachRowThoughItScrollsToItself) {
    for (int id = 0; id < 100; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
        rows_.rows[id].SetOnFocusChangedCallback([this](const UIComponent* row, bool isFocused) {
            // The row asks for a scroll to itself in the middle of the key handling. The list
            // wants to scroll for the focus as well, and both have to end with the row at the
            // start.
            if (isFocused) {
                list_.ScrollToItem(row->GetId());
            }
        });
    }
    Window().SetTouchMode(false);
    Show(100);
    list_.ScrollToItem(60);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[60].RequestFocus());
    for (int id = 59; id > 54; --id) {
        RunUntilIdle();
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
        RunUntilIdle();
        ASSERT_TRUE(rows_.rows[id].IsFocused()) << id;
        EXPECT_EQ(StartOf(id), 0);
    }
}

TEST_P(ListForms, KeyShowsWholeRowThoughItGrowsWhileAnotherShrinks) {
    const auto resize = [&](int id, int length) {
        rows_.rows[id].SetWidth(length);
        rows_.rows[id].SetHeight(length);
    };
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(id % 4 == 0 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(60);
    list_.ScrollToItem(40);
    RunUntilIdle();
    ASSERT_TRUE(rows_.rows[40].RequestFocus());
    resize(40, 100);
    RunUntilIdle();
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetBackwardKey()));
    // The two lengths add up to 140 in each frame: 40 + 100 at first, 100 + 40 at the end. The
    // length of the content stays the same, so the list has to look at the rows themselves to
    // notice the change.
    for (int grown = 0; grown <= 60; grown += 10) {
        resize(36, ROW + grown);
        resize(40, 100 - grown);
        Frames(1);
    }
    RunUntilIdle();
    EXPECT_TRUE(rows_.rows[36].IsFocused());
    // The row has grown to 100 pixels, and the key comes from below. All of it has to be in view,
    // which puts its beginning at the start of the list.
    EXPECT_EQ(StartOf(36), 0);
}

TEST_P(ListForms, SecondKeyGoesOnFromWhereTheFirstOneLeads) {
    // Behind row 9, only rows without focus follow.
    for (int id = 0; id < 60; ++id) {
        rows_.rows[id].SetFocusable(id == 0 || id == 9 ? UIComponent::FOCUSABLE : 0u);
    }
    Window().SetTouchMode(false);
    Show(60);
    ASSERT_TRUE(rows_.rows[0].RequestFocus());
    // The second key comes six frames after the first, while the list is still moving.
    for (const int frames : {6, 0}) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, GetForwardKey()));
        Frames(frames);
    }
    RunUntilIdle();
    EXPECT_TRUE(list_.IsFocused());
    // The first key leads to a view that ends with row 9. The second goes on by one view from
    // there, so the next one begins with row 10, although the list had not reached the first view
    // yet.
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 10u);
}

TEST_F(ListContainer, ScrollToFocusArrivesThoughWindowChanges) {
    Show(100);
    list_.ScrollToItem(20);
    RunUntilIdle();
    list_.ScrollBy(0, 20);  // leaves row 25 half in view
    Frames(2);
    UIComponent& item = *list_.GetCachedComponent(25);
    item.SetFocusableInTouchMode(true);
    item.RequestFocus();
    Frames(2);
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::SETTLING);
    list_.SetExtraItemsNumber(2);  // loads more rows
    RunUntilIdle();
    // Row 25 started at 180 and was half cut off. The scroll has to move it by 20 pixels, also
    // after the extra rows have changed the positions inside the window.
    EXPECT_EQ(StartOf(25), 200 - 40);
}

TEST_F(ListContainer, KeyIntoListStopsPendingScroll) {
    Window().SetTouchMode(false);
    UIComponent& button = Add<UIComponent>(root_, {0, 0, 200, 20});
    button.SetFocusable(UIComponent::FOCUSABLE);
    list_.SetPosition({0, 20});
    list_.SetFocusable(0);
    for (int id = 0; id < 8; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Show(8);
    ASSERT_TRUE(button.RequestFocus());

    list_.OnChanged();  // requests a layout, for which the scroll has to wait
    list_.ScrollToItem(7);
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN));

    RunUntilIdle();
    ASSERT_NE(list_.GetFocusedChild(), nullptr);
    // If the scroll to row 7 were still carried out, it would take the row that the key has just
    // focused out of view.
    EXPECT_TRUE(list_.GetContentRect().Contains(list_.GetFocusedChild()->GetRect()));
}

TEST_F(ListContainer, RunningScrollEndsAtRowFocusedByKey) {
    Window().SetTouchMode(false);
    list_.SetFocusable(0);
    for (int id = 0; id < 14; ++id) {
        rows_.rows[id].SetFocusable(UIComponent::FOCUSABLE);
    }
    Show(14);
    Resize(190, 2);
    // This scroll would end with row 9 as the first in view, cut off by 10 pixels.
    list_.ScrollToItem(13);
    Frames(6);
    const int start = StartOf(9);
    // Row 9 is still above its final place, so the scroll is running and the key has something to
    // change.
    ASSERT_GT(start, 0);

    // The key leads to the first row of that view.
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN));
    EXPECT_TRUE(rows_.rows[9].IsFocused());
    EXPECT_NEAR(StartOf(9), start, 20) << "the key does not make the list jump";
    RunUntilIdle();
    // Left alone, the scroll would have ended 10 pixels further: 14 rows are 560 pixels long, and
    // 560 - 190 = 370, while row 9 begins at 360.
    EXPECT_EQ(StartOf(9), 0);
}

TEST_F(ListContainer, FlingEndsWithFocusedRowInView) {
    Show(500);
    for (const bool changesData : {false, true}) {
        Drag(10, 3);
        list_.HandleScrollEnd(DragEnd(Forward(9000)));
        Frames(5);
        ASSERT_EQ(list_.GetScrollState(), UIComponent::ScrollState::SETTLING);
        // The row in the centre will soon have been passed by this fast fling. By taking the
        // focus, it has to stop the fling in time.
        UIComponent& row = *list_.GetCenterItemComponent();
        row.SetFocusableInTouchMode(true);
        if (changesData) {
            list_.OnItemRangeChanged(0, 1);
        }
        ASSERT_TRUE(row.RequestFocus());
        RunUntilIdle();
        EXPECT_TRUE(row.IsFocused());
        EXPECT_TRUE(list_.GetContentRect().Contains(row.GetRect())) << changesData;
    }
}

// Crown, wheel and scroll bar. --------------------------------------------------------------------

TEST_F(ListContainer, CrownScrollsToEndAndTicks) {
    Show(10);
    const RotationEvent turn(/*value=*/1, SourceDevice::ROTATION, /*deviceId=*/L"",
                             /*inputDeviceId=*/0, /*occurredTime=*/0);
    list_.OnNonTouchScrollStart(turn);
    const std::string log = CaptureLog([&] {
        // Twelve turns of 25 pixels are 300. Ten rows go only 200 pixels beyond the view, so the
        // last turns push against the end.
        for (int i = 0; i < 12; ++i) {
            list_.OnNonTouchScrollUpdate(turn, 0, -25);
            Frames(1);
        }
    });
    EXPECT_EQ(StartOf(9), AT_END);
    // The log names each vibration: a weak one for a tick, and a strong one at the end of the list.
    EXPECT_THAT(log, testing::HasSubstr(UIListContainer::CROWN_EFFECT_WEAK));
    EXPECT_THAT(log, testing::HasSubstr(UIListContainer::CROWN_EFFECT_STRONG));
}

TEST_F(ListContainer, CrownTicksWhenCentredRowChanges) {
    list_.SetCentralScrollMode(true);
    Show(3);
    const RotationEvent turn(/*value=*/1, SourceDevice::ROTATION, /*deviceId=*/L"",
                             /*inputDeviceId=*/0, /*occurredTime=*/0);
    const auto turnBy = [&](float distance) {
        return CaptureLog([&] {
            list_.OnNonTouchScrollUpdate(turn, 0, -distance);
            Frames(1);
        });
    };
    list_.OnNonTouchScrollStart(turn);
    // The first turn leaves row 0 in the centre, the second centres row 1, and the third row 2, the
    // last.
    EXPECT_THAT(turnBy(10), testing::Not(testing::HasSubstr("crown.strength")));  // no vibration
    EXPECT_THAT(turnBy(25), testing::HasSubstr(UIListContainer::CROWN_EFFECT_WEAK));
    EXPECT_THAT(turnBy(35), testing::HasSubstr(UIListContainer::CROWN_EFFECT_STRONG));
}

TEST_F(ListContainer, WheelReachesBothEnds) {
    Show(10);
    // Where the turns lead to: the last row to the end of the list, or the first row to its start.
    for (const auto& [turn, position, start] : {std::tuple(-1, 9, AT_END), std::tuple(1, 0, 0)}) {
        // Thirty turns are more than the way needs. The surplus shows that turning on at an end
        // does no harm to the position.
        for (int i = 0; i < 30; ++i) {
            root_.DispatchMouseEvent(WheelAt({100, 100}, turn));
            Frames(2);
        }
        EXPECT_EQ(StartOf(position), start);
    }
}

TEST_F(ListContainer, ScrollBarDragReachesLastRow) {
    list_.SetVerticalScrollBarEnabled(true);
    Show(20);
    DragInfo start;
    start.startPoint = {198, 10};  // on the thumb of the scroll bar, at the right edge
    list_.HandleScrollStart(start);
    for (int y = 20; y <= 200; y += 10) {
        list_.HandleScrollUpdate(DragUpdate({198, y}, {0, 10}));
        Frames(1);
    }
    EXPECT_EQ(StartOf(19), AT_END);
}

TEST_P(ListForms, ScrollBarCanBeDraggedFromBothEnds) {
    const bool vertical = manager_.IsVertical();
    if (vertical) {
        list_.SetVerticalScrollBarEnabled(true);
    } else {
        list_.SetHorizontalScrollBarEnabled(true);
    }
    list_.SetScrollbarThickness(10);
    Show(20);
    // Returns the point of the scroll bar that is so many pixels from its start, in the reading
    // direction. The bar of a vertical list is on the left in RTL.
    const auto pointAt = [&](int along) {
        const bool rtl = list_.IsLayoutRtl();
        // The bar of a horizontal list lies at its lower edge, so y stays at 197 and x runs along
        // the bar, from the right in RTL.
        return vertical ? TouchPlayer::Point(rtl ? 3 : 197, static_cast<float>(along))
                        : TouchPlayer::Point(static_cast<float>(rtl ? 199 - along : along), 197);
    };
    const auto drag = [&](int from, int to) {
        touch_.Down(pointAt(from));
        // Moves in 40 steps of one frame each. The last one has i = 40 and lands exactly on `to`.
        for (int i = 1; i <= 40; ++i) {
            Advance(std::chrono::milliseconds(16));
            touch_.Move(pointAt(from + (to - from) * i / 40));
            Frames(1);
        }
        touch_.Up();
        RunUntilIdle();
    };

    drag(10, 199);
    EXPECT_EQ(StartOf(19), AT_END - line_);

    // For about 800 pixels of rows in a view of 200, the thumb is about 50 pixels long. At the end
    // of the list it covers the last 50 of the bar, so 190 is on it, as 10 is at the start.
    drag(190, 0);
    EXPECT_EQ(StartOf(0), line_);
}

TEST_F(ListContainer, ScrollBarThumbStaysUnderFingerWithPadding) {
    list_.SetVerticalScrollBarEnabled(true);
    list_.SetScrollbarThickness(10);
    const auto thumb = [this] { return list_.GetVerticalScrollBar()->GetThumbLayer().GetY(); };
    for (const int padding : {0, 50}) {
        // With padding above and below, the rows have less space than the scroll bar. The way of
        // the thumb must not be worked out from the wrong one of the two lengths.
        list_.SetPadding(0, padding, 0, padding);
        Show(20);
        touch_.Down({197, 10});
        for (float y = 12; y <= 110; y += 2) {
            touch_.Move({197, y});
            Frames(1);
        }

        // The thumb has moved as far as the finger, from 10 to 110.
        EXPECT_NEAR(thumb(), 100, 2) << padding;

        touch_.Up();
        list_.ScrollToItem(0);
        RunUntilIdle();
    }
}

TEST_F(ListContainer, PermanentScrollBarFollowsRowCount) {
    list_.SetVerticalScrollBarEnabled(true);
    list_.SetScrollbarFadingEnabled(false);
    Show(10);
    const auto thumb = [this] { return list_.GetVerticalScrollBar()->GetThumbLayer().GetHeight(); };
    // The thumb is to the list as the list is to its content: ten rows are 400 pixels long.
    EXPECT_EQ(thumb(), 100);
    // Twenty rows are 800 pixels long, so the thumb has 200 * 200 / 800 = 50. Ten rows bring it
    // back to 100.
    for (const auto& [count, length] : {std::pair{20, 50}, {10, 100}}) {
        rows_.ids.resize(count);
        rows_.NotifyObservers(&UIDataSetObserver::OnChanged);
        Frames(2);
        EXPECT_EQ(thumb(), length);
    }
}

// Clicks, long presses and the selection. ---------------------------------------------------------

TEST_F(ListContainer, TapSelectsOnceAndSelectionFollowsRow) {
    list_.SetBoundarySwitch(true);
    list_.SetOnItemClickCallback(EventRecorder("click"));
    list_.SetOnItemSelectedCallback(EventRecorder("selected"));
    Show(50);
    // Both taps hit row 2.
    touch_.Tap({10, 100});
    touch_.Tap({10, 100});
    // The second tap clicks again but selects nothing, because the row is selected already. With
    // the lines, row 2 reaches from 86 to 126.
    EXPECT_EQ(TakeEvents(), "click, selected, click");
    EXPECT_EQ(list_.GetItemCheckedPosition(), 2u);

    // Row 2 is now at position 1.
    rows_.ids.erase(rows_.ids.begin());
    list_.OnItemRemoved(0);
    // Checked without a frame in between. The selection has to follow in the report itself and not
    // just at the next layout.
    EXPECT_EQ(list_.GetItemCheckedPosition(), 1u);
    EXPECT_TRUE(rows_.rows[2].IsSelected());
    EXPECT_FALSE(rows_.rows[3].IsSelected());
}

TEST_F(ListContainer, RowCanBeSelectedDuringScrollOrChange) {
    const std::function<void()> actions[] = {[&] { list_.ScrollToItem(2); },
                                             [&] {
                                                 rows_.ids.insert(rows_.ids.begin(), 3);
                                                 list_.OnItemRangeInserted(0, 1);
                                             }};
    for (const auto& act : actions) {
        Show(3);
        list_.SetItemChecked(2, /*select=*/true);
        act();
        // The list is about to scroll or has not yet loaded the new row, and it still has to
        // accept the selection. After the frames, the row at position 0 must show it, whichever
        // component that is.
        EXPECT_TRUE(list_.SetItemChecked(0, /*select=*/true));
        Frames(60);
        EXPECT_EQ(list_.GetItemCheckedPosition(), 0u);
        EXPECT_TRUE(list_.GetCachedComponent(0)->IsSelected());
    }
}

TEST_F(ListContainer, ClickThatRemovesRowSelectsNothing) {
    list_.SetOnItemSelectedCallback(EventRecorder("selected"));
    list_.SetOnItemClickCallback([&](auto&&, auto&&, int position, auto&&) {
        rows_.ids.erase(rows_.ids.begin() + position);
        // The row vanishes inside the click, before the list comes to selecting it. Its position
        // now belongs to the next row, which nobody has tapped.
        list_.OnItemRemoved(position);
        return true;
    });
    Show(50);
    touch_.Tap({10, 100});  // on row 2
    EXPECT_EQ(TakeEvents(), "");
    EXPECT_EQ(list_.GetItemCheckedPosition(), UIListContainer::NONE);
}

TEST_F(ListContainer, RowRemovedDuringTouchReportsNoClick) {
    const auto makeRecorder = [](const char* event) {
        return [event](auto&&, auto&&, int position, auto&&) {
            // Adds the position to the event, so a failure shows which row was reported by
            // mistake.
            Note(event + (" " + std::to_string(position)));
            return true;
        };
    };
    list_.SetOnItemClickCallback(makeRecorder("click"));
    list_.SetOnItemLongClickCallback(makeRecorder("long click"));
    for (const int ms : {0, 600}) {  // a tap and a long press
        Show(5);
        touch_.Down({10, 100});  // on row 2
        rows_.ids.erase(rows_.ids.begin() + 2);
        // The finger is still on the removed row. The row behind it moves up to position 2, and
        // the lift must not count as a click on that one.
        list_.OnItemRemoved(2);
        Frames(2);
        Advance(std::chrono::milliseconds(ms));
        touch_.Up();
        EXPECT_EQ(TakeEvents(), "") << ms;
        list_.SetProvider(nullptr);
    }
}

TEST_F(ListContainer, LongPressMovesRowWithSelection) {
    Show(50);
    list_.SetItemChecked(1, /*select=*/true);

    LongPressInfo info;
    info.component = &rows_.rows[1];
    // The finger moves down by 50 pixels. Row 1 then begins inside row 2, and takes its place.
    // `offset` is the previous position of the finger minus the present one.
    info.offset = {0, -50};
    info.component->HandleLongPressMotion(info);
    info.component->HandleLongPressEnd(info);

    // Checks shortly after the drop, while the row may still be gliding, and again when it has
    // come to rest.
    for (const int frames : {2, 20}) {
        Frames(frames);
        EXPECT_EQ(list_.GetItemCheckedPosition(), 2u);
        EXPECT_TRUE(rows_.rows[1].IsSelected());
        EXPECT_FALSE(rows_.rows[2].IsSelected());
    }
    // Place 2 begins at 2 * 40 = 80, so the row has snapped to it and does not stay at 90, where
    // the finger left it.
    EXPECT_EQ(rows_.rows[1].GetTop(), 80);
}

TEST_P(ListForms, DroppedRowGlidesStraightToItsPlace) {
    // Row 2 is longer than the dragged row. The place where the row has to land depends on that
    // length, which shows whether the glide is worked out with the right one.
    rows_.lengthOf = [](int id) { return id == 2 ? 60 : ROW; };
    const LayoutAxis axis(manager_.IsVertical());
    for (const int direction : {1, -1}) {  // to a later place, and to an earlier one
        list_.SetProvider(nullptr);
        Show(50);
        // A unit step in the direction in which the row is dragged. `Forward` gives the movement
        // of a finger that scrolls, and rows lie the other way, so the sign is turned.
        const Vector2<int> way = Forward(-direction);
        LongPressInfo info;
        // Starts from row 1 when dragging to a later place and from row 3 when dragging to an
        // earlier one. In both cases the row has to end at position 2.
        info.component = &rows_.rows[2 - direction];
        info.offset = {-50.0f * static_cast<float>(way.x), -50.0f * static_cast<float>(way.y)};
        info.component->HandleLongPressMotion(info);
        info.component->HandleLongPressEnd(info);
        std::vector<int> places;
        for (int frame = 0; frame < 20; ++frame) {
            Frames(1);
            // Multiplying by the direction makes the numbers grow along the way of the row in each
            // form. A glide that overshoots or first goes back breaks the order.
            places.push_back(axis.Of(info.component->GetContentPosition()) * axis.Of(way));
        }
        EXPECT_TRUE(std::ranges::is_sorted(places)) << testing::PrintToString(places);
        EXPECT_EQ(info.component, list_.GetCachedComponent(2));
    }
}

TEST_F(ListContainer, CancelledLongPressMovesNoRow) {
    Show(50);
    touch_.Down({10, 60});                    // on row 1
    // The long press picks the row up, and the move takes it by 50 pixels into the place of row 2.
    // The cancelled touch has to undo both.
    Advance(std::chrono::milliseconds(600));  // begins a long press
    touch_.Move({10, 110});
    touch_.Cancel();
    Frames(20);
    EXPECT_EQ(rows_.ids[1], 1);
    EXPECT_EQ(rows_.rows[1].GetTop(), 40);
}

TEST_F(ListContainer, LongPressCallbacksReplaceMoveAndAnimation) {
    // The first callback may be missing. The other two are enough to take the movement away from
    // the list.
    list_.SetOnItemLongPressAnimCallback(/*start=*/nullptr, EventRecorder("move"),
                                         EventRecorder("end"));
    Show(50);
    LongPressInfo info;
    info.component = &rows_.rows[1];
    info.offset = {0, -50};  // the finger moves down by 50 pixels
    info.component->HandleLongPressMotion(info);
    info.component->HandleLongPressEnd(info);
    EXPECT_EQ(TakeEvents(), "move, end");
    EXPECT_EQ(info.component->GetContentPosition().y, 40);  // the list has not moved the row
}

TEST_F(ListContainer, DraggedRowIsReleasedOnlyAfterDrop) {
    struct ReleaseRecorder : UIListContainer {
        void ReleaseComponent(size_t position, UIComponent* row) override {
            // The list finishes its own work before the release is recorded, so the order of the
            // recorded events is that of completed releases.
            UIListContainer::ReleaseComponent(position, row);
            Note(std::to_string(row->GetId()));
        }
    };
    // A long press on a row begins a drag and drop, from the list to `target` beside it.
    auto& list = Add<ReleaseRecorder>(root_, {0, 0, 100, 200});
    auto& manager = Make<UIDirectionalLayoutManager>();
    UIComponent& target = Add(root_, {100, 0, 100, 200});
    target.SetOnDragEventCallback([](UIComponent*, int action, float, float) {
        // Records and accepts just the drop. For other actions the comparison is false, and the
        // recorder is not called.
        return action == DragEvent::DROPPED && EventRecorder("dropped")();
    });
    DragFeedbackProvider feedback;
    feedback.AddDragShadow(&Make<UIComponent>());
    rows_.ids.resize(100);
    std::iota(rows_.ids.begin(), rows_.ids.end(), 0);
    list.SetOnItemLongClickCallback(
        [&](auto*, UIComponent* row, auto...) { return row->StartDragAndDrop(feedback); });
    list.SetLayoutManager(&manager);
    list.SetProvider(&rows_);

    // Row 1 is dragged, and meanwhile the list changes.
    const struct {
        std::function<void()> changeList;
        bool isReleased;  // whether the list releases row 1 after the drop
    } cases[] = {
        {[&] { list.ScrollToItem(60); }, true},  // row 1 is out of view
        {[&] {
             list.ScrollToItem(60);
             RunUntilIdle();
             list.ScrollToItem(0);  // back to the row
         },
         false},
        {[&] {
             // The provider no longer has row 1.
             rows_.ids.erase(rows_.ids.begin() + 1);
             list.OnChanged();
         },
         true},
    };
    for (const auto& [changeList, isReleased] : cases) {
        list.ScrollToItem(0);
        RunUntilIdle();
        touch_.Down({20, 60});
        // Holds long enough for the long press, whose listener starts the drag. The point at y =
        // 60 is on row 1.
        Advance(std::chrono::milliseconds(600));
        ASSERT_TRUE(root_.IsDragging());
        TakeEvents();  // forgets the rows that were released before

        changeList();
        RunUntilIdle();
        // During the drag, row 1 is not released.
        EXPECT_THAT(TakeEvents(), Not(testing::MatchesRegex("(.*, )?1(, .*)?")));

        touch_.Move({150, 60});
        touch_.Up();
        // The drop has to be delivered first. A row released earlier could be reused or destroyed
        // while the drag still refers to it.
        EXPECT_EQ(TakeEvents(), isReleased ? "dropped, 1" : "dropped");
    }
}

// The provider and its reports. -------------------------------------------------------------------

TEST_P(ListForms, ShowsPresentRowsAfterRandomNotifications) {
    Show(40);
    // The fixed seed makes the same sequence in each run, so a failing step can be found by its
    // number.
    std::mt19937 random(1);
    auto& transition = Make<UIComponentTransition>();
    for (int step = 0; step < 300; ++step) {
        if (step == 150) {
            list_.SetComponentTransition(&transition);
        }
        // Chooses among six positions from the start of the window, where changes affect loaded
        // rows. The limit keeps the position within the data when the window is at the end.
        const size_t at = std::min(list_.GetBaseItemPos() + random() % 6, rows_.ids.size() - 1);
        const int kind = random() % 5;
        // With fewer than three rows a step inserts instead, so the list does not run empty and
        // `at` stays valid.
        if (kind == 0 || rows_.ids.size() < 3) {
            // The step makes the id unique. A component from an earlier row can't return under the
            // same number and hide a mistake.
            rows_.ids.insert(rows_.ids.begin() + at, 100 + step);
            list_.OnItemInserted(at);
        } else if (kind == 1) {
            rows_.ids.erase(rows_.ids.begin() + at);
            list_.OnItemRemoved(at);
        } else if (kind == 2) {
            rows_.ids[at] = 100 + step;
            list_.OnItemChanged(at);
        } else if (kind == 3) {
            // Exchanges a row in the window with one halfway to the start and reports only that
            // something has changed, so the list has to load its rows anew.
            std::swap(rows_.ids[at], rows_.ids[at / 2]);
            list_.OnChanged();
        } else {
            list_.ScrollBy(0, static_cast<int>(random() % 500) - 200);
        }
        // After most steps, the next one follows at once or a frame later. After every third step,
        // the list comes to rest, and its rows are checked.
        const bool comesToRest = step % 3 == 2;
        Frames(comesToRest ? 50 : step % 2);
        for (size_t i = 0; comesToRest && i < list_.GetItemCount(); ++i) {
            const UIComponent* item = list_.GetItemAt(i);
            ASSERT_EQ(item->GetId(), rows_.ids.at(list_.GetItemPos(item))) << step;
        }
    }
}

TEST_P(ListForms, ForceReloadAtEndMovesNothing) {
    rows_.lengthOf = [](int id) { return 20 + id % 7 * 10; };
    // Seven counts in a row let the last row have each of the seven lengths from 20 to 80 pixels
    // once.
    for (int count = 30; count < 37; ++count) {
        list_.SetProvider(nullptr);
        Show(count);
        Drag(30, 60);
        Release();
        // Throws the rows away and builds them again from the end of the data. The last row has to
        // end at the same pixel as before.
        list_.ForceReload();
        Frames(2);
        EXPECT_EQ(StartOf(count - 1), 200 - line_ - rows_.lengthOf(count - 1)) << count;
    }
}

TEST_P(ListForms, SetOrientationReloadsFromFirstRow) {
    for (const bool isSame : {true, false}) {
        Show(100);
        Drag(30, 20);
        // The fling is still running when the orientation is set. It must not carry the new rows
        // away from the start.
        list_.HandleScrollEnd(DragEnd(Forward(2000)));
        Frames(5);
        ASSERT_GT(list_.GetBaseItemPos(), 5u);
        const int orientation = list_.GetOrientation();
        // HORIZONTAL is 0, and VERTICAL 1.
        list_.SetOrientation(isSame ? orientation : 1 - orientation);
        // The old rows are gone at once and not just at the next layout, since their places mean
        // nothing in the new orientation.
        EXPECT_EQ(list_.GetItemCount(), 0u) << isSame;
        Frames(2);
        // `StartOf` asks the manager for the orientation, so it measures along the new axis
        // without a change here.
        EXPECT_EQ(StartOf(0), line_) << isSame;
    }
}

TEST_F(ListContainer, ChangeOutsideSceneShowsAfterReturn) {
    Show(50);
    root_.RemoveComponent(&list_);
    rows_.ids = {7, 8};
    // The list is not on the page when the report comes, so it can't lay out. It has to remember
    // the change until it returns.
    list_.OnChanged();
    root_.AddComponent(&list_);
    Frames(2);
    EXPECT_EQ(list_.GetItemAt(1), &rows_.rows[8]);
}

TEST_F(ListContainer, ReportWithNegativePositionReloadsAllRows) {
    Show(50);
    rows_.ids = {8, 9};
    // The cast gives the greatest number that a position can have, as a host that passes -1 would.
    // The list can't tell which rows are meant and has to ask for all again.
    list_.OnItemRangeRemoved(static_cast<size_t>(-1), 1);
    Frames(2);
    EXPECT_EQ(list_.GetItemCount(), 2u);
    EXPECT_EQ(list_.GetItemAt(0), &rows_.rows[8]);
}

TEST_F(ListContainer, ListenersMayChangeDataDuringChange) {
    bool listenerChangesData = false;
    const auto listener = [&](auto&&...) {
        // The exchange lets the listener act once. Its own report may lead to further calls of the
        // same listener, and these must not insert more rows.
        if (std::exchange(listenerChangesData, false)) {
            rows_.ids.insert(rows_.ids.begin() + 1, 77);
            list_.OnItemInserted(1);
        }
    };
    const auto fling = [&] { list_.HandleScrollEnd(DragEnd({0, -1000})); };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"scroll state",
         [&] {
             list_.SetOnScrollStateCallback(listener);
             fling();
         }},
        {"end of the scroll",
         [&] {
             list_.SetOnScrollStateCallback(nullptr);
             list_.SetOnScrollFinishedCallback(listener);
             fling();
         }},
        {"focus",
         [&] {
             // Row 3 is the one that the test removes afterwards. Losing the row takes its focus
             // away, and that calls the listener in the middle of the removal.
             rows_.rows[3].SetFocusableInTouchMode(true);
             ASSERT_TRUE(rows_.rows[3].RequestFocus());
             rows_.rows[3].SetOnFocusChangedCallback(listener);
         }},
        {"end of a transition",
         [&] {
             auto& transition = Make<UIComponentTransition>();
             list_.SetComponentTransition(&transition);
             transition.SetOnChangedCallback(listener);
             rows_.ids.erase(rows_.ids.begin());
             // Starts a transition with a first removal. It is still running when the next removal
             // comes, which ends it and calls the listener.
             list_.OnItemRemoved(0);
             Frames(1);
         }},
    };

    for (const auto& [name, prepare] : cases) {
        SCOPED_TRACE(name);
        list_.SetProvider(nullptr);
        Show(50);
        prepare();

        // Set only after the preparation, whose own scrolls and changes may call the listener too.
        listenerChangesData = true;
        rows_.ids.erase(rows_.ids.begin() + 3);
        list_.OnItemRemoved(3);
        Frames(50);
        // Without this check, a case whose listener stays silent would pass without testing
        // anything.
        EXPECT_FALSE(listenerChangesData) << "the listener was not called";
        for (size_t i = 0; i < 5; ++i) {
            // Compares addresses of components, so a row that is right in number but left over
            // from before the change would be noticed.
            EXPECT_EQ(list_.GetCachedComponent(i), &rows_.rows[rows_.ids[i]]) << i;
        }
    }
}

TEST_F(ListContainer, ChangeReportedDuringLoadIsApplied) {
    // While the list asks for the fourth row, another one is inserted before them all.
    rows_.onTake = [&] {
        // The callback runs before the provider makes the component, so three entries mean that
        // the fourth request is being served. It still returns row 3, which belongs at position 4
        // after the insertion.
        if (rows_.rows.size() == 3 && rows_.ids[0] == 0) {  // only once
            rows_.ids.insert(rows_.ids.begin(), 77);
            list_.OnItemInserted(0);
        }
    };
    Show(50);
    Frames(2);
    for (size_t i = 0; i < 5; ++i) {
        EXPECT_EQ(list_.GetCachedComponent(i), &rows_.rows[rows_.ids[i]]) << i;
    }
}

TEST_F(ListContainer, ProviderMayBeReplacedDuringLoad) {
    Show(50);
    for (const bool isReload : {false, true}) {
        for (const int callsBefore : {0, 3}) {
            SCOPED_TRACE(testing::Message() << isReload << " " << callsBefore);
            // The second provider has the same ids but components of its own. So the addresses
            // tell from which of the two a row comes.
            Rows& next = Make<Rows>();
            next.ids = rows_.ids;
            list_.SetProvider(nullptr);
            list_.SetProvider(&rows_);
            // In the first case the replacement happens while the list loads for the first time.
            // In the second it already shows rows and reloads them.
            Frames(isReload ? 2 : 0);  // without a frame, nothing is loaded yet
            int calls = 0;
            rows_.onTake = [&] {
                // The count goes up before the comparison has an effect, so the provider is
                // replaced once: during the first call, or during the fourth, when the list has
                // taken three rows.
                if (calls++ == callsBefore) {
                    list_.SetProvider(&next);
                }
            };
            if (isReload) {
                list_.OnChanged();
            }
            Frames(3);
            rows_.onTake = nullptr;
            for (int i = 0; i < 5; ++i) {
                EXPECT_EQ(list_.GetCachedComponent(i), &next.rows[i]) << i;
                EXPECT_EQ(StartOf(i), 40 * i);
            }
            // A layout that is still wanted after three frames would mean that the list asks for
            // another one each time and does not come to rest.
            EXPECT_FALSE(list_.NeedLayout());
        }
    }
}

TEST_F(ListContainer, ProviderReleasedDuringLoadEndsLoad) {
    // Behaves like a provider whose host object is released during the first GetComponent.
    struct ReleasedRows : Rows {
        size_t GetCount() const override { return isReleased ? 0 : 10000; }
        UIComponent* GetComponent(size_t, UIComponent*, UIComponentContainer*) override {
            isReleased = true;
            return nullptr;
        }
        bool isReleased = false;
    };
    list_.SetBoundarySwitch(true);
    list_.SetLayoutManager(&manager_);
    list_.SetProvider(&Make<ReleasedRows>());
    Frames(1);
    // The list had counted 10000 rows before the first request failed. It must not go on through
    // all of them, nor draw lines for them.
    EXPECT_LE(list_.GetChildCount(), 1u) << "there are no boundary lines for missing rows";
}

TEST_F(ListContainer, ComponentWithOtherParentIsNotTaken) {
    root_.AddComponent(&rows_.rows[1]);
    Show(3);
    // A component can have one parent, and this one belongs to the page. The list leaves its
    // position empty instead of taking the component away.
    EXPECT_EQ(list_.GetCachedComponent(1), nullptr);
    EXPECT_EQ(rows_.rows[1].GetParent(), &root_);
}

TEST_F(ListContainer, NegativeCountMeansNoRows) {
    struct NegativeRows : Rows {
        // As an unsigned number, -1 is the greatest possible count. Taken literally, it would make
        // the list ask for rows without end.
        size_t GetCount() const override { return static_cast<size_t>(-1); }
    };
    Show(3);
    list_.SetProvider(&Make<NegativeRows>());
    EXPECT_EQ(list_.GetTotalCount(), 0u);
}

TEST_F(ListContainer, FilterTextReachesProviderOnlyWhileEnabled) {
    Show(5);
    list_.SetFilterText(u"a");
    list_.SetFilterEnabled(false);
    list_.SetFilterText(u"b");
    // The text "b" came while the filter was off, so the provider still has the earlier one.
    EXPECT_EQ(rows_.filtered, u"a");
}

// Releasing and destroying. -----------------------------------------------------------------------

TEST_F(ListContainer, EachRowIsReleasedOnce) {
    // Checks that it takes only released rows, and releases only rows that it has taken.
    struct CheckingList : UIListContainer {
        UIComponent* TakeComponent(size_t position) override {
            UIComponent* item = UIListContainer::TakeComponent(position);
            // `insert` reports false if the component is in the set already, which means that the
            // list has taken it twice without a release.
            EXPECT_TRUE(taken.insert(item).second) << position;
            return item;
        }
        void ReleaseComponent(size_t position, UIComponent* item) override {
            EXPECT_EQ(taken.erase(item), 1u) << position;
            UIListContainer::ReleaseComponent(position, item);
        }
        std::set<UIComponent*> taken;
    };
    auto& list = Add<CheckingList>(root_, {0, 0, 200, 200});
    rows_.ids.resize(300);
    std::iota(rows_.ids.begin(), rows_.ids.end(), 0);
    list.SetLayoutManager(&manager_);
    list.SetProvider(&rows_);

    // Leads to the start, the middle, the end and back. By the third round two rows have been
    // removed, so 299 lies beyond the last position, 297.
    for (const size_t position : {0, 200, 299, 3}) {
        list.ScrollToItem(position);
        Frames(60);
        // Scrolls back right after the frames and removes a row before the next layout. So the
        // list has to sort out which rows it keeps from two changes at once.
        list.ScrollBy(0, -90);
        rows_.ids.erase(rows_.ids.begin() + 2);
        list.OnItemRemoved(2);
        Frames(2);
        // What the list has taken and not given back has to be exactly what it counts as its
        // items.
        EXPECT_EQ(list.taken.size(), list.GetItemCount());
    }
    list.SetProvider(nullptr);
    EXPECT_TRUE(list.taken.empty());
}

TEST_F(ListContainer, RowMayBeDestroyedBeforeList) {
    Show(2);
    rows_.rows.erase(0);
    // The list keeps no pointer to a component that is gone, and it answers with null instead.
    EXPECT_EQ(list_.GetItemAt(0), nullptr);
}

TEST_F(ListContainer, ProviderMayBeDestroyedBeforeList) {
    Show(2);
    auto other = std::make_unique<Rows>();
    other->ids = {1, 2, 3};
    list_.SetProvider(other.get());
    Frames(1);
    other.reset();
    Frames(1);
    // The sum is 0 only if both are, so the list has neither a count from the old provider nor
    // children left.
    EXPECT_EQ(list_.GetTotalCount() + list_.GetChildCount(), 0u);
}

TEST_F(ListContainer, BoundaryElementMayBeDestroyedBeforeList) {
    auto line = std::make_unique<ShapeElement>();
    list_.SetBoundarySwitch(true);
    list_.SetBoundary(line.get());
    Show(50);
    line.reset();
    // Scrolling brings new lines into view after the element is gone, and drawing would use it.
    // Both have to work without it.
    Drag(30, 5);
    Draw();
    EXPECT_EQ(list_.GetBoundary(), nullptr);
}

TEST_F(ListContainer, CallbacksMayReleaseListBeforeRows) {
    rows_.ids.resize(50);
    std::iota(rows_.ids.begin(), rows_.ids.end(), 0);
    enum Moment { TAKE, SCROLL, STATE, FINISH, CLICK };
    for (const Moment moment : {TAKE, SCROLL, STATE, FINISH, CLICK}) {
        // The host object owns the list here, so releasing it destroys the list while one of its
        // own callbacks is running.
        HostOwned<UIListContainer>& list = AddHostOwned<UIListContainer>({0, 0, 200, 200});
        list->SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list->SetBoundarySwitch(true);
        list->SetProvider(&rows_);
        Frames(2);

        // Returns a callback that releases the list if it is the one for `moment`.
        const auto releaseAt = [&list, moment](Moment callback) {
            // Compares when the callback is made, not when it is called. The same helper thus
            // gives one callback that releases the list and four that do nothing.
            return [&list, releases = callback == moment](auto...) {
                if (releases) {
                    list.reset();
                }
                return true;
            };
        };
        rows_.onTake = releaseAt(TAKE);
        list->SetOnScrollChangeCallback(releaseAt(SCROLL));
        list->SetOnScrollStateCallback(releaseAt(STATE));
        list->SetOnScrollFinishedCallback(releaseAt(FINISH));
        list->SetOnItemClickCallback(releaseAt(CLICK));

        touch_.Tap({10, 100});
        // The tap itself releases the list in some rounds, and then there is nothing to fling.
        // Otherwise the fling makes the list scroll, load rows and end a scroll, which calls the
        // other listeners.
        if (list) {
            list->HandleScrollEnd(DragEnd({0, -1500}));
        }
        RunUntilIdle();
        EXPECT_EQ(list, nullptr) << moment;
        // The callback refers to `list` of this round, so it is removed before the provider is
        // used again.
        rows_.onTake = nullptr;
    }
}

TEST_F(ListContainer, RowKeepsListenersAndDelegateOfReleasedList) {
    rows_.ids = {0, 1, 2, 3, 4};
    HostOwned<UIListContainer>& list = AddHostOwned<UIListContainer>({0, 0, 200, 200});
    list->SetLayoutManager(&Make<UIDirectionalLayoutManager>());
    list->SetProvider(&rows_);
    Frames(2);
    // The rows belong to the provider and outlive the list. What the list has attached to them
    // stays, and it must not reach for the list any more.
    list.reset();
    RunUntilIdle();

    // They do nothing without the list.
    LongPressInfo press;
    press.component = &rows_.rows[2];
    press.component->HandleLongPressEnd(press);
    BarrierfreeNodeInfo info;
    press.component->GetBarrierfreeDelegate()->InitBarrierfreeNodeInfo(*press.component, info);
    // The place in the collection would come from the list. Without it the row still answers, but
    // without a position.
    EXPECT_FALSE(info.collectionItem);
}

// The places and the look of the rows. ------------------------------------------------------------

TEST_P(ListForms, BoundaryLinesLieAboveAllRows) {
    list_.SetBoundarySwitch(true);
    Show(50);
    Drag(30, 20);
    std::vector<int> rows;
    std::vector<int> lines;
    for (size_t i = 0; i < list_.GetVirtualChildCount(); ++i) {
        const UIComponent* child = list_.GetVirtualChildAt(i);
        (list_.GetItemPos(child) != UIListContainer::NONE ? rows : lines)
            .push_back(list_.GetContentLayerGroup().GetChildIndex(child->GetLayerGroup()));
    }
    // Compares the places in the order of drawing. The lowest line has to be above the topmost
    // row, so a row that overlaps a line can't cover it.
    EXPECT_LT(std::ranges::max(rows), std::ranges::min(lines));
    EXPECT_TRUE(std::ranges::is_sorted(rows)) << "where rows overlap, the later one is on top";
}

TEST_P(ListForms, BoundaryLineIsAsThickAsElementBounds) {
    auto& line = Make<ShapeElement>();
    line.SetBounds({0, 0, 7, 5});
    // A line across a vertical list uses the height of the bounds, and one in a horizontal list
    // uses their width. The two numbers differ, so mixing them up is noticed.
    const int thickness = manager_.IsVertical() ? 5 : 7;
    list_.SetBoundarySwitch(true);
    list_.SetBoundary(&line);
    Show(50);
    // Row 2 begins after two rows of 40 pixels and three lines.
    EXPECT_EQ(StartOf(2), 80 + 3 * thickness);
    list_.ForceReload();  // by now, the lines have changed the bounds of the element
    Frames(2);
    EXPECT_EQ(StartOf(2), 80 + 3 * thickness);
}

TEST_P(ListForms, FirstRowStaysInItsCornerWhenPaddingChanges) {
    list_.SetPadding(30, 30, 30, 30);
    Show(20);
    list_.SetPadding(0, 0, 0, 0);
    // A single frame without a second layout. The row has to be in its corner in the first picture
    // that is drawn with the new padding.
    Tick();
    const UIComponent& row = *list_.GetCachedComponent(0);
    const bool isVertical = manager_.IsVertical();
    EXPECT_EQ(row.GetTop(), isVertical ? line_ : 0);
    EXPECT_EQ(list_.IsLayoutRtl() ? LIST - row.GetRight() : row.GetLeft(), isVertical ? 0 : line_);
}

TEST_P(ListForms, RowsUnderPaddingAreNotVisible) {
    list_.SetPadding(50, 60, 50, 60);
    Show(20);
    list_.ScrollToItem(8);
    RunUntilIdle();
    // The paddings leave 80 pixels of the height and 100 of the width, for rows of 40.
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 8u);
    // In a height of 80 the rows 8 and 9 fit. In a width of 100, row 10 still shows with a part of
    // its length. Rows that lie under the padding do not count.
    EXPECT_EQ(list_.GetLastVisiblePosition(), manager_.IsVertical() ? 9u : 10u);
    EXPECT_EQ(list_.GetScrollContentShowHeight(), 80);
    EXPECT_EQ(list_.GetScrollContentShowWidth(), 100);
}

TEST_P(ListForms, RowsThatFitBelowFreeSpaceStayThere) {
    list_.SetContentStartOffset(30);
    list_.SetContentEndOffset(20);
    Show(20);
    list_.ScrollToItem(19);
    RunUntilIdle();
    rows_.ids.resize(3);
    // Rows 3 to 19 go. The rest has 120 pixels and the free spaces 50, which together fit into
    // 200, so the list has no way left to scroll.
    rows_.NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 3, 17);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), 30 + line_);
    Drag(10, 5);
    Release();
    EXPECT_EQ(StartOf(0), 30 + line_);
    // A scroll to the last row has nowhere to go either. It must not push the rows into the free
    // space before them.
    list_.ScrollToItem(2);
    RunUntilIdle();
    EXPECT_EQ(StartOf(0), 30 + line_);
}

TEST_P(ListForms, NewFreeSpaceMovesOnlyViewsAtItsEnd) {
    Show(20);
    for (const bool doDataChange : {false, true}) {
        for (const int space : {30, 10, 50}) {
            list_.SetContentStartOffset(0);
            // Both values are set without a layout between them. The list has to compare the new
            // space with the one that its rows were laid out for, and not with the 0 that was
            // never shown.
            list_.SetContentStartOffset(space);
            doDataChange ? rows_.NotifyObservers(&UIDataSetObserver::OnChanged)
                         : list_.RequestLayout();
            RunUntilIdle();
            EXPECT_EQ(StartOf(0), space + line_) << doDataChange;
        }
    }
    // Elsewhere, the rows stay where they are.
    list_.ScrollToItem(5);
    RunUntilIdle();
    list_.SetContentStartOffset(80);
    list_.RequestLayout();
    RunUntilIdle();
    // Row 5 is the first in view, and the start of the data is out of sight. Space added there
    // must not shift the rows that the user sees.
    EXPECT_EQ(StartOf(5), 0);

    list_.SetContentEndOffset(20);
    list_.ScrollToItem(19);
    RunUntilIdle();
    EXPECT_EQ(StartOf(19), AT_END - line_ - 20);
    list_.SetContentEndOffset(0);
    list_.RequestLayout();
    RunUntilIdle();
    EXPECT_EQ(StartOf(19), AT_END - line_);
}

TEST_P(ListForms, RowsInsertedAtStartMoveNoneIntoTheFreeSpace) {
    list_.SetContentStartOffset(90);  // as if a bar lay over the start of the list
    Show(20);
    for (const size_t count : {1, 4}) {
        const int start = StartOf(0);
        for (size_t i = 0; i < count; ++i) {
            // The size grows with each insertion, so the ids go on from 120 without a repeat.
            rows_.ids.insert(rows_.ids.begin(), static_cast<int>(100 + rows_.ids.size()));
        }
        list_.OnItemRangeInserted(0, count);
        RunUntilIdle();
        // The former first row is at position `count` now and has to stay where it was, below the
        // bar. The new rows lie before it and can be reached by scrolling back.
        EXPECT_EQ(StartOf(count), start) << count;
    }
}

TEST_P(ListForms, PulledRowsGlideToNewFreeSpace) {  // as in an application that refreshes its data
    list_.SetReboundEffect(true);
    Show(20);
    Drag(-20, 8);
    int start = StartOf(0);
    // Set while the finger still pulls. The place to which the rows return changes before the
    // spring back begins.
    list_.SetContentStartOffset(10);
    list_.RequestLayout();
    list_.HandleScrollEnd({});
    for (int frame = 0; frame < 60; ++frame) {
        Frames(1);
        // The rows may only come nearer to their place. If the new space were added to the pulled
        // distance, they would first move away from it.
        EXPECT_LE(StartOf(0), start);
        start = StartOf(0);
    }
    EXPECT_EQ(start, 10 + line_);
}

TEST_P(ListForms, ReleasedRowsGlideToNewFreeSpace) {
    list_.SetReboundEffect(true);
    Show(20);
    const auto setSpace = [&](int space) {
        list_.SetContentStartOffset(space);
        list_.RequestLayout();
    };
    for (const int space : {10, 90}) {  // the rows are pulled further than that, or less far
        for (const int delay : {0, 4}) {
            SCOPED_TRACE(testing::Message() << space << " after " << delay << " frames");
            list_.SetOnScrollStateCallback([&](UIComponent*, UIComponent::ScrollState state) {
                // With a delay of 0, the space changes inside the report that the list begins to
                // settle, before the first frame of the spring back. With 4, it changes when the
                // spring is already running.
                if (state == UIComponent::ScrollState::SETTLING && delay == 0) {
                    setSpace(space);
                }
            });
            Drag(-20, 8);
            list_.HandleScrollEnd({});
            int start = StartOf(0);
            for (int frame = 1; frame < 60; ++frame) {
                if (frame == delay) {
                    setSpace(space);
                }
                Frames(1);
                // No frame may move the rows by more than 10 pixels, also when the new space lies
                // beyond the place to which they were pulled.
                EXPECT_NEAR(StartOf(0), start, 10) << frame;
                start = StartOf(0);
            }
            EXPECT_EQ(start, space + line_);
            list_.SetOnScrollStateCallback(nullptr);
            setSpace(0);
            RunUntilIdle();
        }
    }
}

TEST_P(ListForms, FreeSpaceAtEndDoesNotStopFlingBeyondStart) {
    list_.SetReboundEffect(true);
    Show(20);
    Drag(0, 1);
    list_.HandleScrollEnd(DragEnd(Forward(-2000)));
    Frames(2);
    const int start = StartOf(0);
    ASSERT_GT(start, line_);
    list_.SetContentStartOffset(0);  // as before
    list_.SetContentEndOffset(50);
    list_.RequestLayout();
    Frames(1);
    // The fling is still leading away from the start, so the rows go on in the same direction.
    // Free space at the other end must not be taken as a reason to stop or to turn around.
    EXPECT_GT(StartOf(0), start + 10);
}

TEST_P(ListForms, ListenerHearsOnceThatReleasedRowsFitNewFreeSpace) {
    list_.SetReboundEffect(true);
    Show(20);
    int ends = 0;
    list_.SetOnScrollFinishedCallback([&] { ++ends; });
    list_.SetOnScrollStateCallback([&](UIComponent*, UIComponent::ScrollState state) {
        if (state == UIComponent::ScrollState::SETTLING) {
            // Makes the free space just as large as the pulled distance, so the rows are already
            // in the right place when the spring back begins.
            list_.SetContentStartOffset(StartOf(0) - line_);
            list_.RequestLayout();
        }
    });
    Drag(-20, 8);
    const int start = StartOf(0);
    Release();
    EXPECT_EQ(StartOf(0), start);
    // Nothing is left to move, but the scroll has to end properly: once, and not again for the
    // spring that became needless.
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(list_.GetScrollState(), UIComponent::ScrollState::IDLE);
}

TEST_F(ListContainer, ExtraItemsMoveNothingInListWithStartOffset) {
    list_.SetContentStartOffset(30);
    Show(50);
    EXPECT_EQ(StartOf(0), 30);
    Drag(20, 22);
    const size_t itemCount = list_.GetItemCount();
    list_.SetExtraItemsNumber(2);
    // The extra rows are counted without a frame in between, so the setting loads them at once.
    EXPECT_EQ(list_.GetItemCount(), itemCount + 4);  // two more on either side
    // Row 10 still begins at 30 + 10 * 40 - 20 * 22.
    EXPECT_EQ(StartOf(10), -10);
    EXPECT_EQ(list_.GetFirstVisiblePosition(), 10u);
    EXPECT_EQ(list_.GetLastVisiblePosition(), 15u);
}

TEST_F(ListContainer, HorizontalListDoesNotAlignBaselines) {
    struct Card : UIComponent {
        int GetBaseLine() const override { return GetId() == 0 ? 30 : 15; }
    };
    struct Cards : Rows {
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            Card& card = cards[position];
            card.SetId(static_cast<int>(position));
            card.SetWidth(80);
            card.SetHeight(40);
            return &card;
        }
        std::map<size_t, Card> cards;
    };
    Cards& cards = Make<Cards>();
    // Gives the list its manager, which the orientation below needs, without showing rows of the
    // ordinary provider.
    Show(0);
    cards.ids.resize(20);
    list_.SetOrientation(UILayoutManager::HORIZONTAL);
    list_.SetProvider(&cards);
    Frames(2);
    // With aligned baselines, card 2 would lie 15 pixels lower than card 0.
    EXPECT_EQ(list_.GetCachedComponent(2)->GetTop(), 0);
}

TEST_F(ListContainer, RoundScreenFadesAndShrinksRowsByDistance) {
    list_.SetMode(UIComponent::Mode::OVAL);
    Show(50);
    // After the drag, row 4 reaches from 156 to 196. Its middle is at 176, and the middle of the
    // list at 100.
    Drag(4, 1);
    // In the centre, the alpha is 1 and the scale 1.12. Row 4 is 76 vp away, the distance at which
    // both are less by 0.34.
    EXPECT_NEAR(rows_.rows[4].GetAlpha(), 0.66, 0.01);
    EXPECT_NEAR(rows_.rows[4].GetLayerGroup().GetScaleY(), 0.78, 0.01);
}

TEST_F(ListContainer, RowsOutsideCentreShrinkByZoomFactor) {
    list_.SetCenterZoomFactor({2, 2});
    list_.SetWidth(40);  // as wide as the rows, so that they are centred from left to right
    Show(50);
    // Row 2 is in the centre. Row 1 does not cover the centre any more.
    EXPECT_FLOAT_EQ(rows_.rows[2].GetLayerGroup().GetScaleY(), 1);
    EXPECT_FLOAT_EQ(rows_.rows[1].GetLayerGroup().GetScaleY(), 0.5f);

    Drag(10, 1);  // by a quarter of a row: half the way to the edge of row 2
    // The row lies 10 pixels off the centre, and its edge is 20 from its middle. Half of that way
    // gives the scale halfway between 1 and 0.5.
    EXPECT_FLOAT_EQ(rows_.rows[2].GetLayerGroup().GetScaleY(), 0.75f);
}

TEST_F(ListContainer, ShaderColorFadesEdges) {
    list_.SetShaderColor(Colors::RgbColor(255, 0, 0));
    Show(50);
    Draw();
    // Red at the edge, and white in the middle.
    EXPECT_LT(SkColorGetG(received.At(100, 1)), 20u);
    EXPECT_GT(SkColorGetG(received.At(100, 100)), 235u);
}

TEST_F(ListContainer, DisabledListDisablesOnlyRowsInWindow) {
    Show(100);
    list_.SetEnabled(false);
    for (const size_t position : {20, 60}) {
        list_.ScrollToItem(position);
        Frames(60);
        // Removes a row that is in the window, so it is released in another way than by scrolling.
        // It has to become enabled again all the same.
        rows_.ids.erase(rows_.ids.begin() + position + 1);
        list_.OnItemRemoved(position + 1);
        Frames(60);
        // The rows in the window are those with a parent.
        for (const auto& [id, row] : rows_.rows) {
            // A row without a parent has been given back to the provider, which may use it
            // elsewhere. So it must not stay disabled because of this list.
            EXPECT_EQ(row.IsEnabled(), row.GetParent() == nullptr) << id;
        }
    }
    list_.SetEnabled(true);
    list_.ScrollToItem(0);
    Frames(60);
    for (const auto& [id, row] : rows_.rows) {
        EXPECT_TRUE(row.IsEnabled()) << id;
    }
}

// Accessibility. ----------------------------------------------------------------------------------

TEST_F(ListContainer, AccessibilityScrollsUntilLastRowShows) {
    Show(8);
    BarrierfreeAction action{.type = BarrierfreeAction::SCROLL_FORWARD};
    EXPECT_TRUE(list_.PerformBarrierfreeActionImpl(action));
    // Eight rows are 120 pixels longer than the view. One action covers that, and the next has to
    // say that it can't scroll.
    RunUntilIdle();
    EXPECT_FALSE(list_.PerformBarrierfreeActionImpl(action));
}

TEST_F(ListContainer, AccessibilityScrollsPastRowThatFillsList) {
    rows_.lengthOf = [](int) { return 100; };
    for (const int padding : {0, 50}) {
        // The height grows with the padding, so 100 pixels remain for the rows, and one row fills
        // them exactly.
        list_.SetHeight(100 + 2 * padding);
        list_.SetPadding(0, padding, 0, padding);
        Show(4);
        list_.ScrollToItem(0);
        RunUntilIdle();
        for (size_t position = 1; position < 4; ++position) {
            BarrierfreeAction action{.type = BarrierfreeAction::SCROLL_FORWARD};
            EXPECT_TRUE(list_.PerformBarrierfreeActionImpl(action));
            RunUntilIdle();
            // Each action has to go on by one row. If the list took the padding for visible space,
            // it would skip a row or stay at the one that fills it.
            EXPECT_EQ(list_.GetFirstVisiblePosition(), position) << padding;
        }
    }
}

TEST_F(ListContainer, AccessibilityInfoDescribesListAtItsEnd) {
    Show(8);
    list_.ScrollToItem(7);
    RunUntilIdle();
    BarrierfreeNodeInfo info;
    list_.InitBarrierfreeNodeInfoImpl(info);
    EXPECT_EQ(info.childIds.size(), 5u);  // the rows in view
    // At the end there is no way forward, so only the action backwards is offered. The view has
    // the rows 3 to 7.
    EXPECT_EQ(info.actions, std::vector<int32_t>{BarrierfreeAction::SCROLL_BACKWARD});
    EXPECT_EQ(info.collection.value().rowCount, 8);
}

TEST_F(ListContainer, AccessibilityInfoOfRowHasItsPosition) {
    Show(8);
    list_.ScrollToItem(7);
    RunUntilIdle();
    BarrierfreeNodeInfo item;
    rows_.rows[6].GetBarrierfreeDelegate()->InitBarrierfreeNodeInfo(rows_.rows[6], item);
    EXPECT_EQ(item.collectionItem.value().row, 6);
}

// Lists in a scroll view. -------------------------------------------------------------------------

/// A list below a header in a scroll view, which sets no limit for the length of the list.
class ListsInPages : public ListForms {
protected:
    ListsInPages() {
        auto& layout = Make<UIDirectionalLayoutManager>();
        layout.SetOrientation(isVertical_ ? UILayoutManager::VERTICAL
                                          : UILayoutManager::HORIZONTAL);
        content_.SetLayoutManager(&layout);
        // The base class has put the list on the page. It has to leave that parent before it can
        // get another.
        root_.RemoveComponent(&list_);
        content_.AddComponent(&list_);
        SetLength(content_, MATCH_CONTENT);
        // The list takes the length of its content along the axis that scrolls, instead of the 200
        // pixels from the base class. Across that axis it keeps its size.
        SetLength(list_, MATCH_CONTENT);
    }
    void SetLength(UIComponent& component, int length) const {
        if (isVertical_) {
            component.SetHeight(length);
        } else {
            component.SetWidth(length);
        }
    }
    /// Shows so many rows below a header that leaves `space` pixels of the page free.
    void ShowBelowHeader(int space, size_t count) {
        // The header takes the rest of the 200 pixels. With a space of 70 it has 130, and the list
        // starts there.
        SetLength(header_, 200 - space);
        list_.SetProvider(nullptr);
        Show(count);
    }
    /// Returns the height of a vertical list, or the width of a horizontal one.
    int Length() const { return isVertical_ ? list_.GetHeight() : list_.GetWidth(); }

    const bool isVertical_ = GetParam().isVertical;
    UIScrollView& page_ = Add<UIScrollView>(root_, {0, 0, 200, 200});
    UIComponentContainer& content_ = Add<UIComponentContainer>(page_, {0, 0, 200, 200});
    UIComponent& header_ = Add(content_, {0, 0, 200, 200});
};
INSTANTIATE_TEST_SUITE_P(All, ListsInPages, LIST_FORMS);

TEST_P(ListsInPages, ContentFollowsFinger) {
    for (const int space : {0, 200, 70, 10}) {
        SCOPED_TRACE(space);
        ShowBelowHeader(space, 100);
        // With little or no free space the list has 100 pixels, so a part of it lies beyond the
        // page. With 200, it fills the page.
        EXPECT_EQ(Length(), std::max(space, 100));  // at least half the window
        list_.HandleScrollStart({});
        for (int i = 1; i <= 60; ++i) {
            // The first row in view after this step.
            const int row = 7 * i / (40 + line_);
            const int before = StartOf(row);
            list_.HandleScrollUpdate(DragUpdate(Forward(7 * i)));
            Frames(1);
            // Compares with the start before this step, so an error shows in the frame in which it
            // happens and does not add up over the drag.
            EXPECT_EQ(StartOf(row), before - 7) << i;
        }
        Release();
    }
}

TEST_P(ListsInPages, ScrollToItemBringsLastRowIntoView) {
    for (const int space : {200, 130}) {
        for (const size_t count : {5, 6, 100}) {
            SCOPED_TRACE(testing::Message() << count << " rows in " << space);
            ShowBelowHeader(space, count);
            list_.ScrollToItem(count - 1);
            RunUntilIdle();
            // The end of the row has to lie within the free part of the page. Being inside the
            // list is not enough where the list goes beyond the page.
            EXPECT_LE(StartOf(count - 1) + 40, space);
        }
    }
}

TEST_P(ListsInPages, ScrollingDoesNotChangeLength) {
    // The lengths go from 20 to 119 pixels in a mixed order. Row 3 has 20 + 111 % 100 = 31.
    rows_.lengthOf = [](int id) { return 20 + id * 37 % 100; };
    for (const int space : {200, 70, 10}) {
        for (size_t count = 1; count < 12; ++count) {
            SCOPED_TRACE(testing::Message() << count << " rows in " << space);
            ShowBelowHeader(space, count);
            const int length = Length();
            list_.HandleScrollStart({});
            for (int i = 1; i <= 60; ++i) {
                list_.HandleScrollUpdate(DragUpdate(Forward(15 * i)));
                Frames(1);
                // The list has loaded only some of its rows when it chooses its length. Rows that
                // come into view later have other lengths, and they must not make it longer or
                // shorter.
                ASSERT_EQ(Length(), length) << i;
            }
            Release();
        }
    }
}

TEST_P(ListsInPages, LengthFollowsWindowSize) {
    ShowBelowHeader(/*space=*/0, 100);
    // Where the page sets no limit, the list is half as long as the window.
    for (const int size : {120, 300, 200}) {
        SCOPED_TRACE(size);
        Window().Resize(size, size);
        RunUntilIdle();
        EXPECT_EQ(Length(), size / 2);
        // The positions are 1, 6 and 4 for the three sizes. The scroll loads other rows, which
        // gives the list a chance to choose its length anew.
        list_.ScrollToItem(size % 7);  // some row near the start
        RunUntilIdle();
        EXPECT_EQ(Length(), size / 2);
    }
}

TEST_P(ListsInPages, LengthIsAtLeastMinimum) {
    if (isVertical_) {
        list_.SetMinHeight(150);
    } else {
        list_.SetMinWidth(150);
    }
    for (const size_t count : {1, 100}) {
        ShowBelowHeader(100, count);
        // One row needs 40 pixels, and a long list would get 100 here. The minimum is above both,
        // so it decides in both cases.
        EXPECT_EQ(Length(), 150);
    }
}

/// A vertical list in a scroll view, which sets no limit for the height of the list.
class ListInScrollView : public ListContainer {
protected:
    ListInScrollView() {
        root_.RemoveComponent(&list_);
        // Replaces the fixed 200 pixels from the base class, so the list has to work out its
        // height from its rows.
        list_.SetHeight(MATCH_CONTENT);
        Add<UIScrollView>(root_, {0, 0, 200, 200}).AddComponent(&list_);
    }
};

TEST_F(ListInScrollView, HeightFollowsRowCount) {
    Show(2);
    EXPECT_EQ(list_.GetHeight(), 2 * ROW);
    rows_.ids = {2, 0, 1};
    list_.OnItemInserted(0);
    Frames(2);
    // The inserted row makes three of 40 pixels, so the list grows from 80 to 120 without a change
    // of its own settings.
    EXPECT_EQ(list_.GetHeight(), 3 * ROW);
}

TEST_F(ListInScrollView, ScrollToEndKeepsHeight) {
    Show(3);
    Show(12);  // the list grows while it is shown
    list_.OnChanged();
    Frames(2);
    const int height = list_.GetHeight();
    Drag(20, 30);
    // The drag of 600 pixels is longer than all 12 rows, which have 480. So the list is at its end
    // when its height is compared.
    EXPECT_EQ(list_.GetLastVisiblePosition(), 11);
    EXPECT_EQ(list_.GetHeight(), height);
}

TEST_F(ListInScrollView, TableIsAsHighAsAllItsLines) {
    Show(12);
    Drag(20, 30);  // to the end, which is further away than that of the table
    // The 12 rows are in six lines of two.
    auto& table = Make<UITableLayoutManager>();
    table.SetOrientation(UILayoutManager::HORIZONTAL);
    table.SetColumnCount(2);
    list_.SetLayoutManager(&table);
    Frames(2);
    // The lines are 240 pixels long, half as long as the rows were below each other. The old
    // scroll position lies beyond that, and the height must still count the lines from the first
    // one.
    EXPECT_EQ(list_.GetHeight(), 6 * ROW);
}

}  // namespace
}  // namespace KIVO::QOR
