#include "base/trace.h"

#ifdef QOR_TRACER
#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#endif

namespace KIVO::QOR {

#ifdef QOR_TRACER
namespace {

/// Writes one event in the JSON format of trace viewers. `phase` is B for a begin and E for an end.
void WriteTraceEvent(char phase, const std::string& name) {
    static std::FILE* const file = [] {
        const char* path = std::getenv("QOR_TRACE");
        std::FILE* opened = path != nullptr ? std::fopen(path, "w") : nullptr;
        if (opened != nullptr) {
            std::fputs("[\n", opened);  // viewers do not need the closing bracket
        }
        return opened;
    }();
    if (file != nullptr) {
        const std::chrono::nanoseconds time = std::chrono::steady_clock::now().time_since_epoch();
        // In microseconds, without %f: that writes a comma on a German desktop, for example.
        std::fprintf(file,
                     "{\"ph\":\"%c\",\"name\":\"%s\",\"pid\":1,\"tid\":%d,\"ts\":%ld.%03ld},\n",
                     phase, name.c_str(), gettid(), time.count() / 1000, time.count() % 1000);
    }
}

}  // namespace

void BeginTraceSection(const char* name) {
    std::string valid = name;  // may come from the host
    std::erase_if(valid, [](unsigned char c) { return c < ' ' || c == '"' || c == '\\'; });
    WriteTraceEvent('B', valid);
}

void EndTraceSection() {
    WriteTraceEvent('E', "");
}
#else
void BeginTraceSection(const char* /*name*/) {}
void EndTraceSection() {}
#endif

// The only instantiation, so that all libraries share the instance.
template class DelayedRefSingleton<DfxPerformanceTracker>;

DFXTrace& DFXTrace::Get() {
    static DFXTrace trace;
    return trace;
}

}  // namespace KIVO::QOR
