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

/// Languages that share characters but not their shapes, and emoji: what fontconfig calls them, and
/// what a font made for them is registered with.
constexpr struct {
    const char* fontconfig;
    const char* locale;
} PREFERRED_FOR[] = {
    {"zh-cn", "zh-Hans"}, {"zh-tw", "zh-Hant"},     {"ja", "ja"},
    {"ko", "ko"},         {"und-zsye", "und-Zsye"},
};

/// A language for each script whose letters are strewn over several fonts. Of a character that some
/// of them share, the earliest has the usual form.
constexpr const char* SCRIPT_LANGUAGES[] = {"ar", "he", "hi", "bn", "pa", "gu", "or", "ta",
                                            "te", "kn", "ml", "si", "th", "lo", "hy", "ka"};

std::string GetString(FcPattern* pattern, const char* object, int index = 0) {
    FcChar8* value = nullptr;
    return FcPatternGetString(pattern, object, index, &value) == FcResultMatch
               ? reinterpret_cast<const char*>(value)
               : "";
}

bool GetBool(FcPattern* pattern, const char* object) {
    FcBool value = FcFalse;
    return FcPatternGetBool(pattern, object, 0, &value) == FcResultMatch && value != FcFalse;
}

int GetInteger(FcPattern* pattern, const char* object, int missing) {
    double value = missing;
    FcPatternGetDouble(pattern, object, 0, &value);
    return static_cast<int>(std::lround(value));
}

FcCharSet* GetCharSet(FcPattern* pattern) {
    FcCharSet* value = nullptr;
    FcPatternGetCharSet(pattern, FC_CHARSET, 0, &value);
    return value;
}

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

/// For a text in that language; without one, as for English.
FcPattern* MakePattern(const char* family, const char* language) {
    FcPattern* pattern = FcPatternCreate();
    const auto add = [pattern](const char* object, const char* value) {
        FcPatternAddString(pattern, object, reinterpret_cast<const FcChar8*>(value));
    };
    add(FC_FAMILY, family);
    add(FC_LANG, language ? language : "en");
    add(FC_LANG, "und");     // or fontconfig adds the language of the machine
    add(FC_NAMELANG, "en");  // the same for the names of what it finds
    FcConfigSubstitute(nullptr, pattern, FcMatchPattern);
    FcDefaultSubstitute(pattern);
    return pattern;
}

bool SupportsLanguage(FcPattern* face, const char* language) {
    FcLangSet* languages = nullptr;
    return FcPatternGetLangSet(face, FC_LANG, 0, &languages) == FcResultMatch &&
           FcLangSetHasLang(languages, reinterpret_cast<const FcChar8*>(language)) !=
               FcLangDifferentLang;
}

/// The key of the family that fontconfig chooses. A null language is any; for
/// others it is empty when no font supports it.
std::string ChooseFamily(const char* family, const char* language) {
    FcPattern* wanted = MakePattern(family, language);
    FcResult result = FcResultNoMatch;
    FcPattern* found = FcFontMatch(nullptr, wanted, &result);
    FcPatternDestroy(wanted);
    if (!found) {
        return "";
    }
    const bool suits = !language || SupportsLanguage(found, language);
    const std::string name = suits ? SystemFonts::ToKey(GetString(found, FC_FAMILY)) : "";
    FcPatternDestroy(found);
    return name;
}

/// Whether HarfBuzz can read it; bitmap, Type 1 and packed fonts it cannot.
bool IsOpenType(FcPattern* face) {
    const std::string format = GetString(face, FC_FONTFORMAT);
    const std::string file = SystemFonts::ToKey(GetString(face, FC_FILE));
    return (format == "TrueType" || format == "CFF") && !file.ends_with(".woff") &&
           !file.ends_with(".woff2");
}

/// A face whose characters are known from fontconfig.
class SystemMinikinFont : public QORMinikinFont {
public:
    /// The face is never deleted.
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
    static auto* fonts = new SystemFonts;  // threads may draw text while the process ends
    return *fonts;
}

SystemFonts::SystemFonts() {
    FcPattern* plain = MakePattern(SANS_SERIF, nullptr);
    FcResult result = FcResultNoMatch;
    const FcFontSet* sorted = FcFontSort(nullptr, plain, FcFalse, nullptr, &result);  // kept
    FcPatternDestroy(plain);
    for (int i = 0; sorted && i < sorted->nfont; ++i) {
        FcPattern* face = sorted->fonts[i];
        if (GetBool(face, FC_VARIABLE)) {
            variableFiles_.insert(GetString(face, FC_FILE));  // its instances are listed too
            continue;
        }
        if (!IsOpenType(face) || !GetCharSet(face) || GetString(face, FC_FAMILY).empty()) {
            continue;
        }
        faces_.push_back(face);
        std::string name;
        for (int n = 0; !(name = GetString(face, FC_FAMILY, n)).empty(); ++n) {
            facesByName_[ToKey(name)].push_back(face);
        }
    }
    ReadLocales();
}

void SystemFonts::ReadLocales() {
    for (const auto& [language, locale] : PREFERRED_FOR) {
        const std::string name = ChooseFamily(SANS_SERIF, language);
        const auto faces = facesByName_.find(name);
        if (faces == facesByName_.end()) {
            continue;
        }
        std::string& locales = locales_[name];
        locales += (locales.empty() ? "" : ",") + std::string(locale);
    }
}

std::vector<std::string> SystemFonts::GetFamilyNames() const {
    std::set<std::string> names;
    for (Pattern face : faces_) {
        std::string name;
        for (int n = 0; !(name = GetString(face, FC_FAMILY, n)).empty(); ++n) {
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
        minikin::FamilyVariant::DEFAULT, std::move(fonts), false);
}

SystemFonts::Families SystemFonts::FindFamily(const std::string& name) {
    const std::lock_guard lock(mutex_);
    const Family family = FindFamilyLocked(ToKey(name));
    return family ? Families{family} : Families();
}

SystemFonts::Family SystemFonts::FindFamilyLocked(const std::string& key) {
    std::string name = key;
    if (IsGeneric(key)) {
        std::string& chosen = genericFamilies_[key];
        if (chosen.empty()) {
            chosen = ChooseFamily(key.c_str(), nullptr);
        }
        name = chosen;
    }
    const auto faces = facesByName_.find(name);
    if (faces == facesByName_.end()) {
        return nullptr;
    }
    Family& family = families_[faces->first];
    if (!family) {
        family = MakeFamily(faces->second);
    }
    return family;
}

std::vector<SystemFonts::Pattern> SystemFonts::OrderForFallback() const {
    // Fontconfig's order is by chance beyond the first few. A script would take each letter from
    // the first font that happens to have it, and its words would be drawn by several.
    if (faces_.empty()) {
        return {};
    }
    const std::string prefix = GetString(faces_.front(), FC_FAMILY) + " ";
    std::vector<Pattern> companions;
    std::copy_if(faces_.begin(), faces_.end(), std::back_inserter(companions),
                 [&](Pattern face) { return GetString(face, FC_FAMILY).starts_with(prefix); });
    std::vector<Pattern> faces{faces_.front()};
    for (const char* language : SCRIPT_LANGUAGES) {
        std::copy_if(companions.begin(), companions.end(), std::back_inserter(faces),
                     [&](Pattern face) { return SupportsLanguage(face, language); });
    }
    // Fonts of one small script have forms of their own for the punctuation that they borrow.
    const auto rest = faces.insert(faces.end(), faces_.begin(), faces_.end());
    std::stable_partition(rest, faces.end(),
                          [](Pattern face) { return SupportsLanguage(face, "en"); });
    return faces;
}

const SystemFonts::Families& SystemFonts::GetFallbackFamilies() {
    const std::lock_guard lock(mutex_);
    if (!fallback_.empty()) {
        return fallback_;
    }
    std::set<std::string> seen;
    FcCharSet* covered = FcCharSetCreate();
    for (Pattern face : OrderForFallback()) {
        const std::string name = ToKey(GetString(face, FC_FAMILY));
        FcBool addsCharacters = FcFalse;
        if (seen.insert(name).second &&
            FcCharSetMerge(covered, GetCharSet(face), &addsCharacters) &&
            (addsCharacters || locales_.contains(name))) {
            fallback_.push_back(FindFamilyLocked(name));
        }
    }
    FcCharSetDestroy(covered);
    return fallback_;
}

}  // namespace KIVO::QOR
