/*
 * Computes the shape of a vector path for each animation frame and hands it over for drawing.
 * UpdateVectorPathData stores two shapes, the path, its element and the pivot; OnUpdate then
 * blends the shapes, turns the result if a rotation is set, and gives it to the path before it
 * asks for a redraw. Each frame starts from the stored shapes and not from the last frame, so the
 * rotation does not build up.
 */
#include "qor/animation/view_vector_animator.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <string_view>
#include <utility>

#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

using Data = ViewVectorAnimator::Data;

/// The commands that do not turn, because their arguments are not pairs of coordinates.
constexpr std::string_view UNTURNED_COMMANDS = "AHVahv";

// Compares the structure and not the coordinates. Equal numbers of arguments let MorphPathData use
// one index for both shapes without leaving either list.
bool CanMorph(const Data& from, const Data& to) {
    if (from.commands.size() != to.commands.size()) {
        LogDebug("morph commands size not same");
        return false;
    }
    if (from.commands != to.commands || from.argumentCounts != to.argumentCounts ||
        from.arguments.size() != to.arguments.size()) {
        LogDebug("morph commands or commandSizes not same");
        return false;
    }
    return true;
}

bool IsRelative(char command) {
    return command >= 'a' && command <= 'z';
}

}  // namespace

ViewVectorAnimator::ViewVectorAnimator() : ComponentAnimator("ViewVectorAnimator") {}

ViewVectorAnimator::~ViewVectorAnimator() {
    // Has to happen here, because the members of this class are gone when the base class
    // destructor runs.
    StopForGood();
}

void ViewVectorAnimator::UpdateVectorPathData(VectorElement::Path& path, const Data& from,
                                              const Data& to, VectorElement& element,
                                              std::string pathName) {
    LogDebug("ViewVectorAnimator: SetVectorPathData");
    from_ = from;
    to_ = to;
    element_ = &element;
    path_ = &path;
    pathName_ = std::move(pathName);
    // The pivot is in whole units of the viewport.
    const Vector2<int> centre(element.GetViewportWidth() / 2, element.GetViewportHeight() / 2);
    // Worked out once per call, so a later change of the viewport does not move the pivot. A width
    // of 25 gives 12.
    pivot_ = {static_cast<float>(centre.x), static_cast<float>(centre.y)};
}

void ViewVectorAnimator::OnUpdate(UIComponent& target, float value) {
    if (!element_ || !path_) {
        LogError("elementPtr_ or elementpathPtr_ is null");
        return;
    }
    Data shape = MorphPathData(value);
    if (std::fabs(rotation_) > EPSILON) {
        RotatePathData(shape, value);
    }
    LogDebug("ViewVectorAnimator::OnUpdate fraction=%f pathname=%s", value, pathName_.c_str());
    path_->SetData(std::move(shape));
    path_->UpdatePath();
    // UpdateVectorPathData, which sets element_, takes only a VectorElement.
    static_cast<VectorElement&>(*element_).SetRedrawFlag(true);
    element_->Invalidate();
    target.RefreshElementState();
}

Data ViewVectorAnimator::MorphPathData(float fraction) const {
    Data shape = from_;
    if (!CanMorph(from_, to_)) {
        LogDebug("Morph path data false");
        // This is the start shape without any blending. OnUpdate still turns it.
        return shape;
    }
    for (size_t i = 0; i < shape.arguments.size(); ++i) {
        // At a fraction of 0.25, the values 10 and 30 blend to 30 * 0.25 + 10 * 0.75 = 15.
        shape.arguments[i] = to_.arguments[i] * fraction + from_.arguments[i] * (1 - fraction);
    }
    return shape;
}

void ViewVectorAnimator::RotatePathData(Data& shape, float fraction) const {
    const float radians = rotation_ * fraction * std::numbers::pi_v<float> / 180;
    const float sine = std::sin(radians);
    const float cosine = std::cos(radians);
    const auto turn = [&](float& x, float& y, const Vector2<float>& pivot) {
        // Both results need the old coordinates, but x is overwritten first. At 90 degrees about
        // (10, 10), the point (20, 10) goes to (10, 20).
        const Vector2<float> old(x, y);
        x = (old.x - pivot.x) * cosine - (old.y - pivot.y) * sine + pivot.x;
        y = (old.x - pivot.x) * sine + (old.y - pivot.y) * cosine + pivot.y;
        LogDebug("rotate[%f]%f,%f-->%f,%f", fraction, old.x, old.y, x, y);
    };

    std::span<float> rest = shape.arguments;
    for (size_t i = 0; i < std::min(shape.commands.size(), shape.argumentCounts.size()); ++i) {
        const char command = shape.commands[i];
        // A count larger than what is left gives a shorter span, not an access past the end.
        const std::span<float> arguments =
            rest.first(std::min(shape.argumentCounts[i], rest.size()));
        // Must come before the skip below, or the next command would take the arguments of the
        // skipped one.
        rest = rest.subspan(arguments.size());
        if (!arguments.empty() && UNTURNED_COMMANDS.find(command) != std::string_view::npos) {
            LogDebug("rotate skip command[%c]size[%zu]", command, arguments.size());
            continue;
        }
        // Six arguments are turned as three pairs. A single argument left at the end stays as it
        // is.
        for (size_t k = 0; k + 1 < arguments.size(); k += 2) {
            // The pairs of relative commands are offsets, which turn about (0, 0). But the first
            // pair of a path is a position, even if the path begins with `m`.
            const bool isOffset = IsRelative(command) && !(command == 'm' && i == 0 && k == 0);
            turn(arguments[k], arguments[k + 1], isOffset ? Vector2<float>() : pivot_);
        }
    }
}

}  // namespace KIVO::QOR
