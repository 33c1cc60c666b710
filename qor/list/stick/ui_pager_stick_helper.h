#pragma once

#include <memory>

#include "qor/list/stick/ui_stick_helper.h"

namespace KIVO::QOR {

/// Aligns an item, the page, at the centre of the list. A fling, however fast, leads to the nearest
/// page on its side of the centre. If there is none, the list flings by itself.
class UIPagerStickHelper : public UIStickHelper {
    QOR_TYPE(UIPagerStickHelper, UIStickHelper)

public:
    class PagerStickScroller : public StickScroller {
    public:
        PagerStickScroller(UIListComponent* list, UIPagerStickHelper* helper);

        /// Returns at most 100 ms.
        int CalculateTimeForScrolling(int distance) override;
    };

    void CalculateDistanceToFinalStick(UIListLayoutManager* manager, UIComponent* target,
                                       Vector2<int>* outDist) override;
    UIComponent* FindStickComponent(UIListLayoutManager* manager) override;
    /// A page exactly at the centre counts as on either side.
    int FindTargetStickPosition(UIListLayoutManager* manager, int velocityX,
                                int velocityY) override;
    std::shared_ptr<UISmoothScroller> CreateScroller(UIListLayoutManager* manager) override;

private:
    /// Returns whether the list flings towards the right or the bottom.
    static bool IsForwardFling(const UIListLayoutManager& manager, int velocityX, int velocityY);
    /// Returns whether the last item lies towards the left or the top.
    static bool IsReverseLayout(UIListLayoutManager& manager);
};

}  // namespace KIVO::QOR
