/*
 * Checks how VsyncScheduler pairs callbacks with ticks, without a host or a virtual machine. The
 * tests pass callbacks to RequestVsync and count how often it reaches the fake
 * RequestVsyncPlatform, then play the platform by calling OnVsync with a time. Two switches of the
 * fake make a request fail, or be answered before it returns.
 */
#include "qorcoreui_adapter/thread/vsync_scheduler.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

/// Counts the requests, and sends none.
class TestScheduler : public VsyncScheduler {
public:
    int requests = 0;
    bool requestsSucceed = true;
    bool answersAtOnce = false;  // whether the tick comes during the request

protected:
    bool RequestVsyncPlatform() override {
        ++requests;
        // RequestVsync must have stored the callback before it gets here, or this tick would find
        // none.
        if (answersAtOnce) {
            OnVsync(1);
        }
        return requestsSucceed;
    }
};

TEST(VsyncScheduler, FirstCallbackStaysUntilItsTick) {
    TestScheduler scheduler;
    long long first = 0;
    long long second = 0;
    EXPECT_TRUE(scheduler.RequestVsync([&](long long time) { first = time; }));
    EXPECT_TRUE(scheduler.RequestVsync([&](long long time) { second = time; }));
    EXPECT_EQ(scheduler.requests, 1);
    scheduler.OnVsync(5);
    EXPECT_EQ(first, 5);
    EXPECT_EQ(second, 0);

    // The tick at 5 used up the first callback, so this one is accepted and causes request 2.
    EXPECT_TRUE(scheduler.RequestVsync([&](long long time) { second = time; }));
    EXPECT_EQ(scheduler.requests, 2);
    scheduler.OnVsync(6);
    EXPECT_EQ(second, 6);
}

TEST(VsyncScheduler, FailedRequestIsNotPending) {
    TestScheduler scheduler;
    scheduler.requestsSucceed = false;
    EXPECT_FALSE(scheduler.RequestVsync([](long long) { FAIL(); }));
    // Had the failed request left its callback behind, the next call would send no request, and
    // `tick` would stay 0.
    scheduler.requestsSucceed = true;
    scheduler.answersAtOnce = true;
    long long tick = 0;
    EXPECT_TRUE(scheduler.RequestVsync([&](long long time) { tick = time; }));
    EXPECT_EQ(tick, 1);
}

TEST(VsyncScheduler, LogsTickAndRequestWithoutCallback) {
    TestScheduler scheduler;
    testing::internal::CaptureStdout();
    scheduler.OnVsync(1);
    EXPECT_FALSE(scheduler.RequestVsync(nullptr));
    // The fields (Output)(60) are in every line of the log.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncScheduler:frameCallback_ is null.\n"
              "[ERROR][QOR](Output)(60)VsyncScheduler:callback is null.\n");
    EXPECT_EQ(scheduler.requests, 0);
}

}  // namespace
}  // namespace KIVO::QOR
