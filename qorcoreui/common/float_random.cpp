/*
 * Draws each number from the system's device or from a seeded engine; both go through the same
 * distribution, which maps them to the range.
 */
#include "qorcoreui/common/float_random.h"

#include <chrono>

namespace KIVO::QOR {
namespace {

unsigned int MakeSeedFromTime() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    // The cast keeps the low bits, which change fastest, so runs shortly after each other still
    // get different seeds.
    return static_cast<unsigned int>(std::chrono::nanoseconds(now).count());
}

}  // namespace

FloatRandom::FloatRandom(GeneratorType type, unsigned int seed)
    : type_(type), engine_(seed == 0 ? MakeSeedFromTime() : seed) {}

double FloatRandom::operator()() {
    return type_ == GeneratorType::DEVICE ? range_(device_) : range_(engine_);
}

}  // namespace KIVO::QOR
