// Where the cursor stands, and where it goes.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "platform/minikin/GraphemeBreak.h"
#include "platform/minikin/Measurement.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

template <typename... Arguments>
void Trace([[maybe_unused]] const char* format, [[maybe_unused]] Arguments... arguments) {
    if constexpr (TextUtils::IS_DEBUG_LOG_ON) {
        Logger("QOR_TEXT").Output(Logger::DEBUG, format, static_cast<int>(arguments)...);
    }
}

}  // namespace

float ConstLayout::GetCursorPosition(const LineInfo& line, uint32_t offset) const {
    if (line.cursorPositions.empty()) {
        ComputeCursorInfos(line);
    }
    return line.cursorPositions[std::clamp(offset, line.start, line.end) - line.start];
}

void ConstLayout::ComputeCursorInfos(const LineInfo& line) const {
    std::vector<float>& positions = line.cursorPositions;
    positions.resize(line.end - line.start + 1);
    Trace("[ConstLayout] ComputeCursorInfos: runSize[%d], charCount[%d], cursorCount[%d]",
          line.runs.size(), line.end - line.start, positions.size());
    float x = 0;
    for (const TextRunInfo& run : line.runs) {
        Trace("[ConstLayout] ComputeCursorInfos: RunInfo[%d]~[%d], isRtl[%d]", run.start, run.end,
              run.isRtl);
        const uint32_t length = run.end - run.start;
        float* const own = &positions[run.start - line.start];
        minikin::getRunAdvances(&advances_[run.start], GetUnits(), run.start, length, own);
        // A run against the line's direction is read from its far edge, but its first offset is
        // also the end of what stands before it, and stays there.
        const float next = x + line.GetSign() * run.width;
        const float origin = run.isRtl == line.isRtl ? x : next;
        own[0] = x;
        for (uint32_t k = 1; k < length; ++k) {
            own[k] = run.isRtl ? origin - own[k] : origin + own[k];
        }
        x = next;
    }
    positions.back() = line.GetSign() * line.fullWidth;
}

bool ConstLayout::IsSamePlace(const LineInfo& line, uint32_t a, uint32_t b) const {
    return NearlyEqual(GetCursorPosition(line, a), GetCursorPosition(line, b));
}

bool ConstLayout::IsClusterEdge(const LineInfo& line, uint32_t offset) const {
    return minikin::GraphemeBreak::isGraphemeBreak(advances_.data() + line.start, GetUnits(),
                                                   line.start, line.end - line.start, offset);
}

uint32_t ConstLayout::GetClusterStart(const LineInfo& line, uint32_t offset) const {
    while (!IsClusterEdge(line, offset)) {
        --offset;
    }
    return offset;
}

// Between offsets and points. --------------------------------------------------------------------

float ConstLayout::GetCursorXPosByOffset(uint32_t offset) const {
    if (lines_.empty()) {
        return 0;
    }
    const LineInfo& line = lines_[GetLineIndexByCharIndex(offset)];
    return line.startX + GetCursorPosition(line, offset);
}

Vector2<float> ConstLayout::GetCursorCoordsByOffset(uint32_t offset) const {
    return {GetCursorXPosByOffset(offset), GetLineStartY(GetLineIndexByCharIndex(offset))};
}

uint32_t ConstLayout::GetCursorOffsetByXPos(uint32_t line, float x) const {
    if (line >= lines_.size()) {
        return 0;
    }
    const LineInfo& info = lines_[line];
    // Floats would round the distances from a point far away to one.
    const double wanted = double{x} - info.startX;
    uint32_t nearest = info.start;
    double shortest = HUGE_VAL;
    for (uint32_t offset = info.start; offset <= info.end; ++offset) {
        const double distance = std::fabs(GetCursorPosition(info, offset) - wanted);
        if (distance <= shortest + EPSILON && IsClusterEdge(info, offset)) {
            nearest = offset;
            shortest = distance;
        }
    }
    return nearest;
}

uint32_t ConstLayout::GetCursorOffsetByCoords(float x, float y) const {
    return GetCursorOffsetByXPos(GetLineIndexByYPos(y), x);
}

// Steps. -----------------------------------------------------------------------------------------

uint32_t ConstLayout::GetOffsetByMoveDirection(uint32_t offset,
                                               CursorMoveDirection direction) const {
    const uint32_t target = Move(offset, direction);
    Trace("[ConstLayout][GetOffsetByMoveDirection] dir[%d], frome[%d]to[%d]", direction, offset,
          target);
    return target;
}

uint32_t ConstLayout::Move(uint32_t offset, CursorMoveDirection direction) const {
    switch (direction) {
        case CursorMoveDirection::LEFT:
        case CursorMoveDirection::RIGHT: {
            if (lines_.empty()) {
                return offset;
            }
            const bool rtl = lines_[GetLineIndexByCharIndex(offset)].isRtl;
            const bool forwards = rtl == (direction == CursorMoveDirection::LEFT);
            return forwards ? StepAfter(offset) : StepBefore(offset);
        }
        case CursorMoveDirection::UP:
        case CursorMoveDirection::DOWN:
            return MoveVertically(offset, direction == CursorMoveDirection::UP);
        case CursorMoveDirection::BEFORE:
            return StepBefore(offset);
        case CursorMoveDirection::AFTER:
            return StepAfter(offset);
    }
    return 0;
}

uint32_t ConstLayout::MoveVertically(uint32_t offset, bool up) const {
    const uint32_t line = GetLineIndexByCharIndex(offset);
    if (up ? line == 0 : line + 1 >= GetLineCount()) {
        return up ? 0 : GetLength();
    }
    return GetCursorOffsetByXPos(up ? line - 1 : line + 1, GetCursorXPosByOffset(offset));
}

uint32_t ConstLayout::StepAfter(uint32_t offset) const {
    if (offset >= GetLength() || lines_.empty()) {
        return std::min(offset, GetLength());
    }
    const uint32_t index = GetLineIndexByCharIndex(offset);
    const LineInfo& line = lines_[index];
    offset = std::min(offset, line.end);
    if (IsSamePlace(line, offset, line.end)) {
        return index + 1 < lines_.size() ? lines_[index + 1].start : offset;
    }
    uint32_t moved = offset + 1;
    while (moved < line.end && IsSamePlace(line, moved, offset)) {
        ++moved;
    }
    uint32_t target = moved;
    while (target < line.end && IsSamePlace(line, target + 1, moved)) {
        ++target;
    }
    // In a run against the line's direction, that may be inside a cluster: in the one stepped over,
    // or in the one after it.
    if (const uint32_t edge = GetClusterStart(line, target); edge >= moved) {
        return edge;
    }
    while (!IsClusterEdge(line, target)) {
        ++target;
    }
    return target;
}

uint32_t ConstLayout::StepBefore(uint32_t offset) const {
    if (lines_.empty()) {
        return offset;
    }
    const uint32_t index = GetLineIndexByCharIndex(offset);
    const LineInfo& line = lines_[index];
    offset = std::min(offset, line.end);
    if (!IsSamePlace(line, offset, line.start)) {
        return StepBeforeInLine(line, offset);
    }
    if (index == 0) {
        return offset;
    }
    const LineInfo& previous = lines_[index - 1];
    const bool crossesLineFeed = previous.paragraphIndex != line.paragraphIndex;
    return crossesLineFeed ? GetClusterStart(line, offset - 1)
                           : StepBeforeInLine(previous, previous.end);
}

uint32_t ConstLayout::StepBeforeInLine(const LineInfo& line, uint32_t offset) const {
    uint32_t target = offset;
    while (target > line.start && IsSamePlace(line, target, offset)) {
        --target;
    }
    return GetClusterStart(line, target);
}

}  // namespace KIVO::QOR
