#pragma once

#include <string>
#include <vector>

#include "platform/font/font_manager.h"
#include "qorcoreui/task/text_info.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR::Testing {

/// Returns a paint in which every letter, the space and the ellipsis have the same width: one cell.
/// It allows only a single line.
inline QORPaint MakeCellPaint(int size = 20) {
    FontManager::SystemFontInitialize();
    QORPaint paint;
    paint.SetFont(FontManager::MONOSPACE);
    paint.SetTextSize(size);
    paint.SetMultipleLine(false);
    return paint;
}

/// Like MakeCellPaint, but the paint allows several lines.
inline QORPaint MakeMultilineCellPaint(int size = 20) {
    QORPaint paint = MakeCellPaint(size);
    paint.SetMultipleLine(true);
    return paint;
}

/// Returns the width of `count` cells at the default size.
inline float Cells(float count) {
    return count * MakeCellPaint().MeasureText(u"a", /*rtl=*/false);
}

inline float FontHeight(const QORPaint& paint) {
    return paint.GetFontMetrics().bottom - paint.GetFontMetrics().top;
}

inline std::vector<std::wstring> TextsOf(const TextInfo& info) {
    std::vector<std::wstring> texts;
    for (const TextLine& line : info.GetLines()) {
        texts.push_back(line.text);
    }
    return texts;
}

}  // namespace KIVO::QOR::Testing
