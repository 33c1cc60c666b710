#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/shared_data_pointer.h"
#include "qor/text/rich/ranged_rich_style.h"
#include "qor/text/rich/rich_style.h"

namespace KIVO::QOR {

class QORPaint;
class TextForm;

/// A UTF-16 text and styles over ranges of it. Every edit moves, grows, clips or drops the ranges,
/// so that styles stay on their characters. Offsets count UTF-16 units; ends are exclusive.
///
/// The styles are not owned, and copies share them. One that is destroyed applies nothing from then
/// on, and no lookup returns it. An operation with a bad range logs and changes nothing. Used by
/// one thread at a time.
class RichText {
public:
    /// Valid until the text or its styles change.
    using RangedStyles = std::vector<const RangedRichStyle*>;

    RichText() = default;
    explicit RichText(std::u16string text) : text_(std::move(text)) {}
    RichText(const RichText& other) { *this = other; }
    RichText& operator=(const RichText& other);
    virtual ~RichText() = default;

    const SelfReference<RichText>& GetSelfReference() const { return self_; }

    uint32_t Length() const { return static_cast<uint32_t>(text_.size()); }
    const std::u16string& GetText() const { return text_; }
    /// One wide character for each unit.
    std::wstring GetTotalText() const { return {text_.begin(), text_.end()}; }

    /// Whether [start, end) is a range of a text of that length; logs why not.
    static bool CheckRange(uint32_t totalLength, uint32_t start, uint32_t end);

    // Editing. A rich source brings its styles along, and may be this text itself. ---------------

    /// Puts [sourceStart, sourceEnd) of the source in place of [start, end). Ranges inside the
    /// replaced span are dropped; one that matches it exactly covers the new text.
    void Replace(uint32_t start, uint32_t end, std::u16string_view source, uint32_t sourceStart,
                 uint32_t sourceEnd);
    void Replace(uint32_t start, uint32_t end, const RichText& source, uint32_t sourceStart,
                 uint32_t sourceEnd);
    void Replace(uint32_t start, uint32_t end, std::u16string_view source);
    void Replace(uint32_t start, uint32_t end, const RichText& source);

    void Insert(uint32_t at, std::u16string_view source, uint32_t sourceStart, uint32_t sourceEnd);
    void Insert(uint32_t at, const RichText& source, uint32_t sourceStart, uint32_t sourceEnd);
    void Insert(uint32_t at, std::u16string_view source) { Replace(at, at, source); }
    void Insert(uint32_t at, const RichText& source) { Replace(at, at, source); }

    void Append(std::u16string_view source, uint32_t sourceStart, uint32_t sourceEnd);
    void Append(const RichText& source, uint32_t sourceStart, uint32_t sourceEnd);
    void Append(std::u16string_view source) { Insert(Length(), source); }
    void Append(const RichText& source) { Insert(Length(), source); }
    /// Appends the text and sets the style over it.
    void Append(std::u16string_view source, RichStyle* style);

    void Delete(uint32_t start, uint32_t end) { Replace(start, end, u""); }
    /// Despite its name, cuts this text down to [start, end).
    void SubRichText(uint32_t start, uint32_t end);
    /// Text and styles.
    void DeleteAll();

    // Setting and removing styles. ---------------------------------------------------------------

    /// Applies the style, or gives one that is applied already a new range and flag: it keeps its
    /// place in the order. A paragraph style grows to whole paragraphs. `flag` is a
    /// RangedRichStyle::Flag. False for a bad range or no style.
    bool SetRichStyle(RichStyle* style, uint32_t start, uint32_t end,
                      uint8_t flag = RangedRichStyle::INCLUDE_NONE);
    void RemoveRichStyle(const RichStyle* style);
    void RemoveRichStyleByTypeID(RichStyle::TypeID type);
    /// Removes the styles that have all these bits: 0 removes every style.
    void RemoveRichStyleByCapability(uint32_t capability);
    /// The text stays.
    void DeleteRichStyles();

    // Lookups. They append to the list that they are given. --------------------------------------

    /// All of them, in the order in which they were applied. Some may be gone.
    const std::vector<RangedRichStyle>& GetRangedRichStyles() const { return styles_; }
    /// Null for a style that is not applied here.
    const RangedRichStyle* GetRangedRichStyle(const RichStyle* style) const;
    /// The styles that touch [start, end], in the order in which they were applied. Meeting at an
    /// edge counts only when the query or the range is empty.
    void GetRangedRichStylesByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                     RangedStyles& out) const;
    void GetRangedRichStylesByCapability(uint32_t start, uint32_t end, uint32_t capability,
                                         RangedStyles& out) const;

    /// The offsets in (start, end) at which such a style begins or ends, ascending, and then `end`.
    /// By type there are none at all, not even `end`, when no style of the type was applied since
    /// the last DeleteRichStyles.
    void FindAllTransitionPointsByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                         std::vector<uint32_t>& out) const;
    void FindAllTransitionPointsByCapability(uint32_t start, uint32_t end, uint32_t capability,
                                             std::vector<uint32_t>& out) const;
    /// The first of these, or `end`.
    uint32_t FindNextTransitionPointByTypeID(uint32_t start, uint32_t end,
                                             RichStyle::TypeID type) const;
    uint32_t FindNextTransitionPointByCapability(uint32_t start, uint32_t end,
                                                 uint32_t capability) const;

    // The text as segments, cut wherever a text form begins or ends. -----------------------------
    // The three lists have one entry for each segment, in text order: the form that was set last
    // over it, else a default paint and form. They are empty for a text that never had a form.

    std::vector<std::wstring> GetTextList() const;
    std::vector<QORPaint> GetPaintList() const;
    std::vector<TextForm> GetStyleList() const;
    /// What the last indent style of the text gives the first line, or the others.
    uint32_t GetLeadingMargin(bool first) const;

private:
    struct Segment;

    bool ReplaceText(uint32_t start, uint32_t end, std::u16string_view source, uint32_t sourceStart,
                     uint32_t sourceEnd);
    void SnapToParagraphs(uint32_t& start, uint32_t& end) const;
    /// Also drops the styles that are gone.
    template <typename Predicate>
    void RemoveIf(Predicate predicate);

    /// Calls `visit(range)` for the living styles of a type or capability, in order.
    template <typename Key, typename Visit>
    void ForEach(Key key, Visit visit) const;
    template <typename Key>
    void CollectStyles(uint32_t start, uint32_t end, Key key, RangedStyles& out) const;
    template <typename Key>
    void CollectTransitions(uint32_t start, uint32_t end, Key key,
                            std::vector<uint32_t>& out) const;
    template <typename Key>
    uint32_t FindNextTransition(uint32_t start, uint32_t end, Key key) const;
    std::vector<Segment> GetSegments() const;

    std::u16string text_;
    std::vector<RangedRichStyle> styles_;
    std::set<RichStyle::TypeID>
        knownTypes_;  // all that were applied since the last DeleteRichStyles
    SelfReference<RichText> self_{this};
};

}  // namespace KIVO::QOR
