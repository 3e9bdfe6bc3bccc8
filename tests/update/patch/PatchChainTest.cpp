/*
 * Feeds patch records made from text to the chain search and compares the keys of the packs it
 * picks with the expected route. When the local version 1.0.0 leads nowhere, the search falls back
 * to a pack from 0.9. A second test pins how a measured time maps to a number of workers.
 */
#include "update/patch/PatchChain.h"

#include "base/Text.h"
#include "update/patch/VersionCheck.h"

TEST(PatchChain, TakesTheFewestPacksToTheServersVersion) {
    const struct {
        const char *packs, *chain;
    } cases[] = {
        {"1.0.0_1.0.1 1.0.1_1.0.2 1.0.2_1.0.10 1.0.0_1.0.2", "1.0.0_1.0.2 1.0.2_1.0.10"},
        {"1.0.0_1.0.2 1.0.0_1.0.1 1.0.2_1.0.10 1.0.1_1.0.10", "1.0.0_1.0.1 1.0.1_1.0.10"}, // through the lower one
        {"1.0.0_1.0.11 1.0.0_1.0.10 1.0.0_1.0.10 0.9_1.0.0", "1.0.0_1.0.10 1.0.0_1.0.10"},
        {"0.9_1.0.10 1.0.1_1.0.10", "0.9_1.0.10"},             // none from the local version
        {"0.9_1.0.10 1.0.0_1.0.1", "0.9_1.0.10"},              // a dead end
        {"0.9_1.0.10 1.0.0_1.0.10 beta_1.0.10", "0.9_1.0.10"}, // versions without an order
        {"1.0.0_1.0.1 1.0.1_1.0.2", ""},
        {"../x_1.0.10 1.0.10 0.9_1.0.0", "none"},
    };
    for (const auto& [packs, chain] : cases) {
        // Each space becomes the rest of a line, so the reader meets a blank line, a line without
        // a pack, spaces around the 12, a surplus field, CRLF endings and a last line without one.
        const std::string record = "\nno line\n" + base::Replace(packs, " ", "= 12 +abc+more\r\n") + "=12+abc";
        const auto found = PatchChain::GetNeedDownLoadVersionList(
            "1.0.0", "1.0.10", PatchChain::ReadPatchRecord(record, "1.0.0", "1.0.10"), "0.9");
        std::vector<std::string> keys;
        for (const PatchRecordInfo& pack : found.value_or(PatchChain::Packs())) {
            keys.push_back(pack.Key());
            EXPECT_EQ(pack.S + " " + pack.M, "12 abc");
        }
        // An empty chain is a list without packs, while "none" means that no list came back at
        // all.
        EXPECT_EQ(found ? base::Join(keys, " ") : "none", chain) << packs;
    }
}

TEST(VersionCheck, AFastLineGetsMoreWorkers) {
    for (const auto& [time, workers] :
         {std::pair{0, 6}, {999, 6}, {1000, 5}, {2999, 4}, {4999, 3}, {5000, 2}, {7000, 1}})
        EXPECT_EQ(VersionCheck::WorkersFor(std::chrono::milliseconds(time)), workers) << time;
}
