#include "base/trace.h"

#include <unistd.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>

namespace KIVO::QOR {
namespace {

std::FILE* OpenTraceFile() {
    const char* path = std::getenv("QOR_TRACE");
    std::FILE* file = path != nullptr ? std::fopen(path, "w") : nullptr;
    if (file != nullptr) {
        std::fputs("[\n", file);  // viewers do not need the closing bracket
    }
    return file;
}

/// The file that the environment variable QOR_TRACE names. Null without one.
std::FILE* const g_traceFile = OpenTraceFile();

/// Writes one event in the JSON format of trace viewers. `phase` is B for a begin and E for an end.
void WriteTraceEvent(char phase, const std::string& name) {
    const std::chrono::nanoseconds time = std::chrono::steady_clock::now().time_since_epoch();
    // In microseconds, without %f: that writes a comma on a German desktop, for example.
    std::fprintf(g_traceFile,
                 "{\"ph\":\"%c\",\"name\":\"%s\",\"pid\":1,\"tid\":%d,\"ts\":%ld.%03ld},\n", phase,
                 name.c_str(), gettid(), time.count() / 1000, time.count() % 1000);
}

}  // namespace

const bool g_isTracing = g_traceFile != nullptr;

void BeginTraceSection(const char* name) {
    if (g_isTracing) {
        std::string valid = name;  // may come from the host
        std::erase_if(valid, [](unsigned char c) { return c < ' ' || c == '"' || c == '\\'; });
        WriteTraceEvent('B', valid);
    }
}

void EndTraceSection() {
    if (g_isTracing) {
        WriteTraceEvent('E', "");
    }
}

// The only instantiation, so that all libraries share the instance.
template class DelayedRefSingleton<DfxPerformanceTracker>;

DFXTrace& DFXTrace::Get() {
    static DFXTrace trace;
    return trace;
}

}  // namespace KIVO::QOR
