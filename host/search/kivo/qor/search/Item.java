package kivo.qor.search;

/** The application's data for one row or control: what it shows, and what the user changes. */
final class Item {
    final int id;
    /** The control or holder that fills this row; null for a plain row. */
    final Part part;
    /** Set for the item that came first when the items were made. In a list with a header, it takes all lanes. */
    boolean isHeader;
    String text;
    boolean checked;
    boolean enabled = true;
    boolean visible = true;
    /** Set if the control asks for the focus as soon as it shows the item. */
    boolean asksForFocus;
    int value;

    Item(int id, Part part) {
        this.id = id;
        this.part = part;
        text = "text " + id;
        checked = id % 3 == 0;
        value = id * 7 % 40;
    }
}
