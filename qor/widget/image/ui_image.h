#pragma once

#include <array>
#include <climits>
#include <cstdint>
#include <functional>
#include <memory>
#include <utility>

#include "qor/component/ui_component.h"
#include "qor/layer/image_cache.h"
#include "qor/layer/ui_element_layer.h"
#include "qor/layer/ui_image_layer.h"

namespace KIVO::QOR {

/// Shows a bitmap or a cached resource, and an element above it. It is as large as its picture, of
/// which the bitmap counts before the element.
class UIImage : public UIComponent, public ImageCache::Image {
    QOR_TYPE(UIImage, UIComponent)

public:
    /// The observer manager hears of each new bitmap under this name, without values.
    static constexpr char16_t OBSERVER_HANDLER[] =
        u"kivo.qor.components.Image$ImageObserverHandler";

    UIImage();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The picture. Bitmap and element stay with the caller, may be null, and may end first. -------

    void SetImage(PlatformBitmap* image);
    /// In place of the bitmap. The handle is not kept; null is ignored.
    void SetResourceCache(const ImageCache::CacheHandle* handle);
    void SetElement(Element* element);
    Element* GetElement() const { return elementLayer_ ? elementLayer_->GetElement() : nullptr; }

    // Its place. Only the scale mode counts for the element too. ----------------------------------

    /// One of ScaleModeCalculater's; NONE at first.
    void SetScaleMode(int mode);
    int GetScaleMode() const { return imageLayer_.GetScaleMode(); }
    /// The values are those of RenderTaskImageLayer.
    void SetClipDirection(int directions) { imageLayer_.SetClipDirection(directions); }
    int GetClipDirection() const { return imageLayer_.GetClipDirection(); }
    void SetClipAlignment(int gravity) { imageLayer_.SetClipGravity(gravity); }
    int GetClipAlignment() const { return imageLayer_.GetClipGravity(); }

    /// Round the bitmap, where those of UIComponent round the outline. A negative radius and any
    /// count but 8 are ignored. Each getter returns what its own setter was given.
    void SetCornerRadius(float radius);
    void SetCornerRadii(const float* radii, int count);
    float GetCornerRadius() const { return imageRadius_; }
    const float* GetCornerRadii() const { return imageRadii_.data(); }

    // Measuring and layout. -----------------------------------------------------------------------

    /// Each caps its own axis of the content, also under an exact spec. At most INT_MAX.
    void SetMaxImageWidth(unsigned width) { SetMaximum(maxImageWidth_, width); }
    void SetMaxImageHeight(unsigned height) { SetMaximum(maxImageHeight_, height); }
    int GetMaxImageWidth() const { return maxImageWidth_; }
    int GetMaxImageHeight() const { return maxImageHeight_; }

    void SetDisposableCallbackForLayout(std::function<void()> callback) override {
        afterLayoutCallback_ = std::move(callback);
    }
    ImageCache::Placement GetPlacement() const override { return imageLayer_.GetPlacement(); }

    bool ResolveLayoutDirection() override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void AfterLayout() override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

private:
    void SetMaximum(int& maximum, unsigned value);
    SizeT<int> GetPictureSize() const;
    /// Sets the width of both layers. A negative one counts as 0.
    void SetLayerWidth(int width);
    void SetLayerHeight(int height);
    void FitLayersToContent();

    UIImageLayer imageLayer_;
    std::unique_ptr<UIElementLayer> elementLayer_;  // while an element is set
    float imageRadius_ = 0;
    std::array<float, CORNER_RADII_COUNT> imageRadii_{};
    std::function<void()> afterLayoutCallback_;
    int maxImageWidth_ = INT_MAX;
    int maxImageHeight_ = INT_MAX;
};

}  // namespace KIVO::QOR
