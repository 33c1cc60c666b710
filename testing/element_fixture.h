#pragma once

#include <cstdlib>
#include <initializer_list>
#include <memory>
#include <string>

#include "platform/image/pixel_map.h"
#include "platform/image/test_pictures.h"
#include "qor/element/shape_element.h"
#include "qor/layer/ui_color_layer.h"
#include "qor/layer/ui_element_layer.h"
#include "testing/capture_log.h"
#include "testing/window_fixture.h"

namespace KIVO::QOR {

/// A black window that shows elements and layers.
class ElementFixture : public WindowFixture {
protected:
    static constexpr SkColor BLACK = SK_ColorBLACK;  // where nothing is drawn
    static constexpr SkColor WHITE = SK_ColorWHITE;
    static constexpr SkColor RED = SK_ColorRED;
    static constexpr SkColor GREEN = SK_ColorGREEN;
    static constexpr SkColor BLUE = SK_ColorBLUE;
    static constexpr int LTR = LAYOUT_DIRECTION_LTR;
    static constexpr int RTL = LAYOUT_DIRECTION_RTL;

    struct Pixel {
        int x;
        int y;
        SkColor color;
    };

    ElementFixture() {
        ground_.SetBackgroundColor(Rgb(BLACK));
        AddOnTop(ground_);
        AddOnTop(layer_);
        FinishDrawing();  // the render thread logs as it starts, and a test may capture the log
    }

    static Colors::RgbColor Rgb(SkColor argb) { return Colors::RgbColor::FromArgbInt(argb); }

    static std::unique_ptr<ShapeElement> Solid(SkColor color) {
        auto shape = std::make_unique<ShapeElement>();
        shape->SetColor(Rgb(color));
        return shape;
    }

    static StrongPtr<Media::PixelMap> ToPixelMap(const SkBitmap& bitmap) {
        StrongPtr<Media::PixelMap> pixelMap(
            Media::PixelMap::Create({bitmap.width(), bitmap.height(), Media::PixelFormat::BGRA_8888,
                                     Media::AlphaType::PREMULTIPLIED})
                .release());
        pixelMap->WritePixels(static_cast<const uint8_t*>(bitmap.getPixels()),
                              bitmap.computeByteSize());
        return pixelMap;
    }

    /// Returns a picture with red and green quarters above, and blue and white ones below.
    static StrongPtr<Media::PixelMap> Quarters(int size) {
        return ToPixelMap(Media::Quarters(size));
    }

    /// Shows `layer` above the other layers. The test owns it.
    void AddOnTop(UILayer& layer, const RectT<int>& rect = WHOLE) {
        layer.SetRect(rect);
        root_.AddChild(layer);
        layer.AddToScene();
    }

    /// Shows the element in `layer_`, as a component does with a new element.
    void Show(Element& element, int direction = LTR) {
        // Without this call, the layer would ignore an element that it already shows.
        layer_.SetElement(nullptr, /*state=*/0, direction);
        layer_.SetLayoutRtlFlag(direction == RTL);
        layer_.SetElement(&element, /*state=*/0, direction);
    }

    /// Draws a frame and compares the pixels. Each channel may differ by `tolerance`.
    testing::AssertionResult DrawsPixels(std::initializer_list<Pixel> pixels, int tolerance = 0) {
        Draw();
        for (const auto& [x, y, color] : pixels) {
            const SkColor found = received.At(x, y);
            for (const int shift : {0, 8, 16, 24}) {
                const auto channel = [&](SkColor c) { return static_cast<int>(c >> shift & 0xFF); };
                if (std::abs(channel(found) - channel(color)) > tolerance) {
                    return testing::AssertionFailure()
                           << (testing::Message() << "(" << x << ", " << y << ") is " << std::hex
                                                  << found << ", not " << color);
                }
            }
        }
        return testing::AssertionSuccess();
    }

    UIColorLayer ground_;
    UIElementLayer layer_;
};

}  // namespace KIVO::QOR
