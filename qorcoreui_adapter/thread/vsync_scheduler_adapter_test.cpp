#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

#include <string>

#include "qorcoreui_adapter/host/cur_java_vm.h"
#include "qorcoreui_adapter/host/host_call.h"
#include "qorcoreui_adapter/host/jobj_holder.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

/// What the log has before the message of each error.
const std::string ERROR_HEADER = "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:";

/// The host's display is a LongSummaryStatistics: it counts the requests and adds up their tokens.
/// After one request, the sum is the token of that request.
///
/// `calls_` are the JNI functions, which a test can replace.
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

    /// Returns what a getter of the display returns.
    jlong GetFromDisplay(const char* getter) {
        jmethodID method = env_->GetMethodID(displayType_, getter, "()J");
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

TEST_F(VsyncSchedulerAdapterTest, HostTickCallsFirstCallback) {
    long long tick = 0;
    EXPECT_TRUE(scheduler_->RequestVsync([&](long long timestampNs) { tick = timestampNs; }));
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_EQ(GetFromDisplay("getCount"), 1);

    Tick(GetFromDisplay("getSum"), /*timestampNs=*/123);
    EXPECT_EQ(tick, 123);
}

TEST_F(VsyncSchedulerAdapterTest, TickForDestroyedSchedulerIsLogged) {
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    scheduler_.reset();

    testing::internal::CaptureStdout();
    Tick(GetFromDisplay("getSum"), /*timestampNs=*/123);
    Tick(/*token=*/0, /*timestampNs=*/123);  // 0 stands for no scheduler
    const std::string line = ERROR_HEADER + "The target object has been released.\n";
    EXPECT_EQ(testing::internal::GetCapturedStdout(), line + line);
}

TEST_F(VsyncSchedulerAdapterTest, FailedRegisterIsLoggedAndLeavesNoException) {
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
        const JNINativeInterface_ originalCalls = calls_;
        c.breakHost(calls_);
        testing::internal::CaptureStdout();
        EXPECT_FALSE(VsyncSchedulerAdapter::Register(env_));
        EXPECT_EQ(testing::internal::GetCapturedStdout(), ERROR_HEADER + c.message);
        EXPECT_FALSE(env_->ExceptionCheck()) << c.message;
        calls_ = originalCalls;
    }
}

TEST_F(VsyncSchedulerAdapterTest, RequestFailsWithoutVirtualMachine) {
    JavaVM* vm = CurJavaVM::GetInstance()->GetJavaVM();
    CurJavaVM::GetInstance()->SetJavaVM(nullptr);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), ERROR_HEADER + "jvm is null.\n");
    CurJavaVM::GetInstance()->SetJavaVM(vm);
}

TEST_F(VsyncSchedulerAdapterTest, RequestReachesHostAfterEarlierHostException) {
    const JNINativeInterface_ originalCalls = calls_;
    calls_.CallStaticVoidMethodV = [](JNIEnv* env, jclass, jmethodID, va_list) {
        env->ThrowNew(env->FindClass("java/lang/IllegalStateException"), "no display");
    };
    EXPECT_FALSE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_FALSE(env_->ExceptionCheck());

    calls_ = originalCalls;
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) {}));
    EXPECT_EQ(GetFromDisplay("getCount"), 1);
    Tick(GetFromDisplay("getSum"), /*timestampNs=*/1);  // deletes the token
}

TEST_F(VsyncSchedulerAdapterTest, MissingPostRenderThreadInfoOfHostIsOnlyLogged) {
    VsyncSchedulerAdapter::Register(env_);  // finds the host class

    testing::internal::CaptureStdout();
    scheduler_->PostRenderThreadInfo(/*firstId=*/1, /*secondId=*/2);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              ERROR_HEADER + "can not find method postRenderThreadInfo.\n");
    EXPECT_FALSE(env_->ExceptionCheck());
}

/// A listener may call a setter that requests a tick. The request must not call the host's
/// releaseLink, as most calls to the host do: the host would then release the objects that the
/// engine has found for the listener, which still uses them.
TEST_F(VsyncSchedulerAdapterTest, RequestDoesNotReleaseHostLinks) {
    ASSERT_TRUE(JobjHolder::Initialize(env_));
    static int releaseLinkCalls;
    static auto originalCall = calls_.CallStaticVoidMethodV;
    calls_.CallStaticVoidMethodV = [](JNIEnv* env, jclass type, jmethodID method, va_list values) {
        releaseLinkCalls += method == JobjHolder::sReleaseLinkMethod_ ? 1 : 0;
        originalCall(env, type, method, values);
    };
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) {}));
    EXPECT_EQ(releaseLinkCalls, 0);
    Tick(GetFromDisplay("getSum"), /*timestampNs=*/1);
    EXPECT_EQ(releaseLinkCalls, 2);  // by GetFromDisplay and Tick, so the count works
}

}  // namespace
}  // namespace KIVO::QOR
