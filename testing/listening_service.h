#pragma once

#include <algorithm>
#include <condition_variable>
#include <iterator>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "qor/accessibility/accessibility_client.h"

namespace KIVO::QOR {

/// An accessibility service that keeps the events that it receives.
struct ListeningService : AccessibilitySystemAbilityClient {
    bool IsAccessibilityEnabled() override { return enabled; }
    bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject context) override {
        return SendBarrierfreeEvent(event, context, nullptr);
    }
    bool SendBarrierfreeEvent(const BarrierfreeEvent& event, jobject, jobject content) override {
        const std::lock_guard lock(mutex);
        events.push_back(event);
        lastContent = content;
        arrived.notify_one();
        return true;
    }

    /// Returns the events that were sent since the last call. Another thread delivers them in their
    /// order. So this sends an event without a type, and waits until that has arrived.
    std::vector<BarrierfreeEvent> TakeSentEvents() {
        auto marker = std::make_unique<BarrierfreeEvent>();
        AccessibilityClient::GetInstance()->SendBarrierfreeAsyncEvent(marker);
        std::unique_lock lock(mutex);
        arrived.wait(lock, [&] { return !events.empty() && events.back().type == 0; });
        events.pop_back();
        return std::exchange(events, {});
    }

    std::vector<int> TakeSentTypes() {
        std::vector<int> types;
        std::ranges::transform(TakeSentEvents(), std::back_inserter(types),
                               &BarrierfreeEvent::type);
        return types;
    }

    bool enabled = true;
    std::mutex mutex;
    std::condition_variable arrived;
    std::vector<BarrierfreeEvent> events;
    jobject lastContent = nullptr;  // the host's content view that came with the last event
};

}  // namespace KIVO::QOR
