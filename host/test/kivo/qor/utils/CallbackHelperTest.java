package kivo.qor.utils;

import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;

import org.junit.Test;

/** The handles are only numbers here: CallbackHelper does not look at native objects. */
public class CallbackHelperTest {
    @Test
    public void findsObjectUntilItsNativeObjectIsGone() {
        Object object = new Object();
        CallbackHelper.add(-1, object);
        assertSame(object, CallbackHelper.find(-1));
        assertNull(CallbackHelper.find(-2));

        CallbackHelper.removeFromNative(-1);
        assertNull(CallbackHelper.find(-1));
    }

    @Test(timeout = 60_000)
    public void handleOfCollectedObjectCanBeUsedAgain() {
        CallbackHelper.add(1, new Object());
        while (CallbackHelper.find(1) != null) {
            System.gc();
        }

        Object second = new Object();
        CallbackHelper.add(1, second);
        // Each call removes the entries of collected objects. The new entry of handle 1 has to stay.
        CallbackHelper.add(2, second);
        assertSame(second, CallbackHelper.find(1));
    }
}
