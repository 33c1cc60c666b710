#include "qor/layout/ui_adaptive_box_layout.h"

#include <algorithm>
#include <array>
#include <climits>
#include <span>
#include <utility>

#include "base/logger.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/layout/layout_config_conversion.h"
#include "qor/layout/layout_pass.h"
#include "qor/layout/ui_stack_layout.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

using AdaptiveRule = UIAdaptiveBoxLayout::AdaptiveRule;

/// The rules for widths that no added rule covers.
constexpr std::array DEFAULT_RULES{AdaptiveRule{0, 1500, 1}, AdaptiveRule{1500, 4000, 2},
                                   AdaptiveRule{4000, INT_MAX, 3}};

}  // namespace

/// Holds one child. If the child is removed from the box or destroyed, the box removes itself from
/// the layout.
///
/// The box is its own transition, which animates nothing. Without a transition, the removed child
/// would disappear at once, and the layout would animate an empty box away.
class UIAdaptiveBoxLayout::Box : public UIStackLayout, private IComponentTransition {
    QOR_TYPE(Box, UIStackLayout)

public:
    Box() { SetComponentTransition(this); }
    ~Box() override { SetComponentTransition(nullptr); }

    void OnComponentRemoved(UIComponent* child) override { LeaveLayoutWith(child); }

    // The only child of the box needs no moving. The base class would remove it for that, and the
    // box would remove itself.
    void BringChildToFront(UIComponent* /*child*/) override {}
    void BringChildToRear(UIComponent* /*child*/) override {}

private:
    /// Called once the child has been removed: by SetupDisappearingAnimation if the layout animates
    /// removals, and by OnComponentRemoved if not.
    void LeaveLayoutWith(UIComponent* child) {
        auto* layout = QorDynamicCast<UIAdaptiveBoxLayout>(GetParent());
        if (layout != nullptr && layout->RemoveBoxOf(child)) {
            layout->RequestLayout();
            layout->Invalidate();
        }
    }

    void AttachToLayout(UIComponentContainer* /*container*/) override {}
    UIComponentContainer* GetAttachedLayout() const override { return nullptr; }
    bool IsTransitionEnabled(unsigned type) const override {
        const IComponentTransition* layoutTransition =
            GetParent() != nullptr ? GetParent()->GetComponentTransition() : nullptr;
        return layoutTransition != nullptr && layoutTransition->IsTransitionEnabled(type);
    }
    void SetupAppearingAnimation(UIComponent* /*child*/) override {}
    void SetupDisappearingAnimation(UIComponent* child) override { LeaveLayoutWith(child); }
    void SetupChangingAnimation() override {}
    void RunTransition() override {}
    void StopTransition() override {}
};

UIComponent* UIAdaptiveBoxLayout::GetContent(const UIComponent* child) {
    const auto* box = QorDynamicCast<Box>(child);
    return box != nullptr ? box->GetChildAt(0) : nullptr;
}

UIAdaptiveBoxLayout::UIAdaptiveBoxLayout() {
    SetClassName("UIAdaptiveBoxLayout");
    UIComponentContainer::SetAutoLayout(false);
}

UIAdaptiveBoxLayout::~UIAdaptiveBoxLayout() {
    // A box that is destroyed calls this layout, which may look into both collections. So the boxes
    // leave them first.
    while (!boxes_.empty()) {
        boxes_.extract(boxes_.begin());
    }
    std::exchange(leaving_, {}).clear();
}

// The rules. --------------------------------------------------------------------------------------

void UIAdaptiveBoxLayout::AddAdaptiveRule(unsigned minWidth, unsigned maxWidth, unsigned columns) {
    if (maxWidth <= minWidth || columns == 0) {
        LogWarn("%s AdaptiveRule param is illegal", __func__);
        return;
    }
    rules_.push_back({minWidth, maxWidth, columns});
    RequestLayout();
}

void UIAdaptiveBoxLayout::RemoveAdaptiveRule(unsigned minWidth, unsigned maxWidth,
                                             unsigned columns) {
    if (std::erase(rules_, AdaptiveRule{minWidth, maxWidth, columns}) > 0) {
        RequestLayout();
    }
}

void UIAdaptiveBoxLayout::ClearAdaptiveRules() {
    if (!std::exchange(rules_, {}).empty()) {
        RequestLayout();
    }
}

unsigned UIAdaptiveBoxLayout::GetColumns(unsigned width) const {
    using Rules = std::span<const AdaptiveRule>;
    for (const Rules rules : {Rules(rules_), Rules(DEFAULT_RULES)}) {
        for (const AdaptiveRule& rule : rules) {
            if (rule.minWidth <= width && width < rule.maxWidth) {
                return rule.columns;
            }
        }
    }
    return 1;
}

// Children. ---------------------------------------------------------------------------------------

bool UIAdaptiveBoxLayout::AddComponent(UIComponent* child, int index, UILayoutConfig* config) {
    if (child == nullptr) {
        LogError("UIAdaptiveBoxLayout::AddComponent fail. Child is nullptr.");
        return false;
    }
    if (IsMovingBox(*child)) {  // the base class adds a box again to move it to another index
        return UIComponentContainer::AddComponent(child, index, config);
    }
    if (IsWithin(*child)) {
        LogError("UIAdaptiveBoxLayout::AddComponent fail. Child is the same as parent.");
        return false;
    }
    if (boxes_.contains(child)) {
        LogError("UIAdaptiveBoxLayout::AddComponent fail. Child is already in this layout.");
        return false;
    }
    ReleaseDroppedShadow(*child);  // the shadow of a drag still floats in the root when it drops
    const UILayoutConfig& requestedConfig = config != nullptr ? *config : *child->GetLayoutConfig();
    if (IsInstanceOf<UIFloatingLayoutConfig>(&requestedConfig)) {  // needs no box
        return UIComponentContainer::AddComponent(child, index, config);
    }
    return AddInNewBox(child, index, requestedConfig);
}

bool UIAdaptiveBoxLayout::AddInNewBox(UIComponent* child, int index,
                                      const UILayoutConfig& requestedConfig) {
    auto box = std::make_unique<Box>();
    if (!child->CheckSingleParent(/*throwException=*/true, box.get())) {
        return false;
    }
    auto childConfig = ConvertLayoutConfig<UIAdaptiveBoxLayoutConfig>(requestedConfig);

    layoutEnabled_ = false;  // the box is still empty
    const bool boxAdded = UIComponentContainer::AddComponent(box.get(), index, /*config=*/nullptr);
    layoutEnabled_ = true;
    if (!boxAdded) {
        return false;
    }
    // While the box was added, a callback of the host may have added the child, too.
    const auto [entry, isNew] = boxes_.try_emplace(child, std::move(box));
    const bool added = isNew && entry->second->AddComponent(child, &childConfig);
    if (isNew && !added) {
        RemoveBoxOf(child);
    }
    return added;
}

bool UIAdaptiveBoxLayout::RemoveBoxOf(UIComponent* child) {
    auto entry = boxes_.extract(child);
    if (!entry) {
        return false;
    }
    Box& box = *leaving_.emplace_back(std::move(entry.mapped()));
    box.RemoveComponentInLayout(child);  // does nothing if the child has left already
    UIComponentContainer::RemoveComponentInLayout(&box);
    return true;
}

void UIAdaptiveBoxLayout::OnComponentRemoved(UIComponent* box) {
    const auto gone = std::ranges::find(leaving_, box, &std::unique_ptr<Box>::get);
    if (gone != leaving_.end()) {
        ReleaseOnUiThread(std::move(*gone));
        leaving_.erase(gone);
    }
}

bool UIAdaptiveBoxLayout::RemoveComponentInLayout(UIComponent* child) {
    if (child == nullptr) {
        LogError("UIAdaptiveBoxLayout::RemoveComponent fail. Child is nullptr.");
        return false;
    }
    // The base class removes direct children: floating ones, which need no box, and boxes that are
    // moved or destroyed.
    const bool isBox = QorDynamicCast<Box>(child) != nullptr;
    const bool needsOnlyBaseClass = !isBox || child->IsBeingDestroyed() || IsMoving(*child);
    if (child->GetParent() == this && needsOnlyBaseClass) {
        return UIComponentContainer::RemoveComponentInLayout(child);
    }
    if (!RemoveBoxOf(child)) {
        LogError(
            "UIAdaptiveBoxLayout::RemoveComponent fail. The child component is not in this "
            "layout.");
        return false;
    }
    return true;
}

UIComponent* UIAdaptiveBoxLayout::FindBox(UIComponent* child) const {
    const auto found = boxes_.find(child);
    return found != boxes_.end() ? found->second.get() : child;
}

bool UIAdaptiveBoxLayout::IsMovingBox(const UIComponent& child) const {
    return IsMoving(child) &&
           std::ranges::any_of(boxes_, [&](const auto& box) { return box.second.get() == &child; });
}

void UIAdaptiveBoxLayout::BringChildToFront(UIComponent* child) {
    UIComponentContainer::BringChildToFront(FindBox(child));
}

void UIAdaptiveBoxLayout::BringChildToRear(UIComponent* child) {
    UIComponentContainer::BringChildToRear(FindBox(child));
}

void UIAdaptiveBoxLayout::RemoveComponentAt(size_t index) {
    if (UIComponent* child = GetContent(GetChildAt(index))) {
        RemoveComponent(child);
    } else {
        UIComponentContainer::RemoveComponentAt(index);
    }
}

void UIAdaptiveBoxLayout::RemoveComponents(size_t firstIndex, size_t count) {
    if (firstIndex >= GetChildCount() || count == 0) {
        UIComponentContainer::RemoveComponents(firstIndex, count);
        return;
    }
    const auto removeContent = [this](const UIComponent& box) {
        if (UIComponent* child = GetContent(&box)) {
            RemoveComponentInLayout(child);
        }
    };
    ForEachVirtualChild(removeContent, firstIndex,
                        firstIndex + std::min(count, GetChildCount() - firstIndex));
    RequestLayout();
    Invalidate();
}

bool UIAdaptiveBoxLayout::RemoveRemoveAllComponents() {
    while (!boxes_.empty()) {
        UIComponent* const box = boxes_.begin()->second.get();
        RemoveBoxOf(boxes_.begin()->first);
        ClearDisappearingComponent(box);  // without an animation, as in every container
    }
    RequestLayout();
    Invalidate();
    return true;
}

// Measuring and layout. ---------------------------------------------------------------------------

void UIAdaptiveBoxLayout::SetAutoLayout(bool /*enabled*/) {
    UIComponentContainer::SetAutoLayout(false);
}

template <typename Visitor>
int UIAdaptiveBoxLayout::WalkRows(const Visitor& visit) {
    unsigned column = 0;
    int64_t top = 0;
    int rowHeight = 0;
    for (size_t i = 0; i < GetChildCount(); ++i) {
        UIComponent* const box = GetChildAt(i);
        const UIComponent* child = GetContent(box);
        if (child == nullptr) {
            break;  // a floating child, which comes after all boxes
        }
        if (IsHidden(*child)) {
            continue;
        }
        visit(*box, Vector2<int>(SaturatedInt(int64_t{column} * boxWidth_), SaturatedInt(top)));
        rowHeight = std::max(rowHeight, box->GetMeasuredHeight());
        if (++column >= columns_) {
            top += std::exchange(rowHeight, 0);
            column = 0;
        }
    }
    return SaturatedInt(top + rowHeight);
}

void UIAdaptiveBoxLayout::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    if (!layoutEnabled_) {
        return;
    }
    int width = GetAvailableSize(X_AXIS, widthSpec);
    const int height = GetSize(heightSpec);
    if (width == 0 || GetAvailableSize(Y_AXIS, heightSpec) == 0) {
        SetContentMeasuredDimension(GetSize(widthSpec), height);
        return;
    }
    // Each box may be as high as the space below its top, or higher if the content scrolls.
    const uint32_t mode = MeasureSpec::GetMode(heightSpec) == UNSPECIFIED ? UNSPECIFIED : AT_MOST;
    const auto measure = [&](uint32_t boxWidthSpec) {
        return WalkRows([&](UIComponent& box, const Vector2<int>& origin) {
            box.Measure(boxWidthSpec, Make(std::max(height - origin.y, 0), mode));
        });
    };
    if (width == ENDLESS) {
        // Without a limit there is one column, as wide as the widest box.
        columns_ = 1;
        measure(UNSPECIFIED);
        width = 0;
        WalkRows([&](const UIComponent& box, const Vector2<int>&) {
            width = std::max(width, box.GetMeasuredWidth());
        });
    } else {
        columns_ = GetColumns(width);
    }
    boxWidth_ = static_cast<int>(width / columns_);
    const int contentHeight = measure(Make(boxWidth_, EXACTLY));
    SetContentMeasuredDimension(width, ResolveSize(contentHeight, heightSpec));
}

void UIAdaptiveBoxLayout::OnLayout(const RectT<int>& rect) {
    if (!layoutEnabled_) {
        return;
    }
    UIComponent::OnLayout(rect);
    WalkRows([&](UIComponent& box, const Vector2<int>& origin) {
        const bool hasRoom = rect.width > 0 && origin.y < rect.height;
        box.SetVisibility(hasRoom ? VISIBLE : INVISIBLE);
        if (hasRoom) {
            box.Layout({origin.x, origin.y, boxWidth_, box.GetMeasuredHeight()});
        }
    });
}

}  // namespace KIVO::QOR
