package kivo.qor.utils;

import static org.junit.Assert.assertNotEquals;

import kivo.qor.transition.TransitionScheduler;
import org.junit.Test;

public class FirstObjectTest {
    /** Made before anything else can load the engine: each test class runs in a process of its own. */
    private static final TransitionScheduler SCHEDULER = new TransitionScheduler();

    @Test
    public void firstObjectLoadsTheEngine() {
        assertNotEquals(0, SCHEDULER.getHandle());
    }
}
