#include "qor/widget/search/ui_search_bar.h"

#include "qor/widget/image/ui_image.h"
#include "testing/field_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

/// A bar of 200 by 40 whose images are 20 wide. The test may destroy each of the six.
class SearchBar : public FieldFixture {
protected:
    SearchBar() {
        picture_.SetShapeSize(20, 20);
        for (UIImage* image : {button_.get(), icon_.get(), close_.get(), submit_.get()}) {
            image->SetElement(&picture_);
        }
        for (UIComponent* part : Parts()) {
            bar_->AddComponent(part);
        }
        bar_->SetSearchButton(button_.get());
        bar_->SetSearchIcon(icon_.get());
        bar_->SetSearchText(field_.get());
        bar_->SetCloseButton(close_.get());
        bar_->SetTextSize(20);
        bar_->SetOnQueryChangeListener(HearsQuery("changed "));
        bar_->SetOnQuerySubmitListener(HearsQuery("submit "));
    }

    void Wire() {
        bar_->SetSubmitButton(submit_.get());
        bar_->InitSearchBar();
        Draw();
    }

    static UISearchBar::QueryListener HearsQuery(std::string what) {
        return [what](const std::u16string& query) {
            Note(std::string(what).append(query.begin(), query.end()));
            return false;
        };
    }

    std::array<UIComponent*, 5> Parts() {
        return {button_.get(), icon_.get(), field_.get(), close_.get(), submit_.get()};
    }

    /// The initials of button, icon, field, close and submit, for those that show.
    std::string Shown() {
        std::string shown;
        for (size_t i = 0; i < Parts().size(); ++i) {
            if (Parts()[i]->GetVisibility() != UIComponent::HIDDEN) {
                shown += "bifcs"[i];
            }
        }
        return shown;
    }

    void Tap(float x) {
        touch_.Tap({x, 20});
        RunTasks();
        Draw();
    }

    ShapeElement& picture_ = Make<ShapeElement>();
    HostOwned<UISearchBar>& bar_ = AddHostOwned<UISearchBar>({0, 0, 200, 40});
    std::unique_ptr<UITextField> field_ = std::make_unique<UITextField>(&Make<QORPaint>());
    std::unique_ptr<UIImage> button_ = std::make_unique<UIImage>();
    std::unique_ptr<UIImage> icon_ = std::make_unique<UIImage>();
    std::unique_ptr<UIImage> close_ = std::make_unique<UIImage>();
    std::unique_ptr<UIImage> submit_ = std::make_unique<UIImage>();
};

TEST_F(SearchBar, WiringWaitsForAllFivePartsAndGivesTheFieldWhatIsLeft) {
    bar_->InitSearchBar();
    EXPECT_EQ(Shown(), "bifcs");
    EXPECT_EQ(field_->GetHint(), u"");

    bar_->SetIconifiedByDefault(false);
    bar_->SetSubmitButtonEnabled(true);
    field_->SetTextSize(9);
    Wire();
    EXPECT_EQ(field_->GetHint(), u"Search...");
    EXPECT_EQ(field_->GetTextSize(), 20);
    EXPECT_EQ(icon_->GetScaleMode(), ScaleModeCalculater::CENTER_INSIDE);
    bar_->SetQuery(u"a", false);
    Draw();
    EXPECT_EQ(AreasIn(*bar_),
              (Areas{{0, 0, 20, 40}, {20, 0, 140, 40}, {160, 0, 20, 40}, {180, 0, 20, 40}}));
}

TEST_F(SearchBar, FlagsAndTextTellWhichPartsShow) {
    const struct {
        bool byDefault;
        bool submitEnabled;
        const char* empty;
        const char* withText;
    } CASES[] = {{true, false, "fc", "fc"},
                 {true, true, "fc", "fcs"},
                 {false, false, "if", "ifc"},
                 {false, true, "if", "ifcs"}};
    Wire();
    bar_->SetSubmitButtonEnabled(true);
    bar_->SetQuery(u"a", false);
    EXPECT_EQ(Shown(), "b");
    bar_->SetIconifiedByDefault(false);
    EXPECT_EQ(Shown(), "ifcs");
    for (const auto& [byDefault, submitEnabled, empty, withText] : CASES) {
        bar_->SetIconifiedByDefault(byDefault);
        bar_->SetSubmitButtonEnabled(submitEnabled);
        EXPECT_EQ(Shown(), withText);
        field_->SetText(u"");
        EXPECT_EQ(Shown(), empty);
        field_->SetText(u"a");
        EXPECT_EQ(Shown(), withText);
    }
}

TEST_F(SearchBar, TapsExpandSubmitClearAndCollapse) {
    bar_->SetSubmitButtonEnabled(true);
    bar_->SetOnSearchClickListener(EventRecorder("search"));
    bar_->SetOnCloseListener(EventRecorder("fold", false));
    Wire();
    Tap(10);
    EXPECT_EQ(TakeEvents(), "search");
    EXPECT_TRUE(field_->IsFocused());

    bar_->SetQuery(u"abc", false);
    Draw();
    Tap(190);
    Tap(170);
    EXPECT_EQ(TakeEvents(), "changed abc, submit abc, changed ");
    EXPECT_EQ(Shown(), "fc");

    bar_->SetOnQueryFocusChangeListener([this](UIComponent* who, bool focused) {
        Note(who == field_.get() && !focused ? "blur" : "other");
    });
    Tap(190);
    EXPECT_EQ(TakeEvents(), "fold, blur");
    EXPECT_EQ(Shown(), "b");
    EXPECT_TRUE(bar_->IsIconified());
}

TEST_F(SearchBar, ABarThatStaysOpenIsNotIconified) {
    const std::function<void()> REASONS[] = {
        [&] { bar_->SetQuery(u"a", false); },
        [&] { bar_->SetOnCloseListener(EventRecorder("veto")); },
        [&] {
            bar_->SetOnCloseListener(nullptr);
            bar_->SetIconifiedByDefault(false);
        },
    };
    Wire();
    bar_->SetIconified(false);
    for (const auto& stayOpen : REASONS) {
        stayOpen();
        bar_->SetIconified(true);
        EXPECT_FALSE(bar_->IsIconified());
        EXPECT_EQ(Shown(), bar_->IsIconifiedByDefault() ? "fc" : "if");
    }

    UISearchBar bare;
    bare.SetIconified(true);
    EXPECT_TRUE(bare.IsIconified());
}

TEST_F(SearchBar, AListenerMayChangeTheQueryAndReplaceItself) {
    Wire();
    bar_->SetOnQueryChangeListener([this, cut = std::u16string(20, u'a')](const auto&) {
        bar_->SetOnQueryChangeListener(HearsQuery("then "));
        bar_->SetQuery(cut.substr(19), false);
        return false;
    });
    bar_->SetQuery(u"ab", false);
    bar_->SetQuery(u"ab", true);
    bar_->SetQuery(u"ab", false);
    bar_->SetQuery(u"", true);
    EXPECT_EQ(TakeEvents(), "then a, then ab, submit ab, then ");
}

TEST_F(SearchBar, AnOpenBarHasAPreferredSizeWithinItsMaximum) {
    const struct {
        int maximum;
        uint32_t spec;
        int width;
        int height;
    } CASES[] = {{0, Unspecified(), 1000, 100},
                 {0, AtMost(2000), 1000, 100},
                 {0, AtMost(60), 60, 60},
                 {0, Exactly(2000), 2000, 2000},
                 {1500, Unspecified(), 1500, 100},
                 {1500, AtMost(2000), 1500, 100},
                 {1500, Exactly(2000), 1500, 2000},
                 {1500, Exactly(60), 60, 60},
                 {0, AtMost(0), 0, 0}};
    Wire();
    bar_->Measure(Unspecified(), Unspecified());
    EXPECT_EQ(bar_->GetMeasuredWidth(), 20);
    bar_->SetIconified(false);
    for (const auto& [maximum, spec, width, height] : CASES) {
        bar_->SetMaxWidth(maximum);
        bar_->Measure(spec, spec);
        EXPECT_EQ(bar_->GetMeasuredWidth(), width);
        EXPECT_EQ(bar_->GetMeasuredHeight(), height);
    }
}

TEST_F(SearchBar, APartThatIsGoneCountsAsNotSet) {
    Wire();
    bar_->SetIconified(false);
    Draw();
    close_.reset();
    bar_->SetQuery(u"a", true);
    bar_->SetOnQueryFocusChangeListener([this](auto...) { bar_->SetQuery(u"late", true); });
    field_.reset();
    submit_->PerformClick();
    bar_->SetIconified(true);
    bar_->InitSearchBar();
    EXPECT_EQ(bar_->GetQuery(), u"");
    EXPECT_EQ(bar_->GetTextSize(), 0);
    EXPECT_EQ(TakeEvents(), "changed a, submit a");
}

TEST_F(SearchBar, APartsListenerMayEndTheBarWhileItIsWired) {
    field_->SetOnLayoutConfigChangedCallback([this](auto...) { bar_.reset(); });
    Wire();
    EXPECT_EQ(Shown(), "b");
    RunTasks();
    EXPECT_EQ(field_->GetParent(), nullptr);
}

TEST_F(SearchBar, ThePartsOutliveABarThatItsListenerDestroys) {
    Wire();
    bar_->SetIconified(false);
    Draw();
    ASSERT_TRUE(field_->IsFocused());
    bar_->SetOnQueryFocusChangeListener(EventRecorder("focus"));
    bar_->SetOnCloseListener([this] {
        bar_.reset();
        return false;
    });
    close_->PerformClick();
    ASSERT_EQ(bar_, nullptr);
    RunTasks();
    TakeEvents();
    field_->SetText(u"a");
    for (UIComponent* part : Parts()) {
        part->PerformClick();
    }
    EXPECT_EQ(field_->GetText(), u"a");
    EXPECT_EQ(TakeEvents(), "");
}

}  // namespace
}  // namespace KIVO::QOR
