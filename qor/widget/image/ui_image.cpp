/*
 * Passes the size and the settings of the component on to a layer for the bitmap or resource, and
 * to a second layer that exists only while an element is set. A new picture requests a layout.
 * Measuring then takes the size of the picture, cut to the maximum, and the layout gives both
 * layers the size of the content. Code that uses the second layer must check it for null first.
 */
#include "qor/widget/image/ui_image.h"

#include <algorithm>
#include <vector>

#include "base/call_if_set.h"

namespace KIVO::QOR {

namespace {

/// Returns the measured size and state of one axis. If the maximum limits the size, the state is
/// not MEASURED_STATE_TOO_SMALL, because the component does not want more.
int MeasureAxis(int size, uint32_t spec, int maximum) {
    // More bits would spill into the state above the mask, so 1 << 24 becomes (1 << 24) - 1.
    size = std::min(size, static_cast<int>(MEASURED_SIZE_MASK));
    // With a picture of 40 and AtMost(30), the size resolves to 30. A maximum of 25 is below that
    // and gives a plain 25. A maximum of 30 is not, so the result is 30 with the state for too
    // small.
    return UIComponent::ResolveSize(size, spec) > maximum
               ? maximum
               : static_cast<int>(UIComponent::ResolveSizeAndState(size, spec, /*childState=*/0));
}

}  // namespace

UIImage::UIImage() {
    SetClassName("UIImage");
    AddLayer(imageLayer_);
}

// The picture. ------------------------------------------------------------------------------------

void UIImage::SetImage(PlatformBitmap* image) {
    if (image == imageLayer_.GetImage()) {
        return;
    }
    imageLayer_.SetImage(image);
    RequestLayout();
    // Null is reported like any other new bitmap. The layer has the bitmap by now.
    if (GetObserverManager() != nullptr) {
        CallIfSet(GetObserverManager()->onChange, OBSERVER_HANDLER, /*values=*/std::vector<int>());
    }
}

void UIImage::SetResourceCache(const ImageCache::CacheHandle* handle) {
    if (handle == nullptr) {
        return;
    }
    imageLayer_.SetResourceCache(handle);
    RequestLayout();
}

void UIImage::SetElement(Element* element) {
    if (element != nullptr) {
        if (elementLayer_ == nullptr) {
            elementLayer_ = std::make_unique<UIElementLayer>();
            AddLayer(*elementLayer_);
        }
        // A new layer has missed the last layout and earlier calls of SetScaleMode, so it gets the
        // size and the mode here.
        FitLayersToContent();
        elementLayer_->SetScaleMode(GetScaleMode());
        // Set the element last: its listeners may remove it again, and so destroy the layer.
        elementLayer_->SetElement(element, GetComponentState(), GetLayoutDirection());
    } else if (elementLayer_ != nullptr) {
        // The component was given a reference to the layer, so the layer is removed before it is
        // destroyed.
        RemoveLayer(*elementLayer_);
        elementLayer_.reset();
    }
    RequestLayout();
    RefreshElementState();
}

// The place of the picture. -----------------------------------------------------------------------

void UIImage::SetScaleMode(int mode) {
    if (mode == GetScaleMode()) {
        return;
    }
    imageLayer_.SetScaleMode(mode);
    if (elementLayer_ != nullptr) {
        elementLayer_->SetScaleMode(mode);
    }
}

void UIImage::SetCornerRadius(float radius) {
    if (radius < 0) {
        return;
    }
    imageRadius_ = radius;
    imageLayer_.SetCornerRadius(radius);
}

void UIImage::SetCornerRadii(const float* radii, int count) {
    if (radii == nullptr || count != CORNER_RADII_COUNT) {
        return;
    }
    std::copy_n(radii, count, imageRadii_.begin());
    imageLayer_.SetCornerRadii(radii, count);
}

bool UIImage::ResolveLayoutDirection() {
    const bool resolved = UIComponent::ResolveLayoutDirection();
    imageLayer_.SetLayoutRtlFlag(IsLayoutRtl());
    return resolved;
}

// Measuring and layout. ---------------------------------------------------------------------------

void UIImage::SetMaximum(int& maximum, unsigned value) {
    // The value is widened first, so that UINT_MAX becomes INT_MAX and not -1.
    const int limited = SaturatedInt(int64_t{value});
    if (limited == maximum) {
        return;
    }
    maximum = limited;
    RequestLayout();
}

SizeT<int> UIImage::GetPictureSize() const {
    SizeT<int> size = imageLayer_.GetPictureSize();
    if (const Element* element = GetElement()) {
        // Each axis is replaced on its own. A negative optimal size counts as 0.
        if (size.width == 0) {
            size.width = std::max(element->GetOptimalWidth(), 0);
        }
        if (size.height == 0) {
            size.height = std::max(element->GetOptimalHeight(), 0);
        }
    }
    return size;
}

void UIImage::OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) {
    const SizeT<int> picture = GetPictureSize();
    SetContentMeasuredDimension(MeasureAxis(picture.width, widthSpec, maxImageWidth_),
                                MeasureAxis(picture.height, heightSpec, maxImageHeight_));
}

void UIImage::OnLayout(const RectT<int>& rect) {
    UIComponent::OnLayout(rect);
    FitLayersToContent();
}

void UIImage::AfterLayout() {
    // The member is emptied before the call, so that the callback can set another one without
    // destroying itself while it runs.
    CallIfSet(std::exchange(afterLayoutCallback_, nullptr));
}

void UIImage::OnWidthChanged(int width) {
    // The new width includes the padding. If the padding is wider, the difference is negative, and
    // SetLayerWidth makes it 0.
    SetLayerWidth(SaturatingSubtract(width, GetHPadding()));
}

void UIImage::OnHeightChanged(int height) {
    SetLayerHeight(SaturatingSubtract(height, GetVPadding()));
}

void UIImage::SetLayerWidth(int width) {
    imageLayer_.SetWidth(std::max(width, 0));
    if (elementLayer_ != nullptr) {
        elementLayer_->SetWidth(std::max(width, 0));
    }
}

void UIImage::SetLayerHeight(int height) {
    imageLayer_.SetHeight(std::max(height, 0));
    if (elementLayer_ != nullptr) {
        elementLayer_->SetHeight(std::max(height, 0));
    }
}

void UIImage::FitLayersToContent() {
    SetLayerWidth(GetContentWidth());
    SetLayerHeight(GetContentHeight());
}

}  // namespace KIVO::QOR
