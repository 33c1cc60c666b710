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

/// A component with children, drawn in the order of their list. It owns neither them nor a layout
/// manager or transition that it is given; all may end in any order.
///
/// Measuring, drawing, focus and hit tests see the virtual children: the list, unless a subclass
/// presents others.
class UIComponentContainer : public UIComponent {
    QOR_TYPE(UIComponentContainer, UIComponent)

public:
    /// Where a container stands among its descendants in the order of focus.
    enum DescendantFocusability : unsigned {
        FOCUS_AFTER_DESCENDANTS = 0,  // and only when none of them can take it
        FOCUS_BEFORE_DESCENDANTS = 1,
        FOCUS_BLOCK_DESCENDANTS = 2,
    };

    UIComponentContainer();
    /// The children stay, without parent and scene.
    ~UIComponentContainer() override;
    /// Leaves the scene while the object is still whole.
    void PreDestructor() override;

    std::string GetClassName() const override { return "UIComponentContainer"; }
    bool IsComponentContainer() const override { return true; }

    // Adding children. ----------------------------------------------------------------------------

    /// Before the child at `index`; a negative one appends. The layout manager copies what it needs
    /// of `config`, or of the child's own for null. A child of this container moves.
    ///
    /// False, and nothing changes, for null, this container or an ancestor, the child of another
    /// container, an index beyond the end, and off the UI thread.
    virtual bool AddComponent(UIComponent* child, int index, UILayoutConfig* config);
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config, bool requestLayout);
    bool AddComponent(UIComponent* child) { return AddComponent(child, -1, nullptr); }
    bool AddComponent(UIComponent* child, int index) { return AddComponent(child, index, nullptr); }
    bool AddComponent(UIComponent* child, UILayoutConfig* config) {
        return AddComponent(child, -1, config);
    }
    /// Appends, with a configuration of this size.
    bool AddComponent(UIComponent* child, int width, int height);

    /// The part of adding that leaves the list alone: the child's layers go below those of
    /// `before`, or on top for null, and it gets parent and scene. A subclass that does not
    /// list such a child removes it before the container ends.
    void AcceptComponent(UIComponent* child, const UIComponent* before);
    /// Lets the transition bring the child in.
    void AfterAddComponent(UIComponent* child);

    // Removing children. A child that held the focus gives it to the root. ------------------------

    /// False for what is no child. A transition may go on showing the child for a while.
    virtual bool RemoveComponent(UIComponent* child);
    /// Removes the child without asking for a layout.
    virtual bool RemoveComponentInLayout(UIComponent* child);
    virtual void RemoveComponentAt(size_t index);
    /// A count beyond the last child means all the rest.
    virtual void RemoveComponents(size_t start, size_t count);
    /// Without any animation. Always true.
    virtual bool RemoveRemoveAllComponents();
    /// Ends the removal of a child that was still shown. Any other component is left alone.
    void ClearDisappearingComponent(UIComponent* child);

    // Recycled children, for lists: they go and come back without leaving the scene, and without
    // layout request, callback or animation. ------------------------------------------------------

    void BoundComponentToParent(UIComponent* child, int index, UILayoutConfig* config);
    void UnboundComponentFromParent(UIComponent* child);
    /// Removes an unbound child for good.
    void RemoveUnboundedComponent(UIComponent* child);

    // Finding children. Null or -1 when there is none. --------------------------------------------

    size_t GetChildCount() const { return children_.size(); }
    UIComponent* GetChildAt(size_t index) const {
        return index < children_.size() ? children_[index] : nullptr;
    }
    virtual size_t GetVirtualChildCount() const { return GetChildCount(); }
    virtual UIComponent* GetVirtualChildAt(size_t index) { return GetChildAt(index); }
    /// By the id that is unique in the process.
    UIComponent* GetChildById(long id) const;
    int GetChildIndexByID(long id) const;
    int IndexOfChild(const UIComponent* child) const;
    /// Despite its name, returns whether the component is this container or lies anywhere below it.
    bool HasChild(UIComponent* component) const;
    /// By the id that the user gave, depth first, beginning with this container.
    UIComponent* FindComponentById(int userId);

    /// Visits the children that there are now, leaving out those that a visit removes.
    template <typename Visitor>
    void ForEachChild(const Visitor& visit) {
        VisitRemaining({children_.begin(), children_.end()}, visit);
    }
    /// Visits the virtual children from `first` up to, and without, `last`.
    template <typename Visitor>
    void ForEachVirtualChild(const Visitor& visit, size_t first = 0, size_t last = SIZE_MAX) {
        VisitRemaining(LinkVirtualChildren(first, last), visit);
    }

    // The order of drawing. -----------------------------------------------------------------------

    /// Removes the child and adds it on top. It stays in the scene meanwhile, with its focus and
    /// the fingers on it. The container's transition is off from then on.
    virtual void BringChildToFront(UIComponent* child);
    /// Moves the child to the bottom, without an animation.
    virtual void BringChildToRear(UIComponent* child);
    /// Topmost first, by depth and then by the list.
    std::vector<UIComponent*> GetVirtualChildrenByZOrder();
    /// The deepest drop target that is shown at a point of the screen, or else this container.
    UIComponent* FindZOrderedComponentByPoint(int x, int y);
    /// For a child whose depth changed.
    void SortChildInDirectionZ();

    // Measuring and layout. -----------------------------------------------------------------------

    /// At first a plain one of the container's own; may be null. A container that had the manager
    /// before is left without one.
    virtual void SetLayoutManager(UILayoutManager* manager);
    UILayoutManager* GetLayoutManager() const { return layoutManager_; }
    // The next calls go to the layout manager. Without one they do nothing, and return false and
    // -1.
    virtual void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const;
    virtual void SetAutoLayout(bool enabled);
    bool GetAutoLayout() const;
    void SetColumnType(int type);
    int GetColumnType() const;

    /// Is given 0, 0 and the size of the content. If it returns true, it has placed the children in
    /// place of the layout manager.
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
    /// The range counts only when neither end is 0.
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override;
    void BeforeLayout() override;
    void AfterLayout() override;

    // The transition. -----------------------------------------------------------------------------

    /// May be null. What the old one animates ends at once; a container that had the new one
    /// before is left without.
    virtual void SetComponentTransition(IComponentTransition* transition);
    virtual IComponentTransition* GetComponentTransition() const { return transition_; }
    /// For good: the container starts no more animations.
    void SuppressTransition() { transitionSuppressed_ = true; }

    // Clipping. Both are on at first. -------------------------------------------------------------

    /// Whether the children are cut at the paddings.
    void SetClipToPaddingBoundsEnabled(bool enabled);
    bool IsClipToPaddingBoundsEnabled() const { return clipToPaddingBounds_; }
    /// Whether each child is cut to its own frame.
    void SetClipToChildBoundsEnabled(bool enabled);
    bool IsClipToChildBoundsEnabled() const { return clipToChildBounds_; }
    /// What the switches do to the layers.
    void ClipToPaddingBounds(bool clip);
    void ClipToChildBounds(bool clip);
    void RefreshClipWithNoPadding();

    // What is passed on to the children. ----------------------------------------------------------

    void SetVisibility(unsigned visibility) override;
    void SetVisibilityOfTree(bool shown) override;
    void SetEnabled(bool enabled) override;
    void NotifyWindowFocusChange(bool hasFocus) override;
    void OnModeInternalChanged(Mode mode) override;
    void InvalidateRecursive() override;
    /// All below this container is recorded again with the next frame.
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

    /// Stops once all are consumed.
    void DispatchWindowInsets(WindowInsets& insets) override;
    /// The last component that has any wins.
    void DispatchComputeInternalInsets(InternalInsetsInfo& info) override;

    // For subclasses. -----------------------------------------------------------------------------

    virtual void OnComponentAdded(UIComponent* /*child*/) {}
    /// Once the child has left the scene. It may be in its destructor.
    virtual void OnComponentRemoved(UIComponent* /*child*/) {}
    /// A child shows in another place, and not by a layout.
    virtual void OnChildMoved() {}
    virtual void OnChildVisibilityChanged(UIComponent* /*child*/, unsigned /*changedBits*/,
                                          unsigned /*visibility*/) {}
    /// Lets an ancestor take its share of a descendant's scrolling.
    virtual bool CanConsumeScrolling(int /*axis*/, int /*delta*/, int& /*consumedX*/,
                                     int& /*consumedY*/) {
        return false;
    }
    virtual void NestedScrollStarted() {}
    virtual void NestedScrollStopped() {}

    // The root of a scene. ------------------------------------------------------------------------

    /// Makes the manager of a window that shows this container. The container and the components
    /// of its scene share it, and it ends when the last of them leaves the scene. Null when memory
    /// is short.
    WindowSceneManager* CreateWindowSceneManager(int width, int height, float density,
                                                 int deviceType, int focusBorderColor,
                                                 int focusBorderWidth);
    /// Despite its name, takes a scene's root out of the scene, and tells its window. Does nothing
    /// for any other container. Called before the host releases the container.
    void CheckComponentRootBeforeRelease();
    UILayerGroup* GetRootLayer() const;
    /// Any container of a scene may add to its root, and remove from it.
    bool AddToRoot(UIComponent* child);
    void RemoveFromRoot(UIComponent* child);

    /// The UI thread's part of a frame: measures, lays out and records what asked for it, and
    /// brings the layers up to date.
    void TraverseHierarchy();
    /// `rootDimension` is the width or height of the root's layout configuration.
    uint32_t GetRootMeasureSpec(int windowSize, int rootDimension) const;

    /// Hears when the internal insets of the tree have changed with a layout.
    void SetInternalInsetsListener(std::function<void(const InternalInsetsInfo&)> listener) {
        internalInsetsListener_ = std::move(listener);
    }
    void UpdateInternalInsets();

    void SetOnWindowBlurCallback(const std::function<void()>& callback) {
        onWindowBlurCallback_ = callback;
    }
    /// For the window, with each frame that it draws.
    void CallBlurEffect();

    // Focus. --------------------------------------------------------------------------------------

    /// The child that is focused or holds the focused component.
    UIComponent* GetFocusedChild() const { return focusedChild_.Get(); }
    bool HasFocus() const override { return IsFocused() || GetFocusedChild() != nullptr; }
    UIComponent* FindFocus() override;
    void ClearFocus() override;
    void UnFocus(UIComponent* focused) override;
    /// Leads the links from the root to this child, in which `focused` has the focus. Whoever had
    /// it loses it.
    virtual void RequestChildFocus(UIComponent& child, UIComponent* focused);
    /// Clears those links, from here to the root.
    void ClearChildFocus(UIComponent& child);
    /// Brings the newly focused child into view.
    virtual void ScrollByFocusChange() {}
    /// Called after a layout of the root while the focus is pending for this container: the item
    /// that is to have it may be there now. The search may also lead out of the container, so it
    /// needs the whole layout.
    virtual void CompletePendingFocus() {}
    /// For a root, before it handles a key: runs a layout that is due, as that may change which
    /// component gets the key, or where the key moves the focus.
    void LayOutForKey();

    /// For a container that scrolls this child: the part of its content that it will show when a
    /// running scroll to some place has ended, in the coordinates of the children's present frames.
    /// Empty for any other container.
    virtual RectT<int> GetViewport(const UIComponent& /*child*/) const { return {}; }
    /// How far the running scroll still goes.
    virtual Vector2<int> GetRemainingScroll() const { return {}; }
    /// Moves the viewport by this much at once, and completes the running scroll at once too.
    virtual void ScrollAtOnce(const Vector2<int>& /*by*/) {}
    /// For a list: if the user types in `child`, and it has left the view, one of the next layouts
    /// shows it again. Returns false for any other child.
    virtual bool ScrollBackToEdited(UIComponent& /*child*/) { return false; }

    /// One of DescendantFocusability; only the low two bits count.
    void SetDescendantFocusability(unsigned value) { descendantFocusability_ = value & 3; }
    unsigned GetDescendantFocusability() const { return descendantFocusability_; }
    /// Keeps the focus out of the container and all in it, as out of a page under a dialog. No key
    /// leads in, and a component in here that asks for the focus gets it when this ends. Blocking
    /// takes the focus from a component in here. That one gets it back afterwards, unless another
    /// component has asked for it and still has it.
    void SetFocusBlocked(bool blocked);
    bool IsFocusBlocked() const { return focusBlocked_; }
    /// Appends what can take the focus in this tree, in the order of focus. `current` has it now.
    virtual void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current);
    /// Appends `current` when it lies below this container, and returns whether it does.
    bool AddFocusedToList(std::vector<UIComponent*>& list, UIComponent* current);

    // The search for the next focus. Null when there is none. -------------------------------------

    /// For a container with an order of its own; it is asked before the root, and from behind it.
    virtual UIComponent* FindFocusableComponent(UIComponent* /*focused*/, FocusSide /*side*/) {
        return nullptr;
    }
    /// In the whole tree of this container.
    UIComponent* FindNearestFocusableComponent(UIComponent* focused, FocusSide side);
    UIComponent* FindInFocusableComponentBfs(UIComponent* start);
    UIComponent* FindOutFocusableComponent(UIComponent* from);
    UIComponent* FindNextPreviousFocusable(UIComponent* focused, FocusSide side,
                                           std::vector<UIComponent*>& list);

    /// Makes the candidate the best when it lies wholly on that side and is the better one. What
    /// has scrolled out of a view counts as a part of that, unless the focus is in the same view. A
    /// side other than left, up, right and down is logged.
    void UpdateNearestCandidateComponent(UIComponent*& best, UIComponent& focused,
                                         UIComponent* candidate, FocusSide side);
    /// A candidate in line with the focused rectangle beats one that is not; else the nearer wins.
    bool IsBetterCandidate(const RectT<int>& focused, const RectT<int>& best,
                           const RectT<int>& candidate, FocusSide side) const;
    bool IsOverlap(const RectT<int>& focused, const RectT<int>& other, FocusSide side) const;
    bool IsNearer(const RectT<int>& best, const RectT<int>& candidate, FocusSide side) const;
    /// The second pass of a smart window: a candidate only has to stick out on that side, and the
    /// far edges tell which is nearer.
    void UpdateNearestCandidateComponentTwice(UIComponent*& best, UIComponent& focused,
                                              UIComponent* candidate, FocusSide side);
    bool IsBetterCandidateTwice(const RectT<int>& focused, const RectT<int>& best,
                                const RectT<int>& candidate, FocusSide side) const;
    bool IsNearerTwice(const RectT<int>& best, const RectT<int>& candidate, FocusSide side) const;
    /// Where the search takes a component of this tree to lie.
    virtual RectT<int> GetRectForFocus(UIComponent& component) {
        return component.GetRectOnScreen();
    }

    // Touches. ------------------------------------------------------------------------------------

    /// Whether a further finger may go to another child than the first.
    void SetTouchEventSplitable(bool splitable) { touchEventSplitable_ = splitable; }
    bool IsTouchEventSplitable() const { return touchEventSplitable_; }
    virtual bool IsChildGestureAllowed() const { return true; }
    /// Whether this child can be touched while it is shown.
    virtual bool IsChildTouchable(const UIComponent& /*child*/) const { return true; }
    /// Only while the children are allowed gestures.
    bool ForwardTouch(const TouchEvent& event) override;
    /// The topmost child that is shown at a point of the root; null when there is none.
    UIComponent* GetTopVisibleChild(int x, int y);

    // Keys, mouse and rotation. -------------------------------------------------------------------

    /// Down the focused children. What they leave, a root offers to all components, the topmost
    /// first, and then moves the focus with.
    bool DispatchKeyEvent(const KeyEvent& event) override;
    UIComponent* DispatchUnhandledKeyEvent(const KeyEvent& event) override;
    /// Whether the key has moved the focus.
    bool HandleFocusMovement(const KeyEvent& event);
    /// The sound of a key that navigates.
    void PlaySoundByEvent(const KeyEvent& event) const;
    /// Down the focused children, and back up until one takes it.
    bool DispatchRotationEvent(const RotationEvent& event) override;

    /// To the children under the pointer, the topmost first, and then to the container. Afterwards
    /// the window is told the look of the pointer.
    bool DispatchMouseEvent(const MouseEvent& event) override;
    std::pair<UIComponent*, int> OnUpdatePointerStyle(const MouseEvent& event) override;
    /// Gives an enter to each component that the pointer reaches and an exit to each that it
    /// leaves. The container is hovered itself while no child takes the hover.
    bool DispatchHoverEvent(const MouseEvent& event) override;
    /// Whether the children are to hear of it.
    bool OnForwardHoverEvent(const MouseEvent& event);
    /// For a child that leaves the list: it gets no exit.
    void ForgetHoveredChild(UIComponent* child);

    // Drag and drop. ------------------------------------------------------------------------------

    bool OnDrag(UIComponent* target, const DragEvent& event) override;

    // Accessibility. ------------------------------------------------------------------------------

    /// Asks the visible children in their order, until one returns true.
    bool DispatchBarrierfreeEventImpl(BarrierfreeEvent& event) override;
    /// Also lists the children that are visible and not hidden from the service.
    void InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) override;

protected:
    /// Whether the child is removed only to be added at another place.
    bool IsMoving(const UIComponent& child) const { return &child == movingChild_; }

    /// The bottom one first.
    std::vector<UIComponent*> children_;

private:
    /// Returns where the focus search takes `component` to lie, as seen from `other`: its
    /// rectangle, clipped by the viewports around it that do not also hold `other`. For a
    /// candidate, `from` is the rectangle of `other`.
    RectT<int> GetFocusSearchRect(UIComponent& other, UIComponent& component, FocusSide side,
                                  const RectT<int>* from = nullptr);

    using Links = std::vector<SharedDataPointer<UIComponent>>;

    Links LinkVirtualChildren(size_t first, size_t last);
    template <typename Visitor>
    void VisitRemaining(const Links& children, const Visitor& visit) {
        for (const SharedDataPointer<UIComponent>& child : children) {
            if (child && child->GetParent() == this) {
                visit(*child);
            }
        }
    }
    /// For each child that inherits its layout direction.
    template <typename Visitor>
    void ForEachInheritingChild(const Visitor& visit);
    /// A walk that copies nothing, for every frame. When a visit removes a child, another may be
    /// left for the frame that the removal asks for.
    template <typename Visitor>
    void ForEachVirtualChildInFrame(const Visitor& visit);

    /// Reports what is wrong.
    bool CanAdopt(UIComponent* child, int index);
    /// A new child that still fades out, here or elsewhere, is gone from there first. Whether it
    /// may be adopted after that.
    bool EndDisappearance(UIComponent& child);
    /// Checks, configures and lists a child. `next` is the one that follows it, or null.
    bool ListChild(UIComponent* child, int index, UILayoutConfig* config, UIComponent*& next);
    /// Returns the index among the content layers, -1 for the end.
    int InsertChildLayer(UIComponent& child, const UIComponent* before);
    /// Undo ListChild and InsertChildLayer.
    void UnlistChild(UIComponent& child);
    void DeleteChildLayer(UIComponent& child);
    /// Takes a child without parent out of the scene: at once, or after its animation.
    void DismissChild(UIComponent& child, bool mayAnimate);
    void ClearAllDisappearing();
    void MoveChild(UIComponent& child, int index);
    /// Null without one, while it is suppressed, and while a child is being moved.
    IComponentTransition* GetActiveTransition() const;

    /// Takes the focus from a child. Returns whether it is still a child afterwards: its listeners
    /// may have removed it.
    bool ClearFocusOf(UIComponent& child);
    /// After the focused child has gone.
    void GiveFocusToSuccessor(UIComponent& oldChild);
    /// Takes focus and its decorations from a child's tree, without telling the tree observers.
    void DropFocusOf(UIComponent& child);

    void LayOutAsRoot();
    /// A frame does it after the layout.
    void DrawLayout();

    /// Asks the virtual children, the topmost first, until one returns true.
    template <typename Question>
    bool AnyChildFromTop(const Question& ask);
    bool DispatchMouseEventInner(const MouseEvent& event);
    void UpdateMousePointerStyle(const MouseEvent& event);
    /// Takes the children that stay hovered out of `left`.
    bool DispatchHoverEventToChildren(const MouseEvent& event, Links& left);
    /// `handled` is the children's answer; the container's is added.
    bool HandleHoverEventSelf(const MouseEvent& event, bool handled);

    std::vector<UIComponent*> hoveredChildren_;
    bool selfHovered_ = false;
    std::vector<UIComponent*> disappearing_;  // removed, and still shown
    UILayoutManager* layoutManager_ = nullptr;
    UILayoutManager defaultLayoutManager_;
    IComponentTransition* transition_ = nullptr;
    SharedDataPointer<UIComponent> focusedChild_;
    unsigned descendantFocusability_ = FOCUS_AFTER_DESCENDANTS;
    bool focusBlocked_ = false;
    /// The child being removed had the focus. Stays set during a disappearing animation on purpose:
    /// the focus is handed over again when the animation ends.
    bool focusClearedByRemoval_ = false;
    bool transitionSuppressed_ = false;
    const UIComponent* movingChild_ = nullptr;
    bool leavingScene_ = false;  // from the first detach callback until it joins a scene again
    bool preDestructed_ = false;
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
