#pragma once

#include <algorithm>
#include <chrono>
#include <vector>

namespace KIVO::QOR::Bench {

/// How long the runs of one thing took.
class Times {
public:
    template <typename Function>
    void Add(Function function) {
        const auto start = std::chrono::steady_clock::now();
        function();
        times_.push_back(std::chrono::steady_clock::now() - start);
    }

    double MedianInMicroseconds() {
        const auto middle = times_.begin() + times_.size() / 2;
        std::nth_element(times_.begin(), middle, times_.end());
        return middle->count();
    }

private:
    std::vector<std::chrono::duration<double, std::micro>> times_;
};

}  // namespace KIVO::QOR::Bench
