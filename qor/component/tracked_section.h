#pragma once

#include "base/trace.h"

namespace KIVO::QOR {

/// Reports a section of the code to the performance tracker. The section lasts from the constructor
/// to the destructor. Like all markers in base/trace.h, it has no effect in the usual build.
class TrackedSection {
public:
    explicit TrackedSection(const char* name) : name_(name) { Tracker().Begin(name_); }
    ~TrackedSection() { Tracker().End(name_); }
    TrackedSection(const TrackedSection&) = delete;
    TrackedSection& operator=(const TrackedSection&) = delete;

private:
    static DfxPerformanceTracker& Tracker() {
        return *DelayedRefSingleton<DfxPerformanceTracker>::GetInstance();
    }

    const char* name_;
};

}  // namespace KIVO::QOR
