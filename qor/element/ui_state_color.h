#pragma once

#include <optional>
#include <vector>

#include "qor/element/ui_component_state.h"

namespace KIVO::QOR {

/// ARGB colours chosen by the state of a component. The first mask that matches wins.
class UIStateColor {
public:
    static constexpr int DEFAULT_COLOR = static_cast<int>(0xFF000000);

    /// Adds a colour. It also becomes the default if there is none yet.
    void AddState(const UIComponentStateMask& mask, int color);
    void SetDefaultColor(int color) { defaultColor_ = color; }

    std::optional<int> GetColorOfStateIfSet(UIComponentState state) const;
    int GetColorOfState(UIComponentState state, int fallback) const;
    /// Falls back to the default colour.
    int GetColorOfState(UIComponentState state) const;
    /// Returns DEFAULT_COLOR as long as there is no default.
    int GetDefaultColor() const { return defaultColor_.value_or(DEFAULT_COLOR); }
    /// Returns whether a mask requires or excludes one of these bits.
    bool DependsOn(UIComponentState bits) const;

private:
    struct Entry {
        UIComponentStateMask mask;
        int color;
    };

    std::vector<Entry> entries_;
    std::optional<int> defaultColor_;
};

}  // namespace KIVO::QOR
