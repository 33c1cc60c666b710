// Fingers, commands, resizes, switches of scenes and changes of the data come as they like, also
// from listeners in the middle of each other. Left alone, a list has to show what a new one shows
// at the same place.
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

/// Its items are numbers, from which their lengths follow. Each list has components of its own.
struct Numbers : UIBaseItemProvider {
    size_t GetCount() const override { return items.size(); }
    void* GetItem(size_t) const override { return nullptr; }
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
    std::function<void()> onCall;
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

    /// The bits of the seed choose the settings.
    UIListContainer& NewList(unsigned seed) {
        auto& manager = Make<UIDirectionalLayoutManager>();
        auto& stage = Add<UIComponentContainer>(root_, {0, 0, SIZE, SIZE});
        auto& list = Add<UIListContainer>(stage, {0, 0, SIZE, SIZE});
        list.SetLayoutManager(&manager);
        list.SetOrientation(seed & 1);
        list.SetLayoutDirection((seed & 2) != 0 ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR);
        list.SetBoundarySwitch((seed & 4) != 0);
        list.SetExtraItemsNumber((seed & 8) != 0 ? 2 : 0);
        list.SetCentralScrollMode((seed & 16) != 0);
        list.SetReboundEffect((seed & 32) != 0);
        return list;
    }
    void Begin(unsigned seed) {
        random_.seed(seed);
        story_.str("");
        next_ = 0;
        numbers_ = &Make<Numbers>();
        numbers_->vertical = (seed & 1) != 0;
        for (int i = 0; i < 40; ++i) {
            numbers_->items.push_back(next_++);
        }
        for (UIListContainer*& list : lists_) {
            list = &NewList(seed);
            list->SetProvider(numbers_);
            if ((seed & 64) != 0) {
                list->SetComponentTransition(&Make<UIComponentTransition>());
            }
            const auto answer = [this](auto&&...) { ChangeDataSometimes(); };
            list->SetOnScrollChangeCallback(answer);
            list->SetOnScrollStateCallback(answer);
            list->SetOnScrollFinishedCallback(answer);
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

    /// Called by the listeners. Changes the data now and then, at most `answers_` times.
    void ChangeDataSometimes() {
        if (answers_ > 0 && Between(0, 5) == 0) {
            --answers_;
            story_ << "(";
            ChangeData();
            story_ << ")";
        }
    }

    void ChangeData() {
        auto& items = numbers_->items;
        const size_t at = AnyPosition();
        const size_t count = std::min<size_t>(Between(1, 4), items.size() - at);
        const auto begin = items.begin() + static_cast<ptrdiff_t>(at);
        switch (items.size() < 5 ? 0 : Between(0, 3)) {
            case 0:
                story_ << " insert " << at;
                items.insert(begin, next_++);
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemInserted, at);
            case 1:
                story_ << " remove " << count << " at " << at;
                items.erase(begin, begin + static_cast<ptrdiff_t>(count));
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemRangeRemoved, at, count);
            case 2:
                story_ << " change " << count << " at " << at;
                std::generate_n(begin, count, [this] { return next_++; });
                return numbers_->NotifyObservers(&UIDataSetObserver::OnItemRangeChanged, at, count);
            default:
                story_ << " shuffle";
                std::shuffle(items.begin(), items.end(), random_);
                numbers_->NotifyObservers(&UIDataSetObserver::OnChanged);
        }
    }

    /// By these steps in the direction of reading, without a release.
    void Drag(UIListContainer& list, std::initializer_list<int> steps) {
        Vector2<int> point;
        list.HandleScrollStart({});
        for (const int step : steps) {
            point += {list.IsLayoutRtl() ? -step : step, step};
            list.HandleScrollUpdate(DragUpdate(point));
            Tick();
        }
    }

    void DragAndThrow(UIListContainer& list) {
        story_ << " drag";
        Drag(list, {Between(-40, 40), Between(-40, 40), Between(-40, 40)});
        const int speed = Between(0, 1) * Between(-3000, 3000);
        list.HandleScrollEnd(DragEnd({speed, speed}));
    }

    void Turn(UIListContainer& list) {
        story_ << " turn";
        list.OnNonTouchScrollStart({});
        for (int i = 0; i < 3; ++i) {
            const auto step = static_cast<float>(Between(-60, 60));
            list.OnNonTouchScrollUpdate({}, step, step);
            Tick();
        }
        list.OnNonTouchScrollEnd();
    }

    void LeaveAndReturn(UIListContainer& list) {
        story_ << " leave";
        UIComponentContainer& stage = *list.GetParent();
        stage.RemoveComponent(&list);
        ChangeData();
        Tick();
        stage.AddComponent(&list);
    }

    void SwitchThereAndBack(UIListContainer& list) {
        story_ << " switch";
        UIComponentContainer& stage = *list.GetParent();
        TransitionScheduler scheduler;
        scheduler.SetTransition(&fade_);
        for (UIComponentContainer* page :
             {&Make<UIComponentContainer>(), static_cast<UIComponentContainer*>(&list)}) {
            TransitionScene scene(&stage, page);
            scheduler.StartTransition(&scene);
            for (int frames = Between(0, 20); frames > 0; --frames) {
                Tick();
            }
            ChangeData();
        }
    }

    void Act() {
        answers_ = 2;
        UIListContainer& list = *lists_[Between(0, 1)];
        // The first two may end between two items, where nothing rests in central scroll mode.
        switch (Between(list.GetCentralScrollMode() ? 2 : 0, 11)) {
            case 0: {
                const int by = Between(-300, 300);
                story_ << " by " << by;
                return list.ScrollBy(by, by);
            }
            case 1:
                story_ << " focus";
                if (UIComponent* item = list.GetItemAt(Between(0, 5))) {
                    item->RequestFocus();
                }
                return;
            case 2:
            case 3:
                return ChangeData();
            case 4:
                story_ << " size";
                list.SetWidth(Between(80, SIZE));
                return list.SetHeight(Between(80, SIZE));
            case 5:
            case 6:
                return DragAndThrow(list);
            case 7:
                return Turn(list);
            case 8:
                return LeaveAndReturn(list);
            case 9: {
                const int to = AnyPosition();
                story_ << " to " << to;
                return list.ScrollToItem(to);
            }
            case 10:
                return SwitchThereAndBack(list);
            default:
                story_ << " wait";
                for (int frames = Between(1, 12); frames > 0; --frames) {
                    Tick();
                }
        }
    }

    /// What shows, in the order of the positions.
    std::string Shown(UIListContainer& list) {
        std::ostringstream shown;
        for (size_t i = 0; i < list.GetItemCount(); ++i) {
            const UIComponent* item = list.GetItemAt(i);
            const bool inSight = item != nullptr && item->GetRight() > 0 && item->GetBottom() > 0 &&
                                 item->GetLeft() < list.GetWidth() &&
                                 item->GetTop() < list.GetHeight();
            if (inSight) {
                const UILayerGroup& look = item->GetLayerGroup();
                shown << list.GetItemPos(item) << ": " << item->GetId() << " " << AreaOf(*item)
                      << " at " << look.GetX() << "," << look.GetY() << " " << look.GetAlpha()
                      << " " << look.GetScaleX() << "\n";
            }
        }
        return shown.str();
    }

    /// Where the item starts on the axis that scrolls, in the direction of reading.
    static int StartOf(const UIListContainer& list, size_t position) {
        const UIComponent* item = list.GetCachedComponent(position);
        return item == nullptr               ? 0
               : list.IsVerticalScrollable() ? item->GetTop()
               : list.IsLayoutRtl()          ? list.GetWidth() - item->GetRight()
                                             : item->GetLeft();
    }

    /// By a new list that is taken to the place of another.
    std::string ShownAnewAt(UIListContainer& place, unsigned seed) {
        UIListContainer& list = NewList(seed);
        list.SetWidth(place.GetWidth());
        list.SetHeight(place.GetHeight());
        list.SetProvider(numbers_);
        RunUntilIdle();
        const size_t position = place.GetCentralScrollMode()
                                    ? place.GetItemPos(place.GetCenterItemComponent())
                                    : place.GetFirstVisiblePosition();
        list.ScrollToItem(position);
        RunUntilIdle();
        if (const int by = StartOf(place, position) - StartOf(list, position); by != 0) {
            Drag(list, {by});
            list.HandleScrollEnd({});
            RunUntilIdle();
        }
        const std::string shown = Shown(list);
        list.SetProvider(nullptr);
        root_.RemoveComponent(list.GetParent());
        return shown;
    }

    TransitionFade fade_;
    std::mt19937 random_;
    Numbers* numbers_ = nullptr;
    UIListContainer* lists_[2] = {};
    int next_ = 0;
    int answers_ = 0;  // changes that listeners may still make
    std::ostringstream story_;
};

TEST_F(RandomLists, ComeToRestAsNewOnesAtTheSamePlace) {
    for (unsigned seed = 0; seed < 128; ++seed) {
        Begin(seed);
        for (int act = 0; act < 8; ++act) {
            Act();
        }
        answers_ = 0;
        RunUntilIdle();
        SCOPED_TRACE(testing::Message() << "seed " << seed << ":" << story_.str());
        for (UIListContainer* list : lists_) {
            EXPECT_EQ(list->GetScrollState(), UIComponent::ScrollState::IDLE);
            ASSERT_EQ(Shown(*list), ShownAnewAt(*list, seed));
        }
        End();
    }
}

}  // namespace
}  // namespace KIVO::QOR
