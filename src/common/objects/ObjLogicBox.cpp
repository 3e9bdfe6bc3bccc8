/*
 * Keeps a character's logics in slots by id and passes lifecycle calls on to the filled ones.
 * Registration also enters those that want heartbeats in a second list, which doesn't own them, so
 * a tick skips the rest.
 */
#include "common/objects/ObjLogicBox.h"

#include "base/Error.h"

namespace Common {

void ObjLogicBox::RegisterLogic(int logic_id, Client::Character* owner, std::unique_ptr<ICharacterLogic> logic) {
    if (logic_id >= std::ssize(m_Logic)) return;
    auto& slot = base::At(m_Logic, logic_id);
    if (slot) throw base::InvalidOperation("logic " + std::to_string(logic_id) + " is registered already");
    // Runs before the slot is filled: if it throws, the box stays unchanged and the id remains
    // free.
    base::Deref(logic).Create(owner);
    slot = std::move(logic);
    if (slot->IsEnableHeartBeart()) m_HeartBeatLogic.push_back(slot.get());
}

void ObjLogicBox::HeartBeat(std::uint32_t tick) {
    for (ICharacterLogic* logic : m_HeartBeatLogic) logic->HeartBeat(tick);
}

ICharacterLogic* ObjLogicBox::GetLogic(int logic_id) const {
    return logic_id >= std::ssize(m_Logic) ? nullptr : base::At(m_Logic, logic_id).get();
}

// Results are dropped, so an Init that returns false doesn't keep the later logics from theirs.
template<class Operation>
void ObjLogicBox::ForEach(Operation operation) {
    for (const auto& logic : m_Logic)
        if (logic) (logic.get()->*operation)();
}

void ObjLogicBox::CleanUp() { ForEach(&ICharacterLogic::CleanUp); }
void ObjLogicBox::Init() { ForEach(&ICharacterLogic::Init); }
void ObjLogicBox::PreLoad() { ForEach(&ICharacterLogic::PreLoad); }
void ObjLogicBox::OnLoad() { ForEach(&ICharacterLogic::OnLoad); }

} // namespace Common
