// What a plate says, and in which colours.
#include "common/framework/Man.h"
#include "engine/canvas/CanvasText.h"
#include "logic/modules/combat/CombatLogic.h"
#include "logic/modules/player/BaseLogic.h"
#include "logic/modules/social/TeamLogic.h"
#include "logic/objects/ClientDisplayBox.h"
#include "logic/protocol/player/PlayerMessages.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/characters/MonsterOwnership.h"
#include "presentation/stages/WorldAccess.h"
#include "resources/storage/RelationTexts.h"
#include "ui/hud/RoleHeadPanel.h"
#include "world/roles/RoleBaseConfig.h"
#include "world/roles/RoleDataElement.h"
#include "world/roles/RoleManager.h"

using namespace Client;
using namespace ClientLogic;
using base::Color;

namespace {

// Takes channels from 0 to 255 and scales them to the range 0 to 1, with full opacity. Rgb(0, 255,
// 0) becomes {0, 1, 0, 1}.
constexpr Color Rgb(float r, float g, float b) { return {r / 255, g / 255, b / 255, 1}; }
constexpr Color Friendly = Rgb(0, 255, 0), Neutral = Rgb(254, 253, 64), Hostile = Rgb(254, 54, 80),
                OfTheTeam = Rgb(12, 166, 236), OfAnother = Rgb(200, 200, 200), OfAGuild = Rgb(0, 149, 255);

// A null answer is how the functions below learn that the id is not a player's.
base::Ref<ClientPlayer> PlayerOf(std::uint32_t unique_id) { return LogicObjects().GetClientPlayer(unique_id); }
base::Ref<ClientObj> ObjectOf(const Character* character) { return character ? character->GetLogicObj() : nullptr; }

// Without a logic object the character counts as a friend, so the colours built on this fall back
// to the friendly ones.
CAMP_RELATION_TYPE RelationOf(const Character* character) {
    const auto object = ObjectOf(character);
    return object ? CAMP_RELATION_TYPE{object->GetCampRelation()} : CAMP_FRIEND;
}

// A role that is null, released or without local data counts as a friend. Otherwise the camp's
// name from its data is turned into a number by `GetCampType` and compared with the main player's
// camp.
CAMP_RELATION_TYPE RelationOf(const Role* role) {
    if (!role || role->IsReleased() || !role->Data().LocalDatas()) return CAMP_FRIEND;
    return Config().GetCampRelation(MainPlayerCamp(), RoleHeadPanel::GetCampType(role->Data().LocalDatas()->campType));
}

// The name is the partner's, but relation and sex are those of the player under the plate. They
// index the word table: relation 1 with sex 1 picks "HUSBAND", relation 0 with any other sex picks
// "GIRLFRIEND".
std::string PartnerOf(const std::string& name, const PDPlayerModelInfo& player) {
    enum : std::uint8_t { Courting = 0, Married = 1, Male = 1 };
    constexpr const char* Words[2][2][2]{{{"GIRLFRIEND", "的女朋友"}, {"BOYFRIEND", "的男朋友"}},
                                         {{"WIFE", "的妻子"}, {"HUSBAND", "的丈夫"}}};
    const std::uint8_t relation = player.SocialData.Relation.Relation;
    // The table has rows for 0 and 1 only, so this test has to stand before the lookup. Any other
    // relation gives an empty text.
    if (relation != Courting && relation != Married) return "";
    const auto& [key, fallback] = Words[relation][player.Sex == Male];
    const std::string plain =
        name.starts_with('<') ? Config().ReplaceNameValue(name, "") : Config().ReplaceName(name, "");
    // For a plain name "Lin", a married male player and the fallback wording, the result is
    // "<Lin的丈夫>".
    return "<" + plain + RelationTexts::GetRelation(key, fallback) + ">";
}

} // namespace

// On the client's own maps only name, camp colour and health are filled, and the name is written
// each time without regard to `m_roleNameIsSet`. On the server's maps the helpers below do the
// work, each for one part of the plate.
void RoleHeadPanel::UpdatData() {
    if (!IsServerMap()) {
        m_oldRole = FindRole(unique_id);
        if (!m_oldRole) return;
        if (m_roleName) m_roleName->SetText(m_oldRole->NickName());
        UpdateCamp();
        return UpdateHp();
    }
    m_character = FindChar(unique_id);
    // The helpers called from here use `m_character`, and `UpdateName` also its logic object and
    // `m_roleName`, without testing them again. This check is their precondition.
    if (!ObjectOf(m_character.Get()) || !m_roleName) return;
    OnSocialPlayer();
    // The monster's own name is written before the owner is asked for, so that the owner's text
    // replaces it and not the other way round.
    UpdateName();
    AskForOwner();
    UpdateCamp();
    UpdateHp();
    UpdateTitle();
    UpdateFatigue();
    UpdateGuildAndVip();
    UpdateTeam();
}

void RoleHeadPanel::UpdateName() {
    // Sets the flag and tests its old value in one step. Later refreshes stop here, which also
    // keeps them from overwriting the owner's text that `AskForOwner` has put into the same label.
    if (std::exchange(m_roleNameIsSet, true)) return;
    const auto object = m_character->GetLogicObj();
    m_roleName->SetText(object->GetName());
    const std::uint16_t world = object->GetWorldID();
    // World 12 gives the tag "(S12)". Outside cross-server play, or with an invalid world, the
    // label gets no text and hides.
    const bool isTagged = LogicPlayer().IsCrossServer() && world != INVALID_ID;
    Write(m_crossServerName, isTagged ? std::optional("(S" + std::to_string(world) + ")") : std::nullopt);
}

// A name may come when the plate is over another head, or its character has another owner or partner.

void RoleHeadPanel::AskForOwner() {
    // Only a monster with an owner goes on; for everything else the name stays as `UpdateName`
    // wrote it.
    const auto monster = m_character->GetClientMonster();
    if (!monster || monster->GetModelInfo().OwnerGUID == INVALID_ID) return;
    const std::uint8_t rewardType = monster->GetConfig() ? monster->GetConfig()->GetByte("RewardType", INVALID_ID) : 0;
    // The reply finds the monster again through the plate and compares its present owner with the
    // guid that was asked for. Only the reward type is carried over from the time of asking; it is
    // 0 for a monster without a config row.
    LogicModule<BaseLogic>().RequestCharName(
        monster->GetModelInfo().OwnerGUID,
        [self = base::Ref(this), rewardType](std::uint64_t guid, const std::string& name) {
            const auto owned = self && self->m_character ? self->m_character->GetClientMonster() : nullptr;
            if (owned && owned->GetModelInfo().OwnerGUID == guid && self->m_roleName)
                self->m_roleName->SetText("\n" + MonsterOwnerText(guid, name, rewardType));
        });
}

// The partner's guid is read twice: once to ask for the name, and again in the reply, where a
// different guid means that the answer is dropped.
void RoleHeadPanel::OnSocialPlayer() {
    const auto partnerOf = [](const ClientPlayer& player) {
        return static_cast<std::uint64_t>(player.GetModelInfo().SocialData.Relation.RelationCharGUID);
    };
    const auto player = PlayerOf(unique_id);
    if (!player || !m_SpouseTitle) return;
    // Without a partner no request is made, and the text is emptied at once.
    if (player->GetModelInfo().SocialData.Relation.RelationCharGUID == INVALID_ID) return m_SpouseTitle->SetText("");
    LogicModule<BaseLogic>().RequestCharName(
        partnerOf(*player), [self = base::Ref(this), partnerOf](std::uint64_t guid, const std::string& name) {
            const auto shown = self && self->m_character ? PlayerOf(self->unique_id) : nullptr;
            if (shown && partnerOf(*shown) == guid && self->m_SpouseTitle)
                self->m_SpouseTitle->SetText(PartnerOf(name, shown->GetModelInfo()));
        });
}

// Colours the labels only and writes no text, so it can run alone when a relation changes.
void RoleHeadPanel::UpdateCamp() {
    if (!m_roleName) return;
    if (!IsServerMap()) return m_oldRole ? m_roleName->SetColor(GetOldCampColor(m_oldRole.Get())) : void();
    Character* character = m_character.Get();
    if (!character) return;
    // A display box takes the colour of its quality and its camp plays no part. For all others, a
    // monster that belongs to another player is sorted out before the camp colour is asked for.
    if (const auto* box = dynamic_cast<const ClientDisplayBox*>(character->GetLogicObj().Get()))
        m_roleName->SetColor(Engine::Characters::CsCharacterManager::Instance().GetItemColor(box->GetQuality()));
    else
        m_roleName->SetColor(JudgeOtherPlayerMonster(character) ? OfAnother : GetCampColor(character));
    if (m_guildName) m_guildName->SetColor(GetGuildColor(character));
}

void RoleHeadPanel::UpdateTitle() {
    if (const auto player = PlayerOf(unique_id)) {
        // The setting concerns other players only; the main player's own title goes on to the
        // lookup. Both forms of a title, picture and words, have to be cleared here.
        if (m_character->IsOthersPlayer() && !SystemSetting::Instance().ShowOthersTitle()) {
            RemoveTitle();
            return Write(m_lowTitle, std::nullopt);
        }
        return SetActiveByTitleID(player->GetModelInfo().TitleID);
    }
    const auto monster = m_character->GetClientMonster();
    const std::string_view title =
        monster && monster->GetConfig() ? monster->GetConfig()->GetString("Title").value_or("") : "";
    if (!title.empty()) Write(m_lowTitle, std::string(title));
}

// A title is shown either as a picture or as words, so each branch clears the form it does not
// use. An invalid id, or a map whose "Scene" row is absent or does not allow titles, clears both.
void RoleHeadPanel::SetActiveByTitleID(int titleID) {
    const RowPtr scene = Config().GetRow("Scene", StageManager::Instance().GetMapID());
    if (titleID == INVALID_ID || !scene || !scene->GetBool("ShowDesignation", false)) {
        RemoveTitle();
        return Write(m_lowTitle, std::nullopt);
    }
    const RowPtr title = Config().GetRow("Title", titleID);
    if (!title) return;
    const int picture = title->GetInt("SourceID", INVALID_ID);
    // A title without a picture number is shown by its "TitleWord".
    if (picture == INVALID_ID) {
        RemoveTitle();
        return Write(m_lowTitle, std::string(title->GetString("TitleWord").value_or("")));
    }
    Write(m_lowTitle, std::nullopt);
    LoadPicture(m_Title, TitlePicture, picture);
    ShowTitleImage(true);
}

// Clears the picture only. The words in `m_lowTitle` are left alone, so callers write that label
// themselves.
void RoleHeadPanel::RemoveTitle() {
    m_Title.Close();
    ShowTitleImage(false);
}

void RoleHeadPanel::UpdateFatigue() {
    const CharacterManager& characters = CharacterManager::Instance();
    const int most = characters.GetHeadFatigueMaxTimes(), index = characters.GetHeadFatigueCustom();
    // The mark exists for the main player alone, and a limit of 0 or less turns it off.
    if (!m_character->IsMainPlayer() || most <= 0) return;
    const auto& counts = LogicPlayer().GetSetting().CustomData;
    // The index is checked against the list before it is read. With a limit of 3, a count of 3 is
    // tired and a count of 2 is not.
    const bool isTired = index >= 0 && index < counts.GetSize() && counts[index] >= most;
    if (!isTired || characters.GetHeadFatiguePanelID() == INVALID_ID) return m_Fatigue.Close();
    LoadPicture(m_Fatigue, FatiguePicture, characters.GetHeadFatiguePanelID());
    SetActive(m_Fatigue.holder.Get(), true);
}

void RoleHeadPanel::UpdateGuildAndVip() {
    const auto player = PlayerOf(unique_id);
    if (!player) return;
    const PDPlayerModelInfo& model = player->GetModelInfo();
    const std::string position = StageManager::Instance().GetGuildPositionName(model.GuildPosition);
    // The label joins guild and position with a dot. Without a position name it hides, even if the
    // guild has a name.
    Write(m_guildName, position.empty() ? std::nullopt : std::optional(model.GuildName.GetString() + "·" + position));
    // The level is written for players of these two camps only: level 3 gives "V3", level 0 hides
    // the label.
    if (player->GetCampID() == PDSelectCamp::CAMP_A || player->GetCampID() == PDSelectCamp::CAMP_B)
        Write(m_levelNum, model.VipLevel >= 1 ? std::optional("V" + std::to_string(model.VipLevel)) : std::nullopt);
}

// Chooses at most one of the four marks. Type 1 is looked at last, so its mark replaces that of
// type 0: the leader of a foreign type 0 who is a member of our type 1 gets `m_MemberTran_1`.
void RoleHeadPanel::UpdateTeam() {
    const auto player = PlayerOf(unique_id);
    if (!player) return;
    const PDPlayerModelInfo& model = player->GetModelInfo();
    const engine::Node* mark = nullptr;
    for (const std::uint8_t type : std::array<std::uint8_t, 2>{0, 1}) { // the group counts before the team
        if (model.GetTeamGUID(type) == INVALID_ID) continue;
        const bool isOurs = model.GetTeamGUID(type) == LogicModule<TeamLogic>().GetTeamData(type)->TeamID;
        if (model.IsTeamLeader(type))
            mark = (isOurs ? m_LeaderSelfTran : m_LeaderOtherTran).Get();
        else
            mark = (isOurs ? m_MemberTran_1 : m_MemberTran_2).Get();
    }
    // Switching all four on each call also takes away the mark of an earlier state.
    for (const auto& each : {m_LeaderSelfTran, m_LeaderOtherTran, m_MemberTran_1, m_MemberTran_2})
        SetActive(each.Get(), each.Get() == mark);
}

bool RoleHeadPanel::IsHated(std::uint32_t id) {
    const auto& hated = LogicModule<CombatLogic>().GetHatredList();
    return std::ranges::find(hated, id) != hated.end();
}

// The order of the tests decides: a team mate has the team's colour whatever the camp says, then
// come neutral and friendly, and only an enemy is examined further. `INVALID_ID` for either id
// skips the lookup that needs it.
Color RoleHeadPanel::OnCampColor(CAMP_RELATION_TYPE type, std::uint32_t unique_id, std::uint64_t char_guid) {
    if (char_guid != INVALID_ID && LogicModule<TeamLogic>().FindTeamByMemberID(char_guid)) return OfTheTeam;
    if (type != CAMP_ENEMY) return type == CAMP_NEUTRAL ? Neutral : Friendly;
    // A common monster counts as neutral until it fights the player.
    const auto monster =
        unique_id != INVALID_ID && !IsHated(unique_id) ? LogicObjects().GetClientMonster(unique_id) : nullptr;
    // The monster is null when it already fights the player, when no id was given, or when the id
    // is not a monster's. All of these are hostile; only a monster of type 0 found here stays
    // neutral.
    return monster && monster->GetMonsterType() == 0 ? Neutral : Hostile;
}

// Only a player has a guid to offer for the team test. For the rest `INVALID_ID` is passed, so the
// relation decides.
Color RoleHeadPanel::GetCampColor(Character* character) {
    if (!character) return Friendly;
    const auto player = PlayerOf(character->GetUniqueID());
    return OnCampColor(RelationOf(character), character->GetUniqueID(),
                       player ? player->GetCharGUID() : std::uint64_t{INVALID_ID});
}

// Knows two colours only: a neutral guild looks like a friendly one.
Color RoleHeadPanel::GetGuildColor(Character* character) {
    return RelationOf(character) == CAMP_ENEMY ? Hostile : OfAGuild;
}

// Without ids neither the team nor the monster test applies, so an enemy role is hostile from the
// start.
Color RoleHeadPanel::GetOldCampColor(Role* role) { return OnCampColor(RelationOf(role), INVALID_ID, INVALID_ID); }

// The character goes first, the role counts only without one. Team and hatred are not asked, so a
// common enemy monster may have a neutral name over a red bar.
Color RoleHeadPanel::GetBloodColor(Character* character, Role* role) {
    const CAMP_RELATION_TYPE relation = character ? RelationOf(character) : RelationOf(role);
    return relation == CAMP_ENEMY ? Rgb(201, 0, 26) : relation == CAMP_NEUTRAL ? Rgb(211, 211, 55) : Rgb(0, 182, 0);
}

int RoleHeadPanel::GetCampType(std::string_view name) {
    // The position in this list is the number of the camp, so the order must not change: "[战场1]"
    // is 3. An unknown name gives 0, the same as the first entry.
    constexpr std::string_view Camps[]{"[无阵营]",       "[生命之光]",     "[复仇之怒]", "[战场1]",
                                       "[战场2]",        "[NPC阵营]",      "[怪物阵营]", "[永生龙殿]",
                                       "[生命之光大使]", "[复仇之怒大使]", "[守望高地]", "[图拉斯攻陷地]",
                                       "[魔法之光NPC]",  "[复仇之怒NPC]"};
    const auto* found = std::ranges::find(Camps, name);
    return found == std::end(Camps) ? 0 : static_cast<int>(found - Camps);
}

std::string RoleHeadPanel::GetCampName(Character* character) {
    const auto object = ObjectOf(character);
    return object ? CampTag(object->GetCampID()) : "";
}

// The qualified name reaches the free function; without it the method would call itself.
bool RoleHeadPanel::JudgeOtherPlayerMonster(Character* character) { return Client::JudgeOtherPlayerMonster(character); }
