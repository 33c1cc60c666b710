#pragma once

#include <jni.h>

#include <array>
#include <atomic>
#include <mutex>

namespace KIVO::QOR {

struct HostField {
    const char* name;
    const char* signature;
};

/// Finds the JNI ids of N fields in host objects. The objects may be of any class that has all
/// these fields. The ids are cached for the first four classes. Any thread may use the object.
template <size_t N>
class HostFields {
public:
    using Ids = std::array<jfieldID, N>;

    constexpr explicit HostFields(const std::array<HostField, N>& fields) : fields_(fields) {}

    /// Sets `ids` to the fields in the class of `object`, which may not be null. If the class lacks
    /// a field, returns false and leaves a NoSuchFieldError pending. Leaves a local reference to
    /// the class, which ends when the native returns.
    bool FindOf(JNIEnv* env, jobject object, Ids& ids) {
        const jclass hostClass = env->GetObjectClass(object);
        const size_t cachedCount = cachedCount_.load(std::memory_order_acquire);
        if (const Entry* entry = FindEntry(env, cachedCount, hostClass)) {
            ids = entry->ids;
            return true;
        }
        for (size_t i = 0; i < N; ++i) {
            ids[i] = env->GetFieldID(hostClass, fields_[i].name, fields_[i].signature);
            if (ids[i] == nullptr) {
                return false;
            }
        }
        AddEntry(env, cachedCount, hostClass, ids);
        return true;
    }

private:
    struct Entry {
        jweak hostClass;  // weak, so that the host may unload the class
        Ids ids;
    };

    /// Returns the cached ids of the class, or null. Tries the class of the last call first,
    /// because each comparison is a call into the virtual machine.
    const Entry* FindEntry(JNIEnv* env, size_t cachedCount, jclass hostClass) {
        const size_t last = lastUsedIndex_.load(std::memory_order_relaxed);
        if (last < cachedCount && env->IsSameObject(entries_[last].hostClass, hostClass)) {
            return &entries_[last];
        }
        for (size_t i = 0; i < cachedCount; ++i) {
            if (i != last && env->IsSameObject(entries_[i].hostClass, hostClass)) {
                lastUsedIndex_.store(i, std::memory_order_relaxed);
                return &entries_[i];
            }
        }
        return nullptr;
    }

    /// Caches the ids as the entry at `index`. Does nothing if the cache is full, or if another
    /// thread has filled that entry in the meantime, most likely for the same class.
    void AddEntry(JNIEnv* env, size_t index, jclass hostClass, const Ids& ids) {
        if (index == entries_.size()) {
            return;
        }
        std::lock_guard<std::mutex> lock(mutex_);
        if (cachedCount_.load(std::memory_order_relaxed) == index) {
            entries_[index] = {env->NewWeakGlobalRef(hostClass), ids};
            cachedCount_.store(index + 1, std::memory_order_release);
        }
    }

    std::array<HostField, N> fields_;
    std::array<Entry, 4> entries_{};
    std::atomic<size_t> cachedCount_{0};
    std::atomic<size_t> lastUsedIndex_{0};
    std::mutex mutex_;
};

template <size_t N>
HostFields(const std::array<HostField, N>&) -> HostFields<N>;

/// A field that many host classes inherit from one class. Its id is looked up once, and cached for
/// all of them. The class that declares the field stays loaded from then on.
class InheritedField {
public:
    constexpr InheritedField(const char* name, const char* signature) : field_{name, signature} {}

    /// Returns the id of the field in `object`, which may not be null. If its class has no such
    /// field, returns null and leaves a NoSuchFieldError pending.
    jfieldID FindOf(JNIEnv* env, jobject object);
    /// Returns the value of a long field. If `object` is null or has no such field, returns 0 and
    /// leaves no exception pending.
    jlong ReadHandle(JNIEnv* env, jobject object);

private:
    /// Returns the class that declares the field, `hostClass` or one of its bases, as a global
    /// reference.
    jclass FindDeclaringClass(JNIEnv* env, jclass hostClass, jfieldID id) const;

    HostField field_;
    std::once_flag once_;
    jfieldID id_ = nullptr;
    std::atomic<jclass> declaringClass_{nullptr};  // a thread that sees it set may read id_
};

}  // namespace KIVO::QOR
