#include "qorcoreui_adapter/thread/vsync_scheduler_adapter.h"

#include "qorcoreui_adapter/host/host_call.h"
#include "testing/host_fixture.h"

namespace KIVO::QOR {
namespace {

/// The host's display keeps the last request's token.
class VsyncSchedulerAdapterTest : public HostFixture {
protected:
    VsyncSchedulerAdapterTest() {
        displayType_ = env_->FindClass("java/util/LongSummaryStatistics");
        display_ = env_->NewObject(displayType_, env_->GetMethodID(displayType_, "<init>", "()V"));
        adapter_ = env_->FindClass("kivo/qor/vsync/VsyncSchedulerNativeAdapter");
        SetDisplay(display_);
    }

    void SetDisplay(jobject display) {
        jmethodID setDisplay =
            env_->GetStaticMethodID(adapter_, "setDisplay", "(Ljava/util/function/LongConsumer;)V");
        HostCall()->CallStaticVoidMethod(adapter_, setDisplay, display);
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
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:The target object has been "
              "released.\n");
}

TEST_F(VsyncSchedulerAdapterTest, ARequestThatTheHostThrowsAtReachesItAgain) {
    SetDisplay(nullptr);  // the real clock needs a message loop, which this process does not load
    EXPECT_FALSE(scheduler_->RequestVsync([](long long) { FAIL(); }));
    EXPECT_FALSE(env_->ExceptionCheck());
    SetDisplay(display_);
    EXPECT_TRUE(scheduler_->RequestVsync([](long long) {}));
    EXPECT_EQ(Ask("getCount"), 1);
    Tick(Ask("getSum"), 1);
}

TEST_F(VsyncSchedulerAdapterTest, TheHostNeedNotListenToTheRenderThreadsIdentifiers) {
    VsyncSchedulerAdapter::Register(env_);
    testing::internal::CaptureStdout();
    scheduler_->PostRenderThreadInfo(1, 2);
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncSchedulerAdapter:can not find method "
              "postRenderThreadInfo.\n");
    EXPECT_FALSE(env_->ExceptionCheck());
}

}  // namespace
}  // namespace KIVO::QOR
