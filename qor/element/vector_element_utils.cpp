#include "qor/element/vector_element_utils.h"

#include <algorithm>
#include <cerrno>
#include <clocale>
#include <cstdlib>
#include <locale>
#include <span>
#include <sstream>
#include <string_view>

#include "base/logger.h"

namespace KIVO::QOR::VectorElementUtils {

namespace {

using Data = VectorElement::Path::Data;
using Point = QORPath::Point;
using Arguments = std::span<const float>;

bool IsLowerCase(char c) {
    return c >= 'a' && c <= 'z';
}

char ToUpperCase(char c) {
    return IsLowerCase(c) ? static_cast<char>(c - 'a' + 'A') : c;
}

/// Sets `count` to how many numbers the command takes each time it is repeated. Returns false if
/// there is no such command.
bool GetArgumentCount(char command, size_t& count) {
    constexpr std::string_view COMMANDS = "ACHVLMTQSZ";
    constexpr size_t COUNTS[] = {7, 6, 1, 1, 2, 2, 2, 4, 4, 0};
    const size_t index = COMMANDS.find(ToUpperCase(command));
    if (index == std::string_view::npos) {
        return false;
    }
    count = COUNTS[index];
    return true;
}

/// Calls `visit(command, arguments)` for each command.
template <typename Visit>
void ForEachCommand(const Data& data, const Visit& visit) {
    Arguments rest(data.arguments);
    for (size_t i = 0; i < std::min(data.commands.size(), data.argumentCounts.size()); ++i) {
        const size_t count = std::min(data.argumentCounts[i], rest.size());
        visit(data.commands[i], rest.first(count));
        rest = rest.subspan(count);
    }
}

// Parsing. ----------------------------------------------------------------------------------------

/// Returns whether `c` begins the next command. An E is the exponent of a number.
bool StartsCommand(char c) {
    const char upper = ToUpperCase(c);
    return upper >= 'A' && upper <= 'Z' && upper != 'E';
}

/// Returns whether `c` separates two numbers. A tab or a line break does not.
bool IsSeparator(char c) {
    return c == ' ' || c == ',';
}

/// Returns where the number at `start` ends.
size_t FindTokenEnd(std::string_view segment, size_t start) {
    bool hasPoint = false;
    for (size_t i = start; i < segment.size(); ++i) {
        const char c = segment[i];
        const bool isNextSign = c == '-' && i > start && ToUpperCase(segment[i - 1]) != 'E';
        if (IsSeparator(c) || isNextSign || (c == '.' && hasPoint)) {
            return i;
        }
        hasPoint |= c == '.';
    }
    return segment.size();
}

/// Appends the numbers before the first faulty one. Returns what is wrong with the faulty number,
/// or an empty string if there is none.
std::string ReadNumbers(const std::string& segment, std::vector<float>& numbers) {
    // The virtual machine gives the process the locale of the user, where a comma may be the
    // decimal sign.
    static const locale_t cLocale = newlocale(LC_ALL_MASK, "C", nullptr);

    for (size_t start = 0; start < segment.size();) {
        if (IsSeparator(segment[start])) {
            ++start;
            continue;
        }
        const char* token = segment.c_str() + start;
        char* end = nullptr;
        errno = 0;
        const float value = strtof_l(token, &end, cLocale);
        if (end == token) {
            return "Float number format error: " + segment.substr(start);
        }
        if (errno == ERANGE) {
            return "Float number out of range:  " + segment.substr(start);
        }
        numbers.push_back(value);
        start = FindTokenEnd(segment, start);  // ignores other characters after the number
    }
    return {};
}

/// Returns what is wrong with a command that has `count` numbers, or an empty string. Each known
/// command is valid without numbers.
std::string ValidateCommandAndPoints(char command, size_t count) {
    size_t expected = 0;
    if (!GetArgumentCount(command, expected)) {
        return command + std::string(" is not a valid command. ");
    }
    // Only Z expects 0 numbers. It has none, because those behind it are not read.
    if (count == 0 || count % expected == 0) {
        return {};
    }
    return command + std::string(" needs to be followed by a multiple of ") +
           std::to_string(expected) + " floats. However, " + std::to_string(count) +
           " float(s) are found. ";
}

// Conversion to a path. ---------------------------------------------------------------------------

/// Appends commands to a path, one after the other.
class PathConverter {
public:
    explicit PathConverter(QORPath& path) : path_(path) {}

    void Apply(char letter, Arguments arguments) {
        size_t step = 0;
        if (!GetArgumentCount(letter, step)) {
            LogError("Command: %c is not supported", letter);
            return;
        }
        if (step == 0) {
            Close();
            return;
        }
        char command = ToUpperCase(letter);
        // Further arguments repeat the command. After a move, they are lines.
        for (; arguments.size() >= step; arguments = arguments.subspan(step)) {
            const Point origin = IsLowerCase(letter) ? current_ : Point();
            ApplyOnce(command, arguments, origin);
            previous_ = command;
            if (command == 'M') {
                command = 'L';
            }
        }
    }

private:
    /// `origin` is added to the coordinates: the current point for a relative command, or else 0.
    void ApplyOnce(char command, Arguments a, Point origin) {
        const auto point = [&](size_t i) { return origin + Point(a[i], a[i + 1]); };
        switch (command) {
            case 'M':
                current_ = start_ = point(0);
                return path_.MoveTo(current_);
            case 'L':
                return ApplyLineTo(point(0));
            case 'H':
                return ApplyLineTo({origin.x + a[0], current_.y});
            case 'V':
                return ApplyLineTo({current_.x, origin.y + a[0]});
            case 'C':
                return ApplyCurveTo(point(0), point(2), point(4));
            case 'S':
                return ApplyCurveTo(ReflectAfter("CS"), point(0), point(2));
            case 'Q':
                return ApplyQuadTo(point(0), point(2));
            case 'T':
                return ApplyQuadTo(ReflectAfter("QT"), point(0));
            case 'A':
                return ApplyEllipticalArcTo(a, point(5));
        }
    }

    /// Returns the first control point for a curve that continues the last one smoothly. If the
    /// last command was none of `commands`, that is the current point.
    Point ReflectAfter(std::string_view commands) const {
        const bool smooth = commands.find(previous_) != std::string_view::npos;
        return smooth ? current_ + (current_ - control_) : current_;
    }

    void ApplyLineTo(Point end) {
        path_.LineTo(end);
        current_ = end;
    }

    void ApplyCurveTo(Point first, Point second, Point end) {
        path_.CubicTo(first, second, end);
        control_ = second;
        current_ = end;
    }

    void ApplyQuadTo(Point control, Point end) {
        path_.QuadTo(control, end);
        control_ = control;
        current_ = end;
    }

    /// The arguments are both radii, the rotation in degrees, and two flags: for the larger of the
    /// possible arcs, and for the clockwise direction.
    void ApplyEllipticalArcTo(Arguments a, Point end) {
        path_.ArcTo(
            {a[0], a[1]}, a[2], a[3] != 0 ? QORPath::ArcSize::LARGE : QORPath::ArcSize::SMALL,
            a[4] != 0 ? QORPath::Direction::CLOCKWISE : QORPath::Direction::COUNTER_CLOCKWISE, end);
        current_ = end;
    }

    void Close() {
        path_.Close();
        path_.MoveTo(start_);
        current_ = start_;
        previous_ = 'Z';
    }

    QORPath& path_;
    Point current_;
    Point control_;  // the last control point of the last curve
    Point start_;    // the start of the current contour
    char previous_ = 'M';
};

std::string Join(Arguments numbers, const char* before, const char* after) {
    std::ostringstream text;
    text.imbue(std::locale::classic());
    for (const float number : numbers) {
        text << before << number << after;
    }
    return text.str();
}

}  // namespace

std::tuple<bool, std::string> GetPathDataFromString(Data& data, const std::string& text,
                                                    size_t length) {
    if (text.empty()) {
        return {/*failed=*/true, "Path string is NULL."};
    }
    const std::string_view path = std::string_view(text).substr(0, length);
    size_t position = path.find_first_not_of(" \t\n\v\f\r");
    if (position == std::string_view::npos) {
        return {/*failed=*/true, "Path string is empty."};
    }
    std::vector<float> numbers;
    while (position < path.size()) {
        const char command = path[position];
        const std::string_view rest = path.substr(position + 1);
        // The text between this command and the next one.
        const std::string segment(rest.begin(), std::ranges::find_if(rest, StartsCommand));

        numbers.clear();
        std::string error = ToUpperCase(command) != 'Z' ? ReadNumbers(segment, numbers) : "";
        error += ValidateCommandAndPoints(command, numbers.size());
        if (!error.empty()) {
            // If the command is the last character, the message ends in another form. Callers may
            // rely on both.
            const std::string at = std::to_string(position);
            return {/*failed=*/true,
                    rest.empty()
                        ? error + "Failure occurred at position " + at + " of path: " + text
                        : error + "path: " + text + "Failed at position " + at};
        }
        data.commands.push_back(command);
        data.arguments.insert(data.arguments.end(), numbers.begin(), numbers.end());
        data.argumentCounts.push_back(numbers.size());
        position += 1 + segment.size();
    }
    return {/*failed=*/false, ""};
}

void VectorPathDataToEnginePath(QORPath& path, const Data& data) {
    path.Reset();
    PathConverter converter(path);
    ForEachCommand(data, [&](char command, Arguments a) { converter.Apply(command, a); });
}

void DumpPathData(const Data& data) {
    ForEachCommand(data, [](char command, Arguments arguments) {
        LogError("VectorElement CMD:%c, arg size: %zu%s", command, arguments.size(),
                 Join(arguments, " ", "").c_str());
    });
    LogError("VectorElement points are : %s", Join(data.arguments, "", ", ").c_str());
}

}  // namespace KIVO::QOR::VectorElementUtils
