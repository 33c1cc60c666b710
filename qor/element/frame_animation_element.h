#pragma once

#include <memory>
#include <vector>

#include "qor/element/element_container.h"

namespace KIVO::QOR {

/// Shows its children, the frames, one after the other. Each frame has a duration of its own.
///
/// Start calls SetFrame for the first frame. SetFrame shows the frame, with the fades of
/// ElementContainer, and starts a timer with the duration of the frame. When the timer ends,
/// NextFrame calls SetFrame for the next frame.
///
/// SetVisible(false) pauses each animation. A repeating one also pauses while CanBeSeen returns
/// false. One that ends by itself does not, because a caller may wait for its end.
class FrameAnimationElement : public ElementContainer {
    QOR_TYPE(FrameAnimationElement, ElementContainer)

public:
    static constexpr int MAX_PRE_DECODE_FRAMES = 30;

    class FrameAnimationSharedProps : public ElementContainerSharedProps {
    public:
        /// A null frame is ignored.
        void AddFrame(Element* frame, int durationMs);
        /// Returns 0 for an index beyond the frames.
        int GetDuration(size_t index) const;

        /// Set if the animation stops at its last frame. Otherwise it repeats.
        bool oneShot = false;

    protected:
        void CopyFrom(const ElementContainerSharedProps& from) override;
        void OnChildErased(size_t index) override;

    private:
        std::vector<int> frameDurations_;
    };

    FrameAnimationElement();

    // Frames. -------------------------------------------------------------------------------------

    /// Adds a frame and, unless IsRunning, shows the first one. The animation halts at a frame with
    /// a duration of 0 or less.
    void AddFrame(Element* frame, int durationMs);
    size_t GetNumberOfFrames() const;
    Element* GetFrame(size_t index) const { return GetChild(index); }
    int GetDuration(size_t index) const;
    void SetOneShot(bool oneShot);
    bool IsOneShot() const;

    // Playing. ------------------------------------------------------------------------------------

    /// Plays from the first frame. Does not begin again while IsRunning.
    void Start();
    /// Stops the animation. The current frame stays visible.
    void Stop();
    /// Returns true from the start until Stop is called or the animation is hidden. So it also
    /// returns true while a one-shot animation shows its last frame, and while CanBeSeen returns
    /// false.
    bool IsRunning() const { return running_; }
    /// Shows a frame, and goes on from there if `run` is set. Ignores an index beyond the frames.
    void SetFrame(size_t index, bool run);
    /// Pauses a hidden animation. When it is shown again, it goes on if it was running before. With
    /// `restart`, it first goes back to the first frame.
    bool SetVisible(bool visible, bool restart) override;
    /// Updates the state of all frames. The animation applies no tint of its own.
    void UpdateState(UIComponentState state) override;

    // Saving memory. ------------------------------------------------------------------------------

    // These settings work for frames that are encoded pictures. If both are set, a repeating
    // animation frees the pixels of each frame that it leaves, and decodes the coming frames.

    void SetDisposeMode(bool dispose) { disposeMode_ = dispose; }
    bool GetDisposeMode() const { return disposeMode_; }
    /// Sets how many frames are decoded ahead. Returns false, and changes nothing, for a count
    /// outside 1..MAX_PRE_DECODE_FRAMES.
    bool SetPreDecodeFrames(int count);
    /// Returns -1 as long as no count is set.
    int GetPreDecodeFrames() const { return preDecodeFrames_; }

protected:
    std::unique_ptr<ElementContainerSharedProps> CreateSharedProps() const override;
    void OnChildErased(size_t index) override;

    /// Called when the duration of the current frame is over. Shows the next frame.
    virtual void NextFrame();
    /// Returns whether the animation will end without a call of Stop.
    virtual bool EndsByItself() const { return IsOneShot(); }
    /// Returns the index of the next frame, or the number of frames if the last one is current.
    size_t GetFollowingIndex() const;
    /// Frees the pixels of the current frame, and decodes the frames after `next`. Does nothing for
    /// a one-shot animation, or unless both settings for saving memory are set.
    void PrepareFrames(size_t next);

    bool wantRunning_ = false;  // set while the animation is to go on, also while it is hidden

private:
    FrameAnimationSharedProps* GetFrameProps() const {
        return static_cast<FrameAnimationSharedProps*>(GetSharedProps());
    }
    void OnFrameTimer();

    size_t frameIndex_ = 0;  // of the current frame; 0 after Stop, so that SetVisible begins there
    bool disposeMode_ = false;
    int preDecodeFrames_ = -1;
    bool running_ = false;  // see IsRunning
    VsyncTimer frameTimer_;
};

}  // namespace KIVO::QOR
