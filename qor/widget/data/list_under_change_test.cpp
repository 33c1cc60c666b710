// The data of a list change while the user taps, holds, drags and flings. A listener always has to
// get the entry that was visible under the finger, with its position in the present data.
#include <algorithm>
#include <chrono>
#include <cmath>
#include <numeric>
#include <random>

#include "qor/animation/ui_component_transition.h"
#include "qor/editing/focus_walk.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/event/rotation_event.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/widget/data/ui_list_container.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

constexpr int NO_ENTRY = -1;

/// A provider whose entries are numbers. Each entry has a colour, by which the tests find it on the
/// screen. Like many hosts, the provider fills an old row anew instead of making another one.
struct Entries : UIBaseItemProvider {
    // Red and green stand for the lower eight bits of the entry, and blue for the others. No entry
    // is white or black, like the background and the lines between rows.
    static SkColor ColorOf(int entry) {
        return SkColorSetRGB(entry % 16 * 16, entry / 16 % 16 * 16, 100 + entry / 256);
    }
    static int EntryOf(SkColor color) {
        const int entry = static_cast<int>(SkColorGetR(color) / 16 + SkColorGetG(color) / 16 * 16 +
                                           (SkColorGetB(color) - 100) * 256);
        return SkColorGetB(color) >= 100 && ColorOf(entry) == color ? entry : NO_ENTRY;
    }

    size_t GetCount() const override { return all.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    size_t GetItemId(size_t position) const override {
        ++idRequests;
        return hasIds ? all.at(position) : position;
    }
    UIComponent* GetComponent(size_t position, UIComponent* old, UIComponentContainer*) override {
        UIComponent* row = old != nullptr && reusesRows ? old : &makeRow();
        paint(*row, ColorOf(all.at(position)));
        return row;
    }
    void OnItemMoved(size_t from, size_t to) override {
        const int entry = all.at(from);
        all.erase(all.begin() + from);
        all.insert(all.begin() + to, entry);
    }

    /// Returns NO_ENTRY if the entry was removed.
    int PositionOf(int entry) const {
        const auto found = std::ranges::find(all, entry);
        return found != all.end() ? static_cast<int>(found - all.begin()) : NO_ENTRY;
    }
    /// Inserts new entries, and reports this at once.
    void Insert(size_t at, size_t count = 1) {
        for (size_t i = 0; i < count; ++i) {
            all.insert(all.begin() + at, nextEntry++);
        }
        NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, at, count);
    }
    /// Removes entries, and reports this at once.
    void Remove(size_t at, size_t count = 1) {
        all.erase(all.begin() + at, all.begin() + at + count);
        NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, at, count);
    }

    bool hasIds = true;  // if false, the ids are the positions
    bool reusesRows = true;
    mutable int idRequests = 0;
    std::vector<int> all;  // the entries, in the order of the list
    int nextEntry = 0;
    std::function<UIComponent&()> makeRow;
    std::function<void(UIComponent&, SkColor)> paint;
};

/// A list of 200 x 200 pixels, whose rows are 40 pixels long. At first, entry 0 is at 0 to 40,
/// entry 1 at 40 to 80, and so on.
class ListUnderChange : public InputFixture {
protected:
    /// LINES draws lines between the rows. EXTRA keeps two more rows on each side of the view.
    enum Setting { SIDEWAYS = 1, RTL = 2, LINES = 4, EXTRA = 8, ANIMATED = 16 };

    /// Replaces the list by a new one. `settings` are bits of Setting.
    void Show(int settings = 0, int count = 60) {
        if (list_ != nullptr) {
            list_->SetProvider(nullptr);
            root_.RemoveComponent(list_);
        }
        entries_ = &Make<Entries>();
        entries_->makeRow = [this]() -> UIComponent& {
            UIComponent& row = Make<UIComponent>();
            row.SetWidth(40);
            row.SetHeight(40);
            return row;
        };
        entries_->paint = [this](UIComponent& row, SkColor color) { Paint(row, color); };
        entries_->all.resize(count);
        std::iota(entries_->all.begin(), entries_->all.end(), 0);
        entries_->nextEntry = count;
        list_ = &Add<UIListContainer>(root_, {0, 0, 200, 200});
        list_->SetLayoutManager(&Make<UIDirectionalLayoutManager>());
        list_->SetOrientation((settings & SIDEWAYS) != 0 ? UILayoutManager::HORIZONTAL
                                                         : UILayoutManager::VERTICAL);
        list_->SetLayoutDirection((settings & RTL) != 0 ? LAYOUT_DIRECTION_RTL
                                                        : LAYOUT_DIRECTION_LTR);
        list_->SetBoundarySwitch((settings & LINES) != 0);
        list_->SetExtraItemsNumber((settings & EXTRA) != 0 ? 2 : 0);
        if ((settings & ANIMATED) != 0) {
            list_->SetComponentTransition(&Make<UIComponentTransition>());
        }
        list_->SetOnItemClickCallback([this](auto*, auto*, int position, size_t) {
            clickedEntry_ = entries_->all.at(position);
            return true;
        });
        list_->SetProvider(entries_);
        Rest();
    }

    /// Shows a list in central scroll mode, with this entry in the centre.
    void ShowCentred(int entry) {
        Show();
        list_->SetCentralScrollMode(true);
        for (int row = 0; row < 5; ++row) {  // only a focusable row may rest in the centre
            list_->GetItemAt(row)->SetFocusable(UIComponent::FOCUSABLE);
        }
        list_->ScrollToItem(entry);
        RunFrames(200);
        ASSERT_EQ(GetEntryShownAt(100), entry);
    }

    void RunFrames(int count) {
        while (count-- > 0) {
            Tick();
            Draw();
        }
    }
    /// Waits until short scrolls and the animations of items have ended. A scroll to a distant row
    /// needs RunFrames(200).
    void Rest() { RunFrames(60); }

    /// Returns a point in the row that is `along` pixels from the start of the list.
    TouchPlayer::Point PointAt(int along) const {
        if (list_->IsVerticalScrollable()) {
            return {20, static_cast<float>(along)};
        }
        return {static_cast<float>(list_->IsLayoutRtl() ? 199 - along : along), 20};
    }
    /// Returns the entry that is visible at `along`, or NO_ENTRY at the border between two rows.
    int GetEntryShownAt(int along) {
        const auto entryAt = [this](int there) {
            const TouchPlayer::Point point = PointAt(std::clamp(there, 0, 199));
            return Entries::EntryOf(
                received.At(static_cast<int>(point.x), static_cast<int>(point.y)));
        };
        return entryAt(along - 1) == entryAt(along + 1) ? entryAt(along) : NO_ENTRY;
    }
    /// Returns the entry that the click callback gets, or NO_ENTRY if it is not called.
    int Tap(int along) {
        clickedEntry_ = NO_ENTRY;
        touch_.Tap(PointAt(along));
        return clickedEntry_;
    }
    int GetSelected() const {
        const size_t position = list_->GetItemCheckedPosition();
        return position != UIListContainer::NONE ? entries_->all.at(position) : NO_ENTRY;
    }
    /// Inserts entry 200 before all others. Before the next layout, the host reads the row of this
    /// entry, which is returned.
    UIComponent* InsertRowReadByHost() {
        entries_->all.insert(entries_->all.begin(), 200);
        entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
        UIComponent* row = list_->GetCachedComponentAt(0);
        Rest();
        return row;
    }
    /// A positive speed scrolls to later rows.
    void Fling(int speed) {
        const int signedSpeed =
            list_->IsLayoutRtl() && !list_->IsVerticalScrollable() ? speed : -speed;
        list_->HandleScrollStart({});
        list_->HandleScrollEnd(DragEnd({signedSpeed, signedSpeed}));
    }

    /// The indices in `changes_`.
    enum ChangeIndex {
        NO_CHANGE,
        INSERT_BEFORE,
        REMOVE_BEHIND,
        INSERT_IN_VIEW,
        ALL_CHANGED,
        RANGE_CHANGED,
        CHANGE_COUNT
    };
    /// Changes for a list of 500 entries. The first one does nothing, for comparison.
    const std::function<void()> changes_[CHANGE_COUNT] = {
        [] {},
        [this] { entries_->Insert(3, 2); },
        [this] { entries_->Remove(300); },
        [this] { entries_->Insert(list_->GetFirstVisiblePosition() + 2); },
        [this] { entries_->NotifyObservers(&UIDataSetObserver::OnChanged); },
        [this] { entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeChanged, 0, 400); },
    };
    Entries* entries_ = nullptr;
    UIListContainer* list_ = nullptr;
    int clickedEntry_ = NO_ENTRY;
};

TEST_F(ListUnderChange, TapDuringRemovalAnimationClicksVisibleRow) {
    Show(ANIMATED);
    EXPECT_EQ(Tap(60), 1);
    entries_->Remove(1);
    for (int frame = 0; frame < 50; ++frame) {
        RunFrames(1);
        // The middle of each of the five rows in view.
        for (const int along : {20, 60, 100, 140, 180}) {
            const int seen = GetEntryShownAt(along);
            const int expected = seen == 1 ? NO_ENTRY : seen;  // a removed row can't be clicked
            ASSERT_EQ(seen == NO_ENTRY ? NO_ENTRY : Tap(along), expected)
                << frame << " at " << along;
        }
    }
    EXPECT_EQ(GetEntryShownAt(60), 2);
}

TEST_F(ListUnderChange, RowsBelowRemovedRowGlideUpTogether) {
    Show(ANIMATED);
    entries_->Remove(1);
    RunFrames(1);
    EXPECT_EQ(GetEntryShownAt(100), 2) << "the animation starts at the old position";
    std::vector<int> tops;  // of entry 2, which glides from 80 to 40
    for (int frame = 0; frame < 50; ++frame) {
        RunFrames(1);
        int top = 0;
        while (top < 199 && GetEntryShownAt(top + 1) != 2) {
            ++top;
        }
        tops.push_back(top);
        for (int along = top + 20; along < 200; along += 40) {
            ASSERT_EQ(GetEntryShownAt(along), 2 + (along - top) / 40) << frame << " at " << along;
        }
    }
    EXPECT_TRUE(std::ranges::is_sorted(tops, std::greater()));
    EXPECT_GT(std::ranges::count_if(tops, [](int top) { return top > 45 && top < 75; }), 3)
        << "the row does not jump";
}

TEST_F(ListUnderChange, BoundaryLinesStayBetweenGlidingRows) {
    for (const int settings : {ANIMATED | LINES, ANIMATED | LINES | SIDEWAYS | RTL}) {
        const std::function<void()> changes[] = {
            [this] { entries_->Remove(1); },
            [this] { entries_->Insert(2); },
            [this] { entries_->Insert(0, 2); },
            [this] { entries_->Remove(0); },
        };
        Show(settings);
        for (const auto& change : changes) {
            change();
            int linePixels = 0;
            for (int frame = 0; frame < 50; ++frame) {
                RunFrames(1);
                // A line must not cross a row: 3 pixels before and after the line are different
                // rows.
                for (int along = 3; along < 195; ++along) {
                    const TouchPlayer::Point point = PointAt(along);
                    if (received.At(static_cast<int>(point.x), static_cast<int>(point.y)) ==
                        SK_ColorBLACK) {
                        ++linePixels;
                        const int before = GetEntryShownAt(along - 3);
                        ASSERT_TRUE(before == NO_ENTRY || before != GetEntryShownAt(along + 3))
                            << &change - changes << " " << frame << " at " << along;
                    }
                }
            }
            EXPECT_GT(linePixels, 300) << "the lines are visible";
        }
    }
}

TEST_F(ListUnderChange, TopmostGlidingRowGetsTheTouch) {
    for (const int settings : {ANIMATED | EXTRA, ANIMATED | SIDEWAYS | RTL}) {
        for (int frames = 9; frames < 20; ++frames) {
            Show(settings);
            touch_.Down(PointAt(60));
            // Row 1, under the finger, glides past the rows 2 and 3, while row 4 disappears.
            entries_->Remove(4);
            std::rotate(entries_->all.begin() + 1, entries_->all.begin() + 2,
                        entries_->all.begin() + 4);
            entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
            RunFrames(1);
            touch_.Up();
            EXPECT_EQ(clickedEntry_, 1);

            RunFrames(frames);  // until some point of the animation
            for (int along = 5; along < 200; along += 10) {
                const int seen = GetEntryShownAt(along);
                EXPECT_TRUE(seen == NO_ENTRY || Tap(along) == seen) << frames << " at " << along;
            }
        }
    }
}

TEST_F(ListUnderChange, ViewAndSelectionFollowTheirEntries) {
    for (const int settings : {0, SIDEWAYS | RTL | LINES, EXTRA | ANIMATED}) {
        for (const bool hasIds : {true, false}) {
            SCOPED_TRACE(testing::Message() << settings << " " << hasIds);
            Show(settings);
            entries_->hasIds = hasIds;
            // About ten rows are before the view now.
            list_->ScrollBy(list_->IsLayoutRtl() ? -430 : 430, 430);
            Rest();
            const int seen = GetEntryShownAt(100);
            ASSERT_EQ(Tap(100), seen);
            // All these changes are out of view. The last one is behind the view, the others are
            // before it.
            const std::function<void()> changes[] = {
                [&] { entries_->Insert(0); },
                [&] { entries_->Insert(list_->GetFirstVisiblePosition(), 30); },
                [&] { entries_->Remove(3, 5); },
                [&] {
                    entries_->Insert(2);
                    entries_->Remove(0);
                    entries_->Insert(5, 2);
                },
                [&] { entries_->Remove(list_->GetLastVisiblePosition() + 1, 3); },
            };
            for (const auto& change : changes) {
                change();
                EXPECT_EQ(GetSelected(), seen);
                Rest();
                EXPECT_EQ(GetEntryShownAt(100), seen) << &change - changes;
                EXPECT_EQ(GetSelected(), seen);
            }
            // The selection disappears only with its entry.
            entries_->Remove(entries_->PositionOf(seen));
            EXPECT_EQ(GetSelected(), NO_ENTRY);
        }
    }
}

TEST_F(ListUnderChange, SelectionFollowsChangesThatAreReportedLate) {
    for (const bool hasIds : {true, false}) {
        Show();
        entries_->hasIds = hasIds;
        ASSERT_EQ(Tap(100), 2);
        auto& all = entries_->all;
        // Two rows are removed before the first removal is reported.
        all.erase(all.begin(), all.begin() + 2);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 0, 1);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 0, 1);
        EXPECT_EQ(GetSelected(), 2);
        EXPECT_EQ(Tap(140), 3) << "until the next frame, the row is still there";
        Rest();
        EXPECT_EQ(GetSelected(), 3);
        EXPECT_EQ(GetEntryShownAt(60), 3);

        // Two rows are inserted before the first insertion is reported.
        all.insert(all.begin() + 1, {100, 101});
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, 1, 1);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, 1, 1);
        Rest();
        EXPECT_EQ(GetSelected(), 3);
    }
}

TEST_F(ListUnderChange, SelectionIgnoresReportThatOnlyMatchesTheCount) {
    for (const int selected : {1, 50}) {
        Show();
        ASSERT_TRUE(list_->SetItemChecked(selected, /*select=*/true));
        // The first report fits the new count, though other rows have changed too.
        auto& all = entries_->all;
        all.erase(all.begin() + 55);
        all.erase(all.begin() + 50);  // entry 50, which may be the selected one
        all.insert(all.begin() + 1, 100);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 55, 1);
        EXPECT_EQ(GetSelected(), selected == 50 ? NO_ENTRY : selected);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 50, 1);
        entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, 1, 1);
        EXPECT_EQ(GetSelected(), selected == 50 ? NO_ENTRY : selected);
    }
}

TEST_F(ListUnderChange, SelectionIsSearchedNearItsOldPosition) {
    Show(/*settings=*/0, /*count=*/50000);
    ASSERT_EQ(Tap(100), 2);
    entries_->idRequests = 0;
    entries_->all.insert(entries_->all.begin(), {60000, 60001, 60002});
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    RunFrames(1);
    EXPECT_EQ(GetSelected(), 2);
    EXPECT_LT(entries_->idRequests, 200) << "not all 50000 ids are read";
}

TEST_F(ListUnderChange, VisiblePositionsCountInPresentData) {
    for (const bool hasIds : {true, false}) {
        // The view begins at row 20. Of the 60 rows, only the first `left` remain.
        for (const int left : {22, 5, 0}) {
            Show();
            entries_->hasIds = hasIds;
            list_->ScrollToItem(20);
            RunFrames(200);
            entries_->all.resize(left);
            entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
            const size_t first = list_->GetFirstVisiblePosition();
            EXPECT_EQ(first, left > 20 ? 20 : UIListContainer::NONE) << left;
            EXPECT_EQ(list_->GetLastVisiblePosition(), left > 20 ? 21 : first) << left;
        }
    }
}

TEST_F(ListUnderChange, RowThatTheHostReadsShowsReportedData) {
    Show();
    UIComponent* row = InsertRowReadByHost();
    EXPECT_EQ(GetEntryShownAt(20), 200);
    EXPECT_EQ(list_->GetCachedComponentAt(0), row) << "the list keeps this component";
}

TEST_F(ListUnderChange, HostReadsNewRowWhileOldRowIsPressed) {
    Show();
    UIComponent* row = InsertRowReadByHost();
    touch_.Down(PointAt(20));
    entries_->all.insert(entries_->all.begin(), 201);
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    EXPECT_NE(list_->GetCachedComponentAt(0), row)
        << "the old row stays with its entry, which is under the finger";
    touch_.Up();
    EXPECT_EQ(clickedEntry_, 200);
}

TEST_F(ListUnderChange, TapBetweenMeasuringAndLayoutClicksVisibleRow) {
    Show();
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    const uint32_t spec = MeasureSpec::Make(200, MeasureSpec::EXACTLY);
    list_->Measure(spec, spec);
    EXPECT_EQ(Tap(60), 1);
}

TEST_F(ListUnderChange, CentreRowStaysCentredWhenFirstRowIsAddedOrRemoved) {
    for (const int centre : {0, 1, 2, 10}) {
        ShowCentred(centre);
        entries_->Insert(0);
        RunFrames(200);
        EXPECT_EQ(GetEntryShownAt(100), centre);
        entries_->Remove(0);
        RunFrames(200);
        EXPECT_EQ(GetEntryShownAt(100), centre);
    }
}

TEST_F(ListUnderChange, CentreRowStaysCentredWhenRowIsInsertedBeforeIt) {
    for (const int centre : {0, 1, 2, 10}) {
        ShowCentred(centre);
        entries_->Insert(entries_->PositionOf(centre));
        RunFrames(200);
        EXPECT_EQ(GetEntryShownAt(100), centre);
    }
}

TEST_F(ListUnderChange, ScrollToRowCentresItDespiteChanges) {
    for (const int centre : {0, 1, 2, 10}) {
        ShowCentred(centre);
        entries_->Insert(entries_->PositionOf(centre));
        RunFrames(200);
        // The scroll begins between two changes, without a layout.
        entries_->Remove(entries_->PositionOf(centre) - 1);
        list_->ScrollToItem(4);
        entries_->Insert(20);
        RunFrames(200);
        EXPECT_EQ(GetEntryShownAt(100), 4);
    }
}

TEST_F(ListUnderChange, CentreRowStaysCentredWhenInsertionsPushFirstVisibleRowOut) {
    for (const int start : {0, 10}) {  // from where the list scrolls to row 4
        ShowCentred(start);
        list_->ScrollToItem(4);
        RunFrames(200);
        for (int inserted = 0; inserted < 4; ++inserted) {
            entries_->Insert(entries_->PositionOf(4));
        }
        RunFrames(200);
        EXPECT_EQ(GetEntryShownAt(100), 4) << start;
    }
}

TEST_F(ListUnderChange, RowReachesCentreDespiteChangesDuringTheScroll) {
    const std::function<void()> changes[] = {
        [this] { entries_->Remove(0, 2); },
        [this] { entries_->Remove(0, 4); },
        [this] {
            entries_->Insert(2);
            RunFrames(17);  // the row is almost in the centre
            entries_->Insert(2);
        },
    };
    for (const auto& change : changes) {
        // The finger pulls a row out of the centre by so many pixels. The list then scrolls until a
        // row is in the centre again.
        for (const int pulled : {-15, 15, 25}) {
            SCOPED_TRACE(testing::Message() << &change - changes << " " << pulled);
            Show();
            list_->SetCentralScrollMode(true);
            for (int row = 0; row < 5; ++row) {  // only a focusable row may rest in the centre
                list_->GetItemAt(row)->SetFocusable(UIComponent::FOCUSABLE);
                list_->GetItemAt(row)->SetHeight(40 + row % 3 * 20);  // 40, 60 or 80
            }
            Rest();
            list_->ScrollToItem(2);
            Rest();
            list_->HandleScrollStart({});
            list_->HandleScrollUpdate(DragUpdate({0, pulled}));
            list_->HandleScrollEnd({});
            RunFrames(3);
            change();
            Rest();
            const UIComponent& row = *list_->GetCenterItemComponent();
            EXPECT_EQ(row.GetTop() + row.GetBottom(), 200) << "the middle of the row is at 100";
        }
    }
}

TEST_F(ListUnderChange, PulledListSpringsBackToFirstRemainingRow) {
    for (const int settings : {0, SIDEWAYS | EXTRA}) {
        for (const size_t removed : {1, 4}) {
            Show(settings);
            list_->SetReboundEffect(true);
            list_->HandleScrollStart({});
            list_->HandleScrollUpdate(DragUpdate({60, 60}));
            RunFrames(1);
            entries_->Remove(0, removed);
            list_->HandleScrollEnd({});
            Rest();
            EXPECT_EQ(GetEntryShownAt(20), removed) << settings;
        }
    }
}

TEST_F(ListUnderChange, PulledListSpringsBackWhileARowGrows) {
    Show();
    list_->SetReboundEffect(true);
    list_->HandleScrollStart({});
    list_->HandleScrollUpdate(DragUpdate({0, 60}));
    list_->HandleScrollEnd({});
    for (int height = 41; height < 75; ++height) {
        list_->GetItemAt(1)->SetHeight(height);
        RunFrames(1);
    }
    EXPECT_EQ(list_->GetItemAt(0)->GetTop(), 0);
}

TEST_F(ListUnderChange, FlingContinuesDuringChanges) {
    for (const int settings : {0, SIDEWAYS | RTL | LINES | ANIMATED}) {
        for (const bool isCentral : {false, true}) {
            std::vector<int> ends;
            for (const auto& change : changes_) {
                SCOPED_TRACE(testing::Message() << settings << isCentral << &change - changes_);
                Show(settings, /*count=*/500);
                list_->SetCentralScrollMode(isCentral);
                list_->ScrollToItem(100);
                RunFrames(200);
                Fling(2000);
                for (int frame = 0; frame < 10; ++frame) {
                    RunFrames(1);
                    change();
                    ASSERT_EQ(list_->GetScrollState(), UIComponent::ScrollState::SETTLING);
                }
                RunFrames(300);
                ends.push_back(GetEntryShownAt(100));
                EXPECT_GT(ends[0], 110) << "the fling leads far from row 100";
                EXPECT_NEAR(ends.back(), ends[0], 16) << "the changes hardly affect the distance";
            }
        }
    }
}

TEST_F(ListUnderChange, ScrollToRowArrivesDespiteSomeChanges) {
    for (const int settings : {0, SIDEWAYS | RTL | LINES | ANIMATED}) {
        for (const int from : {0, 200}) {
            for (const bool isCentral : {false, true}) {
                for (const auto& change : changes_) {
                    SCOPED_TRACE(testing::Message()
                                 << settings << isCentral << from << " " << &change - changes_);
                    Show(settings, /*count=*/500);
                    list_->SetCentralScrollMode(isCentral);
                    list_->ScrollToItem(from);
                    RunFrames(200);
                    list_->ScrollToItem(100);
                    for (int frame = 0; frame < 10; ++frame) {
                        RunFrames(1);
                        change();
                    }
                    RunFrames(300);
                    // In central mode, the row comes to the middle of the list, and otherwise to
                    // its start.
                    EXPECT_EQ(GetEntryShownAt(isCentral ? 100 : 20), 100);
                }
            }
        }
    }
}

TEST_F(ListUnderChange, ScrollToRowArrivesDespiteChangesInEachFrame) {
    for (const int settings : {0, SIDEWAYS | RTL | LINES | ANIMATED}) {
        for (const bool isCentral : {false, true}) {
            for (const ChangeIndex change : {INSERT_BEFORE, ALL_CHANGED, RANGE_CHANGED}) {
                SCOPED_TRACE(testing::Message() << settings << isCentral << " " << change);
                Show(settings, /*count=*/500);
                list_->SetCentralScrollMode(isCentral);
                list_->ScrollToItem(100);
                for (int frame = 0; frame < 60; ++frame) {
                    RunFrames(1);
                    changes_[change]();
                }
                // In central mode, the row comes to the middle of the list, and otherwise to its
                // start.
                EXPECT_EQ(GetEntryShownAt(isCentral ? 100 : 20), 100);
            }
        }
    }
}

TEST_F(ListUnderChange, ScrollToRemovedRowEndsAtTheLastRow) {
    for (const int settings : {0, SIDEWAYS | RTL}) {
        for (const int frames : {0, 5}) {
            Show(settings, 200);
            list_->ScrollToItem(100);
            RunFrames(frames);
            entries_->all.resize(20);
            entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
            RunFrames(200);
            EXPECT_EQ(GetEntryShownAt(180), 19) << settings << " " << frames;
        }
    }
}

TEST_F(ListUnderChange, AppendedRowsCanBeScrolledToImmediately) {
    const std::function<void()> scrolls[] = {
        [this] { list_->ScrollBy(list_->IsLayoutRtl() ? -400 : 400, 400); },
        [this] {
            list_->ScrollToPoint({1000, 1000});
        },
    };
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA}) {
        for (const auto& scroll : scrolls) {
            Show(settings, 20);
            list_->ScrollToItem(19);
            RunFrames(200);
            entries_->all.resize(40, 100);  // 20 more rows, each with the entry 100
            entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
            scroll();
            Rest();
            // The view began at row 15. Row 25 is 400 pixels further on, and 1000 from the start.
            EXPECT_EQ(list_->GetFirstVisiblePosition(), 25) << settings << &scroll - scrolls;
        }
    }
}

TEST_F(ListUnderChange, CommandsAfterOnChangedUseTheNewData) {
    Show();
    list_->ScrollToItem(25);
    RunFrames(200);
    entries_->all.resize(10);
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    EXPECT_TRUE(list_->SetItemChecked(9, /*select=*/true));
    list_->SetExtraItemsNumber(3);
    Rest();
    EXPECT_EQ(GetEntryShownAt(180), 9);
    EXPECT_EQ(GetSelected(), 9);
}

TEST_F(ListUnderChange, FirstRowComesIntoViewWhenOpened) {
    for (const int settings : {0, LINES | EXTRA, SIDEWAYS | EXTRA, SIDEWAYS | RTL | ANIMATED}) {
        SCOPED_TRACE(settings);
        Show(settings, 10);
        // Entry 0 is a banner, which is closed while its length is 0.
        UIComponent* banner = list_->GetCachedComponent(0);
        const auto open = [&](int length) {
            banner->SetWidth((settings & SIDEWAYS) != 0 ? length : 40);
            banner->SetHeight((settings & SIDEWAYS) != 0 ? 40 : length);
            Rest();
        };
        open(0);
        EXPECT_EQ(GetEntryShownAt(20), 1);
        // The closed banner keeps its component when data are appended.
        entries_->Insert(10, 5);
        Rest();
        EXPECT_EQ(list_->GetCachedComponent(0), banner);
        open(40);
        EXPECT_EQ(GetEntryShownAt(20), 0);
        EXPECT_EQ(GetEntryShownAt(65), 1);
        open(0);
        EXPECT_EQ(GetEntryShownAt(20), 1);
    }
}

TEST_F(ListUnderChange, DraggedRowStaysUnderTheFingerDuringChanges) {
    for (const int settings : {0, SIDEWAYS | RTL, LINES | ANIMATED}) {
        const std::function<void()> changes[] = {
            [&] { entries_->Insert(0, 3); },
            [&] { entries_->Insert(2, 400); },
            [&] { entries_->Remove(5, 2); },
            [&] { entries_->NotifyObservers(&UIDataSetObserver::OnChanged); },
        };
        for (const auto& change : changes) {
            SCOPED_TRACE(testing::Message() << settings << " " << &change - changes);
            Show(settings);
            touch_.Down(PointAt(150));
            Advance(std::chrono::milliseconds(600));  // a long press starts the drag
            touch_.Move(PointAt(120));
            RunFrames(1);
            const int dragged = GetEntryShownAt(120);
            ASSERT_EQ(dragged, 3);
            change();
            for (const int along : {120, 110, 90, 62}) {
                touch_.Move(PointAt(along));
                RunFrames(20);
                EXPECT_EQ(GetEntryShownAt(along), dragged) << along;
            }
            touch_.Up();
            Rest();
            // The row drops into the place where the finger was last.
            EXPECT_EQ(GetEntryShownAt(65), dragged);
            EXPECT_EQ(Tap(65), dragged);
        }
    }
}

TEST_F(ListUnderChange, RowBroughtToFrontStaysThereAfterOnChanged) {
    Show();
    UIComponent* row = list_->GetCachedComponent(1);
    row->SetTranslationY(20);  // now it overlaps row 2
    list_->BringChildToFront(row);
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    RunFrames(1);
    EXPECT_EQ(GetEntryShownAt(90), 1);
}

TEST_F(ListUnderChange, DroppedRowIsBelowTheNextRowAgain) {
    Show();
    UIComponent* row = list_->GetCachedComponent(1);
    // A long press and a drag move row 1 behind row 2.
    touch_.Down(PointAt(60));
    Advance(std::chrono::milliseconds(600));
    touch_.Move(PointAt(105));
    touch_.Up();
    Rest();
    ASSERT_EQ(entries_->all[2], 1);
    const int next = static_cast<int>(list_->GetCachedComponentPosition(row)) + 1;
    row->SetTranslationY(20);  // now it overlaps the next row
    RunFrames(1);
    EXPECT_EQ(GetEntryShownAt(next * 40 + 10), entries_->all[next]);
}

TEST_F(ListUnderChange, PressedRowKeepsItsEntryWhenReordered) {
    Show();
    touch_.Down(PointAt(60));
    std::ranges::reverse(entries_->all);
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    RunFrames(2);
    touch_.Up();
    EXPECT_EQ(clickedEntry_, 1);
    EXPECT_EQ(GetSelected(), 1);
    Rest();
    EXPECT_EQ(Tap(60), 58);  // the second of the reversed rows 59, 58, ...
}

TEST_F(ListUnderChange, SelectionStaysWithItsEntryDespiteUnreportedRemoval) {
    Show();
    std::ranges::reverse(entries_->all);
    entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    Rest();
    const int seen = GetEntryShownAt(100);
    ASSERT_EQ(Tap(100), seen);
    // The removal is not reported. The rows stay as they are, in descending order.
    entries_->all.erase(entries_->all.begin());
    EXPECT_EQ(Tap(140), seen - 1);
    EXPECT_EQ(Tap(100), seen);
    Rest();
    entries_->all.erase(entries_->all.begin());
    // The report of an earlier change, which comes late.
    entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, 4, 1);
    EXPECT_EQ(GetSelected(), seen);
    Rest();
    EXPECT_EQ(GetSelected(), seen);
    for (int row = 0; row < 5; ++row) {
        EXPECT_EQ(GetEntryShownAt(20 + 40 * row), entries_->all[row]);
    }
}

/// A row that contains a button or a text field, the part.
struct RowWithPart : UIComponentContainer {
    struct Part : UIComponent {
        bool isCurrentViewEditable() override { return isField; }
        bool isField = false;
    };

    RowWithPart() {
        part.SetWidth(30);
        part.SetHeight(30);
        part.SetFocusable(FOCUSABLE);
        AddComponent(&part);
    }

    Part part;
    int entry = NO_ENTRY;  // that the row was last filled with
};

/// Like ListUnderChange, with a RowWithPart for each entry. The list makes the rows focusable too,
/// so Tab leads to a row first, and then to its part. In touch mode, the parts can't take the
/// focus, so the tests of keys turn that mode off.
class ListWithParts : public ListUnderChange {
protected:
    void ShowParts(int settings = 0, bool areFields = false) {
        Show(settings, /*count=*/0);
        entries_->makeRow = [this, areFields]() -> UIComponent& {
            auto& row = Make<RowWithPart>();
            row.SetWidth(40);
            row.SetHeight(40);
            row.part.isField = areFields;
            row.part.SetOnClickCallback([this, &row](auto*) { clickedEntry_ = row.entry; });
            return row;
        };
        entries_->paint = [this](UIComponent& row, SkColor color) {
            Paint(row, color);
            static_cast<RowWithPart&>(row).entry = Entries::EntryOf(color);
        };
        Change([](auto& all) {
            all.resize(60);
            std::iota(all.begin(), all.end(), 0);
        });
        Rest();
    }
    /// Adds a component to the window that comes before the list in the order of Tab.
    void AddControlBefore() {
        auto& control = Make<UIComponent>();
        control.SetFocusable(UIComponent::FOCUSABLE);
        Place(root_, control, {180, 0, 20, 20});
        root_.BringChildToRear(&control);
    }
    UIComponent& PartOf(int entry) {
        return static_cast<RowWithPart*>(list_->GetCachedComponent(entries_->PositionOf(entry)))
            ->part;
    }
    /// Returns the entry of the row that has the focus or contains it, or NO_ENTRY if there is
    /// none.
    int GetFocused() {
        const auto* row = QorDynamicCast<UIComponentContainer>(list_->GetFocusedChild());
        return row != nullptr ? static_cast<const RowWithPart*>(row)->entry : NO_ENTRY;
    }
    /// Changes the data, and reports this with OnChanged.
    void Change(const std::function<void(std::vector<int>&)>& change) {
        change(entries_->all);
        entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
    }
    /// Removes entries. Reports this with OnChanged, or else as the removal of a range.
    void RemoveEntries(size_t from, bool usesOnChanged, size_t count = 1) {
        if (usesOnChanged) {
            Change([=](auto& all) { all.erase(all.begin() + from, all.begin() + from + count); });
        } else {
            entries_->Remove(from, count);
        }
    }
    /// Reports a change although the data stay the same, so that the list fills its rows anew.
    void FillRowsAnew() {
        Change([](auto&) {});
    }
    /// From now on, calls `adapt` for each row that the provider has filled.
    void AdaptFilledRows(const std::function<void(RowWithPart&)>& adapt) {
        entries_->paint = [fill = entries_->paint, adapt](UIComponent& row, SkColor color) {
            fill(row, color);
            adapt(static_cast<RowWithPart&>(row));
        };
    }
    void Press(int32_t key) {
        root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
        Rest();
    }
    void Enter(int action, uint64_t heldFor = 0) {
        root_.DispatchKeyEvent(KeyEvent::obtain(action, KeyCode::ENTER, heldFor));
    }
};

TEST_F(ListWithParts, TouchedButtonStaysWithItsEntry) {
    const auto insert = [this] { Change([](auto& all) { all.insert(all.begin(), {70, 71}); }); };
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        SCOPED_TRACE(settings);
        for (const bool insertsBeforePress : {false, true}) {
            ShowParts(settings);
            if (insertsBeforePress) {
                insert();
            }
            touch_.Down(PointAt(65));  // the button of the second row
            if (!insertsBeforePress) {
                insert();
            }
            RunFrames(2);
            touch_.Up();
            EXPECT_EQ(std::exchange(clickedEntry_, NO_ENTRY), 1) << insertsBeforePress;
        }
    }
}

TEST_F(ListWithParts, ButtonHeldByEnterStaysWithItsEntry) {
    Window().SetTouchMode(false);
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        ShowParts(settings);
        clickedEntry_ = NO_ENTRY;
        ASSERT_TRUE(PartOf(1).RequestFocus());
        Enter(KeyEvent::KEY_DOWN);
        Change([](auto& all) { all.erase(all.begin()); });
        RunFrames(2);
        Enter(KeyEvent::KEY_UP);
        EXPECT_EQ(clickedEntry_, 1) << settings;
    }
}

TEST_F(ListWithParts, RemovalOfTouchedRowCancelsClickAndDrag) {
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const bool usesOnChanged : {false, true}) {
            for (const int along : {65, 78}) {  // the button, and the row beside it
                for (const bool isDragged : {false, true}) {
                    SCOPED_TRACE(testing::Message()
                                 << settings << usesOnChanged << along << isDragged);
                    ShowParts(settings);
                    touch_.Down(PointAt(along));
                    // A long press starts the drag.
                    Advance(std::chrono::milliseconds(isDragged ? 600 : 0));
                    touch_.Move(PointAt(along + (isDragged ? 20 : 0)));
                    RunFrames(1);
                    RemoveEntries(1, usesOnChanged);
                    const std::vector<int> all = entries_->all;
                    RunFrames(2);
                    touch_.Move(PointAt(along + (isDragged ? 80 : 0)));
                    RunFrames(2);
                    touch_.Up();
                    Rest();
                    EXPECT_EQ(clickedEntry_, NO_ENTRY);
                    EXPECT_EQ(entries_->all, all) << "no row has been dropped elsewhere";
                    EXPECT_EQ(GetEntryShownAt(60), 2);
                    EXPECT_EQ(GetEntryShownAt(100), 3);
                }
            }
        }
    }
}

TEST_F(ListWithParts, HeldEnterDoesNotClickTheNextRowAfterRemoval) {
    Window().SetTouchMode(false);
    for (const bool usesOnChanged : {false, true}) {
        ShowParts();
        ASSERT_TRUE(PartOf(1).RequestFocus());
        Enter(KeyEvent::KEY_DOWN);
        RemoveEntries(1, usesOnChanged);
        RunFrames(2);
        EXPECT_EQ(GetFocused(), 2);
        Enter(KeyEvent::KEY_DOWN, /*heldFor=*/500);  // the held key repeats
        Enter(KeyEvent::KEY_UP);
        EXPECT_EQ(clickedEntry_, NO_ENTRY) << usesOnChanged;
    }
}

TEST_F(ListWithParts, FocusFollowsMovedRowAndPassesOnWhenRemoved) {
    Window().SetTouchMode(false);
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const bool usesOnChanged : {false, true}) {
            SCOPED_TRACE(testing::Message() << settings << usesOnChanged);
            const auto remove = [&](size_t from, size_t count = 1) {
                RemoveEntries(from, usesOnChanged, count);
                Rest();
            };
            ShowParts(settings);
            ASSERT_TRUE(PartOf(2).RequestFocus());
            // The row with the focus moves to the start.
            Change([](auto& all) { std::swap(all[0], all[2]); });
            Rest();
            EXPECT_EQ(GetFocused(), 2);
            EXPECT_EQ(GetEntryShownAt(20), 2);
            // When that row is removed, the next row gets the focus.
            remove(0);
            EXPECT_EQ(GetFocused(), 1);
            EXPECT_TRUE(PartOf(1).IsFocused());
            // All rows but the one with the focus are removed, and then this one too.
            remove(1, 58);
            EXPECT_EQ(GetFocused(), 1);
            remove(0);
            EXPECT_TRUE(list_->IsFocused() || GetFocused() == NO_ENTRY);
        }
    }
}

TEST_F(ListWithParts, RemovedRowBetweenNewRowsPassesFocusToAnOldRow) {
    Window().SetTouchMode(false);
    for (const bool hasIds : {false, true}) {
        ShowParts();
        entries_->hasIds = hasIds;
        ASSERT_TRUE(PartOf(2).RequestFocus());
        entries_->Insert(3);
        entries_->Insert(2);
        entries_->Remove(3);  // entry 2, whose neighbours have no components yet
        Rest();
        EXPECT_EQ(GetFocused(), 3) << hasIds;
    }
}

TEST_F(ListWithParts, FlingContinuesWhenFocusedRowIsRemoved) {
    Window().SetTouchMode(false);
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const int speed : {2000, -2000}) {
            SCOPED_TRACE(testing::Message() << settings << " " << speed);
            ShowParts(settings);
            list_->ScrollToItem(30);
            RunFrames(200);
            const int first = GetEntryShownAt(100);
            ASSERT_TRUE(PartOf(first).RequestFocus());
            Fling(speed);
            entries_->Remove(entries_->PositionOf(first));
            EXPECT_NE(GetFocused(), NO_ENTRY);
            RunFrames(200);
            EXPECT_GT(std::abs(GetEntryShownAt(100) - first), 5);
        }
    }
}

TEST_F(ListWithParts, TabEndsFling) {
    Window().SetTouchMode(false);
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const int speed : {2000, -2000}) {
            SCOPED_TRACE(testing::Message() << settings << " " << speed);
            ShowParts(settings);
            list_->ScrollToItem(30);
            RunFrames(200);
            Fling(speed);
            RunFrames(5);
            const int seen = GetEntryShownAt(100);
            ASSERT_TRUE(PartOf(seen).RequestFocus());
            Press(KeyCode::TAB);
            EXPECT_EQ(GetFocused(), seen + 1);
            EXPECT_NEAR(GetEntryShownAt(100), seen, 3);
        }
    }
}

TEST_F(ListWithParts, FocusFollowsItsEntryIntoAnotherComponent) {
    Window().SetTouchMode(false);
    const std::function<void(std::vector<int>&)> changes[] = {
        [](auto&) {},  // only fills the rows anew
        [](auto& all) { all.erase(all.begin()); },
        [](auto& all) { all.insert(all.begin(), 70); },
        [](auto& all) { std::swap(all[1], all[3]); },
    };
    for (const auto& change : changes) {
        ShowParts();
        entries_->reusesRows = false;
        ASSERT_TRUE(PartOf(3).RequestFocus());
        Change(change);
        Rest();
        EXPECT_EQ(GetFocused(), 3) << &change - changes;
    }
}

TEST_F(ListWithParts, TabStartsFromDisabledPart) {
    Window().SetTouchMode(false);
    AddControlBefore();
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const bool reusesRows : {true, false}) {
            SCOPED_TRACE(testing::Message() << settings << reusesRows);
            ShowParts(settings);
            entries_->reusesRows = reusesRows;
            AdaptFilledRows([](RowWithPart& row) { row.part.SetEnabled(row.entry != 1); });
            ASSERT_TRUE(PartOf(1).RequestFocus());
            FillRowsAnew();
            Rest();
            // If the entry gets another row, nothing has the focus: otherwise the next key might
            // act on a part that the user has not chosen.
            EXPECT_EQ(PartOf(1).IsFocused(), reusesRows);
            EXPECT_EQ(root_.HasFocus(), reusesRows);
            EXPECT_EQ(PartOf(1).FindNextFocus(UIComponent::FOCUS_PREVIOUS), PartOf(1).GetParent());
            Press(KeyCode::TAB);
            EXPECT_EQ(GetFocused(), 2);
        }
    }
}

TEST_F(ListWithParts, TabStartsInViewIfDisabledPartIsOutOfView) {
    Window().SetTouchMode(false);
    AddControlBefore();
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        for (const bool reusesRows : {true, false}) {
            SCOPED_TRACE(testing::Message() << settings << reusesRows);
            ShowParts(settings);
            entries_->reusesRows = reusesRows;
            // When another entry gets the row of the disabled part, the part is enabled again.
            AdaptFilledRows([](RowWithPart& row) { row.part.SetEnabled(true); });
            ASSERT_TRUE(PartOf(3).RequestFocus());
            PartOf(3).SetEnabled(false);
            list_->ScrollToItem(30);
            RunFrames(200);
            Press(KeyCode::TAB);
            EXPECT_EQ(GetFocused(), GetEntryShownAt(20));
        }
    }
}

TEST_F(ListWithParts, ArrowStartsFromDisabledPartAfterFurtherChanges) {
    Window().SetTouchMode(false);
    const std::function<void(std::vector<int>&)> changes[] = {
        [](auto&) {},  // only fills the rows anew
        [](auto& all) { all.insert(all.begin(), 70); },
        [](auto& all) { std::rotate(all.begin(), all.begin() + 2, all.begin() + 4); },
    };
    for (const auto& change : changes) {
        for (const bool reusesRows : {true, false}) {
            for (const bool enablesAgain : {false, true}) {
                SCOPED_TRACE(testing::Message() << &change - changes << reusesRows << enablesAgain);
                ShowParts();
                entries_->reusesRows = reusesRows;
                bool isEnabled = false;  // the part of entry 2
                AdaptFilledRows(
                    [&](RowWithPart& row) { row.part.SetEnabled(row.entry != 2 || isEnabled); });
                ASSERT_TRUE(PartOf(2).RequestFocus());
                FillRowsAnew();
                Rest();
                isEnabled = enablesAgain;
                Change(change);
                Rest();
                EXPECT_EQ(GetFocused(), reusesRows || enablesAgain ? 2 : NO_ENTRY);
                const int next = entries_->all.at(entries_->PositionOf(2) + 1);
                Press(KeyCode::DPAD_DOWN);
                EXPECT_EQ(GetFocused(), next);
            }
        }
    }
}

TEST_F(ListWithParts, ListKeepsFocusWhileTabSearchesAnEnabledRow) {
    Window().SetTouchMode(false);
    AddControlBefore();
    ShowParts();
    // The first enabled row is far out of view, so it takes some frames to reach it.
    AdaptFilledRows([](RowWithPart& row) { row.SetEnabled(row.entry > 30); });
    ASSERT_TRUE(PartOf(1).RequestFocus());
    FillRowsAnew();
    Rest();
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
    EXPECT_TRUE(list_->HasFocus());
    Rest();
    EXPECT_EQ(GetFocused(), 31);
}

TEST_F(ListWithParts, TabInVainKeepsFocusInListWhoseRowsAreReplaced) {
    Window().SetTouchMode(false);
    ShowParts();
    AdaptFilledRows([](RowWithPart& row) { row.SetEnabled(row.entry == 1); });
    FillRowsAnew();
    Rest();
    ASSERT_TRUE(PartOf(1).RequestFocus());
    entries_->reusesRows = false;
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
    FillRowsAnew();
    Rest();
    EXPECT_EQ(GetFocused(), 1);
}

TEST_F(ListWithParts, FurtherTabsDoNotEndTheSearchForAnEnabledRow) {
    Window().SetTouchMode(false);
    AddControlBefore();
    // The list itself can have the focus, or not.
    for (const unsigned mode : {0u, unsigned{UIComponent::FOCUSABLE}}) {
        ShowParts();
        list_->SetFocusable(mode);
        AdaptFilledRows([](RowWithPart& row) { row.SetEnabled(row.entry == 1 || row.entry > 35); });
        FillRowsAnew();
        Rest();
        ASSERT_TRUE(PartOf(1).RequestFocus());
        // The second Tab comes while the list still searches for the first one.
        for (int i = 0; i < 2; ++i) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        }
        Rest();
        EXPECT_EQ(GetFocused(), 36) << mode;
    }
}

TEST_F(ListWithParts, ArrowReachesNextRowDespiteImmediateChanges) {
    Window().SetTouchMode(false);
    // The last two changes add a row at the start.
    const std::function<void()> changes[] = {
        [&] { FillRowsAnew(); },
        [&] { Change([](auto& all) { all.insert(all.begin(), all.size()); }); },
        [&] { entries_->Insert(0); }};
    for (const auto& change : changes) {
        ShowParts();
        ASSERT_TRUE(PartOf(0).RequestFocus());
        for (int entry = 1; entry < 20; ++entry) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::DPAD_DOWN));
            change();
            Rest();
            ASSERT_EQ(GetFocused(), entry) << &change - changes;
        }
    }
}

TEST_F(ListWithParts, ArrowReachesNeighbourOfMovedOrRemovedRow) {
    Window().SetTouchMode(false);
    // One row more, or three rows less, at the start. Then two ways to remove row 20.
    const std::function<void()> changes[] = {
        [&] { Change([](auto& all) { all.insert(all.begin(), all.size()); }); },
        [&] { Change([](auto& all) { all.erase(all.begin(), all.begin() + 3); }); },
        [&] { Change([](auto& all) { std::erase(all, 20); }); }, [&] { entries_->Remove(20); }};
    for (const auto& change : changes) {
        for (const int step : {1, -1}) {
            SCOPED_TRACE(testing::Message() << &change - changes << ", " << step);
            ShowParts();
            const int32_t key = step > 0 ? KeyCode::DPAD_DOWN : KeyCode::DPAD_UP;
            ASSERT_TRUE(PartOf(0).RequestFocus());
            // Go to row 20: directly, or for step -1 past it to row 30 and back.
            for (int i = 0; i < (step > 0 ? 20 : 40); ++i) {
                Press(i < 30 ? KeyCode::DPAD_DOWN : KeyCode::DPAD_UP);
            }
            ASSERT_EQ(GetFocused(), 20);
            // The data change right after the key, before the list has scrolled.
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, key));
            change();
            Rest();
            EXPECT_EQ(GetFocused(), 20 + step);
        }
    }
}

TEST_F(ListWithParts, SearchFromFieldOutsideTheListLoadsNoRows) {
    struct : UIComponent {
        bool isCurrentViewEditable() override { return true; }
    } field;
    field.SetFocusable(UIComponent::FOCUSABLE);
    Place(root_, field, {180, 0, 20, 20});
    ShowParts();
    ASSERT_TRUE(field.RequestFocus());
    FindNextEditable(field, UIComponent::FOCUS_NEXT);
    Rest();
    EXPECT_EQ(GetEntryShownAt(5), 0) << "the list still shows its first row";
    root_.RemoveComponent(&field);
}

TEST_F(ListWithParts, SearchInVainLeavesListWhereItIs) {
    Window().SetTouchMode(false);
    AddControlBefore();
    ShowParts();
    AdaptFilledRows([](RowWithPart& row) { row.SetEnabled(row.entry == 22); });
    list_->ScrollToItem(20);
    FillRowsAnew();
    Rest();
    // Enter in the last field looks for another one, and Tab leads out of the list. Then new rows
    // come above, before the next frame.
    for (const bool isTab : {false, true}) {
        ASSERT_TRUE(PartOf(22).RequestFocus());
        if (isTab) {
            root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::TAB));
        } else {
            FindNextEditable(PartOf(22), UIComponent::FOCUS_NEXT);
        }
        for (int i = 0; i < 3; ++i) {
            entries_->Insert(0);
        }
        Rest();
        EXPECT_EQ(list_->HasFocus(), !isTab);
        EXPECT_EQ(GetEntryShownAt(5), 20) << isTab;
    }
}

TEST_F(ListWithParts, FieldFindsNextFieldBehindAButtonInUnloadedRows) {
    Window().SetTouchMode(false);
    for (const int settings : {0, SIDEWAYS | RTL}) {
        for (const auto side : {UIComponent::FOCUS_NEXT, UIComponent::FOCUS_PREVIOUS}) {
            ShowParts(settings);
            // Only every other row contains a field.
            AdaptFilledRows([](RowWithPart& row) { row.part.isField = row.entry % 2 == 0; });
            list_->ScrollToItem(20);
            FillRowsAnew();
            Rest();
            const int step = side == UIComponent::FOCUS_NEXT ? 2 : -2;
            int field = 22;
            ASSERT_TRUE(PartOf(field).RequestFocus());
            for (int i = 0; i < 6; ++i) {
                UIComponent* next = FindNextEditable(PartOf(field), side);
                field += step;
                ASSERT_EQ(next, &PartOf(field)) << settings << " " << side << " " << field;
                next->RequestFocus();
                Rest();
            }
        }
    }
}

TEST_F(ListWithParts, FocusListenerOfRemovedRowMayMoveTheFocus) {
    auto& other = Add<UIComponent>(root_, {180, 0, 20, 20});
    other.SetFocusable(UIComponent::FOCUSABLE);
    Window().SetTouchMode(false);
    ShowParts();
    PartOf(2).SetOnFocusChangedCallback(
        [&](auto*, bool focused) { return focused || other.RequestFocus(); });
    ASSERT_TRUE(PartOf(2).RequestFocus());
    entries_->Remove(2);
    Rest();
    EXPECT_TRUE(other.IsFocused());
}

TEST_F(ListWithParts, RemovalOfFocusedRowOutOfViewDoesNotScroll) {
    Window().SetTouchMode(false);
    ShowParts(EXTRA);
    ASSERT_TRUE(PartOf(2).RequestFocus());
    list_->ScrollBy(0, 170);  // row 2 leaves the view, but is kept as an extra row
    Rest();
    ASSERT_EQ(GetFocused(), 2);
    const int seen = GetEntryShownAt(5);
    entries_->Remove(2);
    Rest();
    EXPECT_EQ(GetEntryShownAt(5), seen);
    EXPECT_TRUE(list_->IsFocused());
}

TEST_F(ListWithParts, PartThatWasSetPressedStaysPressedOutOfView) {
    ShowParts();
    UIComponent& part = PartOf(1);
    part.SetPressed(true);
    list_->ScrollToItem(30);
    RunFrames(200);
    EXPECT_EQ(part.GetParent()->GetParent(), nullptr);  // its row has left the list
    EXPECT_TRUE(part.IsPressed());
}

TEST_F(ListWithParts, ScrollToFocusDoesNotJumpDuringInsertions) {
    for (const int settings : {0, SIDEWAYS | RTL | EXTRA, ANIMATED | LINES}) {
        Window().SetTouchMode(false);
        ShowParts(settings);
        const int lastButOne = GetEntryShownAt(140);  // of the five rows in view
        ASSERT_TRUE(PartOf(lastButOne).RequestFocus());
        // The focus moves on by two rows, so the list scrolls.
        PartOf(lastButOne).FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        RunFrames(1);
        PartOf(lastButOne + 1).FindRequestNextFocus(UIComponent::FOCUS_NEXT);
        RunFrames(4);
        const UIComponent& row = *PartOf(lastButOne).GetParent();
        const RectT<int> place = row.GetRect();
        // Rows are inserted behind the view.
        entries_->Insert(40);
        EXPECT_TRUE(row.GetRect() == place);
        for (int frame = 0; frame < 60; ++frame) {
            RunFrames(1);
            entries_->Insert(40);
        }
        const int focused = GetFocused();
        EXPECT_EQ(focused, lastButOne + 2);
        EXPECT_EQ(GetEntryShownAt(180), focused);
    }
}

TEST_F(ListWithParts, EditedRowCoversNoOtherWhenItLeavesTheView) {
    ShowParts(ANIMATED, /*areFields=*/true);
    PartOf(1).SetFocusableInTouchMode(true);
    ASSERT_TRUE(PartOf(1).RequestFocus());
    entries_->Remove(30);  // makes the next layout animate the rows that have moved
    // Without entry 30, position 50 holds entry 51, which now comes into view.
    Change([](auto& all) { std::swap(all[1], all[50]); });
    RunFrames(1);
    EXPECT_EQ(GetEntryShownAt(60), 51);
    EXPECT_EQ(Tap(60), 51);
}

TEST_F(ListWithParts, TypedRowKeepsFocusIfScrollListenerInsertsAnotherRow) {
    ShowParts(/*settings=*/0, /*areFields=*/true);
    entries_->hasIds = false;
    entries_->reusesRows = false;
    PartOf(2).SetFocusableInTouchMode(true);
    ASSERT_TRUE(PartOf(2).RequestFocus());
    // The layout after the insertion below also moves the rows. That calls this listener.
    list_->SetOnScrollChangeCallback([this](auto...) {
        list_->SetOnScrollChangeCallback(nullptr);
        entries_->Insert(0);
    });
    entries_->Insert(0);
    list_->HandleScrollStart({});
    list_->HandleScrollUpdate(DragUpdate({0, -10}));
    list_->HandleScrollEnd({});
    Rest();
    EXPECT_EQ(GetFocused(), 2) << "the next letters would go into another text";
}

TEST_F(ListWithParts, TypedRowLosesFocusIfAnotherMayBeAtItsPosition) {
    ShowParts(/*settings=*/0, /*areFields=*/true);
    entries_->hasIds = false;
    entries_->reusesRows = false;
    PartOf(2).SetFocusableInTouchMode(true);
    ASSERT_TRUE(PartOf(2).RequestFocus());
    Change([](auto& all) { all.insert(all.begin(), 77); });
    Rest();
    EXPECT_EQ(GetFocused(), NO_ENTRY) << "the next letters would go into another text";
}

/// A list of text fields in which the user has typed in entry 2, which is then removed.
class ListWithoutTypedRow : public ListWithParts, public testing::WithParamInterface<bool> {
protected:
    ListWithoutTypedRow() {
        const bool usesOnChanged = GetParam();
        ShowParts(/*settings=*/0, /*areFields=*/true);
        list_->SetFocusableInTouchMode(true);
        PartOf(2).SetFocusableInTouchMode(true);
        EXPECT_TRUE(PartOf(2).RequestFocus());
        RemoveEntries(2, usesOnChanged);
        Rest();
    }
    void TurnCrown(float turn) {
        root_.DispatchRotationEvent({turn, SourceDevice::ROTATION, /*deviceId=*/L"",
                                     /*inputDeviceId=*/0, /*occurredTime=*/0});
        Rest();
    }
};
INSTANTIATE_TEST_SUITE_P(BothReports, ListWithoutTypedRow, testing::Bool());

TEST_P(ListWithoutTypedRow, NoOtherRowHasFocus) {
    EXPECT_EQ(GetFocused(), NO_ENTRY);
}

TEST_P(ListWithoutTypedRow, CrownStillScrolls) {
    const int top = GetEntryShownAt(20);
    TurnCrown(-1);
    EXPECT_NE(GetEntryShownAt(20), top);
    TurnCrown(1);
    EXPECT_EQ(GetEntryShownAt(20), top);
}

TEST_P(ListWithoutTypedRow, TabLeadsToNextRowEvenAfterScroll) {
    TurnCrown(-1);
    TurnCrown(1);
    Window().SetTouchMode(false);
    Press(KeyCode::TAB);
    EXPECT_EQ(GetFocused(), 3);
}

/// Plays random changes, flings and taps. After each, checks which entry was clicked and which is
/// selected.
class ListUnderRandomChange : public ListUnderChange {
protected:
    /// Shows a new list. The bits of the seed are its settings.
    void Begin(unsigned seed) {
        Show(static_cast<int>(seed % 32));
        random_.seed(seed);
        selected_ = NO_ENTRY;
        isAtRest_ = true;
    }

    size_t Below(size_t end) { return random_() % std::max<size_t>(end, 1); }

    /// Returns a random position: one half of them are anywhere, and the others near the view.
    size_t ChoosePosition() {
        const size_t count = entries_->all.size();
        const size_t near = std::min(list_->GetFirstVisiblePosition(), count);
        return Below(2) == 0 ? Below(count)
                             : std::min(near + Below(7), std::max<size_t>(count, 1) - 1);
    }

    /// `action` is a number below 12. What has two numbers is done twice as often.
    void DoAction(int action, size_t at) {
        auto& all = entries_->all;
        switch (action) {
            case 0:
            case 1:
                return entries_->Insert(at, 1 + Below(3));
            case 2:
            case 3:
                if (all.size() > 10) {
                    entries_->Remove(at, std::min(1 + Below(3), all.size() - at));
                }
                return;
            case 4:
                std::ranges::shuffle(all, random_);
                return entries_->NotifyObservers(&UIDataSetObserver::OnChanged);
            case 5:
                return RemoveAndReportLater(at);
            case 6:  // an insertion that is reported twice
                entries_->Insert(at);
                return entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeInserted, at, 1);
            case 7:
                Fling(static_cast<int>(Below(6000)) - 3000);
                isAtRest_ = false;
                return;
            case 8: {
                const int frames = Below(2) == 0 ? 1 + Below(10) : 400;
                RunFrames(frames);
                isAtRest_ |= frames == 400;
                return;
            }
            case 9:
            case 10:
                return TapAndCheck(static_cast<int>(Below(200)));
            default:
                return ReportLate();
        }
    }

    void RemoveAndReportLater(size_t at) {
        if (entries_->all.size() > 10) {
            entries_->all.erase(entries_->all.begin() + at);
            lateReports_.push_back([this, at] {
                entries_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, at, 1);
            });
        }
    }
    void ReportLate() {
        for (const auto& report : std::exchange(lateReports_, {})) {
            report();
        }
    }

    /// Checks that a tap clicks the entry that is visible there.
    void TapAndCheck(int along) {
        const int seen = GetEntryShownAt(along);
        const int clicked = Tap(along);
        if (clicked != NO_ENTRY) {
            // Gliding rows may overlap. If the upper one was removed, the touch goes to the one
            // below.
            const bool exists = seen != NO_ENTRY && entries_->PositionOf(seen) != NO_ENTRY;
            EXPECT_TRUE(seen == clicked || !exists) << seen << " but " << clicked;
            selected_ = clicked;
        } else if (isAtRest_ && seen != NO_ENTRY) {
            EXPECT_EQ(entries_->PositionOf(seen), NO_ENTRY) << seen;
        }
        isAtRest_ = true;  // the touch has stopped the fling
    }

    /// Checks that the entry that was clicked last is selected, unless it was removed.
    void CheckSelection() {
        if (selected_ != NO_ENTRY && entries_->PositionOf(selected_) == NO_ENTRY) {
            selected_ = NO_ENTRY;
        }
        EXPECT_EQ(GetSelected(), selected_);
    }

    std::mt19937 random_;
    std::vector<std::function<void()>> lateReports_;
    int selected_ = NO_ENTRY;  // the entry that has to be selected
    bool isAtRest_ = true;     // false during a fling
};

TEST_F(ListUnderRandomChange, TapClicksAndSelectsVisibleRow) {
    for (unsigned seed = 0; seed < 96; ++seed) {
        Begin(seed);
        std::string steps;
        for (int step = 0; step < 60 && !HasFailure(); ++step) {
            const int action = static_cast<int>(Below(12));
            const size_t at = ChoosePosition();
            steps += std::to_string(action) + "@" + std::to_string(at) + " ";
            SCOPED_TRACE(testing::Message() << "seed " << seed << ": " << steps);
            DoAction(action, at);
            CheckSelection();
        }

        ReportLate();
        RunFrames(400);
        SCOPED_TRACE(testing::Message() << "seed " << seed << ": " << steps);
        for (int along = 0; along < 200; along += 5) {
            const int seen = GetEntryShownAt(along);
            EXPECT_EQ(seen == NO_ENTRY ? NO_ENTRY : Tap(along), seen);
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
