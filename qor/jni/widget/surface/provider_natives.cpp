// The natives of SurfaceProvider and TextureProvider. Both host classes use a UISurfaceProvider.
#include <functional>
#include <string>

#include "kivo_qor_components_surfaceprovider_SurfaceProvider.h"
#include "kivo_qor_components_textureprovider_TextureProvider.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/surface/ui_surface_provider.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UISurfaceProvider> SELF;

struct ProviderClass {
    const char* name;
    bool getsAbsolutePosition;
};
constexpr ProviderClass SURFACE_PROVIDER{"kivo/qor/components/surfaceprovider/SurfaceProvider",
                                         /*getsAbsolutePosition=*/false};
constexpr ProviderClass TEXTURE_PROVIDER{"kivo/qor/components/textureprovider/TextureProvider",
                                         /*getsAbsolutePosition=*/true};

/// Makes the provider call the listener in the static field of its host class. All providers of
/// that class share the listener, so its methods take the provider as their first argument.
void InstallListener(JNIEnv* env, jobject hostSelf, jlong handle, const ProviderClass& type) {
    UISurfaceProvider* provider = SELF(handle);
    if (provider == nullptr) {
        return;
    }
    const std::string interface =
        std::string("L").append(type.name).append("$OnLayoutChangeListener;");
    const JniCallbackInterface hostListener(
        env, handle, hostSelf,
        {"ON_LAYOUT_CHANGE_LISTENER", interface.c_str(), JniCallbackBase::STATIC_FIELD});
    const auto method = [&](const char* name, const char* parameters) {
        const std::string signature =
            std::string("(L").append(type.name).append(";").append(parameters).append(")V");
        return hostListener.Method(name, signature.c_str()).GetCallbackWithThis();
    };

    provider->SetOnSetWidthCallback(method("onSetWidth", "I"));
    provider->SetOnSetHeightCallback(method("onSetHeight", "I"));
    const std::function<void(float, float)> onSetPosition = method("onSetPosition", "FF");
    provider->SetOnSetPositionCallback([onSetPosition](int x, int y) {
        onSetPosition(static_cast<float>(x), static_cast<float>(y));
    });
    // The engine calls this callback only after the first layout, despite the name of the setter.
    provider->SetAfterLayoutCallback(method("onFirstLayout", ""));
    if (type.getsAbsolutePosition) {
        provider->SetOnSetAbsPosition(method("onSetAbsPosition", "II"));
    }
}

}  // namespace

#define NATIVE_CLASS kivo_qor_components_surfaceprovider_SurfaceProvider

STATIC_NATIVE(jlong, nativeGetQORSurfaceProviderHandle) {
    return ToHandle(new UISurfaceProvider());
}

NATIVE(void, nativeSetOnLayoutChangeCallback, jlong handle) {
    InstallListener(env, hostSelf, handle, SURFACE_PROVIDER);
}

CALL(void, nativeRemoveFromWindow, OnRemoveFromWindow)

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_components_textureprovider_TextureProvider

STATIC_NATIVE(jlong, nativeGetQorTextureProviderHandle) {
    return ToHandle(new UISurfaceProvider());
}

NATIVE(void, nativeSetOnLayoutChangeCallback, jlong handle) {
    InstallListener(env, hostSelf, handle, TEXTURE_PROVIDER);
}

CALL(void, nativeRemoveFromWindow, OnRemoveFromWindow)

}  // namespace KIVO::QOR
