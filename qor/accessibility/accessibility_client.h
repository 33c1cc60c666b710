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

/// The process's link between the components of the registered scene and the accessibility
/// ("barrier-free") service. The desktop has no service: the client is then never enabled, and
/// only keeps its books. For the UI thread, unless an operation says otherwise.
class AccessibilityClient {
public:
    enum WindowKind : int { NORMAL_WINDOW = 1, COMMON_DIALOG = 2 };
    static constexpr int ROOT_COMPONENT_ID = 0;
    static constexpr int NO_COMPONENT_ID = -1;

    using Service = std::shared_ptr<AccessibilitySystemAbilityClient>;

    /// Never destroyed.
    static AccessibilityClient* GetInstance();

    // The caller owns what it registers, and must unregister or release it before its end. If it is
    // not the registered object, that one stays registered.
    // ------------------------------------------------------

    void RegisterSceneEventManager(SceneEventManager& manager, ComponentTree& tree);
    /// Also forgets the focused component.
    void UnRegisterSceneEventManager(SceneEventManager& manager, ComponentTree& tree);
    void RegisterAbilityContext(jobject context);
    void ReleaseAbilityContext(jobject context);
    void RegisterContentComponent(jobject content, int windowKind);
    void ReleaseContentComponent(jobject content);
    /// Where the service for a context comes from, in place of the platform's; for tests.
    void SetServiceSource(std::function<Service(jobject)> source);

    // Components. ---------------------------------------------------------------------------------

    /// Files the root under ROOT_COMPONENT_ID in the registered tree.
    void SetUIRoot(UIComponent& root);
    /// Its unique id; -1 at first.
    int64_t GetUIRoot() const { return rootId_; }
    // GetRootComponent and the getter after it return null when there is none.
    UIComponent* GetRootComponent() const;
    UIComponent* GetBarrierfreeComponent(int id) const;
    /// The one that the service has put its focus on.
    void SetFocusedComponent(UIComponent* component);
    UIComponent* GetFocusedComponent() const { return focused_.Get(); }

    // To the service. -----------------------------------------------------------------------------

    /// Whether a service listens. It is asked once after each MarkNewFrame.
    bool IsEnable();
    void MarkNewFrame() { newFrame_ = true; }
    /// Takes the event over, and delivers it on the dispatcher's thread.
    void SendBarrierfreeAsyncEvent(std::unique_ptr<BarrierfreeEvent>& event);
    /// On any thread. An event that cannot be delivered is logged and dropped.
    void SendBarrierfreeSyncEvent(const BarrierfreeEvent& event);

    // From the service. False, with a log line, off the UI thread and for an unknown id. ----------

    bool FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    bool PerformBarrierfreeAction(BarrierfreeAction& action);

private:
    friend class DelayedRefSingleton<AccessibilityClient>;

    AccessibilityClient();

    bool IsOnUiThread() const;
    /// Returns the scene's root for a request for ROOT_COMPONENT_ID, or null. Registers the root
    /// under that id if it has another one.
    UIComponent* GetOrCreateRoot();

    int64_t rootId_ = -1;
    std::atomic<SceneEventManager*> eventManager_{nullptr};
    std::atomic<ComponentTree*> componentTree_{nullptr};
    SharedDataPointer<UIComponent> focused_;
    bool enabled_ = false;
    bool newFrame_ = true;

    std::mutex contextMutex_;  // for these three; held while the service is called
    jobject context_ = nullptr;
    Service service_;
    std::function<Service(jobject)> serviceSource_ = AccessibilitySystemAbilityClient::GetInstance;

    std::mutex contentMutex_;  // for these two; taken inside the other
    jobject content_ = nullptr;
    int windowKind_ = NORMAL_WINDOW;

    AccessibilityDispatcher dispatcher_;
};

}  // namespace KIVO::QOR
