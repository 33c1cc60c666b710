// Layouts of every kind, picked at random.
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

class LayoutKindsFixture : public RootFixture {
protected:
    enum LayoutKind { STACK, COLUMN, ROW, TABLE, DEPENDENT, BOXES, TRESK, LAYOUT_KIND_COUNT };

    /// All but TRESK, which also has a mode.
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
            default:
                auto& line = Make<UIDirectionalLayout>();
                line.SetOrientation(kind == ROW ? UILayoutManager::HORIZONTAL
                                                : UILayoutManager::VERTICAL);
                return line;
        }
    }

    UITreskLayout& MakeTresk(unsigned mode) {
        using enum UITreskLayoutManager::Option;
        auto& layout = Make<UITreskLayout>();
        for (unsigned option = FOLD; option <= EXTEND_REVEAL; option <<= 1) {
            layout.GetTreskLayoutManager()->SetOption(
                static_cast<UITreskLayoutManager::Option>(option), (mode & option) != 0);
        }
        return layout;
    }

    int RandomBelow(int count) { return static_cast<int>(random_() % count); }

    std::mt19937 random_;
};

}  // namespace KIVO::QOR
