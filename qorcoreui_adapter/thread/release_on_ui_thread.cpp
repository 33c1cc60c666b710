/*
 * Hands tasks to the director's UI thread, or calls them in place while no director exists. Asking
 * only for an existing instance keeps the calling thread from becoming the UI thread.
 */
#include "qorcoreui_adapter/thread/release_on_ui_thread.h"

#include "qorcoreui_adapter/thread/qor_ui_director.h"

namespace KIVO::QOR {

void RunOnUiThread(std::function<void()> task) {
    QORUIDirector* director = QORUIDirector::GetExistingInstance();
    if (director != nullptr && !director->IsUIThread()) {
        director->PostUIThread(std::move(task));
        return;
    }
    task();
}

void RunLaterOnUiThread(std::function<void()> task) {
    if (QORUIDirector* director = QORUIDirector::GetExistingInstance()) {
        director->PostUIThread(std::move(task));
        return;
    }
    task();
}

}  // namespace KIVO::QOR
