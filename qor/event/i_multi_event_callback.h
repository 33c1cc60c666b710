#pragma once

#include <vector>

#include "qor/device/subscribe_events.h"

namespace KIVO::QOR {

/// Passes the subscriptions of a scene to the platform's multimodal input service. After each
/// subscription, `records` are all records of the scene; after each unsubscription, those that were
/// removed. The engine ignores the results.
class IMultiEventCallback {
public:
    virtual ~IMultiEventCallback() = default;

    virtual bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                                      bool subscribe) = 0;
    virtual bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                        bool subscribe) = 0;
};

}  // namespace KIVO::QOR
