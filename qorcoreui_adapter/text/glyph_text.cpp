#include "qorcoreui_adapter/text/glyph_text.h"

#include <algorithm>
#include <cstring>

#include "base/text_utils.h"
#include "include/core/SkTextBlob.h"

namespace KIVO::QOR {
namespace {

/// The key of the annotations that tell a PDF page which letters the glyphs of a text blob stand
/// for. Their value is the id of the blob, and then for each glyph its letters and a zero.
constexpr char KEY[] = "qor.glyph-text";

/// Converts to UTF-8. Turns tabs into spaces, and leaves out the other control characters and
/// U+FFFE and U+FFFF, which nobody wants to copy.
std::string ToLetters(std::u16string units) {
    std::replace(units.begin(), units.end(), u'\t', u' ');
    std::erase_if(units, [](char16_t unit) { return unit < u' ' || unit >= 0xFFFE; });
    return TextUtils::U16ToString(units, /*errorText=*/"\uFFFD");
}

}  // namespace

GlyphText::GlyphText(SkCanvas* canvas, const minikin::Layout& layout, std::u16string_view text) {
    // The canvas of a PDF page has no pixels. One that has pixels does not need the letters.
    if (canvas == nullptr || canvas->imageInfo().colorType() != kUnknown_SkColorType) {
        return;
    }
    canvas_ = canvas;
    // A cluster is a group of letters that are drawn together, by one glyph or several. It ends
    // where the next cluster starts.
    std::vector<bool> startsCluster(text.size());
    for (size_t i = 0; i < layout.nGlyphs(); ++i) {
        startsCluster[layout.getCluster(i)] = true;
    }
    letters_.resize(layout.nGlyphs());
    for (size_t i = 0; i < layout.nGlyphs(); ++i) {
        const size_t start = layout.getCluster(i);
        if (i > 0 && start == layout.getCluster(i - 1)) {
            continue;  // the first glyph of a cluster gets all its letters
        }
        size_t end = start + 1;
        while (end < text.size() && !startsCluster[end]) {
            ++end;
        }
        letters_[i] = ToLetters(std::u16string(text.substr(start, end - start)));
    }
}

void GlyphText::Annotate(const SkTextBlob& blob, size_t start, size_t end) const {
    if (canvas_ == nullptr) {
        return;
    }
    const uint32_t id = blob.uniqueID();
    std::string value(reinterpret_cast<const char*>(&id), sizeof(id));
    for (size_t i = start; i < end; ++i) {
        value += letters_[i];
        value += '\0';
    }
    canvas_->drawAnnotation(SkRect::MakeEmpty(), KEY,
                            SkData::MakeWithCopy(value.data(), value.size()));
}

std::optional<GlyphText::Note> GlyphText::Read(const char* key, const SkData* value) {
    if (std::strcmp(key, KEY) != 0) {
        return std::nullopt;
    }
    Note note;
    const auto* bytes = static_cast<const char*>(value->data());
    std::memcpy(&note.blobId, bytes, sizeof(note.blobId));
    // Each text ends with its zero, and the next one starts after that.
    for (size_t at = sizeof(note.blobId); at < value->size();) {
        at += note.letters.emplace_back(bytes + at).size() + 1;
    }
    return note;
}

}  // namespace KIVO::QOR
