#include "game/app/coroutiner.h"

namespace app {

struct Running {
    std::shared_ptr<Task> task;
    bool canStopWhenClearScene;
};
static std::vector<Running>& All() {
    static std::vector<Running> all;
    std::erase_if(all, [](auto& r) { return !r.task->Running(); });
    return all;
}

std::shared_ptr<Task> VORNCoroutiner::StartCoroutine(Routine routine, bool canStopWhenClearScene) {
    auto task = tasks.Start(std::move(routine));
    if (task->Running()) All().push_back({task, canStopWhenClearScene});
    return task;
}
void VORNCoroutiner::StopAllCoroutine() {
    for (auto& r : std::vector(All()))
        if (r.canStopWhenClearScene) r.task->Stop();
}
void VORNCoroutiner::PauseAllCoroutine() {
    for (auto& r : All()) r.task->Hold(true);
}
void VORNCoroutiner::ResumeAllCoroutine() {
    for (auto& r : All()) r.task->Hold(false);
}

}
