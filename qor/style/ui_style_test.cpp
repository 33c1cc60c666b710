/*
 * Checks that a UIValue can be read only as the type it holds, when two values count as equal, and
 * how a UIStyle stores, removes and merges named values. MakeStyle builds styles of int
 * properties, and MakeValueOfEachType supplies the samples for the type and equality tests. Log
 * output is captured to prove that a wrong read reports an error.
 */
#include "qor/style/ui_style.h"

#include <algorithm>
#include <functional>
#include <map>

#include "qor/element/shape_element.h"
#include "qor/element/ui_state_color.h"
#include "testing/capture_log.h"

namespace KIVO::QOR::UIStyles {
namespace {

std::shared_ptr<UIStyle> MakeStyle(const char16_t* name, std::map<std::string, int> values) {
    auto style = std::make_shared<UIStyle>(name);
    for (const auto& [property, value] : values) {
        style->SetPropertyValue(property, std::make_shared<UIValue>(value));
    }
    return style;
}

/// Returns one value of each type. None equals the type's default.
std::vector<UIValue> MakeValueOfEachType() {
    // The order matters: IsReadableOnlyAsItsOwnType finds each value by its index here. A type
    // inserted in the middle shifts the indices after it.
    return {UIValue(true),
            UIValue(1),
            UIValue(1LL),
            UIValue(1.0),
            UIValue(Colors::RgbColor(0, 0, 1)),
            UIValue(std::make_shared<UIStateColor>()),
            UIValue(std::shared_ptr<Element>(std::make_shared<ShapeElement>())),
            UIValue(u"1")};
}

TEST(UIValue, IsReadableOnlyAsItsOwnType) {
    const std::vector<UIValue> values = MakeValueOfEachType();
    // Only the value at `ownIndex` passes `isType`. `asType` returns that value. For all others it
    // logs an error and returns `fallback`.
    const auto check = [&](size_t ownIndex, auto isType, auto asType, const std::string& typeName,
                           const auto& fallback) {
        for (size_t i = 0; i < values.size(); ++i) {
            SCOPED_TRACE(typeName + std::to_string(i));
            EXPECT_EQ(std::invoke(isType, values[i]), i == ownIndex);
            const std::string log = CaptureLog([&] {
                // Wrapping the result in a UIValue makes the comparison cover its type as well as
                // its content. Reading int 1 as bool must give UIValue(false), for example.
                EXPECT_EQ(UIValue(std::invoke(asType, values[i])),
                          i == ownIndex ? values[i] : UIValue(fallback));
            });
            EXPECT_EQ(log.ends_with("UIValue is not " + typeName + "\n"), i != ownIndex);
            // Values of different types are unequal even if their numbers match: true, 1, 1LL and
            // 1.0 are four distinct values here.
            EXPECT_EQ(values[i] == values[ownIndex], i == ownIndex);
        }
    };
    check(0, &UIValue::IsBool, &UIValue::AsBool, "bool", false);
    check(1, &UIValue::IsInteger, &UIValue::AsInteger, "int", 0);
    check(2, &UIValue::IsLong, &UIValue::AsLong, "long", 0LL);
    check(3, &UIValue::IsDouble, &UIValue::AsDouble, "double", 0.0);
    check(4, &UIValue::IsColor, &UIValue::AsColor, "RgbColor", Colors::RgbColor(255, 255, 255));
    check(5, &UIValue::IsStateColor, &UIValue::AsStateColor, "UIStateColor",
          std::shared_ptr<UIStateColor>());
    check(6, &UIValue::IsElement, &UIValue::AsElement, "Element", std::shared_ptr<Element>());
    check(7, &UIValue::IsU16String, &UIValue::AsU16String, "u16string", std::u16string());
}

TEST(UIValue, DoublesAreEqualWithinEpsilon) {
    // The sum is about 5.6e-17 away from 0.3, which is below the epsilon of about 2.2e-16. The
    // 1e-15 in the next check is above it.
    EXPECT_EQ(UIValue(0.1 + 0.2), UIValue(0.3));
    EXPECT_NE(UIValue(1.0), UIValue(1.0 + 1e-15));
}

TEST(UIValue, ElementsAndStateColorsEqualOnlyThemselves) {
    const std::vector<UIValue> otherValues = MakeValueOfEachType();
    // The second call creates new objects, so an element or state colour has no equal in
    // `otherValues`, while any other value has exactly one.
    for (const UIValue& value : MakeValueOfEachType()) {
        EXPECT_EQ(std::ranges::count(otherValues, value),
                  value.IsElement() || value.IsStateColor() ? 0 : 1);
    }
}

TEST(UIStyle, PropertyKeepsLastValueUntilRemoved) {
    const auto style = MakeStyle(u"a", {{"id", 1}});
    style->SetPropertyValue("id", std::make_shared<UIValue>(2));
    EXPECT_EQ(style->GetPropertyValue("id")->AsInteger(), 2);
    EXPECT_TRUE(style->RemoveProperty("id"));
    // The result tells whether there was a property to remove, so a repeated removal returns
    // false.
    EXPECT_FALSE(style->RemoveProperty("id"));
    EXPECT_EQ(style->GetPropertyValue("id"), nullptr);
}

TEST(UIStyle, MergeTakesPropertiesFromOtherStyle) {
    const auto a = MakeStyle(u"a", {{"width", 5}, {"id", 1}});
    const auto b = MakeStyle(u"b", {{"width", 10}});
    EXPECT_EQ(a->Merge(b), a);
    EXPECT_EQ(a->GetName(), u"b.a");
    // On a conflict the argument's value wins: 10 replaces 5. Properties that only `a` has, such
    // as "id", stay.
    EXPECT_EQ(a->GetPropertyValue("width")->AsInteger(), 10);
    EXPECT_TRUE(a->HasProperty("id"));
    EXPECT_FALSE(b->RemoveProperty("width"));  // moved to a
}

TEST(UIStyle, MergeWithNullChangesNothing) {
    const auto style = MakeStyle(u"a", {{"id", 2}});
    style->Merge(nullptr);
    EXPECT_EQ(style->GetName(), u"a");
    EXPECT_EQ(style->GetPropertyValue("id")->AsInteger(), 2);
}

TEST(UIStyle, MergeWithItselfKeepsProperties) {
    const auto x = MakeStyle(u"x", {{"width", 5}});
    // Merge moves properties out of its argument. Here source and target are the same object,
    // which must not lose its properties that way.
    x->Merge(x);
    EXPECT_EQ(x->GetName(), u"x.x");
    EXPECT_TRUE(x->HasProperty("width"));
}

}  // namespace
}  // namespace KIVO::QOR::UIStyles
