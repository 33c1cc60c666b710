#pragma once

#include <string>

#include "include/core/SkPicture.h"
#include "include/core/SkStream.h"
#include "qorcoreui_adapter/pdf/page_writer.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {

/// Writes a PDF document without metadata to a stream, page by page. Writes nothing more after the
/// stream has refused a write.
class Document {
public:
    explicit Document(SkWStream& stream) : stream_(stream) {}
    Document(const Document&) = delete;
    Document& operator=(const Document&) = delete;

    /// In points. The picture, which may be null, is drawn into the part of `content` that lies on
    /// the page, from that part's corner. A page without a positive size is left out; no side
    /// gets longer than MAX_COORDINATE.
    void AddPage(SkISize size, const SkRect& content, const SkPicture* picture);
    /// Writes the rest and flushes the stream. To be called once.
    void Close();

private:
    void BeginPage(SkISize size);
    void WriteToStream();

    SkWStream& stream_;
    bool hasFailed_ = false;
    std::string bytes_;               // written by cairo, but not yet to the stream
    Owned<cairo_surface_t> surface_;  // from the first page on
    PageWriter writer_;
};

}  // namespace KIVO::QOR::Pdf
