#include "qor/jni/widget/scroll/host_rebound_params.h"

#include "qorcoreui_adapter/jni/host_fields.h"

namespace KIVO::QOR {

void WriteReboundParams(JNIEnv* env, jobject target, const OverscrollParams& params) {
    enum : size_t { PERCENT, RATE, REMAIN_VISIBLE, COUNT };
    static HostFields<COUNT> fields(
        {{{"overscrollPercent", "I"}, {"overscrollRate", "F"}, {"remainVisiblePercent", "I"}}});
    HostFields<COUNT>::Ids ids;
    if (target == nullptr || !fields.FindOf(env, target, ids)) {
        return;
    }
    env->SetIntField(target, ids[PERCENT], params.overscrollPercent);
    env->SetFloatField(target, ids[RATE], params.overscrollRate);
    env->SetIntField(target, ids[REMAIN_VISIBLE], params.remainVisiblePercent);
}

}  // namespace KIVO::QOR
