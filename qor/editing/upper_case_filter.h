#pragma once

#include <string>

#include "qor/editing/input_filter.h"

namespace KIVO::QOR {

/// Converts a new text to upper case. This can make it longer: ß becomes SS.
class UpperCaseFilter : public InputFilter {
public:
    /// An empty locale stands for the default one.
    explicit UpperCaseFilter(const std::u16string& locale = {});

    bool Filter(std::u16string& source, const StringIndex& sourceRange, const std::u16string& dest,
                const StringIndex& destRange) override;
    bool Filter(RichText& source, const StringIndex& sourceRange, const RichText& dest,
                const StringIndex& destRange) override;

private:
    std::string locale_;
};

}  // namespace KIVO::QOR
