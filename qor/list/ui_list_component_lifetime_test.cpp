// The application releases a list or its parts, or exchanges them, in the middle of its work: at
// each call that it gets in turn.
#include <functional>
#include <memory>
#include <typeinfo>

#include "base/logger.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// Calls `onCall` from each hook that is no mere question.
struct CallingProvider : VectorProvider {
    CallingProvider() {
        takesNotes = false;
        Fill(30);
        onBind = [this](ItemOwner&, int) { CallIfSet(onCall); };
    }
    UIComponentOwner* OnCreateComponentOwner(UIComponentContainer& list, int type) override {
        CallIfSet(onCall);
        return VectorProvider::OnCreateComponentOwner(list, type);
    }
    void OnBoundToListContainer(UIComponentContainer&) override { CallIfSet(onCall); }
    void OnUnboundFromListContainer(UIComponentContainer&) override { CallIfSet(onCall); }
    void OnViewBoundToWindow(UIComponentOwner&) override { CallIfSet(onCall); }
    void OnViewUnboundFromWindow(UIComponentOwner&) override { CallIfSet(onCall); }
    void OnComponentOwnerToCachePool(UIComponentOwner&) override { CallIfSet(onCall); }
    void HoldComponentOwner(UIComponentOwner&) override { CallIfSet(onCall); }
    void ReleaseComponentOwner(UIComponentOwner&) override { CallIfSet(onCall); }

    std::function<void()> onCall;
};

/// A list, and all that it may be given.
struct Stage {
    CallingProvider provider;
    CallingProvider nextProvider;
    CallingProvider lastProvider;
    HoldingPool pool;
    RecordingAnimation animation;
    HostOwned<UIListLayoutManager> manager;
    UIListLinearLayoutManager nextManager;
    HostOwned<UIListComponent> list = MakeHostOwned<UIListComponent>();
};

using Step = std::function<void(Stage&)>;

struct Work {
    const char* name;
    Step begin;  // a frame follows, and then the end of the animations
};

void UpdateInEveryWay(Stage& stage) {
    stage.provider.Change(1);
    stage.provider.Remove(2, 2);
    stage.provider.Change(3);
    stage.provider.Move(4, 20);
    stage.provider.Insert(3);
}

const Work WORKS[] = {
    {"SetProvider", [](Stage& s) { s.list->SetProvider(&s.nextProvider); }},
    {"SwapProvider", [](Stage& s) { s.list->SwapProvider(&s.nextProvider, false); }},
    {"SetManager", [](Stage& s) { s.list->SetListLayoutManager(&s.nextManager); }},
    {"SetChildCacheSize", [](Stage& s) { s.list->SetChildCacheSize(0); }},
    {"ChangeOfAllData", [](Stage& s) { s.provider.NotifyDataChanged(); }},
    {"Scroll", [](Stage& s) { s.list->ScrollBy(0, 70); }},
    {"Updates", UpdateInEveryWay},
    {"AnimatedUpdates",
     [](Stage& s) {
         s.list->SetItemAnimation(&s.animation);
         UpdateInEveryWay(s);
     }},
    {"UpdatesWhileMeasuring",
     [](Stage& s) {
         s.list->SetWidth(MATCH_CONTENT);
         UpdateInEveryWay(s);
     }},
    {"ChangesAtAFixedSize",
     [](Stage& s) {
         s.list->SetIsFixedSize(true);
         s.provider.Change(0, 5);
     }},
};

class ListLifetime : public InputFixture, public testing::WithParamInterface<Work> {
protected:
    ListLifetime() { SetGlobalLogLevel(Logger::WARN); }
    ~ListLifetime() override { SetGlobalLogLevel(Logger::INFO); }

    /// Once for each call that the work makes, with each kind of layout manager.
    void InterruptEverywhere(const Step& deed, const Step& check) {
        InterruptWith<UIListLinearLayoutManager>(deed, check);
        InterruptWith<UIListGridLayoutManager>(deed, check);
        InterruptWith<UIListStaggeredGridLayoutManager>(deed, check);
    }

private:
    template <typename Manager>
    void InterruptWith(const Step& deed, const Step& check) {
        for (int call = 1; !HasFailure(); ++call) {
            SCOPED_TRACE(testing::Message() << typeid(Manager).name() << ", call " << call);
            Stage stage;
            stage.manager = MakeHostOwned<Manager>();
            if (!InterruptAt(call, stage, deed)) {
                EXPECT_GT(call, 1);
                return;
            }
            check(stage);
        }
    }

    /// False when the work is done with fewer calls.
    bool InterruptAt(int call, Stage& stage, const Step& deed) {
        Place(root_, *stage.list, {0, 0, 100, 100});
        stage.list->SetLaneCount(1);
        stage.list->SetListCachedPool(&stage.pool);
        stage.list->SetListLayoutManager(stage.manager.get());
        stage.list->SetProvider(&stage.provider);
        Tick();
        stage.list->ScrollBy(0, 70);  // the items 1 and 2 stay in the puddle

        const auto count = [&](auto...) {
            if (--call == 0) {
                deed(stage);
            }
        };
        stage.provider.onCall = stage.nextProvider.onCall = count;
        const auto recycling = std::make_shared<OnCachePolicyCallbacks>();
        recycling->onRecycled = count;
        stage.list->AddCachePolicyCallback(recycling);
        const auto children = std::make_shared<OnChildBoundStateChangeCallbacks>();
        children->onBound = children->onUnbound = count;
        stage.list->AddOnChildBoundStateChangeCallback(children);

        GetParam().begin(stage);
        Tick();
        stage.animation.EndAnimations();
        stage.provider.onCall = stage.nextProvider.onCall = nullptr;
        if (stage.list != nullptr) {
            stage.list->RemoveCachePolicyCallback(recycling);
            stage.list->ClearOnChildBoundStateChangeCallbacks();
        }
        Tick();
        stage.animation.EndAnimations();
        return call <= 0;
    }
};

TEST_P(ListLifetime, TheListMayBeReleased) {
    InterruptEverywhere([](Stage& s) { s.list.reset(); },
                        [](Stage& s) {
                            EXPECT_FALSE(s.provider.HasObservers());
                            EXPECT_FALSE(s.nextProvider.HasObservers());
                            EXPECT_EQ(s.manager->GetListComponent(), nullptr);
                            EXPECT_EQ(s.nextManager.GetListComponent(), nullptr);
                        });
}

TEST_P(ListLifetime, TheLayoutManagerMayBeExchangedOrReleased) {
    const Step DEEDS[] = {
        [](Stage& s) { s.list->SetListLayoutManager(&s.nextManager); },
        [](Stage& s) { s.manager.reset(); },
    };
    for (const Step& deed : DEEDS) {
        InterruptEverywhere(deed, [this](Stage& s) {
            s.manager.reset();
            s.list->SetListLayoutManager(&s.nextManager);
            Tick();
            EXPECT_EQ(s.nextManager.GetListComponent(), s.list.get());
            EXPECT_EQ(s.list->GetChildCount(), 5u);
        });
    }
}

TEST_P(ListLifetime, TheProviderMayBeExchanged) {
    InterruptEverywhere(
        [](Stage& s) { s.list->SetProvider(&s.lastProvider); },
        [](Stage& s) {
            EXPECT_EQ(s.list->GetProvider(), &s.lastProvider);
            EXPECT_TRUE(s.lastProvider.HasObservers());
            EXPECT_FALSE(s.provider.HasObservers());
            EXPECT_FALSE(s.nextProvider.HasObservers());
            EXPECT_GE(s.list->GetChildCount(), 5u);
            s.list->ForEachChild([&](const UIComponent& child) {
                EXPECT_EQ(UIListComponent::GetChildComponentOwnerIn(&child)->GetBindingProvider(),
                          &s.lastProvider);
            });
        });
}

INSTANTIATE_TEST_SUITE_P(During, ListLifetime, testing::ValuesIn(WORKS),
                         [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace KIVO::QOR
