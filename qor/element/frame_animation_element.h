#pragma once

#include <memory>
#include <vector>

#include "qor/element/element_container.h"

namespace KIVO::QOR {

/// A flip book: selects its children one after the other, each for its own time, so that the
/// container's fades run between them. An endless one rests while no layer shows it.
class FrameAnimationElement : public ElementContainer {
    QOR_TYPE(FrameAnimationElement, ElementContainer)

public:
    static constexpr int MAX_PRE_DECODE_FRAMES = 30;

    class FrameAnimationSharedProps : public ElementContainerSharedProps {
    public:
        /// A null frame is ignored.
        void AddFrame(Element* frame, int durationMs);
        /// 0 beyond the list.
        int GetDuration(size_t index) const;

        /// Whether the animation stays on its last frame.
        bool oneShot = false;

    protected:
        void CopyFrom(const ElementContainerSharedProps& from) override;
        void OnChildErased(size_t index) override;

    private:
        std::vector<int> frameDurations_;
    };

    FrameAnimationElement();

    // Frames. -------------------------------------------------------------------------------------

    /// Shows the first frame, unless the animation runs. It halts on a frame without a duration.
    void AddFrame(Element* frame, int durationMs);
    size_t GetNumberOfFrames() const;
    Element* GetFrame(size_t index) const { return GetChild(index); }
    int GetDuration(size_t index) const;
    void SetOneShot(bool oneShot);
    bool IsOneShot() const;

    // Playing. ------------------------------------------------------------------------------------

    /// From the first frame. Does nothing while IsRunning.
    void Start();
    /// The frame stays on show.
    void Stop();
    /// True until Stop or hiding, also on the last frame of a one-shot animation.
    bool IsRunning() const { return running_; }
    /// Shows a frame, and goes on from it when `run` is set. Ignores an index beyond the frames.
    void SetFrame(size_t index, bool run);
    /// Hiding pauses; showing resumes an animation that was started.
    bool SetVisible(bool visible, bool restart) override;
    /// Goes to all frames. The animation applies no tint of its own.
    void UpdateState(UIComponentState state) override;

    // With both of these set, a repeating animation lets go of the pixels of each frame that it
    // leaves, and decodes the frames that lie ahead. That is for frames kept as encoded bytes.

    void SetDisposeMode(bool dispose) { disposeMode_ = dispose; }
    bool GetDisposeMode() const { return disposeMode_; }
    /// False for a count outside 1..MAX_PRE_DECODE_FRAMES.
    bool SetPreDecodeFrames(int count);
    /// -1 at first.
    int GetPreDecodeFrames() const { return preDecodeFrames_; }

protected:
    std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const override;
    void OnChildErased(size_t index) override;

    /// The time of the frame on show is over.
    virtual void NextFrame();
    /// Whether the animation comes to an end. It then also runs while it is out of view, since
    /// somebody may wait for that end.
    virtual bool EndsByItself() const { return IsOneShot(); }
    /// The index after that of the frame on show, without wrapping.
    size_t GetFollowingIndex() const;
    /// Disposes of the frame on show, and decodes those after `next`.
    void PrepareFrames(size_t next);

    bool wantRunning_ = false;  // also while hidden

private:
    FrameAnimationSharedProps* GetFrameProps() const {
        return static_cast<FrameAnimationSharedProps*>(GetSharedProps());
    }
    void OnFrameTimer();

    size_t frameIndex_ = 0;
    bool disposeMode_ = false;
    int preDecodeFrames_ = -1;
    bool running_ = false;
    VsyncTimer frameTimer_;
};

}  // namespace KIVO::QOR
