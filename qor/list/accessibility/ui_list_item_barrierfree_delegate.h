#pragma once

#include <cstdint>
#include <map>
#include <memory>

#include "base/shared_data_pointer.h"
#include "qor/accessibility/barrierfree_delegate.h"

namespace KIVO::QOR {

class UIListComponent;
class UIListContainerBarrierfreeDelegate;

/// Speaks for the items of a list: adds their row and column, and passes all else on to the
/// delegate that an item had before, or else to the item.
class UIListItemBarrierfreeDelegate : public BarrierfreeDelegate {
public:
    explicit UIListItemBarrierfreeDelegate(UIListContainerBarrierfreeDelegate* container);

    /// Before this delegate takes the place of the item's: keeps that one, if there is any.
    void SaveOriginalDelegate(UIComponent* item);
    // Both getters return null when none was kept.
    std::shared_ptr<BarrierfreeDelegate> GetBarrierfreeDelegateFromMap(UIComponent* item) const;
    std::shared_ptr<BarrierfreeDelegate> GetAndRemoveOriginalDelegateForItem(UIComponent* item);

    void SendBarrierfreeEvent(UIComponent& item, std::unique_ptr<BarrierfreeEvent>& event) override;
    void InitBarrierfreeEvent(UIComponent& item, BarrierfreeEvent& event) override;
    bool DispatchBarrierfreeEvent(UIComponent& item, BarrierfreeEvent& event) override;
    std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(UIComponent& item) override;
    // Both functions below do nothing once the list is gone. While the list has yet to apply
    // reports of its provider, they only ask the item.
    void InitBarrierfreeNodeInfo(UIComponent& item, BarrierfreeNodeInfo& info) override;
    bool PerformBarrierfreeAction(UIComponent& item, BarrierfreeAction& action) override;

private:
    UIListComponent* GetListComponent() const;
    /// The delegate that was kept, or else a plain one, which asks the item.
    std::shared_ptr<BarrierfreeDelegate> GetOriginal(UIComponent& item) const;

    SharedDataPointer<UIListContainerBarrierfreeDelegate> container_;
    // By the item's unique id: a later component may get the address of one that is gone.
    std::map<uint64_t, std::shared_ptr<BarrierfreeDelegate>> originals_;
};

}  // namespace KIVO::QOR
