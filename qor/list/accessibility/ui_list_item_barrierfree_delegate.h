#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/accessibility/barrierfree_delegate.h"

namespace KIVO::QOR {

class UIListComponent;
class UIListContainerBarrierfreeDelegate;

/// An accessibility delegate for the items of a list. It adds the row and the column of the item,
/// and passes each call on to the *original delegate*, which the item had before. If the item had
/// none, the calls go to the item itself.
class UIListItemBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit UIListItemBarrierfreeDelegate(UIListContainerBarrierfreeDelegate* container);

    /// Stores the present delegate of the item, if it has one. Call this before you set this
    /// delegate on the item.
    void SaveOriginalDelegate(UIComponent* item);

    /// Returns the original delegate, or null if none was saved.
    std::shared_ptr<BarrierfreeDelegate> GetBarrierfreeDelegateFromMap(UIComponent* item) const;
    /// Returns the original delegate, or null if none was saved, and forgets it.
    std::shared_ptr<BarrierfreeDelegate> GetAndRemoveOriginalDelegateForItem(UIComponent* item);

    void SendBarrierfreeEvent(UIComponent& item, std::unique_ptr<BarrierfreeEvent>& event) override;
    void InitBarrierfreeEvent(UIComponent& item, BarrierfreeEvent& event) override;
    bool DispatchBarrierfreeEvent(UIComponent& item, BarrierfreeEvent& event) override;
    std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(UIComponent& item) override;

    // While the list has reports of its provider to apply, the row and the column are not known.
    // These two functions then ask only the item itself, not even its original delegate.

    /// Adds the row and the column, and asks the original delegate. Does nothing if the list has
    /// been destroyed.
    void InitBarrierfreeNodeInfo(UIComponent& item, BarrierfreeNodeInfo& info) override;
    /// Asks the original delegate, and then the layout manager if that has not performed the
    /// action. Returns false if the list has been destroyed or has no layout manager.
    bool PerformBarrierfreeAction(UIComponent& item, BarrierfreeAction& action) override;

private:
    UIListComponent* GetListComponent() const;
    /// Returns the original delegate, or else a new one of the base class, which asks the item.
    std::shared_ptr<BarrierfreeDelegate> GetOriginal(UIComponent& item) const;

    SharedDataPointer<UIListContainerBarrierfreeDelegate> container_;
    // The keys are the unique ids of the items, because the address of a destroyed item may be used
    // again.
    std::map<uint64_t, std::shared_ptr<BarrierfreeDelegate>> originals_;
};

}  // namespace KIVO::QOR
