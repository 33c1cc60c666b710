#pragma once

#include "include/core/SkPathMeasure.h"
#include "qorcoreui_adapter/paint/qor_path.h"

namespace KIVO::QOR {

/// Lengths along the contours of a path, as it was when the measure was made.
class QORPathMeasure {
public:
    /// Owned by the caller. With `forceClosed`, open contours count as closed.
    static QORPathMeasure* CreateQORPathMeasure(const QORPath& path, bool forceClosed);

    /// Appends what lies between two distances to `destination`; false when that is nothing.
    virtual bool GetSegment(float start, float stop, QORPath& destination,
                            bool startWithMoveTo) = 0;
    /// The length of the current contour.
    virtual float GetLength() = 0;
    virtual ~QORPathMeasure() = default;
};

class QORPathMeasureSkia : public QORPathMeasure {
public:
    QORPathMeasureSkia(const QORPath& path, bool forceClosed);

    bool GetSegment(float start, float stop, QORPath& destination, bool startWithMoveTo) override;
    float GetLength() override;

private:
    SkPathMeasure measure_;
};

}  // namespace KIVO::QOR
