#pragma once

#include <memory>

#include "qor/list/animation/item_owner_info.h"

namespace KIVO::QOR {

class UIComponentOwner;
class UIListComponent;

/// Gets the results of UIViewInfoManager::ProcessCallback: what a layout pass has done to each
/// item. `preInfo` is the rectangle of the item before the pass, and `postInfo` the one after it.
/// Either is null if there is none.
class UIProcessCallback {
public:
    using Info = std::shared_ptr<ItemOwnerInfo>;

    virtual ~UIProcessCallback() = default;

    virtual void ProcessDisappeared(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    virtual void ProcessAppeared(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    virtual void ProcessPersistent(UIComponentOwner* owner, Info preInfo, Info postInfo) = 0;
    /// Called for an item that was laid out, but was in view neither before nor after the pass.
    virtual void UnUsed(UIComponentOwner* owner) = 0;
};

/// Has the list animate the items, and recycle the unused ones.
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
