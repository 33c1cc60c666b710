#include "qorcoreui/task/render_task_text_layer.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "qorcoreui_adapter/canvas/canvas_holder.h"
#include "qorcoreui_adapter/paint/qor_shader.h"

namespace KIVO::QOR {

namespace {

/// The alpha of the paint itself comes on top when a shader is drawn.
uint32_t WithAlpha(uint32_t argb, float alpha) {
    return static_cast<uint32_t>(std::clamp(alpha, 0.0f, 1.0f) * 255) << 24 | (argb & 0xFFFFFF);
}

/// How opaque a run is along its way through the view, at four places from its start to its end.
struct FadeArea {
    std::array<float, 4> positions;
    std::array<float, 4> alphas;
};

/// For a run that shows at least in part.
FadeArea CalculateRichTextFadeArea(float start, float end, const EdgeWidths& lengths,
                                   float viewWidth) {
    FadeArea area{{start, start, end, end}, {1, 1, 1, 1}};
    auto& [positions, alphas] = area;

    const float leftEnd = std::trunc(lengths.left);
    const bool fadesLeft = lengths.left > EPSILON && start <= leftEnd;
    if (fadesLeft) {
        positions[0] = std::max(start, 0.0f);
        alphas[0] = positions[0] / lengths.left;
        positions[1] = std::min(end, leftEnd);
        alphas[1] = end <= leftEnd ? end / lengths.left : 1;
    }

    const float rightStart = std::trunc(viewWidth - lengths.right);
    const bool fadesRight = lengths.right > EPSILON && end >= rightStart;
    if (fadesRight) {
        positions[2] = std::max(start, rightStart);
        alphas[2] = start <= rightStart ? 1 : (viewWidth - start) / lengths.right;
        positions[3] = std::min(end, viewWidth);
        alphas[3] = (viewWidth - positions[3]) / lengths.right;
    }

    // What a glyph hangs out of the run is as opaque as the end that it hangs from.
    if (!fadesLeft) {
        alphas[0] = alphas[1] = alphas[2];
    }
    if (!fadesRight) {
        alphas[2] = alphas[3] = alphas[1];
    }
    return area;
}

void SetHorizontalGradient(QORPaint& paint, float from, float to, const std::vector<float>& stops,
                           const std::vector<uint32_t>& colors) {
    const QORLinearGradientShader shader(nullptr, {{from, 0}, {to, 0}}, stops, colors, 0);
    paint.SetShader(&shader);
}

void SetRichTextShader(QORPaint& paint, const FadeArea& area, float origin) {
    const auto& [positions, alphas] = area;
    if (std::ranges::min(alphas) >= 1) {
        return;
    }
    const float width = positions[3] - positions[0];
    std::vector<float> stops;
    std::vector<uint32_t> colors;
    for (size_t i = 0; i < positions.size(); ++i) {
        stops.push_back((positions[i] - positions[0]) / width);
        colors.push_back(WithAlpha(paint.GetColor(), alphas[i]));
    }
    SetHorizontalGradient(paint, positions[0] - origin, positions[3] - origin, stops, colors);
}

}  // namespace

std::unique_ptr<RenderTaskTextLayer> RenderTaskTextLayer::Create() {
    return std::make_unique<RenderTaskTextLayer>();
}

void RenderTaskTextLayer::SetTextInfo(const TextInfo& info) {
    textInfo_ = info;
    SetDirty();
}

void RenderTaskTextLayer::SetRenderPlugin(std::shared_ptr<ILayoutRenderPlugin> plugin) {
    if (plugin == nullptr) {
        LogError("The render plugin is null!");
        return;
    }
    plugin_ = std::move(plugin);
    SetDirty();
}

void RenderTaskTextLayer::SetAutoScrollInfo(const AutoScrollInfo& info) {
    autoScroll_ = info;
    SetDirty();
}

void RenderTaskTextLayer::SetSelection(uint32_t start, uint32_t end, Colors::RgbColor color) {
    if (plugin_ == nullptr) {
        LogError("Only render plugin support text selection!");
        return;
    }
    plugin_->SetSelection(start, end, color);
    SetDirty();
}

void RenderTaskTextLayer::SetText(const std::u16string& text) {
    text_ = text;
    SetDirty();
}

void RenderTaskTextLayer::SetPaint(const QORPaint& paint) {
    paint_ = paint;
    SetDirty();
}

void RenderTaskTextLayer::SetFadeBoundaryWidth(int width) {
    fadeBoundaryWidth_ = width;
    SetDirty();
}

void RenderTaskTextLayer::OnRender(CanvasHolder& holder) {
    if (plugin_ == nullptr && textInfo_.GetLineCount() == 0) {
        LogWarn("No text or a null string or no render plugin was set");
        return;
    }
    OnDrawText(holder, GetArea());
}

void RenderTaskTextLayer::OnDrawText(CanvasHolder& holder, const Rect& area) {
    if (IsScrolling()) {
        if (autoScroll_.firstVisible) {
            DrawCopy(holder, area, autoScroll_.firstOffset);
        }
        if (autoScroll_.secondVisible) {
            DrawCopy(holder, area, autoScroll_.secondOffset);
        }
        return;
    }
    if (plugin_ != nullptr) {
        holder.Save();
        holder.Translate(paint_.GetPosition().x, 0);
        DrawByPlugin(holder, area, 0);
        holder.Restore();
        return;
    }
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    if (!textInfo_.IsRichText()) {
        for (const TextLine& line : lines) {
            SetShader({line.leftOverflow, line.rightOverflow}, 0);
            DrawLine(holder, line);
        }
        return;
    }
    if (IsSingleLine()) {
        DrawRichLinesInARow(holder, 0);
        return;
    }
    for (size_t i = 0; i < lines.size(); ++i) {
        holder.DrawText(textInfo_.GetPaint(i), lines[i].text, lines[i].x, lines[i].y,
                        lines[i].decoration);
    }
}

bool RenderTaskTextLayer::IsScrolling() const {
    return paint_.GetTruncationMode() == QORPaint::MARQUEE && autoScroll_.scrolling;
}

bool RenderTaskTextLayer::IsSingleLine() const {
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    return std::is_sorted(lines.begin(), lines.end(),
                          [](const TextLine& a, const TextLine& b) { return a.x < b.x; });
}

void RenderTaskTextLayer::DrawCopy(CanvasHolder& holder, const Rect& area, float offset) {
    holder.Save();
    holder.Translate(offset, 0);
    if (plugin_ != nullptr) {
        DrawByPlugin(holder, area, offset);
    } else if (textInfo_.IsRichText()) {
        DrawRichLinesInARow(holder, offset);
    } else {
        DrawMovedLines(holder, offset);
    }
    holder.Restore();
}

void RenderTaskTextLayer::DrawByPlugin(CanvasHolder& holder, const Rect& area, float offset) {
    plugin_->SetFadeEffectExecutor([this, offset](float x, float width, QORPaint& paint) {
        BuildFadeEffect(x, width, offset, paint);
    });
    plugin_->OnRender(holder, area);
    // The layout may keep the plugin longer than this task.
    plugin_->SetFadeEffectExecutor(nullptr);
}

void RenderTaskTextLayer::DrawMovedLines(CanvasHolder& holder, float offset) {
    for (const TextLine& line : textInfo_.GetLines()) {
        SetShader(GetOverhang(line.x + offset, line.width), offset);
        DrawLine(holder, line);
    }
}

void RenderTaskTextLayer::DrawRichLinesInARow(CanvasHolder& holder, float offset) const {
    const std::vector<TextLine>& lines = textInfo_.GetLines();
    float left = lines.front().x;
    float right = left;
    for (const TextLine& line : lines) {
        left = std::min(left, line.x);
        right = std::max(right, line.x + line.width);
    }
    const EdgeWidths cut = GetOverhang(left + offset, right - left);
    for (size_t i = 0; i < lines.size(); ++i) {
        const TextLine& line = lines[i];
        QORPaint paint = textInfo_.GetPaint(i);
        if (FadeRun(paint, line.x + offset, line.width, cut, offset)) {
            holder.DrawText(paint, line.text, line.x, line.y, line.decoration);
        }
    }
}

void RenderTaskTextLayer::DrawLine(CanvasHolder& holder, const TextLine& line) {
    paint_.SetSubpixel(true);
    holder.DrawText(paint_, line.text, line.x, line.y, line.decoration);
}

void RenderTaskTextLayer::SetShader(const EdgeWidths& cut, float offset) {
    const bool fits = NearlyEqual(cut.left, 0) && NearlyEqual(cut.right, 0);
    if (fits || fadeBoundaryWidth_ <= 0 || width_ <= 0) {
        paint_.SetShader(nullptr);
        return;
    }
    const auto width = static_cast<float>(width_);
    const auto fade = static_cast<float>(std::min(fadeBoundaryWidth_, width_ / 2));
    const uint32_t opaque = WithAlpha(paint_.GetColor(), 1);
    const uint32_t transparent = WithAlpha(paint_.GetColor(), 0);
    SetHorizontalGradient(
        paint_, -offset, width - offset,
        {0, std::min(fade, cut.left) / width, 1 - std::min(fade, cut.right) / width, 1},
        {transparent, opaque, opaque, transparent});
}

void RenderTaskTextLayer::BuildFadeEffect(float x, float width, float offset,
                                          QORPaint& paint) const {
    if (IsScrolling()) {
        const float start = x + offset;
        FadeRun(paint, start, width, GetOverhang(start, width), offset);
    }
}

EdgeWidths RenderTaskTextLayer::GetOverhang(float start, float width) const {
    return {std::max(-start, 0.0f), std::max(start + width - static_cast<float>(width_), 0.0f)};
}

bool RenderTaskTextLayer::FadeRun(QORPaint& paint, float start, float width, const EdgeWidths& cut,
                                  float offset) const {
    const auto viewWidth = static_cast<float>(width_);
    const float end = start + width;
    if (NearlyEqual(width, 0) || end <= 0 || start >= viewWidth) {
        return false;
    }
    const auto longest = static_cast<float>(std::max(fadeBoundaryWidth_, 0));
    const EdgeWidths lengths{std::min(cut.left, longest), std::min(cut.right, longest)};
    SetRichTextShader(paint, CalculateRichTextFadeArea(start, end, lengths, viewWidth), offset);
    return true;
}

}  // namespace KIVO::QOR
