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
struct hb_set_t;

namespace KIVO::QOR {

/// The fonts that fontconfig knew at the first use. Only its cache is read: a font file is opened
/// when a glyph of it is wanted. Any thread.
class SystemFonts {
public:
    using Family = std::shared_ptr<minikin::FontFamily>;
    using Families = std::vector<Family>;

    static constexpr const char* SANS_SERIF = "sans-serif";
    static constexpr const char* SERIF = "serif";
    static constexpr const char* MONOSPACE = "monospace";

    /// The name as it is compared: in small letters.
    static std::string ToKey(std::string name);
    /// Whether it is one of the three, which are always there.
    static bool IsGeneric(const std::string& key);

    static SystemFonts& Get();

    /// In alphabetical order.
    std::vector<std::string> GetFamilyNames() const;

    /// The family of that name, in capitals or not, or of one of the three names above, as a list
    /// of one. None when it is not installed.
    Families FindFamily(const std::string& name);

    /// For what another family lacks: each character that some font has is in one of these too.
    /// The families that suit plain text best come first.
    const Families& GetFallbackFamilies();

    /// Describes each installed face.
    std::vector<std::shared_ptr<const CustomFontInfo>> GetFaces() const;

private:
    using Pattern = _FcPattern*;  // one face, with all that fontconfig knows of it

    SystemFonts();
    void ReadLocales();
    std::shared_ptr<const CustomFontInfo> Describe(Pattern face) const;
    Family MakeFamily(const std::vector<Pattern>& faces) const;
    /// Null when it is not installed.
    Family FindFamilyLocked(const std::string& key);
    /// The first family and those made to go with it in other scripts, then all again.
    std::vector<Pattern> OrderForFallback() const;

    // All names are keys.
    std::vector<Pattern> faces_;  // those that suit plain text best come first
    std::map<std::string, std::vector<Pattern>> facesByName_;
    std::map<std::string, std::string> locales_;  // of the families that are preferred for some
    std::set<std::string> variableFiles_;

    std::mutex mutex_;  // for what follows
    std::map<std::string, std::string> genericFamilies_;
    std::map<std::string, Family> families_;
    Families fallback_;
};

}  // namespace KIVO::QOR
