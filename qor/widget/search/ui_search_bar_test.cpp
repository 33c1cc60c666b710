#include "qor/widget/search/ui_search_bar.h"

#include "gtest/gtest.h"
#include "qor/widget/image/ui_image.h"
#include "testing/field_fixture.h"
#include "testing/layout_fixture.h"

namespace KIVO::QOR {
namespace {

/// A bar of 200 x 40 pixels with a field and four images that are 20 pixels wide. While it is
/// iconified, it is collapsed to its search button. A test may destroy the bar and each part.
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
        bar_->SetOnQueryChangeListener(QueryRecorder("changed "));
        bar_->SetOnQuerySubmitListener(QueryRecorder("submit "));
    }

    /// Sets the submit button, the last of the five parts, and initializes the bar.
    void InitBar() {
        bar_->SetSubmitButton(submit_.get());
        bar_->InitSearchBar();
        Draw();
    }

    /// Initializes the bar and expands it.
    void InitOpenBar() {
        InitBar();
        bar_->SetIconified(false);
        Draw();
    }

    static UISearchBar::QueryListener QueryRecorder(std::string prefix) {
        return [prefix](const std::u16string& query) {
            Note(std::string(prefix).append(query.begin(), query.end()));
            return false;
        };
    }

    /// Returns the parts from left to right.
    std::array<UIComponent*, 5> Parts() {
        return {button_.get(), icon_.get(), field_.get(), close_.get(), submit_.get()};
    }

    /// Returns the initials of the visible parts: button, icon, field, close and submit.
    std::string VisibleParts() {
        std::string initials;
        for (size_t i = 0; i < Parts().size(); ++i) {
            if (Parts()[i]->GetVisibility() != UIComponent::HIDDEN) {
                initials += "bifcs"[i];
            }
        }
        return initials;
    }

    /// Taps the bar at `x` pixels from its left end.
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

TEST_F(SearchBar, InitSearchBarDoesNothingWithoutSubmitButton) {
    bar_->InitSearchBar();
    EXPECT_EQ(VisibleParts(), "bifcs");
    EXPECT_EQ(field_->GetHint(), u"");
}

TEST_F(SearchBar, InitSearchBarConfiguresParts) {
    bar_->SetIconifiedByDefault(false);
    bar_->SetSubmitButtonEnabled(true);
    field_->SetTextSize(9);  // the bar replaces this by its own text size
    InitBar();
    EXPECT_EQ(field_->GetHint(), u"Search...");
    EXPECT_EQ(field_->GetTextSize(), 20);
    EXPECT_EQ(icon_->GetScaleMode(), ScaleModeCalculater::CENTER_INSIDE);
    bar_->SetQuery(u"a", /*submit=*/false);
    Draw();
    // From left to right: the icon, the field, the close button and the submit button. The field
    // fills the space between the images.
    EXPECT_EQ(AreasIn(*bar_),
              (Areas{{0, 0, 20, 40}, {20, 0, 140, 40}, {160, 0, 20, 40}, {180, 0, 20, 40}}));
}

TEST_F(SearchBar, IconifiedBarShowsOnlySearchButtonDespiteQuery) {
    InitBar();
    bar_->SetSubmitButtonEnabled(true);
    bar_->SetQuery(u"a", /*submit=*/false);
    EXPECT_EQ(VisibleParts(), "b");
}

TEST_F(SearchBar, IconifiedBarOpensWhenNoLongerIconifiedByDefault) {
    InitBar();
    bar_->SetSubmitButtonEnabled(true);
    bar_->SetQuery(u"a", /*submit=*/false);
    bar_->SetIconifiedByDefault(false);
    EXPECT_EQ(VisibleParts(), "ifcs");
}

TEST_F(SearchBar, FlagsAndQueryDecideWhichPartsOpenBarShows) {
    // The initials of the visible parts, as in VisibleParts.
    const struct {
        bool iconifiedByDefault;
        bool submitEnabled;
        const char* withoutQuery;
        const char* withQuery;
    } CASES[] = {{false, false, "if", "ifc"},
                 {false, true, "if", "ifcs"},
                 {true, false, "fc", "fc"},
                 {true, true, "fc", "fcs"}};
    InitOpenBar();
    bar_->SetQuery(u"a", /*submit=*/false);
    for (const auto& [iconifiedByDefault, submitEnabled, withoutQuery, withQuery] : CASES) {
        bar_->SetIconifiedByDefault(iconifiedByDefault);
        bar_->SetSubmitButtonEnabled(submitEnabled);
        EXPECT_EQ(VisibleParts(), withQuery);
        field_->SetText(u"");
        EXPECT_EQ(VisibleParts(), withoutQuery);
        field_->SetText(u"a");
        EXPECT_EQ(VisibleParts(), withQuery);
    }
}

TEST_F(SearchBar, SearchButtonExpandsBarAndFocusesField) {
    bar_->SetOnSearchClickListener(EventRecorder("search"));
    InitBar();
    Tap(10);  // the search button
    EXPECT_EQ(TakeEvents(), "search");
    EXPECT_TRUE(field_->IsFocused());
}

TEST_F(SearchBar, SubmitButtonSubmitsQuery) {
    bar_->SetSubmitButtonEnabled(true);
    InitOpenBar();
    bar_->SetQuery(u"abc", /*submit=*/false);
    Draw();
    Tap(190);  // the submit button, at the right end
    EXPECT_EQ(TakeEvents(), "changed abc, submit abc");
}

TEST_F(SearchBar, CloseButtonFirstClearsQueryThenCollapsesBar) {
    bar_->SetSubmitButtonEnabled(true);
    bar_->SetOnCloseListener(EventRecorder("close", /*answer=*/false));
    InitOpenBar();
    bar_->SetQuery(u"abc", /*submit=*/false);
    Draw();
    Tap(170);  // the close button, left of the submit button
    EXPECT_EQ(TakeEvents(), "changed abc, changed ");
    EXPECT_EQ(VisibleParts(), "fc");

    bar_->SetOnQueryFocusChangeListener([this](UIComponent* component, bool focused) {
        Note(component == field_.get() && !focused ? "blur" : "other");
    });
    Tap(190);  // the close button, now that the submit button is hidden
    EXPECT_EQ(TakeEvents(), "close, blur");
    EXPECT_EQ(VisibleParts(), "b");
    EXPECT_TRUE(bar_->IsIconified());
}

TEST_F(SearchBar, SetIconifiedOnlyClearsQueryIfThereIsOne) {
    InitOpenBar();
    bar_->SetQuery(u"a", /*submit=*/false);
    bar_->SetIconified(true);
    EXPECT_FALSE(bar_->IsIconified());
    EXPECT_EQ(VisibleParts(), "fc");
}

TEST_F(SearchBar, BarStaysOpenIfCloseListenerReturnsTrue) {
    InitOpenBar();
    bar_->SetOnCloseListener(EventRecorder("veto", /*answer=*/true));
    bar_->SetIconified(true);
    EXPECT_FALSE(bar_->IsIconified());
    EXPECT_EQ(VisibleParts(), "fc");
}

TEST_F(SearchBar, OpenBarStaysOpenWhenNoLongerIconifiedByDefault) {
    InitOpenBar();
    bar_->SetIconifiedByDefault(false);
    bar_->SetIconified(true);
    EXPECT_FALSE(bar_->IsIconified());
    EXPECT_EQ(VisibleParts(), "if");
}

TEST_F(SearchBar, BarWithoutPartsCanBeIconified) {
    UISearchBar bar;
    bar.SetIconified(true);
    EXPECT_TRUE(bar.IsIconified());
}

TEST_F(SearchBar, QueryListenerMayChangeQueryAndReplaceItself) {
    InitBar();
    // The listener reads its own text after it has replaced itself. The text is so long that it
    // lies on the heap, where a sanitizer finds the access if the bar has deleted the listener.
    bar_->SetOnQueryChangeListener([this, text = std::u16string(20, u'a')](const auto&) {
        bar_->SetOnQueryChangeListener(QueryRecorder("then "));
        bar_->SetQuery(text.substr(19), /*submit=*/false);  // the last letter
        return false;
    });
    bar_->SetQuery(u"ab", /*submit=*/false);  // the listener changes this to "a"
    bar_->SetQuery(u"ab", /*submit=*/false);
    EXPECT_EQ(TakeEvents(), "then a, then ab");
}

TEST_F(SearchBar, UnchangedQueryIsNotReported) {
    InitBar();
    bar_->SetQuery(u"ab", /*submit=*/true);
    bar_->SetQuery(u"ab", /*submit=*/false);
    EXPECT_EQ(TakeEvents(), "changed ab, submit ab");
}

TEST_F(SearchBar, EmptyQueryIsNotSubmitted) {
    InitBar();
    bar_->SetQuery(u"ab", /*submit=*/false);
    bar_->SetQuery(u"", /*submit=*/true);
    EXPECT_EQ(TakeEvents(), "changed ab, changed ");
}

TEST_F(SearchBar, IconifiedBarIsAsWideAsSearchButton) {
    InitBar();
    bar_->Measure(Unspecified(), Unspecified());
    EXPECT_EQ(bar_->GetMeasuredWidth(), 20);
}

TEST_F(SearchBar, OpenBarMeasuresPreferredSizeWithinMaxWidth) {
    // An open bar prefers 1000 x 100. A maximum width other than 0 replaces the 1000.
    const struct {
        int maxWidth;
        uint32_t spec;  // for the width and the height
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
    InitBar();
    // The size that the bar has while it is iconified must not be used for the open bar.
    bar_->Measure(Unspecified(), Unspecified());
    bar_->SetIconified(false);
    for (const auto& [maxWidth, spec, width, height] : CASES) {
        bar_->SetMaxWidth(maxWidth);
        bar_->Measure(spec, spec);
        EXPECT_EQ(bar_->GetMeasuredWidth(), width);
        EXPECT_EQ(bar_->GetMeasuredHeight(), height);
    }
}

TEST_F(SearchBar, QueryCanBeSubmittedWithoutCloseButton) {
    InitOpenBar();
    close_.reset();
    bar_->SetQuery(u"a", /*submit=*/true);
    EXPECT_EQ(TakeEvents(), "changed a, submit a");
}

TEST_F(SearchBar, FocusListenerCannotSetQueryOfDestroyedField) {
    InitOpenBar();
    ASSERT_TRUE(field_->IsFocused());
    bar_->SetOnQueryFocusChangeListener(
        [this](auto...) { bar_->SetQuery(u"late", /*submit=*/true); });
    field_.reset();  // takes the focus from the field, which calls the listener
    EXPECT_EQ(TakeEvents(), "");
}

TEST_F(SearchBar, BarWithDestroyedFieldHasNoQuery) {
    InitOpenBar();
    bar_->SetQuery(u"a", /*submit=*/false);
    field_.reset();
    submit_->PerformClick();
    bar_->SetIconified(true);
    bar_->InitSearchBar();
    EXPECT_EQ(bar_->GetQuery(), u"");
    EXPECT_EQ(bar_->GetTextSize(), 0);
    EXPECT_EQ(TakeEvents(), "changed a");  // nothing was submitted
}

TEST_F(SearchBar, PartMayReleaseBarDuringInitSearchBar) {
    field_->SetOnLayoutConfigChangedCallback([this](auto...) { bar_.reset(); });
    InitBar();
    EXPECT_EQ(VisibleParts(), "b");  // InitSearchBar has gone on to its end
    RunTasks();                      // destroys the bar
    EXPECT_EQ(field_->GetParent(), nullptr);
}

TEST_F(SearchBar, PartsDoNothingAfterCloseListenerReleasedBar) {
    InitOpenBar();
    ASSERT_TRUE(field_->IsFocused());
    bar_->SetOnQueryFocusChangeListener(EventRecorder("focus"));
    bar_->SetOnCloseListener([this] {
        bar_.reset();
        return false;
    });
    close_->PerformClick();
    ASSERT_EQ(bar_, nullptr);
    RunTasks();    // destroys the bar
    TakeEvents();  // drops the earlier events
    field_->SetText(u"a");
    for (UIComponent* part : Parts()) {
        part->PerformClick();
    }
    EXPECT_EQ(field_->GetText(), u"a");
    EXPECT_EQ(TakeEvents(), "");
}

}  // namespace
}  // namespace KIVO::QOR
