#pragma once

#include <mutex>

namespace KIVO::QOR {

/// The one lock of all scenes. It is held while a scene is drawn, and by whoever must not change or
/// release something meanwhile.
///
/// The render thread takes it with the windows' render mutex held. So whoever holds it must not
/// call a window, end a content's root, or call the application, which may do either.
class SyncMutex {
public:
    static std::recursive_mutex& GetInstance();
};

}  // namespace KIVO::QOR
