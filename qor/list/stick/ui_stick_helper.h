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

/// Makes a list come to rest on an item. It turns a fling into a smooth scroll to an item, and
/// aligns the nearest one when it is bound and whenever the list has stopped moving. Which item and
/// where is up to a subclass.
///
/// A helper serves one list, and a list has one helper; they may end in any order. Distances are
/// scrolls in pixels, positive towards the end of an axis; velocities are pixels per second.
class UIStickHelper {
    QOR_ROOT_TYPE(UIStickHelper)

public:
    using HandleType = UIStickHelper;

    static constexpr int NO_TARGET = UISmoothScroller::NO_TARGET;

    /// Seeks at 100 ms for an inch, and slows down until its target is where the helper wants it.
    class StickScroller : public UILinearSmoothScroller {
    public:
        /// List and helper may be null, and may be destroyed first.
        StickScroller(UIListComponent* list, UIStickHelper* helper);

        /// Despite its name, returns how many milliseconds the scroller takes for a pixel. 0
        /// without a list.
        float CalculateSpeedPerPixel() override;

    protected:
        void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                           const std::shared_ptr<SmoothAction>& action) override;
        /// Sets `action` to the scroll by `distance` that aligns the target.
        virtual void SetFinalScroll(Vector2<int> distance,
                                    const std::shared_ptr<SmoothAction>& action);

    private:
        SharedDataPointer<UIStickHelper> helper_;
    };

    UIStickHelper();
    /// Leaves its list.
    virtual ~UIStickHelper();

    const SelfReference<UIStickHelper>& GetSelfReference() const { return self_; }

    // The list. -----------------------------------------------------------------------------------

    /// Leaves the list before, takes the place of this one's helper, and aligns it. Null only
    /// unbinds; the same list again changes nothing.
    virtual void BoundToListContainer(UIListComponent* list);
    /// For the list, when it lets go of its helper.
    void UnBoundFromListContainer();
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    // Sticking. -----------------------------------------------------------------------------------

    /// Starts the scroll that aligns the stick component, unless it is in place.
    void StickToTargetExistingComponent();
    /// Aligns an idle list, if it has moved since it was last aligned. That waits while the
    /// list's expander holds an item, and so the expander calls this when it has let go.
    void AlignAfterScroll();
    /// When another item gets the focus, the scroll that aligns the list is to end with that in
    /// view.
    void AlignForFocus();
    /// At once, after a step that has brought the cursor into view. Not where that would hide it.
    void AlignForCursor();
    /// Call it when another scroll replaces the one that aligns the list: the list is then aligned
    /// once it has come to rest.
    void PostponeAlignment();
    /// Returns the child on which the list rests, and forgets it. A layout keeps it in place. Null
    /// when there is none.
    UIComponent* TakeRestingChild();
    void ForgetRestingChild();
    /// TakeRestingChild after a layout. When the list has stood at its end, short of the child's
    /// place, and could go on now, the nearest one takes over.
    UIComponent* TakeRestingChildAfterLayout();
    /// The list rests on this child from now on. Returns the scroll that would align it.
    Vector2<int> SetRestingChild(UIComponent* child);
    /// Does the same as SetRestingChild, after the list has scrolled to align the child. If the
    /// child is still out of place, the end of the list has stopped it, unless it is the first or
    /// the last item.
    void SetFinalRestingChild(UIComponent* child);
    /// Whether the end of the list keeps the resting child from its place.
    bool IsStoppedByListEnd() const { return isStoppedByListEnd_; }
    /// True takes the fling from the list. That needs more than its minimum speed, and a target.
    virtual bool OnFling(int velocityX, int velocityY);
    /// Starts the scroll to the target of this fling; false when it has none.
    bool StickFromFling(UIListLayoutManager* manager, int velocityX, int velocityY);
    /// How far a fling would go. It moves nothing, and earlier flings do not add to it.
    virtual void CalculateScrollDistance(int velocityX, int velocityY, Vector2<int>* outDist);
    /// Null for null.
    virtual std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager);

    // What a subclass decides. --------------------------------------------------------------------

    /// The scroll that aligns this child. Writes nothing when an argument is null.
    virtual void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                               Vector2<int>* outDist) = 0;
    /// The child to align now, or null.
    virtual UIComponent* FindStickComponent(UIListLayoutManager* manager) = 0;
    /// The item on which a fling is to end, or NO_TARGET.
    virtual int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                        int velocityY) = 0;
    /// Whether the list can be pulled beyond its ends.
    virtual bool AllowsOverscroll() const { return false; }
    /// Writes the middle between the paddings, only for the axis that scrolls.
    virtual void GetCenterPosition(UIListLayoutManager* manager, Vector2<int>& out);

protected:
    /// Null without a list, too.
    UIListLayoutManager* GetListLayoutManager() const;
    /// CalculateDistanceToFinalStick for one kind of stick point.
    static void CalculateDistanceToStickPoint(StickType type, UIListLayoutManager* manager,
                                              UIComponent* target, Vector2<int>* outDist);
    /// The search of FindStickComponent: the index of a shown child, or -1.
    int FindStickIndex(StickType type, UIListLayoutManager* manager) const;

private:
    void SetupCallbacks();
    void DestroyCallbacks();
    void OnScrolled(UIComponent* list, int x, int y, int oldX, int oldY);
    void OnScrollStateChanged(UIComponent* list, UIComponent::ScrollState state);

    SelfReference<UIStickHelper> self_{this};
    SharedDataPointer<UIListComponent> listComponent_;
    bool scrolled_ = false;                        // since the list was last aligned at rest
    bool dragged_ = false;                         // since it last rested: the focus is not kept
    std::optional<Vector2<int>> alignmentStart_;   // scroll position where the alignment began
    SharedDataPointer<UIComponent> restingChild_;  // until the list moves
    bool isStoppedByListEnd_ = false;              // short of the place of that child
    const std::shared_ptr<OnFlingCallbacks> flingCallbacks_;
    // The list points to these two.
    UIComponent::ScrollStateCallback scrollStateCallback_;
    UIComponent::ScrollCallback scrollCallback_;
};

}  // namespace KIVO::QOR
