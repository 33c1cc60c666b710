// Measuring the list and its children, and the geometry of a child with its adornment insets.
#include <algorithm>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/list/layout/ui_list_layout_manager.h"
#include "qor/list/recycle/ui_list_layout_config.h"
#include "qor/list/ui_list_component.h"

namespace KIVO::QOR {

namespace {

/// Returns the configuration of an item. For a component that is not an item, returns null and
/// writes an error to the log, with the name of the function. Returns null for null.
const UIListLayoutConfig* RequireConfig(const UIComponent* child, const char* operation) {
    const UIListLayoutConfig* config = UIListLayoutConfig::Of(child);
    // Null passes without a message, so callers can hand over an optional child and need to check
    // only the result.
    if (config == nullptr && child != nullptr) {
        LogError("%s Invalid lp", operation);
    }
    return config;
}

// A component without a configuration gets default insets, so callers can calculate on without a
// check of their own.
UIAround InsetsOf(const UIComponent* child, const char* operation) {
    const UIListLayoutConfig* config = RequireConfig(child, operation);
    return config != nullptr ? *config->GetDecorInsets() : UIAround();
}

/// Returns the edges of the child's frame, moved outward by its insets.
Sides AdornedEdges(const UIComponent* child, const char* operation) {
    if (child == nullptr) {
        return {};
    }
    // For a component that is not an item, the error is logged and the plain frame is used. With a
    // frame from 100 to 300 and insets of 8, the edges are 92 and 308.
    const UIAround insets = InsetsOf(child, operation);
    return {SaturatingSubtract(child->GetLeft(), insets.left),
            SaturatingSubtract(child->GetTop(), insets.top),
            SaturatingAdd(child->GetRight(), insets.right),
            SaturatingAdd(child->GetBottom(), insets.bottom)};
}

// The start moves inward by one side, while the size loses both. For x = 0 and width = 100, with 8
// on the left and 4 on the right, the result is x = 8 and width = 88.
RectT<int> Shrink(const RectT<int>& rect, const Sides& sides) {
    return {SaturatingAdd(rect.x, sides.left), SaturatingAdd(rect.y, sides.top),
            SaturatingSubtract(rect.width, sides.left, sides.right),
            SaturatingSubtract(rect.height, sides.top, sides.bottom)};
}

}  // namespace

// Measuring the list. -----------------------------------------------------------------------------

void UIListLayoutManager::SetMeasureSpecs(uint32_t widthSpec, uint32_t heightSpec) {
    // The children are measured against these four fields, so they have to be set before
    // MeasureChild or MeasureChildWithMargins is called.
    width_ = MeasureSpec::GetSize(widthSpec);
    height_ = MeasureSpec::GetSize(heightSpec);
    widthMode_ = MeasureSpec::GetMode(widthSpec);
    heightMode_ = MeasureSpec::GetMode(heightSpec);
}

void UIListLayoutManager::OnMeasure(const std::shared_ptr<UICachePolicy>& /*cachePolicy*/,
                                    const std::shared_ptr<UIState>& /*state*/, uint32_t widthSpec,
                                    uint32_t heightSpec) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->DefaultOnMeasureContent(widthSpec, heightSpec);
    }
}

void UIListLayoutManager::SetMeasuredDimensionFromChildren(uint32_t widthSpec,
                                                           uint32_t heightSpec) {
    UIListComponent* list = RequireList(__func__);
    if (list == nullptr) {
        return;
    }
    const int count = GetShownChildCount();
    // Without a child, the loop below would leave its start values in place, and they describe no
    // area. The default measurement of the list is used instead.
    if (count == 0) {
        list->DefaultOnMeasureContent(widthSpec, heightSpec);
        return;
    }
    // This joins edges, and not rectangles, so that a child without an area counts too.
    Sides all{INT_MAX, INT_MAX, INT_MIN, INT_MIN};
    // The start values are inverted, so the first child replaces all four. Children that span 0 to
    // 100 and 80 to 200 along x then give a width of 200.
    for (int index = 0; index < count; ++index) {
        RectT<int> bounds;
        GetAdornedBoundsWithMargins(GetShownChildOfIndex(index), bounds);
        all = {std::min(all.left, bounds.x), std::min(all.top, bounds.y),
               std::max(all.right, bounds.Right()), std::max(all.bottom, bounds.Bottom())};
    }
    SetMeasuredDimension({all.left, all.top, SaturatingSubtract(all.right, all.left),
                          SaturatingSubtract(all.bottom, all.top)},
                         widthSpec, heightSpec);
}

// Only the width and height of the bounds are used, not their position. The paddings are added
// because the bounds cover just the children, and ChooseSize then fits each sum to its spec.
void UIListLayoutManager::SetMeasuredDimension(RectT<int> childrenBounds, uint32_t widthSpec,
                                               uint32_t heightSpec) {
    const int width = SaturatingAdd(childrenBounds.width, GetPaddingLeft(), GetPaddingRight());
    const int height = SaturatingAdd(childrenBounds.height, GetPaddingTop(), GetPaddingBottom());
    SetMeasuredDimension(ChooseSize(widthSpec, width, GetMinWidth()),
                         ChooseSize(heightSpec, height, GetMinHeight()));
}

void UIListLayoutManager::SetMeasuredDimension(int width, int height) {
    if (UIListComponent* list = RequireList(__func__)) {
        list->SetMeasuredDimension(width, height);
    }
}

// An exact spec wins over both other values. With AT_MOST 500 and a minimum of 100, a desired size
// of 620 gives 500 and one of 60 gives 100. The limit also beats the minimum: AT_MOST 80 gives 80.
int UIListLayoutManager::ChooseSize(uint32_t spec, int desired, int min) {
    switch (MeasureSpec::GetMode(spec)) {
        case MeasureSpec::EXACTLY:
            return MeasureSpec::GetSize(spec);
        case MeasureSpec::AT_MOST:
            return std::min(MeasureSpec::GetSize(spec), std::max(desired, min));
        default:
            return std::max(desired, min);
    }
}

// Measuring and placing a child. ------------------------------------------------------------------

void UIListLayoutManager::MeasureChild(UIComponent* child, int widthUsed, int heightUsed) {
    // The margins of the child are not taken off here. Callers that want them respected use
    // MeasureChildWithMargins.
    if (GetLayoutConfig(child) != nullptr) {
        MeasureInRemainingSpace(*child, {widthUsed, heightUsed});
    }
}

void UIListLayoutManager::MeasureChildWithMargins(UIComponent* child, int widthUsed,
                                                  int heightUsed) {
    if (const UIListLayoutConfig* config = GetLayoutConfig(child)) {
        const Sides& margins = config->GetMargins();
        // Margins count as space already used, so the shared method below needs to know nothing
        // about them.
        MeasureInRemainingSpace(*child, {SaturatingAdd(widthUsed, margins.left, margins.right),
                                         SaturatingAdd(heightUsed, margins.top, margins.bottom)});
    }
}

void UIListLayoutManager::MeasureInRemainingSpace(UIComponent& child, Vector2<int> taken) {
    // This comes before the configuration is read, because running the adornments can replace it.
    // A pointer fetched earlier might be out of date.
    UpdateInsets(&child);
    // An adornment may have given the child another configuration.
    const UIListLayoutConfig* config = GetLayoutConfig(&child);
    if (config == nullptr) {
        return;
    }
    const uint32_t widthSpec = GetChildMeasureSpec(
        width_, widthMode_, SaturatingAdd(taken.x, GetPaddingLeft(), GetPaddingRight()),
        config->width, CanScrollHorizontally());
    const uint32_t heightSpec = GetChildMeasureSpec(
        height_, heightMode_, SaturatingAdd(taken.y, GetPaddingTop(), GetPaddingBottom()),
        config->height, CanScrollVertically());
    // Skips the child if its present size still fits both specs and it needs no layout.
    if (ShouldMeasureChild(&child, widthSpec, heightSpec, config)) {
        child.Measure(widthSpec, heightSpec);
    }
}

uint32_t UIListLayoutManager::GetChildMeasureSpec(int parentSize, uint32_t parentMode, int padding,
                                                  int childDimension, bool canScroll) {
    // A size of 0 or more is a fixed request and is granted even if it exceeds the parent.
    // MATCH_PARENT and MATCH_CONTENT get past this test because they are negative.
    if (childDimension >= 0) {
        return MeasureSpec::Make(childDimension, MeasureSpec::EXACTLY);
    }
    // A parent of 1080 with 140 taken leaves 940. If more is taken than the parent has, the child
    // gets 0 and not a negative size.
    const int available = std::max(0, SaturatingSubtract(parentSize, padding));
    const bool bounded = parentMode == MeasureSpec::EXACTLY || parentMode == MeasureSpec::AT_MOST;
    // On a scrolling axis whose parent has no limit, there is no size to match, so this case falls
    // through to the unspecified spec at the end.
    if (childDimension == MATCH_PARENT && (bounded || !canScroll)) {
        return MeasureSpec::Make(available, parentMode);
    }
    // The content may fill the space that is left but not exceed it, so even an exact parent
    // becomes AT_MOST for the child.
    if (childDimension == MATCH_CONTENT && !canScroll) {
        return MeasureSpec::Make(available,
                                 bounded ? MeasureSpec::AT_MOST : MeasureSpec::UNSPECIFIED);
    }
    // The child may have any size. Where the list scrolls, it can be larger than the list.
    return MeasureSpec::Make(0, MeasureSpec::UNSPECIFIED);
}

bool UIListLayoutManager::ShouldMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                             uint32_t heightSpec,
                                             const UIListLayoutConfig* config) {
    // Unless both specs are exact, the size of the child depends on its content, and its present
    // size does not tell whether it is right. Measure returns at once if the specs are those of
    // last time.
    const bool dependsOnContent = MeasureSpec::GetMode(widthSpec) != MeasureSpec::EXACTLY ||
                                  MeasureSpec::GetMode(heightSpec) != MeasureSpec::EXACTLY;
    // With two exact specs, the child is measured only if it needs a layout or its size is wrong.
    // A null child gives false on both sides of the condition.
    return (child != nullptr && (dependsOnContent || child->NeedLayout())) ||
           ShouldReMeasureChild(child, widthSpec, heightSpec, config);
}

bool UIListLayoutManager::ShouldReMeasureChild(const UIComponent* child, uint32_t widthSpec,
                                               uint32_t heightSpec,
                                               const UIListLayoutConfig* config) {
    // Both axes have to fit; one outdated axis is enough to measure again. Without a child or a
    // configuration the answer is false, as there is nothing to compare.
    return child != nullptr && config != nullptr &&
           !(IsMeasurementLatest(child->GetWidth(), widthSpec, config->width) &&
             IsMeasurementLatest(child->GetHeight(), heightSpec, config->height));
}

bool UIListLayoutManager::IsMeasurementLatest(int childSize, uint32_t spec, int dimension) {
    // Only a fixed size above 0 is compared here. A child 180 wide whose configuration asks for
    // 200 is outdated, whatever the spec says.
    if (dimension > 0 && childSize != dimension) {
        return false;
    }
    // The spec decides the rest. A child of 250 satisfies AT_MOST 300 but not EXACTLY 300, and
    // without a limit any size will do.
    switch (MeasureSpec::GetMode(spec)) {
        case MeasureSpec::UNSPECIFIED:
            return true;
        case MeasureSpec::AT_MOST:
            return MeasureSpec::GetSize(spec) >= childSize;
        case MeasureSpec::EXACTLY:
            return MeasureSpec::GetSize(spec) == childSize;
        default:
            return false;
    }
}

// `rect` is the outer area, insets included, and the child's own frame is what remains inside. The
// insets are used as stored and are not recalculated here. A component that is not an item is not
// placed.
void UIListLayoutManager::LayoutAdorned(UIComponent* child, const RectT<int>& rect) {
    if (const UIListLayoutConfig* config = RequireConfig(child, __func__)) {
        child->Layout(Shrink(rect, *config->GetDecorInsets()));
    }
}

// The margins lie outside the insets, so they come off first and LayoutAdorned removes the insets.
// With margins of 10 and insets of 5 on each side, a width of 200 becomes 180 and then 170, and x
// moves from 0 to 15.
void UIListLayoutManager::LayoutAdornedWithMargins(UIComponent* child, const RectT<int>& rect) {
    if (const UIListLayoutConfig* config = RequireConfig(child, __func__)) {
        LayoutAdorned(child, Shrink(rect, config->GetMargins()));
    }
}

// A child with its adornment insets. --------------------------------------------------------------

const UIAround* UIListLayoutManager::UpdateInsets(UIComponent* child) {
    constexpr const char* OPERATION = "SetChildListAdornment";  // the name in the log messages
    UIListComponent* list = RequireList(OPERATION);
    // A null child or one that is not an item stops here, before the list is asked for its
    // adornments. Callers have to expect null.
    if (list == nullptr || RequireConfig(child, OPERATION) == nullptr) {
        return nullptr;
    }
    return list->GetItemAdornmentsForChild(child);
}

void UIListLayoutManager::SetChildListAdornment(UIComponent* child, UIAround& out) {
    // On failure `out` is not written, so the caller's earlier value stays.
    if (const UIAround* insets = UpdateInsets(child)) {
        out = *insets;
    }
}

// Differs from SetChildListAdornment only without a list: then `out` is reset. If there is a list
// but the child is no item, `out` stays unchanged.
void UIListLayoutManager::CalculateListAdornmentsForChild(UIComponent* child, UIAround& out) {
    if (RequireList(__func__) == nullptr) {
        out = {};
        return;
    }
    SetChildListAdornment(child, out);
}

// This and the three getters below read the stored insets without running the adornments again, so
// the values are those of the last update. Each passes its own name, so that a log message points
// to the method that was called.
int UIListLayoutManager::GetLeftAdornmentWidth(const UIComponent* child) {
    return InsetsOf(child, __func__).left;
}

int UIListLayoutManager::GetTopAdornmentHeight(const UIComponent* child) {
    return InsetsOf(child, __func__).top;
}

int UIListLayoutManager::GetRightAdornmentWidth(const UIComponent* child) {
    return InsetsOf(child, __func__).right;
}

int UIListLayoutManager::GetBottomAdornmentHeight(const UIComponent* child) {
    return InsetsOf(child, __func__).bottom;
}

// The four edge getters share one calculation and pick one side of it. They start from the child's
// frame, so they describe where the child was last placed.
int UIListLayoutManager::GetAdornedLeft(const UIComponent* child) {
    return AdornedEdges(child, __func__).left;
}

int UIListLayoutManager::GetAdornedTop(const UIComponent* child) {
    return AdornedEdges(child, __func__).top;
}

int UIListLayoutManager::GetAdornedRight(const UIComponent* child) {
    return AdornedEdges(child, __func__).right;
}

int UIListLayoutManager::GetAdornedBottom(const UIComponent* child) {
    return AdornedEdges(child, __func__).bottom;
}

// Works from the measured size and not from the frame, so the result is of use between measuring
// and placing the child. A measured width of 100 with insets of 8 and 8 gives 116. Null or a
// component that is no item gives 0.
int UIListLayoutManager::GetAdornedMeasuredWidth(const UIComponent* child) {
    const UIListLayoutConfig* config = RequireConfig(child, __func__);
    if (config == nullptr) {
        return 0;
    }
    const UIAround& insets = *config->GetDecorInsets();
    return SaturatingAdd(child->GetMeasuredWidth(), insets.left, insets.right);
}

int UIListLayoutManager::GetAdornedMeasuredHeight(const UIComponent* child) {
    const UIListLayoutConfig* config = RequireConfig(child, __func__);
    if (config == nullptr) {
        return 0;
    }
    const UIAround& insets = *config->GetDecorInsets();
    return SaturatingAdd(child->GetMeasuredHeight(), insets.top, insets.bottom);
}

void UIListLayoutManager::GetAdornedBoundsWithMargins(UIComponent* child, RectT<int>& out) const {
    // Without a list, `out` is left as it was.
    if (const UIListComponent* list = RequireList(__func__)) {
        list->GetAdornedBoundsWithMargins(child, out);
    }
}

void UIListLayoutManager::GetTransformedBoundingBox(const UIComponent* child, bool withAdornments,
                                                    RectT<int>* out) {
    const UIListLayoutConfig* config = GetLayoutConfig(child);
    // In both cases nothing is written, so callers should give `out` a value beforehand.
    if (config == nullptr || out == nullptr) {
        return;
    }
    // The insets move the origin and also enlarge the size, since the rectangle holds a width and
    // not a right edge. A child at 50 with a width of 100 and insets of 5 and 7 gives x = 45 and
    // width = 112.
    const UIAround insets = withAdornments ? *config->GetDecorInsets() : UIAround();
    *out = {SaturatingSubtract(child->GetLeft(), insets.left),
            SaturatingSubtract(child->GetTop(), insets.top),
            SaturatingAdd(child->GetWidth(), insets.left, insets.right),
            SaturatingAdd(child->GetHeight(), insets.top, insets.bottom)};
}

}  // namespace KIVO::QOR
