/*
 * Describes an object of a scene by its type, its ids, two config rows and a node that carries its
 * place. Position, name, tag and layer live in the node and are not stored here, so they are lost
 * with it. Ids, rows and the hide count are plain members and stay readable without the node.
 * Derived classes add behaviour by overriding Tick.
 */
#pragma once

#include "base/Enums.h"
#include "base/Math.h"
#include "base/Tracked.h"
#include "engine/core/Node.h"
#include "logic/config/ConfigTable.h"

#include <cstdint>

namespace Engine::Scene {

class CsScene;

// One list of names and numbers, from which the enum below is made. The numbers run from 0 to 7
// without a gap, so a type can serve as an array index; a new one continues the row.
#define SCENE_OBJ_TYPES(X)                                                                                             \
    X(SCENE_OBJ_AVATAR, 0)                                                                                             \
    X(SCENE_OBJ_LOGIC_OBJ, 1)                                                                                          \
    X(SCENE_OBJ_TIME_OBJ, 2)                                                                                           \
    X(SCENE_OBJ_OBSTACLE, 3)                                                                                           \
    X(SCENE_OBJ_MAGIC, 4)                                                                                              \
    X(SCENE_OBJ_TRIGGER, 5)                                                                                            \
    X(SCENE_OBJ_STATIC, 6)                                                                                             \
    X(SCENE_OBJ_SOUND, 7)
BASE_PLAIN_ENUM(SCENE_OBJ_TYPE, int, SCENE_OBJ_TYPES)

} // namespace Engine::Scene

namespace Engine::Scene::CsObject {

/// Something that stands in a scene, at a node of its own. The scene owns it.
class CsObj : public base::Tracked {
public:
    CsObj(SCENE_OBJ_TYPE type, std::uint32_t uniqueID, const char* name);
    virtual ~CsObj();
    // The destructor destroys the node, so a copy would leave two objects answering for the same
    // one.
    CsObj(const CsObj&) = delete;
    CsObj& operator=(const CsObj&) = delete;

    SCENE_OBJ_TYPE GetObjType() const { return type_; }
    std::uint32_t GetUniqueID() const { return m_UniqueID; }
    // Changes this field alone; a container that has filed the object under the old id is not
    // told.
    void SetUniqueID(std::uint32_t id) { m_UniqueID = id; }
    std::uint32_t GetTopMasterID() const { return m_TopMasterID; }
    void SetTopMasterID(std::uint32_t id) { m_TopMasterID = id; }
    void SetMasterID(std::uint32_t id) { m_MasterID = id; }
    std::uint32_t GetMasterID() const { return m_MasterID; }

    // Null once the node is gone, so callers have to test it.
    engine::Node* GetTrans() const { return m_Trans.Get(); }
    base::Vec3 GetPosition() const;
    void SetPosition(base::Vec3 pos);
    /// At its present height.
    void SetPosition(float x, float z);
    base::Vec3 GetEulerAngles() const;
    void SetEulerAngles(base::Vec3 degrees);
    // The local setters count from the parent given by SetTransParent, SetPosition and
    // SetEulerAngles from the world.
    void SetLocalPosition(base::Vec3 pos);
    void SetLocalEulerAngles(base::Vec3 degrees);
    void SetTransParent(engine::Node* parent);

    void SetName(const std::string& name);
    void SetTag(const std::string& tag);
    void SetLayer(int layer);
    // Shares the node's one layer with SetLayer, so the later call of either wins.
    void SetRenderLayer(int layer) { SetLayer(layer); }
    void SetRenderSortingOrder(int order) { m_SortingOrder = order; }
    void SetResKeepTime(float seconds) { m_ResKeepTime = seconds; }
    // Hiding is counted: after two calls with false the count is 2, one call with true leaves 1
    // and the object is still hidden, and the second brings it back at 0. Each caller that hides
    // has to show again once.
    void ActiveRender(bool active) { m_Hidden += active ? -1 : 1; }
    bool IsRenderEnable() const { return m_Hidden <= 0; }

    /// The rows of its template and of its place in the scene.
    const ClientLogic::RowPtr& GetLocalTemplate() const { return m_LocalRow; }
    // Both row getters return a reference to the member, so a later load changes what its holder
    // sees. Copy the pointer to keep the old row.
    const ClientLogic::RowPtr& GetSceneRow() const { return m_SceneRow; }
    void LoadRow(ClientLogic::RowPtr row) { m_LocalRow = std::move(row); }
    void LoadSceneRow(ClientLogic::RowPtr row) { m_SceneRow = std::move(row); }

    virtual void Tick(float /*delta*/) {}

private:
    SCENE_OBJ_TYPE type_;
    std::uint32_t m_UniqueID;
    // Both hold the largest 32-bit number until a setter replaces it.
    std::uint32_t m_MasterID = 0xFFFFFFFF, m_TopMasterID = 0xFFFFFFFF;
    base::Ref<engine::Node> m_Trans;
    ClientLogic::RowPtr m_LocalRow, m_SceneRow;
    float m_ResKeepTime = -1;
    int m_SortingOrder = 0;
    int m_Hidden = 0; // how many want it so
};

} // namespace Engine::Scene::CsObject
