#include "qorcoreui/image/image_decoder_manager.h"

#include <atomic>
#include <chrono>
#include <future>

#include "gmock/gmock.h"
#include "platform/image/test_pictures.h"

namespace KIVO::QOR {

namespace {

class FakeDecoder : public ImageDecoder {
public:
    explicit FakeDecoder(std::function<void()> decode) : decode_(std::move(decode)) {}

    void SetBuffer(const char*, size_t) override {}
    void Decode(const DecodeInfo&) override { decode_(); }
    SizeT<int> GetSize() const override { return SizeT<int>(); }
    sk_sp<SkImage> GetImage() const override { return nullptr; }

private:
    std::function<void()> decode_;
};

/// Records the names of the tasks that were decoded, and of those whose callback was called, in
/// order.
class ImageDecoderManagerTest : public testing::Test {
protected:
    void Add(
        int64_t key, const std::string& name, std::function<void()> decode = [] {}) {
        auto task = std::make_shared<DecodeTask>(key);
        task->decoder = std::make_unique<FakeDecoder>([this, name, decode] {
            decoded_.push_back(name);
            decode();
        });
        task->callback = [this, name](std::unique_ptr<ImageDecoder>&) {
            finished_.push_back(name);
        };
        manager_.AddDecodeTask(task);
        EXPECT_EQ(task, nullptr);  // the manager has taken it
    }

    /// Adds a task that keeps the decoding thread busy until Release, and waits until that task has
    /// begun.
    void AddBusy(int64_t key) {
        Add(key, "busy", [this] {
            started_.set_value();
            release_.get_future().wait();
        });
        started_.get_future().wait();
    }
    void Release() { release_.set_value(); }

    /// Adds a last task, and waits until it is decoded.
    void WaitForAll() {
        // Shared, because the callback may still be inside set_value when the waiting is over.
        const auto done = std::make_shared<std::promise<void>>();
        auto last = std::make_shared<DecodeTask>(/*key=*/1000);  // no test uses this key
        last->decoder = std::make_unique<FakeDecoder>([] {});
        last->callback = [done](std::unique_ptr<ImageDecoder>&) { done->set_value(); };
        manager_.AddDecodeTask(last);
        done->get_future().wait();
    }

    // Written on the decoding thread. The test reads them only while that thread has nothing to do.
    std::vector<std::string> decoded_;
    std::vector<std::string> finished_;
    std::promise<void> started_;
    std::promise<void> release_;
    ImageDecoderManager manager_;
};

using testing::ElementsAre;

}  // namespace

TEST_F(ImageDecoderManagerTest, DecodesForTheTargetSizeOnItsOwnThread) {
    const std::string png = Media::EncodePng(Media::Quarters(64));
    std::unique_ptr<ImageDecoder> result;
    auto task = std::make_shared<DecodeTask>(/*key=*/1);
    task->decoder = ImageDecoder::Create();
    task->decoder->SetBuffer(png.data(), png.size());
    task->info.sourceSize = {64, 64};
    task->info.targetSize = {20, 30};
    const std::thread::id testThread = std::this_thread::get_id();
    task->callback = [&](std::unique_ptr<ImageDecoder>& decoder) {
        EXPECT_NE(std::this_thread::get_id(), testThread);
        result = std::move(decoder);
    };
    manager_.AddDecodeTask(task);
    WaitForAll();
    ASSERT_TRUE(result != nullptr && result->GetImage() != nullptr);
    // The largest square that fits into the target.
    EXPECT_EQ(result->GetImage()->dimensions(), SkISize::Make(20, 20));
}

TEST_F(ImageDecoderManagerTest, NewTaskReplacesQueuedTaskWithSameKey) {
    AddBusy(/*key=*/0);
    Add(/*key=*/1, "first");
    Add(/*key=*/2, "second");
    Add(/*key=*/1, "newer first");
    Release();
    WaitForAll();
    EXPECT_THAT(decoded_, ElementsAre("busy", "second", "newer first"));
    EXPECT_THAT(finished_, ElementsAre("busy", "second", "newer first"));
}

TEST_F(ImageDecoderManagerTest, CancelledTaskDoesNotCallBack) {
    AddBusy(/*key=*/1);
    Add(/*key=*/2, "queued");
    manager_.RemoveTaskByKey(1);
    manager_.RemoveTaskByKey(2);
    manager_.RemoveTaskByKey(3);  // there is no such task
    Release();
    WaitForAll();
    EXPECT_THAT(decoded_, ElementsAre("busy"));
    EXPECT_THAT(finished_, ElementsAre());
}

TEST_F(ImageDecoderManagerTest, TaskStaysCancelledWhenKeyIsReused) {
    AddBusy(/*key=*/1);
    manager_.RemoveTaskByKey(1);
    Add(/*key=*/1, "of another owner");
    Release();
    WaitForAll();
    EXPECT_THAT(finished_, ElementsAre("of another owner"));
}

TEST_F(ImageDecoderManagerTest, SameKeyIsDecodedAgainWhenAddedDuringDecoding) {
    AddBusy(/*key=*/1);
    Add(/*key=*/1, "newer");
    Release();
    WaitForAll();
    EXPECT_THAT(finished_, ElementsAre("busy", "newer"));
}

TEST_F(ImageDecoderManagerTest, TaskWithoutCallbackIsDropped) {
    auto task = std::make_shared<DecodeTask>(/*key=*/1);
    task->decoder = std::make_unique<FakeDecoder>([] {});
    const std::weak_ptr<DecodeTask> link = task;
    manager_.AddDecodeTask(task);
    WaitForAll();
    EXPECT_TRUE(link.expired());
}

TEST_F(ImageDecoderManagerTest, TaskWithoutDecoderStaysWithTheCaller) {
    std::shared_ptr<DecodeTask> task;
    manager_.AddDecodeTask(task);  // null is ignored

    task = std::make_shared<DecodeTask>(/*key=*/1);
    manager_.AddDecodeTask(task);
    EXPECT_NE(task, nullptr);
}

TEST_F(ImageDecoderManagerTest, DestroyedTaskMayCallTheManager) {
    // The first task is replaced, the second decoded, and the third cancelled. Each holds an
    // `owner` that calls the manager when it is destroyed, with a key that no task has. If the
    // manager's mutex were locked then, the test would hang.
    AddBusy(/*key=*/0);
    for (const int64_t key : {1, 1, 2}) {
        auto task = std::make_shared<DecodeTask>(key);
        task->decoder = std::make_unique<FakeDecoder>([] {});
        const std::shared_ptr<void> owner(nullptr, [this](void*) { manager_.RemoveTaskByKey(9); });
        task->callback = [owner](std::unique_ptr<ImageDecoder>&) {};
        manager_.AddDecodeTask(task);
    }
    manager_.RemoveTaskByKey(2);
    Release();
    WaitForAll();
}

TEST(ImageDecoderManager, DestructorReleasesQueuedTasks) {
    constexpr int COUNT = 50;
    std::atomic<int> ended = 0;
    {
        ImageDecoderManager manager;
        for (int key = 0; key < COUNT; key++) {
            auto task = std::make_shared<DecodeTask>(key);
            // Slow, so that most tasks are still queued when the manager ends.
            task->decoder = std::make_unique<FakeDecoder>(
                [] { std::this_thread::sleep_for(std::chrono::milliseconds(5)); });
            // Its deleter runs when the task is destroyed.
            const std::shared_ptr<void> owner(nullptr, [&, key](void*) {
                manager.RemoveTaskByKey(key);
                ended++;
            });
            task->callback = [owner](std::unique_ptr<ImageDecoder>&) {};
            manager.AddDecodeTask(task);
        }
    }
    EXPECT_EQ(ended, COUNT);
}

}  // namespace KIVO::QOR
