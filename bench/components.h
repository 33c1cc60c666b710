#pragma once

#include <cstdint>

#include "bench/output.h"
#include "qor/component/ui_component_container.h"
#include "qor/component/window_scene_manager.h"

namespace KIVO::QOR::Bench {

constexpr int SCREEN_WIDTH = 1080;
constexpr int SCREEN_HEIGHT = 2340;
constexpr float DENSITY = 3;

inline void FillParent(UIComponent& component) {
    component.SetWidth(MATCH_PARENT);
    component.SetHeight(MATCH_PARENT);
}

inline void Place(UIComponent& component, const RectT<int>& rect) {
    component.SetPosition({rect.x, rect.y});
    component.SetWidth(rect.width);
    component.SetHeight(rect.height);
}

/// Makes `root` the root of a new window. Without `target`, nothing is drawn. The components of the
/// window own the returned manager.
inline WindowSceneManager* CreateScene(UIComponentContainer& root, int width = SCREEN_WIDTH,
                                       int height = SCREEN_HEIGHT, RenderTarget* target = nullptr) {
    WindowSceneManager* manager = root.CreateWindowSceneManager(
        width, height, DENSITY, /*deviceType=*/0, /*focusBorderColor=*/0, /*focusBorderWidth=*/0);
    manager->InitUIData();
    if (target != nullptr) {
        manager->SetRenderTarget(target);
    }
    manager->SetUIRoot(&root);
    return manager;
}

inline WindowSceneManager* CreateScene(UIComponentContainer& root, Output& output) {
    return CreateScene(root, output.window.GetWidth(), output.window.GetHeight(), &output.target);
}

/// Does what the UI thread and the render thread do for a frame, all on the calling thread.
inline void DrawFrame(WindowSceneManager& manager, Output& output) {
    manager.DoTraverseHierarchy();
    output.Render(manager);
}

/// The measures and layouts that CountsMeasures and CountsMeasuresAndLayouts have counted since a
/// benchmark set this to 0.
inline int componentPasses = 0;

template <typename Base>
struct CountsMeasures : Base {
    using Base::Base;

    void OnMeasureContent(uint32_t widthSpec, uint32_t heightSpec) override {
        ++componentPasses;
        Base::OnMeasureContent(widthSpec, heightSpec);
    }
};

template <typename Base>
struct CountsMeasuresAndLayouts : CountsMeasures<Base> {
    using CountsMeasures<Base>::CountsMeasures;

    using Base::OnLayout;
    void OnLayout(const RectT<int>& rect) override {
        ++componentPasses;
        Base::OnLayout(rect);
    }
};

}  // namespace KIVO::QOR::Bench
