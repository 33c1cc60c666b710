/*
 * Lets the host create PDF output through a PdfGenerator that it holds as a number.
 * nativeBeginDrawing hands out a canvas for a page size and content area, and nativeWriteTo sends
 * the output to a host stream. The cleaner's function deletes the generator.
 */
#include "kivo_qor_render_PdfGenerator.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/jni/native.h"
#include "qorcoreui_adapter/jni/output_stream.h"
#include "qorcoreui_adapter/pdf/pdf_generator.h"

using namespace KIVO::QOR;

namespace {

constexpr Receiver<PdfGenerator> SELF{"PdfGenerator jni: generator is nullptr"};
/// nativeWriteTo and nativePdfGeneratorRelease log this message for handle 0, instead of the above.
constexpr const char* NO_PDF_GENERATOR = "PdfGenerator jni: PdfGenerator is nullptr";

}  // namespace

#define NATIVE_CLASS kivo_qor_render_PdfGenerator

STATIC_NATIVE(jlong, nativeCreatePdfGenerator) {
    return ToHandle(new PdfGenerator());
}

STATIC_NATIVE(jlong, nativeBeginDrawing, jlong handle, jint pageWidth, jint pageHeight, jint left,
              jint top, jint right, jint bottom) {
    PdfGenerator* generator = SELF(handle);
    if (generator == nullptr) {
        return 0;
    }
    // The content area is given by its edges: 10, 20, 210, 320 make it 200 wide and 300 high.
    const SkIRect content = SkIRect::MakeLTRB(left, top, right, bottom);
    // release() gives the canvas up to the host, which from then on owns it through the handle.
    return ToHandle(generator->BeginDrawing(pageWidth, pageHeight, content).release(),
                    "PdfGenerator jni: new Canvas failed");
}

CALL(void, nativeEndDrawing, EndDrawing)
CALL(void, nativeClose, Close)

STATIC_NATIVE(void, nativeWriteTo, jlong handle, jobject stream, jbyteArray buffer) {
    PdfGenerator* generator = nullptr;
    if (SELF.Find(handle, generator, NO_PDF_GENERATOR) &&
        RequireTrue(stream != nullptr && buffer != nullptr,
                    "PdfGenerator jni: outputStream or buffer is nullptr")) {
        // Lives only for this call, because JNI's env and local references end with it.
        OutputStream output(env, stream, buffer);
        generator->WriteTo(output);
    }
}

#undef NATIVE_CLASS
#define NATIVE_CLASS kivo_qor_render_PdfGenerator_00024PdfGeneratorCleaner

STATIC_NATIVE(void, nativePdfGeneratorRelease, jlong handle) {
    delete SELF(handle, NO_PDF_GENERATOR);
}
