#include "qor/list/animation/ui_default_item_animation.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory>
#include <numbers>
#include <optional>
#include <random>
#include <string>
#include <utility>

#include "gmock/gmock.h"
#include "qor/component/drag_jni_listener.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using testing::HasSubstr;
using testing::Not;

/// Records the calls of its hooks: "start move 2", "end move 2", and for the two owners of a change
/// "end old 3" and "end new 3'". Records "all" when the finished listener is called.
struct Watched : UIDefaultItemAnimation, Notes {
    Watched() {
        SetFinishedListener(std::make_shared<OnItemAnimationFinishedCallbacks>(
            OnItemAnimationFinishedCallbacks{[this] { Note("all"); }}));
    }

    void OnRemoveStarting(UIComponentOwner& owner) override { NoteEvent("start remove ", owner); }
    void OnRemoveFinished(UIComponentOwner& owner) override { NoteEvent("end remove ", owner); }
    void OnAddStarting(UIComponentOwner& owner) override { NoteEvent("start add ", owner); }
    void OnAddFinished(UIComponentOwner& owner) override { NoteEvent("end add ", owner); }
    void OnMoveStarting(UIComponentOwner& owner) override { NoteEvent("start move ", owner); }
    void OnMoveFinished(UIComponentOwner& owner) override { NoteEvent("end move ", owner); }
    void OnChangeStarting(UIComponentOwner& owner, bool isOld) override {
        NoteEvent(isOld ? "start old " : "start new ", owner);
    }
    void OnChangeFinished(UIComponentOwner& owner, bool isOld) override {
        NoteEvent(isOld ? "end old " : "end new ", owner);
    }

    void NoteEvent(std::string what, UIComponentOwner& owner) {
        Note(what.append(ItemOwner::Of(owner).Name()));
        CallIfSet(onEvent, what);
    }

    std::function<void(const std::string&)> onEvent;
};

/// Returns the share of the distance that is covered after this share of the time.
float Eased(double time) {
    return static_cast<float>((1 - std::cos(std::clamp(time, 0.0, 1.0) * std::numbers::pi)) / 2);
}

constexpr int64_t PAYLOAD = 7;  // any number, so that a changed item keeps its owner

/// A list of 100 pixels with items of 20. ShownItems() describes them: "2'@40" is item 2, changed
/// once, at 40 pixels.
class DefaultItemAnimation : public ListFixture {
protected:
    DefaultItemAnimation() { list_.SetItemAnimation(watched_.get()); }

    /// Returns the alpha with which the component is drawn.
    static float Alpha(const UIComponent& view) { return view.GetLayerGroup().GetAlpha(); }
    /// Returns how far below its own position the component is drawn, in pixels.
    static int GetDrawnOffset(const UIComponent& view) {
        return view.GetContentPosition().y - view.GetTop();
    }

    /// Draws the frame that lays out the changes, which queues their animations. Drops the events
    /// of items that finish at once.
    void QueueAnimations() {
        Draw();
        watched_->TakeEvents();
    }
    /// Calls QueueAnimations, and draws the next frame, which starts the animations. They are at 0
    /// ms then.
    void StartAnimations() {
        QueueAnimations();
        Tick();
        Tick(std::chrono::milliseconds(0));
    }

    /// Queues the animations. With `start`, also starts them and advances them by 50 ms.
    void QueueOrStartAnimations(bool start) {
        if (start) {
            StartAnimations();
            AdvanceAnimators(50);
        } else {
            QueueAnimations();
        }
    }

    /// Shows the items 0 to 3. Then removes item 0, changes item 2 and inserts item 4 before
    /// item 3. The items 1 and 2 move up.
    void ChangeInEachWay() {
        Show(4);
        provider_.Remove(0);
        provider_.Change(1);
        provider_.Insert(2);
    }

    /// Removes item 1, which fades out below item 0. Returns its component.
    const UIComponent& RemoveItem1AndFadeOut() {
        const UIComponent& removed = View(1);
        const int top = removed.GetTop();
        provider_.Remove(1);
        StartAnimations();
        AdvanceAnimators(50);
        EXPECT_FALSE(HiddenItems().empty());
        EXPECT_EQ(removed.GetTop(), top);
        return removed;
    }

    /// Removes item 0 without reporting its position. Expects that the item `leaving` fades out at
    /// the top of the list because of that.
    void RemoveFirstItemAndFadeOut(int leaving) {
        provider_.items.erase(provider_.items.begin());
        provider_.NotifyDataChanged();
        StartAnimations();
        AdvanceAnimators(50);
        ASSERT_EQ(HiddenItems(), std::to_string(leaving) + "@0");
        ASSERT_LT(Alpha(View(leaving)), 1);
    }
    /// Draws a frame, and expects that the item does not fade out any longer.
    void ExpectShownAgain(int item) {
        Draw();
        EXPECT_EQ(HiddenItems().find(std::to_string(item) + "@"), std::string::npos);
        EXPECT_EQ(Alpha(View(item)), 1);
        RunUntilIdle();
        ExpectAllOver();
    }

    /// Expects that no animation is running or has left a trace.
    void ExpectAllOver() {
        EXPECT_FALSE(list_.IsListAnimating());
        EXPECT_LE(RunUntilIdle(), 2);  // a running animation would need more frames
        ExpectAtRest();
        ExpectRightData();
    }

    std::unique_ptr<Watched> watched_ = std::make_unique<Watched>();
};

TEST_F(DefaultItemAnimation, RemovedItemGetsNoTouchesWhileFadingOut) {
    Show(4);
    UIComponent& removed = View(1);
    removed.SetOnClickCallback([this](UIComponent* row) { Note(OwnerOf(*row).Name()); });

    // A finger goes down on the item before it is removed.
    touch_.Down({50, 30});
    provider_.Remove(1);
    StartAnimations();
    AdvanceAnimators(50);
    ASSERT_EQ(removed.GetParent(), &list_);  // still fading out

    // Neither the end of that touch nor a new tap clicks the item.
    touch_.Up();
    touch_.Tap({50, 30});
    EXPECT_EQ(TakeEvents(), "");
}

/// Gives each item a color, and has a tap on it note its id.
class TapDuringItemAnimation : public DefaultItemAnimation {
protected:
    TapDuringItemAnimation() {
        provider_.onBind = [this](ItemOwner& owner, int) {
            Paint(*owner.view, colors_.at(owner.item.id));
            owner.view->SetOnClickCallback(
                [](UIComponent* row) { Note(std::to_string(OwnerOf(*row).item.id)); });
        };
        Show(6);
    }

    /// Finds out by its color which item is seen at this height, and expects that a tap there
    /// reaches it. Does nothing while an item is fading there.
    void TapAt(int y) {
        const auto seen = std::ranges::find(colors_, received.At(50, y));
        if (seen == colors_.end()) {
            return;
        }
        const auto id = seen - colors_.begin();
        const bool isHidden = list_.GetChildManager()->IsHidden(View(id));
        touch_.Tap({50, static_cast<float>(y)});
        // A removed item can still be seen, but gets no tap.
        EXPECT_EQ(TakeEvents(), Owner(id).IsRemoved() ? "" : std::to_string(id));
        EXPECT_EQ(list_.FindChildViewUnder(50, y), isHidden ? nullptr : &View(id));
    }

    /// Starts the animations, and taps everywhere in the list every 50 ms.
    void TapUntilAnimationsEnd() {
        StartAnimations();
        for (int time = 0; time < 500; time += 50) {  // they end after 490 ms at the latest
            for (int y = 5; y < 100; y += 10) {
                SCOPED_TRACE(testing::Message() << "after " << time << " ms at " << y);
                TapAt(y);
            }
            AdvanceAnimators(50);
        }
        ExpectAllOver();
    }

    const std::vector<SkColor> colors_{SK_ColorRED,  SK_ColorGREEN,   SK_ColorBLUE,  SK_ColorCYAN,
                                       SK_ColorGRAY, SK_ColorMAGENTA, SK_ColorYELLOW};
};

TEST_F(TapDuringItemAnimation, ReachesTheVisibleItemAfterAMove) {
    provider_.Move(0, 4);
    TapUntilAnimationsEnd();
}

TEST_F(TapDuringItemAnimation, ReachesTheVisibleItemAfterAReplacement) {
    provider_.Remove(1);
    provider_.Insert(1);
    TapUntilAnimationsEnd();
}

TEST_F(TapDuringItemAnimation, ReachesTheVisibleItemAfterARemovalAndAChange) {
    provider_.Remove(0);
    provider_.Change(1);
    TapUntilAnimationsEnd();
}

TEST_F(DefaultItemAnimation, PlaysChangesInThreeStages) {
    Show(4);
    UIComponent& removed = View(0);
    UIComponent& oldComponent = View(2);
    provider_.Remove(0);
    provider_.Change(1);
    provider_.Insert(2);
    StartAnimations();

    EXPECT_EQ(ShownItems(), "1@0 2'@20 4@40 3@60");
    EXPECT_EQ(watched_->TakeEvents(),
              "start remove 0, start move 1, start old 2, start new 2', start add 4");

    // The stages: removals until 120 ms, moves and changes until 370 ms, additions until 490 ms.
    const std::map<int, std::string> endEvents = {
        {120, "end remove 0"}, {370, "end move 1, end old 2, end new 2'"}, {490, "end add 4, all"}};
    for (int time = 10; time <= 490; time += 10) {
        SCOPED_TRACE(time);
        EXPECT_TRUE(list_.IsListAnimating());
        Tick(std::chrono::milliseconds(10));
        const float secondStage = Eased((time - 120) / 250.0);
        // The end of an animation removes its effect, so a component that has faded out has an
        // alpha of 1 then. Offsets are whole pixels.
        EXPECT_NEAR(Alpha(removed), time < 120 ? 1 - Eased(time / 120.0) : 1, 0.001);
        EXPECT_NEAR(GetDrawnOffset(View(1)), 20 - 20 * secondStage, 0.501);
        EXPECT_NEAR(Alpha(oldComponent), time < 370 ? 1 - secondStage : 1, 0.001);
        EXPECT_NEAR(GetDrawnOffset(oldComponent), time < 370 ? -20 * secondStage : 0, 0.501);
        EXPECT_NEAR(Alpha(View(2)), secondStage, 0.001);
        EXPECT_NEAR(GetDrawnOffset(View(2)), 20 - 20 * secondStage, 0.501);
        EXPECT_NEAR(Alpha(View(4)), Eased((time - 370) / 120.0), 0.001);
        EXPECT_EQ(removed.GetParent() != nullptr, time < 120);
        EXPECT_EQ(oldComponent.GetParent() != nullptr, time < 370);
        EXPECT_EQ(watched_->TakeEvents(), endEvents.contains(time) ? endEvents.at(time) : "");
    }
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, AdditionsWaitOnlyForNonEmptyStages) {
    watched_->SetRemoveDuration(100);
    watched_->SetMoveDuration(200);
    watched_->SetChangeDuration(300);
    watched_->SetAddDuration(40);
    // Each change has the time in ms after which the addition begins.
    const std::pair<std::function<void()>, int> cases[] = {
        {[] {}, 0},
        {[&] { provider_.Remove(1); }, 100},
        {[&] { provider_.Move(0, 1); }, 200},
        {[&] { provider_.Change(0); }, 300},
        {[&] { provider_.Remove(0); }, 100 + 200},  // item 1 moves up after the removal
        {[&] { provider_.Remove(0), provider_.Change(0); }, 100 + 300},
    };
    for (const auto& [change, delay] : cases) {
        SCOPED_TRACE(delay);
        Show(2);
        change();
        provider_.Insert(provider_.GetItemCount());
        StartAnimations();

        // The addition of item 2 takes 40 ms, and is half done after 20.
        AdvanceAnimators(delay + 20);
        EXPECT_NEAR(Alpha(View(2)), 0.5, 0.001);
        AdvanceAnimators(20);
        ExpectAllOver();
    }
}

TEST_F(DefaultItemAnimation, FramesNeedNoBindMeasureOrLayout) {
    MakeHorizontal();
    provider_.onBind = [&](ItemOwner& owner, int) {
        Paint(*owner.view, owner.item.id == 0 ? SK_ColorBLACK : SK_ColorBLUE);
    };
    Show(2);
    provider_.Remove(0);
    StartAnimations();
    // Counts all binds, measures and layouts.
    const auto work = [&] {
        int sum = provider_.binds;
        for (const auto& owner : provider_.owners) {
            const auto& view = static_cast<ItemView&>(*owner->view);
            sum += view.measures + view.layouts;
        }
        return sum;
    };
    const int before = work();

    AdvanceAnimators(60);  // the black item is half faded
    EXPECT_NEAR(SkColorGetR(received.At(10, 50)), 128, 2);
    EXPECT_EQ(received.At(39, 50), SK_ColorBLUE);
    EXPECT_EQ(work(), before);
    AdvanceAnimators(60 + 125);  // the blue item is half way from 20 to 0, and 20 pixels long
    EXPECT_EQ(received.At(8, 50), SK_ColorWHITE);
    EXPECT_EQ(received.At(11, 50), SK_ColorBLUE);
    EXPECT_EQ(received.At(31, 50), SK_ColorWHITE);
    RunUntilIdle();
    EXPECT_EQ(received.At(0, 50), SK_ColorBLUE);
    EXPECT_EQ(work(), before);
}

TEST_F(DefaultItemAnimation, ItemsSlideInAndOutAtTheEdge) {
    Show(10);

    // The list shows the items 0 to 4. When one is removed, item 5 slides in.
    provider_.Remove(3);
    StartAnimations();
    EXPECT_EQ(watched_->TakeEvents(), "start remove 3, start move 4, start move 5");
    EXPECT_EQ(GetDrawnOffset(View(5)), 20);
    RunUntilIdle();

    // When another one is inserted, item 5 slides out again.
    provider_.Insert(4);
    StartAnimations();
    EXPECT_EQ(watched_->TakeEvents(), "start move 5, start add 10");
    EXPECT_EQ(HiddenItems(), "5@100");
    EXPECT_EQ(GetDrawnOffset(View(5)), -20);
    AdvanceAnimators(370);
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, ChangeWithPayloadIsNotAnimated) {
    provider_.SetHasUniqueIdentifier(true);
    Show(3);
    provider_.Change(0, /*count=*/1, PAYLOAD);
    Draw();
    EXPECT_EQ(HiddenItems(), "");  // the item has kept its owner
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, ItemsWithIdsMoveWhenTheyChangePlaces) {
    provider_.SetHasUniqueIdentifier(true);
    Show(3);

    // Items that change places keep their owners because of their ids.
    std::swap(provider_.items[1], provider_.items[2]);
    provider_.NotifyDataChanged();
    StartAnimations();
    EXPECT_EQ(watched_->TakeEvents(), "start move 1, start move 2");
    AdvanceAnimators(250);
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, ChangesWithPayloadsDoNotInterruptAnimations) {
    Show(10);
    provider_.Remove(1);
    provider_.Insert(2);
    StartAnimations();

    // Item 2 moves up by 20 pixels from 120 ms on. Then the new item 10 fades in from 370 ms on.
    for (int time = 10; time <= 490; time += 10) {
        SCOPED_TRACE(time);
        provider_.Change(0, /*count=*/4, PAYLOAD);
        Tick(std::chrono::milliseconds(10));
        EXPECT_NEAR(GetDrawnOffset(View(2)), 20 - 20 * Eased((time - 120) / 250.0), 0.501);
        EXPECT_NEAR(Alpha(View(10)), Eased((time - 370) / 120.0), 0.001);
    }
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, FadingItemScrollsWithTheList) {
    Show(20);
    const UIComponent& removed = RemoveItem1AndFadeOut();

    list_.ScrollBy(0, 7);
    Tick();
    EXPECT_EQ(View(0).GetTop(), -7);
    EXPECT_EQ(removed.GetTop(), -7 + 20);
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, FadingItemMovesWithAListPulledBeyondItsStart) {
    list_.SetReboundEffect(true);
    Show(20);
    touch_.Down({50, 30});
    for (const float y : {40.0f, 60.0f, 90.0f}) {
        touch_.Move({50, y});
        Draw();
    }
    ASSERT_LT(list_.GetOverscroll().y, -5);
    const UIComponent& removed = RemoveItem1AndFadeOut();
    const int top = View(0).GetTop();

    touch_.Move({50, 80});
    Tick();
    EXPECT_NE(View(0).GetTop(), top);
    EXPECT_EQ(removed.GetTop(), View(0).GetTop() + 20);
    touch_.Up();
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, SidewaysDragDoesNotInterruptAMove) {
    Show(4);
    int starts = 0;
    DragJniListener drag;
    drag.onDown = drag.onUpdate = drag.onEnd = [](UIComponent*, const DragInfo&) {};
    drag.onStart = [&](UIComponent*, const DragInfo&) { ++starts; };
    View(1).SetOnDragCallback(UIComponent::DragMode::HORIZONTAL, drag);
    provider_.Remove(0);
    StartAnimations();

    // Item 1 will move up by 20 pixels, but is still drawn where the finger goes down.
    touch_.Down({20, 30});
    for (const float x : {40, 60}) {
        touch_.Move({x, 30});
        Tick(std::chrono::milliseconds(0));
    }

    EXPECT_EQ(starts, 1);
    EXPECT_EQ(GetDrawnOffset(View(1)), 20);
    EXPECT_EQ(GetDrawnOffset(View(2)), 20);
}

TEST_F(DefaultItemAnimation, ItemsThatScrollIntoViewMoveWithTheirNeighbours) {
    const std::pair<const char*, std::function<void()>> CHANGES[] = {
        {"removed", [&] { provider_.Remove(11); }},
        {"inserted", [&] { provider_.Insert(11); }},
    };
    // How far the animations have come when the list begins to scroll.
    const std::pair<const char*, std::function<void()>> PROGRESS[] = {
        {"not yet queued", [] {}},
        {"queued", [&] { QueueOrStartAnimations(/*start=*/false); }},
        {"started", [&] { QueueOrStartAnimations(/*start=*/true); }},
    };
    for (const auto& [change, makeChange] : CHANGES) {
        for (const auto& [progress, reachProgress] : PROGRESS) {
            SCOPED_TRACE(testing::Message() << change << ", " << progress);
            Show(30);
            list_.ScrollToPosition(14);
            RunUntilIdle();  // the list shows the items 10 to 14
            makeChange();
            reachProgress();

            // The list scrolls in the first 12 frames.
            for (int frame = 0; frame < 60; ++frame) {
                list_.ScrollBy(0, frame < 12 ? 7 : 0);
                Tick();
                const std::vector<ItemOwner*> owners = OwnersIn(list_);
                // From the third one on, the items lie behind the change, and move together.
                for (size_t i = 3; i < owners.size(); ++i) {
                    ASSERT_EQ(GetDrawnOffset(*owners[i]->view),
                              GetDrawnOffset(*owners[i - 1]->view))
                        << ShownItems() << " in frame " << frame;
                }
                // The gap that the removed item 11 has left may still be visible above item 12.
                const UIComponent& first = *owners.front()->view;
                ASSERT_LE(first.GetTop() + GetDrawnOffset(first),
                          owners.front()->item.id == 12 ? 20 : 0)
                    << ShownItems() << " in frame " << frame;
                // Below the last item, the one that an insertion has pushed out may be visible.
                const UIComponent& last = *owners.back()->view;
                ASSERT_GE(last.GetBottom() + GetDrawnOffset(last), HiddenItems().empty() ? 100 : 80)
                    << ShownItems() << " in frame " << frame;
            }
            RunUntilIdle();
            ExpectAllOver();
        }
    }
}

TEST_F(DefaultItemAnimation, MovedItemContinuesFromItsVisiblePosition) {
    Show(3);
    provider_.Move(0, 2);
    StartAnimations();
    AdvanceAnimators(125);
    const int shownAt = GetDrawnOffset(View(0)) + 40;  // half way from 0 to 40
    EXPECT_EQ(shownAt, 20);

    // An insertion moves the target of item 0 to 60. At first, the item is still drawn at 20.
    provider_.Insert(0);
    Tick(std::chrono::milliseconds(0));
    EXPECT_EQ(ShownItems(), "3@0 1@20 2@40 0@60");
    EXPECT_EQ(GetDrawnOffset(View(0)) + 60, shownAt);
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, MovingItemFadesOutWhereItIsSeen) {
    Show(6);
    const UIComponent& moving = View(3);
    provider_.Remove(1);
    StartAnimations();
    AdvanceAnimators(60);  // item 1 is half faded, and item 3 still waits to move up from 60
    provider_.Remove(2);
    StartAnimations();
    for (const float alpha : {1.0f, 0.5f}) {
        EXPECT_NEAR(Alpha(moving), alpha, 0.001);
        EXPECT_EQ(moving.GetTop() + GetDrawnOffset(moving), 60);
        AdvanceAnimators(60);
    }
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, ItemRemovedBeforeItFadesInIsNeverSeen) {
    Show(4);
    provider_.Insert(1);
    StartAnimations();
    const UIComponent& added = View(4);
    provider_.Remove(1);
    StartAnimations();
    EXPECT_EQ(Alpha(added), 0);
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, LeavingItemReturnsInItsOwnComponent) {
    // The list keeps the component of an item in which the user types, as in this text field.
    struct Field : ItemView {
        Field() { SetFocusable(FOCUSABLE); }
        bool isCurrentViewEditable() override { return true; }
    };
    provider_.makeView = [](int) { return std::make_unique<Field>(); };
    provider_.SetHasUniqueIdentifier(true);
    Show(9);
    list_.ScrollBy(0, 20);
    Draw();
    UIComponent& field = View(1);
    EXPECT_TRUE(field.RequestFocus());

    // Item 0 is removed and the list jumps, so that the field in item 1 leaves the view.
    provider_.items.erase(provider_.items.begin());
    provider_.NotifyDataChanged();
    list_.ScrollToPosition(5);
    StartAnimations();
    AdvanceAnimators(50);
    EXPECT_EQ(HiddenItems(), "1@0");

    // While the field fades out, another item is removed, and the list jumps back.
    provider_.items.erase(provider_.items.begin() + 5);
    provider_.NotifyDataChanged();
    list_.ScrollToPosition(0);
    Draw();
    EXPECT_EQ(&View(1), &field);
    RunUntilIdle();
    EXPECT_EQ(list_.FindFocus(), &field);
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, FadingItemIsShownAgainWhenListScrollsBack) {
    provider_.SetHasUniqueIdentifier(true);
    const std::pair<const char*, std::function<void()>> WAYS_BACK[] = {
        {"scroll", [&] { list_.ScrollBy(0, -20); }},
        {"jump", [&] { list_.ScrollToPosition(0); }},
    };
    for (const auto& [name, scrollBack] : WAYS_BACK) {
        SCOPED_TRACE(name);
        Show(9);
        list_.ScrollToPosition(0);
        list_.ScrollBy(0, 20);
        Draw();
        // The list now begins at position 1, and stays there. When item 0 is removed, item 1 gets
        // position 0, and so leaves the view.
        RemoveFirstItemAndFadeOut(/*leaving=*/1);
        scrollBack();
        ExpectShownAgain(1);
    }
}

TEST_F(DefaultItemAnimation, RemovedItemIsShownAgainWhenInsertedWhileFadingOut) {
    provider_.SetHasUniqueIdentifier(true);
    Show(9);
    const ListItem first = provider_.items.front();
    RemoveFirstItemAndFadeOut(/*leaving=*/0);
    provider_.items.insert(provider_.items.begin(), first);
    provider_.NotifyItemRangeInserted(0, 1);
    list_.ScrollToPosition(0);
    ExpectShownAgain(0);
}

TEST_F(DefaultItemAnimation, ChangedItemContinuesFromItsVisiblePosition) {
    Show(2);
    UIComponent& oldComponent = View(0);
    provider_.Move(0, 1);
    StartAnimations();
    AdvanceAnimators(100);
    const int offset = GetDrawnOffset(oldComponent);

    // The change gives item 0 a second component, which begins at the same place, but unseen.
    provider_.Change(1);
    Tick(std::chrono::milliseconds(0));
    EXPECT_EQ(GetDrawnOffset(oldComponent), offset);
    EXPECT_EQ(GetDrawnOffset(View(0)), offset);
    EXPECT_NEAR(Alpha(View(0)), 0, 0.001);
    RunUntilIdle();
    ExpectAllOver();
}

// Ending. -----------------------------------------------------------------------------------------

TEST_F(DefaultItemAnimation, EndAnimationEndsSingleItemsAndReportsTheLast) {
    for (const bool started : {false, true}) {
        SCOPED_TRACE(started);
        ChangeInEachWay();
        QueueOrStartAnimations(started);
        watched_->TakeEvents();
        // The hidden children are the removed item 0 and the old component of item 2.
        const std::vector<ItemOwner*> hidden = OwnersIn(list_, /*hidden=*/true);
        ItemOwner* oldOwner = hidden.at(0)->item.id == 2 ? hidden.at(0) : hidden.at(1);

        // Item 3 is not animated, and the second call for item 1 does nothing.
        for (ItemOwner* owner : {&Owner(3), &Owner(4), oldOwner, &Owner(0), &Owner(1), &Owner(1)}) {
            watched_->EndAnimation(*owner);
        }
        EXPECT_EQ(watched_->TakeEvents(), "end add 4, end old 2, end remove 0, end move 1");
        EXPECT_TRUE(watched_->IsRunning());

        // The new owner of item 2 is the last. Again, the second call does nothing.
        watched_->EndAnimation(Owner(2));
        watched_->EndAnimation(Owner(2));
        ExpectAllOver();
        EXPECT_EQ(watched_->TakeEvents(), "end new 2', all");
    }
}

TEST_F(DefaultItemAnimation, EndAnimationsWithoutAnimationsCallsNothing) {
    watched_->EndAnimations();
    EXPECT_EQ(watched_->TakeEvents(), "");
}

TEST_F(DefaultItemAnimation, EndAnimationsCallsNoFinishedListenerForQueuedAnimations) {
    ChangeInEachWay();
    QueueAnimations();
    watched_->EndAnimations();
    ExpectAllOver();
    EXPECT_EQ(watched_->TakeEvents(), "end move 1, end remove 0, end add 4, end old 2, end new 2'");
}

TEST_F(DefaultItemAnimation, EndAnimationsCallsFinishedListenerForStartedAnimations) {
    ChangeInEachWay();
    StartAnimations();
    AdvanceAnimators(50);
    watched_->TakeEvents();
    watched_->EndAnimations();
    ExpectAllOver();
    EXPECT_EQ(watched_->TakeEvents(),
              "end remove 0, end move 1, end add 4, end old 2, end new 2', all");
}

TEST_F(DefaultItemAnimation, ScrollingAnItemAwayEndsItsAnimation) {
    Show(50);
    provider_.Move(1, 2);
    StartAnimations();
    AdvanceAnimators(100);
    watched_->TakeEvents();

    // Item 2 is on its way from 40 to 20, and item 1 from 20 to 40.
    list_.ScrollBy(0, 55);
    EXPECT_EQ(watched_->TakeEvents(), "end move 2");
    list_.ScrollBy(0, 15);
    EXPECT_EQ(watched_->TakeEvents(), "end move 1, all");
    RunUntilIdle();
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, MoveAfterAnInterruptedRemovalDoesNotFade) {
    Show(2);
    Owner(0).SetIsRecyclable(false);  // as the list does before each animation
    watched_->AnimateRemove(Owner(0));
    watched_->RunPendingAnimations();
    AdvanceAnimators(60);  // half of the removal
    ASSERT_NEAR(Alpha(View(0)), 0.5, 0.01);

    provider_.Move(0, 1);
    StartAnimations();
    AdvanceAnimators(200);
    EXPECT_NE(GetDrawnOffset(View(0)), 0);
    EXPECT_EQ(Alpha(View(0)), 1);
    AdvanceAnimators(50);
    ExpectAllOver();
}

TEST_F(DefaultItemAnimation, NewComponentAtReusedAddressGetsItsOwnAnimator) {
    UIDefaultItemAnimation plain;
    std::optional<UIComponent> component(std::in_place);
    plain.AddComponent(*component);
    component.emplace();  // destroys the component, and creates another one at the same address
    Place(root_, *component, {0, 0, 10, 10});
    plain.AddComponent(*component);

    UIComponentOwner owner(*component);
    EXPECT_THAT(CaptureLog([&] { plain.AnimateAdd(owner); }), Not(HasSubstr("can not find")));
    plain.RunPendingAnimations();
    AdvanceAnimators(60);  // half of the addition
    EXPECT_NEAR(Alpha(*component), 0.5, 0.001);
}

TEST_F(DefaultItemAnimation, ItemsOlderThanTheAnimationAreLoggedAndAnimated) {
    list_.SetItemAnimation(nullptr);
    Show(1);
    list_.SetItemAnimation(watched_.get());
    const auto moveDown = [&] {
        provider_.Insert(0);
        StartAnimations();
        EXPECT_EQ(GetDrawnOffset(View(0)), -20);
        RunUntilIdle();
    };
    const char* line = "UIDefaultItemAnimation:ResetAnimation can not find animator";
    EXPECT_THAT(CaptureLog(moveDown), HasSubstr(line));
    // The first move has created the animator.
    EXPECT_THAT(CaptureLog(moveDown), Not(HasSubstr(line)));
}

TEST_F(DefaultItemAnimation, ItemsOutsideASceneFinishAtOnce) {
    ItemOwner owner;  // never bound, so the id of its item is -1
    watched_->AddComponent(*owner.view);
    watched_->AnimateAdd(owner);
    watched_->RunPendingAnimations();

    EXPECT_EQ(watched_->TakeEvents(), "end add -1, all");
    EXPECT_EQ(Alpha(*owner.view), 1);
}

TEST_F(DefaultItemAnimation, HooksMayEndAllAnimations) {
    for (const char* trigger : {"start remove 0", "start old 2", "end remove 0", "end add 4"}) {
        SCOPED_TRACE(trigger);
        watched_->onEvent = [&](const std::string& event) {
            if (event == trigger) {
                watched_->EndAnimations();
            }
        };
        ChangeInEachWay();
        QueueAnimations();
        RunUntilIdle();

        // Each end is reported exactly once.
        const std::string events = watched_->TakeEvents();
        for (const char* end :
             {"end remove 0", "end move 1", "end old 2", "end new 2'", "end add 4", "all"}) {
            EXPECT_THAT(events, HasSubstr(end));
            EXPECT_EQ(events.find(end), events.rfind(end)) << events;
        }
        ExpectAllOver();
    }
}

// Lifetimes. --------------------------------------------------------------------------------------

TEST_F(DefaultItemAnimation, DestructorEndsAllItemsWithoutReport) {
    for (const bool started : {false, true}) {
        ChangeInEachWay();
        QueueOrStartAnimations(started);
        watched_->SetFinishedListener(std::make_shared<OnItemAnimationFinishedCallbacks>(
            OnItemAnimationFinishedCallbacks{EventRecorder("all")}));

        watched_.reset();
        ExpectAllOver();
        EXPECT_EQ(TakeEvents(), "");
        provider_.Insert(0);  // the child manager no longer calls the destroyed animation
        Draw();

        watched_ = std::make_unique<Watched>();
        list_.SetItemAnimation(watched_.get());
    }
}

TEST_F(DefaultItemAnimation, EndsWhenTheListIsDetached) {
    ChangeInEachWay();
    StartAnimations();
    AdvanceAnimators(50);

    root_.RemoveComponent(&list_);
    ExpectAllOver();
    EXPECT_EQ(watched_->TakeEvents(/*prefix=*/"all"), "all");
}

TEST_F(DefaultItemAnimation, EndsWhenTheListIsDestroyed) {
    // A list that the test can destroy gets the parts of `list_`.
    root_.RemoveComponent(&list_);
    list_.SetItemAnimation(nullptr);
    list_.SetListLayoutManager(nullptr);
    provider_.Fill(4);
    auto& list = AddHostOwned<UIListComponent>({0, 0, 100, 100});
    list->SetListCachedPool(&pool_);
    list->SetListLayoutManager(&manager_);
    list->SetItemAnimation(watched_.get());
    list->SetProvider(&provider_);
    Draw();
    provider_.Remove(0);
    StartAnimations();
    AdvanceAnimators(50);
    ASSERT_TRUE(watched_->IsRunning());

    list.reset();
    RunTasks();
    EXPECT_FALSE(watched_->IsRunning());
    ExpectAtRest();
}

TEST_F(DefaultItemAnimation, ChangesOutsideTheWindowShowWhenTheListReturns) {
    // What the application may do while the list is outside the window.
    const std::function<void()> CALLS[] = {
        [] {},
        [this] { list_.ScrollBy(0, 1); },
        [this] { list_.ConsumePendingUpdateOperations(); },
    };
    // With a fixed size, the list can apply changes without a layout of its parents.
    for (const bool fixedSize : {false, true}) {
        for (const auto& call : CALLS) {
            list_.SetIsFixedSize(fixedSize);
            Show(10);
            root_.RemoveComponent(&list_);
            provider_.Insert(1);  // item 10
            provider_.Remove(3);  // item 2
            provider_.Change(4);
            call();
            RunUntilIdle();

            root_.AddComponent(&list_);
            RunUntilIdle();
            ExpectAllOver();
            EXPECT_NE(FindOwner(10), nullptr);
            EXPECT_EQ(FindOwner(2), nullptr);
        }
    }
}

TEST_F(DefaultItemAnimation, RemovalOutsideTheWindowIsNotAnimated) {
    provider_.SetHasUniqueIdentifier(true);
    for (const bool withoutPosition : {false, true}) {
        SCOPED_TRACE(withoutPosition);
        Show(10);
        const size_t shown = list_.GetChildCount();
        root_.RemoveComponent(&list_);
        if (withoutPosition) {
            provider_.items.erase(provider_.items.begin());
            provider_.NotifyDataChanged();
        } else {
            provider_.Remove(0);
        }

        root_.AddComponent(&list_);
        Draw();
        EXPECT_FALSE(watched_->IsRunning());
        EXPECT_EQ(list_.GetChildCount(), shown);
        RunUntilIdle();
    }
}

TEST_F(DefaultItemAnimation, RowsKeepTheirOwnAlpha) {
    constexpr float ALPHA = 0.4f;
    provider_.onBind = [](ItemOwner& owner, int) { owner.view->SetAlpha(ALPHA); };
    for (const bool started : {false, true}) {
        ChangeInEachWay();
        if (started) {
            StartAnimations();
            AdvanceAnimators(50);
            provider_.Change(0);  // while the animations run
        } else {
            QueueAnimations();
            watched_->EndAnimations();
        }
        RunUntilIdle();

        for (const auto& owner : provider_.owners) {
            EXPECT_EQ(Alpha(*owner->view), ALPHA) << owner->Name();
        }
    }
}

TEST_F(DefaultItemAnimation, RowEndsWithTheLastSetAlphaAndTranslation) {
    float alpha = 1;
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetAlpha(alpha);
        owner.view->SetTranslationX(10 * alpha);
    };
    Show(3);

    // Each change interrupts the animation of the one before.
    for (const float next : {0.35f, 1.0f, 0.5f, 1.0f, 1.0f}) {
        alpha = next;
        provider_.Change(1);
        StartAnimations();
        AdvanceAnimators(100);
        EXPECT_EQ(View(1).GetAlpha(), next);
    }
    RunUntilIdle();

    EXPECT_EQ(Alpha(View(1)), 1);
    EXPECT_EQ(View(1).GetContentPosition(), Vector2(10, 20));
}

TEST_F(DefaultItemAnimation, ChangingRowStaysInPlaceWhileTheListSpringsBack) {
    list_.SetReboundEffect(true);
    for (const bool fixedSize : {false, true}) {
        list_.SetIsFixedSize(fixedSize);
        Show(20);

        // Pull the list beyond its start, and let it spring back.
        touch_.Down({50, 10});
        for (const float y : {30.0f, 60.0f, 90.0f, 150.0f, 190.0f}) {
            touch_.Move({50, y});
            Draw();
        }
        ASSERT_LT(list_.GetOverscroll().y, -20);
        touch_.Up();

        for (int frame = 0; frame < 60; ++frame) {
            if (frame % 4 == 0) {
                provider_.Change(1);
            }
            Tick();
            // All rows, also the old component of item 1, are drawn one below the other.
            list_.ForEachChild([&](const UIComponent& row) {
                ASSERT_EQ(row.GetContentPosition().y, View(0).GetTop() + 20 * OwnerOf(row).item.id)
                    << OwnerOf(row).Name() << " in frame " << frame;
            });
        }
        RunUntilIdle();
        ExpectAllOver();
    }
}

TEST_F(DefaultItemAnimation, OwnersMayBeDestroyedAtAnyTime) {
    for (const bool started : {false, true}) {
        SCOPED_TRACE(started);
        ChangeInEachWay();
        QueueOrStartAnimations(started);

        provider_.owners.clear();
        RunUntilIdle();
        EXPECT_EQ(watched_->TakeEvents(/*prefix=*/"all"), "all");
        EXPECT_FALSE(watched_->IsRunning());

        pool_.Clear();  // drops the links to the destroyed owners
    }
}

TEST_F(DefaultItemAnimation, RandomChangesAndScrollsComeToRest) {
    provider_.recordsCalls = false;
    std::mt19937 random(1);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    Show(30);
    for (int round = 0; round < 40 && !HasFailure(); ++round) {
        SCOPED_TRACE(round);
        list_.SetIsFixedSize(round % 2 == 1);
        for (int step = 0; step < 25; ++step) {
            // The position of a shown item, or of one just behind them.
            const int near = std::min(OwnersIn(list_).at(0)->GetPosition() + 1 + below(6),
                                      provider_.GetItemCount() - 1);
            switch (below(7)) {
                case 0:
                    provider_.Insert(near);
                    break;
                case 1:
                    provider_.GetItemCount() > 20 ? provider_.Remove(near) : provider_.Insert(0);
                    break;
                case 2:
                    provider_.Move(near, std::max(0, near - below(8)));
                    break;
                case 3:
                    provider_.Change(near, /*count=*/1, below(2) == 0 ? PAYLOAD : NO_PAYLOAD);
                    break;
                case 4:
                    list_.ScrollBy(0, below(101) - 50);
                    break;
                default:
                    Tick(std::chrono::milliseconds(1 + below(150)));
                    provider_.CollectGarbage();
            }
        }
        RunUntilIdle();
        ExpectAllOver();
    }
}

}  // namespace
}  // namespace KIVO::QOR
