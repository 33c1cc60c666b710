#include "base/trace.h"

namespace KIVO::QOR {

template class DelayedRefSingleton<DfxPerformanceTracker>;

DFXTrace& DFXTrace::Get() {
    static DFXTrace trace;
    return trace;
}

}  // namespace KIVO::QOR
