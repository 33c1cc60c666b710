package kivo.eventhandler;

import static org.junit.Assert.assertEquals;
import static org.junit.Assert.assertNotNull;
import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertTrue;

import java.util.ArrayList;
import java.util.List;
import java.util.concurrent.CompletableFuture;
import java.util.concurrent.TimeUnit;
import kivo.qor.utils.NativeLibraries;
import org.junit.BeforeClass;
import org.junit.Test;

public class EventHandlerTest {
    @BeforeClass
    public static void load() {
        NativeLibraries.load();
    }

    @Test
    public void tasksRunOnTheLoopsThreadInOrder() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        List<String> results = new ArrayList<>();
        CompletableFuture<List<String>> resultsAtEnd = new CompletableFuture<>();

        handler.postTask(() -> results.add(Thread.currentThread().getName()));
        handler.postTask(() -> resultsAtEnd.complete(List.copyOf(results)));

        assertEquals(List.of("loop"), resultsAtEnd.get(30, TimeUnit.SECONDS));
    }

    @Test
    public void loopGoesOnAfterATaskThrows() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        CompletableFuture<Boolean> ran = new CompletableFuture<>();

        handler.postTask(
                () -> {
                    throw new IllegalStateException("ends this task only");
                });
        handler.postTask(() -> ran.complete(true));

        assertTrue(ran.get(30, TimeUnit.SECONDS));
    }

    @Test
    public void taskWithTheLongestDelayHasToWait() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        CompletableFuture<String> firstToRun = new CompletableFuture<>();

        handler.postTask(() -> firstToRun.complete("delayed"), Long.MAX_VALUE);
        handler.postTask(() -> firstToRun.complete("not delayed"));

        assertEquals("not delayed", firstToRun.get(30, TimeUnit.SECONDS));
    }

    @Test
    public void delayedTaskRunsAfterItsDelay() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        CompletableFuture<Long> runTime = new CompletableFuture<>();

        long startTime = System.nanoTime();
        handler.postTask(() -> runTime.complete(System.nanoTime()), 20_000);  // microseconds

        assertTrue(runTime.get(30, TimeUnit.SECONDS) - startTime >= 20_000_000);
    }

    @Test
    public void nullTasksAreIgnored() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        CompletableFuture<Boolean> ran = new CompletableFuture<>();

        handler.postTask(null);
        handler.postTask(null, 0);
        handler.postTask(() -> ran.complete(true));

        assertTrue("the loop goes on", ran.get(30, TimeUnit.SECONDS));
    }

    @Test
    public void taskWithNegativeDelayRuns() throws Exception {
        EventHandler handler = new EventHandler(EventRunner.startThread("loop"));
        CompletableFuture<Boolean> ran = new CompletableFuture<>();

        handler.postTask(() -> ran.complete(true), Long.MIN_VALUE);

        assertTrue(ran.get(30, TimeUnit.SECONDS));
    }

    @Test
    public void threadHasAHandlerOnlyWithALoop() throws Exception {
        CompletableFuture<EventHandler> before = new CompletableFuture<>();
        CompletableFuture<EventHandler> after = new CompletableFuture<>();
        new Thread(
                        () -> {
                            before.complete(EventHandler.current());
                            EventRunner.create();
                            after.complete(EventHandler.current());
                        })
                .start();
        assertNull(before.get(30, TimeUnit.SECONDS));
        assertNotNull(after.get(30, TimeUnit.SECONDS));
    }
}
