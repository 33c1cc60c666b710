// Tests of natives that need a component class of the test's own.

#include "kivo_qor_components_Component.h"
#include "kivo_qor_components_ComponentSaveState.h"
#include "qor/component/save_state_value.h"
#include "qor/component/ui_component.h"
#include "qorcoreui_adapter/host/handle.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using ComponentNatives = HostFixture;

struct Counter : UIComponent {
    void OnSaveState(SaveStateMap& state) override { state["count"] = SaveStateValue(count); }
    void OnRestoreState(const SaveStateMap& state) override {
        count = *state.at("count").Get<int>();
    }

    int count = 0;
};

TEST_F(ComponentNatives, SavedStateIsRestoredInAnotherComponent) {
    Counter saved;
    Counter restored;
    saved.count = 7;

    // The second argument of a native is the host object or class. These natives do not use it.
    const jlong state =
        Java_kivo_qor_components_ComponentSaveState_nativeGetMapHandle(env_, nullptr);
    Java_kivo_qor_components_Component_nativeOnSaveState(env_, nullptr, ToHandle(&saved), state);
    Java_kivo_qor_components_Component_nativeOnRestoreState(env_, nullptr, ToHandle(&restored),
                                                            state);
    Java_kivo_qor_components_ComponentSaveState_00024SaveStateMapCleaner_nativeMapRelease(
        env_, nullptr, state);

    EXPECT_EQ(restored.count, 7);
}

}  // namespace
}  // namespace KIVO::QOR
