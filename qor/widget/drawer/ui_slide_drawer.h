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

/// A container with a main part, the content, and a drawer on up to four sides. The content slides
/// away from a side to show the drawer there. Only one drawer at a time is open or moving. The
/// UISlideDrawerConfig of a child tells whether the child belongs to a drawer or to the content.
/// In names, "drawer" is one of the four, and "slide drawer" the whole component.
///
/// A drag, or a command such as OpenSmoothly, moves a drawer like this:
///
/// 1. The state becomes MIDDLE.
/// 2. SlideByDragInfo moves the content by one step. It is called for each move of the finger, and
///    then by the scroller at each frame: for the fling after a drag, or for the command. The
///    movement ends with the first step that SlideByDragInfo refuses.
/// 3. When the scroller has reached its end, AlignAfterScroll scrolls on to the open or the closed
///    place. There the state becomes OPEN or CLOSE.
///
/// If a direction is none of the four sides, the functions log an error, change nothing, and return
/// false or 0.
class UISlideDrawer : public UIComponentContainer {
    QOR_TYPE(UISlideDrawer, UIComponentContainer)

public:
    using SlideDirection = UISlideDrawerConfig::SlideDirection;
    static constexpr size_t SIDE_COUNT = 4;

    enum class DrawerState : int { OPEN = 0, MIDDLE = 1, CLOSE = 2 };
    enum class DisplayMode : int {
        NO_ANIMATION = 0,    // the drawer stays still under the content, which uncovers it
        WITH_ANIMATION = 1,  // the drawer slides in beside the content
    };
    using DisplayModes = std::array<DisplayMode, SIDE_COUNT>;

    UISlideDrawer();
    ~UISlideDrawer() override;

    void ApplyStyle(std::shared_ptr<UIStyles::UIStyle> style) override;

    // Commands. -----------------------------------------------------------------------------------
    // These functions return false if they can't do what they are called for. Without a direction,
    // they open the only drawer, or close the open one. Before the first layout in a scene, they
    // plan an opening for that layout, or cancel the plan. `ms` is the duration in milliseconds.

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
    /// Plans to open a drawer in the next layout in a scene. `direction` is a side, or -1 for the
    /// only drawer; -2 cancels the plan. Ignores other numbers.
    void OpenAtStartUp(int direction);
    /// Closes the drawers at once, in any state.
    void ResetSlideDrawer();

    // The state. ----------------------------------------------------------------------------------

    DrawerState GetDrawerState() const { return state_; }
    /// Returns the side of the open drawer, or NONE if the state is not OPEN.
    SlideDirection GetSlideDirection() const;
    /// Returns how far the content has moved, in pixels: its left position if the drawer that was
    /// used last is on the left or right, else its top position.
    int GetCurrentOffset() const;
    /// Returns what GetCurrentOffset returns when the drawer that was used last is fully open.
    int GetOpenOffset() const {
        const int distance = GetSlideDistance(direction_);
        return OpeningOf(direction_).isLeftOrTop ? distance : -distance;
    }
    /// Returns how far the content moves to open this drawer: the measured size of the drawer, but
    /// not more than the maximum slide distance.
    int GetSlideDistance(SlideDirection direction) const;
    /// Returns how far the drawer that was used last is open, from 0 to 1.
    float GetSlideDistanceRatio() const;
    static bool IsHorizontalDirection(SlideDirection direction) {
        return direction == SlideDirection::START || direction == SlideDirection::END;
    }
    bool IsHorizontalDirection() const { return IsHorizontalDirection(direction_); }

    // Settings. -----------------------------------------------------------------------------------

    /// Sets whether a tap closes an open drawer; true by default. With true, the children of the
    /// content get no touches while a drawer is open, or while a command opens it.
    void SetTouchForClose(bool close) { touchForClose_ = close; }
    bool IsTouchForClose() const { return touchForClose_; }
    /// Sets whether drags move the drawers. A change closes a drawer that is moving.
    void SetSlideEnabled(bool enabled);
    bool IsSlideEnabled() const { return slideEnabled_; }
    /// After a drag, a drawer opens if its GetSlideDistanceRatio is greater than `threshold`, and
    /// else closes. The threshold is clamped to 0..1.
    void SetOpenThreshold(float threshold);
    float GetOpenThreshold() const { return openThreshold_; }
    /// Sets the maximum for all sides, in pixels. Closes a drawer that is open further.
    void SetMaximumSlideDistance(unsigned distance);
    /// A change closes the drawers.
    void SetDisplayMode(DisplayMode mode, SlideDirection direction);
    void SetDisplayMode(DisplayMode mode) { SetDisplayMode(mode, mode, mode, mode); }
    void SetDisplayMode(DisplayMode start, DisplayMode top, DisplayMode end, DisplayMode bottom);
    DisplayMode GetDisplayMode(SlideDirection direction) const;
    /// Returns the modes of the four sides, in the order of SlideDirection.
    const DisplayModes& GetDisplayMode() const { return displayModes_; }

    // Listeners. ----------------------------------------------------------------------------------
    // The functions that add a listener log a warning and add nothing if the listener is empty.

    /// Called when a drawer has opened or closed.
    using EndCallback = std::function<void(UISlideDrawer*, SlideDirection)>;
    /// Called when the state has become MIDDLE, with the state before.
    using MiddleCallback = std::function<void(UISlideDrawer*, SlideDirection, DrawerState)>;
    /// Called after each move, with the requested step. The content may have moved less.
    using SlideChangeCallback = std::function<void(UISlideDrawer*, SlideDirection, int x, int y)>;
    /// Called before each step of a drag or an animation. Returns true to refuse the step, which
    /// also ends the movement: see SlideByDragInfo.
    using SlideDisable = std::function<bool(UISlideDrawer*, SlideDirection, const DragInfo&)>;

    void AddOnOpenCallback(EndCallback callback);
    void AddOnMiddleCallback(MiddleCallback callback);
    void AddOnCloseCallback(EndCallback callback);
    void AddOnSlideChangeCallback(SlideChangeCallback callback);
    void AddSlideDisable(SlideDisable callback);
    bool HasOnOpenCallbacks() const { return openCallbacks_.GetCount() > 0; }
    bool HasOnMiddleCallbacks() const { return middleCallbacks_.GetCount() > 0; }
    bool HasOnCloseCallbacks() const { return closeCallbacks_.GetCount() > 0; }
    bool HasOnSlideChangeCallbacks() const { return slideChangeCallbacks_.GetCount() > 0; }
    bool HasSlideDisables() const { return slideDisables_.GetCount() > 0; }
    /// Removes all listeners except those of AddSlideDisable.
    void RemoveAllSlideCallbacks();
    void RemoveAllSlideDisables();

    // Children and layout. ------------------------------------------------------------------------
    // After a child has been added or removed here, or the width has changed, the next layout
    // closes the drawers. Floating children don't matter.

    /// Appends the child to the drawer or the content that its own layout configuration names.
    /// Ignores `index`, and also `config` unless that is a UIFloatingLayoutConfig. When the child
    /// later gets another configuration, it moves to the drawer or content named there.
    bool AddComponent(UIComponent* child, int index, UILayoutConfig* config) override;
    using UIComponentContainer::AddComponent;
    bool RemoveComponentInLayout(UIComponent* child) override;
    bool RemoveRemoveAllComponents() override;
    /// Brings a child in front of the others in the same drawer, or in the content.
    void BringChildToFront(UIComponent* child) override;
    void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    // The padding is that of the content. The drawers have none.
    void SetPadding(int left, int top, int right, int bottom) override;
    void SetPaddingRelative(int start, int top, int end, int bottom) override;
    int GetPaddingLeft() override { return content_.GetPaddingLeft(); }
    int GetPaddingStart() override { return content_.GetPaddingStart(); }
    int GetPaddingTop() const override { return content_.GetPaddingTop(); }
    int GetPaddingRight() override { return content_.GetPaddingRight(); }
    int GetPaddingEnd() override { return content_.GetPaddingEnd(); }
    int GetPaddingBottom() const override { return content_.GetPaddingBottom(); }

    /// Leaves out the components of a drawer that closes, and those of the content that a drawer
    /// has pushed out of view. Components that would be out of view even without a drawer stay in
    /// the list.
    void GetFocusableList(std::vector<UIComponent*>& list, UIComponent* current) override;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    using UIComponentContainer::OnLayout;
    void OnWidthChanged(int width) override;
    void OnHeightChanged(int height) override;

    // Moves. --------------------------------------------------------------------------------------

    /// Returns whether a drag in this direction could open or close a drawer. If not, a component
    /// inside can have the drag.
    bool ShouldAcceptCurrentGesture(DragDirection direction) const override;
    void HandleTapUp(const TapUpDownInfo& info) override;
    void HandleScrollStart(const DragInfo& /*info*/) override { ResetScrollProps(); }
    void HandleScrollUpdate(const DragInfo& info) override;
    void HandleScrollEnd(const DragInfo& info) override;
    /// Returns the side whose drawer opens when the finger moves like this.
    SlideDirection GetDirectionByDragInfo(const DragInfo& info) const;
    /// Moves the content by one step, but not beyond the open or the closed place. `byFinger` is
    /// true for a drag, and false for a step of the scroller. The first step of a drag moves
    /// nothing: it only begins the movement.
    ///
    /// Returns false if the step is refused: because the content is at that place already, by a
    /// SlideDisable, or if drags are disabled. That ends the movement: the state becomes CLOSE if
    /// the content is at its closed place, or else OPEN, even if the drawer is only partly open.
    bool SlideByDragInfo(const DragInfo& info, bool byFinger);
    /// Called when the scroller has reached its end. Scrolls to one pixel beyond the open or the
    /// closed place. The step to that pixel is refused, which ends the movement.
    void AlignAfterScroll(const DragInfo& info);

private:
    static constexpr int SLIDE_MS = ScrollHelper::DEFAULT_DURATION;
    static constexpr std::array<SlideDirection, SIDE_COUNT> SIDES{
        SlideDirection::START, SlideDirection::TOP, SlideDirection::END, SlideDirection::BOTTOM};

    /// Empty if a command names no side.
    using OptionalSide = std::optional<SlideDirection>;
    /// A drawer that the next layout in a scene opens. Without a side, it opens the only drawer.
    struct Plan {
        OptionalSide side;
        int ms = 0;
    };

    /// The layout of one drawer. Its children keep their UISlideDrawerConfig, which names the side.
    /// While the drawer is closed, they count as hidden, so none of them can have the focus.
    class DrawerLayout : public UIDirectionalLayout {
    public:
        void SetClosed(bool closed);
        /// Takes the focus from the children. Leaves a place of the focus there, from which the
        /// next Tab or arrow key starts.
        void GiveUpFocus();
        void SetVisibilityOfTree(bool shown) override;
        /// Also updates the drag mode of the UISlideDrawer. A child that is destroyed calls only
        /// this function, and not the one of the UISlideDrawer.
        bool RemoveComponentInLayout(UIComponent* child) override;
        void VerifyLayoutConfig(UIComponent& child, UILayoutConfig& config) const override;

    private:
        bool closed_ = true;
    };

    /// The layout of the content. While a drawer is open, or a command opens it, the children get
    /// no touches: a tap has to close the drawer.
    class Content : public UIDirectionalLayout {
    public:
        explicit Content(const UISlideDrawer& slideDrawer) : slideDrawer_(slideDrawer) {}
        bool IsChildTouchable(const UIComponent& /*child*/) const override {
            const bool opens =
                slideDrawer_.state_ == DrawerState::OPEN || slideDrawer_.openingSmoothly_;
            return !slideDrawer_.touchForClose_ || !opens;
        }

    private:
        const UISlideDrawer& slideDrawer_;
    };

    /// How the content moves to open a drawer: along `axis`, to the right or down for a drawer on
    /// the left or at the top.
    struct Opening {
        LayoutAxis axis;
        bool isLeftOrTop;
    };

    /// Returns whether a drawer is open or moving in a scene. Returns false until the first layout
    /// in a scene has placed the content, even if a drawer is still open from an earlier scene.
    bool IsInUseInScene() const {
        return state_ != DrawerState::CLOSE && content_.IsAttachedToWindow();
    }
    static bool IsSide(SlideDirection direction) { return IndexOf(direction) < SIDE_COUNT; }
    /// Returns whether `direction` is a side. Logs an error if not.
    static bool RequireSide(SlideDirection direction);
    static size_t IndexOf(SlideDirection side) { return static_cast<size_t>(side); }
    Opening OpeningOf(SlideDirection side) const;
    UIDirectionalLayout& DrawerOf(SlideDirection side) { return drawers_[IndexOf(side)]; }
    bool HasDrawer(SlideDirection side) const {
        return drawers_[IndexOf(side)].GetChildCount() > 0;
    }

    // Commands. With 0 ms, they move the drawer at once, without an animation.
    bool RunOpen(OptionalSide requested, int ms);
    bool RunClose(OptionalSide requested, int ms);
    bool RunToggle(OptionalSide requested, int ms);
    /// Returns whether a drawer can be opened only after the next layout: that layout measures the
    /// drawers and closes them.
    bool WaitsForLayout() const { return !IsAttachedToWindow() || resetPending_; }
    /// Lets the next layout open a drawer. Returns false if that is planned already, or if there is
    /// no such drawer.
    bool PlanOpening(OptionalSide requested, int ms);
    void SetPlan(std::optional<Plan> plan);
    bool IsPlanned(SlideDirection side) const {
        return plan_ && (plan_->side ? plan_->side == side : HasDrawer(side));
    }
    /// Returns whether the drawer has no size yet, but has children that the next layout measures.
    bool IsLengthPending(SlideDirection side) const {
        return GetSlideDistance(side) == 0 && HasDrawer(side) &&
               drawers_[IndexOf(side)].NeedLayout();
    }
    /// Plans an opening. Called while the component is not in a scene.
    bool OpenAtStartUpInternal(OptionalSide requested);
    /// Cancels the plan. Returns false if there is none, or if `requested` is a side that the plan
    /// does not name.
    bool CloseAtStartUpInternal(OptionalSide requested);
    /// Returns the only side with a drawer that can open. Logs a warning and returns nothing if
    /// there is none or more than one.
    OptionalSide ChooseDirection() const;
    /// Starts to open a closed drawer, or to close an open one. The state becomes MIDDLE.
    void SlideSmoothly(int ms);
    void EnterState(DrawerState state);
    /// Tells each drawer whether it is closed. A drawer that is planned to open does not count as
    /// closed: its children can have the focus already. Takes the focus from a drawer that begins
    /// to close.
    void UpdateClosedDrawers();
    // These functions enter the state, and then call its listeners.
    void OnOpenInternal();
    void OnMiddleInternal(DrawerState previousState);
    void OnCloseInternal();

    // Children.
    /// Returns the drawer or the content, as the configuration of the child says.
    UIDirectionalLayout& ChooseParentFor(const UIComponent& child);
    bool AddChildTo(UIComponent* child, UIDirectionalLayout& parent);
    void OnChildConfigChanged(UIComponent& child);
    /// Sets the drag mode for the sides that have a drawer now.
    void ChangeDragMode();
    void WarnOfPadding(const std::array<int, SIDE_COUNT>& paddings) const;

    // Places.
    /// Sets the left position of a drawer on the left or right, or else the top position. Also
    /// aligns the drawer on the other axis.
    void MoveDrawer(SlideDirection side, int64_t position);
    /// Moves the content back to (0, 0), and all drawers out of view.
    void PlaceClosed();
    /// Moves the content, and the drawer of `direction_`, to where they are when it is fully open.
    void PlaceOpen();
    /// Places all drawers but one outside the content, at its edges.
    void SetDefaultPositionExcept(SlideDirection excluded);
    /// Places the drawers for the beginning of a movement: the one that opens lies under the
    /// content if its mode is NO_ANIMATION, and else beside it.
    void ApplyDisplayModeIfNeeded();
    /// Called by a layout while a drawer is open or moving. Adjusts the places of the drawers to
    /// their new sizes and that of the content. A fully open drawer stays fully open. The old sizes
    /// are those on the axis on which the drawer moves.
    void FollowSizes(int oldDrawerSize, int oldContentSize);

    // Moves.
    /// Stops the scroller. The next step counts as the first one of a drag.
    void ResetScrollProps();
    /// Returns the part of the step that leads up to the open or the closed place. Returns nothing
    /// if the content is at that place already.
    std::optional<double> GetPossibleSlide(const DragInfo& info) const;

    DrawerState state_ = DrawerState::CLOSE;
    /// The side of the drawer that is open or moving, or was last. Never NONE.
    SlideDirection direction_ = SlideDirection::START;
    std::optional<Plan> plan_;
    DisplayModes displayModes_;
    float openThreshold_ = 0.25f;
    unsigned maximumSlideDistance_ = UINT_MAX;
    bool touchForClose_ = true;
    bool slideEnabled_ = true;
    bool firstMove_ = false;        // the next step of a drag is its first, which moves nothing
    bool openingSmoothly_ = false;  // set while a command opens a drawer: the threshold is ignored
    bool resetPending_ = false;     // the next layout closes the drawers
    bool wasRtl_ = false;           // whether the last layout was right to left
    UICallbackManager<EndCallback> openCallbacks_;
    UICallbackManager<MiddleCallback> middleCallbacks_;
    UICallbackManager<EndCallback> closeCallbacks_;
    UICallbackManager<SlideChangeCallback> slideChangeCallbacks_;
    UICallbackManager<SlideDisable> slideDisables_;
    std::array<DrawerLayout, SIDE_COUNT> drawers_;
    Content content_{*this};
    UISlideDrawerScroller scroller_{*this};
};

}  // namespace KIVO::QOR
