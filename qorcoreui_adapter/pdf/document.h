#pragma once

#include <string>

#include "include/core/SkPicture.h"
#include "include/core/SkStream.h"
#include "qorcoreui_adapter/pdf/page_writer.h"
#include "qorcoreui_adapter/pdf/to_cairo.h"

namespace KIVO::QOR::Pdf {

/// Writes a PDF document without metadata to a stream, page by page. Stops writing when the stream
/// reports a failure.
class Document {
public:
    explicit Document(SkWStream& stream) : stream_(stream) {}
    Document(const Document&) = delete;
    Document& operator=(const Document&) = delete;

    /// Adds a page and draws `picture`, which may be null, within the rectangle `content`. Sizes
    /// are in points. If `content` is partly outside the page, the picture begins at the top left
    /// corner of the part on the page, as with SkDocument::beginPage.
    ///
    /// Adds nothing if `size` is empty. Limits the sides of the page to MAX_COORDINATE.
    void AddPage(SkISize size, const SkRect& content, const SkPicture* picture);
    /// Writes the end of the document and flushes the stream. Call it once.
    void Close();

private:
    void BeginPage(SkISize size);
    void WriteToStream();

    SkWStream& stream_;
    bool hasFailed_ = false;
    std::string bytes_;               // output of cairo that is not yet in the stream
    Owned<cairo_surface_t> surface_;  // null before the first page
    PageWriter writer_;
};

}  // namespace KIVO::QOR::Pdf
