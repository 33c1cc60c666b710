#pragma once

#include <list>
#include <memory>

#include "include/core/SkRect.h"
#include "include/core/SkStream.h"
#include "qorcoreui_adapter/paint/qor_picture.h"

namespace KIVO::QOR {

class CanvasHolder;

/// Records pages and writes them as one PDF document, as often as asked. Sizes are in points.
///
/// Used by one thread at a time.
class PdfGenerator {
public:
    /// Adds a page and returns the canvas for its content, whose corner is at 0, 0; null without
    /// memory. The canvas draws nothing once its page has ended or is gone. A page that is still
    /// being drawn is never finished, and stays blank.
    std::unique_ptr<CanvasHolder> BeginDrawing(int pageWidth, int pageHeight,
                                               const SkIRect& content);
    /// Does nothing when no page is being drawn.
    void EndDrawing();
    /// Drops all pages. Logs and keeps them while one is being drawn.
    void Close();

    /// Pages that are not finished come out blank; those without a positive size are left out.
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
