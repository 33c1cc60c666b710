#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>

#include "qor/animation/component_animator.h"
#include "qor/component/animation_effect.h"
#include "qorcoreui_adapter/geometry/vector2.h"

namespace KIVO::QOR {

/// Moves, fades, scales and turns a component. A property is animated once it has an end value or a
/// change ("By"), of which the later one counts. When the delay is over, the target gets the start
/// values that were given, and the others are read from it.
///
/// A layout or a translation that moves the target meanwhile also moves where a move by a distance
/// ends.
class ViewPropertyAnimator : public ComponentAnimator {
public:
    ViewPropertyAnimator();
    /// Stops first.
    ~ViewPropertyAnimator() override;

    // The properties. All setters are refused while the animator runs or is paused. ---------------

    /// The content position, in whole pixels. A move to a place starts at the "From" value, or else
    /// at the frame; a move by a distance always starts at the content position.
    void MoveFromX(float x);
    void MoveToX(float x);
    void MoveByX(float distance);
    void MoveFromY(float y);
    void MoveToY(float y);
    void MoveByY(float distance);

    /// The end value is clamped to 0..1.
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

    /// No property is animated any more. Of the start values, only those of the moves stay.
    void Clear();

    // What it shows on top of a target. ----------------------------------------------------------

    /// As SetTarget, but it leaves the target's own values alone, and animates an effect on it that
    /// begins with these. Alpha, scale and rotation count from the own ones. The effect stays after
    /// the end, until the animator is reset, is given a target or ends, or somebody takes it back.
    void PlayOnTopOf(UIComponent& target, const AnimationEffect::Values& values);
    AnimationEffect::Values GetEffectValues() const {
        return effect_ ? effect_->GetValues() : AnimationEffect::Values();
    }

    // Everything else. ----------------------------------------------------------------------------

    /// Stops, puts the target back where frame and translation have it, and gives the other
    /// animated properties their start values, as far as those are known.
    void Reset() override;

    /// Is told the curve's value after each update of the target. Ignored while running.
    void SetUpdateCallback(const std::function<void(float)>& callback);

    /// For an idle animator: takes timing, curve, callbacks and properties, but not the target.
    void CopySettingsFrom(const ViewPropertyAnimator& source);

protected:
    void OnUpdate(UIComponent& target, float value) override;
    /// Whether a move is among the animated properties.
    bool MovesTarget() const;

private:
    enum Property { X, Y, ALPHA, SCALE_X, SCALE_Y, ROTATION };
    static constexpr std::array PROPERTIES{X, Y, ALPHA, SCALE_X, SCALE_Y, ROTATION};
    enum class Mode { NONE, TO, BY };

    struct Record {
        Mode mode = Mode::NONE;
        float goal = 0;  // the end value or the change, by the mode
        std::optional<float> givenFrom;
        // For MoveBy, `from` and `to` are distances from UIComponent::GetPositionFromFrame.
        std::optional<float> from;  // as given, or as the last start found it
        float to = 0;
        float lastWritten = 0;  // MoveBy only: if the target is elsewhere, something else moved it
    };

    static bool IsMove(Property property) { return property == X || property == Y; }
    static float Pick(const Vector2<int>& point, Property axis) {
        return static_cast<float>(axis == X ? point.x : point.y);
    }
    static float Read(const UIComponent& target, Property property);
    static void Write(UIComponent& target, Property property, float value);

    /// Logs when not.
    bool CanChange(const char* setter) const;
    void SetFrom(const char* setter, Property property, float value);
    void SetGoal(const char* setter, Property property, Mode mode, float value);

    void OnStart(UIComponent& target) override;
    void OnTargetSet() override { effect_.reset(); }
    /// For a start before the first layout, which gives the target another place.
    void WaitForLayout(UIComponent& target);
    void StopWaiting();
    void OnFirstLayout(UIComponent& target);
    /// Work out the start and end values.
    void AnimationInit(UIComponent& target);
    void ParamInit(UIComponent& target, Property property);
    /// Writes what belongs to a value of the curve.
    void Show(UIComponent& target, Property property, float value);
    /// For a move by a distance: puts the target this far from its position from the frame.
    void ShowDistance(UIComponent& target, Property axis, float distance);

    // Play on top of the target, whose own properties stay as they are.
    void InitEffect(const UIComponent& target, Property property);
    void ShowEffect(const UIComponent& target, Property property, float value);
    static float Read(const AnimationEffect::Values& values, Property property);
    /// A move to a place has places in the parent as its values.
    float GetOrigin(const UIComponent& target, Property property) const;

    std::function<void(float)> updateCallback_;
    std::array<Record, PROPERTIES.size()> records_;
    SharedDataPointer<UIComponent> startedOn_;  // whose values the last start found
    bool initPending_ = false;                  // until the delay is over
    std::optional<float> shown_;                // since the last start
    std::optional<AnimationEffect> effect_;     // while it plays on top of the target
    uint64_t waitsFor_ = 0;                     // the target that has no frame yet
};

}  // namespace KIVO::QOR
