#include "qor/layout/table/cell.h"

#include <algorithm>

namespace KIVO::QOR::Table {

namespace {

int WithinLines(int value) {
    return std::clamp(value, 0, MAX_SIZE);
}

}  // namespace

void CellFlow::Place(Spec& major, Spec& minor) {
    // 1. Read where the child wants to begin, and how many cells it needs.
    const bool neverFits = minorCount_ > 0 && !major.startDefined && minor.span.min >= minorCount_;
    const bool minorDefined = minor.startDefined && !neverFits;
    if (major.startDefined) {
        major_ = WithinLines(major.span.min);
    }
    if (minorDefined) {
        minor_ = WithinLines(minor.span.min);
    }
    int minorSpan = WithinLines(minor.span.Size());
    if (minorCount_ > 0) {  // cut a child that would reach beyond the end of the row
        minorSpan =
            std::min(minorSpan, minorCount_ - (minorDefined ? std::min(minor_, minorCount_) : 0));
    }

    // 2. Find the next place where these cells are free. A child that has defined both its starts
    //    is placed there even if the cells are taken.
    const bool searches = minorCount_ > 0 && !(major.startDefined && minorDefined);
    while (searches && !Fits(minorSpan)) {
        if (minorDefined) {
            ++major_;
        } else if (minor_ + minorSpan < minorCount_) {
            ++minor_;
        } else {
            minor_ = 0;
            ++major_;
        }
    }
    major.span = {WithinLines(major_), WithinLines(major_ + WithinLines(major.span.Size()))};
    minor.span = {minor_, WithinLines(minor_ + minorSpan)};

    // 3. Mark the cells as taken. The next child begins behind them.
    for (int i = minor.span.min; i < std::min(minor.span.max, minorCount_); ++i) {
        firstFree_[i] = major.span.max;
    }
    minor_ = minor.span.max;
    if (minor_ >= minorCount_) {
        minor_ = 0;
        ++major_;
    }
}

bool CellFlow::Fits(int minorSpan) const {
    return minor_ < minorCount_ && minor_ + minorSpan <= minorCount_ &&
           std::all_of(firstFree_.begin() + minor_, firstFree_.begin() + minor_ + minorSpan,
                       [this](int firstFree) { return firstFree <= major_; });
}

}  // namespace KIVO::QOR::Table
