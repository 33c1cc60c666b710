// The part of ConstLayout that places and moves the cursor.
#include <algorithm>
#include <cmath>

#include "base/logger.h"
#include "base/numbers.h"
#include "platform/minikin/Measurement.h"
#include "qor/text/paragraph/const_layout.h"
#include "qor/text/util/text_utils.h"

namespace KIVO::QOR {
namespace {

template <typename... Arguments>
void LogIfDebugging([[maybe_unused]] const char* format, [[maybe_unused]] Arguments... arguments) {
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
    LogIfDebugging("[ConstLayout] ComputeCursorInfos: runSize[%d], charCount[%d], cursorCount[%d]",
                   line.runs.size(), line.end - line.start, positions.size());
    float endBefore = 0;
    uint8_t levelBefore = line.GetLevel();
    for (auto run = line.runs.begin(), next = run; run != line.runs.end(); run = next) {
        LogIfDebugging("[ConstLayout] ComputeCursorInfos: RunInfo[%d]~[%d], isRtl[%d]", run->start,
                       run->end, run->IsRtl());
        // Neighbouring runs with the same bidi level are measured as one.
        next = std::find_if(run, line.runs.end(), [level = run->level](const TextRunInfo& other) {
            return other.level != level;
        });
        const uint32_t length = std::prev(next)->end - run->start;
        float* const runPositions = &positions[run->start - line.start];
        // First write how far each offset lies from the start of the run. Then replace these
        // distances by positions in the line.
        minikin::getRunAdvances(&laidOut_.advances[run->start], laidOut_.GetUnits(), run->start,
                                length, runPositions);
        const float start = run->GetStartX();
        const float sign = run->IsRtl() ? -1.0f : 1.0f;
        const float end = start + sign * runPositions[length];
        for (uint32_t k = 1; k < length; ++k) {
            runPositions[k] = start + sign * runPositions[k];
        }
        // Where a run of a higher level begins, such as a Hebrew word in an English line, the
        // cursor is shown at the end of the text before it.
        runPositions[0] = run->level > levelBefore ? endBefore : start;
        endBefore = end;
        levelBefore = run->level;
    }
    positions.back() = line.GetSign() * line.fullWidth;
}

bool ConstLayout::HaveSameX(const LineInfo& line, uint32_t a, uint32_t b) const {
    return NearlyEqual(GetCursorPosition(line, a), GetCursorPosition(line, b));
}

uint32_t ConstLayout::GetLastCursorOffset(uint32_t line) const {
    const LineInfo& info = laidOut_.lines[line];
    // The end of a wrapped line is also the start of the next one, where the cursor is shown.
    const bool isWrapped = line + 1 < GetLineCount() && laidOut_.lines[line + 1].start == info.end;
    return isWrapped ? StepBeforeInLine(info, info.end) : info.end;
}

// Between offsets and points. --------------------------------------------------------------------

float ConstLayout::GetCursorXPosByOffset(uint32_t offset) const {
    if (laidOut_.lines.empty()) {
        return 0;
    }
    const LineInfo& line = laidOut_.lines[GetLineIndexByCharIndex(offset)];
    return line.startX + GetCursorPosition(line, offset);
}

Vector2<float> ConstLayout::GetCursorCoordsByOffset(uint32_t offset) const {
    return {GetCursorXPosByOffset(offset), GetLineStartY(GetLineIndexByCharIndex(offset))};
}

uint32_t ConstLayout::GetCursorOffsetByXPos(uint32_t line, float x) const {
    if (line >= laidOut_.lines.size()) {
        return 0;
    }
    const LineInfo& info = laidOut_.lines[line];
    // As floats, all distances from a point far away would be rounded to the same value.
    const double wantedPosition = double{x} - info.startX;
    uint32_t nearest = info.start;
    double shortestDistance = HUGE_VAL;
    const uint32_t last = GetLastCursorOffset(line);
    for (uint32_t offset = info.start; offset <= last; ++offset) {
        const double distance = std::fabs(GetCursorPosition(info, offset) - wantedPosition);
        if (distance <= shortestDistance + EPSILON && laidOut_.IsClusterEdge(info, offset)) {
            nearest = offset;
            shortestDistance = distance;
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
    LogIfDebugging("[ConstLayout][GetOffsetByMoveDirection] dir[%d], frome[%d]to[%d]", direction,
                   offset, target);
    return target;
}

uint32_t ConstLayout::Move(uint32_t offset, CursorMoveDirection direction) const {
    switch (direction) {
        case CursorMoveDirection::LEFT:
        case CursorMoveDirection::RIGHT: {
            if (laidOut_.lines.empty()) {
                return offset;
            }
            const bool rtl = laidOut_.lines[GetLineIndexByCharIndex(offset)].isRtl;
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
    if (offset >= GetLength() || laidOut_.lines.empty()) {
        return std::min(offset, GetLength());
    }
    const uint32_t index = GetLineIndexByCharIndex(offset);
    const LineInfo& line = laidOut_.lines[index];
    offset = std::min(offset, line.end);
    // Characters without a width share their x. So a step leads to the next offset with another x.
    uint32_t next = offset;
    while (next < line.end && HaveSameX(line, next, offset)) {
        ++next;
    }
    const bool isAtLineEnd = HaveSameX(line, next, offset);
    if (!isAtLineEnd) {
        return FindNextStop(line, next);
    }
    return index + 1 < laidOut_.lines.size() ? laidOut_.lines[index + 1].start : offset;
}

uint32_t ConstLayout::FindNextStop(const LineInfo& line, uint32_t firstAtX) const {
    uint32_t lastAtX = firstAtX;
    while (lastAtX < line.end && HaveSameX(line, lastAtX + 1, firstAtX)) {
        ++lastAtX;
    }
    const uint32_t lastEdge = laidOut_.GetLastEdgeUpTo(line, lastAtX);
    if (lastEdge >= firstAtX) {
        return lastEdge;
    }
    // In a run against the line's direction, there may be no cluster edge with this x. Then the
    // cursor steps over the cluster.
    uint32_t nextEdge = lastAtX;
    while (!laidOut_.IsClusterEdge(line, nextEdge)) {
        ++nextEdge;
    }
    return nextEdge;
}

uint32_t ConstLayout::StepBefore(uint32_t offset) const {
    if (laidOut_.lines.empty()) {
        return offset;
    }
    const uint32_t index = GetLineIndexByCharIndex(offset);
    const LineInfo& line = laidOut_.lines[index];
    offset = std::min(offset, line.end);
    const uint32_t target = StepBeforeInLine(line, offset);
    if (target > line.start || !HaveSameX(line, target, offset)) {
        return target;
    }
    // The cursor is at the start of the line already.
    return index == 0 ? offset : GetLastCursorOffset(index - 1);
}

uint32_t ConstLayout::StepBeforeInLine(const LineInfo& line, uint32_t offset) const {
    uint32_t target = offset;
    while (target > line.start && HaveSameX(line, target, offset)) {
        --target;
    }
    return laidOut_.GetLastEdgeUpTo(line, target);
}

}  // namespace KIVO::QOR
