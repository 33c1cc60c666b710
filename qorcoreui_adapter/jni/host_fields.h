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

/// Fields that the engine reads from host objects of any class that has them. Their ids are looked
/// up once for a class and remembered only together with it.
template <size_t N>
class HostFields {
public:
    using Ids = std::array<jfieldID, N>;

    constexpr explicit HostFields(const std::array<HostField, N>& fields) : fields_(fields) {}

    /// For an object that is not null. False, with the virtual machine's own error under way, when
    /// its class lacks one of them. The local reference to the class ends with the native's call.
    bool FindOf(JNIEnv* env, jobject object, Ids& ids) {
        const jclass hostClass = env->GetObjectClass(object);
        const size_t known = known_.load(std::memory_order_acquire);
        if (const Entry* entry = Recall(env, known, hostClass)) {
            ids = entry->ids;
            return true;
        }
        for (size_t i = 0; i < N; ++i) {
            ids[i] = env->GetFieldID(hostClass, fields_[i].name, fields_[i].signature);
            if (ids[i] == nullptr) {
                return false;
            }
        }
        Remember(env, known, hostClass, ids);
        return true;
    }

private:
    struct Entry {
        jweak hostClass;  // weak, so that the host may unload the class
        Ids ids;
    };

    /// Each comparison is a call into the virtual machine: the class that came last is tried first.
    const Entry* Recall(JNIEnv* env, size_t known, jclass hostClass) {
        const size_t last = last_.load(std::memory_order_relaxed);
        if (last < known && env->IsSameObject(entries_[last].hostClass, hostClass)) {
            return &entries_[last];
        }
        for (size_t i = 0; i < known; ++i) {
            if (i != last && env->IsSameObject(entries_[i].hostClass, hostClass)) {
                last_.store(i, std::memory_order_relaxed);
                return &entries_[i];
            }
        }
        return nullptr;
    }

    /// Not when another thread took the place meanwhile: most likely it brought the same class.
    void Remember(JNIEnv* env, size_t place, jclass hostClass, const Ids& ids) {
        if (place == entries_.size()) {
            return;
        }
        std::lock_guard<std::mutex> lock(mutex_);
        if (known_.load(std::memory_order_relaxed) == place) {
            entries_[place] = {env->NewWeakGlobalRef(hostClass), ids};
            known_.store(place + 1, std::memory_order_release);
        }
    }

    std::array<HostField, N> fields_;
    std::array<Entry, 4> entries_{};
    std::atomic<size_t> known_{0};
    std::atomic<size_t> last_{0};
    std::mutex mutex_;
};

template <size_t N>
HostFields(const std::array<HostField, N>&) -> HostFields<N>;

/// A field that many host classes inherit. It is looked up once, on the class that declares it,
/// which stays loaded from then on.
class InheritedField {
public:
    constexpr InheritedField(const char* name, const char* signature) : field_{name, signature} {}

    /// For an object that is not null. Null, with the virtual machine's own error under way, when
    /// its class has no such field.
    jfieldID FindOf(JNIEnv* env, jobject object);
    /// The value of a long field. 0, and no exception, for a null object or one without the field.
    jlong ReadHandle(JNIEnv* env, jobject object);

private:
    jclass FindDeclaringClass(JNIEnv* env, jclass hostClass, jfieldID id) const;

    HostField field_;
    std::once_flag once_;
    jfieldID id_ = nullptr;
    std::atomic<jclass> declaringClass_{nullptr};  // set after id_
};

}  // namespace KIVO::QOR
