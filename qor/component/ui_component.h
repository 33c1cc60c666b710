#pragma once

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "base/destroy_notificator.h"
#include "base/id.h"
#include "base/numbers.h"
#include "base/rarely_set.h"
#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/component/animation_effect.h"
#include "qor/component/internal_insets_info.h"
#include "qor/component/layout_axis.h"
#include "qor/component/measure_cache.h"
#include "qor/component/save_state_value.h"
#include "qor/component/sides.h"
#include "qor/component/ui_layout_config.h"
#include "qor/component/ui_measure_spec.h"
#include "qor/element/ui_component_state.h"
#include "qor/element/ui_gravity.h"
#include "qor/gesture/gesture_info.h"
#include "qorcoreui/layer/ui_layer_group.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/geometry/rect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

class SkMatrix;

namespace KIVO {
struct BarrierfreeAction;
struct BarrierfreeEvent;
struct BarrierfreeNodeInfo;
struct MultimodalEvent;
}  // namespace KIVO

namespace KIVO::QOR {

class BarrierfreeDelegate;
class BarrierfreeNodeProvider;
class BaseDragGestureRecognizer;
class CanvasHolder;
class DragFeedbackProvider;
class Element;
class FocusElement;
class GestureDetector;
class GestureOwner;
class GestureRecognizer;
class LayerElement;
class RoundedScrollBar;
class UIComponentContainer;
class UIComponentTreeObserver;
class UICornerMark;
class UIElementLayer;
class UIRelief;
class UISceneManager;
class UIScrollBar;
class UnifiedNonTouchScroller;
class WindowInsets;
class WindowSceneManager;
struct DragEvent;
struct DragJniListener;
struct InputState;
struct KeyEvent;
struct MouseEvent;
struct MultimodalEventImpl;
struct OnDragListener;
struct QorVec2;
struct RotationEvent;
struct TouchEvent;
enum class TouchAction : int32_t;

namespace UIStyles {
class UIStyle;
}

// Values of UIComponent::SetLayoutDirection, besides LAYOUT_DIRECTION_LTR and LAYOUT_DIRECTION_RTL.
inline constexpr int LAYOUT_DIRECTION_INHERIT = 2;  // the direction of the parent
inline constexpr int LAYOUT_DIRECTION_LOCALE = 3;   // the direction of the host's locale

/// A node of the component tree, and the base class of all widgets and containers. A component is
/// measured and placed by its parent, draws in layers, and gets input events.
///
/// - The rectangle of a component (GetRect) is its place in the content of its parent. It is also
///   called the frame, as in SetFrame.
/// - The content is the area inside the padding.
///
/// For each frame of the display, UIComponentContainer::TraverseHierarchy calls the functions of
/// all components that need it:
/// 1. Measure finds the size of the component, and calls OnMeasureContent.
/// 2. Layout sets the rectangle, and calls OnLayout.
/// 3. OnDraw runs the draw tasks.
/// 4. AfterUpdate follows when the positions in the window are known.
///
/// Several functions tell whether a component is visible, each in its own sense:
/// - GetVisibility returns the component's own setting.
/// - GetRenderFlag returns whether that is VISIBLE for the component and all its ancestors.
/// - IsShown also requires that all of them have a size and are in a scene.
/// - IsVisibleToUser returns whether a part of the component lies in the window, and neither it nor
///   an ancestor is invisible or fully transparent.
/// - CanBeSeen returns whether the next frame may show the component.
/// - WasVisibleInLastFrame returns whether the last frame has shown it.
///
/// A widget overrides OnMeasureContent and OnLayout, and shows its content in layers that it gives
/// to AddLayer. Gestures reach it through the Handle functions, other input through the Dispatch
/// functions.
///
/// A component in a scene may be used only on the UI thread. Containers do not delete their
/// children, and components do not delete the elements that they show, unless a function says so.
/// An empty function removes a callback. Lengths are in pixels, unless a function says otherwise.
class UIComponent {
    QOR_ROOT_TYPE(UIComponent)

public:
    using HandleType = UIComponent;  // the host's handles point to this base class
    using Callback = std::function<void(UIComponent*)>;

    UIComponent();
    /// Removes the component from its parent and its scene.
    virtual ~UIComponent();
    UIComponent(const UIComponent&) = delete;
    UIComponent& operator=(const UIComponent&) = delete;
    /// Called before the host deletes the component. Unlike in the destructor, virtual functions
    /// still reach the subclass.
    virtual void PreDestructor() {}

    // Identity. -----------------------------------------------------------------------------------

    /// Returns an id that no other object of the process has.
    uint64_t GetUniqueId() const { return id_.Get(); }
    /// Sets the id by which the application finds the component; -1 by default.
    void SetId(int id);
    int GetId() const { return userId_; }
    virtual std::string GetClassName() const { return "UIComponent"; }
    /// Returns a description for log messages, such as "[UIText ID(42) Id(-1)]". The pointer is
    /// valid until the next SetId.
    const char* GetDescription() const;
    // A member that few components need is a RarelySet: `Edit` creates its value when it is first
    // set.
    void SetName(std::wstring name) { name_.Edit() = std::move(name); }
    const std::wstring& GetName() const { return *name_; }
    /// Stores a text for the host. The engine does not use it.
    void SetContentDescription(std::u16string text) {
        contentDescription_.Edit() = std::move(text);
    }
    const std::u16string& GetContentDescription() const { return *contentDescription_; }
    /// Marks the component as a shared element. A transition between two scenes animates it from
    /// the place that the component with the same symbol had in the old scene.
    void SetTransitionSymbol(std::string symbol) { transitionSymbol_.Edit() = std::move(symbol); }
    const std::string& GetTransitionSymbol() const { return *transitionSymbol_; }

    /// When the component is destroyed, it first leaves its parent and its scene. Then the weak
    /// links to it become null, and the listeners of the DestroyNotificator are called.
    const SelfReference<UIComponent>& GetSelfReference() const { return self_; }
    DestroyNotificator<UIComponent>& GetDestroyNotificator() { return notificator_; }
    /// Returns whether the destructor of UIComponent or UIComponentContainer has begun. Virtual
    /// functions no longer reach the subclass then.
    bool IsBeingDestroyed() const { return destroying_; }
    /// Returns false once the weak links have become null, near the end of the destructor.
    bool IsValid() const { return *self_.GetCell() != nullptr; }

    // The host, and styles. -----------------------------------------------------------------------

    /// Passes changes of a property to the host, if the host observes it.
    struct ObserverManager {
        std::function<void(const std::u16string& property, const std::vector<int>& values)>
            onChange;
    };

    /// Called when the component gets a host object. From then on, styles do not set the layout
    /// configuration, elements and fonts, because the host object does.
    void SetObjectBound() { objectBound_ = true; }
    bool IsObjectBound() const { return objectBound_; }
    void SetObserverManager(std::shared_ptr<ObserverManager> manager) {
        observerManager_ = std::move(manager);
    }
    /// May be null.
    const std::shared_ptr<ObserverManager>& GetObserverManager() const { return observerManager_; }

    /// Sets the properties that the style has. Null changes nothing. An override first calls
    /// ApplyStyle of its base class. All overrides are in qor/style/, beside the tables of the
    /// properties.
    virtual void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style);

    // The tree. -----------------------------------------------------------------------------------

    virtual bool IsComponentContainer() const { return false; }
    UIComponentContainer* GetParent() const { return parent_; }
    /// Called by containers. Null removes the link to the parent. Does nothing if CheckSingleParent
    /// reports another parent.
    void SetParent(UIComponentContainer* parent);
    /// Returns whether the component may get this parent. If it already has another parent, logs an
    /// error and, with `throwException`, throws an exception in the host.
    bool CheckSingleParent(bool throwException, UIComponentContainer* newParent) const;
    /// False for the component itself.
    bool IsDescendantOf(const UIComponent* ancestor) const;
    /// Returns whether this component is `other` or lies in it.
    bool IsWithin(const UIComponent& other) const {
        return this == &other || IsDescendantOf(&other);
    }
    /// Returns whether the component is the root of its scene.
    bool IsRoot() const;
    /// Never null.
    UIComponentTreeObserver* GetTreeObserver();

    // The scene and its window. -------------------------------------------------------------------

    /// Creates the render tasks of the layers, and calls AfterAddToScene.
    void AddToScene(UISceneManager* manager);
    /// Does nothing. Code outside the engine may call it.
    void BeforeAddToScene() {}
    virtual void AfterAddToScene(UISceneManager* manager);
    /// Does nothing outside a scene.
    virtual void RemoveFromScene();
    bool IsAddedToScene() const { return addedToScene_; }
    /// Returns true from the first layout in a scene until the component leaves the scene.
    bool IsAttachedToWindow() const { return attachedToWindow_; }
    /// Returns whether the last frame has shown the component. A component that was not shown gets
    /// no touch and no mouse event, and keys do not click it: the user can't have meant it.
    bool WasVisibleInLastFrame() const;
    /// Call it when the component gets other content, as when a list recycles an item. It then
    /// counts as not visible until the next frame has shown it.
    void MarkUnseen() { lastShownFrame_ = 0; }
    /// Null outside a scene.
    UISceneManager* GetSceneManager() const { return sceneManager_; }
    /// Returns null outside a scene, and in a scene that no WindowSceneManager owns.
    const std::shared_ptr<WindowSceneManager>& GetWindowSceneManager() const {
        return windowSceneManager_;
    }
    /// The root of the scene, or null.
    UIComponentContainer* GetSceneRoot() const;
    /// Returns whether the caller is on the UI thread of the scene. Outside a scene, every thread
    /// is allowed. If it is another thread, logs a warning and, with `throwException`, throws an
    /// exception in the host.
    bool CheckThread(bool throwException) const;

    /// Returns the pixels of 1 vp; 3 outside a scene.
    float GetDensity() const;
    /// 0 outside a scene.
    int GetDeviceType() const;
    // IsInTouchMode and IsInSmartWindow return false without a window.
    bool IsInTouchMode() const;
    bool IsInSmartWindow() const;
    /// True without a window.
    bool IsHapticFeedbackSystemSettingOn() const;
    /// Called by the window for its root. Sets the position of the window on the screen.
    void SetWindowOffset(const Vector2<int>& offset) { windowOffset_ = offset; }
    /// Returns the position of the window on the screen; (0, 0) without a window.
    Vector2<int> GetWindowOffset() const;

    /// Adds a callback that runs when the component is attached to the window. Callbacks run in the
    /// order in which they were added. If one of them takes the component out of the scene, the
    /// others do not run. An empty callback is not added, but logged as an error.
    void AddOnComponentAttachedToWindowCallback(const Callback& callback);
    /// Removes the callback at this index. The indexes of all later ones become smaller by 1.
    void RemoveOnComponentAttachedToWindowCallback(int index);
    /// Adds a callback that runs when the component has left its scene. Returns the key of the
    /// callback. If the callback is empty, logs an error and returns -1.
    long AddOnComponentDetachedFromWindowCallback(const Callback& callback);
    void RemoveOnComponentDetachedFromWindowCallback(long key);
    /// Called by the host. Adds a pair of callbacks, for attaching to the window and detaching from
    /// it. Does nothing if one of them is empty.
    void AddBindStateCallbacks(const Callback& bound, const Callback& unbound);
    /// Removes a pair of AddBindStateCallbacks. `position` counts only these pairs, not the
    /// callbacks that a widget has added.
    void RemoveBindStateCallbacks(int position);

    // Flags and visibility. -----------------------------------------------------------------------

    enum Visibility : unsigned {
        VISIBLE = 0,
        INVISIBLE = 1,  // keeps its space
        HIDDEN = 2,     // takes no space
    };
    enum ViewFlag : uint32_t {
        VISIBILITY_MASK = 0x3,
        FOCUS_ADAPTABLE = 0x4,  // FOCUSABLE follows CLICKABLE
        FOCUSABLE = 0x8,
        FOCUSABLE_IN_TOUCH_MODE = 0x10,
        CLICKABLE = 0x4000,
        SCALABLE = 0x10000,
        DRAGGABLE = 0x20000,
        LONG_CLICKABLE = 0x200000,
        DOUBLE_CLICKABLE = 0x400000,
    };

    /// Sets the bits of `mask` in the view flags to their values in `flags`, and updates focus,
    /// layers and layout. No other function writes the view flags.
    void SetFlags(uint32_t flags, uint32_t mask);
    /// Returns whether any of these flags is set.
    bool HasFlag(uint32_t flags) const { return (viewFlags_ & flags) != 0; }

    /// A component loses the focus when it or one of its ancestors is no longer VISIBLE.
    virtual void SetVisibility(unsigned visibility);
    unsigned GetVisibility() const { return viewFlags_ & VISIBILITY_MASK; }
    /// Called by the parent. `shown` tells whether all ancestors are VISIBLE, and the component is
    /// not in a closed drawer. It is true for a component without a parent.
    virtual void SetVisibilityOfTree(bool shown);
    bool AreAncestorsVisible() const { return ancestorsVisible_; }
    /// Called when the visibility of the parent was changed to `visibility`. The base version runs
    /// the callback, so an override has to call it.
    virtual void OnParentVisibilityChanged(unsigned visibility);
    void SetOnParentVisibilityChangedCallback(std::function<void(UIComponent*, int)> callback) {
        parentVisibilityCallback_.Edit() = std::move(callback);
    }
    /// Returns whether the component and all its ancestors are VISIBLE, even in a closed drawer.
    bool GetRenderFlag() const;
    /// Returns whether any part of the component may be visible in the next frame: it is in a
    /// scene, and neither hidden nor out of view. Animations such as a blinking cursor pause while
    /// this is false.
    bool CanBeSeen() const;
    /// Shows or hides the layers, without a change of the visibility.
    void UpdateRenderFlag(bool render) { layerGroup_.SetRenderFlag(render); }

    // The state, which elements and colours follow. -----------------------------------------------

    /// Returns the state bits. No state uses the top bit; if it is set all the same, returns 0, as
    /// callers expect.
    UIComponentState GetComponentState() const;
    /// Returns whether any of these bits is set.
    bool HasState(UIComponentState bits) const { return (stateFlags_ & bits) != 0; }
    bool IsEnabled() const { return !HasState(STATE_DISABLED); }
    bool IsPressed() const { return HasState(STATE_PRESSED); }
    bool IsHovered() const { return HasState(STATE_HOVERED); }
    bool IsChecked() const { return HasState(STATE_CHECKED); }
    bool IsSelected() const { return HasState(STATE_SELECTED); }
    bool IsFocused() const { return HasState(STATE_FOCUSED); }
    bool IsWindowFocused() const { return HasState(STATE_WINDOW_FOCUSED); }
    bool IsDragEntered() const { return HasState(STATE_DRAG_ENTERED); }
    bool IsDragResponded() const { return HasState(STATE_DRAG_RESPONDED); }
    bool IsSoundEnable() const { return HasState(STATE_SOUND_ENABLED); }

    /// Deselecting also ends a press.
    virtual void SetSelected(bool selected);
    /// Ends the press of an enabled component.
    void ResetPressedState();
    void SetSoundEnable(bool enabled) { WriteState(STATE_SOUND_ENABLED, enabled); }
    /// Called when the window gets or loses the focus. Losing it ends a press.
    virtual void NotifyWindowFocusChange(bool hasFocus);

    /// The callback gets the new state.
    void SetOnComponentStateChangedCallback(std::function<void(UIComponent*, uint32_t)> callback) {
        stateChangedCallback_.Edit() = std::move(callback);
    }
    /// Calls the callback of SetOnComponentStateChangedCallback.
    void NotifyComponentStateChanged();
    /// Passes the state to the background, the foreground, the corner mark and the elements in the
    /// content.
    virtual void RefreshElementState();
    /// Called at the end of each RefreshElementState.
    virtual void OnComponentStateChanged() {}

    // Asking for a frame. -------------------------------------------------------------------------

    // RequestLayout and Invalidate may be called only on the UI thread. On another thread, they
    // only report the mistake: see CheckThread.

    /// Measures and lays out the component and its ancestors again in the next frame.
    virtual void RequestLayout();
    bool NeedLayout() const { return HasState(STATE_FORCE_LAYOUT); }
    /// Draws the component again in the next frame, and runs its draw tasks.
    virtual void Invalidate();
    /// Requests a layout and draws the component again. A container with children only calls this
    /// function on its children.
    virtual void InvalidateRecursive();
    /// The first half of Invalidate: marks the layers as changed, if the component is in a scene.
    void SetDirty();
    /// The second half of Invalidate: requests a frame in which OnDraw runs for the component and
    /// its ancestors.
    void RequestInvalidate();
    /// Makes the next OnDraw run the draw tasks. Does not request a frame.
    void MarkRedrawRequested() { redrawRequested_ = true; }
    bool IsRedrawRequested() const { return redrawRequested_; }

    // Measuring. ----------------------------------------------------------------------------------

    /// Never null. After a change in place, pass it to SetLayoutConfig.
    UILayoutConfig* GetLayoutConfig() const { return layoutConfig_.get(); }
    /// Keeps a copy. Null changes nothing.
    void SetLayoutConfig(const UILayoutConfig* config);
    /// Set by a container that observes its child. The callback gets the new configuration.
    void SetOnLayoutConfigChangedCallback(std::function<void(UILayoutConfig*)> callback) {
        layoutConfigCallback_.Edit() = std::move(callback);
    }
    // The minimum sizes include the padding. A negative one counts as 0.
    void SetMinWidth(int width);
    void SetMinHeight(int height);
    int GetMinWidth() const { return minWidth_; }
    int GetMinHeight() const { return minHeight_; }

    /// Finds the measured size. Does nothing if the specs are the same as in the last call and no
    /// layout was requested since. Sizes for other specs are cached until the next request for a
    /// layout. If the size comes from the cache, Layout calls OnMeasure later.
    void Measure(uint32_t widthSpec, uint32_t heightSpec);
    /// Subtracts the padding from the specs, and measures the content with the estimate callback
    /// and OnMeasureContent.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    /// Measures the content. The padding is already subtracted from the specs. An override ends
    /// with a call of SetMeasuredDimension or SetContentMeasuredDimension.
    virtual void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec);
    /// Sets the measured size, including the padding. Both values may contain MEASURED_STATE bits.
    void SetMeasuredDimension(int width, int height);
    /// Sets the measured size to the size of the content plus the padding.
    void SetContentMeasuredDimension(int width, int height);
    /// Sets a callback that may measure the component in place of OnMeasureContent: it gets the
    /// specs of the content, calls SetMeasuredDimension and returns true. In a component that is
    /// not a container, OnMeasureContent still runs, with the size that the callback has set as its
    /// specs. Callers rely on that.
    void SetOnEstimateSizeCallback(std::function<bool(uint32_t, uint32_t)> callback) {
        estimateSizeCallback_.Edit() = std::move(callback);
    }

    int GetMeasuredWidth() const { return static_cast<int>(measured_.width & MEASURED_SIZE_MASK); }
    int GetMeasuredHeight() const {
        return static_cast<int>(measured_.height & MEASURED_SIZE_MASK);
    }
    /// Returns the measured size without the padding; at least 0.
    int GetContentMeasuredWidth() const;
    int GetContentMeasuredHeight() const;
    /// Returns the MEASURED_STATE bits of the width and of the height in one number.
    uint32_t GetMeasuredState() const;
    /// Returns the distance from the top of the component to the baseline of its text, or -1.
    virtual int GetBaseLine() const { return -1; }

    /// Returns the minimum size of the content: that of SetMinWidth without the padding, or the
    /// optimal size of the background if that is larger.
    int GetSuggestedMinimumWidth() const;
    int GetSuggestedMinimumHeight() const;
    /// Returns the size for content that needs `wanted` pixels. A fixed size in the layout
    /// configuration replaces `wanted`. The result is at least the suggested minimum, unless the
    /// spec limits it.
    int GetWidthByMeasureSpec(uint32_t spec, int wanted) const;
    int GetHeightByMeasureSpec(uint32_t spec, int wanted) const;
    /// Returns the size in the spec, or `size` if the spec has no limit.
    static int GetDefaultSize(int size, uint32_t spec);
    /// Returns the size in an exact spec, and otherwise `size`, up to the limit of the spec.
    /// AT_MOST with the size 0 is no limit.
    static int ResolveSize(int size, uint32_t spec);
    /// Like ResolveSize, but adds MEASURED_STATE bits: those of `childState`, and
    /// MEASURED_STATE_TOO_SMALL if `size` is beyond the limit.
    static uint32_t ResolveSizeAndState(int size, uint32_t spec, uint32_t childState);
    static uint32_t CombineMeasuredStates(uint32_t a, uint32_t b) { return a | b; }

    // Layout. -------------------------------------------------------------------------------------

    /// Sets the rectangle, and lays out the content. A container can lay out only the children from
    /// `first` up to, and without, `last`. If one of the two is 0, it lays out all children, so a
    /// range can't begin with the first child.
    void Layout(const RectT<int>& rect, size_t first = 0, size_t last = 0);
    bool IsInLayout() const { return inLayout_; }
    virtual void BeforeLayout() {}
    /// Called when the rectangle has changed or the component was measured again. `rect` has the
    /// size of the content and begins at (0, 0). The base version places the content layer, so an
    /// override has to call it.
    virtual void OnLayout(const RectT<int>& rect);
    virtual void OnLayout(const RectT<int>& /*rect*/, size_t /*first*/, size_t /*last*/) {}
    virtual void AfterLayout() {}
    /// Called at the end of a frame pass, when the positions of the layers in the window are known.
    virtual void AfterUpdate();
    /// AfterUpdate runs the callback if the component has been laid out since the last time.
    void SetOnLayoutRefreshCallback(Callback callback) {
        layoutRefreshCallback_.Edit() = std::move(callback);
    }
    /// Despite its name, sets the width of this component. The first call scales the width from the
    /// previous column grid to one with `columns` columns of `columnWidth`, up to `limit`. A
    /// container only passes the call on to its children.
    virtual void UpdateChildSize(int limit, int columns, float columnWidth);
    /// Returns true in the first call only. UpdateChildSize uses this to scale the width only once.
    bool TakeColumnSizePending() { return std::exchange(columnSizePending_, false); }

    // The rectangle in the parent. ----------------------------------------------------------------

    // The rectangle is in the coordinates of the parent's content. It does not include the
    // translation, but the position of the layers does.

    /// Returns whether the rectangle has changed. The first call in a scene always returns true.
    bool SetFrame(const RectT<int>& rect);
    int GetLeft() const { return frame_.left; }
    int GetTop() const { return frame_.top; }
    int GetRight() const { return frame_.right; }
    int GetBottom() const { return frame_.bottom; }
    /// Returns the size of the rectangle. Before the first layout in a scene, returns the fixed
    /// size in the layout configuration, or 0.
    int GetWidth() const;
    int GetHeight() const;
    RectT<int> GetRect() const { return {GetLeft(), GetTop(), GetWidth(), GetHeight()}; }
    /// Despite its name, rotates nothing: returns the rectangle with its axes swapped.
    RectT<int> GetRotateRect() const { return {GetTop(), GetLeft(), GetHeight(), GetWidth()}; }

    // SetWidth and SetHeight set the size in the layout configuration. If it is a fixed size, the
    // rectangle changes at once.
    virtual void SetWidth(int width);
    virtual void SetHeight(int height);
    /// These functions move only one edge of the rectangle. If it passes the opposite edge, they
    /// log a warning.
    void SetLeft(int left);
    void SetTop(int top);
    void SetRight(int right);
    void SetBottom(int bottom);
    /// These functions move the whole rectangle.
    void SetPosition(const Vector2<int>& origin);
    void SetPositionX(int left) { SetPosition({left, GetTop()}); }
    void SetPositionY(int top) { SetPosition({GetLeft(), top}); }

    // The layers have three positions in the parent's content:
    // - Position from the frame: the corner of the rectangle plus the translation.
    // - Unanimated position: the position from the frame, unless SetContentPosition or an animator
    //   has moved the layers.
    // - Content position, where they are drawn: the unanimated position plus the animation offset.

    /// Despite its name, moves the component with all its layers, and not its content. Sets the
    /// unanimated position so that the component is shown at (x, y), and leaves the rectangle and
    /// the translation alone. Ends the animation offset on each axis on which the component moves.
    void SetContentPosition(int x, int y);
    /// Despite its name, returns where the component is shown in its parent, with translation and
    /// animation.
    Vector2<int> GetContentPosition() const { return position_ + GetAnimationOffset(); }
    /// Returns the position from the frame, as if MoveRectToShownPosition had not moved the
    /// rectangle.
    Vector2<int> GetTranslatedPosition() const;

    /// Returns the sum of the offsets of all animation effects on the component. Layouts and
    /// translations may change the unanimated position meanwhile.
    const Vector2<int>& GetAnimationOffset() const { return effects_->sum.offset; }
    /// Ends the offset that animation effects give to the component, along each axis for which the
    /// argument is true.
    void EndAnimationOffset(bool x, bool y);
    /// Moves the layers like SetContentPosition, but keeps the animation offset: the component is
    /// shown at `position` plus that offset.
    void SetUnanimatedPosition(const Vector2<int>& position);
    const Vector2<int>& GetUnanimatedPosition() const { return position_; }
    /// Moves the rectangle to where the component is shown, while a list draws around it. `offset`
    /// is how far animations and SetContentPosition have moved the component. `translation` is the
    /// part of its translation that counts too, and which GetTranslationX and GetTranslationY leave
    /// out meanwhile. A call with the negated arguments moves the rectangle back.
    void MoveRectToShownPosition(const Vector2<int>& offset, const Vector2<int>& translation);

    /// The callback runs only once: the next time that a new rectangle moves the component.
    void SetNextPositionCallback(std::function<void(UIComponent*, int x, int y)> callback) {
        nextPositionCallback_.Edit() = std::move(callback);
    }

    /// Updates the layers, the pivot and the outline after a change of the rectangle, and calls the
    /// functions below.
    void SizeChange(const Vector2<int>& newPosition, const Vector2<int>& oldPosition, int newWidth,
                    int newHeight, int oldWidth, int oldHeight);
    /// These functions resize the layers, and return whether the size has changed.
    bool UpdateLayerWidth(int oldWidth, int newWidth);
    bool UpdateLayerHeight(int oldHeight, int newHeight);
    /// Despite its name, also resizes the layers: calls the two functions above.
    bool IsSizeChanged(int oldWidth, int newWidth, int oldHeight, int newHeight);

    /// Called when the size has changed, but not for the first layout in a scene.
    virtual void OnSizeChanged(int /*newWidth*/, int /*newHeight*/, int /*oldWidth*/,
                               int /*oldHeight*/) {}
    // OnWidthChanged and OnHeightChanged are also called for the first layout in a scene. They
    // request a layout, unless one is running.
    virtual void OnWidthChanged(int width);
    virtual void OnHeightChanged(int height);
    virtual void OnPositionChanged(const Vector2<int>& /*newPosition*/,
                                   const Vector2<int>& /*oldPosition*/) {}
    /// Called when the position in the window has been computed again.
    virtual void OnAbsPositionChange() {}

    // On the screen. ------------------------------------------------------------------------------

    // Positions are those of the last frame pass. Despite the names, they count from the window,
    // except in GetGlobalVisibleRect.

    Vector2<int> GetLocationOnScreen() const { return layerGroup_.GetAbsPosition(); }
    /// Returns the position in the window, with the measured size.
    RectT<int> GetRectOnScreen() const;
    /// Gets the four corners.
    void GetAbsPoints(std::vector<Vector2<int>>& points) const { layerGroup_.GetAbsPoints(points); }
    /// Returns whether a point of the window lies on the component. Always false while an animation
    /// makes the component fully transparent.
    virtual bool IsHotZoneHit(const QorVec2& point) const;
    /// Gets the part of the component that is not clipped by its ancestors, relative to the corner
    /// of the component. Returns false if there is none.
    bool GetLocalVisibleRect(RectT<int>& rect) const;
    /// Gets the part of the component that is not clipped by its ancestors, relative to the screen.
    /// Returns false if there is none. `offset` is set to the corner of the component, but is left
    /// unchanged for a component without a parent.
    bool GetGlobalVisibleRect(RectT<int>& rect, Vector2<int>& offset) const;
    /// Gets the visible part of the window. Returns false if the component has no window.
    bool GetWindowVisibleRect(RectT<int>& rect) const;
    /// Returns whether a part of the component lies in the window, and neither it nor an ancestor
    /// is invisible or fully transparent.
    bool IsVisibleToUser() const;

    // Padding. ------------------------------------------------------------------------------------

    virtual void SetPadding(int left, int top, int right, int bottom);
    virtual void SetPaddingRelative(int start, int top, int end, int bottom);
    // These functions return the padding as it was set, without what background and scroll bars
    // add.
    virtual int GetPaddingLeft();
    virtual int GetPaddingStart();
    virtual int GetPaddingTop() const { return userPadding_.top; }
    virtual int GetPaddingRight();
    virtual int GetPaddingEnd();
    virtual int GetPaddingBottom() const { return userPadding_.bottom; }

    /// Sets the padding that the background needs. With `apply`, it takes effect at once, and
    /// otherwise when the padding is resolved again.
    void SetBgPadding(int left, int top, int right, int bottom, bool apply);
    void SetBgPaddingRelative(int start, int top, int end, int bottom, bool apply);
    void SetPaddingFromBackground(bool apply);
    /// Computes the effective padding. If it has changed, requests a layout and returns true.
    bool InternalSetPadding();

    /// Returns the padding that measuring and layers use. On each side this is the set padding or
    /// the padding of the background, whichever is larger, plus the thickness of a scroll bar that
    /// does not overlap the content. Never negative.
    const Sides& GetEffectivePadding() const { return padding_; }
    bool HasPadding() const { return padding_ != Sides(); }
    int GetHPadding() const { return SaturatingAdd(padding_.left, padding_.right); }
    int GetVPadding() const { return SaturatingAdd(padding_.top, padding_.bottom); }
    /// Returns the area inside the effective padding, relative to the corner of the component. Its
    /// size may be negative.
    RectT<int> GetContentRect() const;
    int GetContentLeft() const { return padding_.left; }
    int GetContentTop() const { return padding_.top; }
    int GetContentWidth() const { return SaturatingSubtract(GetWidth(), GetHPadding()); }
    int GetContentHeight() const { return SaturatingSubtract(GetHeight(), GetVPadding()); }

    // The layout direction. -----------------------------------------------------------------------

    // To resolve a property is to find its value for the layout direction. That happens when the
    // value is needed, and at the latest in Measure.

    /// Sets one of the four LAYOUT_DIRECTION values. The default is LAYOUT_DIRECTION_INHERIT.
    void SetLayoutDirection(unsigned direction);
    /// Returns the value of SetLayoutDirection.
    int GetRawLayoutDirection() const {
        return static_cast<int>((directionFlags_ & RAW_DIRECTION_MASK) >> RAW_DIRECTION_SHIFT);
    }
    bool IsLayoutDirectionInherited() const {
        return GetRawLayoutDirection() == LAYOUT_DIRECTION_INHERIT;
    }
    /// Returns whether the resolved direction is from right to left. Returns false before it is
    /// resolved.
    bool IsLayoutRtl() const { return (directionFlags_ & RESOLVED_RTL) != 0; }
    int GetLayoutDirection() const {
        return IsLayoutRtl() ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR;
    }

    /// Resolves the direction, margins, elements and padding, if they are not resolved yet. Returns
    /// false if there was nothing to do.
    virtual bool ResolveRtlPropertiesIfNeeded();
    /// Returns false if the direction of the parent has to be resolved first.
    virtual bool ResolveLayoutDirection();
    virtual void ResolvePadding();
    virtual void ResolveLayoutConfig();
    virtual void ResolveElements();
    /// Passes the direction to the elements of all layers.
    void OnResolveElements(int direction);
    virtual void ResetResolvedLayoutDirection();
    virtual void ResetResolvedPadding();
    virtual void ResetResolvedElements();
    /// Resets direction, padding and elements.
    void ResetRtlProperties();

    bool IsLayoutDirectionResolved() const { return (directionFlags_ & DIRECTION_RESOLVED) != 0; }
    bool IsPaddingResolved() const { return (directionFlags_ & PADDING_RESOLVED) != 0; }
    bool AreElementsResolved() const { return (directionFlags_ & ELEMENTS_RESOLVED) != 0; }
    bool NeedRtlPropertiesResolution() const;
    /// Returns whether the component or an ancestor has a direction that is not inherited.
    bool CanResolveLayoutDirection() const;
    /// Returns whether the direction comes from the locale. That is so if it is set to
    /// LAYOUT_DIRECTION_LOCALE, or if the component and all its ancestors inherit it.
    bool NeedResolveRtlFromContext() const;
    /// Returns whether the host's locale is written from right to left. After each RequestLayout,
    /// the first component with a SetIsLayoutRtlFromContextCallback asks the host again. Until
    /// then, components without that callback return false.
    bool IsLayoutRtlInContext();

    /// Calls the callback, then OnRtlPropertiesChanged.
    void OnRtlPropertiesChangedInternal(int direction);
    virtual void OnRtlPropertiesChanged(int /*direction*/) {}
    void SetOnRtlPropertiesChangedCallback(std::function<void(int)> callback) {
        rtlPropertiesCallback_.Edit() = std::move(callback);
    }
    bool HasOnRtlPropertiesChangedCallback() const { return *rtlPropertiesCallback_ != nullptr; }
    /// The callback gets the direction each time before the layout configuration is resolved.
    void SetResolveLayoutConfigCallback(std::function<void(int)> callback) {
        resolveLayoutConfigCallback_.Edit() = std::move(callback);
    }
    void SetIsLayoutRtlFromContextCallback(std::function<bool()> callback) {
        isLayoutRtlFromContextCallback_.Edit() = std::move(callback);
    }

    // Layers. -------------------------------------------------------------------------------------

    /// The layers of a component, from the bottom up. The content layer always exists. The others
    /// are created when they are needed.
    enum LayerSlot : unsigned {
        LAYER_SLOT_SHADOW,
        /// The layers from here to LAYER_SLOT_CLIP_END can be clipped to the outline.
        LAYER_SLOT_CLIP_START,
        LAYER_SLOT_RESERVED,  // for subclasses
        LAYER_SLOT_BACKGROUND,
        LAYER_SLOT_DRAW_UNDER_CONTENT,
        LAYER_SLOT_CONTENT,
        LAYER_SLOT_CORNER_MARK_BACKGROUND,
        LAYER_SLOT_CORNER_MARK_TEXT,
        LAYER_SLOT_DRAW_OVER_CONTENT,
        LAYER_SLOT_FADE,
        LAYER_SLOT_HORIZONTAL_SCROLL_BAR,
        LAYER_SLOT_VERTICAL_SCROLL_BAR,
        LAYER_SLOT_FOREGROUND,
        LAYER_SLOT_FOCUS_SHAPE,
        LAYER_SLOT_FOCUS_BORDER,
        LAYER_SLOT_DEFAULT_FOCUS_BORDER,
        LAYER_SLOT_CLIP_END,
        LAYER_SLOT_COUNT,
    };

    /// Returns the component's node in the layer tree. Its children are the layers of the slots.
    UILayerGroup& GetLayerGroup() const { return layerGroup_; }
    /// Returns the content layer, which lies inside the padding. It holds a widget's own layers, or
    /// the layer groups of the children.
    UILayerGroup& GetContentLayerGroup() const { return contentGroup_; }

    /// Puts a layer into the slot, and removes the one that was there. From then on, the component
    /// owns the layer. For null or an unknown slot, only logs a warning.
    void InsertToLayerGroup(LayerSlot slot, UILayer* layer);
    /// Removes the layer of a slot, and deletes it unless its `deletedWithParent` is false.
    void RemoveFromLayerGroup(LayerSlot slot);
    /// Returns null for an empty slot. `Layer` has to be the class of the layer; this is not
    /// checked.
    template <typename Layer = UILayer>
    Layer* GetSlotLayer(LayerSlot slot) const {
        return static_cast<Layer*>(FindSlotLayer(slot));
    }

    /// Returns the layer of a slot. For an empty slot, first creates one of the component's size.
    template <typename Layer>
    Layer& GetOrCreateLayer(LayerSlot slot) {
        if (GetSlotLayer(slot) == nullptr) {
            auto* layer = new Layer();
            layer->SetRect({0, 0, GetWidth(), GetHeight()});
            InsertToLayerGroup(slot, layer);
        }
        return *GetSlotLayer<Layer>(slot);
    }

    /// Adds a layer to the content, above all others. The component's destructor deletes the layer,
    /// unless its `deletedWithParent` is false. The layer may also be destroyed earlier.
    void AddLayer(UILayer& layer) { InsertLayer(layer, -1); }
    /// Like AddLayer, but puts the layer below the one at `index`. With -1, puts it on top.
    void InsertLayer(UILayer& layer, int index);
    /// Removes the layer from the content. The caller owns the layer again.
    void RemoveLayer(UILayer& layer);
    void SetContentEnable(bool enabled) { contentGroup_.SetDrawEnable(enabled); }
    bool GetContentEnable() const { return contentGroup_.GetDrawEnable(); }
    /// Call it in the constructor of a component that scrolls. Its content is then never drawn
    /// outside its rectangle, not even shadows. Only SetClipEnabled(false), on the component or on
    /// a child, still switches the clip off.
    void ClipScrolledContent() { FindSlotLayer(LAYER_SLOT_CONTENT)->scrollsInParent = true; }
    /// Sets whether the component is clipped to its rectangle, and its content to the padding. True
    /// by default. With false, nothing clips it, not even the scrolling containers around it.
    void SetClipEnabled(bool enabled);
    bool GetClipEnabled() const { return layerGroup_.NeedClip(); }
    /// Call it in the constructor of a component that draws outside its rectangle, such as a badge.
    /// Only the scrolling containers around the component still clip it.
    void AllowDrawingOutsideFrame();

    // Drawing. ------------------------------------------------------------------------------------

    using DrawTask = std::function<void(const UIComponent*, CanvasHolder*)>;

    /// Called in each frame that draws a change. Runs the draw tasks if the component was
    /// invalidated.
    virtual void OnDraw();
    void Draw() { OnDraw(); }
    /// Draws the layers into a canvas, with the component's corner at its origin and without its
    /// own alpha.
    void Draw(CanvasHolder* canvas) { layerGroup_.RenderToCanvas(canvas); }
    /// Call it for a root. Computes the positions of all layers in the window.
    void Update() { layerGroup_.Update(); }
    /// Returns whether some of what the component draws may cover the rest. The engine does not use
    /// it.
    virtual bool HasOverlaps() const { return true; }
    /// These functions set a task that draws below or above the content. The task records into
    /// `canvas`, which the caller keeps. It runs after each Invalidate, and for each new size.
    void SetDrawTaskUnderContent(const DrawTask& task, CanvasHolder* canvas);
    void SetDrawTaskOverContent(const DrawTask& task, CanvasHolder* canvas);

    /// Sets the element that fills the component. The component takes over the padding of the
    /// element, and is at least as large as the optimal size of the element. `element` may be null,
    /// and may be destroyed before the component.
    virtual void SetBackground(Element* element);
    Element* GetBackground() const { return GetSlotElement(LAYER_SLOT_BACKGROUND); }
    void SetForeground(Element* element);
    Element* GetForeground() const { return GetSlotElement(LAYER_SLOT_FOREGROUND); }
    /// Stores a value for the host. The engine does not use it.
    void SetForegroundGravity(uint64_t gravity) { foregroundGravity_ = gravity; }
    uint64_t GetForegroundGravity() const { return foregroundGravity_; }
    /// Call it after a change of the size, the padding or the background. Gives the background the
    /// size of the component, takes over the padding of the background, and updates the outline.
    void SetElementBounds();
    /// Called when the element has changed. Invalidates the component if it shows that element.
    virtual void RefreshElement(Element* element);
    /// Returns whether the component shows this element.
    virtual bool verifyElement(Element* element) const;

    /// Shows a mark in the corner. To replace a mark, first remove it with null: otherwise the call
    /// only logs a warning. Mark and component may be destroyed in any order. The component goes on
    /// showing a mark that has been destroyed, until it gets another one or null.
    void SetCornerMark(UICornerMark* mark);
    UICornerMark* GetCornerMark() const { return cornerMark_; }
    /// Called when the mark has changed. Returns false if the component has no mark.
    bool RefreshCornerMark();
    void EnableCornerMark(bool enabled);

    // Transforms. ---------------------------------------------------------------------------------

    // Transforms change the layers, and not the rectangle.

    /// Setting a translation also undoes the effect of SetContentPosition on that axis.
    void SetTranslationX(float x);
    void SetTranslationY(float y);
    float GetTranslationX() const { return translation_.x; }
    float GetTranslationY() const { return translation_.y; }
    /// Returns true in the first call only: the first animator of a component adds a callback for
    /// the first layout, which serves all animators of this component.
    bool MarkLayoutCallbackAdded() { return !std::exchange(layoutCallbackAdded_, true); }
    void SetScaleX(float scale);
    void SetScaleY(float scale);
    float GetScaleX() const { return scale_.x; }
    float GetScaleY() const { return scale_.y; }
    /// Sets factors by which the scale is multiplied. GetScaleX and GetScaleY do not include them.
    void SetOptionalScale(float x, float y);
    /// Degrees. NaN is ignored.
    void SetRotation(float degrees);
    float GetRotation() const { return rotation_; }
    /// The pivot is relative to the corner of the component. On each axis, it is in the middle
    /// until it is set.
    void SetPivotX(float x);
    void SetPivotY(float y);
    float GetPivotX() const { return pivot_.x; }
    float GetPivotY() const { return pivot_.y; }
    void ResetPivot();
    /// Clamped to 0..1.
    void SetAlpha(float alpha);
    float GetAlpha() const { return alpha_; }
    /// Gets the matrix from the component's coordinates to those of the window, as of the last
    /// frame pass.
    void GetMatrix(SkMatrix& matrix) const;
    bool HasIdentityMatrix() const;

    // Outline, clip, depth and shadow. ------------------------------------------------------------

    /// A shape with round corners has two radii for each corner, along x and y.
    static constexpr int CORNER_RADII_COUNT = 8;

    /// Creates the relief when it is called for the first time.
    UIRelief& GetRelief();
    /// Sets whether the shadow is updated together with the outline. Setting an altitude, a
    /// translation or a style for the shadow turns this on.
    void SetShadowShowReady(bool ready) { WriteState(STATE_SHADOW_SHOW_READY, ready); }
    bool IsShadowShowReady() const { return HasState(STATE_SHADOW_SHOW_READY); }

    // Fade edges. ---------------------------------------------------------------------------------

    // The content fades out on the sides where more of it can be scrolled in.

    void SetBoundaryFadeEffectEnabled(bool enabled);
    bool IsBoundaryFadeEffectEnabled() const { return GetSlotLayer(LAYER_SLOT_FADE) != nullptr; }
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const { return fade_->width; }
    void SetFadeEffectColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetFadeEffectColor() const { return fade_->color; }
    /// Returns which part of the boundary width fades on the left, top, right and bottom, from 0 to
    /// 1.
    std::array<float, 4> GetFadeEffectStrength() const;
    /// Updates the fade edges. Called after a scroll and after a layout.
    void SetFadeEdges();

    // Focus. --------------------------------------------------------------------------------------

    enum FocusSide : int {
        FOCUS_LEFT,
        FOCUS_UP,
        FOCUS_RIGHT,
        FOCUS_DOWN,
        FOCUS_NEXT,
        FOCUS_PREVIOUS,
        FOCUS_IN,   // Enter in a smart window
        FOCUS_OUT,  // Back or Escape in a smart window
    };
    /// Returns whether an arrow key moves the focus to this side.
    static constexpr bool IsArrow(FocusSide side) { return side <= FOCUS_DOWN; }

    /// Sets 0, FOCUSABLE or FOCUS_ADAPTABLE. With FOCUS_ADAPTABLE, the default, the component is
    /// focusable while it is clickable.
    void SetFocusable(unsigned mode);
    unsigned GetFocusable() const;
    bool IsFocusable() const { return HasFlag(FOCUSABLE); }
    /// True also makes the component FOCUSABLE.
    void SetFocusableInTouchMode(bool focusable);
    bool IsFocusableInTouchMode() const { return HasFlag(FOCUSABLE_IN_TOUCH_MODE); }
    /// Returns whether the component is focusable, enabled and visible. If it has been laid out, it
    /// also needs a size.
    bool CanTakeFocus() const;
    bool HasSize() const { return GetWidth() >= 1 && GetHeight() >= 1; }
    /// Returns whether the component and all its ancestors are visible, have a size and are in a
    /// scene.
    bool IsShown() const;

    /// Returns whether the focused component is this one or lies in it.
    virtual bool HasFocus() const { return IsFocused(); }
    /// Returns the focused component if it is this one or lies in it, or else null.
    virtual UIComponent* FindFocus();
    /// Gives the focus to the component. Returns false if the component can't take the focus, or if
    /// a listener has moved the focus to another component. Before the first layout, and in a page
    /// that is blocked, the request waits and the function returns true. A request that waits for
    /// the first layout ends when another component of the window requests the focus. A component
    /// that already has the focus loses it and gets it again.
    bool RequestFocus();
    /// Makes the focus pending for this component: the next layout may give the focus to the
    /// component, or to a component in it. If a key comes first, that layout runs at once. In each
    /// window, the focus is pending only for the component that was marked last.
    void MarkFocusPending();
    /// Returns the component of this window for which the focus is pending, or null.
    UIComponent* FindPendingFocus() const;
    /// Returns the number of the last request that had to wait for the first layout; 0 if there was
    /// none. Later requests in the process have larger numbers.
    uint64_t GetFocusRequestNumber() const;
    /// Forgets the waiting requests of the component and its ancestors.
    void ClearParentsRequestFocus();
    /// Requests the focus for the root of the scene. Returns false if the root does not get it.
    bool RootComponentRequestFocus();
    /// Takes the focus from the component. Outside touch mode, the root then gets it if it can.
    virtual void ClearFocus();
    /// Called when the focus goes to `focused`, which may be null. Takes the focus from the
    /// component, but leaves the links in its ancestors as they are, and does not notify the tree
    /// observer.
    virtual void UnFocus(UIComponent* focused);
    /// The common part of ClearFocus and UnFocus. With `propagate`, clears the links in the
    /// ancestors, and notifies the tree observer unless the root takes the focus. With `refocus`,
    /// asks the root to take it.
    void ClearFocusInternal(bool propagate, bool refocus);
    /// Notifies the tree observer of this component that `old` has lost the focus and no other
    /// component has taken it.
    void NotifyGlobalFocusCleared(UIComponent& old);
    /// Called when the component has got or lost the focus. Runs the callback, and shows or hides
    /// the default border.
    virtual void OnFocusChanged(bool focused);
    /// Called when the component is disabled and may have the focus. Only a text clears the focus
    /// then; other components keep it.
    virtual void ClearFocusWhenDisabled() {}
    void SetOnFocusChangedCallback(std::function<void(UIComponent*, bool)> callback) {
        focusChangedCallback_.Edit() = std::move(callback);
    }
    /// Sets whether the window has the focus. A component with a parent ignores `focused` and takes
    /// over the value of the parent.
    void SetWindowFocused(bool focused);

    /// Sets the id of the component to which the focus goes on this side, or -1 for none. Ignored
    /// for FOCUS_IN and FOCUS_OUT.
    void SetUserNextFocus(FocusSide side, int id);
    int GetUserNextFocus(FocusSide side) const;
    /// Returns the component that follows on that side, or null if there is no other one.
    UIComponent* FindNextFocus(FocusSide side);
    /// Gives the focus to the component that follows on that side. Returns false if none takes it.
    bool FindRequestNextFocus(FocusSide side);

    // Focus border and focus shape. ---------------------------------------------------------------

    /// In a smart window, the border and the shape lie this many vp inside the rectangle.
    static constexpr float SMART_FOCUS_INSET = 2;

    /// Sets whether an animated border surrounds the component while it is focused. In a smart
    /// window, this is turned on, and the border lies inside the component and has its own style.
    void SetFocusBorderEnable(bool enabled) { WriteState(STATE_FOCUS_BORDER_ENABLED, enabled); }
    bool GetFocusBorderEnable() const { return HasState(STATE_FOCUS_BORDER_ENABLED); }
    // These settings take effect when a border is next set. A width below 1, a negative padding or
    // radius, and any number of radii but 8 are ignored.
    void SetFocusBorderWidth(int width);
    void SetFocusBorderPadding(int padding);
    void SetFocusBorderRadius(float radius);
    void SetFocusBorderRadii(const std::vector<float>& radii);
    int GetFocusBorderWidth() const { return focusDecorations_->borderWidth; }
    int GetFocusBorderPadding() const { return focusDecorations_->borderPadding; }
    std::vector<float> GetFocusBorderRadii() const;

    /// The component owns the border from then on, and deletes the previous one. May be null.
    void SetFocusBorder(FocusElement* border);
    FocusElement* GetFocusBorder() const { return focusDecorations_->border.get(); }
    /// Shows the border, whether or not the component has the focus.
    void ShowFocusBorder();
    void ClearFocusBorder();
    /// Takes the border over from the component that had the focus. `old` may be null.
    void SwitchFocusBorder(UIComponent* old);

    /// Sets the translucent fill that shows the focus in a smart window. The component owns it, and
    /// the elements in it.
    void SetFocusShape(LayerElement* shape);
    LayerElement* GetFocusShape() const { return focusDecorations_->shape.get(); }
    /// Creates the shape for SetFocusShape.
    LayerElement* CreateLayerShapeElement() const;
    /// Takes the shape over from the component that had the focus, or creates one. `old` may be
    /// null.
    void SwitchFocusShape(UIComponent* old);
    void ClearFocusShape();

    /// Turns the default border on, unless the scene is on a device without default borders.
    void SetUseDefaultFocusBorderEnabled();
    /// Returns whether the default border is turned on and nothing else shows the focus. Always
    /// false in touch mode.
    bool IsDefaultFocusBorderNeeded();
    /// Returns a plain stroke in the colour of the scene, which the component owns. Returns null
    /// before the component has a scene.
    Element* GetDefaultFocusBorderElement();
    /// Shows the element as the default border; null hides it. The caller keeps the element.
    void SetDefaultFocusBorder(Element* element);
    /// Shows the default border if the component has the focus and needs one, and otherwise hides
    /// it.
    void SwitchDefaultFocusBorder();
    /// With false, neither the default border nor the background and the foreground show the focus.
    void SetFocusedEffect(bool enabled);
    bool HasFocusedEffect() const { return focusedEffect_; }

    // Saved state and insets. ---------------------------------------------------------------------

    virtual void OnSaveState(SaveStateMap& /*state*/) {}
    virtual void OnRestoreState(const SaveStateMap& /*state*/) {}
    virtual void DispatchWindowInsets(WindowInsets& insets) { OnApplyWindowInsets(insets); }
    virtual void OnApplyWindowInsets(WindowInsets& /*insets*/) {}
    virtual void DispatchComputeInternalInsets(InternalInsetsInfo& info) {
        OnComputeInternalInsets(info);
    }
    /// If there is a callback, calls it and then copies the value of SetInternalInsets to `info`.
    virtual void OnComputeInternalInsets(InternalInsetsInfo& info);
    void SetInternalInsets(const InternalInsetsInfo& info) { internalInsets_.Edit() = info; }
    void SetOnComputeInternalInsetsCallback(
        std::function<void(const InternalInsetsInfo&)> callback) {
        computeInternalInsetsCallback_.Edit() = std::move(callback);
    }

    // Touches. ------------------------------------------------------------------------------------

    /// Gets the event with the fingers that belong to the component, the corner of the visible part
    /// of the component on the screen, and again the action and the pointer mask of the event.
    using TouchCallback = std::function<bool(UIComponent*, const TouchEvent&, int visibleLeft,
                                             int visibleTop, int action, int trackedPointerMask)>;

    /// Called on the touch's way down the tree. Returns whether the children may get the event: the
    /// value of the callback, or true without one. The base version stores the event for the
    /// recognizers, so an override has to call it.
    virtual bool ForwardTouch(const TouchEvent& event);
    void SetOnTouchForwardCallback(TouchCallback callback) {
        touchForwardCallback_.Edit() = std::move(callback);
    }
    /// Called on the touch's way up, if no child has consumed it. Returns whether the component
    /// consumes it: the callback returns true, or the component has recognizers. The host can turn
    /// the second reason off, with AppConfig::isTouchGestureBound_. The first result counts for the
    /// whole touch.
    virtual bool OnTouchEvent(const TouchEvent& event);
    void SetOnTouchCallback(TouchCallback callback) { touchCallback_.Edit() = std::move(callback); }

    /// With `force`, no ancestor can take the current touch over from this component. False allows
    /// it again.
    void RequestForceForwardTouchEvent(bool force);
    /// Takes the current touch over from the components below this one. Returns false if one of
    /// them prevents that by RequestForceForwardTouchEvent.
    bool TryInterceptTouch();

    const std::shared_ptr<GestureDetector>& GetGestureDetector() const { return gestureDetector_; }
    /// Returns the object that the component's recognizers get in their constructors. Never null.
    GestureOwner* GetGestureOwner();

    // Gestures. -----------------------------------------------------------------------------------

    // Three features are called "drag":
    // - Drag mode: the component scrolls its own content, through the HandleScroll hooks.
    // - Drag callback: the application follows the finger.
    // - Drag and drop: a long press drags a shadow to another component.

    enum class DragMode : int { NONE = 0, BOTH = 1, HORIZONTAL = 2, VERTICAL = 3 };

    using Action = std::function<void()>;
    using TapCallback = std::function<void(const TapUpDownInfo&)>;
    using LongPressCallback = std::function<void(const LongPressInfo&)>;
    using ScaleCallback = std::function<void(UIComponent*, const ScaleInfo&)>;

    /// Set for each touch down. The first clickable component that gets the down clears the flag,
    /// so that a touch presses only one component.
    static bool allowPressOnTouchDown_;

    /// A disabled component still wins its gestures, so that no other component gets them, but
    /// ignores them. If the component is disabled during a gesture, the gesture is cancelled.
    virtual void SetEnabled(bool enabled);
    void SetPressed(bool pressed);
    /// The reasons for which a component takes clicks. It is clickable while it has at least one.
    enum ClickReason : uint8_t {
        FOR_ITSELF = 1,  // set by the application or by the component's class
        FOR_LISTENER = 2,
        FOR_CONTENT = 4,  // links, buttons or a thumb in it
        FOR_EDITING = 8,  // editing or selecting text
        FOR_ANYTHING = 15,
    };
    /// These functions add or remove a reason. While there is any, the gesture detector has a
    /// recognizer for these clicks.
    void SetTakesClicks(ClickReason reason, bool on);
    void SetTakesDoubleClicks(ClickReason reason, bool on);
    void SetTakesLongClicks(ClickReason reason, bool on);
    /// True adds the reason FOR_ITSELF. False removes all reasons.
    void SetClickable(bool on) { SetTakesClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    void SetDoubleClickable(bool on) { SetTakesDoubleClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    void SetLongClickable(bool on) { SetTakesLongClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    /// Sets which drags the HandleScroll hooks get.
    void SetDragMode(DragMode mode);
    /// Sets only the flag. Use SetOnScaleCallback to recognize pinches.
    void SetScalable(bool scalable) { SetFlags(scalable ? SCALABLE : 0u, SCALABLE); }
    bool IsScalable() const { return HasFlag(SCALABLE); }
    bool IsClickable() const { return HasFlag(CLICKABLE); }
    bool IsDoubleClickable() const { return HasFlag(DOUBLE_CLICKABLE); }
    bool IsLongClickable() const { return HasFlag(LONG_CLICKABLE); }
    DragMode GetDragMode() const { return dragMode_; }
    /// Sets by how many degrees a drag along one axis may deviate from that axis.
    void SetDragAcceptAngle(float degrees);
    float GetDragAcceptAngle() const;
    /// Sets the priority for a GestureType. If several components under a finger recognize this
    /// gesture, the one with the highest priority wins.
    void SetGestureResponsePriority(int type, int priority);
    int GetGestureResponsePriority(int type) const;

    /// These functions also make the component clickable in that way. An empty callback does not
    /// undo this; see DropUnneededClicks.
    void SetOnClickCallback(Callback callback);
    void SetOnDoubleClickCallback(Callback callback);
    void SetOnLongClickCallback(Callback callback);
    /// Call it after click callbacks were removed: the component stops taking the clicks that only
    /// these callbacks needed. During a press, it stops at the end of the press. Returns true if
    /// nothing has changed because the component has the focus. With `evenIfFocused`, the focus
    /// does not matter.
    bool DropUnneededClicks(bool evenIfFocused);
    /// These functions set the callbacks for the phases of a tap or a long press, and leave the
    /// flags as they are. `tap` replaces the callback of SetOnClickCallback, and `longPress` that
    /// of SetOnLongClickCallback.
    void SetOnTapCallbacks(Action tap, TapCallback down, TapCallback up, Action cancel);
    /// Sets `up`, keeps the callback of SetOnClickCallback, and removes the others.
    void SetOnTapUpCallback(TapCallback up);
    void SetOnLongPressCallbacks(Action longPress, LongPressCallback start,
                                 LongPressCallback motion, LongPressCallback end, Action up);
    bool HasClickCallback() const;
    bool HasLongClickCallback() const;
    /// Sets the callbacks for a zoom by fingers, keys or wheel. A running zoom goes on with the new
    /// ones.
    void SetOnScaleCallback(ScaleCallback start, ScaleCallback update, ScaleCallback end);
    bool HasScaleCallback() const;
    /// Sets the listener of the drag callback, which is independent of the drag mode. It also gets
    /// the steps of wheel and crown. DragMode::NONE, or a listener without `onDown`, removes it.
    void SetOnDragCallback(DragMode mode, const DragJniListener& listener);
    /// Sets a callback that decides whether a drag of the drag mode may start. Its last argument is
    /// the decision of the component.
    void SetCanAcceptScrollCallback(
        std::function<bool(UIComponent*, DragDirection, bool)> callback);

    // The recognizers call these functions. An override has to call the base version, unless that
    // is empty.
    virtual void HandleTapDown(const TapUpDownInfo& info);
    virtual void HandleTapUp(const TapUpDownInfo& info);
    virtual void HandleTapCancel();
    virtual void HandleTap();
    virtual void HandleDoubleTap();
    // HandleLongPress and HandleLongPressStart are called when the finger has rested long enough.
    // HandleLongPressEnd and HandleLongPressUp are called when the press ends or is cancelled.
    virtual void HandleLongPress();
    virtual void HandleLongPressStart(const LongPressInfo& info);
    virtual void HandleLongPressMotion(const LongPressInfo& info);
    virtual void HandleLongPressEnd(const LongPressInfo& info);
    virtual void HandleLongPressUp();
    // The HandleScroll functions get the drags of the drag mode. If a drag ends before it has
    // started, HandleScrollCancel is called in place of HandleScrollEnd.
    virtual void HandleScrollDown(const DragInfo& /*info*/) {}
    virtual void HandleScrollStart(const DragInfo& /*info*/) {}
    virtual void HandleScrollUpdate(const DragInfo& /*info*/) {}
    virtual void HandleScrollEnd(const DragInfo& /*info*/) {}
    virtual void HandleScrollCancel(const DragInfo& /*info*/) {}
    /// Returns whether a long press may begin at this point of the component. If not, other
    /// gestures can get the finger.
    virtual bool CanLongPressAt(const Vector2<float>& /*point*/) const { return true; }
    /// Returns whether a tap is reported to the accessibility service only if there is a click
    /// callback.
    virtual bool IsNeedCallback() const { return true; }
    /// Returns whether a drag of the drag mode may start.
    virtual bool ShouldAcceptCurrentGesture(DragDirection /*direction*/) const { return true; }
    /// Returns whether the wheel scrolls the component in this direction. A finger can pull content
    /// beyond its end, but the wheel does not. So this can be false where a drag may start.
    virtual bool CanBeScrolledByWheel(DragDirection direction) const {
        return ShouldAcceptCurrentGesture(direction);
    }
    /// Returns whether there is more content to scroll to in this direction.
    virtual bool CanScroll(DragDirection /*direction*/) const { return false; }
    /// Despite its name, asks the application whether a drag may start: returns the value of the
    /// callback of SetCanAcceptScrollCallback, or `defaultValue` without one.
    bool CanScroll(DragDirection direction, bool defaultValue);
    /// Returns true from HandleLongPress to HandleLongPressEnd.
    bool IsLongPressActive() const;
    /// Returns whether a finger is dragging this component, or one in it, by its drag callback.
    bool IsDragged() const;
    /// Returns whether the content moves by itself, and so fast or so far from its final position
    /// that a finger could not hit anything in it on purpose.
    virtual bool IsTooUnsettledToTap() const;

    /// These functions simulate a gesture. PerformLongClick, PerformScale and PerformDrag return
    /// false if there is no callback for the gesture.
    bool PerformClick();
    bool PerformDoubleClick();
    bool PerformLongClick();
    bool PerformScale();
    bool PerformDrag();

    /// Plays an Audio::SOUND_TYPE, unless SetSoundEnable has turned sounds off.
    void PlaySound(int sound) const;
    /// Does nothing if haptic feedback is turned off in the system settings.
    void PerformVibrationEffect(const char* effect);
    virtual void SetVibrationEffectEnabled(bool enabled) { vibrationEffectEnabled_ = enabled; }
    bool IsVibrationEffectEnabled() const { return vibrationEffectEnabled_; }
    static constexpr const char* CROWN_EFFECT_WEAK = "watchhaptic.crown.strength1";
    static constexpr const char* CROWN_EFFECT_MEDIUM = "watchhaptic.crown.strength2";
    static constexpr const char* CROWN_EFFECT_STRONG = "watchhaptic.crown.strength3";

    // Keys, mouse and rotation. -------------------------------------------------------------------

    // These callbacks run before the component handles the event itself. If they return true, the
    // event is consumed.
    using KeyCallback = std::function<bool(UIComponent*, const KeyEvent&)>;
    using MouseCallback = std::function<bool(UIComponent*, const MouseEvent&)>;
    using EditCallback = std::function<bool()>;

    static constexpr int POINTER_STYLE_UNDECIDED = -2;
    static constexpr int POINTER_STYLE_DEFAULT = 1;

    void SetOnKeyCallback(KeyCallback callback);
    /// The callback gets the keys that the focused component has not consumed. This component does
    /// not need the focus.
    void SetOnUnconsumedKeyCallback(KeyCallback callback);
    void SetOnEditCallback(EditCallback copy, EditCallback paste, EditCallback cut,
                           EditCallback undo, EditCallback selectAll, EditCallback erase,
                           EditCallback forwardErase);
    void SetOnMouseCallback(MouseCallback callback);
    void SetOnHoverCallback(MouseCallback callback);
    /// Set for a container. If the callback returns false, the children do not get the event.
    void SetOnForwardHoverCallback(MouseCallback callback);
    void SetOnUpdatePointerStyleCallback(
        std::function<int(UIComponent*, const MouseEvent&)> callback);
    /// The callback gets the turns of the crown.
    void SetOnRotationCallback(std::function<bool(UIComponent*, const RotationEvent&)> callback);

    /// Called for the focused component. Passes the key to the callback, then to UnifiedEvent,
    /// which turns keys into gestures and edit commands.
    virtual bool DispatchKeyEvent(const KeyEvent& event);
    /// Calls only the key callback.
    bool OfferKeyToCallback(const KeyEvent& event);
    /// Called for a key that the focused component has not consumed. Returns the component that has
    /// taken the key, or null.
    virtual UIComponent* DispatchUnhandledKeyEvent(const KeyEvent& event);
    virtual bool OnUnhandledKeyEvent(const KeyEvent& event);
    // The edit hooks return what their edit callback returns; false without one.
    virtual bool OnCopy();
    virtual bool OnPaste();
    virtual bool OnCut();
    virtual bool OnSelectAll();
    virtual bool OnUndo();
    virtual bool OnDelete();
    virtual bool OnForwardDelete();
    virtual bool isCurrentViewEditable() { return false; }
    /// Returns the rectangle of the text cursor, relative to the corner of the component. Empty
    /// unless the component is a text with a cursor and has the focus.
    virtual RectT<int> GetCursorRect() { return {}; }
    /// Returns true once after the user has typed or moved the cursor. The scrolling containers
    /// around the component then bring the cursor into view.
    virtual bool TakeCursorMove() { return false; }

    // UnifiedEvent calls these functions for gestures by keys and mouse. They return whether the
    // component has handled the gesture.

    /// Begins a press when the key goes down, and taps the component when the key goes up.
    bool ResolveAsTap(bool isKeyUp);
    /// Called for a tap by ResolveAsTap, after HandleTap. Calls HandleTapUp as if a finger had been
    /// lifted at the pivot.
    virtual void HandleKeyTapUp();
    /// Called for a long press by the menu key or the right mouse button. Calls HandleLongPressUp,
    /// and then the callback `longPress` of SetOnLongPressCallbacks. Returns false if that callback
    /// is not set.
    bool OnLongPress();
    /// Passes the current ratio of UnifiedEvent to the zoom callback, as a pinch around this point.
    bool OnScaleUpdate(float focusX, float focusY, bool start);
    bool OnScaleEnd();

    /// Despite its name, only returns whether the component is shown under the pointer.
    bool CanHandleMouseEvent(const MouseEvent& event);
    /// Passes the event to the callback, then to UnifiedEvent, and then to ScrollByWheelOrCrown for
    /// a step of the wheel, or else to OnMouseEvent.
    virtual bool DispatchMouseEvent(const MouseEvent& event);
    /// Scrolls by a step of the wheel, unless WheelLock gives the steps to another component.
    /// Returns whether the step is consumed.
    bool ScrollByWheelOrCrown(const MouseEvent& event);
    virtual bool OnMouseEvent(const MouseEvent& /*event*/) { return false; }
    virtual bool DispatchHoverEvent(const MouseEvent& event);
    virtual bool OnHoverEvent(const MouseEvent& event);
    /// Returns whether the component is enabled, and clickable in some way.
    bool IsHoverable() const {
        return IsEnabled() && HasFlag(CLICKABLE | LONG_CLICKABLE | DOUBLE_CLICKABLE);
    }
    void SetHovered(bool hovered);
    virtual void OnHoverChanged(bool /*hovered*/) {}
    /// Returns the component that decides the style of the pointer, and that style.
    virtual std::pair<UIComponent*, int> OnUpdatePointerStyle(const MouseEvent& event);
    virtual int OnUpdateSystemPointerStyle(const MouseEvent& /*event*/) {
        return POINTER_STYLE_UNDECIDED;
    }

    /// Passes the event to the callback, then to ScrollByWheelOrCrown.
    virtual bool DispatchRotationEvent(const RotationEvent& event);
    /// Scrolls by a step of the crown, unless WheelLock gives the steps to another component, or
    /// this one has been scrolled out of view. Returns whether the step is consumed.
    bool ScrollByWheelOrCrown(const RotationEvent& event);
    virtual bool OnRotationEvent(const RotationEvent& /*event*/) { return false; }
    /// Sets a factor for the steps of wheel and crown.
    virtual void SetRotationSensitivity(float sensitivity) { rotationSensitivity_ = sensitivity; }
    float GetRotationSensitivity() const { return rotationSensitivity_; }
    int GetRotationEventOffsetInPixels(const RotationEvent& event) const;
    /// Sets whether the crown has to turn by 5 vp before it scrolls.
    void SetRotationDeadZoneEnabled(bool enabled) { rotationDeadZone_ = enabled; }
    bool IsRotationDeadZoneEnabled() const { return rotationDeadZone_; }
    /// Creates the scroller of the component, if there is none yet. From then on, steps of wheel
    /// and crown lead to calls of the three functions below. `dx` and `dy` are pixels.
    UnifiedNonTouchScroller& SetupUnifiedNonTouchScroller();
    virtual bool OnNonTouchScrollStart(const MultimodalEventImpl& /*event*/) { return false; }
    virtual bool OnNonTouchScrollUpdate(const MultimodalEventImpl& /*event*/, float /*dx*/,
                                        float /*dy*/) {
        return false;
    }
    virtual bool OnNonTouchScrollEnd() { return false; }

    // Drag and drop. ------------------------------------------------------------------------------

    /// The callback gets a DragEvent::Action, and the point on the root.
    void SetOnDragEventCallback(std::function<bool(UIComponent*, int, float, float)> callback);
    /// Call it during a long press of this component. Adds the provider's shadow to the root, where
    /// it follows the finger until the press ends. Returns whether any component has accepted the
    /// start of the drag, which goes on in either case. Without a press, a root or a shadow, logs
    /// an error and returns false.
    bool StartDragAndDrop(DragFeedbackProvider& provider);
    /// Call it for a root. Returns whether there is a drag and drop in its scene.
    bool IsDragging() const;
    /// Call it for a root. Returns the shadow of that drag, or null.
    UIComponent* GetDragShadow() const;
    /// Returns whether `item`, or a component in it, has started the drag that runs in this
    /// component's scene. A list does not recycle such an item before the callback of
    /// CallWhenDragEnds.
    bool IsDragSource(const UIComponent& item) const;
    /// Calls `then` once, when the drag that runs in this component's scene has ended, with or
    /// without a drop.
    void CallWhenDragEnds(Action then);
    // Called during the long press of the component that has started the drag, and at its end.
    void OnDragAndDropUpdate(const LongPressInfo& info);
    void OnDragAndDropEnd(const LongPressInfo& info);
    /// Reports the actions STARTED, LOCATION and ENDED to this component and all components below
    /// it, whatever `target` is, and every other action to `target`. If the target does not take a
    /// drop, its ancestors get it.
    virtual bool OnDrag(UIComponent* target, const DragEvent& event);
    /// Sets whether a drag can find the component; true by default.
    void SetDropTarget(bool target) { dropTarget_ = target; }
    bool IsDropTarget() const { return dropTarget_; }
    void SetDragEntered(bool entered) { ChangeState(STATE_DRAG_ENTERED, entered); }
    void SetDragResponded(bool responded) { ChangeState(STATE_DRAG_RESPONDED, responded); }

    /// These functions return the position of the shadow on the root. At the start, that is the
    /// position of this component. After that, the finger stays on the point of the shadow that it
    /// has pressed.
    virtual Vector2<int> GetShadowComponentStartPosition() const;
    virtual Vector2<int> GetShadowComponentUpdatePosition(const LongPressInfo& info) const;
    /// Called for the component that has started the drag, after each move of the shadow.
    virtual void HandleShadowComponentUpdate(const LongPressInfo& /*info*/) {}
    /// Called for the target of a drop, unless its drag callback has taken the drop.
    virtual void HandleShadowComponentDrop(const LongPressInfo& /*info*/) {}

    // Scrolling and scroll bars. ------------------------------------------------------------------

    /// The shape of the screen.
    enum class Mode : int { INHERIT = 0, RECT = 1, OVAL = 2 };
    enum class ScrollBarMode : int { INHERIT = 0, STRAIGHT = 1, ROUNDED = 2 };
    enum class ScrollState : int { IDLE = 0, DRAGGING = 1, SETTLING = 2 };

    using ScrollChangeFunction =
        std::function<void(UIComponent*, int x, int y, int oldX, int oldY)>;
    using ScrollStateFunction = std::function<void(UIComponent*, ScrollState)>;
    /// Listeners for scrolls. The component only stores pointers to them: remove a listener before
    /// you destroy it.
    struct ScrollCallback {
        ScrollChangeFunction function;
    };
    struct ScrollStateCallback {
        ScrollStateFunction function;
    };

    /// Stores a new offset, shows the bars, and calls NotifyScrolled. An override moves the
    /// content.
    virtual void ScrollTo(int x, int y);
    virtual void ScrollBy(int dx, int dy);
    /// Notifies the callback, the listeners and the tree observer of a scroll. Also called for
    /// content that was replaced without a scroll.
    void NotifyScrolled(int oldX, int oldY);
    int GetScrollX() const { return scrollX_; }
    int GetScrollY() const { return scrollY_; }
    /// Notifies the callback and the listeners if the state has changed.
    void SetScrollState(ScrollState state);
    ScrollState GetScrollState() const { return scrollState_; }
    void SetOnScrollChangeCallback(ScrollChangeFunction callback);
    void SetOnScrollStateCallback(ScrollStateFunction callback);
    void AddScrollChangedCallback(ScrollCallback* listener);
    void RemoveScrollChangedCallback(ScrollCallback* listener);
    void AddScrollStateChangedCallback(ScrollStateCallback* listener);
    void RemoveScrollStateChangedCallback(ScrollStateCallback* listener);
    /// Notifies the listeners of the scroll state, but not the callback.
    void ForwardOnScrollStateCallback(ScrollState state);

    /// These functions return how far the content has been scrolled. Components that do not store
    /// this as their offset override them.
    virtual int ComputeHorizontalScrollOffset() const { return scrollX_; }
    virtual int ComputeVerticalScrollOffset() const { return scrollY_; }
    /// These functions return the size of all content that can be scrolled. Those with Show in
    /// their names return the size of its visible part.
    virtual int GetScrollContentWidth() const { return GetWidth(); }
    virtual int GetScrollContentHeight() const { return GetHeight(); }
    virtual int GetScrollContentShowWidth() const { return GetWidth(); }
    virtual int GetScrollContentShowHeight() const { return GetHeight(); }
    virtual int ComputeVerticalScrollRange() const { return GetHeight(); }
    /// Returns how far the content is pulled beyond its end.
    const Vector2<int>& GetOverscroll() const { return overscroll_; }
    /// Called by the Scroller. Returns how far this scroll position lies beyond the end of the
    /// content.
    virtual int GetOverBorderVal(int /*x*/, int /*y*/) const { return 0; }
    /// Called by the Scroller. Returns whether the last ScrollTo has reached an end at which the
    /// scroll stops.
    bool IsBorderReached() const { return borderReached_; }
    virtual void OnScrollerFinished() { HideScrollbarIfNeed(); }
    /// Used by containers that scroll their items to the centre.
    virtual void SetCentralScrollMode(bool central) { centralScrollMode_ = central; }
    bool GetCentralScrollMode() const { return centralScrollMode_; }
    /// Used by UIListContainer: an item that does not reach the centre of the list is shown smaller
    /// by these factors.
    void SetCenterZoomFactor(const Vector2<float>& factor);
    const Vector2<float>& GetCenterZoomFactor() const { return centerZoomFactor_; }

    void SetMode(Mode mode);
    Mode GetMode() const { return mode_; }
    /// Returns the mode of this component. If that is INHERIT, returns the mode of the nearest
    /// ancestor with another mode than INHERIT, or RECT if there is none.
    Mode GetModeInternal() const;
    virtual void OnModeInternalChanged(Mode /*mode*/) {}
    void SetScrollBarMode(ScrollBarMode mode);
    ScrollBarMode GetScrollBarMode() const { return scrollBarMode_; }
    /// Returns the mode that is set. If that is INHERIT, returns STRAIGHT for a component with the
    /// mode RECT, and else ROUNDED.
    ScrollBarMode GetScrollBarModeInternal() const;
    /// Called when the mode of the scroll bars has changed. Replaces the enabled bars by new ones.
    virtual void OnScrollBarModeInternalChanged(ScrollBarMode mode);

    /// Enabling a bar sets the scroll offset of the other axis to 0. A component shows only one
    /// rounded bar, the one that was enabled last.
    void SetHorizontalScrollBarEnabled(bool enabled) { SetScrollBarEnabled(X_AXIS, enabled); }
    void SetVerticalScrollBarEnabled(bool enabled) { SetScrollBarEnabled(Y_AXIS, enabled); }
    bool IsHorizontalScrollBarEnabled() const { return horizontalScrollBarEnabled_; }
    bool IsVerticalScrollBarEnabled() const { return verticalScrollBarEnabled_; }
    /// These functions return null if there is no such bar.
    UIScrollBar* GetHorizontalScrollBar() const { return GetScrollBar(X_AXIS); }
    UIScrollBar* GetVerticalScrollBar() const { return GetScrollBar(Y_AXIS); }
    /// Bars that do not overlap the content add to its padding.
    void SetScrollbarOverlapEnabled(bool enabled);
    bool IsScrollbarOverlapEnabled() const { return scrollbarOverlapEnabled_; }
    /// A fading bar is visible only from the start of a scroll until its end.
    void SetScrollbarFadingEnabled(bool enabled);
    bool IsScrollbarFadingEnabled() const { return scrollbarFadingEnabled_; }
    /// The delay and the duration are in milliseconds. A negative value restores the default.
    void SetScrollbarFadingDelay(int delay);
    void SetScrollbarFadingDuration(int duration);
    int GetScrollbarFadingDelay() const;
    int GetScrollbarFadingDuration() const;
    void SetScrollbarThickness(int thickness);
    int GetScrollbarThickness() const { return scrollbarThickness_; }
    /// Returns 0 while fading bars are hidden.
    int CalculateScrollbarThickness() const;
    void SetScrollbarColor(const Colors::RgbColor& color);
    void SetScrollbarBackgroundColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetScrollbarColor() const;
    const Colors::RgbColor& GetScrollbarBackgroundColor() const;
    // The radius has an effect only while the bars have round corners.
    void SetScrollRoundRect(bool round);
    void SetScrollRadius(float radius);
    bool GetScrollbarRoundRect() const;
    float GetScrollbarRadius() const;
    /// These functions do nothing unless the bars are rounded.
    void SetScrollbarStartAngle(float degrees);
    void SetScrollbarSweepAngle(float degrees);
    float GetScrollbarStartAngle() const;
    float GetScrollbarSweepAngle() const;

    /// Called at the first layout in a scene.
    virtual void ShowScrollBars() {}
    void HideScrollbarIfNeed();
    void ApplyScrollbarAlpha(uint8_t alpha);
    /// Despite its name, lays out both scroll bars.
    void UpdateLayerAttributes();
    /// Returns whether a point of the screen lies on the thumb of the vertical scroll bar, or if
    /// there is none, of the horizontal one.
    bool IsHitScrollBar(int x, int y) const;

    // Voice and gesture events. -------------------------------------------------------------------

    using MultimodalCallback = std::function<bool(UIComponent*, const MultimodalEvent&)>;

    /// These functions set the words or the body gesture for which the component subscribes. The
    /// component subscribes when it joins a scene, or when one of the Subscribe functions below is
    /// called. The engine only passes the numbers and flags on to the multimodal service. `scene`
    /// is not a scene of components.
    void CreateVoiceEvents(const std::string& words, int scene, bool flag);
    void CreateGestureEvent(int kind, bool flag, short value);
    /// These functions add to the words of CreateVoiceEvents, so call CreateVoiceEvents first. If a
    /// list is empty, or `keys` and `values` have different lengths, they only log an error.
    void SetVoiceEventsBadges(const std::list<std::string>& keys,
                              const std::list<std::string>& values);
    void SetVoiceEventsSynonyms(const std::list<std::string>& synonyms);
    // These functions do nothing outside a scene. When the component leaves its scene, it
    // unsubscribes.
    void SubscribeVoiceEvents();
    void UnsubscribeVoiceEvents();
    void SubscribeGestureEvents();
    void UnsubscribeGestureEvents();
    /// Subscribes for the words and the gesture that were set.
    void ReSubscribeCachedEvents();
    void SetOnVoiceEventCallback(MultimodalCallback callback);
    void SetOnGestureEventCallback(MultimodalCallback callback);
    /// Passes the event to the callback for its type. Returns the value of the callback, or false
    /// if there is none.
    bool CallMultiModalEvents(const std::shared_ptr<MultimodalEvent>& event);

    // Accessibility. ------------------------------------------------------------------------------

    enum AccessibilityMode : int {
        ACCESSIBILITY_DEFAULT = 0,
        ACCESSIBILITY_DISABLE = 1,  // hides the component, and all below it, from the service
        ACCESSIBILITY_ENABLE = 2,
    };
    /// Gets the barrier-free id of the component, and whether the accessibility service has moved
    /// its focus to the component.
    using BarrierfreeFocusCallback = std::function<void(UIComponent*, int, bool)>;

    void SetAccessibility(int mode) { accessibilityMode_ = mode; }
    int GetAccessibility() const { return accessibilityMode_; }
    /// Returns whether neither the component nor an ancestor is hidden from the service.
    bool IsAccessibility() const;
    /// Sets the id by which the service knows the component. The root has the id 0.
    void SetBarrierfreeComponentId(int id) { barrierfreeComponentId_ = id; }
    int GetBarrierfreeComponentId() const { return barrierfreeComponentId_; }
    void SetBarrierfreeDescription(std::wstring description);
    std::wstring GetBarrierfreeDescription() const;
    /// Null removes the delegate.
    void SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate);
    std::shared_ptr<BarrierfreeDelegate> GetBarrierfreeDelegate() const;
    void SetBarrierfreeFocusCallback(BarrierfreeFocusCallback callback);
    /// Asks the accessibility service to move its focus to the component. Works only once for each
    /// component, as callers expect: later calls return false. So does a call while the component
    /// is not shown.
    bool RequestBarrierfreeFocus();
    /// Lets the service read a text. Also works outside a scene, and for a component that is hidden
    /// from the service.
    void AnnounceAccessibility(const std::wstring& text);

    /// Returns whether an accessibility service is enabled and the component is in a scene. If only
    /// the scene is missing, logs an error. The functions from here to GetBarrierfreeNodeProvider
    /// do nothing if this check fails.
    bool AccessibilityCheck(const char* where) const;
    bool AccessibilityCheck(const BarrierfreeEvent* event, const char* where) const;
    /// Sends an event with a BarrierfreeEvent::Type. If the component is hidden from the service,
    /// only `force` sends it.
    void SendBarrierfreeEvent(int type, bool force);
    /// Like the function above. Takes the event over if it is sent.
    void SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent>& event, bool force);
    /// Sends the event after the delay, with `force`. If the component leaves its scene first, the
    /// event is not sent.
    void PostBarrierfreeEvent(int type, long long delayNs);
    bool WasLastBarrierfreeEventToast() const { return lastBarrierfreeEventWasToast_; }
    /// These functions call the function of the same name of the delegate. Without a delegate, or
    /// if it does not override that function, they call the one below with the suffix Impl.
    void InitBarrierfreeEvent(BarrierfreeEvent& event);
    bool DispatchBarrierfreeEvent(BarrierfreeEvent& event);
    void FillDispatchBarrierfreeEvent(BarrierfreeEvent& event);
    void FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    void InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    bool PerformBarrierfreeAction(BarrierfreeAction& action);
    /// Returns the provider of the delegate, or null.
    std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider();

    /// Describes the component in the event, collects texts from the components below it, and
    /// passes the event up to the root.
    virtual void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event);
    virtual void InitBarrierfreeEventImpl(BarrierfreeEvent& event);
    /// Collects texts for the event from this component and those below it. Returns true to stop
    /// collecting.
    virtual bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event);
    /// Adds the component's own texts.
    virtual void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& /*event*/) {}
    /// Called for each ancestor of the source but the root, on the way up. `child` is the one from
    /// which the event comes. Returns false to drop the event.
    virtual bool FillBarrierfreeEventByParentImpl(UIComponent& /*child*/,
                                                  std::unique_ptr<BarrierfreeEvent>& /*event*/) {
        return true;
    }
    /// Calls the node provider, or without one InitBarrierfreeNodeInfo.
    void FillBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info);
    virtual void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info);
    /// Returns false for an unknown action.
    virtual bool PerformBarrierfreeActionImpl(BarrierfreeAction& action);

protected:
    /// Called in the constructor of a subclass. Sets the name for GetDescription. Only the pointer
    /// is stored, so `name` has to be a literal.
    void SetClassName(const char* name);

    /// Sets or clears bits of the state, and notifies nobody.
    void WriteState(UIComponentState bits, bool on) {
        stateFlags_ = on ? stateFlags_ | bits : stateFlags_ & ~bits;
    }
    /// Sets or clears one bit. If that changes the state, calls PublishState and returns true.
    bool ChangeState(UIComponentState bit, bool on);
    /// Notifies the state callback, then the elements.
    void PublishState();

    /// Returns the element that the layer of a slot shows, or null. Only for slots with element
    /// layers.
    Element* GetSlotElement(LayerSlot slot) const;
    /// Returns the element layer of a slot. If the slot is empty, first creates one of the
    /// component's size that stretches its element.
    UIElementLayer& GetOrCreateElementLayer(LayerSlot slot);
    /// Shows the element in the layer, with the state and direction of the component.
    void ShowElement(UIElementLayer& layer, Element* element);

    /// Shared by all components of a scene. It is created by the root.
    std::shared_ptr<WindowSceneManager> windowSceneManager_;
    int scrollX_ = 0;
    int scrollY_ = 0;
    Vector2<int> overscroll_;
    bool borderReached_ = false;
    /// Set by a scroll, until the scroll bars are hidden again.
    bool scrollBarsShown_ = false;
    /// Set when a bar was enabled or disabled. A scrolling container clears it after its next
    /// layout.
    bool scrollBarConfigChanged_ = false;

    /// Most components never need callbacks and settings of input and scrolling. GetInputState
    /// returns the defaults until EditInputState has created an object for them.
    const InputState& GetInputState() const;
    InputState& EditInputState();

private:
    class BackgroundChangedCallback;
    friend class UIComponentContainer;

    enum DirectionFlag : uint32_t {
        RAW_DIRECTION_MASK = 0xC,
        RESOLVED_RTL = 0x10,
        DIRECTION_RESOLVED = 0x20,
        NOTIFYING_OF_PADDING = 0x40,  // set while ResolvePadding calls the listeners
        PADDING_RESOLVED = 0x20000000,
        ELEMENTS_RESOLVED = 0x40000000,
    };
    static constexpr int RAW_DIRECTION_SHIFT = 2;
    /// Bits of `measureFlags_`.
    enum MeasureFlag : uint32_t {
        /// Set if the measured size came from the cache. Layout then has to call OnMeasure.
        MEASURE_NEEDED_BEFORE_LAYOUT = 0x8,
        /// Set while Layout calls OnMeasure because of MEASURE_NEEDED_BEFORE_LAYOUT.
        MEASURING_IN_LAYOUT = 0x10,
        /// Set if a layout was requested since OnMeasure last began. The measured size may then be
        /// outdated, and is not cached.
        LAYOUT_REQUESTED = 0x20,
    };

    struct AttachedCallback {
        Callback call;
        std::optional<long> pairedKey;  // key of the detached callback; only in pairs of the host
    };
    struct WindowCallbacks {
        std::vector<AttachedCallback> attached;
        std::map<long, Callback> detached;
    };

    // Identity, host, tree and scene. -------------------------------------------------------------

    /// Called during the first layout in a scene.
    void AttachToWindow();

    ID id_;
    DestroyNotificator<UIComponent> notificator_{this};  // destroyed after the members below
    SelfReference<UIComponent> self_{this};
    const char* className_ = "UIComponent";
    int userId_ = -1;
    mutable std::string description_;
    RarelySet<std::wstring> name_;
    RarelySet<std::u16string> contentDescription_;
    RarelySet<std::string> transitionSymbol_;
    std::shared_ptr<ObserverManager> observerManager_;
    RarelySet<UIComponentTreeObserver> treeObserver_;
    UIComponentContainer* parent_ = nullptr;
    UIComponentContainer* disappearingFrom_ = nullptr;  // removed this child, but still shows it
    UISceneManager* sceneManager_ = nullptr;
    Vector2<int> windowOffset_;
    RarelySet<WindowCallbacks> windowCallbacks_;
    bool objectBound_ = false;
    bool destroying_ = false;
    bool addedToScene_ = false;
    bool attachPending_ = false;  // set in a scene until AttachToWindow
    bool attachedToWindow_ = false;
    static uint64_t frames_;       // number of frames that all windows have drawn
    uint64_t lastShownFrame_ = 0;  // number of the last frame that has shown the component

    // Flags, visibility and state. ----------------------------------------------------------------

    void OnVisibilityChanged(uint32_t changedBits);
    bool ShowsInTree() const { return GetVisibility() == VISIBLE && ancestorsVisible_; }
    /// If the component has the focus but is hidden, takes the focus from it: keys must not reach a
    /// component that the user can't see. Its place is remembered for the next keys.
    void ClearFocusWhenHidden();
    bool IsRefusedByTouchMode() const { return IsInTouchMode() && !IsFocusableInTouchMode(); }

    uint32_t viewFlags_ = FOCUS_ADAPTABLE;
    UIComponentState stateFlags_ = STATE_SOUND_ENABLED;
    bool ancestorsVisible_ = true;
    bool redrawRequested_ = false;
    RarelySet<std::function<void(UIComponent*, int)>> parentVisibilityCallback_;
    RarelySet<std::function<void(UIComponent*, uint32_t)>> stateChangedCallback_;

    // Measuring, layout and the rectangle. --------------------------------------------------------

    void MeasureUncached(const SizeT<uint32_t>& specs);
    /// Returns the name of the component in a trace, such as "UIButton 42" for the id 42.
    std::string GetTraceName() const;
    int GetPadding(LayoutAxis axis) const { return axis.Of(GetHPadding(), GetVPadding()); }
    /// Returns the fixed size in the layout configuration without the padding. Returns nothing if
    /// the size is not fixed.
    std::optional<int> GetConfiguredContentSize(LayoutAxis axis) const;
    void SetConfiguredSize(LayoutAxis axis, int size);
    void MoveEdge(int Sides::*edge, int value);
    /// Returns the position of the layers for a rectangle with this corner.
    Vector2<int> Translated(const Vector2<int>& origin) const;
    /// Moves the layers to the content position.
    void ShowPosition();
    void MoveLayers(Vector2<int> newPosition, Vector2<int> oldPosition);
    void ResizeLayers(LayoutAxis axis, int size);
    void UpdateRenderFlagForSize(int width, int height);
    /// Called when the layers have got another size.
    void UpdateScrollBarsAndDrawTasks();

    std::unique_ptr<UILayoutConfig> layoutConfig_;
    int minWidth_ = 0;
    int minHeight_ = 0;
    SizeT<uint32_t> oldSpecs_;
    SizeT<uint32_t> measured_;
    MeasureCache measureCache_;  // cleared by each request for a layout
    uint32_t measureFlags_ = 0;
    Sides frame_;            // the edges of the rectangle
    Vector2<int> position_;  // the unanimated position
    /// Set in a scene until SizeChange has resized the layers for the first time.
    bool firstLayoutPending_ = false;
    bool layoutRefreshPending_ = false;
    bool showScrollBarsPending_ = false;
    bool columnSizePending_ = true;
    bool inLayout_ = false;
    RarelySet<std::function<void(UILayoutConfig*)>> layoutConfigCallback_;
    RarelySet<std::function<bool(uint32_t, uint32_t)>> estimateSizeCallback_;
    RarelySet<std::function<void(UIComponent*, int, int)>> nextPositionCallback_;
    RarelySet<Callback> layoutRefreshCallback_;

    // Padding and direction. ----------------------------------------------------------------------

    Sides GetResolvedUserPadding();

    // The direction of the host's locale, which is called the context here. All windows of the
    // process share these values. They are atomic because each window has its own thread.
    static std::atomic<bool> isDirtyLayoutDirectionFromContext_;
    static std::atomic<bool> isLayoutRtlInContext_;

    void ChangeBgPadding(const RelativeSides& padding, bool apply);

    Sides padding_;
    RelativeSides userPadding_;
    RelativeSides backgroundPadding_;
    uint32_t directionFlags_ = LAYOUT_DIRECTION_INHERIT << RAW_DIRECTION_SHIFT;
    bool shownRtl_ = false;  // the direction that the elements were last resolved for
    RarelySet<std::function<void(int)>> rtlPropertiesCallback_;
    RarelySet<std::function<void(int)>> resolveLayoutConfigCallback_;
    RarelySet<std::function<bool()>> isLayoutRtlFromContextCallback_;

    // Layers and drawing. -------------------------------------------------------------------------

    /// Null for an empty slot.
    UILayer* FindSlotLayer(LayerSlot slot) const;
    void SetDrawTask(LayerSlot slot, const DrawTask& task, CanvasHolder* canvas);
    void PlaceCornerMark(int width);
    /// Removes the layers of the mark, also if the mark has been destroyed.
    void DropCornerMark();
    friend class UICornerMark;

    mutable UILayerGroup layerGroup_;
    mutable UILayerGroup contentGroup_;
    std::unique_ptr<BackgroundChangedCallback> backgroundChanged_;
    uint64_t foregroundGravity_ = 0;
    UICornerMark* cornerMark_ = nullptr;

    // Transforms and effects. ---------------------------------------------------------------------

    friend class AnimationEffect;
    /// What changes how the component is shown, besides its own properties.
    struct Effects {
        std::vector<AnimationEffect*> animated;
        AnimationEffect::Values sum;         // of `animated`; alphas and scales are multiplied
        Vector2<float> optionalScale{1, 1};  // see SetOptionalScale
        Vector2<int> frameShift;             // the sum of the offsets of MoveRectToShownPosition
    };

    /// Centres the pivot on each axis for which the application has set none.
    void UpdatePivot();
    void ShowScale();
    void ShowRotation();
    /// Call it after each change of `effects_`.
    void ShowAnimationEffects();
    void RemoveAnimationEffects();
    Sides GetFadeLengths() const;

    Vector2<float> translation_;
    Vector2<float> scale_{1, 1};
    Vector2<float> pivot_;
    float rotation_ = 0;
    float alpha_ = 1;
    RarelySet<Effects> effects_;
    bool pivotXSet_ = false;
    bool pivotYSet_ = false;
    bool layoutCallbackAdded_ = false;  // see MarkLayoutCallbackAdded
    std::unique_ptr<UIRelief> relief_;  // null until asked for
    struct Fade {
        int width = 0;
        Colors::RgbColor color{0, 0, 0, 0};
    };
    RarelySet<Fade> fade_;

    // Focus, its decorations, and insets. ---------------------------------------------------------

    /// Lets the component get the focus with its first layout.
    void StoreRequestForFirstLayout();
    /// Takes the focus from the component that has it, and notifies the listeners. Returns false if
    /// a listener has moved the focus to another component.
    bool MoveFocusHere();
    /// Called when the component has taken the focus from `old`, which may be null. Shows the
    /// border and notifies the listeners.
    void AnnounceFocus(UIComponent* old);
    /// Called when a component joins a scene while its request for the focus still waits. Drops the
    /// request if touch mode refuses it, or if another component has requested the focus later.
    void RenewFocusRequest();
    void ShowFocusDecoration(LayerSlot slot, Element* element, const RectT<int>& rect);
    void ClearFocusDecorations();
    // Both Replace functions return what was shown before.
    std::shared_ptr<FocusElement> ReplaceFocusBorder(std::shared_ptr<FocusElement> border);
    std::shared_ptr<LayerElement> ReplaceFocusShape(std::shared_ptr<LayerElement> shape);

    std::array<int, FOCUS_PREVIOUS + 1> nextFocusIds_{-1, -1, -1, -1, -1, -1};
    RarelySet<std::function<void(UIComponent*, bool)>> focusChangedCallback_;
    struct FocusDecorations {
        int borderWidth = 1;
        int borderPadding = 3;
        std::vector<float> borderRadii;
        // Each pointer is the only owner. Unlike unique_ptr, a shared_ptr needs no complete type.
        std::shared_ptr<LayerElement> shape;
        std::shared_ptr<Element> defaultBorderShape;
        std::shared_ptr<Element> defaultBorder;
        std::shared_ptr<FocusElement> border;
    };
    RarelySet<FocusDecorations> focusDecorations_;
    bool useDefaultFocusBorderEnabled_ = false;
    bool focusedEffect_ = true;
    RarelySet<InternalInsetsInfo> internalInsets_;
    RarelySet<std::function<void(const InternalInsetsInfo&)>> computeInternalInsetsCallback_;

    // Touches. ------------------------------------------------------------------------------------

    class OwnerOfGestures;

    /// Returns the value of the callback, or false if it is empty.
    bool CallTouchCallback(const TouchCallback& callback, const TouchEvent& event);

    std::shared_ptr<GestureDetector> gestureDetector_;
    std::shared_ptr<GestureOwner> gestureOwner_;  // null until asked for
    RarelySet<TouchCallback> touchCallback_;
    RarelySet<TouchCallback> touchForwardCallback_;
    // The last event that ForwardTouch got. The time is -1 after a cancel.
    TouchAction lastForwardedAction_{};
    int64_t lastForwardedTime_ = -1;

    // Gestures. -----------------------------------------------------------------------------------

    /// These functions replace a recognizer by a new one. If its flag is off, they only remove it.
    void SetupTapRecognizer();
    void SetupDoubleTapRecognizer();
    void SetupLongPressRecognizer();
    void SetupScrollRecognizer();
    /// For an unknown mode, writes to the log and returns null.
    std::shared_ptr<BaseDragGestureRecognizer> BuildDragRecognizer(
        DragMode mode, std::shared_ptr<OnDragListener> listener);
    /// Adds or removes a reason, and sets the flag if there is any left. Returns whether the flag
    /// has changed.
    bool ChangeReasons(uint8_t& reasons, ClickReason changed, bool on, ViewFlag flag);
    /// Takes the recognizer of a slot out of the detector.
    template <typename Recognizer>
    void DropRecognizer(std::shared_ptr<Recognizer>& slot);
    /// Puts a new recognizer into the slot while the flag is on.
    template <typename Recognizer, typename Listener>
    void SetupRecognizer(std::shared_ptr<GestureRecognizer>& slot, ViewFlag flag,
                         Listener listener);

    std::shared_ptr<InputState> input_;
    DragMode dragMode_ = DragMode::NONE;
    bool vibrationEffectEnabled_ = true;
    uint8_t clickReasons_ = 0;  // bits of ClickReason
    uint8_t doubleClickReasons_ = 0;
    uint8_t longClickReasons_ = 0;

    // Keys, mouse and rotation. -------------------------------------------------------------------

    float rotationSensitivity_ = 1;
    bool rotationDeadZone_ = false;

    // Drag and drop. ------------------------------------------------------------------------------

    /// Returns the root of the drag that this component has started, or null. The component may
    /// have left that root.
    UIComponentContainer* GetRootOfRunningDrag() const;
    /// Called for a root. Ends the drag in its scene, if there is one.
    void EndRunningDrag();
    /// Ends the drag that this component has started, without a drop.
    void AbandonDragAndDrop();
    /// Sends the end of the drag to all components of the root, and to those that have left it
    /// since they got the start. Then forgets the drag.
    void FinishDragAndDrop(UIComponentContainer& root, const Vector2<int>& point);
    /// Called for a root, and by the destructor. Ends the drag and removes its shadow.
    void RemoveDragAndDrop();

    bool dropTarget_ = true;

    // Scrolling and scroll bars. ------------------------------------------------------------------

    static LayerSlot GetScrollBarSlot(LayoutAxis axis) {
        return axis.Of(LAYER_SLOT_HORIZONTAL_SCROLL_BAR, LAYER_SLOT_VERTICAL_SCROLL_BAR);
    }
    UIScrollBar* GetScrollBar(LayoutAxis axis) const;
    /// Returns the only rounded scroll bar, or null if the bars are straight.
    RoundedScrollBar* GetRoundedScrollBar();
    /// Replaces the scroll bars if they are straight and should be rounded, or the reverse. An
    /// inherited mode changes without a call to this component.
    void ReplaceOutdatedScrollBars();
    bool HasRoundedScrollBars() const {
        return GetScrollBarModeInternal() == ScrollBarMode::ROUNDED;
    }
    template <typename Visitor>
    void ForEachScrollBar(const Visitor& visit) const;
    void SetScrollBarEnabled(LayoutAxis axis, bool enabled);
    /// Creates the bar if there is none, and sets the scroll offset of the other axis to 0.
    void EnsureScrollBar(LayoutAxis axis);
    /// Puts a new bar of the present mode into the slot.
    void InsertScrollBar(LayoutAxis axis);
    void RemoveScrollBar(LayoutAxis axis);
    void UpdateScrollBar(LayoutAxis axis);
    RectT<int> GetStraightScrollBarRect(LayoutAxis axis) const;
    void RemoveScrollBars();

    ScrollState scrollState_ = ScrollState::IDLE;
    Mode mode_ = Mode::INHERIT;
    ScrollBarMode scrollBarMode_ = ScrollBarMode::INHERIT;
    Vector2<float> centerZoomFactor_{1, 1};
    int scrollbarThickness_ = 10;
    bool centralScrollMode_ = false;
    bool verticalScrollBarEnabled_ = false;
    bool horizontalScrollBarEnabled_ = false;
    bool scrollbarOverlapEnabled_ = true;
    bool scrollbarFadingEnabled_ = true;

    // Voice and gesture events. -------------------------------------------------------------------

    struct MultimodalState;

    MultimodalState& GetOrCreateMultimodalState();
    /// Called before the component leaves its scene.
    void UnsubscribeVoiceAndGestureEvents();

    std::shared_ptr<MultimodalState> multimodal_;  // null until something is set

    // Accessibility. ------------------------------------------------------------------------------

    struct BarrierfreeState;

    BarrierfreeState& GetOrCreateBarrierfreeState();
    /// Called before the component leaves its scene.
    void CancelPostedBarrierfreeEvent();
    /// Called when the component is no longer visible. If the accessibility service has its focus
    /// on the component, informs the service.
    void ReportHiddenToBarrierfree();

    static std::atomic<int> currentBarrierfreeComponentId_;

    int barrierfreeComponentId_ = currentBarrierfreeComponentId_++;
    int accessibilityMode_ = ACCESSIBILITY_DEFAULT;
    bool lastBarrierfreeEventWasToast_ = false;
    bool barrierfreeFocused_ = false;
    std::shared_ptr<BarrierfreeState> barrierfree_;  // null until something is set
};

}  // namespace KIVO::QOR
