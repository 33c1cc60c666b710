#include "base/call_if_set.h"

#include <memory>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(CallIfSet, CapturesOutliveSlotClearedDuringCall) {
    auto captured = std::make_shared<int>();
    const std::weak_ptr<int> weakCaptured = captured;
    std::function<bool(const std::weak_ptr<int>&)> slot;
    // Clears the slot that holds this function, and returns whether its capture still exists.
    slot = [&slot, captured = std::move(captured)](const std::weak_ptr<int>& weak) {
        slot = nullptr;
        return !weak.expired();
    };
    EXPECT_TRUE(CallIfSet(slot, weakCaptured));
    EXPECT_TRUE(weakCaptured.expired());
    EXPECT_FALSE(CallIfSet(slot, weakCaptured));  // the slot is empty now
}

}  // namespace
}  // namespace KIVO::QOR
