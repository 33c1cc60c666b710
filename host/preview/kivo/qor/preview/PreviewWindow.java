package kivo.qor.preview;

import javax.swing.JMenu;
import javax.swing.JMenuBar;
import kivo.qor.desktop.Screen;
import kivo.qor.desktop.ScreenWindow;

/** The window of the preview, with a menu of its pages. */
final class PreviewWindow {
    final ScreenWindow window;

    private final PageSwitch pages;

    PreviewWindow() {
        JMenu menu = new JMenu("Pages");
        for (String name : Pages.names()) {
            menu.add(name).addActionListener(event -> show(name));
        }
        JMenuBar bar = new JMenuBar();
        bar.add(menu);
        window = ScreenWindow.open("QOR", bar, Screen.WIDTH, Screen.HEIGHT);
        pages = new PageSwitch(window.screen);
    }

    Page show(String name) {
        window.setTitle("QOR: " + name);
        return pages.show(name);
    }
}
