#pragma once

#include <memory>

#include "qor/list/stick/ui_stick_helper.h"

namespace KIVO::QOR {

/// Rests an item at the centre of the list. A fling, however fast, goes to the next item on its
/// side of the centre; one that has none is left to the list.
class UIPagerStickHelper : public UIStickHelper {
    QOR_TYPE(UIPagerStickHelper, UIStickHelper)

public:
    class PagerStickScroller : public StickScroller {
    public:
        PagerStickScroller(UIListComponent* list, UIPagerStickHelper* helper);

        /// At most 100 ms. A landing takes about three times as long.
        int CalculateTimeForScrolling(int dx) override;
    };

    void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                       Vector2<int>* outDist) override;
    UIComponent* FindStickComponent(UIListLayoutManager* manager) override;
    /// A child exactly at the centre lies on both sides.
    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;
    std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager) override;

private:
    /// Whether the velocity along the axis that scrolls leads towards its end.
    static bool IsForwardFling(const UIListLayoutManager& manager, int velocityX, int velocityY);
    /// Whether the last item lies towards the start.
    static bool IsReverseLayout(UIListLayoutManager& manager);
};

}  // namespace KIVO::QOR
