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

/// Records where the items of a list are before and after a layout pass, and concludes from that
/// how each is to be animated.
///
/// During the pass, the list and its layout manager call the Add functions. At the end,
/// ProcessCallback passes each item to a UIProcessCallback, which starts the animation.
///
/// All functions ignore a null owner. An owner may be destroyed at any time.
class UIViewInfoManager {
public:
    using Info = std::shared_ptr<ItemOwnerInfo>;

    // In these names, "PreLayout" means before the pass, and "PostLayout" after it. Only
    // "AppearedInPreLayout" refers to the pre-layout.

    /// Records an item that was shown before the pass.
    void AddToPreLayout(UIComponentOwner* owner, Info info);
    /// Records an item that was not shown before the pass, but placed by the pre-layout. `info` is
    /// the rectangle from which it comes.
    void AddToAppearedInPreLayoutOwners(UIComponentOwner* owner, Info info);
    /// Records an item that is shown after the pass.
    void AddToPostLayout(UIComponentOwner* owner, Info info);
    /// Marks an item that has been removed, or that the layout manager has placed only to show
    /// where it goes.
    void AddToDisappearedInLayout(UIComponentOwner* owner);
    void RemoveFromDisappearedInLayout(UIComponentOwner* owner);
    void OnViewUnbound(UIComponentOwner* owner) { RemoveFromDisappearedInLayout(owner); }

    bool IsDisappearing(UIComponentOwner* owner) const;
    bool IsInPreLayout(UIComponentOwner* owner) const;

    /// Makes the owner count as not shown before the pass. Returns the rectangle that it had then,
    /// or null if there is none. ProcessCallback still passes on that rectangle.
    Info PopFromPreLayout(UIComponentOwner* owner);
    /// Makes the owner count as not shown after the pass. Returns the rectangle that it has then,
    /// or null if there is none. ProcessCallback skips an owner that counts as never shown.
    Info PopFromPostLayout(UIComponentOwner* owner);

    /// Records the owner that a changed item had before the pass. The key is the id or the position
    /// of the item.
    void AddToOldChangeComponentOwner(int64_t key, UIComponentOwner* owner);
    /// Returns the owner with this key, or null.
    UIComponentOwner* GetFromOldChangeOwners(int64_t key) const;

    /// Called when an owner must not be animated, for example because it is recycled. Removes its
    /// record, and also removes it as the old owner of a changed item.
    void RemoveComponentOwner(UIComponentOwner* owner);
    void Clear();

    /// Calls `callback` once for each owner, in the order in which they were recorded first.
    /// Removes each record before its call. Keeps the old owners of changed items.
    void ProcessCallback(const std::shared_ptr<UIProcessCallback>& callback);

private:
    /// The functions that have recorded an owner.
    enum InfoFlag : uint32_t {
        INFO_FLAG_DISAPPEARED = 1,  // AddToDisappearedInLayout
        INFO_FLAG_APPEAR = 2,       // AddToAppearedInPreLayoutOwners
        INFO_FLAG_PRE = 4,          // AddToPreLayout
        INFO_FLAG_POST = 8,         // AddToPostLayout
        INFO_FLAG_APPEAR_AND_DISAPPEAR = INFO_FLAG_APPEAR | INFO_FLAG_DISAPPEARED,
        INFO_FLAG_PRE_AND_POST = INFO_FLAG_PRE | INFO_FLAG_POST,
        INFO_FLAG_APPEAR_PRE_AND_POST = INFO_FLAG_APPEAR | INFO_FLAG_PRE_AND_POST,
    };

    struct UIInfoRecord {
        bool Has(uint32_t all) const { return (flags & all) == all; }

        SharedDataPointer<UIComponentOwner> owner;  // null if destroyed: its address may be reused
        uint64_t serial = 0;                        // number of the record, from 0
        uint32_t flags = 0;
        Info preInfo;
        Info postInfo;
    };

    /// Despite its name, returns the record of the owner, and creates one only if there is none.
    /// Returns null if `owner` is null.
    UIInfoRecord* CreateOneInfoRecord(UIComponentOwner* owner);
    bool HasFlag(UIComponentOwner* owner, InfoFlag flag) const;
    Info PopFromLayoutStep(UIComponentOwner* owner, InfoFlag flag);
    /// Concludes from the flags what happens to the item, and calls the function for that. Has is
    /// also true for records with further flags, so the combinations are checked first.
    static void Process(const UIInfoRecord& record, UIProcessCallback& callback);

    std::unordered_map<const UIComponentOwner*, UIInfoRecord> records_;
    uint64_t nextSerial_ = 0;
    std::map<int64_t, SharedDataPointer<UIComponentOwner>> oldChangeOwners_;
};

}  // namespace KIVO::QOR
