#pragma once

#include <memory>

namespace KIVO::QOR {

/// Holds the address of the object that it is a member of, for all SharedDataPointers to that
/// object. The target of a SharedDataPointer<T> has a SelfReference<T>, and returns it from
/// `GetSelfReference()`. For links to a subclass, the subclass needs a SelfReference of its own.
template <typename T>
class SelfReference {
public:
    explicit SelfReference(T* self) : cell_(std::make_shared<T*>(self)) {}
    ~SelfReference() { Clear(); }
    SelfReference(const SelfReference&) = delete;
    SelfReference& operator=(const SelfReference&) = delete;

    /// Makes all links to the object null. Destructors that may call other objects do this first.
    void Clear() { *cell_ = nullptr; }

    /// Returns whether any link to the object exists.
    bool HasLinks() const { return cell_.use_count() > 1; }
    const std::shared_ptr<T*>& GetCell() const { return cell_; }

private:
    std::shared_ptr<T*> cell_;  // contains the address, and is shared with all links
};

/// Despite its name, a weak link: it does not own its target, and reads as null when the target has
/// been destroyed. A target must be destroyed on the thread that reads the links to it.
template <typename T>
class SharedDataPointer {
public:
    SharedDataPointer() = default;
    SharedDataPointer(T* target) { SetPointer(target); }

    /// Null makes the link empty.
    void SetPointer(T* target) {
        cell_ = target != nullptr ? target->GetSelfReference().GetCell() : nullptr;
    }

    T* Get() const { return cell_ != nullptr ? *cell_ : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get() != nullptr; }

    /// Compares the targets. A link whose target has been destroyed equals null.
    bool operator==(const SharedDataPointer& other) const { return Get() == other.Get(); }
    bool operator==(const T* target) const { return Get() == target; }

private:
    std::shared_ptr<T* const> cell_;
};

}  // namespace KIVO::QOR
