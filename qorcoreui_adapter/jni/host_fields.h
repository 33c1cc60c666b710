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

    /// False, with the virtual machine's own error under way, when the class lacks one of them.
    bool Find(JNIEnv* env, jclass hostClass, Ids& ids) {
        const int known = known_.load(std::memory_order_acquire);
        for (int i = 0; i < known; ++i) {
            if (env->IsSameObject(entries_[i].hostClass, hostClass)) {
                ids = entries_[i].ids;
                return true;
            }
        }
        for (size_t i = 0; i < N; ++i) {
            ids[i] = env->GetFieldID(hostClass, fields_[i].name, fields_[i].signature);
            if (ids[i] == nullptr) {
                return false;
            }
        }
        Remember(env, hostClass, ids);
        return true;
    }

    /// The same for the class of an object that is not null.
    bool FindOf(JNIEnv* env, jobject object, Ids& ids) {
        const jclass hostClass = env->GetObjectClass(object);
        const bool found = Find(env, hostClass, ids);
        env->DeleteLocalRef(hostClass);
        return found;
    }

private:
    struct Entry {
        jweak hostClass;  // weak, so that the host may unload the class
        Ids ids;
    };

    void Remember(JNIEnv* env, jclass hostClass, const Ids& ids) {
        std::lock_guard<std::mutex> lock(mutex_);
        const int known = known_.load(std::memory_order_relaxed);
        if (known < static_cast<int>(entries_.size())) {
            entries_[known] = {env->NewWeakGlobalRef(hostClass), ids};
            known_.store(known + 1, std::memory_order_release);
        }
    }

    std::array<HostField, N> fields_;
    std::array<Entry, 4> entries_{};
    std::atomic<int> known_{0};
    std::mutex mutex_;
};

template <size_t N>
HostFields(const std::array<HostField, N>&) -> HostFields<N>;

}  // namespace KIVO::QOR
