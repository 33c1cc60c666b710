#pragma once

#include <memory>

#include "base/type_id.h"

namespace KIVO::QOR {

class UIComponent;

// Sizes that depend on the parent or on the content. They stand in place of a number of pixels.
inline constexpr int MATCH_PARENT = -1;
inline constexpr int MATCH_CONTENT = -2;

/// What a layout manager has to know of one child: here its size. Most layout managers have a class
/// of their own, derived from this one, that adds properties such as margins.
class UILayoutConfig {
    QOR_ROOT_TYPE(UILayoutConfig)

public:
    UILayoutConfig(int width, int height) : width(width), height(height) {}
    UILayoutConfig(const UILayoutConfig&) = default;
    UILayoutConfig& operator=(const UILayoutConfig&) = default;
    virtual ~UILayoutConfig() = default;

    /// Returns a copy of the same class.
    virtual std::unique_ptr<UILayoutConfig> clone() const {
        return std::make_unique<UILayoutConfig>(*this);
    }
    /// Called when `child`, which has this configuration, is given another. Returns true if this
    /// configuration stays, and has copied what it can use of the other. If it returns false, the
    /// child gets a copy of the other.
    virtual bool Absorb(const UILayoutConfig& /*other*/, const UIComponent& /*child*/) {
        return false;
    }
    /// Called with the layout direction of the child: 0 for left to right, 1 for right to left.
    virtual void ResolveLayoutDirection(int /*direction*/) {}

    static bool IsFixedSize(int size) { return size != MATCH_PARENT && size != MATCH_CONTENT; }

    // Each is a number of pixels, MATCH_PARENT or MATCH_CONTENT.
    int width;
    int height;
};

}  // namespace KIVO::QOR
