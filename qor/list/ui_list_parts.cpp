#include "qor/list/ui_list_parts.h"

#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/animation/ui_view_info_manager.h"
#include "qor/list/data/ui_list_container_provider_data_observer.h"
#include "qor/list/data/ui_provider.h"
#include "qor/list/data/ui_provider_update_manager.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_cache_policy.h"
#include "qor/list/recycle/ui_child_manager.h"
#include "qor/list/ui_list_component.h"
#include "qor/list/ui_state.h"

namespace KIVO::QOR {

UIListParts::UIListParts(UIListComponent& list)
    : state(std::make_shared<UIState>()),
      children(std::make_shared<UIChildManager>()),
      cachePolicy(std::make_shared<UICachePolicy>(list)),
      updates(std::make_shared<UIProviderUpdateManager>()),
      dataObserver(std::make_shared<UIListContainerProviderDataObserver>(&list)),
      records(std::make_shared<UIViewInfoManager>()) {}

bool UIListParts::HasStableIds() const {
    return provider && provider->HasUniqueIdentifier();
}

UIComponentOwner* UIListParts::GetShownOwner(int index) const {
    return UIListComponent::GetChildComponentOwnerIn(children->GetShownChildOfIndex(index));
}

}  // namespace KIVO::QOR
