package kivo.qor.components.listcomponent;

import java.lang.ref.WeakReference;
import java.util.function.LongConsumer;
import kivo.qor.components.ListComponent;
import kivo.qor.utils.NativeObject;

/** What is bound to one list at a time. The list keeps it; it does not keep the list. */
public abstract class ListAttachment extends NativeObject {
    private WeakReference<ListComponent> list = new WeakReference<>(null);

    ListAttachment(long handle, LongConsumer release) {
        super(handle, release);
    }

    /** Null while it is unbound. */
    public final ListComponent getList() {
        return list.get();
    }

    /** For the list's setter, which applications call. Null unbinds. */
    public final void bindTo(ListComponent next) {
        list = new WeakReference<>(next);
        nativeBoundToListContainer(handle, next);
    }

    public abstract void nativeBoundToListContainer(long handle, ListComponent list);
}
