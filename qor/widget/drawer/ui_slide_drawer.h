#pragma once

#include <array>
#include <climits>
#include <functional>
#include <optional>

#include "base/ui_callback_manager.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/drawer/ui_slide_drawer_config.h"
#include "qor/widget/drawer/ui_slide_drawer_scroller.h"

namespace KIVO::QOR {

/// A content with a drawer on up to four sides, of which one at a time shows as the content slides
/// away from it. Each of the five is a row of the children whose UISlideDrawerConfig names it.
///
/// A direction that is none of the four sides is logged, changes nothing and returns false or 0.
class UISlideDrawer : public UIComponentContainer {
    QOR_TYPE(UISlideDrawer, UIComponentContainer)

public:
    using SlideDirection = UISlideDrawerConfig::SlideDirection;
    static constexpr size_t SIDE_COUNT = 4;

    enum class DrawerState : int { OPEN = 0, MIDDLE = 1, CLOSE = 2 };
    enum class DisplayMode : int {
        NO_ANIMATION = 0,    // the drawer lies still, and the content uncovers it
        WITH_ANIMATION = 1,  // it slides in at the content's edge
    };
    using DisplayModes = std::array<DisplayMode, SIDE_COUNT>;

    UISlideDrawer();
    ~UISlideDrawer() override;

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Commands. -----------------------------------------------------------------------------------
    // False, with a warning, in the wrong state. Without a direction they mean the only drawer that
    // there is, or the open one. Outside a scene they plan an opening for the first layout in one,
    // or cancel that plan.

    bool Open() { return RunOpen({}, 0); }
    bool Open(SlideDirection direction) { return RunOpen(direction, 0); }
    bool OpenSmoothly(int ms = SLIDE_MS) { return RunOpen({}, ms); }
    bool OpenSmoothly(SlideDirection direction, int ms = SLIDE_MS) {
        return RunOpen(direction, ms);
    }
    bool Close() { return RunClose({}, 0); }
    bool Close(SlideDirection direction) { return RunClose(direction, 0); }
    bool CloseSmoothly(int ms = SLIDE_MS) { return RunClose({}, ms); }
    bool CloseSmoothly(SlideDirection direction, int ms = SLIDE_MS) {
        return RunClose(direction, ms);
    }
    bool Toggle() { return RunToggle({}, 0); }
    bool Toggle(SlideDirection direction) { return RunToggle(direction, 0); }
    bool ToggleSmoothly(int ms = SLIDE_MS) { return RunToggle({}, ms); }
    bool ToggleSmoothly(SlideDirection direction, int ms = SLIDE_MS) {
        return RunToggle(direction, ms);
    }
    /// Sets the plan: a side, -1 for the only drawer, -2 for none. Other numbers are ignored.
    void OpenAtStartUp(int direction);
    /// Closes at once, in any state.
    void ResetSlideDrawer();

    // The state. ----------------------------------------------------------------------------------

    DrawerState GetDrawerState() const { return state_; }
    /// NONE unless a drawer is open.
    SlideDirection GetSlideDirection() const;
    /// The content's left or top, by the direction that is or was last in use.
    int GetCurrentOffset() const;
    /// GetCurrentOffset when that drawer is open.
    int GetOpenOffset() const { return OpeningOf(direction_).sign * GetSlideDistance(direction_); }
    /// The drawer's measured length, up to the maximum.
    int GetSlideDistance(SlideDirection direction) const;
    /// From 0, closed, to 1.
    float GetSlideDistanceRatio() const;
    static bool IsHorizontalDirection(SlideDirection direction) {
        return direction == SlideDirection::START || direction == SlideDirection::END;
    }
    bool IsHorizontalDirection() const { return IsHorizontalDirection(direction_); }

    // Settings. -----------------------------------------------------------------------------------

    /// Whether a tap closes an open drawer; so at first. The content then hears no touches until it
    /// is closed.
    void SetTouchForClose(bool close) { touchForClose_ = close; }
    bool IsTouchForClose() const { return touchForClose_; }
    /// Whether drags count. A change closes a drawer that moves.
    void SetSlideEnabled(bool enabled);
    bool IsSlideEnabled() const { return slideEnabled_; }
    /// The ratio above which a released drawer settles open; clamped to 0..1.
    void SetOpenThreshold(float threshold);
    float GetOpenThreshold() const { return openThreshold_; }
    /// Closes a drawer that is open further.
    void SetMaximumSlideDistance(unsigned distance);
    /// A change closes the drawer.
    void SetDisplayMode(DisplayMode mode, SlideDirection direction);
    void SetDisplayMode(DisplayMode mode) { SetDisplayMode(mode, mode, mode, mode); }
    void SetDisplayMode(DisplayMode start, DisplayMode top, DisplayMode end, DisplayMode bottom);
    DisplayMode GetDisplayMode(SlideDirection direction) const;
    const DisplayModes& GetDisplayMode() const { return displayModes_; }

    // Listeners. An empty function is logged and refused. -----------------------------------------

    using EndCallback = std::function<void(UISlideDrawer*, SlideDirection)>;
    /// With the state that was left.
    using MiddleCallback = std::function<void(UISlideDrawer*, SlideDirection, DrawerState)>;
    /// After each move, with the step that was asked for.
    using SlideChangeCallback = std::function<void(UISlideDrawer*, SlideDirection, int x, int y)>;
    /// True refuses a step of a drag or an animation; the drawer then stays where it is.
    using SlideDisable = std::function<bool(UISlideDrawer*, SlideDirection, const DragInfo&)>;

    void AddOnOpenCallback(EndCallback callback);
    void AddOnMiddleCallback(MiddleCallback callback);
    void AddOnCloseCallback(EndCallback callback);
    void AddOnSlideChangeCallback(SlideChangeCallback callback);
    void AddSlideDisable(SlideDisable veto);
    bool HasOnOpenCallbacks() const { return openCallbacks_.GetCount() > 0; }
    bool HasOnMiddleCallbacks() const { return middleCallbacks_.GetCount() > 0; }
    bool HasOnCloseCallbacks() const { return closeCallbacks_.GetCount() > 0; }
    bool HasOnSlideChangeCallbacks() const { return slideChangeCallbacks_.GetCount() > 0; }
    bool HasSlideDisables() const { return slideDisables_.GetCount() > 0; }
    /// All but the vetoes.
    void RemoveAllSlideCallbacks();
    void RemoveAllSlideDisables();

    // Children and layout. ------------------------------------------------------------------------
    // A change of children and another width close the drawer at the next layout.

    /// Only the child's own configuration counts. With a new one it moves.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIComponentContainer::AddComponent;
    bool RemoveComponentInLayout(UIComponent* child) override;
    bool RemoveRemoveAllComponents() override;
    /// Among those that it lies with.
    void BringChildToFront(UIComponent* child) override;
    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    /// The paddings are those of the content.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;
    int GetPaddingLeft() override { return content_.GetPaddingLeft(); }
    int GetPaddingStart() override { return content_.GetPaddingStart(); }
    int GetPaddingTop() const override { return content_.GetPaddingTop(); }
    int GetPaddingRight() override { return content_.GetPaddingRight(); }
    int GetPaddingEnd() override { return content_.GetPaddingEnd(); }
    int GetPaddingBottom() const override { return content_.GetPaddingBottom(); }

    /// Without what the content has taken out of view to make room for a drawer.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    using UIComponentContainer::OnLayout;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

    // Moves, of a finger and of the scroller. -----------------------------------------------------

    /// Refuses a drag that could neither open nor close a drawer. The components inside can use it.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleScrollStart(const DragInfo& /*info*/) override { ResetScrollProps(); }
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// The drawer that this step would open.
    SlideDirection GetDirectionByDragInfo(const DragInfo& info) const;
    /// Takes one step. `byFinger` is false for a timed one. A step that is refused ends the
    /// movement: the drawer is then CLOSE at its closed place, and OPEN anywhere else.
    bool SlideByDragInfo(const DragInfo& info, bool byFinger);
    /// Scrolls on to a pixel beyond the open or the closed place, so that a step is refused there.
    void AlignAfterScroll(const DragInfo& info);

private:
    static constexpr int SLIDE_MS = ScrollHelper::DEFAULT_DURATION;
    static constexpr std::array<SlideDirection, SIDE_COUNT> SIDES{
        SlideDirection::START, SlideDirection::TOP, SlideDirection::END, SlideDirection::BOTTOM};

    /// Empty when a command names none.
    using Wish = std::optional<SlideDirection>;
    /// To open with the next layout in a scene.
    struct Plan {
        Wish side;
        int ms = 0;
    };

    /// Lets its children keep their UISlideDrawerConfig, and with it their side. While it is closed
    /// they are as in a hidden container: none can have the focus.
    class Row : public UIDirectionalLayout {
    public:
        void SetClosed(bool closed);
        void SetVisibilityOfTree(bool shown) override;
        /// Tells the drawer, which a child that is destroyed passes by.
        bool RemoveComponentInLayout(UIComponent* child) override;
        void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    private:
        bool closed_ = true;
    };

    /// Keeps touches from its children while a drawer is open or opens: they go to the drawer.
    class Content : public UIDirectionalLayout {
    public:
        explicit Content(const UISlideDrawer& drawer) : drawer_(drawer) {}
        bool IsChildTouchable(const UIComponent& /*child*/) const override {
            const bool opens = drawer_.state_ == DrawerState::OPEN || drawer_.timedOpening_;
            return !drawer_.touchForClose_ || !opens;
        }

    private:
        const UISlideDrawer& drawer_;
    };

    /// How the content moves to open a drawer.
    struct Opening {
        LayoutAxis axis;
        int sign;  // 1 for a drawer on the left or at the top, else -1
    };

    /// Whether a drawer is open or moving and was laid out in this scene. One removed while open
    /// does not count, so the next layout closes it.
    bool IsShownInUse() const {
        return state_ != DrawerState::CLOSE && content_.IsAttachedToWindow();
    }
    static bool IsSide(SlideDirection direction) { return IndexOf(direction) < SIDE_COUNT; }
    /// Whether it is a side. Logs when it is none.
    static bool CheckSide(SlideDirection direction);
    static size_t IndexOf(SlideDirection side) { return static_cast<size_t>(side); }
    Opening OpeningOf(SlideDirection side) const;
    UIDirectionalLayout& DrawerOf(SlideDirection side) { return drawers_[IndexOf(side)]; }
    bool HasDrawer(SlideDirection side) const {
        return drawers_[IndexOf(side)].GetChildCount() > 0;
    }

    // Commands. 0 ms means at once.
    bool RunOpen(Wish wish, int ms);
    bool RunClose(Wish wish, int ms);
    bool RunToggle(Wish wish, int ms);
    /// Whether the next layout puts everything in its closed place, and only then sides have sizes.
    bool WaitsForLayout() const { return !IsAttachedToWindow() || resetPending_; }
    /// Opens with the next layout. False when that is planned already, or no such drawer is there.
    bool PlanOpening(Wish wish, int ms);
    void SetPlan(std::optional<Plan> plan);
    bool IsPlanned(SlideDirection side) const {
        return plan_ && (plan_->side ? plan_->side == side : HasDrawer(side));
    }
    /// Whether it has just been filled, and gets a length with the next layout.
    bool IsLengthDue(SlideDirection side) const {
        return GetSlideDistance(side) == 0 && HasDrawer(side) &&
               drawers_[IndexOf(side)].NeedLayout();
    }
    bool OpenAtStartUpInternal(Wish wish);
    bool CloseAtStartUpInternal(Wish wish);
    /// The only side with a distance, or before the layout with children. Else that is logged.
    Wish ChooseDirection() const;
    /// Enters MIDDLE and starts a timed scroll to the other end.
    void SlideSmoothly(int ms);
    void EnterState(DrawerState state);
    /// What is to open can have the focus already.
    void CloseOtherRows();
    void OnOpenInternal();
    void OnMiddleInternal(DrawerState left);
    void OnCloseInternal();

    // Children.
    /// Returns the side drawer or the content, as the child's configuration says.
    UIDirectionalLayout& ChooseParentFor(const UIComponent& child);
    bool AddChildTo(UIComponent* child, UIDirectionalLayout& home);
    void OnChildConfigChanged(UIComponent& child);
    void ChangeDragMode();
    void WarnOfPadding(const std::array<int, SIDE_COUNT>& paddings) const;

    // Places.
    /// Sets its position along its own axis, and puts a drawer at the side level with the content.
    void MoveDrawer(SlideDirection side, int64_t position);
    void PlaceClosed();
    void PlaceOpen();
    /// At the content's edges.
    void SetDefaultPositionExcept(SlideDirection kept);
    void ApplyDisplayModeIfNeeded();
    /// After drawers and content may have got other sizes: the drawer in use stays all open if it
    /// was. The old sizes are those along its way, its own and the content's.
    void FollowSizes(int oldLength, int oldRoom);

    // Moves.
    void ResetScrollProps();
    /// What is left of the step within the bounds; empty when it is refused.
    std::optional<double> GetPossibleSlide(const DragInfo& info) const;

    DrawerState state_ = DrawerState::CLOSE;
    SlideDirection direction_ = SlideDirection::START;  // always a side
    std::optional<Plan> plan_;
    DisplayModes displayModes_;
    float openThreshold_ = 0.25f;
    unsigned maximumSlideDistance_ = UINT_MAX;
    bool touchForClose_ = true;
    bool slideEnabled_ = true;
    bool firstMove_ = false;     // the next step of a finger only starts the movement
    bool timedOpening_ = false;  // ends open, whatever the threshold
    bool resetPending_ = false;
    bool placedRtl_ = false;  // the layout direction of the last layout
    UICallbackManager<EndCallback> openCallbacks_;
    UICallbackManager<MiddleCallback> middleCallbacks_;
    UICallbackManager<EndCallback> closeCallbacks_;
    UICallbackManager<SlideChangeCallback> slideChangeCallbacks_;
    UICallbackManager<SlideDisable> slideDisables_;
    std::array<Row, SIDE_COUNT> drawers_;
    Content content_{*this};
    UISlideDrawerScroller scroller_{*this};
};

}  // namespace KIVO::QOR
