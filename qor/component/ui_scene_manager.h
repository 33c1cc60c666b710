#pragma once

#include <memory>
#include <vector>

#include "base/shared_data_pointer.h"

namespace KIVO {
struct MultimodalEvent;
}

namespace KIVO::QOR {

class IMultiEventCallback;
class SceneEventManager;
class SceneManager;
class UIComponent;
class UIComponentContainer;
class UILayerGroup;
class WindowSceneManager;
struct TouchEvent;

/// The scene of one window: its root, its size and what its components need to know of the screen.
/// Every component of the scene points to it.
class UISceneManager {
public:
    static constexpr float DEFAULT_DENSITY = 3;

    /// `sceneManager` stays with the caller.
    UISceneManager(SceneManager* sceneManager, int width, int height);
    /// Roots that are still in the scene leave it.
    virtual ~UISceneManager();
    UISceneManager(const UISceneManager&) = delete;
    UISceneManager& operator=(const UISceneManager&) = delete;

    // The root. -----------------------------------------------------------------------------------

    /// The root, which stays with the caller, joins the scene with all below it and gets its first
    /// frame pass. May be null.
    void SetUIRoot(UIComponentContainer* root);
    /// Null without one, and once it is destroyed.
    UIComponentContainer* GetUIRoot() const;
    UILayerGroup* GetRootLayer() const;

    // Events. -------------------------------------------------------------------------------------

    /// Never null.
    SceneEventManager* GetEventManager() const { return eventManager_.get(); }
    /// Despite its name, only sets the size of the scene. Always returns true.
    bool InitEventManager(int width, int height);
    /// Despite its name, dispatches the touch. See SceneEventManager.
    bool SetTouchEvent(const TouchEvent& event);
    void SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback);
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

    // The window and its screen. ------------------------------------------------------------------

    SceneManager* GetSceneManager() const { return sceneManager_; }
    /// The owner of this scene; null for a scene that stands alone.
    WindowSceneManager* GetWindowSceneManager() const { return windowSceneManager_; }
    void SetWindowSceneManager(WindowSceneManager* manager) { windowSceneManager_ = manager; }
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Pixels to a virtual pixel.
    float GetDensity() const { return density_; }
    void SetDensity(float density) { density_ = density; }
    int GetDeviceType() const { return deviceType_; }
    void SetDeviceType(int type) { deviceType_ = type; }

    /// Whether this type of device marks the focus with the default border.
    bool UsesDefaultFocusBorder() const {
        return deviceType_ == 0 || deviceType_ == 1 || deviceType_ == 4;
    }
    // The default focus border: an ARGB colour, and a width in pixels.
    int GetFocusBorderColor() const { return focusBorderColor_; }
    void SetFocusBorderColor(int argb) { focusBorderColor_ = argb; }
    int GetFocusBorderWidth() const { return focusBorderWidth_; }
    void SetFocusBorderWidth(int width) { focusBorderWidth_ = width; }

private:
    SceneManager* sceneManager_;
    std::unique_ptr<SceneEventManager> eventManager_;
    WindowSceneManager* windowSceneManager_ = nullptr;
    SharedDataPointer<UIComponent> root_;
    std::vector<SharedDataPointer<UIComponent>> roots_;  // one that is replaced stays in the scene
    int width_;
    int height_;
    float density_ = DEFAULT_DENSITY;
    int deviceType_ = 0;
    int focusBorderColor_ = 0;
    int focusBorderWidth_ = 0;
};

}  // namespace KIVO::QOR
