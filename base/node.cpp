#include "base/node.h"

#include "base/logger.h"

namespace KIVO::QOR {

void Node::AddChild(Node& child, Node* before) {
    if (child.parent_ != nullptr) {
        LogError("Node::AddChild fail, this child has parent");
        child.parent_->RemoveChild(child);
    }
    Node* previous = before != nullptr ? before->previous_ : lastChild_;
    child.parent_ = this;
    child.previous_ = previous;
    child.next_ = before;
    (previous != nullptr ? previous->next_ : firstChild_) = &child;
    (before != nullptr ? before->previous_ : lastChild_) = &child;
}

bool Node::RemoveChild(Node& child) {
    if (child.parent_ != this) {
        LogError("Node::RemoveChild failed");
        return false;
    }
    (child.previous_ != nullptr ? child.previous_->next_ : firstChild_) = child.next_;
    (child.next_ != nullptr ? child.next_->previous_ : lastChild_) = child.previous_;
    child.parent_ = nullptr;
    child.previous_ = nullptr;
    child.next_ = nullptr;
    return true;
}

bool Node::RemoveFromTree() {
    return parent_ == nullptr || parent_->RemoveChild(*this);
}

Node* Node::NextChild(Node* child) const {
    return child != nullptr ? child->next_ : firstChild_;
}

}  // namespace KIVO::QOR
