/*
 * Turns pictures into PDF pages with a single cairo surface and passes cairo's output to a Skia
 * stream. AddPage opens the surface or sets its size for the next page, then PageCanvas splits the
 * picture into drawings, which PageWriter writes. The output gathers in `bytes_` until
 * WriteToStream moves it on, after each page and again in Close. Once a write has failed,
 * `hasFailed_` stays set and the stream gets nothing more.
 */
#include "qorcoreui_adapter/pdf/document.h"

#include <cairo-pdf.h>

#include <algorithm>
#include <string_view>

#include "base/logger.h"
#include "qorcoreui_adapter/pdf/page_canvas.h"

namespace KIVO::QOR::Pdf {
namespace {

/// A document without pages. Cairo can't write one: it would add a blank page.
constexpr std::string_view EMPTY_DOCUMENT =
    "%PDF-1.5\n"
    "1 0 obj\n<< /Type /Catalog /Pages 2 0 R >>\nendobj\n"
    "2 0 obj\n<< /Type /Pages /Kids [] /Count 0 >>\nendobj\n"
    "xref\n0 3\n"
    "0000000000 65535 f \n"
    "0000000009 00000 n \n"
    "0000000058 00000 n \n"
    "trailer\n<< /Size 3 /Root 1 0 R >>\n"
    "startxref\n110\n%%EOF\n";

cairo_status_t Append(void* bytes, const unsigned char* data, unsigned length) {
    static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(data), length);
    return CAIRO_STATUS_SUCCESS;
}

/// Removes the reference to the metadata, in which cairo names itself as the producer. It stands in
/// the document's last part, so the offsets that the document contains stay right.
void RemoveMetadata(std::string& bytes) {
    const size_t start = bytes.rfind("/Info ");
    if (start != std::string::npos) {
        bytes.erase(start, bytes.find('\n', start) - start);
    }
}

// Only logs and leaves `hasFailed_` alone, so whatever cairo did produce is still passed to the
// stream.
void LogIfFailed(cairo_status_t status) {
    if (status != CAIRO_STATUS_SUCCESS) {
        LogError("PdfGenerator: the document is incomplete: %s", cairo_status_to_string(status));
    }
}

}  // namespace

void Document::AddPage(SkISize size, const SkRect& content, const SkPicture* picture) {
    if (hasFailed_ || size.isEmpty()) {
        return;
    }
    size = {std::min(size.width(), MAX_COORDINATE), std::min(size.height(), MAX_COORDINATE)};
    BeginPage(size);
    const Owned<cairo_t> context(cairo_create(surface_.get()));
    SkRect area = SkRect::Make(size);
    // Without an overlap the page stays blank, but it is still added. On a page 100 points wide,
    // content from x = -10 to 50 becomes 0 to 50, and the picture's left edge is drawn at 0.
    if (picture != nullptr && area.intersect(content)) {
        cairo_rectangle(context.get(), area.x(), area.y(), area.width(), area.height());
        cairo_clip(context.get());
        cairo_translate(context.get(), area.x(), area.y());
        writer_.WritePage(context.get(), PageCanvas::Read(*picture, area.roundOut().size()));
        LogIfFailed(cairo_status(context.get()));
    }
    cairo_surface_show_page(surface_.get());
    WriteToStream();
}

void Document::BeginPage(SkISize size) {
    if (surface_ != nullptr) {
        cairo_pdf_surface_set_size(surface_.get(), size.width(), size.height());
        return;
    }
    // Cairo keeps the address of `bytes_` and may write to it until the surface is destroyed, so
    // `bytes_` has to outlive `surface_`.
    surface_.reset(
        cairo_pdf_surface_create_for_stream(Append, &bytes_, size.width(), size.height()));
    // Without this, cairo would write the present time.
    cairo_pdf_surface_set_metadata(surface_.get(), CAIRO_PDF_METADATA_CREATE_DATE, "");
}

void Document::Close() {
    if (surface_ == nullptr) {
        bytes_ = EMPTY_DOCUMENT;
    } else {
        // Makes cairo write the rest of the file, including the trailer in which RemoveMetadata
        // searches.
        cairo_surface_finish(surface_.get());
        LogIfFailed(cairo_surface_status(surface_.get()));
        RemoveMetadata(bytes_);
    }
    WriteToStream();
    if (!hasFailed_) {
        stream_.flush();
    }
}

void Document::WriteToStream() {
    // After a failure the stream isn't called again, but `bytes_` is still emptied, so it doesn't
    // grow.
    hasFailed_ = hasFailed_ || !stream_.write(bytes_.data(), bytes_.size());
    bytes_.clear();
}

}  // namespace KIVO::QOR::Pdf
