#pragma once

#include "qor/event/multimodal_event_impl.h"

namespace KIVO::QOR {

/// A turn of the crown, by `rotationValue` steps. UnifiedNonTouchScroller::VP_PER_STEP tells how
/// far a step scrolls.
struct RotationEvent : MultimodalEventImpl {
    RotationEvent(float value, int32_t sourceDevice, std::wstring deviceId, int32_t inputDeviceId,
                  uint64_t occurredTime)
        : MultimodalEventImpl(sourceDevice, std::move(deviceId), inputDeviceId, occurredTime) {
        rotationValue = value;
    }

    static RotationEvent obtain(float value, int32_t sourceDevice, std::wstring deviceId,
                                int32_t inputDeviceId, uint64_t occurredTime) {
        return RotationEvent(value, sourceDevice, std::move(deviceId), inputDeviceId, occurredTime);
    }
};

}  // namespace KIVO::QOR
