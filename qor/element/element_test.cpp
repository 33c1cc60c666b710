/*
 * Tests when elements notify their listeners, how a state selects a tint, and what happens when
 * elements, listeners or properties go away in the middle of a call. ChangeCounter stands for a
 * listener, and the tests compare its count with the number of real changes. The tests of parents
 * and parts run over a table of parent classes, two of them over each pairing, so a class added to
 * the table is covered by them. ReleaseAtEachCall repeats one operation and destroys an element at
 * a later listener call each time.
 */
#include "qor/element/element.h"

#include <algorithm>
#include <functional>
#include <memory>

#include "gtest/gtest.h"
#include "qor/element/crop_element.h"
#include "qor/element/flex_element.h"
#include "qor/element/image_animation_element.h"
#include "qor/element/inlaid_element.h"
#include "qor/element/layer_element.h"
#include "qor/element/state_element.h"
#include "qor/element/test_elements.h"
#include "testing/element_fixture.h"
#include "testing/host_owned.h"

namespace KIVO::QOR {
namespace {

// Pressed and focused satisfies both masks, so the order of adding decides and gives 1. Disabled
// is excluded by the first mask, which leaves 2.
TEST(UIStateColor, FirstMatchingMaskWins) {
    UIStateColor colors;
    colors.AddState({.required = STATE_PRESSED, .excluded = STATE_DISABLED}, 1);
    colors.AddState({.required = STATE_PRESSED}, 2);
    EXPECT_EQ(colors.GetColorOfState(STATE_PRESSED | STATE_FOCUSED), 1);
    EXPECT_EQ(colors.GetColorOfState(STATE_PRESSED | STATE_DISABLED), 2);
}

TEST(UIStateColor, FirstColourIsDefaultWithoutMatch) {
    UIStateColor colors;
    EXPECT_EQ(colors.GetColorOfState(0), UIStateColor::DEFAULT_COLOR);
    colors.AddState({.required = STATE_PRESSED}, 1);
    EXPECT_EQ(colors.GetColorOfState(0), 1);
    // A fallback that the caller passes takes precedence over the first colour.
    EXPECT_EQ(colors.GetColorOfState(0, /*fallback=*/7), 7);
}

// With the bit set, the exclusion fails; without it, the requirement fails. The function used here
// reports the missing match as an empty optional, not as a default colour.
TEST(UIStateColor, StateBothRequiredAndExcludedNeverMatches) {
    UIStateColor colors;
    colors.AddState({.required = STATE_CHECKED, .excluded = STATE_CHECKED}, 1);
    EXPECT_EQ(colors.GetColorOfStateIfSet(STATE_CHECKED), std::nullopt);
}

TEST(Element, SettersInvalidateOnlyForChanges) {
    Element element;
    ChangeCounter counter(element);
    element.AddAttributesChangedCallBack(&counter);  // ignored: it has added itself already
    element.SetAlpha(Element::MAX_ALPHA);            // as before
    // Each entry sets a value that differs from the one a new element has, so its first call is a
    // real change.
    const std::function<void()> changes[] = {
        [&] { element.SetAlpha(128); },
        [&] {
            element.SetBounds({1, 2, 3, 4});
        },
        [&] { element.SetVisible(false, /*restart=*/true); },
        [&] { element.SetLayoutDirection(LAYOUT_DIRECTION_RTL); },
        [&] { element.SetAutoMirror(true); },
        [&] { element.SetRank(Element::MAX_RANK); },
    };
    for (const auto& change : changes) {
        change();
        change();  // the same value again
        // Two calls must give one notification. The pointer difference is the index of the entry
        // that failed.
        EXPECT_EQ(counter.Take(), 1) << &change - changes;
    }
}

TEST(Element, AlphaIsEnabledByItsFirstChange) {
    Element element;
    element.SetAlpha(Element::MAX_ALPHA);  // as before
    EXPECT_FALSE(element.GetAlphaEnable());
    element.SetAlpha(128);
    EXPECT_TRUE(element.GetAlphaEnable());
}

TEST(Element, BoundsListenerIsCalledOnlyForNewBounds) {
    Element element;
    std::vector<RectT<int>> calls;
    element.SetBoundsCallback(
        [&](const Element*, const RectT<int>& bounds) { calls.push_back(bounds); });
    const RectT<int> bounds(1, 2, 3, 4);
    element.SetBounds(bounds);
    element.SetBounds(bounds);
    EXPECT_EQ(calls, std::vector{bounds});
}

// A parent that lays out its part causes changes in that part, and these must not come back as
// notifications to the parent's other listeners.
TEST(Element, SetSizeDoesNotNotifyOtherComponents) {
    Element part;
    InlaidElement inlaid(&part);
    inlaid.SetInlay(10, 10, 10, 10);
    ChangeCounter other(inlaid);
    inlaid.SetSize({60, 50});
    // The inlay of 10 on each side leaves 60 - 20 = 40 by 50 - 20 = 30, starting at (10, 10).
    EXPECT_EQ(part.GetBounds(), RectT<int>(10, 10, 40, 30));
    EXPECT_EQ(other.Take(), 0);

    // Shows that the listener is connected, so the zero above is not due to a missing link.
    part.Invalidate();
    EXPECT_EQ(other.Take(), 1);
}

TEST(Element, NewStateInvalidatesOnlyIfTintChanges) {
    Element element;
    ChangeCounter counter(element);
    UIStateColor tint;
    tint.AddState({STATE_PRESSED, 0}, 7);
    element.SetStateColor(tint);
    // Focused alone matches no mask and brings no tint. Pressed brings colour 7, and focus in
    // addition to it selects the same colour again, so nothing changes.
    for (const auto& [state, invalidations] :
         {std::pair{STATE_FOCUSED, 0}, {STATE_PRESSED, 1}, {STATE_PRESSED | STATE_FOCUSED, 0}}) {
        element.UpdateState(state);
        EXPECT_EQ(counter.Take(), invalidations) << state;
    }

    // With another blend mode, the same colour is another tint.
    element.SetBlendMode(SkBlendMode::kDst);
    // Discards whatever SetBlendMode itself reported, so that only the state update is counted.
    counter.Take();
    element.UpdateState(STATE_PRESSED);
    EXPECT_EQ(counter.Take(), 1);
}

// A refused value must leave the earlier one in place: the rank stays 7 and the direction stays 0.
TEST(Element, RefusesUnknownDirectionsAndRanks) {
    Element element;
    element.SetRankCallback([](int rank) { return rank == 7; });
    EXPECT_NE(CaptureLog([&] {
                  EXPECT_FALSE(element.SetLayoutDirection(-1));
              }).find("invalid layout direction -1"),
              std::string::npos);
    EXPECT_TRUE(element.SetRank(7));
    EXPECT_FALSE(element.SetRank(Element::MAX_RANK + 1));
    EXPECT_FALSE(element.SetRank(-1));
    EXPECT_EQ(element.GetRank(), 7);
    EXPECT_EQ(element.GetLayoutDirection(), 0);
}

// The hook is registered first and destroys the second listener while the element is still going
// through its listeners. The third must be reached all the same, so the loop over them has to cope
// with a list that shrinks.
TEST(Element, ListenerMayDestroyNextListener) {
    struct Hook : Element::AttributesChangedCallback {
        void OnAttributeChanged() override { action(); }
        std::function<void()> action;
    } hook;
    Element element;
    element.AddAttributesChangedCallBack(&hook);
    auto second = std::make_unique<ChangeCounter>(element);
    ChangeCounter third(element);
    // Set only now, when the second listener exists and no further setup can trigger the hook.
    hook.action = [&] { second.reset(); };

    element.Invalidate();

    EXPECT_EQ(third.Take(), 1);
}

class ElementTest : public ElementFixture {
protected:
    /// Tests that a listener may release elements during `operation`. Runs `operation` on a new
    /// element and two parts, again and again. Each time, another call of a listener releases one
    /// of the three. A sanitizer finds code that then uses a destroyed element.
    template <typename Kind>
    void ReleaseAtEachCall(void (*prepare)(Kind&, Element*, Element*),
                           void (*operation)(Kind&, Element*, Element*)) {
        int releases = 0;
        for (size_t releasedIndex = 0; releasedIndex < 3; releasedIndex++) {
            // Release the element at the first call of a listener, then at the second, and so on,
            // until a run has fewer calls.
            bool hasReleased = true;
            // An operation with two listener calls takes three runs for each released element: one
            // releases at call 0, one at call 1, and the last releases nothing and ends the loop.
            for (int releasingCall = 0; hasReleased; releasingCall++) {
                // Each run needs new elements, because the run before may have destroyed or
                // changed its own.
                HostOwned<Element> elements[] = {MakeHostOwned<Kind>(), MakeHostOwned<Element>(),
                                                 MakeHostOwned<Element>()};
                Kind& element = static_cast<Kind&>(*elements[0]);
                // Runs before the callbacks are set, so notifications from the preparation are not
                // counted.
                prepare(element, elements[1].get(), elements[2].get());
                int calls = 0;
                hasReleased = false;
                for (const auto& each : elements) {
                    each->SetInvalidateCallback([&] {
                        if (calls++ == releasingCall) {
                            elements[releasedIndex].reset();
                            hasReleased = true;
                            releases++;
                        }
                    });
                }
                operation(element, elements[1].get(), elements[2].get());
                // Tasks that the operation has posted run while the callbacks are still in place,
                // so listener calls made from them count as well.
                RunTasks();
                // The callbacks have to go before the direction changes below. Otherwise that
                // change could release an element and set hasReleased, and the loop would not end
                // where it should.
                for (const auto& each : elements) {
                    if (each != nullptr) {
                        each->SetInvalidateCallback({});
                    }
                }
                // `element` is a dangling reference once its owner is empty, so the owner is
                // checked first.
                if (elements[0] != nullptr) {
                    // The other direction calls all parts that the element still has.
                    element.SetLayoutDirection(1 - element.GetLayoutDirection());
                }
            }
        }
        // Fails if no listener was called at all, in which case the runs above would have tested
        // nothing.
        EXPECT_GT(releases, 0);
    }
};

TEST_F(ElementTest, TintChangesWithNextStateUpdate) {
    const auto shape = Solid(WHITE);
    Show(*shape);
    UIStateColor tint;
    tint.AddState({STATE_FOCUSED, 0}, static_cast<int>(RED));
    shape->SetStateColor(tint);
    EXPECT_TRUE(shape->HasFocusStateSpecified());
    EXPECT_TRUE(DrawsPixels({{5, 5, WHITE}}));

    // The tint is made during this update, with the blend mode of that moment. The new mode set
    // next therefore leaves the pixel red.
    shape->UpdateState(STATE_FOCUSED);
    shape->SetBlendMode(SkBlendMode::kDst);  // has no effect yet
    EXPECT_TRUE(DrawsPixels({{5, 5, RED}}));

    // Leaves the focused state and comes back to it, so that the tint is made again, now with
    // kDst.
    shape->UpdateState(0);
    EXPECT_TRUE(DrawsPixels({{5, 5, WHITE}}));
    shape->UpdateState(STATE_FOCUSED);
    EXPECT_TRUE(DrawsPixels({{5, 5, WHITE}}));  // kDst keeps the colour of the shape
}

/// A class of elements that have parts.
struct ParentClass {
    const char* name;
    std::function<std::unique_ptr<Element>()> create;
    std::function<void(Element& parent, Element& part)> addPart;
};

// Packs a class and its way of adding a part into a type-independent entry. `addPart` casts
// without a check, so its parent must come from `create` of the same entry. The callable is
// captured by copy, because the entry outlives this call.
template <typename Kind, typename AddPart>
ParentClass Describe(const char* name, AddPart addPart) {
    return {
        name, [] { return std::make_unique<Kind>(); },
        [addPart](Element& parent, Element& part) { addPart(static_cast<Kind&>(parent), &part); }};
}

std::vector<ParentClass> AllParentClasses() {
    // Takes the base class, so one function serves both kinds of wrapper below.
    const auto wrap = [](ElementWrapper& wrapper, Element* part) { wrapper.SetElement(part); };
    return {
        Describe<ElementContainer>(
            "container", [](auto& c, Element* part) { c.GetSharedProps()->AddChild(part); }),
        Describe<FrameAnimationElement>("frames",
                                        [](auto& f, Element* part) { f.AddFrame(part, 1); }),
        Describe<CropElement>("crop", wrap),
        Describe<InlaidElement>("inlaid", wrap),
        Describe<LayerElement>("stack", [](auto& s, Element* part) { s.AddElement(part); }),
    };
}

TEST_F(ElementTest, PartNotifiesPresentListenersOfOutermostParent) {
    for (const ParentClass& outer : AllParentClasses()) {
        // Five classes give 25 pairings, including each class within itself.
        for (const ParentClass& inner : AllParentClasses()) {
            SCOPED_TRACE(std::string(inner.name) + " in " + outer.name);
            Element part;
            int hostCalls = 0;
            part.SetInvalidateCallback([&] { hostCalls++; });
            const auto top = outer.create();
            const auto middle = inner.create();
            // This listener is present while the parts are added and leaves afterwards; `added`
            // does the opposite. The parts must therefore look up the listeners of the outermost
            // parent at each notification, not remember those from the time of adding.
            ChangeCounter removed(*top);
            inner.addPart(*middle, part);
            outer.addPart(*top, *middle);
            top->RemoveAttributesChangedCallBack(&removed);
            ChangeCounter added(*top);
            // Adding parts causes notifications of its own, so the counts start again here.
            removed.changes = hostCalls = 0;

            part.Invalidate();

            EXPECT_EQ(added.changes, 1);
            EXPECT_EQ(hostCalls, 1);
            EXPECT_EQ(removed.changes, 0);
        }
    }
}

TEST_F(ElementTest, ElementCannotContainItself) {
    for (const ParentClass& outer : AllParentClasses()) {
        for (const ParentClass& inner : AllParentClasses()) {
            SCOPED_TRACE(std::string(inner.name) + " in " + outer.name);
            const auto top = outer.create();
            const auto middle = inner.create();
            outer.addPart(*top, *middle);
            // Adding `top` would close a loop through two levels, and adding `middle` would make
            // it its own part.
            for (Element* part : {top.get(), middle.get()}) {
                const std::string log = CaptureLog([&] { inner.addPart(*middle, *part); });
                EXPECT_NE(log.find("[ERROR]"), std::string::npos);
                // One line break means that each refusal logs a single line.
                EXPECT_EQ(std::ranges::count(log, '\n'), 1);
            }
            EXPECT_FALSE(top->IsWithin(*middle));
        }
    }
}

TEST_F(ElementTest, OrderOfDestructionDoesNotMatter) {
    for (const ParentClass& parentClass : AllParentClasses()) {
        // The order must start sorted, since std::next_permutation stops after the last one in
        // sorted order. This way all 3 * 2 * 1 = 6 orders are tried, each with new objects.
        int order[] = {0, 1, 2};  // indices into `destroy`
        do {
            SCOPED_TRACE(parentClass.name);
            std::unique_ptr<Element> part = Solid(RED);
            auto parent = parentClass.create();
            auto listener = std::make_unique<ChangeCounter>(*parent);
            parentClass.addPart(*parent, *part);
            Show(*parent);
            const std::function<void()> destroy[] = {
                [&] { part.reset(); },
                [&] { parent.reset(); },
                [&] { listener.reset(); },
            };
            for (const int next : order) {
                destroy[next]();
                for (Element* remaining : {part.get(), parent.get()}) {
                    if (remaining != nullptr) {
                        remaining->UpdateState(STATE_PRESSED);
                        // Lowers the alpha by one each time, because setting the same value again
                        // would notify nobody.
                        remaining->SetAlpha(remaining->GetAlpha() - 1);
                    }
                }
                Draw();
                // Red comes from the part and is drawn through the parent, so the loss of either
                // leaves the screen black. If the listener goes first, both are still there and
                // nothing is checked yet.
                if (part == nullptr || parent == nullptr) {
                    EXPECT_TRUE(DrawsPixels({{5, 5, BLACK}}));
                }
            }
        } while (std::next_permutation(order, order + 3));
    }
}

/// For ReleaseAtEachCall. Mirrors the element.
template <typename Kind>
void Mirror(Kind& element, Element*, Element*) {
    // Both values differ from those of a new element. A part added later thus has to change its
    // direction, and a return to default properties changes the mirroring.
    element.SetLayoutDirection(LAYOUT_DIRECTION_RTL);
    element.SetAutoMirror(true);
}

/// For ReleaseAtEachCall. Replaces the element's properties by default ones, which belong to the
/// caller, and deletes these.
template <typename Kind>
void ReplaceProps(Kind& element, Element*, Element*) {
    delete element.SetSharedProps(/*props=*/nullptr, /*copy=*/false);
}

TEST_F(ElementTest, ListenerMayReleaseElementsDuringOperation) {
    using Frames = ImageAnimationElement;
    // ReleaseAtEachCall takes plain function pointers, so this lambda and those below must not
    // capture anything. That is also why the kind of element is named explicitly in each call.
    constexpr auto addFrames = [](Frames& frames, Element* a, Element* b) {
        frames.AddFrame(a, 10);
        frames.AddFrame(b, 10);
        frames.GetSharedProps()->exitFadeDuration = 10;
        frames.SetAlpha(100);
        frames.SelectElement(1);
        // Differs from the alpha of the container, so an operation that passes that alpha on makes
        // a real change, and the listener of the frame is called.
        b->SetAlpha(50);
    };
    ReleaseAtEachCall<Frames>(Mirror, [](auto& f, Element* a, Element*) { f.AddFrame(a, 10); });
    ReleaseAtEachCall<Frames>(
        addFrames, [](auto& f, Element*, Element*) { f.SetVisible(false, /*restart=*/true); });
    ReleaseAtEachCall<Frames>(addFrames, [](auto& f, Element*, Element*) { f.SkipAnimation(); });
    ReleaseAtEachCall<Frames>(addFrames,
                              [](auto& f, Element*, Element*) { f.SetAutoMirrored(true); });
    ReleaseAtEachCall<Frames>(addFrames, [](auto& f, Element*, Element*) { f.Start(); });
    ReleaseAtEachCall<Frames>(addFrames, ReplaceProps);
    ReleaseAtEachCall<StateElement>(Mirror,
                                    [](auto& s, Element* a, Element*) { s.AddState({}, a); });
    ReleaseAtEachCall<InlaidElement>(Mirror,
                                     [](auto& w, Element* a, Element*) { w.SetElement(a); });
    ReleaseAtEachCall<InlaidElement>(Mirror, ReplaceProps);
    ReleaseAtEachCall<CropElement>([](auto& crop, Element*, Element*) { crop.SetRank(5); },
                                   ReplaceProps);
    ReleaseAtEachCall<LayerElement>(Mirror, [](auto& s, Element* a, Element*) { s.AddElement(a); });
    ReleaseAtEachCall<LayerElement>(Mirror, [](auto& s, Element* a, Element* b) {
        s.AddElements({a, b});
    });
    // This kind gets no parts here. Releasing either of the other two elements only checks that it
    // does not matter.
    ReleaseAtEachCall<PixelMapElement>(Mirror, [](auto& p, Element*, Element*) {
        p.SetTileMode(/*horizontal=*/1, /*vertical=*/1);
    });
    ReleaseAtEachCall<PixelMapElement>(Mirror, ReplaceProps);
    ReleaseAtEachCall<FlexElement>(Mirror, ReplaceProps);
}

TEST_F(ElementTest, ListenerMayReplacePropsWhileFrameIsAdded) {
    FrameAnimationElement frames;
    HostOwned<Element::SharedProps> props;
    // AddFrame calls the frame's listener, and the properties hold the frames.
    const auto replaceProps = [&] {
        // Keeps the properties that `frames` now uses but does not own.
        props.reset(frames.SetSharedProps(/*props=*/nullptr, /*copy=*/false));
    };
    const auto deleteProps = [&] { props.reset(); };
    // The order matters: the second listener deletes the properties that the first one has stored
    // in `props`.
    const std::function<void()> listeners[] = {replaceProps, deleteProps};
    for (const auto& listener : listeners) {
        Element frame;
        frame.SetInvalidateCallback(listener);
        frames.AddFrame(&frame, 10);
        RunTasks();
        // In both runs, the properties in use when AddFrame began are no longer in use at the end,
        // so the frame must not show up in `frames`.
        EXPECT_EQ(frames.GetNumberOfFrames(), 0U);
    }
}

}  // namespace
}  // namespace KIVO::QOR
