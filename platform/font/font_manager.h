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

/// Fonts by name, by family and by variation, from those that are installed and those that the host
/// puts in their place. Any thread.
///
/// A font that is created here is new, belongs to the caller and is never null. Weights run from 1
/// to 1000, 400 is regular; `italic` is 0 for upright. A name counts in capitals or not. Besides
/// the installed families there are always "sans-serif", "serif" and "monospace". Any other name
/// gives the default font, which is "sans-serif". Characters that a family lacks come from other
/// fonts.
class FontManager {
public:
    using Families = std::vector<std::shared_ptr<minikin::FontFamily>>;

    /// What the host may do with the system's default font.
    enum SystemFontsType : uint8_t {
        FIXED_FONTS = 0,
        VARIABLE_FONTS = 1,  // tryUpdateVariableFonts changes it
    };

    /// Reads which fonts there are, so that the first text does not wait for it. No font file is
    /// opened.
    static void SystemFontInitialize();

    /// Never null, and never deleted: after an update they point to other fonts.
    static std::atomic<const Font*> DEFAULT;
    static std::atomic<const Font*> DEFAULT_BOLD;
    static std::atomic<const Font*> SANS_SERIF;
    static std::atomic<const Font*> SERIF;
    static std::atomic<const Font*> MONOSPACE;

    static Font* CreateFont(const std::string& name, int weight, int italic);
    /// `font`, or the default font for null, in another style.
    static Font* CreateFontByStyle(const Font* font, int weight, int italic);
    /// Each character takes the first family that suits it. No family at all gives the default
    /// font.
    static Font* CreateFontFromFamilies(const Families& families, int weight, int italic);
    /// `font`, or the default font for null, with other settings of its variable fonts; see
    /// FontVariationUtils. Settings that none of them has change nothing.
    static Font* CreateFontWithVariations(const Font* font, const std::string& settings);
    /// Despite its name, returns the regular font called `name`, as it is installed, whatever the
    /// host has put in its place.
    static Font* GetSystemDefaultFont(const std::string& name);

    /// Appends all that text in that font is drawn with.
    static void CloneSystemFontFamilies(const std::string& name, Families& families);

    static std::vector<std::string> GetSystemFontFamilyNames();
    /// Appends a new minikin::Font for each installed face; the caller deletes them.
    static void GetSystemRawFonts(std::vector<int64_t>& handles);
    static SystemFontsType GetSystemFontsType();
    /// What is known of a raw font, or null.
    static std::shared_ptr<const CustomFontInfo> GetFontInfoWithPtr(int64_t rawFont);

    // Updates by the host. Fonts that exist already stay as they are.

    /// Puts families in the place of the one of that name, or adds the name. No families undo it.
    /// Takes effect with UpdateCompleted.
    static void UpdateFontFamily(const std::string& name, const Families& families);
    /// Makes `alias` another name of the family `name`. With a weight above 0, its regular text has
    /// that weight. Takes effect with UpdateCompleted.
    static void UpdateFontAlias(const std::string& name, const std::string& alias, int weight);
    static void UpdateCompleted();
    /// Sets the weight and slant of a family's variable fonts, at once. False when it has none.
    static bool tryUpdateVariableFonts(const std::string& name, int weight, bool italic);
};

}  // namespace KIVO::QOR
