#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

#include "platform/minikin/LineBreaker.h"

namespace KIVO::QOR {

class MeasuredText;

/// Breaks a measured paragraph into lines of the same width: greedily, without hyphens or tab
/// stops.
class LineBreaker {
public:
    /// The lines of a paragraph. For a line that does not exist, functions log an error and return
    /// 0.
    class Result {
    public:
        void SetLineBreakResult(minikin::LineBreakResult lines) { lines_ = std::move(lines); }

        size_t GetLineCount() const { return lines_.breakPoints.size(); }
        /// Returns where the line ends, counted from the start of the paragraph.
        int GetLineBreakOffset(size_t line) const;
        /// Returns the width without the spaces at the end of the line.
        float GetLineWidth(size_t line) const;
        float GetLineAscent(size_t line) const;
        float GetLineDescent(size_t line) const;

    private:
        minikin::LineBreakResult lines_;
    };

    /// The lines of all paragraphs of a text. Lines and offsets count from the start of the text.
    /// For a line that does not exist, functions return 0.
    class ResultUnion {
    public:
        void AddResult(Result result);
        void Clear() { *this = ResultUnion(); }

        size_t GetLineCount() const { return lineCount_; }
        int GetLineBreakOffset(size_t line) const;
        float GetLineWidth(size_t line) const { return GetFromPart(&Result::GetLineWidth, line); }
        float GetLineAscent(size_t line) const { return GetFromPart(&Result::GetLineAscent, line); }
        float GetLineDescent(size_t line) const {
            return GetFromPart(&Result::GetLineDescent, line);
        }

    private:
        struct Part {
            size_t firstLine;
            int start;  // offset of the paragraph
            Result result;
        };

        /// Returns null for a line that does not exist.
        const Part* FindPart(size_t line) const;
        float GetFromPart(float (Result::*query)(size_t) const, size_t line) const;

        std::vector<Part> parts_;
        size_t lineCount_ = 0;
        int length_ = 0;
    };

    /// Breaks the text that was measured. Each byte or wide character of a string counts as one
    /// UTF-16 unit, as in MeasuredTextBuilder. If `text` is null or `measured` is empty, writes to
    /// the log and returns no lines.
    Result ComputeLineBreaks(const MeasuredText& measured, const std::string& text,
                             float width) const;
    Result ComputeLineBreaks(const MeasuredText& measured, const std::wstring& text,
                             float width) const;
    Result ComputeLineBreaks(const MeasuredText& measured, const char16_t* text, size_t length,
                             float width) const;
};

}  // namespace KIVO::QOR
