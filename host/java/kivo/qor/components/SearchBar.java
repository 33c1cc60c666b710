package kivo.qor.components;

import java.util.List;
import kivo.qor.components.element.Element;

/** A query field with its buttons. It starts collapsed to the search button. */
public class SearchBar extends DirectionalLayout {
    public interface FoldListener {
        /** True keeps the bar open. */
        boolean onFold();
    }

    /** What its methods return is ignored. */
    public interface QueryListener {
        boolean onQueryChanged(String query);

        /** By the submit button or Enter, unless the query is empty. */
        default boolean onQuerySubmit(String query) {
            return false;
        }
    }

    public FoldListener mOnCloseListener;
    public QueryListener mOnQueryTextListener;
    public ClickedListener mSearchClickListener;

    // The parts, in their order. Kept alive here: the engine holds only their addresses.
    public final Image searchButton = new Image();
    public final Image searchIcon = new Image();
    public final TextField field = new TextField();
    public final Image closeButton = new Image();
    public final Image submitButton = new Image();

    public SearchBar(int textSize) {
        super(self -> nativeGetSearchBarHandle());
        List.of(searchButton, searchIcon, field, closeButton, submitButton)
                .forEach(this::addComponent);
        nativeSetSearchButton(handle, searchButton.getHandle());
        nativeSetSearchIcon(handle, searchIcon.getHandle());
        nativeSetSearchText(handle, field.getHandle());
        nativeSetCloseButton(handle, closeButton.getHandle());
        nativeSetSubmitButton(handle, submitButton.getHandle());
        nativeSetSearchBarTextSize(handle, textSize);
        nativeInitSearchBar(handle);
        field.setEditorActionListener(action -> submit());
    }

    private boolean submit() {
        String query = field.getText();
        return !query.isEmpty() && mOnQueryTextListener != null
                && mOnQueryTextListener.onQuerySubmit(query);
    }

    /** Each part is as wide as its element. */
    public void setElements(Element search, Element icon, Element close, Element submit) {
        searchButton.setImageElement(search);
        searchIcon.setImageElement(icon);
        closeButton.setImageElement(close);
        submitButton.setImageElement(submit);
    }

    public void setQuery(String query, boolean submit) {
        nativeSetSearchBarQuery(handle, query, submit);
    }

    public void setQueryHint(String hint) {
        nativeSetSearchBarQueryHint(handle, hint);
    }

    /** With false the bar is open for good, and shows its icon. */
    public void setIconifiedByDefault(boolean iconified) {
        nativeSetSearchBarIconifiedByDefault(handle, iconified);
    }

    public void setSubmitButtonEnabled(boolean enabled) {
        nativeSetSearchBarSubmitButtonEnabled(handle, enabled);
    }

    public void setQueryListener(QueryListener listener) {
        mOnQueryTextListener = listener;
        nativeSetSearchBarOnQueryTextListener(handle, listener);
    }

    public static native long nativeGetSearchBarHandle();

    public native void nativeSetSearchText(long handle, long field);
    public native void nativeSetSearchButton(long handle, long image);
    public native void nativeSetSearchIcon(long handle, long image);
    public native void nativeSetCloseButton(long handle, long image);
    public native void nativeSetSubmitButton(long handle, long image);
    /** Once all five parts are set. */
    public native void nativeInitSearchBar(long handle);

    public native void nativeSetSearchBarTextSize(long handle, int size);
    public native int nativeGetSearchBarTextSize(long handle);
    public native void nativeSetSearchBarQuery(long handle, String query, boolean submit);
    public native String nativeGetSearchBarQuery(long handle);
    public native void nativeSetSearchBarQueryHint(long handle, String hint);
    public native String nativeGetSearchBarQueryHint(long handle);
    public native void nativeSetSearchBarMaxWidth(long handle, int width);
    public native int nativeGetSearchBarMaxWidth(long handle);
    /** False acts as the search button, true as the close button. */
    public native void nativeSetSearchBarIconified(long handle, boolean iconified);
    public native boolean nativeIsSearchBarIconified(long handle);
    public native void nativeSetSearchBarIconifiedByDefault(long handle, boolean iconified);
    public native boolean nativeIsSearchBarIconifiedByDefault(long handle);
    public native void nativeSetSearchBarSubmitButtonEnabled(long handle, boolean enabled);
    public native boolean nativeIsSearchBarSubmitButtonEnabled(long handle);

    public native void nativeSetSearchBarOnCloseListener(long handle, FoldListener listener);
    public native void nativeSetSearchBarOnQueryTextListener(long handle, QueryListener listener);
    /** The listener stands in the bar's mFocusChangedListener, and is given the field. */
    public native void nativeSetSearchBarOnQueryTextFocusChangeListener(
            long handle, FocusChangedListener listener);
    public native void nativeSetSearchBarOnSearchClickListener(long handle, ClickedListener listener);
}
