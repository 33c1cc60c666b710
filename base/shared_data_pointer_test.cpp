#include "base/shared_data_pointer.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

struct Target {
    const SelfReference<Target>& GetSelfReference() const { return self; }
    SelfReference<Target> self{this};
};

TEST(SharedDataPointer, ReadsNullWhenTargetIsDestroyed) {
    auto target = std::make_unique<Target>();
    const SharedDataPointer<Target> link(target.get());
    const SharedDataPointer<Target> copy = link;
    const SharedDataPointer<const Target> constLink(target.get());
    EXPECT_EQ(copy.Get(), target.get());
    EXPECT_EQ(constLink.Get(), target.get());

    target.reset();
    EXPECT_FALSE(link);
    EXPECT_FALSE(copy);
    EXPECT_FALSE(constLink);
}

TEST(SharedDataPointer, CopyKeepsTargetWhenOriginalIsCleared) {
    auto target = std::make_unique<Target>();
    SharedDataPointer<Target> link;
    link.SetPointer(target.get());
    const SharedDataPointer<Target> copy = link;

    link.SetPointer(nullptr);
    EXPECT_FALSE(link);
    EXPECT_EQ(copy.Get(), target.get());

    target.reset();
    EXPECT_FALSE(copy);
}

TEST(SharedDataPointer, ComparesTargets) {
    Target first;
    Target second;
    const SharedDataPointer<Target> link(&first);
    EXPECT_TRUE(link == SharedDataPointer<Target>(&first));
    EXPECT_TRUE(link != SharedDataPointer<Target>(&second));
    EXPECT_TRUE(link == &first);

    first.self.Clear();  // as its destructor does
    EXPECT_TRUE(link != &first);
    EXPECT_TRUE(link == SharedDataPointer<Target>());
}

}  // namespace
}  // namespace KIVO::QOR
