package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;
import static kivo.qor.preview.WindowScript.xdotool;

import java.awt.AWTException;
import java.awt.Toolkit;
import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.awt.datatransfer.StringSelection;
import javax.swing.JFrame;
import kivo.qor.components.Button;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.TextField;
import kivo.qor.desktop.ScreenWindow;

/** What only a desk has, in the real window: shortcuts, and keyboards of other countries. */
final class DeskScript {
    private final WindowScript script = new WindowScript(ScreenWindow.open("Desk", null, 1600, 2560));
    private TextField field;
    private Button keyed;
    private Button touched;
    private String clicks = "";

    private DeskScript() throws AWTException {
        script.screen.show(this::build);
        script.expectPixel("the content shows", script.at(1, 1), DAWN);
        script.expectPixel("a tablet fits a laptop", script.at(530, 850), DUSK);
        focus("Desk");
    }

    private static void focus(String window) {
        xdotool("search --sync --onlyvisible --name ^" + window + " windowfocus --sync");
    }

    public static void main(String[] arguments) {
        try {
            DeskScript desk = new DeskScript();
            desk.playShortcuts();
            desk.playDeadKeys();
            desk.playClipboard();
            desk.playFocusLoss();
        } catch (Exception | AssertionError failure) {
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
        keyed = button("keyed");
        touched = button("touched");
        place(page, keyed, MARGIN, TOP + 60, HALF, 40);
        place(page, touched, SECOND_COLUMN, TOP + 60, HALF, 40);
        return page;
    }

    private Button button(String name) {
        Button button = new Button();
        button.setText(name);
        button.setClickedListener(self -> clicks += name + " ");
        return button;
    }

    private void playShortcuts() {
        script.tap(field);
        xdotool("key a ctrl+1 ctrl+minus alt+f b");
        expectText("ab");
    }

    private void playDeadKeys() {
        xdotool("key BackSpace BackSpace c a f dead_acute e e Multi_key s s");
        expectText("caféeß");
    }

    private void playClipboard() throws Exception {
        Clipboard clipboard = Toolkit.getDefaultToolkit().getSystemClipboard();
        xdotool("key ctrl+a ctrl+x");
        expectText("");
        if (!clipboard.getData(DataFlavor.stringFlavor).equals("caféeß")) {
            throw new AssertionError("The clipboard does not hold what was cut");
        }
        clipboard.setContents(new StringSelection("from elsewhere"), null);
        xdotool("key ctrl+v");
        expectText("from elsewhere");
    }

    /** The last one: without a window manager Java's windows do not get the focus again. */
    private void playFocusLoss() {
        script.press(script.center(touched));
        xdotool("key Tab keydown space");
        script.expect("finger and key press a button each", () -> isPressed(touched) && isPressed(keyed));
        JFrame other = new JFrame("Other");
        other.setBounds(500, 0, 50, 50);
        other.setVisible(true);
        focus("Other");
        script.expect("both are let go", () -> !isPressed(touched) && !isPressed(keyed));
        script.release();
        xdotool("keyup space");
        script.tap(touched);
        script.expect("only the tap after that clicks", () -> clicks.equals("touched "));
    }

    private static boolean isPressed(Button button) {
        return button.nativeIsPressed(button.getHandle());
    }

    private void expectText(String text) {
        script.expect("the field holds " + text, () -> field.getText().equals(text));
    }
}
