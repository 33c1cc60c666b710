#include <memory>
#include <string>
#include <vector>

#include "gmock/gmock.h"
#include "qor/event/scene_event_manager.h"
#include "qor/list/accessibility/ui_list_container_barrierfree_delegate.h"
#include "qor/list/accessibility/ui_list_item_barrierfree_delegate.h"
#include "testing/capture_log.h"
#include "testing/list_fixture.h"
#include "testing/listening_service.h"

namespace KIVO::QOR {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

/// A list whose events go to `service_`, which stands for the accessibility service.
class ListAccessibility : public ListFixture {
protected:
    using Event = BarrierfreeEvent;
    using Action = BarrierfreeAction;

    ListAccessibility() {
        client_.SetServiceSource([service = service_](jobject) { return service; });
        client_.MarkNewFrame();
        Scene().GetEventManager()->UpdateRootComponent(&context_, &content_, root_,
                                                       AccessibilityClient::NORMAL_WINDOW);
    }
    ~ListAccessibility() override {
        client_.ReleaseAbilityContext(&context_);
        client_.ReleaseContentComponent(&content_);
        client_.SetServiceSource(AccessibilitySystemAbilityClient::GetInstance);
    }

    static BarrierfreeNodeInfo InfoOf(UIComponent& component) {
        BarrierfreeNodeInfo info;
        component.InitBarrierfreeNodeInfo(info);
        return info;
    }
    static bool Perform(UIComponent& component, int type) {
        Action action{.type = type};
        return component.PerformBarrierfreeAction(action);
    }
    std::shared_ptr<UIListItemBarrierfreeDelegate> ItemDelegate() const {
        return static_cast<UIListContainerBarrierfreeDelegate&>(*list_.GetBarrierfreeDelegate())
            .GetItemDelegate();
    }

    AccessibilityClient& client_ = *AccessibilityClient::GetInstance();
    const std::shared_ptr<ListeningService> service_ = std::make_shared<ListeningService>();
    _jobject context_;
    _jobject content_;
};

TEST_F(ListAccessibility, EventsDuringScrollStepAreMergedIntoOne) {
    Show(30);
    service_->TakeSentEvents();
    // Outside a scroll step, each event is sent.
    View(1).SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    EXPECT_THAT(service_->TakeSentTypes(), ElementsAre(Event::CLICKED));

    // The scroll step binds items, and so sends several events. They become one, which describes
    // the items in view: 1 to 6.
    provider_.onBind = [&](ItemOwner&, int) {
        View(1).SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    };
    list_.ScrollBy(0, 30);
    const std::vector<Event> events = service_->TakeSentEvents();
    ASSERT_EQ(events.size(), 1u);
    EXPECT_EQ(events[0].type, Event::CONTENT_CHANGED);
    EXPECT_EQ(events[0].fromIndex, 1);
    EXPECT_EQ(events[0].toIndex, 6);
    EXPECT_EQ(events[0].itemCount, 30);
    EXPECT_TRUE(events[0].scrollable);
}

TEST_F(ListAccessibility, PassWithoutEventsSendsNothing) {
    Show(30);
    service_->TakeSentEvents();
    list_.HandleScrollStart({});
    EXPECT_THAT(service_->TakeSentTypes(), ElementsAre(Event::SCROLL_STARTED));
    { const UIListComponent::LayoutOrScrollScope quietPass(list_); }
    EXPECT_THAT(service_->TakeSentTypes(), IsEmpty());
}

TEST_F(ListAccessibility, ListHiddenFromServiceSendsNothingAfterPass) {
    Show(30);
    service_->TakeSentEvents();
    list_.SetAccessibility(UIComponent::ACCESSIBILITY_DISABLE);
    {
        const UIListComponent::LayoutOrScrollScope pass(list_);
        list_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/true);
    }
    EXPECT_THAT(service_->TakeSentTypes(), IsEmpty());
}

TEST_F(ListAccessibility, RequestedImportanceIsPendingUntilPassEnds) {
    constexpr int IMPORTANCE = 4;  // any other would do
    constexpr int NONE = UIComponentOwner::NO_PENDING_ACCESSIBILITY;
    Show(5);
    EXPECT_FALSE(list_.SetChildImportantForBarrierFreeInternal(nullptr, IMPORTANCE));
    EXPECT_TRUE(list_.SetChildImportantForBarrierFreeInternal(&Owner(1), IMPORTANCE));
    EXPECT_EQ(Owner(1).GetPendingAccessibilityState(), NONE);
    {
        const UIListComponent::LayoutOrScrollScope pass(list_);
        EXPECT_FALSE(list_.SetChildImportantForBarrierFreeInternal(&Owner(1), IMPORTANCE));
        EXPECT_EQ(Owner(1).GetPendingAccessibilityState(), IMPORTANCE);
        // The list must not write to an owner that is destroyed before the pass ends.
        ItemOwner destroyedOwner;
        list_.SetChildImportantForBarrierFreeInternal(&destroyedOwner, IMPORTANCE);
    }
    EXPECT_EQ(Owner(1).GetPendingAccessibilityState(), NONE);
}

TEST_F(ListAccessibility, ListReportsRowsAndScrollsByPages) {
    list_.SetPadding(0, 5, 0, 15);
    Show(8);
    BarrierfreeNodeInfo info = InfoOf(list_);
    EXPECT_EQ(info.collection.value().rowCount, 8);
    EXPECT_EQ(info.collection.value().columnCount, 1);
    EXPECT_TRUE(info.scrollable);
    EXPECT_THAT(info.actions, ElementsAre(Action::SCROLL_FORWARD));

    // While it is disabled, the list can't scroll.
    list_.SetEnabled(false);
    info = InfoOf(list_);
    EXPECT_THAT(info.actions, IsEmpty());
    EXPECT_FALSE(info.scrollable);
    EXPECT_TRUE(info.collection);
    list_.SetEnabled(true);

    // The paddings leave 80 pixels, so a page has four items. Item 4 follows the padding of 5 then.
    EXPECT_FALSE(Perform(list_, Action::SCROLL_BACKWARD));
    EXPECT_TRUE(Perform(list_, Action::SCROLL_FORWARD));
    RunUntilIdle();
    EXPECT_EQ(View(4).GetTop(), 5);
    EXPECT_THAT(InfoOf(list_).actions, ElementsAre(Action::SCROLL_BACKWARD));
    EXPECT_FALSE(Perform(list_, Action::SCROLL_FORWARD));
    // There is no action with this number.
    EXPECT_THAT(CaptureLog([&] { EXPECT_FALSE(Perform(list_, 0x20)); }),
                HasSubstr("UIListLayoutManager unknow action: 0x20"));
}

TEST_F(ListAccessibility, HorizontalListReportsColumns) {
    MakeHorizontal();
    Show(30);
    EXPECT_EQ(InfoOf(list_).collection.value().rowCount, 1);
    EXPECT_EQ(InfoOf(list_).collection.value().columnCount, 30);

    EXPECT_TRUE(Perform(list_, Action::SCROLL_FORWARD));
    RunUntilIdle();
    EXPECT_EQ(View(5).GetLeft(), 0);  // a page has five items

    View(6).SetBarrierfreeDelegate(ItemDelegate());
    EXPECT_EQ(InfoOf(View(6)).collectionItem.value().column, 6);
    EXPECT_EQ(InfoOf(View(6)).collectionItem.value().row, 0);
}

TEST_F(ListAccessibility, ListScrollsByPagesInEachLayoutDirection) {
    for (const bool horizontal : {false, true}) {
        if (horizontal) {
            MakeHorizontal();
        }
        for (const auto direction : {LAYOUT_DIRECTION_LTR, LAYOUT_DIRECTION_RTL}) {
            SCOPED_TRACE(std::to_string(horizontal) + " " + std::to_string(direction));
            root_.SetLayoutDirection(direction);
            Show(15);  // three pages of five items
            const std::string start = ShownItems();
            EXPECT_THAT(InfoOf(list_).actions, ElementsAre(Action::SCROLL_FORWARD));
            ASSERT_TRUE(Perform(list_, Action::SCROLL_FORWARD));
            RunUntilIdle();
            EXPECT_EQ(OwnerOf(*list_.GetChildAt(0)).GetPosition(), 5) << ShownItems();
            EXPECT_THAT(InfoOf(list_).actions,
                        UnorderedElementsAre(Action::SCROLL_BACKWARD, Action::SCROLL_FORWARD));
            ASSERT_TRUE(Perform(list_, Action::SCROLL_FORWARD));
            RunUntilIdle();
            EXPECT_THAT(InfoOf(list_).actions, ElementsAre(Action::SCROLL_BACKWARD));
            ASSERT_TRUE(Perform(list_, Action::SCROLL_BACKWARD));
            RunUntilIdle();
            ASSERT_TRUE(Perform(list_, Action::SCROLL_BACKWARD));
            RunUntilIdle();
            EXPECT_EQ(ShownItems(), start);
            EXPECT_FALSE(Perform(list_, Action::SCROLL_BACKWARD));
        }
    }
}

TEST_F(ListAccessibility, NoPositionIsReportedDuringUpdateOrRemoval) {
    list_.SetItemAnimation(&animation_);
    Show(30);
    View(3).SetBarrierfreeDelegate(ItemDelegate());
    View(4).SetBarrierfreeDelegate(ItemDelegate());

    // The list has not applied the removal yet, so no position is reliable.
    provider_.Remove(3);
    EXPECT_FALSE(InfoOf(list_).collection);
    EXPECT_EQ(InfoOf(list_).className, "UIListComponent");
    EXPECT_FALSE(InfoOf(View(4)).collectionItem);
    EXPECT_FALSE(Perform(list_, Action::SCROLL_FORWARD));
    Event event;
    list_.InitBarrierfreeEvent(event);
    EXPECT_EQ(event.itemCount, -1);

    // Now only the removed item, which is still disappearing, has no position.
    Draw();
    EXPECT_EQ(InfoOf(View(4)).collectionItem.value().row, 3);
    EXPECT_FALSE(InfoOf(View(3)).collectionItem);
}

TEST_F(ListAccessibility, ItemDelegateForwardsToReplacedDelegate) {
    struct Original : BarrierfreeDelegate {
        void SendBarrierfreeEvent(UIComponent&, std::unique_ptr<Event>&) override { Note("send"); }
        void InitBarrierfreeEvent(UIComponent&, Event&) override { Note("init"); }
        bool DispatchBarrierfreeEvent(UIComponent&, Event&) override {
            return EventRecorder("dispatch")();
        }
        void InitBarrierfreeNodeInfo(UIComponent&, BarrierfreeNodeInfo&) override { Note("info"); }
        bool PerformBarrierfreeAction(UIComponent&, Action&) override {
            return EventRecorder("action")();
        }
    };
    Show(5);
    UIComponent& item = View(2);
    const auto original = std::make_shared<Original>();
    const auto delegate = ItemDelegate();
    item.SetBarrierfreeDelegate(original);
    delegate->SaveOriginalDelegate(&item);
    item.SetBarrierfreeDelegate(delegate);
    // The delegate must not take itself for the original one.
    delegate->SaveOriginalDelegate(&item);
    delegate->SaveOriginalDelegate(nullptr);

    Event event;
    item.SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    item.InitBarrierfreeEvent(event);
    item.DispatchBarrierfreeEvent(event);
    EXPECT_EQ(InfoOf(item).collectionItem.value().row, 2);
    EXPECT_TRUE(Perform(item, Action::SCROLL_FORWARD));
    EXPECT_EQ(TakeEvents(), "send, init, dispatch, info, action");

    EXPECT_EQ(delegate->GetAndRemoveOriginalDelegateForItem(&item), original);
    EXPECT_EQ(delegate->GetAndRemoveOriginalDelegateForItem(&item), nullptr);
    // Without an original delegate, the calls go to the item.
    EXPECT_FALSE(Perform(item, Action::SCROLL_FORWARD));
    EXPECT_EQ(InfoOf(item).componentId, item.GetBarrierfreeComponentId());

    // An item delegate does nothing when the list delegate that has made it is destroyed.
    item.SetBarrierfreeDelegate(UIListContainerBarrierfreeDelegate(&list_).GetItemDelegate());
    EXPECT_EQ(InfoOf(item).componentId, -1);
}

}  // namespace
}  // namespace KIVO::QOR
