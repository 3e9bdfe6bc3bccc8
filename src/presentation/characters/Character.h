#pragma once

#include "common/objects/ObjLogicBox.h"
#include "logic/support/EventBox.h"
#include "presentation/avatar/CsCharacter.h"
#include "presentation/characters/CharacterTypes.h"

namespace ClientLogic {
class ClientLogicObj;
class ClientMainPlayer;
class ClientObj;
} // namespace ClientLogic

namespace Client {

/// Stand-in: what the player sees of an object of the game server. It knows that object by its id only.
class Character : public Engine::Characters::CsCharacter {
public:
    explicit Character(CCHAR_TYPE type);

    CCHAR_TYPE GetCharType() const { return m_CharType; }
    bool IsMainPlayer() const override { return m_CharType == CCHAR_MAIN_PLAYER; }
    bool IsPlayer() const override { return IsMainPlayer() || IsOthersPlayer(); }
    bool IsOthersPlayer() const override { return m_CharType == CCHAR_PLAYER; }
    bool IsRealMonster() const override { return m_CharType == CCHAR_MONSTER; }
    bool IsNpc() const override { return m_CharType == CCHAR_NPC; }
    bool IsMonster() const override { return IsRealMonster() || IsNpc(); }
    bool IsMagicObj() const override { return m_CharType == CCHAR_SPECIAL_OBJ; }
    bool IsCollectObj() const override { return m_CharType == CCHAR_COLLECT_OBJ; }
    bool IsForceFieldObj() const override { return m_CharType == CCHAR_FORCE_FIELD; }
    bool IsSpecialObj() const override { return IsMagicObj() || IsCollectObj() || IsForceFieldObj(); }
    bool IsDisplayBox() const override { return m_CharType == CCHAR_DISPLAY_BOX; }
    /// Whether stories may not hide it.
    virtual bool IsForbidStoryHide() const { return false; }
    bool IsVisible() const { return m_Visible; }
    void SetVisible(bool is_visible);

    // Null once the server has taken it away.
    base::Ref<ClientLogic::ClientObj> GetLogicObj() const;
    base::Ref<ClientLogic::ClientLogicObj> GetClientLogicObj() const;
    /// Dresses the body anew, in what the server knows and the player wants to see.
    virtual void UpdateModelList() {}
    /// To the speed and the place that the server knows.
    void UpdateMoveSpeed();

    Common::ObjLogicBox& GetLogicBox() { return m_LogicBox; }
    /// Null for a logic that the character lacks.
    template<class T>
    T* GetLogic(int logic_id) const {
        return dynamic_cast<T*>(m_LogicBox.GetLogic(logic_id));
    }
    ClientLogic::EventBox& GetEventBox() { return m_EventBox; }
    /// Tells the logics.
    void DoEvent(CHARACTGER_EVENT event, const base::ObjectRef& obj = {},
                 std::int32_t arg1 = ClientLogic::EventBox::NoArg1,
                 std::uint64_t arg2 = ClientLogic::EventBox::NoArg2) {
        m_EventBox.DoEvent(static_cast<std::uint32_t>(event), obj, arg1, arg2);
    }

private:
    CCHAR_TYPE m_CharType;
    bool m_Visible = true;
    Common::ObjLogicBox m_LogicBox{LOGIC_CHARACTER_END};
    ClientLogic::EventBox m_EventBox{static_cast<int>(CHARACTGER_EVENT::CHARACTER_EVENT_END)};
};

/// The player's own character.
class CharacterMainPlayer final : public Character {
public:
    CharacterMainPlayer() : Character(CCHAR_MAIN_PLAYER) {}

    ClientLogic::ClientMainPlayer& GetLogicMainPlayer() const;
    /// What the area allows where the player stands; values are counted as bits.
    void SetAreaMask(int mask) { m_AreaMask = mask; }
    bool ContainsAreaMask(int value) const;

    /// Whether the server may hear of its moves.
    void CanSendMove(bool canSend) { m_CanSendMove = canSend; }
    bool IsSendingMoves() const { return m_CanSendMove; }
    /// Tells the server that it stands still.
    void SendMoveEnd() const;

private:
    int m_AreaMask = 0;
    bool m_CanSendMove = true;
};

/// How a character moves.
class CharacterMoveLogic final : public Common::ICharacterLogic {
public:
    void Create(Character* owner) override { m_Owner = owner; }
    bool Init() override { return true; }
    void CleanUp() override {}
    void PreLoad() override {}
    void OnLoad() override {}
    void HeartBeat(std::uint32_t /*tick*/) override {}
    bool IsEnableHeartBeart() override { return false; }

    /// Stops where it is. The server hears of it when the main player was under way.
    void MoveEnd();

private:
    Character* m_Owner = nullptr;
};

} // namespace Client
