#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace Client {
class Character;
}

namespace Common {

/// One concern of a character: skill use, combat, movement.
class ICharacterLogic {
public:
    virtual ~ICharacterLogic() = default;
    virtual bool Init() = 0;
    virtual void CleanUp() = 0;
    virtual void Create(Client::Character* owner) = 0;
    virtual void PreLoad() = 0;
    virtual void OnLoad() = 0;
    virtual void HeartBeat(std::uint32_t tick) = 0;
    /// Asked once, when the logic is registered.
    virtual bool IsEnableHeartBeart() = 0;
};

/// The logics of one character, by id.
class ObjLogicBox {
public:
    explicit ObjLogicBox(int max_logic_id) : m_Logic(static_cast<std::size_t>(max_logic_id)) {}
    virtual ~ObjLogicBox() = default;

    /// An id beyond the box is ignored. Each id is registered once.
    virtual void RegisterLogic(int logic_id, Client::Character* owner, std::unique_ptr<ICharacterLogic> logic);
    /// In the order of registration.
    virtual void HeartBeat(std::uint32_t tick);
    /// Null where there is none.
    virtual ICharacterLogic* GetLogic(int logic_id) const;
    // In the order of ids.
    virtual void CleanUp();
    virtual void Init();
    virtual void PreLoad();
    virtual void OnLoad();

private:
    template<class Operation>
    void ForEach(Operation operation);

    std::vector<std::unique_ptr<ICharacterLogic>> m_Logic;
    std::vector<ICharacterLogic*> m_HeartBeatLogic;
};

} // namespace Common
