#pragma once

#include "common/framework/GameObjCreater.h"
#include "common/objects/IDGenerator.h"
#include "common/pools/GeneralPool.h"
#include "resources/bundles/AssetsLoadManager.h"

#include <algorithm>

namespace Com::Res {

/// Makes scene nodes from the templates of loaded resources. Each copy holds its template until it is destroyed here.
class SceneNodeManager final : public Common::Singleton<SceneNodeManager, base::ResetStage::Resources>,
                               public GameObjectSource {
public:
    SceneNodeManager() { GameObjectSource::Set(this); }
    ~SceneNodeManager() override { GameObjectSource::Set(nullptr); }

    engine::Node* Creat(int id) override;
    void Destroy(base::Ref<engine::Node>& go, float resTime) override;
    /// Gives back the templates of copies that were destroyed elsewhere.
    void ClearNoUse();

private:
    struct Copy {
        base::Ref<engine::Node> go;
        int useID;
    };
    std::unordered_map<int, Copy> m_GOMap; // by instance id
};

class ISceneNodeRequester {
public:
    virtual ~ISceneNodeRequester() = default;
    virtual base::Life Life() const = 0;
    /// Null when the template can't be had. The node goes back through SceneNodeManager::Destroy.
    virtual void OnGetSceneNode(engine::Node* node, int id) = 0;
};

/// Makes the scene nodes that are asked for a few in each frame, higher priorities first, and loads their templates.
class GORequestManager : public Common::Singleton<GORequestManager, base::ResetStage::Resources> {
public:
    /// The id of the request; 0 without resource or requester. The answer comes in a later tick, also to a requester
    /// that has gone back to its pool meanwhile, but not to one that was destroyed.
    int StartCreatSceneNode(int resID, int priority, ISceneNodeRequester* handle);
    /// Clears the id.
    void StopCreat(int& id);
    void SetOneFramCreatCount(int count) { m_OneFramCount = std::max(count, 1); }
    void Tick();

private:
    struct SceneNodeRequest final : base::Tracked, Common::IPoolObject, IResourceRequestEvent {
        enum class State { Waiting, Loading, Loaded, Finished };

        base::Life Life() const override { return Tracked::Life(); }
        /// True when the requester got its answer.
        bool Work();
        void StopLoad();
        void OnResourcePrepare(BaseAssetsLoader*, int, int, const base::Variant&) override { state = State::Loaded; }
        void Recycle() override { StopLoad(); }
        void Release() override { StopLoad(); }

        base::Delegate<void(engine::Node*, int)> m_Handle;
        int m_RequestID = 0, m_TemplateID = 0, m_Priority = 0;
        State state = State::Waiting;
        AssetsLoadManager::Loader m_Loader;
    };

    Common::GeneralPool<SceneNodeRequest> mRequestPool{50};
    std::vector<std::unique_ptr<SceneNodeRequest>> m_RequestList; // in the order of serving
    std::vector<SceneNodeRequest*> walked_;                       // requesters change the list during a tick
    Common::IDGenerator m_IDCreator;
    int m_OneFramCount = 1;
};

} // namespace Com::Res
