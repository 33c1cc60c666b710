package kivo.qor.preview;

import java.util.function.Supplier;
import kivo.qor.components.ComponentContainer;
import kivo.qor.desktop.Screen;

/** Shows the preview's pages on a screen, one at a time. */
final class PageSwitch {
    private final Screen screen;
    private Page page;
    private ComponentContainer content;

    PageSwitch(Screen screen) {
        this.screen = screen;
    }

    /** Replaces the present page by a new one with this name. */
    Page show(String name) {
        return show(() -> Pages.create(name));
    }

    Page show(Supplier<Page> maker) {
        screen.show(() -> {
            stop();
            page = maker.get();
            content = page.build();
            return content;
        });
        return page;
    }

    /** Returns what the page has built. Call it on the UI thread. */
    ComponentContainer getContent() {
        return content;
    }

    /** Shows no page. */
    void clear() {
        screen.show(() -> {
            stop();
            return null;
        });
    }

    /** Empties the screen without using the page, whose objects have been released. Call it on the UI thread. */
    void forget() {
        page = null;
        content = null;
        screen.createRoot();
    }

    private void stop() {
        if (page != null) {
            page.stop();
            page = null;
            content = null;
        }
    }
}
