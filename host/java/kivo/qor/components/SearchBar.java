package kivo.qor.components;

import java.util.List;
import kivo.qor.components.element.Element;

/**
 * A text field with buttons for searching. At first the bar is closed, which the names call iconified: only the
 * search button shows, and a tap on it opens the bar. Call `setElements`, or the buttons cannot be seen.
 */
public class SearchBar extends DirectionalLayout {
    // The engine reads each listener from its field at every call.
    FoldListener mOnCloseListener;
    QueryListener mOnQueryTextListener;
    ClickedListener mSearchClickListener;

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

    /** {@return the text in the field} */
    public String getQuery() {
        return nativeGetSearchBarQuery(handle);
    }

    /** Sets the text that appears while the field is empty, by default `Search...`. */
    public void setQueryHint(String hint) {
        nativeSetSearchBarQueryHint(handle, hint);
    }

    /** {@return the text that appears while the field is empty} */
    public String getQueryHint() {
        return nativeGetSearchBarQueryHint(handle);
    }

    /** Sets the height of the letters in pixels. */
    public void setTextSize(int size) {
        nativeSetSearchBarTextSize(handle, size);
    }

    /** {@return the height of the letters in pixels} */
    public int getTextSize() {
        return nativeGetSearchBarTextSize(handle);
    }

    /**
     * Sets the largest width of the open bar, in pixels. With 0, the default, it is 1000 for MATCH_CONTENT, and has no
     * limit otherwise.
     */
    public void setMaxWidth(int width) {
        nativeSetSearchBarMaxWidth(handle, width);
    }

    /** {@return what `setMaxWidth` sets} */
    public int getMaxWidth() {
        return nativeGetSearchBarMaxWidth(handle);
    }

    /**
     * Closes or opens the bar, as a tap on the close button or on the search button does. So if the field has a text,
     * `true` only clears it. A bar that is always open does not close.
     */
    public void setIconified(boolean iconified) {
        nativeSetSearchBarIconified(handle, iconified);
    }

    /** {@return whether the bar is closed} */
    public boolean isIconified() {
        return nativeIsSearchBarIconified(handle);
    }

    /**
     * True, the default, shows only the search button until the user taps it. False shows the whole bar, and
     * the user cannot close it.
     */
    public void setIconifiedByDefault(boolean iconified) {
        nativeSetSearchBarIconifiedByDefault(handle, iconified);
    }

    /** {@return whether the user can close the bar} */
    public boolean isIconifiedByDefault() {
        return nativeIsSearchBarIconifiedByDefault(handle);
    }

    /** Sets whether there is a submit button while the field has a text. By default there is none. */
    public void setSubmitButtonEnabled(boolean enabled) {
        nativeSetSearchBarSubmitButtonEnabled(handle, enabled);
    }

    /** {@return whether there is a submit button while the field has a text} */
    public boolean isSubmitButtonEnabled() {
        return nativeIsSearchBarSubmitButtonEnabled(handle);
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

    /** Sets a listener that is called when the bar has opened. Null removes the listener. */
    public void setSearchClickedListener(ClickedListener listener) {
        mSearchClickListener = listener;
        nativeSetSearchBarOnSearchClickListener(handle, listener);
    }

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

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetSearchBarHandle();
    /** Despite its name, sets the text field. `nativeSetSearchBarQuery` sets the text. */
    native void nativeSetSearchText(long handle, long field);
    native void nativeSetSearchButton(long handle, long image);
    native void nativeSetSearchIcon(long handle, long image);
    native void nativeSetCloseButton(long handle, long image);
    native void nativeSetSubmitButton(long handle, long image);
    native void nativeInitSearchBar(long handle);
    native void nativeSetSearchBarTextSize(long handle, int size);
    native int nativeGetSearchBarTextSize(long handle);
    native void nativeSetSearchBarQuery(long handle, String query, boolean submit);
    native String nativeGetSearchBarQuery(long handle);
    native void nativeSetSearchBarQueryHint(long handle, String hint);
    native String nativeGetSearchBarQueryHint(long handle);
    native void nativeSetSearchBarMaxWidth(long handle, int width);
    native int nativeGetSearchBarMaxWidth(long handle);
    native void nativeSetSearchBarIconified(long handle, boolean iconified);
    native boolean nativeIsSearchBarIconified(long handle);
    native void nativeSetSearchBarIconifiedByDefault(long handle, boolean iconified);
    native boolean nativeIsSearchBarIconifiedByDefault(long handle);
    native void nativeSetSearchBarSubmitButtonEnabled(long handle, boolean enabled);
    native boolean nativeIsSearchBarSubmitButtonEnabled(long handle);
    native void nativeSetSearchBarOnCloseListener(long handle, FoldListener listener);
    native void nativeSetSearchBarOnQueryTextListener(long handle, QueryListener listener);
    native void nativeSetSearchBarOnQueryTextFocusChangeListener(long handle, FocusChangedListener listener);
    native void nativeSetSearchBarOnSearchClickListener(long handle, ClickedListener listener);
}
