#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>

#include "qor/animation/component_animator.h"
#include "qor/component/animation_effect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Moves, fades, scales and rotates a component. A property is animated only if it has an end value
/// or a change ("By"); if both are set, the later one counts.
///
/// When the delay is over, AnimationInit works out the start values: those that were set ("From")
/// are shown at once, the others are read from the target. Then OnUpdate sets the properties at
/// each frame. Its first call reads the start of a move to a position again: a layout may have
/// moved the target.
///
/// If a layout or a translation moves the target meanwhile, a move by a distance still covers its
/// whole distance, and so ends at another position.
class ViewPropertyAnimator : public ComponentAnimator {
public:
    ViewPropertyAnimator();
    /// Calls Stop first.
    ~ViewPropertyAnimator() override;

    // The properties. -----------------------------------------------------------------------------

    // These setters are ignored while the animator runs or is paused.

    // Position, in whole pixels. A move to a position starts at the "From" value or, if that was
    // not set, where the layout has placed the target. A move by a distance starts where the target
    // is.
    void MoveFromX(float x);
    void MoveToX(float x);
    void MoveByX(float distance);
    void MoveFromY(float y);
    void MoveToY(float y);
    void MoveByY(float distance);

    // Alpha. The end value is clamped to the range from 0 to 1.
    void AlphaFrom(float alpha);
    void Alpha(float alpha);
    void AlphaBy(float change);

    void ScaleXFrom(float scale);
    void ScaleX(float scale);
    void ScaleXBy(float change);
    void ScaleYFrom(float scale);
    void ScaleY(float scale);
    void ScaleYBy(float change);

    void Rotation(float degrees);
    void RotationBy(float degrees);

    /// Removes all end values and changes, so that no property is animated. Of the start values,
    /// only those of moves are kept: callers rely on it.
    void Clear();

    // Effects. ------------------------------------------------------------------------------------

    /// Sets the target, but animates an effect on it, and leaves its own properties as they are.
    /// The effect begins with `values`. Alpha and scale are factors for the target's own values,
    /// and the rotation is added to its own.
    ///
    /// The effect remains after the end of the animation, until Reset, SetTarget, the destructor or
    /// AnimationEffect::RemoveAll is called.
    void SetEffectTarget(UIComponent& target, const AnimationEffect::Values& values);
    AnimationEffect::Values GetEffectValues() const {
        return effect_ ? effect_->GetValues() : AnimationEffect::Values();
    }

    // Other functions. ----------------------------------------------------------------------------

    /// Stops, and moves the target back to where its layout and translation place it. The other
    /// animated properties get their start values, if these are known. After SetEffectTarget, only
    /// removes what the effect shows.
    void Reset() override;

    /// The callback gets the interpolated value after each update of the target. Ignored while the
    /// animator runs.
    void SetUpdateCallback(const std::function<void(float)>& callback);

    /// Copies timing, interpolator, callbacks and properties, but not the target. Call this only on
    /// an idle animator.
    void CopySettingsFrom(const ViewPropertyAnimator& source);

protected:
    void OnUpdate(UIComponent& target, float value) override;
    /// Returns whether the position is among the animated properties.
    bool MovesTarget() const;

private:
    enum Property { X, Y, ALPHA, SCALE_X, SCALE_Y, ROTATION };
    static constexpr std::array PROPERTIES{X, Y, ALPHA, SCALE_X, SCALE_Y, ROTATION};
    enum class Mode { NONE, TO, BY };

    /// The animation of one property.
    struct Track {
        Mode mode = Mode::NONE;
        float goal = 0;                  // the end value for TO, the change for BY
        std::optional<float> givenFrom;  // the start value that was set
        // The present run. For a move by a distance, `from` and `to` are distances from the place
        // that the target has without the animation.
        std::optional<float> from;  // `givenFrom`, or the value that was read from the target
        float to = 0;
        float lastPosition = 0;  // where a move by a distance has put the target
    };

    static bool IsMove(Property property) { return property == X || property == Y; }
    bool IsMoveByDistance(Property property) const {
        return IsMove(property) && tracks_[property].mode == Mode::BY;
    }
    static float Pick(const Vector2<int>& point, Property axis) {
        return static_cast<float>(axis == X ? point.x : point.y);
    }
    static float Read(const UIComponent& target, Property property);
    static void Write(UIComponent& target, Property property, float value);

    /// Returns whether the animator is idle. If not, logs that `setter` is ignored.
    bool CanChange(const char* setter) const;
    void SetFrom(const char* setter, Property property, float value);
    void SetGoal(const char* setter, Property property, Mode mode, float value);

    void OnStart(UIComponent& target) override;
    void OnTargetChanging() override { effect_.reset(); }
    /// Calls OnFirstLayout after the first layout of the target.
    void WaitForLayout(UIComponent& target);
    void StopWaiting();
    /// Called after the first layout of a target that is already animated. The layout has moved the
    /// target, so this shows the present value again.
    void OnFirstLayout(UIComponent& target);
    /// Works out the start and end values of all properties.
    void AnimationInit(UIComponent& target);
    void InitProperty(UIComponent& target, Property property);
    // InitProperty calls one of these two functions, or InitEffect after SetEffectTarget.
    void InitDistance(const UIComponent& target, Property axis);
    void InitValue(UIComponent& target, Property property);
    /// Sets a property to its value at `fraction` of the way from the start to the end.
    void Show(UIComponent& target, Property property, float fraction);
    /// Moves the target to `distance` from where its layout and translation place it.
    void ShowDistance(UIComponent& target, Property axis, float distance);

    void InitEffect(const UIComponent& target, Property property);
    /// Sets a property of the effect. The target's own properties stay as they are.
    void ShowEffect(const UIComponent& target, Property property, float value);
    static float Read(const AnimationEffect::Values& values, Property property);
    /// The values of a move to a position are positions in the parent, but an effect shows an
    /// offset. Returns the difference, the target's unanimated position. Returns 0 for a move by a
    /// distance and for all other properties.
    float GetOrigin(const UIComponent& target, Property property) const;

    std::function<void(float)> updateCallback_;
    std::array<Track, PROPERTIES.size()> tracks_;
    /// The target to which the start values in `tracks_` belong. Reset gives these values back only
    /// to it. Null if they belong to the effect.
    SharedDataPointer<UIComponent> startedOn_;
    bool initPending_ = false;               // set from a start until its delay is over
    std::optional<float> shownFraction_;     // empty until the first update after a start
    std::optional<AnimationEffect> effect_;  // set by SetEffectTarget
    uint64_t waitsFor_ = 0;                  // id of the target that has had no layout yet
};

}  // namespace KIVO::QOR
