/*
 * Reads settings such as "'wght' 650, 'ital' 1" into axis values and writes them back as text.
 * Reading splits the text at commas and takes the tag off each piece, which leaves the number; a
 * piece where either fails is dropped, and the others still count. Writing, like the listing of
 * tags, unpacks each tag number into letters.
 */
#include "platform/font/font_variation_utils.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <optional>
#include <string_view>

namespace KIVO::QOR {
namespace {

constexpr size_t TAG_LENGTH = 4;
constexpr std::string_view BLANKS = " \t\r\n";

std::string_view Trim(std::string_view text) {
    const size_t start = text.find_first_not_of(BLANKS);
    return start == text.npos ? std::string_view()
                              : text.substr(start, text.find_last_not_of(BLANKS) - start + 1);
}

/// Takes the tag from the front of a setting such as "'wght' 650", and leaves the number in
/// `setting`. Returns the tag without quotes, or an empty text if it is not valid.
std::string_view TakeTag(std::string_view& setting) {
    const char quote = setting.empty() ? 0 : setting.front();
    const size_t quoteLength = quote == '\'' || quote == '"' ? 1 : 0;
    // This is 6 for a tag in quotes and 4 for a bare one.
    const size_t length = TAG_LENGTH + 2 * quoteLength;
    // A number has to follow the tag, so the setting is longer.
    if (setting.size() <= length || (quoteLength != 0 && setting[length - 1] != quote)) {
        return {};
    }
    const std::string_view tag = setting.substr(quoteLength, TAG_LENGTH);
    setting.remove_prefix(length);
    const bool printable =
        std::all_of(tag.begin(), tag.end(), [](char c) { return c >= ' ' && c <= '~'; });
    return printable ? tag : std::string_view();
}

/// Returns no value if the text is not exactly one finite number.
std::optional<float> ParseNumber(std::string_view text) {
    const char* const end = text.data() + text.size();
    float value = 0;
    // from_chars takes no leading blanks, so the caller trims first. It stops quietly at the "px"
    // of "650px", hence the check of the end, and it reads "inf" and "nan", hence the check for
    // finite values.
    const auto [parsedEnd, error] = std::from_chars(text.data(), end, value);
    const bool isNumber = error == std::errc() && parsedEnd == end && std::isfinite(value);
    return isNumber ? std::optional(value) : std::nullopt;
}

// Reverses FontVariationAxis::ToTag, which puts the first letter in the highest byte: 0x77676874
// becomes "wght".
std::string ToLetters(minikin::AxisTag tag) {
    return {static_cast<char>(tag >> 24), static_cast<char>(tag >> 16), static_cast<char>(tag >> 8),
            static_cast<char>(tag)};
}

}  // namespace

std::vector<minikin::FontVariation> FontVariationUtils::GetFontVariationAxis(
    const std::string& settings) {
    std::vector<minikin::FontVariation> axes;
    for (size_t start = 0; start < settings.size();) {
        // After the last comma, find returns npos. Cut to the size, it moves `start` past the
        // text, which ends the loop.
        const size_t end = std::min(settings.find(',', start), settings.size());
        std::string_view setting = Trim(std::string_view(settings).substr(start, end - start));
        start = end + 1;

        const std::string_view tag = TakeTag(setting);
        const std::optional<float> value = ParseNumber(Trim(setting));
        if (!tag.empty() && value) {
            // The tag has no terminator, but ToTag reads exactly four letters.
            axes.emplace_back(FontVariationAxis::ToTag(tag.data()), *value);
        }
    }
    return axes;
}

std::string FontVariationUtils::ToFontVariationSettings(
    const std::vector<minikin::FontVariation>& axes) {
    std::string settings;
    for (const minikin::FontVariation& axis : axes) {
        char number[32];
        // Writes the shortest text that reads back as the same float, without a terminator.
        const char* end = std::to_chars(number, number + sizeof(number), axis.value).ptr;
        settings += (settings.empty() ? "'" : ", '") + ToLetters(axis.axisTag) + "' ";
        settings.append(number, end - number);
    }
    return settings;
}

std::vector<std::string> FontVariationUtils::ToFontVariationTag(
    const std::unordered_set<minikin::AxisTag>& tags) {
    std::vector<std::string> letters;
    std::transform(tags.begin(), tags.end(), std::back_inserter(letters), ToLetters);
    std::sort(letters.begin(), letters.end());
    return letters;
}

}  // namespace KIVO::QOR
