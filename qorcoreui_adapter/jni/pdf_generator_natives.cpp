#include "kivo_qor_render_PdfGenerator.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/jni/output_stream.h"
#include "qorcoreui_adapter/pdf/pdf_generator.h"

using namespace KIVO::QOR;

namespace {

constexpr const char* NO_GENERATOR = "PdfGenerator jni: generator is nullptr";
constexpr const char* NO_PDF_GENERATOR = "PdfGenerator jni: PdfGenerator is nullptr";

}  // namespace

#define NATIVE_CLASS kivo_qor_render_PdfGenerator

STATIC_NATIVE(jlong, nativeCreatePdfGenerator) {
    return ToHandle(new PdfGenerator());
}

STATIC_NATIVE(jlong, nativeBeginDrawing, jlong handle, jint pageWidth, jint pageHeight, jint left,
              jint top, jint right, jint bottom) {
    PdfGenerator* generator = nullptr;
    if (!FindObject(handle, generator, NO_GENERATOR)) {
        return 0;
    }
    const SkIRect content = SkIRect::MakeLTRB(left, top, right, bottom);
    return ToHandle(generator->BeginDrawing(pageWidth, pageHeight, content).release(),
                    "PdfGenerator jni: new Canvas failed");
}

STATIC_NATIVE(void, nativeEndDrawing, jlong handle) {
    PdfGenerator* generator = nullptr;
    if (FindObject(handle, generator, NO_GENERATOR)) {
        generator->EndDrawing();
    }
}

STATIC_NATIVE(void, nativeClose, jlong handle) {
    PdfGenerator* generator = nullptr;
    if (FindObject(handle, generator, NO_GENERATOR)) {
        generator->Close();
    }
}

STATIC_NATIVE(void, nativeWriteTo, jlong handle, jobject stream, jbyteArray buffer) {
    PdfGenerator* generator = nullptr;
    if (FindObject(handle, generator, NO_PDF_GENERATOR) &&
        Check(stream != nullptr && buffer != nullptr,
              "PdfGenerator jni: outputStream or buffer is nullptr")) {
        OutputStream output(env, stream, buffer);
        generator->WriteTo(output);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PdfGenerator_00024PdfGeneratorCleaner

STATIC_NATIVE(void, nativePdfGeneratorRelease, jlong handle) {
    PdfGenerator* generator = nullptr;
    if (FindObject(handle, generator, NO_PDF_GENERATOR)) {
        delete generator;
    }
}
