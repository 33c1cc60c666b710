#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <utility>

namespace KIVO {

/// The counts that an object shares with the weak records made from it. It deletes itself when its
/// last owner (the object, a weak record, a call that is under way) lets go.
class RefCounter {
public:
    /// The strong count until the first strong reference is taken.
    static constexpr int INITIAL_STRONG_COUNT = 0x10000000;

    virtual ~RefCounter() = default;

    // How many owners the counter has.
    void IncRefCount();
    void DecRefCount();
    int GetRefCount() const;

    /// What deletes the object. It is called at most once.
    void SetCallback(const std::function<void()>& callback);
    void RemoveCallback();
    bool IsRefPtrValid() const;

    // The increments and decrements return the count as it was.
    int IncStrongRefCount(const void* objectId);
    int DecStrongRefCount(const void* objectId);
    int GetStrongRefCount() const;
    int IncWeakRefCount(const void* objectId);
    int DecWeakRefCount(const void* objectId);
    int GetWeakRefCount() const;

    // References taken in advance by AttemptAcquire. The next IncStrongRef uses one up.
    void SetAttemptAcquire();
    bool IsAttemptAcquireSet() const;
    /// Despite its name, uses up only one of them. False if there is none.
    bool ClearAttemptAcquire();

    void ExtendObjectLifetime();
    bool IsLifeTimeExtended() const;

    /// Makes a weak reference a strong one; fails once the object is gone. `outCount` receives the
    /// strong count as it was.
    bool AttemptIncStrongRef(const void* objectId, int& outCount);
    /// Takes a strong reference of an object that already has one; fails otherwise.
    bool AttemptIncStrong(const void* objectId);

private:
    friend class RefBase;

    void Release();
    void AddStrongLocked();

    std::atomic<int> refCount_{0};
    mutable std::mutex mutex_;  // guards what follows
    int strongCount_ = INITIAL_STRONG_COUNT;
    int weakCount_ = 0;  // a strong reference is also a weak one
    int attemptCount_ = 0;
    bool lifetimeExtended_ = false;
    std::function<void()> callback_;
};

/// A weak reference with a count of its own, for holders that are themselves shared.
class WeakRefCounter {
public:
    WeakRefCounter(RefCounter* counter, void* cookie);
    virtual ~WeakRefCounter();

    /// The object's address, or null once it is gone.
    void* GetRefPtr();
    void IncWeakRefCount(const void* objectId);
    /// Deletes this record with its last reference.
    void DecWeakRefCount(const void* objectId);
    bool AttemptIncStrongRef(const void* objectId);

private:
    std::atomic<int> weakCount_{0};
    RefCounter* const counter_;
    void* const cookie_;
};

/// Base of objects that count their own references. Such an object is deleted with its last strong
/// reference, on the thread that drops it; with an extended lifetime, with its last weak one.
/// `objectId` names the holder in every call and has no other use.
class RefBase {
public:
    RefBase();
    RefBase(const RefBase& other);
    RefBase& operator=(const RefBase& other);
    RefBase(RefBase&& other) noexcept;
    RefBase& operator=(RefBase&& other) noexcept;
    virtual ~RefBase();

    /// Despite its name, deletes the object.
    virtual void RefPtrCallback();
    virtual void OnFirstStrongRef(const void* objectId);
    virtual void OnLastStrongRef(const void* objectId);
    /// Despite its name, is never called by this class: it is for subclasses that count by
    /// themselves.
    virtual void OnLastWeakRef(const void* objectId);
    /// False makes AttemptIncStrongRef fail.
    virtual bool OnAttemptPromoted(const void* objectId);

    void IncStrongRef(const void* objectId);
    void DecStrongRef(const void* objectId);
    void IncWeakRef(const void* objectId);
    void DecWeakRef(const void* objectId);

    /// Takes a strong reference unless the last one is gone already.
    bool AttemptIncStrongRef(const void* objectId);
    /// Takes the strong reference of the next IncStrongRef in advance, unless the last one is gone
    /// already.
    bool AttemptAcquire(const void* objectId);
    /// Takes the strong reference of the next IncStrongRef in advance, while there is another one.
    bool AttemptIncStrong(const void* objectId);

    void ExtendObjectLifetime();
    bool IsExtendLifeTimeSet() const;
    bool IsAttemptAcquireSet() const;
    /// RefCounter::INITIAL_STRONG_COUNT before the first strong reference.
    int GetSptrRefCount() const;
    int GetWptrRefCount() const;

    /// A new weak record that the caller owns, or null for an object that was moved from.
    WeakRefCounter* CreateWeakRef(void* cookie);

private:
    void Adopt(RefCounter* counter);
    void Abandon();
    bool Promote(const void* objectId);

    RefCounter* counter_;
};

/// Holds one strong reference to an object that derives from RefBase.
template <typename T>
class StrongPtr {
public:
    StrongPtr() = default;
    StrongPtr(T* object) : object_(object) { Inc(); }
    StrongPtr(const StrongPtr& other) : object_(other.object_) { Inc(); }
    StrongPtr(StrongPtr&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
    ~StrongPtr() { Dec(); }

    StrongPtr& operator=(StrongPtr other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }

    T* Get() const { return object_; }
    T* operator->() const { return object_; }
    T& operator*() const { return *object_; }
    explicit operator bool() const { return object_ != nullptr; }

private:
    void Inc() {
        if (object_ != nullptr) {
            object_->IncStrongRef(this);
        }
    }
    void Dec() {
        if (object_ != nullptr) {
            object_->DecStrongRef(this);
        }
    }

    T* object_ = nullptr;
};

}  // namespace KIVO
