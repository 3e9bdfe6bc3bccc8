/*
 * Holds started work in one queue and runs it in the Deliver stage once its frame has come. Start
 * adds an entry; Deliver takes out the due ones, runs them and finishes each with its error, empty
 * on success.
 */
#include "engine/assets/Loading.h"

#include "base/Statics.h"
#include "engine/core/Frame.h"
#include "engine/core/Time.h"

namespace engine {

class LoadingQueue {
public:
    LoadingQueue() {
        Frame::Join(FrameStage::Deliver, [this] { Deliver(); });
    }

    void Deliver() {
        // Stable, so works that are due together run in the order of their start. They leave the
        // queue first, since a work may start another loading.
        const auto due = std::stable_partition(
            queue.begin(), queue.end(), [](const auto& loading) { return loading->frame_ > Time::FrameCount(); });
        const std::vector<std::shared_ptr<Loading>> ready(due, queue.end());
        queue.erase(due, queue.end());
        for (const auto& loading : ready) {
            std::string error;
            try {
                loading->result_ = std::exchange(loading->work_, nullptr)();
            } catch (const std::exception& caught) {
                error = caught.what();
            }
            loading->Finish(std::move(error));
        }
    }

    std::vector<std::shared_ptr<Loading>> queue;
};

std::shared_ptr<Loading> Loading::Start(int frames, std::function<Object*()> work) {
    static base::StaticSlot<LoadingQueue, base::ResetStage::Engine> slot;
    auto loading = std::make_shared<Loading>();
    loading->work_ = std::move(work);
    // At least one frame ahead: 0 frames asked in frame 7 gives 8.
    loading->frame_ = Time::FrameCount() + std::max(frames, 1);
    slot.Get().queue.push_back(loading);
    return loading;
}

} // namespace engine
