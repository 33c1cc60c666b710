// The native side of NativesBench.
#include <jni.h>

#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/paint/qor_path_skia.h"

using namespace KIVO::QOR;

namespace {

/// Takes the verbs that are measured, and stays empty.
class IdlePath : public QORPathSkia {
public:
    using QORPathSkia::AddRect;
    using QORPathSkia::AddRoundRect;

    void LineTo(const Point&) override {}
    void QuadTo(const Point&, const Point&) override {}
    void CubicTo(const Point&, const Point&, const Point&) override {}
    void AddCircle(const Point&, float, Direction) override {}
    void AddRect(const Rect&, Direction) override {}
    void AddRoundRect(const Rect&, const float*, int, Direction) override {}
};

}  // namespace

extern "C" JNIEXPORT void JNICALL Java_NativesBench_empty(JNIEnv*, jclass) {}

extern "C" JNIEXPORT jlong JNICALL Java_NativesBench_idlePath(JNIEnv*, jclass) {
    static IdlePath path;
    return ToHandle<QORPath>(&path);
}
