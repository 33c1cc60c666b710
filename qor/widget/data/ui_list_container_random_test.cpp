// Plays random drags, scrolls, resizes, changes of the data and scene transitions on two lists with
// the same provider. Listeners change the data too, in the middle of other changes. When a list has
// come to rest, it has to show the same as a new list at the same scroll position.
#include <algorithm>
#include <map>
#include <random>
#include <sstream>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qor/widget/data/ui_list_container.h"
#include "testing/drag_infos.h"
#include "testing/input_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

/// A provider whose items are numbers. The number decides the length, the alpha and the translation
/// of the item. Each list gets its own components.
struct Numbers : UIBaseItemProvider {
    size_t GetCount() const override { return items.size(); }
    void* GetItem(size_t) const override { return nullptr; }
    /// A provider without ids returns the position.
    size_t GetItemId(size_t position) const override { return position; }
    UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer* list) override {
        if (position >= items.size()) {
            ADD_FAILURE() << "asked for item " << position << " of " << items.size();
            return nullptr;
        }
        const int number = items[position];
        UIComponent& row = rows[{list, number}];
        row.SetId(number);
        row.SetWidth(vertical ? MATCH_PARENT : LengthOf(number));
        row.SetHeight(vertical ? LengthOf(number) : MATCH_PARENT);
        row.SetAlpha(number % 3 == 0 ? 0.25f : 1);
        row.SetTranslationX(static_cast<float>(number % 2 * 5));
        row.SetFocusableInTouchMode(true);
        row.SetOnFocusChangedCallback([this](auto...) { CallIfSet(onCall); });
        CallIfSet(onCall);
        return &row;
    }
    static int LengthOf(int number) { return 20 + number % 7 * 10; }

    bool vertical = true;
    std::vector<int> items;
    std::map<std::pair<UIComponentContainer*, int>, UIComponent> rows;
    std::function<void()> onCall;  // when a component is requested, or its focus changes
};

class RandomLists : public InputFixture {
protected:
    static constexpr int SIZE = 200;

    RandomLists() { SetGlobalLogLevel(Logger::ERROR); }
    ~RandomLists() override { SetGlobalLogLevel(Logger::INFO); }

    int Between(int least, int most) { return least + random_() % (most - least + 1); }
    int AnyPosition() {
        return Between(0, std::max(static_cast<int>(numbers_->items.size()), 1) - 1);
    }

    /// Adds a list in a container of its own. Each of the lowest six bits of the seed chooses a
    /// setting.
    UIListContainer& AddNewList(unsigned seed) {
        auto& manager = Make<UIDirectionalLayoutManager>();
        auto& parent = Add<UIComponentContainer>(root_, {0, 0, SIZE, SIZE});
        auto& list = Add<UIListContainer>(parent, {0, 0, SIZE, SIZE});
        list.SetLayoutManager(&manager);
        list.SetOrientation((seed & 1) != 0 ? UILayoutManager::VERTICAL
                                            : UILayoutManager::HORIZONTAL);
        list.SetLayoutDirection((seed & 2) != 0 ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list.SetBoundarySwitch((seed & 4) != 0);
        list.SetExtraItemsNumber((seed & 8) != 0 ? 2 : 0);
        list.SetCentralScrollMode((seed & 16) != 0);
        list.SetReboundEffect((seed & 32) != 0);
        return list;
    }

    void Begin(unsigned seed) {
        random_.seed(seed);
        actionLog_.str("");
        nextNumber_ = 0;
        numbers_ = &Make<Numbers>();
        numbers_->vertical = (seed & 1) != 0;
        for (int i = 0; i < 40; ++i) {
            numbers_->items.push_back(nextNumber_++);
        }
        for (UIListContainer*& list : lists_) {
            list = &AddNewList(seed);
            list->SetProvider(numbers_);
            // DescribeNewListLike leaves this out, because it makes no difference at rest.
            if ((seed & 64) != 0) {
                list->SetComponentTransition(&Make<UIComponentTransition>());
            }
            const auto changeData = [this](auto&&...) { ChangeDataSometimes(); };
            list->SetOnScrollChangeCallback(changeData);
            list->SetOnScrollStateCallback(changeData);
            list->SetOnScrollFinishedCallback(changeData);
        }
        numbers_->onCall = [this] { ChangeDataSometimes(); };
        RunUntilIdle();
    }

    void End() {
        for (UIListContainer* list : lists_) {
            list->SetProvider(nullptr);
            root_.RemoveComponent(list->GetParent());
        }
    }

    /// Called by all listeners. Changes the data with a chance of 1 in 6, but at most
    /// `listenerChangesLeft_` times.
    void ChangeDataSometimes() {
        if (listenerChangesLeft_ > 0 && Between(0, 5) == 0) {
            --listenerChangesLeft_;
            actionLog_ << "(";
            ChangeData();
            actionLog_ << ")";
        }
    }

    void ChangeData() {
        auto& items = numbers_->items;
        const size_t at = AnyPosition();
        const size_t count = std::min<size_t>(Between(1, 4), items.size() - at);
        const auto begin = items.begin() + static_cast<ptrdiff_t>(at);
        // A list with few items only gets more.
        switch (items.size() < 5 ? 0 : Between(0, 3)) {
            case 0:
                actionLog_ << " insert " << at;
                items.insert(begin, nextNumber_++);
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemInserted, at);
            case 1:
                actionLog_ << " remove " << count << " at " << at;
                items.erase(begin, begin + static_cast<ptrdiff_t>(count));
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, at, count);
            case 2:
                actionLog_ << " change " << count << " at " << at;
                std::generate_n(begin, count, [this] { return nextNumber_++; });
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemRangeChanged, at, count);
            default:
                actionLog_ << " shuffle";
                std::shuffle(items.begin(), items.end(), random_);
                numbers_->NotifyObservers(&UIDataSetObserver::OnChanged);
        }
    }

    /// Moves a finger by these steps in the reading direction, and the content follows it. Does not
    /// lift the finger.
    void Drag(UIListContainer& list, std::initializer_list<int> steps) {
        Vector2<int> point;
        list.HandleScrollStart({});
        for (const int step : steps) {
            point += {list.IsLayoutRtl() ? -step : step, step};
            list.HandleScrollUpdate(DragUpdate(point));
            Tick();
        }
    }

    void DragAndFling(UIListContainer& list) {
        actionLog_ << " drag";
        Drag(list, {Between(-40, 40), Between(-40, 40), Between(-40, 40)});
        // Half of the drags end without a fling.
        const int speed = Between(0, 1) * Between(-3000, 3000);
        list.HandleScrollEnd(DragEnd({speed, speed}));
    }

    void TurnWheel(UIListContainer& list) {
        actionLog_ << " turn";
        list.OnNonTouchScrollStart({});
        for (int i = 0; i < 3; ++i) {
            const auto step = static_cast<float>(Between(-60, 60));
            list.OnNonTouchScrollUpdate({}, step, step);
            Tick();
        }
        list.OnNonTouchScrollEnd();
    }

    void LeaveAndReturn(UIListContainer& list) {
        actionLog_ << " leave";
        UIComponentContainer& parent = *list.GetParent();
        parent.RemoveComponent(&list);
        ChangeData();
        Tick();
        parent.AddComponent(&list);
    }

    /// Plays a scene transition from the list to an empty page, and back to the list.
    void SwitchScenes(UIListContainer& list) {
        actionLog_ << " switch";
        UIComponentContainer& parent = *list.GetParent();
        TransitionScheduler scheduler;
        scheduler.SetTransition(&fade_);
        for (UIComponentContainer* page :
             {&Make<UIComponentContainer>(), static_cast<UIComponentContainer*>(&list)}) {
            TransitionScene scene(&parent, page);
            scheduler.StartTransition(&scene);
            for (int frames = Between(0, 20); frames > 0; --frames) {
                Tick();
            }
            ChangeData();
        }
    }

    void DoRandomAction() {
        listenerChangesLeft_ = 2;
        UIListContainer& list = *lists_[Between(0, 1)];
        // A list in central scroll mode comes to rest with an item in the centre. Actions 0 and 1
        // could leave none there, so that mode does without them.
        switch (Between(list.GetCentralScrollMode() ? 2 : 0, 11)) {
            case 0: {
                const int by = Between(-300, 300);
                actionLog_ << " by " << by;
                return list.ScrollBy(by, by);
            }
            case 1:
                actionLog_ << " focus";
                if (UIComponent* item = list.GetItemAt(Between(0, 5))) {
                    item->RequestFocus();
                }
                return;
            case 2:
            case 3:
                return ChangeData();
            case 4:
                actionLog_ << " size";
                list.SetWidth(Between(80, SIZE));
                return list.SetHeight(Between(80, SIZE));
            case 5:
            case 6:
                return DragAndFling(list);
            case 7:
                return TurnWheel(list);
            case 8:
                return LeaveAndReturn(list);
            case 9: {
                const int to = AnyPosition();
                actionLog_ << " to " << to;
                return list.ScrollToItem(to);
            }
            case 10:
                return SwitchScenes(list);
            default:
                actionLog_ << " wait";
                for (int frames = Between(1, 12); frames > 0; --frames) {
                    Tick();
                }
        }
    }

    /// Describes the visible items: position, number, area, and the position, alpha and scale of
    /// their layers.
    std::string DescribeVisibleItems(UIListContainer& list) {
        std::ostringstream description;
        for (size_t i = 0; i < list.GetItemCount(); ++i) {
            const UIComponent* item = list.GetItemAt(i);
            const bool isVisible = item != nullptr && item->GetRight() > 0 &&
                                   item->GetBottom() > 0 && item->GetLeft() < list.GetWidth() &&
                                   item->GetTop() < list.GetHeight();
            if (isVisible) {
                const UILayerGroup& layers = item->GetLayerGroup();
                description << list.GetItemPos(item) << ": " << item->GetId() << " "
                            << AreaOf(*item) << " at " << layers.GetX() << "," << layers.GetY()
                            << " " << layers.GetAlpha() << " " << layers.GetScaleX() << "\n";
            }
        }
        return description.str();
    }

    /// Returns where the item starts on the axis that scrolls, in the reading direction.
    static int StartOf(const UIListContainer& list, size_t position) {
        const UIComponent* item = list.GetCachedComponent(position);
        return item == nullptr               ? 0
               : list.IsVerticalScrollable() ? item->GetTop()
               : list.IsLayoutRtl()          ? list.GetWidth() - item->GetRight()
                                             : item->GetLeft();
    }

    /// Scrolls a new list with the settings of `seed` to the same place as `model`, and describes
    /// what it shows.
    std::string DescribeNewListLike(UIListContainer& model, unsigned seed) {
        UIListContainer& list = AddNewList(seed);
        list.SetWidth(model.GetWidth());
        list.SetHeight(model.GetHeight());
        list.SetProvider(numbers_);
        RunUntilIdle();
        const size_t position = model.GetCentralScrollMode()
                                    ? model.GetItemPos(model.GetCenterItemComponent())
                                    : model.GetFirstVisiblePosition();

        // This shows the item at the start of the view, or in central scroll mode in its centre.
        // Then the finger moves it to where the model shows it.
        list.ScrollToItem(position);
        RunUntilIdle();
        if (const int distance = StartOf(model, position) - StartOf(list, position);
            distance != 0) {
            Drag(list, {distance});
            list.HandleScrollEnd({});
            RunUntilIdle();
        }

        const std::string description = DescribeVisibleItems(list);
        list.SetProvider(nullptr);
        root_.RemoveComponent(list.GetParent());
        return description;
    }

    TransitionFade fade_;
    std::mt19937 random_;
    Numbers* numbers_ = nullptr;
    UIListContainer* lists_[2] = {};
    int nextNumber_ = 0;
    int listenerChangesLeft_ = 0;  // changes of the data that listeners may still make
    std::ostringstream actionLog_;
};

TEST_F(RandomLists, ListAtRestLooksLikeNewList) {
    // Seven bits of the seed are settings, so these seeds play each combination once.
    for (unsigned seed = 0; seed < 128; ++seed) {
        Begin(seed);
        for (int action = 0; action < 8; ++action) {
            DoRandomAction();
        }
        listenerChangesLeft_ = 0;

        RunUntilIdle();
        SCOPED_TRACE(testing::Message() << "seed " << seed << ":" << actionLog_.str());
        for (UIListContainer* list : lists_) {
            EXPECT_EQ(list->GetScrollState(), UIComponent::ScrollState::IDLE);
            ASSERT_EQ(DescribeVisibleItems(*list), DescribeNewListLike(*list, seed));
        }
        End();
    }
}

}  // namespace
}  // namespace KIVO::QOR
