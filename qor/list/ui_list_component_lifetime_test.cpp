// A list calls the application during its operations. In any of these calls, the application may
// release the list, or release or replace its layout manager and its provider.
#include <functional>
#include <memory>
#include <typeinfo>

#include "gtest/gtest.h"
#include "qor/list/layout/grid/ui_list_grid_layout_manager.h"
#include "qor/list/layout/staggered/ui_list_staggered_grid_layout_manager.h"
#include "testing/list_fixture.h"

namespace KIVO::QOR {
namespace {

/// Calls `onCall` from each function in which the application may release or replace parts of the
/// list. It must not do so in functions that only answer a question, such as GetItemCount.
struct CallingProvider : VectorProvider {
    CallingProvider() {
        recordsCalls = false;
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

/// A list, and what can be set on it.
struct Stage {
    CallingProvider provider;
    CallingProvider nextProvider;  // some operations give it to the list
    CallingProvider lastProvider;  // an interruption gives it to the list
    HoldingPool pool;
    RecordingAnimation animation;
    HostOwned<UIListLayoutManager> manager;
    UIListLinearLayoutManager nextManager;
    HostOwned<UIListComponent> list = MakeHostOwned<UIListComponent>();
};

using Step = std::function<void(Stage&)>;

struct Operation {
    const char* name;
    Step begin;  // then a frame is drawn, and the animations end
};

void MakeAllKindsOfChanges(Stage& stage) {
    stage.provider.Change(1);
    stage.provider.Remove(2, 2);
    stage.provider.Change(3);
    stage.provider.Move(4, 20);
    stage.provider.Insert(3);
}

const Operation OPERATIONS[] = {
    {"SetProvider", [](Stage& s) { s.list->SetProvider(&s.nextProvider); }},
    {"SwapProvider",
     [](Stage& s) {
         s.list->SwapProvider(&s.nextProvider, /*removeAndRecycleExistingViews=*/false);
     }},
    {"SetManager", [](Stage& s) { s.list->SetListLayoutManager(&s.nextManager); }},
    {"SetChildCacheSize", [](Stage& s) { s.list->SetChildCacheSize(0); }},
    {"ChangeOfAllData", [](Stage& s) { s.provider.NotifyDataChanged(); }},
    {"Scroll", [](Stage& s) { s.list->ScrollBy(0, 70); }},
    {"Updates", MakeAllKindsOfChanges},
    {"AnimatedUpdates",
     [](Stage& s) {
         s.list->SetItemAnimation(&s.animation);
         MakeAllKindsOfChanges(s);
     }},
    {"UpdatesWhileMeasuring",
     [](Stage& s) {
         s.list->SetWidth(MATCH_CONTENT);
         MakeAllKindsOfChanges(s);
     }},
    {"ChangesAtAFixedSize",
     [](Stage& s) {
         s.list->SetIsFixedSize(true);
         s.provider.Change(0, 5);
     }},
};

class ListLifetime : public InputFixture, public testing::WithParamInterface<Operation> {
protected:
    /// Runs the operation again and again, with each layout manager. In the first run,
    /// `interruption` comes in the first call to the application, in the next run in the second
    /// call, and so on, until there is no such call. `check` follows each interrupted run.
    void InterruptEverywhere(const Step& interruption, const Step& check) {
        InterruptWith<UIListLinearLayoutManager>(interruption, check);
        InterruptWith<UIListGridLayoutManager>(interruption, check);
        InterruptWith<UIListStaggeredGridLayoutManager>(interruption, check);
    }

private:
    template <typename Manager>
    void InterruptWith(const Step& interruption, const Step& check) {
        for (int call = 1; !HasFailure(); ++call) {
            SCOPED_TRACE(testing::Message() << typeid(Manager).name() << ", call " << call);
            Stage stage;
            stage.manager = MakeHostOwned<Manager>();
            if (!InterruptAt(call, stage, interruption)) {
                EXPECT_GT(call, 1);  // the operation has made a call
                return;
            }
            check(stage);
        }
    }

    /// Runs the operation, and calls `interruption` in the call with the number `call`, from 1.
    /// Returns false if the operation makes fewer calls.
    bool InterruptAt(int call, Stage& stage, const Step& interruption) {
        int callsLeft = call;
        // 1. Show a list that has some recycled items.
        Place(root_, *stage.list, {0, 0, 100, 100});
        stage.list->SetLaneCount(1);  // the other managers then look like the linear one
        stage.list->SetListCachedPool(&stage.pool);
        stage.list->SetListLayoutManager(stage.manager.get());
        stage.list->SetProvider(&stage.provider);
        Tick();
        stage.list->ScrollBy(0, 70);  // items 0 to 2 leave; the last two stay in the puddle

        // 2. Count the calls to the provider and to the listeners.
        const auto countCall = [&](auto...) {
            if (--callsLeft == 0) {
                interruption(stage);
            }
        };
        stage.provider.onCall = stage.nextProvider.onCall = countCall;
        const auto recycledListener = std::make_shared<OnCachePolicyCallbacks>();
        recycledListener->onRecycled = countCall;
        stage.list->AddCachePolicyCallback(recycledListener);
        const auto childListener = std::make_shared<OnChildBoundStateChangeCallbacks>();
        childListener->onBound = childListener->onUnbound = countCall;
        stage.list->AddOnChildBoundStateChangeCallback(childListener);

        // 3. Run the operation. Then draw a frame without counting.
        GetParam().begin(stage);
        Tick();
        stage.animation.EndAnimations();
        stage.provider.onCall = stage.nextProvider.onCall = nullptr;
        if (stage.list != nullptr) {
            stage.list->RemoveCachePolicyCallback(recycledListener);
            stage.list->ClearOnChildBoundStateChangeCallbacks();
        }
        Tick();
        stage.animation.EndAnimations();
        return callsLeft <= 0;
    }
};

TEST_P(ListLifetime, ListMayBeReleased) {
    InterruptEverywhere([](Stage& s) { s.list.reset(); },
                        [](Stage& s) {
                            EXPECT_FALSE(s.provider.HasObservers());
                            EXPECT_FALSE(s.nextProvider.HasObservers());
                            EXPECT_EQ(s.manager->GetListComponent(), nullptr);
                            EXPECT_EQ(s.nextManager.GetListComponent(), nullptr);
                        });
}

TEST_P(ListLifetime, LayoutManagerMayBeReplacedOrReleased) {
    const Step INTERRUPTIONS[] = {
        [](Stage& s) { s.list->SetListLayoutManager(&s.nextManager); },
        [](Stage& s) { s.manager.reset(); },
    };
    for (const Step& interruption : INTERRUPTIONS) {
        InterruptEverywhere(interruption, [this](Stage& s) {
            s.manager.reset();
            s.list->SetListLayoutManager(&s.nextManager);
            Tick();
            EXPECT_EQ(s.nextManager.GetListComponent(), s.list.get());
            EXPECT_EQ(s.list->GetChildCount(), 5u);  // 100 pixels, and 20 for each item
        });
    }
}

TEST_P(ListLifetime, ProviderMayBeReplaced) {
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

INSTANTIATE_TEST_SUITE_P(During, ListLifetime, testing::ValuesIn(OPERATIONS),
                         [](const auto& row) { return row.param.name; });

}  // namespace
}  // namespace KIVO::QOR
