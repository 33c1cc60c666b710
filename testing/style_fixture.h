#pragma once

#include <array>
#include <initializer_list>
#include <memory>
#include <string>

#include "qor/style/ui_style.h"
#include "qor/widget/data/ui_base_item_provider.h"
#include "testing/root_fixture.h"

namespace KIVO::QOR {

/// A window for components that get styles. A style is written in one line:
///
///     Apply(text, {{"text", u"A"}, {"alpha", 0.5}});
class StyleFixture : public RootFixture {
protected:
    using RootFixture::RootFixture;

    using UIStyle = UIStyles::UIStyle;
    using UIValue = UIStyles::UIValue;

    /// A property of a style: its name and its value.
    struct Entry {
        template <typename Value>
        Entry(std::string name, const Value& value)
            : name(std::move(name)), value(std::make_shared<UIValue>(value)) {}

        std::string name;
        std::shared_ptr<UIValue> value;
    };

    /// Provides twenty squares to a list container.
    struct Squares : UIBaseItemProvider {
        static constexpr int SIDE = 20;

        size_t GetCount() const override { return items.size(); }
        void* GetItem(size_t) const override { return nullptr; }
        size_t GetItemId(size_t position) const override { return position; }
        UIComponent* GetComponent(size_t position, UIComponent*, UIComponentContainer*) override {
            items[position].SetWidth(SIDE);
            items[position].SetHeight(SIDE);
            return &items[position];
        }

        std::array<UIComponent, 20> items;
    };

    static std::shared_ptr<UIStyle> StyleOf(std::initializer_list<Entry> entries) {
        auto style = std::make_shared<UIStyle>(u"test");
        for (const Entry& entry : entries) {
            style->SetPropertyValue(entry.name, entry.value);
        }
        return style;
    }

    static void Apply(UIComponent& component, std::initializer_list<Entry> entries) {
        component.ApplyStyle(StyleOf(entries));
    }

    /// Returns a square of one colour, 12 pixels wide.
    static std::shared_ptr<Element> Swatch(SkColor color = SK_ColorRED) {
        auto shape = std::make_shared<ShapeElement>();
        shape->SetColor(Colors::RgbColor::FromArgbInt(color));
        shape->SetBounds({0, 0, 12, 12});
        return shape;
    }
};

}  // namespace KIVO::QOR
