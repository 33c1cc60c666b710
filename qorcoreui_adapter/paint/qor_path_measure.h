#pragma once

#include "include/core/SkPathMeasure.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

/// Measures lengths along the first contour of a path. It uses a copy of the path.
class QORPathMeasure {
public:
    /// The caller owns the result. If `forceClosed` is true, an open contour is measured as if it
    /// were closed.
    static QORPathMeasure* CreateQORPathMeasure(const QORPath& path, bool forceClosed);

    /// Appends the part of the contour between the lengths `start` and `stop` to `destination`.
    /// With `startWithMoveTo` it begins a new contour there, otherwise it continues the last one.
    /// Returns false if there is no such part.
    virtual bool GetSegment(float start, float stop, QORPath& destination,
                            bool startWithMoveTo) = 0;
    virtual float GetLength() = 0;
    virtual ~QORPathMeasure() = default;
};

/// The only implementation of QORPathMeasure.
class QORPathMeasureSkia : public QORPathMeasure {
public:
    QORPathMeasureSkia(const QORPath& path, bool forceClosed);

    bool GetSegment(float start, float stop, QORPath& destination, bool startWithMoveTo) override;
    float GetLength() override;

private:
    SkPathMeasure measure_;
};

}  // namespace KIVO::QOR
