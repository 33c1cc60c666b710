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

// What a component may be set to besides LAYOUT_DIRECTION_LTR and LAYOUT_DIRECTION_RTL.
inline constexpr int LAYOUT_DIRECTION_INHERIT = 2;
inline constexpr int LAYOUT_DIRECTION_LOCALE = 3;

/// A node of the component tree, and the base of every widget and container: a rectangle that is
/// measured and placed by its parent, shown through layers, and told of input.
///
/// A frame calls Measure, Layout, OnDraw and AfterUpdate, each on those that asked for it. A widget
/// overrides OnMeasureContent and OnLayout, and shows its content in layers that it gives to
/// AddLayer.
///
/// Components belong to the UI thread, and to whoever made them: no parent deletes a child, and no
/// component an element. An empty function removes a callback. Lengths are pixels.
class UIComponent {
    QOR_ROOT_TYPE(UIComponent)

public:
    using HandleType = UIComponent;
    using Callback = std::function<void(UIComponent*)>;

    /// Leaves the component without parent and scene.
    UIComponent();
    /// Takes the component out of its parent, or else out of its scene.
    virtual ~UIComponent();
    UIComponent(const UIComponent&) = delete;
    UIComponent& operator=(const UIComponent&) = delete;
    /// Called before the host deletes the component, while all overrides are still there.
    virtual void PreDestructor() {}

    // Identity. -----------------------------------------------------------------------------------

    /// No other object of the process has it.
    uint64_t GetUniqueId() const { return id_.Get(); }
    /// The application's own number; -1 at first.
    void SetId(int id);
    int GetId() const { return userId_; }
    virtual std::string GetClassName() const { return "UIComponent"; }
    /// For logs: "[UIText ID(42) Id(-1)]". Good until the next SetId.
    const char* GetDescription() const;
    void SetName(std::wstring name) { name_.Edit() = std::move(name); }
    const std::wstring& GetName() const { return *name_; }
    /// Only kept for the host.
    void SetContentDescription(std::u16string text) {
        contentDescription_.Edit() = std::move(text);
    }
    const std::u16string& GetContentDescription() const { return *contentDescription_; }
    /// Pairs components of two scenes in a transition.
    void SetTransitionSymbol(std::string symbol) { transitionSymbol_.Edit() = std::move(symbol); }
    const std::string& GetTransitionSymbol() const { return *transitionSymbol_; }

    /// Links read null, and listeners are told, once the component has left parent and scene.
    const SelfReference<UIComponent>& GetSelfReference() const { return self_; }
    DestroyNotificator<UIComponent>& GetDestroyNotificator() { return notificator_; }
    /// Whether the destructor of this class has begun: the overrides are gone.
    bool IsBeingDestroyed() const { return destroying_; }
    /// False near the end of the destructor.
    bool IsValid() const { return *self_.GetCell() != nullptr; }

    // The host, and styles. -----------------------------------------------------------------------

    /// Tells the host of a property that it watches.
    struct ObserverManager {
        std::function<void(const std::u16string& property, const std::vector<int>& values)>
            onChange;
    };

    /// For good: the host object sets layout configuration, elements and fonts, and styles do not.
    void SetObjectBound() { objectBound_ = true; }
    bool IsObjectBound() const { return objectBound_; }
    void SetObserverManager(std::shared_ptr<ObserverManager> manager) {
        observerManager_ = std::move(manager);
    }
    /// May be null.
    const std::shared_ptr<ObserverManager>& GetObserverManager() const { return observerManager_; }

    /// Null changes nothing. An override applies the properties of a base, then its own; all of
    /// them lie in qor/style/, beside their tables.
    virtual void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style);

    // The tree. -----------------------------------------------------------------------------------

    virtual bool IsComponentContainer() const { return false; }
    UIComponentContainer* GetParent() const { return parent_; }
    /// For containers. Null unlinks; a second parent is reported and refused.
    void SetParent(UIComponentContainer* parent);
    /// Whether the component may get this parent. If not, that is logged, and thrown at the host
    /// when asked for.
    bool CheckSingleParent(bool throwException, UIComponentContainer* newParent) const;
    /// False for the component itself.
    bool IsDescendantOf(const UIComponent* ancestor) const;
    /// Whether it is the other component, or lies in that.
    bool IsWithin(const UIComponent& other) const {
        return this == &other || IsDescendantOf(&other);
    }
    /// Whether it is the root of a scene.
    bool IsRoot() const;
    /// Never null.
    UIComponentTreeObserver* GetTreeObserver();

    // The scene and its window. -------------------------------------------------------------------

    /// Makes the layers drawable, then AfterAddToScene.
    void AddToScene(UISceneManager* manager);
    void BeforeAddToScene() {}
    virtual void AfterAddToScene(UISceneManager* manager);
    /// Does nothing outside a scene.
    virtual void RemoveFromScene();
    bool IsAddedToScene() const { return addedToScene_; }
    /// From the first layout in a scene until the component leaves it: "attached to the window".
    bool IsAttachedToWindow() const { return hasFrame_; }
    /// Whether the last frame has shown the component. If not, it gets no touch and no mouse event,
    /// and keys do not click it: the user can't have meant it.
    bool WasVisibleInLastFrame() const;
    /// Call it when the component gets other content, as when a list recycles an item. It then
    /// counts as not visible until the next frame has shown it.
    void MarkUnseen() { lastDrawnIn_ = 0; }
    /// Null outside a scene.
    UISceneManager* GetSceneManager() const { return sceneManager_; }
    /// Null outside a scene, and in one that stands alone.
    const std::shared_ptr<WindowSceneManager>& GetWindowSceneManager() const {
        return windowSceneManager_;
    }
    /// The root of the scene, or null.
    UIComponentContainer* GetSceneRoot() const;
    /// Whether this is the scene's UI thread; any thread is outside a scene. If not, that is
    /// logged, and thrown at the host when asked for.
    bool CheckThread(bool throwException) const;

    /// 3 outside a scene.
    float GetDensity() const;
    /// 0 outside a scene.
    int GetDeviceType() const;
    // IsInTouchMode and IsInSmartWindow return false without a window.
    bool IsInTouchMode() const;
    bool IsInSmartWindow() const;
    /// True without a window.
    bool IsHapticFeedbackSystemSettingOn() const;
    /// For the window: where this root stands in it.
    void SetWindowOffset(const Vector2<int>& offset) { windowOffset_ = offset; }
    /// The offset of the scene's root; (0, 0) without one.
    Vector2<int> GetWindowOffset() const;

    /// Called in their order when the component gets its frame, until one of them takes it out of
    /// the scene. An empty one is refused.
    void AddOnComponentAttachedToWindowCallback(const Callback& callback);
    /// The later ones move up.
    void RemoveOnComponentAttachedToWindowCallback(int index);
    /// Called when the component has left its scene. Returns the key; -1 for an empty function.
    long AddOnComponentDetachedFromWindowCallback(const Callback& callback);
    void RemoveOnComponentDetachedFromWindowCallback(long key);
    /// For the host: one of each, neither empty. They go together, by their position among its
    /// pairs: callbacks that a widget has added do not count.
    void AddBindStateCallbacks(const Callback& bound, const Callback& unbound);
    void RemoveBindStateCallbacks(int position);

    // Flags and visibility. -----------------------------------------------------------------------

    enum Visibility : unsigned {
        VISIBLE = 0,
        INVISIBLE = 1,  // keeps its space
        HIDDEN = 2,     // takes none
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

    /// The one writer of the view flags: sets the bits of `mask` as they are in `flags`, and does
    /// what follows for focus, layers and layout.
    void SetFlags(uint32_t flags, uint32_t mask);
    /// Whether any of these is set.
    bool HasFlag(uint32_t flags) const { return (viewFlags_ & flags) != 0; }

    /// What is hidden, itself or with an ancestor, gives up the focus.
    virtual void SetVisibility(unsigned visibility);
    unsigned GetVisibility() const { return viewFlags_ & VISIBILITY_MASK; }
    /// For containers: whether all ancestors are visible. Without any they are.
    virtual void SetVisibilityOfTree(bool shown);
    bool IsVisibleInTree() const { return visibleInTree_; }
    /// The parent was set to this visibility. An override calls this one, which tells the callback.
    virtual void OnParentVisibilityChanged(unsigned visibility);
    void SetOnParentVisibilityChangedCallback(std::function<void(UIComponent*, int)> callback) {
        parentVisibilityCallback_.Edit() = std::move(callback);
    }
    /// Whether the component and all its ancestors are VISIBLE.
    bool GetRenderFlag() const;
    /// Whether any of it may show in the next frame: it is in a scene, and neither hidden nor out
    /// of view. What moves by itself rests meanwhile.
    bool CanBeSeen() const;
    /// Shows or hides the layers, whatever the visibility.
    void UpdateRenderFlag(bool render) { layerGroup_.SetRenderFlag(render); }

    // The state, which elements and colours follow. -----------------------------------------------

    /// 0 for a word with its top bit set.
    UIComponentState GetComponentState() const;
    /// Whether any of these bits is set.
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
    /// A window that loses the focus ends a press.
    virtual void NotifyWindowFocusChange(bool hasFocus);

    /// Is given the new state.
    void SetOnComponentStateChangedCallback(std::function<void(UIComponent*, uint32_t)> callback) {
        stateChangedCallback_.Edit() = std::move(callback);
    }
    /// Calls that callback.
    void NotifyComponentStateChanged();
    /// Hands the state to background, foreground and the elements of the content.
    virtual void RefreshElementState();
    /// After each RefreshElementState.
    virtual void OnComponentStateChanged() {}

    // Asking for a frame. Off the UI thread a request is reported and dropped. --------------------

    /// The component and its ancestors are measured and laid out again.
    virtual void RequestLayout();
    bool NeedLayout() const { return HasState(STATE_FORCE_LAYOUT); }
    /// The component is drawn again, and its draw tasks are run.
    virtual void Invalidate();
    /// Invalidates the component; a container also its children.
    virtual void InvalidateRecursive();
    /// The first half of Invalidate: marks the layers, and only in a scene.
    void SetDirty();
    /// The second half of Invalidate: OnDraw has work to do here and in all ancestors.
    void RequestInvalidate();
    /// OnDraw has work to do here. Asks for no frame.
    void MarkRedrawRequested() { redrawRequested_ = true; }
    bool IsRedrawRequested() const { return redrawRequested_; }

    // Measuring. ----------------------------------------------------------------------------------

    /// Never null. Who changes it in place hands it to SetLayoutConfig afterwards.
    UILayoutConfig* GetLayoutConfig() const { return layoutConfig_.get(); }
    /// Keeps a copy. Null changes nothing.
    void SetLayoutConfig(const UILayoutConfig* config);
    /// For a container that watches its child: is given the configuration that now holds.
    void SetOnLayoutConfigChangedCallback(std::function<void(UILayoutConfig*)> callback) {
        layoutConfigCallback_.Edit() = std::move(callback);
    }
    // The least sizes include the paddings. A negative one counts as 0.
    void SetMinWidth(int width);
    void SetMinHeight(int height);
    int GetMinWidth() const { return minWidth_; }
    int GetMinHeight() const { return minHeight_; }

    /// Finds the measured size. Nothing is to do under the same specs as the last time, unless a
    /// layout was requested since. Other specs that were seen since then are answered from a cache,
    /// and OnMeasure is put off until Layout.
    void Measure(uint32_t widthSpec, uint32_t heightSpec);
    /// Takes the paddings off the specs, and asks the estimate callback and OnMeasureContent.
    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec);
    /// The specs are those of the content. An override ends with one of the next two setters.
    virtual void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec);
    /// Measured words, paddings included.
    void SetMeasuredDimension(int width, int height);
    /// The paddings are added.
    void SetContentMeasuredDimension(int width, int height);
    /// Is given the specs of the content. If it returns true, it has set the measured dimension:
    /// that is a container's size, and any other component takes it for the specs of its content.
    void SetOnEstimateSizeCallback(std::function<bool(uint32_t, uint32_t)> callback) {
        estimateSizeCallback_.Edit() = std::move(callback);
    }

    int GetMeasuredWidth() const { return static_cast<int>(measured_.width & MEASURED_SIZE_MASK); }
    int GetMeasuredHeight() const {
        return static_cast<int>(measured_.height & MEASURED_SIZE_MASK);
    }
    /// Without the paddings; at least 0.
    int GetContentMeasuredWidth() const;
    int GetContentMeasuredHeight() const;
    /// The states of both axes in one word.
    uint32_t GetMeasuredState() const;
    /// From the top; -1 for a component without one.
    virtual int GetBaseLine() const { return -1; }

    /// The least size of the content: what the minimum leaves, or that of the background.
    int GetSuggestedMinimumWidth() const;
    int GetSuggestedMinimumHeight() const;
    /// The size of content that wants `wanted`, under spec, configuration and minimum.
    int GetWidthByMeasureSpec(uint32_t spec, int wanted) const;
    int GetHeightByMeasureSpec(uint32_t spec, int wanted) const;
    /// All that the spec offers; `size` where it sets no limit.
    static int GetDefaultSize(int size, uint32_t spec);
    /// As near to `size` as the spec allows. "At most 0" is no limit.
    static int ResolveSize(int size, uint32_t spec);
    /// ResolveSize as a measured word, with the state of the children and its own.
    static uint32_t ResolveSizeAndState(int size, uint32_t spec, uint32_t childState);
    static uint32_t CombineMeasuredStates(uint32_t a, uint32_t b) { return a | b; }

    // Layout. -------------------------------------------------------------------------------------

    /// Takes `rect`, in the parent's content, as the frame and lays out what is inside. A range of
    /// children counts only for a container, and only when neither end is 0.
    void Layout(const RectT<int>& rect, size_t first = 0, size_t last = 0);
    bool IsInLayout() const { return inLayout_; }
    virtual void BeforeLayout() {}
    /// After a new frame or a new measuring. `rect` is at (0, 0) and has the size of the content.
    /// An override calls this one, which puts the content layer in its place.
    virtual void OnLayout(const RectT<int>& rect);
    virtual void OnLayout(const RectT<int>& /*rect*/, size_t /*first*/, size_t /*last*/) {}
    virtual void AfterLayout() {}
    /// At the end of a frame pass, when the layers know their places in the window.
    virtual void AfterUpdate();
    /// Called from there when the component has been laid out.
    void SetOnLayoutRefreshCallback(Callback callback) {
        layoutRefreshCallback_.Edit() = std::move(callback);
    }
    /// Despite its name, sets the width of this component: scales it, once, from the last column
    /// grid to this one. A container passes the call on to its children.
    virtual void UpdateChildSize(int limit, int columns, float columnWidth);
    /// True until the width has been set that once; asking counts as doing it.
    bool TakeColumnSizePending() { return std::exchange(columnSizePending_, false); }

    // The frame, in the parent's content. It does not include the translation; the position does. -

    /// Returns whether that changed anything; the first time in a scene it always does.
    bool SetFrame(const RectT<int>& rect);
    int GetLeft() const { return frame_.left; }
    int GetTop() const { return frame_.top; }
    int GetRight() const { return frame_.right; }
    int GetBottom() const { return frame_.bottom; }
    /// Until the component has a frame, the fixed size of its configuration, or 0.
    int GetWidth() const;
    int GetHeight() const;
    RectT<int> GetRect() const { return {GetLeft(), GetTop(), GetWidth(), GetHeight()}; }
    /// Despite its name, rotates nothing: returns the frame with its axes swapped.
    RectT<int> GetRotateRect() const { return {GetTop(), GetLeft(), GetHeight(), GetWidth()}; }

    // SetWidth and SetHeight set the size in the layout configuration. A fixed size shows at once.
    virtual void SetWidth(int width);
    virtual void SetHeight(int height);
    /// Each moves one edge, if need be beyond the opposite one.
    void SetLeft(int left);
    void SetTop(int top);
    void SetRight(int right);
    void SetBottom(int bottom);
    /// Move the whole frame.
    void SetPosition(const Vector2<int>& origin);
    void SetPositionX(int left) { SetPosition({left, GetTop()}); }
    void SetPositionY(int top) { SetPosition({GetLeft(), top}); }
    // The layers have three positions in the parent's content:
    // - Position from the frame: the frame's corner plus the translation.
    // - Unanimated position: the position from the frame, unless SetContentPosition or an animator
    //   has moved the layers.
    // - Content position, where they are drawn: the unanimated position plus the animation offset.

    /// Despite its name, moves the component with all its layers, and not its content. Leaves frame
    /// and translation alone. Ends the animation offset on each axis that it changes.
    void SetContentPosition(int x, int y);
    /// Despite its name, returns where the component is shown in its parent, with translation and
    /// animation.
    Vector2<int> GetContentPosition() const { return position_ + GetAnimationOffset(); }
    Vector2<int> GetPositionFromFrame() const;

    /// Returns the sum of the offsets of all animation effects on the component. Layouts and
    /// translations may change the unanimated position meanwhile.
    const Vector2<int>& GetAnimationOffset() const { return effects_->sum.offset; }
    /// Animation effects no longer offset the content along these axes.
    void EndAnimationOffset(bool x, bool y);
    void SetUnanimatedPosition(const Vector2<int>& position);
    const Vector2<int>& GetUnanimatedPosition() const { return position_; }
    /// For code that draws around the component where it is shown: moves the frame by `offset` and
    /// `translation`, and takes `translation` off the component's own. The layers stay where they
    /// are. A second call with both negated has to follow.
    void ShiftFrameOnly(const Vector2<int>& offset, const Vector2<int>& translation);

    /// Called once, with the next position that a new frame brings.
    void SetNextPositionCallback(std::function<void(UIComponent*, int x, int y)> callback) {
        nextPositionCallback_.Edit() = std::move(callback);
    }

    /// Brings layers, pivot and outline in line with a new frame, and calls the hooks below.
    void SizeChange(const Vector2<int>& newPosition, const Vector2<int>& oldPosition, int newWidth,
                    int newHeight, int oldWidth, int oldHeight);
    /// Size the layers, and return whether there was a change.
    bool UpdateLayerWidth(int oldWidth, int newWidth);
    bool UpdateLayerHeight(int oldHeight, int newHeight);
    bool IsSizeChanged(int oldWidth, int newWidth, int oldHeight, int newHeight);

    /// Not for the first layout in a scene.
    virtual void OnSizeChanged(int /*newWidth*/, int /*newHeight*/, int /*oldWidth*/,
                               int /*oldHeight*/) {}
    /// OnWidthChanged and OnHeightChanged ask for a layout, unless one is running.
    virtual void OnWidthChanged(int width);
    virtual void OnHeightChanged(int height);
    virtual void OnPositionChanged(const Vector2<int>& /*newPosition*/,
                                   const Vector2<int>& /*oldPosition*/) {}
    /// The place in the window was computed anew.
    virtual void OnAbsPositionChange() {}

    // On the screen, as of the last frame pass. ---------------------------------------------------

    Vector2<int> GetLocationOnScreen() const { return layerGroup_.GetAbsPosition(); }
    /// With the measured size.
    RectT<int> GetRectOnScreen() const;
    /// The four corners.
    void GetAbsPoints(std::vector<Vector2<int>>& points) const { layerGroup_.GetAbsPoints(points); }
    virtual bool IsHotZoneHit(const QorVec2& point) const;
    /// What the ancestors leave of the component, from its own corner. False when that is nothing.
    bool GetLocalVisibleRect(RectT<int>& rect) const;
    /// What the ancestors leave of the component, in the window. `offset` gets the component's
    /// corner, unless it has no parent.
    bool GetGlobalVisibleRect(RectT<int>& rect, Vector2<int>& offset) const;
    /// What can be seen of the whole window; false without one.
    bool GetWindowVisibleRect(RectT<int>& rect) const;
    /// Whether some of it lies in the window, and neither it nor an ancestor is invisible or
    /// fully transparent.
    bool IsVisibleToUser() const;

    // Padding. ------------------------------------------------------------------------------------

    virtual void SetPadding(int left, int top, int right, int bottom);
    virtual void SetPaddingRelative(int start, int top, int end, int bottom);
    /// The paddings as they were set, without what background and scroll bars add.
    virtual int GetPaddingLeft();
    virtual int GetPaddingStart();
    virtual int GetPaddingTop() const { return userPadding_.top; }
    virtual int GetPaddingRight();
    virtual int GetPaddingEnd();
    virtual int GetPaddingBottom() const { return userPadding_.bottom; }

    /// What the background asks for. It counts at once with `apply`, or else when the padding is
    /// next resolved.
    void SetBgPadding(int left, int top, int right, int bottom, bool apply);
    void SetBgPaddingRelative(int start, int top, int end, int bottom, bool apply);
    void SetPaddingFromBackground(bool apply);
    /// Works out the effective padding. Returns whether it changed, and then asks for a layout.
    bool InternalSetPadding();

    /// What measuring and layers use: the larger of the user's and the background's, plus scroll
    /// bars that do not overlap. Never negative.
    const Sides& GetEffectivePadding() const { return padding_; }
    bool HasPadding() const { return padding_ != Sides(); }
    int GetHPadding() const { return SaturatingAdd(padding_.left, padding_.right); }
    int GetVPadding() const { return SaturatingAdd(padding_.top, padding_.bottom); }
    /// The content is what lies inside the effective padding. Its size may be negative.
    RectT<int> GetContentRect() const;
    int GetContentLeft() const { return padding_.left; }
    int GetContentTop() const { return padding_.top; }
    int GetContentWidth() const { return SaturatingSubtract(GetWidth(), GetHPadding()); }
    int GetContentHeight() const { return SaturatingSubtract(GetHeight(), GetVPadding()); }

    // The layout direction. It is resolved when it is needed, at the latest by Measure. -----------

    /// One of the four LAYOUT_DIRECTION values; inherited at first.
    void SetLayoutDirection(unsigned direction);
    int GetRawLayoutDirection() const {
        return static_cast<int>((directionFlags_ & RAW_DIRECTION_MASK) >> RAW_DIRECTION_SHIFT);
    }
    bool IsLayoutDirectionInherited() const {
        return GetRawLayoutDirection() == LAYOUT_DIRECTION_INHERIT;
    }
    /// As resolved; left to right until then.
    bool IsLayoutRtl() const { return (directionFlags_ & RESOLVED_RTL) != 0; }
    int GetLayoutDirection() const {
        return IsLayoutRtl() ? LAYOUT_DIRECTION_RTL : LAYOUT_DIRECTION_LTR;
    }

    /// Resolves direction, margins, elements and padding. False when all were resolved.
    virtual bool ResolveRtlPropertiesIfNeeded();
    /// False when it has to wait for the parent.
    virtual bool ResolveLayoutDirection();
    virtual void ResolvePadding();
    virtual void ResolveLayoutConfig();
    virtual void ResolveElements();
    /// Hands the direction to the elements of all layers.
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
    /// Whether the component or an ancestor does not inherit.
    bool CanResolveLayoutDirection() const;
    /// Whether the component itself asks the locale.
    bool NeedResolveRtlFromContext() const;
    /// The direction of the locale. The host is asked once after each RequestLayout in the process;
    /// a component that cannot ask then returns false.
    bool IsLayoutRtlInContext();

    /// Tells the callback, then the hook.
    void OnRtlPropertiesChangedInternal(int direction);
    virtual void OnRtlPropertiesChanged(int /*direction*/) {}
    void SetOnRtlPropertiesChangedCallback(std::function<void(int)> callback) {
        rtlPropertiesCallback_.Edit() = std::move(callback);
    }
    bool HasOnRtlPropertiesChangedCallback() const { return *rtlPropertiesCallback_ != nullptr; }
    /// Is given the direction whenever the layout configuration is resolved.
    void SetResolveLayoutConfigCallback(std::function<void(int)> callback) {
        resolveLayoutConfigCallback_.Edit() = std::move(callback);
    }
    void SetIsLayoutRtlFromContextCallback(std::function<bool()> callback) {
        isLayoutRtlFromContextCallback_.Edit() = std::move(callback);
    }

    // Layers. -------------------------------------------------------------------------------------

    /// The layers of a component, from the bottom up. All but the content are made when needed.
    enum LayerSlot : unsigned {
        LAYER_SLOT_SHADOW,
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

    /// The component's node in the layer tree. Its children are the layers of the slots.
    UILayerGroup& GetLayerGroup() const { return layerGroup_; }
    /// Lies inside the paddings, and holds a widget's own layers or the groups of the children.
    UILayerGroup& GetContentLayerGroup() const { return contentGroup_; }

    /// The component owns the layer from now on, and deletes the one that was there. Null and an
    /// unknown slot are logged and refused.
    void InsertToLayerGroup(LayerSlot slot, UILayer* layer);
    /// Deletes the layer of a slot, unless its `deletedWithParent` is off.
    void RemoveFromLayerGroup(LayerSlot slot);
    /// Null for an empty slot. The caller knows what kind of layer it holds.
    template <typename Layer = UILayer>
    Layer* GetSlotLayer(LayerSlot slot) const {
        return static_cast<Layer*>(FindSlotLayer(slot));
    }

    /// The layer of a slot; a new one has the component's size.
    template <typename Layer>
    Layer& GetOrCreateLayer(LayerSlot slot) {
        if (GetSlotLayer(slot) == nullptr) {
            auto* layer = new Layer();
            layer->SetRect({0, 0, GetWidth(), GetHeight()});
            InsertToLayerGroup(slot, layer);
        }
        return *GetSlotLayer<Layer>(slot);
    }

    /// Put a layer into the content: on top, or below the one at `index`. It ends with the
    /// component, unless it ends before or its `deletedWithParent` is off.
    void AddLayer(UILayer& layer) { InsertLayer(layer, -1); }
    void InsertLayer(UILayer& layer, int index);
    /// The layer is the caller's again.
    void RemoveLayer(UILayer& layer);
    void SetContentEnable(bool enabled) { contentGroup_.SetDrawEnable(enabled); }
    bool GetContentEnable() const { return contentGroup_.GetDrawEnable(); }
    /// For the constructor of a component that scrolls: nothing of its content shows outside its
    /// frame, not even shadows, unless one of the two has its clip switched off.
    void ClipScrolledContent() { FindSlotLayer(LAYER_SLOT_CONTENT)->scrollsInParent = true; }
    /// Whether the component is cut to its frame, and its content to the paddings. On at first.
    /// Off, nothing cuts it, not even what scrolls around it.
    void SetClipEnabled(bool enabled);
    bool GetClipEnabled() const { return layerGroup_.NeedClip(); }
    /// Call it in the constructor of a component that draws outside its frame, such as a badge.
    /// Only the scrolling containers around the component still clip it.
    void AllowDrawingOutsideFrame();

    // Drawing. ------------------------------------------------------------------------------------

    using DrawTask = std::function<void(const UIComponent*, CanvasHolder*)>;

    /// Once after each Invalidate: runs the draw tasks.
    virtual void OnDraw();
    void Draw() { OnDraw(); }
    /// Draws the layers into a canvas, with the component's corner at its origin and without its
    /// own alpha.
    void Draw(CanvasHolder* canvas) { layerGroup_.RenderToCanvas(canvas); }
    /// For a root: computes the places of all layers in the window.
    void Update() { layerGroup_.Update(); }
    virtual bool HasOverlaps() const { return true; }
    /// The task records into `canvas`, which stays with the caller: after each Invalidate, and for
    /// each new size.
    void SetDrawTaskUnderContent(const DrawTask& task, CanvasHolder* canvas);
    void SetDrawTaskOverContent(const DrawTask& task, CanvasHolder* canvas);

    /// Fills the frame, and brings its padding and its least size. May be null, and may end first.
    virtual void SetBackground(Element* element);
    Element* GetBackground() const { return GetSlotElement(LAYER_SLOT_BACKGROUND); }
    void SetForeground(Element* element);
    Element* GetForeground() const { return GetSlotElement(LAYER_SLOT_FOREGROUND); }
    /// Only kept for the host.
    void SetForegroundGravity(uint64_t gravity) { foregroundGravity_ = gravity; }
    uint64_t GetForegroundGravity() const { return foregroundGravity_; }
    /// Gives the background the component's size, and rebuilds the outline: after a change of size,
    /// padding or background.
    void SetElementBounds();
    /// Invalidates the component when the element is one of its own.
    virtual void RefreshElement(Element* element);
    virtual bool verifyElement(Element* element) const;

    /// One mark at a time: a second is logged and refused, until null has taken the first away.
    /// Mark and component may end in any order; what shows of the mark stays until then.
    void SetCornerMark(UICornerMark* mark);
    UICornerMark* GetCornerMark() const { return cornerMark_; }
    /// For the mark, when it has changed. False without one.
    bool RefreshCornerMark();
    void EnableCornerMark(bool enabled);

    // Transforms. They move the layers, not the frame. --------------------------------------------

    /// Setting a translation also undoes what SetContentPosition has done to that axis.
    void SetTranslationX(float x);
    void SetTranslationY(float y);
    float GetTranslationX() const { return translation_.x; }
    float GetTranslationY() const { return translation_.y; }
    /// For the animator: true the first time that it is asked.
    bool TakeTranslationStartPending() { return std::exchange(translationStartPending_, false); }
    void SetScaleX(float scale);
    void SetScaleY(float scale);
    float GetScaleX() const { return scale_.x; }
    float GetScaleY() const { return scale_.y; }
    /// Factors on top of the scale, which the getters do not show.
    void SetOptionalScale(float x, float y);
    /// Degrees. NaN is ignored.
    void SetRotation(float degrees);
    float GetRotation() const { return rotation_; }
    /// From the component's corner. An axis that was not set is in the middle.
    void SetPivotX(float x);
    void SetPivotY(float y);
    float GetPivotX() const { return pivot_.x; }
    float GetPivotY() const { return pivot_.y; }
    void ResetPivot();
    /// Clamped to 0..1.
    void SetAlpha(float alpha);
    float GetAlpha() const { return alpha_; }
    /// From the component into the window, as of the last frame pass.
    void GetMatrix(SkMatrix& matrix) const;
    bool HasIdentityMatrix() const;

    // Outline, clip, depth and shadow. ------------------------------------------------------------

    /// A shape with round corners has an x and a y for each.
    static constexpr int CORNER_RADII_COUNT = 8;

    /// Made when it is first asked for.
    UIRelief& GetRelief();
    /// Whether the shadow follows the outline. What gives the component a depth turns it on.
    void SetShadowShowReady(bool ready) { WriteState(STATE_SHADOW_SHOW_READY, ready); }
    bool IsShadowShowReady() const { return HasState(STATE_SHADOW_SHOW_READY); }

    // Fade edges: the content fades out on the sides where more of it can be scrolled in. ---------

    void SetBoundaryFadeEffectEnabled(bool enabled);
    bool IsBoundaryFadeEffectEnabled() const { return GetSlotLayer(LAYER_SLOT_FADE) != nullptr; }
    void SetFadeEffectBoundaryWidth(int width);
    int GetFadeEffectBoundaryWidth() const { return fade_->width; }
    void SetFadeEffectColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetFadeEffectColor() const { return fade_->color; }
    /// Left, top, right and bottom: how much of the boundary width fades, from 0 to 1.
    std::array<float, 4> GetFadeEffectStrength() const;
    /// After a scroll or a layout.
    void SetFadeEdges();

    // Focus. --------------------------------------------------------------------------------------

    enum FocusSide : int {
        FOCUS_LEFT,
        FOCUS_UP,
        FOCUS_RIGHT,
        FOCUS_DOWN,
        FOCUS_NEXT,
        FOCUS_PREVIOUS,
        FOCUS_IN,
        FOCUS_OUT,
    };

    /// 0, FOCUSABLE, or FOCUS_ADAPTABLE as at first: focusable while it is clickable.
    void SetFocusable(unsigned mode);
    unsigned GetFocusable() const;
    bool IsFocusable() const { return HasFlag(FOCUSABLE); }
    /// True also makes the component FOCUSABLE.
    void SetFocusableInTouchMode(bool focusable);
    bool IsFocusableInTouchMode() const { return HasFlag(FOCUSABLE_IN_TOUCH_MODE); }
    /// Focusable, enabled and visible, and not laid out without a size.
    bool CanTakeFocus() const;
    bool HasSize() const { return GetWidth() >= 1 && GetHeight() >= 1; }
    /// Whether it and all its ancestors are visible, have a size and are in a scene.
    bool IsShown() const;

    /// Whether the component or one below it is focused.
    virtual bool HasFocus() const { return IsFocused(); }
    /// The focused component, which is this one or lies below it; null when there is none.
    virtual UIComponent* FindFocus();
    /// False when it cannot take the focus, or a listener has moved it on. Without a frame the
    /// request waits for the first layout, unless another one follows in the same window. Who has
    /// the focus already loses it and gets it again.
    bool RequestFocus();
    /// Makes the focus pending for this component: the next layout may give it to the component, or
    /// to something in it. If a key comes first, that layout runs at once. Only one component of a
    /// window is pending, the last one.
    void MarkFocusPending();
    /// Returns the component of this window for which the focus is pending, or null.
    UIComponent* FindPendingFocus() const;
    /// Grows from one request that has to wait to the next, in the whole process. 0 without any.
    uint64_t GetFocusTurn() const;
    /// Forgets the waiting requests of the component and its ancestors.
    void ClearParentsRequestFocus();
    bool RootComponentRequestFocus();
    /// Gives the focus up; outside touch mode the root is asked to take it.
    virtual void ClearFocus();
    /// The focus goes to `focused`, or null: the links above and the tree observer are left alone.
    virtual void UnFocus(UIComponent* focused);
    /// The common part of ClearFocus and UnFocus. With `propagate` the links above are cleared, and
    /// the tree observer is told unless the root takes the focus. With `refocus` the root is asked
    /// to take it.
    void ClearFocusInternal(bool propagate, bool refocus);
    /// Tells this component's tree observer that nobody has taken the focus from `old`.
    void NotifyGlobalFocusCleared(UIComponent& old);
    /// Tells the callback, and switches the default border.
    virtual void OnFocusChanged(bool focused);
    /// Called when the component is disabled and may have the focus. It keeps that, but a text
    /// gives it up.
    virtual void GiveUpDisabledFocus() {}
    void SetOnFocusChangedCallback(std::function<void(UIComponent*, bool)> callback) {
        focusChangedCallback_.Edit() = std::move(callback);
    }
    /// A component with a parent does as that does.
    void SetWindowFocused(bool focused);

    /// The id of the component that follows on a side, -1 for none. In and out have none.
    void SetUserNextFocus(FocusSide side, int id);
    int GetUserNextFocus(FocusSide side) const;
    /// Null when no other component follows on that side.
    UIComponent* FindNextFocus(FocusSide side);
    /// Gives the focus to the component that follows on that side. False when none takes it.
    bool FindRequestNextFocus(FocusSide side);

    // Focus border and focus shape. ---------------------------------------------------------------

    /// In a smart window both lie this many virtual pixels inside the frame.
    static constexpr float SMART_FOCUS_INSET = 2;

    /// Whether an animated border surrounds the component while it is focused. A smart window
    /// turns it on, and draws it inside the frame in a style of its own.
    void SetFocusBorderEnable(bool enabled) { WriteState(STATE_FOCUS_BORDER_ENABLED, enabled); }
    bool GetFocusBorderEnable() const { return HasState(STATE_FOCUS_BORDER_ENABLED); }
    // The next setters take effect when a border is next set. Ignored are a width below 1, a
    // negative padding or radius, and any number of radii but 8.
    void SetFocusBorderWidth(int width);
    void SetFocusBorderPadding(int padding);
    void SetFocusBorderRadius(float radius);
    void SetFocusBorderRadii(const std::vector<float>& radii);
    int GetFocusBorderWidth() const { return focusDecorations_->borderWidth; }
    int GetFocusBorderPadding() const { return focusDecorations_->borderPadding; }
    std::vector<float> GetFocusBorderRadii() const;

    /// The component owns the border from now on, and deletes the one before. May be null.
    void SetFocusBorder(FocusElement* border);
    FocusElement* GetFocusBorder() const { return focusDecorations_->border.get(); }
    /// With or without the focus.
    void ShowFocusBorder();
    void ClearFocusBorder();
    /// Takes the border over from the component that had the focus, which may be null.
    void SwitchFocusBorder(UIComponent* old);

    /// The translucent fill of a smart window. The component owns it, and the elements in it.
    void SetFocusShape(LayerElement* shape);
    LayerElement* GetFocusShape() const { return focusDecorations_->shape.get(); }
    /// For SetFocusShape.
    LayerElement* CreateLayerShapeElement() const;
    void SwitchFocusShape(UIComponent* old);
    void ClearFocusShape();

    /// Turns the default border on, unless the scene is of a device that has none.
    void SetUseDefaultFocusBorderEnabled();
    /// Whether it is on, and nothing else shows the focus. It is not shown in touch mode.
    bool IsDefaultFocusBorderNeeded();
    /// A plain stroke in the scene's colour; it belongs to the component. Null until there is a
    /// scene.
    Element* GetDefaultFocusBorderElement();
    /// The element stays with the caller, and may be null.
    void SetDefaultFocusBorder(Element* element);
    void SwitchDefaultFocusBorder();
    /// Off, neither the default border nor background and foreground show the focus.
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
    /// With a callback: calls it, then writes what SetInternalInsets was given.
    virtual void OnComputeInternalInsets(InternalInsetsInfo& info);
    void SetInternalInsets(const InternalInsetsInfo& info) { internalInsets_.Edit() = info; }
    void SetOnComputeInternalInsetsCallback(
        std::function<void(const InternalInsetsInfo&)> callback) {
        computeInternalInsetsCallback_.Edit() = std::move(callback);
    }

    // Touches. ------------------------------------------------------------------------------------

    /// Is given the component's share of the touch, the corner of what can be seen of the
    /// component, and once more the event's action and pointer mask.
    using TouchCallback = std::function<bool(UIComponent*, const TouchEvent&, int clipX, int clipY,
                                             int action, int trackedPointerMask)>;

    /// On the touch's way down: whether it may go on to the children. The callback's answer, or
    /// true. An override calls this one, which notes the event for the recognizers.
    virtual bool ForwardTouch(const TouchEvent& event);
    void SetOnTouchForwardCallback(TouchCallback callback) {
        touchForwardCallback_.Edit() = std::move(callback);
    }
    /// On its way up, when no child has consumed it: the callback's answer, but true for a
    /// component with gestures while these are bound to touches. The first answer holds for the
    /// whole touch.
    virtual bool OnTouchEvent(const TouchEvent& event);
    void SetOnTouchCallback(TouchCallback callback) { touchCallback_.Edit() = std::move(callback); }

    /// While `force` holds, no ancestor takes the touch that is under way from this component.
    void RequestForceForwardTouchEvent(bool force);
    /// Takes that touch from the components below, unless one of them has forbidden it.
    bool TryInterceptTouch();

    const std::shared_ptr<GestureDetector>& GetGestureDetector() const { return gestureDetector_; }
    /// What the component's recognizers are made with. Never null.
    GestureOwner* GetGestureOwner();

    // Gestures. Three features are called "drag":
    // - Drag mode: the component scrolls its own content, through the HandleScroll hooks.
    // - Drag callback: the application follows the finger.
    // - Drag and drop: a long press drags a shadow to another component. -------------------------

    enum class DragMode : int { NONE = 0, BOTH = 1, HORIZONTAL = 2, VERTICAL = 3 };

    using Action = std::function<void()>;
    using TapCallback = std::function<void(const TapUpDownInfo&)>;
    using LongPressCallback = std::function<void(const LongPressInfo&)>;
    using ScaleCallback = std::function<void(UIComponent*, const ScaleInfo&)>;

    /// Set for each touch down. The first clickable component that gets the down clears it, so that
    /// a touch presses only one.
    static bool allowPressOnTouchDown_;

    /// A disabled component still takes its gestures, and does nothing with them. One that is under
    /// way ends for it as when the system takes the touch away.
    virtual void SetEnabled(bool enabled);
    void SetPressed(bool pressed);
    /// What a component takes clicks for. It is clickable while there is anything.
    enum ClickReason : uint8_t {
        FOR_ITSELF = 1,  // said by the application, or by its class
        FOR_LISTENER = 2,
        FOR_CONTENT = 4,  // links, buttons or a thumb in it
        FOR_EDITING = 8,  // or selecting
        FOR_ANYTHING = 15,
    };
    /// Each function adds or removes a reason. The gesture detector has a recognizer for these
    /// clicks while there is any reason.
    void SetTakesClicks(ClickReason reason, bool on);
    void SetTakesDoubleClicks(ClickReason reason, bool on);
    void SetTakesLongClicks(ClickReason reason, bool on);
    /// True holds until false is set, which ends the other reasons too.
    void SetClickable(bool on) { SetTakesClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    void SetDoubleClickable(bool on) { SetTakesDoubleClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    void SetLongClickable(bool on) { SetTakesLongClicks(on ? FOR_ITSELF : FOR_ANYTHING, on); }
    /// Sets which drags the HandleScroll hooks get.
    void SetDragMode(DragMode mode);
    /// Only the flag: pinches come with SetOnScaleCallback.
    void SetScalable(bool scalable) { SetFlags(scalable ? SCALABLE : 0u, SCALABLE); }
    bool IsScalable() const { return HasFlag(SCALABLE); }
    bool IsClickable() const { return HasFlag(CLICKABLE); }
    bool IsDoubleClickable() const { return HasFlag(DOUBLE_CLICKABLE); }
    bool IsLongClickable() const { return HasFlag(LONG_CLICKABLE); }
    DragMode GetDragMode() const { return dragMode_; }
    /// How many degrees a drag along one axis may stray from it.
    void SetDragAcceptAngle(float degrees);
    float GetDragAcceptAngle() const;
    /// By GestureType. Of the equal gestures under a finger, the highest priority wins.
    void SetGestureResponsePriority(int type, int priority);
    int GetGestureResponsePriority(int type) const;

    /// A function also makes the component clickable in that way, which it stays without one.
    void SetOnClickCallback(Callback callback);
    void SetOnDoubleClickCallback(Callback callback);
    void SetOnLongClickCallback(Callback callback);
    /// Call it after click callbacks were removed: the component no longer takes the clicks that
    /// were only for them. If it is pressed, that waits for the end of the press. If it has the
    /// focus, nothing changes and the function returns true, unless it `mayEndThem`.
    bool ReleaseClicks(bool mayEndThem);
    /// The phases, which leave the flags alone. `tap` and `longPress` take the place of the click
    /// and the long click callback.
    void SetOnTapCallbacks(Action tap, TapCallback down, TapCallback up, Action cancel);
    void SetOnLongPressCallbacks(Action longPress, LongPressCallback start,
                                 LongPressCallback motion, LongPressCallback end, Action up);
    bool HasClickCallback() const;
    bool HasLongClickCallback() const;
    /// Fingers, keys and wheel. A pinch under way goes on with the new functions.
    void SetOnScaleCallback(ScaleCallback start, ScaleCallback update, ScaleCallback end);
    bool HasScaleCallback() const;
    /// Sets a drag besides that of the drag mode. It also gets the steps of wheel and crown. There
    /// is none without a mode or without a function for the down.
    void SetOnDragCallback(DragMode mode, const DragJniListener& listener);
    /// Has the last word on a drag of the drag mode; gets what the component would return.
    void SetCanAcceptScrollCallback(
        std::function<bool(UIComponent*, DragDirection, bool)> callback);

    /// What the recognizers report. Unless it is empty here, an override calls its base.
    virtual void HandleTapDown(const TapUpDownInfo& info);
    virtual void HandleTapUp(const TapUpDownInfo& info);
    virtual void HandleTapCancel();
    virtual void HandleTap();
    virtual void HandleDoubleTap();
    virtual void HandleLongPress();
    virtual void HandleLongPressStart(const LongPressInfo& info);
    virtual void HandleLongPressMotion(const LongPressInfo& info);
    virtual void HandleLongPressEnd(const LongPressInfo& info);
    virtual void HandleLongPressUp();
    virtual void HandleScrollDown(const DragInfo& /*info*/) {}
    virtual void HandleScrollStart(const DragInfo& /*info*/) {}
    virtual void HandleScrollUpdate(const DragInfo& /*info*/) {}
    virtual void HandleScrollEnd(const DragInfo& /*info*/) {}
    virtual void HandleScrollCancel(const DragInfo& /*info*/) {}
    /// Whether a long press may begin at a local point, or else leaves the finger to other
    /// gestures.
    virtual bool CanLongPressAt(const Vector2<float>& /*point*/) const { return true; }
    /// Whether a tap counts for accessibility only when there is a click callback.
    virtual bool IsNeedCallback() const { return true; }
    /// Whether a drag of the drag mode may start.
    virtual bool ShouldAcceptCurrentGesture(DragDirection /*direction*/) const { return true; }
    /// Whether the wheel moves it like such a drag. It pulls nothing beyond its end.
    virtual bool FollowsWheel(DragDirection direction) const {
        return ShouldAcceptCurrentGesture(direction);
    }
    virtual bool CanScroll(DragDirection /*direction*/) const { return false; }
    /// What the can-accept-scroll callback returns, or else `defaultValue`.
    bool CanScroll(DragDirection direction, bool defaultValue);
    /// From HandleLongPress to HandleLongPressEnd.
    bool IsLongPressActive() const;
    /// Whether a drag callback of the component, or of something in it, has a finger.
    bool IsDragged() const;
    /// Whether its content moves by itself, and too fast, or is too far from its place, for a
    /// finger to choose anything on it.
    virtual bool IsTooFastToTap() const;

    /// Gestures without a finger. The last three return false when no callback is there for them.
    bool PerformClick();
    bool PerformDoubleClick();
    bool PerformLongClick();
    bool PerformScale();
    bool PerformDrag();

    /// An Audio::SOUND_TYPE, while sounds are enabled.
    void PlaySound(int sound) const;
    /// Unless the system has haptic feedback switched off.
    void PerformVibrationEffect(const char* effect);
    virtual void SetVibrationEffectEnabled(bool enabled) { vibrationEffectEnabled_ = enabled; }
    bool IsVibrationEffectEnabled() const { return vibrationEffectEnabled_; }
    static constexpr const char* CROWN_EFFECT_WEAK = "watchhaptic.crown.strength1";
    static constexpr const char* CROWN_EFFECT_MEDIUM = "watchhaptic.crown.strength2";
    static constexpr const char* CROWN_EFFECT_STRONG = "watchhaptic.crown.strength3";

    // Keys, mouse and rotation. -------------------------------------------------------------------

    // A callback is asked before the component's own handling. True consumes the event.
    using KeyCallback = std::function<bool(UIComponent*, const KeyEvent&)>;
    using MouseCallback = std::function<bool(UIComponent*, const MouseEvent&)>;
    using EditCallback = std::function<bool()>;

    static constexpr int POINTER_STYLE_UNDECIDED = -2;
    static constexpr int POINTER_STYLE_DEFAULT = 1;

    void SetOnKeyCallback(KeyCallback callback);
    /// Hears the keys that the focused component has not consumed, wherever the focus is.
    void SetOnUnconsumedKeyCallback(KeyCallback callback);
    void SetOnEditCallback(EditCallback copy, EditCallback paste, EditCallback cut,
                           EditCallback undo, EditCallback selectAll, EditCallback erase,
                           EditCallback forwardErase);
    void SetOnMouseCallback(MouseCallback callback);
    void SetOnHoverCallback(MouseCallback callback);
    /// For a container: returning false keeps the hover from its children.
    void SetOnForwardHoverCallback(MouseCallback callback);
    void SetOnUpdatePointerStyleCallback(
        std::function<int(UIComponent*, const MouseEvent&)> callback);
    void SetOnRotationCallback(std::function<bool(UIComponent*, const RotationEvent&)> callback);

    /// For the focused component: the callback, then UnifiedEvent.
    virtual bool DispatchKeyEvent(const KeyEvent& event);
    /// Calls only the key callback.
    bool OfferKeyToCallback(const KeyEvent& event);
    /// Returns the component that took the key, or null.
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
    /// Where a text field with the focus is written in, from its corner. Empty for any other
    /// component.
    virtual RectT<int> GetCursorRect() { return {}; }
    /// Whether the scrollers around are to show it, since one has written or moved it. It returns
    /// true once.
    virtual bool TakeCursorMove() { return false; }

    /// What UnifiedEvent makes of keys and mouse; each returns whether the component took it. A key
    /// presses, and taps when it goes up.
    bool ResolveAsTap(bool up);
    /// What such a tap does besides HandleTap: as the up of a finger on the pivot.
    virtual void HandleKeyTapUp();
    bool OnLongPress();
    /// The present ratio of UnifiedEvent as a pinch around this point.
    bool OnScaleUpdate(float focusX, float focusY, bool start);
    bool OnScaleEnd();

    /// Despite its name, only returns whether the component is shown under the pointer.
    bool CanHandleMouseEvent(const MouseEvent& event);
    /// The callback, UnifiedEvent, then the non-touch scroller for a wheel, or else OnMouseEvent.
    virtual bool DispatchMouseEvent(const MouseEvent& event);
    /// Scrolls by a step of the wheel, unless WheelLock gives the steps to another component.
    /// Returns whether the step is consumed.
    bool ScrollByTurn(const MouseEvent& event);
    virtual bool OnMouseEvent(const MouseEvent& /*event*/) { return false; }
    virtual bool DispatchHoverEvent(const MouseEvent& event);
    virtual bool OnHoverEvent(const MouseEvent& event);
    /// Enabled, and clickable in some way.
    bool IsHoverable() const {
        return IsEnabled() && HasFlag(CLICKABLE | LONG_CLICKABLE | DOUBLE_CLICKABLE);
    }
    void SetHovered(bool hovered);
    virtual void OnHoverChanged(bool /*hovered*/) {}
    /// The component that decides the look of the pointer, and the look.
    virtual std::pair<UIComponent*, int> OnUpdatePointerStyle(const MouseEvent& event);
    virtual int OnUpdateSystemPointerStyle(const MouseEvent& /*event*/) {
        return POINTER_STYLE_UNDECIDED;
    }

    /// The callback, then the non-touch scroller, or else OnRotationEvent.
    virtual bool DispatchRotationEvent(const RotationEvent& event);
    /// Scrolls by a step of the crown, unless WheelLock gives the steps to another component, or
    /// this one has been scrolled out of view. Returns whether the step is consumed.
    bool ScrollByTurn(const RotationEvent& event);
    virtual bool OnRotationEvent(const RotationEvent& /*event*/) { return false; }
    /// A factor on each step of wheel and crown.
    virtual void SetRotationSensitivity(float sensitivity) { rotationSensitivity_ = sensitivity; }
    float GetRotationSensitivity() const { return rotationSensitivity_; }
    int GetRotationEventOffsetInPixels(const RotationEvent& event) const;
    /// Whether the crown has to turn by 5 vp before it scrolls.
    void SetRotationDeadZoneEnabled(bool enabled) { rotationDeadZone_ = enabled; }
    bool IsRotationDeadZoneEnabled() const { return rotationDeadZone_; }
    /// From now on wheel and crown reach the three hooks below. Their steps are pixels.
    UnifiedNonTouchScroller& SetupUnifiedNonTouchScroller();
    virtual bool OnNonTouchScrollStart(const MultimodalEventImpl& /*event*/) { return false; }
    virtual bool OnNonTouchScrollUpdate(const MultimodalEventImpl& /*event*/, float /*dx*/,
                                        float /*dy*/) {
        return false;
    }
    virtual bool OnNonTouchScrollEnd() { return false; }

    // Drag and drop. ------------------------------------------------------------------------------

    /// Is given a DragEvent::Action, and the point on the root.
    void SetOnDragEventCallback(std::function<bool(UIComponent*, int, float, float)> callback);
    /// During a long press of this component: adds the provider's shadow to the root, where it
    /// follows the finger until the press ends. Returns whether any component took the start; the
    /// drag runs either way. False, with a log line, when there is no press, root or shadow.
    bool StartDragAndDrop(DragFeedbackProvider& provider);
    /// For a root: whether a drag and drop runs in its scene.
    bool IsDragging() const;
    /// For a root: the shadow of that drag, or null.
    UIComponent* GetDragShadow() const;
    /// Whether `item`, or something in it, has started the drag that runs in this component's
    /// scene. A list does not recycle such an item before CallWhenDragEnds has called back.
    bool IsDragSource(const UIComponent& item) const;
    /// Calls `then` once, when the drag that runs in this component's scene has ended, with or
    /// without a drop.
    void CallWhenDragEnds(Action then);
    /// For the long press of the component that started the drag.
    void OnDragAndDropUpdate(const LongPressInfo& info);
    void OnDragAndDropEnd(const LongPressInfo& info);
    /// Start, location and end are for this component and all below it, the others for `target`. A
    /// drop that it does not take goes on to its ancestors.
    virtual bool OnDrag(UIComponent* target, const DragEvent& event);
    /// Whether a drag can find the component; true at first.
    void SetDropTarget(bool target) { dropTarget_ = target; }
    bool IsDropTarget() const { return dropTarget_; }
    void SetDragEntered(bool entered) { ChangeState(STATE_DRAG_ENTERED, entered); }
    void SetDragResponded(bool responded) { ChangeState(STATE_DRAG_RESPONDED, responded); }

    /// Where the shadow stands on the root: at first over this component, and then so that the
    /// finger holds it where it pressed.
    virtual Vector2<int> GetShadowComponentStartPosition() const;
    virtual Vector2<int> GetShadowComponentUpdatePosition(const LongPressInfo& info) const;
    /// For the source after each move, and for the target after the drop.
    virtual void HandleShadowComponentUpdate(const LongPressInfo& /*info*/) {}
    virtual void HandleShadowComponentDrop(const LongPressInfo& /*info*/) {}

    // Scrolling and scroll bars. ------------------------------------------------------------------

    /// The shape of the screen.
    enum class Mode : int { INHERIT = 0, RECT = 1, OVAL = 2 };
    enum class ScrollBarMode : int { INHERIT = 0, STRAIGHT = 1, ROUNDED = 2 };
    enum class ScrollState : int { IDLE = 0, DRAGGING = 1, SETTLING = 2 };

    using ScrollChangeFunction =
        std::function<void(UIComponent*, int x, int y, int oldX, int oldY)>;
    using ScrollStateFunction = std::function<void(UIComponent*, ScrollState)>;
    /// Listeners that stay with their owners, who remove them before they end.
    struct ScrollCallback {
        ScrollChangeFunction function;
    };
    struct ScrollStateCallback {
        ScrollStateFunction function;
    };

    /// Stores a new offset, shows the bars, and tells the callback, the listeners and the tree
    /// observer. Moving the content is up to an override.
    virtual void ScrollTo(int x, int y);
    virtual void ScrollBy(int dx, int dy);
    /// Tells the callback, the listeners and the tree observer of a scroll, and stores nothing.
    /// Also for content that was replaced without a scroll.
    void NotifyScrolled(int oldX, int oldY);
    int GetScrollX() const { return scrollX_; }
    int GetScrollY() const { return scrollY_; }
    /// Tells the callback and the listeners of a new one.
    void SetScrollState(ScrollState state);
    ScrollState GetScrollState() const { return scrollState_; }
    void SetOnScrollChangeCallback(ScrollChangeFunction callback);
    void SetOnScrollStateCallback(ScrollStateFunction callback);
    void AddScrollChangedCallback(ScrollCallback* listener);
    void RemoveScrollChangedCallback(ScrollCallback* listener);
    void AddScrollStateChangedCallback(ScrollStateCallback* listener);
    void RemoveScrollStateChangedCallback(ScrollStateCallback* listener);
    /// Tells the scroll state listeners, but not the callback.
    void ForwardOnScrollStateCallback(ScrollState state);

    /// How far the content has been scrolled, for a component that does not keep it in its offset.
    virtual int ComputeHorizontalScrollOffset() const { return scrollX_; }
    virtual int ComputeVerticalScrollOffset() const { return scrollY_; }
    /// The size of all that can be scrolled through, and of what shows of it.
    virtual int GetScrollContentWidth() const { return GetWidth(); }
    virtual int GetScrollContentHeight() const { return GetHeight(); }
    virtual int GetScrollContentShowWidth() const { return GetWidth(); }
    virtual int GetScrollContentShowHeight() const { return GetHeight(); }
    virtual int ComputeVerticalScrollRange() const { return GetHeight(); }
    /// How far the content is pulled beyond its border.
    const Vector2<int>& GetOverscroll() const { return overscroll_; }
    /// For the Scroller: how far a position lies beyond the border, and whether the last ScrollTo
    /// has met one at which the scroll ends.
    virtual int GetOverBorderVal(int /*x*/, int /*y*/) const { return 0; }
    bool IsBorderReached() const { return borderReached_; }
    virtual void OnScrollerFinished() { HideScrollbarIfNeed(); }
    /// For the containers that scroll their items to the centre.
    virtual void SetCentralScrollMode(bool central) { centralScrollMode_ = central; }
    bool GetCentralScrollMode() const { return centralScrollMode_; }
    void SetCenterZoomFactor(const Vector2<float>& factor);
    const Vector2<float>& GetCenterZoomFactor() const { return centerZoomFactor_; }

    void SetMode(Mode mode);
    Mode GetMode() const { return mode_; }
    /// The nearest that is set, from here to the root; else RECT.
    Mode GetModeInternal() const;
    virtual void OnModeInternalChanged(Mode /*mode*/) {}
    void SetScrollBarMode(ScrollBarMode mode);
    ScrollBarMode GetScrollBarMode() const { return scrollBarMode_; }
    /// The one that is set; else straight for the mode RECT, and rounded for any other.
    ScrollBarMode GetScrollBarModeInternal() const;
    /// Makes the enabled bars anew.
    virtual void OnScrollBarModeInternalChanged(ScrollBarMode mode);

    /// Enabling a bar sets the offset of the other axis to 0. Of rounded bars only the last shows.
    void SetHorizontalScrollBarEnabled(bool enabled) { SetScrollBarEnabled(X_AXIS, enabled); }
    void SetVerticalScrollBarEnabled(bool enabled) { SetScrollBarEnabled(Y_AXIS, enabled); }
    bool IsHorizontalScrollBarEnabled() const { return horizontalScrollBarEnabled_; }
    bool IsVerticalScrollBarEnabled() const { return verticalScrollBarEnabled_; }
    /// Null without one.
    UIScrollBar* GetHorizontalScrollBar() const { return GetScrollBar(X_AXIS); }
    UIScrollBar* GetVerticalScrollBar() const { return GetScrollBar(Y_AXIS); }
    /// Bars that do not overlap the content add to its padding.
    void SetScrollbarOverlapEnabled(bool enabled);
    bool IsScrollbarOverlapEnabled() const { return scrollbarOverlapEnabled_; }
    /// Fading bars show only from a scroll until it has finished.
    void SetScrollbarFadingEnabled(bool enabled);
    bool IsScrollbarFadingEnabled() const { return scrollbarFadingEnabled_; }
    /// Milliseconds. A negative one brings back the default.
    void SetScrollbarFadingDelay(int delay);
    void SetScrollbarFadingDuration(int duration);
    int GetScrollbarFadingDelay() const;
    int GetScrollbarFadingDuration() const;
    void SetScrollbarThickness(int thickness);
    int GetScrollbarThickness() const { return scrollbarThickness_; }
    /// 0 while fading bars do not show.
    int CalculateScrollbarThickness() const;
    void SetScrollbarColor(const Colors::RgbColor& color);
    void SetScrollbarBackgroundColor(const Colors::RgbColor& color);
    const Colors::RgbColor& GetScrollbarColor() const;
    const Colors::RgbColor& GetScrollbarBackgroundColor() const;
    // The radius reaches only bars with round corners.
    void SetScrollRoundRect(bool round);
    void SetScrollRadius(float radius);
    bool GetScrollbarRoundRect() const;
    float GetScrollbarRadius() const;
    /// Degrees. Ignored unless the bars are rounded.
    void SetScrollbarStartAngle(float degrees);
    void SetScrollbarSweepAngle(float degrees);
    float GetScrollbarStartAngle() const;
    float GetScrollbarSweepAngle() const;

    /// At the first layout in a scene.
    virtual void ShowScrollBars() {}
    void HideScrollbarIfNeed();
    void ApplyScrollbarAlpha(uint8_t alpha);
    /// Despite its name, lays out both scroll bars.
    void UpdateLayerAttributes();
    /// Whether a point of the screen lies on the vertical thumb, or without one on the horizontal.
    bool IsHitScrollBar(int x, int y) const;

    // Voice and gesture events. -------------------------------------------------------------------

    using MultimodalCallback = std::function<bool(UIComponent*, const MultimodalEvent&)>;

    /// What the component will listen for, once it subscribes or joins a scene.
    void CreateVoiceEvents(const std::string& words, int scene, bool flag);
    void CreateGestureEvent(int kind, bool flag, short value);
    /// For the words that were created. Empty lists, and lists of two lengths, are logged and
    /// refused.
    void SetVoiceEventsBadges(const std::list<std::string>& keys,
                              const std::list<std::string>& values);
    void SetVoiceEventsSynonyms(const std::list<std::string>& synonyms);
    // Subscribing does nothing outside a scene. Leaving it unsubscribes.
    void SubscribeVoiceEvents();
    void UnsubscribeVoiceEvents();
    void SubscribeGestureEvents();
    void UnsubscribeGestureEvents();
    /// Subscribes to all that was created.
    void ReSubscribeCachedEvents();
    void SetOnVoiceEventCallback(MultimodalCallback callback);
    void SetOnGestureEventCallback(MultimodalCallback callback);
    /// What the callback returns for the event's type; false without one.
    bool CallMultiModalEvents(const std::shared_ptr<MultimodalEvent>& event);

    // Accessibility. ------------------------------------------------------------------------------

    enum AccessibilityMode : int {
        ACCESSIBILITY_DEFAULT = 0,
        ACCESSIBILITY_DISABLE = 1,  // hides the component, and all below it, from the service
        ACCESSIBILITY_ENABLE = 2,
    };
    /// With the component's barrier-free id, and whether the service has put its focus there.
    using BarrierfreeFocusCallback = std::function<void(UIComponent*, int, bool)>;

    void SetAccessibility(int mode) { accessibilityMode_ = mode; }
    int GetAccessibility() const { return accessibilityMode_; }
    /// Whether neither the component nor an ancestor is hidden from the service.
    bool IsAccessibility() const;
    /// What the service knows the component by; 0 is the root's.
    void SetBarrierfreeComponentId(int id) { barrierfreeComponentId_ = id; }
    int GetBarrierfreeComponentId() const { return barrierfreeComponentId_; }
    void SetBarrierfreeDescription(std::wstring description);
    std::wstring GetBarrierfreeDescription() const;
    /// Null when the component speaks for itself.
    void SetBarrierfreeDelegate(std::shared_ptr<BarrierfreeDelegate> delegate);
    std::shared_ptr<BarrierfreeDelegate> GetBarrierfreeDelegate() const;
    void SetBarrierfreeFocusCallback(BarrierfreeFocusCallback callback);
    /// False when the component is not shown, or has asked before.
    bool RequestBarrierfreeFocus();
    /// Also outside a scene, and from a component that is hidden from the service.
    void AnnounceAccessibility(const std::wstring& text);

    /// Whether a service listens and the component is in a scene; the lack of a scene is logged.
    /// Unless it is so, the operations from here to the Impls do nothing.
    bool AccessibilityCheck(const char* where) const;
    bool AccessibilityCheck(const BarrierfreeEvent* event, const char* where) const;
    /// A BarrierfreeEvent::Type. With `force` also from a component that is hidden from the
    /// service.
    void SendBarrierfreeEvent(int type, bool force);
    /// An event that is sent is taken over.
    void SendBarrierfreeEvent(std::unique_ptr<BarrierfreeEvent>& event, bool force);
    /// Sent with force, unless the component leaves its scene first.
    void PostBarrierfreeEvent(int type, long long delayNs);
    bool WasLastBarrierfreeEventToast() const { return barrierfreeToast_; }
    /// Each of these goes to the delegate, or else to its Impl.
    void InitBarrierfreeEvent(BarrierfreeEvent& event);
    bool DispatchBarrierfreeEvent(BarrierfreeEvent& event);
    void FillDispatchBarrierfreeEvent(BarrierfreeEvent& event);
    void FillBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    void InitBarrierfreeNodeInfo(BarrierfreeNodeInfo& info);
    bool PerformBarrierfreeAction(BarrierfreeAction& action);
    /// The delegate's, or null.
    std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider();

    /// Describes the source, gathers texts from below it, and passes the event up to the root.
    virtual void SendBarrierfreeEventImpl(std::unique_ptr<BarrierfreeEvent>& event);
    virtual void InitBarrierfreeEventImpl(BarrierfreeEvent& event);
    /// Returning true ends the gathering.
    virtual bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event);
    /// Adds the component's own texts.
    virtual void FillDispatchBarrierfreeEventImpl(BarrierfreeEvent& /*event*/) {}
    /// For an event on its way up from `child`. Returning false drops it.
    virtual bool FillBarrierfreeEventByParentImpl(UIComponent& /*child*/,
                                                  std::unique_ptr<BarrierfreeEvent>& /*event*/) {
        return true;
    }
    /// By the node provider where there is one, else by InitBarrierfreeNodeInfo.
    void FillBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info);
    virtual void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info);
    /// False for an action that the component does not know.
    virtual bool PerformBarrierfreeActionImpl(BarrierfreeAction& action);

protected:
    /// For the constructor of a subclass: the name in the description. A literal.
    void SetClassName(const char* name);

    /// Writes bits of the state, and tells nobody.
    void WriteState(UIComponentState bits, bool on) {
        stateFlags_ = on ? stateFlags_ | bits : stateFlags_ & ~bits;
    }
    /// Writes a bit and, when that changes it, PublishState. Returns whether it did.
    bool ChangeState(UIComponentState bit, bool on);
    /// Tells the state callback, then the elements.
    void PublishState();

    /// What the element layer of a slot shows; null without layer or element.
    Element* GetSlotElement(LayerSlot slot) const;
    /// The element layer of a slot. A new one has the component's size, and stretches its element.
    UIElementLayer& GetOrCreateElementLayer(LayerSlot slot);
    /// Lets a layer show an element in the component's state and direction.
    void ShowElement(UIElementLayer& layer, Element* element);

    /// Shared by all components of a scene; its root makes it.
    std::shared_ptr<WindowSceneManager> windowSceneManager_;
    int scrollX_ = 0;
    int scrollY_ = 0;
    Vector2<int> overscroll_;
    bool borderReached_ = false;
    /// Scrolled since the bars were last hidden.
    bool scrollBarsShown_ = false;
    /// A bar was enabled or disabled. A scrolling container clears it after its next layout.
    bool scrollBarConfigChanged_ = false;

    /// Callbacks and settings of input and scrolling, which most components never have: the first
    /// returns the defaults until the second has been called.
    const InputState& GetInputState() const;
    InputState& EditInputState();

private:
    class BackgroundChangedCallback;
    friend class UIComponentContainer;

    enum DirectionFlag : uint32_t {
        RAW_DIRECTION_MASK = 0xC,
        RESOLVED_RTL = 0x10,
        DIRECTION_RESOLVED = 0x20,
        TELLING_OF_PADDING = 0x40,  // ResolvePadding is calling the listeners
        PADDING_RESOLVED = 0x20000000,
        ELEMENTS_RESOLVED = 0x40000000,
    };
    static constexpr int RAW_DIRECTION_SHIFT = 2;
    /// The size came from the cache: OnMeasure has yet to run.
    static constexpr uint32_t MEASURE_NEEDED_BEFORE_LAYOUT = 0x8;
    /// Since OnMeasure last began: the size that it has found is none to keep.
    static constexpr uint32_t LAYOUT_REQUESTED = 0x20;

    struct AttachedCallback {
        Callback call;
        std::optional<long> pairedKey;  // of the detached callback, for one of the host's pairs
    };
    struct WindowCallbacks {
        std::vector<AttachedCallback> attached;
        std::map<long, Callback> detached;
    };

    // Identity, host, tree and scene. -------------------------------------------------------------

    /// With the first frame in a scene.
    void AttachToWindow();

    ID id_;
    DestroyNotificator<UIComponent> notificator_{this};  // ends last of all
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
    UIComponentContainer* disappearingFrom_ = nullptr;  // has removed it, and still shows it
    UISceneManager* sceneManager_ = nullptr;
    Vector2<int> windowOffset_;
    RarelySet<WindowCallbacks> windowCallbacks_;
    bool objectBound_ = false;
    bool destroying_ = false;
    bool addedToScene_ = false;
    bool attachPending_ = false;
    bool hasFrame_ = false;
    static uint64_t frames_;    // how many all windows have drawn
    uint64_t lastDrawnIn_ = 0;  // the number of the last frame that has shown the component

    // Flags, visibility and state. ----------------------------------------------------------------

    void OnVisibilityChanged(uint32_t changedBits);
    bool ShowsInTree() const { return GetVisibility() == VISIBLE && visibleInTree_; }
    /// What nobody sees must not hear the keys. They go on from its place.
    void GiveUpHiddenFocus();
    bool IsRefusedByTouchMode() const { return IsInTouchMode() && !IsFocusableInTouchMode(); }

    uint32_t viewFlags_ = FOCUS_ADAPTABLE;
    UIComponentState stateFlags_ = STATE_SOUND_ENABLED;
    bool visibleInTree_ = true;
    bool redrawRequested_ = false;
    RarelySet<std::function<void(UIComponent*, int)>> parentVisibilityCallback_;
    RarelySet<std::function<void(UIComponent*, uint32_t)>> stateChangedCallback_;

    // Measuring, layout and the frame. ------------------------------------------------------------

    void MeasureAnew(const SizeT<uint32_t>& specs);
    int GetPadding(LayoutAxis axis) const { return axis.Of(GetHPadding(), GetVPadding()); }
    /// What a fixed size in the configuration leaves for the content.
    std::optional<int> GetConfiguredContentSize(LayoutAxis axis) const;
    void SetConfiguredSize(LayoutAxis axis, int size);
    void MoveEdge(int Sides::*edge, int value);
    /// Where the layers stand for a frame that begins at `origin`.
    Vector2<int> Translated(const Vector2<int>& origin) const;
    /// Moves the layers to the content position.
    void ShowPosition();
    void MoveLayers(Vector2<int> newPosition, Vector2<int> oldPosition);
    void ResizeLayers(LayoutAxis axis, int size);
    void UpdateRenderFlagForSize(int width, int height);

    std::unique_ptr<UILayoutConfig> layoutConfig_;
    int minWidth_ = 0;
    int minHeight_ = 0;
    SizeT<uint32_t> oldSpecs_;
    SizeT<uint32_t> measured_;
    MeasureCache measureCache_;  // emptied by each request for a layout
    uint32_t measureFlags_ = 0;
    Sides frame_;
    Vector2<int> position_;  // without the animation offset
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

    // The windows of a process share these, each on a thread of its own.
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
    /// Forgets the mark, and takes its layers out, also those of one that has ended.
    void DropCornerMark();
    friend class UICornerMark;

    mutable UILayerGroup layerGroup_;
    mutable UILayerGroup contentGroup_;
    std::unique_ptr<BackgroundChangedCallback> backgroundChanged_;
    uint64_t foregroundGravity_ = 0;
    UICornerMark* cornerMark_ = nullptr;

    // Transforms and effects. ---------------------------------------------------------------------

    friend class AnimationEffect;
    /// Those that animations have on it now.
    struct AnimationEffects {
        std::vector<AnimationEffect*> all;
        AnimationEffect::Values sum;
        Vector2<float> zoom{1, 1};  // the optional scale
        Vector2<int> frameShift;    // how far ShiftFrameOnly has moved the frame
    };

    void CenterFreePivot();
    void ShowScale();
    void ShowRotation();
    /// Call it after a change of `effects_`.
    void ShowAnimationEffects();
    void RemoveAnimationEffects();
    Sides GetFadeLengths() const;

    Vector2<float> translation_;
    Vector2<float> scale_{1, 1};
    Vector2<float> pivot_;
    float rotation_ = 0;
    float alpha_ = 1;
    RarelySet<AnimationEffects> effects_;
    bool pivotXSet_ = false;
    bool pivotYSet_ = false;
    bool translationStartPending_ = true;
    std::unique_ptr<UIRelief> relief_;  // null until asked for
    struct Fade {
        int width = 0;
        Colors::RgbColor color{0, 0, 0, 0};
    };
    RarelySet<Fade> fade_;

    // Focus, its decorations, and insets. ---------------------------------------------------------

    /// Shows and tells that the component has taken the focus from `old`, which may be null.
    void AnnounceFocus(UIComponent* old);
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
        // Each has one owner; these pointers need no complete type.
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

    /// False for an empty callback.
    bool CallTouchCallback(const TouchCallback& callback, const TouchEvent& event);

    std::shared_ptr<GestureDetector> gestureDetector_;
    std::shared_ptr<GestureOwner> gestureOwner_;  // null until asked for
    RarelySet<TouchCallback> touchCallback_;
    RarelySet<TouchCallback> touchForwardCallback_;
    TouchAction lastForwardedAction_{};
    int64_t lastForwardedTime_ = -1;

    // Gestures. -----------------------------------------------------------------------------------

    /// Each replaces the recognizer of its kind by a new one, or by none when the flag is off.
    void SetupTapRecognizer();
    void SetupDoubleTapRecognizer();
    void SetupLongPressRecognizer();
    void SetupScrollRecognizer();
    /// Null, with a log line, for an unknown mode.
    std::shared_ptr<BaseDragGestureRecognizer> BuildDragRecognizer(
        DragMode mode, std::shared_ptr<OnDragListener> listener);
    /// Sets the flag while there is any reason. Returns whether that changed it.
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
    uint8_t clickReasons_ = 0;  // ClickReason
    uint8_t doubleClickReasons_ = 0;
    uint8_t longClickReasons_ = 0;

    // Keys, mouse and rotation. -------------------------------------------------------------------

    float rotationSensitivity_ = 1;
    bool rotationDeadZone_ = false;

    // Drag and drop. ------------------------------------------------------------------------------

    /// Returns the root of the drag that this component has started, or null. The component may
    /// have left that root.
    UIComponentContainer* GetDragRoot() const;
    /// Ends that drag without a drop.
    void AbandonDragAndDrop();
    /// Sends the end of the drag to all components of the root, and to those that have left it
    /// since they got the start. Then forgets the drag.
    void FinishDragAndDrop(UIComponentContainer& root, const Vector2<int>& point);
    /// For a root: forgets its drag, and takes the shadow off. Also for the destructor.
    void RemoveDragAndDrop();

    bool dropTarget_ = true;

    // Scrolling and scroll bars. ------------------------------------------------------------------

    static LayerSlot GetScrollBarSlot(LayoutAxis axis) {
        return axis.Of(LAYER_SLOT_HORIZONTAL_SCROLL_BAR, LAYER_SLOT_VERTICAL_SCROLL_BAR);
    }
    UIScrollBar* GetScrollBar(LayoutAxis axis) const;
    /// There is at most one. Null in straight mode.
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
    /// Makes the bar where there is none, and sets the other axis's offset to 0.
    void CreateScrollBar(LayoutAxis axis);
    /// Puts a new bar of the present mode into the slot.
    void InsertScrollBar(LayoutAxis axis);
    void RemoveScrollBar(LayoutAxis axis);
    void UpdateScrollBar(LayoutAxis axis);
    RectT<int> GetStraightScrollBarRect(LayoutAxis axis) const;
    /// For the destructor.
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
    /// For RemoveFromScene, while the component still has its scene.
    void UnsubscribeCachedEvents();

    std::shared_ptr<MultimodalState> multimodal_;  // null until something is set

    // Accessibility. ------------------------------------------------------------------------------

    struct BarrierfreeState;

    BarrierfreeState& GetOrCreateBarrierfreeState();
    /// For RemoveFromScene: cancels posted events.
    void ClearBarrierfreeState();
    /// The component is no longer shown: tells the client, whose focused component it may be.
    void ReportHiddenToBarrierfree();

    static std::atomic<int> currentBarrierfreeComponentId_;

    int barrierfreeComponentId_ = currentBarrierfreeComponentId_++;
    int accessibilityMode_ = ACCESSIBILITY_DEFAULT;
    bool barrierfreeToast_ = false;  // whether the last event that was made is a toast
    bool barrierfreeFocused_ = false;
    std::shared_ptr<BarrierfreeState> barrierfree_;  // null until something is set
};

}  // namespace KIVO::QOR
