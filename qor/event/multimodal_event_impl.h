#pragma once

#include <cstdint>
#include <string>
#include <utility>

namespace KIVO::QOR {

/// The kinds of input device that the engine distinguishes. It passes other numbers on unchanged.
namespace SourceDevice {
inline constexpr int32_t TOUCH = -1;
inline constexpr int32_t KEYBOARD = 1;
inline constexpr int32_t MOUSE = 2;
inline constexpr int32_t ROTATION = 5;
}  // namespace SourceDevice

/// The common base of key, mouse and rotation events. It has the steps of both the wheel and the
/// crown, because UnifiedNonTouchScroller scrolls by either.
struct MultimodalEventImpl {
    MultimodalEventImpl() = default;
    MultimodalEventImpl(int32_t sourceDevice, std::wstring deviceId, int32_t inputDeviceId,
                        uint64_t occurredTime)
        : sourceDevice(sourceDevice),
          deviceId(std::move(deviceId)),
          inputDeviceId(inputDeviceId),
          occurredTime(occurredTime) {}
    MultimodalEventImpl(const MultimodalEventImpl&) = default;
    MultimodalEventImpl& operator=(const MultimodalEventImpl&) = default;
    virtual ~MultimodalEventImpl() = default;

    int32_t sourceDevice = 0;
    std::wstring deviceId;      ///< The name of the device.
    int32_t inputDeviceId = 0;  ///< The number of the device.
    uint64_t occurredTime = 0;  ///< The host's time stamp. The engine does not use it.
    float rotationValue = 0;    ///< Rotation events: the steps by which the crown turned.
    float scrollX = 0;          ///< Mouse events: the steps by which the wheel turned sideways.
    float scrollY = 0;          ///< Mouse events: the steps by which the ordinary wheel turned.
    int64_t hostEvent = 0;      ///< The host's mouse event object, which the host owns, or 0.
};

}  // namespace KIVO::QOR
