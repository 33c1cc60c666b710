package kivo.qor.preview;

import static kivo.qor.preview.Kit.*;
import static kivo.qor.preview.WindowScript.xdotool;

import java.awt.AWTException;
import java.awt.EventQueue;
import java.awt.Toolkit;
import java.awt.datatransfer.Clipboard;
import java.awt.datatransfer.DataFlavor;
import java.awt.datatransfer.StringSelection;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import javax.swing.JFrame;
import javax.swing.JMenu;
import javax.swing.JMenuBar;
import javax.swing.JMenuItem;
import javax.swing.KeyStroke;
import kivo.qor.components.Button;
import kivo.qor.components.Component;
import kivo.qor.components.ComponentContainer;
import kivo.qor.components.ScrollView;
import kivo.qor.components.TextField;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.desktop.ScreenWindow;

/** Tests the real window with what only a desktop has: shortcuts, dead keys, a clipboard, a wheel and other windows. */
final class DeskScript {
    /** How far a step of the wheel scrolls, in vp. */
    private static final int WHEEL_STEP = 64;

    // The screen of a tablet, which is larger than that of a laptop.
    private static final int SCREEN_WIDTH = 1600;
    private static final int SCREEN_HEIGHT = 2560;

    private final ScreenWindow window = ScreenWindow.open("Desk", /*menu=*/null, SCREEN_WIDTH, SCREEN_HEIGHT);
    private final WindowScript script = new WindowScript(window);
    private ComponentContainer page;
    private TextField field;
    private Button keyButton;
    private Button touchButton;
    private ScrollView board;
    /** The names of the buttons that have been clicked. */
    private String clicks = "";
    /** The menu items that have been chosen. */
    private String chosenItems = "";

    private DeskScript() throws AWTException {
        script.screen.show(this::build);
        script.expectPixel("the content shows", script.pixelAt(1, 1), DAWN);
        script.expectPixel("the screen is shown to its lower right corner",
                new Script.Spot(SCREEN_WIDTH - 10, SCREEN_HEIGHT - 10), DUSK);
        focus("Desk");
    }

    private JMenuBar menuBar() {
        JMenuBar bar = new JMenuBar();
        // A disabled menu must not take the shortcut of the item in the next one.
        bar.add(menu("Later", "ctrl N")).setEnabled(false);
        bar.add(menu("Items", "ctrl A", "ctrl MINUS", "ctrl ENTER", "ctrl N", "ctrl shift A",
                "ctrl shift V", "ctrl BACK_SPACE"));
        return bar;
    }

    private JMenu menu(String name, String... shortcuts) {
        JMenu menu = new JMenu(name);
        for (String keys : shortcuts) {
            JMenuItem item = new JMenuItem(keys);
            item.setAccelerator(KeyStroke.getKeyStroke(keys));
            item.addActionListener(event -> chosenItems += name + " " + keys + ", ");
            menu.add(item);
        }
        return menu;
    }

    /** Gives the focus to the window whose title begins like this. */
    private static void focus(String title) {
        xdotool("search --sync --onlyvisible --name ^" + title + " windowfocus --sync");
    }

    public static void main(String[] arguments) {
        try {
            DeskScript desk = new DeskScript();
            // The order matters: the shortcuts need the menu, and the clipboard gets the text of the dead keys.
            desk.playSizes();
            desk.playMenu();
            desk.playShortcuts();
            desk.playShortcutWhileUiThreadWaits();
            desk.playDeadKeys();
            desk.playClipboard();
            desk.playWheel();
            desk.playFocusLoss();
        } catch (Exception | AssertionError failure) {
            failure.printStackTrace();
            System.exit(1);
        }
        System.exit(0);
    }

    private ComponentContainer build() {
        page = page("Desk", "Keys and other windows");
        field = new TextField();
        field.setTextSize(vp(16));
        place(page, field, MARGIN, TOP, FULL_WIDTH, 40);
        keyButton = button("keyed");
        touchButton = button("touched");
        place(page, keyButton, MARGIN, TOP + 60, HALF_WIDTH, 40);
        place(page, touchButton, SECOND_COLUMN, TOP + 60, HALF_WIDTH, 40);
        board = new ScrollView();
        place(page, board, MARGIN, TOP + 120, FULL_WIDTH, 200);
        ComponentContainer largeContent = new ComponentContainer();  // as large as its child
        place(largeContent, new Component(), 1000, 1000, 10, 10);
        board.addComponent(largeContent);
        return page;
    }

    private Button button(String name) {
        Button button = new Button();
        button.setText(name);
        button.setClickedListener(self -> clicks += name + " ");
        return button;
    }

    /** Resizes the window. The screen has to fill it. */
    private void playSizes() {
        // With one colour everywhere, the lower right corner is easy to check.
        script.runOnUiThread(() -> page.setBackground(new ShapeElement(DAWN)));
        // The pixels of the desktop for one pixel of the screen. `toDesktop` rounds, so the point is far away.
        double scale = window.toDesktop(10_000, 0).x / 10_000.0;
        xdotool("search --onlyvisible --name ^Desk windowsize 900 600");
        script.expect("the screen is as large as the window", () ->
                Math.abs(page.getWidth() * scale - 900) < 2 && Math.abs(page.getHeight() * scale - 600) < 2);
        expectLowerRightCorner();
    }

    /** Adds a menu above the screen, which has to keep its size. */
    private void playMenu() {
        int width = page.getWidth();
        int height = page.getHeight();
        window.setMenu(menuBar());
        script.expect("the menu is there", () -> window.toDesktop(0, 0).y > 0);
        script.expect("the screen keeps its size", () -> page.getWidth() == width && page.getHeight() == height);
        expectLowerRightCorner();
    }

    private void expectLowerRightCorner() {
        script.expectPixel("the lower right corner of the screen shows",
                new Script.Spot(page.getWidth() - 8, page.getHeight() - 8), DAWN);
    }

    private void playShortcuts() {
        script.tap(field);
        xdotool("key a ctrl+1 ctrl+minus alt+f b");
        expectText("ab");  // keys with Ctrl or Alt type nothing
        xdotool("key ctrl+a ctrl+Return ctrl+n");
        script.expect("the menu has what the text leaves",
                () -> chosenItems.equals("Items ctrl MINUS, Items ctrl ENTER, Items ctrl N, "));
        chosenItems = "";
        xdotool("key ctrl+shift+a ctrl+shift+v c");
        script.expect("with Shift, the menu comes first",
                () -> chosenItems.equals("Items ctrl shift A, Items ctrl shift V, "));
        expectText("c");  // has replaced the text, which Ctrl+A had selected
        chosenItems = "";
        xdotool("key ctrl+BackSpace Tab ctrl+Return shift+Tab");  // the button has the focus after Tab
        script.expect("the menu has keys that edit or click without Ctrl",
                () -> chosenItems.equals("Items ctrl BACK_SPACE, Items ctrl ENTER, ") && clicks.isEmpty());
        expectText("c");
    }

    /** While the UI thread opens a dialog of Swing, it waits for Swing's thread. That must not wait for it. */
    private void playShortcutWhileUiThreadWaits() {
        chosenItems = "";
        script.runOnUiThread(() -> {
            xdotool("key ctrl+n");
            script.tick(100);  // until Swing's thread has the key
            CompletableFuture.runAsync(() -> {}, EventQueue::invokeLater).orTimeout(5, TimeUnit.SECONDS).join();
        });
        script.expect("the menu gets the shortcut", () -> chosenItems.equals("Items ctrl N, "));
    }

    private void playDeadKeys() {
        WindowScript.run("setxkbmap de -option compose:menu");  // has dead keys and a Compose key
        // Backspace deletes the "c" that playShortcuts has left.
        xdotool("key BackSpace c a f dead_acute e e Multi_key s s");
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
        // Keys 38 and 53 have A and X on a Latin keyboard. Shortcuts must work with Greek letters too.
        WindowScript.run("setxkbmap gr");
        xdotool("keydown ctrl key 38 key 53 keyup ctrl key 38");
        expectText("α");
        WindowScript.run("setxkbmap us");
    }

    /**
     * Turns the wheel up and down (buttons 4 and 5), and tilts it to the left and right (6 and 7). With Shift, turning
     * scrolls sideways too.
     */
    private void playWheel() {
        script.tap(board);
        xdotool("click 5 click 5 click 4");
        expectScroll(0, 1);
        xdotool("click 7 keydown shift click 5 click 5 click 4 keyup shift click 6");
        expectScroll(1, 1);
    }

    private void expectScroll(int stepsRight, int stepsDown) {
        script.expect("the board is " + stepsRight + " and " + stepsDown + " steps off",
                () -> board.getScrollX() == vp(WHEEL_STEP * stepsRight)
                        && board.getScrollY() == vp(WHEEL_STEP * stepsDown));
    }

    /** Must be played last: without a window manager, Java's windows do not get the focus again. */
    private void playFocusLoss() {
        script.press(script.center(touchButton));
        // The field had the focus last, so Tab leads to the button after it.
        xdotool("key Tab keydown space");
        script.expect("the finger holds its button", () -> isPressed(touchButton));
        script.expect("the key holds the other button", () -> isPressed(keyButton));
        JFrame other = new JFrame("Other");
        other.setBounds(500, 0, 50, 50);
        other.setVisible(true);
        focus("Other");
        script.expect("both buttons are let go when the window loses the focus",
                () -> !isPressed(touchButton) && !isPressed(keyButton));
        script.release();
        xdotool("keyup space");
        script.tap(touchButton);
        script.expect("only the tap after that clicks a button", () -> clicks.equals("touched "));
    }

    private static boolean isPressed(Button button) {
        return button.isPressed();
    }

    private void expectText(String text) {
        script.expect("the field holds " + text, () -> field.getText().equals(text));
    }
}
