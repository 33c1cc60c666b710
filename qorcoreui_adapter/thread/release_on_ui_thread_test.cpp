/*
 * Checks on which thread and at what moment ReleaseOnUiThread deletes an object, without a
 * director and with one. The destructor of a small probe writes its thread id into a variable of
 * the test, so that variable must outlive the probe.
 */
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

#include <thread>

#include "testing/engine_fixture.h"

namespace KIVO::QOR {
namespace {

/// Tells which thread has deleted it.
struct Object {
    std::thread::id& deletingThread;
    ~Object() { deletingThread = std::this_thread::get_id(); }
};

TEST(ReleaseOnUiThread, DoesNotMakeCallingThreadTheUIThread) {
    if (QORUIDirector::GetExistingInstance() != nullptr) {
        GTEST_SKIP() << "an earlier test has made a director for the whole process";
    }
    std::thread([] {
        // With a message loop, the thread could become the UI thread.
        const std::unique_ptr<ThreadLooper> looper = ThreadLooper::Create();
        std::thread::id deletingThread;
        ReleaseOnUiThread(new Object{deletingThread});
        EXPECT_EQ(deletingThread, std::this_thread::get_id()) << "there is no UI thread yet";
    }).join();
    EXPECT_EQ(QORUIDirector::GetExistingInstance(), nullptr);
}

using ReleaseOnUiThreadTest = EngineFixture;

TEST_F(ReleaseOnUiThreadTest, DeletesInLaterMessageFromAnyThread) {
    // A default id belongs to no running thread, so here it means that the object is not deleted
    // yet.
    const std::thread::id noThread;
    std::thread::id deletingThread;
    const auto release = [&] { ReleaseOnUiThread(new Object{deletingThread}); };
    // On the UI thread, and on another.
    const std::function<void()> releases[] = {release, [&] { std::thread(release).join(); }};
    for (const auto& releaseObject : releases) {
        deletingThread = noThread;
        // The release happens inside a running message, which must end before the object goes. In
        // the second case, join blocks this thread until the other one has posted.
        Director().PostUIThread([&] {
            releaseObject();
            EXPECT_EQ(deletingThread, noThread);
        });
        RunTasks();
        EXPECT_EQ(deletingThread, std::this_thread::get_id());
    }
}

}  // namespace
}  // namespace KIVO::QOR
