// Tests for what the Java tests can't check: the calls of releaseLink, and missing host classes.

#include "qor/jni/callback/jni_callback.h"

#include <utility>

#include "qor/device/multimodal_event.h"
#include "qor/gesture/gesture_info.h"
#include "qor/jni/callback/host_events.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

using JniCallbackTest = HostFixture;

TEST_F(JniCallbackTest, ListenersReleaseLinksTwiceAndPlainCallsOnce) {
    // releaseLink tells the host that a call no longer uses its objects. Some hosts expect it twice
    // after the call of a listener.
    static int releases;
    releases = 0;
    calls_.CallStaticVoidMethodV = [](JNIEnv*, jclass, jmethodID method, va_list) {
        releases += method == JobjHolder::sReleaseLinkMethod_;
    };
    const jobject text = env_->NewStringUTF("abc");
    constexpr jlong UNKNOWN_HANDLE = 1;
    const std::function<float()> listener =
        JniCallbackInterface(env_, UNKNOWN_HANDLE, text).Method("length", "()I");
    EXPECT_EQ(listener(), -1);  // the default, as no host object has this handle
    EXPECT_EQ(std::exchange(releases, 0), 2);

    EXPECT_EQ(JniJavaCaller(env_, text, "length", "()I").Call<int>(text), 3);
    EXPECT_FALSE(JniJavaCaller(env_, text, "missing", "()Z").Call<bool>(text));
    EXPECT_EQ(releases, 2);  // one for each call
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(JniCallbackTest, EventsAreNullUntilTheirClassIsFound) {
    const HostCall host;
    MultimodalEvent speech;
    speech.type = MultimodalEvent::SPEECH;
    const auto findClass = calls_.FindClass;
    calls_.FindClass = Fail<jclass>;
    EXPECT_EQ(JniNative2Java(host, DragInfo()), nullptr);
    EXPECT_EQ(JniNative2Java(host, speech), nullptr);
    EXPECT_FALSE(env_->ExceptionCheck());

    calls_.FindClass = findClass;
    EXPECT_NE(JniNative2Java(host, DragInfo()), nullptr);
    EXPECT_NE(JniNative2Java(host, speech), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
