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
    /// If `measured` is null, there are no advances.
    explicit MeasuredText(std::shared_ptr<minikin::MeasuredText> measured = nullptr)
        : measured_(std::move(measured)) {}

    const std::shared_ptr<minikin::MeasuredText>& GetMinikinMeasuredText() const {
        return measured_;
    }
    size_t GetSize() const;
    /// Returns 0 for an index beyond the text.
    float GetCharWidthAt(size_t index) const;
    /// Returns the advances from `index` on, or null beyond the text.
    const float* GetAdvances(size_t index) const;

private:
    std::shared_ptr<minikin::MeasuredText> measured_;
};

/// Measures a paragraph. Append a style run for each part of it, then call Build. Copies the text.
class MeasuredTextBuilder {
public:
    /// Each byte becomes one unit: UTF-8 is not decoded.
    explicit MeasuredTextBuilder(const std::string& text);
    /// Each wide character becomes one unit, of its low 16 bits.
    explicit MeasuredTextBuilder(const std::wstring& text);
    /// If `text` is null, logs an error. Build then returns an empty result.
    MeasuredTextBuilder(const char16_t* text, size_t length);
    ~MeasuredTextBuilder();

    /// Sets the paint and the direction of the next `length` units.
    void AppendStyleRun(const QORPaint& paint, uint32_t length, bool isRtl);
    MeasuredText Build();

    /// Converts a string as the constructor does. A byte is extended with its sign: 0x80 becomes
    /// 0xFF80.
    static std::u16string WidenBytes(const std::string& text);

private:
    std::u16string text_;
    std::unique_ptr<minikin::MeasuredTextBuilder> runs_;
    uint32_t end_ = 0;
};

/// The measured paragraphs of a text. Indices count from the start of the text.
class MeasuredTextUnion {
public:
    void AddMeasuredText(MeasuredText part);
    void Clear();

    /// Returns 0 for an index beyond the text.
    float GetCharWidthAt(size_t index) const;
    /// Returns the advances from `index` to the end of its paragraph, or null beyond the text.
    const float* GetAdvances(size_t index) const;

private:
    struct Part {
        size_t start;
        MeasuredText measured;
    };

    std::vector<Part> parts_;
    size_t length_ = 0;
};

}  // namespace KIVO::QOR
