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

/// Measures and places the children of a tresk layout. UITreskLayout describes its modes, such as
/// folding, which breaks a row into several lines.
///
/// A directional manager inside does the plain work for a row or a column. This class changes the
/// configurations of the children before that, as the mode demands.
///
/// OnMeasure
/// 1. takes back what the last measuring has changed, and switches off all modes but the strongest;
/// 2. lets the directional manager measure the natural sizes, if the mode folds or scales;
/// 3. calls the steps of the modes in ApplyModes, which adapt the configurations;
/// 4. lets the directional manager measure the children again, and restores the configurations.
///
/// OnLayout adapts the configurations in the same way once more, lets the directional manager place
/// the children, and restores them again. Folded children are placed by FoldLayout instead.
///
/// So outside of a pass, a configuration always says what the child asks for. Only scaled paddings
/// stay until the next measuring, and hidden children until the mode ends, because they show on the
/// screen.
class UITreskDirectionalLayoutManager : public UITreskLayoutManager {
    QOR_TYPE(UITreskDirectionalLayoutManager, UITreskLayoutManager)

public:
    ~UITreskDirectionalLayoutManager() override;

    void SetComponentContainer(UIComponentContainer* container) override;
    void SetOrientation(unsigned orientation) override;
    void SetAlignment(uint64_t gravity) override;
    /// If this ends the hiding mode, also shows the children that the layout has hidden. From then
    /// on, the application can hide children itself.
    void SetOption(Option option, bool enabled) override;
    /// Returns whether a pass is changing a child or the container. That needs no further layout,
    /// so the container ignores the requests that it causes. Otherwise the layouts above would
    /// discard the sizes that they have measured, and the time would double with each level.
    bool IgnoresLayoutRequests() const { return ignoresLayoutRequests_; }

    /// To be called when a child has left the container. Restores its configuration, its paddings
    /// and its visibility.
    void ForgetChild(UIComponent& child);

    void OnMeasure(uint32_t widthSpec, uint32_t heightSpec) override;
    void OnLayout(const RectT<int>& rect) override;
    using UITreskLayoutManager::OnLayout;

private:
    using Config = UITreskLayoutConfig;
    using Children = std::vector<UIComponent*>;

    /// The values that hold during one measuring.
    struct Pass : LayoutPass {
        LayoutAxis axis;
        Vector2<uint32_t> specs;  // specs of the container, within the limits of its size
        Vector2<int> available;   // space for the children; ENDLESS without a limit

        int GetLength() const { return axis.Of(available); }
    };

    /// The size of a child before it is scaled, with its margins and paddings. In these, left and
    /// right stand for start and end.
    struct NaturalSize {
        int id = 0;
        int width = 0;
        int height = 0;
        Sides margins;
        Sides padding;

        /// Returns the size with the margins.
        ScaleChildInfo GetBox() const;
        void Dump() const;
    };

    /// The values of a configuration that the modes change.
    struct ConfigValues {
        explicit ConfigValues(const Config& config);
        void WriteTo(Config& config) const;

        Vector2<int> size;
        float weight;
        RelativeSides margins;
    };

    /// The paddings of a scaled child. Left and right stand for start and end.
    struct ScaledPadding {
        Sides own;
        Sides scaled;
        bool isApplied = false;  // set while the child has the scaled paddings
    };

    /// Measures and places the children with the configurations that they have at the moment.
    class DirectionalManager : public UIDirectionalLayoutManager {
    public:
        /// Sets whether a child is measured with the whole length of the layout if its siblings
        /// leave too little.
        void SetMayOverflow(bool mayOverflow) { mayOverflow_ = mayOverflow; }
        void MeasureChildBeforeLayout(UIComponent* child, uint32_t widthSpec, int widthUsed,
                                      uint32_t heightSpec, int heightUsed) override;

    private:
        bool mayOverflow_ = false;
    };

    /// What the last measuring has changed in a child.
    struct Record {
        SharedDataPointer<UIComponent> child;
        // The application's values. Set while the configuration contains the adapted ones instead.
        std::optional<ConfigValues> own;
        // The values that the mode has set. Always set while `own` is.
        std::optional<ConfigValues> adapted;
        std::optional<ScaledPadding> padding;
        bool isHidden = false;  // set while the layout hides the child
    };

    // The children. -------------------------------------------------------------------------------

    /// Returns the value of Pass::available for these specs.
    Vector2<int> GetAvailableSizes(const Vector2<uint32_t>& specs) const;
    /// Returns the configuration of the child. If it is not a UITreskLayoutConfig, returns null and
    /// logs `error` if that is given. The configuration is valid until a function of the child is
    /// called: callbacks of the child may replace the configuration.
    static Config* FindConfig(const UIComponent& child, const char* error = nullptr);
    /// Returns the measured or the minimum length of the child, whichever is greater.
    static int GetNeededLength(LayoutAxis axis, const UIComponent& child);
    /// Runs a change of the container or of a child that shall not request a layout.
    template <typename Change>
    void RunWithoutLayoutRequests(const Change& change) {
        const bool wasIgnoring = std::exchange(ignoresLayoutRequests_, true);
        change();
        ignoresLayoutRequests_ = wasIgnoring;
    }

    enum class Among { ALL, SHOWN };
    /// Returns the children with a UITreskLayoutConfig. Logs `error`, if it is given, for each
    /// other child.
    Children GetChildren(Among among, const char* error = nullptr) const;
    /// Calls `visit` with each of the children and its configuration. Leaves out those that have
    /// left the container or got another type of configuration. Returns false if the pass has
    /// ended, because the container has got another layout manager meanwhile.
    template <typename Visitor>
    bool ForEach(const LayoutPass& pass, const Children& children, const Visitor& visit,
                 const char* error = nullptr) {
        for (UIComponent* child : children) {
            if (!pass || child->GetParent() != container_) {
                continue;
            }
            if (Config* config = FindConfig(*child, error)) {
                visit(*child, *config);
            }
        }
        return static_cast<bool>(pass);
    }

    Record& GetOrCreateRecord(UIComponent& child);
    void ForgetFormerChildren();

    /// Runs a change of the configuration, and records the values before and after it. The change
    /// lasts until the end of the pass.
    template <typename Change>
    void AdaptConfig(UIComponent& child, Config& config, const Change& change) {
        Record& record = GetOrCreateRecord(child);
        if (!record.own) {
            record.own.emplace(config);
        }
        change();
        record.adapted.emplace(config);
    }
    /// Adapts the configurations again as the last measuring has done.
    void ReapplyAdaptedConfigs();
    void RestoreOwnConfigs();
    static void RestoreOwnConfig(Record& record);
    /// Returns the value to which `now` is set back: `own`, unless the application has changed the
    /// adapted value meanwhile.
    template <typename T>
    static T GetValueToRestore(const T& own, const T& adapted, const T& now) {
        return now == adapted ? own : now;
    }

    /// Gives the child its scaled paddings. Returns false if it has none, or has them already.
    bool ApplyScaledPadding(UIComponent& child);
    void ApplyScaledPaddings(const LayoutPass& pass);
    void RestoreOwnPadding(UIComponent& child);
    /// Shows the child again if the last measuring has hidden it, unless the application has made
    /// it invisible since.
    void UndoHiding(UIComponent& child);

    // The steps of a measuring. -------------------------------------------------------------------

    // Each step does nothing while its mode is off. It calls children, which may end the pass.

    /// Calls the steps of all modes.
    void ApplyModes(const Pass& pass);

    /// Makes the container MATCH_PARENT on each axis that stretches.
    void StretchContainer(const Pass& pass);
    /// Called with each layout. Requests another if the last measuring has stretched the container.
    void RequestStretchedLayout(const RectT<int>& rect);

    /// Divides the length among the children by their weight ratios.
    void ShareLength(const Pass& pass);

    /// Scales the children: each by itself if there are scale ratios, or all by the same factor.
    void UpdateScaleStatus(const Pass& pass);
    /// Scales a child that has both scale ratios.
    void ScaleAlone(const Vector2<int>& available, UIComponent& child);
    /// Scales all children by the same factor.
    void UpdateAllChildrenScaleStatus(const Pass& pass, const Vector2<int>& available);
    /// Returns nothing if the child has no UITreskLayoutConfig.
    static std::optional<NaturalSize> FindNaturalSize(UIComponent& child);
    /// Scales the child to `ratio` times its natural size.
    void ScaleChild(UIComponent& child, const NaturalSize& natural, float ratio);

    /// Hides the children that do not fit, and shows all others.
    void UpdateLayoutHideStatus(const Pass& pass);
    bool IsLayoutNeedHideProcess(LayoutAxis axis) const;
    bool IsAllChildSameHidePriority() const;
    /// Returns the length that the child takes in the layout: with its margins, but 0 if the child
    /// itself has no length.
    static int64_t GetOccupiedLength(LayoutAxis axis, const UIComponent& child);
    /// Measures the children, and returns those that have to be hidden so that the rest fits.
    Children FindChildrenToHide(const Pass& pass);
    /// Returns by how many pixels the measured children are longer than the layout.
    int64_t GetOverflow(const Pass& pass) const;
    /// Returns the children to hide so that `overflow` pixels become free: first those with the
    /// greatest priority, then those with the next one. Never returns all children, or those with
    /// the least possible priority.
    Children ChooseByHidePriority(LayoutAxis axis, int64_t overflow) const;

    /// Puts a margin between the children.
    void ExtendMargins(const Pass& pass);
    /// Returns the length that all children have, or nothing if their lengths differ.
    std::optional<int> GetCommonChildLength(const Pass& pass);
    /// Fills the available length with as many whole children as fit.
    void UpdateExtendAutoMargin(const Pass& pass, int64_t available, int childLength);
    /// Puts `margin` behind each child but the last. If no child fits into the layout, `fitCount`
    /// is 0, and the margin comes before each child: the first one begins where the layout ends.
    void SetExtendChildMargin(const Pass& pass, int64_t fitCount, double margin);

    /// Divides the free length into equal gaps.
    void EqualizeMargins(const Pass& pass);

    /// Distributes the children to lines.
    void FoldMeasure(const Pass& pass);
    /// Places the children in these lines.
    void FoldLayout(const LayoutPass& pass, const RectT<int>& rect);
    /// Makes a MATCH_CONTENT layout as high as its lines.
    void AdjustHeightIfNecessary(uint32_t widthSpec);

    /// Works on the same container, but is not the container's layout manager.
    DirectionalManager directional_;
    std::optional<UITreskFoldManager> foldManager_;
    std::unordered_map<const UIComponent*, Record> records_;
    bool ignoresLayoutRequests_ = false;
    bool stretched_ = false;  // the container was stretched since the last layout
    // The rectangle for which RequestStretchedLayout has last requested a layout.
    std::optional<RectT<int>> lastStretchRect_;
};

}  // namespace KIVO::QOR
