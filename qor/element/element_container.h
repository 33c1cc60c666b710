#pragma once

#include <memory>
#include <vector>

#include "qor/element/element.h"
#include "qor/element/part_callback.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// Shows one of its children, and cross-fades when another one is selected. It does not own the
/// children: one that is destroyed is removed from the list.
///
/// - The current child is the selected one. It fades in.
/// - The exiting child is the one selected before, while it fades out.
/// - An empty place in the list of children shows nothing.
///
/// SelectElement changes the current child, and starts a timer if there is something to fade. At
/// each frame, Animate then sets the alpha of both children, until both fades are over.
class ElementContainer : public ElementWithPlugin {
    QOR_TYPE(ElementContainer, ElementWithPlugin)

public:
    static constexpr size_t NO_INDEX = static_cast<size_t>(-1);

    /// The children and the durations of the fades. These properties serve one container only:
    /// another container gets a copy without the children.
    class ElementContainerSharedProps : public SharedProps, private OnDestroyListener<Element> {
    public:
        ~ElementContainerSharedProps() override;

        /// Adds a child, clears its visible flag, and gives it the layout direction and the mirror
        /// flag of these properties. Returns its index, or -1 if the container would then contain
        /// itself. If `element` is null, or if these properties have no container, adds nothing and
        /// returns the index of the last child.
        int AddChild(Element* element);
        /// Removes the element from all its places in the list.
        void RemoveChild(const Element* element);
        /// Returns null for an empty place, and for an index beyond the list.
        Element* GetChild(size_t index) const;
        size_t GetChildCount() const { return children_.size(); }
        /// Calls `function` with each child that is in the list now. A call may change the list.
        template <typename Function>
        void ForEachChild(Function function) const {
            for (Element* child : std::vector(children_)) {
                if (child != nullptr) {
                    function(*child);
                }
            }
        }

        /// Returns the direction that new children get.
        int GetLayoutDirection() const { return layoutDirection_; }
        void SetAutoMirror(bool value) override;

        int enterFadeDuration = 0;  // milliseconds; 0 for no fade
        int exitFadeDuration = 0;

    protected:
        /// Like AddChild, but null adds an empty place. Returns whether the list has grown.
        bool AppendChild(Element* element);
        /// Copies all but the children. A subclass also copies what it stores for each child, such
        /// as state masks. The copied masks apply to the children that are added later, in the same
        /// order.
        virtual void CopyFrom(const ElementContainerSharedProps& from);
        /// Called when the child at `index` has been removed. A subclass removes what it stores for
        /// that child.
        virtual void OnChildErased(size_t /*index*/) {}

    private:
        friend class ElementContainer;

        void OnDestroy(const Element* child) override { RemoveFromList(child); }
        /// Unlike RemoveChild, does not use the child, which may be in its destructor.
        void RemoveFromList(const Element* child);
        /// Separates these properties from their container. The container then has no properties.
        void ResetElementContainer();

        ElementContainer* container_ = nullptr;
        std::vector<Element*> children_;
        int layoutDirection_ = LAYOUT_DIRECTION_LTR;
        PartCallback childCallback_;  // invalidates the container when a child changes
    };

    ElementContainer();
    ~ElementContainer() override;

    /// Adds the children of another container, with its empty places.
    void AddChildrenOf(const ElementContainer& other);

    /// Returns null if the caller of SetSharedProps has deleted the properties.
    ElementContainerSharedProps* GetSharedProps() const { return sharedProps_; }
    /// Replaces the properties by a copy of `props`, or by default ones if it is null. Returns the
    /// new properties, which have no children. The caller owns them. `copy` has no effect.
    ElementContainerSharedProps* SetSharedProps(ElementContainerSharedProps* props, bool copy);

    /// Shows the child at `index`, or nothing if there is none. Returns false for the current
    /// index, and without properties.
    bool SelectElement(size_t index);
    const Element* GetCurrent() const override { return GetChild(currentIndex_); }
    /// Returns -1 if there is no current child.
    int GetCurrentIndex() const { return static_cast<int>(currentIndex_); }
    /// Returns the child that is fading out, or null. It is drawn over the current one.
    const Element* GetExitingElement() const { return GetChild(exitingIndex_); }
    /// Ends the fades, and sets both durations to 0, so later selections do not fade either.
    void SkipAnimation() override;

    int GetType() const override { return TYPE_CONTAINER; }
    SharedProps* GetElementProps() const override;
    void SetAlpha(int alpha) override;
    bool SetVisible(bool visible, bool restart) override;
    /// Also sets the size of the children that have no bounds of their own.
    void SetSize(SizeT<int> size) override;
    /// Returns the union of the children's bounds.
    RectT<int> GetBounds() const override;

    // These functions return what the current child returns.

    /// Asks the exiting child if there is no current one.
    bool HasFocusStateSpecified() const override;
    void GetOutLine(UIOutLine& outline) const override;
    bool GetPadding(RectT<int>& padding) const override;
    bool GetAutoMirror() const override;

protected:
    /// `props` is of the class that CreateSharedProps returns.
    explicit ElementContainer(std::unique_ptr<ElementContainerSharedProps> props);

    virtual std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const;
    /// Called when the child at `index` has been removed. Corrects the stored indices.
    virtual void OnChildErased(size_t index);
    bool OnLayoutDirectionChanged(int direction) override;

    Element* GetChild(size_t index) const;
    /// Returns whether this has invalidated the current child.
    bool SetLayoutDirectionOfChildren(int direction);

    size_t currentIndex_ = NO_INDEX;

private:
    /// Uses these properties from now on. Separates the previous ones from the container.
    void SetElementProps(ElementContainerSharedProps* props);
    void ShowCurrent();
    /// Called at each frame of a fade.
    void Animate();
    void AnimateEnter(int64_t now);
    void AnimateExit(int64_t now);

    std::unique_ptr<ElementContainerSharedProps> initialProps_;  // until the first SetSharedProps
    ElementContainerSharedProps* sharedProps_ = nullptr;
    size_t exitingIndex_ = NO_INDEX;
    int64_t enterEndTime_ = 0;  // milliseconds of the steady clock; 0 while no fade runs
    int64_t exitEndTime_ = 0;
    bool alphaApplied_ = false;  // set once SetAlpha or a fade has changed the alpha of a child
    VsyncTimer fadeTimer_;
};

}  // namespace KIVO::QOR
