#pragma once

#include <memory>
#include <vector>

#include "qor/element/element.h"
#include "qor/element/part_callback.h"
#include "qorcoreui/timer/vsync_timer.h"

namespace KIVO::QOR {

/// Shows one of its children, and cross-fades when another is selected. It does not own them: a
/// child that ends leaves the list.
class ElementContainer : public ElementWithPlugin {
    QOR_TYPE(ElementContainer, ElementWithPlugin)

public:
    static constexpr size_t NO_INDEX = static_cast<size_t>(-1);

    /// The children and the fades. These properties serve one container; others take copies.
    class ElementContainerSharedProps : public SharedProps, private OnDestroyListener<Element> {
    public:
        ~ElementContainerSharedProps() override;

        /// Hides the element and gives it the direction and the mirror flag. Returns the index of
        /// the last child, also when there is no element or no container and nothing is added; -1
        /// when the container would come to contain itself.
        int AddChild(Element* element);
        /// Removes the element wherever it occurs in the list, with what a subclass keeps for it.
        void RemoveChild(const Element* element);
        /// Null beyond the list, and for an empty place.
        Element* GetChild(size_t index) const;
        size_t GetChildCount() const { return children_.size(); }
        /// A call may change the list.
        template <typename Function>
        void ForEachChild(Function function) const {
            for (Element* child : std::vector(children_)) {
                if (child != nullptr) {
                    function(*child);
                }
            }
        }

        /// The direction of children added from now on.
        int GetLayoutDirection() const { return layoutDirection_; }
        void SetAutoMirror(bool value) override;

        /// Milliseconds; 0 switches at once.
        int enterFadeDuration = 0;
        int exitFadeDuration = 0;

    protected:
        /// AddChild that takes null for an empty place. Returns whether the list grew.
        bool AppendChild(Element* element);
        /// All but the children. Lists that go with them come along, for children added again.
        virtual void CopyFrom(const ElementContainerSharedProps& from);
        /// A subclass removes this index from the lists that it keeps beside the children.
        virtual void OnChildErased(size_t /*index*/) {}

    private:
        friend class ElementContainer;

        void OnDestroy(const Element* child) override { EraseChild(child); }
        void EraseChild(const Element* child);
        /// From now on these properties and their container do not reach each other.
        void ResetElementContainer();

        ElementContainer* container_ = nullptr;
        std::vector<Element*> children_;
        int layoutDirection_ = LAYOUT_DIRECTION_LTR;
        PartCallback childCallback_;
    };

    ElementContainer();
    ~ElementContainer() override;

    /// Copies the children of another container, with its empty places.
    void AddChildrenOf(const ElementContainer& other);

    /// Null once the caller of SetSharedProps has deleted them.
    ElementContainerSharedProps* GetSharedProps() const { return sharedProps_; }
    /// Goes on with fresh properties, without children, which belong to the caller. They are a copy
    /// of `props` where these are given, whatever the flag says.
    ElementContainerSharedProps* SetSharedProps(ElementContainerSharedProps* props, bool copy);

    /// An index without a child shows nothing. False for the current index, and without properties.
    bool SelectElement(size_t index);
    const Element* GetCurrent() const override { return GetChild(currentIndex_); }
    /// -1 for none.
    int GetCurrentIndex() const { return static_cast<int>(currentIndex_); }
    /// The child that is fading out, drawn over the current one; null when there is none.
    const Element* GetExitingElement() const { return GetChild(exitingIndex_); }
    /// Also sets both fade durations to 0.
    void SkipAnimation() override;

    int GetType() const override { return TYPE_CONTAINER; }
    SharedProps* GetElementProps() const override;
    void SetAlpha(int alpha) override;
    bool SetVisible(bool visible, bool restart) override;
    /// Children without bounds of their own fill the component too.
    void SetSize(SizeT<int> size) override;
    /// The union of those of the children.
    RectT<int> GetBounds() const override;

    // Answered by the current child.
    bool HasFocusStateSpecified() const override;
    void GetOutLine(UIOutLine& outline) const override;
    bool GetPadding(RectT<int>& padding) const override;
    bool GetAutoMirror() const override;

protected:
    /// `props` are of the class that CreateSharedProps makes.
    explicit ElementContainer(std::unique_ptr<ElementContainerSharedProps> props);

    virtual std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const;
    /// Keeps the indices on the children that they named.
    virtual void OnChildErased(size_t index);
    bool OnLayoutDirectionChanged(int direction) override;

    Element* GetChild(size_t index) const;
    /// Returns as the current child does.
    bool SetLayoutDirectionOfChildren(int direction);

    size_t currentIndex_ = NO_INDEX;

private:
    void SetElementProps(ElementContainerSharedProps* props);
    void ShowCurrent();
    /// One step of both fades.
    void Animate();
    void AnimateEnter(int64_t now);
    void AnimateExit(int64_t now);

    std::unique_ptr<ElementContainerSharedProps> ownProps_;  // until the first SetSharedProps
    ElementContainerSharedProps* sharedProps_ = nullptr;
    size_t exitingIndex_ = NO_INDEX;
    int64_t enterEndTime_ = 0;  // milliseconds of the steady clock; 0 while no fade runs
    int64_t exitEndTime_ = 0;
    bool alphaApplied_ = false;
    VsyncTimer fadeTimer_;
};

}  // namespace KIVO::QOR
