#include "qor/list/adornment_layer.h"

#include <utility>

#include "qor/list/recycle/ui_list_adornment.h"
#include "qor/list/touch/ui_item_touch_expand.h"
#include "qor/list/ui_list_component.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"

namespace KIVO::QOR {

namespace {

/// Moves the rectangles of the items to where the items are shown, and back when it is destroyed.
/// So an adornment draws around an item that an animation or a finger moves.
///
/// The translation of an item counts only if it comes from the expander, which lets the user drag
/// and swipe items. An adornment may translate items too, by a distance that it computes from these
/// rectangles. If they included that distance, the adornment would compute the next one from its
/// own result.
class RectsAsShown {
public:
    RectsAsShown(UIListComponent& list, const UIItemTouchExpand* expander) {
        list.ForEachChild([&](UIComponent& item) {
            const UIComponentOwner* owner = UIListComponent::GetChildComponentOwnerIn(&item);
            const Vector2<int> translated = item.GetTranslatedPosition();  // without animations
            const Vector2<int> animationOffset = item.GetContentPosition() - translated;
            Vector2<int> translation;
            if (expander != nullptr && owner != nullptr && expander->IsHandlingItem(*owner)) {
                translation = translated - Vector2(item.GetLeft(), item.GetTop());
            }
            if (animationOffset != Vector2<int>() || translation != Vector2<int>()) {
                item.MoveRectToShownPosition(animationOffset, translation);
                moved_.push_back({&item, animationOffset, translation});
            }
        });
    }
    ~RectsAsShown() {
        for (const auto& [item, animationOffset, translation] : moved_) {
            if (item) {
                item->MoveRectToShownPosition(-animationOffset, -translation);
            }
        }
    }
    RectsAsShown(const RectsAsShown&) = delete;

private:
    struct Moved {
        SharedDataPointer<UIComponent> item;
        Vector2<int> animationOffset;  // how far animations have moved the item
        Vector2<int> translation;      // how far the expander has moved it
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
        return;  // until it has a canvas, the layer is not in the list
    }
    PlaceBesideContent();
    layer_.SetRect({0, 0, list_.GetWidth(), list_.GetHeight()});
    const bool hadAdornments = std::exchange(hasAdornments_, list_.GetListAdornmentCount() > 0);
    if (!hadAdornments && !hasAdornments_) {
        // Nothing to draw. Invalidate would repaint the whole list with each change of an item.
        return;
    }
    layer_.Invalidate();
    layer_.RefreshDrawCmdList(&list_);
}

// Moves the layer if it is not beside the content any longer: the component may have inserted a
// layer between the two.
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
    // The expander draws first, because it moves the items that it holds. What it has drawn is
    // added in its place among the adornments. If one of them takes the canvas from the list, there
    // is no recording.
    DrawCmdList expanderRecording;
    if (expander && std::ranges::count(adornments, expander) > 0) {
        Draw(*expander, canvas);
        if (DrawCmdList* recording = canvas->GetDrawCmdList()) {
            expanderRecording.SwapOpItems(*recording);
        }
    }
    for (const SharedDataPointer<UIListAdornment>& adornment : adornments) {
        DrawCmdList* recording = canvas->GetDrawCmdList();
        if (!adornment) {
            continue;
        }
        if (adornment != expander) {
            const RectsAsShown rectsWhileDrawing(list_, list_.GetItemTouchExpand());
            Draw(*adornment, canvas);
        } else if (recording != nullptr) {
            expanderRecording.ShareOpItems(*recording);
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
