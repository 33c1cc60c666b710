#pragma once

#include <random>

namespace KIVO::QOR {

/// Evenly spread random numbers from 0 up to, but not including, 1.
class FloatRandom {
public:
    enum class GeneratorType : int {
        ENGINE = 0,  // a sequence that its seed repeats
        DEVICE = 1,  // the system's own randomness, without a seed
    };

    /// A seed of 0 stands for the present time.
    FloatRandom(GeneratorType type, unsigned int seed);

    double operator()();
    GeneratorType GetType() const { return type_; }

private:
    std::uniform_real_distribution<double> range_{0.0, 1.0};
    GeneratorType type_;
    std::random_device device_{"/dev/urandom"};
    std::minstd_rand engine_;
};

}  // namespace KIVO::QOR
