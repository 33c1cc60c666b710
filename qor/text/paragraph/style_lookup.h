#pragma once

#include <cstdint>

#include "qor/text/rich/rich_style_capabilities.h"
#include "qor/text/rich/rich_text.h"

/// How the layout and its renderer read styles. A null text has none. `cast` is one of
/// RichStyleUtils; styles that it refuses are skipped.
namespace KIVO::QOR::StyleLookup {

inline RichText::RangedStyles Find(const RichText* text, uint32_t start, uint32_t end,
                                   uint32_t capability) {
    RichText::RangedStyles styles;
    if (text != nullptr) {
        text->GetRangedRichStylesByCapability(start, end, capability, styles);
    }
    return styles;
}

inline RichText::RangedStyles Find(const RichText* text, uint32_t start, uint32_t end,
                                   RichStyle::TypeID type) {
    RichText::RangedStyles styles;
    if (text != nullptr) {
        text->GetRangedRichStylesByTypeID(start, end, type, styles);
    }
    return styles;
}

/// Calls `visit(style, range)` for the styles of a type or capability that touch the range, in
/// their order.
template <typename Key, typename Interface, typename Visit>
void ForEach(const RichText* text, uint32_t start, uint32_t end, Key key,
             Interface* (*cast)(RichStyle*), Visit visit) {
    for (const auto& range : Find(text, start, end, key)) {
        if (const Interface* style = cast(range->style.Get())) {
            visit(*style, *range);
        }
    }
}

/// The same without those that cover no character yet.
template <typename Key, typename Interface, typename Visit>
void ForEachCovering(const RichText* text, uint32_t start, uint32_t end, Key key,
                     Interface* (*cast)(RichStyle*), Visit visit) {
    ForEach(text, start, end, key, cast, [&](const Interface& style, const RangedRichStyle& range) {
        if (range.start < range.end) {
            visit(style, range);
        }
    });
}

/// The style that wins; null when there is none.
template <typename Interface>
const Interface* FindLast(const RichText* text, uint32_t start, uint32_t end, uint32_t capability,
                          Interface* (*cast)(RichStyle*)) {
    const RichText::RangedStyles styles = Find(text, start, end, capability);
    return styles.empty() ? nullptr : cast(styles.back()->style.Get());
}

/// What takes the place of the range; null when it is text.
inline const ReplaceMentCapability* FindReplacement(const RichText* text, uint32_t start,
                                                    uint32_t end) {
    const RichText::RangedStyles styles = Find(text, start, end, RichStyle::REPLACEMENT);
    if (styles.empty() || styles.back()->start == styles.back()->end) {
        return nullptr;
    }
    return RichStyleUtils::CastToReplaceMent(styles.back()->style.Get());
}

inline void UpdatePaint(const RichText* text, uint32_t start, uint32_t end, uint32_t capability,
                        QORPaint& paint) {
    ForEachCovering(text, start, end, capability, &RichStyleUtils::CastToUpdatePaint,
                    [&](const auto& style, const auto&) { style.UpdatePaint(paint); });
}

}  // namespace KIVO::QOR::StyleLookup
