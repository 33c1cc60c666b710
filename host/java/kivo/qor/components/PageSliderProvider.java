package kivo.qor.components;

import java.util.HashMap;
import java.util.Map;
import kivo.qor.database.DataSetPublisher;
import kivo.qor.database.DataSetSubscriber;

/** Gives a {@link PageSlider} its pages. */
public abstract class PageSliderProvider {
    private final DataSetPublisher publisher = new DataSetPublisher();
    /** The pages in the slider, by the token that the engine keeps for each. */
    private final Map<Long, Component> pages = new HashMap<>();
    private long lastToken;

    /** Returns how many pages there are. */
    public abstract int getCount();

    /**
     * Returns the component of a page, without a parent. It fills the slider. A page that is far from the
     * current one is removed, and this method is called again when it comes back: return the same component
     * to keep what the user has typed in it.
     */
    public abstract Component createPage(int position);

    /** Called when the page has left the slider. */
    public void onPageDestroyed(int position, Component page) {}

    /** Called before pages are added or removed. */
    public void startUpdate(ComponentContainer container) {}

    /** Called after pages were added or removed. */
    public void onUpdateFinished(ComponentContainer container) {}

    /** Returns a title for the page, or null, as by default. The slider does not show it. */
    public String getPageTitle(int position) {
        return null;
    }

    /**
     * Call it after the number of pages has changed: all pages are then made again. If only the content of a
     * page has changed, change its component instead.
     */
    public void notifyDataChanged() {
        publisher.publish(DataSetSubscriber::onChanged);
    }

    /** Called by the slider, to hear of changes. */
    public void addDataSubscriber(DataSetSubscriber subscriber) {
        publisher.add(subscriber);
    }

    /**
     * Called by the slider, when it no longer shows these pages. `handle` is that of the subscriber
     * which the slider has added.
     */
    public void removeDataSubscriber(long handle) {
        publisher.remove(handle);
    }

    // Called by the engine. -----------------------------------------------------------------------

    /** Makes the page for this position and adds it to the container. Returns its token. */
    private long instantiateItemFromNative(ComponentContainer container, int position) {
        Component page = createPage(position);
        container.addComponent(page,
                new StackLayout.LayoutConfig(Component.MATCH_PARENT, Component.MATCH_PARENT));
        pages.put(++lastToken, page);
        return lastToken;
    }

    /** Removes the page with this token from the container. */
    private void destroyItemFromNative(ComponentContainer container, int position, long token) {
        Component page = pages.remove(token);
        if (page != null) {
            container.removeComponent(page);
            onPageDestroyed(position, page);
        }
    }

    /** Returns whether this component is the page with this token. */
    private boolean isComponentFromObjectFromNative(Component component, long token) {
        return pages.get(token) == component;
    }
}
