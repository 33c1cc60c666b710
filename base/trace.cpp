#include "base/trace.h"

namespace KIVO::QOR {

DFXTrace& DFXTrace::Get() {
    static DFXTrace trace;
    return trace;
}

}  // namespace KIVO::QOR
