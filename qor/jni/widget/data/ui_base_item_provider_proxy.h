#pragma once

#include <jni.h>

#include "qor/jni/widget/data/ui_provider_proxy.h"
#include "qor/widget/data/ui_base_item_provider.h"

namespace KIVO::QOR {

/// The provider behind a host item provider. Its observers are kept by the host, and its components
/// come from the host's list.
class UIBaseItemProviderProxy : public UIBaseItemProvider, public UIProviderProxy {
public:
    UIBaseItemProviderProxy(JNIEnv* env, jobject hostProvider);

    /// 0 for a negative count, and when the host cannot be asked.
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
