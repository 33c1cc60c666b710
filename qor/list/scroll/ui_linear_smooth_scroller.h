#pragma once

#include <memory>
#include <optional>

#include "qor/list/scroll/ui_smooth_scroller.h"

namespace KIVO::QOR {

class LayoutAxis;

/// Scrolls a list to an item:
///
/// 1. While the item is not laid out, its distance is not known. So the scroller seeks it: it
///    scrolls in the direction of the item at a constant speed, again and again by SEEK_DISTANCE.
///    Each of these scrolls is called a stretch.
/// 2. Once the item is laid out, the last scroll slows down, and ends when the whole item is in
///    view: at the edge of the list where the item has come in. If the list has a stick helper,
///    that decides where the item ends.
class UILinearSmoothScroller : public UISmoothScroller {
public:
    /// The edge of the list to which the target is brought.
    enum StickPreference : int { STICK_TO_START = -1, STICK_TO_ANY = 0, STICK_TO_END = 1 };

    /// The length of a stretch, in pixels.
    static constexpr int SEEK_DISTANCE = 10000;

    /// `list` may be null, and may be destroyed before the scroller. The speed depends on its
    /// GetDensityDpi.
    explicit UILinearSmoothScroller(UIListComponent* list);

    // Times, in milliseconds. ---------------------------------------------------------------------

    /// Returns how long the scroller seeks over this distance.
    virtual int CalculateTimeForScrolling(int distance);
    /// Returns how long the scroller takes for this distance if it slows down to rest: about three
    /// times as long as for seeking.
    int CalculateTimeForDeceleration(int distance);
    /// Despite its name, returns how many milliseconds the scroller takes for a pixel while it
    /// seeks: 25 ms for an inch. 0 without a list.
    virtual float CalculateSpeedPerPixel();
    /// Despite its name, returns milliseconds per pixel: the result of the first call of
    /// CalculateSpeedPerPixel.
    float GetSpeedPerPixel();

    // Distances, in pixels. -----------------------------------------------------------------------
    //
    // These functions return by how much an item has to move on the screen: to the right or down if
    // the distance is positive. A scroll by the same distance moves the items the other way, so the
    // scroller has to scroll by the negative distance.

    /// Returns how far `view` has to move horizontally to be aligned with an edge of the list,
    /// inside its padding. `stickPreference` names the edge. Margins and the space of adornments
    /// belong to `view`. 0 if the list does not scroll horizontally.
    int CalculateDxToMakeVisible(UIComponent* view, int stickPreference) const;
    /// Like CalculateDxToMakeVisible, but vertically.
    int CalculateDyToMakeVisible(UIComponent* view, int stickPreference) const;
    /// Returns the distance that aligns the view with an edge of the box. For STICK_TO_ANY, returns
    /// the shortest distance that brings it into the box. 0 for an unknown preference.
    static int CalculateDtToFit(int viewStart, int viewEnd, int boxStart, int boxEnd,
                                int stickPreference);
    /// Returns the edge towards which the scroller seeks horizontally, or STICK_TO_ANY while it
    /// does not.
    int GetHorizontalStickPreference() const { return static_cast<int>(Signum(targetVector_.x)); }
    /// Like GetHorizontalStickPreference, but vertically.
    int GetVerticalStickPreference() const { return static_cast<int>(Signum(targetVector_.y)); }
    /// Returns what is left of a distance after a step by `delta`. 0 if the step has gone further.
    static int ClampApplyScroll(int remaining, int delta);

protected:
    void OnStart() override {}
    void OnStop() override;
    /// Starts the next stretch when the present one is used up. If the last step has passed the
    /// target, jumps to it. Stops if the list has no children.
    void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                          const std::shared_ptr<SmoothAction>& action) override;
    void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                       const std::shared_ptr<SmoothAction>& action) override;
    /// Called when a stretch begins. Returns the duration for SEEK_DISTANCE, in milliseconds.
    virtual int CalculateTimeForSeeking() { return CalculateTimeForScrolling(SEEK_DISTANCE); }

    /// Sets `action` to a scroll by (dx, dy) that slows down to rest. It takes
    /// CalculateTimeForDeceleration(distance). If that is 0, stops the list instead.
    void Decelerate(int dx, int dy, int distance, const std::shared_ptr<SmoothAction>& action);
    /// Returns the list of the constructor, also while the scroller does not run.
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    /// The direction in which the scroller seeks, with length 1. (0, 0) while it does not seek.
    Vector2<float> targetVector_;

private:
    /// Starts the next stretch, whose end this name calls the interim target. If the direction of
    /// the item is not known, jumps to the item and stops.
    void UpdateActionForInterimTarget(const std::shared_ptr<SmoothAction>& action);
    int CalculateDistanceToMakeVisible(const LayoutAxis& axis, UIComponent* view,
                                       int stickPreference) const;

    // What is left of the present stretch.
    int remainingDx_ = 0;
    int remainingDy_ = 0;
    const std::shared_ptr<Interpolator> linearInterpolator_;
    const std::shared_ptr<Interpolator> decelerateInterpolator_;
    SharedDataPointer<UIListComponent> listComponent_;
    std::optional<float> speedPerPixel_;
};

}  // namespace KIVO::QOR
