/*
 * Drives the accessibility client from both sides: components send events that a ListeningService
 * records, and requests enter through BarrierfreeAbilityClient, as those of the service do. Each
 * test starts with the chain root_, outer_, middle_, inner_, where the labels show which component
 * added which text and in what order. Tests that need a service call Enable, which installs the
 * fake one and then registers the scene; the others call Register alone. The client is shared by
 * the whole process, so the fixture has to undo its registrations after each test.
 */
#include "qor/accessibility/accessibility_client.h"

#include <chrono>
#include <optional>
#include <thread>

#include "qor/accessibility/barrierfree_delegate.h"
#include "qor/event/scene_event_manager.h"
#include "testing/capture_log.h"
#include "testing/listening_service.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {
namespace {

using namespace std::chrono_literals;
using Event = BarrierfreeEvent;

constexpr int ROOT_ID = 0;  // the accessibility id of the root

/// A container that adds its text to its own events and to those of its ancestors, and "^" with its
/// text to the events of its descendants.
struct Labelled : UIComponentContainer {
    explicit Labelled(std::wstring text) : text(std::move(text)) {}
    void FillDispatchBarrierfreeEventImpl(Event& event) override { event.text.push_back(text); }
    // Adds its text even if it then stops the event. The result decides whether the event goes on
    // towards the service.
    bool FillBarrierfreeEventByParentImpl(UIComponent&, std::unique_ptr<Event>& event) override {
        event->text.push_back(L"^" + text);
        return passesEventsOn;
    }

    std::wstring text;
    bool passesEventsOn = true;
};

class AccessibilityTest : public RootFixture {
protected:
    // The client outlives the fixture, so it must not keep pointers to context_ and content_.
    // Resetting the source also keeps service_ from reaching a later test that expects no service.
    ~AccessibilityTest() override {
        client_.ReleaseAbilityContext(&context_);
        client_.ReleaseContentComponent(&content_);
        client_.SetServiceSource(AccessibilitySystemAbilityClient::GetInstance);
    }

    void Register(int windowKind = AccessibilityClient::NORMAL_WINDOW) {
        Scene().GetEventManager()->UpdateRootComponent(&context_, &content_, root_, windowKind);
    }

    /// Registers the scene, with a service that is enabled.
    void Enable(int windowKind = AccessibilityClient::NORMAL_WINDOW) {
        // The lambda holds its own reference to the service and ignores the context. It is
        // installed before Register, so that a lookup with the newly registered context finds this
        // service.
        client_.SetServiceSource([service = service_](jobject) { return service; });
        // The client may still hold the answer that it got in an earlier test. Without this call,
        // IsEnable could return that one.
        client_.MarkNewFrame();
        Register(windowKind);
        Draw();
    }

    std::vector<Event> TakeSentEvents() { return service_->TakeSentEvents(); }
    std::vector<int> TakeSentTypes() { return service_->TakeSentTypes(); }

    static bool Perform(int id, int type) {
        BarrierfreeAction action{id, type};
        return BarrierfreeAbilityClient::GetInstance().performAction(action);
    }

    AccessibilityClient& client_ = *AccessibilityClient::GetInstance();
    const std::shared_ptr<ListeningService> service_ = std::make_shared<ListeningService>();
    // Only the addresses of these two objects matter: a jobject is a pointer to _jobject, so they
    // serve as handles without a Java VM.
    _jobject context_;
    _jobject content_;
    // The order of these members matters, because each initializer uses the container declared
    // before it as the parent.
    Labelled& outer_ = Add<Labelled>(root_, {2, 3, 40, 30}, L"outer");
    Labelled& middle_ = Add<Labelled>(outer_, {4, 5, 20, 10}, L"middle");
    Labelled& inner_ = Add<Labelled>(middle_, {0, 0, 5, 5}, L"inner");
};

TEST_F(AccessibilityTest, WithoutServiceEventsAndActionsAreIgnored) {
    Register();
    Draw();
    EXPECT_FALSE(client_.IsEnable());
    // The empty log shows that the component does not even try to send: an event that the client
    // drops would leave a message. Forcing the event makes no difference.
    EXPECT_EQ(CaptureLog([&] { inner_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/true); }), "");
    EXPECT_FALSE(Perform(inner_.GetBarrierfreeComponentId(), BarrierfreeAction::SET_FOCUS));
}

TEST_F(AccessibilityTest, WithoutServiceRootIsStillRegistered) {
    Register();
    Draw();
    EXPECT_EQ(client_.GetBarrierfreeComponent(ROOT_ID), &root_);
    // GetUIRoot returns the unique id of the root, which is not its accessibility id 0.
    EXPECT_EQ(client_.GetUIRoot(), static_cast<int64_t>(root_.GetUniqueId()));
}

TEST_F(AccessibilityTest, AccessibilityFocusIsGrantedOnceToShownComponent) {
    Register();
    Draw();
    EXPECT_TRUE(inner_.RequestBarrierfreeFocus());
    // The component has the focus already, so the second request changes nothing and returns
    // false.
    EXPECT_FALSE(inner_.RequestBarrierfreeFocus());
    EXPECT_FALSE(UIComponent().RequestBarrierfreeFocus());  // not shown
}

TEST_F(AccessibilityTest, NewRootKeepsIdWhenOldRootIsRemoved) {
    Register();
    UIComponent& newRoot = Add(root_, {0, 0, 5, 5});
    // Each new root takes the id of the one before it, which is logged as an error.
    EXPECT_NE(CaptureLog([&] { client_.SetUIRoot(outer_); }).find("already has"),
              std::string::npos);
    // Id 0 has now moved from root_ to outer_ and on to newRoot, which is a sibling of outer_ and
    // so stays in the tree when outer_ is removed.
    client_.SetUIRoot(newRoot);
    root_.RemoveComponent(&outer_);
    // Removing a former root must not remove the entry for id 0, which belongs to another
    // component by now.
    EXPECT_EQ(client_.GetBarrierfreeComponent(ROOT_ID), &newRoot);
}

TEST_F(AccessibilityTest, DestroyedSceneRemovesOnlyItsOwnRegistration) {
    Register();
    SceneEventManager();  // creates and destroys a scene that is not registered
    EXPECT_EQ(client_.GetRootComponent(), &root_);
    // Registers another scene, which is destroyed at once.
    SceneEventManager().UpdateRootComponent(&context_, &content_, Make<UIComponent>(),
                                            AccessibilityClient::NORMAL_WINDOW);
    // The second scene had replaced the first. Its end leaves no scene registered, and the first
    // one does not come back.
    EXPECT_EQ(client_.GetRootComponent(), nullptr);
    EXPECT_EQ(client_.GetBarrierfreeComponent(ROOT_ID), nullptr);
}

TEST_F(AccessibilityTest, ServiceIsAskedAgainOnlyAfterMarkNewFrame) {
    Enable();
    EXPECT_TRUE(client_.IsEnable());
    service_->enabled = false;
    // The service is already disabled, but the client repeats its last answer until the next
    // MarkNewFrame.
    EXPECT_TRUE(client_.IsEnable());
    client_.MarkNewFrame();
    EXPECT_FALSE(client_.IsEnable());
}

TEST_F(AccessibilityTest, EventCollectsTextsOfSubtreeThenOfAncestors) {
    Enable();
    Add<Labelled>(middle_, {0, 0, 5, 5}, L"unseen").SetVisibility(UIComponent::INVISIBLE);
    middle_.SetBarrierfreeDescription(L"description");
    middle_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    middle_.SendBarrierfreeEvent(Event::SCROLLED, /*force=*/false);

    const std::vector<Event> sent = TakeSentEvents();
    ASSERT_EQ(sent.size(), 2U);
    // The component comes first, then its visible descendants, then the ancestors. The invisible
    // sibling of inner_ adds nothing, and root_ is no Labelled, so the list ends with "^outer".
    EXPECT_EQ(sent[0].text, (std::vector<std::wstring>{L"middle", L"inner", L"^outer"}));
    EXPECT_EQ(sent[0].componentId, middle_.GetBarrierfreeComponentId());
    EXPECT_EQ(sent[0].className, "UIComponentContainer");
    EXPECT_EQ(sent[0].description, L"description");
    EXPECT_TRUE(sent[0].enabled);
    // A scroll event collects no texts from the subtree.
    EXPECT_EQ(sent[1].text, std::vector<std::wstring>{L"^outer"});
}

TEST_F(AccessibilityTest, AncestorCanStopEvent) {
    Enable();
    outer_.passesEventsOn = false;
    // Even a forced event needs the consent of the ancestors. The refusal comes from outer_, two
    // levels above the sender.
    inner_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/true);
    EXPECT_TRUE(TakeSentEvents().empty());
}

TEST_F(AccessibilityTest, RootSendsNoEvents) {
    Enable();
    root_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/true);
    EXPECT_TRUE(TakeSentEvents().empty());
}

TEST_F(AccessibilityTest, DisabledSubtreeSendsOnlyForcedAndPostedEvents) {
    Enable();
    // Disabling outer_ also affects inner_ below it, which sends the events here.
    outer_.SetAccessibility(UIComponent::ACCESSIBILITY_DISABLE);
    inner_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    inner_.SendBarrierfreeEvent(Event::FOCUSED, /*force=*/true);
    inner_.PostBarrierfreeEvent(Event::SCROLLED, 100'000'000);  // in 100 ms
    Advance(99ms);
    // The unforced click is missing. The scroll event is not due yet: 99 of its 100 ms have
    // passed.
    EXPECT_EQ(TakeSentTypes(), std::vector<int>{Event::FOCUSED});
    Advance(1ms);
    // Taking the events also removes them from the service, so FOCUSED does not appear again.
    EXPECT_EQ(TakeSentTypes(), std::vector<int>{Event::SCROLLED});
}

TEST_F(AccessibilityTest, RemovalCancelsPostedEvents) {
    Enable();
    inner_.PostBarrierfreeEvent(Event::SCROLLED, 1);  // in 1 ns
    middle_.RemoveComponent(&inner_);
    // The component is back in the scene before the event is due, so only the removal itself can
    // have cancelled it.
    middle_.AddComponent(&inner_);
    Advance(1ms);
    EXPECT_TRUE(TakeSentEvents().empty());
}

TEST_F(AccessibilityTest, ComponentOutsideSceneSendsOnlyAnnouncements) {
    Enable();
    middle_.RemoveComponent(&inner_);
    const std::string log =
        CaptureLog([&] { inner_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/true); });
    EXPECT_NE(log.find("type(0x1) skip"), std::string::npos);  // CLICKED
    // An announcement needs no place in the scene. Its text travels in the description and not in
    // the list of texts.
    inner_.AnnounceAccessibility(L"news");
    const std::vector<Event> sent = TakeSentEvents();
    ASSERT_EQ(sent.size(), 1U);
    EXPECT_EQ(sent[0].type, Event::ANNOUNCEMENT);
    EXPECT_EQ(sent[0].description, L"news");
}

TEST_F(AccessibilityTest, DialogEventsCarryContentButToastsDoNot) {
    Enable(AccessibilityClient::COMMON_DIALOG);
    // The host sends the type HOST_TOAST, and the service gets TOAST.
    outer_.SendBarrierfreeEvent(Event::HOST_TOAST, /*force=*/false);
    const Event toast = TakeSentEvents().at(0);
    EXPECT_EQ(toast.type, Event::TOAST);
    EXPECT_EQ(toast.className, "Toast");
    // A toast takes the text of outer_ alone. For a text change, the same component also collects
    // those of middle_ and inner_.
    EXPECT_EQ(toast.text, std::vector<std::wstring>{L"outer"});

    // TakeSentEvents has also sent an event, which is no toast.
    EXPECT_EQ(service_->lastContent, &content_);
    // Calls the service on this thread, so that lastContent can be checked at once, without
    // waiting for the dispatcher.
    client_.SendBarrierfreeSyncEvent(toast);
    EXPECT_EQ(service_->lastContent, nullptr);
}

TEST_F(AccessibilityTest, TextChangeAfterToastIsNotToast) {
    Enable();
    outer_.SendBarrierfreeEvent(Event::HOST_TOAST, /*force=*/false);
    // Removes the toast, so that the first event taken below is the text change.
    TakeSentEvents();
    EXPECT_TRUE(outer_.WasLastBarrierfreeEventToast());

    // A text component sends a ready event like this one, and not only its type.
    auto textChange = std::make_unique<Event>();
    textChange->type = Event::TEXT_CHANGED;
    outer_.SendBarrierfreeEvent(textChange, /*force=*/false);
    EXPECT_FALSE(outer_.WasLastBarrierfreeEventToast());
    const Event sent = TakeSentEvents().at(0);
    EXPECT_EQ(sent.className, "UIComponentContainer");
    EXPECT_EQ(sent.text, (std::vector<std::wstring>{L"outer", L"middle", L"inner"}));
}

TEST_F(AccessibilityTest, NodeInfoDescribesComponentAndVisibleChildren) {
    // Of the children of middle_, only inner_ is visible to the service.
    Add(middle_, {0, 0, 5, 5}).SetVisibility(UIComponent::INVISIBLE);
    Add(middle_, {0, 0, 5, 5}).SetAccessibility(UIComponent::ACCESSIBILITY_DISABLE);
    middle_.SetOnClickCallback([](UIComponent*) {});
    middle_.SetClickable(true);
    middle_.SetLongClickable(true);
    Enable();

    BarrierfreeNodeInfo info;
    // The id is the input of the request: it selects the component that fills in the other fields.
    info.componentId = middle_.GetBarrierfreeComponentId();
    ASSERT_TRUE(BarrierfreeAbilityClient::GetInstance().fillNodeInfo(info));
    EXPECT_EQ(info.parentId, outer_.GetBarrierfreeComponentId());
    EXPECT_EQ(info.childIds, std::vector{inner_.GetBarrierfreeComponentId()});
    // The position in the window: (2, 3) of the outer container, and (4, 5) in there.
    EXPECT_EQ((std::vector{info.x, info.y, info.width, info.height}),
              (std::vector<double>{6, 8, 20, 10}));
    EXPECT_TRUE(info.clickable && info.enabled && info.visibleToUser);
    EXPECT_FALSE(info.longClickable);  // has no callback
}

TEST_F(AccessibilityTest, NodeInfoIsRefusedOnOtherThread) {
    Enable();
    BarrierfreeNodeInfo info;
    info.componentId = middle_.GetBarrierfreeComponentId();
    // The id is valid, so only the thread can be the reason for the refusal. Joining at once keeps
    // `info` alive while the other thread uses it.
    std::thread([&] { EXPECT_FALSE(client_.FillBarrierfreeNodeInfo(info)); }).join();
}

TEST_F(AccessibilityTest, NodeInfoIsRefusedForUnknownId) {
    Enable();
    BarrierfreeNodeInfo info;
    info.componentId = -7;  // no component has this id
    EXPECT_FALSE(client_.FillBarrierfreeNodeInfo(info));
}

TEST_F(AccessibilityTest, DelegateCanEndCollectionOfTexts) {
    struct Delegate : BarrierfreeDelegate {
        bool DispatchBarrierfreeEvent(UIComponent&, Event&) override { return true; }
    };
    Enable();
    // Follows middle_ among the children of outer_, and would add "after" if the collection went
    // on past middle_.
    Add<Labelled>(outer_, {0, 0, 5, 5}, L"after");
    middle_.SetBarrierfreeDelegate(std::make_shared<Delegate>());
    outer_.SendBarrierfreeEvent(Event::CLICKED, /*force=*/false);
    // Returning true ends the collection for the whole event: middle_, inner_ and the later
    // sibling are all missing, and only the text added before remains.
    EXPECT_EQ(TakeSentEvents().at(0).text, std::vector<std::wstring>{L"outer"});
}

TEST_F(AccessibilityTest, DelegateReplacesNodeInfo) {
    struct Provider : BarrierfreeNodeProvider {
        void FillBarrierfreeNodeInfo(int, BarrierfreeNodeInfo& info) override {
            info.name = L"own";
        }
    };
    struct Delegate : BarrierfreeDelegate {
        std::shared_ptr<BarrierfreeNodeProvider> GetBarrierfreeNodeProvider(UIComponent&) override {
            // Overriding this one function is enough, because the delegate's default
            // FillBarrierfreeNodeInfo leads to the provider.
            return std::make_shared<Provider>();
        }
    };
    Enable();
    middle_.SetBarrierfreeDelegate(std::make_shared<Delegate>());
    BarrierfreeNodeInfo info;
    middle_.FillBarrierfreeNodeInfo(info);
    EXPECT_EQ(info.name, L"own");
}

TEST_F(AccessibilityTest, HidingComponentWithAccessibilityFocusIsReported) {
    Enable();
    Perform(inner_.GetBarrierfreeComponentId(), BarrierfreeAction::SET_FOCUS);
    inner_.SetVisibility(UIComponent::INVISIBLE);
    // The list holds nothing else, so gaining the focus has sent no event of its own.
    EXPECT_EQ(TakeSentTypes(), std::vector<int>{Event::BARRIERFREE_FOCUS_CLEARED});
}

TEST_F(AccessibilityTest, UnknownActionsAndComponentsAreRefused) {
    Enable();
    constexpr int UNKNOWN_ACTION = 1;
    // Each of the two calls has one wrong argument: here the action with a valid id, below the id
    // with a valid action.
    EXPECT_FALSE(Perform(inner_.GetBarrierfreeComponentId(), UNKNOWN_ACTION));
    EXPECT_FALSE(Perform(AccessibilityClient::NO_COMPONENT_ID, BarrierfreeAction::SET_FOCUS));
}

TEST_F(AccessibilityTest, ServiceSetsAndClearsItsFocus) {
    Enable();
    const int id = inner_.GetBarrierfreeComponentId();
    EXPECT_TRUE(Perform(id, BarrierfreeAction::SET_FOCUS));
    // Is accepted, but does nothing: inner_ has the focus, not the root.
    EXPECT_TRUE(Perform(ROOT_ID, BarrierfreeAction::CLEAR_FOCUS));
    EXPECT_EQ(client_.GetFocusedComponent(), &inner_);

    // Starts empty, so that a callback that never runs differs from one that reports false.
    std::optional<bool> focused;
    inner_.SetBarrierfreeFocusCallback([&](UIComponent*, int, bool value) { focused = value; });
    EXPECT_TRUE(Perform(id, BarrierfreeAction::CLEAR_FOCUS));
    EXPECT_EQ(focused, false);
    EXPECT_EQ(client_.GetFocusedComponent(), nullptr);
}

}  // namespace
}  // namespace KIVO::QOR
