#include "qor/device/accessibility_service.h"

namespace KIVO {

std::shared_ptr<AccessibilitySystemAbilityClient> AccessibilitySystemAbilityClient::GetInstance(
    jobject) {
    return nullptr;
}

bool AccessibilitySystemAbilityClient::IsAccessibilityEnabled() {
    return false;
}

bool AccessibilitySystemAbilityClient::SendBarrierfreeEvent(const BarrierfreeEvent&, jobject) {
    return true;
}

bool AccessibilitySystemAbilityClient::SendBarrierfreeEvent(const BarrierfreeEvent&, jobject,
                                                            jobject) {
    return true;
}

BarrierfreeAbilityClient& BarrierfreeAbilityClient::GetInstance() {
    static BarrierfreeAbilityClient instance;
    return instance;
}

}  // namespace KIVO
