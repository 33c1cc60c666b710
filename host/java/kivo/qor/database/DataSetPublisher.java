package kivo.qor.database;

import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.Consumer;

/**
 * The subscribers of a provider. Those of the engine are called first, because those of the application may change the
 * data again.
 */
public final class DataSetPublisher {
    private final List<DataSetSubscriberProxy> engineSubscribers = new CopyOnWriteArrayList<>();
    private final List<DataSetSubscriber> applicationSubscribers = new CopyOnWriteArrayList<>();

    /** Adds a subscriber. One of the application cannot be removed again. */
    public void add(DataSetSubscriber subscriber) {
        if (subscriber instanceof DataSetSubscriberProxy proxy) {
            engineSubscribers.add(proxy);
        } else {
            applicationSubscribers.add(subscriber);
        }
    }

    /** Removes the engine's subscriber with this native handle. */
    public void remove(long handle) {
        engineSubscribers.removeIf(proxy -> proxy.getHandle() == handle);
    }

    /** Calls a method of each subscriber: `publish(DataSetSubscriber::onChanged)`. */
    public void publish(Consumer<DataSetSubscriber> news) {
        engineSubscribers.forEach(news);
        applicationSubscribers.forEach(news);
    }
}
