/*
 * Holds the mode switches, size limits and margins by which a container arranges its children, and
 * asks the container for a layout after the changes that need one. Several modes may be on at
 * once; the order of MODES settles which one counts, and stretching relies on that choice. Margins
 * go through Change, while the filtered limits go through SizeLimits, which can refuse a value.
 * Without a container, the setters only store.
 */
#include "qor/layout/tresk/ui_tresk_layout_manager.h"

#include <algorithm>
#include <utility>

#include "qor/component/ui_component_container.h"
#include "qor/component/ui_scene_manager.h"
#include "qor/layout/layout_config_conversion.h"

namespace KIVO::QOR {

namespace {

using enum UITreskLayoutManager::Option;

/// The options of each mode, with the strongest mode first.
constexpr unsigned MODES[] = {FOLD,
                              SCALE,
                              HIDE,
                              EQUALIZE,
                              WEIGHT,
                              EXTEND | EXTEND_REVEAL,
                              HORIZONTAL_STRETCH | VERTICAL_STRETCH};
/// The options for which SetOption requests a layout. For the other modes, UITreskLayout does so.
constexpr unsigned REQUESTING_OPTIONS = HIDE | EQUALIZE | SCALE;

constexpr float STANDARD_EXTEND_VP = 16;

}  // namespace

void UITreskLayoutManager::VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const {
    if (IsInstanceOf<UITreskLayoutConfig>(&config)) {
        child.SetLayoutConfig(&config);
        return;
    }
    // A config of another type keeps what the conversion to a directional config yields; the tresk
    // fields start with their defaults, such as NO_RATIO.
    const UITreskLayoutConfig converted(ConvertLayoutConfig<UIDirectionalLayoutConfig>(config));
    child.SetLayoutConfig(&converted);
}

void UITreskLayoutManager::RequestLayout() {
    if (container_ != nullptr) {
        container_->RequestLayout();
    }
}

void UITreskLayoutManager::Change(int& setting, int value) {
    if (std::exchange(setting, value) != value) {
        RequestLayout();
    }
}

void UITreskLayoutManager::SetAlignment(uint64_t gravity) {
    if (gravity == alignment_) {
        return;
    }
    alignment_ = CompleteGravity(gravity);
    RequestLayout();
}

// The modes. --------------------------------------------------------------------------------------

void UITreskLayoutManager::SetOption(Option option, bool enabled) {
    if (enabled == HasOption(option)) {
        return;
    }
    // The check above makes sure that the state differs, so flipping the bit sets or clears it as
    // asked.
    options_ ^= option;
    if ((option & REQUESTING_OPTIONS) != 0) {
        RequestLayout();
    }
}

// The first entry of MODES that shares a bit with options_ wins, and all its bits that are on are
// kept. With FOLD | WEIGHT, only FOLD is returned; with EXTEND | EXTEND_REVEAL, both are.
unsigned UITreskLayoutManager::GetOptionsInForce() const {
    for (const unsigned mode : MODES) {
        if ((options_ & mode) != 0) {
            return options_ & mode;
        }
    }
    return options_;  // none, or only SPECIFIED_CHILD_SCALE, which is no mode
}

bool UITreskLayoutManager::IsStretching(LayoutAxis axis) const {
    const unsigned option = axis.Of(HORIZONTAL_STRETCH, VERTICAL_STRETCH);
    return container_ != nullptr && (GetOptionsInForce() & option) != 0;
}

// The limits of the size. -------------------------------------------------------------------------

void UITreskLayoutManager::SetMaxSize(LayoutAxis axis, int size) {
    Change(GetSizing(axis).maxSize, size);
    // Called even if maxSize stays the same, because SetFilteredMax may have changed the filtered
    // maximum in the meantime.
    SetFilteredMax(axis, size);
}

void UITreskLayoutManager::SetFilteredMin(LayoutAxis axis, int size) {
    SizeLimits& limits = GetSizing(axis).filtered;
    // An unchanged or refused size must not request a layout, so SetMin runs only for a new value
    // and its result decides.
    if (size != limits.min && limits.SetMin(size)) {
        RequestLayout();
    }
}

void UITreskLayoutManager::SetFilteredMax(LayoutAxis axis, int size) {
    SizeLimits& limits = GetSizing(axis).filtered;
    if (size != limits.max && limits.SetMax(size)) {
        RequestLayout();
    }
}

uint32_t UITreskLayoutManager::ClampSpec(LayoutAxis axis, uint32_t spec) const {
    const SizeLimits& limits = GetFilteredLimits(axis);
    // std::clamp needs min <= max, which the SizeLimits setters maintain. With limits of 0..60, a
    // size of 150 becomes 60, and the mode stays as it was.
    return MeasureSpec::Make(std::clamp(MeasureSpec::GetSize(spec), limits.min, limits.max),
                             MeasureSpec::GetMode(spec));
}

// The settings of the modes. ----------------------------------------------------------------------

bool UITreskLayoutManager::IsNeedFoldProcess() const {
    // HasOption is enough here: FOLD comes first in MODES, so it is in force whenever it is on.
    return HasOption(FOLD) && !IsVertical() && container_ != nullptr &&
           X_AXIS.ConfiguredSize(*container_) != MATCH_CONTENT;
}

int UITreskLayoutManager::GetLayoutDefaultExtendMargin() const {
    // NOT_SET is INT_MIN, so a margin explicitly set to 0 still overrides the reveal default.
    if (defaultExtendMargin_ != NOT_SET) {
        return defaultExtendMargin_;
    }
    return HasOption(EXTEND_REVEAL) ? GetStandardExtendLength() : 0;
}

int UITreskLayoutManager::GetStandardExtendLength() const {
    const float density =
        container_ != nullptr ? container_->GetDensity() : UISceneManager::DEFAULT_DENSITY;
    // A density of 3 gives 48 pixels; fractions are cut off.
    return TruncToInt(density * STANDARD_EXTEND_VP);
}

void UITreskLayoutManager::SetMinEqualizeMargin(int margin) {
    if (margin < maxEqualizeMargin_) {
        Change(minEqualizeMargin_, margin);
    }
}

void UITreskLayoutManager::SetMaxEqualizeMargin(int margin) {
    if (margin > minEqualizeMargin_) {
        Change(maxEqualizeMargin_, margin);
    }
}

}  // namespace KIVO::QOR
