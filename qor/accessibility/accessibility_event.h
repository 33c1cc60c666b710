#pragma once

namespace KIVO::QOR {

// The platform can ask a window for "beans", records that describe its content for accessibility.
// No window of the engine has any, so that these types and functions are empty. The engine itself
// does not use them.

class AccessibilityEvent {
public:
    virtual ~AccessibilityEvent() = default;
};

struct ObtainBeans {};

inline void OnAccessibilityActionEvent(AccessibilityEvent& /*event*/) {}

inline ObtainBeans OnAccessibilityObtainEvent(AccessibilityEvent& /*event*/) {
    return {};
}

}  // namespace KIVO::QOR
