package kivo.qor.utils;

import static org.junit.Assert.assertNull;
import static org.junit.Assert.assertSame;

import java.lang.ref.WeakReference;
import org.junit.Test;

public class CallbackHelperTest {
    @Test
    public void findsWhatIsRegisteredUntilTheNativeObjectIsGone() {
        Object object = new Object();
        CallbackHelper.add(-1, object);
        assertSame(object, CallbackHelper.find(-1));
        assertNull(CallbackHelper.find(-2));
        CallbackHelper.removeFromNative(-1);
        assertNull(CallbackHelper.find(-1));
    }

    @Test
    public void anAddressMayBelongToAnotherObjectLater() throws Exception {
        WeakReference<Object> first = new WeakReference<>(new Object());
        CallbackHelper.add(1, first.get());
        Object second = new Object();
        CallbackHelper.add(1, second);
        while (first.get() != null) {
            System.gc();
            Thread.sleep(1);
        }
        for (int pointer = 2; pointer < 100; ++pointer) {
            CallbackHelper.add(pointer, second);
            Thread.sleep(1); // the collector tells of ended objects a little later
        }
        assertSame(second, CallbackHelper.find(1));
    }
}
