package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;
import static kivo.qor.preview.WindowScript.xdotool;

import java.awt.AWTException;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.TextField;
import kivo.qor.desktop.ScreenWindow;

/** What only a desk has, in the real window: shortcuts, and keyboards of other countries. */
final class DeskScript {
    private final WindowScript script = new WindowScript(ScreenWindow.open("Desk"));
    private TextField field;

    private DeskScript() throws AWTException {
        script.screen.show(this::build);
        script.expectPixel("the content shows", script.at(1, 1), DAWN);
        xdotool("search --sync --onlyvisible --name ^Desk windowfocus --sync");
    }

    public static void main(String[] arguments) {
        try {
            DeskScript desk = new DeskScript();
            desk.playShortcuts();
        } catch (AWTException | RuntimeException | AssertionError failure) {
            failure.printStackTrace();
            System.exit(1);
        }
        System.exit(0);
    }

    private ComponentContainer build() {
        ComponentContainer page = page("Desk", "Keys and other windows");
        field = new TextField();
        field.setTextSize(dp(16));
        place(page, field, MARGIN, TOP, FULL, 40);
        return page;
    }

    private void playShortcuts() {
        script.tap(field);
        xdotool("key a ctrl+1 ctrl+minus alt+f b");
        expectText("ab");
    }

    private void expectText(String text) {
        script.expect("the field holds " + text, () -> field.getText().equals(text));
    }
}
