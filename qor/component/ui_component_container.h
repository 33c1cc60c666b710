#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/component/internal_insets_info.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_layout_manager.h"

namespace KIVO::QOR {

class IComponentTransition;

/// A component with children. It does not own them, nor the layout manager and the transition that
/// it is given. All of these may be destroyed in any order.
///
/// - Virtual children are the components that measuring, drawing, focus and touches work with. They
///   are the children in the list, unless a subclass replaces them.
/// - A disappearing child has been removed from the list, but is shown until its animation ends.
/// - A floating child of a root lies over all others, and outside the layout: see
///   UIFloatingLayoutConfig.
/// - A recycled child is unbound and bound again by a list. It stays in the scene meanwhile.
///
/// AddComponent puts the child into the list and gives it its layers, parent and scene. Then the
/// transition may animate it. RemoveComponent takes the child out of the list. After the animation,
/// if there is one, ClearDisappearingComponent takes it out of the scene.
///
/// The root of a scene also runs its frames, in TraverseHierarchy, and moves the focus by keys, in
/// HandleFocusMovement.
class UIComponentContainer : public UIComponent {
    QOR_TYPE(UIComponentContainer, UIComponent)

public:
    /// The position of a container in the order of focus.
    enum DescendantFocusability : unsigned {
        FOCUS_AFTER_DESCENDANTS = 0,  // only if no descendant can take the focus
        FOCUS_BEFORE_DESCENDANTS = 1,
        FOCUS_BLOCK_DESCENDANTS = 2,  // only the container can take the focus
    };

    UIComponentContainer();
    /// Leaves the children without a parent and a scene.
    ~UIComponentContainer() override;
    /// Removes the container from its scene.
    void PreDestructor() override { RemoveFromScene(); }

    std::string GetClassName() const override { return "UIComponentContainer"; }
    bool IsComponentContainer() const override { return true; }

    // Adding children. ----------------------------------------------------------------------------

    /// Adds the child before the one at `index`, or at the end for a negative index. The layout
    /// manager copies what it needs from `config`, or for null from the configuration of the child.
    /// A component that is a child already moves to this index.
    ///
    /// Returns false and changes nothing if the index is beyond the end, if this is not the UI
    /// thread, or if `child` is null, this container, one of its ancestors or the child of another
    /// container.
    virtual bool AddComponent(UIComponent* child, int index, UILayoutConfig* config);
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config, bool requestLayout);
    bool AddComponent(UIComponent* child) { return AddComponent(child, -1, nullptr); }
    bool AddComponent(UIComponent* child, int index) { return AddComponent(child, index, nullptr); }
    bool AddComponent(UIComponent* child, UILayoutConfig* config) {
        return AddComponent(child, -1, config);
    }
    /// Adds the child at the end, with a layout configuration of this size.
    bool AddComponent(UIComponent* child, int width, int height);

    /// Gives a child its parent and its scene, and puts its layers below those of `before`, or on
    /// top for null. AddComponent does this after it has put the child into the list. A subclass
    /// that only calls this function has to remove the child before the container is destroyed.
    void AcceptComponent(UIComponent* child, const UIComponent* before);
    /// Lets the transition animate the new child.
    void AfterAddComponent(UIComponent* child);

    // Removing children. --------------------------------------------------------------------------

    // If the removed child had the focus, these functions request the focus for the root.

    /// Returns false if the component is not a child. The transition may still show the child for a
    /// while. If the child had the focus, and nothing has it now, the next key starts from the gap
    /// that the child has left.
    virtual bool RemoveComponent(UIComponent* child);
    /// Like RemoveComponent, but does not request a layout.
    virtual bool RemoveComponentInLayout(UIComponent* child);
    virtual void RemoveComponentAt(size_t index);
    /// If there are fewer than `count` children from `firstIndex` on, removes all of them.
    virtual void RemoveComponents(size_t firstIndex, size_t count);
    /// Removes all children without an animation. Always returns true.
    virtual bool RemoveRemoveAllComponents();
    /// Takes a disappearing child out of the scene. Does nothing for any other component.
    void ClearDisappearingComponent(UIComponent* child);

    // Recycled children. --------------------------------------------------------------------------

    // A list unbinds a child that is out of view, and binds it again when it needs one. Neither
    // requests a layout, calls OnComponentAdded or OnComponentRemoved, or starts an animation.

    void BoundComponentToParent(UIComponent* child, int index, UILayoutConfig* config);
    void UnboundComponentFromParent(UIComponent* child);
    /// Takes an unbound child out of the scene.
    void RemoveUnboundedComponent(UIComponent* child);

    // Finding children. ---------------------------------------------------------------------------

    // These functions return null or -1 if there is no such child.

    size_t GetChildCount() const { return children_.size(); }
    UIComponent* GetChildAt(size_t index) const {
        return index < children_.size() ? children_[index] : nullptr;
    }
    virtual size_t GetVirtualChildCount() const { return GetChildCount(); }
    virtual UIComponent* GetVirtualChildAt(size_t index) { return GetChildAt(index); }
    /// Searches the children for the id of GetUniqueId.
    UIComponent* GetChildById(long id) const;
    /// Like GetChildById, but returns the index of the child.
    int GetChildIndexByID(long id) const;
    int IndexOfChild(const UIComponent* child) const;
    /// Despite its name, returns whether the component is this container or lies anywhere below it.
    bool HasChild(UIComponent* component) const;
    /// Searches this container and all components below it for the id of SetId, depth first.
    UIComponent* FindComponentById(int userId);

    /// Calls `visit` for each present child, except for those that an earlier call has removed.
    template <typename Visitor>
    void ForEachChild(const Visitor& visit) {
        VisitRemaining({children_.begin(), children_.end()}, visit);
    }
    /// Like ForEachChild, for the virtual children from `first` up to, and without, `last`.
    template <typename Visitor>
    void ForEachVirtualChild(const Visitor& visit, size_t first = 0, size_t last = SIZE_MAX) {
        VisitRemaining(LinkVirtualChildren(first, last), visit);
    }

    // The order of drawing. -----------------------------------------------------------------------

    /// Removes the child and adds it on top. It stays in the scene meanwhile, with its focus and
    /// the fingers on it. From then on, the container starts no more animations: callers rely on
    /// that.
    virtual void BringChildToFront(UIComponent* child);
    /// Moves the child to the bottom, without an animation.
    virtual void BringChildToRear(UIComponent* child);
    /// Returns the topmost child first. A child lies above those with less depth. Of two children
    /// with the same depth, the later one in the list lies above.
    std::vector<UIComponent*> GetVirtualChildrenByZOrder();
    /// Returns the innermost drop target at a point of the screen, or this container.
    UIComponent* FindZOrderedComponentByPoint(int x, int y);
    /// Called when the depth of a child has changed.
    void SortChildInDirectionZ();

    // Measuring and layout. -----------------------------------------------------------------------

    /// Null leaves the container without a layout manager. The default is one that leaves each
    /// child at its position. If another container had this manager, that container has none then.
    virtual void SetLayoutManager(UILayoutManager* manager);
    UILayoutManager* GetLayoutManager() const { return layoutManager_; }
    // These functions call the layout manager. Without one, they do nothing and return false or -1.

    /// Despite its name, gives the child a layout configuration with the values of `config`, of the
    /// class that the layout manager needs. A UIFloatingLayoutConfig is copied as it is, also
    /// without a manager.
    virtual void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const;
    virtual void SetAutoLayout(bool enabled);
    bool GetAutoLayout() const;
    void SetColumnType(int type);
    int GetColumnType() const;

    /// Sets a callback that gets 0, 0 and the size of the content. If it returns true, it has
    /// placed the children, and the layout manager does not do so.
    void SetOnArrangeCallback(std::function<bool(int, int, int, int)> callback) {
        arrangeCallback_ = std::move(callback);
    }
    /// Despite its name, the callback runs at the end of each layout of this container.
    void SetOnPreDrawCallBack(const std::function<void()>& callback) {
        preDrawCallback_ = callback;
    }
    void RemoveOnPreDrawCallBack() { preDrawCallback_ = nullptr; }

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    /// Lays out the children from `first` up to, and without, `last`. If one of the two is 0, lays
    /// out all children, so a range can't begin with the first child.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    void BeforeLayout() override;
    void AfterLayout() override;

    // The transition. -----------------------------------------------------------------------------

    /// Null removes the transition. The animations of the previous one end at once. If another
    /// container had the new transition, that container has none then.
    virtual void SetComponentTransition(IComponentTransition* transition);
    virtual IComponentTransition* GetComponentTransition() const { return transition_; }
    /// From then on, the container starts no more animations. This can't be undone.
    void SuppressTransition() { transitionSuppressed_ = true; }

    // Clipping. -----------------------------------------------------------------------------------

    /// Sets whether the children are clipped at the padding; true by default.
    void SetClipToPaddingBoundsEnabled(bool enabled);
    bool IsClipToPaddingBoundsEnabled() const { return clipToPaddingBounds_; }
    /// Sets whether each child is clipped to its own frame; true by default.
    void SetClipToChildBoundsEnabled(bool enabled);
    bool IsClipToChildBoundsEnabled() const { return clipToChildBounds_; }
    /// Starts or stops clipping the children at the padding, but keeps the setting.
    void ClipToPaddingBounds(bool clip);
    /// Starts or stops clipping each child to its own frame, but keeps the setting.
    void ClipToChildBounds(bool clip);
    /// Called for a container without padding. Stops clipping the children at the padding, whatever
    /// the setting, and applies the setting for their own frames. Does the same for each child that
    /// is a container without padding.
    void RefreshClipWithNoPadding();

    // What is passed on to the children. ----------------------------------------------------------

    void SetVisibility(unsigned visibility) override;
    void SetVisibilityOfTree(bool shown) override;
    void SetEnabled(bool enabled) override;
    void NotifyWindowFocusChange(bool hasFocus) override;
    void OnModeInternalChanged(Mode mode) override;
    void InvalidateRecursive() override;
    /// Makes the next OnDraw run the draw tasks of all components below this container.
    void SetGroupInvalidate();
    void UpdateChildSize(int limit, int columns, float columnWidth) override;
    void OnDraw() override;
    void AfterUpdate() override;
    void AfterAddToScene(UISceneManager* manager) override;
    void RemoveFromScene() override;

    bool ResolveRtlPropertiesIfNeeded() override;
    bool ResolveLayoutDirection() override;
    void ResolvePadding() override;
    void ResolveLayoutConfig() override;
    void ResolveElements() override;
    void ResetResolvedLayoutDirection() override;
    void ResetResolvedPadding() override;
    void ResetResolvedElements() override;

    /// Stops when all insets are consumed.
    void DispatchWindowInsets(WindowInsets& insets) override;
    /// If several components set `info`, the last one counts.
    void DispatchComputeInternalInsets(InternalInsetsInfo& info) override;

    // For subclasses. -----------------------------------------------------------------------------

    virtual void OnComponentAdded(UIComponent* /*child*/) {}
    /// Called when a removed child has left the scene. A child that only moves within the list
    /// stays in the scene. The child may be in its destructor.
    virtual void OnComponentRemoved(UIComponent* /*child*/) {}
    /// Called when a child is shown at another position without a layout.
    virtual void OnChildMoved() {}
    /// Called when a child has got another visibility. `changedBits` are the bits in which the new
    /// value differs from the old one.
    virtual void OnChildVisibilityChanged(UIComponent* /*child*/, unsigned /*changedBits*/,
                                          unsigned /*visibility*/) {}
    /// Called when a container in this one scrolls by `delta`. Returns whether this container can
    /// take a part of that distance, and sets `consumedX` and `consumedY` to the part.
    virtual bool CanConsumeScrolling(int /*axis*/, int /*delta*/, int& /*consumedX*/,
                                     int& /*consumedY*/) {
        return false;
    }
    virtual void NestedScrollStarted() {}
    virtual void NestedScrollStopped() {}

    // The root of a scene. ------------------------------------------------------------------------

    /// Creates the manager of a window that shows this container. The container and the components
    /// of its scene share it, and it is destroyed when the last of them leaves the scene. Returns
    /// null if there is not enough memory.
    WindowSceneManager* CreateWindowSceneManager(int width, int height, float density,
                                                 int deviceType, int focusBorderColor,
                                                 int focusBorderWidth);
    /// Despite its name, takes a scene's root out of the scene, and tells its window. Does nothing
    /// for any other container. Called before the host releases the container.
    void CheckComponentRootBeforeRelease();
    /// Returns the layer group of this container, which is that of the scene only for a root.
    UILayerGroup* GetRootLayer() const;
    /// These functions add the child to the root of this container's scene, or remove it from
    /// there.
    bool AddToRoot(UIComponent* child);
    void RemoveFromRoot(UIComponent* child);

    /// Called for the root in each frame, on the UI thread:
    /// 1. If a layout was requested, measures and lays out the components.
    /// 2. Scrolls a text cursor into view that has moved, and gives the focus to a component that
    ///    waits for it.
    /// 3. Runs the draw tasks of the components that were invalidated.
    /// 4. Computes the positions in the window, and calls AfterUpdate.
    void TraverseHierarchy();
    /// `rootDimension` is the width or height of the root's layout configuration.
    uint32_t GetRootMeasureSpec(int windowSize, int rootDimension) const;

    /// The listener is called when a layout has changed the internal insets of the components.
    void SetInternalInsetsListener(std::function<void(const InternalInsetsInfo&)> listener) {
        internalInsetsListener_ = std::move(listener);
    }
    void UpdateInternalInsets();

    void SetOnWindowBlurCallback(const std::function<void()>& callback) {
        onWindowBlurCallback_ = callback;
    }
    /// Called by the window in each frame. Runs the callback of SetOnWindowBlurCallback.
    void CallBlurEffect();

    // Focus. --------------------------------------------------------------------------------------

    /// Returns the child that is focused or contains the focused component.
    UIComponent* GetFocusedChild() const { return focusedChild_.Get(); }
    bool HasFocus() const override { return IsFocused() || GetFocusedChild() != nullptr; }
    UIComponent* FindFocus() override;
    void ClearFocus() override;
    void UnFocus(UIComponent* focused) override;
    /// Stores `child` as the focused child, and this container as that of its parent, up to the
    /// root. `focused` is the component that gets the focus. The one that had it loses it.
    virtual void RequestChildFocus(UIComponent& child, UIComponent* focused);
    /// Clears the focused child of this container and of all its ancestors.
    void ClearChildFocus(UIComponent& child);
    /// Called when a component in this container has got the focus. Scrolls it into view.
    virtual void ScrollByFocusChange() {}
    /// Called for the root before it handles a key. Runs a pending layout, because that may change
    /// which component gets the key, or where the key moves the focus.
    void LayOutForKey();

    /// If this container scrolls the child, returns the rectangle that will be visible at the end
    /// of the running scroll, in the coordinates in which the children lie now. Returns an empty
    /// rectangle if the container does not scroll the child.
    virtual RectT<int> GetViewport(const UIComponent& /*child*/) const { return {}; }
    /// Returns the distance that is left of the running scroll.
    virtual Vector2<int> GetRemainingScroll() const { return {}; }
    /// Scrolls by this distance without an animation, and also completes the running scroll. If the
    /// distance is 0, only ends a fling, and lets any other running scroll go on.
    virtual void ScrollAtOnce(const Vector2<int>& /*by*/) {}
    /// If the user is typing in `child` and it has scrolled out of this list, returns true, and one
    /// of the next layouts brings it back. Returns false otherwise.
    virtual bool ScrollBackToEdited(UIComponent& /*child*/) { return false; }

    /// Sets a value of DescendantFocusability. Only the low two bits count.
    void SetDescendantFocusability(unsigned value) { descendantFocusability_ = value & 3; }
    unsigned GetDescendantFocusability() const { return descendantFocusability_; }
    /// Keeps the focus out of this container, as out of a page under a dialog. Blocking takes the
    /// focus from a component in the container, and no key leads into a blocked container. A
    /// component in it that requests the focus gets the focus when the container is unblocked. If
    /// there was no such request, the component that had the focus gets it back, unless a component
    /// outside has requested the focus and still has it.
    void SetFocusBlocked(bool blocked);
    bool IsFocusBlocked() const { return focusBlocked_; }
    /// Appends the components in this tree that can take the focus, in the order of focus. Also
    /// appends `current`, which has the focus now.
    virtual void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current);
    /// If `current` lies below this container, appends it and returns true.
    bool AddFocusedToList(std::vector<UIComponent*>& list, UIComponent* current);

    // The search for the next focus. --------------------------------------------------------------

    // These functions return null if they find no component.

    /// Overridden by containers with their own order of focus. Returns the component after
    /// `focused` on this side, or null to leave the search to the root. When Shift+Tab enters the
    /// container, `focused` still lies outside: then returns the last component in the container.
    virtual UIComponent* FindFocusableComponent(UIComponent* /*focused*/, FocusSide /*side*/) {
        return nullptr;
    }
    /// Searches the whole tree of this container.
    UIComponent* FindNearestFocusableComponent(UIComponent* focused, FocusSide side);
    /// Returns the first component below `ancestor` that can take the focus. Searches the upper
    /// levels first.
    UIComponent* FindInFocusableComponentBfs(UIComponent* ancestor);
    /// Returns the nearest ancestor of `from` that can take the focus.
    UIComponent* FindOutFocusableComponent(UIComponent* from);
    /// Returns the component after or before `focused` in the list. Goes on from the other end of
    /// the list.
    UIComponent* FindNextPreviousFocusable(UIComponent* focused, FocusSide side,
                                           std::vector<UIComponent*>& list);

    /// Replaces `best` by `candidate` if that lies wholly on this side of the focused component and
    /// is the better one. A component that has scrolled out of a container counts as a part of that
    /// container, unless the focus is in the same container. If the container lies beside the
    /// focused component, that also holds for a component of which less than half is in view. Logs
    /// an error for other sides than left, up, right and down.
    void UpdateNearestCandidateComponent(UIComponent*& best, UIComponent& focused,
                                         UIComponent* candidate, FocusSide side);
    /// Prefers the rectangle that is in line with the focused one. If both or none are, prefers the
    /// nearer one.
    bool IsBetterCandidate(const RectT<int>& focused, const RectT<int>& best,
                           const RectT<int>& candidate, FocusSide side) const;
    bool IsOverlap(const RectT<int>& focused, const RectT<int>& other, FocusSide side) const;
    bool IsNearer(const RectT<int>& best, const RectT<int>& candidate, FocusSide side) const;

    // The functions with Twice in their names are for a second search. It is made only in a smart
    // window, see WindowSceneManager::IsSmartWindow, and only if the first search finds nothing.
    // Here a candidate only has to reach further to this side than the focused component. Of two
    // candidates, the one whose far edge is nearer is better.

    void UpdateNearestCandidateComponentTwice(UIComponent*& best, UIComponent& focused,
                                              UIComponent* candidate, FocusSide side);
    bool IsBetterCandidateTwice(const RectT<int>& focused, const RectT<int>& best,
                                const RectT<int>& candidate, FocusSide side) const;
    bool IsNearerTwice(const RectT<int>& best, const RectT<int>& candidate, FocusSide side) const;

    /// Returns the rectangle that the search uses for a component in this tree.
    virtual RectT<int> GetRectForFocus(UIComponent& component) {
        return component.GetRectOnScreen();
    }

    // Touches. ------------------------------------------------------------------------------------

    /// Sets whether a second finger may touch another child than the first one.
    void SetTouchEventSplitable(bool splitable) { touchEventSplitable_ = splitable; }
    bool IsTouchEventSplitable() const { return touchEventSplitable_; }
    /// Returns whether the children may get touches now. They may not while the container scrolls
    /// fast.
    virtual bool IsChildGestureAllowed() const { return true; }
    /// Returns whether this child can be touched while it is shown.
    virtual bool IsChildTouchable(const UIComponent& /*child*/) const { return true; }
    /// Returns whether the children may get the event: the base version and IsChildGestureAllowed
    /// have to allow it.
    bool ForwardTouch(const TouchEvent& event) override;
    /// Returns the topmost child that is shown at a point of the root, or null.
    UIComponent* GetTopVisibleChild(int x, int y);

    // Keys, mouse and rotation. -------------------------------------------------------------------

    /// Passes the key to the focused component. If that does not consume it, the root offers it to
    /// all components, the topmost first. If none of them takes it, the key moves the focus.
    bool DispatchKeyEvent(const KeyEvent& event) override;
    UIComponent* DispatchUnhandledKeyEvent(const KeyEvent& event) override;
    /// Moves the focus if the key is one for that. Returns false if the key has no effect.
    bool HandleFocusMovement(const KeyEvent& event);
    /// Plays the sound of a key that moves the focus.
    void PlaySoundByEvent(const KeyEvent& event) const;
    /// Passes the event to the focused component, and then to the containers around it until one
    /// takes it.
    bool DispatchRotationEvent(const RotationEvent& event) override;

    /// Passes the event to the children under the pointer, the topmost first, and then to the
    /// container. Then updates the style of the pointer.
    bool DispatchMouseEvent(const MouseEvent& event) override;
    std::pair<UIComponent*, int> OnUpdatePointerStyle(const MouseEvent& event) override;
    /// Sends HOVER_ENTER to each component that the pointer reaches, and HOVER_EXIT to each that it
    /// leaves. The container itself is hovered only while no child handles the event.
    bool DispatchHoverEvent(const MouseEvent& event) override;
    /// Returns whether the children may get the event.
    bool OnForwardHoverEvent(const MouseEvent& event);
    /// Called for a child that leaves the list. Ends its hovered state without a HOVER_EXIT.
    void ForgetHoveredChild(UIComponent* child);

    // Drag and drop. ------------------------------------------------------------------------------

    bool OnDrag(UIComponent* target, const DragEvent& event) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// Asks the visible children in their order, until one returns true.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    /// Describes this container, and lists its children that are visible and not hidden from the
    /// service.
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// Returns whether the child is removed only to be added at another index.
    bool IsMoving(const UIComponent& child) const { return &child == movingChild_; }
    /// If the child is the shadow of a drag that has been dropped, removes it from the root. The
    /// listener of the drop may then add the child to a container.
    static void ReleaseDroppedShadow(UIComponent& child);

    /// The bottom one comes first.
    std::vector<UIComponent*> children_;

private:
    using Links = std::vector<SharedDataPointer<UIComponent>>;

    /// A child that has been removed, but is still shown.
    struct DisappearingChild {
        UIComponent* component;
        /// Whether the root is offered the focus when the child has left the scene. Only the child
        /// that was removed last can have this set.
        bool offersFocus;
    };
    /// Returns the end of `disappearing_` if the child is not in it.
    std::vector<DisappearingChild>::iterator FindDisappearing(const UIComponent* child);

    Links LinkVirtualChildren(size_t first, size_t last);
    /// Calls `visit` for each component that is still a child of this container.
    template <typename Visitor>
    void VisitRemaining(const Links& children, const Visitor& visit) {
        for (const SharedDataPointer<UIComponent>& child : children) {
            if (child && child->GetParent() == this) {
                visit(*child);
            }
        }
    }
    /// Calls `visit` for each child that inherits its layout direction.
    template <typename Visitor>
    void ForEachInheritingChild(const Visitor& visit);
    /// Like ForEachVirtualChild, but does not copy the list. For calls in each frame: if `visit`
    /// removes a child, another one may be skipped until the frame that the removal requests.
    template <typename Visitor>
    void ForEachVirtualChildInFrame(const Visitor& visit);

    /// Returns whether the component can be added at this index. For that, also releases a dropped
    /// shadow from the root. If the component can't be added, logs the reason, except for null.
    bool PrepareToAdopt(UIComponent* child, int index);
    /// If a container that has removed the child still shows it, takes the child out of the scene
    /// there. Returns whether the child can still be added: a listener may have added it to another
    /// container.
    bool EndDisappearance(UIComponent& child);
    /// Sets the layout configuration of a component that will be added, as described at
    /// AddComponent. Returns false if the component can't be added at this index.
    bool ConfigureNewChild(UIComponent* child, int index, UILayoutConfig* config);
    /// Puts a component into the list. One that is a child already moves. Returns the child after
    /// it, or null.
    UIComponent* InsertIntoChildren(UIComponent& child, int index);
    /// Returns the index among the content layers, or -1 for the end.
    int InsertChildLayer(UIComponent& child, const UIComponent* before);
    // These functions undo InsertIntoChildren and InsertChildLayer.
    void RemoveFromChildren(UIComponent& child);
    void DeleteChildLayer(UIComponent& child);
    /// Called when the child has no parent any more. Takes it out of the scene: at once, or after
    /// its animation. If the child had the focus, the root is offered the focus when the animation
    /// begins, and again when the child has left the scene: callers rely on both.
    void DismissChild(UIComponent& child, bool hadFocus, bool mayAnimate);
    void ClearAllDisappearing();
    void MoveChild(UIComponent& child, int index);
    /// Called when a recycled child has been bound. The focus may have changed while the child was
    /// unbound.
    void UpdateFocusOfBoundChild(UIComponent& child);
    /// Returns null if there is no transition, if it is suppressed, or while a child is being
    /// moved.
    IComponentTransition* GetActiveTransition() const;

    /// Takes the focus from a child. Returns whether it is still a child: the focus listeners may
    /// have removed it.
    bool ClearFocusOf(UIComponent& child);
    /// Called after the focused child was removed. Requests the focus for the root, unless another
    /// component has taken it.
    void OfferFocusToRoot(UIComponent& oldChild);
    /// Takes the focus and its decorations from the child's tree, without notifying the tree
    /// observers.
    void DropFocusOf(UIComponent& child);

    void LayOutAsRoot();
    /// Called after LayOutAsRoot. Runs the draw tasks, and reports the layout to the listeners.
    void DrawLayout();

    /// Passes the key to the component with the focus: to this container or one below it.
    bool PassKeyToFocused(const KeyEvent& event);
    bool DispatchKeyEventAsRoot(const KeyEvent& event);

    /// Calls `ask` for the virtual children, the topmost first, until it returns true.
    template <typename Question>
    bool AnyChildFromTop(const Question& ask);
    bool DispatchMouseEventInner(const MouseEvent& event);
    bool DispatchWheelEvent(const MouseEvent& event);
    void UpdateMousePointerStyle(const MouseEvent& event);
    /// Passes the event to the children under the pointer, and removes these from
    /// `formerlyHovered`. Returns whether one of them has handled the event.
    bool DispatchHoverEventToChildren(const MouseEvent& event, Links& formerlyHovered);
    /// `handled` tells whether a child has handled the event. Returns whether a child or the
    /// container has.
    bool HandleHoverEventSelf(const MouseEvent& event, bool handled);

    std::vector<UIComponent*> hoveredChildren_;
    bool selfHovered_ = false;
    std::vector<DisappearingChild> disappearing_;
    UILayoutManager* layoutManager_ = nullptr;
    UILayoutManager defaultLayoutManager_;
    IComponentTransition* transition_ = nullptr;
    SharedDataPointer<UIComponent> focusedChild_;
    unsigned descendantFocusability_ = FOCUS_AFTER_DESCENDANTS;
    bool focusBlocked_ = false;
    bool transitionSuppressed_ = false;
    const UIComponent* movingChild_ = nullptr;  // set while MoveChild removes and adds this child
    bool leavingScene_ = false;  // set by RemoveFromScene, until the container joins a scene
    bool touchEventSplitable_ = false;
    bool clipToChildBounds_ = true;
    bool clipToPaddingBounds_ = true;
    std::function<bool(int, int, int, int)> arrangeCallback_;
    std::function<void()> preDrawCallback_;
    std::function<void()> onWindowBlurCallback_;
    std::function<void(const InternalInsetsInfo&)> internalInsetsListener_;
    InternalInsetsInfo lastInternalInsets_;
};

}  // namespace KIVO::QOR
