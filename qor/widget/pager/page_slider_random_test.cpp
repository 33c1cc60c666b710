#include <array>
#include <chrono>
#include <iterator>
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

/// Provides pages that can have the focus. The id of a page is its position.
class Pages : public UIPageSliderProvider {
public:
    explicit Pages(size_t count) : count_(count) {}

    size_t GetCount() const override { return count_; }
    uint64_t InstantiateItem(UIComponentContainer& container, size_t position) override {
        EXPECT_LT(position, count_);
        const uint64_t object = ++lastObject_;
        UIComponent& page = *(existing[object] = MakeHostOwned<UIComponent>());
        page.SetId(static_cast<int>(position));
        page.SetFocusableInTouchMode(true);
        container.AddComponent(&page, MATCH_PARENT, MATCH_PARENT);
        CallIfSet(onInstantiate);
        return object;
    }
    void DestroyItem(UIComponentContainer& container, size_t position, uint64_t object) override {
        ASSERT_TRUE(existing.contains(object));
        EXPECT_EQ(existing[object]->GetId(), static_cast<int>(position));
        EXPECT_EQ(existing[object]->GetParent(), &container);
        container.RemoveComponent(existing[object].get());
        existing.erase(object);
    }
    bool IsComponentFromObject(const UIComponent&, uint64_t) const override { return false; }

    void SetCount(size_t count) {
        count_ = count;
        observers_.NotifyObservers(&UIDataSetObserver::OnChanged);
    }

    std::map<uint64_t, HostOwned<UIComponent>> existing;  // the pages that exist, by their objects
    std::function<void()> onInstantiate;                  // called when a page is created

private:
    size_t count_;
    uint64_t lastObject_ = 0;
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
    // The slider has the current page, and on each side as many as the limit of Settings. That is
    // at most 3, so there are up to seven pages.
    std::array<UIStackLayout, 7> containers;
};

/// Uses a page slider at random and lets it come to rest. Then it has to look like a new slider
/// with the same settings and the same current page.
class PageSliderRandomTest : public InputFixture, public UIPageSlider::UIPageChangeListener {
protected:
    struct Settings {
        Vector2<int> size{200, 200};
        int padding = 0;
        int margin = 0;
        unsigned orientation = UIPageSlider::HORIZONTAL;
        int direction = LAYOUT_DIRECTION_LTR;
        bool circular = false;
        size_t limit = 1;  // the number of pages that are kept on each side of the current one
    };

    PageSliderRandomTest() {
        SetGlobalLogLevel(Logger::FATAL);
        dot_.SetBounds({0, 0, 10, 10});
    }
    ~PageSliderRandomTest() override { SetGlobalLogLevel(Logger::INFO); }

    int RandomBelow(int limit) { return static_cast<int>(random_() % limit); }

    static void ApplySettings(const Settings& settings, UIPageSlider& slider) {
        slider.SetWidth(settings.size.x);
        slider.SetHeight(settings.size.y);
        slider.SetPadding(settings.padding, 0, 2 * settings.padding, settings.padding);
        slider.SetPageMargin(settings.margin);
        slider.SetOrientation(settings.orientation);
        slider.SetLayoutDirection(settings.direction);
        slider.SetCircularModeEnabled(settings.circular);
        slider.SetOffscreenPageLimit(settings.limit);
    }

    /// Returns the current page, and the positions, places and sizes of all pages that exist.
    static std::string Describe(const SliderWithPages& shown) {
        std::string description = to_string(shown.slider.GetCurrentItem()) + ":";
        for (size_t slot = 0; slot < shown.holder.GetChildCount(); ++slot) {
            const auto& container =
                static_cast<const UIStackLayout&>(*shown.holder.GetChildAt(slot));
            if (const UIComponent* page = container.GetChildAt(0)) {
                const Vector2<int> place = page->GetLocationOnScreen();
                for (const int each :
                     {page->GetId(), place.x, place.y, page->GetWidth(), page->GetHeight()}) {
                    description.append(" ").append(to_string(each));
                }
                description.append(",");
            }
        }
        return description;
    }

    /// Describes a new slider with the same settings and the same current page.
    std::string DescribeNewSlider() {
        SliderWithPages fresh(used_->pages.GetCount());
        ApplySettings(settings_, fresh.slider);
        fresh.slider.SetCurrentItem(used_->slider.GetCurrentItem(), /*smooth=*/false);
        root_.AddComponent(&fresh.slider);
        Draw();
        std::string description = Describe(fresh);
        root_.RemoveComponent(&fresh.slider);
        return description;
    }

    // While `listenersAreActive_` is set, the listener and the provider sometimes make a change.
    void OnPageSelected(size_t) override { MaybeChange(4); }
    void OnPageScrollStateChanged(int state) override {
        notifiedState_ = state;
        MaybeChange(8);
    }
    /// Makes a change with a chance of 1 in `odds`.
    void MaybeChange(int odds) {
        if (listenersAreActive_ && RandomBelow(odds) == 0) {
            DoActionThatMayReplacePages();
        }
    }

    void MoveFinger() {
        if (!std::exchange(fingerIsDown_, true)) {
            finger_ = {20.0f + RandomBelow(160), 20.0f + RandomBelow(160)};
            touch_.Down(finger_);
        }
        for (int i = 0; i < 3; ++i) {
            Advance(std::chrono::milliseconds(10));
            finger_ = finger_ + Vector2<float>(RandomBelow(100) - 50, RandomBelow(100) - 50);
            touch_.Move(finger_);
        }
    }
    void LiftFinger() {
        if (std::exchange(fingerIsDown_, false)) {
            RandomBelow(5) == 0 ? touch_.Cancel() : touch_.Up();
        }
    }
    void AddOrRemoveSlider() {
        UIPageSlider& slider = used_->slider;
        slider.GetParent() != nullptr ? root_.RemoveComponent(&slider)
                                      : root_.AddComponent(&slider);
    }
    void FocusRandomPage() {
        auto page = used_->pages.existing.begin();
        std::advance(page, RandomBelow(static_cast<int>(used_->pages.existing.size()) + 1));
        if (page != used_->pages.existing.end()) {
            page->second->RequestFocus();
        }
    }

    /// Does something at random for which the slider must not create a page again that it already
    /// has.
    void DoActionThatKeepsPages() {
        const std::function<void()> actions[] = {
            [&] { MoveFinger(); },
            [&] { MoveFinger(); },
            [&] { LiftFinger(); },
            [&] { LiftFinger(); },
            [&] { AddOrRemoveSlider(); },
            [&] { FocusRandomPage(); },
            [&] { used_->slider.SetCurrentItem(RandomBelow(9), /*smooth=*/RandomBelow(2) == 0); },
            [&] { used_->slider.SetCurrentItem(RandomBelow(9), /*smooth=*/RandomBelow(2) == 0); },
            [&] { used_->slider.SetSlidingEnabled(RandomBelow(3) != 0); },
            [&] { used_->slider.SetEnabled(RandomBelow(3) != 0); },
            [&] { used_->slider.RequestLayout(); },
            [&] {
                settings_.size = {100 + RandomBelow(10) * 10, 100 + RandomBelow(10) * 10};
            },
            [&] { settings_.margin = RandomBelow(3) * 10; },
            [&] { settings_.padding = RandomBelow(3) * 5; },
        };
        actions[RandomBelow(std::size(actions))]();
        ApplySettings(settings_, used_->slider);
    }
    /// Does something at random for which the slider may create all its pages again.
    void DoActionThatMayReplacePages() {
        const std::function<void()> changes[] = {
            [&] { settings_.direction ^= 1; },
            [&] { settings_.orientation ^= 1; },
            [&] { settings_.circular = !settings_.circular; },
            [&] { settings_.limit = 1 + RandomBelow(3); },
            [&] { used_->pages.SetCount(1 + RandomBelow(9)); },
            [&] { used_->slider.SetProvider(&used_->pages); },
            [&] { used_->slider.SetCurrentItem(RandomBelow(9), /*smooth=*/RandomBelow(2) == 0); },
            [&] { FocusRandomPage(); },
        };
        changes[RandomBelow(std::size(changes))]();
        ApplySettings(settings_, used_->slider);
    }

    /// Returns the objects of the pages that the slider must not create again, by position.
    std::map<int, uint64_t> GetObjectsByPosition() const {
        const size_t slots = 2 * settings_.limit + 1;
        if (settings_.circular && used_->pages.GetCount() != slots) {
            // With fewer pages than slots, a page may be in several slots. With more, it may leave
            // the slider at one end and come back at the other.
            return {};
        }
        std::map<int, uint64_t> objects;
        for (const auto& [object, page] : used_->pages.existing) {
            objects[page->GetId()] = object;
        }
        return objects;
    }
    void ExpectNoPageCreatedAgain(const std::map<int, uint64_t>& before) {
        for (const auto& [position, object] : GetObjectsByPosition()) {
            const auto old = before.find(position);
            EXPECT_TRUE(old == before.end() || old->second == object) << position;
        }
    }

    /// Lets the slider come to rest, in the window and enabled.
    void BringToRest(UIPageSlider& slider) {
        LiftFinger();
        slider.SetEnabled(true);
        slider.SetSlidingEnabled(true);
        if (slider.GetParent() == nullptr) {
            root_.AddComponent(&slider);
        }
        Draw();
        RunUntilIdle();
    }

    /// Does 16 random actions, each followed by up to 3 frames. Then checks the slider at rest.
    void UseAtRandom(int seed, bool listenersMakeChanges) {
        SCOPED_TRACE(seed);
        random_.seed(seed);
        SliderWithPages used(1 + RandomBelow(9));
        used_ = &used;
        settings_ = Settings();
        used.slider.GetPageChangeListeners().RegisterObserver(*this);
        used.pages.onInstantiate = [this] { MaybeChange(20); };
        UIPageSliderIndicator indicator;
        Place(root_, indicator, {0, 0, MATCH_CONTENT, MATCH_CONTENT});
        indicator.SetItemElement(&dot_, &dot_);
        indicator.SetPageSlider(&used.slider);
        root_.AddComponent(&used.slider);
        Draw();

        listenersAreActive_ = listenersMakeChanges;
        for (int i = 0; i < 16; ++i) {
            if (RandomBelow(3) == 0) {
                DoActionThatMayReplacePages();
            } else {
                const std::map<int, uint64_t> before = GetObjectsByPosition();
                DoActionThatKeepsPages();
                if (!listenersMakeChanges) {
                    ExpectNoPageCreatedAgain(before);
                }
            }
            for (int frames = RandomBelow(4); frames > 0; --frames) {
                Draw();
            }
        }

        listenersAreActive_ = false;
        BringToRest(used.slider);
        EXPECT_EQ(used.slider.GetPageScrollState(), UIPageSlider::IDLE);
        EXPECT_EQ(notifiedState_, UIPageSlider::IDLE);
        EXPECT_EQ(indicator.GetCurrentItem(), static_cast<int64_t>(used.slider.GetCurrentItem()));
        EXPECT_EQ(indicator.GetWidth(), 10 * static_cast<int>(used.pages.GetCount()));

        const std::string description = Describe(used);
        root_.RemoveComponent(&used.slider);
        EXPECT_EQ(description, DescribeNewSlider());
    }

    std::mt19937 random_;
    ShapeElement dot_;
    SliderWithPages* used_ = nullptr;
    Settings settings_;
    bool listenersAreActive_ = false;  // never set while the slider comes to rest
    int notifiedState_ = UIPageSlider::IDLE;
    bool fingerIsDown_ = false;
    Vector2<float> finger_;
};

TEST_F(PageSliderRandomTest, UsedSliderLooksLikeNewAndKeepsItsPages) {
    for (int seed = 0; seed < 150; ++seed) {
        UseAtRandom(seed, /*listenersMakeChanges=*/false);
    }
}

TEST_F(PageSliderRandomTest, UsedSliderLooksLikeNewWhenListenersMakeChanges) {
    for (int seed = 0; seed < 150; ++seed) {
        UseAtRandom(seed, /*listenersMakeChanges=*/true);
    }
}

}  // namespace
}  // namespace KIVO::QOR
