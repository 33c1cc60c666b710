#pragma once

#include "include/effects/SkColorMatrix.h"

namespace KIVO::QOR {

/// A 4 x 5 matrix for colour filters. Before Initialize is called, the other functions have no
/// effect, and GetMatrix returns null: callers may rely on this.
class ColorMatrix {
public:
    /// Returns a new matrix in which all values are 0. The caller owns it.
    static ColorMatrix* Create();

    virtual ~ColorMatrix() = default;

    virtual void SetScale(float r, float g, float b, float a) = 0;
    /// 0 is grey, 1 leaves colours as they are.
    virtual void SetSaturation(float saturation) = 0;
    virtual void PostTranslate(float dr, float dg, float db, float da) = 0;
    virtual SkColorMatrix* GetMatrix() = 0;
    virtual void Initialize() = 0;
};

/// The only implementation of ColorMatrix.
class SkiaColorMatrix : public ColorMatrix {
public:
    void SetScale(float r, float g, float b, float a) override;
    void SetSaturation(float saturation) override;
    void PostTranslate(float dr, float dg, float db, float da) override;
    SkColorMatrix* GetMatrix() override { return initialized_ ? &matrix_ : nullptr; }
    void Initialize() override { initialized_ = true; }

private:
    SkColorMatrix matrix_{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    bool initialized_ = false;
};

}  // namespace KIVO::QOR
