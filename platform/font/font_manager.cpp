#include "platform/font/font_manager.h"

#include <algorithm>
#include <functional>
#include <list>
#include <map>
#include <mutex>

#include "platform/font/font_variation_utils.h"
#include "platform/font/minikin_font_utils.h"
#include "platform/font/system_fonts.h"
#include "platform/minikin/FontCollection.h"

namespace KIVO::QOR {
namespace {

using Families = FontManager::Families;

constexpr int REGULAR = 400;
constexpr int BOLD = 700;

/// The changes that the host has made to the installed fonts. Families and aliases are stored by
/// their keys, which are their names in lower case.
struct Updates {
    struct Alias {
        std::string key;  // the family that the alias stands for
        int weight;       // replaces the regular weight if it is above 0
    };
    std::map<std::string, Families> families;
    std::map<std::string, Alias> aliases;
};

minikin::FontStyle ToStyle(int weight, int italic) {
    return FontStyle(weight, italic != 0).ToMinikin();
}

/// Returns a collection of `families`, followed by the fallback families that are not among them.
std::shared_ptr<minikin::FontCollection> CollectWithFallback(Families families) {
    const size_t ownCount = families.size();
    for (const auto& family : SystemFonts::Get().GetFallbackFamilies()) {
        const auto ownEnd = families.begin() + ownCount;
        if (std::find(families.begin(), ownEnd, family) == ownEnd) {
            families.push_back(family);
        }
    }
    return std::make_shared<minikin::FontCollection>(families);
}

/// Returns whether the family has a variable font.
bool CanVary(const minikin::FontFamily& family) {
    for (size_t i = 0; i < family.getNumFonts(); ++i) {
        const auto* font = dynamic_cast<const QORMinikinFont*>(family.getFont(i)->typeface().get());
        if (font && font->CanVary()) {
            return true;
        }
    }
    return false;
}

/// Changes the settings of the variable fonts. Returns false if none has any of the axes. Does not
/// open fonts that are not variable.
bool Vary(Families& families, const std::vector<minikin::FontVariation>& axes) {
    bool changed = false;
    for (std::shared_ptr<minikin::FontFamily>& family : families) {
        if (!CanVary(*family)) {
            continue;
        }
        if (auto varied = family->createFamilyWithVariation(axes)) {
            family = std::move(varied);
            changed = true;
        }
    }
    return changed;
}

/// Finds the fonts for a name. The first table has the installed fonts. Each completed update of
/// the host makes another table, which has only what the host has changed. It asks the first table,
/// `installed_`, for all other families, so that all tables share the installed fonts.
class FontTable {
public:
    /// Creates the table without updates.
    FontTable() = default;
    FontTable(Updates updates, std::shared_ptr<FontTable> installed)
        : updates_(std::move(updates)), installed_(std::move(installed)) {}

    const Updates& GetUpdates() const { return updates_; }

    Font MakeFont(const std::string& name, int weight, int italic) {
        std::string key = SystemFonts::ToKey(name);
        const auto alias = updates_.aliases.find(key);
        if (alias != updates_.aliases.end()) {
            key = alias->second.key;
            if (weight == REGULAR && alias->second.weight > 0) {
                weight = alias->second.weight;
            }
        }
        // The generic names always exist. Looking them up would read the list of installed fonts
        // while the library is loaded, because the predefined fonts are created then.
        const bool exists = SystemFonts::IsGeneric(key) || !FindFamilies(key).empty();
        if (!exists) {
            return {SystemFonts::SANS_SERIF, ToStyle(weight, italic),
                    GetOrCreateCollection(SystemFonts::SANS_SERIF)};
        }
        return {name, ToStyle(weight, italic), GetOrCreateCollection(key)};
    }

    /// Returns the family with that key, without fallback families; empty if there is none. There
    /// are several if the host has replaced the family by them.
    Families FindFamilies(const std::string& key) const {
        const auto updated = updates_.families.find(key);
        return updated == updates_.families.end() ? SystemFonts::Get().FindFamily(key)
                                                  : updated->second;
    }

private:
    /// Returns a collection of the family with that key and its fallback families. The first table
    /// keeps the collections of the installed families, and any other table only those of the
    /// families that the host has changed.
    std::shared_ptr<const LazyFontCollection> GetOrCreateCollection(const std::string& key) {
        if (installed_ && !updates_.families.contains(key)) {
            return installed_->GetOrCreateCollection(key);
        }
        const std::lock_guard lock(mutex_);
        std::shared_ptr<const LazyFontCollection>& collection = collections_[key];
        if (collection) {
            return collection;
        }
        if (installed_) {
            collection = std::make_shared<LazyFontCollection>(
                [families = updates_.families.at(key)] { return CollectWithFallback(families); });
        } else {
            collection = std::make_shared<LazyFontCollection>(
                [key] { return CollectWithFallback(SystemFonts::Get().FindFamily(key)); });
        }
        return collection;
    }

    const Updates updates_;
    const std::shared_ptr<FontTable> installed_;  // null in the table without updates
    std::mutex mutex_;
    std::map<std::string, std::shared_ptr<const LazyFontCollection>> collections_;
};

/// Holds the current table, the updates for the next one (the staged updates), and the predefined
/// fonts, such as FontManager::DEFAULT.
class Registry {
public:
    /// Never deleted: other threads may draw text while the process ends.
    static Registry& Get() {
        static auto* registry = new Registry;
        return *registry;
    }

    /// Returns the table without updates.
    FontTable& GetInstalled() { return *installed_; }

    std::shared_ptr<FontTable> GetTable() {
        const std::lock_guard lock(mutex_);
        return table_;
    }

    /// Changes the staged updates.
    void Stage(const std::function<void(Updates&)>& change) {
        const std::lock_guard lock(mutex_);
        change(staged_);
    }

    /// Makes the staged updates take effect. They stay staged, so that later tables have them too.
    void PublishStaged() {
        const std::lock_guard lock(mutex_);
        Publish(std::make_shared<FontTable>(staged_, installed_));
    }

    /// Replaces one family now, and stages that too, so that the next table has it as well. The
    /// other staged updates do not take effect yet.
    void PublishFamily(const std::string& key, const Families& families) {
        const std::lock_guard lock(mutex_);
        staged_.families[key] = families;
        Updates updates = table_->GetUpdates();
        updates.families[key] = families;
        Publish(std::make_shared<FontTable>(std::move(updates), installed_));
    }

private:
    Registry() { Publish(installed_); }

    /// Makes `table` the current one, and creates the predefined fonts from it.
    void Publish(std::shared_ptr<FontTable> table) {
        table_ = std::move(table);
        const auto make = [this](const char* name, int weight) {
            return &predefinedFonts_.emplace_back(table_->MakeFont(name, weight, /*italic=*/0));
        };
        FontManager::DEFAULT = make(SystemFonts::SANS_SERIF, REGULAR);
        FontManager::DEFAULT_BOLD = make(SystemFonts::SANS_SERIF, BOLD);
        FontManager::SANS_SERIF = make(SystemFonts::SANS_SERIF, REGULAR);
        FontManager::SERIF = make(SystemFonts::SERIF, REGULAR);
        FontManager::MONOSPACE = make(SystemFonts::MONOSPACE, REGULAR);
    }

    const std::shared_ptr<FontTable> installed_ = std::make_shared<FontTable>();
    std::mutex mutex_;
    std::shared_ptr<FontTable> table_;
    Updates staged_;
    std::list<Font> predefinedFonts_;  // with those from before an update, which are still in use
};

/// Creates the predefined fonts while the library is loaded. The pointers to them, such as
/// FontManager::DEFAULT, are constant-initialised, so they are ready by then.
[[maybe_unused]] const Registry& g_registry = Registry::Get();

}  // namespace

std::atomic<const Font*> FontManager::DEFAULT;
std::atomic<const Font*> FontManager::DEFAULT_BOLD;
std::atomic<const Font*> FontManager::SANS_SERIF;
std::atomic<const Font*> FontManager::SERIF;
std::atomic<const Font*> FontManager::MONOSPACE;

void FontManager::SystemFontInitialize() {
    SystemFonts::Get();
}

Font* FontManager::CreateFont(const std::string& name, int weight, int italic) {
    return new Font(Registry::Get().GetTable()->MakeFont(name, weight, italic));
}

Font* FontManager::CreateFontByStyle(const Font* font, int weight, int italic) {
    return new Font(Font::ResolveDefault(font).WithStyle(ToStyle(weight, italic)));
}

Font* FontManager::CreateFontFromFamilies(const Families& families, int weight, int italic) {
    auto collection = std::make_shared<minikin::FontCollection>(families);
    if (collection->families().empty()) {
        return CreateFontByStyle(/*font=*/nullptr, weight, italic);
    }
    return new Font("", ToStyle(weight, italic), std::move(collection));
}

Font* FontManager::CreateFontWithVariations(const Font* font, const std::string& settings) {
    const Font& base = Font::ResolveDefault(font);
    Families families;
    if (base.GetFontCollection()) {
        families = base.GetFontCollection()->families();
    }
    if (!Vary(families, FontVariationUtils::GetFontVariationAxis(settings))) {
        return new Font(base);
    }
    return new Font(base.GetFamilyName(), base.GetStyle(),
                    std::make_shared<minikin::FontCollection>(families));
}

Font* FontManager::GetSystemDefaultFont(const std::string& name) {
    return new Font(Registry::Get().GetInstalled().MakeFont(name, REGULAR, /*italic=*/0));
}

void FontManager::CloneSystemFontFamilies(const std::string& name, Families& families) {
    const Font font = Registry::Get().GetTable()->MakeFont(name, REGULAR, /*italic=*/0);
    const Families& system = font.GetFontCollection()->families();
    families.insert(families.end(), system.begin(), system.end());
}

std::vector<std::string> FontManager::GetSystemFontFamilyNames() {
    return SystemFonts::Get().GetFamilyNames();
}

void FontManager::GetSystemRawFonts(std::vector<int64_t>& handles) {
    for (const auto& face : SystemFonts::Get().GetFaces()) {
        handles.push_back(MinikinFontUtils::BuildCustomMinikinFont(face));
    }
}

FontManager::SystemFontsType FontManager::GetSystemFontsType() {
    const Families families = Registry::Get().GetTable()->FindFamilies(SystemFonts::SANS_SERIF);
    return !families.empty() && CanVary(*families.front()) ? VARIABLE_FONTS : FIXED_FONTS;
}

std::shared_ptr<const CustomFontInfo> FontManager::GetFontInfoWithPtr(int64_t rawFont) {
    const auto* font = reinterpret_cast<const minikin::Font*>(rawFont);
    const auto* typeface =
        font ? dynamic_cast<const QORMinikinFont*>(font->typeface().get()) : nullptr;
    return typeface ? typeface->GetInfo() : nullptr;
}

void FontManager::UpdateFontFamily(const std::string& name, const Families& families) {
    Registry::Get().Stage([&](Updates& updates) {
        if (families.empty()) {
            updates.families.erase(SystemFonts::ToKey(name));
        } else {
            updates.families[SystemFonts::ToKey(name)] = families;
        }
    });
}

void FontManager::UpdateFontAlias(const std::string& name, const std::string& alias, int weight) {
    Registry::Get().Stage([&](Updates& updates) {
        updates.aliases[SystemFonts::ToKey(alias)] = {SystemFonts::ToKey(name), weight};
    });
}

void FontManager::UpdateCompleted() {
    Registry::Get().PublishStaged();
}

bool FontManager::tryUpdateVariableFonts(const std::string& name, int weight, bool italic) {
    constexpr auto WEIGHT = FontVariationAxis::ToTag(FontVariationAxis::FONT_VARIATION_WEIGHT_TAG);
    constexpr auto ITALIC = FontVariationAxis::ToTag(FontVariationAxis::FONT_VARIATION_ITALIC_TAG);
    const std::string key = SystemFonts::ToKey(name);
    Families families = Registry::Get().GetTable()->FindFamilies(key);
    if (!Vary(families, {{WEIGHT, static_cast<float>(weight)}, {ITALIC, italic ? 1.0f : 0.0f}})) {
        return false;
    }
    Registry::Get().PublishFamily(key, families);
    return true;
}

}  // namespace KIVO::QOR
