#pragma once

#include <memory>
#include <optional>

#include "qor/list/scroll/ui_smooth_scroller.h"

namespace KIVO::QOR {

class LayoutAxis;

/// Seeks its target at a constant speed, and then slows down until all of the target shows: at the
/// edge of the list where it has come in.
class UILinearSmoothScroller : public UISmoothScroller {
public:
    /// The edge of the list to which the target is brought.
    enum StickPreference : int { STICK_TO_START = -1, STICK_TO_ANY = 0, STICK_TO_END = 1 };

    /// The pixels of one stretch of seeking.
    static constexpr int SEEK_DISTANCE = 10000;

    /// The list gives the density. It may be null, and may end first.
    explicit UILinearSmoothScroller(UIListComponent* list);

    // Times, in milliseconds. ---------------------------------------------------------------------

    /// At the speed of seeking.
    virtual int CalculateTimeForScrolling(int dx);
    /// From that speed to rest: about three times as long.
    int CalculateTimeForDeceleration(int dx);
    /// Despite its name, returns how many milliseconds the scroller takes for a pixel: 25 for an
    /// inch. 0 without a list.
    virtual float CalculateSpeedPerPixel();
    /// Despite its name, returns milliseconds for a pixel, too: always the first result of
    /// CalculateSpeedPerPixel.
    float GetSpeedPerPixel();

    // Distances, by which the content has to move: a scroll goes the other way. -------------------

    /// With adornments and margins, between the paddings. 0 for an axis that does not scroll.
    int CalculateDxToMakeVisible(UIComponent* view, int stickPreference) const;
    int CalculateDyToMakeVisible(UIComponent* view, int stickPreference) const;
    /// For STICK_TO_ANY the shortest way into the box; 0 for an unknown preference.
    static int CalculateDtToFit(int viewStart, int viewEnd, int boxStart, int boxEnd,
                                int stickPreference);
    /// The edge towards which it seeks; any while it does not.
    int GetHorizontalStickPreference() const { return static_cast<int>(Signum(targetVector_.x)); }
    int GetVerticalStickPreference() const { return static_cast<int>(Signum(targetVector_.y)); }
    /// What is left of a distance after a step; 0 once it is passed.
    static int ClampApplyScroll(int remaining, int delta);

protected:
    void OnStart() override {}
    void OnStop() override;
    /// Begins a new stretch when the last is used up. Stops in a list without children.
    void OnSeekTargetStep(int dx, int dy, const std::shared_ptr<UIState>& state,
                          const std::shared_ptr<SmoothAction>& action) override;
    void OnTargetFound(UIComponent* target, const std::shared_ptr<UIState>& state,
                       const std::shared_ptr<SmoothAction>& action) override;
    /// Is asked as a stretch begins: the milliseconds for SEEK_DISTANCE.
    virtual int CalculateTimeForSeeking() { return CalculateTimeForScrolling(SEEK_DISTANCE); }

    /// Sets a scroll by (dx, dy) that slows down for as long as `distance` takes. For no time the
    /// list stops.
    void Decelerate(int dx, int dy, int distance, const std::shared_ptr<SmoothAction>& action);
    /// The one that it was made for, also while it does not run.
    UIListComponent* GetListComponent() const { return listComponent_.Get(); }

    Vector2<float> targetVector_;  // of length 1 while it seeks, else (0, 0)

private:
    /// Jumps and stops when the direction is not known.
    void UpdateActionForInterimTarget(const std::shared_ptr<SmoothAction>& action);
    int CalculateDistanceToMakeVisible(const LayoutAxis& axis, UIComponent* view,
                                       int stickPreference) const;

    // What is left of the stretch.
    int interimTargetDx_ = 0;
    int interimTargetDy_ = 0;
    const std::shared_ptr<Interpolator> linearInterpolator_;
    const std::shared_ptr<Interpolator> decelerateInterpolator_;
    SharedDataPointer<UIListComponent> listComponent_;
    std::optional<float> speedPerPixel_;
};

}  // namespace KIVO::QOR
