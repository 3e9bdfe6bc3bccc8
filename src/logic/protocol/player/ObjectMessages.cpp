/*
 * Implements the messages about objects in a scene, and the rules that read their state. An
 * object's flags and statuses are checked against two tables of forbidden bits to decide what it
 * may do. For player models, an update mask is made by walking Fields and comparing each field's
 * written bytes with those of another model. The mask's bits and the order of Fields must
 * therefore stay in step.
 */
#include "logic/protocol/player/ObjectMessages.h"

#include "logic/net/PacketPool.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

namespace {

// Which flags and statuses forbid what, a bit for each.
constexpr uint32_t Bits(std::initializer_list<int> bits) {
    // Bits({1, 4}) gives 2 + 16 = 18. Positions must lie between 0 and 31.
    uint32_t mask = 0;
    for (int bit : bits) mask |= 1u << bit;
    return mask;
}
// Indexed by behaviour; the bits are positions in BehaviorFlag. An empty entry forbids nothing, so
// behaviours 0 and 3 are open in any state.
constexpr uint32_t BehaviorRule[] = {
    Bits({}),     Bits({0, 1}), Bits({1, 4, 8, 9}), Bits({}),     Bits({1, 8}),
    Bits({1, 4}), Bits({1, 4}), Bits({1, 8}),       Bits({1, 8}), Bits({1, 4, 8}),
};
// Indexed by combat action, with bits for positions in CombatStatus.
constexpr uint32_t CombatRule[] = {
    Bits({2, 3, 4, 6}),       Bits({}), Bits({}), Bits({1}), Bits({0, 3, 4, 6}), Bits({0, 1, 3, 5, 6}),
    Bits({0, 1, 3, 4, 5, 6}),
};

// A single forbidden state that is set is enough to refuse. For CanMove, behaviour 2 fails on flag
// 1, 4, 8 or 9, and combat action 4 on status 0, 3, 4 or 6.
template<std::size_t N>
bool IsAllowed(const uint32_t (&rules)[N], uint8_t action, const CustomBitArray<>& states) {
    // An action beyond the table is refused, and the table is not read out of bounds.
    if (action >= N) return false;
    for (int32_t state = 0; state < states.GetMaxNum(); ++state)
        if (states.Get(state) && (rules[action] >> state & 1)) return false;
    return true;
}

// Gives the field's wire bytes, so that fields of different types can be compared in one way,
// without an operator for each.
template<class M>
std::string Written(const M& field) {
    std::array<uint8_t, 1024> buffer;
    PacketStream stream;
    stream.Init(buffer);
    detail::Writer{stream}("", field);
    return {buffer.begin(), buffer.begin() + stream.GetWriteSize()};
}

/// Sets the bits of a mask, which is the first field, for the fields behind it: the first one, and those that differ.
struct ChangeFlagger {
    CustomBitArray<>& mask;
    detail::Counterpart other;
    // Starts at -1 because the first field visited is the mask itself, which has no bit. ObjID
    // then gets 0, Role 1 and Sex 2, matching the OnBit numbers in Fields.
    int32_t bit = -1;

    template<class M, class... Marks>
    void operator()(const char*, const M& field, const Marks&...) {
        // Bit 0 is set without a comparison, as the receiver needs the id. Equal fields have their
        // bit cleared, so no flag from an earlier run is left.
        if (bit >= 0) mask.Set(bit, bit == 0 || Written(field) != Written(other.Of(field)));
        ++bit;
    }
};

} // namespace

PDLogicObjBaseInfo& PDLogicObjBaseInfo::GetIns() {
    static PDLogicObjBaseInfo instance;
    return instance;
}

void PDLogicObjBaseInfo::CopyChanged(const PDLogicObjBaseInfo& src) { CopyPresentFields(*this, src); }

const PDPlayerModelInfo& PDPlayerModelInfo::Default() {
    static const PDPlayerModelInfo instance;
    return instance;
}
void PDPlayerModelInfo::CopyChanged(const PDPlayerModelInfo& src) { CopyPresentFields(*this, src); }
// Against Default(), a VipLevel that fell from 3 to 0 is not flagged, as 0 is the initial value.
// Pass the earlier state to catch such a change.
void PDPlayerModelInfo::CreateUpdateFlag(const PDPlayerModelInfo& _default) {
    ChangeFlagger flagger{UpdateFlag, {*this, _default}};
    Fields(flagger);
}

bool PDLogicObjBaseInfo::CanBehavior(uint8_t behavior) const { return IsAllowed(BehaviorRule, behavior, BehaviorFlag); }
bool PDLogicObjBaseInfo::CanAction(uint8_t combat_action) const {
    return IsAllowed(CombatRule, combat_action, CombatStatus);
}

std::string PDLogicObjBaseInfo::ToString() const {
    std::string text;
    // Prints the values whether or not UpdateFlag marks them; the flags and statuses themselves
    // are left out.
    const auto line = [&text](const char* label, const std::string& value) { text += label + value + "\r\n"; };
    line("ObjID:", std::to_string(ObjID));
    line("MaxHP:", std::to_string(MaxHP));
    line("CurHP:", std::to_string(CurHP));
    line("StoreNum:", std::to_string(StoreNum));
    line("StoreMaxNum:", std::to_string(StoreMaxNum));
    line("Dir:", base::NumberText(Dir));
    line("DestPos:", DestPos.ToString());
    line("Level:", std::to_string(Level));
    line("Speed:", std::to_string(Speed));
    line("TempalteID:", std::to_string(TemplateID));
    line("ModelID:", std::to_string(ModelID));
    line("Branch:", std::to_string(Branch));
    line("Fighting:", std::to_string(Fighting));
    line("FormID:", std::to_string(FormID));
    return text;
}

// Those with IPacket are messages and are registered below. The others are only parts of messages
// and need no registration.
template class Record<PDLogicObjBaseInfo, IPacket>;
template class Record<ClientSkillSlotInfo>;
template class Record<ClientSkillSlotList>;
template class Record<ClientHorseInfo>;
template class Record<ClientHorseInfoList>;
template class Record<DSocialRelationPlayer>;
template class Record<DSocialPlayer>;
template class Record<PDPlayerModelInfo, IPacket>;
template class Record<PDNewPlayer, IPacket>;
template class Record<PDDeleteObj, IPacket>;
template class Record<PDError, IPacket>;
template class Record<PDPlayerShortDetail, IPacket>;
template class Record<PDPlayerDetail, IPacket>;
template class Record<ClientEffectParam>;
template class Record<PDNewMonster, IPacket>;
template class Record<ClientInterludeAction>;
template class Record<PDMonsterModelInfo, IPacket>;
template class Record<PDNewSpecialObj, IPacket>;
template class Record<PDNewDisplayBox, IPacket>;

void AddObjectMessages() {
    PacketRegister::Add<PDLogicObjBaseInfo, PDPlayerModelInfo, PDNewPlayer, PDDeleteObj, PDError, PDPlayerShortDetail,
                        PDPlayerDetail, PDNewMonster, PDMonsterModelInfo, PDNewSpecialObj, PDNewDisplayBox>();
}

} // namespace ClientLogic
