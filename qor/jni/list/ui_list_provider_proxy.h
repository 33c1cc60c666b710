#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/data/ui_provider.h"

namespace KIVO::QOR {

/// The engine's side of a host Provider. Without the host object it has no items.
class UIListProviderProxy final : public UIProvider, private HostProxy {
public:
    UIListProviderProxy(JNIEnv* env, jobject hostProvider);
    ~UIListProviderProxy() override;

    int GetItemCount() override;
    int GetItemViewType(int position) override;
    int64_t GetItemId(int position) override;

    UIComponentOwner* OnCreateComponentOwner(UIComponentContainer& parent, int viewType) override;
    void OnBindComponentOwner(UIComponentOwner& owner, int position) override;
    void OnBindComponentOwner(UIComponentOwner& owner, int position,
                              const std::vector<int64_t>& payloads) override;

    void OnComponentOwnerToCachePool(UIComponentOwner& owner) override;
    void HoldComponentOwner(UIComponentOwner& owner) override;
    void ReleaseComponentOwner(UIComponentOwner& owner) override;
    void ReleaseAllComponentOwner() override;
    void OnViewBoundToWindow(UIComponentOwner& owner) override;
    void OnViewUnboundFromWindow(UIComponentOwner& owner) override;
    void OnBoundToListContainer(UIComponentContainer& list) override;
    void OnUnboundFromListContainer(UIComponentContainer& list) override;

private:
    /// Calls a method that takes only an owner or a list, whose handle is `ownerOrList`.
    void NotifyHost(const char* hook, jmethodID method, jlong ownerOrList) const;

    jmethodID count_, viewType_, id_;
    jmethodID create_, bind_, bindWithPayloads_;
    jmethodID toPool_, hold_, release_, releaseAll_;
    jmethodID boundToWindow_, unboundFromWindow_, boundToList_, unboundFromList_;
};

}  // namespace KIVO::QOR
