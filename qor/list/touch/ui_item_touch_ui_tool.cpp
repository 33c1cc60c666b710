#include "qor/list/touch/ui_item_touch_ui_tool.h"

#include "qor/component/ui_component.h"

namespace KIVO::QOR {

void UIItemTouchUIToolImpl::OnDraw(CanvasHolder& /*canvas*/, UIListComponent& /*list*/,
                                   UIComponent& item, float dx, float dy, int /*touchState*/,
                                   bool /*active*/) {
    item.SetTranslationX(dx);
    item.SetTranslationY(dy);
}

void UIItemTouchUIToolImpl::ClearView(UIComponent& item) {
    item.SetTranslationX(0);
    item.SetTranslationY(0);
}

}  // namespace KIVO::QOR
