#pragma once

#include <cstdint>
#include <vector>

#include "include/core/SkBlendMode.h"
#include "include/core/SkMatrix.h"
#include "include/core/SkShader.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

/// Fills a drawing with a gradient or an image in place of a single colour.
///
/// The constructor creates the Skia shader, and SetColors and SetMatrix replace it by a new one. A
/// paint keeps the Skia shader that it got with QORPaint::SetShader: later changes do not reach it.
class QORShader {
public:
    using HandleType = QORShader;  // the host's handles point to this base class

    enum Type : int { LINEAR = 0, SWEEP = 1, RADIAL = 2, BITMAP = 3, GROUP = 4 };

    virtual ~QORShader() = default;

    virtual int GetShaderType() const { return LINEAR; }
    /// Sets ARGB colours and creates a new Skia shader.
    virtual void SetColors(const std::vector<uint32_t>& colors);
    /// Creates the Skia shader from the present values.
    virtual void CreateSkShader() {}

    /// Despite its name, adds `matrix` to the present one: the pattern is transformed by `matrix`
    /// first, and then by all earlier matrices. If there is no Skia shader, only logs an error.
    void SetMatrix(const SkMatrix& matrix);
    /// Despite its name, resets nothing: the matrices stay in effect, and callers may rely on it.
    /// Logs an error if there is no Skia shader.
    void ResetMatrix();

    const std::vector<uint32_t>& GetColors() const { return colors_; }
    int GetTileMode() const { return tileMode_; }
    /// Returns null if Skia can make no shader from the present values.
    const sk_sp<SkShader>& GetSkShader() const { return skShader_; }

protected:
    /// The shader copies `matrix`, which may be null. The tile modes are 0 clamp, 1 repeat, 2
    /// mirror and 3 decal. Any other number counts as 0.
    QORShader(const SkMatrix* matrix, std::vector<uint32_t> colors, int tileMode);

    /// Sets a new Skia shader and applies the matrix to it.
    void SetSkShader(sk_sp<SkShader> shader);

    std::vector<uint32_t> colors_;

private:
    SkMatrix matrix_;
    int tileMode_;
    sk_sp<SkShader> skShader_;
};

// The gradients use `positions` only if there are as many as colours. If not, they spread the
// colours evenly.

class QORLinearGradientShader : public QORShader {
public:
    /// `points` are the two ends of the gradient. With more or fewer points there is no Skia
    /// shader.
    QORLinearGradientShader(const SkMatrix* matrix, std::vector<QORPoint> points,
                            std::vector<float> positions, std::vector<uint32_t> colors,
                            int tileMode);

    int GetShaderType() const override { return LINEAR; }
    void CreateSkShader() override;

    const std::vector<QORPoint>& GetPoints() const { return points_; }
    const std::vector<float>& GetPositions() const { return positions_; }

private:
    std::vector<QORPoint> points_;
    std::vector<float> positions_;
};

class QORRadialGradientShader : public QORShader {
public:
    QORRadialGradientShader(const SkMatrix* matrix, const QORPoint& center, float radius,
                            std::vector<float> positions, std::vector<uint32_t> colors,
                            int tileMode);

    int GetShaderType() const override { return RADIAL; }
    void CreateSkShader() override;

    const QORPoint& GetCenter() const { return center_; }
    float GetRadius() const { return radius_; }
    const std::vector<float>& GetPositions() const { return positions_; }

private:
    QORPoint center_;
    float radius_;
    std::vector<float> positions_;
};

/// A gradient that runs once around its centre. The tile mode has no effect.
class QORSweepGradientShader : public QORShader {
public:
    QORSweepGradientShader(const SkMatrix* matrix, float centerX, float centerY,
                           std::vector<uint32_t> colors, std::vector<float> positions,
                           int tileMode);

    int GetShaderType() const override { return SWEEP; }
    void CreateSkShader() override;

    float GetCenterX() const { return centerX_; }
    float GetCenterY() const { return centerY_; }
    const std::vector<float>& GetPositions() const { return positions_; }

private:
    float centerX_;
    float centerY_;
    std::vector<float> positions_;
};

/// Fills a drawing with an image. The filter quality of the paint selects how it is sampled.
class QORBitmapGradientShader : public QORShader {
public:
    /// If `bitmap` is null or has no image, there is no Skia shader.
    QORBitmapGradientShader(const SkMatrix* matrix, const PlatformBitmap* bitmap, int tileModeX,
                            int tileModeY);

    int GetShaderType() const override { return BITMAP; }
    void CreateSkShader() override;

private:
    PlatformBitmap bitmap_;
    int tileModeX_;
    int tileModeY_;
};

/// Blends the second shader over the first. Both must outlive this shader. The filter quality of
/// the paint has no effect on their images.
class QORGroupGradientShader : public QORShader {
public:
    QORGroupGradientShader(const SkMatrix* matrix, QORShader* first, QORShader* second,
                           SkBlendMode mode);

    int GetShaderType() const override { return GROUP; }
    /// A group has no colours of its own.
    void SetColors(const std::vector<uint32_t>&) override {}
    void CreateSkShader() override;

private:
    QORShader* first_;
    QORShader* second_;
    SkBlendMode mode_;
};

}  // namespace KIVO::QOR
