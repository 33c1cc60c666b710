#include "qor/jni/widget/data/ui_list_container_proxy.h"

#include "qor/jni/widget/host_component.h"

namespace KIVO::QOR {

UIListContainerProxy::UIListContainerProxy(JNIEnv* env, jobject hostList)
    : HostProxy(ToHandle<UIComponent>(this), HostCall::RELEASE_FOUND_OBJECTS),
      take_(env, hostList, "takeComponent", "(I)Lkivo/qor/components/Component;"),
      takeChanged_(env, hostList, "takeChangedComponent", "(IJ)Lkivo/qor/components/Component;"),
      release_(env, hostList, "releaseComponent", "(IJ)V") {}

UIListContainerProxy::~UIListContainerProxy() {
    // Gives the items back to the host. The destructor of the base class would be too late: it no
    // longer calls this class's ReleaseComponent.
    SetProvider(nullptr);
}

UIComponent* UIListContainerProxy::TakeComponent(size_t position) {
    return ReadFromHost(ReadComponent, take_, position);
}

UIComponent* UIListContainerProxy::TakeChangedComponent(size_t position, UIComponent* old) {
    return ReadFromHost(ReadComponent, takeChanged_, position, ToHandle(old));
}

void UIListContainerProxy::ReleaseComponent(size_t position, UIComponent* component) {
    if (component != nullptr) {
        UIListContainer::ReleaseComponent(position, component);
        CallHost(release_, position, ToHandle(component));
    }
}

}  // namespace KIVO::QOR
