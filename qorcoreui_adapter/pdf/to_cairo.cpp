#include "qorcoreui_adapter/pdf/to_cairo.h"

#include <algorithm>
#include <array>
#include <utility>
#include <vector>

#include "include/core/SkData.h"
#include "include/effects/SkGradientShader.h"
#include "include/pathops/SkPathOps.h"

namespace KIVO::QOR::Pdf {
namespace {

constexpr std::pair<SkBlendMode, cairo_operator_t> OPERATORS[] = {
    {SkBlendMode::kSrcOver, CAIRO_OPERATOR_OVER},
    {SkBlendMode::kScreen, CAIRO_OPERATOR_SCREEN},
    {SkBlendMode::kOverlay, CAIRO_OPERATOR_OVERLAY},
    {SkBlendMode::kDarken, CAIRO_OPERATOR_DARKEN},
    {SkBlendMode::kLighten, CAIRO_OPERATOR_LIGHTEN},
    {SkBlendMode::kColorDodge, CAIRO_OPERATOR_COLOR_DODGE},
    {SkBlendMode::kColorBurn, CAIRO_OPERATOR_COLOR_BURN},
    {SkBlendMode::kHardLight, CAIRO_OPERATOR_HARD_LIGHT},
    {SkBlendMode::kSoftLight, CAIRO_OPERATOR_SOFT_LIGHT},
    {SkBlendMode::kDifference, CAIRO_OPERATOR_DIFFERENCE},
    {SkBlendMode::kExclusion, CAIRO_OPERATOR_EXCLUSION},
    {SkBlendMode::kMultiply, CAIRO_OPERATOR_MULTIPLY},
    {SkBlendMode::kHue, CAIRO_OPERATOR_HSL_HUE},
    {SkBlendMode::kSaturation, CAIRO_OPERATOR_HSL_SATURATION},
    {SkBlendMode::kColor, CAIRO_OPERATOR_HSL_COLOR},
    {SkBlendMode::kLuminosity, CAIRO_OPERATOR_HSL_LUMINOSITY},
};

/// Indexed by SkTileMode.
constexpr cairo_extend_t EXTENDS[] = {CAIRO_EXTEND_PAD, CAIRO_EXTEND_REPEAT, CAIRO_EXTEND_REFLECT,
                                      CAIRO_EXTEND_NONE};

/// The most repetitions of a gradient that MakeGradient allows: cairo writes each one to the file.
constexpr float MAX_REPETITIONS = 500;

/// Adds lines and curves to the path of a cairo context. Coordinates far outside `frame` could
/// overflow in cairo, so lines and curves are changed there to stay near the frame. Inside, they
/// keep their shape.
class PathAdder {
public:
    PathAdder(cairo_t* context, const SkRect& frame)
        : context_(context), frame_(frame), allowed_(frame.makeOutset(MARGIN, MARGIN)) {}

    void Move(SkPoint to) {
        const SkPoint near = Pin(to);
        cairo_move_to(context_, near.fX, near.fY);
    }

    void Line(SkPoint from, SkPoint to) {
        if (Pin(from) == from && Pin(to) == to) {
            cairo_line_to(context_, to.fX, to.fY);
        } else {
            Cubic({from, from, to, to});  // splits the line, and changes the parts outside
        }
    }

    /// Adds a conic section. One of weight 1 is a quadratic curve.
    void Conic(const SkPoint p[3], float weight) {
        // A single cubic curve is close enough for up to a quarter of an ellipse (weight 0.707).
        if (weight >= 0.7f && weight <= 1) {
            // How far the inner control points of the cubic curve lie on the way to p[1].
            const float pull = 4 * weight / (3 * (1 + weight));
            Cubic({p[0], Mix(p[0], p[1], pull), Mix(p[2], p[1], pull), p[2]});
            return;
        }
        // Up to 8 quadratic curves replace the conic section. Each starts at the last point of the
        // one before it.
        constexpr int HALVINGS = 3;
        SkPoint quads[1 + (2 << HALVINGS)];
        const int count = SkPath::ConvertConicToQuads(p[0], p[1], p[2], weight, quads, HALVINGS);
        for (int i = 0; i < count; ++i) {
            Conic(quads + 2 * i, /*weight=*/1);
        }
    }

    void Cubic(const std::array<SkPoint, 4>& p) {
        SkRect hull;
        if (!hull.setBoundsCheck(p.data(), 4)) {
            return;  // a coordinate is infinite or NaN
        }
        if (std::ranges::all_of(p, [this](SkPoint point) { return Pin(point) == point; })) {
            cairo_curve_to(context_, p[1].fX, p[1].fY, p[2].fX, p[2].fY, p[3].fX, p[3].fY);
        } else if (hull.fRight < frame_.fLeft || hull.fLeft > frame_.fRight ||
                   hull.fBottom < frame_.fTop || hull.fTop > frame_.fBottom) {
            // The curve lies beside the frame, where its shape does not matter.
            const SkPoint near = Pin(p[3]);
            cairo_line_to(context_, near.fX, near.fY);
        } else {
            // Split the curve in the middle, and try again with each half.
            const SkPoint a = Mix(p[0], p[1]), b = Mix(p[1], p[2]), c = Mix(p[2], p[3]);
            const SkPoint middle = Mix(Mix(a, b), Mix(b, c));
            Cubic({p[0], a, Mix(a, b), middle});
            Cubic({middle, Mix(b, c), c, p[3]});
        }
    }

private:
    static constexpr float MARGIN = 10000;  // how far outside the frame coordinates may lie

    static SkPoint Mix(SkPoint a, SkPoint b, float t = 0.5f) { return a * (1 - t) + b * t; }
    /// Returns the nearest point that may be passed to cairo.
    SkPoint Pin(SkPoint point) const {
        return {std::clamp(point.fX, allowed_.fLeft, allowed_.fRight),
                std::clamp(point.fY, allowed_.fTop, allowed_.fBottom)};
    }

    cairo_t* context_;
    SkRect frame_;
    SkRect allowed_;  // the frame with its margin: cairo gets no point outside
};

/// Returns whether the gradient has no local matrix. Skia has no function that tells this, so the
/// gradient is compared with a new one without a matrix.
bool HasNoMatrix(const SkShader& shader, const SkShader::GradientInfo& info, bool isLinear) {
    const sk_sp<SkShader> plain =
        isLinear
            ? SkGradientShader::MakeLinear(info.fPoint, info.fColors, info.fColorOffsets,
                                           info.fColorCount, info.fTileMode)
            : SkGradientShader::MakeRadial(info.fPoint[0], info.fRadius[0], info.fColors,
                                           info.fColorOffsets, info.fColorCount, info.fTileMode);
    return plain != nullptr && plain->serialize()->equals(shader.serialize().get());
}

/// Returns whether the gradient may need more than MAX_REPETITIONS to reach from its start to the
/// far side of `area`.
bool RepeatsTooOften(const SkShader::GradientInfo& info, bool isLinear, SkRect area) {
    if (info.fTileMode != SkTileMode::kRepeat && info.fTileMode != SkTileMode::kMirror) {
        return false;
    }
    const SkPoint start = info.fPoint[0];
    const float period = isLinear ? SkPoint::Distance(start, info.fPoint[1]) : info.fRadius[0];
    area.joinPossiblyEmptyRect(SkRect::MakeXYWH(start.fX, start.fY, 0, 0));
    return !(area.width() + area.height() <= MAX_REPETITIONS * period);  // true also for NaN
}

}  // namespace

bool IsInCairoRange(const SkRect& rect) {
    return rect.fLeft >= -MAX_COORDINATE && rect.fTop >= -MAX_COORDINATE &&
           rect.fRight <= MAX_COORDINATE && rect.fBottom <= MAX_COORDINATE;
}

cairo_matrix_t ToCairo(const SkMatrix& matrix) {
    return {matrix.getScaleX(), matrix.getSkewY(),      matrix.getSkewX(),
            matrix.getScaleY(), matrix.getTranslateX(), matrix.getTranslateY()};
}

std::optional<cairo_operator_t> ToCairo(SkBlendMode mode) {
    for (const auto& [known, op] : OPERATORS) {
        if (known == mode) {
            return op;
        }
    }
    return std::nullopt;
}

void SetPath(cairo_t* context, const SkPath& path, const SkRect& frame, bool closed) {
    cairo_new_path(context);
    PathAdder adder(context, frame);
    SkPath::Iter segments(path, closed);
    SkPoint points[4];
    for (SkPath::Verb verb; (verb = segments.next(points)) != SkPath::kDone_Verb;) {
        switch (verb) {
            case SkPath::kMove_Verb:
                adder.Move(points[0]);
                break;
            case SkPath::kLine_Verb:
                adder.Line(points[0], points[1]);
                break;
            case SkPath::kQuad_Verb:
                adder.Conic(points, /*weight=*/1);
                break;
            case SkPath::kConic_Verb:
                adder.Conic(points, segments.conicWeight());
                break;
            case SkPath::kCubic_Verb:
                adder.Cubic(std::to_array(points));
                break;
            default:  // kClose_Verb
                cairo_close_path(context);
        }
    }
}

void SetFillPath(cairo_t* context, SkPath path, const SkIRect& area) {
    const SkRect frame = SkRect::Make(area).makeOutset(1, 1);
    if (!path.isFinite()) {
        path.reset();  // a path with an infinite coordinate covers nothing
    }
    // An inverse path fills everything but its inside, which cairo can't do. Instead, this adds a
    // rectangle around the path: the even-odd rule fills only what lies between the two. Simplify
    // turns a path for the winding rule into one that looks the same under the even-odd rule.
    if (path.isInverseFillType()) {
        path.toggleInverseFillType();
        if (path.getFillType() == SkPathFillType::kWinding && !path.isConvex()) {
            Simplify(path, &path);
        }
        path.setFillType(SkPathFillType::kEvenOdd);
        path.addRect(frame);
    }
    SetPath(context, path, frame, /*closed=*/true);
    cairo_set_fill_rule(context, path.getFillType() == SkPathFillType::kEvenOdd
                                     ? CAIRO_FILL_RULE_EVEN_ODD
                                     : CAIRO_FILL_RULE_WINDING);
}

Owned<cairo_surface_t> MakeSurface(const SkBitmap& bitmap) {
    static_assert(kN32_SkColorType == kBGRA_8888_SkColorType, "the order of cairo's bytes");
    if (bitmap.drawsNothing()) {
        return nullptr;
    }
    Owned<cairo_surface_t> surface(cairo_image_surface_create_for_data(
        static_cast<unsigned char*>(bitmap.getPixels()), CAIRO_FORMAT_ARGB32, bitmap.width(),
        bitmap.height(), static_cast<int>(bitmap.rowBytes())));
    static const cairo_user_data_key_t PIXELS{};
    // This copy of the bitmap shares the pixels. The surface owns it, and so keeps them alive.
    auto copy = std::make_unique<SkBitmap>(bitmap);
    if (cairo_surface_set_user_data(surface.get(), &PIXELS, copy.get(), [](void* owned) {
            delete static_cast<SkBitmap*>(owned);
        }) != CAIRO_STATUS_SUCCESS) {
        return nullptr;
    }
    copy.release();
    return surface;
}

Owned<cairo_pattern_t> MakeGradient(const SkShader& shader, float alpha, const SkRect& area) {
    SkShader::GradientInfo info{};
    const SkShader::GradientType type = shader.asAGradient(&info);
    const bool isLinear = type == SkShader::kLinear_GradientType;
    if (!isLinear && type != SkShader::kRadial_GradientType) {
        return nullptr;
    }
    // The first call has only told how many colours there are. The next one fills the arrays.
    std::vector<SkColor> colors(info.fColorCount);
    std::vector<float> offsets(info.fColorCount);
    info.fColors = colors.data();
    info.fColorOffsets = offsets.data();
    shader.asAGradient(&info);
    if (!HasNoMatrix(shader, info, isLinear) || RepeatsTooOften(info, isLinear, area)) {
        return nullptr;
    }

    const auto [x, y] = info.fPoint[0];
    Owned<cairo_pattern_t> pattern(
        isLinear ? cairo_pattern_create_linear(x, y, info.fPoint[1].fX, info.fPoint[1].fY)
                 : cairo_pattern_create_radial(x, y, /*radius0=*/0, x, y, info.fRadius[0]));
    for (size_t i = 0; i < colors.size(); ++i) {
        const SkColor4f color = SkColor4f::FromColor(colors[i]);
        cairo_pattern_add_color_stop_rgba(pattern.get(), offsets[i], color.fR, color.fG, color.fB,
                                          color.fA * alpha);
    }
    cairo_pattern_set_extend(pattern.get(), EXTENDS[static_cast<int>(info.fTileMode)]);
    return pattern;
}

}  // namespace KIVO::QOR::Pdf
