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

    /** A new page, in place of the one before. */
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

    /** On the UI thread: what the page has built. */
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

    /** On the UI thread: its objects have been released. */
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
