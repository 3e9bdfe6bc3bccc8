/*
 * Pairs the player's script with the monster's held side and drives both. PlayQte checks the row,
 * the script's class and that both roles are free, then sees that the monster has a side and plays
 * the script; PlayWhenFree queues the wish while another event runs. OnUpdate stops scripts that
 * have lost the player, starts the next wish once nothing runs and no story is told, and lets go
 * of a finished side. currentQTE is what the role is in now, while the lists keep objects for
 * their remaining updates.
 */
#include "world/qte/RoleQTE.h"

#include "common/framework/Man.h"
#include "common/objects/NewObject.h"
#include "logic/support/Debug.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "world/qte/BeQTEBase.h"
#include "world/qte/QTEBase.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/skills/RoleSkill.h"
#include "world/story/StoryManager.h"

using base::ObjectRef;
using ClientLogic::Debug;

RoleQTE::RoleQTE() = default;
RoleQTE::~RoleQTE() = default;

QTEBase* RoleQTE::PlayQte(int id, Role* monster) {
    RoleQTE* other = monster ? monster->QTE() : nullptr;
    const base::Shared<QTEConfigItem> row = id >= 1 && other ? QTEConfig::Instance().GetData(id) : nullptr;
    if (!row || row->scriptType.name.empty()) {
        Debug::LogFormat("id:{0},monster:{1}", id, ObjectRef(monster));
        return nullptr;
    }
    // It may stop itself, or end its role.
    const std::shared_ptr<QTEBase> script(Common::NewObject<QTEBase>(row->scriptType.Find()).release(),
                                          base::Retire<QTEBase>);
    if (!script) return nullptr;
    script->SetData(row);
    if (!script->HasOwnRow()) {
        Debug::LogErrorFormat("the row of the quick-time event {0} is not of its script's class", id);
        return nullptr;
    }
    // The last message of an event may ask for the next one, in the same frame.
    if (currentQTE && currentQTE->IsStopped()) ClearCurrentQTE();
    if (IsQtingOrBeqting()) {
        Debug::LogWarningFormat("CurrentQTE:{0},CurrentBeQTE:{1}", ObjectRef(CurrentQTE()), ObjectRef(CurrentBeQTE()));
        return nullptr;
    }
    if (other->IsQtingOrBeqting()) {
        Debug::LogFormat("id:{0},CurrentQTE:{1},CurrentBeQTE:{2}", id, ObjectRef(other->CurrentQTE()),
                         ObjectRef(other->CurrentBeQTE()));
        return nullptr;
    }

    // Either of the next two may be the end of the monster.
    const base::Ref<Role> opponent = monster;
    script->SetSelfAndOpp(*_Role, *monster);
    if (const Role* player = Man::Roles()->Current()) player->Skill()->StopAllSkill();
    // Each branch hides the roles' interface once, PlayBeqte doing it itself, to match the one
    // show in ClearCurrentQTE. A monster that has a side already keeps it.
    if (opponent && !other->currentBeQTE) {
        auto held = std::make_shared<BeQTESub>();
        held->SetSelf(*monster);
        other->PlayBeqte(std::move(held));
    } else {
        Man::Roles()->ActiveRoleUIRender(false);
    }
    // Entered before Play, so that a wish for another event made while it runs is queued by
    // PlayWhenFree.
    _qteList.push_back(script);
    currentQTE = script;
    if (!opponent || !base::Guard("quick-time event", [&] { script->Play(); })) script->ForceStop();
    // Not null even if the event was stopped at once. The role's own references keep the script
    // alive, so the pointer may dangle after a later update.
    return script.get();
}

void RoleQTE::PlayWhenFree(int id, Role& monster) {
    if (!currentQTE || currentQTE->IsStopped()) return void(PlayQte(id, &monster));
    const std::pair wish(id, base::Ref<Role>(&monster));
    // The script holds the table's own row, so comparing addresses tells the same event. Its
    // monster isn't compared: while event 5 runs, 5 is dropped for any monster, and 7 is queued
    // once for each.
    const bool isPlayed = &currentQTE->GetData() == QTEConfig::Instance().GetData(id).get();
    if (!isPlayed && std::ranges::count(waiting_, wish) == 0) waiting_.push_back(wish);
}

void RoleQTE::PlayBeqte(std::shared_ptr<BeQTEBase> beqte) {
    if (currentBeQTE) return;
    _beqteList.push_back(currentBeQTE = beqte);
    beqte->Enter();
    Man::Roles()->ActiveRoleUIRender(false);
}

void RoleQTE::Stop() {
    if (currentQTE) currentQTE->ForceStop();
    ClearCurrentQTE();
}

void RoleQTE::ClearCurrentQTE() {
    currentQTE = nullptr;
    if (auto* camera = CamerasManager::Current()) camera->ResetToDefautMod();
    Man::Roles()->ActiveRoleUIRender(true);
}

void RoleQTE::StopQTEState() {
    currentQTE = nullptr;
    currentBeQTE = nullptr;
    _qteList.clear();
    _beqteList.clear();
    checkBeQTES.clear();
}

// A side that only waits doesn't count, so PlayQte can still take a monster that has merely
// entered one.
bool RoleQTE::IsBeqting() const { return currentBeQTE && currentBeQTE->IsBeQte(); }

void RoleQTE::SetBeQte() {
    if (const auto held = currentBeQTE) held->SetBeQte();
}

void RoleQTE::FinishBeQte() {
    if (const auto held = currentBeQTE) held->FinishBeQte();
}

void RoleQTE::OnRelease() {
    StopQTEState();
    waiting_.clear();
}

bool RoleQTE::OnUpdate() {
    // Backwards, so that erasing skips nothing. The second test is for an update that empties the
    // list: if the script at index 2 of three clears it, 1 is no longer below the size of 0 and
    // the loop ends.
    for (std::size_t i = _qteList.size(); i-- > 0 && i < _qteList.size();) {
        const auto script = _qteList[i];
        const bool goesOn = script->IsStopped() ||
                            (script->HoldsPlayer() && base::Guard("quick-time event", [&] { script->Update(); }));
        if (!goesOn) script->ForceStop();
        if (script->IsStopped() || script->Destroyed()) std::erase(_qteList, script);
    }
    if (currentQTE && (currentQTE->IsStopped() || currentQTE->Finished())) ClearCurrentQTE();
    if (!currentQTE && !waiting_.empty() && !StoryManager::IsTelling()) {
        const auto [id, monster] = waiting_.front();
        // Taken out before it is tried, and not tried again: if the monster is gone or busy,
        // PlayQte returns null and the wish is lost.
        waiting_.erase(waiting_.begin());
        PlayQte(id, monster.Get());
    }

    // FinishBeQte merely clears the flags; BeQTESub turns finished in this update, and the test
    // below can then drop it in the same pass.
    for (std::size_t i = _beqteList.size(); i-- > 0 && i < _beqteList.size();) {
        const auto held = _beqteList[i];
        held->Update();
        if (held->Destroyed()) std::erase(_beqteList, held);
    }
    if (currentBeQTE) {
        if (currentBeQTE->Finished()) currentBeQTE = nullptr;
    } else if (const auto ready = std::ranges::find_if(checkBeQTES, &BeQTEBase::Check); ready != checkBeQTES.end()) {
        checkBeQTES.erase(ready);
    }
    return true;
}

void RoleQTE::OnRender(bool bIsRender) {
    if (!bIsRender) {
        if (currentQTE) Stop(); // or the player would stay without input
        return StopQTEState();
    }
    SetUpdate(true);
    for (const int id : _Role->Data().LocalDatas()->QTECheckID) {
        const auto& row = BeQTEConfig::Instance().GetData(id);
        auto candidate = row ? Common::NewObject<BeQTEBase>(row->scriptType.Find()) : nullptr;
        if (!candidate) continue;
        candidate->SetSelf(*_Role);
        candidate->SetData(row);
        checkBeQTES.push_back(std::move(candidate));
    }
}

void RoleQTE::OnScene(const MapInfo&, int type) {
    if (type != SceneLeft) return;
    waiting_.clear();
    Stop();
}
