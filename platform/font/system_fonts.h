#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <set>
#include <string>
#include <vector>

#include "platform/font/custom_font_info.h"
#include "platform/minikin/FontFamily.h"

struct _FcPattern;

namespace KIVO::QOR {

/// The installed fonts, as fontconfig lists them at the first use. That reads only the cache of
/// fontconfig; a font file is opened when text needs one of its glyphs. Any thread may use it.
///
/// - A face is one font of a family, such as its bold one.
/// - A key is the name of a family in lower case.
/// - The generic names, such as "serif", stand for families that fontconfig chooses.
class SystemFonts {
public:
    using Family = std::shared_ptr<minikin::FontFamily>;
    using Families = std::vector<Family>;

    static constexpr const char* SANS_SERIF = "sans-serif";
    static constexpr const char* SERIF = "serif";
    static constexpr const char* MONOSPACE = "monospace";

    /// Returns the key for a name. Only the letters A to Z are changed.
    static std::string ToKey(std::string name);
    /// Returns whether the key is one of the generic names.
    static bool IsGeneric(const std::string& key);

    static SystemFonts& Get();

    /// Returns the names of all installed families, in alphabetical order.
    std::vector<std::string> GetFamilyNames() const;

    /// Returns a list with the family of that name, which may be a generic one; an empty list if it
    /// is not installed. The case of letters does not matter.
    Families FindFamily(const std::string& name);

    /// Returns the families that draw the characters that another family lacks. Together they have
    /// the characters of all families. The best for plain text come first.
    const Families& GetFallbackFamilies();

    /// Describes each installed face.
    std::vector<std::shared_ptr<const CustomFontInfo>> GetFaces() const;

private:
    using Pattern = _FcPattern*;  // fontconfig's description of a face

    SystemFonts();
    /// Fills locales_ for the fonts of Chinese, Japanese and Korean, and for that of emoji.
    void ReadLocales();
    std::shared_ptr<const CustomFontInfo> Describe(Pattern face) const;
    Family MakeFamily(const std::vector<Pattern>& faces) const;
    /// Returns null if the family is not installed. The caller has locked `mutex_`.
    Family FindFamilyLocked(const std::string& key);
    /// Returns the faces in the order in which they are searched for a missing character: the
    /// default family, its companions for other scripts, then all. A face may come twice.
    std::vector<Pattern> OrderForFallback() const;

    std::vector<Pattern> faces_;                              // the best for plain text come first
    std::map<std::string, std::vector<Pattern>> facesByKey_;  // a family may have several names
    std::map<std::string, std::string> locales_;  // by key: the locales that prefer the family
    std::set<std::string> variableFiles_;         // the paths of variable fonts

    std::mutex mutex_;                                    // guards the members below
    std::map<std::string, std::string> genericFamilies_;  // the key of the family, by generic name
    std::map<std::string, Family> families_;              // by key; created when first needed
    Families fallback_;
};

}  // namespace KIVO::QOR
