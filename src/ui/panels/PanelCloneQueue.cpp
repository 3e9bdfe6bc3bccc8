/*
 * Hands out an id for each wish, by which it can be withdrawn until UpdateCloneRequest takes it
 * off the list, makes the copy and answers the requester.
 */
#include "ui/panels/PanelCloneQueue.h"

#include "base/Numbers.h"
#include "engine/core/Instantiate.h"

#include <cmath>

int PanelCloneQueue::StartCloneRequest(engine::Node* res, base::Ref<IPanelCloneRequester> requester,
                                       engine::Node* parent) {
    if (!res || !requester) return 0;
    m_CloneRequestList.push_back({m_CloneReqIDCreator.GeneratIntID(), requester, res, parent});
    return m_CloneRequestList.back().ID;
}

void PanelCloneQueue::StopCloneRequest(int& id) {
    if (id == 0) return;
    std::erase_if(m_CloneRequestList, [id](const PanleCloneRequest& request) { return request.ID == id; });
    id = 0;
}

void PanelCloneQueue::UpdateCloneRequest() {
    // A rate of 0.5 and a number of 3 give 1.5, so 2 copies.
    int budget = std::max(1, base::ToInt32(std::ceil(m_OnceCloneRate * static_cast<float>(m_OnceCloneNum))));
    while (budget > 0 && !m_CloneRequestList.empty()) {
        const PanleCloneRequest request = m_CloneRequestList.front();
        // Taken off before the answer, since a requester may start or stop wishes from within it.
        m_CloneRequestList.erase(m_CloneRequestList.begin());
        // A wish whose requester has gone costs nothing of the budget.
        if (!request.Requester) continue;
        --budget;
        base::Guard("copy of a panel", [&] {
            engine::Node* copy = request.GO ? Instantiate(*request.GO, request.Parent.Get()) : nullptr;
            request.Requester->OnPanelCreated(request.ID, copy);
        });
    }
}
