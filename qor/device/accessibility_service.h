#pragma once

#include <jni.h>

#include <functional>
#include <memory>

#include "qor/device/barrierfree_records.h"

namespace KIVO {

// The engine's part of accessibility is in the class AccessibilityClient. It calls the service of
// the system through AccessibilitySystemAbilityClient, and the service calls it through
// BarrierfreeAbilityClient.

/// Calls the accessibility service. The desktop has no such service, so that these functions do
/// nothing.
class AccessibilitySystemAbilityClient {
public:
    /// Returns null.
    static std::shared_ptr<AccessibilitySystemAbilityClient> GetInstance(jobject context);

    virtual ~AccessibilitySystemAbilityClient() = default;

    /// Returns false.
    virtual bool IsAccessibilityEnabled();
    /// Returns true.
    virtual bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject context);
    /// Returns true. Used for the events of a dialog; `content` is its content component.
    virtual bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject context,
                                      jobject content);
};

/// The callbacks for requests of the accessibility service. They are empty until the
/// AccessibilityClient is created.
struct BarrierfreeAbilityClient {
    static BarrierfreeAbilityClient& GetInstance();

    std::function<bool(BarrierfreeNodeInfo&)> fillNodeInfo;
    std::function<bool(BarrierfreeAction&)> performAction;
};

}  // namespace KIVO
