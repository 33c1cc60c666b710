#include <array>
#include <map>
#include <random>

#include "base/call_if_set.h"
#include "base/logger.h"
#include "qor/layout/ui_directional_layout.h"
#include "qor/widget/pager/ui_page_slider_indicator.h"
#include "testing/input_fixture.h"

namespace KIVO::QOR {
namespace {

using std::to_string;

/// Pages that take the focus and know their position.
class Pages : public UIPageSliderProvider {
public:
    explicit Pages(size_t count) : count_(count) {}

    size_t GetCount() const override { return count_; }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        EXPECT_LT(position, count_);
        const uint64_t object = ++last_;
        UIComponent& page = *(shown[object] = MakeHostOwned<UIComponent>());
        page.SetId(static_cast<int>(position));
        page.SetFocusableInTouchMode(true);
        container.AddComponent(&page, MATCH_PARENT, MATCH_PARENT);
        CallIfSet(whileBuilding);
        return object;
    }
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) override {
        ASSERT_TRUE(shown.contains(object));
        EXPECT_EQ(shown[object]->GetId(), static_cast<int>(position));
        EXPECT_EQ(shown[object]->GetParent(), &container);
        container.RemoveComponent(shown[object].get());
        shown.erase(object);
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    void SetCount(size_t count) {
        count_ = count;
        observers_.NotifyObservers(&UIDataSetObserver::OnChanged);
    }

    std::map<uint64_t, HostOwned<UIComponent>> shown;
    std::function<void()> whileBuilding;

private:
    size_t count_;
    uint64_t last_ = 0;
};

struct SliderWithPages {
    explicit SliderWithPages(size_t count) : pages(count) {
        slider.AddComponent(&holder);
        for (UIStackLayout& container : containers) {
            holder.AddComponent(&container);
        }
        slider.SetProvider(&pages);
    }
    ~SliderWithPages() { slider.SetProvider(nullptr); }

    Pages pages;
    UIPageSlider slider;
    UIDirectionalLayout holder;
    std::array<UIStackLayout, 7> containers;
};

/// A slider that is used at random, and then has to show what a new one shows at the same page.
class PageSliderRandomTest : public InputFixture, public UIPageSlider::UIPageChangeListener {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int padding = 0;
        int margin = 0;
        unsigned orientation = UIPageSlider::HORIZONTAL;
        int direction = LAYOUT_DIRECTION_LTR;
        bool circular = false;
        size_t limit = 1;
    };

    PageSliderRandomTest() {
        SetGlobalLogLevel(Logger::FATAL);
        dot_.SetBounds({0, 0, 10, 10});
    }
    ~PageSliderRandomTest() override { SetGlobalLogLevel(Logger::INFO); }

    int Below(int limit) { return static_cast<int>(random_() % limit); }

    static void Apply(const Settings& settings, UIPageSlider& slider) {
        slider.SetWidth(settings.size.x);
        slider.SetHeight(settings.size.y);
        slider.SetPadding(settings.padding, 0, 2 * settings.padding, settings.padding);
        slider.SetPageMargin(settings.margin);
        slider.SetOrientation(settings.orientation);
        slider.SetLayoutDirection(settings.direction);
        slider.SetCircularModeEnabled(settings.circular);
        slider.SetOffscreenPageLimit(settings.limit);
    }

    /// The current page, and where all stand on the screen.
    static std::string Look(const SliderWithPages& shown) {
        std::string look = to_string(shown.slider.GetCurrentItem()) + ":";
        for (size_t slot = 0; slot < shown.holder.GetChildCount(); ++slot) {
            const auto& container =
                static_cast<const UIStackLayout&>(*shown.holder.GetChildAt(slot));
            if (const UIComponent* page = container.GetChildAt(0)) {
                const Vector2<int> place = page->GetLocationOnScreen();
                for (const int each :
                     {page->GetId(), place.x, place.y, page->GetWidth(), page->GetHeight()}) {
                    look.append(" ").append(to_string(each));
                }
                look.append(",");
            }
        }
        return look;
    }

    std::string LookOfANewOne() {
        SliderWithPages fresh(used_->pages.GetCount());
        Apply(settings_, fresh.slider);
        fresh.slider.SetCurrentItem(used_->slider.GetCurrentItem(), false);
        root_.AddComponent(&fresh.slider);
        Draw();
        std::string look = Look(fresh);
        root_.RemoveComponent(&fresh.slider);
        return look;
    }

    // Listeners and the provider answer with changes of their own.
    void OnPageSelected(size_t) override { Meddle(4); }
    void OnPageScrollStateChanged(int state) override {
        notifiedState_ = state;
        Meddle(8);
    }
    void Meddle(int odds) {
        if (meddles_ && Below(odds) == 0) {
            Change();
        }
    }

    void MoveFinger() {
        if (!std::exchange(fingerIsDown_, true)) {
            finger_ = {20.0f + Below(160), 20.0f + Below(160)};
            touch_.Down(finger_);
        }
        for (int i = 0; i < 3; ++i) {
            Advance(std::chrono::milliseconds(10));
            finger_ = finger_ + Vector2<float>(Below(100) - 50, Below(100) - 50);
            touch_.Move(finger_);
        }
    }
    void LiftFinger() {
        if (std::exchange(fingerIsDown_, false)) {
            Below(5) == 0 ? touch_.Cancel() : touch_.Up();
        }
    }
    void ToggleScene() {
        UIPageSlider& slider = used_->slider;
        slider.GetParent() != nullptr ? root_.RemoveComponent(&slider)
                                      : root_.AddComponent(&slider);
    }
    void FocusAPage() {
        auto page = used_->pages.shown.begin();
        std::advance(page, Below(static_cast<int>(used_->pages.shown.size()) + 1));
        if (page != used_->pages.shown.end()) {
            page->second->RequestFocus();
        }
    }

    /// What leaves all pages that stay in the window as they are.
    void Use() {
        const std::function<void()> uses[] = {
            [&] { MoveFinger(); },
            [&] { MoveFinger(); },
            [&] { LiftFinger(); },
            [&] { LiftFinger(); },
            [&] { ToggleScene(); },
            [&] { FocusAPage(); },
            [&] { used_->slider.SetCurrentItem(Below(9), Below(2) == 0); },
            [&] { used_->slider.SetCurrentItem(Below(9), Below(2) == 0); },
            [&] { used_->slider.SetSlidingEnabled(Below(3) != 0); },
            [&] { used_->slider.SetEnabled(Below(3) != 0); },
            [&] { used_->slider.RequestLayout(); },
            [&] {
                settings_.size = {100 + Below(10) * 10, 100 + Below(10) * 10};
            },
            [&] { settings_.margin = Below(3) * 10; },
            [&] { settings_.padding = Below(3) * 5; },
        };
        uses[Below(std::size(uses))]();
        Apply(settings_, used_->slider);
    }
    void Change() {
        const std::function<void()> changes[] = {
            [&] { settings_.direction ^= 1; },
            [&] { settings_.orientation ^= 1; },
            [&] { settings_.circular = !settings_.circular; },
            [&] { settings_.limit = 1 + Below(3); },
            [&] { used_->pages.SetCount(1 + Below(9)); },
            [&] { used_->slider.SetProvider(&used_->pages); },
            [&] { used_->slider.SetCurrentItem(Below(9), Below(2) == 0); },
            [&] { FocusAPage(); },
        };
        changes[Below(std::size(changes))]();
        Apply(settings_, used_->slider);
    }

    /// The pages by their positions, where each stands in the window only once.
    std::map<int, uint64_t> Objects() const {
        std::map<int, uint64_t> objects;
        const size_t window = 2 * settings_.limit + 1;
        if (!settings_.circular || used_->pages.GetCount() == window) {
            for (const auto& [object, page] : used_->pages.shown) {
                objects[page->GetId()] = object;
            }
        }
        return objects;
    }
    void ExpectNoneBuiltAgain(const std::map<int, uint64_t>& before) {
        for (const auto& [position, object] : Objects()) {
            const auto old = before.find(position);
            EXPECT_TRUE(old == before.end() || old->second == object) << position;
        }
    }

    void UseAtRandom(int seed, bool meddles) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        SliderWithPages used(1 + Below(9));
        used_ = &used;
        settings_ = Settings();
        used.slider.GetPageChangeListeners().RegisterObserver(*this);
        used.pages.whileBuilding = [this] { Meddle(20); };
        UIPageSliderIndicator indicator;
        Place(root_, indicator, {0, 0, MATCH_CONTENT, MATCH_CONTENT});
        indicator.SetItemElement(&dot_, &dot_);
        indicator.SetPageSlider(&used.slider);
        ToggleScene();
        Draw();
        for (int i = 0; i < 16; ++i) {
            meddles_ = meddles;
            if (Below(3) == 0) {
                Change();
            } else {
                const std::map<int, uint64_t> before = Objects();
                Use();
                if (!meddles) {
                    ExpectNoneBuiltAgain(before);
                }
            }
            for (int frames = Below(4); frames > 0; --frames) {
                Draw();
            }
            meddles_ = false;
        }

        LiftFinger();
        used.slider.SetEnabled(true);
        used.slider.SetSlidingEnabled(true);
        if (used.slider.GetParent() == nullptr) {
            ToggleScene();
        }
        Draw();
        RunUntilIdle();
        EXPECT_EQ(used.slider.GetPageScrollState(), UIPageSlider::IDLE);
        EXPECT_EQ(notifiedState_, UIPageSlider::IDLE);
        EXPECT_EQ(indicator.GetCurrentItem(), static_cast<int64_t>(used.slider.GetCurrentItem()));
        EXPECT_EQ(indicator.GetWidth(), 10 * static_cast<int>(used.pages.GetCount()));
        const std::string look = Look(used);
        ToggleScene();
        EXPECT_EQ(look, LookOfANewOne());
    }

    std::mt19937 random_;
    ShapeElement dot_;
    SliderWithPages* used_ = nullptr;
    Settings settings_;
    bool meddles_ = false;
    int notifiedState_ = UIPageSlider::IDLE;
    bool fingerIsDown_ = false;
    Vector2<float> finger_;
};

TEST_F(PageSliderRandomTest, ComesToRestAsANewOneAndBuildsNoPageTwice) {
    for (int seed = 0; seed < 150; ++seed) {
        UseAtRandom(seed, false);
    }
}

TEST_F(PageSliderRandomTest, ComesToRestThoughItsListenersChangeIt) {
    for (int seed = 0; seed < 150; ++seed) {
        UseAtRandom(seed, true);
    }
}

}  // namespace
}  // namespace KIVO::QOR
