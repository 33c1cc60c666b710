// How a component is measured, and its layout configuration.
//
// Measure returns at once if the last size still holds. Otherwise it takes the size from the cache,
// or calls OnMeasure. That takes the paddings off the specs and calls OnMeasureContent, which ends
// with SetContentMeasuredDimension.

#include <algorithm>
#include <optional>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/trace.h"
#include "qor/component/ui_component.h"
#include "qor/component/ui_component_container.h"
#include "qor/element/element.h"

namespace KIVO::QOR {

using namespace MeasureSpec;

namespace {

uint32_t Shrink(uint32_t spec, int padding) {
    return Make(std::max(GetSize(spec) - padding, 0), GetMode(spec));
}

/// Returns whether the spec sets a limit below `size`. AT_MOST with 0 is no limit, and callers rely
/// on that.
bool IsLimitedBy(int size, uint32_t spec) {
    return GetMode(spec) == AT_MOST && GetSize(spec) != 0 && GetSize(spec) < size;
}

int Constrain(int size, uint32_t spec) {
    return GetMode(spec) == EXACTLY || IsLimitedBy(size, spec) ? GetSize(spec) : size;
}

bool IsExact(const SizeT<uint32_t>& specs) {
    return GetMode(specs.width) == EXACTLY && GetMode(specs.height) == EXACTLY;
}

}  // namespace

void UIComponent::SetLayoutConfig(const UILayoutConfig* config) {
    if (config == nullptr) {
        return;
    }
    // Usually, the component gets a copy. But the configuration of a list item stays, and only
    // takes over some values.
    if (config != layoutConfig_.get() && !layoutConfig_->Absorb(*config, *this)) {
        layoutConfig_ = config->clone();
    }
    ResolveLayoutConfig();
    CallIfSet(*layoutConfigCallback_, layoutConfig_.get());
    RequestLayout();
}

void UIComponent::SetMinWidth(int width) {
    if (width != minWidth_) {
        minWidth_ = std::max(width, 0);
        RequestLayout();
    }
}

void UIComponent::SetMinHeight(int height) {
    if (height != minHeight_) {
        minHeight_ = std::max(height, 0);
        RequestLayout();
    }
}

void UIComponent::Measure(uint32_t widthSpec, uint32_t heightSpec) {
    const SizeT<uint32_t> specs{widthSpec, heightSpec};
    const bool isUpToDate = (measureFlags_ & LAYOUT_REQUESTED) == 0;
    const bool hasExactSize = IsExact(specs) && IsExact(oldSpecs_) &&
                              GetSize(widthSpec) == GetMeasuredWidth() &&
                              GetSize(heightSpec) == GetMeasuredHeight();
    const bool isSizeKnown = specs == oldSpecs_ || hasExactSize;
    oldSpecs_ = specs;
    if (isUpToDate && isSizeKnown) {
        return;
    }

    WriteState(STATE_MEASURED_DIMENSION_SET, false);
    ResolveRtlPropertiesIfNeeded();
    if (const SizeT<uint32_t>* cachedSize = measureCache_.Find(specs)) {
        measured_ = *cachedSize;
        WriteState(STATE_MEASURED_DIMENSION_SET, true);
        // The content may have been measured for other specs since. Layout measures it for these.
        measureFlags_ |= MEASURE_NEEDED_BEFORE_LAYOUT;
    } else {
        MeasureUncached(specs);
    }
    WriteState(STATE_LAYOUT_REQUIRED, true);
}

void UIComponent::MeasureUncached(const SizeT<uint32_t>& specs) {
    std::optional<FunctionTrace> trace;
    if (g_isTracing) {
        trace.emplace(GetTraceName().c_str());
    }
    measureFlags_ &= ~(MEASURE_NEEDED_BEFORE_LAYOUT | LAYOUT_REQUESTED);
    OnMeasure(specs.width, specs.height);
    if (!HasState(STATE_MEASURED_DIMENSION_SET)) {
        LogError("setMeasuredDimension() was not invoked. Measurement is wrong\n");
    }
    // A layout that OnMeasure itself has requested may lead to another size.
    if ((measureFlags_ & LAYOUT_REQUESTED) == 0) {
        measureCache_.Add(specs, measured_);
    }
}

void UIComponent::OnMeasure(uint32_t widthSpec, uint32_t heightSpec) {
    const uint32_t contentWidthSpec = Shrink(widthSpec, GetHPadding());
    const uint32_t contentHeightSpec = Shrink(heightSpec, GetVPadding());
    const bool isSizeSetByCallback =
        CallIfSet(*estimateSizeCallback_, contentWidthSpec, contentHeightSpec);
    if (!isSizeSetByCallback) {
        OnMeasureContent(contentWidthSpec, contentHeightSpec);
    } else if (!IsInstanceOf<UIComponentContainer>(this)) {
        // The size from the callback becomes the specs of the content: callers rely on that.
        OnMeasureContent(measured_.width, measured_.height);
    }
}

void UIComponent::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    // A data container that sets no limit for its items uses AT_MOST with a size that no component
    // can exceed. A component can't fill that, so it gets its minimum.
    const auto chooseSize = [](int minimum, uint32_t spec) {
        const bool isEndless = MeasureSpec::GetMode(spec) == AT_MOST &&
                               GetSize(spec) >= static_cast<int>(MEASURED_SIZE_MASK);
        return GetDefaultSize(minimum, isEndless ? UNSPECIFIED : spec);
    };
    SetContentMeasuredDimension(chooseSize(GetSuggestedMinimumWidth(), widthSpec),
                                chooseSize(GetSuggestedMinimumHeight(), heightSpec));
}

void UIComponent::SetMeasuredDimension(int width, int height) {
    measured_ = {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
    WriteState(STATE_MEASURED_DIMENSION_SET, true);
}

void UIComponent::SetContentMeasuredDimension(int width, int height) {
    SetMeasuredDimension(SaturatingAdd(width, GetHPadding()), SaturatingAdd(height, GetVPadding()));
}

int UIComponent::GetContentMeasuredWidth() const {
    return std::max(GetMeasuredWidth() - GetHPadding(), 0);
}

int UIComponent::GetContentMeasuredHeight() const {
    return std::max(GetMeasuredHeight() - GetVPadding(), 0);
}

uint32_t UIComponent::GetMeasuredState() const {
    return (measured_.width & MEASURED_STATE_MASK) |
           (measured_.height & MEASURED_STATE_MASK) >> MEASURED_HEIGHT_STATE_SHIFT;
}

// Sizes under a spec. -----------------------------------------------------------------------------

int UIComponent::GetSuggestedMinimumWidth() const {
    const Element* background = GetBackground();
    return std::max(
        {minWidth_ - GetHPadding(), background != nullptr ? background->GetOptimalWidth() : 0, 0});
}

int UIComponent::GetSuggestedMinimumHeight() const {
    const Element* background = GetBackground();
    return std::max({minHeight_ - GetVPadding(),
                     background != nullptr ? background->GetOptimalHeight() : 0, 0});
}

int UIComponent::GetWidthByMeasureSpec(uint32_t spec, int wanted) const {
    const int width = GetConfiguredContentSize(X_AXIS).value_or(wanted);
    return Constrain(std::max(width, GetSuggestedMinimumWidth()), spec);
}

int UIComponent::GetHeightByMeasureSpec(uint32_t spec, int wanted) const {
    const int height = GetConfiguredContentSize(Y_AXIS).value_or(wanted);
    return Constrain(std::max(height, GetSuggestedMinimumHeight()), spec);
}

std::optional<int> UIComponent::GetConfiguredContentSize(LayoutAxis axis) const {
    const int size = axis.Of(layoutConfig_->width, layoutConfig_->height);
    if (!UILayoutConfig::IsFixedSize(size)) {
        return std::nullopt;
    }
    return SaturatingSubtract(size, GetPadding(axis));
}

int UIComponent::GetDefaultSize(int size, uint32_t spec) {
    switch (MeasureSpec::GetMode(spec)) {
        case EXACTLY:
        case AT_MOST:
            return GetSize(spec);
        case UNSPECIFIED:
            return size;
        default:  // an unknown mode
            return std::max(size, 0);
    }
}

int UIComponent::ResolveSize(int size, uint32_t spec) {
    return static_cast<int>(static_cast<uint32_t>(Constrain(size, spec)) & MEASURED_SIZE_MASK);
}

uint32_t UIComponent::ResolveSizeAndState(int size, uint32_t spec, uint32_t childState) {
    return static_cast<uint32_t>(Constrain(size, spec)) | (childState & MEASURED_STATE_MASK) |
           (IsLimitedBy(size, spec) ? MEASURED_STATE_TOO_SMALL : 0);
}

}  // namespace KIVO::QOR
