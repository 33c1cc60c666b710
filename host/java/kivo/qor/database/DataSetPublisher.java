package kivo.qor.database;

import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.Consumer;

/**
 * The subscribers of a provider. The engine's hear all news before those of the application, which
 * may answer with another change.
 */
public final class DataSetPublisher {
    private final List<DataSetSubscriberProxy> engineSubscribers = new CopyOnWriteArrayList<>();
    private final List<DataSetSubscriber> applicationSubscribers = new CopyOnWriteArrayList<>();

    public void add(DataSetSubscriber subscriber) {
        if (subscriber instanceof DataSetSubscriberProxy proxy) {
            engineSubscribers.add(proxy);
        } else {
            applicationSubscribers.add(subscriber);
        }
    }

    /** The engine's subscriber with this handle. */
    public void remove(long handle) {
        engineSubscribers.removeIf(proxy -> proxy.getHandle() == handle);
    }

    public void publish(Consumer<DataSetSubscriber> news) {
        engineSubscribers.forEach(news);
        applicationSubscribers.forEach(news);
    }
}
