#pragma once

#include <jni.h>

#include <functional>
#include <memory>

#include "qor/device/barrierfree_records.h"

namespace KIVO {

/// The way to the accessibility service. The desktop has no such service.
class AccessibilitySystemAbilityClient {
public:
    /// Null.
    static std::shared_ptr<AccessibilitySystemAbilityClient> GetInstance(jobject context);

    virtual ~AccessibilitySystemAbilityClient() = default;

    /// False.
    virtual bool IsAccessibilityEnabled();
    /// Sends nothing, and returns true. With a context, it is for the content of a dialog.
    virtual bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject context);
    virtual bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject context,
                                      jobject content);
};

/// The way back: what the service calls with its requests. Empty until the engine fills it.
struct BarrierfreeAbilityClient {
    static BarrierfreeAbilityClient& GetInstance();

    std::function<bool(BarrierfreeNodeInfo&)> fillNodeInfo;
    std::function<bool(BarrierfreeAction&)> performAction;
};

}  // namespace KIVO
