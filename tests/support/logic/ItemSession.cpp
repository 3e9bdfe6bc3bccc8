/*
 * Prepares a session whose item and mall modules are real while other slots hold FakeGameplay,
 * with small tables and a player made to fit them. TellBag and TellNotice feed it server messages;
 * Moved and Boxes turn what it sent and what it holds into text for comparison.
 */
#include "support/logic/ItemSession.h"

#include "logic/protocol/player/PlayerMessages.h"
#include "support/logic/FakeGameplay.h"
#include "support/logic/WireBytes.h"

using namespace ClientLogic;

namespace {

// The fakes go first, so that the two modules registered after them take their own slots.
void UseItemModules() {
    FakeGameplay::Use();
    UseModule<ItemLogic>();
    UseModule<Logic::MallLogic>();
}

} // namespace

// The modules are chosen while session is built, and items is taken from it, so session has to be
// declared before items.
ItemSession::ItemSession() : session(UseItemModules), items(session.Get<ItemLogic>()) {
    tables.Add("ItemRule", R"(
        INT BOOL
        ID  CanStack
        1   1
        2   0)");
    // 500 and 501 follow the stacking rule 1. 502 has rule 2 and must not stack despite its
    // maximum of 20, and 503 names a rule 9 that ItemRule lacks.
    tables.Add("Item", R"(
        INT INT    BYTE BYTE     BYTE     BYTE  BYTE    BYTE       INT
        ID  RuleID Type SubType1 SubType2 Level Quality DefaultBox MaxStackNum
        500 1      1    4        2        3     4       2          20
        501 1      1    4        3        3     5       2          20
        502 2      1    5        2        3     5       6          20
        503 9      1    4        2        3     5       2          20
        600 2      8    2        -        1     3       14         1
        601 2      8    1        -        1     3       13         1)");
    // Rows differ in one hurdle each for the player below, who has level 39 and role 1: 1000001
    // needs level 40, 1000002 is for role 2 and 1000003 needs situation 7.
    tables.Add("Equip", R"(
        INT     INT    BYTE BYTE      BYTE INT       INT           BYTE
        ID      RuleID Type EquipSlot Role NeedLevel NeedSituation DefaultBox
        1000001 2      0    3         255  40        -             2
        1000002 2      0    0         2    1         -             2
        1000003 2      0    0         1    1         7             2
        1000004 2      0    255       255  1         -             2
        1000010 2      0    10        255  1         -             2
        1000012 2      0    12        255  1         -             2
        1000013 2      0    13        255  1         -             2)");
    tables.Add("Spirit", R"(
        INT INT  INT   INT       INT
        ID  Type Level InsetType Openlv
        1   1    0     7         3
        2   2    0     2         3)");

    session.EnterScene();
    // One level short of the 40 that 1000001 asks for.
    session.Player().SetLevel(39);
    // Changes a copy and puts it back whole, so the other looks stay as they were.
    PDPlayerModelInfo looks = session.Player().GetModelInfo();
    looks.Role = 1;
    session.Player().SetModelInfo(looks);
    // Collects the shown positions in order, parted by blanks. The callback holds this, so the
    // object must stay where it is.
    session.graphics.Watch<BOX_POS>([this](const BOX_POS& pos) { shown += (shown.empty() ? "" : " ") + Show(pos); });
}

void ItemSession::Fill(DItemBox& box, const Slots& content, uint32_t open) {
    box.CleanUp();
    // Opens slots 0 to open - 1. This comes after CleanUp, which empties the box, and before the
    // items go in.
    for (uint32_t slot = 0; slot < open; ++slot) box.SetValidTime(slot, INVALID_ID);
    for (const auto& [slot, item] : content) box.Update(slot, item);
}

std::string ItemSession::TellBag(const Slots& content) {
    PDGetBagResult result;
    // Ten open slots, 0 to 9.
    Fill(result.Bag, content, 10);
    return session.Tell(result);
}

std::string ItemSession::TellNotice(uint8_t type, uint16_t prop_id, int32_t val, int32_t val2) {
    PDPlayerToClientSC notice;
    notice.Type = type;
    notice.PropID = prop_id;
    notice.Val = val;
    notice.Val2 = val2;
    return session.Tell(notice);
}

std::string ItemSession::Moved() {
    const std::string sent = session.Sent();
    PDSwapItem move;
    // The prefix has 4 characters, and a whole move is 16 bytes. Anything else is returned as it
    // was sent, so a failed comparison shows it.
    if (!sent.starts_with("545:") || ReadFrom(move, sent.substr(4)) != 16) return sent;
    return Show(move.Source) + ">" + Show(move.Target);
}

std::string ItemSession::Boxes() {
    std::string text = Written(items.GetPlayerEquipBox()) + Written(items.GetFashionBox()) +
                       Written(items.GetPlayerDBSpiritBox()) + Written(items.GetWishBox()) +
                       Written(items.GetSuitBox()) + Written(items.GetPlayerLotteryBox()) +
                       Written(items.GetPlayerDBShopBox());
    // Types without a box are skipped. The order is fixed, so texts from before and after a step
    // can be compared.
    for (int32_t type = 0; type < ItemBoxType::End; ++type)
        if (const DItemBox* box = items.GetItemBox(type)) text += Written(*box);
    return text;
}
