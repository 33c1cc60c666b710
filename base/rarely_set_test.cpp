#include "base/rarely_set.h"

#include <string>

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

TEST(RarelySet, EditChangesOnlyOwnValue) {
    struct Limits {
        int least = 3;
        std::string name;
    };
    RarelySet<Limits> one, other;
    EXPECT_EQ(one->least, 3);
    EXPECT_EQ(&*one, &*other);  // both read the shared default

    one.Edit().least = 7;
    one.Edit().name = "one";
    EXPECT_EQ(one->least, 7);
    EXPECT_EQ(one->name, "one");
    EXPECT_EQ(other->least, 3);
    one.Reset();
    EXPECT_EQ(one->least, 3);
}

}  // namespace
}  // namespace KIVO::QOR
