#pragma once

#include <mutex>

namespace KIVO::QOR {

/// The one lock of all scenes. It is held while a scene is drawn, and by whoever must not change or
/// release something meanwhile.
class SyncMutex {
public:
    static std::recursive_mutex& GetInstance();
};

}  // namespace KIVO::QOR
