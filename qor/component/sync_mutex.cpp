/*
 * Creates the lock on first use, once even if threads race.
 */
#include "qor/component/sync_mutex.h"

namespace KIVO::QOR {

std::recursive_mutex& SyncMutex::GetInstance() {
    static std::recursive_mutex mutex;
    return mutex;
}

}  // namespace KIVO::QOR
