#pragma once

#include <thread>

#include "base/logger.h"
#include "benchmark/benchmark.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/thread_looper.h"

namespace KIVO::QOR::Bench {

/// Starts and ends a thread. Until a process has had a second thread, the C library takes locks and
/// counts references without atomic operations, so that times are shorter than in a real program.
/// Call this if a benchmark compares two times, of which one contains more such operations.
inline void MakeProcessMultithreaded() {
    std::thread([] {}).join();
}

/// Runs the tasks of the calling UI thread that are due.
inline void RunDueTasks(ThreadLooper& looper) {
    // ProcessAllMessages waits until there is a task, so post one that does nothing.
    QORUIDirector::InstanceForThread()->PostUIThread([] {});
    looper.ProcessAllMessages(/*timeoutMs=*/-1);
}

/// Runs the benchmarks that the command line asks for.
inline void Run(int argc, char** argv) {
    benchmark::Initialize(&argc, argv);
    benchmark::RunSpecifiedBenchmarks();
}

/// Like Run, but makes the calling thread a UI thread first, so that components, layers and timers
/// can ask it for frames. Logs only warnings and errors.
inline void RunAsUIThread(int argc, char** argv) {
    SetGlobalLogLevel(Logger::WARN);
    const auto looper = ThreadLooper::Create();
    Run(argc, argv);
}

}  // namespace KIVO::QOR::Bench
