package kivo.qor.database;

import static kivo.qor.testkit.TestEngine.onUiThread;

import kivo.qor.testkit.ZeroHandles;
import org.junit.Test;

public class DataSetSubscriberProxyTest {
    @Test
    public void unknownHandleChangesNothing() throws Exception {
        onUiThread(() -> {
            ZeroHandles.of(DataSetSubscriberProxy.class).assertAllAreSilent();
            DataSetSubscriberProxy.nativeOnChangedNotify(8);
        });
    }
}
