/*
 * Makes characters, keeps them registered and gives them back to their pools. A new one comes out
 * of one of three pools and is owned by `living_` until its end; those of the world also stand in
 * `world_` by plain pointer, while those of panels are in `living_` alone. CreateChar leads
 * through DoCreateChar and SetUpAvatar, and removal leads through DoDestroyChar back to the pool.
 * On a change of line DestroyAllChars takes the main player out of `world_` but leaves it owned,
 * until ReturnMainPlayer puts it back. The number of near players, which both ways keep up to
 * date, picks the row of quality data in the beat.
 */
#include "presentation/characters/CharacterManager.h"

#include "common/framework/Man.h"
#include "logic/protocol/player/OtherPlayerMessages.h"
#include "media/effects/EffectManager.h"
#include "platform/SystemSetting.h"
#include "presentation/avatar/AvatarFootStep.h"
#include "presentation/avatar/AvatarGrass.h"
#include "presentation/avatar/AvatarShadow.h"
#include "presentation/avatar/CsCharacterManager.h"
#include "presentation/characters/CharacterCreature.h"
#include "presentation/characters/CharacterMoveLogic.h"
#include "presentation/objects/LodManager.h"
#include "presentation/stages/EventManager.h"
#include "presentation/stages/Scene.h"
#include "presentation/stages/WorldAccess.h"
#include "world/actions/ActionController.h"
#include "world/scene/ScenesManager.h"

namespace Client {

using Com::GameAction::POO;
using Com::GameAction::POV;
using Engine::Characters::CsCharacterManager;

namespace {

constexpr int PlayerLayer = 11;

// The search before the insertion keeps each id single and the order of arrival intact, so the
// size of the list can serve as a count.
void AddOnce(CharacterManager::IDSet& ids, std::uint32_t id) {
    if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
}

/// So that the first scene finds characters that have their logics already.
template<class Pool>
void Warm(Pool& pool, int count) {
    // All are held until the last one is made; given back one by one, the same character could be
    // handed out again by the next New.
    std::vector<decltype(pool.New())> characters;
    for (int i = 0; i < count; ++i) characters.emplace_back(pool.New())->Create();
    for (auto& character : characters) pool.Delete(std::move(character));
}

} // namespace

CharacterManager::CharacterManager()
    : m_MainPlayerPool(MAIN_PLAYER_POOL_NUM, false, 1), m_PlayerPool(PLAYER_POOL_NUM, false, 1),
      m_CreaturePool(CREATURE_POOL_NUM, false, 1),
      m_OtherPlayerInfo(std::make_unique<ClientLogic::PDOtherPlayerInfoResult>()) {
    PoolInit();
}

// Defined here because the header only declares CharacterCreature, and destroying its pool needs
// the complete type.
CharacterManager::~CharacterManager() = default;

void CharacterManager::PoolInit() {
    Warm(m_MainPlayerPool, MAIN_PLAYER_POOL_NUM);
    Warm(m_PlayerPool, PLAYER_POOL_NUM);
    Warm(m_CreaturePool, CREATURE_POOL_NUM);
}

// Whatever is neither the main player nor another player comes from the creature pool, special
// objects and force fields included.
CharacterManager::Held<Character> CharacterManager::NewCharacter(CCHAR_TYPE type) {
    if (type == CCHAR_MAIN_PLAYER) return m_MainPlayerPool.New();
    if (type == CCHAR_PLAYER) return m_PlayerPool.New();
    return m_CreaturePool.New();
}

// The character's own object type picks the pool, which is what makes the downcast valid.
// Ownership goes from the general holder straight into one of the exact type. The character must
// not be null.
void CharacterManager::GiveBack(Held<Character> character) {
    const auto into = [&]<class T>(Pool<T>& pool) { pool.Delete(Held<T>(static_cast<T*>(character.release()))); };
    if (character->GetObjType() == CHARACTER_MAIN_PLAYER)
        into(m_MainPlayerPool);
    else if (character->GetObjType() == CHARACTER_PLAYER)
        into(m_PlayerPool);
    else
        into(m_CreaturePool);
}

// Walks a copy of references, so a call may add or remove characters. References that have become
// empty are skipped, and characters added meanwhile are not visited.
template<class F>
void CharacterManager::ForEachCharacter(F&& call) const {
    for (const auto& character : std::vector<base::Ref<Character>>(world_.begin(), world_.end()))
        if (character) call(*character);
}

void CharacterManager::SetScene(Scene* scn) { CsCharacterManager::Instance().SetScene(scn); }

// An id that nobody has is fine for the first step, as DoDestroyChar ignores null. While a story
// hides the characters, a newcomer is hidden as well, unless it is exempt from that.
Character* CharacterManager::CreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type) {
    DestroyChar(unique_id, false);
    Character* character = DoCreateChar(unique_id, model_id, cchar_type, true, true);
    if (!character) return nullptr;
    if (!m_AllCharacterVisible && !character->IsForbidStoryHide()) character->SetVisible(false);
    if (const auto object = character->GetLogicObj()) character->BoundAvatar()->SetName(object->GetName());
    return character;
}

Character* CharacterManager::DoCreateChar(std::uint32_t unique_id, int model_id, CCHAR_TYPE cchar_type,
                                          bool is_add_list, bool is_create_ui, engine::Node* parent) {
    constexpr int PanelPriority = 100;
    // Both bounds are excluded: they only mark the ends of the enumeration.
    if (cchar_type <= CCHAR_TYPE_NONE || cchar_type >= CCHAR_TYPE_NUM) return nullptr;
    if (cchar_type == CCHAR_SPECIAL_OBJ || cchar_type == CCHAR_FORCE_FIELD) is_create_ui = false;
    Held<Character> held = NewCharacter(cchar_type);
    Character& character = *held;
    // Registration comes before any list is touched, so after a failure it is enough to give the
    // character back to its pool. Characters of panels ask for priority 100, those of the world
    // for 0.
    if (!CsCharacterManager::Instance().CreateChar(unique_id, model_id, &character, is_add_list, is_create_ui, parent,
                                                   cchar_type == CCHAR_MAIN_PLAYER ? POV : 0,
                                                   is_add_list ? 0 : PanelPriority)) {
        GiveBack(std::move(held));
        return nullptr;
    }
    // Only the holder moves into the map; the object stays where it is, so `character` remains
    // valid below.
    living_.emplace(&character, std::move(held));
    character.SetCharType(cchar_type);
    character.SetIsUIRole(!is_add_list);
    // Only characters of the world enter the near lists and can become the main player. One that a
    // panel makes of the main player therefore never replaces `m_MainPlayer`.
    if (is_add_list) {
        world_.push_back(&character);
        if (character.IsRealMonster()) AddNearMonster(unique_id);
        if (character.IsOthersPlayer()) AddNearPlayer(unique_id);
        if (character.IsMainPlayer()) m_MainPlayer = static_cast<CharacterMainPlayer*>(&character);
    }
    // Has to follow the assignment of `m_MainPlayer`, since SetUpAvatar compares against it to
    // recognise the player and what belongs to him.
    SetUpAvatar(character, is_create_ui);
    character.Create();
    character.Init();
    character.PreLoad();
    character.OnLoad();
    return &character;
}

// Gives the avatar its masks, layers and components according to whose character it is.
// DoCreateChar calls it before Create, Init and the loading steps.
void CharacterManager::SetUpAvatar(Character& character, bool is_create_ui) {
    constexpr float PanelKeepTime = 2;
    auto& avatar = base::Deref(character.BoundAvatar());
    if (character.GetIsUIRole()) avatar.SetResKeepTime(PanelKeepTime);
    if (!character.IsMainPlayer()) {
        // The main player's own mask was already passed at registration. Everyone else gets this
        // one, and things that belong to him get his mask on top of it below.
        avatar.ActionPlayer().AddLocalMask(POO);
        if (is_create_ui && character.GetModelID() == 0) character.ShowBody(false);
    }

    const auto object = character.GetClientLogicObj();
    const bool isPlayerHimself = m_MainPlayer.Get() == &character;
    // Ownership is judged by the topmost master: if the main player has id 7, a creature whose top
    // master is 7 counts as his. Without a logic object or a main player nothing does.
    const bool isHis = object && m_MainPlayer && object->GetTopMasterID() == m_MainPlayer->GetUniqueID();
    if (isPlayerHimself || isHis) {
        avatar.SetIsMainPlayerObj(true);
        avatar.ActionPlayer().AddLocalMask(POV);
    }
    if (character.IsPlayer()) avatar.SetRenderLayer(PlayerLayer); // his shadow asks for it
    // True only for the main player of the world; a panel's copy of him gets neither the event nor
    // these components.
    if (isPlayerHimself) {
        avatar.SetLayer(PlayerLayer);
        // Listeners can already find the character through GetMainPlayer, but its Create, Init and
        // OnLoad have not run yet.
        EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::CREAT_MAIN_PLAYER);
        avatar.SetTag("MAIN_PLAYER");
        avatar.AddComponent<Engine::AvatarGrass>(true);
        avatar.AddComponent<Engine::AvatarFootStep>(true);
        avatar.AddAvatarMaterial(m_XRayMaterialID);
        if (is_create_ui)
            avatar.Shadow().OpenShadow(true);
        else
            avatar.Shadow().CloseShadow();
    }

    if (const Scene* scene = StageManager::Instance().GetScene(); scene && character.IsPlayer())
        avatar.SetAvatarComponentRenderMask(scene->GetSceneAvatarComponentMask());
    // Covers monsters made while the quality is low; EnableMonsterDetail switches those that
    // already exist.
    if (character.IsMonster() && SystemSetting::Instance().RenderQuality() == RENDER_QUALITY::LOW)
        avatar.ActionPlayer().SetEnableDetailGloble(false);
}

void CharacterManager::DestroyChar(std::uint32_t unique_id, bool enable_fade_out) {
    DoDestroyChar(FindChar(unique_id), enable_fade_out);
}

// Works for characters of the world and of panels alike. Null, or a pointer that `living_` no
// longer knows, is ignored without being dereferenced.
void CharacterManager::DoDestroyChar(Character* del_char, bool /*enable_fade_out*/) {
    // Taking the entry out makes a nested call for the same character return at once, while the
    // entry itself keeps the object alive until it is given back.
    auto entry = living_.extract(del_char); // first, as scripts hear of its end
    if (!entry) return;
    // Read now, because the character belongs to the pool by the time the event is sent.
    const bool wasMainPlayer = del_char->IsMainPlayer();
    // Characters of panels are not in `world_`, so an id that they use is not taken from the near
    // lists or the registry.
    if (std::erase(world_, del_char) != 0) {
        const std::uint32_t id = del_char->GetUniqueID();
        if (del_char->IsOthersPlayer()) RemoveNearPlayer(id);
        if (del_char->IsRealMonster()) RemoveNearMonster(id);
        CsCharacterManager::Instance().DestroyChar(id);
    }
    del_char->CleanUp();
    GiveBack(std::move(entry.mapped()));
    if (wasMainPlayer) EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::DELETE_MAIN_PLAYER);
}

// The rotation brings the player to the front and keeps the order of the others: A, P, B becomes
// P, A, B, and removal from the back takes B, A and then P. The loop looks at the last element
// afresh each time, since DoDestroyChar shortens the list.
void CharacterManager::DestroyAllChars() {
    // Null when the player leaves the map. As `world_` holds no null pointers, the erase below
    // then removes nothing and no event is sent.
    const Character* staying = ScenesManager::StaysOnMap() ? m_MainPlayer.Get() : nullptr;
    if (std::erase(world_, staying) != 0) // the areas of the new line wait for its return
        EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::DELETE_MAIN_PLAYER);
    // The player last, as the others tell the scripts that he leaves them.
    if (const auto player = std::ranges::find(world_, m_MainPlayer.Get()); player != world_.end())
        std::rotate(world_.begin(), player, player + 1);
    while (!world_.empty()) DoDestroyChar(world_.back(), false);
    // Such a character is missing from `world_`, so the loop above cannot reach it. If the loop
    // has already destroyed the player, this call finds no entry and does nothing.
    if (!staying) DoDestroyChar(m_MainPlayer.Get(), false); // one that was left over from a change of line
    CsCharacterManager::Instance().DestroyAllChar();
}

// The character is reused as it is, without Create or Init; only its id, registration and
// visibility are renewed. There must be a main player when this is called.
void CharacterManager::ReturnMainPlayer(std::uint32_t unique_id) {
    CharacterMainPlayer& player = *m_MainPlayer;
    if (FindChar(unique_id) == &player) return;
    // Clears away another character that holds the new id. It cannot hit the player himself, as
    // that case has returned above.
    DestroyChar(unique_id, false);
    CsCharacterManager& registry = CsCharacterManager::Instance();
    // If he is still in the world, his old registration must go before SetUniqueID, while
    // GetUniqueID still gives the old id.
    if (std::erase(world_, &player) != 0) registry.DestroyChar(player.GetUniqueID());
    player.SetUniqueID(unique_id);
    registry.AddCharacter(unique_id, &player);
    world_.push_back(&player);
    if (!player.IsForbidStoryHide()) player.SetVisible(m_AllCharacterVisible); // a story may have ended meanwhile
    EventManager::Instance().SendEvent(base::ObjectRef(this), GLOBAL_EVENT_TYPE::CREAT_MAIN_PLAYER);
}

// Does nothing away from a server map. The pools are swept at intervals of 5000 ticks, while the
// quality check is called on each beat and keeps a timer of its own.
void CharacterManager::HeartBeat(std::uint32_t tick) {
    constexpr std::uint32_t SweepInterval = 5000;
    if (!IsServerMap()) return;
    CsCharacterManager::Instance().HeartBeat(tick, m_MainPlayer.Get());
    if (m_HeartBeatTick.IsTimeout(tick, SweepInterval, true)) {
        // Until the player gets a new character, his last one lies in this pool. It still knows whom he follows, so it
        // has to stay.
        if (m_MainPlayer) m_MainPlayerPool.HeartBeat(tick);
        m_PlayerPool.HeartBeat(tick);
        m_CreaturePool.HeartBeat(tick);
    }
    HeartBeat_Quality(tick);
}

// Null both for an unknown id and for a registered object that is not a Character.
Character* CharacterManager::FindChar(std::uint32_t unique_id) const {
    return dynamic_cast<Character*>(CsCharacterManager::Instance().FindCharacter(unique_id));
}

void CharacterManager::StopMainPlayer() const {
    if (m_MainPlayer) m_MainPlayer->MoveLogic().MoveEnd();
}

// Compares squares to spare the root: a distance of 5 admits squared distances up to 25. Without
// `is_check_cond` the distance plays no part. An empty function ends the scan before it begins.
void CharacterManager::ScanCharacter_MaxDist(Character& scaner, float distance, bool is_check_cond,
                                             const SCAN_OBJ_FUNCTION& scan_func) const {
    const base::Vec3 centre = scaner.GetPosition(true);
    // The size is read again on each round, so characters appended by the function are offered
    // too. Removing one at or before the current index would make the scan skip its successor.
    for (std::size_t i = 0; scan_func && i < world_.size(); ++i) {
        Character& target = *world_[i];
        if (is_check_cond && (SqrDistance(centre, target.GetPosition(true)) > Square(distance) ||
                              target.IsSpecialObj() || target.IsDie()))
            continue;
        if (target.GetClientLogicObj() && scan_func(scaner, target) == STOP_SCAN) return;
    }
}

void CharacterManager::AddNearPlayer(std::uint32_t unique_id) { AddOnce(m_NearPlayerList, unique_id); }
void CharacterManager::AddNearMonster(std::uint32_t unique_id) { AddOnce(m_NearMonsterList, unique_id); }

// The reduction never pushes a crowd below the limit from the settings, and smaller counts pass
// unchanged. With a limit of 8 and a reduction of 5, a count of 30 is first cut to 20 and gives
// 15, 10 gives 8, and 6 stays 6.
void CharacterManager::SetPlayerViewCount(std::uint16_t count) {
    constexpr int Most = 20;
    const SystemSetting& settings = SystemSetting::Instance();
    const int wanted = std::min<int>(count, Most), floor = static_cast<std::uint16_t>(settings.AvatarAmountLimit);
    m_PlayerViewCount =
        static_cast<std::uint16_t>(wanted < floor ? wanted : std::max(wanted - settings.AvatarAmountReduce, floor));
}

// Applies the row even if the index is the same as before, since the new table may hold other
// values there.
void CharacterManager::SetQualityData(ClientLogic::DBCList dbc) {
    m_QualityData = std::move(dbc);
    m_CurrentQualityIndex = CalculateQualityIndex();
    ApplyCurrentQuality();
}

// Takes the first row whose key reaches the count, so the rows must be in ascending order of keys.
// With keys 10, 20 and 30, 12 players give index 1. If no key is high enough, or the table is
// empty, the answer is 0.
int CharacterManager::CalculateQualityIndex() const {
    const auto row =
        std::ranges::find_if(m_QualityData, [&](auto& entry) { return entry.KeyInt >= GetNearPlayerCount(); });
    return row == m_QualityData.end() ? 0 : static_cast<int>(row - m_QualityData.begin());
}

void CharacterManager::ApplyCurrentQuality() {
    std::span<const std::int32_t> values;
    if (m_CurrentQualityIndex < std::ssize(m_QualityData))
        values = base::At(m_QualityData, m_CurrentQualityIndex).IntArray;
    // Turns per cent into a factor, 50 into 0.5. A row with fewer than two values, or no row at
    // all, gives 1 for both shares.
    const auto share = [&](std::size_t i) { return values.size() < 2 ? 1 : static_cast<float>(values[i]) * 0.01f; };
    if (EffectManager* effects = Man::Effect()) effects->SetEffectDynamicQuality(share(0));
    Engine::LodManager::Instance().SetGlobalLod(share(1));
    // Without a third value the former amount stays in force.
    if (values.size() > 2) m_DynamicHightQualityAmount = values[2];
}

void CharacterManager::HeartBeat_Quality(std::uint32_t tick) {
    constexpr std::uint32_t Interval = 3000;
    if (!m_QualityTimer.IsTimeout(tick, Interval, true)) return;
    const int index = CalculateQualityIndex();
    // Stores the new index and compares it with the old one in one step, so the settings are
    // touched only when the row changes.
    if (std::exchange(m_CurrentQualityIndex, index) != index) ApplyCurrentQuality();
}

void CharacterManager::SetModelMask(int mask) {
    m_ModelMask = mask;
    CheckModelMaskChange();
}

void CharacterManager::SetModelMaskGloble(int mask) {
    m_ModelGlobleMask = mask;
    CheckModelMaskChange();
}

// Compares the union of both masks, not each alone. If the player's own mask is 1 and the global
// one 3, clearing his own still leaves 3, and no model is rebuilt.
void CharacterManager::CheckModelMaskChange() {
    if (std::exchange(m_LastModelMask, CalculateCurrentMask()) == CalculateCurrentMask()) return;
    ForEachCharacter([](Character& character) {
        if (character.IsOthersPlayer()) character.UpdateModelList();
    });
}

// The flag is kept because CreateChar and ReturnMainPlayer apply it to characters that arrive
// later.
void CharacterManager::SetAllCharacterVisible(bool is_visible) {
    m_AllCharacterVisible = is_visible;
    ForEachCharacter([&](Character& character) {
        if (!character.IsForbidStoryHide()) character.SetVisible(is_visible);
    });
}

// Walks `world_` itself and not a copy, so UpdateShadow must not make or remove characters.
void CharacterManager::RefreshModelShadow() {
    for (Character* character : world_)
        if (character->IsPlayer()) static_cast<CharacterPlayer*>(character)->UpdateShadow();
}

void CharacterManager::EnableMonsterDetail(bool enable) {
    for (const Character* character : world_)
        if (auto* avatar = character->BoundAvatar(); avatar && character->IsMonster())
            avatar->ActionPlayer().SetEnableDetailGloble(enable);
}

// Does nothing when the player, his avatar or the component is absent. SetUpAvatar adds the
// component for the main player alone.
void CharacterManager::EnablePlayerFootStep(bool enable) {
    auto* avatar = m_MainPlayer ? m_MainPlayer->BoundAvatar() : nullptr;
    if (auto* steps = avatar ? avatar->GetInterfaceObject<Engine::AvatarFootStep>() : nullptr)
        steps->ActiveRender(enable);
}

// No id means the present map. A map without an entry gets a default panel, whose three values are
// all -1.
HeadFatiguePanel CharacterManager::FatiguePanel(std::optional<int> map_id) const {
    const auto found = m_HeadFatiguePanelID.find(map_id ? *map_id : StageManager::Instance().GetMapID());
    return found == m_HeadFatiguePanelID.end() ? HeadFatiguePanel() : found->second;
}

void CharacterManager::SetSkillPosList2(ClientLogic::SKILL_POS skillpos, int index, int znum) {
    constexpr int Most = 255; // far more than there are positions
    // Checked before anything changes, so a refused call leaves the order as it was. A negative
    // `znum` fails too, since an index of 0 or more is never below it.
    if (index < 0 || index >= znum || znum > Most) throw base::IndexOutOfRange("no such place in the order of skills");
    // Another count discards all positions set so far, so after going from 3 to 4 each of them has
    // to be set again.
    if (znum != std::ssize(skill_pos_list)) skill_pos_list.assign(static_cast<std::size_t>(znum), {});
    base::At(skill_pos_list, index) = skillpos;
}

// Copies into the one object that is kept, so a reference from GetOtherPlayerInfo stays valid but
// shows the new contents.
void CharacterManager::SetOtherPlayerInfo(const ClientLogic::PDOtherPlayerInfoResult& info) {
    m_OtherPlayerInfo->CopyFrom(info);
}

} // namespace Client
