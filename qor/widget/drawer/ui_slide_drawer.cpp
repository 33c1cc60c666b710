// A slide drawer's state, settings, listeners and commands.
#include "qor/widget/drawer/ui_slide_drawer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "base/logger.h"

namespace KIVO::QOR {
namespace {

constexpr uint64_t LISTENER_KEY = 0;  // the same for all listeners: they are only removed together
constexpr int NO_PLAN = -2;           // for OpenAtStartUp: cancels a planned opening

template <typename Function>
void AddListener(UICallbackManager<Function>& list, Function listener, const char* warning) {
    if (!listener) {
        LogWarn("%s", warning);
    }
    list.AddCallBack(std::move(listener), LISTENER_KEY);  // ignores an empty listener
}

// Returns the condition so that callers can chain checks with ||. The chain stops at the first
// check that fails, so a refused command logs one warning and not several.
bool Require(bool condition, const char* warning) {
    if (!condition) {
        LogWarn("%s", warning);
    }
    return condition;
}

// Accepts 0, which RunOpen and RunClose take as "without an animation".
bool RequireInterval(int ms) {
    if (ms < 0) {
        LogWarn("Incorrect interval value (%d): should be more or equal 0", ms);
    }
    return ms >= 0;
}

}  // namespace

// The state. --------------------------------------------------------------------------------------

bool UISlideDrawer::RequireSide(SlideDirection direction) {
    // IsSide compares the value as a size_t. A negative value such as NONE becomes huge there, so
    // one comparison covers both ends of the range.
    if (!IsSide(direction)) {
        LogError("Unreachable code");
    }
    return IsSide(direction);
}

// `side` must be one of the four, since it is used as an index unchecked. Right to left mirrors
// only the X axis: START gives {X_AXIS, false} then, so its drawer is on the right and the content
// moves left. TOP stays {Y_AXIS, true}.
UISlideDrawer::Opening UISlideDrawer::OpeningOf(SlideDirection side) const {
    // For the drawers at the start, the top, the end and the bottom.
    static constexpr Opening LEFT_TO_RIGHT[SIDE_COUNT] = {
        {X_AXIS, true}, {Y_AXIS, true}, {X_AXIS, false}, {Y_AXIS, false}};
    const auto [axis, isLeftOrTop] = LEFT_TO_RIGHT[IndexOf(side)];
    return {axis, IsLayoutRtl() && axis == X_AXIS ? !isLeftOrTop : isLeftOrTop};
}

UISlideDrawer::SlideDirection UISlideDrawer::GetSlideDirection() const {
    // direction_ keeps its side after the drawer has closed, so the state has to decide here.
    return state_ == DrawerState::OPEN ? direction_ : SlideDirection::NONE;
}

// The position of the content is the only record of how far a drawer is open. It is negative for a
// drawer on the right or at the bottom.
int UISlideDrawer::GetCurrentOffset() const {
    return IsHorizontalDirection() ? content_.GetLeft() : content_.GetTop();
}

int UISlideDrawer::GetSlideDistance(SlideDirection direction) const {
    if (!RequireSide(direction)) {
        return 0;
    }
    const int length = OpeningOf(direction).axis.MeasuredSize(drawers_[IndexOf(direction)]);
    // Compares as unsigned, because the default maximum, UINT_MAX, would be -1 as an int. A drawer
    // of 300 pixels gives 300 with that default, and 120 with a maximum of 120. The result is
    // never more than the length, so it fits an int.
    return static_cast<int>(std::min<unsigned>(length, maximumSlideDistance_));
}

float UISlideDrawer::GetSlideDistanceRatio() const {
    const int distance = GetSlideDistance(direction_);
    // An offset of -30 with a distance of 120 gives 0.25. A distance of 0, as for an empty drawer,
    // must not become a divisor.
    return distance == 0 ? 0 : static_cast<float>(std::abs(GetCurrentOffset())) / distance;
}

// Settings. ---------------------------------------------------------------------------------------

void UISlideDrawer::SetSlideEnabled(bool enabled) {
    if (std::exchange(slideEnabled_, enabled) == enabled) {
        return;
    }
    // Comes before the reset, which may call the close listeners: they find the new drag mode in
    // place. A drawer that is fully open stays open.
    ChangeDragMode();
    if (state_ == DrawerState::MIDDLE) {
        ResetSlideDrawer();
    }
}

void UISlideDrawer::SetOpenThreshold(float threshold) {
    openThreshold_ = std::clamp(threshold, 0.0f, 1.0f);
}

void UISlideDrawer::SetMaximumSlideDistance(unsigned distance) {
    maximumSlideDistance_ = distance;
    // Looks at the actual offset: a drawer open by 100 pixels closes for a maximum of 80, but
    // stays for 100.
    if (std::cmp_greater(std::abs(GetCurrentOffset()), distance)) {
        ResetSlideDrawer();
    }
}

void UISlideDrawer::SetDisplayMode(DisplayMode mode, SlideDirection direction) {
    // The side is checked first, as the exchange already uses it as an index.
    if (!RequireSide(direction) || std::exchange(displayModes_[IndexOf(direction)], mode) == mode) {
        return;
    }
    // Warn only of a padding on this side: leave the others 0.
    const std::array all{GetPaddingStart(), GetPaddingTop(), GetPaddingEnd(), GetPaddingBottom()};
    std::array<int, SIDE_COUNT> paddings{};
    paddings[IndexOf(direction)] = all[IndexOf(direction)];
    WarnOfPadding(paddings);
    // The mode decides where a drawer lies, so the places are set anew even if all drawers are
    // closed. In that case no listener is called.
    ResetSlideDrawer();
}

void UISlideDrawer::SetDisplayMode(DisplayMode start, DisplayMode top, DisplayMode end,
                                   DisplayMode bottom) {
    const DisplayModes modes{start, top, end, bottom};
    // Each side that changes resets the slide drawer. The first reset closes an open drawer and
    // calls the listeners; the later ones find the state CLOSE and only place the drawers, unless
    // a listener has opened one again.
    for (size_t i = 0; i < SIDE_COUNT; ++i) {
        SetDisplayMode(modes[i], SIDES[i]);
    }
}

UISlideDrawer::DisplayMode UISlideDrawer::GetDisplayMode(SlideDirection direction) const {
    return RequireSide(direction) ? displayModes_[IndexOf(direction)] : DisplayMode();
}

// Listeners. --------------------------------------------------------------------------------------

void UISlideDrawer::AddOnOpenCallback(EndCallback callback) {
    AddListener(openCallbacks_, std::move(callback), "OnOpenCallback shouldn't be nullptr");
}

void UISlideDrawer::AddOnMiddleCallback(MiddleCallback callback) {
    AddListener(middleCallbacks_, std::move(callback), "OnMiddleCallback shouldn't be nullptr");
}

void UISlideDrawer::AddOnCloseCallback(EndCallback callback) {
    AddListener(closeCallbacks_, std::move(callback), "OnCloseCallback shouldn't be nullptr");
}

void UISlideDrawer::AddOnSlideChangeCallback(SlideChangeCallback callback) {
    AddListener(slideChangeCallbacks_, std::move(callback),
                "OnSlideChangeCallback shouldn't be nullptr");
}

void UISlideDrawer::AddSlideDisable(SlideDisable veto) {
    AddListener(slideDisables_, std::move(veto), "SlideDisable shouldn't be nullptr");
}

void UISlideDrawer::RemoveAllSlideCallbacks() {
    openCallbacks_.RemoveCallBack(LISTENER_KEY);
    middleCallbacks_.RemoveCallBack(LISTENER_KEY);
    closeCallbacks_.RemoveCallBack(LISTENER_KEY);
    slideChangeCallbacks_.RemoveCallBack(LISTENER_KEY);
}

void UISlideDrawer::RemoveAllSlideDisables() {
    slideDisables_.RemoveCallBack(LISTENER_KEY);
}

void UISlideDrawer::EnterState(DrawerState state) {
    // Must be set first, because UpdateClosedDrawers reads it.
    state_ = state;
    UpdateClosedDrawers();
}

// Depends on state_, direction_, plan_ and the scroller. Code that changes one of them has to get
// here afterwards, through EnterState or SetPlan, or the children keep an outdated visibility.
void UISlideDrawer::UpdateClosedDrawers() {
    for (const SlideDirection side : SIDES) {
        // Read state_ anew for each side: SetClosed may take the focus from a component, and the
        // listener of that component may open or close a drawer.
        const bool isOpen = state_ != DrawerState::CLOSE && side == direction_;
        drawers_[IndexOf(side)].SetClosed(!isOpen && !IsPlanned(side));
    }
    // A closing drawer is still in the state MIDDLE, so the loop does not count it as closed. Its
    // focus has to be taken separately.
    if (scroller_.IsClosing()) {
        drawers_[IndexOf(direction_)].GiveUpFocus();
    }
}

void UISlideDrawer::OnOpenInternal() {
    EnterState(DrawerState::OPEN);
    openCallbacks_.Call(this, direction_);
}

void UISlideDrawer::OnMiddleInternal(DrawerState previousState) {
    plan_.reset();  // or a layout after this movement would open the drawer again
    EnterState(DrawerState::MIDDLE);
    middleCallbacks_.Call(this, direction_, previousState);
}

void UISlideDrawer::OnCloseInternal() {
    // A drawer may lie under the content, which may be transparent. PlaceClosed moves it away.
    PlaceClosed();
    EnterState(DrawerState::CLOSE);
    closeCallbacks_.Call(this, direction_);
}

// Commands. ---------------------------------------------------------------------------------------
// A command calls the listeners last: they may give the next command.

bool UISlideDrawer::RunOpen(OptionalSide requested, int ms) {
    if (requested && !RequireSide(*requested)) {
        return false;
    }
    // The duration is dropped here: an opening planned outside a scene happens without an
    // animation, even for OpenSmoothly.
    if (!IsAddedToScene()) {
        return OpenAtStartUpInternal(requested);
    }
    if (!Require(state_ == DrawerState::CLOSE,
                 "SlideDrawer can't be open because the current state isn't CLOSE") ||
        !RequireInterval(ms)) {
        return false;
    }
    // Opening now would be in vain, as the coming layout closes the drawers.
    if (WaitsForLayout()) {
        return PlanOpening(requested, ms);
    }
    const OptionalSide side = requested ? requested : ChooseDirection();
    // A drawer without a size opens in the next layout, which measures it.
    if (side && IsLengthPending(*side)) {
        return PlanOpening(side, ms);
    }
    // If `side` is empty, ChooseDirection has logged the reason already. The distance can be 0
    // even for a drawer with children, for example with a maximum slide distance of 0.
    if (!side || !Require(GetSlideDistance(*side) != 0,
                          "SlideDrawer can't be open because the distance is 0")) {
        return false;
    }
    // Set only after all checks, so a refused command leaves the last side as it was. The placing
    // and scrolling below work on direction_.
    direction_ = *side;
    if (ms == 0) {
        PlaceOpen();
        OnOpenInternal();
    } else {
        ApplyDisplayModeIfNeeded();
        SlideSmoothly(ms);
    }
    return true;
}

bool UISlideDrawer::RunClose(OptionalSide requested, int ms) {
    if (requested && !RequireSide(*requested)) {
        return false;
    }
    // Without an animation, the command also closes a drawer that is still moving. Applications
    // rely on that: they close the slide drawer in a list row when the row gets other data.
    const bool atOnce = ms == 0 || !IsAddedToScene();
    // While a drawer moves in a scene, Close() succeeds, but CloseSmoothly(200) is refused with a
    // warning.
    const bool canClose = state_ == DrawerState::OPEN || (atOnce && state_ == DrawerState::MIDDLE);
    const bool isForOtherSide = requested && requested != direction_;
    const bool findsDrawer = canClose && !isForOtherSide;
    if (!findsDrawer && (plan_ || !IsAddedToScene())) {
        return CloseAtStartUpInternal(requested);  // cancels a planned opening
    }
    if (!Require(canClose, "SlideDrawer can't be close because the current state isn't OPEN") ||
        !Require(!isForOtherSide, "SlideDrawer is open in another direction") ||
        !RequireInterval(ms)) {
        return false;
    }
    if (atOnce) {
        plan_.reset();  // or the next layout would open the drawer again
        ResetSlideDrawer();
    } else {
        SlideSmoothly(ms);
    }
    return true;
}

bool UISlideDrawer::RunToggle(OptionalSide requested, int ms) {
    // A plan counts like an open drawer: of two calls of Toggle() before the first layout, the
    // first plans an opening and the second cancels it.
    if (plan_) {
        return RunClose(requested, ms);  // cancels the plan
    }
    if (!IsAddedToScene()) {
        return RunOpen(requested, ms);  // plans an opening
    }
    if (!Require(state_ != DrawerState::MIDDLE, "SlideDrawer can't be toggle in MIDDLE state")) {
        return false;
    }
    return state_ == DrawerState::OPEN ? RunClose(requested, ms) : RunOpen(requested, ms);
}

void UISlideDrawer::SlideSmoothly(int ms) {
    // Has to be read before OnMiddleInternal overwrites state_. The state must be CLOSE or OPEN
    // here, not MIDDLE.
    openingSmoothly_ = state_ == DrawerState::CLOSE;
    // Passes the start and the way to go. With a distance of 120, a drawer on the left opens from
    // 0 by +120 and closes from 120 by -120; on the right the signs are reversed. The scroller
    // starts before the state changes, because UpdateClosedDrawers asks it whether the drawer is
    // closing.
    scroller_.StartScrollAlong(OpeningOf(direction_).axis, DragInfo(), GetCurrentOffset(),
                               openingSmoothly_ ? GetOpenOffset() : -GetOpenOffset(), ms);
    OnMiddleInternal(state_);
}

void UISlideDrawer::ResetSlideDrawer() {
    // Stops the scroller first, or its next step would move the content away from the closed
    // place. A plan is left alone: RunClose clears it itself.
    ResetScrollProps();
    if (state_ == DrawerState::CLOSE) {
        PlaceClosed();
    } else {
        OnCloseInternal();
    }
}

UISlideDrawer::OptionalSide UISlideDrawer::ChooseDirection() const {
    const auto canOpen = [this](SlideDirection side) {
        // Before the layout the sizes say nothing yet, so having children is enough. Afterwards, a
        // drawer that was measured as 0 no longer counts: with START 100 wide and BOTTOM 0 high,
        // START is chosen, while before the layout the two would be ambiguous.
        return WaitsForLayout() ? HasDrawer(side)
                                : GetSlideDistance(side) != 0 || IsLengthPending(side);
    };
    const auto count = std::ranges::count_if(SIDES, canOpen);
    if (count == 1) {
        return *std::ranges::find_if(SIDES, canOpen);
    }
    LogWarn("SlideDrawer can't be open because %s",
            count == 0 ? "there isn't any optional components"
                       : "there are the optional components on more then 2 directions");
    return std::nullopt;
}

// The plan. ---------------------------------------------------------------------------------------

void UISlideDrawer::OpenAtStartUp(int direction) {
    const auto side = static_cast<SlideDirection>(direction);
    if (direction == NO_PLAN) {
        SetPlan(std::nullopt);
    } else if (side == SlideDirection::NONE) {
        // Unlike PlanOpening, this replaces an earlier plan and does not ask for a drawer, so the
        // children may be added later.
        SetPlan(Plan());  // to open the only drawer, on whichever side it is
    } else if (IsSide(side)) {
        SetPlan(Plan{side});
    }
}

bool UISlideDrawer::OpenAtStartUpInternal(OptionalSide requested) {
    LogDebug(
        "SlideDrawer is not in the scene, we will try to apply a delayed opening when the "
        "componentis in the scene.");
    return PlanOpening(requested, /*ms=*/0);
}

bool UISlideDrawer::PlanOpening(OptionalSide requested, int ms) {
    // ChooseDirection only serves as a check here. The plan keeps the side empty, so the layout
    // chooses among the drawers that exist by then.
    if (!Require(!plan_, "SlideDrawer open at startup is already planed") ||
        !(requested ? HasDrawer(*requested) : ChooseDirection().has_value())) {
        return false;
    }
    SetPlan(Plan{requested, ms});
    return true;
}

bool UISlideDrawer::CloseAtStartUpInternal(OptionalSide requested) {
    LogDebug(
        "SlideDrawer is not in the scene, we will try to apply a delayed closing when the "
        "componentis in the scene.");
    // A plan without a side is cancelled only by a command without a side: Close(TOP) returns
    // false, even if the top drawer is the only one.
    if (!Require(plan_.has_value(), "SlideDrawer close at startup is already planed") ||
        (requested && requested != plan_->side)) {
        return false;
    }
    SetPlan(std::nullopt);
    return true;
}

void UISlideDrawer::SetPlan(std::optional<Plan> plan) {
    plan_ = plan;
    // Lets the children of a planned drawer take the focus, and hides them again when the plan is
    // cancelled.
    UpdateClosedDrawers();
}

}  // namespace KIVO::QOR
