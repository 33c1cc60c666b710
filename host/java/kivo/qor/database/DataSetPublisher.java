package kivo.qor.database;

import java.util.List;
import java.util.concurrent.CopyOnWriteArrayList;
import java.util.function.Consumer;

/** The subscribers of a provider. */
public final class DataSetPublisher {
    private final List<DataSetSubscriber> subscribers = new CopyOnWriteArrayList<>();

    public void add(DataSetSubscriber subscriber) {
        subscribers.add(subscriber);
    }

    /** The engine's subscriber with this handle. */
    public void remove(long handle) {
        subscribers.removeIf(each ->
                each instanceof DataSetSubscriberProxy proxy && proxy.getHandle() == handle);
    }

    public void publish(Consumer<DataSetSubscriber> news) {
        subscribers.forEach(news);
    }
}
