/*
 * Builds the Skia shaders for three kinds of gradient, for an image and for a blend of two
 * shaders. Each derived constructor stores its values and then runs its own CreateSkShader, which
 * hands the result to SetSkShader, where the stored matrix is applied. The base SetColors takes
 * the same way again. SetMatrix instead wraps the present Skia shader and also updates the stored
 * matrix, so that both ways agree. A null Skia shader is a normal state.
 */
#include "qorcoreui_adapter/paint/qor_shader.h"

#include "base/logger.h"
#include "include/core/SkImage.h"
#include "include/effects/SkGradientShader.h"

namespace KIVO::QOR {

namespace {

/// Returns null if there are not as many positions as colours. For null, Skia spreads the colours
/// evenly.
const float* MatchingPositions(const std::vector<float>& positions,
                               const std::vector<uint32_t>& colors) {
    // Skia reads one position for each colour, so a list of another length must not reach it.
    return positions.size() == colors.size() ? positions.data() : nullptr;
}

SkPoint ToSkia(const QORPoint& point) {
    return SkPoint::Make(point.x, point.y);
}

SkTileMode ToSkTileMode(int mode) {
    // The range is checked before the cast: with the modes 0 to 3, both 4 and -1 become clamp.
    return mode >= 0 && mode < kSkTileModeCount ? static_cast<SkTileMode>(mode)
                                                : SkTileMode::kClamp;
}

}  // namespace

// Creates no Skia shader yet: CreateSkShader needs members of the derived class, which are
// initialised only after this constructor.
QORShader::QORShader(const SkMatrix* matrix, std::vector<uint32_t> colors, int tileMode)
    : colors_(std::move(colors)),
      matrix_(matrix != nullptr ? *matrix : SkMatrix::I()),
      tileMode_(tileMode) {}

void QORShader::SetColors(const std::vector<uint32_t>& colors) {
    colors_ = colors;
    // Runs the version of the derived class, which reads colors_, so the new colours must be
    // stored first.
    CreateSkShader();
}

void QORShader::SetSkShader(sk_sp<SkShader> shader) {
    // A null result from Skia replaces the earlier shader too, so no shader with outdated values
    // stays behind.
    skShader_ = shader != nullptr ? shader->makeWithLocalMatrix(matrix_) : nullptr;
}

void QORShader::SetMatrix(const SkMatrix& matrix) {
    if (skShader_ == nullptr) {
        LogError("Shader is not initialized correctly.");
        return;
    }
    // The new matrix acts before the earlier ones: after a move by 10, a scale by 2 takes x = 5 to
    // 2 * 5 + 10 = 20. Without this line, the next SetColors would lose the change.
    matrix_.preConcat(matrix);
    skShader_ = skShader_->makeWithLocalMatrix(matrix);
}

void QORShader::ResetMatrix() {
    // Leaves the matrices as they are: callers may rely on that.
    if (skShader_ == nullptr) {
        LogError("Shader is not initialized correctly.");
    }
}

QORLinearGradientShader::QORLinearGradientShader(const SkMatrix* matrix,
                                                 std::vector<QORPoint> points,
                                                 std::vector<float> positions,
                                                 std::vector<uint32_t> colors, int tileMode)
    : QORShader(matrix, std::move(colors), tileMode),
      points_(std::move(points)),
      positions_(std::move(positions)) {
    QORLinearGradientShader::CreateSkShader();
}

void QORLinearGradientShader::CreateSkShader() {
    // Nothing changes points_ after construction, so with another number of points the Skia shader
    // stays null, even after SetColors.
    if (points_.size() != 2) {
        return;
    }
    const SkPoint ends[] = {ToSkia(points_[0]), ToSkia(points_[1])};
    SetSkShader(SkGradientShader::MakeLinear(
        ends, colors_.data(), MatchingPositions(positions_, colors_),
        static_cast<int>(colors_.size()), ToSkTileMode(GetTileMode())));
}

QORRadialGradientShader::QORRadialGradientShader(const SkMatrix* matrix, const QORPoint& center,
                                                 float radius, std::vector<float> positions,
                                                 std::vector<uint32_t> colors, int tileMode)
    : QORShader(matrix, std::move(colors), tileMode),
      center_(center),
      radius_(radius),
      positions_(std::move(positions)) {
    QORRadialGradientShader::CreateSkShader();
}

void QORRadialGradientShader::CreateSkShader() {
    SetSkShader(SkGradientShader::MakeRadial(
        ToSkia(center_), radius_, colors_.data(), MatchingPositions(positions_, colors_),
        static_cast<int>(colors_.size()), ToSkTileMode(GetTileMode())));
}

QORSweepGradientShader::QORSweepGradientShader(const SkMatrix* matrix, float centerX, float centerY,
                                               std::vector<uint32_t> colors,
                                               std::vector<float> positions, int tileMode)
    : QORShader(matrix, std::move(colors), tileMode),
      centerX_(centerX),
      centerY_(centerY),
      positions_(std::move(positions)) {
    QORSweepGradientShader::CreateSkShader();
}

void QORSweepGradientShader::CreateSkShader() {
    // The colours go around the whole circle, so the tile mode has no effect.
    SetSkShader(SkGradientShader::MakeSweep(centerX_, centerY_, colors_.data(),
                                            MatchingPositions(positions_, colors_),
                                            static_cast<int>(colors_.size())));
}

QORBitmapGradientShader::QORBitmapGradientShader(const SkMatrix* matrix,
                                                 const PlatformBitmap* bitmap, int tileModeX,
                                                 int tileModeY)
    // An image has no use for the two colours: only GetColors returns them.
    : QORShader(matrix, {0xFFFFFFFF, 0xFF000000}, /*tileMode=*/0),
      tileModeX_(tileModeX),
      tileModeY_(tileModeY) {
    if (bitmap != nullptr) {
        // The shader keeps its own copy, so the caller may destroy its bitmap while the shader is
        // in use.
        bitmap_ = *bitmap;
    }
    QORBitmapGradientShader::CreateSkShader();
}

void QORBitmapGradientShader::CreateSkShader() {
    const sk_sp<SkImage> image = bitmap_.GetSkImage();
    if (image == nullptr) {
        return;
    }
    SetSkShader(
        image->makeShader(ToSkTileMode(tileModeX_), ToSkTileMode(tileModeY_), SkSamplingOptions()));
}

QORGroupGradientShader::QORGroupGradientShader(const SkMatrix* matrix, QORShader* first,
                                               QORShader* second, SkBlendMode mode)
    : QORShader(matrix, {}, /*tileMode=*/0), first_(first), second_(second), mode_(mode) {
    QORGroupGradientShader::CreateSkShader();
}

void QORGroupGradientShader::CreateSkShader() {
    // The first shader is the destination of the blend and the second the source. Their Skia
    // shaders are taken now: later changes to either do not reach the group until CreateSkShader
    // runs again.
    SetSkShader(SkShaders::Blend(mode_, first_->GetSkShader(), second_->GetSkShader()));
}

}  // namespace KIVO::QOR
