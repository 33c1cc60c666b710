#include "base/ref_base.h"

#include <utility>

namespace KIVO {
namespace {

/// Keeps a counter alive during a call, even if the call or another thread deletes the object whose
/// references it counts.
class KeptCounter {
public:
    explicit KeptCounter(RefCounter* counter) : counter_(counter) { counter_->IncRefCount(); }
    ~KeptCounter() { counter_->DecRefCount(); }
    KeptCounter(const KeptCounter&) = delete;
    KeptCounter& operator=(const KeptCounter&) = delete;

    RefCounter* operator->() const { return counter_; }

private:
    RefCounter* counter_;
};

}  // namespace

void RefCounter::IncRefCount() {
    ++refCount_;
}

void RefCounter::DecRefCount() {
    int count = refCount_;
    while (count > 0 && !refCount_.compare_exchange_weak(count, count - 1)) {
    }
    if (count == 1) {
        delete this;
    }
}

int RefCounter::GetRefCount() const {
    return refCount_;
}

void RefCounter::SetCallback(const std::function<void()>& callback) {
    std::lock_guard<std::mutex> lock(mutex_);
    callback_ = callback;
}

void RefCounter::RemoveCallback() {
    SetCallback(nullptr);
}

bool RefCounter::IsRefPtrValid() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return callback_ != nullptr;
}

void RefCounter::DeleteObject() {
    std::function<void()> callback;
    {
        std::lock_guard<std::mutex> lock(mutex_);
        callback = std::exchange(callback_, nullptr);
    }
    if (callback) {
        callback();
    }
}

void RefCounter::AddStrongLocked() {
    strongCount_ = strongCount_ == INITIAL_STRONG_COUNT ? 1 : strongCount_ + 1;
}

int RefCounter::IncStrongRefCount(const void*) {
    std::lock_guard<std::mutex> lock(mutex_);
    const int before = strongCount_;
    AddStrongLocked();
    return before;
}

int RefCounter::DecStrongRefCount(const void*) {
    std::lock_guard<std::mutex> lock(mutex_);
    const int before = strongCount_;
    if (before > 0 && before != INITIAL_STRONG_COUNT) {
        --strongCount_;
    }
    return before;
}

int RefCounter::GetStrongRefCount() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return strongCount_;
}

int RefCounter::IncWeakRefCount(const void*) {
    std::lock_guard<std::mutex> lock(mutex_);
    return weakCount_++;
}

int RefCounter::DecWeakRefCount(const void*) {
    int before;
    std::function<void()> deleteObject;
    {
        std::lock_guard<std::mutex> lock(mutex_);
        before = weakCount_;
        if (before > 0) {
            --weakCount_;
        }
        if (before == 1) {
            // Taken under the same lock as the count, so that no AttemptIncStrongRef can succeed in
            // between.
            deleteObject = std::exchange(callback_, nullptr);
        }
    }
    if (deleteObject) {
        deleteObject();
    }
    return before;
}

int RefCounter::GetWeakRefCount() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return weakCount_;
}

void RefCounter::SetAttemptAcquire() {
    std::lock_guard<std::mutex> lock(mutex_);
    ++reservedCount_;
}

bool RefCounter::IsAttemptAcquireSet() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return reservedCount_ > 0;
}

bool RefCounter::ClearAttemptAcquire() {
    std::lock_guard<std::mutex> lock(mutex_);
    if (reservedCount_ == 0) {
        return false;
    }
    --reservedCount_;
    return true;
}

void RefCounter::ExtendObjectLifetime() {
    std::lock_guard<std::mutex> lock(mutex_);
    lifetimeExtended_ = true;
}

bool RefCounter::IsLifeTimeExtended() const {
    std::lock_guard<std::mutex> lock(mutex_);
    return lifetimeExtended_;
}

bool RefCounter::AttemptIncStrongRef(const void*, int& outCount) {
    std::lock_guard<std::mutex> lock(mutex_);
    if (!callback_ || (strongCount_ == 0 && !lifetimeExtended_)) {
        return false;
    }
    outCount = strongCount_;
    AddStrongLocked();
    ++weakCount_;
    return true;
}

bool RefCounter::AttemptIncStrong(const void*) {
    std::lock_guard<std::mutex> lock(mutex_);
    if (!callback_ || strongCount_ == 0 || strongCount_ == INITIAL_STRONG_COUNT) {
        return false;
    }
    ++strongCount_;
    ++weakCount_;
    ++reservedCount_;
    return true;
}

WeakRefCounter::WeakRefCounter(RefCounter* counter, void* cookie)
    : counter_(counter), cookie_(cookie) {
    counter_->IncRefCount();
}

WeakRefCounter::~WeakRefCounter() {
    counter_->DecRefCount();
}

void* WeakRefCounter::GetRefPtr() {
    return counter_->IsRefPtrValid() ? cookie_ : nullptr;
}

void WeakRefCounter::IncWeakRefCount(const void* objectId) {
    if (weakCount_++ == 0) {
        counter_->IncWeakRefCount(objectId);
    }
}

void WeakRefCounter::DecWeakRefCount(const void* objectId) {
    if (--weakCount_ == 0) {
        counter_->DecWeakRefCount(objectId);
        delete this;
    }
}

bool WeakRefCounter::AttemptIncStrongRef(const void* objectId) {
    int before = 0;
    return counter_->AttemptIncStrongRef(objectId, before);
}

RefBase::RefBase() {
    CreateCounter();
}

RefBase::RefBase(const RefBase&) : RefBase() {}

RefBase& RefBase::operator=(const RefBase& other) {
    if (this != &other) {
        // Like any copy, the object starts with new counts: its old references no longer count.
        AbandonCounter();
        CreateCounter();
    }
    return *this;
}

RefBase::RefBase(RefBase&& other) noexcept {
    AdoptCounter(std::exchange(other.counter_, nullptr));
}

RefBase& RefBase::operator=(RefBase&& other) noexcept {
    if (counter_ != other.counter_) {
        AbandonCounter();
        AdoptCounter(std::exchange(other.counter_, nullptr));
    }
    return *this;
}

RefBase::~RefBase() {
    AbandonCounter();
}

void RefBase::CreateCounter() {
    AdoptCounter(new RefCounter());
    counter_->IncRefCount();
}

void RefBase::AdoptCounter(RefCounter* counter) {
    counter_ = counter;
    if (counter_ != nullptr) {
        counter_->SetCallback([this] { RefPtrCallback(); });
    }
}

void RefBase::AbandonCounter() {
    if (counter_ != nullptr) {
        counter_->RemoveCallback();
        std::exchange(counter_, nullptr)->DecRefCount();
    }
}

void RefBase::RefPtrCallback() {
    delete this;
}

void RefBase::OnFirstStrongRef(const void*) {}

void RefBase::OnLastStrongRef(const void*) {}

void RefBase::OnLastWeakRef(const void*) {}

bool RefBase::OnAttemptPromoted(const void*) {
    return true;
}

void RefBase::IncStrongRef(const void* objectId) {
    if (counter_ == nullptr) {
        return;
    }
    counter_->IncWeakRefCount(objectId);
    if (counter_->IncStrongRefCount(objectId) == RefCounter::INITIAL_STRONG_COUNT) {
        OnFirstStrongRef(objectId);
    }
    // A reserved reference takes the place of the one that was just added.
    if (counter_->ClearAttemptAcquire()) {
        counter_->DecStrongRefCount(objectId);
        counter_->DecWeakRefCount(objectId);
    }
}

void RefBase::DecStrongRef(const void* objectId) {
    if (counter_ == nullptr) {
        return;
    }
    const KeptCounter counter(counter_);
    if (counter->DecStrongRefCount(objectId) == 1) {
        OnLastStrongRef(objectId);
        if (!counter->IsLifeTimeExtended()) {
            counter->DeleteObject();
        }
    }
    counter->DecWeakRefCount(objectId);
}

void RefBase::IncWeakRef(const void* objectId) {
    if (counter_ != nullptr) {
        counter_->IncWeakRefCount(objectId);
    }
}

void RefBase::DecWeakRef(const void* objectId) {
    if (counter_ == nullptr) {
        return;
    }
    const KeptCounter counter(counter_);
    counter->DecWeakRefCount(objectId);
}

bool RefBase::TryAddStrongRef(const void* objectId) {
    int before = 0;
    if (counter_ == nullptr || !counter_->AttemptIncStrongRef(objectId, before)) {
        return false;
    }
    if (before == RefCounter::INITIAL_STRONG_COUNT) {
        OnFirstStrongRef(objectId);
    }
    return true;
}

bool RefBase::AttemptIncStrongRef(const void* objectId) {
    return counter_ != nullptr && OnAttemptPromoted(objectId) && TryAddStrongRef(objectId);
}

bool RefBase::AttemptAcquire(const void* objectId) {
    if (!TryAddStrongRef(objectId)) {
        return false;
    }
    counter_->SetAttemptAcquire();
    return true;
}

bool RefBase::AttemptIncStrong(const void* objectId) {
    return counter_ != nullptr && counter_->AttemptIncStrong(objectId);
}

void RefBase::ExtendObjectLifetime() {
    if (counter_ != nullptr) {
        counter_->ExtendObjectLifetime();
    }
}

bool RefBase::IsExtendLifeTimeSet() const {
    return counter_ != nullptr && counter_->IsLifeTimeExtended();
}

bool RefBase::IsAttemptAcquireSet() const {
    return counter_ != nullptr && counter_->IsAttemptAcquireSet();
}

int RefBase::GetSptrRefCount() const {
    return counter_ != nullptr ? counter_->GetStrongRefCount() : 0;
}

int RefBase::GetWptrRefCount() const {
    return counter_ != nullptr ? counter_->GetWeakRefCount() : 0;
}

WeakRefCounter* RefBase::CreateWeakRef(void* cookie) {
    return counter_ != nullptr ? new WeakRefCounter(counter_, cookie) : nullptr;
}

}  // namespace KIVO
