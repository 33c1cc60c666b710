#include "qor/layout/table/cell.h"

#include <algorithm>

namespace KIVO::QOR::Table {

namespace {

int WithinLines(int value) {
    return std::clamp(value, 0, MAX_SIZE);
}

}  // namespace

void CellFlow::Place(Spec& major, Spec& minor) {
    // 1. What the child asks for.
    const bool neverFits = count_ > 0 && !major.startDefined && minor.span.min >= count_;
    const bool minorDefined = minor.startDefined && !neverFits;
    if (major.startDefined) {
        major_ = WithinLines(major.span.min);
    }
    if (minorDefined) {
        minor_ = WithinLines(minor.span.min);
    }
    int minorSpan = WithinLines(minor.span.Size());
    if (count_ > 0) {
        minorSpan = std::min(minorSpan, count_ - (minorDefined ? std::min(minor_, count_) : 0));
    }

    // 2. The next place where that fits.
    const bool searches = count_ > 0 && !(major.startDefined && minorDefined);
    while (searches && !Fits(minorSpan)) {
        if (minorDefined) {
            ++major_;
        } else if (minor_ + minorSpan < count_) {
            ++minor_;
        } else {
            minor_ = 0;
            ++major_;
        }
    }
    major.span = {WithinLines(major_), WithinLines(major_ + WithinLines(major.span.Size()))};
    minor.span = {minor_, WithinLines(minor_ + minorSpan)};

    // 3. The place is taken, and the next child begins behind it.
    for (int i = minor.span.min; i < std::min(minor.span.max, count_); ++i) {
        firstFree_[i] = major.span.max;
    }
    minor_ = minor.span.max;
    if (minor_ >= count_) {
        minor_ = 0;
        ++major_;
    }
}

bool CellFlow::Fits(int minorSpan) const {
    return minor_ < count_ && minor_ + minorSpan <= count_ &&
           std::all_of(firstFree_.begin() + minor_, firstFree_.begin() + minor_ + minorSpan,
                       [this](int free) { return free <= major_; });
}

}  // namespace KIVO::QOR::Table
