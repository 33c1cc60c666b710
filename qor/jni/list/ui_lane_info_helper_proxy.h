#pragma once

#include <jni.h>

#include "qor/list/layout/grid/ui_lane_info_helper.h"

namespace KIVO::QOR {

/// The engine's side of a host LaneInfoHelper. Both getters return 0 if the host object is gone or
/// throws. They do not log a missing host object, because a grid calls them very often.
class UILaneInfoHelperProxyImpl final : public UILaneInfoHelper {
public:
    UILaneInfoHelperProxyImpl(JNIEnv* env, jobject hostHelper);

    int GetLaneSize(int position) override;  // how many lanes the item spans
    int GetLaneIndex(int position, int laneCount) override;

private:
    int CallHostOrZero(const char* hook, jmethodID method, auto... arguments) const;

    const jmethodID laneSize_, laneIndex_;
};

}  // namespace KIVO::QOR
