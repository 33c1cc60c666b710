package kivo.qor.components;

import java.util.HashMap;
import java.util.Map;
import kivo.qor.database.DataSetPublisher;
import kivo.qor.database.DataSetSubscriber;

/** Where a page slider gets its pages. */
public abstract class PageSliderProvider {
    private final DataSetPublisher publisher = new DataSetPublisher();
    /** By the token that the engine keeps for each. */
    private final Map<Long, Component> pages = new HashMap<>();
    private long lastToken;

    public abstract int getCount();

    /** A component without a parent. It fills the slider. */
    public abstract Component createPage(int position);

    /** The page has left the slider. */
    public void onPageDestroyed(int position, Component page) {}

    /** Called before pages come or go. */
    public void startUpdate(ComponentContainer container) {}

    /** Called after pages have come or gone. */
    public void onUpdateFinished(ComponentContainer container) {}

    public String getPageTitle(int position) {
        return null;
    }

    /** The pages are built anew only when the count has changed. */
    public void notifyDataChanged() {
        publisher.publish(DataSetSubscriber::onChanged);
    }

    public void addDataSubscriber(DataSetSubscriber subscriber) {
        publisher.add(subscriber);
    }

    public void removeDataSubscriber(long handle) {
        publisher.remove(handle);
    }

    private long instantiateItemFromNative(ComponentContainer container, int position) {
        Component page = createPage(position);
        container.addComponent(page,
                new StackLayout.LayoutConfig(Component.MATCH_PARENT, Component.MATCH_PARENT));
        pages.put(++lastToken, page);
        return lastToken;
    }

    private void destroyItemFromNative(ComponentContainer container, int position, long token) {
        Component page = pages.remove(token);
        if (page != null) {
            container.removeComponent(page);
            onPageDestroyed(position, page);
        }
    }

    private boolean isComponentFromObjectFromNative(Component component, long token) {
        return pages.get(token) == component;
    }
}
