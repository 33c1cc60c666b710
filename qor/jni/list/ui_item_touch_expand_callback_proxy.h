#pragma once

#include <jni.h>

#include "qor/jni/widget/host_proxy.h"
#include "qor/list/touch/ui_item_touch_expand_callback.h"

namespace KIVO::QOR {

/// The engine's side of a host ItemTouchExpandCallback. Without the host object, a dragged item
/// can't be dropped in another place.
class UIItemTouchExpandCallbackProxy final : public UIItemTouchExpandBaseCallback,
                                             private HostProxy {
public:
    UIItemTouchExpandCallbackProxy(JNIEnv* env, jobject hostCallback, int dragDirections,
                                   int swipeDirections);

    void OnSelectedChanged(UIComponentOwner& item, int touchState) override;
    void OnSwiped(UIComponentOwner& item, int direction) override;

    bool CanDropOver(UIListComponent& list, UIComponentOwner& dragged,
                     UIComponentOwner& target) override;
    /// Offers the host only the candidates that have a host object.
    UIComponentOwner* ChooseDropTarget(UIComponentOwner& dragged, Candidates& candidates, int curX,
                                       int curY) override;
    bool OnMove(UIListComponent& list, UIComponentOwner& dragged,
                UIComponentOwner& target) override;

private:
    const jmethodID selected_, swiped_, canDropOver_, chooseDropTarget_, move_;
};

}  // namespace KIVO::QOR
