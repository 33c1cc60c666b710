package kivo.qor.components;

import kivo.qor.components.element.Element;
import kivo.qor.styles.Style;

/** Shows a row of dots, one for each page. Call `setPageSlider` and `setItems`: without items it shows nothing. */
public class PageSliderIndicator extends Component {
    // Kept alive here: the engine holds only their addresses.
    private PageSlider slider;
    private Element normalElement;
    private Element selectedElement;

    /** Creates an indicator without dots. */
    public PageSliderIndicator() {
        super(self -> nativeGetHandle());
    }

    @Override
    protected void takeStyle(Style style) {
        super.takeStyle(style);
        style.takeElement("normal_element", normal -> setItemElements(normal, selectedElement));
        style.takeElement("selected_element", selected -> setItemElements(normalElement, selected));
    }

    /** Sets the slider whose pages the dots stand for. Null removes it. */
    public void setPageSlider(PageSlider slider) {
        nativeSetPageSlider(handle, handleOf(slider));
        this.slider = slider;
    }

    /** {@return the slider, or null} */
    public PageSlider getPageSlider() {
        return slider;
    }

    /**
     * Sets how the dots look: `selected` is that of the current page. Each is as large as its element's
     * bounds, or 100 by 100 pixels without any. `gap` is the space between two, in pixels.
     */
    public void setItems(Element normal, Element selected, int gap) {
        setItemElements(normal, selected);
        nativeSetItemOffset(handle, gap);
    }

    /** {@return how many dots there are} */
    public int getItemCount() {
        return nativeGetCount(handle);
    }

    /** {@return the index of the dot that stands for the current page, or -1 without pages} */
    public int getSelectedItemIndex() {
        return nativeGetSelected(handle);
    }

    private void setItemElements(Element normal, Element selected) {
        normalElement = copyIfStatesAreShared(normal);
        selectedElement = copyIfStatesAreShared(selected);
        nativeSetItemElements(handle, new long[] {handleOf(normalElement), handleOf(selectedElement)});
    }

    // Natives. ------------------------------------------------------------------------------------

    static native long nativeGetHandle();
    native void nativeSetPageSlider(long handle, long slider);
    native void nativeSetItemElements(long handle, long[] elements);
    native void nativeSetSelected(long handle, int position);
    native int nativeGetCount(long handle);
    native int nativeGetSelected(long handle);
    /** Despite its name, sets the gap between two dots, in pixels. */
    native void nativeSetItemOffset(long handle, int offset);
    native int nativeGetItemOffset(long handle);
    native void nativeSetAnimationEnable(long handle, boolean enabled);
    /** Despite its name, only sets the size that the indicator wants while that animation is on. */
    native void nativeSetContentWidthHeight(long handle, int width, int height);
}
