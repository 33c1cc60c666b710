#include <algorithm>
#include <limits>

#include "platform/minikin/BreakOpportunities.h"
#include "platform/minikin/BreakPlaces.h"

namespace minikin {
namespace {

using Kind = BreakPlace::Kind;

constexpr double OVERFULL_COST = 1e12;   // of a line that is too wide
constexpr double LETTER_PENALTY = 1e10;  // for a break inside a word without a hyphen
/// A line of this width or more takes all the rest of the text.
constexpr double UNLIMITED_WIDTH = 1e9;
/// To save time, a way to a node is followed only if it has at most this many lines more than the
/// way with the fewest lines.
constexpr size_t SPARE_LINES = 8;

/// Finds the lines that cost least together. A line costs the square of the space that it leaves
/// empty. There are penalties for a break inside a word or an address, and for each line unless the
/// text is justified.
///
/// This is a search for the cheapest path. The nodes are the places where a line may end, and each
/// step from node to node is a line. Lines may have different widths, so each node keeps the
/// cheapest way to it for each number of lines.
///
/// run() adds the nodes. Then it goes through them in the order of the text and adds all lines that
/// can start at each. Finally it follows the cheapest way back from the end of the text.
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
            const size_t fewest = countFewestLines(nodes_[from]);
            for (size_t i = 0; i < nodes_[from].ways.size(); ++i) {
                if (nodes_[from].ways[i].lines <= fewest + SPARE_LINES) {
                    addLinesFrom(from, i);
                }
            }
        }
        return followBack();
    }

private:
    /// The cheapest way to a node with a certain number of lines.
    struct Way {
        /// The number of lines, but at most the last index of limits_. So limits_[lines] is always
        /// the width of the next line.
        size_t lines = 0;
        double cost = 0;
        size_t from = 0;     // the node where the last line starts
        size_t fromWay = 0;  // the way to that node
        double width = 0;    // of the last line
    };

    /// Widths in pixels, added up from the start of the text to a node.
    struct Sums {
        double all = 0;
        double visible = 0;        // without the spaces just before the node
        double spaces = 0;         // only of spaces
        double visibleSpaces = 0;  // only of spaces, without those just before the node
    };

    struct Node {
        BreakPlace place;
        Sums sums;
        double penalty = 0;  // for a line that ends here
        std::vector<Way> ways;
    };

    /// A line between two nodes. Widths are in pixels.
    struct Line {
        double widthWithoutHyphen;
        double width;
        double shrink;  // how much narrower the spaces can become
    };

    /// Reads the widths of all lines, of which the text has at most one for each unit. Equal widths
    /// at the end are stored once, so that fewer ways have to be told apart.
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
        // Penalties are areas, like the costs of lines: half an em times the width of the first
        // line. Hyphens cost more with Normal than with Full, and less in justified text.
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
        nodes_.push_back({{/*offset=*/0, Kind::WORD}, /*sums=*/{}, /*penalty=*/0, /*ways=*/{}});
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
            const double penalty = place.kind == Kind::WORD ? 0 : hyphenPenalty_;
            nodes_.push_back({place, sums, penalty, /*ways=*/{}});
        }
    }

    /// Adds nodes between the letters of a word that may not fit into a line.
    void addLetters(uint32_t start, uint32_t end, Sums sums) {
        uint32_t last = start;
        for (uint32_t offset = start; offset < end; ++offset) {
            if (offset > start && paragraph_.isLetterStart(offset, last)) {
                nodes_.push_back({{offset, Kind::LETTER}, sums, LETTER_PENALTY, /*ways=*/{}});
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

    /// Returns the lowest number of lines with which a way leads to the node.
    static size_t countFewestLines(const Node& node) {
        size_t fewest = std::numeric_limits<size_t>::max();
        for (const Way& way : node.ways) {
            fewest = std::min(fewest, way.lines);
        }
        return fewest;
    }

    /// Adds a way to each node where a line can end that continues the given way to `from`.
    void addLinesFrom(size_t from, size_t wayIndex) {
        const Way way = nodes_[from].ways[wayIndex];
        const double limit = limits_[way.lines];
        const size_t last = nodes_.size() - 1;
        const size_t nearest = limit < UNLIMITED_WIDTH ? from + 1 : last;
        for (size_t to = nearest; to <= last; ++to) {
            const Line line = measureLine(from, to);
            const bool mustFit = to > nearest;  // only the shortest possible line may be too wide
            if (mustFit && !fits(line.widthWithoutHyphen, limit + line.shrink)) {
                break;
            }
            if (mustFit && !fits(line.width, limit + line.shrink)) {
                continue;  // just the hyphen has no room: a longer line may fit without one
            }
            Node& end = nodes_[to];
            const double cost = lineCost(line, limit, nodes_[from], /*isLast=*/to == last);
            addWay(&end,
                   {std::min(way.lines + 1, limits_.size() - 1),
                    way.cost + cost + end.penalty + linePenalty_, from, wayIndex, line.width});
        }
    }

    Line measureLine(size_t from, size_t to) const {
        const Node& start = nodes_[from];
        const Node& end = nodes_[to];
        const double widthWithoutHyphen =
            std::max(end.sums.visible - start.sums.all, 0.0) + start.place.startExtra;
        // The spaces of a justified line can become a third narrower, except in the last line.
        const bool canShrink = justified_ && to != nodes_.size() - 1;
        const double spaces = std::max(end.sums.visibleSpaces - start.sums.spaces, 0.0);
        return {widthWithoutHyphen, widthWithoutHyphen + end.place.endExtra,
                canShrink ? spaces / 3 : 0};
    }

    double lineCost(const Line& line, double limit, const Node& start, bool isLast) const {
        const double emptyWidth = limit - line.width;  // negative if the line is too wide
        if (!fits(line.width, limit)) {
            // Narrower spaces cost more than wider ones.
            return fits(line.width, limit + line.shrink) ? 4 * emptyWidth * emptyWidth
                                                         : OVERFULL_COST;
        }
        // The last line may be short, unless the lines are balanced. But it should not start with
        // the rest of a broken word.
        const bool mayBeShort = isLast && (!balanced_ || limit >= UNLIMITED_WIDTH);
        if (mayBeShort) {
            return 4 * start.penalty;
        }
        return emptyWidth > 0 ? emptyWidth * emptyWidth : 0;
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
    std::vector<double> limits_;  // width of each line; the last one is that of all further lines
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
