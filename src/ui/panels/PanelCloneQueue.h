#pragma once

#include "base/Tracked.h"
#include "common/objects/IDGenerator.h"

#include <vector>

namespace engine {
class Node;
}

class IPanelCloneRequester {
public:
    virtual ~IPanelCloneRequester() = default;
    virtual base::Life Life() const = 0;
    /// The node is null when the template has gone meanwhile.
    virtual void OnPanelCreated(int cloneRequestID, engine::Node* node) = 0;
};

/// Makes the copies of all kinds of panel, a few in each frame and the oldest wish first, so that a hail of numbers or
/// a long list doesn't stall the game.
class PanelCloneQueue {
public:
    /// 0, and nothing waits, without a template or a requester.
    int StartCloneRequest(engine::Node* res, base::Ref<IPanelCloneRequester> requester, engine::Node* parent);
    /// Clears the id.
    void StopCloneRequest(int& id);
    void UpdateCloneRequest();

    // The budget of a frame is the product of these, rounded up, and one at least.
    void SetUICloneNum(int num) { m_OnceCloneNum = num; }
    void SetDynamicUICloneRate(float rate) { m_OnceCloneRate = rate; }

private:
    struct PanleCloneRequest {
        int ID;
        base::Ref<IPanelCloneRequester> Requester;
        base::Ref<engine::Node> GO, Parent;
    };

    std::vector<PanleCloneRequest> m_CloneRequestList; // oldest first
    Common::IDGenerator m_CloneReqIDCreator;
    int m_OnceCloneNum = 1;
    float m_OnceCloneRate = 1;
};
