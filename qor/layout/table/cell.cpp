#include "qor/layout/table/cell.h"

#include <algorithm>

namespace KIVO::QOR::Table {

namespace {

int WithinLines(int value) {
    return std::clamp(value, 0, MAX_SIZE);
}

}  // namespace

void CellFlow::Place(Spec& major, Spec& minor) {
    // `minor` runs along a row, `major` from one row to the next.

    // 1. Read where the child wants to begin, and how many cells it needs.
    //    Without a certain row, it can't begin behind the last cell: no row has a cell there.
    const bool startsBeyondRow = minorCount_ > 0 && minor.span.min >= minorCount_;
    const bool minorDefined = minor.startDefined && (major.startDefined || !startsBeyondRow);
    if (major.startDefined) {
        majorStart_ = WithinLines(major.span.min);
    }
    if (minorDefined) {
        minorStart_ = WithinLines(minor.span.min);
    }
    int minorSize = WithinLines(minor.span.Size());
    if (minorCount_ > 0) {  // cut a child that would reach beyond the end of the row
        const int cellsToEnd = minorCount_ - (minorDefined ? minorStart_ : 0);
        minorSize = std::min(minorSize, std::max(cellsToEnd, 0));
    }

    // 2. Find the next place where these cells are free. A child that has defined both its starts
    //    is placed there even if the cells are taken.
    const bool searches = minorCount_ > 0 && !(major.startDefined && minorDefined);
    while (searches && !Fits(minorSize)) {
        if (minorDefined) {
            ++majorStart_;
        } else if (minorStart_ + minorSize < minorCount_) {
            ++minorStart_;
        } else {
            minorStart_ = 0;
            ++majorStart_;
        }
    }
    major.span = {WithinLines(majorStart_),
                  WithinLines(majorStart_ + WithinLines(major.span.Size()))};
    minor.span = {minorStart_, WithinLines(minorStart_ + minorSize)};

    // 3. Mark the cells as taken. The next child begins behind them.
    for (int i = minor.span.min; i < std::min(minor.span.max, minorCount_); ++i) {
        firstFree_[i] = major.span.max;
    }
    minorStart_ = minor.span.max;
    if (minorStart_ >= minorCount_) {
        minorStart_ = 0;
        ++majorStart_;
    }
}

bool CellFlow::Fits(int minorSize) const {
    if (minorStart_ >= minorCount_ || minorStart_ + minorSize > minorCount_) {
        return false;
    }
    const auto first = firstFree_.begin() + minorStart_;
    return std::all_of(first, first + minorSize,
                       [this](int firstFree) { return firstFree <= majorStart_; });
}

}  // namespace KIVO::QOR::Table
