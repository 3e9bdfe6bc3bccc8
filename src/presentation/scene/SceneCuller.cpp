/*
 * Decides which decoration of a map is present, by comparing fixed boxes with a cube around the
 * camera. Added objects gather in one list until Start sorts them by size and moves them to the
 * culled list, or straight to the creation queue if they are never culled. UpdateCull then notes
 * only changes of range and moves objects between two queues, which Tick works off a little at a
 * time. Table rows create and delete a scene object, while map geometry just changes its layer.
 */
#include "presentation/scene/SceneCuller.h"

#include "common/nodes/NodeTools.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/StageManager.h"
#include "render/camera/GameCamera.h"

using base::Vec3;

namespace Engine::Scene {

namespace {
/// Whether a period begins with this tick.
bool Advance(float& count, float delta, float period) {
    // A count of zero marks a beginning, so the very first call returns true. With a period of
    // 0.05 and ticks of 0.02 the count goes 0.02, 0.04, 0, and the fourth call is true again; the
    // surplus is dropped.
    const bool begins = count == 0;
    count = count + delta >= period ? 0 : count + delta;
    return begins;
}
} // namespace

Vec3 ReadVector(const ClientLogic::RowPtr& row, const std::string& name) {
    return {row->GetFloat(name + "X", 0), row->GetFloat(name + "Y", 0), row->GetFloat(name + "Z", 0)};
}

SceneCullObject::SceneCullObject(CsScene& scene, SCENE_OBJ_TYPE type, const ClientLogic::RowPtr& row)
    : m_Scene(scene), m_ObjType(type), m_SceneRow(row),
      m_Bound(engine::Bounds::Between(ReadVector(row, "BoundMin"), ReadVector(row, "BoundMax"))) {}

void SceneCullObject::Enter() {
    if (m_Invalid || object_) return;
    object_ = m_Scene.CreatLocalSceneObj(*this);
    m_Invalid = !object_;
}

void SceneCullObject::Exit() { m_Scene.DeleteSceneObj(object_.Get()); }

void StaticObj::OnAdded() {
    // A box of zeros means that none was given. Culling by it would tie the object to the origin
    // of the map.
    if (m_BoundMin == Vec3::Zero && m_BoundMax == Vec3::Zero) m_CullType = CULL_TYPE::NO_CULL;
    const CsScene* scene = Client::StageManager::Instance().GetScene();
    if (scene && scene->GetCuller()) scene->GetCuller()->AddCullObj(*this);
}

void StaticObj::OnFirstFrame() {
    // Map geometry starts out visible, so whatever the culler hasn't brought in by now is hidden
    // here.
    if (m_CullType != CULL_TYPE::NO_CULL && GetCullState() != CULL_STATE::CREATED) Exit();
}

void StaticObj::Enter() {
    // The saved layer is valid only after an Exit; the test keeps its initial 0 from being applied
    // to a node that was never hidden.
    if (m_CullType != CULL_TYPE::NO_CULL && GetNode()->Layer() == HiddenLayer)
        Utility::NodeTools::SetLayerChildren(GetNode(), m_layer);
}

void StaticObj::Exit() {
    // A second Exit would save the hidden layer as the one to return to, and Enter could never
    // show the node again.
    if (GetNode()->Layer() == HiddenLayer) return;
    m_layer = GetNode()->Layer();
    Utility::NodeTools::SetLayerChildren(GetNode(), HiddenLayer);
}

void SceneCuller::SetCullQuality(float quality) {
    // The range is static and outlives a culler, so a reset must restore it. A range below the
    // maximum shows that the reset has been registered already.
    if (m_CullRange == RANGE_MAX)
        base::Statics::OnReset(base::ResetStage::Presentation, [] { m_CullRange = RANGE_MAX; });
    // Quality 0.5 gives an edge of 75, which reaches 37.5 units from the camera to each side.
    m_CullRange = base::Lerp(RANGE_MIN, RANGE_MAX, quality);
}

void SceneCuller::SetCullCamera(Camera::GameCamera* camera) { m_CullCamera = camera; }

void SceneCuller::AddSceneTableObj() {
    AddSubstitute("Static", SCENE_OBJ_STATIC);
    AddSubstitute("Sound", SCENE_OBJ_SOUND);
}

void SceneCuller::AddSubstitute(const std::string& tableName, SCENE_OBJ_TYPE objType) {
    // The rows live in a deque because the culler keeps references to them, and appending to a
    // deque doesn't move its elements.
    if (const ClientLogic::TablePtr table = m_Scene.GetSceneTable(tableName))
        for (const ClientLogic::RowPtr& row : table->AllData()) AddCullObj(rows_.emplace_back(m_Scene, objType, row));
}

void SceneCuller::Start() {
    isStarted_ = true;
    // Dead objects go first, as the sort and the loop below dereference each entry.
    std::erase(m_AllSubstitute, nullptr);
    std::ranges::stable_sort(m_AllSubstitute, std::greater(), [](const auto& object) { return object->GetRadius(); });
    // Taking the list leaves it empty for later additions, which Tick recognises by its being
    // filled again.
    for (const auto& object : std::exchange(m_AllSubstitute, {})) {
        if (object->GetCullType() == CULL_TYPE::NO_CULL)
            m_WaitCreatList.push_back(object);
        else
            m_Substitute.push_back({object->GetBounds(), object->IsInRange(), object});
    }
}

void SceneCuller::Tick(float delta) {
    if (!m_CullCamera) return;
    if (isStarted_ && !m_AllSubstitute.empty()) Start(); // a part of the map that has been switched on since
    // Advance stands first so that the timer runs even while nothing waits. At most one object is
    // created per period, and an entry that has died still uses up its turn.
    if (Advance(m_CreatTimeCount, delta, CREAT_FREQUENCY) && !m_WaitCreatList.empty()) {
        ICullObject* next = m_WaitCreatList.front().Get();
        m_WaitCreatList.erase(m_WaitCreatList.begin());
        if (next) next->SetCullState(CULL_STATE::CREATED);
        if (next) next->Enter();
    }
    if (!m_WaitDeleteList.empty()) {
        // Deletion has no timer: one object goes each tick, the latest queued first.
        ICullObject* last = m_WaitDeleteList.back().Get();
        m_WaitDeleteList.pop_back();
        if (last) last->SetCullState(CULL_STATE::IDLE);
        if (last) last->Exit();
    }
    // The check comes last, so what it queues is handled from the next tick on.
    if (Advance(m_CullTimeCount, delta, CULL_FREQUENCY)) UpdateCull(m_CullCamera->GetRigPosition());
}

void SceneCuller::UpdateCull(Vec3 center) {
    const auto cube = engine::Bounds::WithSize(center, Vec3::One * m_CullRange);
    for (Culled& culled : m_Substitute) {
        if (culled.bounds.Intersects(cube) == culled.inRange) continue;
        culled.inRange = !culled.inRange;
        if (culled.object) OnRangeChange(*culled.object, culled.inRange);
    }
}

void SceneCuller::OnRangeChange(ICullObject& object, bool inRange) {
    object.SetInRange(inRange);
    // The state alone tells the direction, since calls for an object alternate between reaching
    // and leaving. One that leaves while in WAIT_CREAT is just taken off the queue and never made;
    // one that returns while in WAIT_DELETE stays.
    switch (object.GetCullState()) {
    case CULL_STATE::IDLE:
        m_WaitCreatList.emplace_back(&object);
        return object.SetCullState(CULL_STATE::WAIT_CREAT);
    case CULL_STATE::WAIT_CREAT:
        std::erase(m_WaitCreatList, &object);
        return object.SetCullState(CULL_STATE::IDLE);
    case CULL_STATE::CREATED:
        m_WaitDeleteList.emplace_back(&object);
        return object.SetCullState(CULL_STATE::WAIT_DELETE);
    case CULL_STATE::WAIT_DELETE:
        std::erase(m_WaitDeleteList, &object);
        return object.SetCullState(CULL_STATE::CREATED);
    }
}

void SceneCuller::ForgetRows() {
    // Destroying the rows turns the references to them null, which the next line relies on. Null
    // entries in the other lists are passed over by Tick or removed by Start.
    rows_.clear();
    std::erase_if(m_Substitute, [](const Culled& culled) { return !culled.object; });
}

void SceneCuller::Release() {
    isStarted_ = false;
    m_Substitute.clear();
    m_AllSubstitute.clear();
    m_WaitCreatList.clear();
    m_WaitDeleteList.clear();
    rows_.clear();
}

} // namespace Engine::Scene
