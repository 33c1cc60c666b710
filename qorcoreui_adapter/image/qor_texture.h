#pragma once

#include <memory>
#include <utility>

#include "include/core/SkBitmap.h"
#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"

namespace KIVO::QOR {

/// Pixels that can be drawn into and drawn.
class QORTexture {
public:
    using HandleType = QORTexture;

    enum class ColorType : int {
        UNKNOWN = 0,
        ALPHA_8 = 1,
        RGB_565 = 2,
        ARGB_4444 = 3,
        RGBA_8888 = 4,
        BGRA_8888 = 5,
        RGBA_F32 = 6,
    };
    enum class AlphaType : int { UNKNOWN = 0, OPAQUE = 1, PREMULTIPLIED = 2, UNPREMULTIPLIED = 3 };

    virtual ~QORTexture() = default;

    /// Despite its name, writes the texture's bytes into the pixel map, as many as it holds.
    /// Nothing is converted: the two should agree in width and colour type.
    virtual void ResetPixelMap(Media::PixelMap* pixelMap) = 0;
};

/// The one implementation of QORTexture.
class QORSkiaTexture : public QORTexture {
public:
    /// Every texture of the engine is a QORSkiaTexture.
    static const QORSkiaTexture& Of(const QORTexture& texture) {
        return static_cast<const QORSkiaTexture&>(texture);
    }

    QORSkiaTexture() : QORSkiaTexture(SkBitmap()) {}
    /// A share of the bitmap's pixels.
    explicit QORSkiaTexture(const SkBitmap& bitmap)
        : QORSkiaTexture(std::make_shared<const SkBitmap>(bitmap)) {}
    explicit QORSkiaTexture(std::shared_ptr<const SkBitmap> bitmap) : bitmap_(std::move(bitmap)) {}

    void ResetPixelMap(Media::PixelMap* pixelMap) override;

    /// A share of the pixels: drawing into it shows in the texture.
    SkBitmap GetSkBitmap() const { return *bitmap_; }
    /// Despite its name, makes an image of the pixels, unless there is one already. Later drawing
    /// does not change it.
    void SetSkImage();
    /// Null before SetSkImage.
    const sk_sp<SkImage>& GetSkImage() const { return image_; }

private:
    std::shared_ptr<const SkBitmap> bitmap_;  // never null
    sk_sp<SkImage> image_;
};

/// Transparent pixels. A texture that would be too large, or for which memory is short, has none.
/// The caller owns the texture, here and below.
QORTexture* CreateQORTexture(int width, int height, QORTexture::ColorType colorType,
                             QORTexture::AlphaType alphaType);
/// Draws into the pixel map's own memory and holds a reference to it. Null gives an empty texture.
QORTexture* CreateQORTextureWithPixelMap(Media::PixelMap* pixelMap);
/// A copy of the picture with its colours in another order.
QORTexture* ConvertQORTexture(const QORTexture& texture, QORTexture::ColorType colorType);
/// Shares the pixels, and their ownership.
QORTexture* CloneQORTexture(const QORTexture& texture);

}  // namespace KIVO::QOR
