#pragma once

#include <memory>
#include <utility>

#include "include/core/SkBitmap.h"
#include "include/core/SkImage.h"
#include "platform/image/pixel_map.h"

namespace KIVO::QOR {

/// Pixels that a canvas can draw into, and that can be drawn like an image.
class QORTexture {
public:
    using HandleType = QORTexture;  // the host's handles point to this base class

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

    /// Despite its name, copies the texture's bytes into the pixel map, as many as fit there. Does
    /// not convert them: texture and pixel map should have the same width and colour type.
    virtual void ResetPixelMap(Media::PixelMap* pixelMap) = 0;
};

/// The only implementation of QORTexture.
class QORSkiaTexture : public QORTexture {
public:
    /// Casts the texture. Every texture of the engine is a QORSkiaTexture.
    static const QORSkiaTexture& Of(const QORTexture& texture) {
        return static_cast<const QORSkiaTexture&>(texture);
    }

    QORSkiaTexture() : QORSkiaTexture(SkBitmap()) {}
    /// Shares the pixels of `bitmap`.
    explicit QORSkiaTexture(const SkBitmap& bitmap)
        : QORSkiaTexture(std::make_shared<const SkBitmap>(bitmap)) {}
    explicit QORSkiaTexture(std::shared_ptr<const SkBitmap> bitmap) : bitmap_(std::move(bitmap)) {}

    void ResetPixelMap(Media::PixelMap* pixelMap) override;

    /// Returns a bitmap that shares the pixels. What is drawn into it shows in the texture.
    SkBitmap GetSkBitmap() const { return *bitmap_; }
    /// Despite its name, makes an image of the pixels, unless there is one already. Later drawing
    /// into the texture does not change the image.
    void SetSkImage();
    /// Returns null before SetSkImage, and if the texture has no pixels.
    const sk_sp<SkImage>& GetSkImage() const { return image_; }

private:
    /// Never null. A recording that draws the texture keeps the bitmap alive, for VectorElement to
    /// use again.
    std::shared_ptr<const SkBitmap> bitmap_;
    sk_sp<SkImage> image_;
};

// These functions create a texture, which the caller owns.

/// The pixels are transparent. If the size is negative or too large, or if memory is short, logs an
/// error and creates a texture without pixels.
QORTexture* CreateQORTexture(int width, int height, QORTexture::ColorType colorType,
                             QORTexture::AlphaType alphaType);
/// The texture uses the memory of the pixel map and keeps it alive. It has no pixels if `pixelMap`
/// is null or has a format that the engine does not draw.
QORTexture* CreateQORTextureWithPixelMap(Media::PixelMap* pixelMap);
/// Copies the pixels and converts them to another colour type.
QORTexture* ConvertQORTexture(const QORTexture& texture, QORTexture::ColorType colorType);
/// The new texture shares the pixels, which live until both textures are deleted.
QORTexture* CloneQORTexture(const QORTexture& texture);

}  // namespace KIVO::QOR
