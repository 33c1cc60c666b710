package kivo.qor.desktop;

import java.awt.event.KeyEvent;
import java.util.Set;
import java.util.regex.Matcher;
import java.util.regex.Pattern;
import java.util.stream.Collectors;

/**
 * A key with its modifiers. In a key listener, compare `event.getKeyCode()` with `Key.ENTER.code()`.
 *
 * @param code the number of the key, the same with and without modifiers; -1 for keys that the engine does not know
 * @param shift whether Shift is down
 * @param ctrl whether Ctrl is down
 * @param alt whether Alt is down
 * @param typed the character that the key types, or 0
 */
public record Key(int code, boolean shift, boolean ctrl, boolean alt, char typed) {
    // The codes are those of `qor/event/key_codes.h`.

    /** The arrow up. */
    public static final Key UP = new Key(2012, '\0');
    /** The arrow down. */
    public static final Key DOWN = new Key(2013, '\0');
    /** The arrow to the left. */
    public static final Key LEFT = new Key(2014, '\0');
    /** The arrow to the right. */
    public static final Key RIGHT = new Key(2015, '\0');
    /** Tab, which moves the focus. */
    public static final Key TAB = new Key(2049, '\0');
    /** Enter, which clicks the component with the focus. */
    public static final Key ENTER = new Key(2054, '\n');
    /** Backspace: deletes to the left. */
    public static final Key BACKSPACE = new Key(2055, '\0');
    /** Escape. */
    public static final Key ESCAPE = new Key(2070, '\0');
    /** Delete: deletes to the right. */
    public static final Key DELETE = new Key(2071, '\0');
    /** Page up. */
    public static final Key PAGE_UP = new Key(2068, '\0');
    /** Page down. */
    public static final Key PAGE_DOWN = new Key(2069, '\0');
    /** Home. */
    public static final Key HOME = new Key(2081, '\0');
    /** End. */
    public static final Key END = new Key(2082, '\0');

    private static final int UNKNOWN = -1;
    /** Shift, Ctrl or Alt by itself. */
    static final Key MODIFIER = new Key(UNKNOWN, '\0');

    private static final int DIGIT_0 = 2000;
    private static final int STAR = 2010;
    private static final int A = 2017;
    private static final int COMMA = 2043;
    private static final int PERIOD = 2044;
    private static final int SPACE = 2050;
    private static final int MINUS = 2057;
    private static final int EQUALS = 2058;
    private static final int SLASH = 2064;
    private static final int PLUS = 2066;
    private static final int MENU = 2067;
    private static final int F1 = 2090;

    /** The engine's codes of the keys A, C, V, X and Z. Java's code of such a key is its letter. */
    private static final Set<Integer> EDIT_KEYS =
            "ACVXZ".chars().mapToObj(Key::codeOf).collect(Collectors.toUnmodifiableSet());

    /**
     * The Latin letter of each key, in the order of the numbers that the X server gives the keys. A key
     * without one has VK_UNDEFINED, which is 0. On a keyboard with other letters, such as Cyrillic ones,
     * Java does not tell which key was pressed. By its number, Ctrl+C is still found there.
     */
    private static final String LETTERS = "QWERTYUIOP\0\0\0\0ASDFGHJKL\0\0\0\0\0ZXCVBNM";
    /** The X server's number of the first key in LETTERS. */
    private static final int FIRST_LETTER = 24;
    /** Finds the X server's number of the key in `KeyEvent.paramString`, the only place that has it. */
    private static final Pattern RAW_CODE = Pattern.compile("rawCode=(\\d+)");

    private Key(int code, char typed) {
        this(code, /*shift=*/false, /*ctrl=*/false, /*alt=*/false, typed);
    }

    /** Returns the key that types this character. */
    public static Key of(char typed) {
        return new Key(codeOf(KeyEvent.getExtendedKeyCodeForChar(typed)), typed);
    }

    /** Returns the key of an event of Java's own windows. */
    public static Key of(KeyEvent event) {
        int javaCode = event.getKeyCode() != KeyEvent.VK_UNDEFINED ? event.getKeyCode() : findLetterByRawCode(event);
        return new Key(codeOf(javaCode), event.isShiftDown(), event.isControlDown(), event.isAltDown(),
                typedCharacterOf(event));
    }

    /** Returns the character that the event types, or 0. */
    private static char typedCharacterOf(KeyEvent event) {
        char character = event.getKeyChar();
        boolean isShortcut = event.isControlDown() || event.isAltDown() || event.isMetaDown();
        // Enter types a line break. Other control characters, such as that of Backspace, are not typed.
        boolean canBeTyped = event.getKeyCode() == KeyEvent.VK_ENTER
                || character != KeyEvent.CHAR_UNDEFINED && !Character.isISOControl(character);
        return canBeTyped && !isShortcut ? character : '\0';
    }

    private static int findLetterByRawCode(KeyEvent event) {
        Matcher rawCode = RAW_CODE.matcher(event.paramString());
        int index = rawCode.find() ? Integer.parseInt(rawCode.group(1)) - FIRST_LETTER : -1;
        return index >= 0 && index < LETTERS.length() ? LETTERS.charAt(index) : KeyEvent.VK_UNDEFINED;
    }

    /** Returns this key together with Shift. It types the same character. */
    public Key withShift() {
        return new Key(code, /*shift=*/true, ctrl, alt, typed);
    }

    /** Returns this key together with Ctrl. It types nothing. */
    public Key withCtrl() {
        return new Key(code, shift, /*ctrl=*/true, alt, /*typed=*/'\0');
    }

    boolean hasModifiers() {
        return shift || ctrl || alt;
    }

    /**
     * Returns whether this is Ctrl with A, C, V, X or Z. When such a key is released, the engine calls the edit
     * listener of the component with the focus.
     */
    boolean isEditShortcut() {
        return ctrl && !shift && !alt && EDIT_KEYS.contains(code);
    }

    Key withoutModifiers() {
        return new Key(code, typed);
    }

    /**
     * Returns the engine's code for a key code of Java. A key of the number pad has the code of the same key
     * elsewhere.
     */
    private static int codeOf(int javaCode) {
        return switch (javaCode) {
            case KeyEvent.VK_UP, KeyEvent.VK_KP_UP -> UP.code;
            case KeyEvent.VK_DOWN, KeyEvent.VK_KP_DOWN -> DOWN.code;
            case KeyEvent.VK_LEFT, KeyEvent.VK_KP_LEFT -> LEFT.code;
            case KeyEvent.VK_RIGHT, KeyEvent.VK_KP_RIGHT -> RIGHT.code;
            case KeyEvent.VK_TAB -> TAB.code;
            case KeyEvent.VK_ENTER -> ENTER.code;
            case KeyEvent.VK_BACK_SPACE -> BACKSPACE.code;
            case KeyEvent.VK_ESCAPE -> ESCAPE.code;
            case KeyEvent.VK_DELETE -> DELETE.code;
            case KeyEvent.VK_PAGE_UP -> PAGE_UP.code;
            case KeyEvent.VK_PAGE_DOWN -> PAGE_DOWN.code;
            case KeyEvent.VK_HOME -> HOME.code;
            case KeyEvent.VK_END -> END.code;
            case KeyEvent.VK_SPACE -> SPACE;
            case KeyEvent.VK_CONTEXT_MENU -> MENU;
            case KeyEvent.VK_MINUS, KeyEvent.VK_SUBTRACT -> MINUS;
            case KeyEvent.VK_PLUS, KeyEvent.VK_ADD -> PLUS;
            case KeyEvent.VK_ASTERISK, KeyEvent.VK_MULTIPLY -> STAR;
            case KeyEvent.VK_SLASH, KeyEvent.VK_DIVIDE -> SLASH;
            case KeyEvent.VK_EQUALS -> EQUALS;
            case KeyEvent.VK_COMMA, KeyEvent.VK_SEPARATOR -> COMMA;
            case KeyEvent.VK_PERIOD, KeyEvent.VK_DECIMAL -> PERIOD;
            default -> codeOfDigitLetterOrFunctionKey(javaCode);
        };
    }

    private static int codeOfDigitLetterOrFunctionKey(int javaCode) {
        if (javaCode >= KeyEvent.VK_0 && javaCode <= KeyEvent.VK_9) {
            return DIGIT_0 + javaCode - KeyEvent.VK_0;
        }
        if (javaCode >= KeyEvent.VK_NUMPAD0 && javaCode <= KeyEvent.VK_NUMPAD9) {
            return DIGIT_0 + javaCode - KeyEvent.VK_NUMPAD0;
        }
        if (javaCode >= KeyEvent.VK_F1 && javaCode <= KeyEvent.VK_F12) {
            return F1 + javaCode - KeyEvent.VK_F1;
        }
        return javaCode >= KeyEvent.VK_A && javaCode <= KeyEvent.VK_Z ? A + javaCode - KeyEvent.VK_A : UNKNOWN;
    }
}
