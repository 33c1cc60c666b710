#include "base/id.h"

namespace KIVO::QOR {

std::atomic<uint64_t> ID::currentID{0};

}  // namespace KIVO::QOR
