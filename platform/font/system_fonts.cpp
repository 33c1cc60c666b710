#include "platform/font/system_fonts.h"

#include <fontconfig/fontconfig.h>
#include <hb.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <limits>

#include "platform/font/minikin_font_utils.h"
#include "platform/font/qor_minikin_font.h"
#include "platform/minikin/LocaleList.h"

namespace KIVO::QOR {
namespace {

/// Languages that write the same characters in different shapes, and emoji. The family that
/// fontconfig chooses for each gets its locale, so that text in that locale prefers the family.
constexpr struct {
    const char* fontconfig;
    const char* locale;
} PREFERRED_FOR[] = {
    {"zh-cn", "zh-Hans"}, {"zh-tw", "zh-Hant"},     {"ja", "ja"},
    {"ko", "ko"},         {"und-zsye", "und-Zsye"},
};

constexpr const char* ENGLISH = "en";

/// The languages whose fonts are searched first for a character that the default family lacks: with
/// "Noto Sans", the font for "ta" is "Noto Sans Tamil". There is one language for each script whose
/// letters are spread over several fonts. If two scripts share a character, the earlier one has its
/// usual form.
constexpr const char* SCRIPT_LANGUAGES[] = {"ar", "he", "hi", "bn", "pa", "gu", "or", "ta",
                                            "te", "kn", "ml", "si", "th", "lo", "hy", "ka"};

std::string GetString(FcPattern* pattern, const char* object, int index = 0) {
    FcChar8* value = nullptr;
    return FcPatternGetString(pattern, object, index, &value) == FcResultMatch
               ? reinterpret_cast<const char*>(value)
               : "";
}

/// Returns all names that the family of a face has.
std::vector<std::string> FamilyNamesOf(FcPattern* face) {
    std::vector<std::string> names;
    std::string name;
    for (int i = 0; !(name = GetString(face, FC_FAMILY, i)).empty(); ++i) {
        names.push_back(name);
    }
    return names;
}

bool GetBool(FcPattern* pattern, const char* object) {
    FcBool value = FcFalse;
    return FcPatternGetBool(pattern, object, 0, &value) == FcResultMatch && value != FcFalse;
}

/// Returns a number of the pattern, rounded. Returns `defaultValue` if the pattern lacks it.
int GetInteger(FcPattern* pattern, const char* object, int defaultValue) {
    double value = defaultValue;
    FcPatternGetDouble(pattern, object, 0, &value);
    return static_cast<int>(std::lround(value));
}

FcCharSet* GetCharSet(FcPattern* pattern) {
    FcCharSet* value = nullptr;
    FcPatternGetCharSet(pattern, FC_CHARSET, 0, &value);
    return value;
}

/// Adds `characters` to `set`. Fontconfig gives them in pages: `map` has a bit for each character
/// of the page that begins at `base`.
void AddCharacters(const FcCharSet* characters, hb_set_t* set) {
    FcChar32 map[FC_CHARSET_MAP_SIZE];
    FcChar32 next = 0;
    for (FcChar32 base = FcCharSetFirstPage(characters, map, &next); base != FC_CHARSET_DONE;
         base = FcCharSetNextPage(characters, map, &next)) {
        for (int word = 0; word < FC_CHARSET_MAP_SIZE; ++word) {
            const FcChar32 first = base + word * 32;
            if (map[word] == 0xFFFFFFFF) {
                hb_set_add_range(set, first, first + 31);
                continue;
            }
            for (FcChar32 bits = map[word]; bits != 0; bits &= bits - 1) {
                hb_set_add(set, first + std::countr_zero(bits));
            }
        }
    }
}

using OwnedPattern = std::unique_ptr<FcPattern, decltype(&FcPatternDestroy)>;

/// Creates the pattern with which fontconfig looks for a font for text in `language`.
OwnedPattern MakePattern(const char* family, const char* language) {
    FcPattern* pattern = FcPatternCreate();
    const auto add = [pattern](const char* object, const char* value) {
        FcPatternAddString(pattern, object, reinterpret_cast<const FcChar8*>(value));
    };
    add(FC_FAMILY, family);
    add(FC_LANG, language);
    add(FC_LANG, "und");     // otherwise fontconfig would add the language of the machine
    add(FC_NAMELANG, "en");  // otherwise the fonts would have their names in that language
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    return {pattern, FcPatternDestroy};
}

/// Returns the face that fontconfig chooses for text in `language`, or null if it finds none.
OwnedPattern MatchFace(const char* family, const char* language) {
    FcResult result = FcResultNoMatch;
    return {FcFontMatch(/*config=*/nullptr, MakePattern(family, language).get(), &result),
            FcPatternDestroy};
}

bool SupportsLanguage(FcPattern* face, const char* language) {
    FcLangSet* languages = nullptr;
    return FcPatternGetLangSet(face, FC_LANG, 0, &languages) == FcResultMatch &&
           FcLangSetHasLang(languages, reinterpret_cast<const FcChar8*>(language)) !=
               FcLangDifferentLang;
}

/// Returns the key of the family that fontconfig chooses for a generic name, or an empty key if
/// there is none.
std::string ChooseFamily(const char* genericName) {
    const OwnedPattern face = MatchFace(genericName, ENGLISH);
    return face ? SystemFonts::ToKey(GetString(face.get(), FC_FAMILY)) : "";
}

/// Returns the key of the family that fontconfig chooses for text in `language`, or an empty key if
/// that family does not support the language.
std::string ChooseFamilyForLanguage(const char* language) {
    const OwnedPattern face = MatchFace(SystemFonts::SANS_SERIF, language);
    return face && SupportsLanguage(face.get(), language)
               ? SystemFonts::ToKey(GetString(face.get(), FC_FAMILY))
               : "";
}

/// Returns whether HarfBuzz can read the face. It cannot read bitmap, Type 1 and WOFF fonts.
bool IsOpenType(FcPattern* face) {
    const std::string format = GetString(face, FC_FONTFORMAT);
    const std::string file = SystemFonts::ToKey(GetString(face, FC_FILE));  // in lower case
    return (format == "TrueType" || format == "CFF") && !file.ends_with(".woff") &&
           !file.ends_with(".woff2");
}

/// An installed face. Its characters are known from fontconfig, without opening the font file.
class SystemMinikinFont : public QORMinikinFont {
public:
    /// `face` is never destroyed.
    SystemMinikinFont(std::shared_ptr<const CustomFontInfo> info, FcPattern* face, bool canVary)
        : QORMinikinFont(std::move(info)), face_(face), canVary_(canVary) {}

    bool CollectKnownCoverage(hb_set_t* codePoints) const override {
        AddCharacters(GetCharSet(face_), codePoints);
        return true;
    }
    bool LeavesEmojiToColorFonts() const override { return !GetBool(face_, FC_COLOR); }
    bool CanVary() const override { return canVary_; }

private:
    FcPattern* face_;
    bool canVary_;
};

/// Returns the faces of the width nearest to normal: text chooses only by weight and slant.
std::vector<FcPattern*> GetFacesNearestToNormalWidth(const std::vector<FcPattern*>& faces) {
    const auto distance = [](FcPattern* face) {
        return std::abs(GetInteger(face, FC_WIDTH, FC_WIDTH_NORMAL) - FC_WIDTH_NORMAL);
    };
    int nearest = std::numeric_limits<int>::max();
    for (FcPattern* face : faces) {
        nearest = std::min(nearest, distance(face));
    }
    std::vector<FcPattern*> chosen;
    std::copy_if(faces.begin(), faces.end(), std::back_inserter(chosen),
                 [&](FcPattern* face) { return distance(face) == nearest; });
    return chosen;
}

}  // namespace

std::string SystemFonts::ToKey(std::string name) {
    std::transform(name.begin(), name.end(), name.begin(), [](char c) {
        return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    });
    return name;
}

bool SystemFonts::IsGeneric(const std::string& key) {
    return key == SANS_SERIF || key == SERIF || key == MONOSPACE;
}

SystemFonts& SystemFonts::Get() {
    // Never deleted: other threads may draw text while the process ends.
    static auto* fonts = new SystemFonts;
    return *fonts;
}

SystemFonts::SystemFonts() {
    const OwnedPattern plain = MakePattern(SANS_SERIF, ENGLISH);
    FcResult result = FcResultNoMatch;
    // Never destroyed: faces_ points to its content.
    const FcFontSet* sorted =
        FcFontSort(/*config=*/nullptr, plain.get(), /*trim=*/FcFalse, /*csp=*/nullptr, &result);
    for (int i = 0; sorted && i < sorted->nfont; ++i) {
        FcPattern* face = sorted->fonts[i];
        if (GetBool(face, FC_VARIABLE)) {
            // This entry stands for the whole file. Fontconfig also lists its named instances,
            // which become faces.
            variableFiles_.insert(GetString(face, FC_FILE));
            continue;
        }
        const std::vector<std::string> names = FamilyNamesOf(face);
        if (!IsOpenType(face) || !GetCharSet(face) || names.empty()) {
            continue;
        }
        faces_.push_back(face);
        for (const std::string& name : names) {
            facesByKey_[ToKey(name)].push_back(face);
        }
    }
    ReadLocales();
}

void SystemFonts::ReadLocales() {
    for (const auto& [language, locale] : PREFERRED_FOR) {
        const std::string key = ChooseFamilyForLanguage(language);
        const auto faces = facesByKey_.find(key);
        if (faces == facesByKey_.end()) {
            continue;
        }
        std::string& locales = locales_[key];
        locales += (locales.empty() ? "" : ",") + std::string(locale);
    }
}

std::vector<std::string> SystemFonts::GetFamilyNames() const {
    std::set<std::string> names;
    for (Pattern face : faces_) {
        for (const std::string& name : FamilyNamesOf(face)) {
            names.insert(name);
        }
    }
    return {names.begin(), names.end()};
}

std::vector<std::shared_ptr<const CustomFontInfo>> SystemFonts::GetFaces() const {
    std::vector<std::shared_ptr<const CustomFontInfo>> infos;
    for (Pattern face : faces_) {
        infos.push_back(Describe(face));
    }
    return infos;
}

std::shared_ptr<const CustomFontInfo> SystemFonts::Describe(Pattern face) const {
    double weight = FC_WEIGHT_REGULAR;
    FcPatternGetDouble(face, FC_WEIGHT, 0, &weight);
    const FontStyle style(static_cast<int>(std::lround(FcWeightToOpenTypeDouble(weight))),
                          GetInteger(face, FC_SLANT, FC_SLANT_ROMAN) != FC_SLANT_ROMAN);
    const auto locales = locales_.find(ToKey(GetString(face, FC_FAMILY)));
    return std::make_shared<CustomFontInfo>(GetString(face, FC_FILE), GetInteger(face, FC_INDEX, 0),
                                            style,
                                            locales == locales_.end() ? "" : locales->second);
}

SystemFonts::Family SystemFonts::MakeFamily(const std::vector<Pattern>& faces) const {
    std::vector<minikin::Font> fonts;
    for (Pattern face : GetFacesNearestToNormalWidth(faces)) {
        const bool canVary = variableFiles_.contains(GetString(face, FC_FILE));
        fonts.push_back(MinikinFontUtils::MakeFont(
            std::make_shared<SystemMinikinFont>(Describe(face), face, canVary)));
    }
    return std::make_shared<minikin::FontFamily>(
        minikin::registerLocaleList(Describe(faces.front())->GetLocaleProfile()),
        minikin::FamilyVariant::DEFAULT, std::move(fonts), /*isCustomFallback=*/false);
}

SystemFonts::Families SystemFonts::FindFamily(const std::string& name) {
    const std::lock_guard lock(mutex_);
    const Family family = FindFamilyLocked(ToKey(name));
    return family ? Families{family} : Families();
}

SystemFonts::Family SystemFonts::FindFamilyLocked(const std::string& key) {
    std::string familyKey = key;
    if (IsGeneric(key)) {
        std::string& chosen = genericFamilies_[key];
        if (chosen.empty()) {
            chosen = ChooseFamily(key.c_str());
        }
        familyKey = chosen;
    }
    const auto faces = facesByKey_.find(familyKey);
    if (faces == facesByKey_.end()) {
        return nullptr;
    }
    Family& family = families_[faces->first];
    if (!family) {
        family = MakeFamily(faces->second);
    }
    return family;
}

std::vector<SystemFonts::Pattern> SystemFonts::OrderForFallback() const {
    if (faces_.empty()) {
        return {};
    }
    // Fontconfig's order is arbitrary beyond the first few faces. With that order alone, the
    // letters of one word would come from several fonts. So the companions of the default family
    // come early: for "Noto Sans" these are "Noto Sans Tamil" and so on.
    const std::string prefix = GetString(faces_.front(), FC_FAMILY) + " ";
    std::vector<Pattern> companions;
    std::copy_if(faces_.begin(), faces_.end(), std::back_inserter(companions),
                 [&](Pattern face) { return GetString(face, FC_FAMILY).starts_with(prefix); });
    std::vector<Pattern> faces{faces_.front()};
    for (const char* language : SCRIPT_LANGUAGES) {
        std::copy_if(companions.begin(), companions.end(), std::back_inserter(faces),
                     [&](Pattern face) { return SupportsLanguage(face, language); });
    }
    // Then come all faces, those for English first: fonts for a small script have unusual
    // punctuation. The caller ignores the families that it has seen before.
    const auto rest = faces.insert(faces.end(), faces_.begin(), faces_.end());
    std::stable_partition(rest, faces.end(),
                          [](Pattern face) { return SupportsLanguage(face, ENGLISH); });
    return faces;
}

const SystemFonts::Families& SystemFonts::GetFallbackFamilies() {
    const std::lock_guard lock(mutex_);
    if (!fallback_.empty()) {
        return fallback_;
    }
    // Takes each family that adds characters to those of the earlier ones, and each that a locale
    // prefers.
    std::set<std::string> seenKeys;
    FcCharSet* covered = FcCharSetCreate();
    for (Pattern face : OrderForFallback()) {
        const std::string key = ToKey(GetString(face, FC_FAMILY));
        FcBool addsCharacters = FcFalse;
        if (seenKeys.insert(key).second &&
            FcCharSetMerge(covered, GetCharSet(face), &addsCharacters) &&
            (addsCharacters || locales_.contains(key))) {
            fallback_.push_back(FindFamilyLocked(key));
        }
    }
    FcCharSetDestroy(covered);
    return fallback_;
}

}  // namespace KIVO::QOR
