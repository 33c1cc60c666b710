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

/// An accessibility service that listens, and keeps what it is sent.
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

    /// Returns all events since the last call. Sends one of its own and waits for it, so that none
    /// is still on its way.
    std::vector<BarrierfreeEvent> TakeSentEvents() {
        auto last = std::make_unique<BarrierfreeEvent>();
        AccessibilityClient::GetInstance()->SendBarrierfreeAsyncEvent(last);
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
    jobject lastContent = nullptr;
};

}  // namespace KIVO::QOR
