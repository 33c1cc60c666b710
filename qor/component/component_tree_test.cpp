#include "qor/component/component_tree.h"

#include "gtest/gtest.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {
namespace {

TEST(ComponentTree, BarrierfreeIdKeepsItsFirstEntry) {
    ComponentTree tree;
    UIComponent first;
    UIComponent second;
    EXPECT_EQ(tree.GetComponentByBarrierfreeComponentId(-6), nullptr);  // adds no entry
    EXPECT_EQ(tree.GetBarrierfreeComponent(-7), nullptr);               // adds an empty entry
    for (UIComponent* component : {&first, &second}) {
        tree.InsertBarrierfreeComponent(-6, *component);
        tree.InsertBarrierfreeComponent(-7, *component);
    }
    EXPECT_EQ(tree.GetBarrierfreeComponent(-6), &first);
    EXPECT_EQ(tree.GetBarrierfreeComponent(-7), nullptr);

    tree.EraseBarrierfreeComponent(-7);
    tree.InsertBarrierfreeComponent(-7, second);
    EXPECT_EQ(tree.GetBarrierfreeComponent(-7), &second);
}

}  // namespace
}  // namespace KIVO::QOR
