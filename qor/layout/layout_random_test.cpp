// Changes random trees of layouts, and compares them with new trees that have the same properties.
#include <algorithm>
#include <chrono>
#include <memory>

#include "gtest/gtest.h"
#include "qor/animation/function_interpolator.h"
#include "qor/animation/ui_component_transition.h"
#include "qor/component/drag_jni_listener.h"
#include "qor/component/window_scene_manager.h"
#include "qor/label/ui_text.h"
#include "qor/layout/tresk/ui_tresk_layout_config.h"
#include "qor/transition/transition_fade.h"
#include "qor/transition/transition_scene.h"
#include "qor/transition/transition_scheduler.h"
#include "qor/widget/image/ui_image.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/box_paint.h"
#include "testing/layout_kinds_fixture.h"
#include "testing/lists_of.h"
#include "testing/touch_player.h"

namespace KIVO::QOR {
namespace {

class RandomLayouts : public LayoutKindsFixture {
protected:
    /// What a node can be, besides the kinds of layouts. SCROLL and those after it have one child.
    enum Kind {
        TILE = LAYOUT_KIND_COUNT,
        TEXT,
        PICTURE,
        SCROLL,
        LIST_COMPONENT,
        LIST_CONTAINER,
        KIND_COUNT
    };

    /// All properties of a component and of its layout configuration, for parents of any kind.
    struct Node {
        int kind = TILE;
        int id = 0;
        unsigned treskOption = 0;
        int variant = 0;  // from 0 to 4; the functions below say what it means
        int direction = LAYOUT_DIRECTION_INHERIT;
        bool hidden = false;
        Vector2<int> content;
        Sides padding;
        Vector2<int> size;
        Sides margins;
        bool relativeMargins = false;
        float weight = 0;
        uint64_t alignment = 0;
        Table::Spec column;
        Table::Spec row;
        std::vector<std::pair<size_t, int>> rules;
        std::vector<std::unique_ptr<Node>> children;
        Vector2<float> translation;
        UIComponent* component = nullptr;

        /// Returns the number of columns of this table or adaptive box.
        int GetColumns() const { return variant; }
        /// Returns whether this tresk layout is a row, and not a column.
        bool IsTreskRow() const { return variant % 2 != 0; }
        /// Returns whether this child of a tresk layout has ratios.
        bool HasTreskRatios() const { return variant == 4; }
    };

    RandomLayouts() { paint_.SetTextSize(10); }

    /// Returns true in one of `times` cases, on average.
    bool OneIn(int times) { return RandomBelow(times) == 0; }
    template <typename T, size_t N>
    T OneOf(const T (&values)[N]) {
        return values[RandomBelow(N)];
    }

    // The model. ----------------------------------------------------------------------------------

    /// Changes a random property.
    void Change(Node& node, int parentKind) {
        switch (RandomBelow(5)) {
            case 0:
                node.hidden = !node.hidden;
                break;
            case 1:
                node.padding = OneIn(2) ? Sides()
                                        : Sides{RandomBelow(5), RandomBelow(5), RandomBelow(5),
                                                RandomBelow(5)};
                node.variant = RandomBelow(5);
                break;
            case 2:
                node.direction = OneOf({int{LAYOUT_DIRECTION_INHERIT}, int{LAYOUT_DIRECTION_LTR},
                                        int{LAYOUT_DIRECTION_RTL}});
                break;
            case 3:
                node.content = {10 * RandomBelow(5), 10 * RandomBelow(5)};
                break;
            default:
                ChangeConfig(node, parentKind);
        }
    }

    void ChangeConfig(Node& node, int parentKind) {
        node.size = {OneOf({int{MATCH_PARENT}, int{MATCH_CONTENT}, int{MATCH_CONTENT}, 10, 30}),
                     OneOf({int{MATCH_PARENT}, int{MATCH_CONTENT}, int{MATCH_CONTENT}, 10, 30})};
        node.margins = OneIn(2)
                           ? Sides()
                           : Sides{RandomBelow(5), RandomBelow(5), RandomBelow(5), RandomBelow(5)};
        node.relativeMargins = OneIn(2);
        node.weight = RandomBelow(6) < 4 ? 0.0f : 1.0f;
        node.alignment = OneOf({uint64_t{0}, uint64_t{GRAVITY_CENTER}, uint64_t{GRAVITY_END},
                                uint64_t{GRAVITY_BOTTOM | GRAVITY_RIGHT}});
        const auto spec = [&] {
            return Table::Spec::SpecFn(/*start=*/OneIn(3) ? RandomBelow(5) : Table::UNDEFINED,
                                       /*size=*/RandomBelow(6) < 3 ? 1 : 2,
                                       static_cast<Table::Alignment>(RandomBelow(9)),
                                       /*weight=*/RandomBelow(8) < 6 ? 0.0f : 1.0f);
        };
        node.column = spec();
        node.row = spec();
        node.rules.clear();
        const int ruleCount = parentKind == DEPENDENT ? RandomBelow(4) : 0;
        for (int i = 0; i < ruleCount; ++i) {
            const size_t rule = RandomBelow(UIDependentLayoutConfig::RULE_COUNT);
            // These rules place a component beside a sibling, the anchor. The others need only the
            // parent.
            const bool hasAnchor = rule < UIDependentLayoutConfig::ALIGN_PARENT_TOP ||
                                   (rule >= UIDependentLayoutConfig::START_OF &&
                                    rule <= UIDependentLayoutConfig::ALIGN_END);
            int value = UIDependentLayoutConfig::RULE_TRUE;
            if (hasAnchor) {
                // The anchor is an earlier sibling, since the result of a cycle would be arbitrary.
                // The first child has none, and 0 removes the rule.
                value = node.id > 1 ? 1 + RandomBelow(node.id - 1) : 0;
            }
            node.rules.emplace_back(rule, value);
        }
    }

    std::unique_ptr<Node> MakeNode(int depth, int id, int parentKind) {
        auto node = std::make_unique<Node>();
        // Leaves are tiles, texts and pictures. A tree that is animated has no lists.
        node->kind = depth > 0 ? RandomBelow(animates_ ? LIST_COMPONENT : KIND_COUNT)
                               : TILE + RandomBelow(3);
        node->id = id;
        // Any option but those that stretch: their result depends on the previous frame.
        using enum UITreskLayoutManager::Option;
        do {
            node->treskOption = 1u << RandomBelow(10);
        } while ((node->treskOption & (HORIZONTAL_STRETCH | VERTICAL_STRETCH)) != 0);
        node->content = {10 + 10 * RandomBelow(4), 10 + 10 * RandomBelow(4)};
        node->variant = RandomBelow(5);
        ChangeConfig(*node, parentKind);
        const int childCount = IsLayout(*node) ? 1 + RandomBelow(5) : node->kind >= SCROLL ? 1 : 0;
        for (int i = 0; i < childCount; ++i) {
            node->children.push_back(MakeNode(depth - 1, i + 1, node->kind));
        }
        return node;
    }

    // The components. -----------------------------------------------------------------------------

    UIComponent& Create(const Node& node) {
        if (node.kind == TILE) {
            return animates_ ? MakeDraggable() : Make<Tile>();
        }
        if (node.kind == TEXT) {
            return Make<UIText>(&paint_);
        }
        if (node.kind == PICTURE) {
            return Make<UIImage>();
        }
        UIComponentContainer& layout = node.kind == SCROLL  ? Make<UIScrollView>()
                                       : node.kind == TRESK ? MakeTresk(node.treskOption)
                                                            : MakeLayout(node.kind);
        if (animates_) {
            layout.SetComponentTransition(&Make<UIComponentTransition>());
        }
        return layout;
    }

    Tile& MakeDraggable() {
        Tile& tile = Make<Tile>();
        DragJniListener drag;
        drag.onDown = drag.onStart = drag.onEnd = drag.onCancel = [](auto&&...) {};
        drag.onUpdate = [](UIComponent* tile, const DragInfo& info) {
            tile->SetTranslationX(tile->GetTranslationX() + static_cast<float>(info.deltaX));
            tile->SetTranslationY(tile->GetTranslationY() + static_cast<float>(info.deltaY));
        };
        tile.SetOnDragCallback(UIComponent::DragMode::BOTH, drag);
        return tile;
    }

    template <typename Config>
    void SetConfig(const Node& node, Config config) {
        const auto [left, top, right, bottom] = node.margins;
        if (node.relativeMargins) {
            config.SetMarginsRelative(left, top, right, bottom);
        } else {
            config.SetMargins(left, top, right, bottom);
        }
        node.component->SetLayoutConfig(&config);
    }

    void Configure(const Node& node, int parentKind) {
        if (parentKind == TABLE) {
            UITableLayoutConfig config(node.size.x, node.size.y);
            config.columnSpec = node.column;
            config.rowSpec = node.row;
            SetConfig(node, config);
        } else if (parentKind == DEPENDENT) {
            UIDependentLayoutConfig config(node.size.x, node.size.y);
            for (const auto& [rule, anchor] : node.rules) {
                config.AddRule(rule, anchor);
            }
            SetConfig(node, config);
        } else if (parentKind == STACK || parentKind == SCROLL) {
            UIStackLayoutConfig config(node.size.x, node.size.y);
            config.alignment = node.alignment;
            SetConfig(node, config);
        } else if (parentKind == BOXES) {
            UIAdaptiveBoxLayoutConfig config(node.size.x, node.size.y);
            config.alignment = node.alignment;
            SetConfig(node, config);
        } else if (parentKind == TRESK) {
            UITreskLayoutConfig config(node.size.x, node.size.y);
            config.weight = node.weight;
            if (node.HasTreskRatios()) {
                config.widthScaleRatio = config.heightScaleRatio = 0.5f;
                config.weightRatio = 0.25f;
            }
            SetConfig(node, config);
        } else {
            UIDirectionalLayoutConfig config(node.size.x, node.size.y);
            config.weight = node.weight;
            config.alignment = node.alignment;
            SetConfig(node, config);
        }
    }

    /// Gives the component the properties of the node.
    void Apply(const Node& node, int parentKind) {
        UIComponent& component = *node.component;
        component.SetId(node.id);
        component.SetTranslationX(node.translation.x);
        component.SetTranslationY(node.translation.y);
        component.SetVisibility(node.hidden ? UIComponent::HIDDEN : UIComponent::VISIBLE);
        // What scrolls runs from left to right, so that it starts at the offset 0.
        component.SetLayoutDirection(node.kind >= SCROLL ? LAYOUT_DIRECTION_LTR : node.direction);
        component.SetPadding(node.padding.left, node.padding.top, node.padding.right,
                             node.padding.bottom);
        if (auto* tile = dynamic_cast<Tile*>(&component); tile && tile->content != node.content) {
            tile->content = node.content;
            tile->RequestLayout();
        }
        if (auto* text = QorDynamicCast<UIText>(&component)) {
            text->SetMultipleLine(true, /*updateConversion=*/false);
            text->SetText(std::u16string(node.content.x / 10, u'A') + u" " +
                          std::u16string(node.content.y / 10, u'A'));
        }
        if (auto* image = QorDynamicCast<UIImage>(&component)) {
            auto& picture = Make<ShapeElement>();
            picture.SetShapeSize(node.content.x, node.content.y);
            image->SetElement(&picture);
        }
        if (auto* table = QorDynamicCast<UITableLayout>(&component)) {
            if (table->GetConfiguredColumnCount() != node.GetColumns()) {
                table->SetColumnCount(node.GetColumns());
            }
        }
        if (auto* boxes = QorDynamicCast<UIAdaptiveBoxLayout>(&component)) {
            boxes->ClearAdaptiveRules();
            boxes->AddAdaptiveRule(0, INT_MAX, node.GetColumns());
        }
        if (auto* tresk = QorDynamicCast<UITreskLayout>(&component)) {
            tresk->SetOrientation(node.IsTreskRow() ? UILayoutManager::HORIZONTAL
                                                    : UILayoutManager::VERTICAL);
        }
        Configure(node, parentKind);
    }

    /// Creates the component of the node, and those below it.
    UIComponent& Build(Node& node, int parentKind) {
        if (IsList(node)) {  // its constructor takes the row
            UIComponent& row = Build(*node.children.front(), node.kind);
            node.component = node.kind == LIST_COMPONENT
                                 ? static_cast<UIComponent*>(&Make<ListComponentOf>(row))
                                 : &Make<ListContainerOf>(row);
            Apply(node, parentKind);
            return *node.component;
        }
        node.component = &Create(node);
        Apply(node, parentKind);
        for (const std::unique_ptr<Node>& child : node.children) {
            AddChild(node, *child);
        }
        return *node.component;
    }

    void AddChild(Node& parent, Node& child) {
        auto& container = *QorDynamicCast<UIComponentContainer>(parent.component);
        container.AddComponent(&Build(child, parent.kind));
    }

    // The tree. -----------------------------------------------------------------------------------

    /// Appends each node with its parent, which is null for the root.
    static void CollectNodes(Node& node, Node* parent, std::vector<std::pair<Node*, Node*>>& all) {
        all.emplace_back(&node, parent);
        for (const std::unique_ptr<Node>& child : node.children) {
            CollectNodes(*child, &node, all);
        }
    }
    static std::vector<std::pair<Node*, Node*>> GetNodes(Node& root) {
        std::vector<std::pair<Node*, Node*>> all;
        CollectNodes(root, nullptr, all);
        return all;
    }

    /// Appends the area of each component that is not hidden. In a list without a size, the areas
    /// are empty: it does not lay out its rows.
    static void CollectAreas(const Node& node, Areas& areas, bool isLaidOut = true) {
        if (node.hidden) {
            return;
        }
        const Area area = AreaOf(*node.component);
        areas.push_back(isLaidOut ? area : Area());
        const bool isEmptyList =
            node.kind == LIST_COMPONENT && (area.width <= 0 || area.height <= 0);
        for (const std::unique_ptr<Node>& child : node.children) {
            CollectAreas(*child, areas, isLaidOut && !isEmptyList);
        }
    }

    std::pair<Node*, Node*> PickFrom(Node& root) {
        const auto all = GetNodes(root);
        return all[RandomBelow(static_cast<int>(all.size()))];
    }

    static bool IsLayout(const Node& node) { return node.kind < TILE; }
    static bool IsList(const Node& node) { return node.kind > SCROLL; }

    /// Moves the last child of `from` to a random layout. In half of the cases, the root changes
    /// while the child has no parent.
    void MoveLastChild(Node& root, Node& from) {
        moveAnimator_.End();  // a component that leaves the window would stay displaced
        std::unique_ptr<Node> moved = std::move(from.children.back());
        from.children.pop_back();
        UIComponent& component = *moved->component;
        component.GetParent()->RemoveComponent(&component);
        if (OneIn(2)) {
            Change(root, STACK);
            Apply(root, STACK);
            Draw();
        }
        Node* to = PickFrom(root).first;
        to = IsLayout(*to) ? to : &from;
        moved->id = static_cast<int>(to->children.size()) + 1;
        ChangeConfig(*moved, to->kind);
        Apply(*moved, to->kind);
        QorDynamicCast<UIComponentContainer>(to->component)->AddComponent(&component);
        to->children.push_back(std::move(moved));
    }

    void ChangeSomething(Node& root) {
        const auto [node, parent] = PickFrom(root);
        const bool isLayout = IsLayout(*node);
        if (isLayout && !node->children.empty() && OneIn(4)) {
            MoveLastChild(root, *node);
        } else if (isLayout && OneIn(4)) {
            node->children.push_back(
                MakeNode(RandomBelow(2), static_cast<int>(node->children.size()) + 1, node->kind));
            AddChild(*node, *node->children.back());
        } else if (isLayout && !node->children.empty() && OneIn(3)) {
            auto& container = *QorDynamicCast<UIComponentContainer>(node->component);
            container.RemoveComponent(node->children.back()->component);
            node->children.pop_back();
        } else {
            const int parentKind = parent != nullptr ? parent->kind : STACK;
            Change(*node, parentKind);
            Apply(*node, parentKind);
        }
    }

    /// Shows the tree with new components, and nothing else.
    void Show(Node& tree) {
        root_.RemoveRemoveAllComponents();
        auto& stage = Make<UIStackLayout>();
        root_.AddComponent(&stage, MATCH_PARENT, MATCH_PARENT);
        stage.AddComponent(&Build(tree, STACK));
    }

    /// Does something that moves components without a layout, such as a drag, an animation or a
    /// scroll. Layout animations may be moving them too.
    void MoveSomething(Node& root) {
        UIComponent& component = *PickFrom(root).first->component;
        switch (RandomBelow(6)) {
            case 0:
                component.SetTranslationX(static_cast<float>(RandomBelow(2) * 15));
                component.SetTranslationY(static_cast<float>(RandomBelow(2) * 15));
                break;
            case 1:
                Window().Resize(SIZE - 10 * RandomBelow(3), SIZE - 10 * RandomBelow(3));
                break;
            case 2:
                if (!moveAnimator_.IsRunning()) {
                    moveAnimator_.SetTarget(&component);
                    moveAnimator_.SetDuration(50 + RandomBelow(200));
                    moveAnimator_.Start();
                }
                break;
            case 3:
                if (IsInstanceOf<UIScrollView>(&component)) {
                    component.ScrollTo(RandomBelow(50), RandomBelow(50));
                }
                break;
            case 4:
                if (auto* page = QorDynamicCast<UIComponentContainer>(root.component)) {
                    SwitchScenesAndBack(*page);
                }
                break;
            default:
                Drag(
                    {static_cast<float>(RandomBelow(SIZE)), static_cast<float>(RandomBelow(SIZE))});
        }
    }

    void SwitchScenesAndBack(UIComponentContainer& page) {
        moveAnimator_.End();  // a component that leaves the window would stay displaced
        Transition* const effects[] = {&Make<Transition>(), &Make<TransitionFade>()};
        TransitionScheduler scheduler;
        scheduler.SetTransition(effects[RandomBelow(2)]);
        UIComponentContainer& stage = *page.GetParent();
        for (UIComponentContainer* next : {&Make<UIComponentContainer>(), &page}) {
            TransitionScene scene(&stage, next);
            scheduler.StartTransition(&scene);
            Tick(std::chrono::milliseconds(RandomBelow(3) * RandomBelow(300)));
        }
    }

    void Drag(Vector2<float> finger) {
        touch_.Down(finger);
        for (int i = RandomBelow(9); i > 0; --i) {
            finger += {static_cast<float>(RandomBelow(30)), static_cast<float>(RandomBelow(30))};
            touch_.Move(finger);
            Tick(std::chrono::milliseconds(RandomBelow(90)));
        }
        touch_.Up();
    }

    /// Checks that no animation has left a trace. Scrolls everything back to its start, where a new
    /// tree begins.
    void ExpectAtRest(Node& tree) {
        for (const auto& [node, parent] : GetNodes(tree)) {
            UIComponent& component = *node->component;
            // The parent can be the box of an adaptive box layout, which has no node of its own.
            const UIComponent* const atRest[] = {&component, component.GetParent()};
            for (const UIComponent* each : atRest) {
                EXPECT_EQ(each->GetContentPosition(), each->GetTranslatedPosition());
                EXPECT_EQ(each->GetLayerGroup().GetAlpha(), 1);
                EXPECT_EQ(each->GetLayerGroup().GetScaleX(), 1);
            }
            component.ScrollTo(0, 0);
        }
    }

    /// Stores where drags and animations have left the components, for the new tree.
    static void StoreTranslations(Node& tree) {
        for (const auto& [node, parent] : GetNodes(tree)) {
            node->translation = {node->component->GetTranslationX(),
                                 node->component->GetTranslationY()};
        }
    }

    /// Draws a few frames, until everything is in its place. Returns the areas of the components.
    Areas LayOut(Node& tree) {
        for (int frame = 0; frame < 3; ++frame) {
            Draw();
            for (const auto& [node, parent] : GetNodes(tree)) {
                if (IsList(*node)) {
                    // A list keeps its rows in place when they change: scroll back to its start.
                    node->component->ScrollBy(0, -SIZE);
                }
            }
        }
        Draw();
        Areas areas;
        CollectAreas(tree, areas);
        return areas;
    }

    void ExpectSameAsNewTree(Node& tree) {
        Areas changed = LayOut(tree);
        animates_ = false;  // the new components need no transitions and no drags
        Show(tree);
        const Areas fresh = LayOut(tree);

        ASSERT_EQ(changed.size(), fresh.size());
        // Adaptive boxes do not lay out what does not fit. In the changed tree, such a component
        // may still have its last area.
        for (size_t i = 0; i < fresh.size(); ++i) {
            if (fresh[i] == Area{0, 0, 0, 0}) {
                changed[i] = fresh[i];
            }
        }
        ASSERT_EQ(changed, fresh);
    }

    QORPaint paint_ = Testing::MakeBoxPaint();
    TouchPlayer touch_{Window()};
    ViewPropertyAnimator moveAnimator_;  // moves a component by 20 pixels, and back
    /// Set while new trees are animated: their layouts have transitions, their tiles can be
    /// dragged.
    bool animates_ = false;
};

TEST_F(RandomLayouts, AfterChangesEqualNewLayoutsWithSameProperties) {
    for (int seed = 0; seed < 300 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        const std::unique_ptr<Node> tree = MakeNode(1 + RandomBelow(3), /*id=*/1, STACK);
        Show(*tree);
        for (int change = 0; change < 6; ++change) {
            if (!OneIn(3)) {
                Draw();
            }
            ChangeSomething(*tree);
        }
        ExpectSameAsNewTree(*tree);
    }
}

TEST_F(RandomLayouts, AfterChangesDuringAnimationsEqualNewLayouts) {
    moveAnimator_.MoveByX(20);
    moveAnimator_.MoveByY(-20);
    moveAnimator_.SetInterpolator(std::make_shared<FunctionInterpolator>(
        [](float fraction) { return 2 * std::min(fraction, 1 - fraction); }));
    for (int seed = 0; seed < 150 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        Window().Resize(SIZE, SIZE);
        animates_ = true;
        const std::unique_ptr<Node> tree = MakeNode(1 + RandomBelow(3), /*id=*/1, STACK);
        Show(*tree);
        for (int change = 0; change < 8; ++change) {
            Tick(std::chrono::milliseconds(RandomBelow(3) * RandomBelow(200)));
            OneIn(2) ? ChangeSomething(*tree) : MoveSomething(*tree);
        }
        // Lets all animations end.
        for (int i = 0; i < 8; ++i) {
            Tick(std::chrono::milliseconds(700));
        }
        ExpectAtRest(*tree);
        StoreTranslations(*tree);
        ExpectSameAsNewTree(*tree);
    }
}

}  // namespace
}  // namespace KIVO::QOR
