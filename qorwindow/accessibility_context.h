#pragma once

#include <jni.h>

#include <optional>

#include "qorcoreui_adapter/host/global_wrapper.h"

namespace KIVO::QOR {

class UIComponentContainer;
class WindowSceneManager;

/// Keeps what the accessibility client has to know of a window: its kind, whether accessibility is
/// on, and two objects of the host. These are the context of the window, called ability, and the
/// component that the window shows, called content view.
class AccessibilityContext {
public:
    /// With this kind of window, the client is not told of new content, nor of the window's end.
    static constexpr int FLAG_WITHOUT_ACCESSIBILITY = 5;

    /// Sets the kind of the window, which the host calls a flag.
    void SetFlag(int flag) { flag_ = flag; }
    bool ShouldTellClient() const { return flag_ != FLAG_WITHOUT_ACCESSIBILITY; }
    void SetEnabled(bool enabled) { enabled_ = enabled; }

    // These two store only the first object. Later calls do nothing.
    void SetAbility(jobject ability, JNIEnv* env);
    void SetContentView(jobject contentView, JNIEnv* env);
    jobject GetAbility() const;

    /// If accessibility is on, makes the content known to the client.
    void ShowContent(WindowSceneManager& scene, UIComponentContainer& content) const;
    /// Called when the window is destroyed. Makes the client release the two objects. But if
    /// ShouldTellClient returns false, keeps them alive for good: the client may still use them.
    void Release();

private:
    std::optional<GlobalWrapper> ability_;
    std::optional<GlobalWrapper> contentView_;
    int flag_ = 0;  // the kind of the window
    bool enabled_ = false;
};

}  // namespace KIVO::QOR
