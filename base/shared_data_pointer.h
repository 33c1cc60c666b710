#pragma once

#include <memory>

namespace KIVO::QOR {

/// The cell through which weak links find their target. A class that can be the target of a
/// SharedDataPointer holds one as a member and returns it from `GetSelfReference()`. For links to
/// a derived class, that class holds one more.
template <typename T>
class SelfReference {
public:
    explicit SelfReference(T* self) : cell_(std::make_shared<T*>(self)) {}
    ~SelfReference() { Clear(); }
    SelfReference(const SelfReference&) = delete;
    SelfReference& operator=(const SelfReference&) = delete;

    /// From now on all links read null. A destructor that calls out does this first.
    void Clear() { *cell_ = nullptr; }

    const std::shared_ptr<T*>& GetCell() const { return cell_; }

private:
    std::shared_ptr<T*> cell_;
};

/// A link that neither owns its target nor dangles: it reads null once the target is gone.
/// Targets are destroyed and links are read on one thread.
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

    /// By what the link reads: one whose target is gone equals null.
    bool operator==(const SharedDataPointer& other) const { return Get() == other.Get(); }
    bool operator==(const T* target) const { return Get() == target; }

private:
    std::shared_ptr<T* const> cell_;
};

}  // namespace KIVO::QOR
