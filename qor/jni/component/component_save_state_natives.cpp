#include "kivo_qor_components_ComponentSaveState.h"
#include "qor/component/save_state_value.h"
#include "qor/device/parcel.h"
#include "qorcoreui_adapter/jni/host_fields.h"
#include "qorcoreui_adapter/jni/native.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<SaveStateMap> SELF;

InheritedField g_parcelField("nativeHandle", "J");

bool FindParcel(JNIEnv* env, jobject hostParcel, KIVO::Parcel*& parcel) {
    return RequireObject(g_parcelField.ReadHandle(env, hostParcel), parcel,
                         "Failed to get native Parcel");
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_ComponentSaveState

STATIC_NATIVE(jlong, nativeGetMapHandle) {
    return ToHandle(new SaveStateMap());
}

STATIC_NATIVE(void, nativeMarshalling, jlong handle, jobject hostParcel) {
    SaveStateMap* state = nullptr;
    KIVO::Parcel* parcel = nullptr;
    if (SELF.Find(handle, state) && FindParcel(env, hostParcel, parcel)) {
        SaveStateValue::MarshallingMap(*parcel, *state);
    }
}

STATIC_NATIVE(void, nativeUnMarshalling, jlong handle, jobject hostParcel) {
    SaveStateMap* state = nullptr;
    KIVO::Parcel* parcel = nullptr;
    if (SELF.Find(handle, state) && FindParcel(env, hostParcel, parcel)) {
        SaveStateValue::UnMarshallingMap(*parcel, *state);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_ComponentSaveState_00024SaveStateMapCleaner

STATIC_NATIVE(void, nativeMapRelease, jlong handle) {
    delete SELF(handle);
}
