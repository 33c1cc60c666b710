/*
 * Animates position, alpha, scale and rotation by interpolating between a start and an end value
 * per property. The setters fill one track per property while the animator is idle; a start, or
 * the first update after a delay, turns these settings into `from` and `to`, and the updates show
 * the values in between. Values take one of three paths: into the effect if there is one, to a
 * distance from the laid-out place, or straight to the target. Animators started on an unattached
 * target also enter a shared map, through which the attach callback finds them.
 */
#include "qor/animation/view_property_animator.h"

#include <algorithm>
#include <iterator>
#include <unordered_map>
#include <utility>
#include <vector>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/component/ui_component.h"

namespace KIVO::QOR {

namespace {

/// The animators that were started before the first layout of their target. The key is the unique
/// id of the target.
std::unordered_multimap<uint64_t, ViewPropertyAnimator*>& WaitingForLayout() {
    // The map is never deleted, so an animator destroyed while the program exits can still remove
    // its entry. Several animators may wait for the same target, hence the multimap.
    static auto& waiting = *new std::unordered_multimap<uint64_t, ViewPropertyAnimator*>();
    return waiting;
}

}  // namespace

ViewPropertyAnimator::ViewPropertyAnimator() : ComponentAnimator("ViewPropertyAnimator") {}

ViewPropertyAnimator::~ViewPropertyAnimator() {
    StopForGood();
    // The map holds a plain pointer to this animator. If the entry stayed, the layout callback
    // would call a destroyed object.
    StopWaiting();
}

// Settings. ---------------------------------------------------------------------------------------

void ViewPropertyAnimator::MoveFromX(float x) {
    SetFrom(__func__, X, x);
}

void ViewPropertyAnimator::MoveToX(float x) {
    SetGoal(__func__, X, Mode::TO, x);
}

void ViewPropertyAnimator::MoveByX(float distance) {
    SetGoal(__func__, X, Mode::BY, distance);
}

void ViewPropertyAnimator::MoveFromY(float y) {
    SetFrom(__func__, Y, y);
}

void ViewPropertyAnimator::MoveToY(float y) {
    SetGoal(__func__, Y, Mode::TO, y);
}

void ViewPropertyAnimator::MoveByY(float distance) {
    SetGoal(__func__, Y, Mode::BY, distance);
}

void ViewPropertyAnimator::AlphaFrom(float alpha) {
    SetFrom(__func__, ALPHA, alpha);
}

void ViewPropertyAnimator::Alpha(float alpha) {
    SetGoal(__func__, ALPHA, Mode::TO, alpha);
}

void ViewPropertyAnimator::AlphaBy(float change) {
    SetGoal(__func__, ALPHA, Mode::BY, change);
}

void ViewPropertyAnimator::ScaleXFrom(float scale) {
    SetFrom(__func__, SCALE_X, scale);
}

void ViewPropertyAnimator::ScaleX(float scale) {
    SetGoal(__func__, SCALE_X, Mode::TO, scale);
}

void ViewPropertyAnimator::ScaleXBy(float change) {
    SetGoal(__func__, SCALE_X, Mode::BY, change);
}

void ViewPropertyAnimator::ScaleYFrom(float scale) {
    SetFrom(__func__, SCALE_Y, scale);
}

void ViewPropertyAnimator::ScaleY(float scale) {
    SetGoal(__func__, SCALE_Y, Mode::TO, scale);
}

void ViewPropertyAnimator::ScaleYBy(float change) {
    SetGoal(__func__, SCALE_Y, Mode::BY, change);
}

void ViewPropertyAnimator::Rotation(float degrees) {
    SetGoal(__func__, ROTATION, Mode::TO, degrees);
}

void ViewPropertyAnimator::RotationBy(float degrees) {
    SetGoal(__func__, ROTATION, Mode::BY, degrees);
}

bool ViewPropertyAnimator::CanChange(const char* setter) const {
    if (!IsIdle()) {
        LogDebug("ViewPropertyAnimator::%s: animator is running or pausing", setter);
    }
    return IsIdle();
}

// `givenFrom` is the setting and outlasts the runs, while `from` is overwritten when a run works
// out its start. The mode is left alone, so a start value by itself animates nothing.
void ViewPropertyAnimator::SetFrom(const char* setter, Property property, float value) {
    if (CanChange(setter)) {
        tracks_[property].givenFrom = value;
        tracks_[property].from = value;
    }
}

void ViewPropertyAnimator::SetGoal(const char* setter, Property property, Mode mode, float value) {
    if (CanChange(setter)) {
        tracks_[property].mode = mode;
        tracks_[property].goal = value;
    }
}

// Unlike the setters, this does not ask CanChange, so it also works during a run: Show then skips
// the properties, but the update callback is still called. A leftover `from` is not used while the
// mode is NONE.
void ViewPropertyAnimator::Clear() {
    for (const Property property : PROPERTIES) {
        tracks_[property].mode = Mode::NONE;
        if (!IsMove(property)) {
            tracks_[property].givenFrom.reset();
        }
    }
}

void ViewPropertyAnimator::SetUpdateCallback(const std::function<void(float)>& callback) {
    if (!running_) {
        updateCallback_ = callback;
    }
}

void ViewPropertyAnimator::CopySettingsFrom(const ViewPropertyAnimator& source) {
    CopyBaseSettingsFrom(source);
    updateCallback_ = source.updateCallback_;
    tracks_ = source.tracks_;
    // The copied `from` values were worked out for the target of the source. With a null
    // `startedOn_`, Reset uses `givenFrom` instead.
    startedOn_ = nullptr;
}

// The target. -------------------------------------------------------------------------------------

float ViewPropertyAnimator::Read(const UIComponent& target, Property property) {
    switch (property) {
        case X:
        case Y:
            return Pick(target.GetContentPosition(), property);
        case ALPHA:
            return target.GetAlpha();
        case SCALE_X:
            return target.GetScaleX();
        case SCALE_Y:
            return target.GetScaleY();
        case ROTATION:
            return target.GetRotation();
    }
    return 0;
}

// SetContentPosition takes both coordinates, so a move along one axis passes the present value of
// the other back. X and Y can thus be written in turn without undoing each other.
void ViewPropertyAnimator::Write(UIComponent& target, Property property, float value) {
    switch (property) {
        case X:
            return target.SetContentPosition(TruncToInt(value), target.GetContentPosition().y);
        case Y:
            return target.SetContentPosition(target.GetContentPosition().x, TruncToInt(value));
        case ALPHA:
            return target.SetAlpha(value);
        case SCALE_X:
            return target.SetScaleX(value);
        case SCALE_Y:
            return target.SetScaleY(value);
        case ROTATION:
            return target.SetRotation(value);
    }
}

void ViewPropertyAnimator::OnStart(UIComponent& target) {
    shownFraction_.reset();
    // The effect ends when its component leaves the scene, so a new start may need another one.
    if (effect_ && effect_->GetComponent() == nullptr) {
        effect_.emplace(target, AnimationEffect::Values());
    }
    if (!target.IsAttachedToWindow()) {
        WaitForLayout(target);
    }
    // With a delay, the start values are read only when the delay is over.
    initPending_ = delay_ != 0;
    if (!initPending_) {
        AnimationInit(target);
    }
}

void ViewPropertyAnimator::AnimationInit(UIComponent& target) {
    startedOn_ = effect_ ? nullptr : &target;
    for (const Property property : PROPERTIES) {
        InitProperty(target, property);
    }
}

void ViewPropertyAnimator::WaitForLayout(UIComponent& target) {
    // `waitsFor_` holds a single id, so an older entry must go first. Otherwise StopWaiting could
    // no longer find it, and the map would keep a pointer to this animator after its destruction.
    StopWaiting();
    waitsFor_ = target.GetUniqueId();
    WaitingForLayout().emplace(waitsFor_, this);
    // Only the first animator of a component adds the callback. It serves all later ones too.
    if (!target.MarkLayoutCallbackAdded()) {
        return;
    }
    // The callback captures no animator, since it may outlive the one that added it. It finds the
    // waiting ones by the id of the component.
    target.AddOnComponentAttachedToWindowCallback([](UIComponent* laidOut) {
        const auto [first, last] = WaitingForLayout().equal_range(laidOut->GetUniqueId());
        // The pointers are copied because StopWaiting erases entries of this very range, which
        // would invalidate the iterators of a loop over the map.
        std::vector<ViewPropertyAnimator*> due;
        std::transform(first, last, std::back_inserter(due),
                       [](const auto& each) { return each.second; });
        for (ViewPropertyAnimator* animator : due) {
            animator->StopWaiting();
            animator->OnFirstLayout(*laidOut);
        }
    });
}

// Others may wait under the same id, so the entry is found by its pointer and not erased by key.
// If this animator is not waiting, nothing is found and nothing changes.
void ViewPropertyAnimator::StopWaiting() {
    const auto [first, last] = WaitingForLayout().equal_range(std::exchange(waitsFor_, 0));
    const auto entry =
        std::find_if(first, last, [this](const auto& each) { return each.second == this; });
    if (entry != last) {
        WaitingForLayout().erase(entry);
    }
}

void ViewPropertyAnimator::OnFirstLayout(UIComponent& target) {
    if (IsIdle() || initPending_ || GetTarget() != &target) {
        return;
    }
    for (const Property property : {X, Y}) {
        // Once a fraction has been shown, start and end stay, and only the position is shown
        // again. Before that, the start is read anew: a MoveToX(100) without a start value that
        // began at 0 now begins at 40 if the layout put the target there.
        if (shownFraction_) {
            Show(target, property, *shownFraction_);
        } else {
            InitProperty(target, property);
        }
    }
}

void ViewPropertyAnimator::InitProperty(UIComponent& target, Property property) {
    if (tracks_[property].mode == Mode::NONE) {
        return;
    }
    if (effect_) {
        InitEffect(target, property);
    } else if (IsMoveByDistance(property)) {
        InitDistance(target, property);
    } else {
        InitValue(target, property);
    }
}

// Example: layout and translation place the target at 100, but its unanimated position is 130.
// MoveByX(50) gives `from` 30 and `to` 80, so the target moves from 130 to 180. A given start
// value is not used here.
void ViewPropertyAnimator::InitDistance(const UIComponent& target, Property axis) {
    // The move begins where the target is. Its values count from where layout and translation place
    // the target, which may change meanwhile.
    Track& track = tracks_[axis];
    track.lastPosition = Pick(target.GetUnanimatedPosition(), axis);
    track.from = track.lastPosition - Pick(target.GetTranslatedPosition(), axis);
    track.to = *track.from + track.goal;
}

void ViewPropertyAnimator::InitValue(UIComponent& target, Property property) {
    Track& track = tracks_[property];
    float from = Read(target, property);
    if (track.givenFrom) {
        from = *track.givenFrom;
        Write(target, property, from);  // the first update comes only with a later frame
    } else if (IsMove(property)) {
        from = static_cast<float>(property == X ? target.GetLeft() : target.GetTop());
    }
    // BY gets here only for alpha, scale and rotation, since InitProperty sends moves by a
    // distance elsewhere. From an alpha of 0.8, a change of 0.5 gives 1.3, which is clamped to 1.
    const float to = track.mode == Mode::BY ? from + track.goal : track.goal;
    track.from = from;
    track.to = property == ALPHA ? std::clamp(to, 0.0f, 1.0f) : to;
}

void ViewPropertyAnimator::OnUpdate(UIComponent& target, float value) {
    if (std::exchange(initPending_, false)) {
        AnimationInit(target);
    } else if (!shownFraction_) {
        // A layout may have moved the target since the start. A move by a distance allows for that.
        for (const Property axis : {X, Y}) {
            if (!IsMoveByDistance(axis)) {
                InitProperty(target, axis);
            }
        }
    }
    // Has to follow the check above, which recognises the first update by the empty value.
    // OnFirstLayout repeats the step with this fraction.
    shownFraction_ = value;
    for (const Property property : PROPERTIES) {
        Show(target, property, value);
    }
    CallIfSet(updateCallback_, value);
}

void ViewPropertyAnimator::Show(UIComponent& target, Property property, float fraction) {
    const Track& track = tracks_[property];
    if (track.mode == Mode::NONE || !track.from) {
        return;
    }
    // A fraction of 0.25 between 20 and 120 gives 45. For a move by a distance, the result is a
    // distance and not a position.
    const float value = (track.to - *track.from) * fraction + *track.from;
    if (effect_) {
        ShowEffect(target, property, value);
    } else if (IsMoveByDistance(property)) {
        ShowDistance(target, property, value);
    } else {
        Write(target, property, value);
    }
}

// The position is worked out anew from layout and translation at each step, not added to the last
// one. If that place changes from 100 to 200 while the distance is 40, the target goes from 140 to
// 240.
void ViewPropertyAnimator::ShowDistance(UIComponent& target, Property axis, float distance) {
    // A layout transition may give the target an animation offset at the same time. If a layout has
    // moved the target since the last step, that offset begins where this animator had moved the
    // target, and so contains the distance already. So the offset has to end here, or the distance
    // would count twice.
    Vector2<int> position = target.GetUnanimatedPosition();
    if (tracks_[axis].lastPosition != Pick(position, axis)) {
        target.EndAnimationOffset(axis == X, axis == Y);
    }
    (axis == X ? position.x : position.y) =
        TruncToInt(Pick(target.GetTranslatedPosition(), axis) + distance);
    target.SetUnanimatedPosition(position);
    // Keeps the whole-pixel position, not the sum before its conversion. Otherwise a fraction of a
    // pixel would look like a layout change at the next step.
    tracks_[axis].lastPosition = Pick(position, axis);
}

bool ViewPropertyAnimator::MovesTarget() const {
    return tracks_[X].mode != Mode::NONE || tracks_[Y].mode != Mode::NONE;
}

void ViewPropertyAnimator::Reset() {
    Stop();
    if (effect_) {
        effect_->Show(AnimationEffect::Values());
        return;
    }
    if (GetTarget() == nullptr) {
        return;
    }
    UIComponent& target = *GetTarget();
    // This is the place that layout and translation give now, not the one at the start. It is
    // restored even if no move was set.
    const Vector2<int> position = target.GetTranslatedPosition();
    target.SetContentPosition(position.x, position.y);
    for (const Property property : {SCALE_X, SCALE_Y, ALPHA, ROTATION}) {
        const Track& track = tracks_[property];
        // `from` may have been read from the target of the last run, so it counts only for that
        // target. Any other target gets just the values that were set explicitly, and a property
        // without one stays as it is.
        const std::optional<float>& from = startedOn_ == &target ? track.from : track.givenFrom;
        if (track.mode != Mode::NONE && from) {
            Write(target, property, *from);
        }
    }
}

// Effects. ----------------------------------------------------------------------------------------

void ViewPropertyAnimator::SetEffectTarget(UIComponent& target,
                                           const AnimationEffect::Values& values) {
    // SetTarget has to come first: it drops the former effect through OnTargetChanging, and would
    // drop the new one as well.
    SetTarget(&target);
    effect_.emplace(target, values);
}

float ViewPropertyAnimator::Read(const AnimationEffect::Values& values, Property property) {
    switch (property) {
        case X:
        case Y:
            return Pick(values.offset, property);
        case ALPHA:
            return values.alpha;
        case SCALE_X:
            return values.scale.x;
        case SCALE_Y:
            return values.scale.y;
        case ROTATION:
            return values.rotation;
    }
    return 0;
}

// The position is read at each call. A move to 250 with the target at 200 ends at an offset of 50;
// if a layout moves the target to 220 meanwhile, the offset ends at 30 and the effect still
// reaches 250.
float ViewPropertyAnimator::GetOrigin(const UIComponent& target, Property property) const {
    return IsMove(property) && tracks_[property].mode == Mode::TO
               ? Pick(target.GetUnanimatedPosition(), property)
               : 0;
}

void ViewPropertyAnimator::InitEffect(const UIComponent& target, Property property) {
    Track& track = tracks_[property];
    const std::optional<float> start = IsMoveByDistance(property) ? std::nullopt : track.givenFrom;
    // Adding the origin turns the present offset into a position, and ShowEffect subtracts it
    // again. With the target at 200 and an offset of 10, a move to a position starts at 210.
    track.from = start ? *start : Read(GetEffectValues(), property) + GetOrigin(target, property);
    float to = track.goal;
    if (track.mode == Mode::BY) {
        // Without a start value, a move by 50 ends 50 pixels beside the target's own position,
        // wherever it begins.
        const float neutral = Read(AnimationEffect::Values(), property);
        to += start.value_or(neutral);
    }
    track.to = property == ALPHA ? std::clamp(to, 0.0f, 1.0f) : to;
    ShowEffect(target, property, *track.from);
}

// Needs a filled `effect_`, which the callers check. The effect takes a full set of values, so the
// present set is read and one value replaced; the other properties keep what earlier calls gave
// them.
void ViewPropertyAnimator::ShowEffect(const UIComponent& target, Property property, float value) {
    AnimationEffect::Values values = GetEffectValues();
    value -= GetOrigin(target, property);
    switch (property) {
        case X:
            values.offset.x = TruncToInt(value);
            break;
        case Y:
            values.offset.y = TruncToInt(value);
            break;
        case ALPHA:
            values.alpha = value;
            break;
        case SCALE_X:
            values.scale.x = value;
            break;
        case SCALE_Y:
            values.scale.y = value;
            break;
        case ROTATION:
            values.rotation = value;
            break;
    }
    effect_->Show(values);
}

}  // namespace KIVO::QOR
