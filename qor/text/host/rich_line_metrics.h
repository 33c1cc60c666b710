#pragma once

#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

class TextForm;

/// Computes the height and the baseline of a line of rich text, whose pieces can have different
/// text forms. Call AddPiece for each piece of the line before anything else.
///
/// The normal text decides the height and the baseline. In a line without normal text, the
/// superscripts decide, and in a line of subscripts alone, the subscripts. Superscripts are raised
/// by half their ascent, subscripts lowered by half of theirs, and the line grows to make room for
/// them. If all pieces are superscripts, or all are subscripts, none is moved.
class RichLineMetrics {
public:
    void AddPiece(const TextForm& form, const QORPaint::FontMetrics& font);

    /// Does not include the spacing to the next line.
    float GetHeight() const { return GetPlainHeight() + GetRoomAbove() + GetRoomBelow(); }
    /// Distance from the top of the line.
    float GetBaseline() const;
    /// Negative.
    float GetAscent() const { return -(GetDecidingExtent().ascent + GetRoomAbove()); }
    float GetDescent() const { return GetDecidingExtent().descent + GetRoomBelow(); }
    /// Returns how far a piece is moved down from the baseline; negative if it is raised.
    float GetShift(const TextForm& form, const QORPaint::FontMetrics& font) const;

private:
    // Each piece counts to an Extent and to a ShiftGroup. These differ for a piece that is both
    // superscript and subscript: it has the metrics of a superscript, but is not shifted.

    /// Font metrics of the normal text, the superscripts or the subscripts. All values are
    /// positive. The baseline is measured from the top.
    struct Extent {
        float height = 0;
        float baseline = 0;
        float ascent = 0;
        float descent = 0;
    };
    /// The largest values of all pieces that are shifted in the same way.
    struct ShiftGroup {
        bool isUsed = false;
        float height = 0;
        float shift = 0;          // half the ascent
        float shiftedHeight = 0;  // height plus shift
    };

    /// Returns the metrics of the normal text or, if there is none, of the superscripts or the
    /// subscripts.
    const Extent& GetDecidingExtent() const;
    // Pieces of one kind are shifted only if the line also has others.
    bool AreSuperscriptsRaised() const { return unshifted_.isUsed || lowered_.isUsed; }
    bool AreSubscriptsLowered() const { return unshifted_.isUsed || raised_.isUsed; }
    /// Returns the height of the line without the room for shifted pieces.
    float GetPlainHeight() const;
    /// Returns by how much the line grows to make room for raised pieces.
    float GetRoomAbove() const;
    /// Returns by how much the line grows to make room for lowered pieces. Unlike raised ones,
    /// these get it even if the line is high enough already: hosts rely on that.
    float GetRoomBelow() const;

    float formHeight_ = 0;  // the largest line height that a text form sets
    Extent normal_;
    Extent superscript_;
    Extent subscript_;
    ShiftGroup unshifted_;
    ShiftGroup raised_;
    ShiftGroup lowered_;
};

}  // namespace KIVO::QOR
