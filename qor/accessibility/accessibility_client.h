#pragma once

#include <jni.h>

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

#include "base/delayed_ref_singleton.h"
#include "base/shared_data_pointer.h"
#include "qor/accessibility/accessibility_dispatcher.h"
#include "qor/device/accessibility_service.h"

namespace KIVO::QOR {

class ComponentTree;
class SceneEventManager;
class UIComponent;

/// Connects the components of one scene with the accessibility service. The process has one client.
///
/// - SceneEventManager::UpdateRootComponent registers the host's objects, the scene and its root.
/// - A component sends an event with SendBarrierfreeAsyncEvent. The thread of the dispatcher passes
///   it to SendBarrierfreeSyncEvent, which calls the service.
/// - The service sends its requests to BarrierfreeAbilityClient. That calls FillBarrierfreeNodeInfo
///   or PerformBarrierfreeAction, which look up the component by its accessibility id.
///
/// The desktop has no such service, so that IsEnable returns false there and components send no
/// events. Registering works all the same. Call the functions on the UI thread, unless they say
/// otherwise.
class AccessibilityClient {
public:
    enum WindowKind : int { NORMAL_WINDOW = 1, COMMON_DIALOG = 2 };
    static constexpr int ROOT_COMPONENT_ID = 0;
    static constexpr int NO_COMPONENT_ID = -1;

    using Service = std::shared_ptr<AccessibilitySystemAbilityClient>;

    /// The client is never destroyed.
    static AccessibilityClient* GetInstance();

    // Registration. -------------------------------------------------------------------------------

    // The caller owns the objects that it registers. It must unregister or release them before they
    // are destroyed. If another object has been registered since, that one stays registered.

    void RegisterSceneEventManager(SceneEventManager& manager, ComponentTree& tree);
    /// Also resets the focused component, even if another scene is registered.
    void UnRegisterSceneEventManager(SceneEventManager& manager, ComponentTree& tree);
    /// Registers the host's context of the window, which is also called its ability. The service is
    /// looked up with this context, and gets it with each event.
    void RegisterAbilityContext(jobject context);
    void ReleaseAbilityContext(jobject context);
    /// Registers the host's component that the window shows. The service gets it with each event of
    /// a COMMON_DIALOG, and gets no events if `windowKind` is no WindowKind. The events of toasts
    /// are always sent, without the component.
    void RegisterContentComponent(jobject content, int windowKind);
    void ReleaseContentComponent(jobject content);
    /// Sets the function that returns the service for a context. For tests.
    void SetServiceSource(std::function<Service(jobject)> source);

    // Components. ---------------------------------------------------------------------------------

    /// Gives `root` the accessibility id ROOT_COMPONENT_ID, which the previous root loses. Also
    /// resets the focused component.
    void SetUIRoot(UIComponent& root);
    /// Despite its name, returns the unique id of the root that was set last, or -1.
    int64_t GetUIRoot() const { return rootId_; }
    /// Returns the root of the registered scene, or null.
    UIComponent* GetRootComponent() const;
    /// Returns the component with this accessibility id, or null.
    UIComponent* GetBarrierfreeComponent(int id) const;
    /// Sets the component that has the focus of the accessibility service. Null stands for none.
    void SetFocusedComponent(UIComponent* component);
    UIComponent* GetFocusedComponent() const { return focused_.Get(); }

    // To the service. -----------------------------------------------------------------------------

    /// Returns whether the accessibility service is enabled. Asks the service again after each
    /// MarkNewFrame; otherwise returns its last answer.
    bool IsEnable();
    void MarkNewFrame() { newFrame_ = true; }
    /// Takes ownership of the event, and sends it on the dispatcher's thread.
    void SendBarrierfreeAsyncEvent(std::unique_ptr<BarrierfreeEvent>& event);
    /// Can be called on any thread. An event that cannot be sent is dropped, with a log message.
    void SendBarrierfreeSyncEvent(const BarrierfreeEvent& event);

    // From the service. ---------------------------------------------------------------------------

    // These functions log a message and return false if they are called on another thread, or if no
    // component has the id.

    bool FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    bool PerformBarrierfreeAction(BarrierfreeAction& action);

private:
    friend class DelayedRefSingleton<AccessibilityClient>;

    AccessibilityClient();

    bool IsOnUiThread() const;
    /// Gives the scene's root the id ROOT_COMPONENT_ID, unless it has that id already. Returns the
    /// root, or null if there is none.
    UIComponent* EnsureRootId();

    int64_t rootId_ = -1;
    std::atomic<SceneEventManager*> eventManager_{nullptr};
    std::atomic<ComponentTree*> componentTree_{nullptr};
    SharedDataPointer<UIComponent> focused_;
    bool enabled_ = false;
    bool newFrame_ = true;  // IsEnable has to ask the service again

    std::mutex contextMutex_;  // guards the next three members; locked while the service is called
    jobject context_ = nullptr;
    Service service_;
    std::function<Service(jobject)> serviceSource_ = AccessibilitySystemAbilityClient::GetInstance;

    std::mutex contentMutex_;  // guards the next two members; may be locked inside contextMutex_
    jobject content_ = nullptr;
    int windowKind_ = NORMAL_WINDOW;

    AccessibilityDispatcher dispatcher_;
};

}  // namespace KIVO::QOR
