#include "qorcoreui/image/image_decoder_manager.h"

#include <atomic>
#include <future>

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

/// Notes, in order, the names of the tasks that were decoded and that called back.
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
        EXPECT_EQ(task, nullptr);
    }

    /// Keeps the decoding thread busy with a first task until Release.
    void AddBusy(int64_t key) {
        Add(key, "busy", [this] {
            started_.set_value();
            release_.get_future().wait();
        });
        started_.get_future().wait();
    }
    void Release() { release_.set_value(); }

    void WaitForAll() {
        const auto done = std::make_shared<std::promise<void>>();
        auto last = std::make_shared<DecodeTask>(1000);
        last->decoder = std::make_unique<FakeDecoder>([] {});
        last->callback = [done](std::unique_ptr<ImageDecoder>&) { done->set_value(); };
        manager_.AddDecodeTask(last);
        done->get_future().wait();
    }

    // Only the decoding thread writes them; they are read when it waits or has done.
    std::vector<std::string> decoded_;
    std::vector<std::string> finished_;
    std::promise<void> started_;
    std::promise<void> release_;
    ImageDecoderManager manager_;
};

using testing::ElementsAre;

}  // namespace

TEST_F(ImageDecoderManagerTest, DecodesAPictureAsAskedOnItsOwnThread) {
    const std::string png = Media::EncodePng(Media::Quarters(64));
    std::unique_ptr<ImageDecoder> result;
    auto task = std::make_shared<DecodeTask>(1);
    task->decoder = ImageDecoder::Create();
    task->decoder->SetBuffer(png.data(), png.size());
    task->info.sourceSize = {64, 64};
    task->info.targetSize = {20, 30};
    task->callback = [&, own = std::this_thread::get_id()](std::unique_ptr<ImageDecoder>& decoder) {
        EXPECT_NE(std::this_thread::get_id(), own);
        result = std::move(decoder);
    };
    manager_.AddDecodeTask(task);
    WaitForAll();
    ASSERT_TRUE(result != nullptr && result->GetImage() != nullptr);
    EXPECT_EQ(result->GetImage()->dimensions(), SkISize::Make(20, 20));
}

TEST_F(ImageDecoderManagerTest, ANewTaskReplacesTheQueuedOneWithItsKey) {
    AddBusy(0);
    Add(1, "first");
    Add(2, "second");
    Add(1, "newer first");
    Release();
    WaitForAll();
    EXPECT_THAT(decoded_, ElementsAre("busy", "second", "newer first"));
    EXPECT_THAT(finished_, ElementsAre("busy", "second", "newer first"));
}

TEST_F(ImageDecoderManagerTest, ACancelledTaskDoesNotCallBack) {
    AddBusy(1);
    Add(2, "queued");
    manager_.RemoveTaskByKey(1);
    manager_.RemoveTaskByKey(2);
    manager_.RemoveTaskByKey(3);
    Release();
    WaitForAll();
    EXPECT_THAT(decoded_, ElementsAre("busy"));
    EXPECT_THAT(finished_, ElementsAre());
}

TEST_F(ImageDecoderManagerTest, ACancelledTaskStaysCancelledWhenItsKeyIsUsedAgain) {
    AddBusy(1);
    manager_.RemoveTaskByKey(1);
    Add(1, "of another owner");
    Release();
    WaitForAll();
    EXPECT_THAT(finished_, ElementsAre("of another owner"));
}

TEST_F(ImageDecoderManagerTest, ATaskAddedWhileItsKeyIsBeingDecodedIsDecodedToo) {
    AddBusy(1);
    Add(1, "newer");
    Release();
    WaitForAll();
    EXPECT_THAT(finished_, ElementsAre("busy", "newer"));
}

TEST_F(ImageDecoderManagerTest, ATaskWithoutCallbackIsDropped) {
    auto task = std::make_shared<DecodeTask>(1);
    task->decoder = std::make_unique<FakeDecoder>([] {});
    const std::weak_ptr<DecodeTask> link = task;
    manager_.AddDecodeTask(task);
    WaitForAll();
    EXPECT_TRUE(link.expired());
}

TEST_F(ImageDecoderManagerTest, ATaskWithoutDecoderStaysWithItsOwner) {
    std::shared_ptr<DecodeTask> task;
    manager_.AddDecodeTask(task);
    task = std::make_shared<DecodeTask>(1);
    manager_.AddDecodeTask(task);
    EXPECT_NE(task, nullptr);
}

TEST_F(ImageDecoderManagerTest, WhatATaskHoldsMayCallTheManagerAsItEnds) {
    AddBusy(0);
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

TEST(ImageDecoderManager, EndsWithTasksInItsQueue) {
    constexpr int COUNT = 50;
    std::atomic<int> ended = 0;
    {
        ImageDecoderManager manager;
        for (int key = 0; key < COUNT; key++) {
            auto task = std::make_shared<DecodeTask>(key);
            task->decoder = std::make_unique<FakeDecoder>(
                [] { std::this_thread::sleep_for(std::chrono::milliseconds(5)); });  // its work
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
