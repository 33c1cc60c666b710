/*
 * Finds links by running one regular expression for each requested kind over the whole text.
 * RecognizeLinks lets each kind append its matches to the same list, and DropOverlaps then settles
 * conflicts between kinds, and with links the caller already had there. Search is the loop behind
 * all kinds. The expressions are built once, at the first use of their kind, and each search makes
 * its own RegexUtils from them.
 */
#include "qor/text/link/link_recognizer.h"

#include <unicode/ustring.h>

#include <algorithm>
#include <string_view>

#include "base/logger.h"
#include "qor/text/link/link_patterns.h"
#include "qor/text/link/regex_utils.h"

namespace KIVO::QOR {
namespace {

using Link = LinkRecognizer::Link;

constexpr char16_t PREFIX_HTTP[] = u"http://";
constexpr char16_t PREFIX_HTTPS[] = u"https://";
constexpr char16_t PREFIX_RTSP[] = u"rtsp://";
constexpr char16_t PREFIX_MAILTO[] = u"mailto:";
constexpr char16_t PREFIX_TEL[] = u"tel:";
/// The first ends an override of the text's direction, the others begin one.
constexpr char16_t UNSUPPORTED_CHARACTERS[] = {0x202C, 0x202D, 0x202E};

bool HasScheme(const std::u16string& address) {
    return std::ranges::any_of(
        std::initializer_list<const char16_t*>{PREFIX_HTTP, PREFIX_HTTPS, PREFIX_RTSP},
        [&](const char16_t* prefix) {
            return u_strncasecmp(address.c_str(), prefix, u_strlen(prefix), /*options=*/0) == 0;
        });
}

/// Calls `found(match, start, end)` for each match. Skips the character behind each match. A link
/// that began there would be dropped, because IsOverlap counts links that touch.
template <typename Found>
void Search(const RegexUtils& pattern, const std::u16string& text, Found found) {
    RegexUtils regex(pattern, text);
    int start = 0;
    int end = 0;
    // A match that ends at the end of the text sets `from` to size + 1, which ends the loop.
    for (int from = 0; from <= static_cast<int>(text.size()); from = end + 1) {
        // Find has to come first, as it makes the match whose position is then read. An empty
        // match ends the search, so `found` gets only ranges with start < end.
        if (!regex.Find(from) || !regex.GetStartAndEnd(start, end) || start < 0 || start >= end) {
            return;
        }
        found(text.substr(start, end - start), start, end);
    }
}

void AppendMatches(const RegexUtils& pattern, const std::u16string& text,
                   LinkRecognizer::LinkCategoryMask category, const char16_t* prefix,
                   std::vector<Link>& links) {
    Search(pattern, text, [&](const std::u16string& match, uint32_t start, uint32_t end) {
        links.push_back({category, prefix + match, start, end});
    });
}

void DropOverlaps(std::vector<Link>& links) {
    // Of links with the same range, the one appended first stays in front and wins: a link already
    // in the list, then web, e-mail, phone and map.
    std::ranges::stable_sort(links, Link::Sort);
    std::vector<Link> kept;
    for (Link& link : links) {
        // The last kept link is enough to check, because kept links ascend and do not touch. A
        // dropped link blocks nothing: of 0-5, 3-9 and 6-8, the first and the third stay.
        if (kept.empty() || !Link::IsOverlap(kept.back(), link)) {
            kept.push_back(std::move(link));
        }
    }
    links = std::move(kept);
}

}  // namespace

bool Link::Sort(const Link& a, const Link& b) {
    return a.start != b.start ? a.start < b.start : a.end > b.end;
}

bool Link::IsOverlap(const Link& a, const Link& b) {
    // Expects the order of Sort: if `b` starts before `a`, the result is false even where they
    // intersect. The end is exclusive, so 0-5 and 5-8 touch and count as overlapping.
    return a.start <= b.start && b.start <= a.end;
}

void LinkRecognizer::RecognizeLinks(const std::u16string& text, uint8_t mask,
                                    std::vector<Link>& links) {
    if (text.empty() || ContainsUnsupportedCharacters(text)) {
        return;
    }
    if ((mask & WEB_URL) != 0) {
        GetWebUrlLinks(text, links);
    }
    if ((mask & EMAIL_ADDRESS) != 0) {
        GetEmailLinks(text, links);
    }
    if ((mask & PHONE_NUMBER) != 0) {
        GetPhoneNumberLinks(text, links);
    }
    if ((mask & MAP_ADDRESS) != 0) {
        GetMapAddressLinks(text, links);
    }
    // Runs even if the mask selects no kind, so links passed in by the caller are sorted and
    // checked too.
    DropOverlaps(links);
}

bool LinkRecognizer::ContainsUnsupportedCharacters(const std::u16string& text) {
    // Stops at the first character of the table that occurs, not the first in the text.
    for (const char16_t c : UNSUPPORTED_CHARACTERS) {
        if (text.find(c) != std::u16string::npos) {
            LogError("LinkRecognizer::[%s]::Unsupported character for applying links:[%x].",
                     "ContainsUnsupportedCharacters", c);
            return true;
        }
    }
    return false;
}

void LinkRecognizer::GetWebUrlLinks(const std::u16string& text, std::vector<Link>& links) {
    static const RegexUtils PATTERN(LinkPatterns::MakeWebUrl());
    Search(PATTERN, text, [&](const std::u16string& match, uint32_t start, uint32_t end) {
        // The filter needs the whole text, because it looks at the character before the match.
        if (FilterWebUrl(text, start, end)) {
            links.push_back({WEB_URL, HasScheme(match) ? match : PREFIX_HTTP + match, start, end});
        }
    });
}

void LinkRecognizer::GetEmailLinks(const std::u16string& text, std::vector<Link>& links) {
    static const RegexUtils PATTERN(LinkPatterns::MakeEmailAddress());
    AppendMatches(PATTERN, text, EMAIL_ADDRESS, PREFIX_MAILTO, links);
}

void LinkRecognizer::GetPhoneNumberLinks(const std::u16string& text, std::vector<Link>& links) {
    static const RegexUtils PATTERN(LinkPatterns::MakePhoneNumber());
    AppendMatches(PATTERN, text, PHONE_NUMBER, PREFIX_TEL, links);
}

void LinkRecognizer::GetMapAddressLinks(const std::u16string& text, std::vector<Link>& links) {
    static const RegexUtils PATTERN(LinkPatterns::MakeMapAddress());
    AppendMatches(PATTERN, text, MAP_ADDRESS, /*prefix=*/u"", links);
}

bool LinkRecognizer::FilterWebUrl(const std::u16string& text, uint32_t start, uint32_t /*end*/) {
    // Behind an @, the match is the domain of an e-mail address.
    return start == 0 || start > text.size() || text[start - 1] != u'@';
}

}  // namespace KIVO::QOR
