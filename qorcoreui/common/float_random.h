#pragma once

#include <random>

namespace KIVO::QOR {

/// Generates random numbers, spread evenly from 0 up to, but not including, 1.
class FloatRandom {
public:
    enum class GeneratorType : int {
        ENGINE = 0,  // a pseudorandom sequence; equal seeds give equal sequences
        DEVICE = 1,  // random numbers of the system; the seed is ignored
    };

    /// A seed of 0 is replaced by one made from the current time.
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
