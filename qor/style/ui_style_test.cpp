#include "qor/style/ui_style.h"

#include "testing/log_of.h"

namespace KIVO::QOR::UIStyles {
namespace {

std::shared_ptr<UIStyle> StyleOf(const char16_t* name, std::map<std::string, int> values) {
    auto style = std::make_shared<UIStyle>(name);
    for (const auto& [property, value] : values) {
        style->SetPropertyValue(property, std::make_shared<UIValue>(value));
    }
    return style;
}

TEST(UIValue, AnswersOnlyForItsOwnType) {
    EXPECT_THAT(LogOf([] { EXPECT_EQ(UIValue(5).AsLong(), 0); }),
                testing::HasSubstr("UIValue is not long"));
    EXPECT_EQ(UIValue(u"red").AsColor().AsArgbInt(), 0xFFFFFFFF);
    EXPECT_NE(UIValue(5), UIValue(5LL));
    EXPECT_EQ(UIValue(0.1 + 0.2), UIValue(0.3));
    EXPECT_NE(UIValue(1.0), UIValue(1.0 + 1e-15));
}

TEST(UIStyle, AMergeMovesTheOthersValuesOverItsOwn) {
    const auto a = StyleOf(u"a", {{"width", 5}, {"id", 1}});
    const auto b = StyleOf(u"b", {{"width", 10}});
    EXPECT_EQ(a->Merge(b), a);
    EXPECT_EQ(a->GetName(), u"b.a");
    EXPECT_EQ(a->GetPropertyValue("width")->AsInteger(), 10);
    EXPECT_TRUE(a->HasProperty("id"));
    EXPECT_FALSE(b->RemoveProperty("width"));
}

TEST(UIStyle, MergedIntoItselfKeepsItsValues) {
    const auto x = StyleOf(u"x", {{"width", 5}});
    x->Merge(x);
    EXPECT_EQ(x->GetName(), u"x.x");
    EXPECT_TRUE(x->HasProperty("width"));
}

}  // namespace
}  // namespace KIVO::QOR::UIStyles
