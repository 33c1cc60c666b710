#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "qor/component/ui_component.h"
#include "qorcoreui/timer/loop_timer.h"
#include "qorcoreui_adapter/paint/qor_paint.h"

namespace KIVO::QOR {

/// Shows short strings, such as the letters of a contact list, on an arc around the centre. When
/// collapsed, the bar shows at most four of them, and a key that opens it if there are more. When
/// expanded, it shows all of them, and a key that closes it. A finger selects the string on which
/// it comes down, and then those over which it is dragged.
///
/// - Ring: the full circle of which the arc is a part.
/// - Slot: an equal part of the ring, with space for a string or a key. Slot 2 is on the right (at
///   3 o'clock), and the slots are counted clockwise.
/// - Sweep: the angle from slot 0 to the end of the arc.
///
/// Angles are in degrees, clockwise from the top.
///
/// SetIndexBarExpandedStatus starts the timer, which calls OnUpdate at each tick. That changes the
/// sweep and requests a layout, after which DrawBar draws the bar again. A string begins to fade in
/// when the arc has reached its slot.
class UIIndexBar : public UIComponent {
    QOR_TYPE(UIIndexBar, UIComponent)

public:
    enum Status : int { COLLAPSED = 0, OPENING = 1, CLOSING = 2, EXPANDED = 3 };

    static constexpr int NO_INDEX = -1;

    UIIndexBar();
    ~UIIndexBar() override;

    /// Call this function first: without it, the bar draws nothing. The next layout draws the bar.
    void InitIndexBar();

    // The strings. --------------------------------------------------------------------------------

    /// Replaces the strings, and clears the selection. `count` is their number. It must be greater
    /// than the minimum count and less than the maximum count. Otherwise only logs an error.
    void SetIndexString(const std::vector<std::wstring>& strings, int count, const QORPaint& paint);
    /// Like SetIndexString, but keeps the paint. Then the bar is collapsed, and opens again.
    void LanguageSwitch(const std::vector<std::wstring>& strings, int count);

    // The maximum count is the number of slots on the full circle, from 30 to 40. The minimum count
    // is greater than 0 and less than the maximum. Other values are ignored.

    void SetMinCountAndMaxCount(int min, int max);
    void SetMaxCount(int max);
    void SetMinCount(int min) { SetMinCountAndMaxCount(min, maxCount_); }
    int GetMaxCount() const { return maxCount_; }
    int GetMinCount() const { return minCount_; }

    // The look. -----------------------------------------------------------------------------------
    // Paints are copied.

    /// Sets the radius of the ring, in pixels. If it is not greater than 0, only logs an error. By
    /// default the ring fits into the component.
    void SetIndexRadius(float radius);
    /// Returns 0 if no radius was set and the bar has not been drawn yet.
    float GetIndexRadius() const { return radius_ > 0 ? radius_ : fittedRadius_; }
    /// Despite its name, sets the radius of the ring: to the mean of `inner` and `outer`.
    /// Deprecated: use SetIndexRadius.
    void SetDiameter(float inner, float outer);
    /// Sets the paint of the arc, and adds round ends and a glow. Touches count only within the
    /// width of its stroke.
    void SetIndexPaint(const QORPaint& paint);
    /// Sets the paint of the dot below the selected string. Its stroke width is the diameter of the
    /// dot.
    void SetSelectedPaint(const QORPaint& paint);
    void SetStringSelectedPaint(const QORPaint& paint);

    void OnLayout(const RectT<int>& rect) override;
    /// Despite its name, draws only the arc.
    void DrawRing(CanvasHolder* canvas);

    // The selection. ------------------------------------------------------------------------------

    /// Despite its name, selects a string by its index, without calling the callback. A collapsed
    /// bar then shows that string.
    void SetSelectedCount(int index);
    /// Selects the first string that is equal to `text`. Does nothing if there is none.
    void SetSelectedString(const std::wstring& text);
    /// Despite its name, returns the index of the selected string, or NO_INDEX without a selection.
    int GetSelectedCount() const;
    /// Returns an empty string without a selection.
    std::wstring GetSelectedString() const;
    /// Sets a callback that gets the index when a touch has selected a string. The bar may call it
    /// while it draws. Without a callback, a touch selects nothing.
    void SetSelectedCallback(std::function<void(int)> callback) {
        selectedCallback_ = std::move(callback);
    }

    // Opening and closing. ------------------------------------------------------------------------
    // The animation depends on the number of ticks, not on the time.

    /// Opens or closes the bar. If it is opening or closing already, this happens afterwards.
    void SetIndexBarExpandedStatus(bool expand);
    Status GetIndexBarStatus() const { return status_; }
    float GetArcSweep() const { return sweep_; }
    /// Starts the timer of the animation.
    void Start();
    void Stop();
    bool IsTimerRunning() const { return timer_.IsActive(); }
    /// Called at each tick. Continues the animation.
    void OnUpdate();

    // Touches. ------------------------------------------------------------------------------------

    /// Returns whether a point of the screen lies on the arc. The arc counts as half a slot longer
    /// at both ends.
    bool IsHotZoneHit(const QorVec2& point) const override;
    /// Like IsHotZoneHit, but for a point of the component, which may be at any distance from the
    /// centre.
    bool IsInArcRange(const Vector2<float>& point) const;
    /// Returns the slot in which the last touch was. Ignores the distance from the centre.
    int GetPressPosition() const;
    /// Despite its name, returns whether this slot has the key that opens the bar.
    bool IsPressOpenKey(int slot) const;
    /// Despite its name, returns whether this slot has the key that closes the bar.
    bool IsPressCloseKey(int slot) const { return status_ == EXPANDED && slot == GetCount(); }

    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& /*info*/) override { selecting_ = false; }

private:
    static constexpr int MAX_VISIBLE = 4;  // strings of a collapsed bar
    static constexpr int FEWEST_SLOTS = 30;
    static constexpr int MOST_SLOTS = 40;
    static constexpr float FULL_CIRCLE = 360;
    static constexpr float THREE_O_CLOCK = 90;
    /// A value in appearedAt_, for the strings of a collapsed bar: they do not fade.
    static constexpr int ALWAYS_SHOWN = -1;

    int GetCount() const { return static_cast<int>(strings_.size()); }
    /// Returns how many strings a collapsed bar shows.
    int GetVisibleCount() const { return std::min(GetCount(), MAX_VISIBLE); }
    bool HasOpenKey() const { return GetCount() > MAX_VISIBLE; }
    /// Returns the sweep of the open arc in slots. It ends at the close key. If that is in the last
    /// slot, the arc is a full circle.
    int GetOpenSlots() const { return GetCount() + 1 >= maxCount_ ? maxCount_ : GetCount(); }
    float GetAnglePerSlot() const { return FULL_CIRCLE / static_cast<float>(maxCount_); }
    float GetSweepOf(int slots) const { return static_cast<float>(slots) * GetAnglePerSlot(); }
    /// Returns the sweep of a collapsed bar: up to the open key, or without one up to the last
    /// string.
    float GetClosedSweep() const { return GetSweepOf(HasOpenKey() ? MAX_VISIBLE : GetCount() - 1); }
    float GetSlotAngle(int slot) const { return GetSweepOf(slot) + GetStartAngle(); }
    /// Returns the angle of slot 0, which lies two slots before 3 o'clock.
    float GetStartAngle() const { return THREE_O_CLOCK - GetSweepOf(2); }
    Vector2<float> GetSlotPoint(int slot) const;
    float GetAngleOf(const Vector2<float>& point) const;

    // State and animation.
    bool RequireValidStrings(const std::vector<std::wstring>& strings, int count) const;
    /// Sets the sweep for the present status. Does nothing while the bar opens or closes.
    void SetSweepAtRest();
    void ScheduleTick();
    void StepOpening();
    void StepClosing();
    /// Returns the present alpha of a string while the bar opens. `appeared` is from appearedAt_.
    float GetOpeningAlpha(int appeared) const;
    /// Like GetOpeningAlpha, while the bar closes.
    float GetClosingAlpha(int appeared) const;

    // Touches.
    void SetTouchPoint(const Vector2<double>& point);
    /// If the touch is on a key, opens or closes the bar and returns true.
    bool OperateKey();
    /// Selects the string at the last touch, and calls the callback. Does nothing if that string is
    /// selected already.
    void SelectTouched();

    // Drawing.
    /// Computes the centre, and the default radius, for the present size of the component.
    void Prepare();
    void DrawBar(CanvasHolder& canvas);
    void DrawAtRest(CanvasHolder& canvas) const;
    /// Draws the strings while the bar opens or closes. Also lets the next string appear while it
    /// opens.
    void DrawFading(CanvasHolder& canvas);
    void DrawSelection(CanvasHolder& canvas) const;
    void DrawKey(CanvasHolder& canvas, const std::wstring& key, int slot) const;
    void DrawInSlot(CanvasHolder& canvas, const std::wstring& text, int slot,
                    const QORPaint& paint) const;
    QORPaint GetStringPaint(float alpha) const;

    QORPaint stringPaint_;
    QORPaint stringSelectedPaint_;
    QORPaint arcPaint_;
    QORPaint selectedPaint_;
    std::unique_ptr<CanvasHolder> canvas_;
    std::function<void(int)> selectedCallback_;
    std::unordered_map<std::wstring, int> appearedAt_;  // the tick at which each string appeared
    std::vector<std::wstring> strings_;
    LoopTimer timer_;
    DrawTask drawTask_;
    Vector2<float> center_;
    Vector2<float> touchPoint_;
    Status status_ = COLLAPSED;
    bool selecting_ = false;     // set while a finger is down that did not come down on a key
    bool shouldExpand_ = false;  // the last value given to SetIndexBarExpandedStatus
    float radius_ = 0;           // 0 for the default
    float fittedRadius_ = 0;     // the default for the size at the last draw
    float sweep_ = 0;
    int firstVisible_ = 0;  // the index of the string in slot 0
    int selected_ = NO_INDEX;
    int tick_ = 0;  // tick of the running animation; -1 after its end
    int maxCount_ = FEWEST_SLOTS;
    int minCount_ = 1;
};

}  // namespace KIVO::QOR
