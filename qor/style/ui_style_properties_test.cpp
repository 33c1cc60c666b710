// Tests all rows of all style tables.
#include "qor/style/ui_style_properties.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <sstream>

#include "gmock/gmock.h"
#include "qor/editing/ui_text_field.h"
#include "qor/element/ui_state_color.h"
#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout_manager.h"
#include "qor/layout/ui_flex_layout.h"
#include "qor/list/ui_list_component.h"
#include "qor/widget/badge/ui_event_badge.h"
#include "qor/widget/button/ui_checkbox.h"
#include "qor/widget/button/ui_radio_button.h"
#include "qor/widget/button/ui_radio_container.h"
#include "qor/widget/button/ui_switch.h"
#include "qor/widget/button/ui_toggle_button.h"
#include "qor/widget/clock/ui_clock.h"
#include "qor/widget/clock/ui_tick_timer.h"
#include "qor/widget/data/ui_list_container.h"
#include "qor/widget/drawer/ui_slide_drawer.h"
#include "qor/widget/image/ui_image_button.h"
#include "qor/widget/pager/ui_page_flipper.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "qor/widget/picker/ui_date_picker.h"
#include "qor/widget/picker/ui_time_picker.h"
#include "qor/widget/progress/ui_rating.h"
#include "qor/widget/progress/ui_round_progress_bar.h"
#include "qor/widget/progress/ui_slider.h"
#include "qor/widget/scroll/ui_nested_scroll_coordinator.h"
#include "qor/widget/scroll/ui_nested_scroll_view.h"
#include "qor/widget/scroll/ui_tab.h"
#include "qor/widget/scroll/ui_tab_list.h"
#include "qor/widget/search/ui_search_bar.h"
#include "testing/capture_log.h"
#include "testing/style_fixture.h"

namespace KIVO::QOR::UIStyles {
namespace {

using Names = std::vector<std::string>;
using testing::ElementsAre;
using testing::IsEmpty;

struct AnyRow {
    std::string name;
    std::function<void(UIComponent*, std::shared_ptr<UIValue>)> set;
};

/// The table of any class of components. `make` creates a component that the table fits.
struct AnyTable {
    std::string name;
    std::function<std::unique_ptr<UIComponent>()> make;
    std::vector<AnyRow> rows;
};

/// Returns the table of `T`, for objects of the class `Concrete`, which is `T` or derived from it.
template <typename T, typename Concrete = T>
AnyTable TableOf(const char* name) {
    AnyTable table{name, [] { return std::make_unique<Concrete>(); }, {}};
    for (const auto& row : UIStyleProperties<T>::attrMethodMap_) {
        table.rows.push_back({row.first, [&row](UIComponent* component, const auto& value) {
                                  row.second(static_cast<T*>(component), value);
                              }});
    }
    return table;
}

std::vector<AnyTable> AllTables() {
    return {
        TableOf<UIComponent>("component"),
        TableOf<UIText>("text"),
        TableOf<UITextField>("field"),
        TableOf<UIAbsButton, UICheckbox>("checkable"),
        TableOf<UICheckbox>("checkbox"),
        TableOf<UIRadioButton>("radio"),
        TableOf<UISwitch>("switch"),
        TableOf<UIToggleButton>("toggle"),
        TableOf<UITab>("tab"),
        TableOf<UIProgressBar>("bar"),
        TableOf<UIRoundProgressBar>("ring"),
        TableOf<UIAbsSlider, UISlider>("slider"),
        TableOf<UIRating>("rating"),
        TableOf<UIClock>("clock"),
        TableOf<UITickTimer>("timer"),
        TableOf<UIPicker>("picker"),
        TableOf<UIDatePicker>("date"),
        TableOf<UITimePicker>("time"),
        TableOf<UIDirectionalLayout>("directional"),
        TableOf<UIDependentLayout>("dependent"),
        TableOf<UIStackLayout>("stack"),
        TableOf<UITableLayout>("table"),
        TableOf<UITreskLayout>("tresk"),
        TableOf<UIImage>("image"),
        TableOf<UIEventBadge>("badge"),
        TableOf<UIPageSlider>("pager"),
        TableOf<UIPageSliderIndicator>("indicator"),
        TableOf<UIScrollView>("scroll"),
        TableOf<UISearchBar>("search"),
        TableOf<UISlideDrawer>("drawer"),
        TableOf<UITabList>("tabs"),
        TableOf<UIListContainer>("container"),
        TableOf<UIListComponent>("list"),
    };
}

/// Returns a value that is wrong for every row: none reads a state colour.
std::shared_ptr<UIValue> WrongValue() {
    return std::make_shared<UIValue>(std::shared_ptr<UIStateColor>());
}

/// Returns the types that rows have tried to read from wrong values during the call. Each attempt
/// is logged.
template <typename Call>
Names TypesReadBy(const Call& call) {
    const std::string messageStart = "UIValue is not ";
    Names types;
    std::istringstream log(CaptureLog(call));
    for (std::string line; std::getline(log, line);) {
        if (const size_t at = line.find(messageStart); at != std::string::npos) {
            types.push_back(line.substr(at + messageStart.size()));
        }
    }
    return types;
}

/// Returns the type of the values that the row reads.
std::string TypeOf(const AnyTable& table, const AnyRow& row) {
    const Names types = TypesReadBy([&] { row.set(table.make().get(), WrongValue()); });
    EXPECT_EQ(types.size(), 1u) << table.name << ' ' << row.name;
    return types.empty() ? "" : types.front();
}

class StyleTablesTest : public StyleFixture {
protected:
    const std::vector<AnyTable> tables_ = AllTables();
};

TEST_F(StyleTablesTest, RowsOfATableHaveUniqueNames) {
    for (const AnyTable& table : tables_) {
        std::set<std::string> names;
        for (const AnyRow& row : table.rows) {
            EXPECT_TRUE(names.insert(row.name).second) << table.name << ' ' << row.name;
        }
    }
}

TEST_F(StyleTablesTest, RowsIgnoreNullComponentAndNullValue) {
    for (const AnyTable& table : tables_) {
        for (const AnyRow& row : table.rows) {
            const auto component = table.make();
            EXPECT_EQ(CaptureLog([&] {
                          row.set(nullptr, WrongValue());
                          row.set(component.get(), nullptr);
                      }),
                      "");
        }
    }
}

TEST_F(StyleTablesTest, OnlyPointsInTimeAreReadAsLong) {
    Names longNames;
    for (const AnyTable& table : tables_) {
        for (const AnyRow& row : table.rows) {
            if (TypeOf(table, row) == "long") {
                longNames.push_back(row.name);
            }
        }
    }
    // These are seconds since 1970, which need not fit an int.
    EXPECT_THAT(longNames, ElementsAre("time", "max_date", "min_date"));
}

TEST(UIStylePropertiesTest, BoundComponentSkipsRowThatIsOnlyWithoutHost) {
    using Properties = UIStyleProperties<UIComponent>;
    const auto row = Properties::Row<int>("min_width", &UIComponent::SetMinWidth);
    const auto rowWithoutHost = Properties::OnlyWithoutHost(row);
    UIComponent component;
    const auto getWidthAfter = [&](const Properties::Property& applied, int width) {
        applied.second(&component, std::make_shared<UIValue>(width));
        return component.GetMinWidth();
    };
    EXPECT_EQ(getWidthAfter(rowWithoutHost, 1), 1);
    component.SetObjectBound();
    EXPECT_EQ(getWidthAfter(rowWithoutHost, 2), 1);
    EXPECT_EQ(getWidthAfter(row, 3), 3);
}

/// Applies a style that has a wrong value for each row of all tables. So the log lists the types of
/// the rows that were applied, in their order.
class StyleChainTest : public StyleTablesTest {
protected:
    StyleChainTest() {
        for (const AnyTable& table : tables_) {
            for (const AnyRow& row : table.rows) {
                typesByTable_[table.name].push_back(TypeOf(table, row));
                allWrong_->SetPropertyValue(row.name, WrongValue());
            }
        }
    }

    /// Expects that ApplyStyle of a `T` applies the table "component", and then those in `chain`.
    template <typename T>
    void ExpectChain(const Names& chain) {
        Names expected = typesByTable_.at("component");
        for (const std::string& table : chain) {
            std::ranges::copy(typesByTable_.at(table), std::back_inserter(expected));
        }
        T widget;
        UIComponent& component = widget;
        EXPECT_EQ(TypesReadBy([&] { component.ApplyStyle(allWrong_); }), expected)
            << typeid(T).name();
        EXPECT_THAT(TypesReadBy([&] { component.ApplyStyle(nullptr); }), IsEmpty());
    }

private:
    std::map<std::string, Names> typesByTable_;
    const std::shared_ptr<UIStyle> allWrong_ = StyleOf({});
};

TEST_F(StyleChainTest, ClassesApplyTablesOfTheirBasesFirst) {
    ExpectChain<UIComponentContainer>({});
    ExpectChain<UIButton>({"text"});
    ExpectChain<UITextField>({"text", "field"});
    ExpectChain<UICheckbox>({"text", "checkable", "checkbox"});
    ExpectChain<UIRadioButton>({"text", "checkable", "radio"});
    ExpectChain<UISwitch>({"text", "checkable", "switch"});
    ExpectChain<UIToggleButton>({"text", "checkable", "toggle"});
    ExpectChain<UITab>({"text", "tab"});
    ExpectChain<UIClock>({"text", "clock"});
    ExpectChain<UITickTimer>({"text", "timer"});
    ExpectChain<UIRoundProgressBar>({"bar", "ring"});
    ExpectChain<UISlider>({"bar", "slider"});
    ExpectChain<UIRating>({"rating"});
    ExpectChain<UIPicker>({"picker"});
    ExpectChain<UIDatePicker>({"stack", "date"});
    ExpectChain<UITimePicker>({"stack", "time"});
    ExpectChain<UIRadioContainer>({"directional"});
    ExpectChain<UINestedScrollCoordinator>({"directional"});
    ExpectChain<UISearchBar>({"directional", "search"});
    ExpectChain<UIDependentLayout>({"dependent"});
    ExpectChain<UIPageFlipper>({"stack"});
    ExpectChain<UITableLayout>({"table"});
    ExpectChain<UITreskLayout>({"tresk"});
    ExpectChain<UIFlexLayout>({});
    ExpectChain<UIAdaptiveBoxLayout>({});
    ExpectChain<UIImageButton>({"image"});
    ExpectChain<UIEventBadge>({"badge"});
    ExpectChain<UIPageSlider>({"pager"});
    ExpectChain<UIPageSliderIndicator>({"indicator"});
    ExpectChain<UINestedScrollView>({"scroll"});
    ExpectChain<UITabList>({"scroll", "tabs"});
    ExpectChain<UISlideDrawer>({"drawer"});
    ExpectChain<UIListContainer>({"container"});
    ExpectChain<UIListComponent>({"list"});
}

class StyleElementsTest : public StyleTablesTest {
protected:
    struct EmptyPages : UIPageSliderProvider {
        size_t GetCount() const override { return 3; }
        uint64_t InstantiateItem(UIComponentContainer&, size_t position) override {
            return position + 1;
        }
        void DestroyItem(UIComponentContainer&, size_t, uint64_t) override {}
        bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }
    };

    /// Returns a component that fills the window, in a state in which it would show an element that
    /// the row sets.
    std::unique_ptr<UIComponent> MakeComponentShowing(const AnyTable& table, const AnyRow& row) {
        std::unique_ptr<UIComponent> component = table.make();
        Place(root_, *component, WHOLE);
        if (auto* list = QorDynamicCast<UIListContainer>(component.get())) {
            list->SetLayoutManager(&Make<UIDirectionalLayoutManager>());
            list->SetProvider(&Make<Squares>());
        }
        if (auto* indicator = QorDynamicCast<UIPageSliderIndicator>(component.get())) {
            auto& pages = Make<EmptyPages>();
            auto& slider = Add<UIPageSlider>(root_, {0, 0, 1, 1});
            slider.SetProvider(&pages);
            indicator->SetPageSlider(&slider);
            indicator->SetItemElement(plain_.get(), plain_.get());
        }
        Apply(*component, {{"text", u"A"},
                           {"progress", 40},
                           {"vice_progress", 80},
                           {"infinite", row.name == "infinite_element"},
                           {"boundary_switch", true}});
        return component;
    }

    bool ShowsRed() {
        root_.InvalidateRecursive();
        Draw();
        Draw();  // the element of an infinite bar moves in from outside
        return std::ranges::count(received.last.pixels, SK_ColorRED) != 0;
    }

    /// Returns the size that the component measures for its content.
    static Vector2<int> MeasureFreely(UIComponent& component) {
        const UILayoutConfig wrapping(MATCH_CONTENT, MATCH_CONTENT);
        component.SetLayoutConfig(&wrapping);
        const uint32_t spec = MeasureSpec::Make(1000, MeasureSpec::AT_MOST);
        component.Measure(spec, spec);
        return {component.GetMeasuredWidth(), component.GetMeasuredHeight()};
    }

    std::shared_ptr<Element> plain_ = Swatch(SK_ColorBLUE);
};

TEST_F(StyleElementsTest, DestroyedElementIsNeitherShownNorMeasured) {
    for (const AnyTable& table : tables_) {
        for (const AnyRow& row : table.rows) {
            if (TypeOf(table, row) != "Element") {
                continue;
            }
            SCOPED_TRACE(table.name + ' ' + row.name);
            // 1. Measure a component without the element.
            auto without = MakeComponentShowing(table, row);
            // Without a thumb, a slider still keeps the ends of its bar free for the thumb that it
            // had last. So this slider first gets one that is as large as the one below.
            if (row.name == "thumb_element") {
                Apply(*without, {{row.name, plain_}});
            }
            Apply(*without, {{row.name, std::shared_ptr<Element>()}});
            Draw();
            const Vector2<int> sizeWithout = MeasureFreely(*without);
            without.reset();

            // 2. Show the element in another component.
            const auto component = MakeComponentShowing(table, row);
            const auto style = StyleOf({{row.name, Swatch()}});
            component->ApplyStyle(style);
            // Nobody has used the component yet. So it has no bubbles, and no operated wheel.
            const bool needsFinger =
                row.name.ends_with("bubble") || row.name.starts_with("operated");
            EXPECT_EQ(ShowsRed(), !needsFinger);

            // 3. Destroy the element. The component must look and measure as without it.
            style->RemoveProperty(row.name);
            EXPECT_FALSE(ShowsRed());
            EXPECT_EQ(MeasureFreely(*component), sizeWithout);

            // 4. Call all other setters. They may use the present element, or pass it on together
            // with a new one. They must not use the destroyed one.
            component->SetLayoutDirection(LAYOUT_DIRECTION_RTL);
            component->SetPressed(true);
            CaptureLog([&] {  // hides the errors of the rows that do not read an int
                for (const AnyRow& other : table.rows) {
                    if (other.name != row.name) {
                        other.set(component.get(), std::make_shared<UIValue>(2));
                    }
                }
            });
            EXPECT_FALSE(ShowsRed());
        }
    }
}

TEST_F(StyleElementsTest, SliderWithDestroyedThumbMeasuresNoThumb) {
    UISlider withDestroyed;
    UISlider without;
    Apply(withDestroyed, {{"thumb_element", Swatch()}});  // the thumb is destroyed with the style
    Apply(without, {{"thumb_element", plain_}});
    without.SetThumbElement(nullptr);
    EXPECT_EQ(MeasureFreely(withDestroyed), MeasureFreely(without));
}

}  // namespace
}  // namespace KIVO::QOR::UIStyles
