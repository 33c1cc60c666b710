#include "platform/minikin/Measurement.h"

#include <algorithm>
#include <numeric>

#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Shaper.h"

namespace minikin {
namespace {

/// Stands for an image in the text. It never belongs to the letter before it, even if it has no
/// width.
constexpr uint16_t OBJECT_REPLACEMENT = 0xFFFC;

/// A run of text, split into clusters. A cluster is drawn as one unit: a letter with its marks, or
/// a ligature of several letters. Its first unit has the advance of all.
class MeasuredRun {
public:
    MeasuredRun(const float* advances, const uint16_t* text, size_t start, size_t count)
        : advances_(advances), text_(text), start_(start), count_(count) {}

    size_t end() const { return start_ + count_; }
    float advanceAt(size_t offset) const { return advances_[offset - start_]; }

    /// Returns whether a cluster begins at `offset`, or the run ends there. Units inside a cluster
    /// have no advance. But even without an advance, a control is a cluster of its own, and an
    /// image begins one.
    bool isClusterStart(size_t offset) const {
        return offset == start_ || offset == end() || advanceAt(offset) != 0 ||
               isControl(text_[offset]) || isControl(text_[offset - 1]) ||
               text_[offset] == OBJECT_REPLACEMENT;
    }

    size_t nextCluster(size_t offset) const {
        do {
            ++offset;
        } while (!isClusterStart(offset));
        return offset;
    }

    /// Returns whether a cursor can stand at `offset`, because it is not inside a letter.
    bool isBetweenLetters(size_t offset) const {
        return GraphemeBreak::isGraphemeBreak(advances_, text_, start_, count_, offset);
    }

    /// Returns how many letters begin in [first, last). A letter always begins at `first`.
    int countLetters(size_t first, size_t last) const {
        int letters = 1;
        for (size_t offset = first + 1; offset < last; ++offset) {
            letters += isBetweenLetters(offset);
        }
        return letters;
    }

private:
    const float* advances_;
    const uint16_t* text_;
    size_t start_;
    size_t count_;
};

/// Returns whether `x` is nearer to `goal` than `other` is. It does not compare their distances to
/// `goal`, because rounding could make these equal if `goal` is far away.
bool isNearer(float x, float other, float goal) {
    const float middle = (x + other) / 2;
    return x > other ? goal > middle : x < other && goal < middle;
}

}  // namespace

float getRunAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                    size_t offset) {
    const MeasuredRun run(advances, text, start, count);
    offset = std::clamp(offset, start, run.end());
    size_t cluster = offset;
    while (!run.isClusterStart(cluster)) {
        --cluster;
    }
    const float clusterX = std::accumulate(advances, advances + (cluster - start), 0.0f);
    if (cluster == offset) {
        return clusterX;
    }
    const auto lettersBefore = static_cast<float>(run.countLetters(cluster, offset));
    const auto clusterLetters =
        static_cast<float>(run.countLetters(cluster, run.nextCluster(cluster)));
    return clusterX + run.advanceAt(cluster) * lettersBefore / clusterLetters;
}

void getRunAdvances(const float* advances, const uint16_t* text, size_t start, size_t count,
                    float* positions) {
    const MeasuredRun run(advances, text, start, count);
    float clusterX = 0;
    for (size_t cluster = start, next; cluster < run.end(); cluster = next) {
        next = run.nextCluster(cluster);
        const auto letters = static_cast<float>(run.countLetters(cluster, next));
        float lettersBefore = 0;
        for (size_t offset = cluster; offset < next; ++offset) {
            positions[offset - start] = clusterX + run.advanceAt(cluster) * lettersBefore / letters;
            const bool startsLetter = offset == cluster || run.isBetweenLetters(offset);
            lettersBefore += startsLetter ? 1.0f : 0.0f;
        }
        clusterX += run.advanceAt(cluster);
    }
    positions[count] = clusterX;
}

size_t getOffsetForAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                           float advance) {
    const MeasuredRun run(advances, text, start, count);
    size_t nearest = start;
    float nearestX = 0;
    float clusterX = 0;
    for (size_t cluster = start, next; cluster < run.end(); cluster = next) {
        next = run.nextCluster(cluster);
        const auto letters = static_cast<float>(run.countLetters(cluster, next));
        float lettersBefore = 0;
        for (size_t offset = cluster + 1; offset <= next; ++offset) {
            if (!run.isBetweenLetters(offset)) {
                continue;
            }
            ++lettersBefore;
            const float x = clusterX + run.advanceAt(cluster) * lettersBefore / letters;
            if (isNearer(x, nearestX, advance)) {
                nearest = offset;
                nearestX = x;
            }
        }
        clusterX += run.advanceAt(cluster);
    }
    return nearest;
}

}  // namespace minikin
