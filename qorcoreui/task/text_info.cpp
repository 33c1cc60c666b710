/*
 * Stores lines and paints in two separate vectors that are filled independently, so a valid line
 * index need not be a valid paint index.
 */
#include "qorcoreui/task/text_info.h"

#include "base/logger.h"

namespace KIVO::QOR {

void TextInfo::Clear() {
    lines_.clear();
    paints_.clear();
}

void TextInfo::ReplaceLine(int index, const TextLine& line) {
    if (index >= 0 && static_cast<size_t>(index) < lines_.size()) {
        lines_[index] = line;
    }
}

TextLine TextInfo::GetLine(size_t index) const {
    if (index >= lines_.size()) {
        // Index 0 also ends up here while there are no lines.
        LogError("Index %d out-of-bounds for size %d", static_cast<int>(index),
                 static_cast<int>(lines_.size()));
        return TextLine();
    }
    // The copy shares its decoration with the stored line.
    return lines_[index];
}

QORPaint TextInfo::GetPaint(size_t index) const {
    if (index >= paints_.size()) {
        LogError("Index out-of-bounds.");
        return QORPaint();
    }
    return paints_[index];
}

}  // namespace KIVO::QOR
