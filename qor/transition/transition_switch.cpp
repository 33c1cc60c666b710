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
#include "qor/component/ui_floating_layout_config.h"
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

std::vector<std::weak_ptr<TransitionSwitch>>& AllSwitches() {
    static auto& all = *new std::vector<std::weak_ptr<TransitionSwitch>>();
    return all;
}

using View = TransitionSwitch::View;

/// Whether a position includes the animation offset.
enum class Place { SEEN, AT_REST };

/// Converts `view` from the coordinates of the component to those of its parent's content.
void ConvertToParent(const UIComponent& component, Place place, View& view) {
    const UILayerGroup& layer = component.GetLayerGroup();
    const auto along = [](float& origin, float& zoom, int position, float pivot, float scale) {
        origin = static_cast<float>(position) + pivot + (origin - pivot) * scale;
        zoom *= scale;
    };
    const Vector2<int> position =
        place == Place::SEEN ? component.GetContentPosition() : component.GetUnanimatedPosition();
    along(view.origin.x, view.zoom.x, position.x, component.GetPivotX(), layer.GetScaleX());
    along(view.origin.y, view.zoom.y, position.y, component.GetPivotY(), layer.GetScaleY());
}

/// Converts `view` from the coordinates of the container's content to those of the window. Unlike
/// the location on the screen, the result is up to date during a layout.
void ConvertToWindow(const UIComponentContainer* container, Place place, View& view) {
    for (; container != nullptr; container = container->GetParent()) {
        const Vector2<int> content = container->GetContentLayerGroup().GetPosition();
        view.origin += {static_cast<float>(content.x), static_cast<float>(content.y)};
        ConvertToParent(*container, place, view);
    }
}

/// Returns the position in the root, and the scale, at which `component` shows its corner where
/// `view` has it.
std::pair<Vector2<int>, Vector2<float>> PlaceIn(const View& root, const View& view,
                                                const UIComponent& shown,
                                                const UIComponent& component) {
    const auto along = [](float origin, float rootOrigin, float zoom, float rootZoom, float scale,
                          float ownScale, float pivot) {
        const float page = rootZoom * scale != 0 ? zoom / (rootZoom * scale) : 1;
        const float corner = rootZoom != 0 ? (origin - rootOrigin) / rootZoom : 0;
        return std::pair(TruncToInt(std::round(corner - pivot * (1 - ownScale * page))), page);
    };
    const auto [x, pageX] = along(view.origin.x, root.origin.x, view.zoom.x, root.zoom.x,
                                  shown.GetScaleX(), component.GetScaleX(), component.GetPivotX());
    const auto [y, pageY] = along(view.origin.y, root.origin.y, view.zoom.y, root.zoom.y,
                                  shown.GetScaleY(), component.GetScaleY(), component.GetPivotY());
    return {{x, y}, {pageX, pageY}};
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

/// Gives it a size that the margins take back, so that the root's layout has no room for it.
void TakeNoRoom(UIComponent& component, int width, int height) {
    UIMarginLayoutConfig config(width, height);
    config.SetMargins(0, 0, -width, -height);
    component.SetLayoutConfig(&config);
}

void MoveLayers(const UIComponent& component, UILayerGroup& place, int index = -1) {
    TakeLayersOut(component);
    place.InsertChild(component.GetLayerGroup(), index);
    component.GetLayerGroup().AddToScene();
}

/// Lies over the new tree, and shows what is in it as it was at its old place. What leaves takes no
/// focus, and nobody gets the taps on it.
class Overlay : public UIComponentContainer {
public:
    Overlay() {
        SetLayoutManager(nullptr);
        AllowDrawingOutsideFrame();
        SetDescendantFocusability(FOCUS_BLOCK_DESCENDANTS);
        SetOnClickCallback([](UIComponent*) {});
        SetFocusable(0);
    }

    /// Who has taken it out of the root may use the old tree at once.
    void RemoveFromScene() override {
        UIComponentContainer::RemoveFromScene();
        if (GetParent() == nullptr) {
            RemoveRemoveAllComponents();
        }
    }
    bool IsChildTouchable(const UIComponent& /*child*/) const override { return false; }
    bool DispatchMouseEvent(const MouseEvent& event) override {
        return UIComponent::DispatchMouseEvent(event);
    }
    /// Elsewhere the touches are for the new tree, or for what is shown over both.
    bool IsHotZoneHit(const QorVec2& point) const override {
        const UIComponent* const oldTree = GetChildAt(0);
        if (oldTree == nullptr || !oldTree->IsHotZoneHit(point)) {
            return false;
        }
        const UILayerGroup& place = GetParent()->GetContentLayerGroup();
        const int own = place.GetChildIndex(GetLayerGroup());
        bool covered = false;
        GetParent()->ForEachChild([&](const UIComponent& each) {
            covered |= place.GetChildIndex(each.GetLayerGroup()) > own && each.IsShown() &&
                       each.IsHotZoneHit(point);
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
            // The frame outlasts the old scene; the width and the height do not.
            const Vector2<int> size(SaturatingSubtract(child.GetRight(), child.GetLeft()),
                                    SaturatingSubtract(child.GetBottom(), child.GetTop()));
            child.Measure(MeasureSpec::Make(size.x, MeasureSpec::EXACTLY),
                          MeasureSpec::Make(size.y, MeasureSpec::EXACTLY));
            child.Layout({child.GetLeft(), child.GetTop(), size.x, size.y});
        });
    }
};

/// With the configuration that it has by now, whatever the container makes of it.
void MoveHome(UIComponent& component, UIComponentContainer* home, int index) {
    const std::unique_ptr<UILayoutConfig> config = component.GetLayoutConfig()->clone();
    if (MoveComponent(component, home, index)) {
        component.SetLayoutConfig(config.get());
    }
}

bool IsItem(const TransitionSwitch::SavedComponent& saved) {
    const UIComponent* const parent = saved.component->GetParent();
    return IsInstanceOf<UIListComponent>(parent) || IsInstanceOf<UIBaseDataComponent>(parent);
}

bool Overlap(const UIComponent& a, const UIComponent& b) {
    return &a == &b || a.IsDescendantOf(&b) || b.IsDescendantOf(&a);
}

}  // namespace

TransitionSwitch::TransitionSwitch(UIComponentContainer& root, Transition* transition)
    : root_(&root), transition_(transition) {}

// The one of a root. ------------------------------------------------------------------------------

std::shared_ptr<TransitionSwitch> TransitionSwitch::FindWaiting(const UIComponentContainer& root) {
    for (const std::weak_ptr<TransitionSwitch>& link : AllSwitches()) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        if (each != nullptr && each->state_ == State::WAITING && each->root_.Get() == &root) {
            return each;
        }
    }
    return nullptr;
}

void TransitionSwitch::FinishOverlappingSwitches(const UIComponent& tree) {
    for (const auto& link : std::vector(AllSwitches())) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        if (each != nullptr && each->state_ == State::PLAYING && each->root_ &&
            Overlap(*each->root_.Get(), tree)) {
            each->Finish();
        }
    }
}

void TransitionSwitch::FinishTransitionsIn(UIComponent& tree) {
    auto* const container = QorDynamicCast<UIComponentContainer>(&tree);
    if (container == nullptr) {
        return;
    }
    if (IComponentTransition* transition = container->GetComponentTransition()) {
        transition->StopTransition();
    }
    AbandonSetup(*container);
    container->ForEachChild(FinishTransitionsIn);
}

void TransitionSwitch::ShowLayout(UIComponentContainer& root, UIComponentContainer& layout,
                                  Transition* transition) {
    if (&layout == &root || root.IsDescendantOf(&layout)) {
        LogError("%s a root cannot show what it lies in", TAG);
        return;
    }
    const auto isShown = [&] { return layout.GetParent() == &root; };
    if (isShown()) {
        ReportEndAtRest(root, transition);
        return;
    }
    FinishOverlappingSwitches(root);
    FinishTransitionsIn(root);
    if (isShown()) {  // by a listener
        ReportEndAtRest(root, transition);
        return;
    }

    // 1. What the user sees is saved: not a layout that another switch has put there just now.
    const auto next = std::make_shared<TransitionSwitch>(root, transition);
    if (const std::shared_ptr<TransitionSwitch> replaced = FindWaiting(root)) {
        replaced->state_ = State::OVER;
        next->old_ = std::move(replaced->old_);
        if (replaced->oldTree_ != &layout) {  // not what comes back
            next->oldTree_ = replaced->oldTree_;
        }
        next->home_ = replaced->home_;
    } else {
        next->SaveOldTree(root);
    }
    next->Wait();

    // 2. The exchange. Listeners may begin another one.
    if (UIComponent* shown = root.GetChildAt(0)) {
        MoveComponent(*shown, nullptr);
    }
    if (next->state_ == State::WAITING) {
        MoveComponent(layout, &root, 0);
    }
}

void TransitionSwitch::ReportEndAtRest(const UIComponentContainer& root,
                                       const Transition* transition) {
    static bool isReporting = false;
    const bool isUnderWay = std::ranges::any_of(AllSwitches(), [&](const auto& link) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        return each != nullptr && each->state_ != State::OVER && each->root_.Get() == &root &&
               each->transition_ == transition;
    });
    // A listener that always asks for the same layout would be called for ever.
    if (transition == nullptr || isUnderWay || isReporting) {
        return;
    }
    std::vector<EndListener> listeners;
    transition->ListEndListeners(listeners);
    RunLaterOnUiThread([listeners] {
        isReporting = true;
        for (const EndListener& listener : listeners) {
            CallIfSet(*listener);
        }
        isReporting = false;
    });
}

void TransitionSwitch::ShowRoot(UIComponentContainer& oldRoot, UIComponentContainer& newRoot,
                                Transition* transition) {
    FinishOverlappingSwitches(oldRoot);
    FinishOverlappingSwitches(newRoot);
    FinishTransitionsIn(oldRoot);
    const auto next = std::make_shared<TransitionSwitch>(newRoot, transition);
    next->home_ = &oldRoot;
    next->SaveOldTree(oldRoot);
    next->Wait();
}

// Saving. -----------------------------------------------------------------------------------------

void TransitionSwitch::SaveOldTree(UIComponentContainer& home) {
    LogRoot(home, true);
    UIComponent* const first = home.GetChildAt(0);
    if (first != nullptr && first->IsAttachedToWindow()) {
        oldTree_ = first;
    }
    Save(home, old_);
}

void TransitionSwitch::Save(UIComponentContainer& container, std::vector<SavedComponent>& tree,
                            bool isInOneWithId) const {
    const Place place = &tree == &new_ ? Place::AT_REST : Place::SEEN;
    int index = 0;
    container.ForEachChild([&](UIComponent& child) {
        LogDebug("%s tranverse childView SaveViewProperties time=%d", TAG, index++);
        View view;
        if (!child.GetTransitionSymbol().empty()) {
            ConvertToParent(child, place, view);
            ConvertToWindow(&container, place, view);
        }
        const bool precluded = transition_ && transition_->IsPrecludeElement(child.GetId()) >= 0;
        if (!precluded && (child.IsAttachedToWindow() || &tree == &new_)) {
            tree.push_back({.component = &child,
                            .id = child.GetId(),
                            .position = child.GetContentPosition(),
                            .view = view,
                            .size = {child.GetWidth(), child.GetHeight()},
                            .movesWithAncestor = isInOneWithId && child.GetId() == NO_ID});
        }
        if (auto* inner = QorDynamicCast<UIComponentContainer>(&child)) {
            LogDebug("%s SaveViewProperties view->GetChildCount()=%d", TAG,
                     static_cast<int>(inner->GetChildCount()));
            Save(*inner, tree, isInOneWithId || child.GetId() != NO_ID);
        }
    });
}

void TransitionSwitch::Wait() {
    std::erase_if(AllSwitches(), [](const auto& link) { return link.expired(); });
    AllSwitches().push_back(weak_from_this());
    LogDebug("%s: AddOnPreDraw root->GetParent(), root ComponentContainer id is :%d", TAG,
             static_cast<int>(root_->GetUniqueId()));
    if (root_->GetParent() != nullptr) {
        LogDebug("%s addOnPreDraw parent is not null", TAG);
    } else {
        LogDebug("%s addOnPreDraw parent is null", TAG);  // nothing lays it out for now
    }
    root_->SetOnPreDrawCallBack([self = shared_from_this()] { self->OnLaidOut(); });
}

// The start. --------------------------------------------------------------------------------------

void TransitionSwitch::OnLaidOut() {
    if (state_ == State::PLAYING) {
        PlaceOverlay();
        return;
    }
    LogDebug("%s OnPreDraw starts", TAG);
    UIComponentContainer& root = *root_.Get();
    const Transition* const transition = transition_.Get();
    FinishOverlappingSwitches(root);  // a stage inside the new tree, which has been laid out first
    if (transition != nullptr) {
        FinishTransitionsIn(root);
    }
    if (state_ != State::WAITING) {
        return;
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
    self_ = shared_from_this();
    state_ = State::PLAYING;

    // 1. How the components go.
    LogRoot(root, false);
    Save(root, new_);
    if (transition.MovesComponents()) {
        FindPassages(transition);
    }
    transition.ListEndListeners(endListeners_);

    // 2. The trees. Their listeners may end the switch.
    LayOldTreeOver(root);
    LiftSharedElements();
    if (state_ == State::PLAYING) {
        PlaceOverlay();  // the frame that is under way shows them already
    }
    if (state_ != State::PLAYING) {
        return;
    }

    // 3. The animators put the components where they start.
    all_.AddParallelAnimators({&transition.CreateAnimators(*this)});
    all_.SetStopCallback([this] { OnStopped(); });
    all_.Start();
}

TransitionSwitch::SavedComponent* TransitionSwitch::FindOldSharedComponent(
    const SavedComponent& saved) {
    const std::string& symbol = saved.component->GetTransitionSymbol();
    if (symbol.empty() || saved.component->GetVisibility() != UIComponent::VISIBLE) {
        return nullptr;
    }
    const auto twin = std::ranges::find_if(old_, [&](const SavedComponent& old) {
        return old.component && old.component != saved.component &&
               old.component->GetVisibility() == UIComponent::VISIBLE &&
               old.component->GetTransitionSymbol() == symbol;
    });
    return twin != old_.end() ? &*twin : nullptr;
}

void TransitionSwitch::FindPassages(const Transition& transition) {
    // 1. Two with the same symbol are one element, which travels in the overlay.
    View root;
    View rootAtRest;
    ConvertToWindow(root_.Get(), Place::SEEN, root);
    ConvertToWindow(root_.Get(), Place::AT_REST, rootAtRest);
    std::vector<const SavedComponent*> shared;
    for (const SavedComponent& saved : new_) {
        SavedComponent* const twin = FindOldSharedComponent(saved);
        if (twin != nullptr && std::ranges::count(shared, twin) == 0) {
            const UIComponent& traveller = *twin->component;
            const auto [start, startZoom] = PlaceIn(root, twin->view, traveller, traveller);
            const auto [end, endZoom] =
                PlaceIn(rootAtRest, saved.view, *saved.component, traveller);
            passages_.push_back({twin, start, end, &saved, startZoom, endZoom});
            shared.insert(shared.end(), {twin, &saved});
        }
    }

    // 2. What stands beside the trees, such as a bar of tabs, stays where it is.
    std::unordered_map<const UIComponent*, const SavedComponent*> before;
    for (const SavedComponent& saved : old_) {
        before.emplace(saved.component.Get(), &saved);
    }
    std::unordered_set<const UIComponent*> staying;
    for (const SavedComponent& saved : new_) {
        const auto old = before.find(saved.component.Get());
        if (old != before.end() && old->second->position == saved.position) {
            staying.insert(saved.component.Get());
        }
    }

    // 3. Of the others each id has one: the last, in the new tree if it is there.
    std::map<int, Vector2<int>> starts;
    std::map<int, Passage> byId;
    for (SavedComponent& saved : old_) {
        if (saved.component && !staying.contains(saved.component.Get())) {
            const bool isShared = std::ranges::count(shared, &saved) > 0;
            transition.LogSaved(saved, true, isShared);
            starts.try_emplace(saved.id, saved.position);
            if (!isShared && !saved.movesWithAncestor) {
                byId[saved.id] = {&saved, saved.position, std::nullopt};
            }
        }
    }
    for (SavedComponent& saved : new_) {
        const bool isShared = std::ranges::count(shared, &saved) > 0;
        transition.LogSaved(saved, false, isShared);
        if (!isShared && !saved.movesWithAncestor && !staying.contains(saved.component.Get())) {
            const auto start = starts.find(saved.id);
            byId[saved.id] = {&saved, std::nullopt, saved.position};
            if (start != starts.end()) {
                byId[saved.id].start = start->second;
            }
        }
    }
    // An item without one goes with its list.
    if (const auto last = byId.find(NO_ID); last != byId.end() && IsItem(*last->second.saved)) {
        byId.erase(last);
    }
    std::ranges::copy(byId | std::views::values, std::back_inserter(passages_));
}

Vector2<int> TransitionSwitch::GetDistance() const {
    const UIComponentContainer* const root = root_.Get();
    return root == nullptr ? Vector2(SLIDE_OFFSET, SLIDE_OFFSET)
                           : Vector2(std::max(SLIDE_OFFSET, root->GetWidth()),
                                     std::max(SLIDE_OFFSET, root->GetHeight()));
}

void TransitionSwitch::LayOldTreeOver(UIComponentContainer& root) {
    if (oldTree_) {
        FinishTransitionsIn(*oldTree_);
    }
    if (!oldTree_ || oldTree_->GetParent() != home_.Get()) {  // somebody has put it to use
        oldTree_ = nullptr;
        return;
    }
    UIComponent& oldTree = *oldTree_;
    overlay_ = std::make_unique<Overlay>();
    TakeNoRoom(*overlay_, root.GetContentWidth(), root.GetContentHeight());
    MoveComponent(*overlay_, &root);
    MoveComponent(oldTree, overlay_.get());
    if (state_ == State::OVER && home_) {
        MoveHome(oldTree, home_.Get(), 0);  // it was on its way
    }
    // One whose id goes with the new tree would cover that.
    if (state_ == State::PLAYING && !passages_.empty() &&
        std::ranges::none_of(passages_, [&](const Passage& passage) {
            return passage.saved->component == &oldTree;
        })) {
        const Vector2<int> aside(GetDistance().x, 0);
        effects_.emplace_back(
            oldTree, AnimationEffect::Values{.offset = aside - oldTree.GetContentPosition()});
    }
}

void TransitionSwitch::PlaceOverlay() {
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
    // Only one child of a stage is exchanged. The others are shown over it, and keep their indices.
    UILayerGroup& siblings = root->GetContentLayerGroup();
    const int next = siblings.GetChildIndex(root->GetChildAt(0)->GetLayerGroup()) + 1;
    if (!home_ && siblings.GetChildIndex(overlay_->GetLayerGroup()) > next) {
        MoveLayers(*overlay_, siblings, next);
    }
    // A list takes its items out for each layout.
    std::ranges::for_each(lifted_,
                          [this](const auto& lifted) { MoveLayersToOverlay(lifted.Get()); });
}

void TransitionSwitch::MoveLayersToOverlay(const UIComponent* lifted) {
    UILayerGroup& place = overlay_->GetContentLayerGroup();
    if (lifted != nullptr && lifted->IsDescendantOf(overlay_.get()) &&
        lifted->GetLayerGroup().GetParent() != &place) {
        MoveLayers(*lifted, place);
    }
}

void TransitionSwitch::LiftSharedElements() {
    for (const Passage& passage : std::vector(passages_)) {
        if (state_ == State::PLAYING && passage.twin != nullptr) {
            Lift(passage);
        }
    }
}

void TransitionSwitch::Lift(const Passage& passage) {
    UIComponent* const component = passage.saved->component.Get();
    UIComponent* const twin = passage.twin->component.Get();
    if (component == nullptr || twin == nullptr || overlay_ == nullptr ||
        !component->IsDescendantOf(overlay_.get())) {
        return;
    }
    LogInfo("%s shared id is :%d", "Transition:", passage.saved->id);

    // 1. The old component lies over the others.
    MoveLayersToOverlay(component);
    lifted_.emplace_back(component);
    passage.saved->move = std::make_shared<AnimationEffect>(
        *component,
        AnimationEffect::Values{.scale = passage.startZoom,
                                .offset = *passage.start - component->GetContentPosition()});

    // 2. The new one waits for its arrival.
    effects_.emplace_back(*twin, AnimationEffect::Values{.alpha = 0});
}

ViewPropertyAnimator& TransitionSwitch::AddAnimator(const SavedComponent& saved) {
    auto added = std::make_unique<ViewPropertyAnimator>();
    ViewPropertyAnimator& animator = *added;
    animators_.push_back(std::move(added));
    animator.SetTarget(saved.component.Get());
    animator.SetStopCallback([this, &animator] {
        const UIComponent* const target = animator.GetTarget();
        lastWasCutShort_ = target == nullptr || !target->IsAddedToScene();
    });
    return animator;
}

AnimatorSet& TransitionSwitch::AddSet(const std::vector<std::vector<Animator*>>& rounds) {
    AnimatorSet& set = *sets_.emplace_back(std::make_unique<AnimatorSet>());
    for (const std::vector<Animator*>& round : rounds) {
        set.AddParallelAnimators(round);
    }
    return set;
}

AnimatorSet& TransitionSwitch::AddSet(const std::vector<Animator*>& all,
                                      const EndListener& endListener) {
    AnimatorSet& set = AddSet({all});
    if (!all.empty()) {
        set.SetStopCallback([this, endListener] { OnMemberStopped(endListener); });
    }
    return set;
}

// The end. ----------------------------------------------------------------------------------------

void TransitionSwitch::OnMemberStopped(const EndListener& endListener) {
    if (!all_.IsRunning() || std::ranges::none_of(animators_, &Animator::IsRunning)) {
        return;  // the whole switch is about to end
    }
    if (lastWasCutShort_) {  // a destructor or a walk over the children is under way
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
    all_.End();
    End();
}

void TransitionSwitch::OnStopped() {
    if (lastWasCutShort_) {  // a destructor or a walk over the children is under way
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
    LogWhatIsGone();
    state_ = State::OVER;
    if (root_) {
        root_->RemoveOnPreDrawCallBack();
    }
    RemoveEffects();
    RemoveOverlay();
    for (const EndListener& listener : std::exchange(endListeners_, {})) {
        CallIfSet(*listener);
    }
    ReleaseOnUiThread(std::move(self_));  // an animator may be stopping
}

void TransitionSwitch::LogWhatIsGone() const {
    const auto isGone = [](const SavedComponent& saved) {
        return (saved.move != nullptr || saved.fade != nullptr) && !saved.component;
    };
    if (std::ranges::any_of(old_, isGone) || std::ranges::any_of(new_, isGone)) {
        LogError("Transition::OnTransitionEnd invalid state of animator, cancel transition ending");
    }
    if (!root_) {
        LogError("newRoot is empty");
    }
    if (!oldTree_ && overlay_ != nullptr) {
        LogError("view is empty when restoring old views;");
    }
    if (std::ranges::any_of(passages_, [](const Passage& passage) {
            return passage.twin != nullptr && !passage.twin->component;
        })) {
        LogError("sharedView_ is empty");
    }
}

void TransitionSwitch::RemoveEffects() {
    effects_.clear();
    for (std::vector<SavedComponent>* tree : {&old_, &new_}) {
        for (SavedComponent& saved : *tree) {  // an animator that is stopping may hold them too
            for (const std::shared_ptr<AnimationEffect>& effect : {saved.move, saved.fade}) {
                if (effect != nullptr) {
                    effect->Remove();
                }
            }
        }
    }
}

void TransitionSwitch::MoveLayersBack(UIComponent& lifted) const {
    if (lifted.GetLayerGroup().GetParent() != &overlay_->GetContentLayerGroup()) {
        return;  // it has been put to use elsewhere
    }
    const UIComponentContainer* const parent = lifted.GetParent();
    if (parent == nullptr) {
        return TakeLayersOut(lifted);  // the application has removed it
    }
    UILayerGroup& siblings = parent->GetContentLayerGroup();
    int index = -1;
    for (int i = parent->IndexOfChild(&lifted) + 1; index < 0 && parent->GetChildAt(i); ++i) {
        index = siblings.GetChildIndex(parent->GetChildAt(i)->GetLayerGroup());
    }
    MoveLayers(lifted, siblings, index);
}

void TransitionSwitch::RemoveOverlay() {
    // Backwards, so that each finds the next one in its place.
    for (const SharedDataPointer<UIComponent>& lifted : lifted_ | std::views::reverse) {
        if (lifted) {
            MoveLayersBack(*lifted);
        }
    }
    if (overlay_ == nullptr) {
        return;
    }
    if (oldTree_ && (oldTree_->GetParent() == overlay_.get() || oldTree_->GetParent() == nullptr)) {
        MoveHome(*oldTree_, home_.Get(), 0);
    }
    MoveComponent(*overlay_, nullptr);
}

}  // namespace KIVO::QOR
