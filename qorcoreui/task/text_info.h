#pragma once

#include <memory>
#include <string>
#include <vector>

#include "qorcoreui_adapter/paint/qor_paint.h"
#include "qorcoreui_adapter/text/decoration.h"

namespace KIVO::QOR {

/// A line of text, or a run of a line, with its place.
struct TextLine {
    std::wstring text;
    float x = 0;
    float y = 0;    // the baseline
    float top = 0;  // the upper edge
    float width = 0;
    float leftOverflow = 0;                  // how much is cut off at the view's left edge
    float rightOverflow = 0;                 // how much is cut off at the view's right edge
    std::shared_ptr<Decoration> decoration;  // may be null
};

/// The lines of a text that is laid out. A rich text has runs instead of lines, each with its own
/// paint.
class TextInfo {
public:
    /// Removes the lines and paints, but keeps the rich text flag.
    void Clear();

    void AddLine(const TextLine& line) { lines_.push_back(line); }
    /// Does nothing if there is no such line.
    void ReplaceLine(int index, const TextLine& line);
    size_t GetLineCount() const { return lines_.size(); }
    /// If there is no such line, logs an error and returns an empty one.
    TextLine GetLine(size_t index) const;
    const std::vector<TextLine>& GetLines() const { return lines_; }

    void SetAsRichText(bool rich) { rich_ = rich; }
    bool IsRichText() const { return rich_; }
    void AddPaintForRichText(const QORPaint& paint) { paints_.push_back(paint); }
    /// If there is no such paint, logs an error and returns a default one.
    QORPaint GetPaint(size_t index) const;

private:
    bool rich_ = false;
    std::vector<TextLine> lines_;
    std::vector<QORPaint> paints_;
};

}  // namespace KIVO::QOR
