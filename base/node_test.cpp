#include "base/node.h"

#include <vector>

#include "gmock/gmock.h"
#include "gtest/gtest.h"

namespace KIVO::QOR {
namespace {

/// Returns the children in order, and checks the links between them.
std::vector<Node*> ChildrenOf(const Node& parent) {
    std::vector<Node*> children;
    Node* previous = nullptr;
    for (Node* child = parent.NextChild(nullptr); child != nullptr;
         child = parent.NextChild(child)) {
        EXPECT_EQ(child->GetPrevious(), previous);
        EXPECT_EQ(child->GetParent(), &parent);
        children.push_back(child);
        previous = child;
    }
    EXPECT_EQ(parent.GetLastChild(), previous);
    return children;
}

TEST(Node, KeepsChildrenInOrder) {
    Node parent, a, b, c, d;
    parent.AddChild(b);
    parent.AddChild(d);
    parent.AddChild(a, &b);
    parent.AddChild(c, &d);
    EXPECT_EQ(ChildrenOf(parent), (std::vector<Node*>{&a, &b, &c, &d}));

    EXPECT_TRUE(parent.RemoveChild(b));
    EXPECT_TRUE(a.RemoveFromTree());
    EXPECT_TRUE(d.RemoveFromTree());
    EXPECT_EQ(ChildrenOf(parent), (std::vector<Node*>{&c}));
    EXPECT_EQ(a.GetParent(), nullptr);
    EXPECT_TRUE(a.RemoveFromTree());  // true also for a node without a parent
}

TEST(Node, AddChildLogsAndMovesChildOfOtherParent) {
    Node first, second, child;
    first.AddChild(child);
    testing::internal::CaptureStdout();
    second.AddChild(child);
    EXPECT_FALSE(first.RemoveChild(child));
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "[ERROR][QOR](Output)(60)Node::AddChild fail, this child has parent\n"
              "[ERROR][QOR](Output)(60)Node::RemoveChild failed\n");
    EXPECT_EQ(first.GetFirstChild(), nullptr);
    EXPECT_EQ(ChildrenOf(second), (std::vector<Node*>{&child}));
}

}  // namespace
}  // namespace KIVO::QOR
