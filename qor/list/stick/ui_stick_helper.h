#pragma once

#include <memory>
#include <optional>

#include "base/shared_data_pointer.h"
#include "base/type_id.h"
#include "qor/component/ui_component.h"
#include "qor/list/scroll/ui_linear_smooth_scroller.h"
#include "qor/list/stick/stick_point.h"

namespace KIVO::QOR {

struct OnFlingCallbacks;

/// Makes a list come to rest only where an item is aligned, for example in the centre of the list.
/// A subclass decides which item is aligned, and where.
///
/// Its terms:
///
/// - *alignment*: the smooth scroll that aligns an item;
/// - *resting child*: the aligned child of a list at rest. Each layout aligns it again.
///
/// The course of events:
///
/// 1. The list flings. OnFling starts a smooth scroll instead, to the item that
///    FindTargetStickPosition returns.
/// 2. The list becomes idle after it has moved. OnScrollStateChanged starts the alignment of the
///    child that FindStickComponent returns.
/// 3. The alignment ends, and the list becomes idle again. The child is in place now, and becomes
///    the resting child. If the list can't scroll far enough, the child becomes the resting child
///    where it is.
///
/// A helper serves one list, and a list has one helper. They may be destroyed in any order.
/// Distances are in pixels, as the list would have to scroll: positive towards the right end and
/// the bottom. Velocities are in pixels per second.
class UIStickHelper {
    QOR_ROOT_TYPE(UIStickHelper)

public:
    using HandleType = UIStickHelper;  // the host's handle points to this base class

    static constexpr int NO_TARGET = UISmoothScroller::NO_TARGET;

    /// The smooth scroller that replaces a fling. It scrolls an inch in 100 ms until its target is
    /// laid out. Then it slows down, and ends when the target is aligned.
    class StickScroller : public UILinearSmoothScroller {
    public:
        /// List and helper may be null, and may be destroyed first.
        StickScroller(UIListComponent* list, UIStickHelper* helper);

        /// Despite its name, returns how many milliseconds the scroller takes for a pixel. 0
        /// without a list.
        float CalculateSpeedPerPixel() override;

    protected:
        void OnStart() override;
        void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                           const std::shared_ptr<SmoothAction>& action) override;
        /// Sets the scroll in `action` that aligns the target. `distance` is how far that is.
        virtual void SetFinalScroll(Vector2<int> distance,
                                    const std::shared_ptr<SmoothAction>& action);

    private:
        SharedDataPointer<UIStickHelper> helper_;
    };

    UIStickHelper();
    /// Unbinds the helper from its list.
    virtual ~UIStickHelper();

    const SelfReference<UIStickHelper>& GetSelfReference() const { return self_; }

    // The list. -----------------------------------------------------------------------------------

    /// Binds the helper to the list, and aligns the list. Replaces the previous helper of the list,
    /// and unbinds this one from its previous list. With null, only unbinds. Does nothing if the
    /// helper is bound to this list already.
    virtual void BoundToListContainer(UIListComponent* list);
    /// Called by the list when it drops the helper.
    void UnBoundFromListContainer();
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    // Sticking. -----------------------------------------------------------------------------------

    /// Starts the alignment of the child that FindStickComponent returns. If that is in place
    /// already, only makes it the resting child.
    void StickToTargetExistingComponent();
    /// Called when the list has become idle. Starts the alignment if the list has moved since the
    /// last one. Does nothing while the user swipes or drags an item. The UIItemTouchExpand of the
    /// list calls this function again when it has released the item.
    void AlignAfterScroll();
    /// Called when a child has got the focus. Starts a running alignment again, so that it ends
    /// with the focused component in view.
    void AlignForFocus();
    /// Called after the list has scrolled the text cursor into view. Aligns the list at once,
    /// unless that would hide the cursor.
    void AlignForCursor();
    /// Call it when another scroll replaces the alignment. The list is then aligned when it has
    /// come to rest.
    void PostponeAlignment();
    /// Returns whether an alignment is running.
    bool IsAligning() const { return alignmentStart_.has_value(); }

    // The resting child. --------------------------------------------------------------------------
    //
    // Each layout aligns it again:
    //
    // 1. The layout manager takes the child and places it, as far as the ends of the list allow:
    //    TakeRestingChild, SetRestingChild.
    // 2. After the layout, UIListScrolling aligns it, now also with an overscroll:
    //    TakeRestingChildAfterLayout, SetRestingChild, SetRestingChildAfterScroll.

    /// Returns the resting child and clears it. Null if there is none.
    UIComponent* TakeRestingChild();
    void ForgetRestingChild();
    /// Called after a layout. Clears the resting child, and returns the child to align now. Usually
    /// that is the same child. But if the end of the list had kept the child from its place, and
    /// the list can scroll on now, FindStickComponent chooses a child anew.
    UIComponent* TakeRestingChildAfterLayout();
    /// Makes `child` the resting child. Returns by how much the list has to scroll to align it.
    Vector2<int> SetRestingChild(UIComponent* child);
    /// Like SetRestingChild, for a list that has already scrolled to align the child. If the child
    /// is still not in place, the end of the list has stopped it, and IsStoppedByListEnd returns
    /// true. For the first and the last item, it always returns false.
    void SetRestingChildAfterScroll(UIComponent* child);
    /// Returns whether the list has reached its end before the resting child was aligned.
    bool IsStoppedByListEnd() const { return isStoppedByListEnd_; }

    // Flings. -------------------------------------------------------------------------------------

    /// Called when the list flings. Returns true if a smooth scroll replaces the fling. Returns
    /// false if the fling is not faster than the minimum speed of the list, or if it has no target.
    virtual bool OnFling(int velocityX, int velocityY);
    /// Starts the smooth scroll to the target of the fling. Returns false if there is none.
    bool StickFromFling(UIListLayoutManager* manager, int velocityX, int velocityY);
    /// Sets `outDist` to the distance that a fling would cover. Earlier flings do not add to it.
    virtual void CalculateScrollDistance(int velocityX, int velocityY, Vector2<int>* outDist);
    /// Returns null for null.
    virtual std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager);

    // What a subclass decides. --------------------------------------------------------------------

    /// Sets `outDist` to the distance by which the list has to scroll to align `target`. Writes
    /// nothing if an argument is null.
    virtual void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                               Vector2<int>* outDist) = 0;
    /// Returns the child to align now, or null.
    virtual UIComponent* FindStickComponent(UIListLayoutManager* manager) = 0;
    /// Returns the position of the item on which the fling has to end, or NO_TARGET.
    virtual int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                        int velocityY) = 0;
    /// Returns whether the list can be overscrolled.
    virtual bool AllowsOverscroll() const { return false; }
    /// Sets `out` to the centre of the list between its paddings, but only on the axis that
    /// scrolls.
    virtual void GetCenterPosition(UIListLayoutManager* manager, Vector2<int>& out);

protected:
    /// Returns null also if the helper has no list.
    UIListLayoutManager* GetListLayoutManager() const;
    /// Does the work of CalculateDistanceToFinalStick for this type.
    static void CalculateDistanceToStickPoint(StickType type, UIListLayoutManager* manager,
                                              UIComponent* target, Vector2<int>* outDist);
    /// Returns the index of the shown child that is to be aligned now, or -1.
    int FindStickIndex(StickType type, UIListLayoutManager* manager) const;

private:
    void SetupCallbacks();
    void DestroyCallbacks();
    void OnScrolled(UIComponent* list, int x, int y, int oldX, int oldY);
    void OnScrollStateChanged(UIComponent* list, UIComponent::ScrollState state);

    SelfReference<UIStickHelper> self_{this};
    SharedDataPointer<UIListComponent> listComponent_;
    bool scrolled_ = false;  // set when the list moves, until the next alignment
    /// Set from the start of a drag until the list rests. The alignment after a drag may move the
    /// focus out of view.
    bool dragged_ = false;
    /// The scroll position at which the running alignment started. Unset if none is running.
    std::optional<Vector2<int>> alignmentStart_;
    SharedDataPointer<UIComponent> restingChild_;  // null once the list moves
    bool isStoppedByListEnd_ = false;
    const std::shared_ptr<OnFlingCallbacks> flingCallbacks_;
    // The list has pointers to these callbacks.
    UIComponent::ScrollStateCallback scrollStateCallback_;
    UIComponent::ScrollCallback scrollCallback_;
};

}  // namespace KIVO::QOR
