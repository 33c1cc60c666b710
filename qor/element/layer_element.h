#pragma once

#include <utility>
#include <vector>

#include "qor/element/element.h"
#include "qor/element/part_callback.h"
#include "qor/element/shared_props_slot.h"

namespace KIVO::QOR {

/// Draws a stack of elements on top of each other. It does not own them.
///
/// - A layer is an element in the stack, with a size, a gravity and inlays. It has nothing to do
///   with UILayer. The first layer is at the bottom. When the element of a layer is destroyed, the
///   layer stays, and shows nothing.
/// - The inlays of a layer are its distances from the sides of the stack.
///
/// The renderer calls GetItems at each drawing, to find out where the layers are.
///
/// If there is no layer with the given index, functions write that to the log, and return false,
/// null or -1.
class LayerElement : public ElementWithPlugin {
    QOR_TYPE(LayerElement, ElementWithPlugin)

public:
    /// Stands for a size, an inlay or a padding that is not set.
    static constexpr int UNSET = -1;
    /// Stands for the gravity of a layer that does not exist.
    static constexpr uint64_t NO_ALIGNMENT = 0xFFFFFFFF;

    enum PaddingMode : int {
        DEPENDENT = 0,    // paddings add up: a layer lies inside the paddings of those below it
        INDEPENDENT = 1,  // on each side, only the largest padding counts
    };

    /// Inlays or paddings. If start or end is set, it is used instead of left or right.
    struct Sides {
        int left = 0;
        int top = 0;
        int right = 0;
        int bottom = 0;
        int start = UNSET;
        int end = UNSET;
    };

    /// One layer.
    struct Child {
        /// Returns the padding of the element.
        Sides GetPadding() const;

        SharedDataPointer<Element> element;
        Sides inlay{};
        int width = UNSET;
        int height = UNSET;
        uint64_t gravity = 0;
    };

    /// A layer and its place in the drawing. The element is null if it was destroyed.
    struct RendererDataItem {
        RectT<int> rect;
        const Element* element;
    };

    class LayerSharedProps : public SharedProps {
    public:
        /// Copies the paddings, the padding mode and the mirror flag. Copies no layers, and removes
        /// the present ones.
        void CloneFrom(const LayerSharedProps& other);
        /// Copies one layer into the layer with the same index, which keeps its element. Logs an
        /// error, and does nothing, if one of the two does not exist.
        void CloneItemFrom(const LayerSharedProps& other, size_t index);
        void CopyFrom(const LayerSharedProps& other) { CloneFrom(other); }  // for SharedPropsSlot

    private:
        friend class LayerElement;

        /// Stops listening to an element, unless there is still a layer with it.
        void Release(Element* element);

        std::vector<Child> children_;
        int paddingMode_ = INDEPENDENT;
        Sides padding_;
        PartCallback childCallback_;
    };

    LayerElement();
    ~LayerElement() override;

    /// Uses `props`, which the caller still owns. Does nothing for null. Logs an error, and changes
    /// nothing, if one of their layers contains this stack.
    void SetSharedProps(LayerSharedProps* props);
    SharedProps* GetElementProps() const override { return props_.Get(); }

    // Layers. -------------------------------------------------------------------------------------

    // An element that is null or contains the stack is not added, but written to the log.

    /// Adds a layer at the top. Returns its index, or -1 if it is not added.
    int AddElement(Element* element);
    /// Skips null without writing to the log.
    void AddElements(const std::vector<Element*>& elements);
    /// Replaces a layer by a new one with default settings. Returns its index, or -1.
    int ReplaceElement(size_t index, Element* element);
    Element* GetElement(size_t index) const;
    Element* GetTop() const;
    size_t GetCount() const { return props_->children_.size(); }

    /// Sets the size of a layer in pixels. With UNSET, it fills the space between its inlays.
    /// Returns false for a value below UNSET. As soon as one layer has a size, the optimal sizes of
    /// all elements are ignored.
    bool SetElementSize(size_t index, int width, int height);
    bool SetElementWidth(size_t index, int width);
    bool SetElementHeight(size_t index, int height);
    int GetElementWidth(size_t index) const;
    int GetElementHeight(size_t index) const;
    /// Sets the gravity of a layer: where it is between its inlays.
    bool SetElementAlignment(size_t index, uint64_t gravity);
    /// Returns the gravity, or NO_ALIGNMENT if there is no such layer.
    uint64_t GetElementAlignment(size_t index) const;
    /// Sets the inlays of a layer, and unsets start and end.
    bool SetElementInlay(size_t index, int left, int top, int right, int bottom);
    /// Sets the inlays of a layer, and unsets left and right.
    bool SetElementInlayRtl(size_t index, int start, int top, int end, int bottom);
    int GetElementInlayLeft(size_t index) const { return GetInlay(index, &Sides::left); }
    int GetElementInlayTop(size_t index) const { return GetInlay(index, &Sides::top); }
    int GetElementInlayRight(size_t index) const { return GetInlay(index, &Sides::right); }
    int GetElementInlayBottom(size_t index) const { return GetInlay(index, &Sides::bottom); }
    int GetElementInlayStart(size_t index) const { return GetInlay(index, &Sides::start); }
    int GetElementInlayEnd(size_t index) const { return GetInlay(index, &Sides::end); }

    // Padding. ------------------------------------------------------------------------------------

    /// Writes to the log, and changes nothing, if `mode` is not a PaddingMode.
    void SetPaddingMode(int mode);
    int GetPaddingMode() const { return props_->paddingMode_; }
    /// Sets the padding of the stack, at first 0. For a negative side, GetPadding returns the
    /// padding of the layers.
    void SetPadding(int left, int top, int right, int bottom);
    /// Like SetPadding, but for start and end. GetPadding returns them as left and right, and
    /// GetAutoMirror tells a component to mirror them.
    void SetPaddingRtl(int start, int top, int end, int bottom);
    int GetPaddingLeft() const { return props_->padding_.left; }
    int GetPaddingTop() const { return props_->padding_.top; }
    int GetPaddingRight() const { return props_->padding_.right; }
    int GetPaddingBottom() const { return props_->padding_.bottom; }
    int GetPaddingStart() const { return props_->padding_.start; }
    int GetPaddingEnd() const { return props_->padding_.end; }
    bool GetPadding(RectT<int>& padding) const override;

    /// Returns where each layer is if the stack is drawn in `drawSize`. With `scaled`, the layers
    /// are laid out in the size that they need, and then scaled to fit into `drawSize`.
    std::vector<RendererDataItem> GetItems(SizeT<int> drawSize, bool scaled) const;

    // Overridden functions of Element. ------------------------------------------------------------

    int GetType() const override { return TYPE_LAYER; }
    void UpdateState(UIComponentState state) override;
    /// Sets the alpha of each element. The stack has none of its own.
    void SetAlpha(int alpha) override;
    /// Shows or hides each element. The stack has no visible flag of its own.
    bool SetVisible(bool visible, bool restart) override;
    /// Returns the union of the elements' bounds. Except for those of the first element, they are
    /// extended by the right and bottom inlays: hosts rely on that exception.
    RectT<int> GetBounds() const override;
    /// Sets the mirror flag of all elements, also of elements that are added later. An element that
    /// ReplaceElement sets keeps its flag.
    void SetAutoMirror(bool value) override;
    /// Returns the flag of SetAutoMirror.
    bool GetAutoMirrorInternal() const { return props_->GetAutoMirror(); }
    /// Despite its name, returns whether a start or end padding is set.
    bool GetAutoMirror() const override;

protected:
    bool OnLayoutDirectionChanged(int direction) override;

private:
    /// Returns null, and writes to the log, if there is no such layer.
    Child* RequireChild(size_t index) const;
    int GetInlay(size_t index, int Sides::*side) const;
    bool SetInlay(size_t index, const Sides& inlay);
    /// Returns false, and logs an error, if the element contains the stack.
    bool AppendChild(Element& element);
    /// Calls `function` with the element of each present layer. A call may change the layers.
    template <typename Function>
    void ForEachElement(Function function) const;
    /// Called when the stack has got other properties. From then on, changes of their elements
    /// invalidate the stack.
    void AttachToProps();

    SharedPropsSlot<LayerSharedProps> props_;
};

}  // namespace KIVO::QOR
