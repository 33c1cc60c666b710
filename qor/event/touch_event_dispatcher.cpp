#include "qor/event/touch_event_dispatcher.h"

#include "base/clock.h"
#include "base/logger.h"
#include "qor/component/ui_component_container.h"
#include "qor/event/touch_consumer.h"
#include "qor/gesture/gesture_detector.h"

namespace KIVO::QOR {

/// The consumers of one touch: one for each component that the touch has reached.
struct TouchEventDispatcher::Tree {
    explicit Tree(UIComponent& component) : root(component) {}

    /// Passes the event down the tree, and then back up until a component consumes it.
    bool Dispatch(const TouchEvent& event);
    /// Ends the touch for all components with a cancel.
    void Cancel(const TouchEvent& event) {
        root.SetIntercept(event);    // ends it for the root
        root.DispatchCancel(event);  // ends it for all components below
    }
    /// Ends the touch for the components that have left the scene or their parent.
    void CancelDetached() {
        runningDispatches++;
        lastEvent.time = SteadyClock::NowNs();
        root.CancelDetached(lastEvent);
        runningDispatches--;
        PruneWhenIdle();
    }
    /// Deletes the removed consumers, unless the tree is being walked.
    void PruneWhenIdle() {
        if (runningDispatches == 0) {
            root.Prune();
        }
    }

    TouchConsumer root;
    TouchEvent lastEvent;  // without the host's event objects, which exist only during a dispatch
    int runningDispatches = 0;  // more than one if a listener sends an event
};

bool TouchEventDispatcher::Tree::Dispatch(const TouchEvent& event) {
    runningDispatches++;
    lastEvent = event;
    lastEvent.hostTouchEvent = lastEvent.hostMouseEvent = 0;
    if (event.action != TouchAction::FIRST_DOWN) {
        root.CancelDetached(event);
    }
    switch (event.action) {
        case TouchAction::FIRST_DOWN:
            root.DispatchPrimaryDown(event);
            break;
        case TouchAction::OTHER_DOWN:
            root.DispatchOtherDown(event);
            break;
        case TouchAction::CANCEL:
            Cancel(event);
            break;
        default:
            root.Dispatch(event);
    }
    const bool consumed = root.Consume(event);  // on the way back up
    runningDispatches--;
    PruneWhenIdle();
    return consumed;
}

TouchEventDispatcher::TouchEventDispatcher() = default;

TouchEventDispatcher::~TouchEventDispatcher() {
    DropTree();
}

bool TouchEventDispatcher::Dispatch(UIComponentContainer& root, const TouchEvent& event) {
    if ((IsDown(event.action) || IsUp(event.action)) && event.GetChangedPointer() == nullptr) {
        return false;
    }
    if (event.action == TouchAction::FIRST_DOWN) {
        // The last up ends the tree. If it has been lost, the touched components get a cancel now.
        if (const std::shared_ptr<Tree> previous = tree_) {
            previous->Cancel(event);
        }
        Reset(root);
    }
    const std::shared_ptr<Tree> tree = tree_;
    return tree != nullptr && tree->Dispatch(event);
}

void TouchEventDispatcher::Reset(UIComponentContainer& root) {
    DropTree();
    tree_ = std::make_shared<Tree>(root);
}

void TouchEventDispatcher::DropTree() {
    if (tree_ != nullptr) {
        tree_->root.Remove();
        tree_ = nullptr;
    }
}

TouchConsumer* TouchEventDispatcher::FindConsumer(const UIComponent& component) const {
    return tree_ != nullptr ? tree_->root.FindConsumer(component) : nullptr;
}

void TouchEventDispatcher::Clear(int pointerId) {
    if (tree_ == nullptr) {
        return;
    }
    tree_->root.Clear(pointerId);
    if (tree_->root.IsRemoved()) {
        tree_ = nullptr;
    } else {
        tree_->PruneWhenIdle();
    }
}

void TouchEventDispatcher::CancelDetached() {
    if (const std::shared_ptr<Tree> tree = tree_) {
        tree->CancelDetached();
    }
}

void TouchEventDispatcher::RemoveComponent(const UIComponent& component) {
    if (TouchConsumer* consumer = FindConsumer(component)) {
        consumer->MarkDetached();
    }
}

void TouchEventDispatcher::RequestForceForward(const UIComponent& component, bool force) {
    if (tree_ != nullptr) {
        const bool found = tree_->root.RequestForceForward(component, force);
        LogDebug("RequestForceForward takeEffect %d on %s", found, component.GetDescription());
    }
}

bool TouchEventDispatcher::TryInterceptTouch(const UIComponent& component) {
    TouchConsumer* consumer = FindConsumer(component);
    return consumer == nullptr || consumer->TryIntercept();
}

uint32_t TouchEventDispatcher::GetTrackedPointers() const {
    return tree_ != nullptr ? static_cast<uint32_t>(tree_->root.GetPointers().to_ulong()) : 0;
}

GestureDetector::Recognizers TouchEventDispatcher::CollectRecognizers(int pointerId) const {
    std::vector<const TouchConsumer*> consumerList;
    if (tree_ != nullptr) {
        tree_->root.BuildConsumerList(pointerId, consumerList);
    }
    GestureDetector::Recognizers recognizers;
    for (const TouchConsumer* consumer : consumerList) {
        if (const UIComponent* component = consumer->GetComponent()) {
            const auto& own = component->GetGestureDetector()->GetRecognizers();
            recognizers.insert(recognizers.end(), own.begin(), own.end());
        }
    }
    return recognizers;
}

}  // namespace KIVO::QOR
