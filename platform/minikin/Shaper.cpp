/*
 * Shapes words into positioned glyphs with HarfBuzz and keeps the results in the shared word
 * cache. A WordSource answers from the cache. On a miss it fills a free entry through its Shaper,
 * with the cache lock released meanwhile. The Shaper cuts the word into runs of one font and one
 * script, loads each into the thread's HarfBuzz buffer and appends the shaped glyphs to the Word.
 * Text positions travel along as HarfBuzz clusters, which count from the start of the text and end
 * up as indices into the advances of the part.
 */
#include "platform/minikin/Shaper.h"

#include <unicode/utf16.h>

#include <algorithm>
#include <cmath>
#include <string_view>

#include "base/numbers.h"

namespace minikin {
namespace {

// HarfBuzz positions are integers, so this factor sets the finest step an advance or offset can
// have: 1/256 of a pixel.
constexpr float HB_UNITS_PER_PIXEL = 256;
constexpr uint32_t HYPHEN = 0x2010;
constexpr uint32_t ZERO_WIDTH_JOINER = 0x200D;
/// The largest letter spacing, in ems, with which letters form ligatures.
constexpr float MAX_LIGATURE_SPACING = 0.03f;

// Rounds to the nearest unit before the conversion to an integer: 0.999 pixels are 255.744 units
// and become 256, not 255.
hb_position_t toHbUnits(float pixels) {
    return KIVO::QOR::TruncToInt(std::round(double{pixels} * HB_UNITS_PER_PIXEL));
}

float toPixels(hb_position_t units) {
    return static_cast<float>(units) / HB_UNITS_PER_PIXEL;
}

/// Returns the buffer of this thread. It is reused to save allocations.
hb_buffer_t* threadBuffer() {
    struct Buffer {
        Buffer() : buffer(hb_buffer_create()) {}
        ~Buffer() { hb_buffer_destroy(buffer); }
        hb_buffer_t* buffer;
    };
    // Each thread makes its buffer on first use and destroys it when it ends, so the returned
    // pointer must not be kept by another thread. The buffer still holds the last run, which
    // shapeRun() clears.
    thread_local const Buffer holder;
    return holder.buffer;
}

hb_script_t scriptOf(uint32_t c) {
    if (c < 0x80) {
        // Setting bit 0x20 folds capitals onto small letters, so one range check does for both:
        // 'A' (0x41) becomes 'a' (0x61), while '[' (0x5B) becomes '{' (0x7B) and stays outside.
        // ASCII thus needs no Unicode lookup.
        const uint32_t letter = c | 0x20;
        return letter >= 'a' && letter <= 'z' ? HB_SCRIPT_LATIN : HB_SCRIPT_COMMON;
    }
    return hb_unicode_script(hb_unicode_funcs_get_default(), c);
}

/// Returns false for scripts with connected letters: space between them would tear words apart.
bool allowsLetterSpacing(hb_script_t script) {
    switch (script) {
        case HB_SCRIPT_ARABIC:
        case HB_SCRIPT_NKO:
        case HB_SCRIPT_MONGOLIAN:
        case HB_SCRIPT_PHAGS_PA:
        case HB_SCRIPT_MANDAIC:
        case HB_SCRIPT_PSALTER_PAHLAVI:
        case HB_SCRIPT_DEVANAGARI:
        case HB_SCRIPT_BENGALI:
        case HB_SCRIPT_GURMUKHI:
        case HB_SCRIPT_MODI:
        case HB_SCRIPT_SHARADA:
        case HB_SCRIPT_TIRHUTA:
        case HB_SCRIPT_SYLOTI_NAGRI:
        case HB_SCRIPT_OGHAM:
            return false;
        // Runs of only digits or punctuation have the script COMMON and end up here, so they are
        // spaced.
        default:
            return true;
    }
}

std::vector<hb_feature_t> parseFeatures(const MinikinPaint& paint) {
    // Of two settings for a feature, HarfBuzz uses the later one. So those of the paint come last.
    std::vector<hb_feature_t> features;
    // Tight spacing counts as well as wide: both 0.05 and -0.05 turn the ligatures off, since a
    // ligature would hold its letters at a fixed distance.
    if (std::abs(paint.letterSpacing) > MAX_LIGATURE_SPACING) {
        for (const hb_tag_t tag : {HB_TAG('l', 'i', 'g', 'a'), HB_TAG('c', 'l', 'i', 'g')}) {
            features.push_back({tag, 0, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END});
        }
    }
    std::string_view rest = paint.fontFeatureSettings;
    while (!rest.empty()) {
        const std::string_view setting = rest.substr(0, rest.find(','));
        // Also drops the comma, except after the last setting, which has none: for "liga,kern"
        // this removes 5 units, then min(5, 4) = 4. An empty setting still removes its comma, so
        // the loop always advances.
        rest.remove_prefix(std::min(setting.size() + 1, rest.size()));
        // A setting for only a part of the text, like "liga[0:2]", is ignored.
        hb_feature_t feature;
        if (hb_feature_from_string(setting.data(), static_cast<int>(setting.size()), &feature) &&
            feature.start == HB_FEATURE_GLOBAL_START && feature.end == HB_FEATURE_GLOBAL_END) {
            features.push_back(feature);
        }
    }
    return features;
}

/// Returns `hyphen`, or a plainer hyphen if the font lacks it.
uint32_t chooseHyphen(const Font& font, uint32_t hyphen) {
    for (const uint32_t candidate : {hyphen, HYPHEN}) {
        if (font.hasGlyph(candidate)) {
            return candidate;
        }
    }
    // Not looked up first: if the font lacks this one too, it is used all the same.
    return '-';
}

// The default covers the edits without a hyphen of their own, among them REPLACE_WITH_HYPHEN and
// INSERT_ZWJ_AND_HYPHEN. fillBuffer() does not call this for NO_EDIT.
uint32_t hyphenOf(const Font& font, EndHyphenEdit edit) {
    switch (edit) {
        case EndHyphenEdit::INSERT_ARMENIAN_HYPHEN:
            return chooseHyphen(font, 0x058A);
        case EndHyphenEdit::INSERT_MAQAF:
            return chooseHyphen(font, 0x05BE);
        case EndHyphenEdit::INSERT_UCAS_HYPHEN:
            return chooseHyphen(font, 0x1400);
        default:
            return chooseHyphen(font, HYPHEN);
    }
}

}  // namespace

// ScaledFont -----------------------------------------------------------------------------------

ScaledFont::ScaledFont(const FakedFont& font, const MinikinPaint& paint)
    : paint_(paint), font_(font), hbFont_(hb_font_create_sub_font(font.font->hbFont())) {
    // Only the horizontal scale includes scaleX. The sub-font has a scale of its own, so the font
    // it is made from, which other sizes share, stays unchanged.
    hb_font_set_scale(hbFont_, toHbUnits(paint.size * paint.scaleX), toHbUnits(paint.size));
    // Replaces just the advances; other queries go on to the parent font. HarfBuzz keeps `this`,
    // so the object must stay at its address, which is why it can't be copied and Shaper holds it
    // by pointer.
    hb_font_set_funcs(hbFont_, fontFunctions(), this, /*destroy=*/nullptr);
    // A cache filled with zeros would claim to know glyph 0, with an advance of 0.
    advances_.fill({HB_SET_VALUE_INVALID, 0});  // not the id of any glyph
}

ScaledFont::~ScaledFont() {
    hb_font_destroy(hbFont_);
}

// One table serves the fonts of all threads: it is made once, is immutable from then on and is
// never destroyed. It holds no font; getAdvances() gets that as `self`.
hb_font_funcs_t* ScaledFont::fontFunctions() {
    static hb_font_funcs_t* const functions = [] {
        hb_font_funcs_t* made = hb_font_funcs_create();
        hb_font_funcs_set_glyph_h_advances_func(made, getAdvances, /*user_data=*/nullptr,
                                                /*destroy=*/nullptr);
        hb_font_funcs_make_immutable(made);
        return made;
    }();
    return functions;
}

void ScaledFont::getAdvances(hb_font_t*, void* self, unsigned count, const hb_codepoint_t* glyphs,
                             unsigned glyphStride, hb_position_t* advances, unsigned advanceStride,
                             void*) {
    auto& font = *static_cast<ScaledFont*>(self);
    // Steps in bytes, because the ids and advances may be fields of larger structs, with other
    // data between them.
    const auto* glyph = reinterpret_cast<const char*>(glyphs);
    auto* advance = reinterpret_cast<char*>(advances);
    for (unsigned i = 0; i < count; ++i, glyph += glyphStride, advance += advanceStride) {
        const uint32_t id = *reinterpret_cast<const hb_codepoint_t*>(glyph);
        // Each glyph has just one possible slot, and a newcomer evicts the old one: glyph 300 goes
        // to slot 300 % 256 = 44 and displaces glyph 44. The stored id tells the two apart.
        Advance& known = font.advances_[id % CACHED_ADVANCES];
        if (known.glyph != id) {
            const float pixels = font.font_.font->typeface()->GetHorizontalAdvance(
                id, font.paint_, font.font_.fakery);
            known = {id, toHbUnits(pixels)};
        }
        *reinterpret_cast<hb_position_t*>(advance) = known.advance;
    }
}

// Shaper ---------------------------------------------------------------------------------------

Shaper::Shaper(const MinikinPaint& paint)
    : paint_(paint),
      locales_(getLocaleList(paint.localeListId)),
      itemizer_(paint),
      features_(parseFeatures(paint)),
      buffer_(threadBuffer()) {}

void Shaper::shape(const WordPart& part, Word* word) {
    word->fontRuns.clear();
    word->glyphs.clear();
    // One advance for each UTF-16 unit. They have to start at 0, since addGlyphs() adds to them
    // and leaves the units inside a cluster untouched.
    word->advances.assign(part.range.getLength(), 0);
    word->advance = 0;
    word->glyphs.reserve(part.range.getLength());
    // Has to come before splitIntoRuns(), which reads the font runs written here.
    itemizer_.itemize(part.text, part.range, &word->fontRuns);
    splitIntoRuns(part, *word);
    // HarfBuzz returns the glyphs of a right-to-left run from left to right, and addGlyphs() puts
    // each run to the right of the one before. So the last run of the text has to be shaped first.
    if (part.rtl) {
        std::reverse(runs_.begin(), runs_.end());
    }
    for (const Run& run : runs_) {
        shapeRun(part, run, word);
    }
}

void Shaper::splitIntoRuns(const WordPart& part, const Word& word) {
    runs_.clear();
    const uint32_t partStart = part.range.getStart();
    for (size_t i = 0; i < word.fontRuns.size(); ++i) {
        // These units count from the start of the part, but runs count from the start of the text:
        // in a part that starts at 10, units 2 to 6 become 12 to 16.
        const Range units = word.getRangeOfFontRun(i);
        splitByScript(part.text, Range(partStart + units.getStart(), partStart + units.getEnd()),
                      static_cast<uint32_t>(i));
    }
}

// For "12ab" followed by two Hebrew letters, the digits leave the script at COMMON, and 'a' makes
// it Latin without ending a run. The first Hebrew letter then closes the Latin run 0 to 4, and the
// line after the loop adds the Hebrew run 4 to 6.
void Shaper::splitByScript(const U16StringPiece& text, const Range& range, uint32_t fontRun) {
    hb_script_t script = HB_SCRIPT_COMMON;
    uint32_t start = range.getStart();
    uint32_t next = start;
    while (next < range.getEnd()) {
        const uint32_t position = next;
        uint32_t c;
        // Moves `next` past the whole character, so a run never ends inside a surrogate pair. A
        // lone surrogate is read as U+FFFD.
        U16_NEXT_OR_FFFD(text, next, range.getEnd(), c);
        const hb_script_t nextScript = scriptOf(c);
        if (nextScript == script || nextScript == HB_SCRIPT_COMMON ||
            nextScript == HB_SCRIPT_INHERITED) {
            continue;
        }
        if (script != HB_SCRIPT_COMMON) {
            runs_.push_back({Range(start, position), fontRun, script});
            start = position;
        }
        script = nextScript;
    }
    runs_.push_back({Range(start, range.getEnd()), fontRun, script});
}

void Shaper::shapeRun(const WordPart& part, const Run& run, Word* word) {
    const ScaledFont& font = scaledFont(word->fontRuns[run.fontRun].font);
    // Clearing also resets the direction, script and language, so they are set again for each run.
    hb_buffer_clear_contents(buffer_);
    // Set by hand because fillBuffer() may begin with hb_buffer_add(), which, unlike
    // hb_buffer_add_utf16(), leaves the content type unset.
    hb_buffer_set_content_type(buffer_, HB_BUFFER_CONTENT_TYPE_UNICODE);
    hb_buffer_set_direction(buffer_, part.rtl ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_set_script(buffer_, run.script);
    hb_buffer_set_language(buffer_, languageFor(run.script));
    fillBuffer(part, run, *font.font().font);
    static const char* const SHAPERS[] = {"ot", nullptr};  // saves HarfBuzz the search for one
    hb_shape_full(font.hbFont(), buffer_, features_.data(), static_cast<unsigned>(features_.size()),
                  SHAPERS);
    addGlyphs(part, run, word);
}

// Characters added by hyphenation take the cluster of a real character next to them: the first one
// of the run at its start, the last one at its end. With `end` as cluster, a hyphen after the part
// 10 to 14 would get index 4 in addGlyphs(), beyond its 4 advances.
void Shaper::fillBuffer(const WordPart& part, const Run& run, const Font& font) {
    const uint32_t start = run.range.getStart();
    const uint32_t end = run.range.getEnd();
    uint32_t lastCharacter = end;
    U16_BACK_1(part.text, start, lastCharacter);  // moves it to the start of the last character

    // 1. What hyphenation puts before the first run of the part.
    const bool isFirst = start == part.range.getStart();
    if (isFirst && part.startEdit == StartHyphenEdit::INSERT_HYPHEN) {
        hb_buffer_add(buffer_, chooseHyphen(font, HYPHEN), start);
    } else if (isFirst && part.startEdit == StartHyphenEdit::INSERT_ZWJ) {
        hb_buffer_add(buffer_, ZERO_WIDTH_JOINER, start);
    }

    // 2. The text. A hyphen may replace its last character.
    const EndHyphenEdit endEdit =
        end == part.range.getEnd() ? part.endEdit : EndHyphenEdit::NO_EDIT;
    // The hyphen takes over the cluster of the character it replaces. If that was the only one,
    // the range passed to addText() is empty.
    const bool isLastReplaced = endEdit == EndHyphenEdit::REPLACE_WITH_HYPHEN;
    addText(part.text, Range(start, isLastReplaced ? lastCharacter : end), font);

    // 3. What hyphenation puts after the last run.
    if (endEdit == EndHyphenEdit::INSERT_ZWJ_AND_HYPHEN) {
        // Goes between the text and the hyphen, so that the last letter keeps the form that joins
        // to a following letter.
        hb_buffer_add(buffer_, ZERO_WIDTH_JOINER, lastCharacter);
    }
    if (endEdit != EndHyphenEdit::NO_EDIT) {
        hb_buffer_add(buffer_, hyphenOf(font, endEdit), lastCharacter);
    }
}

void Shaper::addText(const U16StringPiece& text, const Range& range, const Font& font) {
    const uint32_t start = range.getStart();
    // The check for an empty range comes first, since `start` may then be the position of a
    // replaced character.
    const bool isMissingControl =
        !range.isEmpty() && isControl(text[start]) && !font.hasGlyph(text[start]);
    if (!isMissingControl) {
        // Passes the whole text with an offset, not just the piece. This lets HarfBuzz see the
        // neighbouring characters, which matters for joined letters, and makes the clusters count
        // from the start of the text.
        hb_buffer_add_utf16(buffer_, text.data(), static_cast<int>(text.size()), start,
                            static_cast<int>(range.getLength()));
    } else if (text[start] == '\t') {
        hb_buffer_add(buffer_, ' ', start);
    }
}

void Shaper::addGlyphs(const WordPart& part, const Run& run, Word* word) {
    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer_, &count);
    const hb_glyph_position_t* positions =
        hb_buffer_get_glyph_positions(buffer_, /*length=*/nullptr);
    const bool isSpaced = paint_.letterSpacing != 0 && allowsLetterSpacing(run.script);
    // Converts ems to pixels: 0.1 em at size 20 and scaleX 1 gives 2 pixels.
    const float letterSpacing = isSpaced ? paint_.letterSpacing * paint_.size * paint_.scaleX : 0;
    for (unsigned i = 0; i < count;) {
        // Takes the glyphs of one cluster: those from `first` up to the new `i`.
        const unsigned first = i;
        // Wide enough that summing many 32-bit advances can't overflow.
        int64_t clusterAdvance = 0;
        for (; i < count && infos[i].cluster == infos[first].cluster; ++i) {
            clusterAdvance += positions[i].x_advance;
        }
        const float spacing = clusterAdvance != 0 ? letterSpacing : 0;  // none if it is invisible
        const float start = word->advance;
        const uint32_t cluster = infos[first].cluster - part.range.getStart();
        // Half of the spacing goes on each side of the cluster, none inside it, so an accent stays
        // with its letter: 2 pixels become 1 before and 1 after.
        word->advance += spacing / 2;
        for (unsigned k = first; k < i; ++k) {
            const float advance = toPixels(positions[k].x_advance);
            // HarfBuzz offsets point up, while y grows downwards here. The skew then moves a
            // raised glyph along the slant: with skewX -0.25 and y -8, x grows by 2.
            const float y = -toPixels(positions[k].y_offset);
            const float x = word->advance + toPixels(positions[k].x_offset) + paint_.skewX * y;
            word->glyphs.push_back({static_cast<uint16_t>(infos[k].codepoint),
                                    static_cast<uint16_t>(run.fontRun), cluster, x, y, advance});
            word->advance += advance;
        }
        word->advance += spacing / 2;
        // The first unit of a cluster gets the whole advance, spacing included. If "fi" becomes
        // one ligature, the unit of 'f' has its full width and that of 'i' keeps 0.
        word->advances[cluster] += word->advance - start;
    }
}

// Fonts stay until the shaper is destroyed, so their cached advances serve later words too. When
// the vector grows, only the pointers move, and references returned earlier remain valid.
ScaledFont& Shaper::scaledFont(const FakedFont& font) {
    for (const std::unique_ptr<ScaledFont>& known : fonts_) {
        if (known->font() == font) {
            return *known;
        }
    }
    return *fonts_.emplace_back(std::make_unique<ScaledFont>(font, paint_));
}

// The first locale that includes the script wins, so the order of the list matters. If none does,
// the first locale of the list is used, and without locales no language is set.
hb_language_t Shaper::languageFor(hb_script_t script) const {
    for (const Locale& locale : locales_) {
        if (locale.includesScript(script)) {
            return locale.hbLanguage;
        }
    }
    return locales_.empty() ? HB_LANGUAGE_INVALID : locales_.front().hbLanguage;
}

// WordSource -----------------------------------------------------------------------------------

WordSource::WordSource(const MinikinPaint& paint)
    : paint_(paint),
      cache_(WordCache::getInstance()),
      lock_(cache_.mutex()),
      style_(cache_.styleOf(paint)) {}

const Word& WordSource::get(const WordPart& part) {
    const bool isSpace = part.text.size() == 1 && part.text[0] == ' ' &&
                         part.startEdit == StartHyphenEdit::NO_EDIT &&
                         part.endEdit == EndHyphenEdit::NO_EDIT;
    // Answers without building a key or searching the cache. The direction has to match, as only
    // one space is remembered at a time.
    if (isSpace && space_ && spaceRtl_ == part.rtl) {
        return *space_;
    }
    // Such a word never enters the cache: it is shaped on each request, and the next long word
    // overwrites it.
    if (part.text.size() > WordCache::MAX_WORD_LENGTH) {
        shape(part, &longWord_);
        return longWord_;
    }
    const WordKey key(style_, part);
    const Word* word = cache_.find(key, part.text);
    if (!word) {
        word = &add(part, key);
    }
    // Has to come after add(), because shape() resets space_ whenever it gives up the lock.
    if (isSpace) {
        space_ = word;
        spaceRtl_ = part.rtl;
    }
    return *word;
}

// The entry is not in the cache until insert(), so it can be written while the lock is released.
// Another thread may add the same word in that time. As insert() gets the address of freeEntry_,
// the pointer may be null afterwards, hence the check on the next call.
const Word& WordSource::add(const WordPart& part, const WordKey& key) {
    if (!freeEntry_) {
        freeEntry_ = std::make_unique<WordCache::Entry>();
    }
    freeEntry_->text.assign(part.text.chars(), part.text.size());
    shape(part, &freeEntry_->word);
    return cache_.insert(key, &freeEntry_);
}

// Expects the lock to be held and holds it again on return. In between, other threads can use the
// cache, so `word` must not be an entry that is already in it. Making the shaper also happens
// without the lock.
void WordSource::shape(const WordPart& part, Word* word) {
    lock_.unlock();
    if (!shaper_) {
        shaper_.emplace(paint_);
    }
    shaper_->shape(part, word);
    lock_.lock();
    space_ = nullptr;  // without the lock, another thread may have replaced it
}

}  // namespace minikin
