#pragma once

#include "base/trace.h"

namespace KIVO::QOR {

/// A section of the performance tracker, from its construction to its end.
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
