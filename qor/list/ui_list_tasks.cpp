#include "qor/list/ui_list_tasks.h"

#include "qor/list/animation/ui_item_animation.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

UIListTask::UIListTask(UIListComponent* list) : list_(list) {}

void UIListTask::OnVsync(long long /*timestampNs*/) {
    if (list_) {
        RunTask(*list_);
    }
}

void ItemAnimationRunable::RunTask(UIListComponent& list) {
    // Reset first: animations that are queued during the call below need another frame.
    list.SetIsPostedAnimatorRunner(false);
    if (UIItemAnimation* animation = list.GetItemAnimation()) {
        animation->RunPendingAnimations();
    }
}

void UpdateChildViewsRunable::RunTask(UIListComponent& list) {
    if (!list.IsFirstOnLayoutComplete() || list.IsLayoutRequested()) {
        return;  // the pending layout applies the changes of the data
    }
    if (!list.IsAttachedToWindow()) {
        list.RequestLayout();
    } else if (list.IsLayoutSuppressed()) {
        list.SetLayoutWasDefered(true);
    } else {
        list.ConsumePendingUpdateOperations();
    }
}

void UpdateScaleLayoutChildRunable::RunTask(UIListComponent& list) {
    list.RequestLayout();
}

}  // namespace KIVO::QOR
