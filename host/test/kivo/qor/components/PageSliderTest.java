package kivo.qor.components;

import static kivo.qor.testkit.TestEngine.onUiThread;
import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import kivo.qor.database.DataSetSubscriber;
import kivo.qor.styles.Style;
import kivo.qor.testkit.ZeroHandles;
import kivo.qor.utils.CallbackHelper;
import org.junit.Test;

public class PageSliderTest {
    private final List<String> events = new ArrayList<>();

    /**
     * Provides pages, and records `+` with name and position for each page that is created, `-` for each that is
     * destroyed, and a pair of parentheses for each update.
     */
    private class Book extends PageSliderProvider {
        final String name;
        int count;
        DataSetSubscriber subscriber;

        Book(String name, int count) {
            this.name = name;
            this.count = count;
        }

        @Override
        public int getCount() {
            return count;
        }

        @Override
        public Component createPage(int position) {
            events.add("+" + name + position);
            return new Component();
        }

        @Override
        public void onPageDestroyed(int position, Component page) {
            events.add("-" + name + position);
        }

        @Override
        public void startUpdate(ComponentContainer container) {
            events.add("(");
        }

        @Override
        public void onUpdateFinished(ComponentContainer container) {
            events.add(")");
        }

        @Override
        public void addDataSubscriber(DataSetSubscriber added) {
            super.addDataSubscriber(added);
            subscriber = added;
        }
    }

    /** Returns the events since the last call, in one text. */
    private String takeEvents() {
        String all = String.join("", events);
        events.clear();
        return all;
    }

    /** Returns a slider of 100 x 50 pixels, with a listener that records its calls in `events`, as a Book does. */
    private PageSlider sliderWithListener() {
        PageSlider slider = new PageSlider();
        slider.setSize(100, 50);
        slider.setPageChangedListener(new PageSlider.PageChangedListener() {
            @Override
            public void onPageScrolled(int position, float offset, int pixels) {
                events.add(" scrolled " + position + " " + offset + " " + pixels);
            }

            @Override
            public void onPageScrollStateChanged(int state) {
                events.add(state == PageSlider.IDLE ? " idle" : " state " + state);
            }

            @Override
            public void onPageSelected(int position) {
                events.add(" page " + position);
            }
        });
        return slider;
    }

    @Test
    public void sliderHasThreePagesAtATime() throws Exception {
        onUiThread(() -> {
            PageSlider slider = sliderWithListener();
            slider.setProvider(new Book("a", 10));
            assertEquals("(+a0)(+a1)(+a2) idle", takeEvents());

            // Without an animation, the slider reports a scroll by one whole page of 100 pixels.
            slider.setCurrentPage(9, /*smooth=*/false);
            assertEquals("(-a0)(-a1)(-a2)(+a7)(+a8)(+a9) page 9 scrolled 9 1.0 100 idle", takeEvents());
            slider.setProvider(null);
        });
    }

    @Test
    public void replacedProviderDestroysItsPages() throws Exception {
        onUiThread(() -> {
            PageSlider slider = sliderWithListener();
            slider.setProvider(new Book("a", 3));
            slider.setCurrentPage(2, /*smooth=*/false);
            takeEvents();

            slider.setProvider(new Book("b", 1));
            // The slider is idle without the first provider, and then with the second.
            assertEquals("(-a0)(-a1)(-a2) idle(+b0) idle", takeEvents());

            slider.setProvider(null);
            assertEquals("(-b0) idle", takeEvents());
            assertEquals(-1, slider.getCurrentPage());
        });
    }

    @Test
    public void negativePageCountCountsAsZero() throws Exception {
        onUiThread(() -> {
            PageSlider slider = sliderWithListener();
            Book book = new Book("a", -5);
            slider.setProvider(book);
            assertEquals(" idle", takeEvents());

            book.count = 1;
            book.notifyDataChanged();
            assertEquals("(+a0) page 0", takeEvents());
            slider.setProvider(null);
        });
    }

    @Test
    public void styleSetsHowManyPagesAreKept() throws Exception {
        onUiThread(() -> {
            PageSlider slider = new PageSlider();
            slider.applyStyle(new Style("").set("page_cache_size", 2));
            slider.setProvider(new Book("a", 10));
            takeEvents();
            slider.setCurrentPage(9, /*smooth=*/false);
            assertEquals("(-a0)(-a1)(-a2)(-a3)(-a4)(+a5)(+a6)(+a7)(+a8)(+a9)", takeEvents());
            slider.setProvider(null);
        });
    }

    @Test
    public void sliderKeepsAtMostThousandPagesOnEachSide() throws Exception {
        onUiThread(() -> {
            PageSlider slider = new PageSlider();
            slider.setPageCacheSize(Integer.MIN_VALUE + 1_500);  // ignored, although an int holds twice this as 3,000
            slider.setPageCacheSize(Integer.MAX_VALUE);
            assertEquals(1_000, slider.nativeGetOffscreenPageLimit(slider.getHandle()));
            // One container for the current page, and 1,000 on each side.
            ComponentContainer holder = (ComponentContainer) slider.getComponentAt(0);
            assertNull(holder.getComponentAt(2_001));
        });
    }

    @Test
    public void providerReplacedWhileCreatingPageLeavesNoPages() throws Exception {
        onUiThread(() -> {
            for (Book replacement : new Book[] {null, new Book("b", 3)}) {
                PageSlider slider = new PageSlider();
                slider.setProvider(new Book("a", 3) {
                    @Override
                    public Component createPage(int position) {
                        if (position == 1) {
                            slider.setProvider(replacement);
                        }
                        return super.createPage(position);
                    }
                });
                // The replacement creates its pages only in a later task of the UI thread. Until
                // then, the containers for the three pages are empty.
                ComponentContainer holder = (ComponentContainer) slider.getComponentAt(0);
                for (int i = 0; i < 3; ++i) {
                    ComponentContainer container = (ComponentContainer) holder.getComponentAt(i);
                    assertNull(container.getComponentAt(0));
                }
                slider.setProvider(new Book("c", 1));
                assertEquals(0, slider.getCurrentPage());
                slider.setProvider(null);
            }
        });
    }

    @Test
    public void releasedSliderIgnoresItsProvider() throws Exception {
        onUiThread(() -> {
            PageSlider host = new PageSlider();
            // A second native slider for the same host object, which no cleaner releases. It has no
            // containers for pages, and so creates no pages.
            long handle = host.nativeGetHandle();
            CallbackHelper.add(handle, host);
            Book book = new Book("a", 0);
            host.nativeSetProvider(handle, book);
            book.count = 2;
            book.notifyDataChanged();
            assertEquals("the slider has noticed its first page", 0, host.nativeGetCurrentItem(handle));

            CallbackHelper.removeFromNative(handle);
            Component.release(handle);
            book.count = 3;
            book.subscriber.onChanged();  // the subscriber of the released slider
            assertEquals("", takeEvents());
        });
    }

    @Test
    public void sliderSettingsReadBackUnlessInvalid() throws Exception {
        onUiThread(() -> {
            PageSlider slider = new PageSlider();
            long handle = slider.getHandle();
            slider.setPageCacheSize(2);
            slider.setPageCacheSize(-1);  // ignored
            slider.setOrientation(PageSlider.VERTICAL);
            slider.setOrientation(2);  // ignored
            slider.nativeSetPageMargin(handle, 7);
            slider.nativeSetPageSwitchTime(handle, 0);  // restores the default, 600
            slider.nativeSetReboundEffectParams(handle, /*overscrollPercent=*/30,
                    /*remainVisiblePercent=*/10, /*overscrollRate=*/0.5f);

            ReboundEffectParams params = new ReboundEffectParams();
            slider.nativeGetReboundEffectParams(handle, params);
            assertEquals(2, slider.nativeGetOffscreenPageLimit(handle));
            assertEquals(PageSlider.VERTICAL, slider.nativeGetOrientation(handle));
            assertEquals(7, slider.nativeGetPageMargin(handle));
            assertEquals(600, slider.nativeGetPageSwitchTime(handle));
            assertEquals(30, params.overscrollPercent);
            assertEquals(0.5f, params.overscrollRate, 0);
            assertEquals(10, params.remainVisiblePercent);
        });
    }

    @Test
    public void indicatorTurnsThePagesOfItsSlider() throws Exception {
        onUiThread(() -> {
            PageSlider slider = new PageSlider();
            slider.setSize(100, 50);
            slider.setProvider(new Book("a", 4));
            PageSliderIndicator dots = new PageSliderIndicator();
            dots.setPageSlider(slider);
            long noElement = 8;
            dots.nativeSetItemElements(dots.getHandle(), new long[] {noElement});  // ignored: two are needed
            dots.nativeSetSelected(dots.getHandle(), 3);
            dots.nativeSetSelected(dots.getHandle(), -1);  // ignored
            assertEquals(3, slider.getCurrentPage());
            assertEquals(3, dots.nativeGetSelected(dots.getHandle()));
            assertEquals(4, dots.nativeGetCount(dots.getHandle()));

            dots.nativeSetPageSlider(dots.getHandle(), -1);  // a negative handle counts as none
            assertEquals(0, dots.nativeGetCount(dots.getHandle()));
            slider.setProvider(null);
        });
    }

    @Test
    public void flipperShowsTheNextPageAndFlips() throws Exception {
        onUiThread(() -> {
            PageFlipper flipper = new PageFlipper();
            flipper.addComponent(new Component());
            flipper.addComponent(new Component());
            flipper.showNext();
            flipper.nativeSetCurrentIndex(flipper.getHandle(), -1);  // ignored
            assertEquals(1, flipper.nativeGetCurrentIndex(flipper.getHandle()));

            flipper.startFlipping(500);
            assertTrue(flipper.nativeIsFlipping(flipper.getHandle()));
            flipper.stopFlipping();
        });
    }

    @Test
    public void handleZeroChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(PageSlider.class).on(new PageSlider()).assertAllAreSilent();
            ZeroHandles.of(PageSliderIndicator.class).on(new PageSliderIndicator())
                    .assertAllAreSilent();
            ZeroHandles.of(PageFlipper.class).on(new PageFlipper()).assertAllAreSilent();
        });
    }
}
