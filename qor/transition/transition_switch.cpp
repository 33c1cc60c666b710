#include "qor/transition/transition_switch.h"

#include <algorithm>
#include <map>
#include <ranges>
#include <utility>

#include "base/fire.h"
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

std::vector<std::weak_ptr<TransitionSwitch>>& AllSwitches() {
    static auto& all = *new std::vector<std::weak_ptr<TransitionSwitch>>();
    return all;
}

/// From which the content positions of the children count, in the window. It is up to date during a
/// layout, unlike the location on the screen.
Vector2<int> OriginOf(const UIComponentContainer& container) {
    Vector2<int> origin(0, 0);
    for (const UIComponentContainer* each = &container; each != nullptr; each = each->GetParent()) {
        origin += each->GetContentLayerGroup().GetPosition();
        origin += each->GetContentPosition();
    }
    return origin;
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

/// Invisible, and for every layout the same as the component.
std::shared_ptr<UIComponent> MakeStandIn(const UIComponent& component) {
    auto standIn = std::make_shared<UIComponent>();
    const std::unique_ptr<UILayoutConfig> config = component.GetLayoutConfig()->clone();
    if (config->width == MATCH_CONTENT) {
        config->width = component.GetWidth();
    }
    if (config->height == MATCH_CONTENT) {
        config->height = component.GetHeight();
    }
    standIn->SetId(component.GetId());  // by which siblings may refer to it
    standIn->SetLayoutConfig(config.get());
    standIn->SetPosition({component.GetLeft(), component.GetTop()});
    standIn->SetVisibility(UIComponent::INVISIBLE);
    return standIn;
}

bool Overlap(const UIComponent& a, const UIComponent& b) {
    return &a == &b || a.IsDescendantOf(&b) || b.IsDescendantOf(&a);
}

}  // namespace

TransitionSwitch::TransitionSwitch(UIComponentContainer& root, Transition* transition)
    : root_(&root), transition_(transition) {}

// The one of a root. ------------------------------------------------------------------------------

std::shared_ptr<TransitionSwitch> TransitionSwitch::Find(const UIComponentContainer& root,
                                                         State state) {
    for (const std::weak_ptr<TransitionSwitch>& link : AllSwitches()) {
        const std::shared_ptr<TransitionSwitch> each = link.lock();
        if (each != nullptr && each->state_ == state && each->root_.Get() == &root) {
            return each;
        }
    }
    return nullptr;
}

void TransitionSwitch::FinishAround(const UIComponent& tree) {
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
    const std::shared_ptr<TransitionSwitch> playing = Find(root, State::PLAYING);
    if (isShown() && (playing == nullptr || playing->oldTree_ != &layout)) {
        return;
    }
    FinishAround(root);
    FinishTransitionsIn(root);
    if (isShown()) {  // by a listener
        return;
    }

    // 1. What the user sees is saved: not a layout that another switch has put there just now.
    const auto next = std::make_shared<TransitionSwitch>(root, transition);
    if (const std::shared_ptr<TransitionSwitch> replaced = Find(root, State::WAITING)) {
        replaced->state_ = State::OVER;
        next->old_ = std::move(replaced->old_);
        next->oldTree_ = replaced->oldTree_;
        next->oldTreeRect_ = replaced->oldTreeRect_;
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
        MoveComponent(layout, &root);
    }
}

void TransitionSwitch::ShowRoot(UIComponentContainer& oldRoot, UIComponentContainer& newRoot,
                                Transition* transition) {
    FinishAround(oldRoot);
    FinishAround(newRoot);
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
    if (first != nullptr && first->HasFrame()) {
        oldTree_ = first;
        oldTreeRect_ = first->GetRect();
    }
    Save(home, old_);
}

void TransitionSwitch::Save(UIComponentContainer& container, std::vector<Look>& looks,
                            bool isInOneWithId) const {
    const Vector2<int> origin = OriginOf(container);
    int index = 0;
    container.ForEachChild([&](UIComponent& child) {
        LogDebug("%s tranverse childView SaveViewProperties time=%d", TAG, index++);
        const bool precluded = transition_ && transition_->IsPrecludeElement(child.GetId()) >= 0;
        if (!precluded && (child.HasFrame() || &looks == &new_)) {
            looks.push_back({.component = &child,
                             .id = child.GetId(),
                             .position = child.GetContentPosition(),
                             .location = origin + child.GetContentPosition(),
                             .size = {child.GetWidth(), child.GetHeight()},
                             .contentSize = {child.GetContentWidth(), child.GetContentHeight()},
                             .goesAlong = isInOneWithId && child.GetId() == NO_ID});
        }
        if (auto* inner = QorDynamicCast<UIComponentContainer>(&child)) {
            LogDebug("%s SaveViewProperties view->GetChildCount()=%d", TAG,
                     static_cast<int>(inner->GetChildCount()));
            Save(*inner, looks, isInOneWithId || child.GetId() != NO_ID);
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
        KeepInPlace();
        return;
    }
    LogDebug("%s OnPreDraw starts", TAG);
    UIComponentContainer& root = *root_.Get();
    const Transition* const transition = transition_.Get();
    FinishAround(root);  // a stage inside the new tree, which has been laid out first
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
    LiftSharedElements(root);
    if (state_ == State::PLAYING) {
        KeepInPlace();  // the frame that is under way shows them already
    }
    if (state_ != State::PLAYING) {
        return;
    }

    // 3. The animators put the components where they start.
    all_.AddParallelAnimators({&transition.CreateAnimators(*this)});
    all_.SetStopCallback([this] { OnStopped(); });
    all_.Start();
}

TransitionSwitch::Look* TransitionSwitch::FindTwin(const Look& look) {
    const std::string& symbol = look.component->GetTransitionSymbol();
    if (symbol.empty() || look.component->GetVisibility() != UIComponent::VISIBLE) {
        return nullptr;
    }
    const auto twin = std::ranges::find_if(old_, [&](const Look& old) {
        return old.component && old.component != look.component &&
               old.component->GetVisibility() == UIComponent::VISIBLE &&
               old.component->GetTransitionSymbol() == symbol;
    });
    return twin != old_.end() ? &*twin : nullptr;
}

void TransitionSwitch::FindPassages(const Transition& transition) {
    // 1. Two with the same symbol are one element, which travels in the overlay.
    const Vector2<int> origin = OriginOf(*root_.Get());
    std::vector<const Look*> shared;
    for (const Look& look : new_) {
        Look* const twin = FindTwin(look);
        if (twin != nullptr && std::ranges::count(shared, twin) == 0) {
            passages_.push_back({twin, twin->location - origin, look.location - origin, &look});
            shared.insert(shared.end(), {twin, &look});
        }
    }

    // 2. Of the others each id has one: the last, in the new tree if it is there.
    std::map<int, Vector2<int>> starts;
    std::map<int, Passage> byId;
    for (Look& look : old_) {
        if (look.component) {
            const bool isShared = std::ranges::count(shared, &look) > 0;
            transition.LogSaved(look, true, isShared);
            starts.try_emplace(look.id, look.position);
            if (!isShared && !look.goesAlong) {
                byId[look.id] = {&look, look.position, std::nullopt};
            }
        }
    }
    for (Look& look : new_) {
        const bool isShared = std::ranges::count(shared, &look) > 0;
        transition.LogSaved(look, false, isShared);
        if (!isShared && !look.goesAlong) {
            const auto start = starts.find(look.id);
            byId[look.id] = {&look, std::nullopt, look.position};
            if (start != starts.end()) {
                byId[look.id].start = start->second;
            }
        }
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
    oldTreeConfig_ = oldTree.GetLayoutConfig()->clone();
    TakeNoRoom(oldTree, oldTreeRect_.width, oldTreeRect_.height);
    MoveComponent(oldTree, &root);
    if (state_ == State::OVER && home_) {
        MoveComponent(oldTree, home_.Get());  // it was on its way
    }
    if (state_ != State::PLAYING) {
        return;
    }
    // One whose id goes with the new tree would cover that.
    const bool covers =
        !passages_.empty() && std::ranges::none_of(passages_, [&](const Passage& passage) {
            return passage.look->component == &oldTree;
        });
    const Vector2<int> place(covers ? GetDistance().x : oldTreeRect_.x,
                             covers ? 0 : oldTreeRect_.y);
    const RectT<int> outside = GetFrameOutside();
    lent_.emplace_back(oldTree, LentLook::Values{.way = place - Vector2(outside.x, outside.y)});
}

RectT<int> TransitionSwitch::GetFrameOutside() const {
    return {-oldTreeRect_.width, -oldTreeRect_.height, oldTreeRect_.width, oldTreeRect_.height};
}

void TransitionSwitch::KeepInPlace() {
    const UIComponentContainer* const root = root_.Get();
    const auto place = [root](UIComponent* component, const RectT<int>& rect) {
        if (component == nullptr || component->GetParent() != root ||
            (component->HasFrame() && component->GetRect() == rect)) {
            return;
        }
        component->Measure(MeasureSpec::Make(rect.width, MeasureSpec::EXACTLY),
                           MeasureSpec::Make(rect.height, MeasureSpec::EXACTLY));
        component->Layout(rect);
    };
    place(oldTree_.Get(), GetFrameOutside());
    place(overlay_.get(), {0, 0, root->GetContentWidth(), root->GetContentHeight()});
}

void TransitionSwitch::LiftSharedElements(UIComponentContainer& root) {
    const auto isShared = [](const Passage& passage) { return passage.twin != nullptr; };
    if (state_ != State::PLAYING || std::ranges::none_of(passages_, isShared)) {
        return;
    }
    overlay_ = std::make_unique<UIComponentContainer>();
    TakeNoRoom(*overlay_, root.GetContentWidth(), root.GetContentHeight());
    MoveComponent(*overlay_, &root);
    for (const Passage& passage : std::vector(passages_)) {
        if (state_ == State::PLAYING && isShared(passage)) {
            Lift(passage);
        }
    }
}

void TransitionSwitch::Lift(const Passage& passage) {
    UIComponent* const component = passage.look->component.Get();
    UIComponent* const twin = passage.twin->component.Get();
    UIComponentContainer* const parent = component != nullptr ? component->GetParent() : nullptr;
    if (parent == nullptr || twin == nullptr) {
        return;
    }
    LogInfo("%s shared id is :%d", "Transition:", passage.look->id);

    // 1. The old component moves, and takes its size along.
    const bool isOldTree = oldTree_ == component;
    const bool isItem =
        IsInstanceOf<UIListComponent>(parent) || IsInstanceOf<UIBaseDataComponent>(parent);
    const UILayoutConfig& own = isOldTree ? *oldTreeConfig_ : *component->GetLayoutConfig();
    const Lifted lifted{passage.look, isOldTree ? home_ : parent,
                        isOldTree ? -1 : parent->IndexOfChild(component),
                        isOldTree || isItem ? nullptr : MakeStandIn(*component), own.clone()};
    if (lifted.standIn != nullptr) {
        MoveComponent(*lifted.standIn, parent, lifted.index);
    }
    MoveComponent(*component, overlay_.get());
    if (state_ == State::OVER) {
        SendHome(lifted);  // it was on its way
        return;
    }
    lifted_.push_back(lifted);
    const UILayoutConfig config(passage.look->size.x, passage.look->size.y);
    component->SetLayoutConfig(&config);
    lent_.emplace_back(*component,
                       LentLook::Values{.way = *passage.start - component->GetContentPosition()});

    // 2. The new one waits for its arrival.
    lent_.emplace_back(*twin, LentLook::Values{.alpha = 0});
}

ViewPropertyAnimator& TransitionSwitch::AddAnimator(const Look& look) {
    auto added = std::make_unique<ViewPropertyAnimator>();
    ViewPropertyAnimator& animator = *added;
    animators_.push_back(std::move(added));
    animator.SetTarget(look.component.Get());
    animator.SetStopCallback([this, &animator] {
        const UIComponent* const target = animator.GetTarget();
        lastWasCutShort_ = target == nullptr || !target->IsAddedToScene();
    });
    return animator;
}

AnimatorSet& TransitionSwitch::AddSet(const std::vector<std::vector<Animator*>>& rounds) {
    auto added = std::make_unique<AnimatorSet>();
    AnimatorSet& set = *added;
    animators_.push_back(std::move(added));
    for (const std::vector<Animator*>& round : rounds) {
        set.AddParallelAnimators(round);
    }
    return set;
}

// The end. ----------------------------------------------------------------------------------------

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
    const RectT<int> outside = GetFrameOutside();
    if (oldTree_ && oldTree_->GetLeft() == outside.x && oldTree_->GetTop() == outside.y) {
        oldTree_->SetPosition({oldTreeRect_.x, oldTreeRect_.y});
    }
    TakeBackLooks();
    TakeTreesApart();
    for (const auto& listener : endListeners_) {
        Fire(*listener);
    }
    ReleaseOnUiThread(std::move(self_));  // an animator may be stopping
}

void TransitionSwitch::LogWhatIsGone() const {
    const auto isGone = [](const Look& look) {
        return (look.move != nullptr || look.fade != nullptr) && !look.component;
    };
    if (std::ranges::any_of(old_, isGone) || std::ranges::any_of(new_, isGone)) {
        LogError("Transition::OnTransitionEnd invalid state of animator, cancel transition ending");
    }
    if (!root_) {
        LogError("newRoot is empty");
    }
    if (!oldTree_ && oldTreeConfig_ != nullptr) {
        LogError("view is empty when restoring old views;");
    }
    if (std::ranges::any_of(passages_, [](const Passage& passage) {
            return passage.twin != nullptr && !passage.twin->component;
        })) {
        LogError("sharedView_ is empty");
    }
}

void TransitionSwitch::TakeBackLooks() {
    lent_.clear();
    for (std::vector<Look>* tree : {&old_, &new_}) {
        for (Look& look : *tree) {  // an animator that is stopping may hold them too
            for (const std::shared_ptr<LentLook>& lent : {look.move, look.fade}) {
                if (lent != nullptr) {
                    lent->TakeBack();
                }
            }
        }
    }
}

void TransitionSwitch::SendHome(const Lifted& lifted) const {
    int index = lifted.index;
    if (lifted.standIn != nullptr) {
        index = lifted.home ? lifted.home->IndexOfChild(lifted.standIn.get()) : -1;
        MoveComponent(*lifted.standIn, nullptr);
    }
    const Look& look = *lifted.look;
    if (!look.component || look.component->GetParent() != overlay_.get()) {
        return;
    }
    if (MoveComponent(*look.component, lifted.home.Get(), index)) {
        look.component->SetLayoutConfig(lifted.config.get());
    }
}

// The application may have resized the tree meanwhile.
void TransitionSwitch::RestoreOldTreeConfig() {
    if (!oldTree_ || oldTreeConfig_ == nullptr) {
        return;
    }
    const UILayoutConfig& present = *oldTree_->GetLayoutConfig();
    const auto* const margins = QorDynamicCast<UIMarginLayoutConfig>(&present);
    if (margins != nullptr && margins->GetMargins().right != -oldTreeRect_.width) {
        return;  // the application has set another
    }
    if (present.width != oldTreeRect_.width) {
        oldTreeConfig_->width = present.width;
    }
    if (present.height != oldTreeRect_.height) {
        oldTreeConfig_->height = present.height;
    }
    oldTree_->SetLayoutConfig(oldTreeConfig_.get());
}

void TransitionSwitch::TakeTreesApart() {
    if (oldTree_ && root_ && oldTree_->GetParent() == root_.Get()) {
        MoveComponent(*oldTree_, home_.Get());
    }
    // Backwards, so that each index means what it meant.
    for (const Lifted& lifted : std::vector(lifted_) | std::views::reverse) {
        SendHome(lifted);
    }
    RestoreOldTreeConfig();
    if (overlay_ != nullptr) {
        MoveComponent(*overlay_, nullptr);
    }
}

}  // namespace KIVO::QOR
