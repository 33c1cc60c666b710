#pragma once

#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/text_form.h"

namespace KIVO::QOR {

/// Applies all attributes of a text form. Those that were not set there have default values.
class TextFormRichStyle : public PaintRichStyle, public UpdateLineHeightCapability {
public:
    explicit TextFormRichStyle(const TextForm& form);

    /// The text size of a sub- or superscript is half the ascent of the paint. The text size in the
    /// text form is ignored then.
    void UpdatePaint(QORPaint& paint) const override;
    void UpdateLineHeight(QORPaint::FontMetrics& metrics) const override;
    const TextForm& GetTextForm() const { return form_; }

private:
    TextForm form_;
};

}  // namespace KIVO::QOR
