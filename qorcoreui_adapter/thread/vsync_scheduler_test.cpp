#include "qorcoreui_adapter/thread/vsync_scheduler.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

class Display : public VsyncScheduler {
public:
    int requests = 0;
    bool works = true;
    bool answersAtOnce = false;

protected:
    bool RequestVsyncPlatform() override {
        ++requests;
        if (answersAtOnce) {
            OnVsync(1);
        }
        return works;
    }
};

TEST(VsyncScheduler, FirstCallbackStaysUntilItsTick) {
    Display display;
    long long first = 0;
    long long second = 0;
    EXPECT_TRUE(display.RequestVsync([&](long long time) { first = time; }));
    EXPECT_TRUE(display.RequestVsync([&](long long time) { second = time; }));
    EXPECT_EQ(display.requests, 1);
    display.OnVsync(5);
    EXPECT_EQ(first, 5);
    EXPECT_EQ(second, 0);

    EXPECT_TRUE(display.RequestVsync([&](long long time) { second = time; }));
    EXPECT_EQ(display.requests, 2);
    display.OnVsync(6);
    EXPECT_EQ(second, 6);
}

TEST(VsyncScheduler, FailedRequestIsNotPending) {
    Display display;
    display.works = false;
    EXPECT_FALSE(display.RequestVsync([](long long) { FAIL(); }));
    display.works = true;
    display.answersAtOnce = true;
    long long tick = 0;
    EXPECT_TRUE(display.RequestVsync([&](long long time) { tick = time; }));
    EXPECT_EQ(tick, 1);
}

TEST(VsyncScheduler, LogsTickAndRequestWithoutCallback) {
    Display display;
    testing::internal::CaptureStdout();
    display.OnVsync(1);
    EXPECT_FALSE(display.RequestVsync(nullptr));
    // The fields (Output)(60) are in every line of the log.
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)VsyncScheduler:frameCallback_ is null.\n"
              "[ERROR][QOR](Output)(60)VsyncScheduler:callback is null.\n");
    EXPECT_EQ(display.requests, 0);
}

}  // namespace
}  // namespace KIVO::QOR
