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
    /// The kind of window that does not report to the client, see ReportsToClient. The client still
    /// gets its content when accessibility is switched on.
    static constexpr int FLAG_WITHOUT_REPORTS = 5;

    /// Sets the kind of the window, which the host calls a flag.
    void SetWindowKind(int windowKind) { windowKind_ = windowKind; }
    /// Returns whether the window reports new content and its own end to the client.
    bool ReportsToClient() const { return windowKind_ != FLAG_WITHOUT_REPORTS; }
    void SetEnabled(bool enabled) { enabled_ = enabled; }

    // These two store only the first object. Later calls do nothing.
    void SetAbility(jobject ability, JNIEnv* env);
    void SetContentView(jobject contentView, JNIEnv* env);
    jobject GetAbility() const;

    /// Passes the content to the client if accessibility is on. Called for new content if
    /// ReportsToClient returns true, and for each window when accessibility is switched on.
    void ShowContent(WindowSceneManager& scene, UIComponentContainer& content) const;
    /// Called when the window is destroyed. Makes the client release the two objects. If the window
    /// does not report its end, the client may still use them, so they stay alive for good.
    void Release();

private:
    std::optional<GlobalWrapper> ability_;
    std::optional<GlobalWrapper> contentView_;
    int windowKind_ = 0;
    bool enabled_ = false;
};

}  // namespace KIVO::QOR
