/*
 * Shows a badge that is either a bare dot or a count held in a child text component. Changes to
 * the count, limit or mode go through UpdateText, which picks the string and then adjusts the side
 * padding. The length of that string decides between a circle and a wider pill, and measuring uses
 * the same test. The pill's extra padding is stored inside the container's own left and right
 * padding, with paddingApplied_ recording whether it is in there now.
 */
#include "qor/widget/badge/ui_event_badge.h"

#include <algorithm>

#include "base/logger.h"
#include "qor/device/barrierfree_records.h"
#include "qor/device/device_type.h"
#include "qor/element/shape_element.h"

namespace KIVO::QOR {

namespace {

constexpr const char* NO_PADDING_UPDATE =
    "[EventBadge]UpdateLeftRightPadding don't need update padding.";

}  // namespace

const std::u16string UIEventBadge::TEXT_NULL;

UIEventBadge::UIEventBadge() {
    SetClassName("UIEventBadge");
    text_.SetTextAlignment(UIText::ALIGN_HORIZONTAL_CENTER | UIText::ALIGN_VERTICAL_CENTER);
    AllowDrawingOutsideFrame();
    SetFocusable(/*mode=*/0);
    SetClickable(false);
}

UIEventBadge::~UIEventBadge() {
    DeInitEventBadge();
}

void UIEventBadge::InitEventBadge() {
    UIStackLayoutConfig config;
    config.alignment = GRAVITY_CENTER;
    text_.SetLayoutConfig(&config);
    AddComponent(&text_);
    ChangePillPadding(leftRightPadding_);
}

void UIEventBadge::DeInitEventBadge() {
    // Skips the removal when text_ is not attached here, for example if InitEventBadge never ran
    // before the destructor.
    if (text_.GetParent() == this) {
        RemoveComponent(&text_);
    }
}

// Count and mode. ---------------------------------------------------------------------------------

void UIEventBadge::SetCount(int count) {
    // A negative count is rejected and the previous one stays on display; zero is accepted.
    if (count < 0) {
        LogWarn("[EventBadge]SetCount count is negative");
    } else if (count != count_) {
        count_ = count;
        UpdateText();
    }
}

void UIEventBadge::SetMaxCount(int maxCount) {
    if (maxCount < 0) {
        LogWarn("[EventBadge]SetMaxCount maxCount is negative");
    } else if (maxCount != maxCount_) {
        maxCount_ = maxCount;
        UpdateText();
    }
}

void UIEventBadge::SetMode(const ModeState& mode) {
    if (mode != ModeState::DOT && mode != ModeState::COUNT) {
        LogWarn("[EventBadge]SetMode mode[%d] is invalid", static_cast<int>(mode));
    } else if (mode != mode_) {
        mode_ = mode;
        UpdateText();
    }
}

// Only picks between strings that are already stored, so countText_ must match the new count
// before SetCount gets here. With a limit of 99 and maxCountText_ "99", a count of 99 shows
// countText_ and 100 shows "99+".
void UIEventBadge::UpdateText() {
    if (mode_ == ModeState::DOT) {
        text_.SetText(TEXT_NULL);
    } else if (count_ <= maxCount_) {
        text_.SetText(countText_);  // the host has formatted the count
    } else {
        text_.SetText(std::u16string(maxCountText_).append(u"+"));
    }
    // Must follow SetText, because the pill test reads the length of the new text.
    UpdateLeftRightPadding();
}

// Appearance. -------------------------------------------------------------------------------------

bool UIEventBadge::IsPill() const {
    // A text of length 2 is still a circle on a watch but already a pill on other devices.
    const uint32_t maxLengthInCircle = GetDeviceType() == DeviceType::WATCH ? 2 : 1;
    return text_.Length() > maxLengthInCircle;
}

void UIEventBadge::SetLeftRightPadding(int padding) {
    if (padding < 0) {
        LogWarn("[EventBadge]SetLeftRightPadding padding is negative.");
        return;
    }
    // Passes on only the difference: going from 8 to 12 adds 4 to each side of a pill that already
    // carries 8.
    ChangePillPadding(padding - std::exchange(leftRightPadding_, padding));
}

// Acts only when the shape flips, so going from "12" to "13" leaves the padding alone instead of
// adding it a second time.
void UIEventBadge::UpdateLeftRightPadding() {
    const bool isPill = IsPill();
    const bool wasPill = std::exchange(paddingApplied_, isPill);
    if (isPill == wasPill) {
        LogDebug(NO_PADDING_UPDATE);
    } else {
        AddSidePadding(isPill ? leftRightPadding_ : -leftRightPadding_);
    }
}

void UIEventBadge::ChangePillPadding(int change) {
    const bool isPill = IsPill();
    const bool wasPill = std::exchange(paddingApplied_, isPill);
    if (isPill || wasPill) {
        AddSidePadding(isPill ? change : -change);
    } else {
        LogDebug(NO_PADDING_UPDATE);
    }
}

void UIEventBadge::AddSidePadding(int change) {
    // Calls the base setter because this class's own SetPadding would add the pill padding again:
    // with 8 of 18 being the pill's, a change of 4 must give 22, not 30.
    UIStackLayout::SetPadding(SaturatingAdd(GetPaddingLeft(), change), GetPaddingTop(),
                              SaturatingAdd(GetPaddingRight(), change), GetPaddingBottom());
}

// With a pill padding of 8 and a present total of 18, passing 18 keeps 18, while passing 5 gives
// 13.
int UIEventBadge::WithPillPadding(int padding, int presentPadding) const {
    // A caller that sets the present padding has got it from the getter, which includes the pill's.
    return !paddingApplied_ || padding == presentPadding
               ? padding
               : SaturatingAdd(padding, leftRightPadding_);
}

void UIEventBadge::SetPadding(int left, int top, int right, int bottom) {
    UIStackLayout::SetPadding(WithPillPadding(left, GetPaddingLeft()), top,
                              WithPillPadding(right, GetPaddingRight()), bottom);
}

void UIEventBadge::SetPaddingRelative(int start, int top, int end, int bottom) {
    UIStackLayout::SetPaddingRelative(WithPillPadding(start, GetPaddingStart()), top,
                                      WithPillPadding(end, GetPaddingEnd()), bottom);
}

void UIEventBadge::SetElementColor(const Colors::RgbColor& color) {
    auto* shape = QorDynamicCast<ShapeElement>(GetBackground());
    if (shape != nullptr && shape->GetColors().front().AsBgraInt() != color.AsBgraInt()) {
        shape->SetColor(color);
    }
}

Colors::RgbColor UIEventBadge::GetElementColor() const {
    const auto* shape = QorDynamicCast<ShapeElement>(GetBackground());
    return shape != nullptr ? shape->GetColors().front() : Colors::RgbPalette::White();
}

void UIEventBadge::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    // The base pass comes first, since the sizes read below are its results.
    UIComponentContainer::OnMeasureContent(widthSpec, heightSpec);
    const bool isDot = text_.Length() == 0;
    int height = GetMeasuredHeight();
    if (GetLayoutConfig()->height == MATCH_CONTENT) {
        // A text of length 0 is measured as a dot in either mode.
        height = isDot ? GetMinHeight() : SaturatingAdd(GetCountSize(), GetVPadding());
    }
    int width = GetMeasuredWidth();
    if (GetLayoutConfig()->width == MATCH_CONTENT) {
        // A circle takes its width from the height settled above, so that both sides are equal,
        // even when the height is fixed by the layout.
        width = IsPill() ? SaturatingAdd(text_.GetMeasuredWidth(), GetHPadding())
                : isDot  ? GetMinWidth()
                         : height;
    }
    SetMeasuredDimension(std::max(width, 0), std::max(height, 0));
}

void UIEventBadge::InitBarrierfreeNodeInfoImpl(BarrierfreeNodeInfo& info) {
    info.selected = false;
    info.clickable = false;
    info.description.clear();
}

}  // namespace KIVO::QOR
