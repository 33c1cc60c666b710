/*
 * Records each page as a picture and builds a PDF document from the pictures only in WriteTo,
 * which leaves the records in place. Between BeginDrawing and EndDrawing, `current_` points to the
 * newest element of `pages_`.
 */
#include "qorcoreui_adapter/pdf/pdf_generator.h"

#include <new>
#include <tuple>
#include <vector>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/pdf/document.h"

namespace KIVO::QOR {

std::unique_ptr<CanvasHolder> PdfGenerator::BeginDrawing(int pageWidth, int pageHeight,
                                                         const SkIRect& content) {
    current_ = &pages_.emplace_back();
    current_->content = SkRect::Make(content);
    current_->size = {pageWidth, pageHeight};
    QORPicture& picture = current_->picture;
    // The width can exceed an int: edges at -20 and INT32_MAX are 2147483667 apart, which is cut
    // to INT32_MAX.
    SkCanvas* canvas =
        picture.BeginRecording(SaturatedInt(content.width64()), SaturatedInt(content.height64()));
    // Even if this is null, `current_` stays set, so Close refuses to work until EndDrawing is
    // called.
    return std::unique_ptr<CanvasHolder>(new (std::nothrow)
                                             CanvasHolder(canvas, picture.GetRecordingFlag()));
}

void PdfGenerator::EndDrawing() {
    if (current_ != nullptr) {
        current_->picture.EndRecording();
        current_ = nullptr;
    }
}

void PdfGenerator::Close() {
    // Clearing the list now would leave `current_` dangling.
    if (current_ != nullptr) {
        LogError("PdfGenerator: current page is not nullptr");
        return;
    }
    pages_.clear();
}

void PdfGenerator::WriteTo(SkWStream& stream) const {
    // Writes from a copy of the pages. The stream calls the host, which may change this generator.
    std::vector<std::tuple<SkISize, SkRect, sk_sp<SkPicture>>> pages;
    for (const PageRecord& page : pages_) {
        // The sk_sp keeps the picture alive even if the host deletes the page during writing.
        pages.emplace_back(page.size, page.content, page.picture.GetSkPicture());
    }
    Pdf::Document document(stream);
    for (const auto& [size, content, picture] : pages) {
        document.AddPage(size, content, picture.get());
    }
    document.Close();
}

}  // namespace KIVO::QOR
