#include "base/call_if_set.h"

#include <memory>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(CallIfSet, AListenerOutlivesTheSlotThatItEmpties) {
    auto held = std::make_shared<int>();
    const std::weak_ptr<int> watch = held;
    std::function<bool(const std::weak_ptr<int>&)> slot;
    slot = [&slot, held = std::move(held)](const std::weak_ptr<int>& own) {
        slot = nullptr;
        return !own.expired();
    };
    EXPECT_TRUE(CallIfSet(slot, watch));
    EXPECT_TRUE(watch.expired());
    EXPECT_FALSE(CallIfSet(slot, watch));
}

}  // namespace
}  // namespace KIVO::QOR
