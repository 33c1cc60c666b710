#pragma once

#include <atomic>
#include <functional>
#include <mutex>
#include <utility>

namespace KIVO {

/// Counts the strong and weak references to one RefBase object, the target. RefBase describes when
/// these delete the target.
///
/// A WeakRefCounter asks this counter whether the target still exists, so the counter may outlive
/// the target. Therefore it also counts its own owners: the target, each WeakRefCounter and each
/// running call. It deletes itself when the last owner releases it.
class RefCounter {
public:
    /// The strong count before the first strong reference is taken. 0 means that the last one was
    /// released.
    static constexpr int INITIAL_STRONG_COUNT = 0x10000000;

    virtual ~RefCounter() = default;

    // The number of owners of this counter. A release without an owner is ignored.
    void IncRefCount();
    void DecRefCount();
    int GetRefCount() const;

    /// Sets the function that deletes the target. It is called at most once.
    void SetCallback(const std::function<void()>& callback);
    void RemoveCallback();
    /// Returns false if the target is deleted, or if the release of a reference is deleting it.
    bool IsRefPtrValid() const;

    // References to the target. The increments and decrements return the previous count.
    int IncStrongRefCount(const void* objectId);
    int DecStrongRefCount(const void* objectId);
    int GetStrongRefCount() const;
    int IncWeakRefCount(const void* objectId);
    /// Deletes the target if this was its last weak reference.
    int DecWeakRefCount(const void* objectId);
    int GetWeakRefCount() const;

    // The number of reserved references. RefBase::AttemptAcquire and AttemptIncStrong reserve a
    // strong reference, and the next RefBase::IncStrongRef takes it over.

    /// Despite its name, adds one more reservation.
    void SetAttemptAcquire();
    /// Returns whether there are any reserved references.
    bool IsAttemptAcquireSet() const;
    /// Despite its name, takes back only one reservation. Returns false if there are none.
    bool ClearAttemptAcquire();

    void ExtendObjectLifetime();
    bool IsLifeTimeExtended() const;

    /// Adds a strong reference. Returns false if the target is deleted or about to be. `outCount`
    /// receives the previous strong count.
    bool AttemptIncStrongRef(const void* objectId, int& outCount);
    /// Adds and reserves a strong reference. Returns false if the target has no other one.
    bool AttemptIncStrong(const void* objectId);

private:
    friend class RefBase;

    /// Deletes the target, unless that has already begun.
    void DeleteObject();
    /// The caller has locked `mutex_`.
    void AddStrongLocked();

    std::atomic<int> refCount_{0};
    mutable std::mutex mutex_;  // guards all members below
    int strongCount_ = INITIAL_STRONG_COUNT;
    int weakCount_ = 0;      // includes the strong references
    int reservedCount_ = 0;  // strong references that an IncStrongRef will take over
    bool lifetimeExtended_ = false;
    std::function<void()> callback_;  // deletes the target
};

/// One weak reference that several holders share. It counts them, and deletes itself when the last
/// one releases it. RefBase::CreateWeakRef creates it.
class WeakRefCounter {
public:
    WeakRefCounter(RefCounter* counter, void* cookie);
    virtual ~WeakRefCounter();

    /// Returns `cookie`, which is the object's address, or null if the object is deleted.
    void* GetRefPtr();
    void IncWeakRefCount(const void* objectId);
    /// Deletes this WeakRefCounter if no other holder is left.
    void DecWeakRefCount(const void* objectId);
    /// Adds a strong reference to the object. Returns false if it is deleted or about to be.
    bool AttemptIncStrongRef(const void* objectId);

private:
    std::atomic<int> weakCount_{0};  // holders of this WeakRefCounter
    RefCounter* const counter_;
    void* const cookie_;
};

/// Base of objects that count their own references.
///
/// The course of events:
/// 1. The first strong reference calls OnFirstStrongRef.
/// 2. The release of the last strong reference calls OnLastStrongRef and deletes the object.
/// 3. After ExtendObjectLifetime, or if the object never had a strong reference, the release of the
///    last weak reference deletes the object.
/// All this happens on the thread that takes or releases the reference.
///
/// A copy starts with new counts. An object that gets a copy assigned drops its references: their
/// WeakRefCounters return null. A move takes the counts along, and leaves an object whose functions
/// do nothing.
///
/// `objectId` identifies the holder of a reference. This class passes it on and does not use it.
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
    /// Despite its name, is never called by this class.
    virtual void OnLastWeakRef(const void* objectId);
    /// Called by AttemptIncStrongRef, which fails if this returns false.
    virtual bool OnAttemptPromoted(const void* objectId);

    void IncStrongRef(const void* objectId);
    void DecStrongRef(const void* objectId);
    void IncWeakRef(const void* objectId);
    void DecWeakRef(const void* objectId);

    // Three functions add a strong reference, or return false. They all fail if the object is about
    // to be deleted.
    //
    // | function            | the reference is | also fails if                      |
    // |---------------------|------------------|------------------------------------|
    // | AttemptIncStrongRef | only added       | OnAttemptPromoted returns false    |
    // | AttemptAcquire      | also reserved    |                                    |
    // | AttemptIncStrong    | also reserved    | there is no other strong reference |
    //
    // The next IncStrongRef, such as that of a new StrongPtr, takes over a reserved reference
    // instead of adding another one.

    bool AttemptIncStrongRef(const void* objectId);
    bool AttemptAcquire(const void* objectId);
    bool AttemptIncStrong(const void* objectId);

    /// From now on, the object lives until its last weak reference is released.
    void ExtendObjectLifetime();
    bool IsExtendLifeTimeSet() const;
    bool IsAttemptAcquireSet() const;
    /// Returns the strong count, which is RefCounter::INITIAL_STRONG_COUNT before the first one.
    int GetSptrRefCount() const;
    /// Returns the number of weak references, which includes the strong ones.
    int GetWptrRefCount() const;

    /// Returns a new WeakRefCounter without holders, or null for an object that was moved from. The
    /// caller registers itself with IncWeakRefCount. `cookie` is the object's address.
    WeakRefCounter* CreateWeakRef(void* cookie);

private:
    void CreateCounter();
    /// Makes `counter` count the references to this object. Null leaves the object without one.
    void AdoptCounter(RefCounter* counter);
    /// Leaves the object without a counter. The old counter no longer deletes it.
    void AbandonCounter();
    /// Adds a strong reference. Returns false if the object is about to be deleted.
    bool TryAddStrongRef(const void* objectId);

    RefCounter* counter_;  // null after a move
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
