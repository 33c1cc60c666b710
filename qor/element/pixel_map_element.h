#pragma once

#include <memory>
#include <sstream>

#include "qor/element/element.h"
#include "qor/element/shared_props_slot.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

class QORUIDirector;

/// Draws a picture: a pixel map, or the encoded bytes of an image file.
///
/// Encoded bytes are decoded when the picture is first drawn or asked for its optimal size. Then
/// RequestDecode calls DecodeIfNeeded on the UI thread, which queues the picture for the
/// decoding thread. The result comes back to the UI thread, where SetDecodeResult invalidates the
/// element.
class PixelMapElement : public ElementWithPlugin {
    QOR_TYPE(PixelMapElement, ElementWithPlugin)

public:
    static constexpr int NO_TILING = -1;

    struct PixelMapElementSharedProps : SharedProps {
        void CopyFrom(const PixelMapElementSharedProps& from);

        bool filterBitmap = true;
        bool antiAlias = false;
        uint64_t alignment = GRAVITY_FILL;
        int horizontalTileMode = NO_TILING;
        int verticalTileMode = NO_TILING;
        int scaledWidth = 0;
        int scaledHeight = 0;
        PlatformBitmap bitmap;
    };

    /// Keeps a strong reference to the pixel map. If it is null, the element draws nothing.
    explicit PixelMapElement(Media::PixelMap* pixelMap = nullptr);
    /// Takes encoded bytes. With `decodeNow`, turns them into a pixel map at once. If that fails,
    /// logs an error, and the element draws nothing.
    PixelMapElement(std::unique_ptr<std::stringstream> stream, bool decodeNow);
    ~PixelMapElement() override;

    /// Uses `props`, a copy of them with `copy`, or new defaults for null. Returns the properties
    /// in use. The caller has to delete what this call creates. Defaults that replace the
    /// element's own properties keep the pixel map.
    PixelMapElementSharedProps* SetSharedProps(PixelMapElementSharedProps* props, bool copy);
    SharedProps* GetElementProps() const override { return props_.Get(); }

    // The picture. --------------------------------------------------------------------------------

    /// Returns null also for a picture that came from the decoding thread: see GetBitmap.
    Media::PixelMap* GetPixelMap() const { return GetBitmap().GetPixelMap(); }
    const PlatformBitmap& GetBitmap() const { return props_->bitmap; }
    PlatformBitmap& GetBitmap() { return props_->bitmap; }
    /// Queues the encoded bytes for the decoding thread. Does nothing if there are no bytes, if the
    /// element has pixels, or if it waits for them already. The size of the picture is known when
    /// this returns. Bytes that can't be decoded are not tried again.
    void DecodeIfNeeded();
    /// Calls DecodeIfNeeded on the UI thread. May be called on the render thread too.
    void RequestDecode() const;
    /// Frees the pixels if they can be decoded again. The size of the picture stays known.
    void DisposeBitmap();

    // How it is drawn. ----------------------------------------------------------------------------

    void SetFilterBitmap(bool filter) { Change(props_->filterBitmap, filter); }
    bool GetFilterBitmap() const { return props_->filterBitmap; }
    void SetAntiAlias(bool antiAlias) { Change(props_->antiAlias, antiAlias); }
    bool IsAntiAlias() const { return props_->antiAlias; }
    void SetAlignment(uint64_t gravity) { Change(props_->alignment, gravity); }
    uint64_t GetAlignment() const { return props_->alignment; }
    /// Sets for each axis a value of SkTileMode, or NO_TILING.
    void SetTileMode(int horizontal, int vertical);
    void SetHorizontalTileMode(int mode) { Change(props_->horizontalTileMode, mode); }
    void SetVerticalTileMode(int mode) { Change(props_->verticalTileMode, mode); }
    int GetHorizontalTileMode() const { return props_->horizontalTileMode; }
    int GetVerticalTileMode() const { return props_->verticalTileMode; }

    // The size in which the picture is drawn, if both sides are set. At first they are 0, and the
    // picture has its own size. The setters do not invalidate the element.

    void SetScaledWidth(int width) { props_->scaledWidth = width; }
    void SetScaledHeight(int height) { props_->scaledHeight = height; }
    int GetScaledWidth() const { return props_->scaledWidth; }
    int GetScaledHeight() const { return props_->scaledHeight; }

    // Overridden functions of Element. ------------------------------------------------------------

    int GetType() const override { return TYPE_PIXEL_MAP; }
    int GetOptimalWidth() const override;
    int GetOptimalHeight() const override;
    /// Returns the size of the pixel map if no bounds are set.
    RectT<int> GetBounds() const override;
    /// Writes the bounds, and the alpha of the element if the pixel map is opaque, otherwise 0.
    void GetOutLine(UIOutLine& outline) const override;

private:
    bool HasPixels() const;
    bool NeedsDecode() const { return stream_ != nullptr && !decoding_ && !HasPixels(); }
    /// Called on the UI thread when the decoding thread has finished. If the decoding has failed,
    /// the decoder has no image.
    void SetDecodeResult(const std::unique_ptr<ImageDecoder>& decoder);

    SharedPropsSlot<PixelMapElementSharedProps> props_;
    std::unique_ptr<std::stringstream> stream_;  // the encoded bytes; null if there are none
    QORUIDirector* director_ = nullptr;
    bool decoding_ = false;  // set from the request until the result has come
};

}  // namespace KIVO::QOR
