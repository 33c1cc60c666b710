#pragma once

#include <mutex>

namespace KIVO::QOR {

/// Holds the lock under which the render thread draws the scenes of all windows. Another thread can
/// take the lock to keep scenes from being drawn while it changes or releases something.
///
/// When the render thread takes this lock, it already holds the render mutex of QORWindow. While
/// you hold this lock, do not wait for that mutex: do not call a window, do not release the root of
/// a scene, and do not call the application, which could do either.
class SyncMutex {
public:
    static std::recursive_mutex& GetInstance();
};

}  // namespace KIVO::QOR
