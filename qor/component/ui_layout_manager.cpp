/*
 * Runs a container's default layout pass and the calculations that other layout managers can
 * share. OnMeasure turns the container's specs into specs for the children, lets them measure
 * themselves, then reports the size that encloses them. OnLayout comes second, because it places
 * the children with the sizes that this measurement left in them. Both stop at
 * GetVirtualChildCount(), which leaves out floating children. The container is a plain pointer
 * that may be null, so methods check it before use. For the column grid, AutoUpdateParam scales
 * widths from the grid kept in statics of UIColumnSystem, which the managers of the process share,
 * to the one just computed.
 */
#include "qor/component/ui_layout_manager.h"

#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_floating_layout_config.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/widget/data/ui_base_data_component.h"

namespace KIVO::QOR {

namespace {

// An INVISIBLE child still takes space, and only a HIDDEN one does not. Null counts as taking
// none, so callers can pass what GetVirtualChildAt returns without a check of their own.
bool TakesSpace(const UIComponent* child) {
    return child != nullptr && child->GetVisibility() != UIComponent::HIDDEN;
}

}  // namespace

UILayoutManager::~UILayoutManager() {
    LogDebug("~UILayoutManager");
    // The container does not own its manager, so it has to let go of this one here, or it would go
    // on using a destroyed object.
    if (container_ != nullptr) {
        container_->SetLayoutManager(nullptr);
    }
}

// The container. ----------------------------------------------------------------------------------

void UILayoutManager::SetComponentContainer(UIComponentContainer* container) {
    // Must be set before the loop below, because GetVirtualChildCount() reads it.
    container_ = container;
    if (container != nullptr) {
        container->ForEachVirtualChild(
            [this](UIComponent& child) { VerifyLayoutConfig(child, *child.GetLayoutConfig()); }, 0,
            GetVirtualChildCount());
    }
}

void UILayoutManager::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    // Copies the size first, since `config` may be the child's own configuration, which
    // SetLayoutConfig can replace. The child keeps a copy, so a local object is enough.
    const UILayoutConfig plain(config.width, config.height);  // this manager needs only the size
    child.SetLayoutConfig(&plain);
}

size_t UILayoutManager::GetVirtualChildCount() const {
    if (container_ == nullptr) {
        return 0;
    }
    const size_t count = container_->GetVirtualChildCount();
    // Equal counts stand for a container whose virtual children are its real ones. With 5 children
    // of which 2 float, the result is 3; with 12 virtual children in place of 5 real ones, it is
    // 12.
    const bool areItsChildren = count == container_->GetChildCount();
    // No manager places the floating children, which are the last ones.
    return areItsChildren ? count - CountFloatingChildren(*container_) : count;
}

UIComponent* UILayoutManager::GetVirtualChildAt(size_t index) const {
    return container_ != nullptr ? container_->GetVirtualChildAt(index) : nullptr;
}

void UILayoutManager::SetOrientation(unsigned orientation) {
    // The parameter is unsigned, so this one comparison also rejects a negative number that a
    // caller converts.
    if (orientation > VERTICAL) {
        LogError("%s input param is invalid and does not correspond to VERTICAL or HORIZONTAL",
                 __func__);
        return;
    }
    if (orientation == orientation_) {
        return;
    }
    orientation_ = orientation;
    // Comes before the layout request, so that the next pass can't use results cached for the
    // other axis. It runs even without a container.
    Invalidate();
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

// Measuring. --------------------------------------------------------------------------------------

void UILayoutManager::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    // Has to come first, because the loop below reads the measured sizes.
    MeasureChildren(widthSpec, heightSpec);
    int width = GetSuggestedMinimumWidth();
    int height = GetSuggestedMinimumHeight();
    for (size_t i = 0; i < GetVirtualChildCount(); ++i) {
        if (const UIComponent* child = GetVirtualChildAt(i); TakesSpace(child)) {
            // The right edge counts, not the width alone: a child of 30 pixels at position 100
            // needs a container of 130. The sum saturates so that extreme values can't wrap around
            // to a small size.
            width = std::max(width, SaturatingAdd(child->GetLeft(), child->GetMeasuredWidth()));
            height = std::max(height, SaturatingAdd(child->GetTop(), child->GetMeasuredHeight()));
        }
    }
    SetMeasuredDimension(UIComponent::ResolveSizeAndState(width, widthSpec, /*childState=*/0),
                         UIComponent::ResolveSizeAndState(height, heightSpec, /*childState=*/0));
}

void UILayoutManager::MeasureChildren(uint32_t widthSpec, uint32_t heightSpec) {
    if (container_ == nullptr) {
        return;
    }
    container_->ForEachVirtualChild(
        [&](UIComponent& child) {
            if (TakesSpace(&child)) {
                MeasureChild(child, widthSpec, heightSpec);
            }
        },
        0, GetVirtualChildCount());
}

void UILayoutManager::MeasureChild(UIComponent& child, uint32_t widthSpec, uint32_t heightSpec) {
    const UILayoutConfig& config = *child.GetLayoutConfig();
    // The position serves as the padding. In a parent of exactly 400 pixels, a MATCH_PARENT child
    // at 30 gets 370.
    child.Measure(GetChildMeasureSpec(widthSpec, child.GetLeft(), config.width),
                  GetChildMeasureSpec(heightSpec, child.GetTop(), config.height));
}

void UILayoutManager::MeasureChildWithMargins(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                              uint32_t heightSpec, int heightUsed) {
    const UILayoutConfig* config = child != nullptr ? child->GetLayoutConfig() : nullptr;
    if (config == nullptr) {
        LogError("UILayoutManager::MeasureChildWithMargins - LayoutConfig is null!\n");
        return;
    }
    // In 64 bits, so that adding margins to the used space can't overflow an int. The sums are
    // brought back into the range of int only when the specs are made.
    Vector2<int64_t> taken(widthUsed, heightUsed);
    // A data container scrolls along its orientation, so there the other items take no space from
    // this one.
    if (container_ != nullptr && IsInstanceOf<UIBaseDataComponent>(container_)) {
        (IsVertical() ? taken.y : taken.x) = 0;
    }
    // Margins are added after the reset above, so they count even along the scrolling axis. Of 100
    // pixels in height with 20 used and margins of 2 and 4, a vertical data container offers 94,
    // and another container 74.
    if (const auto* withMargins = QorDynamicCast<UIMarginLayoutConfig>(config)) {
        const RelativeSides& margins = withMargins->GetMargins();
        taken.x += int64_t{margins.left} + margins.right;
        taken.y += int64_t{margins.top} + margins.bottom;
    }
    child->Measure(GetChildMeasureSpec(widthSpec, SaturatedInt(taken.x), config->width),
                   GetChildMeasureSpec(heightSpec, SaturatedInt(taken.y), config->height));
}

uint32_t UILayoutManager::GetChildMeasureSpec(uint32_t parentSpec, int padding,
                                              int childDimension) {
    using namespace MeasureSpec;
    const uint32_t mode = GetMode(parentSpec);
    if (mode != EXACTLY && mode != AT_MOST && mode != UNSPECIFIED) {
        return 0;
    }
    // A fixed size, including 0, wins over the parent: 500 in a parent of 300 stays 500, and the
    // padding plays no part.
    if (childDimension >= 0) {
        return Make(childDimension, EXACTLY);
    }
    // Padding larger than the parent leaves 0: 100 less 150. Negative padding adds space, so 300
    // with -20 gives 320.
    const int available = std::max(SaturatingSubtract(GetSize(parentSpec), padding), 0);
    switch (childDimension) {
        case MATCH_PARENT:
            return Make(available, mode);
        case MATCH_CONTENT:
            // The child may be smaller than the space, so an EXACTLY parent gives it only an upper
            // limit.
            return Make(available, mode == UNSPECIFIED ? UNSPECIFIED : AT_MOST);
        default:
            return 0;
    }
}

int UILayoutManager::GetSuggestedMinimumWidth() const {
    return container_ != nullptr ? container_->GetSuggestedMinimumWidth() : 0;
}

int UILayoutManager::GetSuggestedMinimumHeight() const {
    return container_ != nullptr ? container_->GetSuggestedMinimumHeight() : 0;
}

void UILayoutManager::SetMeasuredDimension(uint32_t width, uint32_t height) {
    if (container_ != nullptr) {
        container_->SetContentMeasuredDimension(width, height);
    }
}

// Placing. ----------------------------------------------------------------------------------------

void UILayoutManager::OnLayout(const RectT<int>& /*rect*/, size_t first, size_t last) {
    if (container_ == nullptr) {
        return;
    }
    // Uses the measured size, not the configured one, which may be MATCH_PARENT or MATCH_CONTENT.
    const auto place = [](UIComponent& child) {
        if (TakesSpace(&child)) {
            child.Layout({child.GetLeft(), child.GetTop(), child.GetMeasuredWidth(),
                          child.GetMeasuredHeight()});
        }
    };
    container_->ForEachVirtualChild(place, first, last);
}

void UILayoutManager::OnLayout(const RectT<int>& rect) {
    // Goes through the virtual overload, so a derived class that overrides only the version with a
    // range also changes this one.
    OnLayout(rect, 0, GetVirtualChildCount());
}

// For containers that scroll over items. ----------------------------------------------------------

long UILayoutManager::CalcProbablyIndexInternal(float offset, float size, float lines,
                                                float itemsPerLine) {
    if (NearlyEqual(size, 0)) {
        return 0;
    }
    // Rounds away from zero in both directions. With a size of 500, 10 lines and 2 items per line,
    // an offset of 110 passes 2.2 lines, which become 3 and give 6; -110 gives -6.
    const float passedLines = offset / size * lines;
    return TruncToInt((passedLines >= 0 ? std::ceil(passedLines) : std::floor(passedLines)) *
                      itemsPerLine);
}

UILayoutManager::FocusDelta UILayoutManager::CalcNextFocusDelta(size_t index,
                                                                UIComponent::FocusSide side) {
    const bool rtl = container_ != nullptr && container_->IsLayoutRtl();
    // Right to left, the next item of a row lies on the left, so the two horizontal sides swap
    // roles.
    const UIComponent::FocusSide rowEnd = rtl ? UIComponent::FOCUS_LEFT : UIComponent::FOCUS_RIGHT;
    if (side == UIComponent::FOCUS_DOWN || side == UIComponent::FOCUS_NEXT || side == rowEnd) {
        return {.step = 1, .windowShift = 1};
    }
    // Any other side moves back, except from item 0, which has nothing before it and gets a step
    // of 0.
    return index > 0 ? FocusDelta{.step = -1, .windowShift = -1} : FocusDelta();
}

// The column grid. --------------------------------------------------------------------------------

void UILayoutManager::SetAutoLayout(bool enabled) {
    if (enabled == autoLayout_) {
        return;
    }
    autoLayout_ = enabled;
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UILayoutManager::SetColumnType(int type) {
    columnType_ = type;
    // Without automatic layout the type is only stored. UpdateColumnSystemInfo passes it on to the
    // grid when it next runs in a scene.
    if (container_ != nullptr && autoLayout_) {
        container_->InvalidateRecursive();
    }
}

void UILayoutManager::UpdateColumnSystemInfo() {
    const UISceneManager* scene = container_ != nullptr ? container_->GetSceneManager() : nullptr;
    if (scene != nullptr) {
        columnSystem_.SetColumnType(columnType_);
        columnSystem_.UpdateConfiguration(scene->GetWidth(), scene->GetHeight(),
                                          scene->GetDensity());
    }
}

int UILayoutManager::GetLayoutMaxWidth(int width) const {
    const int maximum = columnSystem_.GetMaxWidth();
    // A negative maximum means no limit. With a maximum of 352, a width of 400 becomes 352 and 300
    // stays.
    return maximum < 0 ? width : std::min(maximum, width);
}

void UILayoutManager::AutoUpdateParam(uint32_t widthSpec, uint32_t /*heightSpec*/) {
    // Listeners of the new widths may take the container from this manager.
    UIComponentContainer* const container = container_;
    if (container == nullptr) {
        return;
    }
    UpdateColumnSystemInfo();
    const int columns = columnSystem_.GetTotalColumns();
    const float columnWidth = columnSystem_.GetColumnWidth(/*columns=*/1);
    // The first call in the process has no previous grid to scale from, and only stores this one.
    if (UIColumnSystem::lastColumnCount_ != 0) {
        // For a window of 600 pixels whose grid allows 6 columns of 48 with 5 gutters of 24, the
        // limit is 408.
        const int limit =
            std::min<int>(MeasureSpec::GetSize(widthSpec), columnSystem_.GetMaxWidth());
        if (container->TakeColumnSizePending()) {  // true only once for each component
            container->SetWidth(limit);
        }
        container->UpdateChildSize(limit, columns, columnWidth);
    }
    // Stored only after the scaling, which still needs the previous grid: a child of 140 pixels, 2
    // of 4 columns of 70, becomes 192, 4 of 8 columns of 48.
    UIColumnSystem::lastColumnCount_ = columns;
    UIColumnSystem::lastColumnWidth_ = columnWidth;
}

}  // namespace KIVO::QOR
