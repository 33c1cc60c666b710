package kivo.qor.vsync;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertFalse;
import static org.junit.Assert.assertTrue;

import kivo.qor.testkit.TestEngine;
import org.junit.Test;

public class VsyncTest {
    @Test
    public void frameRunsOnlyWithTheRequestedTick() throws Exception {
        int[] frames = {0};
        // `tick` returns whether the engine has requested a frame.
        assertFalse(TestEngine.tick());

        TestEngine.onUiThread(() -> TestEngine.runWithNextFrame(() -> ++frames[0]));
        assertEquals(0, frames[0]);

        assertTrue(TestEngine.tick());
        assertEquals(1, frames[0]);
        assertFalse(TestEngine.tick());
    }
}
