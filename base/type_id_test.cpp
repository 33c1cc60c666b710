/*
 * Builds a small class tree with the type id macros and checks that casts follow the chain of ids
 * from an object's own class up to its root, and find nothing beside or below it.
 */
#include "base/type_id.h"

#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

struct Root {
    QOR_ROOT_TYPE(Root)
    virtual ~Root() = default;
};
struct Branch : Root {
    QOR_TYPE(Branch, Root)
};
struct Leaf : Branch {
    QOR_TYPE(Leaf, Branch)
};
struct Sibling : Root {
    QOR_TYPE(Sibling, Root)
};
struct Unrelated {
    QOR_ROOT_TYPE(Unrelated)
    virtual ~Unrelated() = default;
};

TEST(TypeId, CastSucceedsOnlyForOwnClassAndBases) {
    Leaf leaf;
    Root* root = &leaf;
    EXPECT_EQ(QorDynamicCast<Leaf>(root), &leaf);
    EXPECT_EQ(QorDynamicCast<Branch>(root), &leaf);
    EXPECT_EQ(QorDynamicCast<Root>(root), &leaf);
    EXPECT_EQ(QorDynamicCast<Sibling>(root), nullptr);
    // Both roots hold a null id, so only the addresses of their constants tell them apart.
    EXPECT_FALSE(IsInstanceOf<Unrelated>(root));

    const Branch branch;
    EXPECT_EQ(QorDynamicCast<Leaf>(&branch), nullptr);
    EXPECT_EQ(QorDynamicCast<Leaf>(static_cast<Root*>(nullptr)), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
