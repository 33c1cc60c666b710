#include "base/trace.h"

namespace KIVO::QOR {

// The only instantiation, so that all libraries share the instance.
template class DelayedRefSingleton<DfxPerformanceTracker>;

DFXTrace& DFXTrace::Get() {
    static DFXTrace trace;
    return trace;
}

}  // namespace KIVO::QOR
