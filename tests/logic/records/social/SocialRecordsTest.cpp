/*
 * Checks team, guild, friend, mail and rank records: their byte layouts first, then the lookups
 * and bookkeeping on top. A member who leaves a team becomes a hole, so the others keep their
 * positions, and whether a list reuses an entry as a hole depends on the entry's type. Searches
 * report a miss with null, 255 or -1, depending on what they return. The guild test that needs a
 * creation time sets the shared clock by hand and gives it back at its end.
 */
#include "base/Clock.h"
#include "logic/records/activities/RankRecords.h"
#include "logic/records/social/FriendRecords.h"
#include "logic/records/social/GuildRecords.h"
#include "logic/records/social/MailRecords.h"
#include "logic/records/social/TeamRecords.h"
#include "logic/support/TimeAPI.h"
#include "support/logic/RecordLayout.h"

using namespace ClientLogic;

TEST(SocialRecords, Layouts) {
    EXPECT_LAYOUT(TEAM_KEY, 4, "FF*4");
    EXPECT_LAYOUT(MemberRealInfo, 37, "00*4 01000000 00*29");
    EXPECT_LAYOUT(MemberInfo, 194,
                  "FF*16 00 FFFF 00*8 FF*2 00*56 FF  00*4 01000000 00*29  FF*6  00*55 FF*10"); // equipment, fashions
    EXPECT_LAYOUT(TeamData, 23, "FF*9 FF*4 FF*4 FF FFFF 00*3");
    EXPECT_LAYOUT(RecruitOwner, 78, "FF*16 00*56 0100 FF*4");
    EXPECT_LAYOUT(RecruitAttrib, 50, "FF*4 0100 C800 00*4 A0860100 00 FF 00*32");
    // One byte, then the patterns of a RecruitOwner and a RecruitAttrib: 1 + 78 + 50 = 129.
    EXPECT_LAYOUT(RecruitInfo, 129, "00  FF*16 00*56 0100 FF*4  FF*4 0100 C800 00*4 A0860100 00 FF 00*32");

    EXPECT_LAYOUT(DFriendRelation, 14, "FF*9 00 FF*4");

    EXPECT_LAYOUT(GUILD_MEMBER, 112, "FF*8 04 00*12 00*2 FF 00*18 00*56 FF*8 0100 00*4");
    EXPECT_LAYOUT(GUILD_RECRUIT_DATA, 8, "01 00*7");
    EXPECT_LAYOUT(GUILD_APPLICANT, 12, "FF*8 00*4");
    EXPECT_LAYOUT(GUILD_BUILD_DATA, 6, "0100 00*4");
    EXPECT_LAYOUT(DSubject, 6, "00*6");
    EXPECT_LAYOUT(PendRedPacketInfo, 19, "FF*13 00*6");
    EXPECT_LAYOUT(RedPacketMemberInfo, 12, "FF*8 00*4");
    EXPECT_LAYOUT(RedPacketInfo, 47, "00*33 FF*12 00*2");
    EXPECT_LAYOUT(DGuild, 201, "FF*8 00*65 00*11 FF*80  00  01 00*7  00*4 00 00*12 00 00*4 00*6");
    EXPECT_LAYOUT(DBPlayerGuildBox, 1, "00");

    EXPECT_LAYOUT(InputRankValue, 43, "FF*35 00*8");
    EXPECT_LAYOUT(PDRankRewardInfo, 7, "FF*6 00");

    EXPECT_LAYOUT(MailItemInfo, 117, "FF*12 00*2 FF*4  00*3 FF*4  00*5  FF*5 00*25  FF*8 00*40  00  FF*8");
    EXPECT_LAYOUT(DMailInfo, 112, "FF*16 00*56 FF*19 00  00 0000 00  00*10 FF 00 00*4");
}

TEST(TeamRecords, AKeyHoldsKindAndValue) {
    const TEAM_KEY key(1, 1001);
    // Two 16-bit numbers, low byte first: 1 is 0100, and 1001 or 0x03E9 is E903.
    EXPECT_EQ(Written(key), Hex("0100E903"));
    EXPECT_EQ(key.ToString(), "1,1001");
    EXPECT_TRUE(key == TEAM_KEY(1, 1001));
    EXPECT_FALSE(TEAM_KEY().IsValid());
    EXPECT_EQ(TEAM_KEY().GetValue(), 0xFFFF);
}

TEST(TeamRecords, HitPointsCountTheBarsInStore) {
    MemberRealInfo info;
    EXPECT_EQ(info.GetHPPct(), 0);
    info.HP = 500;
    info.MaxHP = 2'000'000'000;
    info.StoreNum = info.MaxStoreNum = 3;
    // Each stored bar adds a full MaxHP: 500 + 3 * 2000000000. The maximum counts the current bar
    // too, 4 * 2000000000. Both need 64 bits.
    EXPECT_EQ(info.GetRealHP(), 6'000'000'500);
    EXPECT_EQ(info.GetRealMaxHP(), 8'000'000'000);
    // A negative store counts as none; otherwise the result would drop below the current HP.
    info.StoreNum = -2;
    EXPECT_EQ(info.GetRealHP(), 500);
}

TEST(TeamRecords, MembersKeepTheirPlaces) {
    TeamData team;
    MemberInfo member;
    for (uint64_t guid = 1; guid <= 6; ++guid) {
        member.MemberID = guid;
        member.ObjID = static_cast<uint32_t>(guid + 100);
        team.MemberList.Update(static_cast<int32_t>(guid - 1), member);
    }
    team.LeaderPos = 5; // beyond those that may lead
    EXPECT_EQ(team.GetLeader(), nullptr);
    EXPECT_FALSE(team.IsLeader(6));
    // GetLeaderGUID takes the position as it is, while GetLeader and IsLeader refuse position 5.
    EXPECT_EQ(team.GetLeaderGUID(), 6u);
    team.LeaderPos = 0;
    EXPECT_TRUE(team.IsLeader(1));
    // A 32-bit argument is looked up as ObjID, here the GUID plus 100, so 103 finds member 3.
    EXPECT_EQ(team.FindMemberInfo(103u)->MemberID, 3u);

    EXPECT_TRUE(team.DelMember(3));
    EXPECT_FALSE(team.DelMember(3));
    EXPECT_FALSE(team.DelMember(INVALID_ID));
    // GetSize counts the hole that member 3 left, GetValidNum doesn't, and member 4 stays at
    // position 3.
    EXPECT_EQ(team.MemberList.GetSize(), 6);
    EXPECT_EQ(team.GetValidNum(), 5);
    EXPECT_EQ(team.FindMemberPos(3), 255);
    EXPECT_EQ(team.FindMemberPos(4), 3);
}

TEST(GuildRecords, PostsFollowThePosition) {
    DGuild guild;
    GUILD_MEMBER member;
    member.CharGUID = 7;
    // Moves the member to a position and draws the ten posts, with an x where GUID 7 holds one.
    // The guild is kept between calls, so a single x also proves that the former post was given
    // up.
    const auto heldPosts = [&](uint8_t position) {
        member.Position = position;
        guild.UpdateOfficer(member);
        std::string posts;
        for (uint64_t post : {guild.Leader, guild.Manager0, guild.Manager1, guild.Manager2, guild.Manager3,
                              guild.Manager4, guild.Manager5, guild.Manager6, guild.Manager7, guild.Manager8})
            posts += post == 7 ? 'x' : '-';
        return posts;
    };
    // Position 2 is the third post. Position 4 has no post, so the positions behind it move up by
    // one: 5 is the fifth post and 10 the tenth.
    EXPECT_EQ(heldPosts(2), "--x-------");
    EXPECT_EQ(heldPosts(5), "----x-----");
    EXPECT_EQ(heldPosts(10), "---------x");
    EXPECT_EQ(heldPosts(11), "----------");
    EXPECT_EQ(heldPosts(0), "x---------");
    EXPECT_EQ(heldPosts(4), "----------");
}

TEST(GuildRecords, MembersAreFoundBeyondTheCount) {
    base::Clock::SetManual(0, 0);
    TimeAPI::Reset(1000, 0);
    DGuild guild;
    GUILD_MEMBER founder;
    founder.CharGUID = 7;
    guild.OnCreate(9, 2, "名字", 7, founder);
    EXPECT_EQ(guild.CreateTime, 1000u);
    EXPECT_EQ(guild.MemberNum, 1);
    // Placed without raising MemberNum. The search still finds it, but the packet size below
    // covers just the one counted member, 201 + 112.
    guild.MemberList[150].CharGUID = 8;
    int32_t index = 0;
    EXPECT_EQ(guild.GetMember(8, index), &guild.MemberList[150]);
    EXPECT_EQ(index, 150);
    EXPECT_EQ(guild.GetMember(INVALID_ID, index), nullptr);
    EXPECT_EQ(index, -1);
    EXPECT_EQ(guild.GetPacketSize(), 201u + 112);

    // There is no building 4, so this changes nothing. For building 3 the level keeps its low 16
    // bits: 0x10002 becomes 2.
    guild.ChangeBuildLevel(4, 3);
    guild.ChangeBuildLevel(3, 0x10002);
    EXPECT_EQ(guild.GetBuildData(3)->Level, 2);
    EXPECT_EQ(guild.GetBuildData(4), nullptr);
    EXPECT_EQ(guild.GetMaterialData(3), 0);
    // A failed EXPECT doesn't leave the test, so the clock is handed back even then.
    base::Clock::SetAutomatic();
}

TEST(GuildRecords, OnlyInvalidRedPacketsAreAlike) {
    CustomArray<PendRedPacketInfo, 5> list;
    PendRedPacketInfo packet;
    packet.CharGUID = 1;
    packet.Price = packet.Num = 5;
    list.Add(packet);
    // An equal copy isn't found, but the element itself is, so a search needs the entry from the
    // list and not a lookalike.
    EXPECT_EQ(list.Find(packet), -1);
    EXPECT_EQ(list.Find(list[0]), 0);
    list[0].Num = 0; // no longer valid, and so a hole
    EXPECT_EQ(list.Add(packet), 0);
    CustomArray<GUILD_APPLICANT, 5> applicants;
    // A blank applicant isn't taken for a hole, so the second one goes behind it.
    applicants.Add({});
    EXPECT_EQ(applicants.Add({}), 1);
}

TEST(SocialRecords, DebugTexts) {
    GUILD_RECRUIT_DATA data;
    data.Bulletin.SetString("来");
    EXPECT_EQ(data.ToString(), "RecruitType:1PlayerLevel:0PlayerFighting:0Bulletin:来");
    EXPECT_EQ(DSubject().ToString(), "Score:0,Num:0");
    EXPECT_EQ(DFriendRelation().ToString(), "CharGUID:18446744073709551615Role:255Sex:0");
}

TEST(MailRecords, AttachmentsCountTo) {
    DMailInfo mail;
    mail.MailItemList.Add(MailItemInfo());
    // The count decides, not the content: even a blank attachment is returned.
    EXPECT_NE(mail.GetMailItemInfo(0), nullptr);
    EXPECT_EQ(mail.GetMailItemInfo(1), nullptr);
    mail.Title.SetString(std::string(40, 'a'));
    // The title is cut from 40 letters to 33, which come on top of the 112 bytes of an empty mail
    // and the 117 of its attachment.
    EXPECT_EQ(mail.GetPacketSize(), 112u + 117 + 33);
}
