package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;

import java.awt.Container;
import java.awt.event.InputEvent;
import java.awt.event.KeyEvent;
import org.junit.Test;

public class KeyTest {
    private static final int NONE = 0;
    private static final int SHIFT = InputEvent.SHIFT_DOWN_MASK;
    private static final int CTRL = InputEvent.CTRL_DOWN_MASK;
    private static final int ALT = InputEvent.ALT_DOWN_MASK;
    private static final int ALT_GRAPH = InputEvent.ALT_GRAPH_DOWN_MASK;
    private static final int META = InputEvent.META_DOWN_MASK;

    private record Press(int modifiers, int key, char character, char typed) {}

    @Test
    public void aKeyTypesItsCharacterUnlessItIsAShortcut() {
        Press[] presses = {
            new Press(NONE, KeyEvent.VK_F, 'f', 'f'),
            new Press(SHIFT, KeyEvent.VK_F, 'F', 'F'),
            new Press(ALT_GRAPH, KeyEvent.VK_Q, '@', '@'),
            new Press(NONE, KeyEvent.VK_ENTER, '\n', '\n'),
            new Press(NONE, KeyEvent.VK_BACK_SPACE, '\b', '\0'),
            new Press(NONE, KeyEvent.VK_SHIFT, KeyEvent.CHAR_UNDEFINED, '\0'),
            new Press(CTRL, KeyEvent.VK_1, '1', '\0'),
            new Press(CTRL, KeyEvent.VK_MINUS, '-', '\0'),
            new Press(ALT, KeyEvent.VK_F, 'f', '\0'),
            new Press(META, KeyEvent.VK_F, 'f', '\0'),
        };
        for (Press press : presses) {
            KeyEvent event = new KeyEvent(new Container(), KeyEvent.KEY_PRESSED, 0, press.modifiers,
                    press.key, press.character);
            assertEquals(press.toString(), press.typed, Key.of(event).typed());
        }
    }

    @Test
    public void theEngineKnowsTheKeysThatItTakesForALongPress() {
        assertEquals(2099, codeOf(KeyEvent.VK_F10));
        assertEquals(2067, codeOf(KeyEvent.VK_CONTEXT_MENU));
    }

    private static int codeOf(int key) {
        return Key.of(new KeyEvent(new Container(), KeyEvent.KEY_PRESSED, 0, SHIFT, key,
                KeyEvent.CHAR_UNDEFINED)).code();
    }
}
