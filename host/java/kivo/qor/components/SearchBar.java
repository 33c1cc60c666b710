package kivo.qor.components;

import java.util.List;
import kivo.qor.components.element.Element;

/**
 * A text field with buttons for searching. At first the bar is closed, which the names call iconified: only the
 * search button shows, and a tap on it opens the bar. Call `setElements`, or the buttons cannot be seen.
 */
public class SearchBar extends DirectionalLayout {
    /** See {@link #setFoldListener}. */
    public interface FoldListener {
        /** Called before the bar closes. Return true to keep it open. */
        boolean onFold();
    }

    /** See {@link #setQueryListener}. The results of its methods are ignored. */
    public interface QueryListener {
        /** Called when the text has changed. */
        boolean onQueryChanged(String query);

        /** Called when the user presses the submit button or Enter, unless the text is empty. */
        default boolean onQuerySubmit(String query) {
            return false;
        }
    }

    // The engine reads each listener from its field at every call.
    public FoldListener mOnCloseListener;
    public QueryListener mOnQueryTextListener;
    public ClickedListener mSearchClickListener;

    // The parts, in their order. Kept alive here: the engine holds only their addresses.
    /** Opens the bar. */
    public final Image searchButton = new Image();
    /** Stands before the field if the bar is always open. */
    public final Image searchIcon = new Image();
    /** The field in which the user types. */
    public final TextField field = new TextField();
    /** Clears the field, or closes the bar if the field is empty. */
    public final Image closeButton = new Image();
    /** Submits the text, see `setSubmitButtonEnabled`. */
    public final Image submitButton = new Image();

    /** Creates a closed bar. `textSize` is the height of the letters in pixels. */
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
        field.setEditorActionListener(action -> submitByEnter());
    }

    /**
     * Calls the query listener, unless the field is empty. For the submit button, the engine does
     * that itself.
     */
    private boolean submitByEnter() {
        String query = field.getText();
        return !query.isEmpty() && mOnQueryTextListener != null
                && mOnQueryTextListener.onQuerySubmit(query);
    }

    /**
     * Sets how the buttons and the icon look. Each is as large as the picture: use a VectorElement or a
     * PixelMapElement. A ShapeElement has no size of its own, and does not show.
     */
    public void setElements(Element search, Element icon, Element close, Element submit) {
        searchButton.setImageElement(search);
        searchIcon.setImageElement(icon);
        closeButton.setImageElement(close);
        submitButton.setImageElement(submit);
    }

    /** Sets the text. With `submit`, the query listener is called as for the submit button. */
    public void setQuery(String query, boolean submit) {
        nativeSetSearchBarQuery(handle, query, submit);
    }

    /** Sets the text that appears while the field is empty, by default `Search...`. */
    public void setQueryHint(String hint) {
        nativeSetSearchBarQueryHint(handle, hint);
    }

    /**
     * True, the default, shows only the search button until the user taps it. False shows the whole bar, and
     * the user cannot close it.
     */
    public void setIconifiedByDefault(boolean iconified) {
        nativeSetSearchBarIconifiedByDefault(handle, iconified);
    }

    /** Sets whether there is a submit button while the field has a text. By default there is none. */
    public void setSubmitButtonEnabled(boolean enabled) {
        nativeSetSearchBarSubmitButtonEnabled(handle, enabled);
    }

    /**
     * Sets a listener that is called when the text changes, and when the user submits it. Null removes the listener.
     */
    public void setQueryListener(QueryListener listener) {
        mOnQueryTextListener = listener;
        nativeSetSearchBarOnQueryTextListener(handle, listener);
    }

    /** Sets a listener that decides whether the bar may close. Null removes the listener. */
    public void setFoldListener(FoldListener listener) {
        mOnCloseListener = listener;
        nativeSetSearchBarOnCloseListener(handle, listener);
    }

    /** Creates the native bar. */
    public static native long nativeGetSearchBarHandle();

    /** Despite its name, sets the text field. `nativeSetSearchBarQuery` sets the text. */
    public native void nativeSetSearchText(long handle, long field);
    public native void nativeSetSearchButton(long handle, long image);
    public native void nativeSetSearchIcon(long handle, long image);
    public native void nativeSetCloseButton(long handle, long image);
    public native void nativeSetSubmitButton(long handle, long image);
    /** Makes the five parts work together. Call it when all of them are set. */
    public native void nativeInitSearchBar(long handle);

    public native void nativeSetSearchBarTextSize(long handle, int size);
    public native int nativeGetSearchBarTextSize(long handle);
    public native void nativeSetSearchBarQuery(long handle, String query, boolean submit);
    public native String nativeGetSearchBarQuery(long handle);
    public native void nativeSetSearchBarQueryHint(long handle, String hint);
    public native String nativeGetSearchBarQueryHint(long handle);
    public native void nativeSetSearchBarMaxWidth(long handle, int width);
    public native int nativeGetSearchBarMaxWidth(long handle);
    /** Does the same as a tap: on the search button for false, on the close button for true. */
    public native void nativeSetSearchBarIconified(long handle, boolean iconified);
    public native boolean nativeIsSearchBarIconified(long handle);
    public native void nativeSetSearchBarIconifiedByDefault(long handle, boolean iconified);
    public native boolean nativeIsSearchBarIconifiedByDefault(long handle);
    public native void nativeSetSearchBarSubmitButtonEnabled(long handle, boolean enabled);
    public native boolean nativeIsSearchBarSubmitButtonEnabled(long handle);

    public native void nativeSetSearchBarOnCloseListener(long handle, FoldListener listener);
    public native void nativeSetSearchBarOnQueryTextListener(long handle, QueryListener listener);
    /** Sets a listener for the focus of the text field, which has to be in `mFocusChangedListener` of the bar. */
    public native void nativeSetSearchBarOnQueryTextFocusChangeListener(
            long handle, FocusChangedListener listener);
    /** Sets a listener that is called when the bar has opened. It has to be in `mSearchClickListener`. */
    public native void nativeSetSearchBarOnSearchClickListener(long handle, ClickedListener listener);
}
