#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace KIVO::QOR {

/// Finds the addresses and telephone numbers in a text. Any thread. The search for a kind that
/// fails or takes too long (see RegexUtils) is logged, and keeps what it found until then.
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

        /// By start; of two with the same start the longer comes first.
        static bool Sort(const Link& a, const Link& b);
        /// Whether `b` begins inside `a`, or at its end.
        static bool IsOverlap(const Link& a, const Link& b);
    };

    /// Appends the links of the kinds in the mask, then sorts the whole list and drops each link
    /// that overlaps one before it. A text with unsupported characters has none.
    static void RecognizeLinks(const std::u16string& text, uint8_t mask, std::vector<Link>& links);
    /// Whether it overrides its direction, so that a link could read as another; logs why.
    static bool ContainsUnsupportedCharacters(const std::u16string& text);

    /// Append the links of one kind, in the order of the text.
    static void GetWebUrlLinks(const std::u16string& text, std::vector<Link>& links);
    static void GetEmailLinks(const std::u16string& text, std::vector<Link>& links);
    /// A number at the very end of the text, or before a period, is not found.
    static void GetPhoneNumberLinks(const std::u16string& text, std::vector<Link>& links);
    static void GetMapAddressLinks(const std::u16string& text, std::vector<Link>& links);

    /// False for a match that is the domain of an e-mail address.
    static bool FilterWebUrl(const std::u16string& text, uint32_t start, uint32_t end);
};

}  // namespace KIVO::QOR
