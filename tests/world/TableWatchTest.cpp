/*
 * Builds the same tables twice, with the value 1 and then 2, and asks three places for what they
 * made of them. In the second round each has to answer with the new value, so nothing made from
 * the first set may be served again.
 */
#include "logic/config/TableWatch.h"

#include "base/Format.h"
#include "base/Statics.h"
#include "render/effects/ShaderData.h"
#include "support/logic/ConfigTables.h"
#include "ui/text/GUIToolkit.h"
#include "world/battle/ClientDamageManager.h"

namespace {

TEST(TableWatchTest, WhatIsMadeFromTablesIsMadeAnewFromTheNextOnes) {
    for (const int value : {1, 2}) {
        ConfigTables tables;
        const auto add = [&](const char* name, const char* source) { tables.Add(name, base::Format(source, value)); };
        add("Shader", "INT FLOAT\nID FadeOutValue\n5 {0}");
        add("RuneStarUp", "INT INT INT SET\nID Stage Star Cost\n1 2 3 2=CC_ITEMS({0})");
        add("Effect", "INT INT BYTE\nID TableID Quality\n7 {0} 0");
        add("ImpactEffect", "INT INT\nID EffectID\n1 10\n2 20");
        EXPECT_EQ(base::Deref(Engine::ShaderData::Instance().GetData(5)).FadeOutValue, value);
        EXPECT_EQ(base::Deref(GUIToolkit::GetRuneStarUpItems(2, 3, 2)).GetArg(0, 0), value);
        // Effect 7 names a row of ImpactEffect: the value 2 leads to row 2 and so to 20.
        EXPECT_EQ(ClientDamageManager::Instance().GetHitData(7).EffectID, 10 * value);

        tables.Add("Later", "INT\nID\n1");
        EXPECT_TRUE(Engine::ShaderData::Instance().GetData(5)) << "though its table is gone once it was read";
    }
    // Clears what the last round left behind, so that no later test meets it.
    base::Statics::Reset();
}

} // namespace
