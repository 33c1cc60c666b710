// The settings of a page slider, and its holder: the child that contains the pages and moves as a
// whole. A slot is the place of a page in the holder.
#include "qor/widget/pager/ui_page_slider.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/logger.h"
#include "qor/component/part_limit.h"
#include "qor/layout/ui_page_slider_directional_layout.h"
#include "qor/widget/pager/page_slider_scroll_tool.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

constexpr float ROTATION_SENSITIVITY = 1.4f;

}  // namespace

UIPageSlider::UIPageSlider()
    : pageDelegate_(std::make_shared<PageSliderBarrierfreeDelegate>(*this)) {
    SetClassName("UIPageSlider");
    ClipScrolledContent();
    SetDragMode(DragMode::HORIZONTAL);
    UIComponent::SetRotationSensitivity(ROTATION_SENSITIVITY);
    SetRotationDeadZoneEnabled(true);
}

UIPageSlider::~UIPageSlider() {
    Observe(nullptr);
    FreeContainers();
    sliderSelf_.Clear();
}

// Settings. ---------------------------------------------------------------------------------------

void UIPageSlider::SetOrientation(unsigned orientation) {
    if (orientation != HORIZONTAL && orientation != VERTICAL) {
        LogWarn("%s invalid orientation: [%d]", __func__, static_cast<int>(orientation));
        return;
    }
    if (orientation == orientation_) {
        return;
    }
    orientation_ = orientation;
    reposition_ = true;
    UpdateLayoutConfig();
    SetDragMode(MainAxis().Of(DragMode::HORIZONTAL, DragMode::VERTICAL));
}

void UIPageSlider::SetOffscreenPageLimit(size_t wanted) {
    if (static_cast<int64_t>(wanted) <= 0) {
        LogWarn("%s invalid input value: [%zu]", __func__, wanted);
        return;
    }
    const size_t limit = std::min<size_t>(wanted, PART_LIMIT);
    if (limit == limit_) {
        return;
    }
    limit_ = limit;
    if (provider_) {
        RebuildWindow(GetCurrentItemOrFirst());
        JumpToCurrentPage();
    }
}

void UIPageSlider::SetPageSwitchTime(int ms) {
    switchTime_ = ms > 0 ? ms : DEFAULT_SWITCH_TIME;
    if (scrollTool_ != nullptr) {
        scrollTool_->SetDuration(switchTime_);
    }
}

void UIPageSlider::SetPageMargin(int margin) {
    if (margin == pageMargin_) {
        return;
    }
    pageMargin_ = margin;
    RequestLayout();
    UpdateContainerPosition();
    if (!dragging_) {
        JumpToCurrentPage();
    }
}

void UIPageSlider::SetCircularModeEnabled(bool enabled) {
    if (enabled == circular_) {
        return;
    }
    const size_t item = GetCurrentItemOrFirst();
    circular_ = enabled;
    if (!provider_) {
        LogWarn("%s the provider is null", __func__);
        return;
    }
    RebuildWindow(item);
    JumpToCurrentPage();
}

void UIPageSlider::SetReboundEffect(bool enabled) {
    if (std::exchange(rebound_, enabled) != enabled && enabled) {
        SetCircularModeEnabled(false);
    }
}

// The holder. -------------------------------------------------------------------------------------

void UIPageSlider::InitComponentHolder() {
    auto* holder = QorDynamicCast<UIDirectionalLayout>(GetChildAt(0));
    if (holder == nullptr) {
        LogError("%s componentHolder_ is null.", __func__);
        return;
    }
    if (holder != holder_) {
        StopSettle();
        holder_ = holder;
        holder->GetDestroyNotificator().AddDestroyListener(this);
        // The old tool may be running: its frames call listeners, and these may replace the holder.
        ReleaseOnUiThread(std::exchange(scrollTool_, std::make_unique<ScrollTool>(*this, *holder)));
    }
    holder->SetBarrierfreeDelegate(pageDelegate_);
    holder->ForEachChild([this](UIComponent& each) { each.SetBarrierfreeDelegate(pageDelegate_); });
    holder->SetGravity(GRAVITY_LEFT | GRAVITY_TOP);
    // While a finger rests on a page that has gone, another finger can click on the current page.
    holder->SetTouchEventSplitable(true);
    UpdateLayoutConfig();
}

UIDirectionalLayout* UIPageSlider::RequireHolder() {
    if (holder_ == nullptr) {
        InitComponentHolder();
    }
    return holder_;
}

void UIPageSlider::UpdateLayoutConfig() {
    if (RequireHolder() == nullptr) {
        return;
    }
    const Vector2<int> size = MainAxis().Join<int>(MATCH_CONTENT, MATCH_PARENT);
    const UIStackLayoutConfig config(size.x, size.y);
    holder_->SetLayoutConfig(&config);
    holder_->SetOrientation(static_cast<int>(orientation_));
}

void UIPageSlider::OnDestroy(const UIComponent* component) {
    if (component == holder_) {
        holder_ = nullptr;
        scrollTool_.reset();
        state_ = IDLE;
    }
}

UIComponentContainer* UIPageSlider::GetContainer(size_t slot) const {
    return holder_ != nullptr ? QorDynamicCast<UIComponentContainer>(holder_->GetChildAt(slot))
                              : nullptr;
}

void UIPageSlider::AfterAddToScene(UISceneManager* manager) {
    UIStackLayout::AfterAddToScene(manager);
    InitComponentHolder();
}

void UIPageSlider::RemoveFromScene() {
    const bool settles = IsSettling();
    UIStackLayout::RemoveFromScene();
    if (settles) {
        // The listeners are notified only now that the slider is out of the scene. One of them may
        // turn to another page, and that settle has to wait until the slider is in a scene again.
        JumpToCurrentPage();
        FinishSettle();
    }
}

// Measuring and layout. ---------------------------------------------------------------------------

void UIPageSlider::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    using MeasureSpec::EXACTLY, MeasureSpec::GetMode, MeasureSpec::GetSize, MeasureSpec::Make;
    const LayoutAxis axis = MainAxis();
    RequireHolder();

    // 1. The size of a page.
    Vector2<int> page;
    if (GetMode(widthSpec) == EXACTLY && GetMode(heightSpec) == EXACTLY) {
        page = {GetSize(widthSpec), GetSize(heightSpec)};
    } else if (holder_ != nullptr) {
        UIPageSliderDirectionalLayout::MeasureLargestPage(*holder_, widthSpec, heightSpec, page.x,
                                                          page.y);
    }
    pageLength_ = axis.Of(page);
    SetContentMeasuredDimension(page.x, page.y);

    // 2. All containers get this size, and the holder gets the size of their row. The holder does
    // not measure the containers if it has this size already, so they are measured here.
    for (size_t slot = 0; slot < itemInfos_.size(); ++slot) {
        if (UIComponentContainer* container = GetContainer(slot)) {
            X_AXIS.ConfiguredSize(*container) = page.x;
            Y_AXIS.ConfiguredSize(*container) = page.y;
            container->Measure(Make(page.x, EXACTLY), Make(page.y, EXACTLY));
        }
    }
    if (holder_ != nullptr) {
        const int64_t row = int64_t{GetPageSize()} * std::ssize(itemInfos_) - pageMargin_;
        const Vector2<int> size =
            axis.Join(static_cast<int>(std::clamp<int64_t>(row, 0, MEASURED_SIZE_MASK)),
                      axis.Cross().Of(page));
        holder_->Measure(Make(size.x, EXACTLY), Make(size.y, EXACTLY));
    }
}

void UIPageSlider::OnLayout(const RectT<int>& rect) {
    UIStackLayout::OnLayout(rect);
    if (holder_ == nullptr) {
        return;
    }
    UpdateContainerPosition();
    // Normally the current page is shown in its place. During a drag or a settle, the holder stays
    // where it is, unless the size, the orientation or the layout direction has changed.
    const bool underWay = dragging_ || IsSettlingOnCurrent();
    if (std::exchange(reposition_, false) || !underWay) {
        JumpToCurrentPage();
    } else {
        MoveHolder(currentOffset_);
    }
}

void UIPageSlider::OnSizeChanged(int /*newWidth*/, int /*newHeight*/, int /*oldWidth*/,
                                 int /*oldHeight*/) {
    reposition_ = true;
}

void UIPageSlider::OnRtlPropertiesChanged(int direction) {
    UIStackLayout::OnRtlPropertiesChanged(direction);
    if (!IsLayoutDirectionResolved()) {
        return;
    }
    // This function is also called when only a padding was resolved. The pages must stay then: they
    // contain what the user has typed or chosen.
    const int oldDirection = std::exchange(shownDirection_, direction).value_or(direction);
    if (oldDirection != direction && holder_ != nullptr) {
        ReloadData();
        reposition_ = true;
    }
}

int UIPageSlider::GetSlotOffset(size_t slot) const {
    const size_t count = itemInfos_.size();
    // The place counts from the left or top, also where slot 0 is the rightmost.
    const size_t place = IsMirrored() && slot < count ? count - 1 - slot : slot;
    return SaturatedInt(int64_t{SaturatedInt(static_cast<int64_t>(place))} * GetPageSize());
}

void UIPageSlider::UpdateContainerPosition() {
    const LayoutAxis axis = MainAxis();
    // The containers that are not in use come last, beyond the end of the holder.
    for (size_t slot = 0; holder_ != nullptr && slot < holder_->GetChildCount(); ++slot) {
        UIComponent& container = *holder_->GetChildAt(slot);
        const int across = axis.Cross().Of(container.GetLeft(), container.GetTop());
        container.SetPosition(axis.Join(GetSlotOffset(slot), across));
    }
}

void UIPageSlider::MoveHolder(int offset) {
    currentOffset_ = offset;
    if (holder_ != nullptr) {
        holder_->SetPosition(MainAxis().Join(offset, 0));
    }
}

// The settle. -------------------------------------------------------------------------------------

void UIPageSlider::JumpToSlot(size_t slot) {
    overscroll_ = {};
    dragStart_ = lastDragPosition_;  // a running drag counts from the new place
    MoveHolder(GetRestOffset(slot));
    if (scrollTool_ != nullptr) {
        scrollTool_->JumpTo(currentOffset_);
    }
}

void UIPageSlider::ScrollSmooth(int velocity, bool announce) {
    const int target = GetRestOffset(currentSlot_);
    const bool moves = scrollTool_ != nullptr && target != currentOffset_;
    if (moves) {
        scrollTool_->Settle(currentOffset_, target, velocity);
    } else {
        StopSettle();
    }
    state_ = moves || announce ? SETTLING : IDLE;
    if (announce) {
        NotifyState(SETTLING);
    }
    // If nothing moves, no frame will end the settle. So the listeners hear of its end here.
    FinishIfAtRest();
}

void UIPageSlider::SlideInCurrentPage(int direction, int64_t distance) {
    const bool wasPartlyInView = std::abs(distance) < GetPageSize();
    // Show the page beside the new one first, even if the turn leads further.
    const size_t neighbour = currentSlot_ - direction;
    JumpToSlot(neighbour < itemInfos_.size() ? neighbour : currentSlot_);
    if (wasPartlyInView) {  // start from where the user has seen the new page
        MoveHolder(SaturatedInt(GetRestOffset(currentSlot_) + distance));
    }
    ScrollSmooth(/*velocity=*/0, /*announce=*/true);
}

void UIPageSlider::FinishIfAtRest() {
    if (!IsSettling() && notifiedState_ != IDLE) {
        FinishSettle();
    }
}

bool UIPageSlider::IsSettling() const {
    return scrollTool_ != nullptr && scrollTool_->IsActive();
}

bool UIPageSlider::IsSettlingOnCurrent() const {
    return IsSettling() && scrollTool_->GetTarget() == GetRestOffset(currentSlot_);
}

void UIPageSlider::StopSettle() {
    if (IsSettling()) {
        scrollTool_->StopScroll();
        state_ = IDLE;
    }
}

void UIPageSlider::OnSettleMoved(int offset, int target, bool offsetGrows) {
    MoveHolder(offset);
    const int size = GetPageSize();
    const int64_t toTarget = int64_t{target} - offset;
    int64_t fromPreviousPage = toTarget;
    if (direction_ != 0) {  // the page has turned, so the previous one is a page before the target
        const int64_t remaining = offsetGrows ? toTarget : -toTarget;
        fromPreviousPage = (size - remaining) * direction_;
    }
    const int pixels = SaturatedInt(fromPreviousPage);
    const float share = size != 0 ? std::fabs(static_cast<float>(pixels)) / size : 0;
    listeners_.NotifyPageScrolled(previousItem_, share, pixels);
}

void UIPageSlider::FinishSettle() {
    StopSettle();
    state_ = IDLE;
    OnScrollerFinished();
    NotifyState(IDLE);
}

void UIPageSlider::NotifyState(PageScrollState state) {
    notifiedState_ = state;
    listeners_.NotifyPageScrollStateChanged(state);
}

}  // namespace KIVO::QOR
