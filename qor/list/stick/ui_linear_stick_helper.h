#pragma once

#include "qor/list/stick/ui_stick_helper.h"

namespace KIVO::QOR {

/// Rests an item at the start, the centre or the end of the list. A fling moves by as many whole
/// items as it would have covered; the list never flings by itself.
class UILinearStickHelper : public UIStickHelper {
    QOR_TYPE(UILinearStickHelper, UIStickHelper)

public:
    /// An item with this bit in its view type gives way to its neighbour in the direction of the
    /// last fling.
    static constexpr int SKIP_MARK = 0x10000000;

    /// A StickType, the centre at first; other values are ignored. It aligns nothing.
    ///
    /// So that its first and last items can reach the centre, the list may then stay over-scrolled
    /// by half its size. That is taken here and at binding, from the size that it has then.
    void SetStickType(int type);
    int GetStickType() const { return stickType_; }
    /// With the centre.
    bool AllowsOverscroll() const override { return stickType_ == STICK_TYPE_CENTER; }
    /// The most items that one fling moves by; 10 at first.
    void SetMaxPositionOffsetForFling(int count) { maxPositionOffsetForFling_ = count; }
    int GetMaxPositionOffsetForFling() const { return maxPositionOffsetForFling_; }

    void BoundToListContainer(UIListComponent* list) override;
    /// Always true. Without a target the list scrolls by the stick distance: that of the last fling
    /// which was too weak to move by an item.
    bool OnFling(int velocityX, int velocityY) override;
    /// Whether there is such a distance.
    bool ShouldSmoothScroll() const { return stickDistance_ != Vector2<int>(); }

    void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                       Vector2<int>* outDist) override;
    UIComponent* FindStickComponent(UIListLayoutManager* manager) override;
    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;

    // From a fling to a count of items. -----------------------------------------------------------

    /// By how many items the fling moves towards the end of the helper's axis. Notes its direction.
    virtual int CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                                  const UIOrientationHelper& helper, int velocityX,
                                                  int velocityY);
    /// Estimates without the limit, and notes nothing.
    int EstimateNextPositionDiffForFling(UIListLayoutManager* manager,
                                         const UIOrientationHelper& helper, int velocityX,
                                         int velocityY);
    /// The average of the shown items, with adornments and margins; 1 when it is not known.
    static float ComputeDistancePerChild(UIListLayoutManager* manager,
                                         const UIOrientationHelper& helper);

protected:
    /// The stick component; null without items, and when it has no layout position.
    UIComponent* FindFlingOrigin(UIListLayoutManager* manager);
    /// The rest of FindTargetStickPosition, for a fling that leaves from this child.
    int FindTargetFrom(UIListLayoutManager& manager, UIComponent& origin, int velocityX,
                       int velocityY);
    /// Returns by how many items a fling that covers `distance` moves the list, within the limit.
    /// Stores the direction of the fling.
    int CalculateItemsForDistance(UIListLayoutManager* manager, const UIOrientationHelper& helper,
                                  int distance);

private:
    void ApplyCenterExtraSpace();
    bool IsSkipped(int position) const;
    /// The shown child at this index, or the neighbour to which it gives way, or null.
    UIComponent* FindComponent(UIListLayoutManager& manager, int index) const;
    /// Verifies a position among `count`.
    int VerifyTargetPosition(int count, int position) const;
    /// In positions. `direction` is that in which the last item lies.
    int GetDeltaJump(UIListLayoutManager& manager, int velocityX, int velocityY,
                     Vector2<float> direction);

    int maxPositionOffsetForFling_ = 10;
    Vector2<int> stickDistance_;
    int flingDirection_ = 0;  // 1 towards the end, -1 towards the start
    StickType stickType_ = STICK_TYPE_CENTER;
};

}  // namespace KIVO::QOR
