/*
 * Implements a container that paints one selected child and blends it with the one shown before.
 * The list of children lives in a properties object; it and the container point at one another,
 * and whichever is destroyed first clears both pointers, so most functions check sharedProps_ or
 * go through GetChild. SelectElement turns durations into end times, and Animate turns the time
 * left into alpha values. When a child goes away, RemoveFromList erases it and lets the container
 * correct its stored indices. Calls to children can run listeners that change the list, so loops
 * that call children work on copies of it.
 */
#include "qor/element/element_container.h"

#include <algorithm>
#include <utility>

#include "base/clock.h"
#include "base/logger.h"
#include "qor/element/bounds_union.h"
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

namespace KIVO::QOR {
namespace {

/// Returns the part of `alpha` that is left of a fade-out: all of it at the start, 0 at the end.
int RemainingAlpha(int alpha, int64_t remainingMs, int durationMs) {
    // With alpha 200 and 75 of 300 ms left, the result is 75 * 200 / 300 = 50. The minimum keeps
    // the result within `alpha` if the duration was shortened during the fade. `durationMs` must
    // be above 0, which both callers check.
    return SaturatedInt(std::min<int64_t>(remainingMs, durationMs) * alpha / durationMs);
}

}  // namespace

// The properties. ---------------------------------------------------------------------------------

ElementContainer::ElementContainerSharedProps::~ElementContainerSharedProps() {
    // Keep the pointer, because ResetElementContainer clears container_. Invalidating comes last,
    // so listeners already find a container without properties instead of ones that are being
    // destroyed.
    ElementContainer* const container = container_;
    ResetElementContainer();
    if (container != nullptr) {
        container->Invalidate();
    }
}

void ElementContainer::ElementContainerSharedProps::ResetElementContainer() {
    if (container_ == nullptr) {
        return;
    }
    // This needs container_, so it comes before the exchange, which clears the links in both
    // directions.
    childCallback_.RemoveParent(container_);
    std::exchange(container_, nullptr)->sharedProps_ = nullptr;
}

// With an empty list, a null element also gives -1, since the result is then 0 - 1.
int ElementContainer::ElementContainerSharedProps::AddChild(Element* element) {
    const bool canAdd = element != nullptr && container_ != nullptr;
    if (canAdd && !AppendChild(element)) {
        return -1;
    }
    return static_cast<int>(children_.size()) - 1;
}

bool ElementContainer::ElementContainerSharedProps::AppendChild(Element* element) {
    if (element == nullptr) {
        children_.push_back(nullptr);
        return true;
    }
    // Checked before anything is changed, so a refused element keeps its visible flag, direction
    // and mirror flag.
    if (container_ == nullptr || !PartCallback::RequireMayContain(*container_, *element)) {
        return false;
    }
    // Done before Attach, so hiding an element that is new to the list does not invalidate the
    // container through childCallback_.
    element->SetVisible(false, /*restart=*/true);
    if (!childCallback_.Attach(*element)) {
        return false;  // a listener that SetVisible has called has put the container into `element`
    }
    element->SetLayoutDirection(layoutDirection_);
    element->SetAutoMirror(GetAutoMirror());
    element->GetDestroyNotificator().AddDestroyListener(this);
    children_.push_back(element);
    return true;
}

// Unlinks the element once, however many places it has. For null there is nothing to unlink, and
// all empty places are removed.
void ElementContainer::ElementContainerSharedProps::RemoveChild(const Element* element) {
    const auto found = std::find(children_.begin(), children_.end(), element);
    if (found != children_.end() && *found != nullptr) {
        (*found)->RemoveAttributesChangedCallBack(&childCallback_);
        (*found)->GetDestroyNotificator().RemoveDestroyListener(this);
    }
    RemoveFromList(element);
}

// Goes from back to front, so an erasure does not shift the places still to be checked. With the
// list {A, B, A} and B current at index 1, removing A erases index 2, which leaves 1 as it is, and
// then index 0, which makes it 0.
void ElementContainer::ElementContainerSharedProps::RemoveFromList(const Element* child) {
    for (size_t index = children_.size(); index-- > 0;) {
        if (children_[index] != child) {
            continue;
        }
        children_.erase(children_.begin() + static_cast<ptrdiff_t>(index));
        OnChildErased(index);
        if (container_ != nullptr) {
            container_->OnChildErased(index);
        }
    }
}

// NO_INDEX is the largest size_t, so it fails this test like any index beyond the list. Callers
// can therefore pass a stored index unchecked.
Element* ElementContainer::ElementContainerSharedProps::GetChild(size_t index) const {
    return index < children_.size() ? children_[index] : nullptr;
}

// A value that is already set is not passed on, so children whose own flag was changed meanwhile
// keep it.
void ElementContainer::ElementContainerSharedProps::SetAutoMirror(bool value) {
    if (value == GetAutoMirror()) {
        return;
    }
    SharedProps::SetAutoMirror(value);
    ForEachChild([value](Element& child) { child.SetAutoMirror(value); });
}

void ElementContainer::ElementContainerSharedProps::CopyFrom(
    const ElementContainerSharedProps& from) {
    enterFadeDuration = from.enterFadeDuration;
    exitFadeDuration = from.exitFadeDuration;
    // Stored without telling any children, because SetSharedProps calls this on new properties.
    // Children get the direction in AppendChild.
    layoutDirection_ = from.layoutDirection_;
    SetAutoMirror(from.GetAutoMirror());
}

// The container and its properties. ---------------------------------------------------------------

ElementContainer::ElementContainer()
    : ElementContainer(std::make_unique<ElementContainerSharedProps>()) {}

// `props` stays owned by initialProps_, while sharedProps_ points to whichever properties are in
// use.
ElementContainer::ElementContainer(std::unique_ptr<ElementContainerSharedProps> props)
    : initialProps_(std::move(props)) {
    SetElementProps(initialProps_.get());
    fadeTimer_.SetCallback([this] { Animate(); });
}

ElementContainer::~ElementContainer() {
    if (sharedProps_ != nullptr) {
        // Must happen before the members are destroyed. Otherwise the destructor of initialProps_,
        // or later that of properties the caller owns, would call Invalidate on a container that
        // is gone.
        sharedProps_->ResetElementContainer();
    }
}

std::unique_ptr<ElementContainer::ElementContainerSharedProps> ElementContainer::CreateSharedProps()
    const {
    return std::make_unique<ElementContainerSharedProps>();
}

ElementContainer::ElementContainerSharedProps* ElementContainer::SetSharedProps(
    ElementContainerSharedProps* props, bool /*copy*/) {
    // Released because the caller becomes the owner. The stored indices are kept, so GetChild
    // finds nothing for them until the new list has grown that far.
    ElementContainerSharedProps* newProps = CreateSharedProps().release();
    if (props != nullptr) {
        newProps->CopyFrom(*props);  // before the present properties go: they may be `props`
    }
    SetElementProps(newProps);
    // Delete the initial properties only later: their AddChild may have led to this call.
    ReleaseOnUiThread(std::move(initialProps_));
    Invalidate();
    return newProps;
}

void ElementContainer::AddChildrenOf(const ElementContainer& other) {
    if (sharedProps_ == nullptr || other.sharedProps_ == nullptr) {
        return;
    }
    // Iterates over a copy, since `other` may be this container and its list would grow during the
    // loop. AppendChild, unlike AddChild, keeps the empty places.
    for (Element* child : std::vector(other.sharedProps_->children_)) {
        sharedProps_->AppendChild(child);
    }
}

// `props` must not be null or belong to another container, because container_ is overwritten
// without telling a previous one.
void ElementContainer::SetElementProps(ElementContainerSharedProps* props) {
    if (sharedProps_ != nullptr) {
        sharedProps_->ResetElementContainer();
    }
    sharedProps_ = props;
    props->container_ = this;
    props->childCallback_.AddParent(this);
}

Element::SharedProps* ElementContainer::GetElementProps() const {
    // The caller may have deleted the properties. The base class then supplies its own, so the
    // result is never null.
    return sharedProps_ != nullptr ? sharedProps_ : Element::GetElementProps();
}

Element* ElementContainer::GetChild(size_t index) const {
    return sharedProps_ != nullptr ? sharedProps_->GetChild(index) : nullptr;
}

// With current index 3 and exiting index 1, erasing index 1 sets the exiting index to NO_INDEX and
// the current one to 2. NO_INDEX itself is excluded from the decrement, as it is greater than any
// real index.
void ElementContainer::OnChildErased(size_t index) {
    for (size_t* storedIndex : {&currentIndex_, &exitingIndex_}) {
        if (*storedIndex == index) {
            *storedIndex = NO_INDEX;
        } else if (*storedIndex != NO_INDEX && *storedIndex > index) {
            --*storedIndex;
        }
    }
}

// Selecting and fading. ---------------------------------------------------------------------------

bool ElementContainer::SelectElement(size_t index) {
    if (index == currentIndex_ || sharedProps_ == nullptr) {
        return false;
    }
    // 1. Update the members of the container. Listeners that step 2 calls may read them.
    const int64_t now = TimeUtils::CurrentTimeMillis();
    Element* const old = GetChild(currentIndex_);
    Element* const stillExiting = GetChild(exitingIndex_);
    const Element* const next = GetChild(index);
    // The same element may stand at two places. It then does not fade out, because it is also the
    // one to be shown.
    const bool fadesOut = old != nullptr && old != next && sharedProps_->exitFadeDuration > 0;
    const bool fadesIn = next != nullptr && sharedProps_->enterFadeDuration > 0;
    exitingIndex_ = fadesOut ? currentIndex_ : NO_INDEX;
    exitEndTime_ = fadesOut ? now + sharedProps_->exitFadeDuration : 0;
    // An empty place is stored as NO_INDEX, so a child added later does not become current by
    // itself.
    currentIndex_ = next != nullptr ? index : NO_INDEX;
    enterEndTime_ = fadesIn ? now + sharedProps_->enterFadeDuration : 0;

    // 2. Hide and show the children.
    if (stillExiting != nullptr) {
        // Hiding must come before ShowCurrent: when A is selected again while it still fades out,
        // `stillExiting` is also the new current child.
        stillExiting->SetVisible(false, /*restart=*/false);
    }
    if (old != nullptr && !fadesOut) {
        old->SetVisible(false, /*restart=*/false);
    }
    ShowCurrent();
    if (fadesIn || fadesOut) {
        fadeTimer_.Start();
    }
    Invalidate();
    return true;
}

void ElementContainer::ShowCurrent() {
    // Looked up again here, because listeners called while hiding the other children may have
    // removed this child or selected another.
    Element* const child = GetChild(currentIndex_);
    if (child == nullptr) {
        return;
    }
    child->SetAlpha(alpha_);
    // A size that came from SetSize is passed on with SetSize, so the child does not take it for
    // bounds of its own.
    if (HasOwnBounds()) {
        child->SetBounds(bounds_);
    } else if (bounds_ != DEFAULT_BOUNDS_RECT) {
        child->SetSize({bounds_.width, bounds_.height});
    }
    child->SetVisible(IsVisible(), /*restart=*/true);
}

void ElementContainer::Animate() {
    const int64_t now = TimeUtils::CurrentTimeMillis();
    alphaApplied_ = true;
    AnimateEnter(now);
    AnimateExit(now);
    // AnimateEnter and AnimateExit set their end time to 0 when they finish or find no child, so
    // the timer runs until the longer fade is over.
    if (enterEndTime_ == 0 && exitEndTime_ == 0) {
        fadeTimer_.Stop();
    }
}

void ElementContainer::AnimateEnter(int64_t now) {
    Element* child = GetChild(currentIndex_);
    if (child == nullptr || enterEndTime_ == 0) {
        enterEndTime_ = 0;
        return;
    }
    // A child was found, so sharedProps_ is not null here. The duration is read afresh at each
    // frame; if it has become 0, the fade ends at once and nothing is divided by 0.
    const int duration = sharedProps_->enterFadeDuration;
    const bool isFading = enterEndTime_ > now && duration > 0;
    if (isFading) {
        // With alpha_ 255 and 100 of 200 ms left, RemainingAlpha gives 127, so the child gets 128.
        child->SetAlpha(alpha_ - RemainingAlpha(alpha_, enterEndTime_ - now, duration));
        return;
    }
    enterEndTime_ = 0;
    child->SetAlpha(alpha_);
}

void ElementContainer::AnimateExit(int64_t now) {
    Element* child = GetChild(exitingIndex_);
    if (child == nullptr || exitEndTime_ == 0) {
        exitEndTime_ = 0;
        return;
    }
    const int duration = sharedProps_->exitFadeDuration;
    const bool isFading = exitEndTime_ > now && duration > 0;
    if (isFading) {
        child->SetAlpha(RemainingAlpha(alpha_, exitEndTime_ - now, duration));
        return;
    }
    exitEndTime_ = 0;
    // Cleared before the child is hidden, so listeners no longer find an exiting element. The
    // child keeps its last low alpha until ShowCurrent or SetAlpha sets it again.
    exitingIndex_ = NO_INDEX;
    if (!child->SetVisible(false, /*restart=*/false)) {
        // The child was hidden already, but still drawn. So hiding it has not invalidated anything.
        Invalidate();
    }
}

void ElementContainer::SkipAnimation() {
    fadeTimer_.Stop();
    if (sharedProps_ == nullptr) {
        LogError("ElementContainer::SkipAnimation: sharedProps_ is null");
        return;
    }
    Element* const current = GetChild(currentIndex_);
    Element* const exiting = GetChild(std::exchange(exitingIndex_, NO_INDEX));
    // Without durations, later selections do not fade either.
    const bool hadEnterFade = std::exchange(sharedProps_->enterFadeDuration, 0) != 0;
    const bool hadExitFade = std::exchange(sharedProps_->exitFadeDuration, 0) != 0;
    // Without an exiting child or a duration to clear, the container itself has nothing new to
    // draw.
    const bool changes = exiting != nullptr || hadEnterFade || hadExitFade;
    if (exiting != nullptr) {
        exiting->SkipAnimation();
    }
    if (current != nullptr) {
        current->SkipAnimation();
        // Without SetAlpha or a fade, the child keeps an alpha that was set on it directly.
        if (alphaApplied_) {
            current->SetAlpha(alpha_);
        }
    }
    if (changes) {
        Invalidate();
    }
}

// Calls that are passed on to children. -----------------------------------------------------------

void ElementContainer::SetAlpha(int alpha) {
    // Set even if the value is unchanged, so that SkipAnimation applies it to the current child.
    // Fading children briefly get the full alpha too; the next Animate computes theirs from the
    // new alpha_.
    alphaApplied_ = true;
    if (std::exchange(alpha_, alpha) != alpha && sharedProps_ != nullptr) {
        sharedProps_->ForEachChild([alpha](Element& child) { child.SetAlpha(alpha); });
    }
}

bool ElementContainer::SetVisible(bool visible, bool restart) {
    // Other children stay paused until they are selected. The result concerns the container's own
    // flag, not theirs.
    for (const size_t index : {currentIndex_, exitingIndex_}) {
        if (Element* child = GetChild(index)) {
            child->SetVisible(visible, restart);
        }
    }
    return Element::SetVisible(visible, restart);
}

bool ElementContainer::OnLayoutDirectionChanged(int direction) {
    if (sharedProps_ != nullptr) {
        // Stored for children that are added later.
        sharedProps_->layoutDirection_ = direction;
    }
    return SetLayoutDirectionOfChildren(direction);
}

bool ElementContainer::SetLayoutDirectionOfChildren(int direction) {
    if (sharedProps_ == nullptr) {
        return false;
    }
    const Element* current = GetCurrent();
    bool currentChanged = false;
    sharedProps_->ForEachChild([&](Element& child) {
        // The call must stay the left operand. If the comparison came first, && would skip the
        // call for all children but the current one.
        currentChanged |= child.SetLayoutDirection(direction) && &child == current;
    });
    return currentChanged;
}

void ElementContainer::SetSize(SizeT<int> size) {
    Element::SetSize(size);
    if (sharedProps_ != nullptr) {
        sharedProps_->ForEachChild([size](Element& child) {
            // Hidden children are sized too, while those that were given bounds with SetBounds
            // keep them.
            if (!child.HasOwnBounds()) {
                child.SetSize(size);
            }
        });
    }
}

RectT<int> ElementContainer::GetBounds() const {
    if (sharedProps_ == nullptr) {
        return bounds_;
    }
    // Hidden children count as well. The container's own bounds_ plays no part here; it is what
    // ShowCurrent hands to a child.
    BoundsUnion all;
    for (const Element* child : sharedProps_->children_) {
        all.Add(child);
    }
    return all.Get();
}

bool ElementContainer::HasFocusStateSpecified() const {
    const Element* shown = GetCurrent() != nullptr ? GetCurrent() : GetExitingElement();
    return shown != nullptr && shown->HasFocusStateSpecified();
}

void ElementContainer::GetOutLine(UIOutLine& outline) const {
    if (const Element* current = GetCurrent()) {
        current->GetOutLine(outline);
    }
}

bool ElementContainer::GetPadding(RectT<int>& padding) const {
    // Cleared first, so the caller gets no stale values when there is no current child.
    padding = EMPTY_RECT;
    return GetCurrent() != nullptr && GetCurrent()->GetPadding(padding);
}

bool ElementContainer::GetAutoMirror() const {
    return GetCurrent() != nullptr ? GetCurrent()->GetAutoMirror() : Element::GetAutoMirror();
}

}  // namespace KIVO::QOR
