#include "qor/jni/widget/data/ui_base_item_provider_proxy.h"

#include <algorithm>

namespace KIVO::QOR {

UIBaseItemProviderProxy::UIBaseItemProviderProxy(JNIEnv* env, jobject hostProvider)
    : UIProviderProxy(env, ToHandle<UIBaseItemProvider>(this), hostProvider) {}

size_t UIBaseItemProviderProxy::GetCount() const {
    return std::max(0, CallHost<int>(count_));
}

size_t UIBaseItemProviderProxy::GetItemId(size_t position) const {
    return CallHost<size_t>(itemId_, position);
}

bool UIBaseItemProviderProxy::IsSnapInCentralScrollMode(size_t position) const {
    return CallHost<bool>(snaps_, position);
}

bool UIBaseItemProviderProxy::IsScaleInCentralScrollMode(size_t position) const {
    return CallHost<bool>(scales_, position);
}

bool UIBaseItemProviderProxy::IsAlphaVariesInCentralScrollMode(size_t position) const {
    return CallHost<bool>(alphaVaries_, position);
}

void UIBaseItemProviderProxy::Filter(const std::u16string& text) {
    PostFilter(text);
}

void UIBaseItemProviderProxy::RegisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
    subscriptions_.Subscribe(observer);
}

void UIBaseItemProviderProxy::UnregisterDataSetObserverPrivate(const UIDataSetObserver& observer) {
    subscriptions_.Unsubscribe(observer);
}

void UIBaseItemProviderProxy::OnItemMoved(size_t from, size_t to) {
    CallHost(itemMoved_, from, to);
}

}  // namespace KIVO::QOR
