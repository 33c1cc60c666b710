#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <unordered_map>

#include "base/shared_data_pointer.h"
#include "qor/list/animation/item_owner_info.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIProcessCallback;

/// Where the items of a list were seen before and after one layout pass, from which it follows how
/// each is animated. A null owner is ignored everywhere, and an owner may end at any time.
class UIViewInfoManager {
public:
    using Info = std::shared_ptr<ItemOwnerInfo>;

    /// The item was shown before the pass.
    void AddToPreLayout(UIComponentOwner* owner, Info info);
    /// It was not, but the pre-layout has found where it would have been.
    void AddToAppearedInPreLayoutOwners(UIComponentOwner* owner, Info info);
    void AddToPostLayout(UIComponentOwner* owner, Info info);
    /// The layout manager has laid it out only to show where it goes.
    void AddToDisappearedInLayout(UIComponentOwner* owner);
    void RemoveFromDisappearedInLayout(UIComponentOwner* owner);
    void OnViewUnbound(UIComponentOwner* owner) { RemoveFromDisappearedInLayout(owner); }

    bool IsDisappearing(UIComponentOwner* owner) const;
    bool IsInPreLayout(UIComponentOwner* owner) const;

    /// Take back what AddToPreLayout or AddToPostLayout was given; null when there is nothing. An
    /// owner that is left with neither is not processed.
    Info PopFromPreLayout(UIComponentOwner* owner);
    Info PopFromPostLayout(UIComponentOwner* owner);

    /// The owner that a changed item had before the pass, by the item's id or position.
    void AddToOldChangeComponentOwner(int64_t key, UIComponentOwner* owner);
    /// Null when there is none.
    UIComponentOwner* GetFromOldChangeOwners(int64_t key) const;

    /// Forgets an owner that is recycled or ignored.
    void RemoveComponentOwner(UIComponentOwner* owner);
    void Clear();

    /// Tells the callback of each owner once, in the order in which they were first seen. Each is
    /// forgotten before its turn; the old owners of changed items stay.
    void ProcessCallback(const std::shared_ptr<UIProcessCallback>& callback);

private:
    enum InfoFlag : uint32_t {
        INFO_FLAG_DISAPPEARED = 1,
        INFO_FLAG_APPEAR = 2,
        INFO_FLAG_PRE = 4,
        INFO_FLAG_POST = 8,
        INFO_FLAG_APPEAR_AND_DISAPPEAR = INFO_FLAG_APPEAR | INFO_FLAG_DISAPPEARED,
        INFO_FLAG_PRE_AND_POST = INFO_FLAG_PRE | INFO_FLAG_POST,
        INFO_FLAG_APPEAR_PRE_AND_POST = INFO_FLAG_APPEAR | INFO_FLAG_PRE_AND_POST,
    };

    struct UIInfoRecord {
        bool Has(uint32_t all) const { return (flags & all) == all; }

        SharedDataPointer<UIComponentOwner> owner;  // null when another now has its address
        uint64_t serial = 0;
        uint32_t flags = 0;
        Info preInfo;
        Info postInfo;
    };

    /// Despite its name, returns the record that the owner has, and creates one only if there is
    /// none. Null for no owner.
    UIInfoRecord* CreateOneInfoRecord(UIComponentOwner* owner);
    bool HasFlag(UIComponentOwner* owner, InfoFlag flag) const;
    Info PopFromLayoutStep(UIComponentOwner* owner, InfoFlag flag);
    static void Process(const UIInfoRecord& record, UIProcessCallback& callback);

    std::unordered_map<const UIComponentOwner*, UIInfoRecord> records_;
    uint64_t nextSerial_ = 0;
    std::map<int64_t, SharedDataPointer<UIComponentOwner>> oldChangeOwners_;
};

}  // namespace KIVO::QOR
