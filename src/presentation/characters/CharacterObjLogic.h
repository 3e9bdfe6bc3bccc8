#pragma once

#include "presentation/characters/Character.h"

namespace Client {

/// Base of a character's logics. One is made once for a pooled character, and serves it in all its lives.
class CharacterObjLogic : public Common::ICharacterLogic, public base::Tracked {
public:
    explicit CharacterObjLogic(Character& owner) : m_Owner(owner) {}
    bool Init() override { return true; }
    void CleanUp() override {}
    void Create(Character* /*owner*/) override {}
    void PreLoad() override {}
    void OnLoad() override {}
    void HeartBeat(std::uint32_t /*tick*/) override {}
    bool IsEnableHeartBeart() override { return true; }

    bool OwnerIsPlayer() const { return m_Owner.IsPlayer(); }
    bool OwnerIsMonster() const { return m_Owner.IsMonster(); }
    bool OwnerIsSpecialObj() const { return m_Owner.IsMagicObj() || m_Owner.IsCollectObj(); }
    /// Null when the owner is no T.
    template<class T>
    T* GetOwner() const {
        return dynamic_cast<T*>(&m_Owner);
    }

protected:
    /// What an event of the owner brings along.
    struct Event {
        std::int32_t arg1;
        std::uint64_t arg2;
        const ClientLogic::Args* ext_arg;
    };
    /// For good. The handler takes an Event, or nothing.
    template<class Logic, class... A>
    void Subscribe(CHARACTGER_EVENT event, void (Logic::*handler)(A...)) {
        m_Owner.GetEventBox().AddEventHandler(
            static_cast<std::uint32_t>(event),
            [logic = static_cast<Logic*>(this), handler](const base::ObjectRef&, std::int32_t arg1, std::uint64_t arg2,
                                                         ClientLogic::Args* ext_arg) {
                if constexpr (sizeof...(A) == 0)
                    (logic->*handler)();
                else
                    (logic->*handler)(Event{arg1, arg2, ext_arg});
            });
    }

    Character& m_Owner;
};

/// Shows the quest mark over an NPC while the main player is near.
class CharacterBaseLogic final : public CharacterObjLogic {
public:
    explicit CharacterBaseLogic(Character& owner);

private:
    void OnNpcEnter();
    void OnNpcLeave();
};

} // namespace Client
