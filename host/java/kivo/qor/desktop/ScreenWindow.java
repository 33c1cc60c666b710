package kivo.qor.desktop;

import java.awt.BasicStroke;
import java.awt.Color;
import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.Graphics;
import java.awt.Graphics2D;
import java.awt.GraphicsEnvironment;
import java.awt.Insets;
import java.awt.Point;
import java.awt.Rectangle;
import java.awt.RenderingHints;
import java.awt.Toolkit;
import java.awt.event.ComponentAdapter;
import java.awt.event.ComponentEvent;
import java.awt.event.FocusAdapter;
import java.awt.event.FocusEvent;
import java.awt.event.KeyAdapter;
import java.awt.event.KeyEvent;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.awt.event.MouseWheelEvent;
import java.awt.image.BufferedImage;
import java.util.HashMap;
import java.util.Map;
import java.util.Objects;
import java.util.concurrent.CompletableFuture;
import java.util.stream.Stream;
import javax.swing.JComponent;
import javax.swing.JFrame;
import javax.swing.JMenuBar;
import javax.swing.JMenuItem;
import javax.swing.KeyStroke;
import javax.swing.MenuElement;
import javax.swing.Timer;
import kivo.qor.components.Text;

/**
 * A screen in a window of the desktop, with a menu bar if you like:
 *
 * <pre>
 * ScreenWindow window = ScreenWindow.open("Title", menuBar, Screen.WIDTH, Screen.HEIGHT);
 * window.screen.show(Laps::new);
 * </pre>
 *
 * <p>The mouse acts as a finger. Closing the window ends the program. The accelerators of the menu's items are the
 * shortcuts of the application. While a text field has the focus, Ctrl+A, Ctrl+C, Ctrl+V and Ctrl+X edit its text
 * instead. Listeners of the menu run on Swing's thread: they read and change components in `screen.ask`.
 *
 * <p>To save something when the window is closed, use `Runtime.addShutdownHook`; `screen.ask` still works in it. If
 * the application also ends itself, do not call `System.exit` on the UI thread: `screen.ask` would then wait for ever.
 */
public final class ScreenWindow {
    // For `holdTimer`: the time until its first report, and between the further ones.
    private static final int HOLD_DELAY_MS = 50;
    private static final int HOLD_REPORT_MS = 8;
    /** An X server reports a wheel that tilts, or a swipe to the side, as clicks of these buttons. */
    private static final int WHEEL_LEFT = 4;
    private static final int WHEEL_RIGHT = 5;

    /** The screen in the window. */
    public final Screen screen;

    private final JFrame frame;
    private BufferedImage picture;
    /** How many pixels a unit of the desktop has: more than one on a display with very small pixels. */
    private final double density;
    /** How many units of the desktop a pixel of the screen takes. */
    private double scale;
    private final JComponent view = new JComponent() {
        @Override
        protected void paintComponent(Graphics graphics) {
            screen.read(picture);
            ((Graphics2D) graphics).scale(1 / density, 1 / density);
            graphics.drawImage(picture, 0, 0, null);
        }
    };

    /**
     * Reports the finger again while the mouse is pressed and does not move, as a real screen does. Without it, a
     * release after a pause would still fling.
     */
    private final Timer holdTimer = new Timer(HOLD_REPORT_MS, tick -> sendTouch(Screen.MOVE));
    /** Where the mouse acts as a finger; null while its button is up. */
    private Point finger;
    /** The keys that are down, by Java's extended code, which letters of all scripts have. */
    private final Map<Integer, Key> keysDown = new HashMap<>();

    private ScreenWindow(String title, JMenuBar menu, int width, int height) {
        frame = new JFrame(title);
        frame.setIconImage(drawIcon());
        frame.setJMenuBar(menu);
        frame.add(view);
        frame.setDefaultCloseOperation(JFrame.EXIT_ON_CLOSE);
        frame.pack();
        density = frame.getGraphicsConfiguration().getDefaultTransform().getScaleX();
        scale = Math.min(1 / density, findScale(width, height));  // never enlarges the screen
        screen = new Screen(width, height, pictureScale());
        Text.setClipboard(new TextClipboard(Toolkit.getDefaultToolkit().getSystemClipboard()));

        holdTimer.setInitialDelay(HOLD_DELAY_MS);
        forwardMouse();
        forwardKeys();
        releaseOnFocusLoss();
        fitWindowToScreen();
        frame.setVisible(true);
        followWindowSize();
        view.requestFocusInWindow();
        startRepainting();
    }

    private void followWindowSize() {
        view.addComponentListener(new ComponentAdapter() {
            @Override
            public void componentResized(ComponentEvent event) {
                fitScreenToWindow();
            }
        });
    }

    /** Starts a thread that repaints the window whenever the screen has changed. */
    private void startRepainting() {
        Thread watcher = new Thread(() -> {
            while (true) {
                screen.awaitFrame();
                view.repaint();
            }
        }, "frames");
        watcher.setDaemon(true);
        watcher.start();
    }

    /** Returns how many pixels of the display a pixel of the screen takes. */
    private float pictureScale() {
        return (float) (scale * density);
    }

    /** Draws a ring with a tail. */
    private static BufferedImage drawIcon() {
        BufferedImage icon = new BufferedImage(64, 64, BufferedImage.TYPE_INT_ARGB);
        Graphics2D graphics = icon.createGraphics();
        graphics.setRenderingHint(RenderingHints.KEY_ANTIALIASING, RenderingHints.VALUE_ANTIALIAS_ON);
        graphics.setColor(new Color(0x6C4CE0));
        graphics.fillRoundRect(0, 0, 64, 64, 20, 20);
        graphics.setColor(Color.WHITE);
        graphics.setStroke(new BasicStroke(7, BasicStroke.CAP_ROUND, BasicStroke.JOIN_ROUND));
        graphics.drawOval(15, 15, 34, 34);
        graphics.drawLine(38, 38, 50, 50);
        graphics.dispose();
        return icon;
    }

    /** Returns the largest scale at which the window fits the desktop, with its title and menu. */
    private double findScale(double width, double height) {
        Rectangle space = GraphicsEnvironment.getLocalGraphicsEnvironment().getMaximumWindowBounds();
        Insets border = frame.getInsets();
        JMenuBar menu = frame.getJMenuBar();
        int menuHeight = menu != null ? menu.getPreferredSize().height : 0;
        return Math.min((space.width - border.left - border.right) / width,
                (space.height - border.top - border.bottom - menuHeight) / height);
    }

    private void fitWindowToScreen() {
        picture = screen.newPicture();
        view.setPreferredSize(new Dimension((int) Math.ceil(picture.getWidth() / density),
                (int) Math.ceil(picture.getHeight() / density)));
        frame.pack();
    }

    /**
     * Gives the screen the size of the window, when the user has changed that. Does nothing if `fitWindowToScreen`
     * has set the size.
     */
    private void fitScreenToWindow() {
        Dimension size = view.getSize();
        if (size.width > 0 && size.height > 0 && !size.equals(view.getPreferredSize())) {
            view.setPreferredSize(size);
            screen.setSize((int) Math.round(size.width / scale), (int) Math.round(size.height / scale),
                    pictureScale());
            picture = screen.newPicture();
        }
    }

    /**
     * Opens a window with this menu bar, or with none for null, and a screen of this size in pixels. The window is
     * reduced to fit the desktop, and the user can resize it.
     */
    public static ScreenWindow open(String title, JMenuBar menu, int width, int height) {
        return CompletableFuture.supplyAsync(
                () -> new ScreenWindow(title, menu, width, height), EventQueue::invokeLater).join();
    }

    /** Replaces the title of the window. Any thread may call. */
    public void setTitle(String title) {
        EventQueue.invokeLater(() -> frame.setTitle(title));
    }

    /** Replaces the menu bar; null removes it. The screen keeps its size in pixels. Any thread may call. */
    public void setMenu(JMenuBar menu) {
        EventQueue.invokeLater(() -> {
            Dimension size = screen.getSize();
            frame.setJMenuBar(menu);
            scale = Math.min(scale, findScale(size.width, size.height));
            screen.setSize(size.width, size.height, pictureScale());
            fitWindowToScreen();
        });
    }

    /** Returns the place on the desktop where this pixel of the screen is shown. */
    public Point toDesktop(int x, int y) {
        Point corner = view.getLocationOnScreen();
        return new Point(corner.x + (int) (x * scale), corner.y + (int) (y * scale));
    }

    private void forwardMouse() {
        MouseAdapter forwarder = new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent event) {
                touch(Screen.DOWN, event);
                if (event.getButton() == WHEEL_LEFT || event.getButton() == WHEEL_RIGHT) {
                    wheel(event, event.getButton() == WHEEL_LEFT ? -1 : 1, /*stepsDown=*/0);
                }
            }

            @Override
            public void mouseDragged(MouseEvent event) {
                touch(Screen.MOVE, event);
            }

            @Override
            public void mouseReleased(MouseEvent event) {
                touch(Screen.UP, event);
            }

            @Override
            public void mouseWheelMoved(MouseWheelEvent event) {
                double steps = event.getPreciseWheelRotation();
                wheel(event, event.isShiftDown() ? steps : 0, event.isShiftDown() ? 0 : steps);
            }
        };
        view.addMouseListener(forwarder);
        view.addMouseMotionListener(forwarder);
        view.addMouseWheelListener(forwarder);
    }

    private void wheel(MouseEvent event, double stepsRight, double stepsDown) {
        screen.wheel((float) (event.getX() / scale), (float) (event.getY() / scale),
                (float) stepsRight, (float) stepsDown);
    }

    private void touch(int action, MouseEvent event) {
        boolean begins = action == Screen.DOWN;
        boolean isTouching = finger != null;
        boolean isOtherButton = action != Screen.MOVE && event.getButton() != MouseEvent.BUTTON1;
        if (isOtherButton || begins == isTouching) {
            return;  // a touch can only begin while there is none, and only go on or end while there is one
        }
        finger = event.getPoint();
        sendTouch(action);
        if (action == Screen.MOVE) {
            holdTimer.restart();
        } else if (action == Screen.UP) {
            endTouch();
        }
    }

    private void endTouch() {
        holdTimer.stop();
        finger = null;
    }

    private void sendTouch(int action) {
        screen.touch(action, (float) (finger.x / scale), (float) (finger.y / scale));
    }

    private void forwardKeys() {
        view.setFocusable(true);
        view.setFocusTraversalKeysEnabled(false);  // or the window keeps Tab for itself
        view.addKeyListener(new KeyAdapter() {
            /** The character that the last press of a key has typed, or 0: `keyTyped` must not type it again. */
            private char typedByPress;

            @Override
            public void keyPressed(KeyEvent event) {
                Key key = Key.of(event);
                typedByPress = key.typed();
                JMenuItem shortcut = findItem(frame.getJMenuBar(), KeyStroke.getKeyStrokeForEvent(event));
                if (shortcut == null) {
                    keysDown.put(event.getExtendedKeyCode(), key);
                    screen.key(key, /*down=*/true);
                    return;
                }
                event.consume();  // or Swing would choose the item too
                Runnable choose = () -> shortcut.doClick(/*pressTime=*/0);
                if (key.ctrl() && (key.shift() || key.alt())) {
                    choose.run();  // at once: callers rely on it that the next keys reach a page that the item opens
                } else if ((key.ctrl() || key.alt()) && !key.isEditShortcut()) {
                    // A component would take the key for the same one without Ctrl or Alt. Earlier input is handled
                    // first, but do not wait for that here: the UI thread may itself be waiting for this thread, to
                    // open a dialog of Swing.
                    screen.post(() -> EventQueue.invokeLater(choose));
                } else {
                    keysDown.put(event.getExtendedKeyCode(), key);
                    screen.press(key, /*ifUnused=*/() -> EventQueue.invokeLater(choose));
                }
            }

            /** Called for each typed character. Dead keys, Compose and input methods type without a press. */
            @Override
            public void keyTyped(KeyEvent event) {
                Key key = Key.of(event);
                if (key.typed() != 0 && key.typed() != typedByPress) {
                    screen.key(key, /*down=*/true);
                    screen.key(key, /*down=*/false);
                }
                typedByPress = '\0';
            }

            @Override
            public void keyReleased(KeyEvent event) {
                if (keysDown.remove(event.getExtendedKeyCode()) != null) {
                    screen.key(Key.of(event), /*down=*/false);
                }
            }
        });
    }

    /** Returns the item that has these keys as its accelerator and can be chosen now, or null. */
    private static JMenuItem findItem(MenuElement menu, KeyStroke keys) {
        if (menu == null || !menu.getComponent().isEnabled()) {
            return null;
        }
        if (menu instanceof JMenuItem item && keys.equals(item.getAccelerator())) {
            return item;
        }
        return Stream.of(menu.getSubElements()).map(part -> findItem(part, keys))
                .filter(Objects::nonNull).findFirst().orElse(null);
    }

    /**
     * Cancels the touch and releases all keys when the window loses the focus: another window gets their real
     * releases then.
     */
    private void releaseOnFocusLoss() {
        view.addFocusListener(new FocusAdapter() {
            @Override
            public void focusLost(FocusEvent event) {
                if (finger != null) {
                    sendTouch(Screen.CANCEL);
                    endTouch();
                }
                // With Ctrl, the release of a key can act: a listener pastes when the V of Ctrl+V is released.
                keysDown.values().forEach(key -> screen.cancel(key.withoutModifiers()));
                keysDown.clear();
            }
        });
    }
}
