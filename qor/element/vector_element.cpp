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
    SetSize(other.viewport_, other.size_);
    SetAutoMirror(other.GetAutoMirror());
    if (antiAlias_ != other.antiAlias_) {
        antiAlias_ = other.antiAlias_;
        root_->SetAntiAlias(antiAlias_);
    }
    if (alpha_ != other.alpha_) {
        alpha_ = other.alpha_;
        alphaEnable_ = true;
    }
}

void VectorElement::VectorSharedProps::SetSize(const SizeT<int>& viewport, const SizeT<int>& size) {
    viewport_ = viewport;
    size_ = size;
    if (HasBothSides(viewport) && HasBothSides(size)) {
        scaleX_ = Ratio(size.width, viewport.width);
        scaleY_ = Ratio(size.height, viewport.height);
    }
}

VectorElement::VectorElement() = default;

VectorElement::~VectorElement() = default;

VectorElement::VectorSharedProps* VectorElement::SetSharedProps(VectorSharedProps* props,
                                                                bool copy) {
    const bool changed = props != ownProps_ && props_.ReplaceProps(props, copy);
    VectorSharedProps* inUse = props_.Get();  // a listener of Invalidate may set others
    if (changed) {
        Invalidate();
    }
    return inUse;
}

void VectorElement::SetElementSize(int viewportWidth, int viewportHeight, int width, int height) {
    const SizeT<int> viewport{viewportWidth, viewportHeight};
    const SizeT<int> size{width, height};
    if (viewport == props_->viewport_ && size == props_->size_) {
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
    if (picture == nullptr || picture->dimensions() != SkISize::Make(size.width, size.height) ||
        redraw_) {
        picture = Render(size);
        rendered_ = picture;
    }
    canvas.DrawTextureRect(RectT<int>(0, 0, size.width, size.height).ToRect(), place.ToRect(),
                           QORSkiaTexture(picture), paint);
}

std::shared_ptr<const SkBitmap> VectorElement::Render(const SizeT<int>& size) const {
    // The nodes are scaled from the viewport to the optimal size, and from there to `size`.
    float scaleX = props_->scaleX_;
    float scaleY = props_->scaleY_;
    if (HasBothSides(props_->size_)) {
        scaleX *= Ratio(size.width, props_->size_.width);
        scaleY *= Ratio(size.height, props_->size_.height);
    }
    const std::unique_ptr<QORTexture> drawn(CreateQORTexture(size.width, size.height,
                                                             QORTexture::ColorType::RGBA_8888,
                                                             QORTexture::AlphaType::PREMULTIPLIED));
    CanvasHolder canvas(*drawn);
    canvas.Scale(scaleX, scaleY);
    props_->root_->Draw(canvas);

    // The tree is drawn in RGBA, because Skia then mixes translucent colours more exactly. It is
    // converted to BGRA, the order of the surface, because Skia then copies it forty times as fast.
    // Each picture has new pixels, because a recording may still show the old ones.
    const std::unique_ptr<QORTexture> converted(
        ConvertQORTexture(*drawn, QORTexture::ColorType::BGRA_8888));
    return std::make_shared<const SkBitmap>(QORSkiaTexture::Of(*converted).GetSkBitmap());
}

}  // namespace KIVO::QOR
