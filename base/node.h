#pragma once

namespace KIVO::QOR {

/// A node of an intrusive tree. It does not own its children. Its destructor does not remove it
/// from the tree: call RemoveFromTree before.
class Node {
public:
    Node() = default;
    virtual ~Node() = default;
    Node(const Node&) = delete;
    Node& operator=(const Node&) = delete;

    /// Inserts `child` before `before`, which must be a child of this node, or at the end if
    /// `before` is null. If `child` already has a parent, logs an error and moves it.
    void AddChild(Node& child, Node* before = nullptr);

    /// Logs an error and returns false if `child` is not a child of this node.
    bool RemoveChild(Node& child);

    /// Removes this node from its parent, if it has one. Always returns true.
    bool RemoveFromTree();

    /// Returns the sibling after `child`, or the first child if `child` is null. Returns null after
    /// the last one.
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
