#pragma once

#include <memory>

#include "qor/list/animation/item_owner_info.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// Is told what a layout pass has done to each item. Either record may be null where the item was
/// not seen.
class UIProcessCallback {
public:
    using Info = std::shared_ptr<ItemOwnerInfo>;

    virtual ~UIProcessCallback() = default;

    virtual void ProcessDisappeared(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    virtual void ProcessAppeared(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    virtual void ProcessPersistent(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    /// The item was laid out, but could be seen neither before nor after.
    virtual void UnUsed(UIComponentOwner* owner) = 0;
};

/// Has a list animate its items, and recycle the unused ones.
class UIProcessCallbackImplement : public UIProcessCallback {
public:
    explicit UIProcessCallbackImplement(UIListComponent& list) : list_(list) {}

    void ProcessDisappeared(UIComponentOwner* owner, Info preInfo, Info postInfo) override;
    void ProcessAppeared(UIComponentOwner* owner, Info preInfo, Info postInfo) override;
    void ProcessPersistent(UIComponentOwner* owner, Info preInfo, Info postInfo) override;
    void UnUsed(UIComponentOwner* owner) override;

private:
    UIListComponent& list_;
};

}  // namespace KIVO::QOR
