package kivo.qor.desktop;

import java.awt.Dimension;
import java.awt.EventQueue;
import java.awt.Graphics;
import java.awt.Point;
import java.awt.Toolkit;
import java.awt.event.FocusAdapter;
import java.awt.event.FocusEvent;
import java.awt.event.KeyAdapter;
import java.awt.event.KeyEvent;
import java.awt.event.MouseAdapter;
import java.awt.event.MouseEvent;
import java.awt.image.BufferedImage;
import java.util.HashMap;
import java.util.Map;
import java.util.concurrent.CompletableFuture;
import javax.swing.JComponent;
import javax.swing.JFrame;
import javax.swing.JMenuBar;
import javax.swing.SwingUtilities;
import javax.swing.Timer;
import kivo.qor.components.Text;

/** A screen in a window of the desktop. The mouse is the finger. Its end is the program's. */
public final class ScreenWindow {
    public static final float SCALE = 0.4f;
    private static final int REST_BEGINS_MS = 50;
    private static final int RESTING_REPORT_MS = 8;

    public final Screen screen = new Screen(SCALE);

    private final BufferedImage picture = screen.newPicture();
    private final JFrame frame;
    private final JComponent view = new JComponent() {
        @Override
        protected void paintComponent(Graphics graphics) {
            screen.read(picture);
            graphics.drawImage(picture, 0, 0, null);
        }
    };

    /** A mouse at rest is silent, a finger is not: without this, letting go after a pause flings. */
    private final Timer resting = new Timer(RESTING_REPORT_MS, tick -> report(Screen.MOVE));
    /** Null while no button is down. */
    private Point finger;
    /** By Java's code. */
    private final Map<Integer, Key> keysDown = new HashMap<>();

    private ScreenWindow(String title, JMenuBar menu) {
        Text.setClipboard(new TextClipboard(Toolkit.getDefaultToolkit().getSystemClipboard()));
        frame = new JFrame(title);
        view.setPreferredSize(new Dimension(screen.width, screen.height));
        resting.setInitialDelay(REST_BEGINS_MS);
        passMouseOn();
        passKeysOn();
        letGoWithFocus();
        frame.setJMenuBar(menu);
        frame.add(view);
        frame.setDefaultCloseOperation(JFrame.EXIT_ON_CLOSE);
        frame.setResizable(false);
        frame.pack();
        frame.setVisible(true);
        view.requestFocusInWindow();

        Thread watcher = new Thread(() -> {
            while (true) {
                screen.awaitFrame();
                view.repaint();
            }
        }, "frames");
        watcher.setDaemon(true);
        watcher.start();
    }

    public static ScreenWindow open(String title) {
        return open(title, null);
    }

    /** With a menu bar, or null for none. */
    public static ScreenWindow open(String title, JMenuBar menu) {
        return CompletableFuture.supplyAsync(
                () -> new ScreenWindow(title, menu), EventQueue::invokeLater).join();
    }

    public void setTitle(String title) {
        EventQueue.invokeLater(() -> frame.setTitle(title));
    }

    /** Where a pixel of the screen is shown. */
    public Point toDesktop(int x, int y) {
        Point corner = view.getLocationOnScreen();
        return new Point(corner.x + (int) (x * SCALE), corner.y + (int) (y * SCALE));
    }

    private void passMouseOn() {
        MouseAdapter finger = new MouseAdapter() {
            @Override
            public void mousePressed(MouseEvent event) {
                touch(Screen.DOWN, event);
            }

            @Override
            public void mouseDragged(MouseEvent event) {
                touch(Screen.MOVE, event);
            }

            @Override
            public void mouseReleased(MouseEvent event) {
                touch(Screen.UP, event);
            }
        };
        view.addMouseListener(finger);
        view.addMouseMotionListener(finger);
    }

    private void touch(int action, MouseEvent event) {
        boolean isDown = finger != null;
        if (!SwingUtilities.isLeftMouseButton(event) || isDown == (action == Screen.DOWN)) {
            return;
        }
        finger = event.getPoint();
        report(action);
        if (action == Screen.MOVE) {
            resting.restart();
        } else if (action == Screen.UP) {
            lift();
        }
    }

    private void lift() {
        resting.stop();
        finger = null;
    }

    private void report(int action) {
        screen.touch(action, finger.x / SCALE, finger.y / SCALE);
    }

    private void passKeysOn() {
        view.setFocusable(true);
        view.setFocusTraversalKeysEnabled(false);  // or the window keeps Tab for itself
        view.addKeyListener(new KeyAdapter() {
            /** By the last press. */
            private char typed;

            @Override
            public void keyPressed(KeyEvent event) {
                Key key = Key.of(event);
                keysDown.put(event.getKeyCode(), key);
                screen.key(key, true);
                typed = key.typed();
            }

            /** Dead keys, Compose and input methods type without a press. */
            @Override
            public void keyTyped(KeyEvent event) {
                Key key = Key.of(event);
                if (key.typed() != 0 && key.typed() != typed) {
                    screen.key(key, true);
                    screen.key(key, false);
                }
                typed = '\0';
            }

            @Override
            public void keyReleased(KeyEvent event) {
                if (keysDown.remove(event.getKeyCode()) != null) {
                    screen.key(Key.of(event), false);
                }
            }
        });
    }

    /** Another window will get the release of what is down now. */
    private void letGoWithFocus() {
        view.addFocusListener(new FocusAdapter() {
            @Override
            public void focusLost(FocusEvent event) {
                if (finger != null) {
                    report(Screen.CANCEL);
                    lift();
                }
                keysDown.values().forEach(key -> screen.cancel(key.withoutModifiers()));
                keysDown.clear();
            }
        });
    }
}
