#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace KIVO::QOR {

/// Finds web, e-mail and postal addresses and telephone numbers in a text. Can be used on any
/// thread. If the search for one kind fails or takes too long (see RegexUtils), an error is logged,
/// and the links found until then are kept.
class LinkRecognizer {
public:
    enum LinkCategoryMask : uint8_t {
        WEB_URL = 1,
        EMAIL_ADDRESS = 2,
        PHONE_NUMBER = 4,
        MAP_ADDRESS = 8,
    };

    struct Link {
        LinkCategoryMask category;
        /// The text of the link, with "http://", "mailto:" or "tel:" before it where it needs one.
        std::u16string target;
        uint32_t start;
        uint32_t end;

        /// Despite its name, compares two links: returns whether `a` comes before `b`. That is the
        /// one that starts first, or else the longer one.
        static bool Sort(const Link& a, const Link& b);
        /// Returns whether `b` begins inside `a` or directly behind it.
        static bool IsOverlap(const Link& a, const Link& b);
    };

    /// Appends the links of the kinds in the mask, then sorts the whole list and drops each link
    /// that overlaps one before it. Does nothing if the text is empty or has unsupported
    /// characters.
    static void RecognizeLinks(const std::u16string& text, uint8_t mask, std::vector<Link>& links);
    /// Returns whether the text overrides its direction, which could make a link look like another
    /// one. If so, logs an error.
    static bool ContainsUnsupportedCharacters(const std::u16string& text);

    // These functions append the links of one kind, in the order of the text.

    static void GetWebUrlLinks(const std::u16string& text, std::vector<Link>& links);
    static void GetEmailLinks(const std::u16string& text, std::vector<Link>& links);
    /// Does not find a number at the very end of the text or before a period. Hosts rely on that.
    static void GetPhoneNumberLinks(const std::u16string& text, std::vector<Link>& links);
    static void GetMapAddressLinks(const std::u16string& text, std::vector<Link>& links);

    /// Returns false if the match at `start` is the domain of an e-mail address.
    static bool FilterWebUrl(const std::u16string& text, uint32_t start, uint32_t end);
};

}  // namespace KIVO::QOR
