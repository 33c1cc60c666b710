#pragma once

#include <list>
#include <memory>

#include "include/core/SkRect.h"
#include "include/core/SkStream.h"
#include "qorcoreui_adapter/paint/qor_picture.h"

namespace KIVO::QOR {

class CanvasHolder;

/// Records pages. WriteTo writes all of them as one PDF document, and may be called several times.
/// Sizes are in points.
///
/// Only one thread may use a generator at a time.
class PdfGenerator {
public:
    /// Adds a page and returns a canvas for its content, or null if there is not enough memory. The
    /// top left corner of `content` is at (0, 0) of the canvas. After EndDrawing, or when the page
    /// no longer exists, the canvas draws nothing.
    ///
    /// If another page is still being drawn, that page stays blank.
    std::unique_ptr<CanvasHolder> BeginDrawing(int pageWidth, int pageHeight,
                                               const SkIRect& content);
    /// Does nothing if no page is being drawn.
    void EndDrawing();
    /// Deletes all pages. If a page is being drawn, only logs an error.
    void Close();

    /// Writes a document with all pages. A page that is still being drawn is blank. A page without
    /// a positive width and height is left out.
    void WriteTo(SkWStream& stream) const;

private:
    struct PageRecord {
        QORPicture picture;
        SkRect content;
        SkISize size;
    };

    PageRecord* current_ = nullptr;
    std::list<PageRecord> pages_;
};

}  // namespace KIVO::QOR
