#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>

#include "gtest/gtest.h"
#include "qor/list/animation/ui_base_item_animation.h"
#include "qor/list/animation/ui_process_callback.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using Info = UIItemAnimation::Info;

/// Returns the rectangle of an item of 10 x 10 pixels.
Info At(int left, int top) {
    return std::make_shared<ItemOwnerInfo>(ItemOwnerInfo{left, top, left + 10, top + 10});
}

/// A UIBaseItemAnimation that plays nothing. Notes the animations that are queued, with their
/// positions, and the calls of the hooks.
struct TestedAnimation : UIBaseItemAnimation, Notes {
    using UIBaseItemAnimation::AnimateChange;
    bool AnimateRemove(UIComponentOwner&) override { return Queue("remove"); }
    bool AnimateAdd(UIComponentOwner&) override { return Queue("add"); }
    bool AnimateMove(UIComponentOwner&, int x, int y, int toX, int toY) override {
        return Queue("move", {x, y, toX, toY});
    }
    bool AnimateChange(UIComponentOwner&, UIComponentOwner&, int x, int y, int toX,
                       int toY) override {
        return Queue("change", {x, y, toX, toY});
    }
    void RunPendingAnimations() override {}
    void EndAnimation(UIComponentOwner&) override {}
    void EndAnimations() override {}
    bool IsRunning() override { return false; }

    void OnMoveStarting(UIComponentOwner&) override { Note("move starting"); }
    void OnAnimationStarted(UIComponentOwner&) override { Note("started"); }
    void OnMoveFinished(UIComponentOwner&) override {
        Note("move finished");
        CallIfSet(onMoveFinished);
    }
    void OnAnimationFinished(UIComponentOwner&) override { Note("finished"); }

    bool Queue(std::string what, std::initializer_list<int> numbers = {}) {
        for (const int number : numbers) {
            what.append(" ").append(std::to_string(number));
        }
        Note(what);
        return true;
    }

    std::function<void()> onMoveFinished;
};

class BaseItemAnimationTest : public ListFixture {
protected:
    BaseItemAnimationTest() {
        Place(root_, *owner_.view, {5, 100, 30, 20});
        listener_->onAnimationFinished = [this](UIComponentOwner*) { tested_.Note("listener"); };
        tested_.SetListener(listener_.get());
    }

    ItemOwner owner_;
    TestedAnimation tested_;
    std::unique_ptr<OnItemAnimationCallbacks> listener_ =
        std::make_unique<OnItemAnimationCallbacks>();
};

TEST_F(BaseItemAnimationTest, DisappearedItemMovesOutIfItsPositionChanges) {
    // Without a rectangle after the pass, the item goes to its component, which is at (5, 100).
    tested_.AnimateDisappearance(owner_, At(5, 100), /*postInfo=*/nullptr);
    tested_.AnimateDisappearance(owner_, At(5, 60), /*postInfo=*/nullptr);
    tested_.AnimateDisappearance(owner_, At(5, 100), At(0, 300));
    EXPECT_EQ(tested_.TakeEvents(), "remove, move 5 60 5 100, move 5 100 0 300");
    EXPECT_EQ(AreaOf(*owner_.view), (Area{0, 300, 30, 20}));
}

TEST_F(BaseItemAnimationTest, ItemRemovedFromDataDoesNotMoveOut) {
    owner_.AddFlags(UIComponentOwner::REMOVED);
    EXPECT_TRUE(tested_.AnimateDisappearance(owner_, At(5, 100), At(0, 400)));
    EXPECT_EQ(owner_.view->GetTop(), 100);
    EXPECT_EQ(tested_.TakeEvents(), "remove");
}

TEST_F(BaseItemAnimationTest, OwnerWithoutComponentIsNotAnimated) {
    owner_.view.reset();
    EXPECT_FALSE(tested_.AnimateDisappearance(owner_, At(5, 100), /*postInfo=*/nullptr));
    EXPECT_EQ(tested_.TakeEvents(), "");
}

TEST_F(BaseItemAnimationTest, AppearedItemsAreAddedOrMovedIn) {
    tested_.AnimateAppearance(owner_, /*preInfo=*/nullptr, At(1, 2));
    tested_.AnimateAppearance(owner_, At(1, 2), At(1, 2));
    tested_.AnimateAppearance(owner_, At(3, 2), At(1, 2));
    EXPECT_EQ(tested_.TakeEvents(), "add, add, move 3 2 1 2");
}

TEST_F(BaseItemAnimationTest, UnmovedItemFinishesAtOnce) {
    EXPECT_FALSE(tested_.AnimatePersistence(owner_, At(1, 2), At(1, 2)));
    EXPECT_EQ(tested_.TakeEvents(), "move finished, finished, listener");
    EXPECT_TRUE(tested_.AnimatePersistence(owner_, At(1, 2), At(1, 3)));
    EXPECT_EQ(tested_.TakeEvents(), "move 1 2 1 3");
}

TEST_F(BaseItemAnimationTest, ChangeToIgnoredOwnerStaysInPlace) {
    ItemOwner successor;
    tested_.AnimateChange(owner_, successor, At(1, 2), At(3, 4));
    successor.AddFlags(UIComponentOwner::IGNORE);
    tested_.AnimateChange(owner_, successor, At(1, 2), At(3, 4));
    EXPECT_EQ(tested_.TakeEvents(), "change 1 2 3 4, change 1 2 1 2");
}

TEST_F(BaseItemAnimationTest, StartOfAMoveCallsBothHooks) {
    tested_.ForwardMoveStarting(owner_);
    EXPECT_EQ(tested_.TakeEvents(), "move starting, started");
}

TEST_F(BaseItemAnimationTest, ListenerIsCalledEvenIfAHookReleasesTheOwner) {
    auto released = MakeHostOwned<ItemOwner>();
    tested_.onMoveFinished = [&] { released.reset(); };
    tested_.ForwardMoveFinished(*released);
    EXPECT_EQ(tested_.TakeEvents(), "move finished, finished, listener");
}

TEST_F(BaseItemAnimationTest, ListenerIsCalledUntilDestroyed) {
    tested_.RemoveListener(listener_.get());  // despite its name, does nothing
    tested_.ForwardAnimationFinished(owner_);
    listener_.reset();
    tested_.ForwardAnimationFinished(owner_);
    tested_.ForwardAnimationsFinished();
    EXPECT_EQ(tested_.TakeEvents(), "finished, listener, finished");
}

TEST_F(BaseItemAnimationTest, OwnerIsReusedWithoutChangeAnimations) {
    // The payloads have no effect.
    EXPECT_FALSE(tested_.CanReuseUpdatedComponentOwner(owner_, /*payloads=*/{7}));
    tested_.SetSupportsChangeAnimations(false);
    EXPECT_TRUE(tested_.CanReuseUpdatedComponentOwner(owner_, /*payloads=*/{}));
}

TEST_F(BaseItemAnimationTest, InvalidOwnerIsReusedInSpiteOfChangeAnimations) {
    owner_.AddFlags(UIComponentOwner::INVALID);
    EXPECT_TRUE(tested_.CanReuseUpdatedComponentOwner(owner_, /*payloads=*/{}));
}

TEST_F(BaseItemAnimationTest, ChangeFlagsTellWhatHasHappened) {
    Show(10);
    ItemOwner& owner = Owner(3);
    using Flags = UIComponentOwner;
    const auto changeFlagsAfterAdding = [&](uint32_t ownerFlags) {
        owner.AddFlags(ownerFlags);
        return static_cast<uint32_t>(UIItemAnimation::BuildProviderChangeFlagsForAnimations(owner));
    };
    // The item has moved from 3 to 5. That counts only when its old position is saved.
    provider_.Insert(0, 2);
    EXPECT_EQ(changeFlagsAfterAdding(Flags::UPDATE), Flags::UPDATE);
    owner.SaveOldPosition();
    EXPECT_EQ(changeFlagsAfterAdding(0), Flags::UPDATE | Flags::MOVED);
    // A removed item has no position, so it does not count as moved.
    EXPECT_EQ(changeFlagsAfterAdding(Flags::REMOVED), Flags::UPDATE | Flags::REMOVED);
    // For an invalid owner, the other flags do not count.
    EXPECT_EQ(changeFlagsAfterAdding(Flags::INVALID), Flags::INVALID);
}

// The records of a pass. --------------------------------------------------------------------------

/// Notes each call, with "pre" and "post" if it gets the rectangle before or after the pass.
struct RecordingCallback : UIProcessCallback, Notes {
    void ProcessDisappeared(UIComponentOwner*, Info pre, Info post) override {
        NoteEvent("disappeared", pre, post);
    }
    void ProcessAppeared(UIComponentOwner*, Info pre, Info post) override {
        NoteEvent("appeared", pre, post);
    }
    void ProcessPersistent(UIComponentOwner*, Info pre, Info post) override {
        NoteEvent("persistent", pre, post);
    }
    void UnUsed(UIComponentOwner*) override { NoteEvent("unused", nullptr, nullptr); }

    void NoteEvent(std::string what, const Info& pre, const Info& post) {
        Note(what.append(pre ? " pre" : "").append(post ? " post" : ""));
        CallIfSet(onCall);
    }

    std::function<void()> onCall;
};

class ViewInfoManagerTest : public EngineFixture {
protected:
    /// What a pass finds out about an owner.
    enum Finding {
        APPEARED_IN_PRE_LAYOUT,
        SHOWN_BEFORE,
        SHOWN_AFTER,
        DISAPPEARED,
        NOT_DISAPPEARED
    };

    /// Records the findings in this order. The rectangles are at 1 for APPEARED_IN_PRE_LAYOUT, at 2
    /// for SHOWN_BEFORE and at 3 for SHOWN_AFTER.
    void Record(UIComponentOwner* owner, const std::vector<Finding>& findings) {
        for (const Finding finding : findings) {
            switch (finding) {
                case APPEARED_IN_PRE_LAYOUT:
                    infos_.AddToAppearedInPreLayoutOwners(owner, At(0, 1));
                    break;
                case SHOWN_BEFORE:
                    infos_.AddToPreLayout(owner, At(0, 2));
                    break;
                case SHOWN_AFTER:
                    infos_.AddToPostLayout(owner, At(0, 3));
                    break;
                case DISAPPEARED:
                    infos_.AddToDisappearedInLayout(owner);
                    break;
                case NOT_DISAPPEARED:
                    infos_.RemoveFromDisappearedInLayout(owner);
                    break;
            }
        }
    }
    std::string Process() {
        infos_.ProcessCallback(callback_);
        return callback_->TakeEvents();
    }

    UIViewInfoManager infos_;
    std::shared_ptr<RecordingCallback> callback_ = std::make_shared<RecordingCallback>();
    ItemOwner a_;
    ItemOwner b_;
};

TEST_F(ViewInfoManagerTest, RecordsDecideHowAnOwnerIsAnimated) {
    // Some findings contradict each other, such as APPEARED_IN_PRE_LAYOUT and SHOWN_BEFORE. They
    // have a fixed result too.
    const std::pair<std::vector<Finding>, const char*> cases[] = {
        {{SHOWN_BEFORE, SHOWN_AFTER}, "persistent pre post"},
        {{SHOWN_BEFORE}, "disappeared pre"},
        {{SHOWN_AFTER}, "appeared post"},
        {{APPEARED_IN_PRE_LAYOUT, SHOWN_AFTER}, "appeared pre post"},
        {{APPEARED_IN_PRE_LAYOUT, SHOWN_BEFORE, SHOWN_AFTER}, "appeared pre post"},
        {{SHOWN_BEFORE, DISAPPEARED, SHOWN_AFTER}, "disappeared pre post"},
        {{SHOWN_BEFORE, DISAPPEARED, NOT_DISAPPEARED, SHOWN_AFTER}, "persistent pre post"},
        {{DISAPPEARED, SHOWN_AFTER}, "unused"},
        {{APPEARED_IN_PRE_LAYOUT, SHOWN_BEFORE, DISAPPEARED, SHOWN_AFTER}, "unused"},
        {{APPEARED_IN_PRE_LAYOUT}, ""},
        {{DISAPPEARED, NOT_DISAPPEARED}, ""},
    };
    for (const auto& [findings, expected] : cases) {
        Record(&a_, findings);
        Record(nullptr, findings);  // has no effect
        EXPECT_EQ(Process(), expected) << testing::PrintToString(findings);
    }
}

TEST_F(ViewInfoManagerTest, OwnerPoppedFromPreLayoutCountsAsAppeared) {
    Record(&a_, {SHOWN_BEFORE, SHOWN_AFTER});
    EXPECT_EQ(infos_.PopFromPreLayout(&a_)->top, 2);
    EXPECT_EQ(infos_.PopFromPreLayout(&a_), nullptr);
    EXPECT_FALSE(infos_.IsInPreLayout(&a_));
    EXPECT_EQ(Process(), "appeared pre post");  // the callback still gets both rectangles
}

TEST_F(ViewInfoManagerTest, OwnerPoppedFromBothLayoutsIsSkipped) {
    Record(&a_, {SHOWN_BEFORE, DISAPPEARED, SHOWN_AFTER});
    EXPECT_EQ(infos_.PopFromPostLayout(&a_)->top, 3);
    EXPECT_TRUE(infos_.IsDisappearing(&a_));
    infos_.PopFromPreLayout(&a_);
    EXPECT_EQ(Process(), "");
}

TEST_F(ViewInfoManagerTest, OldChangeOwnersStayUntilRemovedOrCleared) {
    infos_.AddToOldChangeComponentOwner(/*key=*/1, &a_);
    infos_.AddToOldChangeComponentOwner(/*key=*/1, &b_);  // replaces a_
    infos_.AddToOldChangeComponentOwner(/*key=*/2, &a_);
    Process();
    infos_.RemoveComponentOwner(&a_);
    EXPECT_EQ(infos_.GetFromOldChangeOwners(1), &b_);
    EXPECT_EQ(infos_.GetFromOldChangeOwners(2), nullptr);
    infos_.Clear();
    EXPECT_EQ(infos_.GetFromOldChangeOwners(1), nullptr);
}

TEST_F(ViewInfoManagerTest, DestroyedAndRecycledOwnersAreSkipped) {
    ItemOwner first;
    ItemOwner recycled;
    auto destroyed = std::make_unique<ItemOwner>();
    ItemOwner last;
    Record(&first, {DISAPPEARED});
    Record(&recycled, {SHOWN_BEFORE});
    Record(destroyed.get(), {SHOWN_AFTER});
    Record(&last, {SHOWN_BEFORE, SHOWN_AFTER});
    destroyed.reset();
    // During the call for the first owner, the list recycles that one and the next.
    callback_->onCall = [&] {
        EXPECT_FALSE(infos_.IsDisappearing(&first));  // the record is removed before the call
        infos_.RemoveComponentOwner(&first);
        infos_.RemoveComponentOwner(&recycled);
    };
    EXPECT_EQ(Process(), "unused, persistent pre post");
    EXPECT_EQ(Process(), "");
}

TEST_F(ViewInfoManagerTest, NewOwnerAtReusedAddressInheritsNothing) {
    std::optional<ItemOwner> owner(std::in_place);
    Record(&*owner, {SHOWN_BEFORE, DISAPPEARED});
    owner.emplace();  // destroys the owner, and creates another in its place
    EXPECT_FALSE(infos_.IsInPreLayout(&*owner));
    Record(&*owner, {SHOWN_AFTER});
    EXPECT_EQ(Process(), "appeared post");
}

using ProcessCallbackTest = ListFixture;

TEST_F(ProcessCallbackTest, ItemOnlyInPreLayoutIsRecycledWithoutAnimation) {
    list_.SetItemAnimation(&animation_);
    list_.SetChildCacheSize(0);  // recycled owners go to the pool at once
    Show(10);
    provider_.Remove(1);  // item 5 would come into view
    provider_.Insert(3);  // but this item fills the gap
    Draw();
    // Each item with its position before and after the change, or ? if it has none.
    EXPECT_EQ(animation_.TakeEvents(),
              "disappear 1 0,20 > ?, persist 2 0,40 > 0,20, persist 3 0,60 > 0,40, "
              "appear 10 ? > 0,60");
    EXPECT_EQ(provider_.TakeEvents("recycle"), "recycle 5");
    EXPECT_EQ(HiddenItems(), "1@20");
    animation_.EndAnimations();
    ExpectAtRest();
}

}  // namespace
}  // namespace KIVO::QOR
