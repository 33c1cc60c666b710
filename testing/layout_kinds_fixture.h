#pragma once

#include <random>

#include "qor/layout/table/ui_table_layout.h"
#include "qor/layout/tresk/ui_tresk_layout.h"
#include "qor/layout/ui_adaptive_box_layout.h"
#include "qor/layout/ui_dependent_layout.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/layout/ui_stack_layout.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {

/// Makes layouts of different kinds, and random numbers, for tests that build random layouts.
class LayoutKindsFixture : public RootFixture {
protected:
    enum LayoutKind { STACK, COLUMN, ROW, TABLE, DEPENDENT, BOXES, TRESK, LAYOUT_KIND_COUNT };

    /// Makes a layout of the given LayoutKind. MakeTresk makes a tresk layout with options.
    UIComponentContainer& MakeLayout(int kind) {
        switch (kind) {
            case STACK:
                return Make<UIStackLayout>();
            case TABLE:
                return Make<UITableLayout>();
            case DEPENDENT:
                return Make<UIDependentLayout>();
            case BOXES:
                return Make<UIAdaptiveBoxLayout>();
            case TRESK:
                return MakeTresk(/*options=*/0);
            default:  // COLUMN or ROW
                auto& line = Make<UIDirectionalLayout>();
                line.SetOrientation(kind == ROW ? UILayoutManager::HORIZONTAL
                                                : UILayoutManager::VERTICAL);
                return line;
        }
    }

    /// Makes a tresk layout with these options, the bits of UITreskLayoutManager::Option.
    UITreskLayout& MakeTresk(unsigned options) {
        using enum UITreskLayoutManager::Option;
        auto& layout = Make<UITreskLayout>();
        for (unsigned option = FOLD; option <= EXTEND_REVEAL; option <<= 1) {
            layout.GetTreskLayoutManager()->SetOption(
                static_cast<UITreskLayoutManager::Option>(option), (options & option) != 0);
        }
        return layout;
    }

    int RandomBelow(int count) { return static_cast<int>(random_() % count); }

    std::mt19937 random_;
};

}  // namespace KIVO::QOR
