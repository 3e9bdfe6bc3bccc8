/*
 * Tracks which area of the map the main player is in. Areas are kept in order of priority and
 * ticked while a player exists; the first triggered one becomes current. A change is stored before
 * it is announced to the player's character, the interface, the global events and finally the
 * missions. Areas and player may appear in either order, as each side hands the player's avatar to
 * the areas when it arrives.
 */
#include "presentation/scene/TriggerController.h"

#include "engine/render/Graphics.h"
#include "logic/config/ConfigTable.h"
#include "presentation/characters/CharacterEventArgs.h"
#include "presentation/characters/CharacterMainPlayer.h"
#include "presentation/characters/CharacterManager.h"
#include "presentation/stages/EventManager.h"
#include "script/host/UIEventManager.h"
#include "world/mission/MissionManager.h"

using Client::GLOBAL_EVENT_TYPE;
using Com::Manager::UIEventManager;
using enum Com::Define::UI_EVENT_TYPE;

namespace Engine {

namespace {
Client::CharacterMainPlayer* MainPlayer() { return Client::CharacterManager::Instance().GetMainPlayer().Get(); }
} // namespace

void TriggerController::OnInit() {
    auto& events = Client::EventManager::Instance();
    events.Register(GLOBAL_EVENT_TYPE::CREAT_MAIN_PLAYER, {this, &TriggerController::HandleMainPlayerCreat});
    events.Register(GLOBAL_EVENT_TYPE::DELETE_MAIN_PLAYER, {this, &TriggerController::HandleMainPlayerDelete});
}

void TriggerController::HandleMainPlayerCreat(const base::ObjectRef& /*sender*/, Com::Event::EventParam& /*param*/) {
    if (Client::CharacterMainPlayer* player = MainPlayer()) {
        // The last area survives the deletion of a player, so a new one gets its mask here;
        // OnUpdate sets the mask only when the area changes.
        player->SetAreaMask(m_LastTrigger ? m_LastTrigger->AreaMask() : 0);
        ForEach([=](CsTrigger& area) { area.SetCheckObj(player->GetAvatar()); });
    }
    m_HavePlayer = true;
}

void TriggerController::OnAddObj(CsTrigger& t) {
    // Inserting before the first lower priority keeps equal ones in order of arrival: a new 3
    // among 5, 3, 1 goes between 3 and 1.
    const auto lower = [&](const base::Ref<CsTrigger>& other) { return other && other->Priority() < t.Priority(); };
    collection.emplace(std::ranges::find_if(collection, lower), &t);
    if (const auto* player = MainPlayer()) t.SetCheckObj(player->GetAvatar());
}

void TriggerController::OnRemoveObj(CsTrigger& t) {
    InterfaceController::OnRemoveObj(t);
    // The next update then takes the player as coming from no area, so the removed one gets no
    // exit event.
    if (m_LastTrigger == &t) m_LastTrigger = nullptr;
}

TriggerController::CsTrigger* TriggerController::FindPlayerArea(float delta) {
    CsTrigger* current = m_LastTrigger.Get();
    // The current area is ticked ahead of the loop, because the loop ends at the first triggered
    // area and might not reach it. Areas behind that one are not ticked in this update.
    if (current) current->Tick(delta);
    for (std::size_t i = 0; i < collection.size(); ++i) {
        CsTrigger* area = collection[i].Get();
        if (area && area != current) area->Tick(delta);
        if (area && area->IsTriggered()) return area;
    }
    return nullptr;
}

void TriggerController::OnUpdate(float delta) {
    if (!m_HavePlayer) return;
    const base::Ref<CsTrigger> area = FindPlayerArea(delta);
    const CsTrigger* old = m_LastTrigger.Get();
    if (area == old) return;
    // A listener may delete either area.
    const int oldID = CurrentPlayerAreaID(), newID = area ? area->GetStaticID() : -1;
    m_LastTrigger = area; // first, as listeners ask where the player is
    if (area)
        AnnounceEnter(*area, old);
    else if (Client::CharacterMainPlayer* player = MainPlayer())
        player->SetAreaMask(0);
    // After the announcement the old area may be gone, so its pointer is only tested and the id
    // read earlier is used.
    if (old) {
        UIEventManager::Raise(UI_EVENT_PLAYER_EXIT_AREA, oldID);
        Client::EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::AREA_EXIT, oldID);
    }
    // No area is -1 here, but 0 in the exitArea of AnnounceEnter. Coming from outside into area 7
    // gives the missions 7 and -1, and the character 7 and 0.
    MissionManager::OnEnterAreaTriggerID(newID, oldID);
}

void TriggerController::AnnounceEnter(const CsTrigger& area, const CsTrigger* old) {
    const int id = area.GetStaticID(), oldID = old ? old->GetStaticID() : 0;
    // Settled before the action and the listeners run, while the old area can still be read.
    // Without ShowTips the name is shown only if it differs, so neighbouring areas of one name
    // don't repeat it.
    const bool showsName = area.ShowTips() || area.AreaName() != (old ? old->AreaName() : std::nullopt);
    area.DoTriggerAction();
    if (Client::CharacterMainPlayer* player = MainPlayer()) {
        Client::EnterAreaArgs args;
        args.enterArea = id;
        args.enterAreaConfig = area.GetLocalTemplate();
        args.exitArea = oldID;
        // True when the player comes from no area, not just on the first visit to this one.
        args.isFirstEnter = !old;
        player->SetAreaMask(area.AreaMask());
        player->DoEvent(Client::CHARACTGER_EVENT::CHARACTER_ENTER_AREA, base::ObjectRef(args.enterAreaConfig), id, 0,
                        &args);
    }
    if (showsName) UIEventManager::Raise(UI_EVENT_MAP_NAME_TIPS, id);
    UIEventManager::Raise(UI_EVENT_PLAYER_ENTER_AREA, id);
    Client::EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::AREA_ENTER, id);
}

int TriggerController::GetTransAreaID(base::Vec3 pos, float radius) const {
    // The order of the collection makes this the transmission area of highest priority at that
    // point, wherever the player is.
    for (const auto& area : collection)
        if (area && area->IsTransArea() && area->CheckInArea(pos, radius)) return area->GetStaticID();
    return 0;
}

void TriggerController::OnDrawGizmos() {
    constexpr base::Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1};
    ForEach([&](CsTrigger& area) {
        engine::Gizmos::SetColor(m_LastTrigger == &area ? Red : Green);
        area.DrawGizmos();
    });
}

} // namespace Engine
