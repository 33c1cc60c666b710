// Layouts inside layouts: what they come to must not depend on what happened before, nor what it
// costs on how deep they lie.
#include <iterator>

#include "qor/component/window_scene_manager.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/layout_kinds_fixture.h"
#include "testing/lists_of.h"

namespace KIVO::QOR {
namespace {

class NestedLayouts : public LayoutKindsFixture {
protected:
    using LayoutKindsFixture::MakeTresk;
    UITreskLayout& MakeTresk(unsigned mode, int orientation) {
        UITreskLayout& layout = MakeTresk(mode);
        layout.SetOrientation(orientation);
        return layout;
    }

    /// All that it makes is also listed.
    UIComponent& MakeTree(int depth) {
        const int kind = depth > 0 ? RandomBelow(LAYOUT_KIND_COUNT + 1) : LAYOUT_KIND_COUNT;
        if (kind == LAYOUT_KIND_COUNT) {
            return *tree_.emplace_back(
                &Make<Tile>(10 + 10 * RandomBelow(4), 10 + 10 * RandomBelow(4)));
        }
        UIComponentContainer& layout =
            kind == TRESK ? MakeTresk(1u << RandomBelow(10), RandomBelow(2)) : MakeLayout(kind);
        tree_.push_back(&layout);
        if (RandomBelow(4) == 0) {
            layout.SetPadding(1, 2, 3, 4);
        }
        for (int children = 1 + RandomBelow(3); children > 0; --children) {
            constexpr int SIZES[] = {MATCH_PARENT, MATCH_CONTENT, 10, 30};
            UIDirectionalLayoutConfig config(SIZES[RandomBelow(std::size(SIZES))],
                                             SIZES[RandomBelow(std::size(SIZES))]);
            config.weight = static_cast<float>(RandomBelow(4) / 3);
            layout.AddComponent(&MakeTree(depth - 1), &config);
        }
        return layout;
    }

    Areas LayOutTree() {
        Draw();
        Areas areas;
        for (const UIComponent* component : tree_) {
            areas.push_back(AreaOf(*component));
        }
        return areas;
    }

    std::vector<UIComponent*> tree_;
};

TEST_F(NestedLayouts, ComeToTheSameAsThoseThatAreLaidOutAnew) {
    for (int seed = 0; seed < 1000; ++seed) {
        random_.seed(seed);
        root_.RemoveRemoveAllComponents();
        tree_.clear();
        root_.AddComponent(&MakeTree(1 + RandomBelow(3)), MATCH_PARENT, MATCH_CONTENT);
        Window().Resize(SIZE, SIZE);
        LayOutTree();
        Window().Resize(SIZE - 10 * RandomBelow(2), SIZE - 10);
        tree_[RandomBelow(static_cast<int>(tree_.size()))]->RequestLayout();
        const Areas areas = LayOutTree();
        for (UIComponent* component : tree_) {
            component->RequestLayout();
        }
        ASSERT_EQ(areas, LayOutTree()) << "seed " << seed;
    }
}

TEST_F(NestedLayouts, AreAsHighBelowTheFirstScreenfulAndInEachRowAsAtTheTop) {
    using enum UITreskLayoutManager::Option;
    constexpr int WIDTH = SIZE;
    const auto make = [this](int kind, unsigned mode, int orientation, int depth) {
        UIComponentContainer* outermost = nullptr;
        UIComponentContainer* inner = nullptr;
        for (int i = 0; i < depth; ++i) {
            UIComponentContainer& layout =
                kind == TRESK ? MakeTresk(mode, orientation) : MakeLayout(kind);
            if (inner != nullptr) {
                inner->AddComponent(&layout, MATCH_PARENT, MATCH_CONTENT);
            } else {
                outermost = &layout;
            }
            inner = &layout;
            inner->AddComponent(&Make<Tile>(20, 30), MATCH_CONTENT, MATCH_CONTENT);
            inner->AddComponent(&Make<Tile>(20, 30), 20, 30);
            inner->AddComponent(&Make<UIComponent>(), 5, MATCH_PARENT);
        }
        const UIMarginLayoutConfig config(WIDTH, MATCH_CONTENT);
        outermost->SetLayoutConfig(&config);
        return outermost;
    };
    const auto heightIn = [this](UIComponent& list, UIComponent& layout) {
        root_.RemoveRemoveAllComponents();
        root_.AddComponent(&list, MATCH_PARENT, MATCH_PARENT);
        Draw();
        Draw();
        return layout.GetHeight();
    };
    const auto heightBelow = [&](int above, UIComponent& layout) {
        auto& column = Make<UIDirectionalLayout>();
        column.AddComponent(&Make<Tile>(), MATCH_PARENT, above);
        column.AddComponent(&layout);
        auto& scroll = Make<UIScrollView>();
        scroll.AddComponent(&column, MATCH_PARENT, MATCH_CONTENT);
        return heightIn(scroll, layout);
    };

    const auto expectSame = [&](int kind, unsigned mode, int orientation) {
        for (const int depth : {1, 2, 3}) {
            SCOPED_TRACE(testing::Message() << "kind " << kind << ", mode " << mode
                                            << ", orientation " << orientation << ", " << depth);
            const auto another = [&] { return make(kind, mode, orientation, depth); };
            const int height = heightBelow(0, *another());
            EXPECT_GE(height, 30);
            EXPECT_EQ(heightBelow(SIZE - 1, *another()), height);
            EXPECT_EQ(heightBelow(2 * SIZE, *another()), height);
            UIComponent& row = *another();
            EXPECT_EQ(heightIn(Make<ListComponentOf>(row), row), height);
            UIComponent& item = *another();
            EXPECT_EQ(heightIn(Make<ListContainerOf>(item), item), height);
        }
    };
    for (int kind = 0; kind < TRESK; ++kind) {
        expectSame(kind, 0, 0);
    }
    for (const unsigned mode :
         {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{HIDE}, unsigned{EQUALIZE}, unsigned{WEIGHT},
          unsigned{EXTEND}, EXTEND | EXTEND_REVEAL}) {
        expectSame(TRESK, mode, UILayoutManager::HORIZONTAL);
        expectSame(TRESK, mode, UILayoutManager::VERTICAL);
    }
}

TEST_F(NestedLayouts, MeasureALeafAFewTimesHoweverDeepItLies) {
    constexpr int DEPTH = 10;
    const auto countMeasures = [this](int kind, int padding, int width, int height) {
        root_.RemoveRemoveAllComponents();
        UIComponentContainer* inner = &root_;
        for (int i = 0; i < DEPTH; ++i) {
            UIComponentContainer& layout = MakeLayout(kind);
            layout.SetPadding(padding, padding, padding, padding);
            inner->AddComponent(&layout, width, height);
            inner = &layout;
        }
        Tile& leaf = Make<Tile>(10, 10);
        inner->AddComponent(&leaf, width, height);
        Draw();
        return leaf.measures;
    };
    for (int kind = 0; kind < TRESK; ++kind) {
        for (const int width : {MATCH_PARENT, MATCH_CONTENT}) {
            for (const int height : {MATCH_PARENT, MATCH_CONTENT}) {
                SCOPED_TRACE(testing::Message() << kind << ": " << width << " x " << height);
                const int most = kind == DEPENDENT || kind == BOXES ? 4 : 3;
                EXPECT_LE(countMeasures(kind, 0, width, height), most);
                // A stack measures a child that matches it first without its paddings, then with
                // them: each level adds sizes to those that the leaf is asked for.
                EXPECT_LE(countMeasures(kind, 1, width, height), kind == STACK ? 2 * DEPTH : most);
            }
        }
    }
}

TEST_F(NestedLayouts, AdaptiveBoxesAndTreskLayoutsInEachOtherCostWhatTheyHold) {
    using enum UITreskLayoutManager::Option;
    const auto countMeasures = [this](unsigned mode, int orientation, int size, bool boxes,
                                      int depth) {
        root_.RemoveRemoveAllComponents();
        UIComponentContainer* inner = &root_;
        int measures = 0;
        for (int i = 0; i < depth; ++i) {
            if (boxes) {
                auto& box = Make<UIAdaptiveBoxLayout>();
                inner->AddComponent(&box, size, size);
                inner = &box;
            }
            UITreskLayout& layout = MakeTresk(mode, orientation);
            layout.SetOnEstimateSizeCallback([&](uint32_t, uint32_t) {
                ++measures;
                return false;
            });
            if (mode == SCALE) {  // it scales them, too
                layout.SetPadding(1, 1, 1, 1);
            }
            inner->AddComponent(&layout, size, size);
            inner = &layout;
            UITreskLayoutConfig config;
            config.hidePriority = 1;
            inner->AddComponent(&Make<Tile>(1, 1), &config);
        }
        Draw();
        return measures;
    };
    for (const unsigned mode :
         {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{HIDE}, unsigned{EQUALIZE}, unsigned{WEIGHT},
          unsigned{EXTEND}, EXTEND | EXTEND_REVEAL, HORIZONTAL_STRETCH | VERTICAL_STRETCH}) {
        for (const int orientation : {UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL}) {
            for (const int size : {MATCH_PARENT, MATCH_CONTENT}) {
                for (const bool boxes : {false, true}) {
                    const auto count = [&](int depth) {
                        return countMeasures(mode, orientation, size, boxes, depth);
                    };
                    EXPECT_LE(count(12), 10 * count(6))
                        << "mode " << mode << ", orientation " << orientation << ", size " << size
                        << ", boxes " << boxes;
                }
            }
        }
    }
}

TEST_F(NestedLayouts, DependentLayoutsBesideACentredChildSeldomMeasureInVain) {
    using enum UIDependentLayoutConfig::Property;
    constexpr int WINDOW = 1000;
    const auto countMeasures = [this](int rule, int size, int content, int margin, int depth) {
        UIDependentLayoutConfig centred(MATCH_CONTENT, MATCH_CONTENT);
        centred.AddRule(CENTER_IN_PARENT, UIDependentLayoutConfig::RULE_TRUE);
        UIDependentLayoutConfig tied(size, MATCH_CONTENT);
        tied.AddRule(rule, 1);
        tied.SetMargins(margin, margin, margin, margin);
        Tile& leaf = Make<Tile>(content, content);
        UIComponent* outermost = &leaf;
        for (int i = 0; i < depth; ++i) {
            auto& layout = Make<UIDependentLayout>();
            Tile& anchor = Make<Tile>(5, 5);
            anchor.SetId(1);
            layout.AddComponent(&anchor, &centred);
            layout.AddComponent(outermost, &tied);
            outermost = &layout;
        }
        outermost->Measure(Exactly(WINDOW), AtMost(WINDOW));
        return leaf.measures;
    };
    for (const int rule : {LEFT_OF, RIGHT_OF, ABOVE, BELOW, ALIGN_LEFT, ALIGN_TOP}) {
        for (const int size : {MATCH_PARENT, MATCH_CONTENT}) {
            for (const int content : {10, 2 * WINDOW}) {
                SCOPED_TRACE(testing::Message() << rule << ": " << size << ", " << content);
                EXPECT_LE(countMeasures(rule, size, content, 0, 9), 50);
                EXPECT_LE(countMeasures(rule, size, content, 1, 9), 300);
            }
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
