#include "qor/layout/table/bounds.h"

#include <algorithm>

namespace KIVO::QOR::Table {

namespace {

// For some alignments `before` is UNDEFINED, and is used like any number: `after` is the size minus
// UNDEFINED, so that the sum of both is the size again. That only works if overflows wrap around.
int WrappingSum(uint32_t a, uint32_t b) {
    return static_cast<int>(a + b);
}

int WrappingDifference(uint32_t a, uint32_t b) {
    return static_cast<int>(a - b);
}

}  // namespace

void Bounds::Include(const Spec& spec, int size, bool hidden) {
    const int before = GetAlignmentValue(alignment_, size, hidden);
    before_ = std::max(before_, before);
    after_ = std::max(after_, WrappingDifference(size, before));
    largest_ = std::max(largest_, size);
    canStretch_ = canStretch_ && spec.CanStretch();
}

int Bounds::GetMinSize() const {
    return std::max(WrappingSum(before_, after_), largest_);
}

int Bounds::GetMaxSize() const {
    if (!canStretch_) {
        return GetMinSize();
    }
    return IsBaseline() ? std::max(MAX_SIZE, largest_) : MAX_SIZE;
}

int Bounds::GetOffset(int size) const {
    const int offset = WrappingDifference(before_, GetAlignmentValue(alignment_, size, false));
    return IsBaseline() ? std::max(offset, 0) : offset;
}

}  // namespace KIVO::QOR::Table
