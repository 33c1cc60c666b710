/*
 * Keeps links to idle owners in one vector per view type, next to running averages of the times
 * for creating and binding one. PutCachedView appends at the end and GetCachedView searches from
 * there, so the last usable owner in is the first one out. GetDripDataOfType creates the data of a
 * view type on demand, and Clear empties only the vectors in it. OnProviderChanged uses the attach
 * count to decide whether the old owners must go.
 */
#include "qor/list/recycle/ui_list_component_pool.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {

namespace {

constexpr float SAMPLE_WEIGHT = 0.25f;

/// An average of 0 means that nothing has been measured yet.
bool EndsInTime(int64_t averageNs, int64_t nowNs, int64_t deadlineNs) {
    // The work must end strictly before the deadline: at 1000 with an average of 1250, a deadline
    // of 2250 is refused and 2251 is accepted.
    return averageNs == 0 || nowNs + averageNs < deadlineNs;
}

}  // namespace

// Owners. -----------------------------------------------------------------------------------------

bool UIListComponentPool::PutCachedView(UIComponentOwner& owner) {
    DripData& data = *GetDripDataOfType(owner.GetItemViewType());
    if (std::ssize(data.owners) >= data.maximum) {
        return false;
    }
    if (std::find(data.owners.begin(), data.owners.end(), &owner) != data.owners.end()) {
        LogInfo("UIListComponentPool::PutCachedView this dirp item already exists!");
        return true;
    }
    // Comes after both checks, so a refused owner keeps its item. Reset leaves the view type
    // alone, so the owner still matches the vector that it goes into.
    owner.Reset();
    data.owners.emplace_back(&owner);
    return true;
}

UIComponentOwner* UIListComponentPool::GetCachedView(int viewType) {
    // Uses find, so that asking for an unknown view type adds no entry to the map.
    const auto found = dataByViewType_.find(viewType);
    if (found == dataByViewType_.end()) {
        return nullptr;
    }
    auto& owners = found->second->owners;
    for (auto entry = owners.end(); entry != owners.begin();) {
        UIComponentOwner* const owner = (--entry)->Get();
        // Skip an owner whose component is in another container than the owner's list.
        if (owner != nullptr && !owner->IsBoundToListContainer()) {
            owners.erase(entry);
            return owner;
        }
    }
    return nullptr;
}

int UIListComponentPool::GetCachedViewCount(int viewType) {
    return static_cast<int>(GetDripDataOfType(viewType)->owners.size());
}

int UIListComponentPool::Size() const {
    size_t size = 0;
    for (const auto& [viewType, data] : dataByViewType_) {
        size += data->owners.size();
    }
    LogInfo("UIListComponentPool::Size num:%d", static_cast<int>(size));
    return static_cast<int>(size);
}

void UIListComponentPool::SetMaxCachedSize(int viewType, int max) {
    DripData& data = *GetDripDataOfType(viewType);
    // Clamped before the next line, where a negative maximum would turn into a huge size_t. Taking
    // the smaller size there keeps resize from padding the vector with null links: of 4 owners, a
    // maximum of 2 keeps the 2 oldest, and one of 9 keeps all 4.
    data.maximum = std::max(max, 0);
    data.owners.resize(std::min<size_t>(data.owners.size(), data.maximum));
}

void UIListComponentPool::Clear() {
    for (const auto& [viewType, data] : dataByViewType_) {
        data->owners.clear();
    }
    ReleaseAllComponentOwner();
}

std::shared_ptr<UIListComponentPool::DripData> UIListComponentPool::GetDripDataOfType(
    int viewType) {
    // Must be a reference, so that the assignment below fills the slot in the map. The map shares
    // ownership, so callers can use references into the data after the returned pointer is gone.
    std::shared_ptr<DripData>& data = dataByViewType_[viewType];
    if (data == nullptr) {
        data = std::make_shared<DripData>();
    }
    return data;
}

void UIListComponentPool::OnProviderChanged(UIProvider* oldProvider, UIProvider* newProvider,
                                            bool compatibleWithPrevious) {
    if (oldProvider != nullptr) {
        Unbound();
    }
    // Read after this list's old provider is uncounted and before its new one is counted, so that
    // it covers only the other lists. For a single list, the count falls from 1 to 0 above and
    // returns to 1 below.
    const bool usedByOtherLists = attachCount_ != 0;
    if (newProvider != nullptr) {
        Bound();
    }
    if (!usedByOtherLists && !compatibleWithPrevious) {
        Clear();
    }
}

// Times. ------------------------------------------------------------------------------------------

int64_t UIListComponentPool::CalcWeightAverageInternal(int64_t average, int64_t sample) {
    if (average == 0) {
        return sample;
    }
    // An average of 1000 and a sample of 2000 give 750 + 500 = 1250. The cast drops any fraction.
    return static_cast<int64_t>(static_cast<float>(average) * (1 - SAMPLE_WEIGHT) +
                                static_cast<float>(sample) * SAMPLE_WEIGHT);
}

void UIListComponentPool::CalcWeightAverageAboutCreateTime(int viewType, int64_t ns) {
    int64_t& average = GetDripDataOfType(viewType)->createAverageNs;
    average = CalcWeightAverageInternal(average, ns);
}

void UIListComponentPool::CalcWeightAverageAboutBindTime(int viewType, int64_t ns) {
    int64_t& average = GetDripDataOfType(viewType)->bindAverageNs;
    average = CalcWeightAverageInternal(average, ns);
}

bool UIListComponentPool::WillCreateComponentOwnerInTime(int viewType, int64_t approxCurrentNs,
                                                         int64_t deadlineNs) {
    const bool inTime =
        EndsInTime(GetDripDataOfType(viewType)->createAverageNs, approxCurrentNs, deadlineNs);
    LogInfo(
        "UIListComponentPool::WillCreateComponentOwnerInTime result:%d approxCurrentNs:%ld "
        "deadlineNs:%ld",
        inTime, approxCurrentNs, deadlineNs);
    return inTime;
}

bool UIListComponentPool::WillBindComponentOwnerIntime(int viewType, int64_t approxCurrentNs,
                                                       int64_t deadlineNs) {
    return EndsInTime(GetDripDataOfType(viewType)->bindAverageNs, approxCurrentNs, deadlineNs);
}

}  // namespace KIVO::QOR
