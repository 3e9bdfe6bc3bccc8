// The life of a plate, where it stands, and what of it shows.
#include "ui/hud/RoleHeadPanel.h"

#include "common/framework/Man.h"
#include "common/geometry/CommonHelper.h"
#include "engine/canvas/CanvasText.h"
#include "engine/core/Time.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/quests/NPCLogic.h"
#include "logic/support/TimeAPI.h"
#include "presentation/stages/WorldAccess.h"
#include "render/camera/CamerasManager.h"
#include "render/camera/GameCamera.h"
#include "resources/storage/RelationTexts.h"
#include "ui/panels/PanelManager.h"
#include "world/body/RoleBody.h"
#include "world/mission/MissionManager.h"
#include "world/roles/RoleAttribute.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"
#include "world/roles/RoleUIElement.h"

using namespace engine;
using namespace Client;
using enum Com::Define::UI_EVENT_TYPE;
using Com::Manager::UIEventManager;

namespace {

// A released role is ruled out before its data is touched, and one without local data counts as no
// boss.
bool IsBoss(const Role& role) {
    return !role.IsReleased() && role.Data().LocalDatas() && role.Data().LocalDatas()->IsBoss;
}

bool HasCountdown(const ClientLogic::ClientSpecialObj& object) {
    return object.GetConfig() && object.GetConfig()->GetSubDBC_BOOL("ClientOption", "[显示倒计时]", false);
}

// Switches the parent, so everything that shares it with the given node appears or vanishes too.
void ShowParentOf(const Node* node, bool show) {
    if (node) BaseUI::SetActive(node->Parent(), show);
}

} // namespace

void RoleHeadPanel::Initialize() {
    BaseUI::Initialize();
    const std::string titles = "/RoleHeadPanel/Name/NameGroup/NameText/", row = titles + "Name/";
    // Gives null when either the node or its text is missing; Write and the title functions check
    // for that.
    const auto text = [this](const std::string& path) {
        const Node* node = GetGameObjectInternal(path);
        return node ? node->Get<TextGraphic>() : nullptr;
    };
    m_questIcon = GetGameObjectInternal("/RoleHeadPanel/Name/Icon/QuestIcon");
    m_Title.holder = GetGameObjectInternal("/RoleHeadPanel/Name/SeniorTitle/SeniorTitleImg");
    m_Fatigue.holder = GetGameObjectInternal("/RoleHeadPanel/Name/Fatigue");
    m_lowTitle = text(titles + "LowTitle");
    m_SpouseTitle = text(titles + "SpouseTitle");
    m_guildName = text(titles + "GuildName");
    m_honorName = GetGameObjectInternal(row + "HonorName");
    m_levelNum = text(row + "LevelNum");
    m_roleName = text(row + "RoleName");
    m_crossServerName = text(row + "CrossServerName");
    m_LeaderSelfTran = GetGameObjectInternal(row + "Team/CaptainIcon01");
    m_LeaderOtherTran = GetGameObjectInternal(row + "Team/CaptainIcon02");
    m_MemberTran_1 = GetGameObjectInternal(row + "Team/CaptainIcon03");
    m_MemberTran_2 = GetGameObjectInternal(row + "Team/CaptainIcon04");
    m_hpBack = GetGameObjectInternal("/RoleHeadPanel/HpBack");
    m_hpImage = GetGameObjectInternal("/RoleHeadPanel/HpBack/Hp");
    // Last, because it works on the nodes found above.
    HeadReset();
}

void RoleHeadPanel::HeadReset() {
    isEnabled_ = isLastRender = true;
    m_BossHp = m_roleNameIsSet = false;
    // -1 means that no countdown is on display.
    shownSeconds_ = -1;
    Write(m_crossServerName, std::nullopt);
    Write(m_guildName, std::nullopt);
    Write(m_levelNum, std::nullopt);
    if (m_lowTitle) m_lowTitle->SetText("");
    if (m_SpouseTitle) m_SpouseTitle->SetText("");
    m_Fatigue.Close();
    ShowTitle(true); // a boss may have had the plate before
    ShowName(true);
    for (const auto& part :
         {m_Title.holder, m_questIcon, m_LeaderSelfTran, m_LeaderOtherTran, m_MemberTran_1, m_MemberTran_2, m_hpBack})
        SetActive(part.Get(), false);
}

void RoleHeadPanel::Spwan() {
    BaseUI::Spwan();
    m_NpcByNear = false;
    template_id = 0;
    HeadReset();
}

void RoleHeadPanel::Recycle() {
    CloseBossBar();
    m_Title.Close();
    m_Fatigue.Close();
    BaseUI::Recycle();
    m_character = nullptr;
    m_oldRole = nullptr;
    // HeadReset leaves these two switches alone, so they are turned back on here for the next
    // owner of the plate.
    m_TitleShow = m_TitleShowDynamic = true;
}

/// A plate for which the pool has no room is never recycled, and its pictures may still be on their way.
void RoleHeadPanel::Release() {
    CloseBossBar();
    m_Title.Close();
    m_Fatigue.Close();
    BaseUI::Release();
}

void RoleHeadPanel::SetData(std::uint32_t ownerID) {
    // UpdateRender can give this plate away through RecycleHeadPanel, so a Ref is held to tell
    // afterwards whether it is still there.
    const base::Ref<RoleHeadPanel> self = this;
    unique_id = ownerID;
    UpdatData();
    UpdateRender();
    if (self) DoUpdate(true); // unless its owner is dead
}

void RoleHeadPanel::DoUpdate(bool is_force) {
    if (!LogicPlayer().GetIsEnterScene()) return;
    if (!IsServerMap()) {
        // Without a role this call only looks for the owner again and places nothing.
        if (!m_oldRole) return UpdatData();
        return UpdateTransform(m_oldRole->GetTrans() ? m_oldRole->Body().HeadPosition() : m_oldRole->Position());
    }
    // Plates of characters other than players are placed in every second frame only, unless
    // forced; SetData forces it so that a new plate does not wait.
    if (!m_character || (!is_force && !m_character->IsPlayer() && Time::FrameCount() % 2 != 0)) return;
    const auto* avatar = m_character->GetAvatar();
    if (!avatar || !avatar->GetTrans() || !avatar->IsBodyExist()) return;
    UpdateTransform(avatar->HeadPosition());
    if (m_character->IsSpecialObj()) UpdateCountdown();
}

// Turns the plate as the camera is turned and lets it grow with the distance, which offsets the
// shrinking by perspective. Beyond m_maxDis it grows no more and so looks smaller.
void RoleHeadPanel::UpdateTransform(Vec3 worldPos) {
    const auto* camera = CamerasManager::Current();
    const Node* eye = camera ? camera->GetTrans() : nullptr;
    if (!eye) return;
    Node& node = *GetNode();
    node.SetRotation(eye->Rotation());
    // Measured from where the plate stood before this call. For one still waiting far out of
    // sight, the limit m_maxDis keeps the scale in bounds.
    m_nomalDis = base::Distance(eye->Position(), node.Position());
    const float scale = std::min(m_nomalDis, m_maxDis) / scaleOffset;
    if (RectTransform* rect = node.GetRect())
        rect->SetAnchoredPosition3D(worldPos + posOffset * std::clamp(scale * 100, 0.0f, 1.0f));
    node.SetLocalScale(Vec3::One * scale);
}

void RoleHeadPanel::UpdateCountdown() {
    constexpr std::int64_t SecondsOfDay = 86400;
    const auto object = m_character->GetClientSpecialObj();
    if (!object) return;
    const std::int64_t left = std::int64_t{object->GetLifeTime()} - ClientLogic::TimeAPI::GetTime();
    // The exchange clears the line just once: at the end of a countdown it finds the last seconds
    // shown, in later calls -1.
    if (left <= 0 && std::exchange(shownSeconds_, -1) > 0) return Write(m_lowTitle, std::nullopt);
    // The text is made anew only when the number of seconds has changed, however often this is
    // called.
    if (left <= 0 || left == shownSeconds_ || !HasCountdown(*object)) return;
    shownSeconds_ = left;
    std::string text = RelationTexts::GetRelation("RELIVETIME", "重生倒计时:");
    // Whole days are dropped: 90061 seconds left are passed on as 3661.
    Common::CommonHelper::GetTimeStr(static_cast<int>(left % SecondsOfDay), text);
    Write(m_lowTitle, text);
}

void RoleHeadPanel::UpdateRender() {
    if (!IsServerMap()) {
        if (!m_oldRole) return;
        m_BossHp = IsBoss(*m_oldRole);
        const bool show = m_oldRole->UI().ShowHeadUI();
        ShowHP(show); // first, because the scripts show that of a boss
        SetRender(show);
    } else if (!m_character) {
        SetRender(true);
    } else {
        Character& character = *m_character;
        // A character that is no player needs a model or an explicit wish to show its head.
        bool show = character.IsPlayer() || character.GetModelID() > 0 || character.GetIsShowHead();
        if (show && !character.IsDisplayBox() && character.IsDie()) {
            // Returns at once, because the plate may be gone after this call. A dead player keeps
            // the plate and it is only hidden.
            if (!character.IsPlayer()) return base::Deref(character.GetAvatar()).RecycleHeadPanel(true);
            show = false;
        }
        // A special object shows its plate only while it is active or has a countdown to display.
        if (const auto object = show ? character.GetClientSpecialObj() : nullptr)
            show = LogicModule<ClientLogic::BaseLogic>().IsActiveSpecialObj(object.Get()) || HasCountdown(*object);
        SetRender(show);
        if (character.IsSpecialObj() || character.IsMainPlayer())
            ShowHP(false);
        else if (character.IsOthersPlayer())
            ShowHP(IsHated(unique_id));
        else if (character.HeadPanel())
            UpdateMonsterParts();
    }
    UpdateCamp();
    UpdateHp();
}

// Applies the monster's own settings. Forbidding wins where both keys are set. With neither key
// the name stays as it is, while the health bar depends on whether the owner is hated.
void RoleHeadPanel::UpdateMonsterParts() {
    const auto monster = m_character->GetClientMonster();
    if (!monster || !monster->GetConfig()) return;
    const auto has = [&](const char* key) { return monster->GetConfig()->GetSubDBC_BOOL("ClientConfig", key, false); };
    if (has("C_FORBID_NAME_SHOW"))
        ShowName(false);
    else if (has("C_FOREVER_NAME_SHOW"))
        ShowName(true);
    ShowHP(!has("C_FORBID_HP_SHOW") && (has("C_FOREVER_HP_SHOW") || IsHated(unique_id)));
}

void RoleHeadPanel::SetRender(bool isShow) {
    // One that was never placed waits out of sight.
    constexpr float Far = 10000;
    // A position of exactly zero is taken as never placed; UpdateTransform brings the plate in
    // later.
    if (GetNode()->Position() == Vec3{}) GetNode()->SetPosition(Vec3::One * Far);
    // Keeps the wish apart from the permission in isEnabled_. A SetRender(true) while disabled
    // shows nothing, but EnableRender(true) later repeats it and the plate appears.
    isLastRender = isShow;
    BaseUI::SetRender(isShow && isEnabled_);
    ControlOldRoleBossHP(isRender);
}

void RoleHeadPanel::EnableRender(bool enable) {
    isEnabled_ = enable;
    SetRender(isLastRender);
}

// A boss has its health on a bar drawn by scripts, so its plate hides its own parts. Several
// bosses share that bar: the last entry of ofBosses_ has it, and showing a plate moves it to the
// end.
void RoleHeadPanel::ControlOldRoleBossHP(bool show) {
    if (!m_oldRole || !IsBoss(*m_oldRole)) return;
    ShowHP(false);
    ShowName(false);
    ShowTitle(false);
    // Copied, since the events that close or reopen the bar are raised later and must not need the
    // role any more.
    bossName_ = m_oldRole->NickName();
    bossLevel_ = m_oldRole->Level();
    std::erase(ofBosses_, this);
    if (show) ofBosses_.emplace_back(this);
    UIEventManager::Raise(UI_EVENT_BOSS_HP_BAR_OPEN, show, bossName_, bossLevel_);
    // The closing event goes out even if another plate had the bar. With A and B listed and B in
    // front, hiding A closes the bar and this opens it again for B.
    if (!show) ReopenBossBar();
}

void RoleHeadPanel::CloseBossBar() {
    // Asked before the erase, after which this plate could no longer be found as the owner. A
    // plate without the bar leaves quietly and raises no event.
    const bool hasBar = OfBossBar() == this;
    std::erase(ofBosses_, this);
    if (!hasBar) return;
    UIEventManager::Raise(UI_EVENT_BOSS_HP_BAR_OPEN, false, bossName_, bossLevel_);
    ReopenBossBar();
}

void RoleHeadPanel::ReopenBossBar() {
    // Held as a Ref and checked again below: the scripts run inside Raise and may destroy the
    // plate.
    const base::Ref<RoleHeadPanel> next = OfBossBar();
    if (!next) return;
    UIEventManager::Raise(UI_EVENT_BOSS_HP_BAR_OPEN, true, next->bossName_, next->bossLevel_);
    // The opening event carries name and level only, so the health has to follow in a second one.
    if (next) next->UpdateHp();
}

RoleHeadPanel* RoleHeadPanel::OfBossBar() {
    // Drops the entries of plates that no longer exist, so that the last one left is a living
    // owner.
    std::erase(ofBosses_, nullptr);
    return ofBosses_.empty() ? nullptr : ofBosses_.back().Get();
}

void RoleHeadPanel::UpdateHp() {
    float hp = 0, maxHp = 0;
    const bool isServerMap = IsServerMap();
    if (const auto object = isServerMap && m_character ? m_character->GetLogicObj() : nullptr) {
        hp = static_cast<float>(object->GetRealHP());
        maxHp = static_cast<float>(object->GetRealMaxHP());
    } else if (!isServerMap && m_oldRole && !m_oldRole->IsReleased()) {
        hp = m_oldRole->Attribute().GetHP();
        maxHp = m_oldRole->Attribute().GetMaxHP();
    }
    // Without a maximum there is nothing to divide by, and the bar keeps its last length.
    if (maxHp == 0) return;
    // The share becomes the horizontal scale: 30 of 120 gives 0.25. Height and depth stay.
    if (m_hpImage) m_hpImage->SetLocalScale({hp / maxHp, m_hpImage->LocalScale().y, m_hpImage->LocalScale().z});
    // Only the plate that has the bar may move it, or a boss further back in the list would
    // overwrite its value. While nobody has it, any boss plate may report.
    if (!isServerMap && m_BossHp && (!OfBossBar() || OfBossBar() == this))
        UIEventManager::Raise(UI_EVENT_BOSS_HP_BAR_UPDATE, hp / maxHp);
}

void RoleHeadPanel::ShowHP(bool show) { SetActive(m_hpBack.Get(), show); }
void RoleHeadPanel::ShowName(bool show) { ShowParentOf(m_honorName.Get(), show); }
// By the paths in Initialize the parent here is NameText, which also holds the name row and the
// guild name, so those go along.
void RoleHeadPanel::ShowTitle(bool show) { ShowParentOf(m_lowTitle ? m_lowTitle->GetNode() : nullptr, show); }
void RoleHeadPanel::ShowSpouseTitle(bool show) {
    ShowParentOf(m_SpouseTitle ? m_SpouseTitle->GetNode() : nullptr, show);
}

void RoleHeadPanel::ShowTitleImage(bool show) {
    m_TitleShow = show;
    // Both switches must be on. Each setter changes its own, so turning one on cannot override the
    // other being off.
    SetActive(m_Title.holder.Get(), m_TitleShow && m_TitleShowDynamic);
}

void RoleHeadPanel::ShowTitleImageDynamic(bool show) {
    m_TitleShowDynamic = show;
    ShowTitleImage(m_TitleShow);
}

void RoleHeadPanel::ShowQuest(bool show) {
    m_NpcByNear = show;
    SetActive(m_questIcon.Get(), show);
}

void RoleHeadPanel::OnQuestClick() {
    const auto object = m_character ? m_character->GetLogicObj() : nullptr;
    if (!object) return;
    // Remembered even when the talk below is refused.
    template_id = object->GetTemplateID();
    if (LogicModule<ClientLogic::NPCLogic>().CanTalk(m_character->GetClientMonster().Get()))
        MissionManager::OnNpcDialogue(template_id);
}

// No text hides the label, whereas an empty text leaves it active with nothing in it.
void RoleHeadPanel::Write(const base::Ref<TextGraphic>& label, const std::optional<std::string>& text) {
    if (!label) return;
    label->SetText(text.value_or(""));
    label->GetNode()->SetActive(text.has_value());
}

void RoleHeadPanel::Picture::Close() {
    SetActive(holder.Get(), false);
    // Cleared before the panel is closed, so a second Close finds 0 and asks for nothing.
    const int closed = std::exchange(panelType, 0);
    if (PanelManager* panels = closed != 0 ? PanelManager::Current() : nullptr) panels->ClosePanel(closed, requestID);
}

void RoleHeadPanel::LoadPicture(Picture& picture, PictureType type, int panelType) {
    // Asking again for the picture already shown or on its way changes nothing, so refreshes may
    // repeat the call.
    if (picture.panelType == panelType) return;
    picture.Close();
    PanelManager* panels = PanelManager::Current();
    if (!panels || !picture.holder) return;
    // Set before the request: should OnGetPanel report a failure during the call, its reset to 0
    // is not overwritten.
    picture.panelType = panelType;
    picture.requestID = panels->CloneDefaultPanel(panelType, this, type);
}

void RoleHeadPanel::OnGetPanel(int type, BaseUI* ui, const base::Variant& /*par*/) {
    // The type is the one that LoadPicture handed over with the request; any other than
    // TitlePicture goes to m_Fatigue.
    Picture& picture = type == TitlePicture ? m_Title : m_Fatigue;
    if (!ui) {
        picture.panelType = 0; // the next refresh asks again
        return;
    }
    Node& node = *ui->GetNode();
    node.SetParent(picture.holder.Get(), false);
    // Position, rotation and scale are set to neutral values, so the picture sits exactly on its
    // holder whatever it had before.
    node.SetLocalPosition({});
    node.SetLocalRotation({});
    node.SetLocalScale(Vec3::One);
}
