#include "qorcoreui_adapter/canvas/op_item.h"

namespace KIVO::QOR {

bool OpItem::IsPaintOpaque() const {
    const Brush& paint = *GetPaint();
    return recordedAlpha_.value_or(paint.GetSkPaint().getAlphaf()) >= 1 && paint.FillsOpaquely();
}

void OpItem::ApplyLayerAlpha(float alpha) {
    layerAlpha_ = alpha;
    // The item owns its paint, so it may change it.
    Brush* paint = const_cast<Brush*>(GetPaint());
    if (paint == nullptr) {
        return;
    }
    if (!recordedAlpha_) {
        recordedAlpha_ = paint->GetSkPaint().getAlphaf();
    }
    paint->setAlphaf(alpha * *recordedAlpha_);
    paint->SetShadowOpacity(alpha);
}

}  // namespace KIVO::QOR
