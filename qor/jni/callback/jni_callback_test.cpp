// Tests for what the Java tests can't check: the calls of releaseLink, missing host classes, and
// the names in a trace.

#include "qor/jni/callback/jni_callback.h"

#include "qor/device/multimodal_event.h"
#include "qor/gesture/gesture_info.h"
#include "qor/jni/callback/host_events.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

class JniCallbackTest : public HostFixture {
protected:
    /// Counts the calls of releaseLink from now on. With such a call, the engine tells the host
    /// that it no longer uses the host objects that it has looked up.
    void CountReleases() {
        releases_ = 0;
        calls_.CallStaticVoidMethodV = [](JNIEnv*, jclass, jmethodID method, va_list) {
            releases_ += method == JobjHolder::sReleaseLinkMethod_;
        };
    }

    static inline int releases_ = 0;
};

TEST_F(JniCallbackTest, ListenersReleaseLinksTwice) {
    CountReleases();
    const jobject text = env_->NewStringUTF("abc");  // as a host object that is a listener
    constexpr jlong UNKNOWN_HANDLE = 1;
    const std::function<float()> listener =
        JniCallbackInterface(env_, UNKNOWN_HANDLE, text).Method("length", "()I");
    EXPECT_EQ(listener(), -1);  // the default, as no host object has this handle
    EXPECT_EQ(releases_, 2);    // some hosts expect the second one
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(JniCallbackTest, PlainCallsReleaseLinksOnce) {
    CountReleases();
    const jobject text = env_->NewStringUTF("abc");
    EXPECT_EQ(JniJavaCaller(env_, text, "length", "()I").Call<int>(text), 3);
    EXPECT_EQ(releases_, 1);
    EXPECT_FALSE(JniJavaCaller(env_, text, "missing", "()Z").Call<bool>(text));
    EXPECT_EQ(releases_, 2);
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(JniCallbackTest, TraceNamesClassAndMethod) {
    const HostCall host;
    const jobject text = env_->NewStringUTF("abc");
    const jmethodID length = FindMethod(env_, text, "length", "()I");
    EXPECT_EQ(GetTraceName(host, text, length), "java.lang.String.length");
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
