package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertTrue;

import java.awt.Container;
import java.awt.event.InputEvent;
import java.awt.event.KeyEvent;
import java.util.HashSet;
import java.util.Set;
import org.junit.Test;

public class KeyTest {
    private static final int NONE = 0;
    private static final int SHIFT = InputEvent.SHIFT_DOWN_MASK;
    private static final int CTRL = InputEvent.CTRL_DOWN_MASK;
    private static final int ALT = InputEvent.ALT_DOWN_MASK;
    private static final int ALT_GRAPH = InputEvent.ALT_GRAPH_DOWN_MASK;
    private static final int META = InputEvent.META_DOWN_MASK;

    /** A key press with its character in Java's event, and the character that the key has to type; '\0' for none. */
    private record Press(int modifiers, int key, char character, char typed) {}

    @Test
    public void keyTypesItsCharacterExceptInShortcuts() {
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
            KeyEvent event = new KeyEvent(new Container(), KeyEvent.KEY_PRESSED, /*when=*/0, press.modifiers,
                    press.key, press.character);
            assertEquals(press.toString(), press.typed, Key.of(event).typed());
        }
    }

    @Test
    public void keyWithoutKeyCodeIsFoundByItsPlaceIfItHasALatinLetter() {
        assertEquals(Key.of('c').code(), keyAt(54, '\u0441').code());  // the Cyrillic letter on the key of C
        // The key to the right of L has no Latin letter.
        Key umlaut = keyAt(47, '\u00F6');
        assertEquals(-1, umlaut.code());
        assertEquals('\u00F6', umlaut.typed());
    }

    /**
     * Returns a key for which Java has no key code. `rawCode` is its number in the X server, which `Key` reads from
     * `paramString`.
     */
    private static Key keyAt(int rawCode, char typed) {
        return Key.of(new KeyEvent(new Container(), KeyEvent.KEY_PRESSED, /*when=*/0, NONE,
                KeyEvent.VK_UNDEFINED, typed) {
            @Override
            public String paramString() {
                return "rawCode=" + rawCode;
            }
        });
    }

    @Test
    public void longPressKeysHaveTheCodesOfTheEngine() {
        // The engine takes Shift with F10, and the menu key, for a long press. The codes are those of F10 and
        // MENU in qor/event/key_codes.h.
        assertEquals(2099, codeOf(KeyEvent.VK_F10));
        assertEquals(2067, codeOf(KeyEvent.VK_CONTEXT_MENU));
    }

    @Test
    public void numberPadKeysHaveTheCodesOfTheMainKeys() {
        record Pad(int key, Key mainKey) {}
        Pad[] pads = {
            new Pad(KeyEvent.VK_NUMPAD0, Key.of('0')), new Pad(KeyEvent.VK_NUMPAD9, Key.of('9')),
            new Pad(KeyEvent.VK_ADD, Key.of('+')), new Pad(KeyEvent.VK_SUBTRACT, Key.of('-')),
            new Pad(KeyEvent.VK_MULTIPLY, Key.of('*')), new Pad(KeyEvent.VK_DIVIDE, Key.of('/')),
            new Pad(KeyEvent.VK_DECIMAL, Key.of('.')), new Pad(KeyEvent.VK_SEPARATOR, Key.of(',')),
            new Pad(KeyEvent.VK_KP_UP, Key.UP), new Pad(KeyEvent.VK_KP_DOWN, Key.DOWN),
            new Pad(KeyEvent.VK_KP_LEFT, Key.LEFT), new Pad(KeyEvent.VK_KP_RIGHT, Key.RIGHT),
        };
        Set<Integer> codes = new HashSet<>();
        for (Pad pad : pads) {
            assertEquals(pad.toString(), pad.mainKey.code(), codeOf(pad.key));
            assertTrue(pad + " has a code of its own", pad.mainKey.code() > 0 && codes.add(pad.mainKey.code()));
        }
    }

    /** Returns the engine's code for a key of Java. Presses it with Shift, which must not change the code. */
    private static int codeOf(int key) {
        return Key.of(new KeyEvent(new Container(), KeyEvent.KEY_PRESSED, /*when=*/0, SHIFT, key,
                KeyEvent.CHAR_UNDEFINED)).code();
    }
}
