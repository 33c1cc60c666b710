#pragma once

#include <string>

#include "qor/animation/component_animator.h"
#include "qor/element/vector_element.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Morphs one path of a vector element that the target shows, and turns it about the centre of the
/// element's viewport.
class ViewVectorAnimator : public ComponentAnimator {
public:
    using Data = VectorElement::Path::Data;

    ViewVectorAnimator();
    /// Stops the animator, whose stop callbacks may still use it.
    ~ViewVectorAnimator() override;

    /// Lets `path` morph from one shape to another. Can be called at any time. If the commands of
    /// the shapes differ, or their numbers of arguments, the path keeps the shape `from`.
    ///
    /// The path and the element may be destroyed before the animator. `pathName` appears only in
    /// the log.
    void UpdateVectorPathData(VectorElement::Path& path, const Data& from, const Data& to,
                              VectorElement& element, std::string pathName);

    /// Sets the rotation at the end, in degrees. Can be called at any time. The path commands A, H
    /// and V do not turn, because their arguments are not pairs of coordinates.
    void SetVectorRotation(float degrees) { rotation_ = degrees; }
    float GetVectorRotation() const { return rotation_; }

private:
    void OnUpdate(UIComponent& target, float value) override;
    Data MorphPathData(float fraction) const;
    void RotatePathData(Data& shape, float fraction) const;

    Data from_;
    Data to_;
    SharedDataPointer<Element> element_;
    SharedDataPointer<VectorElement::Path> path_;
    std::string pathName_;
    float rotation_ = 0;
    Vector2<float> pivot_;  // the centre of the viewport
};

}  // namespace KIVO::QOR
