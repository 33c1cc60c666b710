#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

#include <thread>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

struct Owned {
    std::thread::id& releasedOn;
    ~Owned() { releasedOn = std::this_thread::get_id(); }
};

TEST(ReleaseOnUiThread, DoesNotMakeItsCallerTheUIThread) {
    if (QORUIDirector::GetExistingInstance() != nullptr) {
        GTEST_SKIP() << "an earlier test has made a director for the whole process";
    }
    std::thread([] {
        const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();
        std::thread::id releasedOn;
        ReleaseOnUiThread(new Owned{releasedOn});
        EXPECT_EQ(releasedOn, std::this_thread::get_id());
    }).join();
    EXPECT_EQ(QORUIDirector::GetExistingInstance(), nullptr);
}

using ReleaseOnUiThreadTest = EngineFixture;

TEST_F(ReleaseOnUiThreadTest, DeletesInAMessageOfItsOwnFromAnyThread) {
    const std::thread::id none;
    std::thread::id releasedOn;
    const auto release = [&] { ReleaseOnUiThread(new Owned{releasedOn}); };
    const std::function<void()> ways[] = {release, [&] { std::thread(release).join(); }};
    for (const auto& way : ways) {
        releasedOn = none;
        Director().PostUIThread([&] {
            way();
            EXPECT_EQ(releasedOn, none);
        });
        RunTasks();
        EXPECT_EQ(releasedOn, std::this_thread::get_id());
    }
}

}  // namespace
}  // namespace KIVO::QOR
