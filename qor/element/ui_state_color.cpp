/*
 * Keeps masks with their colours in the order in which they were added and searches them from the
 * front, so a narrow mask has to be added before a wider one that also matches.
 */
#include "qor/element/ui_state_color.h"

#include <algorithm>

namespace KIVO::QOR {

void UIStateColor::AddState(const UIComponentStateMask& mask, int color) {
    entries_.push_back({mask, color});
    // An existing default stays, even one from SetDefaultColor.
    defaultColor_ = defaultColor_.value_or(color);
}

std::optional<int> UIStateColor::GetColorOfStateIfSet(UIComponentState state) const {
    for (const Entry& entry : entries_) {
        if (entry.mask.Matches(state)) {
            return entry.color;
        }
    }
    return std::nullopt;
}

int UIStateColor::GetColorOfState(UIComponentState state, int fallback) const {
    return GetColorOfStateIfSet(state).value_or(fallback);
}

int UIStateColor::GetColorOfState(UIComponentState state) const {
    return GetColorOfState(state, GetDefaultColor());
}

bool UIStateColor::DependsOn(UIComponentState bits) const {
    // False without entries, whatever the default is.
    return std::any_of(entries_.begin(), entries_.end(),
                       [bits](const Entry& entry) { return entry.mask.DependsOn(bits); });
}

}  // namespace KIVO::QOR
