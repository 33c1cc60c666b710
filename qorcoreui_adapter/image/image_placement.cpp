// The functions of image_decoder.h that choose the part and the size of a picture.
#include <algorithm>

#include "base/numbers.h"
#include "qorcoreui_adapter/image/image_decoder.h"

namespace KIVO::QOR {

namespace {

/// Modes of ScaleModeCalculater, which belongs to a library above this one. The modes 0 to 2 and
/// SCALE_CENTER_INSIDE fit the whole picture into the target.
enum ScaleMode : int32_t { SCALE_FULL = 3, SCALE_CENTER = 4, SCALE_CENTER_INSIDE = 5 };
// CalcOutImageOpt compares these values for equality and not as flags, so a clip type of 0 or 3
// leads to CalculateGravity.
enum ClipType : int32_t { CLIP_HORIZONTAL = 1, CLIP_VERTICAL = 2 };

SizeT<int> MinSize(const SizeT<int>& a, const SizeT<int>& b) {
    return {std::min(a.width, b.width), std::min(a.height, b.height)};
}

/// Returns where the kept part begins, on one axis, if `croppedPixels` are cut off.
int Offset(int croppedPixels, bool keepsMiddle, bool keepsEnd) {
    // The middle takes precedence over the end. If 5 pixels are cut off, 2 of them lie before the
    // kept part and 3 after it. The number is never negative, because the callers limit `out` to
    // the size of the source first.
    if (keepsMiddle) {
        return croppedPixels / 2;
    }
    return keepsEnd ? croppedPixels : 0;
}

}  // namespace

// Keeps the whole source and its proportions, apart from rounding, and never enlarges it. `out`
// must not be the same object as `target` or `source`, which are still read after `out` has been
// written.
void CalculateScaleToFit(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                         SizeT<int>& out) {
    CalculateScaleToFull(target, source, clip, out);
    const float widthRatio = static_cast<float>(target.width) / static_cast<float>(source.width);
    const float heightRatio = static_cast<float>(target.height) / static_cast<float>(source.height);
    // Now neither side is longer than that of the target. To keep the proportions, shorten the side
    // that has shrunk less.
    if (heightRatio > widthRatio && widthRatio < 1) {
        // A source of 300 x 200 and a target of 100 x 100 give the ratios 0.33 and 0.5. The width
        // stays 100, and the height becomes 66, since the fraction is dropped.
        out.height = TruncToInt(widthRatio * static_cast<float>(source.height));
    } else if (heightRatio <= widthRatio && heightRatio < 1) {
        out.width = TruncToInt(heightRatio * static_cast<float>(source.width));
    }
}

// Limits each side on its own, so the proportions can change: a source of 200 x 50 becomes 100 x
// 50 in a target of 100 x 100.
void CalculateScaleToFull(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                          SizeT<int>& out) {
    clip = RectT<int>(0, 0, source.width, source.height);
    out = MinSize(source, target);
}

void CalculateScaleToCenter(const SizeT<int>& target, const SizeT<int>& source, RectT<int>& clip,
                            SizeT<int>& out) {
    CalculateGravity(ImageGravity::CENTER, target, source, clip, out);
}

// Limits only the width; `out` keeps the full height of the source even if the target is lower.
// With a source 300 wide and a target 100 wide, the clip begins at 100 for CENTER, at 200 for
// RIGHT and at 0 for any other gravity.
void CalculateHorizontalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                             RectT<int>& clip, SizeT<int>& out) {
    out = SizeT<int>{std::min(target.width, source.width), source.height};
    const int x = Offset(source.width - out.width, gravity == ImageGravity::CENTER,
                         gravity == ImageGravity::RIGHT);
    clip = RectT<int>(x, 0, out.width, out.height);
}

// The same for the other axis: only the height is limited, and any gravity but CENTER and BOTTOM
// keeps the top.
void CalculateVerticalClip(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                           RectT<int>& clip, SizeT<int>& out) {
    out = SizeT<int>{source.width, std::min(target.height, source.height)};
    const int y = Offset(source.height - out.height, gravity == ImageGravity::CENTER,
                         gravity == ImageGravity::BOTTOM);
    clip = RectT<int>(0, y, out.width, out.height);
}

void CalculateGravity(int32_t gravity, const SizeT<int>& target, const SizeT<int>& source,
                      RectT<int>& clip, SizeT<int>& out) {
    out = MinSize(target, source);
    // One bit in common with CENTER is enough to centre both axes, whatever edges the gravity
    // names besides. A source of 300 x 200 in a target of 100 x 100 then gets a clip at (100, 50).
    const bool keepsMiddle = (gravity & ImageGravity::CENTER) != 0;
    const int x = Offset(source.width - out.width, keepsMiddle,
                         (gravity & ImageGravity::HORIZONTAL_MASK) == ImageGravity::RIGHT);
    const int y = Offset(source.height - out.height, keepsMiddle,
                         (gravity & ImageGravity::VERTICAL_MASK) == ImageGravity::BOTTOM);
    clip = RectT<int>(x, y, out.width, out.height);
}

void CalcOutImageOpt(const DecodeInfo& info, RectT<int>& clip, SizeT<int>& out) {
    const SizeT<int>& target = info.targetSize;
    const SizeT<int>& source = info.sourceSize;
    // A given part overrides all modes. Here `out` is the target as it is, not limited to the size
    // of the part.
    if (!info.part.IsEmpty()) {
        clip = info.part;
        out = target;
    } else if (info.scaleMode == SCALE_FULL) {
        CalculateScaleToFull(target, source, clip, out);
    } else if (info.scaleMode == SCALE_CENTER) {
        CalculateScaleToCenter(target, source, clip, out);
    } else if (info.scaleMode >= 0 && info.scaleMode <= SCALE_CENTER_INSIDE) {
        CalculateScaleToFit(target, source, clip, out);
    } else if (info.clipType == CLIP_VERTICAL) {
        CalculateVerticalClip(info.gravity, target, source, clip, out);
    } else if (info.clipType == CLIP_HORIZONTAL) {
        CalculateHorizontalClip(info.gravity, target, source, clip, out);
    } else {
        CalculateGravity(info.gravity, target, source, clip, out);
    }
}

}  // namespace KIVO::QOR
