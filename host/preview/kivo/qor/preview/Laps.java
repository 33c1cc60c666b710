package kivo.qor.preview;

import kivo.qor.components.Button;
import kivo.qor.components.DirectionalLayout;
import kivo.qor.components.ListComponent;
import kivo.qor.components.Text;
import kivo.qor.components.element.ShapeElement;
import kivo.qor.components.listcomponent.ComponentOwner;
import kivo.qor.components.listcomponent.ListLinearLayoutManager;
import kivo.qor.components.listcomponent.Provider;

/** A label, a button and a list: each tap on the button adds a row. Lengths are pixels. */
final class Laps extends DirectionalLayout {
    private int laps = 3;

    Laps() {
        Provider<ComponentOwner> rows = new Provider<>() {
            public int getItemNumber() {
                return laps;
            }
            protected ComponentOwner onCreateComponentOwner(ListComponent list, int viewType) {
                Text row = dress(new Text(), "", 48, 0xFF7C7899);
                row.setLayoutConfig(new ListComponent.ListLayoutConfig(MATCH_PARENT, MATCH_CONTENT));
                return new ComponentOwner(row);
            }
            protected void onBindComponentOwner(ComponentOwner row, int position) {
                ((Text) row.getComponent()).setText("Lap " + (position + 1));
            }
        };
        ListComponent list = new ListComponent();
        list.setListLayoutManager(new ListLinearLayoutManager());
        list.setProvider(rows);

        Text label = dress(new Text(), laps + " laps", 84, 0xFF231A4D);
        Button button = dress(new Button(), "One more", 48, 0xFFFFFFFF);
        button.setBackground(new ShapeElement(0xFF6C4CE0));
        button.setRoundedContour(30);
        button.setClickedListener(self -> {
            label.setText(++laps + " laps");
            rows.notifyItemInserted(laps - 1);
        });

        addComponent(label, new LayoutConfig(MATCH_PARENT, MATCH_CONTENT));
        addComponent(button, new LayoutConfig(MATCH_PARENT, MATCH_CONTENT));
        addComponent(list, new LayoutConfig(MATCH_PARENT, 0).weight(1));
    }

    private static <T extends Text> T dress(T view, String text, int size, int color) {
        view.setText(text);
        view.setTextSize(size);
        view.setTextColor(color);
        view.setPadding(0, 30, 0, 30);
        return view;
    }
}
