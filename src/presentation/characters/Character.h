#pragma once

#include "common/objects/ObjLogicBox.h"
#include "logic/support/EventBox.h"
#include "presentation/avatar/CsCharacter.h"
#include "presentation/characters/CharacterAction.h"

#include <vector>

namespace ClientLogic {
class ClientInterludeAction;
class ClientLogicObj;
class ClientMonster;
class ClientObj;
class ClientSpecialObj;
class EquipModelList;
} // namespace ClientLogic

namespace Client {

class CharacterCombatLogic;
class CharacterMoveLogic;
class CharacterUseSkillLogic;

/// What the player sees of an object of the game server: a body, what it is doing, and the logics that think for it.
/// It knows that object by its id only. Characters are pooled, and keep their logics from one life to the next.
class Character : public Engine::Characters::CsCharacter {
public:
    // One life: PreCreate, Create, Init, PreLoad, OnLoad, the beats, CleanUp.
    void PreCreate(std::uint32_t unique_id, int model_id, Engine::Characters::CsAvatar* avatar) override;
    /// The first call makes the logics.
    void Create() override;
    virtual void Init();
    virtual void PreLoad();
    virtual void OnLoad();
    void HeartBeat(std::uint32_t tick) override;
    /// Tells the server's object where the body has come to.
    bool HeartBeat_Move(std::uint32_t now_tick) override;
    void CleanUp() override;
    /// The character goes with its first beat after that many milliseconds.
    void DelayDestroy(std::uint32_t delay_time);

    virtual CHARACTER_DEFINE GetObjType() const { return CHARACTER_NONE; }
    CCHAR_TYPE GetCharType() const { return m_CharType; }
    void SetCharType(CCHAR_TYPE type) { m_CharType = type; }
    bool IsMainPlayer() const final { return m_CharType == CCHAR_MAIN_PLAYER; }
    bool IsPlayer() const final { return IsMainPlayer() || IsOthersPlayer(); }
    bool IsOthersPlayer() const final { return m_CharType == CCHAR_PLAYER; }
    bool IsRealMonster() const final { return m_CharType == CCHAR_MONSTER; }
    bool IsNpc() const final { return m_CharType == CCHAR_NPC; }
    bool IsMonster() const final { return IsRealMonster() || IsNpc(); }
    bool IsMagicObj() const final { return m_CharType == CCHAR_SPECIAL_OBJ; }
    bool IsCollectObj() const final { return m_CharType == CCHAR_COLLECT_OBJ; }
    bool IsForceFieldObj() const final { return m_CharType == CCHAR_FORCE_FIELD; }
    bool IsSpecialObj() const final { return IsMagicObj() || IsCollectObj() || IsForceFieldObj(); }
    bool IsDisplayBox() const final { return m_CharType == CCHAR_DISPLAY_BOX; }
    bool IsVehicle() const final;
    /// Whether it stands in a panel, and not in the world.
    bool GetIsUIRole() const { return m_IsUIRole; }
    void SetIsUIRole(bool is) { m_IsUIRole = is; }

    // The server's object. Null once the server has taken it away, and for one of another kind.
    base::Ref<ClientLogic::ClientObj> GetLogicObj() const { return GetLogicObj(GetUniqueID()); }
    base::Ref<ClientLogic::ClientLogicObj> GetClientLogicObj() const { return GetClientLogicObj(GetUniqueID()); }
    base::Ref<ClientLogic::ClientMonster> GetClientMonster() const;
    base::Ref<ClientLogic::ClientSpecialObj> GetClientSpecialObj() const;
    static base::Ref<ClientLogic::ClientObj> GetLogicObj(std::uint32_t unique_id);
    static base::Ref<ClientLogic::ClientLogicObj> GetClientLogicObj(std::uint32_t unique_id);

    /// The radius of that object, as it was when the character was made.
    float GetShape() const { return shape_; }
    /// Whether the player is kept from making it a target.
    bool IsForbidSelect() const { return HasClientConfig("C_FORBID_SELECT"); }

    // The bits of CCHAR_STATE.
    void SetState(std::uint32_t state) { m_CharState |= state; }
    void ResetState(std::uint32_t state) { m_CharState = state; }
    void ClearState(std::uint32_t state) { m_CharState &= ~state; }
    bool CheckState(std::uint32_t state) const { return (m_CharState & state) != 0; }
    bool IsDie() const { return CheckState(CCHAR_STATE_DEAD); }
    /// Notes that the server's object is in combat; never the opposite.
    void UpdateCobmatState();
    bool IsInTransimission() const;

    /// Ends what it is doing and begins something else; see CharacterAction for the parameters. A type without an
    /// action only ends the present one.
    void ChangeAction(int action_type, int param0 = -1, int param1 = -1, float param2 = 0, base::Vec3 param3 = {},
                      base::Vec3 param4 = {});
    /// The present action, which stays after its end. Null before the first.
    const Action::ActionBase* GetAction() const { return m_Action; }
    ACTION_DEFINE GetActionType() const { return m_Action ? m_Action->GetActionType() : ACTION_NONE; }
    CharacterAction& GetActionData() { return m_ActionData; }
    bool IsActionEnded() const { return m_ActionEnded; }
    void SetActionEnded(bool ended) { m_ActionEnded = ended; }

    /// Taken for the speed of whom the server hasn't told one.
    static constexpr float UsualSpeed = 8;
    /// In world units per second, as the server has it.
    float GetSpeed() const;
    void UpdateMoveSpeed() { SetMoveSpeed(GetSpeed()); }
    /// Has the server's object stand where the character does.
    void BringObjectAlong() const;
    /// At once, also out of an action that is moving its body.
    void PutTo(base::Vec3 place);
    /// Changes where a leap, or a flight from a blow, comes down.
    void MoveLanding(base::Vec3 place);

    /// Null, with an error in the log, before Create.
    Common::ObjLogicBox* GetLogicBox() const;
    /// Null for a logic that the character lacks; InvalidCast for one of another class.
    template<class T>
    T* GetLogic(int logic_id) const {
        Common::ICharacterLogic* logic = m_LogicBox && logic_id >= 0 ? m_LogicBox->GetLogic(logic_id) : nullptr;
        T* wanted = dynamic_cast<T*>(logic);
        if (logic && !wanted) throw base::InvalidCast("the character's logic is of another class");
        return wanted;
    }
    // Those that every character has.
    CharacterUseSkillLogic& UseSkillLogic() const;
    CharacterCombatLogic& CombatLogic() const;
    CharacterMoveLogic& MoveLogic() const;
    ClientLogic::EventBox& GetEventBox() { return m_EventBox; }
    /// Tells the logics.
    void DoEvent(CHARACTGER_EVENT event, const base::ObjectRef& obj = {},
                 std::int32_t arg1 = ClientLogic::EventBox::NoArg1, std::uint64_t arg2 = ClientLogic::EventBox::NoArg2,
                 ClientLogic::Args* ext_arg = nullptr) {
        m_EventBox.DoEvent(static_cast<std::uint32_t>(event), obj, arg1, arg2, ext_arg);
    }

    // Its looks.
    /// Gives it another model; 0 takes the body away.
    void CharacterUpdateAvator(int avatar_id, bool isShowHead);
    /// The body is hidden while it waits for a model.
    void ShowBody(bool show);
    bool GetIsShowHead() const { return m_IsShowHead; }
    /// Follows a change of the model that the server names.
    virtual void UpdateAvator() {}
    /// Dresses the body anew, in what the server knows and the player wants to see.
    virtual void UpdateModelList() {}
    /// Dresses the body in the clothes of any player of the scene.
    virtual void UpdateModelList(std::uint32_t /*unique_id*/, bool /*isUIModel*/) {}
    virtual void UpdateItemModel(std::uint32_t /*unique_id*/, int /*equip_slot*/,
                                 const ClientLogic::EquipModelList& /*model_list*/) {}
    virtual void DoRemoveFashionEffect() {}
    /// Attaches what shows of a piece of equipment.
    void AddModel(int equip_slot, int arm_point, int visual_id);
    void RemoveModel(int equip_slot);
    void RemoveModelList();
    /// Whether stories may not hide it.
    virtual bool IsForbidStoryHide() const { return false; }
    bool IsVisible() const { return m_Visible; }
    void SetVisible(bool is_visible);
    /// Null while it has none.
    RoleHeadPanel* HeadPanel() const { return BoundAvatar() ? BoundAvatar()->HeadPanel() : nullptr; }

    /// One of its standard motions, by ACTION_TYPE.
    void SetMotion_Template(int motion_id, float start_time) {
        SetMotion(Engine::Characters::PLAYER_MOTION_TEMPLATE, motion_id, start_time);
    }
    void SetMotion_Template(Engine::ACTION_TYPE motion_id, float start_time) {
        SetMotion_Template(static_cast<int>(motion_id), start_time);
    }
    void SetMotion_TestAction(int motion_id, float start_time) {
        SetMotion(Engine::Characters::PLAYER_MOTION_TEST_ACTION, motion_id, start_time);
    }
    /// On top of what it is doing.
    void SetMotion_CommonAction(int motion_id, float start_time) {
        SetMotion(Engine::Characters::PLAYER_MOTION_COMMON_ACTION, motion_id, start_time);
    }
    void SetMotion_DieAction(int motion_id, float start_time) {
        SetMotion(Engine::Characters::PLAYER_MOTION_DIE_ACTION, motion_id, start_time);
    }
    /// What the server says that a monster is in the middle of, if anything.
    void PlayInterlude(const ClientLogic::ClientInterludeAction& interlude);
    void SetIdleAnimation();
    void SetMoveAnimation();
    void SetDieAnimation();

protected:
    /// A switch in the row of a monster; false for other characters.
    bool HasClientConfig(std::string_view key) const;
    virtual std::unique_ptr<Common::ObjLogicBox> NewLogicBox() const;
    void OnLogicEventRegister() override;
    template<class Logic>
    void RegisterLogic(int logic_id) {
        m_LogicBox->RegisterLogic(logic_id, this, std::make_unique<Logic>(*this));
    }
    template<class Logic>
    Logic& OwnLogic(int logic_id) const {
        return static_cast<Logic&>(base::Deref(base::Deref(m_LogicBox).GetLogic(logic_id)));
    }

private:
    struct VisualModel {
        int equip_slot, arm_point;
    };

    std::uint32_t m_CharState = CCHAR_STATE_NORMAL;
    CharacterAction m_ActionData;
    const Action::ActionBase* m_Action = nullptr;
    bool m_ActionEnded = true;
    CCHAR_TYPE m_CharType = CCHAR_TYPE_NONE;
    bool m_Visible = true;
    bool m_IsUIRole = false;
    bool m_IsDelayDestroy = false;
    std::uint32_t m_DelayDestroyTime = 0;
    bool m_IsShowHead = true;
    bool isBodyShown_ = true, hasPlate_ = true; // the avatar counts its switches, so each is thrown only once
    float shape_ = 0;
    ClientLogic::EventBox m_EventBox{static_cast<int>(CHARACTGER_EVENT::CHARACTER_EVENT_END)};
    std::unique_ptr<Common::ObjLogicBox> m_LogicBox;
    std::vector<VisualModel> m_VisualModelList;
};

} // namespace Client
