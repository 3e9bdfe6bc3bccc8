// How a scene makes, files and deletes its objects.
#include "engine/core/Time.h"
#include "logic/config/LogicClientConfig.h"
#include "logic/support/EventBox.h"
#include "presentation/avatar/CsAvatar.h"
#include "presentation/objects/InterfaceCenter.h"
#include "presentation/scene/CsMagic.h"
#include "presentation/scene/CsObstacle.h"
#include "presentation/scene/CsScene.h"
#include "presentation/scene/CsTrigger.h"
#include "presentation/scene/SceneCuller.h"
#include "world/actions/ActionController.h"

using ClientLogic::RowPtr;

namespace Engine::Scene {

using namespace CsObject;

namespace {
// A null scene row gives a null template, so callers need to test only the result.
RowPtr TemplateOf(const RowPtr& scene_row, std::string_view table) {
    return scene_row ? ClientLogic::Config().GetRow(table, scene_row->GetInt("TemplateID", -1)) : nullptr;
}
} // namespace

// The scene owns the object from here on, keyed by its raw pointer, which is therefore read before
// the move. It gets its scene before Init, so that Init can use it; one that is already
// initialised isn't initialised again. It can't be found by id until RegisterObj files it.
CsObj* CsScene::Adopt(std::unique_ptr<CsObj> object) {
    CsObj* adopted = object.get();
    owned_.Add(adopted, {std::move(object)});
    adopted->InitScene(this);
    if (!adopted->Inited()) adopted->Init();
    return adopted;
}

// Model id and rows go in before UpdateAppearance, which works from them: a simple object loads
// its body by the model id, and a sound plays the id from its row. The caller must have adopted
// the object, as RegisterObj looks it up among the owned ones.
void CsScene::SetUpLocal(CsObj& object, const RowPtr& local_row, const RowPtr& scene_row, int model_id) {
    const std::uint32_t id = ClientLogic::ObjMgr::GetInstance().NewObjID();
    object.SetIsLocal(true);
    object.SetModelID(model_id);
    if (local_row) object.LoadRow(local_row);
    if (scene_row) object.LoadSceneRow(scene_row);
    object.UpdateAppearance(id);
    RegisterObj(id, object);
}

CsAvatar* CsScene::CreateAvatar(std::uint32_t unique_id, int model_id, engine::Node* parent, int actionMask,
                                int priority) {
    auto* avatar = CrearLogicObj<CsAvatar>();
    avatar->ActionPlayer().AddLocalMaskValue(actionMask);
    avatar->SetCreatPriority(priority);
    avatar->InitModelID(model_id);
    avatar->UpdateAppearance(unique_id);
    if (parent) avatar->SetTransParent(parent);
    RegisterObj(unique_id, *avatar);
    return avatar;
}

CsLocalAvatar* CsScene::CreateLocalAvatar(int model_id) { return CreatLocalLogicObject<CsLocalAvatar>(model_id); }

// Null when the table has no such row.
CsMagic* CsScene::CreatLocalMagic(int id) {
    const RowPtr row = ClientLogic::Config().GetRow("MagicObj", id);
    CsMagic* magic = row ? CreatSceneLogicObj<CsMagic>(row, nullptr, 0) : nullptr;
    if (magic) magic->SetStaticID(id);
    return magic;
}

CsTrigger* CsScene::CrearTrigger(const RowPtr& trigger_scene_row) {
    const RowPtr row = TemplateOf(trigger_scene_row, "AreaTrigger");
    return row ? CreatSceneLogicObj<CsTrigger>(row, trigger_scene_row, 0) : nullptr;
}

CsObstacle* CsScene::CreatObstacle(const RowPtr& obstacle_scene_row) {
    const RowPtr row = TemplateOf(obstacle_scene_row, "WallObj");
    if (!row) return nullptr;
    auto* obstacle = CreatSceneLogicObj<CsObstacle>(row, obstacle_scene_row, 0);
    obstacle->SetPosition(ReadVector(obstacle_scene_row, "Pos"));
    obstacle->SetEulerAngles(ReadVector(obstacle_scene_row, "Angle"));
    // TickDyingObstacles reaches only dying obstacles, so a new one gets this tick here, once it
    // has its place.
    obstacle->Tick(engine::Time::Delta());
    obstacle->PlayIdle();
    obstacle->ApplyWalkable(false);
    return obstacle;
}

// A null row needs no check here, because TemplateOf turns it into a null result.
CsObstacle* CsScene::CreatObstacle(int scene_id) {
    const auto table = GetSceneTable("Obstacle");
    return table ? CreatObstacle(table->GetRow(scene_id)) : nullptr;
}

// Statics have no template row: the template id itself serves as the model id, or -1 when the row
// has none.
CsStaticObj* CsScene::CreatStatic(const RowPtr& static_scene_row) {
    return CreatSceneLogicObj<CsStaticObj>(nullptr, static_scene_row, static_scene_row->GetInt("TemplateID", -1));
}

CsSceneSound* CsScene::CreatSound(const RowPtr& static_scene_row) {
    const RowPtr row = TemplateOf(static_scene_row, "SceneSoundObj");
    return row ? CreatSceneLogicObj<CsSceneSound>(row, static_scene_row, 0) : nullptr;
}

// Handles only sounds and statics and gives null for other types. The placement follows creation
// because a simple object keeps its position and angles in its body; for a sound, the scale also
// sets how far it is heard.
CsObj* CsScene::CreatLocalSceneObj(const SceneCullObject& substitute) {
    CsObj* object = nullptr;
    if (substitute.ObjType() == SCENE_OBJ_SOUND) object = CreatSound(substitute.SceneRow());
    if (substitute.ObjType() == SCENE_OBJ_STATIC) object = CreatStatic(substitute.SceneRow());
    if (!object) return nullptr;
    object->SetPosition(substitute.Pos());
    object->SetEulerAngles(substitute.Angle());
    object->SetStartScale(substitute.Scale());
    return object;
}

// The object must be owned already. It is filed before the interface center hears of it, so a
// lookup by id works by then.
void CsScene::RegisterObj(std::uint32_t unique_id, CsObj& obj) {
    if (engine::Node* holder = base::At(m_ObjParent, obj.GetObjType()).Get()) obj.SetOrignTransParent(holder);
    File(owned_.At(&obj), unique_id);
    InterfaceCenter::Instance().Register(&obj);
}

// filedAs keeps the id used here, so that Unfile finds the entries even if the object's own id has
// changed since. When an id is taken, the newer object gets the entry in m_AllObjList and the
// older one stays owned.
void CsScene::File(Owned& owned, std::uint32_t id) {
    owned.filedAs = id;
    m_AllObjList[id] = owned.object.get();
    base::At(m_ObjTypeList, owned.object->GetObjType()).Set(id, owned.object.get());
}

// Removes only entries that still point to this object. If A and then B were filed as 7, unfiling
// A finds B there and leaves it findable.
void CsScene::Unfile(const Owned& owned) {
    if (FindSceneObj(owned.filedAs) == owned.object.get()) m_AllObjList.erase(owned.filedAs);
    ObjList& ofType = base::At(m_ObjTypeList, owned.object->GetObjType());
    if (CsObj* const* entry = ofType.Find(owned.filedAs); entry && *entry == owned.object.get())
        ofType.Remove(owned.filedAs);
}

// Unfile has to run while filedAs still holds the old id, since File overwrites it.
void CsScene::ChangeUniqueID(CsObj& object, std::uint32_t id) {
    Owned& owned = owned_.At(&object);
    Unfile(owned);
    object.SetUniqueID(id);
    File(owned, id);
}

CsObj* CsScene::FindSceneObj(std::uint32_t id) const {
    const auto found = m_AllObjList.find(id);
    return found == m_AllObjList.end() ? nullptr : found->second;
}

// Goes through the objects of one type and gives the first match; a type out of range has no list
// and gives null.
CsObj* CsScene::FindSceneObjBySceneID(int sceneID, SCENE_OBJ_TYPE obj_type) const {
    if (const ObjList* objects = GetObjList(obj_type))
        for (const auto& [id, object] : *objects)
            if (object->GetSceneID() == sceneID) return object;
    return nullptr;
}

const CsScene::ObjList* CsScene::GetObjList(SCENE_OBJ_TYPE obj_type) const {
    return obj_type >= 0 && obj_type < SCENE_OBJ_MAX_NUM ? &base::At(m_ObjTypeList, obj_type) : nullptr;
}

// Does nothing for an unknown id or an object of another class, as the cast gives null for both.
void CsScene::SetMagicObjectRenderOrder(std::uint32_t unique_id, int order) {
    if (auto* magic = dynamic_cast<CsMagic*>(FindSceneObj(unique_id))) magic->SetRenderSortingOrder(order);
}

// A pointer that the scene doesn't own is ignored, so a repeated call does no harm. Unfile reads
// the owned entry and must precede the move; the local pointer then keeps the object alive after
// its entry is gone, for Deregister and the pool.
void CsScene::DeleteSceneObj(CsObj* scn_obj) {
    Owned* owned = owned_.Find(scn_obj);
    if (!owned) return;
    Unfile(*owned);
    std::unique_ptr<CsObj> object = std::move(owned->object);
    owned_.Remove(scn_obj);
    InterfaceCenter::Instance().Deregister(scn_obj);
    ObjPool().ReleaseT(std::move(object));
}

void CsScene::DeleteSceneObj(int scene_id, SCENE_OBJ_TYPE obj_type, bool fade) {
    Dismiss(FindSceneObjBySceneID(scene_id, obj_type), fade);
}

void CsScene::DeleteSceneObjByUniqueID(std::uint32_t uniqueID, bool fade) { Dismiss(FindSceneObj(uniqueID), fade); }

// A failed lookup arrives as null and is ignored. Fading only calls Die, and the object remains
// owned and filed here.
void CsScene::Dismiss(CsObj* object, bool fade) {
    if (object) fade ? object->Die() : DeleteSceneObj(object);
}

// Depends on the order of SCENE_OBJ_TYPE, since all types from SCENE_OBJ_TRIGGER up count. An
// object with master 12 counts once nothing is filed as 12.
bool CsScene::EndsWithLine(const CsObj& object) const {
    const int type = object.GetObjType();
    return type == SCENE_OBJ_OBSTACLE || type >= SCENE_OBJ_TRIGGER ||
           (object.GetMasterID() != CsObj::NoID && !FindSceneObj(object.GetMasterID()));
}

void CsScene::DeleteAll(const std::function<bool(const CsObj& object)>& leaves) {
    std::vector<base::Ref<CsObj>> leaving; // one may take others along
    // Chosen first and deleted afterwards, because deleting changes owned_. The predicate thus
    // also judges each object while the others, such as its master, are still present.
    for (const auto& [key, owned] : owned_)
        if (leaves(*owned.object)) leaving.emplace_back(owned.object.get());
    for (const auto& object : leaving) base::Guard("scene object", [&] { DeleteSceneObj(object.Get()); });
}

/// No controller ticks obstacles, and their last action has to reach its end.
void CsScene::TickDyingObstacles(float delta) {
    // Gathered before ticking, as a tick may delete its object and change the list; the references
    // then read as null. The cast relies on File, which sorts objects by their type.
    std::vector<base::Ref<CsObj>> dying;
    for (const auto& [id, object] : m_ObjTypeList[SCENE_OBJ_OBSTACLE])
        if (static_cast<CsObstacle*>(object)->IsDying()) dying.emplace_back(object);
    for (const auto& object : dying)
        if (object) object->Tick(delta);
}

} // namespace Engine::Scene
