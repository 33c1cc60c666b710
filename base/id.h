#pragma once

#include <atomic>
#include <cstdint>

namespace KIVO::QOR {

/// An identifier that is unique in the process. The first one is 0.
class ID {
public:
    ID() : value_(GenerateID()) {}

    static uint64_t GenerateID() { return currentID.fetch_add(1, std::memory_order_relaxed); }

    uint64_t Get() const { return value_; }
    bool operator==(const ID& other) const { return value_ == other.value_; }

private:
    static std::atomic<uint64_t> currentID;  // the next ID that GenerateID returns

    uint64_t value_;
};

}  // namespace KIVO::QOR
