#include <string>
#include <utility>

#include "gtest/gtest.h"
#include "qor/component/drag_event.h"
#include "qor/component/drag_feedback_provider.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/event/key_codes.h"
#include "qor/event/key_event.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/stick/ui_linear_stick_helper.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Point = TouchPlayer::Point;

constexpr auto LONG_PRESS = 600ms;  // a finger that rests for 500 ms makes a long press

/// A list for touches. Before it scrolls, the point (50, 50) lies on item 2 if each item has 20
/// pixels.
class TouchedList : public ListFixture {
protected:
    /// How the items follow each other: from top to bottom, from left to right, or from right to
    /// left.
    enum Form { COLUMN, ROW, MIRRORED_ROW };

    void Show(int count, Form form) {
        if (form != COLUMN) {
            MakeHorizontal();
        }
        list_.SetLayoutDirection(form == MIRRORED_ROW ? LAYOUT_DIRECTION_RTL
                                                      : LAYOUT_DIRECTION_LTR);
        ListFixture::Show(count);
    }
    /// Returns the middle of the item.
    Point On(int64_t id) const {
        const UIComponent& view = View(id);
        return {view.GetLeft() + view.GetWidth() / 2.0f, view.GetTop() + view.GetHeight() / 2.0f};
    }
};

/// Adds a drop zone beside the list, which records "dropped", and the feedback for drags of items.
class ListWithDropZone : public TouchedList {
protected:
    ListWithDropZone() {
        dragFeedback_.AddDragShadow(&Make<UIComponent>());
        Add(root_, {100, 0, 100, 100})
            .SetOnDragEventCallback([](UIComponent*, int action, float, float) {
                return action == DragEvent::DROPPED && EventRecorder("dropped")();
            });
    }

    DragFeedbackProvider dragFeedback_;
};

/// Each item hides itself when its drag begins.
class ListWithHidingItems : public ListWithDropZone {
protected:
    ListWithHidingItems() {
        provider_.onBind = [this](ItemOwner& owner, int) {
            if (owner.view->IsLongClickable()) {
                return;  // the component has its listeners already
            }
            owner.view->SetOnLongClickCallback([this](UIComponent* item) {
                item->StartDragAndDrop(dragFeedback_);
                item->SetVisibility(visibilityInDrag_);
            });
            const auto hide = [this](UIComponent* item, const DragInfo&) {
                item->SetVisibility(visibilityInDrag_);
            };
            owner.view->SetOnDragCallback(
                UIComponent::DragMode::HORIZONTAL,
                {EventRecorder("down"), /*onStart=*/hide, EventRecorder("update"),
                 EventRecorder("end"), EventRecorder("cancel"), /*onPreAccept=*/nullptr});
        };
        ListFixture::Show(10);
    }

    /// Moves a finger from item 2 to the drop zone, while all the data change. Returns the events.
    std::string MoveFingerToDropZone(std::chrono::milliseconds pressTime) {
        touch_.Down({50, 50});
        Advance(pressTime);
        for (const float x : {70.0f, 90.0f, 150.0f}) {  // the last one is in the drop zone
            touch_.Move({x, 50});
            provider_.NotifyDataChanged();
            Draw();
        }
        touch_.Up();
        const std::string events = TakeEvents();
        View(2).SetVisibility(UIComponent::VISIBLE);
        Draw();
        return events;
    }

    unsigned visibilityInDrag_ = UIComponent::VISIBLE;
};

TEST_F(ListWithHidingItems, ItemHiddenByItsDragListenerGetsWholeDrag) {
    for (const unsigned visibility : {UIComponent::INVISIBLE, UIComponent::HIDDEN}) {
        SCOPED_TRACE(visibility);
        visibilityInDrag_ = visibility;
        EXPECT_EQ(MoveFingerToDropZone(/*pressTime=*/0ms), "down, update, update, update, end");
    }
}

TEST_F(ListWithHidingItems, ItemHiddenAfterLongPressCanBeDropped) {
    for (const unsigned visibility : {UIComponent::INVISIBLE, UIComponent::HIDDEN}) {
        SCOPED_TRACE(visibility);
        visibilityInDrag_ = visibility;
        EXPECT_EQ(MoveFingerToDropZone(LONG_PRESS), "down, cancel, dropped");
    }
}

TEST_F(ListWithDropZone, DragSourceShowsNoOtherItemUntilDropped) {
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetOnLongClickCallback(
            [&](UIComponent* item) { item->StartDragAndDrop(dragFeedback_); });
    };
    // The ways in which the dragged item leaves the items in view.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"scrolled", [&] { list_.ScrollBy(0, 300); }},
        {"jumped", [&] { list_.ScrollToPosition(60); }},
        {"removed", [&] { provider_.Remove(2); }},
        {"all new", [&] { provider_.NotifyDataChanged(); }},
    };
    list_.SetChildCacheSize(0);  // unused owners go to the pool at once, for any other item
    provider_.SetHasUniqueIdentifier(true);
    for (const bool animated : {false, true}) {
        UIDefaultItemAnimation animation;
        list_.SetItemAnimation(animated ? &animation : nullptr);
        for (const auto& [how, leave] : ways) {
            SCOPED_TRACE(how);
            ListFixture::Show(100);
            RunUntilIdle();
            // 1. Drag the item 2 out of the list, and then take it from the items in view.
            touch_.Down({50, 50});
            Advance(LONG_PRESS);
            touch_.Move({90, 50});
            ItemOwner& owner = Owner(2);
            owner.heldByHost = true;  // as in each drag, so that CollectGarbage keeps it
            const ListItem item = owner.item;
            leave();
            // 2. The list needs components for many other items, but must not use the dragged one.
            for (int step = 0; step < 20; ++step) {
                touch_.Move({150, 50.0f + static_cast<float>(step)});
                list_.ScrollBy(0, 20);
                Tick(50ms);
                provider_.CollectGarbage();
                ASSERT_EQ(owner.item.id, item.id);
            }
            // 3. After the drop, the host no longer holds the dragged component. Every component
            // that is left is in the list or recycled.
            touch_.Up();
            EXPECT_EQ(TakeEvents(), "dropped");
            owner.heldByHost = false;
            provider_.CollectGarbage();
            RunUntilIdle();
            ExpectAtRest();
            for (const auto& each : provider_.owners) {
                EXPECT_TRUE(each->heldByPool || each->view->GetParent() == &list_) << each->Name();
            }
        }
        list_.SetItemAnimation(nullptr);
    }
}

TEST_F(ListWithDropZone, DragSourceShowsNoItemOfANewProvider) {
    provider_.onBind = [&](ItemOwner& owner, int) {
        owner.view->SetOnLongClickCallback(
            [&](UIComponent* item) { item->StartDragAndDrop(dragFeedback_); });
    };
    list_.SetChildCacheSize(0);
    ListFixture::Show(100);
    touch_.Down({50, 50});
    Advance(LONG_PRESS);
    touch_.Move({150, 50});
    VectorProvider next;
    next.Fill(100);
    list_.SetProvider(&next);
    Draw();
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "dropped");

    // The owners of the previous provider are neither in the list nor in the pool.
    list_.ScrollBy(0, 50);
    Draw();
    for (const auto& each : provider_.owners) {
        EXPECT_TRUE(each->view->GetParent() == nullptr && !each->heldByPool) << each->Name();
    }
}

TEST_F(TouchedList, DiagonalDragThatStopsDoesNotFling) {
    // Each drag scrolls towards the last item, and also moves a little across the list.
    const struct {
        Form form;
        Point start;
        Point step;
    } drags[] = {
        {COLUMN, {90, 90}, {-4, -7}},
        {ROW, {90, 90}, {-7, -4}},
        {MIRRORED_ROW, {10, 90}, {7, -4}},
    };
    for (const auto& drag : drags) {
        SCOPED_TRACE(drag.form);
        Show(50, drag.form);
        Point finger = drag.start;
        touch_.Down(finger);
        for (int i = 0; i < 12; ++i) {
            Tick(16ms);
            touch_.Move(finger += drag.step);
        }
        // The finger rests before it leaves the screen.
        Tick(333ms);
        touch_.Up();
        const std::string shown = ShownItems();
        EXPECT_NE(shown.substr(0, 3), "0@0") << "the drag has not scrolled the list";
        RunUntilIdle();
        EXPECT_EQ(ShownItems(), shown);
    }
}

TEST_F(TouchedList, TapThatStopsTheListDoesNotClick) {
    root_.SetOnClickCallback(EventRecorder("root"));
    provider_.onBind = [](ItemOwner& owner, int) {
        owner.view->SetOnClickCallback(EventRecorder("click"));
        owner.view->SetOnLongClickCallback(EventRecorder("long click"));
    };
    const std::pair<const char*, std::function<void()>> moves[] = {
        {"fling", [&] { list_.Fling(3000, 3000); }},
        {"smooth scroll", [&] { list_.SmoothScrollBy(700, 700); }},
        {"smooth scroll to an item", [&] { list_.SmoothScrollToPosition(100); }},
    };
    for (const Form form : {COLUMN, ROW, MIRRORED_ROW}) {
        Show(1000, form);
        list_.ScrollToPosition(500);
        Draw();
        for (const auto& [what, move] : moves) {
            for (const auto pressTime : {0ms, LONG_PRESS}) {
                SCOPED_TRACE(testing::Message() << what << " in form " << form);
                move();
                for (int frame = 0; frame < 5; ++frame) {
                    Tick();
                }

                const std::string before = ShownItems();
                touch_.Down({50, 50});
                EXPECT_FALSE(OwnersIn(list_).at(2)->view->IsPressed());
                Advance(pressTime);
                touch_.Up();
                EXPECT_EQ(TakeEvents(), "");
                RunUntilIdle();
                EXPECT_EQ(ShownItems(), before);

                // At rest, a tap clicks again.
                touch_.Tap({50, 50});
                EXPECT_EQ(TakeEvents(), "click");
            }
        }
    }
}

TEST_F(TouchedList, TapOnACentredEndItemDoesNotScroll) {
    UILinearStickHelper helper;
    for (const Form form : {COLUMN, ROW, MIRRORED_ROW}) {
        Show(8, form);
        // Bind the helper again, since it computes the overscroll from the present list.
        helper.BoundToListContainer(nullptr);
        helper.BoundToListContainer(&list_);
        for (const int speed : {7000, -7000}) {
            SCOPED_TRACE(testing::Message() << speed << " in form " << form);
            list_.Fling(speed, speed);
            RunUntilIdle();
            const std::string before = ShownItems();
            // To centre an item at an end, the helper keeps the list pulled beyond that end.
            ASSERT_NE(list_.GetOverscroll(), Vector2<int>()) << before;
            touch_.Tap({50, 50});
            RunUntilIdle();
            EXPECT_EQ(ShownItems(), before);
            touch_.Down({50, 50});
            touch_.Cancel();
            RunUntilIdle();
            EXPECT_EQ(ShownItems(), before);
        }
    }
}

TEST_F(TouchedList, TapClicksDuringSlowScroll) {
    provider_.onBind = [](ItemOwner& owner, int) {
        owner.view->SetOnClickCallback(EventRecorder("click"));
    };
    ListFixture::Show(10);
    // A scroll of 20 pixels in 4 seconds.
    list_.SmoothScrollBy(0, 20, /*interpolator=*/nullptr, /*duration=*/4000);
    for (int frame = 0; frame < 100; ++frame) {
        Tick();
    }
    ASSERT_EQ(list_.GetListScrollState(), UIComponent::ScrollState::SETTLING);
    touch_.Tap({50, 50});
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(TouchedList, TapClicksDuringItemAnimation) {
    list_.SetItemAnimation(&animation_);
    provider_.onBind = [](ItemOwner& owner, int) {
        owner.view->SetOnClickCallback(EventRecorder("click"));
    };
    ListFixture::Show(10);
    provider_.Remove(0);
    Draw();
    ASSERT_TRUE(animation_.IsRunning());
    touch_.Tap({50, 50});
    EXPECT_EQ(TakeEvents(), "click");
}

TEST_F(TouchedList, TapsAndLongPressesWorkWhileAllDataChange) {
    const auto listen = [](UIComponent& component) {
        component.SetOnClickCallback(EventRecorder("click"));
        component.SetOnLongClickCallback(EventRecorder("long click"));
    };
    for (const bool inside : {false, true}) {
        SCOPED_TRACE(inside ? "a button in the item" : "the item");
        provider_.makeView = [&](int) {
            auto item = std::make_unique<ItemView>();
            listen(inside ? Add(*item, {0, 0, 100, 10}) : *item);
            return item;
        };
        // Ten rows are in view. The pool has room for five components, so it can't take all of them
        // when the data change.
        provider_.itemSize = 10;
        // Has the pool drop the components of the previous round.
        list_.SetProvider(&Make<VectorProvider>());
        ListFixture::Show(30);
        for (const auto& [time, expected] : {std::pair{80ms, "click"}, {800ms, "long click"}}) {
            touch_.Down({50, 50});
            for (auto passed = 0ms; passed < time; passed += 20ms) {
                Advance(20ms);
                provider_.NotifyDataChanged();
                Draw();
            }
            touch_.Up();
            EXPECT_EQ(TakeEvents(), expected);
            ExpectRightData();
        }
    }
}

/// A changed item gets another component, since the list has an item animation. An item in use has
/// to keep its component. Each item has a text field.
class ListWithItemInUse : public TouchedList {
protected:
    struct Field : ItemView {
        bool isCurrentViewEditable() override { return true; }
    };

    ListWithItemInUse() {
        provider_.makeView = [this](int) {
            auto item = std::make_unique<ItemView>();
            Add<Field>(*item, {0, 0, 50, 20}).SetFocusable(UIComponent::FOCUSABLE);
            return item;
        };
        provider_.onBind = [](ItemOwner& owner, int) {
            owner.view->SetOnClickCallback(EventRecorder("click"));
        };
        list_.SetItemAnimation(&defaultAnimation_);
        Window().SetTouchMode(false);
        ListFixture::Show(10);
    }

    void ChangeItem2Often() {
        for (int i = 0; i < 5; ++i) {
            provider_.Change(2);
            Draw();
            Advance(20ms);
        }
    }
    void ExpectRestWithRightData() {
        RunUntilIdle();
        ExpectRightData();
        ExpectAtRest();
    }

    UIDefaultItemAnimation defaultAnimation_;
};

TEST_F(ListWithItemInUse, ItemUnderFingerIsClickedDespiteChanges) {
    touch_.Down(On(2));
    ChangeItem2Often();
    touch_.Up();
    EXPECT_EQ(TakeEvents(), "click");
    ExpectRestWithRightData();
}

TEST_F(ListWithItemInUse, ItemHeldDownByEnterIsClickedDespiteChanges) {
    View(2).SetFocusable(UIComponent::FOCUSABLE);
    ASSERT_TRUE(View(2).RequestFocus());
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_DOWN, KeyCode::ENTER));
    ChangeItem2Often();
    root_.DispatchKeyEvent(KeyEvent::obtain(KeyEvent::KEY_UP, KeyCode::ENTER));
    EXPECT_EQ(TakeEvents(), "click");
    ExpectRestWithRightData();
}

TEST_F(ListWithItemInUse, TextFieldKeepsFocusDespiteChanges) {
    UIComponent* field = QorDynamicCast<UIComponentContainer>(&View(2))->GetChildAt(0);
    ASSERT_TRUE(field->RequestFocus());
    ChangeItem2Often();
    EXPECT_TRUE(field->IsFocused());
    ExpectRestWithRightData();
}

TEST_F(TouchedList, PressedItemMayGetAnotherTypeOrBeRemoved) {
    provider_.onBind = [](ItemOwner& owner, int) {
        owner.view->SetOnClickCallback(EventRecorder("click"));
    };
    ListFixture::Show(5);
    for (const bool isRemoved : {false, true}) {
        SCOPED_TRACE(isRemoved ? "removed" : "of another type");
        touch_.Down({50, 50});
        if (isRemoved) {
            provider_.items.resize(1);
        } else {
            provider_.items[2].type = 1;
        }
        provider_.NotifyDataChanged();
        Draw();
        touch_.Up();
        EXPECT_EQ(TakeEvents(), "");
        EXPECT_EQ(OwnersIn(list_).size(), provider_.items.size());
        ExpectRightData();
    }
}

}  // namespace
}  // namespace KIVO::QOR
