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

/// A scene of a window: its root, its size, and the properties of the screen that components need.
/// Each component of the scene has a pointer to it.
class UISceneManager {
public:
    static constexpr float DEFAULT_DENSITY = 3;

    /// `sceneManager` draws the layers of the scene. The caller owns it.
    UISceneManager(SceneManager* sceneManager, int width, int height);
    /// Removes the roots from the scene.
    virtual ~UISceneManager();
    UISceneManager(const UISceneManager&) = delete;
    UISceneManager& operator=(const UISceneManager&) = delete;

    // The root. -----------------------------------------------------------------------------------

    /// Adds the root with its tree to the scene, and measures, lays out and draws it. The caller
    /// owns the root. An earlier root stays in the scene, but is no longer drawn: callers may rely
    /// on that. With null, the scene shows nothing.
    void SetUIRoot(UIComponentContainer* root);
    /// Returns null if there is no root, or if the root has been destroyed.
    UIComponentContainer* GetUIRoot() const;
    UILayerGroup* GetRootLayer() const;

    // Events. -------------------------------------------------------------------------------------

    /// Never returns null.
    SceneEventManager* GetEventManager() const { return eventManager_.get(); }
    /// Despite its name, only sets the size of the scene. Always returns true.
    bool InitEventManager(int width, int height);
    /// Despite its name, dispatches the touch. See SceneEventManager.
    bool SetTouchEvent(const TouchEvent& event);
    // Voice commands and body gestures: see MultimodalSubscriptions.
    void SetSubscribeCallback(std::shared_ptr<IMultiEventCallback>& callback);
    void NotifyMultiModelEvent(std::unique_ptr<MultimodalEvent>& event);

    // The window and its screen. ------------------------------------------------------------------

    SceneManager* GetSceneManager() const { return sceneManager_; }
    /// Returns the owner of this scene, or null if the scene has none.
    WindowSceneManager* GetWindowSceneManager() const { return windowSceneManager_; }
    void SetWindowSceneManager(WindowSceneManager* manager) { windowSceneManager_ = manager; }
    int GetWidth() const { return width_; }
    int GetHeight() const { return height_; }
    /// Returns the pixels of 1 vp.
    float GetDensity() const { return density_; }
    void SetDensity(float density) { density_ = density; }
    int GetDeviceType() const { return deviceType_; }
    void SetDeviceType(int type) { deviceType_ = type; }

    /// Returns whether this type of device marks the focus with the default border. The three types
    /// are numbers of the host, which have no names.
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
    /// All roots that were set. The earlier ones stay in the scene too.
    std::vector<SharedDataPointer<UIComponent>> allRoots_;
    int width_;
    int height_;
    float density_ = DEFAULT_DENSITY;
    int deviceType_ = 0;
    int focusBorderColor_ = 0;
    int focusBorderWidth_ = 0;
};

}  // namespace KIVO::QOR
