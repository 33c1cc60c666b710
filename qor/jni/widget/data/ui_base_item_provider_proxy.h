#pragma once

#include <jni.h>

#include "qor/jni/widget/data/ui_provider_proxy.h"
#include "qor/widget/data/ui_base_item_provider.h"

namespace KIVO::QOR {

/// The engine's side of a host item provider. The host keeps the observers. GetItem and
/// GetComponent return null, because a UIListContainerProxy gets its components from the host's
/// list instead.
class UIBaseItemProviderProxy : public UIBaseItemProvider, public UIProviderProxy {
public:
    UIBaseItemProviderProxy(JNIEnv* env, jobject hostProvider);

    /// Returns 0 if the host's count is negative, or if the call fails.
    size_t GetCount() const override;
    void* GetItem(size_t /*position*/) const override { return nullptr; }
    size_t GetItemId(size_t position) const override;
    UIComponent* GetComponent(size_t, UIComponent*, UIComponentContainer*) override {
        return nullptr;
    }
    bool IsSnapInCentralScrollMode(size_t position) const override;
    bool IsScaleInCentralScrollMode(size_t position) const override;
    bool IsAlphaVariesInCentralScrollMode(size_t position) const override;
    void Filter(const std::u16string& text) override;
    void RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) override;
    void UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) override;
    void OnItemMoved(size_t from, size_t to) override;
};

}  // namespace KIVO::QOR
