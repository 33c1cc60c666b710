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

/// Shows a bitmap or a resource of the ImageCache, and an element in front of it. The component
/// asks for the size of the bitmap or the resource, or without one for that of the element.
class UIImage : public UIComponent, public ImageCache::Image {
    QOR_TYPE(UIImage, UIComponent)

public:
    /// The name under which ObserverManager::onChange reports a new bitmap, without values.
    static constexpr char16_t OBSERVER_HANDLER[] =
        u"kivo.qor.components.Image$ImageObserverHandler";

    UIImage();

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // The picture. --------------------------------------------------------------------------------
    // The caller keeps owning the bitmap and the element. They may be null, and may be destroyed
    // before the component.

    void SetImage(PlatformBitmap* image);
    /// Shows a resource in place of the bitmap. The handle is needed only during the call. Null is
    /// ignored.
    void SetResourceCache(const ImageCache::CacheHandle* handle);
    void SetElement(Element* element);
    Element* GetElement() const { return elementLayer_ ? elementLayer_->GetElement() : nullptr; }

    // The place of the picture. -------------------------------------------------------------------
    // The scale mode also applies to the element. The other settings do not.

    /// Sets a mode of ScaleModeCalculater. The default is NONE.
    void SetScaleMode(int mode);
    int GetScaleMode() const { return imageLayer_.GetScaleMode(); }
    /// Despite its name, clips nothing. Sets the axes on which the clip alignment places the
    /// picture, by flags of RenderTaskImageLayer::GravityAxis; both by default. On the others,
    /// the picture is centred.
    void SetClipDirection(int directions) { imageLayer_.SetClipDirection(directions); }
    int GetClipDirection() const { return imageLayer_.GetClipDirection(); }
    /// Sets where a picture without a scale mode lies in the component, by flags of ImageGravity.
    /// Any other value centres it.
    void SetClipAlignment(int gravity) { imageLayer_.SetClipGravity(gravity); }
    int GetClipAlignment() const { return imageLayer_.GetClipGravity(); }

    // These functions round the corners of the bitmap. Those of UIRelief with the same names round
    // the outline of the component. Each getter returns what its own setter got last.

    /// A negative radius is ignored.
    void SetCornerRadius(float radius);
    /// Sets the horizontal and the vertical radius of each corner, clockwise from the upper left.
    /// Ignored unless `count` is 8.
    void SetCornerRadii(const float* radii, int count);
    float GetCornerRadius() const { return imageRadius_; }
    const float* GetCornerRadii() const { return imageRadii_.data(); }

    // Measuring and layout. -----------------------------------------------------------------------

    // The maximum limits the measured size of the content, even below the size in an exact spec. A
    // value above INT_MAX counts as INT_MAX, which is the default.

    void SetMaxImageWidth(unsigned width) { SetMaximum(maxImageWidth_, width); }
    void SetMaxImageHeight(unsigned height) { SetMaximum(maxImageHeight_, height); }
    int GetMaxImageWidth() const { return maxImageWidth_; }
    int GetMaxImageHeight() const { return maxImageHeight_; }

    /// Sets a function to call once, after the next layout.
    void SetDisposableCallbackForLayout(std::function<void()> callback) override {
        afterLayoutCallback_ = std::move(callback);
    }
    ImageCache::PlacementRules GetPlacementRules() const override {
        return imageLayer_.GetPlacementRules();
    }

    bool ResolveLayoutDirection() override;
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    void AfterLayout() override;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

private:
    void SetMaximum(int& maximum, unsigned value);
    /// Returns the size of the bitmap or the resource. If its width or height is 0, takes that of
    /// the element instead.
    SizeT<int> GetPictureSize() const;
    /// Sets the width of both layers. A negative one counts as 0.
    void SetLayerWidth(int width);
    void SetLayerHeight(int height);
    void FitLayersToContent();

    UIImageLayer imageLayer_;
    std::unique_ptr<UIElementLayer> elementLayer_;  // null without an element
    float imageRadius_ = 0;
    std::array<float, CORNER_RADII_COUNT> imageRadii_{};
    std::function<void()> afterLayoutCallback_;
    int maxImageWidth_ = INT_MAX;
    int maxImageHeight_ = INT_MAX;
};

}  // namespace KIVO::QOR
