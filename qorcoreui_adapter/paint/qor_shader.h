#pragma once

#include <cstdint>
#include <vector>

#include "include/core/SkBlendMode.h"
#include "include/core/SkMatrix.h"
#include "include/core/SkShader.h"
#include "qorcoreui_adapter/geometry/qor_point.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

/// What fills a drawing in place of one colour. The Skia shader is made at once and again whenever
/// something that it depends on changes; QORPaint::SetShader takes the one there is at that moment.
class QORShader {
public:
    using HandleType = QORShader;

    enum Type : int { LINEAR = 0, SWEEP = 1, RADIAL = 2, BITMAP = 3, GROUP = 4 };

    virtual ~QORShader() = default;

    virtual int GetShaderType() const { return LINEAR; }
    /// Colours are ARGB. Makes the Skia shader again.
    virtual void SetColors(const std::vector<uint32_t>& colors);
    virtual void CreateSkShader() {}

    /// Despite its name, replaces no matrix: transforms what the shader draws by `matrix`, and then
    /// by all earlier matrices. Paints that have the shader already keep it as it was. A shader
    /// without a Skia shader logs and stays as it is, here and below.
    void SetMatrix(const SkMatrix& matrix);
    /// Despite its name, changes nothing: what SetMatrix has set stays in effect.
    void ResetMatrix();

    const std::vector<uint32_t>& GetColors() const { return colors_; }
    int GetTileMode() const { return tileMode_; }
    /// Null when the parameters give none.
    const sk_sp<SkShader>& GetSkShader() const { return skShader_; }

protected:
    /// The shader keeps a copy of the matrix, which may be null. Tile modes are 0 clamp, 1 repeat,
    /// 2 mirror, 3 decal; any other counts as 0.
    QORShader(const SkMatrix* matrix, std::vector<uint32_t> colors, int tileMode);

    /// Takes over a new Skia shader, with the local matrix around it.
    void SetSkShader(sk_sp<SkShader> shader);

    std::vector<uint32_t> colors_;

private:
    SkMatrix matrix_;
    int tileMode_;
    sk_sp<SkShader> skShader_;
};

/// In the gradients, positions count only when there are as many as colours; otherwise the colours
/// are spread evenly.
class QORLinearGradientShader : public QORShader {
public:
    /// Needs exactly two points.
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

/// Runs once around its centre, whatever the tile mode.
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

/// Fills with an image, which is sampled as the filter quality of the paint says.
class QORBitmapGradientShader : public QORShader {
public:
    /// Null, or a bitmap without an image, gives no Skia shader.
    QORBitmapGradientShader(const SkMatrix* matrix, const PlatformBitmap* bitmap, int tileModeX,
                            int tileModeY);

    int GetShaderType() const override { return BITMAP; }
    void CreateSkShader() override;

private:
    PlatformBitmap bitmap_;
    int tileModeX_;
    int tileModeY_;
};

/// Blends the second shader over the first. Both must outlive it; their images are not filtered.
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
