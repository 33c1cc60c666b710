#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/font/custom_font_info.h"
#include "platform/font/font.h"

namespace minikin {
class FontFamily;
}

namespace KIVO::QOR {

/// Creates fonts by name, from families, or with variation settings. The host can replace installed
/// families and add names. Any thread may call it.
///
/// Functions that return a `Font*` create a new font, which belongs to the caller; they never
/// return null. Weights run from 1 to 1000, 400 is regular; `italic` is 0 for upright. Names are
/// compared without regard to case. Besides the installed families there are always "sans-serif",
/// "serif" and "monospace". Any other name gives the default font, which is "sans-serif". If a
/// family that is found by its name lacks a character, another font draws it.
class FontManager {
public:
    using Families = std::vector<std::shared_ptr<minikin::FontFamily>>;

    /// Whether the family "sans-serif" has variable fonts.
    enum SystemFontsType : uint8_t {
        FIXED_FONTS = 0,
        VARIABLE_FONTS = 1,  // tryUpdateVariableFonts can change it
    };

    /// Reads the list of installed fonts now, so that the first text need not wait for that. Opens
    /// no font file.
    static void SystemFontInitialize();

    /// The predefined fonts. They are never null. After an update they point to new fonts, and the
    /// previous ones still exist.
    static std::atomic<const Font*> DEFAULT;
    static std::atomic<const Font*> DEFAULT_BOLD;
    static std::atomic<const Font*> SANS_SERIF;
    static std::atomic<const Font*> SERIF;
    static std::atomic<const Font*> MONOSPACE;

    static Font* CreateFont(const std::string& name, int weight, int italic);
    /// Returns `font`, or the default font if it is null, in another style.
    static Font* CreateFontByStyle(const Font* font, int weight, int italic);
    /// Returns a font that draws each character with the first of `families` that suits it. If they
    /// have no fonts, returns the default font.
    static Font* CreateFontFromFamilies(const Families& families, int weight, int italic);
    /// Returns `font`, or the default font if it is null, with other settings of its variable
    /// fonts. FontVariationUtils shows the form of `settings`. Axes that no font has are ignored.
    static Font* CreateFontWithVariations(const Font* font, const std::string& settings);
    /// Despite its name, returns the regular font called `name`, as it is installed: updates by the
    /// host are ignored.
    static Font* GetSystemDefaultFont(const std::string& name);

    /// Appends the family called `name`, and the families that draw the characters that it lacks.
    static void CloneSystemFontFamilies(const std::string& name, Families& families);

    static std::vector<std::string> GetSystemFontFamilyNames();
    /// Appends the address of a new minikin::Font, a raw font, for each installed face. The caller
    /// deletes them.
    static void GetSystemRawFonts(std::vector<int64_t>& handles);
    static SystemFontsType GetSystemFontsType();
    /// Returns the description of a raw font. Returns null for 0, and for a font that was not made
    /// by this library.
    static std::shared_ptr<const CustomFontInfo> GetFontInfoWithPtr(int64_t rawFont);

    // Updates by the host. They do not change fonts that exist already.

    /// Replaces the family called `name`, or adds one. An empty list undoes that. Takes effect with
    /// UpdateCompleted.
    static void UpdateFontFamily(const std::string& name, const Families& families);
    /// Makes `alias` another name of the family `name`. If `weight` is above 0, a font that is
    /// created by the alias with weight 400 gets that weight instead. Takes effect with
    /// UpdateCompleted.
    static void UpdateFontAlias(const std::string& name, const std::string& alias, int weight);
    /// Makes the updates above take effect.
    static void UpdateCompleted();
    /// Sets the weight and slant of a family's variable fonts. Takes effect at once. Returns false
    /// if the family has no such fonts.
    static bool tryUpdateVariableFonts(const std::string& name, int weight, bool italic);
};

}  // namespace KIVO::QOR
