#pragma once

#include <memory>
#include <vector>

namespace KIVO::QOR {

class GestureRecognizer;

/// The recognizers of one component, in the order in which they were added.
class GestureDetector {
public:
    using Recognizers = std::vector<std::shared_ptr<GestureRecognizer>>;

    GestureDetector() = default;
    virtual ~GestureDetector() = default;
    GestureDetector(const GestureDetector&) = delete;
    GestureDetector& operator=(const GestureDetector&) = delete;

    /// A recognizer that is there already moves to the end, with a line in the log.
    void AddGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Its listener hears the end of a gesture that is under way, and is then emptied.
    void RemoveGestureRecognizer(std::shared_ptr<GestureRecognizer> recognizer);
    /// Removes all. For the component's destructor: its listeners hear nothing more.
    void Dispose();
    /// The two ends of a GestureRecognizer's gesture, for all of them.
    void MuteGestures();
    void CancelGestures();

    const Recognizers& GetRecognizers() const { return recognizers_; }

private:
    Recognizers recognizers_;
};

}  // namespace KIVO::QOR
