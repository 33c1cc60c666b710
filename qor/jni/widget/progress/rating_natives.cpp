#include <algorithm>

#include "kivo_qor_components_Rating.h"
#include "qor/jni/callback/jni_callback.h"
#include "qor/widget/progress/ui_rating.h"
#include "qorcoreui_adapter/jni/native.h"

namespace KIVO::QOR {

namespace {

constexpr Receiver<UIRating> SELF;
constexpr ListenerField RATING_CHANGED_LISTENER{
    "mRatingChangeListener", "Lkivo/qor/components/Rating$RatingChangedListener;"};
constexpr const char* RATING_SIGNATURE = "(Lkivo/qor/components/Rating;)V";

}  // namespace

#define NATIVE_CLASS kivo_qor_components_Rating

STATIC_NATIVE(jlong, nativeGetRatingHandle) {
    return ToHandle(new UIRating());
}

SETTER(nativeSetScore, jfloat, SetRating)
GETTER(nativeGetRating, jfloat, GetRating)
SETTER(nativeSetGrainSize, jfloat, SetStepSize)
GETTER(nativeGetGrainSize, jfloat, GetStepSize)
SETTER(nativeSetIsIndicator, jboolean, SetIsIndicator)
GETTER(nativeIsIndicator, jboolean, IsIndicator)
SETTER(nativeSetFilledElement, jlong, SetFilledElement)
SETTER(nativeSetUnfilledElement, jlong, SetUnfilledElement)
SETTER(nativeSetHalfFilledElement, jlong, SetHalfFilledElement)
GETTER(nativeGetRatingItems, jint, GetStarsNum)

NATIVE(void, nativeSetRatingItems, jlong handle, jint count) {
    if (UIRating* rating = SELF(handle)) {
        // The count has 8 bits, so 300 sets 44 stars. Hosts may rely on that.
        rating->SetStarsNum(static_cast<uint8_t>(std::max(count, 0)));
    }
}

NATIVE(void, nativeSetRatingChangesListener, jlong handle, jobject listener) {
    if (UIRating* rating = SELF(handle)) {
        const JniCallbackInterface hostListener(env, handle, hostSelf, RATING_CHANGED_LISTENER,
                                                listener != nullptr);
        rating->SetRatingChangedListener(
            hostListener.Method("onProgressChanged", "(Lkivo/qor/components/Rating;IZ)V"));
        rating->SetTouchStartListener(
            hostListener.Method("onStartTrackingTouch", RATING_SIGNATURE));
        rating->SetTouchEndListener(hostListener.Method("onStopTrackingTouch", RATING_SIGNATURE));
    }
}

}  // namespace KIVO::QOR
