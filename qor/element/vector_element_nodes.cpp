#include <cmath>
#include <tuple>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/element/vector_element.h"
#include "qor/element/vector_element_utils.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/color/colors.h"
#include "qorcoreui_adapter/paint/qor_path_measure.h"

namespace KIVO::QOR {

namespace {

constexpr uint32_t OPAQUE = SK_ColorBLACK;  // a brush colour that does not fade a gradient

uint32_t Faded(uint32_t argb, float alpha) {
    Colors::RgbColor color = Colors::RgbColor::FromArgbInt(argb);
    color.ApplyAlpha(alpha);
    return color.AsArgbInt();
}

/// Returns the properties that change the shape of the path, and not only how it is painted.
auto PathPropertiesOf(const VectorElement::FullPath::PropertyFields& fields) {
    return std::tie(fields.trimPathStart, fields.trimPathEnd, fields.trimPathOffset,
                    fields.fillType);
}

}  // namespace

// Paths. ------------------------------------------------------------------------------------------

VectorElement::Path::Path() : path_(QORPath::CreateQORPath()) {}

/// Copies only the data. Clone then builds the path: a FullPath also needs its own properties for
/// that, which are copied later.
VectorElement::Path::Path(const Path& other)
    : path_(QORPath::CreateQORPath()), data_(other.data_) {}

void VectorElement::Path::UpdatePath() {
    VectorElementUtils::VectorPathDataToEnginePath(*path_, data_);
}

void VectorElement::ClipPath::Draw(CanvasHolder& canvas) const {
    canvas.ClipPath(path_.get(), PlatformCanvas::INTERSECT);
}

std::unique_ptr<VectorElement::Node> VectorElement::ClipPath::Clone() const {
    auto copy = std::make_unique<ClipPath>(*this);
    copy->UpdatePath();
    return copy;
}

// Drawn paths. ------------------------------------------------------------------------------------

std::unique_ptr<VectorElement::Node> VectorElement::FullPath::Clone() const {
    auto copy = std::make_unique<FullPath>(*this);
    copy->UpdatePath();
    return copy;
}

void VectorElement::FullPath::SetProperty(const PropertyFields& fields) {
    const bool reshaped = PathPropertiesOf(fields) != PathPropertiesOf(fields_);
    fields_ = fields;
    LogDebug(
        "VectorElement stkW:%f-stkC:%u-stkA:%f-flC:%u-flA:%f-trim(%f-%f-%f)-Cap:%d-Jn:%d-Limit:%f-"
        "fT:%d",
        fields.strokeWidth, fields.strokeColor, fields.strokeAlpha, fields.fillColor,
        fields.fillAlpha, fields.trimPathStart, fields.trimPathEnd, fields.trimPathOffset,
        fields.strokeLineCap, fields.strokeLineJoin, fields.strokeMiterLimit,
        static_cast<int>(fields.fillType));
    if (reshaped) {
        UpdatePath();  // the data may have been set before the properties
    }
}

void VectorElement::FullPath::SetFillGradientShader(std::shared_ptr<QORShader> shader) {
    LogDebug("VectorElement::%s", __func__);
    fillGradient_ = std::move(shader);
}

void VectorElement::FullPath::SetStrokeGradientShader(std::shared_ptr<QORShader> shader) {
    LogDebug("VectorElement::%s", __func__);
    strokeGradient_ = std::move(shader);
}

void VectorElement::FullPath::UpdatePath() {
    if (fields_.trimPathStart == fields_.trimPathEnd) {
        path_->Reset();
        LogDebug("VectorElement:path has been trimmed to empty");
        return;
    }
    Path::UpdatePath();
    if (!NearlyEqual(fields_.trimPathStart, 0) || !NearlyEqual(fields_.trimPathEnd, 1)) {
        Trim();
    }
    path_->SetFillType(fields_.fillType);
}

void VectorElement::FullPath::Trim() {
    QORPathMeasureSkia measure(*path_, /*forceClosed=*/false);
    const float length = measure.GetLength();
    const float start = std::fmod(fields_.trimPathStart + fields_.trimPathOffset, 1.0f) * length;
    const float end = std::fmod(fields_.trimPathEnd + fields_.trimPathOffset, 1.0f) * length;
    const bool wraps = start > end;  // the part goes over the end of the contour to its beginning

    path_->Reset();
    measure.GetSegment(start, wraps ? length : end, *path_, /*startWithMoveTo=*/true);
    if (wraps && end > 0) {
        measure.GetSegment(0, end, *path_, /*startWithMoveTo=*/true);
    }
}

void VectorElement::FullPath::Draw(CanvasHolder& canvas) const {
    Brush brush;
    brush.SetAntiAlias(antiAlias_);
    if (HasFill()) {
        brush.SetShader(fillGradient_.get());
        brush.SetColor(GetFillColor());
        canvas.DrawPath(path_.get(), brush);
    }
    if (HasStroke()) {
        brush.SetShader(strokeGradient_.get());
        brush.SetColor(GetStrokeColor());
        brush.SetStyle(SkPaint::kStroke_Style);
        brush.SetStrokeJoin(fields_.strokeLineJoin);
        brush.SetStrokeCap(fields_.strokeLineCap);
        brush.SetStrokeWidth(fields_.strokeWidth);
        brush.SetStrokeMiter(fields_.strokeMiterLimit);
        canvas.DrawPath(path_.get(), brush);
    }
}

uint32_t VectorElement::FullPath::GetFillColor() const {
    return Faded(fillGradient_ != nullptr ? OPAQUE : fields_.fillColor, fields_.fillAlpha);
}

uint32_t VectorElement::FullPath::GetStrokeColor() const {
    if (strokeGradient_ == nullptr) {
        return Faded(fields_.strokeColor, fields_.strokeAlpha);
    }
    // The gradient has its own colours, so only the alpha of the result counts. Existing pictures
    // rely on its odd rule: `fillAlpha` fades the gradient in place of `strokeAlpha`, and the alpha
    // of GetFillColor fades it too if the fill has a single colour.
    const bool isFillSingleColor = HasFill() && fillGradient_ == nullptr;
    return Faded(isFillSingleColor ? GetFillColor() : OPAQUE, fields_.fillAlpha);
}

// Groups. -----------------------------------------------------------------------------------------

VectorElement::Group::Group(const Group& other) : Node(other) {
    for (const std::unique_ptr<Node>& child : other.children_) {
        children_.push_back(child->Clone());
    }
}

std::unique_ptr<VectorElement::Node> VectorElement::Group::Clone() const {
    auto copy = std::make_unique<Group>(*this);
    copy->SetProperty(fields_);  // the copy constructor leaves out the transform
    return copy;
}

void VectorElement::Group::SetAntiAlias(bool enabled) {
    for (const std::unique_ptr<Node>& child : children_) {
        child->SetAntiAlias(enabled);
    }
}

void VectorElement::Group::SetProperty(const PropertyFields& fields) {
    fields_ = fields;
    LogDebug(
        "VectorElement Group:SetProperty: rotate(%f)-pivot(%f,%f)-scale(%f,%f)-translate(%f,%f)",
        fields.rotation, fields.pivotX, fields.pivotY, fields.scaleX, fields.scaleY,
        fields.translateX, fields.translateY);
}

void VectorElement::Group::GetMatrix(SkMatrix& matrix) const {
    matrix.setTranslate(-fields_.pivotX, -fields_.pivotY);
    matrix.postScale(fields_.scaleX, fields_.scaleY);
    matrix.postRotate(fields_.rotation);
    matrix.postTranslate(fields_.translateX + fields_.pivotX, fields_.translateY + fields_.pivotY);
}

void VectorElement::Group::Draw(CanvasHolder& canvas) const {
    SkMatrix matrix;
    GetMatrix(matrix);
    canvas.Save();
    canvas.Concat(matrix);
    for (const std::unique_ptr<Node>& child : children_) {
        child->Draw(canvas);
    }
    canvas.Restore();
}

}  // namespace KIVO::QOR
