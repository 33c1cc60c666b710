/*
 * Turns a fling into a target item by way of an interpolator that models the loss of speed.
 * FindTargetStickPosition starts the interpolator, then FindTargetFrom in the base class calls
 * back into CalculateNextPositionDiffForFling, which reads the distance from it. StickFromFling
 * creates the scroller before that, so the scroller gets a pointer to this helper rather than
 * finished values.
 */
#include "qor/list/stick/ui_decelerate_stick_helper.h"

#include "base/logger.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/scroll/ui_decelerate_smooth_scroller.h"

namespace KIVO::QOR {

int UIDecelerateStickHelper::FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                                     int velocityY) {
    LogInfo("@@@@@UIDecelerateStickHelper::FindTargetStickPosition IN speedX = %d, speedY = %d",
            velocityX, velocityY);
    findTargetNeeded_ = false;
    UIComponent* origin = FindFlingOrigin(manager);
    if (origin == nullptr) {
        return NO_TARGET;
    }
    verticalScroll_ = manager->CanScrollVertically();
    initSpeed_ = verticalScroll_ ? velocityY : velocityX;
    // This must precede FindTargetFrom, which would otherwise count items with the distance of the
    // previous fling. A reported velocity of 1000 starts the interpolator at 600.
    interpolator_.StartFling(static_cast<float>(initSpeed_) * FLING_FACTOR);
    const int target = FindTargetFrom(*manager, *origin, velocityX, velocityY);
    LogInfo("@@@@@UIDecelerateStickHelper::FindTargetStickPosition OUT:%d", target);
    return target;
}

int UIDecelerateStickHelper::CalculateNextPositionDiffForFling(UIListLayoutManager* manager,
                                                               const UIOrientationHelper& helper,
                                                               int /*velocityX*/,
                                                               int /*velocityY*/) {
    return CalculateItemsForDistance(manager, helper, interpolator_.GetDistance());
}

std::shared_ptr<UISmoothScroller> UIDecelerateStickHelper::CreateScroller(
    UIListLayoutManager* manager) {
    return manager != nullptr
               ? std::make_shared<UIDecelerateSmoothScroller>(GetListComponent(), this)
               : nullptr;
}

}  // namespace KIVO::QOR
