#include "qor/list/animation/ui_view_info_manager.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/logger.h"
#include "qor/list/animation/ui_process_callback.h"
#include "qor/list/recycle/ui_component_owner.h"

namespace KIVO::QOR {

UIViewInfoManager::UIInfoRecord* UIViewInfoManager::CreateOneInfoRecord(UIComponentOwner* owner) {
    LogInfo("UIListComponent:UIViewInfoManager:%s,owner:%p", __func__, owner);
    if (owner == nullptr) {
        return nullptr;
    }
    UIInfoRecord& record = records_[owner];
    if (!record.owner) {  // it is new, or of a destroyed owner that had the same address
        record = UIInfoRecord();
        record.owner = owner;
        record.serial = nextSerial_++;
    }
    return &record;
}

bool UIViewInfoManager::HasFlag(UIComponentOwner* owner, InfoFlag flag) const {
    const auto found = records_.find(owner);
    return found != records_.end() && found->second.owner && found->second.Has(flag);
}

// CreateOneInfoRecord returns the record that the owner has already, or else creates one.

void UIViewInfoManager::AddToPreLayout(UIComponentOwner* owner, Info info) {
    if (UIInfoRecord* record = CreateOneInfoRecord(owner)) {
        record->flags |= INFO_FLAG_PRE;
        record->preInfo = std::move(info);
    }
}

void UIViewInfoManager::AddToAppearedInPreLayoutOwners(UIComponentOwner* owner, Info info) {
    if (UIInfoRecord* record = CreateOneInfoRecord(owner)) {
        record->flags |= INFO_FLAG_APPEAR;
        record->preInfo = std::move(info);
    }
}

void UIViewInfoManager::AddToPostLayout(UIComponentOwner* owner, Info info) {
    if (UIInfoRecord* record = CreateOneInfoRecord(owner)) {
        record->flags |= INFO_FLAG_POST;
        record->postInfo = std::move(info);
    }
}

void UIViewInfoManager::AddToDisappearedInLayout(UIComponentOwner* owner) {
    if (UIInfoRecord* record = CreateOneInfoRecord(owner)) {
        record->flags |= INFO_FLAG_DISAPPEARED;
    }
}

void UIViewInfoManager::RemoveFromDisappearedInLayout(UIComponentOwner* owner) {
    if (IsDisappearing(owner)) {
        records_.at(owner).flags &= ~INFO_FLAG_DISAPPEARED;
    }
}

bool UIViewInfoManager::IsDisappearing(UIComponentOwner* owner) const {
    return HasFlag(owner, INFO_FLAG_DISAPPEARED);
}

bool UIViewInfoManager::IsInPreLayout(UIComponentOwner* owner) const {
    return HasFlag(owner, INFO_FLAG_PRE);
}

UIViewInfoManager::Info UIViewInfoManager::PopFromPreLayout(UIComponentOwner* owner) {
    return PopFromLayoutStep(owner, INFO_FLAG_PRE);
}

UIViewInfoManager::Info UIViewInfoManager::PopFromPostLayout(UIComponentOwner* owner) {
    return PopFromLayoutStep(owner, INFO_FLAG_POST);
}

UIViewInfoManager::Info UIViewInfoManager::PopFromLayoutStep(UIComponentOwner* owner,
                                                             InfoFlag flag) {
    if (!HasFlag(owner, flag)) {
        return nullptr;
    }
    UIInfoRecord& record = records_.at(owner);
    Info info = flag == INFO_FLAG_PRE ? record.preInfo : record.postInfo;
    record.flags &= ~flag;
    if ((record.flags & INFO_FLAG_PRE_AND_POST) == 0) {
        records_.erase(owner);
    }
    return info;
}

void UIViewInfoManager::AddToOldChangeComponentOwner(int64_t key, UIComponentOwner* owner) {
    if (owner != nullptr) {
        oldChangeOwners_[key] = owner;
    }
}

UIComponentOwner* UIViewInfoManager::GetFromOldChangeOwners(int64_t key) const {
    const auto found = oldChangeOwners_.find(key);
    return found != oldChangeOwners_.end() ? found->second.Get() : nullptr;
}

void UIViewInfoManager::RemoveComponentOwner(UIComponentOwner* owner) {
    // If the owner is recorded under several keys, only the greatest is removed. Callers may rely
    // on that.
    const auto last = std::find_if(oldChangeOwners_.rbegin(), oldChangeOwners_.rend(),
                                   [owner](const auto& entry) { return entry.second == owner; });
    if (last != oldChangeOwners_.rend()) {
        oldChangeOwners_.erase(std::prev(last.base()));
    }
    records_.erase(owner);
}

void UIViewInfoManager::Clear() {
    records_.clear();
    oldChangeOwners_.clear();
}

void UIViewInfoManager::ProcessCallback(const std::shared_ptr<UIProcessCallback>& callback) {
    if (callback == nullptr) {
        return;
    }
    // Sort the owners by the order in which they were recorded first.
    std::vector<std::pair<uint64_t, const UIComponentOwner*>> order;
    order.reserve(records_.size());
    for (const auto& [owner, record] : records_) {
        order.emplace_back(record.serial, owner);
    }
    std::ranges::sort(order);

    for (const auto& [serial, owner] : order) {
        // An earlier call may have recycled or destroyed this owner.
        const auto entry = records_.extract(owner);
        if (!entry.empty() && entry.mapped().owner) {
            Process(entry.mapped(), *callback);
        }
    }
    records_.clear();  // drops what the calls have recorded
}

void UIViewInfoManager::Process(const UIInfoRecord& record, UIProcessCallback& callback) {
    UIComponentOwner* owner = record.owner.Get();
    LogInfo("UIListComponent:%s componentOwner:%p, ", "ProcessCallback", owner);
    // Returns whether the record has all these flags, and logs their name if so.
    const auto checkAndLog = [&record](InfoFlag flags, const char* name) {
        if (record.Has(flags)) {
            LogInfo("UIListComponent:%s %s", "ProcessCallback", name);
        }
        return record.Has(flags);
    };

    if (checkAndLog(INFO_FLAG_APPEAR_AND_DISAPPEAR, "INFO_FLAG_APPEAR_AND_DISAPPEAR")) {
        callback.UnUsed(owner);
    } else if (checkAndLog(INFO_FLAG_DISAPPEARED, "INFO_FLAG_DISAPPEARED")) {
        if (record.preInfo == nullptr) {
            callback.UnUsed(owner);
        } else {
            callback.ProcessDisappeared(owner, record.preInfo, record.postInfo);
        }
    } else if (checkAndLog(INFO_FLAG_APPEAR_PRE_AND_POST, "INFO_FLAG_APPEAR_PRE_AND_POST")) {
        callback.ProcessAppeared(owner, record.preInfo, record.postInfo);
    } else if (checkAndLog(INFO_FLAG_PRE_AND_POST, "INFO_FLAG_PRE_AND_POST")) {
        callback.ProcessPersistent(owner, record.preInfo, record.postInfo);
    } else if (checkAndLog(INFO_FLAG_PRE, "INFO_FLAG_PRE")) {
        callback.ProcessDisappeared(owner, record.preInfo, /*postInfo=*/nullptr);
    } else if (checkAndLog(INFO_FLAG_POST, "INFO_FLAG_POST")) {
        callback.ProcessAppeared(owner, record.preInfo, record.postInfo);
    } else {
        // There is nothing to animate: the item was in view neither before nor after the pass. This
        // call only logs the flag.
        checkAndLog(INFO_FLAG_APPEAR, "INFO_FLAG_APPEAR");
    }
}

}  // namespace KIVO::QOR
