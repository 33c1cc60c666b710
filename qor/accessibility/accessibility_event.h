#pragma once

namespace KIVO::QOR {

/// What the platform asks of a window that describes itself in beans. No window does.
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
