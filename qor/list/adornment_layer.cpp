#include "qor/list/adornment_layer.h"

#include <utility>

#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

namespace {

/// Has the items that an animation or a finger moves lie where they are shown for as long as it
/// lives, for what draws around their frames. A translation that the application gives an item is
/// no part of that: the adornment may have set it, by where the frame lies.
class FramesAsShown {
public:
    FramesAsShown(UIListComponent& list, const UIItemTouchExpand* expander) {
        list.ForEachChild([&](UIComponent& item) {
            const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
            const Vector2<int> home = item.GetPositionFromFrame();
            Moved moved{&item, item.GetContentPosition() - home, {}};
            if (expander != nullptr && owner != nullptr && expander->IsHandlingItem(*owner)) {
                moved.translation = home - Vector2(item.GetLeft(), item.GetTop());
            }
            if (moved.offset != Vector2<int>() || moved.translation != Vector2<int>()) {
                item.ShiftFrameOnly(moved.offset, moved.translation);
                moved_.push_back(moved);
            }
        });
    }
    ~FramesAsShown() {
        for (const auto& [item, offset, translation] : moved_) {
            if (item) {
                item->ShiftFrameOnly(-offset, -translation);
            }
        }
    }
    FramesAsShown(const FramesAsShown&) = delete;

private:
    struct Moved {
        SharedDataPointer<UIComponent> item;
        Vector2<int> offset;
        Vector2<int> translation;
    };
    std::vector<Moved> moved_;
};

}  // namespace

AdornmentLayer::AdornmentLayer(UIListComponent& list, Side side) : list_(list), side_(side) {
    layer_.deletedWithParent = false;
    layer_.SetDrawEnable(true);
    layer_.SetClipEnable(true);
    layer_.SetDrawTask(
        [this](const UIComponent*, CanvasHolder* canvas) { DrawAdornments(canvas); });
}

void AdornmentLayer::Refresh() {
    if (layer_.GetCanvasHolder() == nullptr && layer_.GetParent() == nullptr) {
        return;
    }
    PlaceBesideContent();
    layer_.SetRect({0, 0, list_.GetWidth(), list_.GetHeight()});
    const bool wasAdorned = std::exchange(adorned_, list_.GetListAdornmentCount() > 0);
    if (!wasAdorned && !adorned_) {
        return;  // or each change of an item would repaint the whole list
    }
    layer_.Invalidate();
    layer_.RefreshDrawCmdList(&list_);
}

// A slot that is filled later may come between the two.
void AdornmentLayer::PlaceBesideContent() {
    UILayerGroup& group = list_.GetLayerGroup();
    const UILayer& content = *list_.GetSlotLayer(UIComponent::LAYER_SLOT_CONTENT);
    const int index = group.GetChildIndex(layer_);
    if (index >= 0 && index == group.GetChildIndex(content) + (side_ == OVER ? 1 : -1)) {
        return;
    }
    group.DeleteChild(layer_);
    group.InsertChild(layer_, group.GetChildIndex(content) + (side_ == OVER ? 1 : 0));
    layer_.AddToScene();
}

void AdornmentLayer::DrawAdornments(CanvasHolder* canvas) const {
    const std::vector<SharedDataPointer<UIListAdornment>> adornments = list_.GetListAdornments();
    const SharedDataPointer<UIListAdornment> expander(list_.GetItemTouchExpand());
    // It moves the items that it holds, so it is called first; its drawing keeps its place. Any
    // adornment may take the canvas from the list.
    DrawCmdList ofExpander;
    if (expander && std::ranges::count(adornments, expander) > 0) {
        Draw(*expander, canvas);
        if (DrawCmdList* recording = canvas->GetDrawCmdList()) {
            ofExpander.SwapOpItems(*recording);
        }
    }
    for (const SharedDataPointer<UIListAdornment>& adornment : adornments) {
        DrawCmdList* recording = canvas->GetDrawCmdList();
        if (adornment && adornment == expander && recording != nullptr) {
            ofExpander.ShareOpItems(*recording);
        } else if (adornment && adornment != expander) {
            const FramesAsShown frames(list_, list_.GetItemTouchExpand());
            Draw(*adornment, canvas);
        }
    }
}

void AdornmentLayer::Draw(UIListAdornment& adornment, CanvasHolder* canvas) const {
    if (side_ == UNDER) {
        adornment.OnDraw(canvas, &list_, list_.GetState());
    } else {
        adornment.OnDrawOver(canvas, &list_, list_.GetState());
    }
}

}  // namespace KIVO::QOR
