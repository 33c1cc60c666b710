#pragma once

#include <memory>
#include <sstream>

#include "qor/element/element.h"
#include "qor/element/shared_props_slot.h"
#include "qorcoreui_adapter/image/platform_bitmap.h"

namespace KIVO::QOR {

class QORUIDirector;

/// Draws a picture: a pixel map, or encoded bytes that are decoded off the UI thread at their first
/// use, which is being drawn or asked for the optimal size.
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

    /// Takes a strong reference. Null draws nothing.
    explicit PixelMapElement(Media::PixelMap* pixelMap = nullptr);
    /// Takes the stream over. With `decodeNow` it becomes a pixel map at once, or a log line.
    PixelMapElement(std::unique_ptr<std::stringstream> stream, bool decodeNow);
    ~PixelMapElement() override;

    /// As SharedPropsSlot::ReplaceProps, but fresh defaults get the pixel map of the element's own
    /// properties. Returns those in use.
    PixelMapElementSharedProps* SetSharedProps(PixelMapElementSharedProps* props, bool copy);
    SharedProps* GetElementProps() const override { return props_.Get(); }

    // The picture. --------------------------------------------------------------------------------

    /// Null also for bytes that were decoded off the UI thread.
    Media::PixelMap* GetPixelMap() const { return GetBitmap().GetPixelMap(); }
    const PlatformBitmap& GetBitmap() const { return props_->bitmap; }
    PlatformBitmap& GetBitmap() { return props_->bitmap; }
    /// Queues the decode of the element's bytes, unless there are pixels or they are on their way.
    /// The size is known at once; the pixels invalidate the element. Bad bytes are tried once.
    void DecodeIfNeeded();
    /// For the renderer: posts the request to the UI thread.
    void RequestDecode() const;
    /// Lets go of pixels that can be decoded again. The size stays.
    void DisposeBitmap();

    // How it is drawn. ----------------------------------------------------------------------------

    void SetFilterBitmap(bool filter) { Change(props_->filterBitmap, filter); }
    bool GetFilterBitmap() const { return props_->filterBitmap; }
    void SetAntiAlias(bool antiAlias) { Change(props_->antiAlias, antiAlias); }
    bool IsAntiAlias() const { return props_->antiAlias; }
    void SetAlignment(uint64_t gravity) { Change(props_->alignment, gravity); }
    uint64_t GetAlignment() const { return props_->alignment; }
    /// The tile modes of shaders, or NO_TILING.
    void SetTileMode(int horizontal, int vertical);
    void SetHorizontalTileMode(int mode) { Change(props_->horizontalTileMode, mode); }
    void SetVerticalTileMode(int mode) { Change(props_->verticalTileMode, mode); }
    int GetHorizontalTileMode() const { return props_->horizontalTileMode; }
    int GetVerticalTileMode() const { return props_->verticalTileMode; }
    /// 0 for the picture's own size. These two do not invalidate.
    void SetScaledWidth(int width) { props_->scaledWidth = width; }
    void SetScaledHeight(int height) { props_->scaledHeight = height; }
    int GetScaledWidth() const { return props_->scaledWidth; }
    int GetScaledHeight() const { return props_->scaledHeight; }

    // As an element. ------------------------------------------------------------------------------

    int GetType() const override { return TYPE_PIXEL_MAP; }
    int GetOptimalWidth() const override;
    int GetOptimalHeight() const override;
    /// The bounds of the pixel map while none are set.
    RectT<int> GetBounds() const override;
    /// With the element's alpha for an opaque pixel map.
    void GetOutLine(UIOutLine& outline) const override;

private:
    bool HasPixels() const;
    bool NeedsDecode() const { return stream_ != nullptr && !decoding_ && !HasPixels(); }
    void SetDecodeResult(const std::unique_ptr<ImageDecoder>& decoder);

    SharedPropsSlot<PixelMapElementSharedProps> props_;
    std::unique_ptr<std::stringstream> stream_;  // null where there is nothing to decode
    QORUIDirector* director_ = nullptr;
    bool decoding_ = false;  // one decode at a time, so no result is ever stale
};

}  // namespace KIVO::QOR
