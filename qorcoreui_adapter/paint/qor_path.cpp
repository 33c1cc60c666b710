/*
 * Creates and copies paths as QORPathSkia objects, so that users of the interface need not know
 * that class.
 */
#include "qorcoreui_adapter/paint/qor_path.h"

#include "qorcoreui_adapter/paint/qor_path_skia.h"

namespace KIVO::QOR {

QORPath* QORPath::CreateQORPath() {
    return new QORPathSkia;
}

QORPath* QORPath::CloneQORPath(const QORPath& path) {
    return new QORPathSkia(QORPathSkia::Of(path));
}

}  // namespace KIVO::QOR
