/*
 * Checks which component an accessibility id leads to when it is inserted twice, or looked up
 * before it is inserted. The tests insert under a fixed id without AddComponent, so the
 * components' own ids play no part.
 */
#include "qor/component/component_tree.h"

#include "gtest/gtest.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

constexpr int BARRIERFREE_ID = -6;  // no component has this id by itself

TEST(ComponentTree, BarrierfreeIdKeepsItsFirstComponent) {
    ComponentTree tree;
    UIComponent first;
    UIComponent second;
    // Unlike GetBarrierfreeComponent, this search does not mark the id as used.
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(BARRIERFREE_ID), nullptr);

    tree.InsertBarrierfreeComponent(BARRIERFREE_ID, first);
    // The emplace inside finds the id taken and leaves `first` in place.
    tree.InsertBarrierfreeComponent(BARRIERFREE_ID, second);

    EXPECT_EQ(tree.GetBarrierfreeComponent(BARRIERFREE_ID), &first);
}

TEST(ComponentTree, GetBarrierfreeComponentMarksUnknownIdAsUsed) {
    ComponentTree tree;
    UIComponent component;
    // This lookup itself stores a null entry, which makes the next insertion fail.
    EXPECT_EQ(tree.GetBarrierfreeComponent(BARRIERFREE_ID), nullptr);

    tree.InsertBarrierfreeComponent(BARRIERFREE_ID, component);
    EXPECT_EQ(tree.GetBarrierfreeComponent(BARRIERFREE_ID), nullptr);

    // Erasing drops the null entry, so the same insertion now succeeds.
    tree.EraseBarrierfreeComponent(BARRIERFREE_ID);
    tree.InsertBarrierfreeComponent(BARRIERFREE_ID, component);
    EXPECT_EQ(tree.GetBarrierfreeComponent(BARRIERFREE_ID), &component);
}

}  // namespace
}  // namespace KIVO::QOR
