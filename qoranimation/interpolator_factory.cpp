/*
 * Turns type numbers into new interpolators through a table of functions. The position of an entry
 * is its type number, so the table must keep the order of the enum, and a new type needs an entry
 * at the matching place.
 */
#include "qoranimation/interpolator_factory.h"

#include <iterator>

#include "qoranimation/interpolators.h"
#include "qoranimation/physical_fling_interpolator.h"
#include "qoranimation/physical_spring_interpolator.h"

namespace KIVO::QOR {
namespace {

// The parameters are part of the template, so each instance is a function without arguments and
// fits into the table as a Maker. Without parameters, T is built by its default constructor.
template <typename T, float... PARAMETERS>
std::shared_ptr<Interpolator> Make() {
    return std::make_shared<T>(PARAMETERS...);
}

using Maker = std::shared_ptr<Interpolator> (*)();

// Indexed by InterpolatorFactory::Type.
constexpr Maker MAKERS[] = {
    Make<AccelerateInterpolator>,
    Make<AccelerateDecelerateInterpolator>,
    Make<AnticipateInterpolator>,
    Make<AnticipateOvershootInterpolator>,
    Make<BounceInterpolator>,
    Make<CubicHermiteInterpolator>,
    Make<CycleInterpolator>,
    Make<DecelerateInterpolator>,
    Make<LinearInterpolator>,
    Make<OvershootInterpolator>,
    Make<SmoothStepInterpolator>,
    Make<SpringInterpolator>,
    // Mass, stiffness, damping, velocity and distance.
    Make<PhysicalSpringInterpolator, 1.0f, 228.0f, 30.0f, 0.0f, 1.0f>,
    // Velocity, end scale, friction and gain.
    Make<PhysicalFlingInterpolator, 2000.0f, 1.0f, 0.5f, 1.0f>,
    // The control points: x1, y1, x2 and y2.
    Make<CubicBezierInterpolator, 0.4f, 0.0f, 0.2f, 1.0f>,
    Make<CubicBezierInterpolator, 0.0f, 0.0f, 0.2f, 1.0f>,
    Make<CubicBezierInterpolator, 0.4f, 0.0f, 1.0f, 1.0f>,
    Make<CubicBezierInterpolator, 0.2f, 0.0f, 0.2f, 1.0f>,
    Make<CubicBezierInterpolator, 0.0f, 0.0f, 0.0f, 1.0f>,
    Make<CubicBezierInterpolator, 0.33f, 0.0f, 0.67f, 1.0f>,
    Make<CubicBezierInterpolator, 0.7f, 0.0f, 0.2f, 1.0f>,
    Make<CubicBezierInterpolator, 0.4f, 0.0f, 0.4f, 1.0f>,
};

}  // namespace

std::shared_ptr<Interpolator> InterpolatorFactory::CreateInterpolate(int type) {
    // The table has 22 entries, so 21 gives the last curve, while -1 and 22 give null.
    return type >= 0 && type < std::ssize(MAKERS) ? MAKERS[type]() : nullptr;
}

std::shared_ptr<Interpolator> InterpolatorFactory::CreateBizerCurve(int type) {
    // The lower bound is enough here, because CreateInterpolate rejects numbers past the table: 13
    // fails here, 22 there.
    return type >= FIRST_BEZIER ? CreateInterpolate(type) : nullptr;
}

}  // namespace KIVO::QOR
