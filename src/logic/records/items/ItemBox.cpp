/*
 * Keeps items in a fixed number of slots, and carries boxes and positions to and from packets. A
 * slot takes a new item through Add only while its valid time hasn't passed and it is empty, so
 * the times must be set or read before anything can be added. Size, reading and writing share one
 * layout and have to change together. The slots' own numbers are handled through one common list
 * of members.
 */
#include "logic/records/items/ItemBox.h"

#include "logic/support/TimeAPI.h"
#include "logic/wire/RecordOperations.h"

namespace ClientLogic {

void BOX_POS::Read(PacketStream& stream) {
    Record::Read(stream);
    // The fields take 4 + 1 bytes; the three skipped here complete the 8 that GetPacketSize
    // promises.
    stream.Take(3);
}

void BOX_POS::Write(PacketStream& stream) const {
    Record::Write(stream);
    // Two written zeros and the literal's own terminator make the three bytes.
    stream.WriteBytes("\0\0", 3);
}

DItemBox::DItemBox(int32_t max_num)
    : m_Item(max_num), m_ValidTime(max_num), m_Exp(max_num), m_Level(max_num), m_Star(max_num), m_Stage(max_num) {}

void DItemBox::Add(const DItem& item, uint32_t pos) {
    // The time check also rules out positions outside the box, so Get can't be null here. An item
    // that doesn't fit is dropped without notice.
    if (IsValidIdx(pos, TimeAPI::GetTime()) && !std::as_const(*this).Get(pos)->IsValid()) m_Item[pos].CopyFrom(item);
}

uint32_t DItemBox::Add(const DItem& item) {
    const uint32_t now = TimeAPI::GetTime();
    for (int32_t i = 0; i < GetMaxNum(); ++i) {
        if (!IsValidIdx(i, now) || std::as_const(m_Item)[i].IsValid()) continue;
        m_Item[i].CopyFrom(item);
        return i;
    }
    return INVALID_ID;
}

// INVALID_ID as the GUID skips the comparison; then even an empty slot answers true.
bool DItemBox::Remove(uint32_t idx, uint64_t item_guid) {
    DItem* item = Get(idx);
    if (!item || (item_guid != INVALID_ID && item->ItemGUID != item_guid)) return false;
    item->CleanUp();
    return true;
}

// Unlike Add, this overwrites whatever the slot holds and ignores its valid time.
bool DItemBox::Update(uint32_t idx, const DItem& item) {
    if (!Has(idx)) return false;
    m_Item[idx].CopyFrom(item);
    return true;
}

uint16_t DItemBox::GetValidNum() const {
    uint16_t num = 0;
    for (int32_t i = 0; i < GetMaxNum(); ++i) num += m_Item[i].IsValid();
    return num;
}

int32_t DItemBox::GetIdleNum() const {
    const uint32_t now = TimeAPI::GetTime();
    int32_t num = 0;
    // The last second counts: a slot valid until 100 is usable at 100 but not at 101.
    for (int32_t i = 0; i < GetMaxNum(); ++i) num += m_ValidTime[i] >= now && !m_Item[i].IsValid();
    return num;
}

int32_t DItemBox::GetSlotNum() const {
    const uint32_t now = TimeAPI::GetTime();
    return static_cast<int32_t>(
        std::count_if(m_ValidTime.begin(), m_ValidTime.end(), [&](uint32_t time) { return time >= now; }));
}

void DItemBox::FindGroup(uint32_t item_id, ItemSlotList& output) const {
    for (int32_t i = 0; i < GetMaxNum(); ++i) {
        const DItem& item = m_Item[i];
        if (item.IsValid() && item.ItemID == item_id) output.push_back({static_cast<uint32_t>(i), &item});
    }
}

int32_t DItemBox::GetItemCount(uint32_t item_id) const {
    int32_t count = 0;
    for (int32_t i = 0; i < GetMaxNum(); ++i) {
        const DItem& item = m_Item[i];
        if (item.IsValid() && item.ItemID == item_id) count += item.StackCount;
    }
    return count;
}

// Hands out member pointers, so that cleaning, copying, measuring, reading and writing all cover
// the same lists. Their order is that of the packet.
template<class Visit>
void DItemBox::EachNumberList(Visit visit) {
    visit(&DItemBox::m_ValidTime);
    visit(&DItemBox::m_Exp);
    visit(&DItemBox::m_Level);
    visit(&DItemBox::m_Star);
    visit(&DItemBox::m_Stage);
}

void DItemBox::CleanUp() {
    m_Item.CleanUp();
    // A valid time of 0 is before the present, which closes every slot until SetValidTime or Read.
    EachNumberList([&](auto list) { (this->*list).CleanUp(0); });
}

void DItemBox::CopyFrom(const DItemBox& src) {
    m_Item.CopyFrom(src.m_Item);
    EachNumberList([&](auto list) { (this->*list).CopyFrom(src.*list); });
}

uint32_t DItemBox::GetPacketSize() const {
    // Measured once on an empty item, so every item must travel in the same size.
    static const uint32_t itemSize = DItem().GetPacketSize();
    uint32_t size = 2 + (GetMaxNum() + 7) / 8 + GetValidNum() * itemSize;
    EachNumberList([&](auto list) { size += (this->*list).GetPacketSize(); });
    return size;
}

// The number of items, a bit for each slot that holds one, the items, and then the numbers of all slots.
void DItemBox::Read(PacketStream& stream) {
    uint16_t items = 0;
    stream.Read(items);
    const uint8_t* filled = stream.Take((GetMaxNum() + 7) / 8);
    if (!filled) return;
    for (int32_t i = 0; i < GetMaxNum() && items > 0; ++i) {
        // Slot 10 is bit 2 of byte 1.
        if (!(filled[i / 8] >> i % 8 & 1)) continue;
        m_Item[i].Read(stream);
        --items;
    }
    EachNumberList([&](auto list) { (this->*list).Read(stream); });
}

void DItemBox::Write(PacketStream& stream) const {
    stream.Write<uint16_t>(GetValidNum());
    for (int32_t i = 0; i < GetMaxNum(); i += 8) {
        uint8_t filled = 0;
        // With 55 slots the last byte also asks for index 55; this counts on an empty item there,
        // which leaves the bit 0.
        for (int32_t bit = 0; bit < 8; ++bit) filled |= m_Item[i + bit].IsValid() << bit;
        stream.Write<uint8_t>(filled);
    }
    for (int32_t i = 0; i < GetMaxNum(); ++i)
        if (m_Item[i].IsValid()) m_Item[i].Write(stream);
    EachNumberList([&](auto list) { (this->*list).Write(stream); });
}

template class Record<BOX_POS>;
template class Record<PlayerEquipBoxAll>;

} // namespace ClientLogic
