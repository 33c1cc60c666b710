package kivo.qor.desktop;

import static org.junit.Assert.assertEquals;

import java.nio.file.Path;
import java.util.List;
import kivo.qor.animation.AnimatorValue;
import kivo.qor.components.Component;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.ScrollView;
import kivo.qor.components.Text;
import kivo.qor.components.TickTimer;
import kivo.qor.render.Paint;
import org.junit.Test;

/** Reads what the engine prints while it shows an application: the mistakes of the application, and nothing else. */
public class LogTest {
    @Test
    public void onlyMistakesOfTheApplicationArePrinted() throws Exception {
        Process program = new ProcessBuilder(
                Path.of(System.getProperty("java.home"), "bin", "java").toString(),
                "-Dqor.libraries=" + System.getProperty("qor.libraries"),
                "-cp", System.getProperty("java.class.path"), LogTest.class.getName())
                .redirectError(ProcessBuilder.Redirect.INHERIT).start();
        List<String> lines = program.inputReader().lines().toList();
        assertEquals(
                List.of("No looper prepared for main thread.",
                        "Please call Invalidate in UITread!",
                        "AnimatorManager::Process, deltaNano = -16000000",
                        "VsyncCallbackForAnimator::OnVsync,nanoTimestamp <= timestamp_"),
                lines.stream().map(line -> line.replace("[ERROR][QOR](Output)(60)", "").replaceAll(", nano.*", ""))
                        .toList());
    }

    /** The application that the test runs. */
    public static void main(String[] arguments) {
        new Paint();  // loads the engine on a thread without a message loop
        new Text().setText("Too early");  // a mistake: there is no UI thread yet

        Hand hand = new Hand(300, 300, /*scale=*/1);
        AnimatorValue animator = new AnimatorValue();
        hand.screen.show(() -> {
            TickTimer timer = new TickTimer();
            timer.setSize(Component.MATCH_PARENT, 1000);
            ScrollView view = new ScrollView();
            view.setReboundEffect(true);
            view.addComponent(timer);

            animator.setDuration(1000);
            animator.setValueUpdateListener((self, value) -> timer.stop());
            animator.start();
            timer.start();
            return view;
        });
        hand.tick(100);  // the animator stops the timer during a frame
        hand.drag(150, 100, 150, 200);  // a spring moves the content back
        hand.tick(0);
        hand.tick(-Hand.FRAME_MS);  // a mistake: time does not go back
        System.exit(0);
    }
}
