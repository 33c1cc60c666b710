/*
 * Answers a grid's questions about lanes by calling a host object through JNI. Both getters go
 * through one helper, which looks up the host object anew for each question.
 */
#include "qor/jni/list/ui_lane_info_helper_proxy.h"

#include "qor/jni/callback/hook_call.h"

namespace KIVO::QOR {

UILaneInfoHelperProxyImpl::UILaneInfoHelperProxyImpl(JNIEnv* env, jobject hostHelper)
    : laneSize_(FindMethod(env, hostHelper, "getLaneCountAt", "(I)I")),
      laneIndex_(FindMethod(env, hostHelper, "getLaneIndex", "(II)I")) {}

int UILaneInfoHelperProxyImpl::CallHostOrZero(const char* hook, jmethodID method,
                                              auto... arguments) const {
    const HookCall call("UILaneInfoHelperProxy", hook);
    // The host object is looked up only if `call` tests true. Otherwise the answer is 0 at once.
    return call ? call.Call<jint>(call.Find(this), method, arguments...).value_or(0) : 0;
}

int UILaneInfoHelperProxyImpl::GetLaneSize(int position) {
    return CallHostOrZero(__func__, laneSize_, position);
}

int UILaneInfoHelperProxyImpl::GetLaneIndex(int position, int laneCount) {
    return CallHostOrZero(__func__, laneIndex_, position, laneCount);
}

}  // namespace KIVO::QOR
