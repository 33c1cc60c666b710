#pragma once

#include "qor/layer/ui_draw_cmd_list_layer.h"

namespace KIVO::QOR {

class UIListAdornment;
class UIListComponent;

/// What the adornments of a list draw on one side of its items. It joins the list's layers once it
/// has a canvas, and covers the whole list, paddings included.
class AdornmentLayer {
public:
    enum Side { UNDER, OVER };

    AdornmentLayer(UIListComponent& list, Side side);

    /// It stays with the caller, and may be null.
    void SetCanvas(CanvasHolder* canvas) { layer_.SetCanvasHolder(canvas); }
    /// Takes its place beside the content and the list's size, and has the adornments draw anew.
    void Refresh();

private:
    void PlaceBesideContent();
    void DrawAdornments(CanvasHolder* canvas) const;
    void Draw(UIListAdornment& adornment, CanvasHolder* canvas) const;

    UIListComponent& list_;
    const Side side_;
    UIDrawCmdListLayer layer_;
    bool adorned_ = false;  // at the last refresh
};

}  // namespace KIVO::QOR
