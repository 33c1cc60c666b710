#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace minikin {
class MeasuredText;
class MeasuredTextBuilder;
}  // namespace minikin

namespace KIVO::QOR {

class QORPaint;

/// A measured paragraph: one advance for each UTF-16 unit.
class MeasuredText {
public:
    /// Null makes one without advances.
    explicit MeasuredText(std::shared_ptr<minikin::MeasuredText> measured = nullptr)
        : measured_(std::move(measured)) {}

    const std::shared_ptr<minikin::MeasuredText>& GetMinikinMeasuredText() const {
        return measured_;
    }
    size_t GetSize() const;
    /// 0 beyond the size.
    float GetCharWidthAt(size_t index) const;
    /// The advances from this one on; null beyond the size.
    const float* GetAdvances(size_t index) const;

private:
    std::shared_ptr<minikin::MeasuredText> measured_;
};

/// Collects the style runs of a paragraph, whose text it copies, and measures them.
class MeasuredTextBuilder {
public:
    /// Each byte becomes a unit, widened with its sign.
    explicit MeasuredTextBuilder(const std::string& text);
    /// Each character becomes a unit, cut to its low 16 bits.
    explicit MeasuredTextBuilder(const std::wstring& text);
    /// Null is logged, and measures nothing.
    MeasuredTextBuilder(const char16_t* text, size_t length);
    ~MeasuredTextBuilder();

    /// The next `length` units.
    void AppendStyleRun(const QORPaint& paint, uint32_t length, bool isRtl);
    MeasuredText Build();

    /// The units that a text of bytes stands for here.
    static std::u16string WidenBytes(const std::string& text);

private:
    std::u16string text_;
    std::unique_ptr<minikin::MeasuredTextBuilder> runs_;
    uint32_t end_ = 0;
};

/// The measured paragraphs of a text, asked by offsets into the whole.
class MeasuredTextUnion {
public:
    void AddMeasuredText(MeasuredText part);
    void Clear();

    /// 0 beyond the total.
    float GetCharWidthAt(size_t index) const;
    /// The advances from this one to the end of its paragraph; null beyond the total.
    const float* GetAdvances(size_t index) const;

private:
    struct Part {
        size_t start;
        MeasuredText measured;
    };

    std::vector<Part> parts_;
    size_t total_ = 0;
};

}  // namespace KIVO::QOR
