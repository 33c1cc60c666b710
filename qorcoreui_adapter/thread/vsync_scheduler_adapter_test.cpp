#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

const std::string ERROR_HEADER = "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:";

/// The host's display counts the requests and adds up their tokens.
class VsyncSchedulerAdapterTest : public HostFixture {
protected:
    VsyncSchedulerAdapterTest() {
        displayType_ = env_->FindClass("java/util/LongSummaryStatistics");
        display_ = env_->NewObject(displayType_, env_->GetMethodID(displayType_, "<init>", "()V"));
        adapter_ = env_->FindClass("kivo/qor/vsync/VsyncSchedulerNativeAdapter");
        jmethodID setDisplay =
            env_->GetStaticMethodID(adapter_, "setDisplay", "(Ljava/util/function/LongConsumer;)V");
        HostCall()->CallStaticVoidMethod(adapter_, setDisplay, display_);
    }

    jlong Ask(const char* question) {
        jmethodID method = env_->GetMethodID(displayType_, question, "()J");
        return HostCall()->CallLongMethod(display_, method);
    }

    void Tick(jlong token, jlong timestampNs) {
        jmethodID tick = env_->GetStaticMethodID(adapter_, "tick", "(JJ)V");
        HostCall()->CallStaticVoidMethod(adapter_, tick, token, timestampNs);
    }

    jclass displayType_;
    jobject display_;
    jclass adapter_;
    std::shared_ptr<VsyncScheduler> scheduler_ = std::make_shared<VsyncSchedulerAdapter>();
};

TEST_F(VsyncSchedulerAdapterTest, TheHostAnswersARequestWithItsTick) {
    long long tick = 0;
    EXPECT_TRUE(scheduler_->RequestVsync([&](long long timestampNs) { tick = timestampNs; }));
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_EQ(Ask("getCount"), 1);
    Tick(Ask("getSum"), 123);
    EXPECT_EQ(tick, 123);
}

TEST_F(VsyncSchedulerAdapterTest, ATickForASchedulerThatIsGoneIsLogged) {
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    scheduler_.reset();
    testing::internal::CaptureStdout();
    Tick(Ask("getSum"), 123);
    Tick(0, 123);
    const std::string line = ERROR_HEADER + "The target object has been released.\n";
    EXPECT_EQ(testing::internal::GetCapturedStdout(), line + line);
}

TEST_F(VsyncSchedulerAdapterTest, AHostClassThatCannotBeBoundIsLoggedAndLeavesNoException) {
    const struct {
        void (*breakHost)(JNINativeInterface_& calls);
        const char* message;
    } cases[] = {
        {[](auto& calls) { calls.FindClass = Fail<jclass>; }, "can not find class.\n"},
        {[](auto& calls) { calls.NewGlobalRef = Fail<jobject>; }, "NewGlobalRef failed.\n"},
        {[](auto& calls) { calls.GetStaticMethodID = Fail<jmethodID>; },
         "can not find method requestVsync.\n"},
        {[](auto& calls) { calls.RegisterNatives = Fail<jint>; }, "RegisterNatives failed.\n"},
    };
    for (const auto& c : cases) {
        const JNINativeInterface_ sound = calls_;
        c.breakHost(calls_);
        testing::internal::CaptureStdout();
        EXPECT_FALSE(VsyncSchedulerAdapter::Register(env_));
        EXPECT_EQ(testing::internal::GetCapturedStdout(), ERROR_HEADER + c.message);
        EXPECT_FALSE(env_->ExceptionCheck()) << c.message;
        calls_ = sound;
    }
}

TEST_F(VsyncSchedulerAdapterTest, WithoutAHostARequestFails) {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    CurJavaVM::GetInstance()->SetJavaVM(nullptr);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), ERROR_HEADER + "jvm is null.\n");
    CurJavaVM::GetInstance()->SetJavaVM(vm);
}

TEST_F(VsyncSchedulerAdapterTest, ARequestThatTheHostThrowsAtReachesItAgain) {
    const JNINativeInterface_ sound = calls_;
    calls_.CallStaticVoidMethodV = [](JNIEnv* env, jclass, jmethodID, va_list) {
        env->ThrowNew(env->FindClass("java/lang/IllegalStateException"), "no display");
    };
    EXPECT_FALSE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_FALSE(env_->ExceptionCheck());
    calls_ = sound;
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) {}));
    EXPECT_EQ(Ask("getCount"), 1);
    Tick(Ask("getSum"), 1);
}

TEST_F(VsyncSchedulerAdapterTest, TheHostNeedNotListenToTheRenderThreadsIdentifiers) {
    VsyncSchedulerAdapter::Register(env_);
    testing::internal::CaptureStdout();
    scheduler_->PostRenderThreadInfo(1, 2);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              ERROR_HEADER + "can not find method postRenderThreadInfo.\n");
    EXPECT_FALSE(env_->ExceptionCheck());
}

TEST_F(VsyncSchedulerAdapterTest, ARequestLeavesTheLinksOfARunningListenerAlone) {
    ASSERT_TRUE(JobjHolder::Initialize(env_));
    static int released;
    static auto call = calls_.CallStaticVoidMethodV;
    calls_.CallStaticVoidMethodV = [](JNIEnv* env, jclass type, jmethodID method, va_list values) {
        released += method == JobjHolder::sReleaseLinkMethod_ ? 1 : 0;
        call(env, type, method, values);
    };
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) {}));
    EXPECT_EQ(released, 0);
    Tick(Ask("getSum"), 1);
    EXPECT_EQ(released, 2);
}

}  // namespace
}  // namespace KIVO::QOR
