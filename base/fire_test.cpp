/*
 * Sets up a slot whose function clears that same slot while running, with a weak pointer watching
 * what the function captures.
 */
#include "base/fire.h"

#include <memory>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(Fire, AListenerOutlivesTheSlotThatItEmpties) {
    auto held = std::make_shared<int>();
    const std::weak_ptr<int> watch = held;
    std::function<bool(const std::weak_ptr<int>&)> slot;
    // Moving `held` into the capture leaves the function as its only owner, so `watch` expires
    // once the last copy of the function is destroyed.
    slot = [&slot, held = std::move(held)](const std::weak_ptr<int>& own) {
        slot = nullptr;
        return !own.expired();
    };
    EXPECT_TRUE(Fire(slot, watch));
    EXPECT_TRUE(watch.expired());
    EXPECT_FALSE(Fire(slot, watch));
}

}  // namespace
}  // namespace KIVO::QOR
