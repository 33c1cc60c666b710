#include "qor/transition/transition.h"

#include <algorithm>
#include <utility>

#include "base/fire.h"
#include "base/logger.h"
#include "base/numbers.h"
#include "qor/animation/view_property_animator.h"
#include "qor/transition/transition_stage.h"
#include "qorcoreui_adapter/thread/qor_ui_director.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {

namespace {

constexpr char TAG[] = "Transition:";
constexpr char POSITION_TAG[] = "Transition_";

template <typename Range, typename Predicate>
int IndexWhere(const Range& range, const Predicate& predicate) {
    const auto found = std::ranges::find_if(range, predicate);
    return found != range.end() ? static_cast<int>(found - range.begin()) : -1;
}

}  // namespace

Transition::Transition() = default;

Transition::Transition(SlideType type) : offsets_(CalcPos(type)) {}

Transition::~Transition() {
    AbandonRun();
}

// Settings. ---------------------------------------------------------------------------------------

void Transition::SetTransitionCurveType(int type) {
    if (type != NO_CURVE_TYPE) {
        curveType_ = type;
        interpolator_ = nullptr;
    }
}

void Transition::SetInterpolator(const std::shared_ptr<Interpolator>& interpolator) {
    if (interpolator != nullptr) {
        curveType_ = NO_CURVE_TYPE;
        interpolator_ = interpolator;
    }
}

void Transition::PrecludeElement(int id, bool preclude) {
    if (id < 0) {
        LogError("%s targetId is invalid", TAG);
    }
    if (!preclude) {
        std::erase(precludeIds_, id);
    } else if (IsPrecludeElement(id) < 0) {
        precludeIds_.push_back(id);
    }
}

int Transition::IsPrecludeElement(int id) const {
    return IndexWhere(precludeIds_, [id](int precluded) { return precluded == id; });
}

void Transition::AddTransitionEndListener(std::function<void()> listener) {
    endListener_ = std::move(listener);
}

// Saving. -----------------------------------------------------------------------------------------

void Transition::SaveProperties(UIComponent* component, bool isStart) {
    if (component == nullptr) {
        LogError("view is empty when saving properties in transition");
        return;
    }
    const int id = component->GetId();
    const auto old = capturedViews_.find(id);
    const bool shared =
        FindCounterpart(*component) != nullptr && old != capturedViews_.end() && old->second;
    if (shared) {
        LogInfo("%s shared view id :%d ", TAG, id);
        screenPos_[id] = old->second->GetLocationOnScreen();
    } else if (component->GetTransitionSymbol().empty()) {
        LogInfo("%s no symbol view id :%d ", TAG, id);
    } else {
        LogInfo("%s no shared view id :%d ", TAG, id);
    }

    SavePosition(*component, isStart, id);
    const auto [x, y] = component->GetContentPosition();
    if (isStart) {
        LogInfo("%s: save startPos_ properties, id is :%d, startX=%d, startY=%d", POSITION_TAG, id,
                x, y);
    } else {
        LogInfo("%s: save endPos_ properties, id is :%d, endX=%d, endY=%d", POSITION_TAG, id, x, y);
    }

    if (shared) {
        Share(*component);
    } else {
        Capture(*component);
    }
}

UIComponent* Transition::FindCounterpart(const UIComponent& component) const {
    const int index = IsExistSymbol(component.GetTransitionSymbol());
    return index >= 0 && symbolViews_[index] != &component ? symbolViews_[index].Get() : nullptr;
}

void Transition::Capture(UIComponent& component) {
    capturedViews_[component.GetId()] = &component;
    if (!component.GetTransitionSymbol().empty()) {
        symbolViews_.emplace_back(&component);
    }
}

void Transition::SavePosition(const UIComponent& component, bool isStart, int endId) {
    const Vector2<int> position = component.GetContentPosition();
    if (isStart) {
        startPos_.try_emplace(component.GetId(), position);
        oldPositions_.try_emplace(component.GetUniqueId(), position);
    } else {
        endPos_.try_emplace(endId, position);
    }
}

void Transition::Share(UIComponent& component) {
    sharedParams_.push_back({component.GetTransitionSymbol(), &component});
    component.SetVisibility(UIComponent::INVISIBLE);
}

int Transition::IsExistSymbol(const std::string& symbol) const {
    if (symbol.empty()) {
        return -1;
    }
    return IndexWhere(symbolViews_, [&](const SharedDataPointer<UIComponent>& view) {
        return view && view->GetTransitionSymbol() == symbol;
    });
}

int Transition::IsSharedElement(const std::string& symbol) const {
    if (symbol.empty()) {
        return -1;
    }
    return IndexWhere(sharedParams_,
                      [&](const SharedParam& param) { return param.symbol == symbol; });
}

bool Transition::IsShared(const UIComponent& component) const {
    return IsSharedElement(component.GetTransitionSymbol()) >= 0;
}

void Transition::DropSaves() {
    if (run_ != nullptr) {
        return;
    }
    const std::vector<SharedParam> params = std::move(sharedParams_);
    ClearRun();
    ShowSharedViews(params);
}

// Creating the animators. -------------------------------------------------------------------------

bool Transition::BeginRun(UIComponentContainer* newRoot, UIComponentContainer* holder,
                          UIComponent* oldTree) {
    if (run_ != nullptr) {
        return false;
    }
    run_ = std::make_shared<bool>();
    stage_ = std::make_unique<TransitionStage>(newRoot, holder, oldTree);
    return true;
}

void Transition::CreateAnimators(UIComponentContainer* newRoot, UIComponentContainer* holder,
                                 UIComponent* oldTree) {
    if (!BeginRun(newRoot, holder, oldTree)) {
        return;
    }
    if (oldTree != nullptr) {
        oldTree->SetContentPosition(SLIDE_OFFSET, 0);
    }
    // The overlay counts from the corner of the root, not from that of the screen.
    const Vector2<int> origin = newRoot != nullptr ? newRoot->GetLocationOnScreen() : Vector2(0, 0);
    for (const auto& [id, location] : screenPos_) {
        startPos_[id] = {SaturatedInt(int64_t{location.x} - origin.x),
                         SaturatedInt(int64_t{location.y} - origin.y)};
    }

    std::vector<UIComponent*> shared;
    for (const auto& [id, component] : capturedViews_) {
        if (component && IsShared(*component)) {
            shared.push_back(component.Get());
        }
    }
    const std::weak_ptr<void> run = run_;
    TransitionStage& stage = *stage_;  // a listener may end the run, and begin another
    stage.AddOverlay();
    for (UIComponent* component : shared) {
        stage.Lift(*component);
    }
    if (run.expired()) {
        return;
    }
    for (const auto& [id, component] : capturedViews_) {
        AddAnimator(id, CreateAnimator(component.Get()));
    }
}

void Transition::AddAnimator(int id, AnimatorPointer animator) {
    LogCreation(id, animator != nullptr);
    if (animator != nullptr) {
        animators_.push_back(std::move(animator));
    }
}

void Transition::LogCreation(int id, bool made) const {
    if (made) {
        LogInfo("%s create animator on view: %d", TAG, id);
    } else {
        LogError("%s fail to create animator on view: %d", TAG, id);
    }
}

Transition::AnimatorPointer Transition::CreateAnimator(UIComponent* component) {
    AnimatorPointer animator = MakeAnimator(component);
    if (animator == nullptr) {
        return nullptr;
    }
    const int id = component->GetId();
    const bool shared = IsShared(*component);
    if (shared) {
        LogInfo("%s shared id is :%d", TAG, id);
    }
    ApplyCurve(*animator);
    const Way way = GetWay(id);
    Move(*animator, way, shared);
    LogInfo("%s: move id=%d, startX=%d, startY=%d, endX=%d, endY=%d", POSITION_TAG, id, way.start.x,
            way.start.y, way.end.x, way.end.y);
    return animator;
}

Transition::AnimatorPointer Transition::MakeAnimator(UIComponent* component) const {
    if (component == nullptr) {
        LogError("fail to create animator , view is empty");
        return nullptr;
    }
    auto animator = std::make_unique<ViewPropertyAnimator>();
    animator->SetTarget(component);
    animator->SetDuration(TruncToInt(duration_));
    animator->SetDelay(TruncToInt(startDelay_));
    return animator;
}

void Transition::ApplyCurve(ViewPropertyAnimator& animator) const {
    if (curveType_ != NO_CURVE_TYPE) {
        animator.SetInterpolatorType(curveType_);
    } else if (interpolator_ != nullptr) {
        animator.SetInterpolator(interpolator_);
    }
}

Transition::Way Transition::GetWay(int id) const {
    const auto start = startPos_.find(id);
    const auto end = endPos_.find(id);
    return {start != startPos_.end() ? start->second : offsets_.start,
            end != endPos_.end() ? end->second : offsets_.end};
}

void Transition::Move(ViewPropertyAnimator& animator, const Way& way, bool relative) {
    const Vector2<float> start(way.start.x, way.start.y);
    const Vector2<float> end(way.end.x, way.end.y);
    if (relative) {
        animator.MoveByX(end.x - start.x);
        animator.MoveByY(end.y - start.y);
        return;
    }
    animator.MoveFromX(start.x);
    animator.MoveFromY(start.y);
    animator.MoveToX(end.x);
    animator.MoveToY(end.y);
}

// Running. ----------------------------------------------------------------------------------------

void Transition::RunAnimators() {
    if (animators_.empty() || std::exchange(started_, true)) {
        return;
    }
    const std::weak_ptr<void> run = run_;
    unfinished_ = animators_.size() + 1;  // and this loop, which refusals are not to cut short
    for (size_t i = 0; !run.expired() && i < animators_.size(); ++i) {
        ViewPropertyAnimator& animator = *animators_[i];
        animator.SetInternalStopCallback([this, run, &animator] {
            if (!run.expired()) {
                OnAnimatorStopped(animator.GetTarget());
            }
        });
        LogInfo("running animations: %d", static_cast<int>(i));
        animator.Start();
    }
    if (!run.expired() && --unfinished_ == 0) {
        OnTransitionEnd();
    }
}

void Transition::AddSuccessors(const Links& successors) {
    if (run_ != nullptr) {
        successors_.insert(successors_.begin(), successors.begin(), successors.end());
    }
}

void Transition::OnAnimatorStopped(UIComponent* target) {
    const bool outsideScene = target == nullptr || !target->IsAddedToScene();
    if (outsideScene) {
        cutShort_.emplace_back(target);
    }
    if (--unfinished_ > 0) {
        return;
    }
    QORUIDirector* const director = QORUIDirector::GetExistingInstance();
    if (!outsideScene || director == nullptr) {
        OnTransitionEnd();
        return;
    }
    // A destructor or a walk over the children is under way.
    director->PostUIThread([this, run = std::weak_ptr(run_)] {
        if (!run.expired()) {
            OnTransitionEnd();
        }
    });
}

void Transition::FinishRun() {
    const std::weak_ptr<void> run = run_;
    Transition::RunAnimators();  // a member of a sequence may still wait for its turn
    for (size_t i = 0; !run.expired() && i < animators_.size(); ++i) {
        animators_[i]->End();
    }
    if (!run.expired()) {
        OnTransitionEnd();
    }
}

void Transition::AbandonRun() {
    self_.Clear();
    endListener_ = nullptr;
    if (!started_) {
        successors_.clear();  // the member whose turn it is will start them
    }
    // A curve of the host no longer answers, so an animator's last value may be any.
    for (const AnimatorPointer& animator : animators_) {
        cutShort_.emplace_back(animator->GetTarget());
    }
    Transition::FinishRun();
    Transition::DropSaves();
}

// The end. ----------------------------------------------------------------------------------------

void Transition::OnTransitionEnd() {
    LogInfo("entering OnTransitionEnd");
    if (!std::ranges::all_of(animators_, &ViewPropertyAnimator::GetTarget)) {
        LogError("Transition::OnTransitionEnd invalid state of animator, cancel transition ending");
    }
    if (stage_ == nullptr || !stage_->HasOverlay()) {
        LogError("overlay is empty");
    }
    if (stage_ == nullptr || stage_->GetNewRoot() == nullptr) {
        LogError("newRoot is empty");
    }
    EndRun();
}

void Transition::EndRun() {
    // 1. What needs the saves. No listener hears of it.
    if (stage_ != nullptr) {
        for (const SharedDataPointer<UIComponent>& component : cutShort_) {
            if (component) {
                SkipToEnd(*component);
            }
        }
        RestoreOldTree();
    }

    // 2. The transition is free for the next run.
    std::unique_ptr<TransitionStage> stage = std::move(stage_);
    auto animators = std::make_unique<Animators>(std::move(animators_));
    const std::vector<SharedParam> params = std::move(sharedParams_);
    const Links successors = std::move(successors_);
    ClearRun();
    for (const AnimatorPointer& animator : *animators) {
        animator->Stop();  // unheard, if it still runs
    }

    // 3. The trees. Their listeners may begin that run.
    if (stage != nullptr) {
        stage->Dismantle();
    }
    ShowSharedViews(params);
    // It may be a listener called by one of these that ends the run.
    ReleaseOnUiThread(std::move(stage));
    ReleaseOnUiThread(std::move(animators));

    // 4. Who waits for the end.
    if (const auto next = std::ranges::find_if(successors, &SharedDataPointer<Transition>::Get);
        next != successors.end()) {
        (*next)->RunAnimators();
    } else {
        Fire(endListener_);
    }
}

void Transition::SkipToEnd(UIComponent& component) {
    const auto end = endPos_.find(component.GetId());
    const UIComponentContainer* const root = stage_->GetNewRoot();
    if (end != endPos_.end() && root != nullptr && component.IsDescendantOf(root) &&
        !oldPositions_.contains(component.GetUniqueId())) {
        component.SetContentPosition(end->second.x, end->second.y);
    }
}

void Transition::RestoreOldTree() {
    if (UIComponent* oldTree = stage_->GetOldTree()) {
        RestoreOldViews(oldTree);
    }
    // Its siblings stayed behind, but were saved and animated with it.
    const UIComponentContainer* const holder = stage_->GetHolder();
    const UIComponentContainer* const root = stage_->GetNewRoot();
    if (holder != nullptr && holder != root && (root == nullptr || !root->IsDescendantOf(holder))) {
        for (size_t i = 0; i < holder->GetChildCount(); ++i) {
            Transition::RestoreOldViews(holder->GetChildAt(i));
        }
    }
    for (const TransitionStage::Lifted& lifted : stage_->GetLifted()) {
        const UIComponent* ancestor = lifted.home.Get();
        while (ancestor != nullptr && ancestor != root &&
               IsPrecludeElement(ancestor->GetId()) < 0) {
            ancestor = ancestor->GetParent();
        }
        const bool precluded = ancestor != nullptr && ancestor != root;
        if (lifted.component && !precluded) {
            RestoreOldViews(lifted.component.Get());
        }
    }
}

void Transition::RestoreOldViews(UIComponent* component) {
    if (component == nullptr) {
        LogError("view is empty when restoring old views;");
        return;
    }
    if (IsPrecludeElement(component->GetId()) >= 0) {
        return;
    }
    if (const auto old = oldPositions_.find(component->GetUniqueId()); old != oldPositions_.end()) {
        component->SetContentPosition(old->second.x, old->second.y);
    }
    if (const auto* container = QorDynamicCast<UIComponentContainer>(component)) {
        for (size_t i = 0; i < container->GetChildCount(); ++i) {
            RestoreOldViews(container->GetChildAt(i));
        }
    }
}

void Transition::ShowSharedViews(const std::vector<SharedParam>& params) {
    for (const SharedParam& param : params) {
        if (param.sharedView_) {
            param.sharedView_->SetVisibility(UIComponent::VISIBLE);
        } else {
            LogError("sharedView_ is empty");
        }
    }
}

void Transition::ClearRun() {
    run_ = nullptr;
    started_ = false;
    cutShort_.clear();
    successors_.clear();
    startPos_.clear();
    endPos_.clear();
    screenPos_.clear();
    oldPositions_.clear();
    capturedViews_.clear();
    symbolViews_.clear();
    sharedParams_.clear();
}

}  // namespace KIVO::QOR
