#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/widget/data/ui_list_container.h"

namespace KIVO::QOR {

/// The engine's side of a host list. The host list supplies the components of the items, and owns
/// them.
class UIListContainerProxy : public UIListContainer, private HostProxy {
    QOR_TYPE(UIListContainerProxy, UIListContainer)

public:
    UIListContainerProxy(JNIEnv* env, jobject hostList);
    ~UIListContainerProxy() override;

protected:
    UIComponent* TakeComponent(size_t position) override;
    UIComponent* TakeChangedComponent(size_t position, UIComponent* old) override;
    void ReleaseComponent(size_t position, UIComponent* component) override;

private:
    JniJavaCaller take_;
    JniJavaCaller takeChanged_;
    JniJavaCaller release_;
};

}  // namespace KIVO::QOR
