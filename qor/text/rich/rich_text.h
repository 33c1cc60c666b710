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
/// A rich text does not own its styles. Copies share them. A style that is destroyed no longer
/// applies. A function that gets a range outside the text logs an error and changes nothing. Only
/// one thread at a time may use a rich text.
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
    /// Returns one wide character for each UTF-16 unit.
    std::wstring GetTotalText() const { return {text_.begin(), text_.end()}; }

    /// Returns whether [start, end) is a range of a text of this length. Logs an error if not.
    static bool CheckRange(uint32_t totalLength, uint32_t start, uint32_t end);

    // Editing. -----------------------------------------------------------------------------------

    // If the source is a rich text, its styles are applied here too. The source may be this text
    // itself.

    /// Replaces [start, end) by [sourceStart, sourceEnd) of the source. A style that covered
    /// exactly the replaced characters covers the new ones. Other styles inside the replaced part
    /// are removed.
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
    /// Appends the text and applies the style to it.
    void Append(std::u16string_view source, RichStyle* style);

    void Delete(uint32_t start, uint32_t end) { Replace(start, end, u""); }
    /// Despite its name, cuts this text down to [start, end).
    void SubRichText(uint32_t start, uint32_t end);
    /// Removes the text and all styles.
    void DeleteAll();

    // Setting and removing styles. ---------------------------------------------------------------

    /// Applies the style to [start, end), or to the whole paragraphs there if it is a paragraph
    /// style. If it is applied already, it gets the new range and flag, and keeps its place in the
    /// order. `flag`, a RangedRichStyle::Flag, says whether text that is inserted at the start or
    /// the end of the range gets the style too. Returns false if the style is null or the range
    /// lies outside the text.
    bool SetRichStyle(RichStyle* style, uint32_t start, uint32_t end,
                      uint8_t flag = RangedRichStyle::INCLUDE_NONE);
    void RemoveRichStyle(const RichStyle* style);
    void RemoveRichStyleByTypeID(RichStyle::TypeID type);
    /// Removes the styles that have all these bits: 0 removes every style.
    void RemoveRichStyleByCapability(uint32_t capability);
    /// Removes all styles, but not the text.
    void DeleteRichStyles();

    // Lookups. -----------------------------------------------------------------------------------

    // Functions with a parameter `out` append to that list.

    /// Returns all styles in the order in which they were applied. Some may be destroyed already:
    /// their `style` is null.
    const std::vector<RangedRichStyle>& GetRangedRichStyles() const { return styles_; }
    /// Returns null if the style is not applied here.
    const RangedRichStyle* GetRangedRichStyle(const RichStyle* style) const;
    /// Finds the styles whose ranges overlap [start, end), in the order in which they were applied.
    /// If one of the two ranges is empty, it is enough that they meet at an edge.
    void GetRangedRichStylesByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                     RangedStyles& out) const;
    void GetRangedRichStylesByCapability(uint32_t start, uint32_t end, uint32_t capability,
                                         RangedStyles& out) const;

    /// Finds the offsets between `start` and `end` at which such a style begins or ends, in
    /// ascending order. The last offset is always `end`, with one exception: the search by type
    /// finds nothing if no style of the type was applied since the last DeleteRichStyles.
    /// GetTextList relies on that.
    void FindAllTransitionPointsByTypeID(uint32_t start, uint32_t end, RichStyle::TypeID type,
                                         std::vector<uint32_t>& out) const;
    void FindAllTransitionPointsByCapability(uint32_t start, uint32_t end, uint32_t capability,
                                             std::vector<uint32_t>& out) const;
    /// Returns the first of these offsets, or `end` if there is none.
    uint32_t FindNextTransitionPointByTypeID(uint32_t start, uint32_t end,
                                             RichStyle::TypeID type) const;
    uint32_t FindNextTransitionPointByCapability(uint32_t start, uint32_t end,
                                                 uint32_t capability) const;

    // Segments. ----------------------------------------------------------------------------------

    // The text is cut into segments wherever a TextFormRichStyle begins or ends. Each list has one
    // entry for each segment, in text order. The paint and the text form are those of the style
    // that was applied last, or default ones for a segment without such a style. The lists are
    // empty if no such style was applied since the last DeleteRichStyles.

    std::vector<std::wstring> GetTextList() const;
    std::vector<QORPaint> GetPaintList() const;
    std::vector<TextForm> GetStyleList() const;
    /// Returns the indent of the first line, or that of all others if `first` is false. It comes
    /// from the IndentRichStyle that was applied last, and is 0 if that has no such indent.
    uint32_t GetLeadingMargin(bool first) const;

private:
    struct Segment;

    /// Replaces the text and adapts the ranges of the styles. Returns false if there is nothing to
    /// do, or a range is invalid.
    bool ReplaceText(uint32_t start, uint32_t end, std::u16string_view source, uint32_t sourceStart,
                     uint32_t sourceEnd);
    /// Extends the range to whole paragraphs. If it begins with the line break behind the text of a
    /// paragraph, leaves out that paragraph: callers may rely on it.
    void SnapToParagraphs(uint32_t& start, uint32_t& end) const;
    /// Removes the styles for which `predicate` is true, and all that were destroyed.
    template <typename Predicate>
    void RemoveIf(Predicate predicate);

    // `key` is the type of the styles, or a capability that they must have.

    /// Calls `visit(range)` for each matching style that still exists, in the order in which they
    /// were applied.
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
    /// The types of all styles that were applied since the last DeleteRichStyles.
    std::set<RichStyle::TypeID> knownTypes_;
    SelfReference<RichText> self_{this};
};

}  // namespace KIVO::QOR
