#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class TextForm;

/// The heights of a line that is made of pieces in several text forms. Normal text decides them;
/// superscripts stand half their ascent higher, subscripts as much lower, and the line grows to
/// make room. A line of one kind alone is not shifted.
class RichLineMetrics {
public:
    void AddPiece(const TextForm& form, const QORPaint::FontMetrics& font);

    /// Without the spacing to the next line.
    float GetHeight() const { return GetPlainHeight() + GetRoomAbove() + GetRoomBelow(); }
    /// From the top of the line.
    float GetBaseline() const;
    /// Negative.
    float GetAscent() const { return -(GetLeadingKind().ascent + GetRoomAbove()); }
    float GetDescent() const { return GetLeadingKind().descent + GetRoomBelow(); }
    /// How far below the baseline a piece stands, once all were added.
    float GetShift(const TextForm& form, const QORPaint::FontMetrics& font) const;

private:
    /// What the pieces of one kind ask for. All distances are positive.
    struct Extent {
        float height = 0;
        float baseline = 0;
        float ascent = 0;
        float descent = 0;
    };
    /// What the pieces of one kind need when they are shifted.
    struct Room {
        bool isUsed = false;
        float height = 0;
        float shift = 0;
        float shiftedHeight = 0;
    };

    const Extent& GetLeadingKind() const;
    float GetPlainHeight() const;
    float GetRoomAbove() const;
    float GetRoomBelow() const;

    float formHeight_ = 0;
    // A piece that is both scripts at once counts as a superscript here,
    Extent normal_;
    Extent superscript_;
    Extent subscript_;
    // and as normal text here.
    Room level_;
    Room raised_;
    Room lowered_;
};

}  // namespace KIVO::QOR
