#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <unordered_map>
#include <utility>
#include <vector>

#include "qor/layout/layout_pass.h"
#include "qor/layout/tresk/scale_ratio.h"
#include "qor/layout/tresk/ui_tresk_fold_manager.h"
#include "qor/layout/tresk/ui_tresk_layout_manager.h"
#include "qor/layout/ui_directional_layout_manager.h"

namespace KIVO::QOR {

/// Lets a directional manager measure the children, adapts their configurations by the mode, and
/// lets it measure them again. That one also places them, unless they are folded.
///
/// A child's configuration is adapted only while a pass goes on. Before and after, it says what the
/// child asks for, so that each measuring begins with that. Scaled paddings are shown, and so stay
/// until the next measuring.
class UITreskDirectionalLayoutManager : public UITreskLayoutManager {
    QOR_TYPE(UITreskDirectionalLayoutManager, UITreskLayoutManager)

public:
    ~UITreskDirectionalLayoutManager() override;

    void SetComponentContainer(UIComponentContainer* container) override;
    void SetOrientation(unsigned orientation) override;
    void SetAlignment(uint64_t gravity) override;
    /// While a pass changes something, which needs no layout but the one that is going on. If the
    /// layouts above heard of it, they could keep none of the sizes that they have measured, and
    /// the time would double with each level.
    bool IsAdapting() const { return adapting_; }

    /// Gives a child that leaves its own paddings.
    void Release(UIComponent& child);

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    using UITreskLayoutManager::OnLayout;

private:
    using Config = UITreskLayoutConfig;
    using Children = std::vector<UIComponent*>;

    /// One measuring.
    struct Pass : LayoutPass {
        LayoutAxis axis;
        Vector2<uint32_t> specs;  // within the filtered limits
        Vector2<int> available;   // to the children; ENDLESS on an axis without a limit

        int GetLength() const { return axis.Of(available); }
    };

    /// A child at its natural size. Left and right stand for start and end.
    struct ScaleChildSpec {
        int id = 0;
        int width = 0;
        int height = 0;
        Sides margins;
        Sides padding;

        ScaleChildInfo GetBox() const;
        void Dump() const;
    };

    /// What the modes change in a configuration.
    struct Place {
        explicit Place(const Config& config);
        void GiveTo(Config& config) const;

        Vector2<int> size;
        float weight;
        RelativeSides margins;
    };

    /// Left and right stand for start and end.
    struct ScaledPadding {
        Sides own;
        Sides scaled;
        bool isShown = false;
    };

    /// Measures and places the children as they are.
    class Inner : public UIDirectionalLayoutManager {
    public:
        /// Whether content for which the children before it leave too little is offered the whole
        /// length.
        void SetOverflowing(bool overflowing) { overflowing_ = overflowing; }
        void MeasureChildBeforeLayout(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                      uint32_t heightSpec, int heightUsed) override;

    private:
        bool overflowing_ = false;
    };

    /// What the last measuring has made of a child.
    struct Record {
        SharedDataPointer<UIComponent> child;
        std::optional<Place> own;  // while it is adapted
        std::optional<Place> adapted;
        std::optional<ScaledPadding> padding;
        bool isHidden = false;
    };

    // The children. -------------------------------------------------------------------------------

    Vector2<int> GetAvailableSizes(const Vector2<uint32_t>& specs) const;
    /// Null for one of another kind; then `error` is logged, if there is one. Good until the child
    /// is next called.
    static Config* ConfigOf(const UIComponent& child, const char* error = nullptr);
    /// The greater of its measured size and its minimum.
    static int GetNeededLength(LayoutAxis axis, const UIComponent& child);
    /// Runs a change of the container or of a child that belongs to the pass.
    template <typename Change>
    void Adapt(const Change& change) {
        const bool outer = std::exchange(adapting_, true);
        change();
        adapting_ = outer;
    }

    enum class Among { ALL, SHOWN };
    /// The children with a tresk configuration.
    Children GetChildren(Among among, const char* error = nullptr) const;
    /// Gives `visit` each of them that is still one, with its configuration. Returns whether the
    /// pass goes on.
    template <typename Visitor>
    bool ForEach(const LayoutPass& pass, const Children& children, const Visitor& visit,
                 const char* error = nullptr) {
        for (UIComponent* child : children) {
            if (!pass || child->GetParent() != container_) {
                continue;
            }
            if (Config* config = ConfigOf(*child, error)) {
                visit(*child, *config);
            }
        }
        return static_cast<bool>(pass);
    }

    Record& RecordOf(UIComponent& child);
    void ForgetFormerChildren();

    /// Runs a change of the configuration, which holds while the pass goes on. It needs no layout.
    template <typename Change>
    void AdaptConfig(UIComponent& child, Config& config, const Change& change) {
        Record& record = RecordOf(child);
        if (!record.own) {
            record.own.emplace(config);
        }
        change();
        record.adapted.emplace(config);
    }
    /// Gives the children the configurations again that the last measuring has adapted.
    void ReapplyAdaptedConfigs();
    void GiveBackOwnConfigs();
    static void GiveBackOwnConfig(Record& record);
    /// What a value that reads `now` goes back to: the application may have set it meanwhile.
    template <typename T>
    static T Restored(const T& own, const T& adapted, const T& now) {
        return now == adapted ? own : now;
    }

    /// Returns whether the child got other paddings.
    bool ShowScaledPadding(UIComponent& child);
    void ShowScaledPaddings(const LayoutPass& pass);
    void GiveBackOwnPadding(UIComponent& child);
    /// Shows the child again if a measuring has hidden it.
    void TakeOutOfHiding(UIComponent& child);

    // The steps. Each does nothing while its option is off, and may end the pass. -----------------

    void CalcSpaceAfterMeasure(const Pass& pass);

    void UpdateStretchStatus(const Pass& pass);
    void RequestStretchedLayout(const RectT<int>& rect);

    void UpdateWeightStatus(const Pass& pass);

    void UpdateScaleStatus(const Pass& pass);
    void ScaleAlone(const Vector2<int>& room, UIComponent& child);
    void ScaleAll(const Pass& pass, const Vector2<int>& room);
    /// Nothing for one of another kind.
    static std::optional<ScaleChildSpec> GetNaturalSpec(UIComponent& child);
    void Scale(UIComponent& child, const ScaleChildSpec& spec, float ratio);

    void UpdateLayoutHideStatus(const Pass& pass);
    bool IsLayoutNeedHideProcess(LayoutAxis axis) const;
    bool IsAllChildSameHidePriority() const;
    /// With its margins, unless it has no length.
    static int64_t GetLengthToHide(LayoutAxis axis, const UIComponent& child);
    /// The children to hide until the rest fits.
    Children FindLowerPriorityChildren(const Pass& pass);

    void UpdateExtendStatus(const Pass& pass);
    /// Nothing when they differ.
    std::optional<int> GetCommonChildLength(const Pass& pass);
    void UpdateExtendAutoMargin(const Pass& pass, int64_t available, int childLength);
    void SetExtendChildMargin(const Pass& pass, int64_t fitCount, double margin);

    void UpdateEqualizeMargin(const Pass& pass);
    /// Where gaps of this length stand around one of `count` children.
    AxisSides GetEqualizeGaps(int gap, size_t count, bool last) const;

    void FoldMeasure(const Pass& pass);
    void FoldLayout(const LayoutPass& pass, const RectT<int>& rect);
    void AdjustHeightIfNecessary(uint32_t widthSpec);

    /// Is bound to the container without being its manager.
    Inner inner_;
    std::optional<UITreskFoldManager> foldManager_;
    std::unordered_map<const UIComponent*, Record> records_;
    bool adapting_ = false;
    bool stretched_ = false;  // the configured size has changed since the last layout
    std::optional<RectT<int>> stretchedFrom_;
};

}  // namespace KIVO::QOR
