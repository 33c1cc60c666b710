#include "platform/minikin/Measurement.h"

#include <algorithm>
#include <numeric>

#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Shaper.h"

namespace minikin {
namespace {

/// Stands for an image, which belongs to no letter even when it takes no room.
constexpr uint16_t OBJECT_REPLACEMENT = 0xFFFC;

/// A run whose units without an advance belong to the letter before them.
class MeasuredRun {
public:
    MeasuredRun(const float* advances, const uint16_t* text, size_t start, size_t count)
        : advances_(advances), text_(text), start_(start), count_(count) {}

    size_t end() const { return start_ + count_; }
    float advanceAt(size_t offset) const { return advances_[offset - start_]; }

    bool isCluster(size_t offset) const {
        return offset == start_ || offset == end() || advanceAt(offset) != 0 ||
               isControl(text_[offset]) || isControl(text_[offset - 1]) ||
               text_[offset] == OBJECT_REPLACEMENT;
    }

    size_t nextCluster(size_t offset) const {
        do {
            ++offset;
        } while (!isCluster(offset));
        return offset;
    }

    bool isBreak(size_t offset) const {
        return GraphemeBreak::isGraphemeBreak(advances_, text_, start_, count_, offset);
    }

    /// The letters that begin in [first, last), where one does at `first`.
    int countLetters(size_t first, size_t last) const {
        int letters = 1;
        for (size_t offset = first + 1; offset < last; ++offset) {
            letters += isBreak(offset);
        }
        return letters;
    }

private:
    const float* advances_;
    const uint16_t* text_;
    size_t start_;
    size_t count_;
};

/// Whether `x` is nearer to `goal` than `other` is. Not by their distances: those from a goal far
/// away would be rounded to one.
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
    while (!run.isCluster(cluster)) {
        --cluster;
    }
    const float before = std::accumulate(advances, advances + (cluster - start), 0.0f);
    if (cluster == offset) {
        return before;
    }
    const auto passed = static_cast<float>(run.countLetters(cluster, offset));
    const auto letters = static_cast<float>(run.countLetters(cluster, run.nextCluster(cluster)));
    return before + run.advanceAt(cluster) * passed / letters;
}

void getRunAdvances(const float* advances, const uint16_t* text, size_t start, size_t count,
                    float* positions) {
    const MeasuredRun run(advances, text, start, count);
    float before = 0;
    for (size_t cluster = start, next; cluster < run.end(); cluster = next) {
        next = run.nextCluster(cluster);
        const auto letters = static_cast<float>(run.countLetters(cluster, next));
        float passed = 0;
        for (size_t offset = cluster; offset < next; ++offset) {
            positions[offset - start] = before + run.advanceAt(cluster) * passed / letters;
            passed += offset == cluster || run.isBreak(offset) ? 1.0f : 0.0f;
        }
        before += run.advanceAt(cluster);
    }
    positions[count] = before;
}

size_t getOffsetForAdvance(const float* advances, const uint16_t* text, size_t start, size_t count,
                           float advance) {
    const MeasuredRun run(advances, text, start, count);
    size_t nearest = start;
    float nearestX = 0;
    float before = 0;
    for (size_t cluster = start, next; cluster < run.end(); cluster = next) {
        next = run.nextCluster(cluster);
        const auto letters = static_cast<float>(run.countLetters(cluster, next));
        float passed = 0;
        for (size_t offset = cluster + 1; offset <= next; ++offset) {
            if (!run.isBreak(offset)) {
                continue;
            }
            ++passed;
            const float x = before + run.advanceAt(cluster) * passed / letters;
            if (isNearer(x, nearestX, advance)) {
                nearest = offset;
                nearestX = x;
            }
        }
        before += run.advanceAt(cluster);
    }
    return nearest;
}

}  // namespace minikin
