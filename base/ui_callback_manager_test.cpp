/*
 * Drives a list of callbacks through listeners that each append a letter to a shared string, so
 * the string shows who ran and in which order. Some listeners first change or destroy the list
 * that is calling them.
 */
#include "base/ui_callback_manager.h"

#include <string>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

class UICallbackManagerTest : public testing::Test {
protected:
    using Listeners = UICallbackManager<std::function<bool(std::string&)>>;

    /// The listener does `first`, writes its letter, and answers whether that is a capital.
    void Add(char letter, uint64_t key, std::function<void()> first = nullptr) {
        listeners_->AddCallBack(
            [text = std::string(1, letter), first](std::string& written) {
                if (first) {
                    first();
                }
                // Reads the captured text after `first` may have removed this listener, so the
                // running function must outlive its entry in the list.
                written += text;
                return text[0] < 'a';
            },
            key);
    }

    std::string Call() {
        std::string written;
        listeners_->Call(written);
        return written;
    }

    // On the heap, so that a listener can destroy the list during a call.
    std::unique_ptr<Listeners> listeners_ = std::make_unique<Listeners>();
};

TEST_F(UICallbackManagerTest, CallsAllInOrderAndRemovesAWholeKey) {
    Add('a', 1);
    Add('B', 2);
    Add('c', 1);
    // The empty function is not added, so key 3 belongs to 'd' alone.
    listeners_->AddCallBack(nullptr, 3);
    Add('d', 3);
    EXPECT_EQ(Call(), "aBcd");
    listeners_->RemoveCallBack(1);
    listeners_->RemoveCallBack(9);
    EXPECT_EQ(Call(), "Bd");
}

TEST_F(UICallbackManagerTest, AsksOneListenerByItsIndex) {
    Add('a', 1);
    Add('B', 2, [this] { listeners_->RemoveCallBack(2); });
    std::string written;
    EXPECT_FALSE(listeners_->CallByIndex(-1, written));
    EXPECT_FALSE(listeners_->CallByIndex(2, written));
    EXPECT_FALSE(listeners_->CallByIndex(0, written));
    EXPECT_TRUE(listeners_->CallByIndex(1, written));
    EXPECT_EQ(written, "aB");
    EXPECT_EQ(listeners_->GetCount(), 1);
}

TEST_F(UICallbackManagerTest, TheFirstTrueAnswerEndsAskingEvenIfAListenerHasLeft) {
    Add('a', 1, [this] { listeners_->RemoveCallBack(1); });
    Add('B', 2);
    Add('x', 3);
    std::string written;
    // 'a' removes itself and answers false, 'B' is still asked and answers true, and 'x' is not
    // reached.
    EXPECT_TRUE(listeners_->CallUntilTrue(written));
    listeners_->Clear();
    EXPECT_FALSE(listeners_->CallUntilTrue(written));
    EXPECT_EQ(written, "aB");
}

TEST_F(UICallbackManagerTest, DuringACallTheRemovedAreSkippedAndTheAddedWait) {
    Add('a', 1, [this] {
        listeners_->RemoveCallBack(1);
        Add('n', 3);
    });
    Add('b', 2);
    // Shares key 1 with 'a', so it is removed before its turn in the first call. 'n' joins during
    // that call but first runs in the second.
    Add('x', 1);
    EXPECT_EQ(Call(), "ab");
    EXPECT_EQ(Call(), "bn");
}

TEST_F(UICallbackManagerTest, AListenerThatDestroysTheListIsTheLastToRun) {
    Add('a', 1, [this] { listeners_.reset(); });
    Add('x', 2);
    EXPECT_EQ(Call(), "a");
}

}  // namespace
}  // namespace KIVO::QOR
