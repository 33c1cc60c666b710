#include "qor/layout/ui_scroll_layout_manager.h"

#include <algorithm>
#include <utility>

#include "qor/layout/layout_pass.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

/// Returns the spec for a child whose configured size is `size`. Its content may be larger than the
/// viewport, so the spec sets no limit, unless the child matches the parent or has a fixed size
/// that fits. `used` pixels of the parent are not available.
uint32_t GetScrolledSpec(uint32_t parentSpec, int64_t used, int size) {
    const int available = std::max(SaturatedInt(GetSize(parentSpec) - used), 0);
    if (size == MATCH_PARENT || (size > 0 && size <= available)) {
        return UILayoutManager::GetChildMeasureSpec(parentSpec, SaturatedInt(used), size);
    }
    return Make(available, UNSPECIFIED);
}

/// Returns the spec for measuring the child a second time. If the child is smaller than the
/// viewport, the spec stretches it.
uint32_t GetFillingSpec(LayoutAxis axis, const UIComponent& child, uint32_t parentSpec,
                        int64_t viewport) {
    const int margins = axis.Margins(child).Sum();
    const int available = SaturatedInt(viewport - margins);
    const int size = axis.ConfiguredSize(child);
    if (GetMode(parentSpec) != UNSPECIFIED && axis.MeasuredSize(child) < available) {
        return Make(available, EXACTLY);
    }
    // AT_MOST limits the viewport, but not its content, which can scroll.
    return size == MATCH_CONTENT && GetMode(parentSpec) == AT_MOST
               ? GetScrolledSpec(parentSpec, margins, size)
               : UILayoutManager::GetChildMeasureSpec(parentSpec, margins, size);
}

}  // namespace

void UIScrollLayoutManager::SetFillComponentPort(bool fill) {
    if (fill == fillViewport_) {
        return;
    }
    fillViewport_ = fill;
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UIScrollLayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const LayoutPass pass(*this);  // false once a callback has given the container another manager
    UIStackLayoutManager::OnMeasure(widthSpec, heightSpec);
    UIComponent* child = pass && fillViewport_ ? GetVirtualChildAt(0) : nullptr;
    if (child == nullptr) {
        return;
    }
    const int64_t viewportWidth = int64_t{container_->GetMeasuredWidth()} -
                                  container_->GetPaddingLeft() - container_->GetPaddingRight();
    const int64_t viewportHeight = int64_t{container_->GetMeasuredHeight()} -
                                   container_->GetPaddingTop() - container_->GetPaddingBottom();
    child->Measure(GetFillingSpec(X_AXIS, *child, widthSpec, viewportWidth),
                   GetFillingSpec(Y_AXIS, *child, heightSpec, viewportHeight));
}

void UIScrollLayoutManager::MeasureChild(UIComponent& child, uint32_t widthSpec,
                                         uint32_t heightSpec) {
    const UILayoutConfig& config = *child.GetLayoutConfig();
    child.Measure(GetScrolledSpec(widthSpec, 0, config.width),
                  GetScrolledSpec(heightSpec, 0, config.height));
}

void UIScrollLayoutManager::MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec,
                                                    int widthUsed, uint32_t heightSpec,
                                                    int heightUsed) {
    if (child == nullptr) {
        return;
    }
    const auto getSpec = [child](LayoutAxis axis, uint32_t spec, int64_t used) {
        return GetScrolledSpec(spec, used + axis.Margins(*child).Sum(),
                               axis.ConfiguredSize(*child));
    };
    child->Measure(getSpec(X_AXIS, widthSpec, widthUsed), getSpec(Y_AXIS, heightSpec, heightUsed));
}

}  // namespace KIVO::QOR
