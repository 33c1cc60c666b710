#pragma once

#include <vector>

#include "qor/device/subscribe_events.h"

namespace KIVO::QOR {

/// Tells the platform's multimodal input service what a scene listens for: all records after each
/// subscription, and those that were removed after each unsubscription.
class IMultiEventCallback {
public:
    virtual ~IMultiEventCallback() = default;

    virtual bool SubscribeVoiceEvents(const std::vector<VoiceSubscribeEvent>& records,
                                      bool subscribe) = 0;
    virtual bool SubscribeGestureEvents(const std::vector<GestureSubscribeEvent>& records,
                                        bool subscribe) = 0;
};

}  // namespace KIVO::QOR
