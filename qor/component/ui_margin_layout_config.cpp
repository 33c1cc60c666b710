#include "qor/component/ui_margin_layout_config.h"

#include "qor/element/ui_gravity.h"

namespace KIVO::QOR {

UIMarginLayoutConfig::UIMarginLayoutConfig(const UIMarginLayoutConfig& other)
    : UILayoutConfig(other), margins_(other.margins_) {
    const bool relative =
        margins_.start != RelativeSides::NOT_SET || margins_.end != RelativeSides::NOT_SET;
    // The copy begins with the direction left to right, so its start and end change sides. Resolve
    // only then, because that drops what InternalSetMargins has set.
    if (relative && other.IsRtl()) {
        ResolveMargins();
    }
}

std::unique_ptr<UILayoutConfig> UIMarginLayoutConfig::clone() const {
    return std::make_unique<UIMarginLayoutConfig>(*this);
}

void UIMarginLayoutConfig::SetMargins(int left, int top, int right, int bottom) {
    margins_.Set({left, top, right, bottom});
}

void UIMarginLayoutConfig::SetMarginsRelative(int start, int top, int end, int bottom) {
    // Unlike in IsRtl, every direction but LTR counts as right to left. Callers may rely on that.
    margins_.SetRelative(start, top, end, bottom, layoutDirection_ != LAYOUT_DIRECTION_LTR);
}

void UIMarginLayoutConfig::InternalSetMargins(int left, int top, int right, int bottom) {
    // Left and right change only until ResolveMargins computes them again from the margins that the
    // other setters have stored.
    static_cast<Sides&>(margins_) = {left, top, right, bottom};
}

int UIMarginLayoutConfig::GetMarginStart() const {
    if (margins_.start != RelativeSides::NOT_SET) {
        return margins_.start;
    }
    return IsRtl() ? margins_.right : margins_.left;
}

int UIMarginLayoutConfig::GetMarginEnd() const {
    if (margins_.end != RelativeSides::NOT_SET) {
        return margins_.end;
    }
    return IsRtl() ? margins_.left : margins_.right;
}

void UIMarginLayoutConfig::ResolveLayoutDirection(int direction) {
    if (direction == layoutDirection_) {
        return;
    }
    layoutDirection_ = direction;
    ResolveMargins();
}

void UIMarginLayoutConfig::ResolveMargins() {
    margins_.Resolve(IsRtl());
}

bool UIMarginLayoutConfig::IsRtl() const {
    return layoutDirection_ == LAYOUT_DIRECTION_RTL;
}

}  // namespace KIVO::QOR
