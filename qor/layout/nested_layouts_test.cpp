// Layouts inside layouts. Their result must not depend on earlier layouts, and the number of
// measures must not multiply with each level.
#include <iterator>

#include "gtest/gtest.h"
#include "qor/component/window_scene_manager.h"
#include "qor/widget/scroll/ui_scroll_view.h"
#include "testing/layout_kinds_fixture.h"
#include "testing/lists_of.h"

namespace KIVO::QOR {
namespace {

class NestedLayouts : public LayoutKindsFixture {
protected:
    using LayoutKindsFixture::MakeTresk;
    UITreskLayout& MakeTresk(unsigned options, int orientation) {
        UITreskLayout& layout = MakeTresk(options);
        layout.SetOrientation(orientation);
        return layout;
    }

    /// Makes a random tree of layouts with tiles as leaves, and appends its components to tree_.
    UIComponent& MakeTree(int depth) {
        constexpr int TILE = LAYOUT_KIND_COUNT;  // follows the kinds of layouts
        const int kind = depth > 0 ? RandomBelow(TILE + 1) : TILE;
        if (kind == TILE) {
            return *tree_.emplace_back(
                &Make<Tile>(10 + 10 * RandomBelow(4), 10 + 10 * RandomBelow(4)));
        }
        // A tresk layout has one of the 10 options, and is a row or a column.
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
            config.weight = RandomBelow(4) < 3 ? 0.0f : 1.0f;
            layout.AddComponent(&MakeTree(depth - 1), &config);
        }
        return layout;
    }

    /// Draws a frame, and returns the areas of the components in tree_.
    Areas LayOutTree() {
        Draw();
        Areas areas;
        for (const UIComponent* component : tree_) {
            areas.push_back(AreaOf(*component));
        }
        return areas;
    }

    /// Makes `depth` layouts, one inside the other, and returns the outermost. Each has three other
    /// children: one has the size of its content, one a fixed size, and one the height of the
    /// layout. Only tresk layouts use the options and the orientation.
    UIComponentContainer& MakeNested(int kind, unsigned options, int orientation, int depth) {
        UIComponentContainer* outermost = nullptr;
        UIComponentContainer* inner = nullptr;
        for (int i = 0; i < depth; ++i) {
            UIComponentContainer& layout =
                kind == TRESK ? MakeTresk(options, orientation) : MakeLayout(kind);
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
        const UIMarginLayoutConfig config(SIZE, MATCH_CONTENT);
        outermost->SetLayoutConfig(&config);
        return *outermost;
    }

    /// Returns the height of `layout` in `holder`, a list or a scroll view that fills the window.
    int GetHeightIn(UIComponent& holder, UIComponent& layout) {
        root_.RemoveRemoveAllComponents();
        root_.AddComponent(&holder, MATCH_PARENT, MATCH_PARENT);
        Draw();
        return layout.GetHeight();
    }

    /// Returns the height of `layout` in a scroll view, below a tile with the height `above`.
    int GetHeightBelow(int above, UIComponent& layout) {
        auto& column = Make<UIDirectionalLayout>();
        column.AddComponent(&Make<Tile>(), MATCH_PARENT, above);
        column.AddComponent(&layout);
        auto& scroll = Make<UIScrollView>();
        scroll.AddComponent(&column, MATCH_PARENT, MATCH_CONTENT);
        return GetHeightIn(scroll, layout);
    }

    std::vector<UIComponent*> tree_;
};

TEST_F(NestedLayouts, GiveSameResultInPartialAndFullLayout) {
    for (int seed = 0; seed < 1000; ++seed) {
        random_.seed(seed);
        root_.RemoveRemoveAllComponents();
        tree_.clear();
        root_.AddComponent(&MakeTree(1 + RandomBelow(3)), MATCH_PARENT, MATCH_CONTENT);
        Window().Resize(SIZE, SIZE);
        LayOutTree();

        // This layout can reuse what components without a request have measured before.
        Window().Resize(SIZE - 10 * RandomBelow(2), SIZE - 10);
        tree_[RandomBelow(static_cast<int>(tree_.size()))]->RequestLayout();
        const Areas areas = LayOutTree();

        // This layout measures everything again.
        for (UIComponent* component : tree_) {
            component->RequestLayout();
        }
        ASSERT_EQ(areas, LayOutTree()) << "seed " << seed;
    }
}

TEST_F(NestedLayouts, AreEquallyHighAnywhereInScrollViewAndInLists) {
    using enum UITreskLayoutManager::Option;
    const auto expectSameHeight = [&](int kind, unsigned options, int orientation) {
        for (const int depth : {1, 2, 3}) {
            SCOPED_TRACE(testing::Message()
                         << "kind " << kind << ", options " << options << ", orientation "
                         << orientation << ", depth " << depth);
            const auto makeAnother = [&]() -> UIComponent& {
                return MakeNested(kind, options, orientation, depth);
            };
            const int height = GetHeightBelow(0, makeAnother());
            EXPECT_GE(height, 30);  // the height of a tile
            // The layout begins in the last row of the window, and then far below it.
            EXPECT_EQ(GetHeightBelow(SIZE - 1, makeAnother()), height);
            EXPECT_EQ(GetHeightBelow(2 * SIZE, makeAnother()), height);
            UIComponent& row = makeAnother();
            EXPECT_EQ(GetHeightIn(Make<ListComponentOf>(row), row), height);
            UIComponent& item = makeAnother();
            EXPECT_EQ(GetHeightIn(Make<ListContainerOf>(item), item), height);
        }
    };
    for (int kind = 0; kind < TRESK; ++kind) {
        expectSameHeight(kind, /*options=*/0, /*orientation=*/0);
    }
    for (const unsigned options :
         {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{HIDE}, unsigned{EQUALIZE}, unsigned{WEIGHT},
          unsigned{EXTEND}, EXTEND | EXTEND_REVEAL}) {
        expectSameHeight(TRESK, options, UILayoutManager::HORIZONTAL);
        expectSameHeight(TRESK, options, UILayoutManager::VERTICAL);
    }
}

TEST_F(NestedLayouts, MeasureDeepLeafOnlyFewTimes) {
    constexpr int DEPTH = 10;
    // Nests layouts of one kind, and counts how often the child of the innermost one is measured.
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
                // If each level doubled the number, it would be 1024. Dependent layouts and
                // adaptive boxes need up to 4 measures today. The others need a single one, and the
                // limit of 3 leaves them some room.
                const int limit = kind == DEPENDENT || kind == BOXES ? 4 : 3;
                EXPECT_LE(countMeasures(kind, /*padding=*/0, width, height), limit);
                // A stack measures a child with MATCH_PARENT twice. The first size leaves out the
                // paddings of the stack, the second includes them. So each level adds further sizes
                // in which the leaf is measured.
                EXPECT_LE(countMeasures(kind, /*padding=*/1, width, height),
                          kind == STACK ? 2 * DEPTH : limit);
            }
        }
    }
}

TEST_F(NestedLayouts, TreskLayoutsDoNotMultiplyMeasures) {
    using enum UITreskLayoutManager::Option;
    // Counts how often all `depth` nested tresk layouts together are measured. With `boxes`, each
    // of them is in an adaptive box.
    const auto countMeasures = [this](unsigned options, int orientation, int size, bool boxes,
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
            UITreskLayout& layout = MakeTresk(options, orientation);
            layout.SetOnEstimateSizeCallback([&](uint32_t, uint32_t) {
                ++measures;
                return false;  // the layout measures itself
            });
            if (options == SCALE) {  // SCALE also scales the paddings
                layout.SetPadding(1, 1, 1, 1);
            }
            inner->AddComponent(&layout, size, size);
            inner = &layout;
            UITreskLayoutConfig config;
            config.hidePriority = 1;  // HIDE hides the tile before the layout that is nested here
            inner->AddComponent(&Make<Tile>(1, 1), &config);
        }
        Draw();
        return measures;
    };
    for (const unsigned options :
         {0u, unsigned{FOLD}, unsigned{SCALE}, unsigned{HIDE}, unsigned{EQUALIZE}, unsigned{WEIGHT},
          unsigned{EXTEND}, EXTEND | EXTEND_REVEAL, HORIZONTAL_STRETCH | VERTICAL_STRETCH}) {
        for (const int orientation : {UILayoutManager::HORIZONTAL, UILayoutManager::VERTICAL}) {
            for (const int size : {MATCH_PARENT, MATCH_CONTENT}) {
                for (const bool boxes : {false, true}) {
                    const auto count = [&](int depth) {
                        return countMeasures(options, orientation, size, boxes, depth);
                    };
                    // If each of the 6 additional levels doubled the number, it would be 64 times
                    // as large. The greatest factor that was measured is 9.3.
                    EXPECT_LE(count(12), 10 * count(6))
                        << "options " << options << ", orientation " << orientation << ", size "
                        << size << ", boxes " << boxes;
                }
            }
        }
    }
}

TEST_F(NestedLayouts, DependentLayoutsDoNotMultiplyMeasures) {
    using enum UIDependentLayoutConfig::Property;
    constexpr int WINDOW = 1000;
    // Nests layouts, each beside an anchor in the centre of the next one. Counts how often the
    // innermost child is measured.
    const auto countMeasures = [this](int rule, int size, int content, int margin, int depth) {
        UIDependentLayoutConfig centred(MATCH_CONTENT, MATCH_CONTENT);
        centred.AddRule(CENTER_IN_PARENT, UIDependentLayoutConfig::RULE_TRUE);
        UIDependentLayoutConfig besideCentred(size, MATCH_CONTENT);
        besideCentred.AddRule(rule, 1);
        besideCentred.SetMargins(margin, margin, margin, margin);
        Tile& leaf = Make<Tile>(content, content);
        UIComponent* outermost = &leaf;
        for (int i = 0; i < depth; ++i) {
            auto& layout = Make<UIDependentLayout>();
            Tile& anchor = Make<Tile>(5, 5);
            anchor.SetId(1);
            layout.AddComponent(&anchor, &centred);
            layout.AddComponent(outermost, &besideCentred);
            outermost = &layout;
        }
        outermost->Measure(Exactly(WINDOW), AtMost(WINDOW));
        return leaf.measures;
    };
    for (const int rule : {LEFT_OF, RIGHT_OF, ABOVE, BELOW, ALIGN_LEFT, ALIGN_TOP}) {
        for (const int size : {MATCH_PARENT, MATCH_CONTENT}) {
            for (const int content : {10, 2 * WINDOW}) {
                SCOPED_TRACE(testing::Message() << rule << ": " << size << ", " << content);
                // If each of the 9 levels doubled the number, it would be 512. The greatest numbers
                // that were measured are 49 without margins, and 264 with them.
                EXPECT_LE(countMeasures(rule, size, content, /*margin=*/0, /*depth=*/9), 50);
                EXPECT_LE(countMeasures(rule, size, content, /*margin=*/1, /*depth=*/9), 300);
            }
        }
    }
}

}  // namespace
}  // namespace KIVO::QOR
