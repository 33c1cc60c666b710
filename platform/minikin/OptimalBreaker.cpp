#include <algorithm>
#include <limits>

#include "platform/minikin/BreakOpportunities.h"
#include "platform/minikin/BreakPlaces.h"

namespace minikin {
namespace {

using Kind = BreakPlace::Kind;

constexpr double OVERFULL_COST = 1e12;
constexpr double LETTER_PENALTY = 1e10;
/// No text fills such a line: it takes all that is left.
constexpr double UNLIMITED_WIDTH = 1e9;
/// How many more lines than the fewest possible are worth a try.
constexpr size_t SPARE_LINES = 8;

/// The shortest path from place to place, where each step is a line. As lines may have different
/// widths, a place is reached in several ways, one for each number of lines.
class OptimalBreaker {
public:
    OptimalBreaker(const Paragraph& paragraph, bool balanced, HyphenationFrequency frequency,
                   bool justified)
        : paragraph_(paragraph), balanced_(balanced), justified_(justified) {
        readLimits();
        setPenalties(frequency);
    }

    std::vector<BrokenLine> run(const std::vector<BreakPlace>& places) {
        addNodes(places);
        nodes_[0].ways.push_back({});
        for (size_t from = 0; from + 1 < nodes_.size(); ++from) {
            size_t fewest = std::numeric_limits<size_t>::max();
            for (const Way& way : nodes_[from].ways) {
                fewest = std::min(fewest, way.lines);
            }
            for (size_t i = 0; i < nodes_[from].ways.size(); ++i) {
                if (nodes_[from].ways[i].lines <= fewest + SPARE_LINES) {
                    addLinesFrom(from, i);
                }
            }
        }
        return followBack();
    }

private:
    /// The cheapest way to a place with a number of lines.
    struct Way {
        size_t lines = 0;  // index into limits_
        double cost = 0;
        size_t from = 0;  // the place before and the way to it
        size_t fromWay = 0;
        double width = 0;  // of the last line
    };

    /// Widths in pixels, added up from the start of the text.
    struct Sums {
        double all = 0;
        double visible = 0;  // up to the spaces at the end
        double spaces = 0;
        double visibleSpaces = 0;
    };

    struct Node {
        BreakPlace place;
        Sums sums;
        double penalty = 0;
        std::vector<Way> ways;
    };

    /// Limits that repeat at the end are kept once: such lines need not be told apart.
    void readLimits() {
        for (size_t line = 0; line < paragraph_.text.size(); ++line) {
            limits_.push_back(paragraph_.limitAt(line));
        }
        while (limits_.size() > 1 && limits_.back() == limits_[limits_.size() - 2]) {
            limits_.pop_back();
        }
    }

    void setPenalties(HyphenationFrequency frequency) {
        double em = 0;
        for (const MeasuredText::Run& run : paragraph_.measured.runs()) {
            if (run.paint) {
                em = std::max(em, double{run.paint->size} * run.paint->scaleX);
            }
        }
        hyphenPenalty_ = em / 2 * limits_.front();
        if (frequency == HyphenationFrequency::Normal) {
            hyphenPenalty_ *= 4;
        }
        if (justified_) {
            hyphenPenalty_ /= 4;
        }
        linePenalty_ = justified_ ? 0 : 2 * hyphenPenalty_;
    }

    void addNodes(const std::vector<BreakPlace>& places) {
        const double narrowest = *std::min_element(limits_.begin(), limits_.end());
        nodes_.push_back({{0, Kind::WORD}, {}, 0, {}});
        for (const BreakPlace& place : places) {
            const uint32_t start = nodes_.back().place.offset;
            const Sums before = nodes_.back().sums;
            Sums sums = before;
            for (uint32_t offset = start; offset < place.offset; ++offset) {
                addUnit(offset, &sums);
            }
            if (!fits(sums.visible - before.all + place.endExtra, narrowest)) {
                addLetters(start, place.offset, before);
            }
            nodes_.push_back({place, sums, place.kind == Kind::WORD ? 0 : hyphenPenalty_, {}});
        }
    }

    /// The places inside a word that may need more than a line.
    void addLetters(uint32_t start, uint32_t end, Sums sums) {
        uint32_t last = start;
        for (uint32_t offset = start; offset < end; ++offset) {
            if (offset > start && paragraph_.isLetterStart(offset, last)) {
                nodes_.push_back({{offset, Kind::LETTER}, sums, LETTER_PENALTY, {}});
                last = offset;
            }
            addUnit(offset, &sums);
        }
    }

    void addUnit(uint32_t offset, Sums* sums) const {
        const uint16_t c = paragraph_.text[offset];
        const double width = paragraph_.widthAt(offset);
        sums->all += width;
        sums->spaces += c == ' ' ? width : 0;
        if (!isLineEndSpace(c)) {
            sums->visible = sums->all;
            sums->visibleSpaces = sums->spaces;
        }
    }

    void addLinesFrom(size_t from, size_t wayIndex) {
        const Node& start = nodes_[from];
        const Way way = start.ways[wayIndex];
        const double limit = limits_[way.lines];
        const size_t last = nodes_.size() - 1;
        const size_t next = limit < UNLIMITED_WIDTH ? from + 1 : last;
        for (size_t to = next; to <= last; ++to) {
            Node& end = nodes_[to];
            const double letters =
                std::max(end.sums.visible - start.sums.all, 0.0) + start.place.startExtra;
            const double width = letters + end.place.endExtra;
            const double shrink =
                justified_ && to != last
                    ? std::max(end.sums.visibleSpaces - start.sums.spaces, 0.0) / 3
                    : 0;
            // A line may be too wide only where it cannot be any shorter.
            if (to > next && !fits(letters, limit + shrink)) {
                break;
            }
            if (to > next && !fits(width, limit + shrink)) {
                continue;
            }
            const bool freeEnd = to == last && (!balanced_ || limit >= UNLIMITED_WIDTH);
            const double cost =
                freeEnd && fits(width, limit) ? 4 * start.penalty : lineCost(width, limit, shrink);
            addWay(&end, {std::min(way.lines + 1, limits_.size() - 1),
                          way.cost + cost + end.penalty + linePenalty_, from, wayIndex, width});
        }
    }

    static double lineCost(double width, double limit, double shrink) {
        const double left = limit - width;
        if (fits(width, limit)) {
            return left > 0 ? left * left : 0;
        }
        return fits(width, limit + shrink) ? 4 * left * left : OVERFULL_COST;
    }

    static void addWay(Node* node, const Way& way) {
        for (Way& known : node->ways) {
            if (known.lines == way.lines) {
                known = way.cost < known.cost ? way : known;
                return;
            }
        }
        node->ways.push_back(way);
    }

    std::vector<BrokenLine> followBack() const {
        std::vector<BrokenLine> lines;
        size_t node = nodes_.size() - 1;
        const std::vector<Way>& ends = nodes_[node].ways;
        size_t way = std::min_element(ends.begin(), ends.end(),
                                      [](const Way& a, const Way& b) { return a.cost < b.cost; }) -
                     ends.begin();
        while (node > 0) {
            const BreakPlace& place = nodes_[node].place;
            const Way& taken = nodes_[node].ways[way];
            lines.push_back({place.offset, taken.width, place.edit});
            node = taken.from;
            way = taken.fromWay;
        }
        std::reverse(lines.begin(), lines.end());
        return lines;
    }

    const Paragraph& paragraph_;
    const bool balanced_;
    const bool justified_;
    std::vector<double> limits_;  // by line; the last one stands for all behind it
    double hyphenPenalty_ = 0;
    double linePenalty_ = 0;
    std::vector<Node> nodes_;
};

}  // namespace

std::vector<BrokenLine> breakOptimally(const Paragraph& paragraph,
                                       const std::vector<BreakPlace>& places, bool balanced,
                                       HyphenationFrequency frequency, bool justified) {
    return OptimalBreaker(paragraph, balanced, frequency, justified).run(places);
}

}  // namespace minikin
