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

/// An index on a ring: strings in slots around the centre, over a stroked arc. Collapsed, it shows
/// at most four of them and a key that opens the ring; expanded, all of them and a key that closes
/// it. A finger selects the string on which it comes down, and those that it is dragged over.
///
/// Angles are degrees, clockwise from the top.
class UIIndexBar : public UIComponent {
    QOR_TYPE(UIIndexBar, UIComponent)

public:
    enum Status : int { COLLAPSED = 0, OPENING = 1, CLOSING = 2, EXPANDED = 3 };

    static constexpr int NO_INDEX = -1;

    UIIndexBar();
    ~UIIndexBar() override;

    /// The bar draws from the next layout on.
    void InitIndexBar();

    // The strings. --------------------------------------------------------------------------------

    /// `count` is their number, and lies strictly between the minimum and the maximum count; else
    /// the list is logged and refused. Nothing is selected afterwards.
    void SetIndexString(const std::vector<std::wstring>& strings, int count, const QORPaint& paint);
    /// SetIndexString with the present paint; the ring then opens anew.
    void LanguageSwitch(const std::vector<std::wstring>& strings, int count);

    /// The maximum is the number of slots on the full circle, from 30 to 40; the minimum lies above
    /// 0 and below it. Other values are ignored.
    void SetMinCountAndMaxCount(int min, int max);
    void SetMaxCount(int max);
    void SetMinCount(int min) { SetMinCountAndMaxCount(min, maxCount_); }
    int GetMaxCount() const { return maxCount_; }
    int GetMinCount() const { return minCount_; }

    // The look. Paints are copied. ----------------------------------------------------------------

    /// Above 0. Without one, each draw fits the ring into the component.
    void SetIndexRadius(float radius);
    /// 0 until the first draw has fitted it.
    float GetIndexRadius() const { return radius_ > 0 ? radius_ : fittedRadius_; }
    /// Despite its name, sets the radius, to the mean of the two. Deprecated: use SetIndexRadius.
    void SetDiameter(float inner, float outer);
    /// The paint of the arc, which gets round ends and a glow. The hot zone is as wide as its
    /// stroke.
    void SetIndexPaint(const QORPaint& paint);
    /// The paint of the dot under the selected string, which is as wide as its stroke.
    void SetSelectedPaint(const QORPaint& paint);
    void SetStringSelectedPaint(const QORPaint& paint);

    void OnLayout(const RectT<int>& rect) override;
    /// The arc alone.
    void DrawRing(CanvasHolder* canvas);

    // The selection. ------------------------------------------------------------------------------

    /// Despite its name, selects a string by its index. A collapsed bar brings the string into
    /// view. The callback is not called.
    void SetSelectedCount(int index);
    /// The first that is equal, if there is one.
    void SetSelectedString(const std::wstring& text);
    /// Despite its name, returns the index of the selected string; NO_INDEX without a selection.
    int GetSelectedCount() const;
    /// Empty without a selection.
    std::wstring GetSelectedString() const;
    /// Is given the index, also while the bar draws. Without it a touch selects nothing.
    void SetSelectedCallback(std::function<void(int)> callback) {
        selectedCallback_ = std::move(callback);
    }

    // Opening and closing. The animation counts ticks, not time. ----------------------------------

    /// A bar that moves follows once it has come to rest.
    void SetIndexBarExpandedStatus(bool expand);
    Status GetIndexBarStatus() const { return status_; }
    float GetArcSweep() const { return sweep_; }
    // Start and stop the timer.
    void Start();
    void Stop();
    bool IsTimerRunning() const { return timer_.IsActive(); }
    /// One tick.
    void OnUpdate();

    // Touches. ------------------------------------------------------------------------------------

    /// Whether a point of the window lies on the arc.
    bool IsHotZoneHit(const QorVec2& point) const override;
    /// Whether a point of the component lies in the arc's direction, give or take half a slot.
    bool IsInArcRange(const Vector2<float>& point) const;
    /// The slot in the direction of the last touch.
    int GetPressPosition() const;
    bool IsPressOpenKey(int slot) const;
    bool IsPressCloseKey(int slot) const { return status_ == EXPANDED && slot == GetCount(); }

    void HandleScrollDown(const DragInfo& info) override;
    void HandleScrollStart(const DragInfo& info) override;
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    void HandleScrollCancel(const DragInfo& /*info*/) override { pressed_ = false; }

private:
    static constexpr int MAX_VISIBLE = 4;
    static constexpr int FEWEST_SLOTS = 30;
    static constexpr int MOST_SLOTS = 40;
    static constexpr float FULL_CIRCLE = 360;
    static constexpr float THREE_O_CLOCK = 90;
    /// In place of the tick of a string that needs no fade.
    static constexpr int ALWAYS_SHOWN = -1;

    int GetCount() const { return static_cast<int>(strings_.size()); }
    /// How many strings a collapsed bar shows.
    int GetVisibleCount() const { return std::min(GetCount(), MAX_VISIBLE); }
    bool HasOpenKey() const { return GetCount() > MAX_VISIBLE; }
    /// The slots that the open arc sweeps: all, when the close key takes the last one.
    int GetOpenSlots() const { return GetCount() + 1 >= maxCount_ ? maxCount_ : GetCount(); }
    float GetSectorAngle() const { return FULL_CIRCLE / static_cast<float>(maxCount_); }
    float GetSweepOf(int slots) const { return static_cast<float>(slots) * GetSectorAngle(); }
    /// To the open key, or to the last string.
    float GetClosedSweep() const { return GetSweepOf(HasOpenKey() ? MAX_VISIBLE : GetCount() - 1); }
    float GetSlotAngle(int slot) const { return GetSweepOf(slot) + GetStartAngle(); }
    float GetStartAngle() const { return THREE_O_CLOCK - GetSweepOf(2); }
    Vector2<float> GetSlotPoint(int slot) const;
    float GetAngleOf(const Vector2<float>& point) const;

    // State and animation.
    bool CheckStrings(const std::vector<std::wstring>& strings, int count) const;
    /// Leaves that of a moving ring alone.
    void SetSweepAtRest();
    void ScheduleTick();
    void StepOpening();
    void StepClosing();
    /// The alpha of a string that appeared with that tick.
    float GetOpeningAlpha(int appeared) const;
    float GetClosingAlpha(int appeared) const;

    // Touches.
    void SetTouchPoint(const Vector2<double>& point);
    /// False when the touch is on neither key.
    bool OperateKey();
    void SelectTouched();

    // Drawing.
    /// Brings the ring in line with what the component is now.
    void Prepare();
    void DrawBar(CanvasHolder& canvas);
    void DrawAtRest(CanvasHolder& canvas) const;
    void DrawFading(CanvasHolder& canvas);
    void DrawSelection(CanvasHolder& canvas) const;
    void DrawKey(CanvasHolder& canvas, const std::wstring& key, int slot) const;
    void DrawInSlot(CanvasHolder& canvas, const std::wstring& text, int slot,
                    const QORPaint& paint) const;
    QORPaint GetStringPaint(float alpha) const;

    QORPaint stringPaint_;
    QORPaint stringSelectedPaint_;
    QORPaint ringPaint_;
    QORPaint selectedPaint_;
    std::unique_ptr<CanvasHolder> canvas_;
    std::function<void(int)> selectedCallback_;
    std::unordered_map<std::wstring, int> appearedAt_;  // ticks of the opening
    std::vector<std::wstring> strings_;
    LoopTimer timer_;
    DrawTask drawTask_;
    Vector2<float> center_;
    Vector2<float> touchPoint_;
    Status status_ = COLLAPSED;
    bool pressed_ = false;
    bool expand_ = false;  // the last request
    float radius_ = 0;
    float fittedRadius_ = 0;
    float sweep_ = 0;
    int firstVisible_ = 0;  // the string in slot 0
    int selected_ = NO_INDEX;
    int tick_ = 0;
    int maxCount_ = FEWEST_SLOTS;
    int minCount_ = 1;
};

}  // namespace KIVO::QOR
