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

TEST(Node, AddChildInsertsBeforeGivenSibling) {
    Node parent, a, b, c, d;
    parent.AddChild(b);
    parent.AddChild(d);
    parent.AddChild(a, &b);
    parent.AddChild(c, &d);
    EXPECT_EQ(ChildrenOf(parent), (std::vector<Node*>{&a, &b, &c, &d}));
}

TEST(Node, RemovalKeepsOtherChildrenLinked) {
    Node parent, first, second, third, last;
    for (Node* child : {&first, &second, &third, &last}) {
        parent.AddChild(*child);
    }
    EXPECT_TRUE(parent.RemoveChild(second));
    EXPECT_TRUE(first.RemoveFromTree());
    EXPECT_TRUE(last.RemoveFromTree());
    EXPECT_EQ(ChildrenOf(parent), (std::vector<Node*>{&third}));
}

TEST(Node, RemoveFromTreeSucceedsAlsoWithoutParent) {
    Node parent, child;
    parent.AddChild(child);
    EXPECT_TRUE(child.RemoveFromTree());
    EXPECT_EQ(child.GetParent(), nullptr);
    EXPECT_TRUE(child.RemoveFromTree());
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
