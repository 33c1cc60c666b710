#pragma once

#include <memory>

#include "base/type_id.h"

namespace KIVO::QOR {

class UIComponent;

// In place of a number of pixels.
inline constexpr int MATCH_PARENT = -1;
inline constexpr int MATCH_CONTENT = -2;

/// What a child asks of the layout of its parent. Each kind of layout has its own below this one.
class UILayoutConfig {
    QOR_ROOT_TYPE(UILayoutConfig)

public:
    UILayoutConfig(int width, int height) : width(width), height(height) {}
    UILayoutConfig(const UILayoutConfig&) = default;
    UILayoutConfig& operator=(const UILayoutConfig&) = default;
    virtual ~UILayoutConfig() = default;

    /// A copy of the same kind.
    virtual std::unique_ptr<UILayoutConfig> clone() const {
        return std::make_unique<UILayoutConfig>(*this);
    }
    /// Whether this configuration stays when its child is given another, and has taken on what it
    /// can of that. Otherwise a copy of the other takes its place.
    virtual bool Absorb(const UILayoutConfig& /*other*/, const UIComponent& /*child*/) {
        return false;
    }
    /// 0 left to right, 1 right to left.
    virtual void ResolveLayoutDirection(int /*direction*/) {}

    static bool IsFixedSize(int size) { return size != MATCH_PARENT && size != MATCH_CONTENT; }

    /// Pixels, MATCH_PARENT or MATCH_CONTENT.
    int width;
    int height;
};

}  // namespace KIVO::QOR
