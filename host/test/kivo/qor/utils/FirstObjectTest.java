package kivo.qor.utils;

import static org.junit.Assert.assertNotEquals;

import kivo.qor.transition.TransitionScheduler;
import org.junit.Test;

public class FirstObjectTest {
    /** Before any program could load the engine. */
    private static final TransitionScheduler SCHEDULER = new TransitionScheduler();

    @Test
    public void theFirstObjectLoadsTheEngine() {
        assertNotEquals(0, SCHEDULER.getHandle());
    }
}
