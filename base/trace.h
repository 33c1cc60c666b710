#pragma once

#include <string>

#include "base/delayed_ref_singleton.h"

namespace KIVO::QOR {

// Markers for tracing and measuring. The marked sections are written to the file that the
// environment variable QOR_TRACE names. Without it they have no effect.

/// Set if the sections are written. Check this first if it takes time to find the name of one.
extern const bool g_isTracing;
/// A section begins on this thread.
void BeginTraceSection(const char* name);
/// The section ends that has begun last on this thread.
void EndTraceSection();

/// Marks the time from its construction to its destruction.
class Trace {
public:
    explicit Trace(std::string name) : name_(std::move(name)) { BeginTraceSection(name_.c_str()); }
    virtual ~Trace() { EndTraceSection(); }
    virtual void Begin(const std::string& name) { BeginTraceSection(name.c_str()); }
    virtual void End() { EndTraceSection(); }

private:
    std::string name_;
};

/// Like Trace, but does not copy the name.
class FunctionTrace {
public:
    explicit FunctionTrace(const char* name) { BeginTraceSection(name); }
    ~FunctionTrace() { EndTraceSection(); }
    void TraceBegin(const char* name) { BeginTraceSection(name); }
    void TraceEnd() { EndTraceSection(); }
};

/// DelayedRefSingleton<DfxPerformanceTracker> holds the only instance.
class DfxPerformanceTracker {
public:
    void Begin(const std::string& name) { BeginTraceSection(name.c_str()); }
    void End(const std::string& /*name*/) { EndTraceSection(); }
};

// Instantiated in trace.cpp only, so that all libraries share the instance.
extern template class DelayedRefSingleton<DfxPerformanceTracker>;

/// The connection to a tracer outside the process. There is none in this build.
class SocketClient {
public:
    void Init() {}
    void Connect() {}
    bool IsConnected() const { return false; }
    void Disconnect() {}
};

/// Owns the connection to the tracer, and closes it at the end.
class TraceRunner {
public:
    TraceRunner() = default;
    ~TraceRunner() {
        if (client_.IsConnected()) {
            client_.Disconnect();
        }
    }
    TraceRunner(const TraceRunner&) = delete;
    TraceRunner& operator=(const TraceRunner&) = delete;

private:
    SocketClient client_;
};

/// The tracer of the process. The engine itself does not use it.
class DFXTrace {
public:
    static DFXTrace& Get();

    /// Always returns 4, which has no meaning in this build.
    int GetTraceType() const { return traceType_; }

private:
    int traceType_ = 4;
    TraceRunner runner_;
};

}  // namespace KIVO::QOR
