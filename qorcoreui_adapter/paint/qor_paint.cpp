/*
 * Holds the state of a paint that is cheap to copy, and compares paints for text layout. The
 * effect setters keep the parameters for the getters and also build the Skia object in skPaint_
 * that drawing uses, so both have to change together. Dashes and rounded corners share the single
 * path effect of skPaint_, so the later call wins. Fonts and other large values sit behind
 * pointers to const data, which setters replace rather than modify.
 */
#include "qorcoreui_adapter/paint/qor_paint.h"

#include <algorithm>

#include "base/numbers.h"
#include "include/core/SkColorFilter.h"
#include "include/core/SkPathEffect.h"
#include "include/effects/SkCornerPathEffect.h"
#include "include/effects/SkDashPathEffect.h"

namespace KIVO::QOR {

namespace {

/// Returns a shared pointer without a reference count, for an object that is never destroyed. Such
/// a pointer is cheaper to copy, above all when several threads do so.
template <typename T>
std::shared_ptr<const T> WithoutOwner(const T* object) {
    // This aliasing constructor pairs an empty owner with a raw pointer, so copies touch no atomic
    // counter. Nothing keeps the object alive, so it must outlive every paint.
    return std::shared_ptr<const T>(std::shared_ptr<const T>(), object);
}

}  // namespace

// The assignment, unlike the copy constructor, also carries over lostInCopies_, so the shadow and
// dash parameters return to their defaults too.
void QORPaint::Reset() {
    *this = QORPaint();
    skPaint_.setAntiAlias(false);  // unlike in a new paint
}

std::shared_ptr<const Font> QORPaint::GetDefaultFont() {
    return WithoutOwner(&Font::ResolveDefault(/*font=*/nullptr));
}

std::shared_ptr<const QORPaint::Shared> QORPaint::GetDefaults() {
    // Never deleted, because WithoutOwner hands out pointers that do not keep it alive.
    static const auto* const defaults = new Shared;
    return WithoutOwner(defaults);
}

template <typename T>
void QORPaint::ReplaceShared(T Shared::*field, const T& value) {
    // Setting an equal value keeps the sharing and avoids copying the whole struct.
    if ((*shared_).*field == value) {
        return;
    }
    auto changed = std::make_shared<Shared>(*shared_);
    (*changed).*field = value;
    shared_ = std::move(changed);
}

void QORPaint::SetQORPaintColorFilter(const float* matrix) {
    hasColorMatrix_ = matrix != nullptr;
    if (matrix == nullptr) {
        return;  // the colour filter stays: hosts rely on this
    }
    std::array<float, COLOR_MATRIX_SIZE> values;
    std::copy_n(matrix, COLOR_MATRIX_SIZE, values.begin());
    // Stored before the scaling below, so that GetColorMatrix returns the translations in the
    // host's range of 0 to 255.
    ReplaceShared(&Shared::colorMatrix, values);

    // In Skia's matrix the last column ranges from 0 to 1.
    for (int translation = 4; translation < COLOR_MATRIX_SIZE; translation += 5) {
        // Runs for the indices 4, 9, 14 and 19; a translation of 51 becomes 0.2.
        values[translation] /= 255;
    }
    skPaint_.setColorFilter(SkColorFilters::Matrix(values.data()));
}

void QORPaint::SetDashPathEffectIntervals(const float* intervals, int count) {
    lostInCopies_.hasDash =
        intervals != nullptr && count >= 2 && count <= MAX_DASH_INTERVALS && count % 2 == 0;
    if (!lostInCopies_.hasDash) {
        return;  // the path effect stays: hosts rely on this
    }
    // Entries from `count` on keep their earlier values, so only the first dashIntervalCount_
    // entries are meaningful.
    std::copy_n(intervals, count, lostInCopies_.dashIntervals.begin());
    dashIntervalCount_ = count;
    ApplyDash();
}

void QORPaint::SetDashPathEffectPhase(float phase) {
    dashPhase_ = phase;
    // In a copy-constructed paint the intervals are all zero although the path effect still draws
    // dashes. Without this check, ApplyDash would replace that effect with one made from zeros.
    if (lostInCopies_.hasDash) {
        ApplyDash();
    }
}

void QORPaint::ApplyDash() {
    skPaint_.setPathEffect(
        SkDashPathEffect::Make(lostInCopies_.dashIntervals.data(), dashIntervalCount_, dashPhase_));
}

void QORPaint::SetCornerPathEffectRadius(float radius) {
    cornerRadius_ = radius;
    // A radius of 0 leaves the path effect as it is.
    if (radius > EPSILON) {
        skPaint_.setPathEffect(SkCornerPathEffect::Make(radius));
    } else if (radius < -EPSILON) {
        skPaint_.setPathEffect(nullptr);
    }
}

// The copy constructor drops the first of these values and keeps the second, so a copy still draws
// the shadow.
void QORPaint::SetBlurDrawLooper(const QORBlurDrawLooper& looper) {
    lostInCopies_.blur = looper;  // for GetBlurDrawLooper
    shadow_ = looper;             // for drawing
}

void QORPaint::SetFont(const Font* font) {
    // The paint takes its own copy, so later changes to the caller's font do not reach it. Copies
    // of the paint share that font.
    font_ = font != nullptr ? std::make_shared<const Font>(*font) : GetDefaultFont();
}

void QORPaint::SetGradientShaderColors(const std::vector<int64_t>& colors) {
    ReplaceShared(&Shared::gradientShaderColors, colors);
}

void QORPaint::SetFontFeatureSettings(const std::string& settings) {
    ReplaceShared(&Shared::fontFeatureSettings, settings);
}

bool QORPaint::IsSameParagraphStyle(const QORPaint& other) const {
    return multipleLine_ == other.multipleLine_ && textAlignment_ == other.textAlignment_ &&
           textSize_ == other.textSize_ && maxLines_ == other.maxLines_ &&
           NearlyEqual(position_.x, other.position_.x) &&
           NearlyEqual(position_.y, other.position_.y);
}

bool QORPaint::IsSameTextStyle(const QORPaint& other) const {
    return NearlyEqual(skPaint_.getStrokeWidth(), other.skPaint_.getStrokeWidth()) &&
           NearlyEqual(lineHeightCoefficient_, other.lineHeightCoefficient_) &&
           NearlyEqual(lineHeightOffset_, other.lineHeightOffset_) &&
           NearlyEqual(letterSpacing_, other.letterSpacing_) &&
           NearlyEqual(wordSpacing_, other.wordSpacing_);
}

// Fonts and feature settings are compared by content, so paints that hold separate but equal
// copies still match.
bool QORPaint::IsSameFontForm(const QORPaint& other) const {
    return baselineShift_ == other.baselineShift_ && bidiFlags_ == other.bidiFlags_ &&
           familyVariant_ == other.familyVariant_ && NearlyEqual(scaleX_, other.scaleX_) &&
           NearlyEqual(skewX_, other.skewX_) && localeListId_ == other.localeListId_ &&
           fakeBold_ == other.fakeBold_ && GetFont().Equal(&other.GetFont()) &&
           GetFontFeatureSettings() == other.GetFontFeatureSettings();
}

// Colours, decorations, truncation mode and hyphen edits are not compared, so paints with the same
// spec may still draw differently.
bool QORPaint::IsSameTextSpec(const QORPaint& other) const {
    return IsSameParagraphStyle(other) && IsSameTextStyle(other) && IsSameFontForm(other);
}

}  // namespace KIVO::QOR
