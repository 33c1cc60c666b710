/*
 * Gathers the item positions that are worth preparing before a list shows them. SetPrefetchVector
 * stores a scroll step, CollectPrefetchPositionsFromView passes it to the layout manager, and the
 * layout manager answers through AddPosition. The positions stay until the next collection or
 * clearing, and LastPrefetchIncludedPosition searches them.
 */
#include "qor/list/recycle/ui_layout_prefetch_registry.h"

#include <algorithm>
#include <cstdlib>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

void UILayoutPrefetchRegistryImpl::SetPrefetchVector(int dx, int dy) {
    lastDx_ = dx;
    lastDy_ = dy;
}

int UILayoutPrefetchRegistryImpl::GetVelocity() const {
    // Widened to 64 bits first, because the absolute value of the smallest int, or the sum of two
    // large steps, does not fit into an int. A step of (-30, 40) gives 70.
    return SaturatedInt(std::abs(int64_t{lastDx_}) + std::abs(int64_t{lastDy_}));
}

void UILayoutPrefetchRegistryImpl::CollectPrefetchPositionsFromView(UIListComponent* list,
                                                                    bool nested) {
    ClearPrefetchPositions();
    // A null list also gives a null layout, so the check below returns before it touches the list.
    UIListLayoutManager* const layout = list != nullptr ? list->GetListLayoutManager() : nullptr;
    if (layout == nullptr || list->GetProvider() == nullptr || !layout->IsPrefetchWorkerEnabled()) {
        return;
    }
    if (nested) {  // the list lies in an item that is prefetched
        // Do not ask HasPendingProviderUpdates here: it returns true until the first layout, and a
        // nested list is prefetched before that.
        if (!list->GetProviderUpdateManager()->HasPendingUpdates()) {
            layout->GatherInitialPrefetchPositions(list->GetProvider()->GetItemCount(), this);
        }
    } else if (!list->HasPendingProviderUpdates()) {
        layout->GatherAdjacentPrefetchPositions(lastDx_, lastDy_, list->GetState(), this);
    }
    // The puddle needs room for all items that are prefetched at once.
    if (const int count = static_cast<int>(positions_.size());
        count > layout->GetPrefetchPeakCount()) {
        // Reached only if the count exceeds the present peak, so the cache policy is not updated
        // after every collection.
        layout->SetPrefetchPeak(count, nested);
        list->GetCachePolicy()->UpdateCachedPuddle();
    }
}

void UILayoutPrefetchRegistryImpl::AddPosition(int layoutPosition, int pixelDistance) {
    if (layoutPosition < 0) {
        LogError("UILayoutPrefetchRegistryImpl::AddPosition fail. layoutPosition < 0.");
    } else if (pixelDistance < 0) {
        LogError("UILayoutPrefetchRegistryImpl::AddPosition fail. pixelDistance < 0.");
    } else {
        // Zero is valid for both values. A position that is added twice gets two entries, and both
        // count towards the peak.
        positions_.push_back({layoutPosition, pixelDistance});
    }
}

bool UILayoutPrefetchRegistryImpl::LastPrefetchIncludedPosition(int position) const {
    return std::ranges::find(positions_, position, &Entry::position) != positions_.end();
}

}  // namespace KIVO::QOR
