/*
 * Installs the layout's own manager on construction, and hands the host's objects to it only while
 * it is still the installed one.
 */
#include "qor/layout/ui_flex_layout.h"

namespace KIVO::QOR {

UIFlexLayout::UIFlexLayout() {
    SetClassName("UIFlexLayout");
    UIComponentContainer::SetLayoutManager(&manager_);
}

UIFlexLayoutManager* UIFlexLayout::GetFlexLayoutManager() const {
    UILayoutManager* manager = GetLayoutManager();
    // The equal address proves the type, so a static cast is enough; even another
    // UIFlexLayoutManager gives null.
    return manager == &manager_ ? static_cast<UIFlexLayoutManager*>(manager) : nullptr;
}

void UIFlexLayout::SetFlexContainer(JNIEnv* env, jobject componentContainer,
                                    jobject flexContainer) {
    if (UIFlexLayoutManager* manager = GetFlexLayoutManager()) {
        manager->SetFlexContainer(env, componentContainer, flexContainer);
    }
}

}  // namespace KIVO::QOR
