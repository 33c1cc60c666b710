// How a list is measured, laid out and drawn, and how it handles layout requests.

#include <algorithm>

#include "base/logger.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

/// Adds the padding to a spec. OnMeasureContent gets the specs of the content, but the layout
/// managers of lists expect specs that include the paddings.
uint32_t WithPadding(uint32_t spec, int padding) {
    constexpr int64_t MAX_SIZE = GetSize(~0u);  // the greatest size that a spec can hold
    const int size = static_cast<int>(std::min(int64_t{GetSize(spec)} + padding, MAX_SIZE));
    return GetMode(spec) == UNSPECIFIED ? spec : Make(size, GetMode(spec));
}

/// Returns the size of a list without items. The spec includes the padding.
int ChooseEmptySize(uint32_t spec, int padding, int minContent) {
    return UIListLayoutManager::ChooseSize(spec, padding, SaturatingAdd(minContent, padding));
}

}  // namespace

void UIListComponent::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const uint32_t width = WithPadding(widthSpec, GetHPadding());
    const uint32_t height = WithPadding(heightSpec, GetVPadding());
    if (parts_.layout) {
        pass_.OnMeasure(width, height);
    } else {
        DefaultOnMeasureContent(width, height);
    }
}

void UIListComponent::DefaultOnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    SetMeasuredDimension(ChooseEmptySize(widthSpec, GetHPadding(), GetSuggestedMinimumWidth()),
                         ChooseEmptySize(heightSpec, GetVPadding(), GetSuggestedMinimumHeight()));
}

void UIListComponent::OnLayout(const RectT<int>& rect) {
    OnLayout(rect, /*first=*/0, /*last=*/0);
}

/// Ignores the range of children: a pass decides which items it lays out.
void UIListComponent::OnLayout(const RectT<int>& rect, size_t /*first*/, size_t /*last*/) {
    UIComponent::OnLayout(rect);
    // The viewport clips the items at the paddings, and contains their layers. The positions of the
    // items are relative to the corner of the list, so move the layers back by the paddings.
    viewport_->SetRect(GetContentRect());
    GetContentLayerGroup().SetRect({-GetContentLeft(), -GetContentTop(), GetWidth(), GetHeight()});

    CheckCanvasLayer();  // checks nothing, but draws the adornments again
    pass_.ForwardListLayout();
    pass_.CompleteFirstLayout();
}

void UIListComponent::OnDraw() {
    CheckCanvasLayer();  // checks nothing, but draws the adornments again
    ShowScrollBars();
    UIComponentContainer::OnDraw();
}

// Layout requests. --------------------------------------------------------------------------------

// A request is *deferred*, which means that it is only noted, in two cases:
//
// - The engine *intercepts* requests while it changes the list. At the end, an InterceptScope runs
//   a pass for them, or drops them.
// - The application *suppresses* the layout. The requests wait until it allows layouts again.

void UIListComponent::RequestLayout() {
    if (!pass_.DeferRequestIfNeeded()) {
        UIComponent::RequestLayout();
    }
}

void UIListComponent::SetSuppressLayout(bool suppress) {
    if (suppress == IsLayoutSuppressed()) {
        return;
    }
    AssertNotInListLayoutOrScroll("Do not suppressLayout in layout or scroll");
    if (suppress) {
        // Without layouts the list can't scroll: end a drag and a running scroll.
        HandleScrollCancel(DragInfo());
        pass_.SetSuppressed(true);
        StopScroll();
        return;
    }
    pass_.SetSuppressed(false);
    // Make the layout request that has come meanwhile.
    if (pass_.IsRequestDeferred() && parts_.layout && parts_.provider) {
        RequestLayout();
    }
    pass_.SetRequestDeferred(false);
}

void UIListComponent::AssertNotInListLayoutOrScroll(const std::string& message) const {
    if (IsCalculatingLayout() && !message.empty()) {
        LogError("UIListComponent::AssertNotInListLayoutOrScroll %s", message.c_str());
    }
}

void UIListComponent::AssertInListLayoutOrScroll(const std::string& message) const {
    if (!IsCalculatingLayout() && !message.empty()) {
        LogError("UIListComponent::AssertInListLayoutOrScroll %s", message.c_str());
    }
}

UIListComponent::InterceptScope::InterceptScope(UIListComponent& list) : list_(list) {
    list.StartInterceptRequestListLayout();
}

UIListComponent::InterceptScope::~InterceptScope() {
    list_.StopInterceptRequestListLayout(performLayout_);
}

UIListComponent::LayoutOrScrollScope::LayoutOrScrollScope(UIListComponent& list)
    : InterceptScope(list) {
    list.OnEnterListLayoutOrScroll();
}

UIListComponent::LayoutOrScrollScope::~LayoutOrScrollScope() {
    list_.OnExitListLayoutOrScroll();
}

}  // namespace KIVO::QOR
