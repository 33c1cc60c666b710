#pragma once

#include "qor/layer/ui_draw_cmd_list_layer.h"

namespace KIVO::QOR {

class UIListAdornment;
class UIListComponent;

/// Shows what the adornments of a list draw under its items, or over them. It adds its layer to the
/// list once it has a canvas. The layer covers the whole list with its paddings.
class AdornmentLayer {
public:
    enum Side { UNDER, OVER };

    AdornmentLayer(UIListComponent& list, Side side);

    /// The caller owns the canvas, which may be null.
    void SetCanvas(CanvasHolder* canvas) { layer_.SetCanvasHolder(canvas); }
    /// Puts the layer next to the list's content, gives it the size of the list, and lets the
    /// adornments draw again.
    void Refresh();

private:
    void PlaceBesideContent();
    void DrawAdornments(CanvasHolder* canvas) const;
    void Draw(UIListAdornment& adornment, CanvasHolder* canvas) const;

    UIListComponent& list_;
    const Side side_;
    UIDrawCmdListLayer layer_;
    bool hasAdornments_ = false;  // whether the list had any at the last refresh
};

}  // namespace KIVO::QOR
