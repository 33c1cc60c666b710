#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/minikin/LineBreaker.h"

namespace KIVO::QOR {

class MeasuredText;

/// Breaks a measured paragraph into lines of one width: greedily, without hyphens or tab stops.
class LineBreaker {
public:
    /// The lines of a paragraph. An index beyond them is logged and returns 0.
    class Result {
    public:
        void SetLineBreakResult(minikin::LineBreakResult lines) { lines_ = std::move(lines); }

        size_t GetLineCount() const { return lines_.breakPoints.size(); }
        /// Where the line ends in its paragraph.
        int GetLineBreakOffset(size_t line) const;
        /// Without the spaces at its end.
        float GetLineWidth(size_t line) const;
        float GetLineAscent(size_t line) const;
        float GetLineDescent(size_t line) const;

    private:
        minikin::LineBreakResult lines_;
    };

    /// The lines of all paragraphs of a text, counted through. An index beyond them returns 0.
    class ResultUnion {
    public:
        void AddResult(Result result);
        void Clear() { *this = ResultUnion(); }

        size_t GetLineCount() const { return lineCount_; }
        /// Where the line ends in the whole text.
        int GetLineBreakOffset(size_t line) const;
        float GetLineWidth(size_t line) const { return Ask(&Result::GetLineWidth, line); }
        float GetLineAscent(size_t line) const { return Ask(&Result::GetLineAscent, line); }
        float GetLineDescent(size_t line) const { return Ask(&Result::GetLineDescent, line); }

    private:
        struct Part {
            size_t firstLine;
            int start;
            Result result;
        };

        /// Null beyond the lines.
        const Part* FindPart(size_t line) const;
        float Ask(float (Result::*query)(size_t) const, size_t line) const;

        std::vector<Part> parts_;
        size_t lineCount_ = 0;
        int length_ = 0;
    };

    /// The text is the one that was measured, and is read as MeasuredTextBuilder reads it. No
    /// lines, and a log line, for a null text or one that was not measured.
    Result ComputeLineBreaks(const MeasuredText& measured, const std::string& text,
                             float width) const;
    Result ComputeLineBreaks(const MeasuredText& measured, const std::wstring& text,
                             float width) const;
    Result ComputeLineBreaks(const MeasuredText& measured, const char16_t* text, size_t length,
                             float width) const;
};

}  // namespace KIVO::QOR
