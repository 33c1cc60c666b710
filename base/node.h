#pragma once

namespace KIVO::QOR {

/// A node of an intrusive tree. It owns nothing; take it out of its tree before it ends.
class Node {
public:
    Node() = default;
    virtual ~Node() = default;
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    /// Puts `child` before `before`, which must be a child of this node, or at the end. A child of
    /// another node is logged and moved.
    void AddChild(Node& child, Node* before = nullptr);

    /// False, with a log line, when `child` is no child of this node.
    bool RemoveChild(Node& child);

    /// False when the node has no parent and yet has siblings.
    bool RemoveFromTree();

    /// The sibling after `child`, or the first child for null. Null at the end.
    Node* NextChild(Node* child) const;

    Node* GetParent() const { return parent_; }
    Node* GetPrevious() const { return previous_; }
    Node* GetNext() const { return next_; }
    Node* GetFirstChild() const { return firstChild_; }
    Node* GetLastChild() const { return lastChild_; }

private:
    Node* parent_ = nullptr;
    Node* previous_ = nullptr;
    Node* next_ = nullptr;
    Node* firstChild_ = nullptr;
    Node* lastChild_ = nullptr;
};

}  // namespace KIVO::QOR
