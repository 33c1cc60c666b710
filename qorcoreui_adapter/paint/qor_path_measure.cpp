/*
 * Lets an SkPathMeasure, set up once in the constructor, answer the queries about a path's length
 * and its parts.
 */
#include "qorcoreui_adapter/paint/qor_path_measure.h"

#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

QORPathMeasure* QORPathMeasure::CreateQORPathMeasure(const QORPath& path, bool forceClosed) {
    return new QORPathMeasureSkia(path, forceClosed);
}

QORPathMeasureSkia::QORPathMeasureSkia(const QORPath& path, bool forceClosed)
    : measure_(QORPathSkia::Of(path), forceClosed) {}

bool QORPathMeasureSkia::GetSegment(float start, float stop, QORPath& destination,
                                    bool startWithMoveTo) {
    // Skia limits the range to the contour: with a length of 30, the range from 25 to 35 gives the
    // last 5 pixels.
    return measure_.getSegment(start, stop, &QORPathSkia::Of(destination), startWithMoveTo);
}

float QORPathMeasureSkia::GetLength() {
    return measure_.getLength();
}

}  // namespace KIVO::QOR
