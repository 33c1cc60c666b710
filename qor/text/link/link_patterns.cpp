#include "qor/text/link/link_patterns.h"

#include <map>

namespace KIVO::QOR::LinkPatterns {
namespace {

constexpr std::u16string_view TOP_LEVEL_DOMAINS[] = {
#include "top_level_domains.inc"
};

/// The characters beyond ASCII that an address can contain. The last line takes out the spaces.
constexpr std::u16string_view INTERNATIONAL =
    uR"([[\u00A0-\uD7FF\uF900-\uFDCF\uFDF0-\uFFEF)"
    uR"(\U00010000-\U0001FFFD\U00020000-\U0002FFFD\U00030000-\U0003FFFD\U00040000-\U0004FFFD)"
    uR"(\U00050000-\U0005FFFD\U00060000-\U0006FFFD\U00070000-\U0007FFFD\U00080000-\U0008FFFD)"
    uR"(\U00090000-\U0009FFFD\U000A0000-\U000AFFFD\U000B0000-\U000BFFFD\U000C0000-\U000CFFFD)"
    uR"(\U000D0000-\U000DFFFD\U000E1000-\U000EFFFD])"
    uR"(--[\u00A0\u2000-\u200A\u2028\u2029\u202F\u3000]])";
constexpr char16_t ESCAPE[] = u"%[a-fA-F0-9]{2}";
constexpr char16_t PUNYCODE_DOMAIN[] = uR"(xn--[\w\-]{0,58}\w)";

/// Matches an ASCII letter, an INTERNATIONAL character or one of `more`. Lists upper and lower
/// case, because ICU is slow to compile so large a class if it ignores case.
std::u16string LetterOr(std::u16string_view more) {
    return std::u16string(u"(?-i:[a-zA-Z").append(more).append(INTERNATIONAL).append(u"])");
}

/// Matches where an address can begin or end: at the edge of a word, or at an end of the text.
std::u16string Boundary() {
    const std::u16string notAfterPunctuation = uR"((?<![\p{Terminal_Punctuation}\p{Pe}]))";
    // Brackets around the whole address would contain the "/" or "?" of its path.
    const std::u16string afterBracketsInPath = uR"((?<=\([^()/?\s]{0,99}\)))";
    return Group(uR"(\b|$)" + Group(notAfterPunctuation + u'|' + afterBracketsInPath) + u"|^");
}

/// Matches one part of a host name: what stands between two dots.
std::u16string HostLabel() {
    const std::u16string edge = LetterOr(u"0-9");
    return edge + Optional(LetterOr(uR"(0-9_\-)") + u"{0,61}" + edge);
}

/// Matches all labels of a domain except the last, with their dots.
std::u16string Subdomains() {
    return Group(HostLabel() + uR"(\.)") + u'+';
}

std::u16string KnownTopLevelDomain() {
    // The names are grouped by their first letter, so that a search does not try them all.
    std::map<char16_t, std::u16string> byInitial;
    for (const std::u16string_view name : TOP_LEVEL_DOMAINS) {
        std::u16string& rests = byInitial[name.front()];
        rests.append(rests.empty() ? u"" : u"|").append(name.substr(1));
    }
    std::u16string names;
    for (const auto& [initial, rests] : byInitial) {
        names += initial + Group(rests) + u'|';
    }
    return Group(names + PUNYCODE_DOMAIN);
}

std::u16string Ipv4Address() {
    const std::u16string ofSeveralDigits = u"25[0-5]|2[0-4][0-9]|[01][0-9]{2}|[1-9][0-9]|";
    return Group(ofSeveralDigits + u"[1-9]") + Group(uR"(\.)" + Group(ofSeveralDigits + u"[0-9]")) +
           u"{3}";
}

std::u16string UserInformation() {
    const std::u16string unit = Group(std::u16string(uR"([a-zA-Z0-9$\-_.+!*'(),;?\&=]|)") + ESCAPE);
    return unit + u"{1,64}" + Optional(u':' + unit + u"{1,25}") + u'@';
}

}  // namespace

std::u16string MakeWebUrl() {
    const std::u16string anyHost = Group(HostLabel() + Optional(uR"(\.(?=\S))")) + u'+';
    const std::u16string withScheme =
        u"(?:https?|rtsp)://" + Optional(UserInformation()) + Optional(anyHost);
    // What follows "://" is the host of another scheme, such as ftp.
    const std::u16string withoutScheme =
        u"(?<!://)" + Group(Subdomains() + KnownTopLevelDomain() + u'|' + Ipv4Address());
    const std::u16string path =
        u"[/?]" + Group(LetterOr(uR"(0-9;/?\:@\&=#~\-.+!*'(),_\$)") + u'|' + ESCAPE) + u'*';
    return Boundary() + Group(withScheme + u'|' + withoutScheme) + Optional(uR"(:\d{1,5})") +
           Optional(path) + Boundary();
}

std::u16string MakeEmailAddress() {
    const std::u16string edge = LetterOr(uR"(0-9+\-_%')");
    const std::u16string local = edge + Optional(LetterOr(uR"(0-9+\-_%'.)") + u"{0,62}" + edge);
    const std::u16string topLevel = Group(PUNYCODE_DOMAIN + (u'|' + LetterOr(u"")) + u"{2,63}");
    // A space or the end of the text has to follow within 255 characters after the "@".
    return Boundary() + local + uR"(@(?=.{1,255}(?:\s|$)))" + Subdomains() + topLevel + Boundary();
}

std::u16string MakePhoneNumber() {
    // The codes may be missing, or stand in brackets. A "+" or zeros may precede the country code,
    // whose first digit decides how many digits can follow.
    const std::u16string countryCode =
        uR"((\()?\+?(0{1,2})?-?(1-?\d{0,3}|[234689]\d{1,2}|5\d{1,2}-?(\d)?|7)?(\))?-?)";
    const std::u16string areaCode = uR"((\()?(\d{1,4})?(\))?-?)";
    const std::u16string numberWithExtension = uR"(\d{3,14}(-?\d{1,4})?)";
    // Hosts rely on this rule: no number ends before a digit, an "@" or a full stop, nor at the end
    // of the text.
    const std::u16string end = uR"((?![\d@\.]+|$))";
    return countryCode + areaCode + numberWithExtension + end;
}

}  // namespace KIVO::QOR::LinkPatterns
