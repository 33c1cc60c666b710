#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <utility>

#include "qor/style/ui_style.h"
#include "testing/root_fixture.h"
#include "testing/square_rows.h"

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
    struct Squares : SquareRows {
        static constexpr int SIDE = 20;

        Squares() : SquareRows(/*count=*/20, SIDE) {}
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
