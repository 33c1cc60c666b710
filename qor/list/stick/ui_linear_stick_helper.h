#pragma once

#include "qor/list/stick/ui_stick_helper.h"

namespace KIVO::QOR {

/// Aligns an item at the start, the centre or the end of the list. Each fling becomes a smooth
/// scroll by a whole number of items: as many as the fling would have covered, up to a limit.
///
/// How FindTargetStickPosition finds the item on which a fling ends:
/// 1. It starts from the child that FindStickComponent returns.
/// 2. GetDeltaJump adds by how many items the fling moves the list.
/// 3. GetUnskippedPosition chooses a neighbour if that item has SKIP_MARK.
class UILinearStickHelper : public UIStickHelper {
    QOR_TYPE(UILinearStickHelper, UIStickHelper)

public:
    /// A bit in the view type of an item that is not to be aligned. Its neighbour in the direction
    /// of the last fling is aligned instead.
    static constexpr int SKIP_MARK = 0x10000000;

    /// Sets a StickType; STICK_TYPE_CENTER by default. Ignores other values. Does not align the
    /// list.
    ///
    /// With STICK_TYPE_CENTER the list may rest overscrolled, so that its first and last items can
    /// reach the centre. This function and BoundToListContainer compute how far, from the present
    /// size of the list.
    void SetStickType(int type);
    int GetStickType() const { return stickType_; }
    /// Returns true for STICK_TYPE_CENTER.
    bool AllowsOverscroll() const override { return stickType_ == STICK_TYPE_CENTER; }
    /// Sets by how many items a fling can move the list at most; 10 by default.
    void SetMaxPositionOffsetForFling(int count) { maxPositionOffsetForFling_ = count; }
    int GetMaxPositionOffsetForFling() const { return maxPositionOffsetForFling_; }

    void BoundToListContainer(UIListComponent* list) override;
    /// Always returns true: the list never flings by itself. A fling that is too weak to move the
    /// list by an item scrolls by the *stick distance*, which aligns the nearest item. Any other
    /// fling without a target scrolls by the stick distance of the last weak fling, and so may end
    /// on a neighbour of the nearest item. Callers may rely on that.
    bool OnFling(int velocityX, int velocityY) override;
    /// Returns whether the stick distance is not 0.
    bool ShouldSmoothScroll() const { return stickDistance_ != Vector2<int>(); }

    void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                       Vector2<int>* outDist) override;
    UIComponent* FindStickComponent(UIListLayoutManager* manager) override;
    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;

    // From a fling to a count of items. -----------------------------------------------------------

    /// Returns by how many items a fling moves the list, within the limit. Negative for a fling
    /// towards the left or the top. Stores the direction of the fling.
    virtual int CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                                  const UIOrientationHelper& helper, int velocityX,
                                                  int velocityY);
    /// Like CalculateNextPositionDiffForFling, but ignores the limit and stores nothing.
    int EstimateNextPositionDiffForFling(UIListLayoutManager* manager,
                                         const UIOrientationHelper& helper, int velocityX,
                                         int velocityY);
    /// Returns the average length of the shown items in pixels, with adornments and margins; 1 if
    /// it is not known.
    static float ComputeDistancePerChild(UIListLayoutManager* manager,
                                         const UIOrientationHelper& helper);

protected:
    /// Returns the child from which a fling counts the items: the result of FindStickComponent.
    /// Null if the list has no items, or if the child has no layout position.
    UIComponent* FindFlingOrigin(UIListLayoutManager* manager);
    /// Returns the position of the item on which a fling from `origin` ends, or NO_TARGET.
    int FindTargetFrom(UIListLayoutManager& manager, UIComponent& origin, int velocityX,
                       int velocityY);
    /// Returns by how many items a fling that covers `distance` moves the list, within the limit.
    /// Stores the direction of the fling.
    int CalculateItemsForDistance(UIListLayoutManager* manager, const UIOrientationHelper& helper,
                                  int distance);

private:
    void ApplyCenterExtraSpace();
    bool IsSkipped(int position) const;
    /// Returns the shown child at this index. If that has SKIP_MARK, returns the neighbour that is
    /// aligned instead, or null.
    UIComponent* FindComponent(UIListLayoutManager& manager, int index) const;
    /// Returns `position`, or that of the neighbour if the item has SKIP_MARK.
    /// `count` is the number of items.
    int GetUnskippedPosition(int count, int position) const;
    /// Despite its name, has nothing to do with a jump: returns by how many positions the fling
    /// moves the list. Negative towards the first item.
    int GetDeltaJump(UIListLayoutManager& manager, int velocityX, int velocityY,
                     Vector2<float> towardsLastItem);

    int maxPositionOffsetForFling_ = 10;
    Vector2<int> stickDistance_;  // see OnFling
    int flingDirection_ = 0;  // 1 towards the right or the bottom, -1 towards the left or the top
    StickType stickType_ = STICK_TYPE_CENTER;
};

}  // namespace KIVO::QOR
