package kivo.qor.components.listcomponent;

import java.lang.ref.WeakReference;
import java.util.function.LongConsumer;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.NativeObject;

/** The base of helpers that belong to one list at a time. */
public abstract class ListAttachment extends NativeObject {
    private WeakReference<ListComponent> list = new WeakReference<>(null);

    ListAttachment(long handle, LongConsumer release) {
        super(handle, release);
    }

    /** {@return the list that has this helper, or null} */
    public final ListComponent getList() {
        return list.get();
    }

    /**
     * Binds the helper to this list, or unbinds it for null. Called by the setters of the list, such as
     * `ListComponent.setStickHelper`. Applications use those.
     */
    public final void bindTo(ListComponent next) {
        list = new WeakReference<>(next);
        nativeBoundToListContainer(handle, next);
    }

    abstract void nativeBoundToListContainer(long handle, ListComponent list);
}
