#include "qor/transition/transition_switch.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <ranges>
#include <unordered_map>
#include <unordered_set>
#include <utility>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"
#include "qor/component/i_component_transition.h"
#include "qor/component/ui_margin_layout_config.h"
#include "qor/list/ui_list_component.h"
#include "qor/transition/slide_type.h"
#include "qor/transition/transition.h"
#include "qor/widget/data/ui_base_data_component.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition_scheduler:";
constexpr int NO_ID = -1;

/// Returns links to all TransitionSwitch objects. Some may be over, or destroyed already.
std::vector<std::weak_ptr<TransitionSwitch>>& AllSwitches() {
    static auto& all = *new std::vector<std::weak_ptr<TransitionSwitch>>();
    return all;
}

using Transform = TransitionSwitch::Transform;

/// Tells whether the offsets of animations count in the position of a component.
enum class PositionKind { SHOWN, UNANIMATED };

/// Before the call, `transform` converts to the coordinates of the component; after it, to those of
/// the parent's content.
void ConvertToParent(const UIComponent& component, PositionKind kind, Transform& transform) {
    const UILayerGroup& layer = component.GetLayerGroup();
    const auto convertAxis = [](float& origin, float& zoom, int position, float pivot,
                                float scale) {
        origin = static_cast<float>(position) + pivot + (origin - pivot) * scale;
        zoom *= scale;
    };
    const Vector2<int> position = kind == PositionKind::SHOWN ? component.GetContentPosition()
                                                              : component.GetUnanimatedPosition();
    convertAxis(transform.origin.x, transform.zoom.x, position.x, component.GetPivotX(),
                layer.GetScaleX());
    convertAxis(transform.origin.y, transform.zoom.y, position.y, component.GetPivotY(),
                layer.GetScaleY());
}

/// Before the call, `transform` converts to the coordinates of the container's content; after it,
/// to those of the window. Unlike the location on the screen, the result is up to date during a
/// layout.
void ConvertToWindow(const UIComponentContainer* container, PositionKind kind,
                     Transform& transform) {
    for (; container != nullptr; container = container->GetParent()) {
        const Vector2<int> content = container->GetContentLayerGroup().GetPosition();
        transform.origin += {static_cast<float>(content.x), static_cast<float>(content.y)};
        ConvertToParent(*container, kind, transform);
    }
}

/// How a shared element has to lie in the root to cover another component.
struct PlaceInRoot {
    Vector2<int> position;
    Vector2<float> zoom;  // the scale that the other component has from its ancestors in the root
};

/// Returns the place at which the top left corner of `moved` is shown at that of `target`.
/// `targetToWindow` converts from the coordinates of `target`, and `rootToWindow` from those of the
/// root's content.
PlaceInRoot FindPlaceInRoot(const Transform& rootToWindow, const Transform& targetToWindow,
                            const UIComponent& target, const UIComponent& moved) {
    const Vector2<float> targetScale(target.GetScaleX(), target.GetScaleY());
    const Vector2<float> movedScale(moved.GetScaleX(), moved.GetScaleY());
    const Vector2<float> pivot(moved.GetPivotX(), moved.GetPivotY());
    const auto findOnAxis = [&](float Vector2<float>::*axis) {
        const float rootZoom = rootToWindow.zoom.*axis;
        const float zoomWithoutAncestors = rootZoom * targetScale.*axis;
        const float ancestorZoom =
            zoomWithoutAncestors != 0 ? targetToWindow.zoom.*axis / zoomWithoutAncestors : 1;
        // Where the root shows the corner of the target.
        const float distance = targetToWindow.origin.*axis - rootToWindow.origin.*axis;
        const float corner = rootZoom != 0 ? distance / rootZoom : 0;
        // A component is scaled about its pivot. So its corner is shown at
        // position + pivot * (1 - scale).
        const float position = corner - pivot.*axis * (1 - movedScale.*axis * ancestorZoom);
        return std::pair(TruncToInt(std::round(position)), ancestorZoom);
    };
    const auto [x, zoomX] = findOnAxis(&Vector2<float>::x);
    const auto [y, zoomY] = findOnAxis(&Vector2<float>::y);
    return {{x, y}, {zoomX, zoomY}};
}

void LogRoot(const UIComponentContainer& root, bool isStart) {
    if (isStart) {
        LogDebug("%s newRoot_ StartSaveProperties starts, isStart=true", TAG);
    } else {
        LogDebug("%s newRoot_ StartSaveProperties starts, isStart=false", TAG);
    }
    LogDebug("%s startSaveProperties root->GetChildCount()=%d", TAG,
             static_cast<int>(root.GetChildCount()));
}

/// Gives the component this size, and negative margins of the same size. So the layout of the root
/// reserves no space for it.
void ReserveNoSpace(UIComponent& component, int width, int height) {
    UIMarginLayoutConfig config(width, height);
    config.SetMargins(0, 0, -width, -height);
    component.SetLayoutConfig(&config);
}

/// Moves the layers of the component to another group, to this index or, for -1, to its end. The
/// component keeps its parent.
void MoveLayers(const UIComponent& component, UILayerGroup& destination, int index = -1) {
    component.GetLayerGroup().LeaveParent();
    destination.InsertChild(component.GetLayerGroup(), index);
    component.GetLayerGroup().AddToScene();
}

/// Shows the old tree above the new one, with the position and size that it had. Nothing in the old
/// tree can get the focus. Taps on it do nothing, and do not reach the new tree.
class Overlay : public UIComponentContainer {
public:
    Overlay() {
        SetLayoutManager(nullptr);
        AllowDrawingOutsideFrame();
        SetDescendantFocusability(FOCUS_BLOCK_DESCENDANTS);
        // The empty callback makes the overlay clickable, so that taps end here. By default, a
        // clickable component can also get the focus.
        SetOnClickCallback([](UIComponent*) {});
        SetFocusable(/*mode=*/0);
    }

    /// If the application has removed the overlay from the root, for example with all other
    /// children, releases the old tree, so that it can be added elsewhere at once.
    void RemoveFromScene() override {
        UIComponentContainer::RemoveFromScene();
        if (GetParent() == nullptr) {
            RemoveRemoveAllComponents();
        }
    }
    bool IsChildTouchable(const UIComponent& /*child*/) const override { return false; }
    bool DispatchMouseEvent(const MouseEvent& event) override {
        return UIComponent::DispatchMouseEvent(event);  // passes nothing to the old tree
    }
    /// Returns true only if the old tree is hit, and no sibling that is shown above the overlay.
    /// All other touches are for that sibling or the new tree.
    bool IsHotZoneHit(const QorVec2& point) const override {
        const UIComponent* const oldTree = GetChildAt(0);
        if (oldTree == nullptr || !oldTree->IsHotZoneHit(point)) {
            return false;
        }
        const UILayerGroup& siblings = GetParent()->GetContentLayerGroup();
        const int ownIndex = siblings.GetChildIndex(GetLayerGroup());
        bool covered = false;
        GetParent()->ForEachChild([&](const UIComponent& sibling) {
            covered |= siblings.GetChildIndex(sibling.GetLayerGroup()) > ownIndex &&
                       sibling.IsShown() && sibling.IsHotZoneHit(point);
        });
        return !covered;
    }
    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        SetContentMeasuredDimension(MeasureSpec::GetSize(widthSpec),
                                    MeasureSpec::GetSize(heightSpec));
    }
    void OnLayout(const RectT<int>& rect, size_t first, size_t last) override {
        UIComponentContainer::OnLayout(rect, first, last);
        ForEachChild([](UIComponent& child) {
            // GetWidth and GetHeight return the configured size until the child has been laid out
            // here. The edges are still those of the old layout.
            const Vector2<int> size(SaturatingSubtract(child.GetRight(), child.GetLeft()),
                                    SaturatingSubtract(child.GetBottom(), child.GetTop()));
            child.Measure(MeasureSpec::Make(size.x, MeasureSpec::EXACTLY),
                          MeasureSpec::Make(size.y, MeasureSpec::EXACTLY));
            child.Layout({child.GetLeft(), child.GetTop(), size.x, size.y});
        });
    }
};

/// Drops the animations that the container's layout transition has prepared, but not started.
void AbandonSetup(const UIComponentContainer& container) {
    if (IComponentTransition* transition = container.GetComponentTransition()) {
        transition->AbandonSetup();
    }
}

// The layout transitions of the containers do not animate what these functions do.

void RemoveFromParent(UIComponent& component) {
    if (UIComponentContainer* parent = component.GetParent()) {
        parent->RemoveComponent(&component);
        AbandonSetup(*parent);
    }
}

/// Gives the component a new parent. An index of -1, or beyond the last child, appends it. Returns
/// false if a listener has given it yet another parent.
bool MoveComponent(UIComponent& component, UIComponentContainer& destination, int index = -1) {
    RemoveFromParent(component);
    if (component.GetParent() != nullptr) {
        return false;
    }
    constexpr int APPEND = -1;
    const bool isBeyondLast = std::cmp_greater_equal(index, destination.GetChildCount());
    destination.AddComponent(&component, isBeyondLast ? APPEND : index);
    AbandonSetup(destination);
    return component.GetParent() == &destination;
}

/// Like MoveComponent, but keeps the layout configuration, which the new parent may replace.
void MoveKeepingConfig(UIComponent& component, UIComponentContainer& destination, int index) {
    const std::unique_ptr<UILayoutConfig> config = component.GetLayoutConfig()->clone();
    if (MoveComponent(component, destination, index)) {
        component.SetLayoutConfig(config.get());
    }
}

bool IsItem(const TransitionSwitch::SavedComponent& saved) {
    const UIComponent* const parent = saved.component->GetParent();
    return IsInstanceOf<UIListComponent>(parent) || IsInstanceOf<UIBaseDataComponent>(parent);
}

bool Overlap(const UIComponent& a, const UIComponent& b) {
    return a.IsWithin(b) || b.IsWithin(a);
}

}  // namespace

TransitionSwitch::TransitionSwitch(UIComponentContainer& root, Transition* transition)
    : root_(&root), transition_(transition) {}

// Beginning. --------------------------------------------------------------------------------------

std::shared_ptr<TransitionSwitch> TransitionSwitch::FindWaiting(const UIComponentContainer& root) {
    for (const std::weak_ptr<TransitionSwitch>& link : AllSwitches()) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        if (each != nullptr && each->state_ == State::WAITING && each->root_.Get() == &root) {
            return each;
        }
    }
    return nullptr;
}

void TransitionSwitch::FinishOverlappingSwitches(const UIComponent& component) {
    // Use a copy of the list: a listener that Finish calls may begin another switch.
    for (const auto& link : std::vector(AllSwitches())) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        if (each != nullptr && each->state_ == State::PLAYING && each->root_ &&
            Overlap(*each->root_.Get(), component)) {
            each->Finish();
        }
    }
}

void TransitionSwitch::FinishLayoutAnimations(UIComponent& tree) {
    auto* const container = QorDynamicCast<UIComponentContainer>(&tree);
    if (container == nullptr) {
        return;
    }
    if (IComponentTransition* transition = container->GetComponentTransition()) {
        transition->StopTransition();
    }
    AbandonSetup(*container);
    container->ForEachChild(FinishLayoutAnimations);
}

void TransitionSwitch::ShowLayout(UIComponentContainer& root, UIComponentContainer& layout,
                                  Transition* transition) {
    if (root.IsWithin(layout)) {
        LogError("%s a root cannot show what it lies in", TAG);
        return;
    }
    const auto isShown = [&] { return layout.GetParent() == &root; };
    if (isShown()) {
        ReportEndWithoutSwitch(root, transition);
        return;
    }
    FinishOverlappingSwitches(root);
    FinishLayoutAnimations(root);
    if (isShown()) {  // a listener has added it
        ReportEndWithoutSwitch(root, transition);
        return;
    }

    // 1. Save what the user sees.
    const auto next = std::make_shared<TransitionSwitch>(root, transition);
    if (const std::shared_ptr<TransitionSwitch> waiting = FindWaiting(root)) {
        next->Replace(*waiting, /*newTree=*/layout);
    } else {
        next->SaveOldTree(root);
    }
    next->WaitForLayout();

    // 2. Exchange the trees. A listener may begin another switch, which replaces this one.
    if (UIComponent* shown = root.GetChildAt(0)) {
        RemoveFromParent(*shown);
    }
    if (next->state_ == State::WAITING) {
        MoveComponent(layout, root, /*index=*/0);
    }
}

void TransitionSwitch::Replace(TransitionSwitch& waiting, const UIComponent& newTree) {
    waiting.state_ = State::OVER;
    oldComponents_ = std::move(waiting.oldComponents_);
    if (waiting.oldTree_ != &newTree) {
        oldTree_ = waiting.oldTree_;
    }
    oldRoot_ = waiting.oldRoot_;
}

bool TransitionSwitch::IsUnderWay(const UIComponentContainer& root, const Transition& transition) {
    return std::ranges::any_of(AllSwitches(), [&](const auto& link) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        return each != nullptr && each->state_ != State::OVER && each->root_.Get() == &root &&
               each->transition_ == &transition;
    });
}

void TransitionSwitch::ReportEndWithoutSwitch(UIComponentContainer& root, Transition* transition) {
    if (transition == nullptr || IsUnderWay(root, *transition)) {
        return;
    }
    // A listener may show the same layout again, which leads back here. So that this does not go on
    // forever, an end that has led to this call is not reported again. While listeners run,
    // `causes` has the ends that have led to them.
    using End = std::pair<ContainerLink, SharedDataPointer<Transition>>;
    static auto& causes = *new std::vector<End>();
    const bool isOwnCause = std::ranges::any_of(causes, [&](const End& end) {
        return end.first.Get() == &root && end.second == transition;
    });
    if (isOwnCause) {
        return;
    }
    std::vector<EndListener> listeners;
    transition->ListEndListeners(listeners);
    std::vector<End> nextCauses = causes;
    nextCauses.emplace_back(&root, transition);
    RunLaterOnUiThread([listeners, nextCauses] {
        causes = nextCauses;
        for (const EndListener& listener : listeners) {
            CallIfSet(*listener);
        }
        causes.clear();
    });
}

void TransitionSwitch::ShowRoot(UIComponentContainer& oldRoot, UIComponentContainer& newRoot,
                                Transition* transition) {
    FinishOverlappingSwitches(oldRoot);
    FinishOverlappingSwitches(newRoot);
    FinishLayoutAnimations(oldRoot);
    const auto next = std::make_shared<TransitionSwitch>(newRoot, transition);
    next->oldRoot_ = &oldRoot;
    next->SaveOldTree(oldRoot);
    next->WaitForLayout();
}

// Saving. -----------------------------------------------------------------------------------------

void TransitionSwitch::SaveOldTree(UIComponentContainer& root) {
    LogRoot(root, /*isStart=*/true);
    UIComponent* const first = root.GetChildAt(0);
    if (first != nullptr && first->IsAttachedToWindow()) {
        oldTree_ = first;
    }
    Save(root, oldComponents_);
}

void TransitionSwitch::Save(UIComponentContainer& container, std::vector<SavedComponent>& tree,
                            bool ancestorHasId) const {
    const bool isNewTree = &tree == &newComponents_;
    const PositionKind kind = isNewTree ? PositionKind::UNANIMATED : PositionKind::SHOWN;
    int index = 0;
    container.ForEachChild([&](UIComponent& child) {
        LogDebug("%s tranverse childView SaveViewProperties time=%d", TAG, index++);
        Transform toWindow;
        if (!child.GetTransitionSymbol().empty()) {
            ConvertToParent(child, kind, toWindow);
            ConvertToWindow(&container, kind, toWindow);
        }
        const bool precluded = transition_ && transition_->IsPrecludeElement(child.GetId()) >= 0;
        if (!precluded && (isNewTree || child.IsAttachedToWindow())) {
            tree.push_back({.component = &child,
                            .id = child.GetId(),
                            .position = child.GetContentPosition(),
                            .toWindow = toWindow,
                            .size = {child.GetWidth(), child.GetHeight()},
                            .movesWithAncestor = ancestorHasId && child.GetId() == NO_ID});
        }
        if (auto* inner = QorDynamicCast<UIComponentContainer>(&child)) {
            LogDebug("%s SaveViewProperties view->GetChildCount()=%d", TAG,
                     static_cast<int>(inner->GetChildCount()));
            Save(*inner, tree, ancestorHasId || child.GetId() != NO_ID);
        }
    });
}

void TransitionSwitch::WaitForLayout() {
    std::erase_if(AllSwitches(), [](const auto& link) { return link.expired(); });
    AllSwitches().push_back(weak_from_this());
    LogDebug("%s: AddOnPreDraw root->GetParent(), root ComponentContainer id is :%d", TAG,
             static_cast<int>(root_->GetUniqueId()));
    if (root_->GetParent() != nullptr) {
        LogDebug("%s addOnPreDraw parent is not null", TAG);
    } else {
        LogDebug("%s addOnPreDraw parent is null", TAG);
    }
    root_->SetOnPreDrawCallBack([self = shared_from_this()] { self->OnLaidOut(); });
}

// Playing. ----------------------------------------------------------------------------------------

void TransitionSwitch::OnLaidOut() {
    if (state_ == State::PLAYING) {
        LayOutOverlay();
        return;
    }
    LogDebug("%s OnPreDraw starts", TAG);
    UIComponentContainer& root = *root_.Get();
    const Transition* const transition = transition_.Get();
    // A root inside the new tree has been laid out before this one, so its switch plays already.
    FinishOverlappingSwitches(root);
    if (transition != nullptr) {
        FinishLayoutAnimations(root);
    }
    if (state_ != State::WAITING) {
        return;  // a listener has begun another switch, which replaces this one
    }
    if (transition != nullptr) {
        Start(root, *transition);
    } else {
        LogError("%s OnPreDraw transition is empty", TAG);
        state_ = State::OVER;
        root.RemoveOnPreDrawCallBack();
    }
}

void TransitionSwitch::Start(UIComponentContainer& root, const Transition& transition) {
    self_ = shared_from_this();  // keeps the switch alive until End
    state_ = State::PLAYING;

    // 1. Save the new tree, and find out how the components move.
    LogRoot(root, /*isStart=*/false);
    Save(root, newComponents_);
    if (transition.MovesComponents()) {
        const std::vector<const SavedComponent*> shared = MatchSharedElements();
        MatchById(transition, shared);
    }
    transition.ListEndListeners(endListeners_);

    // 2. Show the old tree and the shared elements above the new tree. Listeners of the components
    //    may end the switch.
    MoveOldTreeToOverlay(root);
    LiftSharedElements();
    if (state_ == State::PLAYING) {
        LayOutOverlay();  // now, because the current frame shows it already
    }
    if (state_ != State::PLAYING) {  // a listener has ended it, maybe during the layout
        return;
    }

    // 3. Start the animators. They put the components at their start positions.
    allAnimators_.AddParallelAnimators({&transition.CreateAnimators(*this)});
    allAnimators_.SetStopCallback([this] { OnStopped(); });
    allAnimators_.Start();
}

TransitionSwitch::SavedComponent* TransitionSwitch::FindOldSharedComponent(
    const SavedComponent& saved) {
    const std::string& symbol = saved.component->GetTransitionSymbol();
    if (symbol.empty() || saved.component->GetVisibility() != UIComponent::VISIBLE) {
        return nullptr;
    }
    const auto oldElement = std::ranges::find_if(oldComponents_, [&](const SavedComponent& old) {
        return old.component && old.component != saved.component &&
               old.component->GetVisibility() == UIComponent::VISIBLE &&
               old.component->GetTransitionSymbol() == symbol;
    });
    return oldElement != oldComponents_.end() ? &*oldElement : nullptr;
}

std::vector<const TransitionSwitch::SavedComponent*> TransitionSwitch::MatchSharedElements() {
    Transform shownRoot;
    Transform unanimatedRoot;
    ConvertToWindow(root_.Get(), PositionKind::SHOWN, shownRoot);
    ConvertToWindow(root_.Get(), PositionKind::UNANIMATED, unanimatedRoot);
    std::vector<const SavedComponent*> shared;
    for (const SavedComponent& newElement : newComponents_) {
        SavedComponent* const oldElement = FindOldSharedComponent(newElement);
        if (oldElement != nullptr && std::ranges::count(shared, oldElement) == 0) {
            const UIComponent& moved = *oldElement->component;
            const auto [start, startZoom] =
                FindPlaceInRoot(shownRoot, oldElement->toWindow, moved, moved);
            const auto [end, endZoom] =
                FindPlaceInRoot(unanimatedRoot, newElement.toWindow, *newElement.component, moved);
            movements_.push_back({.moved = oldElement,
                                  .start = start,
                                  .end = end,
                                  .newElement = &newElement,
                                  .startZoom = startZoom,
                                  .endZoom = endZoom});
            shared.insert(shared.end(), {oldElement, &newElement});
        }
    }
    return shared;
}

std::unordered_set<const UIComponent*> TransitionSwitch::FindStayingComponents() const {
    std::unordered_map<const UIComponent*, const SavedComponent*> savedBefore;
    for (const SavedComponent& saved : oldComponents_) {
        savedBefore.emplace(saved.component.Get(), &saved);
    }
    std::unordered_set<const UIComponent*> staying;
    for (const SavedComponent& saved : newComponents_) {
        const auto old = savedBefore.find(saved.component.Get());
        if (old != savedBefore.end() && old->second->position == saved.position) {
            staying.insert(saved.component.Get());
        }
    }
    return staying;
}

void TransitionSwitch::MatchById(const Transition& transition,
                                 const std::vector<const SavedComponent*>& shared) {
    const std::unordered_set<const UIComponent*> staying = FindStayingComponents();
    const auto isShared = [&](const SavedComponent& saved) {
        return std::ranges::count(shared, &saved) > 0;
    };
    const auto movesAlone = [&](const SavedComponent& saved) {
        return !isShared(saved) && !saved.movesWithAncestor &&
               !staying.contains(saved.component.Get());
    };
    std::map<int, Vector2<int>> starts;
    std::map<int, Movement> byId;
    for (SavedComponent& saved : oldComponents_) {
        if (!saved.component || staying.contains(saved.component.Get())) {
            continue;
        }
        transition.LogSaved(saved, /*isStart=*/true, isShared(saved));
        starts.try_emplace(saved.id, saved.position);
        if (movesAlone(saved)) {
            byId[saved.id] = {&saved, saved.position, /*end=*/std::nullopt};
        }
    }
    for (SavedComponent& saved : newComponents_) {
        transition.LogSaved(saved, /*isStart=*/false, isShared(saved));
        if (movesAlone(saved)) {
            Movement& movement = byId[saved.id];
            movement = {&saved, /*start=*/std::nullopt, saved.position};
            if (const auto start = starts.find(saved.id); start != starts.end()) {
                movement.start = start->second;
            }
        }
    }
    // A list item without an id moves with its list.
    const auto withoutId = byId.find(NO_ID);
    if (withoutId != byId.end() && IsItem(*withoutId->second.moved)) {
        byId.erase(withoutId);
    }
    std::ranges::copy(byId | std::views::values, std::back_inserter(movements_));
}

Vector2<int> TransitionSwitch::GetDistance() const {
    const UIComponentContainer* const root = root_.Get();
    return root == nullptr ? Vector2(SLIDE_OFFSET, SLIDE_OFFSET)
                           : Vector2(std::max(SLIDE_OFFSET, root->GetWidth()),
                                     std::max(SLIDE_OFFSET, root->GetHeight()));
}

void TransitionSwitch::MoveOldTreeToOverlay(UIComponentContainer& root) {
    if (oldTree_) {
        FinishLayoutAnimations(*oldTree_);
    }
    // ShowRoot has left the old tree in `oldRoot_`. Without ShowRoot, `oldRoot_` is null, and
    // ShowLayout has removed the old tree from its parent.
    if (!oldTree_ || oldTree_->GetParent() != oldRoot_.Get()) {
        oldTree_ = nullptr;  // the application has moved it elsewhere meanwhile
        return;
    }
    UIComponent& oldTree = *oldTree_;
    overlay_ = std::make_unique<Overlay>();
    ReserveNoSpace(*overlay_, root.GetContentWidth(), root.GetContentHeight());
    MoveComponent(*overlay_, root);
    MoveComponent(oldTree, *overlay_);
    if (state_ == State::OVER && oldRoot_) {
        // A listener has ended the switch before the old tree was in the overlay.
        MoveKeepingConfig(oldTree, *oldRoot_.Get(), /*index=*/0);
    }
    if (state_ == State::PLAYING) {
        MoveOldTreeAside();
    }
}

void TransitionSwitch::MoveOldTreeAside() {
    const bool movesItself = std::ranges::any_of(movements_, [this](const Movement& movement) {
        return movement.moved->component == oldTree_;
    });
    if (!movements_.empty() && !movesItself) {
        const Vector2<int> aside(GetDistance().x, 0);
        effects_.emplace_back(
            *oldTree_, AnimationEffect::Values{.offset = aside - oldTree_->GetContentPosition()});
    }
}

void TransitionSwitch::LayOutOverlay() {
    const UIComponentContainer* const root = root_.Get();
    if (overlay_ == nullptr || overlay_->GetParent() != root) {
        return;
    }
    const RectT<int> rect(0, 0, root->GetContentWidth(), root->GetContentHeight());
    if (!overlay_->IsAttachedToWindow() || overlay_->GetRect() != rect || overlay_->NeedLayout()) {
        overlay_->Measure(MeasureSpec::Make(rect.width, MeasureSpec::EXACTLY),
                          MeasureSpec::Make(rect.height, MeasureSpec::EXACTLY));
        overlay_->Layout(rect);
    }
    // The overlay was added as the last child of the root, so its layers are above all others. But
    // without ShowRoot (`oldRoot_` is null), only the first child of the root is exchanged: the
    // others have to stay above the overlay.
    UILayerGroup& siblings = root->GetContentLayerGroup();
    const int aboveNewTree = siblings.GetChildIndex(root->GetChildAt(0)->GetLayerGroup()) + 1;
    if (!oldRoot_ && siblings.GetChildIndex(overlay_->GetLayerGroup()) > aboveNewTree) {
        MoveLayers(*overlay_, siblings, aboveNewTree);
    }
    // A list takes the layers of its items back in each layout.
    for (const SharedDataPointer<UIComponent>& lifted : lifted_) {
        MoveLayersToOverlay(lifted.Get());
    }
}

void TransitionSwitch::MoveLayersToOverlay(const UIComponent* lifted) {
    UILayerGroup& place = overlay_->GetContentLayerGroup();
    if (lifted != nullptr && lifted->IsDescendantOf(overlay_.get()) &&
        lifted->GetLayerGroup().GetParent() != &place) {
        MoveLayers(*lifted, place);
    }
}

void TransitionSwitch::LiftSharedElements() {
    for (const Movement& movement : std::vector(movements_)) {
        if (state_ == State::PLAYING && movement.newElement != nullptr) {
            Lift(movement);
        }
    }
}

void TransitionSwitch::Lift(const Movement& movement) {
    UIComponent* const oldElement = movement.moved->component.Get();
    UIComponent* const newElement = movement.newElement->component.Get();
    if (oldElement == nullptr || newElement == nullptr || overlay_ == nullptr ||
        !oldElement->IsDescendantOf(overlay_.get())) {
        return;
    }
    LogInfo("%s shared id is :%d", "Transition:", movement.moved->id);

    // 1. Show the old element above the others, at its start position.
    MoveLayersToOverlay(oldElement);
    lifted_.emplace_back(oldElement);
    movement.moved->moveEffect = std::make_shared<AnimationEffect>(
        *oldElement,
        AnimationEffect::Values{.scale = movement.startZoom,
                                .offset = *movement.start - oldElement->GetContentPosition()});

    // 2. Hide the new one until the end.
    effects_.emplace_back(*newElement, AnimationEffect::Values{.alpha = 0});
}

ViewPropertyAnimator& TransitionSwitch::AddAnimator(const SavedComponent& saved) {
    auto added = std::make_unique<ViewPropertyAnimator>();
    ViewPropertyAnimator& animator = *added;
    animators_.push_back(std::move(added));
    animator.SetTarget(saved.component.Get());
    animator.SetStopCallback([this, &animator] {
        const UIComponent* const target = animator.GetTarget();
        stoppedByRemoval_ = target == nullptr || !target->IsAddedToScene();
    });
    return animator;
}

AnimatorSet& TransitionSwitch::AddSet(const std::vector<std::vector<Animator*>>& rounds) {
    AnimatorSet& set = *sets_.emplace_back(std::make_unique<AnimatorSet>());
    for (const std::vector<Animator*>& animators : rounds) {
        set.AddParallelAnimators(animators);
    }
    return set;
}

AnimatorSet& TransitionSwitch::AddSet(const std::vector<Animator*>& animators,
                                      const EndListener& endListener) {
    AnimatorSet& set = AddSet({animators});
    if (!animators.empty()) {
        set.SetStopCallback([this, endListener] { OnTransitionStopped(endListener); });
    }
    return set;
}

// Ending. -----------------------------------------------------------------------------------------

void TransitionSwitch::OnTransitionStopped(const EndListener& endListener) {
    if (!allAnimators_.IsRunning() || std::ranges::none_of(animators_, &Animator::IsRunning)) {
        return;  // the whole switch is about to end, and calls the listener then
    }
    if (stoppedByRemoval_) {  // a component is being removed: the listener must not run now
        RunLaterOnUiThread(
            [self = shared_from_this(), endListener] { self->CallEndListener(endListener); });
    } else {
        CallEndListener(endListener);
    }
}

void TransitionSwitch::CallEndListener(const EndListener& endListener) {
    const auto listener = std::ranges::find(endListeners_, endListener);
    if (listener != endListeners_.end()) {
        endListeners_.erase(listener);
        CallIfSet(*endListener);
    }
}

void TransitionSwitch::Finish() {
    const std::shared_ptr<TransitionSwitch> self = shared_from_this();
    allAnimators_.End();
    End();
}

void TransitionSwitch::OnStopped() {
    if (stoppedByRemoval_) {  // a component is being removed: the trees must not change now
        RunLaterOnUiThread([self = shared_from_this()] { self->End(); });
    } else {
        End();
    }
}

void TransitionSwitch::End() {
    if (state_ == State::OVER) {
        return;
    }
    if (transition_) {
        transition_->LogEnd(*this);
    }
    LogMissingComponents();
    state_ = State::OVER;
    if (root_) {
        root_->RemoveOnPreDrawCallBack();
    }
    RemoveEffects();
    RemoveOverlay();
    for (const EndListener& listener : std::exchange(endListeners_, {})) {
        CallIfSet(*listener);
    }
    ReleaseOnUiThread(std::move(self_));  // later: the caller may be an animator of this switch
}

void TransitionSwitch::LogMissingComponents() const {
    const auto isGone = [](const SavedComponent& saved) {
        return (saved.moveEffect != nullptr || saved.fadeEffect != nullptr) && !saved.component;
    };
    if (std::ranges::any_of(oldComponents_, isGone) ||
        std::ranges::any_of(newComponents_, isGone)) {
        LogError("Transition::OnTransitionEnd invalid state of animator, cancel transition ending");
    }
    if (!root_) {
        LogError("newRoot is empty");
    }
    if (!oldTree_ && overlay_ != nullptr) {
        LogError("view is empty when restoring old views;");
    }
    if (std::ranges::any_of(movements_, [](const Movement& movement) {
            return movement.newElement != nullptr && !movement.newElement->component;
        })) {
        LogError("sharedView_ is empty");
    }
}

void TransitionSwitch::RemoveEffects() {
    effects_.clear();
    for (std::vector<SavedComponent>* tree : {&oldComponents_, &newComponents_}) {
        for (SavedComponent& saved : *tree) {
            // An animator may still hold the effects, so that releasing them would not end them.
            for (const std::shared_ptr<AnimationEffect>& effect :
                 {saved.moveEffect, saved.fadeEffect}) {
                if (effect != nullptr) {
                    effect->Remove();
                }
            }
        }
    }
}

void TransitionSwitch::MoveLayersBack(UIComponent& lifted) const {
    if (lifted.GetLayerGroup().GetParent() != &overlay_->GetContentLayerGroup()) {
        return;  // the application has moved it elsewhere
    }
    const UIComponentContainer* const parent = lifted.GetParent();
    if (parent == nullptr) {
        return lifted.GetLayerGroup().LeaveParent();  // the application has removed it
    }
    // The layers of `lifted` belong before those of the next sibling whose layers are in the
    // parent.
    UILayerGroup& siblings = parent->GetContentLayerGroup();
    int index = -1;
    for (int i = parent->IndexOfChild(&lifted) + 1; index < 0 && parent->GetChildAt(i); ++i) {
        index = siblings.GetChildIndex(parent->GetChildAt(i)->GetLayerGroup());
    }
    MoveLayers(lifted, siblings, index);
}

void TransitionSwitch::RemoveOverlay() {
    // In reverse order, so that the next sibling of each is usually back already.
    for (const SharedDataPointer<UIComponent>& lifted : lifted_ | std::views::reverse) {
        if (lifted) {
            MoveLayersBack(*lifted);
        }
    }
    if (overlay_ == nullptr) {
        return;
    }
    if (oldTree_ && (oldTree_->GetParent() == overlay_.get() || oldTree_->GetParent() == nullptr)) {
        if (UIComponentContainer* oldRoot = oldRoot_.Get()) {
            MoveKeepingConfig(*oldTree_, *oldRoot, /*index=*/0);
        } else {  // after ShowLayout, or if the old root is gone
            RemoveFromParent(*oldTree_);
        }
    }
    RemoveFromParent(*overlay_);
}

}  // namespace KIVO::QOR
