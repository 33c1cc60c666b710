#pragma once

#include "qor/text/rich/character_styles.h"
#include "qor/text/rich/text_form.h"

namespace KIVO::QOR {

/// Applies a whole text form: also the attributes that it does not mark, with their defaults.
class TextFormRichStyle : public PaintRichStyle, public UpdateLineHeightCapability {
public:
    explicit TextFormRichStyle(const TextForm& form);

    /// Sub- and superscripts are half as high as the paint's ascent, whatever the form's size.
    void UpdatePaint(QORPaint& paint) const override;
    void UpdateLineHeight(QORPaint::FontMetrics& metrics) const override;
    const TextForm& GetTextForm() const { return form_; }

private:
    TextForm form_;
};

}  // namespace KIVO::QOR
