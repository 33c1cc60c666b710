// Makes random changes to scenes while transitions switch between them. Meanwhile, children of the
// scenes and items of their lists are animated too. When all animations have ended, each scene has
// to look like a new one that is built from the same data.
#include <iterator>
#include <random>
#include <sstream>

#include "base/logger.h"
#include "gtest/gtest.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/window_scene_manager.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_stack_layout.h"
#include "qor/list/animation/ui_default_item_animation.h"
#include "qor/list/layout/ui_list_linear_layout_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/transition/transition_change_bounds.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_group.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qor/transition/transition_slide.h"
#include "testing/animation_fixture.h"
#include "testing/list_items.h"

namespace KIVO::QOR {
namespace {

/// A list with animated items. Their alpha, translation and scale depend on the id of the item and
/// on how often it has changed.
struct List {
    List() {
        component.SetListCachedPool(&pool);
        component.SetListLayoutManager(&manager);
        component.SetItemAnimation(&animation);
        provider.recordsCalls = false;  // this test reads none
        provider.itemSize = 10;
        provider.onBind = [](ItemOwner& owner, int) {
            const int look = static_cast<int>(owner.item.id) + owner.item.version;
            owner.view->SetAlpha(look % 3 == 0 ? 0.123f : 1);
            owner.view->SetTranslationX(static_cast<float>(look % 2 * 7));
            owner.view->SetScaleY(look % 4 == 0 ? 0.5f : 1);
        };
    }

    VectorProvider provider;
    HoldingPool pool;
    UIDefaultItemAnimation animation;
    UIListLinearLayoutManager manager;
    UIListComponent component;
};

class RandomScenes : public AnimationFixture {
protected:
    struct Card {
        Vector2<int> size;
        int raise = 0;  // the vertical translation
        float alpha = 1;
        UIComponent* component = nullptr;
    };
    /// A title, a row of cards, a picture and a list. The pictures of all scenes are one shared
    /// element.
    struct Scene {
        int titleHeight = 10;
        int pictureRaise = 0;  // the vertical translation
        std::vector<Card> cards;
        UIDirectionalLayout* page = nullptr;
        UIDirectionalLayout* row = nullptr;
        UIComponent* title = nullptr;
        UIComponent* picture = nullptr;
        List* list = nullptr;
    };

    RandomScenes() {
        SetGlobalLogLevel(Logger::FATAL);
        group_.AddTransition(&fade_);
        group_.AddTransition(&slide_);
        root_.AddComponent(&stage_, MATCH_PARENT, MATCH_PARENT);
    }
    ~RandomScenes() override { SetGlobalLogLevel(Logger::INFO); }

    int RandomBelow(int count) { return static_cast<int>(random_() % count); }
    template <typename T>
    T& OneOf(std::vector<T>& all) {
        return all[RandomBelow(static_cast<int>(all.size()))];
    }

    // The scenes. ---------------------------------------------------------------------------------

    UIComponent& Build(Card& card) {
        card.component = &Make<UIComponent>();
        card.component->SetWidth(card.size.x);
        card.component->SetHeight(card.size.y);
        card.component->SetTranslationY(static_cast<float>(card.raise));
        card.component->SetAlpha(card.alpha);
        return *card.component;
    }

    /// Creates the components of the scene. A list that was there before leaves its items to the
    /// new one.
    void Build(Scene& scene, bool animatesLayouts) {
        scene.page = &Make<UIDirectionalLayout>();
        scene.row = &Make<UIDirectionalLayout>();
        scene.title = &Make<UIComponent>();
        scene.picture = &Make<UIComponent>();
        scene.page->SetId(1);
        scene.page->SetWidth(MATCH_PARENT);
        scene.page->SetHeight(MATCH_PARENT);
        scene.picture->SetId(2);
        scene.picture->SetTransitionSymbol("picture");
        scene.picture->SetTranslationY(static_cast<float>(scene.pictureRaise));
        scene.row->SetOrientation(UILayoutManager::HORIZONTAL);
        if (animatesLayouts) {
            scene.row->SetComponentTransition(&Make<UIComponentTransition>());
            scene.page->SetComponentTransition(&Make<UIComponentTransition>());
        }
        scene.page->AddComponent(scene.title, MATCH_PARENT, scene.titleHeight);
        scene.page->AddComponent(scene.row, MATCH_PARENT, MATCH_CONTENT);
        scene.page->AddComponent(scene.picture, 20, 10);
        const List* const oldList = scene.list;
        scene.list = &Make<List>();
        scene.list->provider.Fill(4);
        if (oldList != nullptr) {
            scene.list->provider.items = oldList->provider.items;
        }
        scene.list->component.SetProvider(&scene.list->provider);
        scene.page->AddComponent(&scene.list->component, MATCH_PARENT, 30);
        for (Card& card : scene.cards) {
            scene.row->AddComponent(&Build(card));
        }
    }

    void Show(const Scene& scene) {
        stage_.RemoveRemoveAllComponents();
        stage_.AddComponent(scene.page);
        ShowFirstItems();
    }
    /// Finishes all animations, and scrolls the lists to their start, where new lists begin.
    void ShowFirstItems() {
        FinishAnimations();
        for (const Scene& scene : scenes_) {
            scene.list->component.ScrollToPosition(0);
        }
        FinishAnimations();
    }

    /// Advances the clock until all animations have ended, also those that begin when others end.
    void FinishAnimations() {
        Draw();
        for (int i = 0; i < 4; ++i) {
            AdvanceAnimators(700);
        }
    }

    /// Writes how the component and its descendants are drawn.
    static void Describe(const UIComponent& component, std::ostream& out) {
        const UILayerGroup& layers = component.GetLayerGroup();
        out << layers.GetX() << "," << layers.GetY() << " " << component.GetWidth() << "x"
            << component.GetHeight() << " alpha " << layers.GetAlpha() << " scale "
            << layers.GetScaleX() << "," << layers.GetScaleY()
            << (component.IsShown() ? "\n" : " hidden\n");
        if (const auto* container = QorDynamicCast<UIComponentContainer>(&component)) {
            for (size_t i = 0; i < container->GetChildCount(); ++i) {
                Describe(*container->GetChildAt(i), out);
            }
        }
    }
    std::string Describe() {
        std::ostringstream out;
        Describe(stage_, out);
        return out.str();
    }

    // Changes. ------------------------------------------------------------------------------------

    void Switch(Scene& scene) {
        Transition* const transitions[] = {&move_, &fade_, &slide_, &zoom_, &group_};
        TransitionScheduler scheduler;
        scheduler.SetTransition(transitions[RandomBelow(static_cast<int>(std::size(transitions)))]);
        scheduler.GetTransition()->SetDuration(static_cast<float>(100 + 100 * RandomBelow(5)));
        TransitionScene next(&stage_, scene.page);
        scheduler.StartTransition(&next);
        shown_ = &scene;
    }

    void Insert(Scene& scene, const Card& card) {
        const int index = RandomBelow(static_cast<int>(scene.cards.size()) + 1);
        scene.cards.insert(scene.cards.begin() + index, card);
        scene.row->AddComponent(card.component, index, nullptr);
    }
    Card Take(Scene& scene) {
        const Card card = scene.cards.back();
        scene.cards.pop_back();
        scene.row->RemoveComponent(card.component);
        return card;
    }

    void AddCard(Scene& scene) {
        Card card{{5 + RandomBelow(20), 5 + RandomBelow(20)}};
        Build(card);
        Insert(scene, card);
    }
    void RemoveCard(Scene& scene) {
        if (!scene.cards.empty()) {
            Take(scene);
        }
    }
    void MoveCard(Scene& scene) {
        if (!scene.cards.empty()) {
            Insert(OneOf(scenes_), Take(scene));
        }
    }
    void RaiseCard(Scene& scene) {
        if (!scene.cards.empty()) {
            Card& card = OneOf(scene.cards);
            card.raise = card.raise == 0 ? -10 : 0;
            card.component->SetTranslationY(static_cast<float>(card.raise));
        }
    }
    void FadeCard(Scene& scene) {
        if (!scene.cards.empty()) {
            Card& card = OneOf(scene.cards);
            card.alpha = card.alpha < 1 ? 1 : 0.123f;  // a value that no animation passes
            card.component->SetAlpha(card.alpha);
        }
    }
    void ChangeItems(Scene& scene) {
        VectorProvider& provider = scene.list->provider;
        const int count = provider.GetItemCount();
        if (count == 0 || RandomBelow(3) == 0) {
            return provider.Insert(RandomBelow(count + 1));
        }
        const int position = RandomBelow(count);
        RandomBelow(2) == 0 ? provider.Change(position) : provider.Remove(position);
    }
    void RaisePicture(Scene& scene) {
        scene.pictureRaise = scene.pictureRaise == 0 ? -10 : 0;
        scene.picture->SetTranslationY(static_cast<float>(scene.pictureRaise));
    }
    void ResizeTitle(Scene& scene) {
        scene.titleHeight = scene.titleHeight == 10 ? 30 : 10;
        scene.title->SetHeight(scene.titleHeight);
    }
    void ResizeWindow(Scene& /*scene*/) {
        Window().Resize(SIZE - 10 * RandomBelow(3), SIZE - 10 * RandomBelow(3));
    }

    void MakeRandomChange() {
        // What is listed twice is done twice as often.
        const struct {
            const char* name;
            void (RandomScenes::*change)(Scene&);
        } changes[] = {
            {"switch to", &RandomScenes::Switch},  {"switch to", &RandomScenes::Switch},
            {"add", &RandomScenes::AddCard},       {"remove", &RandomScenes::RemoveCard},
            {"move", &RandomScenes::MoveCard},     {"raise", &RandomScenes::RaiseCard},
            {"fade", &RandomScenes::FadeCard},     {"picture", &RandomScenes::RaisePicture},
            {"title", &RandomScenes::ResizeTitle}, {"window", &RandomScenes::ResizeWindow},
            {"items", &RandomScenes::ChangeItems}, {"items", &RandomScenes::ChangeItems},
        };
        const int index = RandomBelow(static_cast<int>(scenes_.size()));
        const auto& [name, change] = changes[RandomBelow(static_cast<int>(std::size(changes)))];
        actionLog_ << ", " << name << " " << index;
        (this->*change)(scenes_[index]);
    }

    UIStackLayout& stage_ = Make<UIStackLayout>();
    std::vector<Scene> scenes_;
    Scene* shown_ = nullptr;
    Transition move_;
    TransitionFade fade_;
    TransitionSlide slide_{SlideType::FROM_RIGHT};
    TransitionChangeBounds zoom_{SlideType::FROM_LEFT};
    TransitionGroup group_;
    std::mt19937 random_;
    std::ostringstream actionLog_;  // the changes so far, for the message of a failure
};

TEST_F(RandomScenes, ChangedScenesLookLikeNewOnes) {
    for (int seed = 0; seed < 130; ++seed) {
        // 1. Build three scenes, and show the first.
        random_.seed(seed);
        actionLog_.str("");
        scenes_.assign(3, Scene());
        for (Scene& scene : scenes_) {
            scene.cards.assign(RandomBelow(4), Card{{10, 10}});
            Build(scene, /*animatesLayouts=*/true);
        }
        Window().Resize(SIZE, SIZE);
        shown_ = &scenes_[0];
        Show(*shown_);
        // 2. Make changes, often while earlier ones are still animated.
        for (int i = 0; i < 10; ++i) {
            MakeRandomChange();
            if (const int ms = RandomBelow(5) * RandomBelow(80); ms > 0) {
                actionLog_ << ", " << ms << " ms";
                AdvanceAnimators(ms);
            }
        }
        ShowFirstItems();

        SCOPED_TRACE(testing::Message() << "seed " << seed << actionLog_.str());
        // 3. Show each scene again. The one that was shown last has to look as before.
        const std::string lookAfterChanges = Describe();
        std::vector<std::string> looks;
        for (const Scene& scene : scenes_) {
            Show(scene);
            looks.push_back(Describe());
        }
        ASSERT_EQ(lookAfterChanges, looks[shown_ - scenes_.data()]);
        // 4. Compare each scene with a new one.
        for (size_t i = 0; i < scenes_.size(); ++i) {
            Build(scenes_[i], /*animatesLayouts=*/false);
            Show(scenes_[i]);
            ASSERT_EQ(looks[i], Describe()) << "scene " << i;
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
