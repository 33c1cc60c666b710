#include "qor/element/vector_element.h"

#include "qor/element/ui_outline.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/image/qor_texture.h"

namespace KIVO::QOR {

namespace {

float Ratio(int a, int b) {
    return static_cast<float>(a) / static_cast<float>(b);
}

bool HasBothSides(const SizeT<int>& size) {
    return size.width != 0 && size.height != 0;
}

}  // namespace

void VectorElement::VectorSharedProps::CopyFrom(const VectorSharedProps& other) {
    root_ = std::make_unique<Group>(*other.root_);
    bounds_ = other.bounds_;
    SetSize(other.viewport_, other.optimalSize_);
    SetAutoMirror(other.GetAutoMirror());
    if (antiAlias_ != other.antiAlias_) {
        antiAlias_ = other.antiAlias_;
        // Also switches it off for paths that were added after `other` was switched off, and still
        // have it there. Callers may rely on that.
        root_->SetAntiAlias(antiAlias_);
    }
    if (alpha_ != other.alpha_) {
        alpha_ = other.alpha_;
        alphaEnable_ = true;
    }
}

void VectorElement::VectorSharedProps::SetSize(const SizeT<int>& viewport,
                                               const SizeT<int>& optimalSize) {
    viewport_ = viewport;
    optimalSize_ = optimalSize;
    if (HasBothSides(viewport) && HasBothSides(optimalSize)) {
        scaleX_ = Ratio(optimalSize.width, viewport.width);
        scaleY_ = Ratio(optimalSize.height, viewport.height);
    }
}

Vector2<float> VectorElement::VectorSharedProps::GetScaleTo(const SizeT<int>& picture) const {
    Vector2<float> scale(scaleX_, scaleY_);  // from the viewport to the optimal size
    if (HasBothSides(optimalSize_)) {
        scale.x *= Ratio(picture.width, optimalSize_.width);
        scale.y *= Ratio(picture.height, optimalSize_.height);
    }
    return scale;
}

VectorElement::VectorElement() = default;

VectorElement::~VectorElement() = default;

VectorElement::VectorSharedProps* VectorElement::SetSharedProps(VectorSharedProps* props,
                                                                bool copy) {
    if (props == ownProps_) {
        return props_.Get();
    }
    return props_.ReplacePropsAndInvalidate(*this, props, copy);
}

void VectorElement::SetElementSize(int viewportWidth, int viewportHeight, int width, int height) {
    const SizeT<int> viewport{viewportWidth, viewportHeight};
    const SizeT<int> size{width, height};
    if (viewport == props_->viewport_ && size == props_->optimalSize_) {
        return;
    }
    rendered_.reset();
    props_->SetSize(viewport, size);
    Invalidate();
}

void VectorElement::SetBounds(const RectT<int>& bounds) {
    props_->bounds_ = bounds;
    Element::SetBounds(bounds);
}

void VectorElement::GetOutLine(UIOutLine& outline) const {
    // Hosts may rely on the size of the viewport here.
    const RectT<int> rect(GetBounds().x, GetBounds().y, GetViewportWidth(), GetViewportHeight());
    outline.SetRect(rect.x, rect.y, rect.Right(), rect.Bottom());
    outline.SetAlpha(GetAlpha());
}

void VectorElement::SetAlpha(int alpha) {
    if (alpha == props_->alpha_) {
        return;
    }
    props_->alpha_ = alpha;
    props_->alphaEnable_ = true;
    Invalidate();
}

void VectorElement::SetAntiAlias(bool enabled) {
    if (enabled == props_->antiAlias_) {
        return;
    }
    rendered_.reset();
    props_->antiAlias_ = enabled;
    props_->root_->SetAntiAlias(enabled);
    Invalidate();
}

void VectorElement::DrawVector(CanvasHolder& canvas, const Brush& paint,
                               const RectT<int>& place) const {
    const SizeT<int> size{place.width, place.height};
    std::shared_ptr<const SkBitmap> picture = rendered_.lock();
    const bool isUpToDate = picture != nullptr && !redraw_ &&
                            picture->dimensions() == SkISize::Make(size.width, size.height);
    if (!isUpToDate) {
        picture = Render(size);
        rendered_ = picture;
    }
    canvas.DrawTextureRect(RectT<int>(0, 0, size.width, size.height).ToRect(), place.ToRect(),
                           QORSkiaTexture(picture), paint);
}

std::shared_ptr<const SkBitmap> VectorElement::Render(const SizeT<int>& size) const {
    const Vector2<float> scale = props_->GetScaleTo(size);
    const std::unique_ptr<QORTexture> drawn(CreateQORTexture(size.width, size.height,
                                                             QORTexture::ColorType::RGBA_8888,
                                                             QORTexture::AlphaType::PREMULTIPLIED));
    CanvasHolder canvas(*drawn);
    canvas.Scale(scale.x, scale.y);
    props_->root_->Draw(canvas);

    // The tree is drawn in RGBA, because Skia then mixes translucent colours more exactly. It is
    // converted to BGRA, the order of the surface, because Skia then copies it forty times as fast.
    // Each picture has new pixels, because a recording may still show the old ones.
    const std::unique_ptr<QORTexture> converted(
        ConvertQORTexture(*drawn, QORTexture::ColorType::BGRA_8888));
    return std::make_shared<const SkBitmap>(QORSkiaTexture::Of(*converted).GetSkBitmap());
}

}  // namespace KIVO::QOR
