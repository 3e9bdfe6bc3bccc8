/*
 * Writes a table to a file, reads it back and compares a row, then goes through input that cannot
 * be written or read. Failures do not throw: reading yields an empty Variant, and the log tells
 * what went wrong.
 */
#include "resources/tables/ConfigSerializer.h"

#include "base/Log.h"
#include "resources/tables/Register.h"
#include "resources/tables/SysMessageConfig.h"
#include "support/base/TempFolder.h"

TEST(ConfigSerializer, KeepsATableInItsFile) {
    // The registration precedes all reading and writing of the table's classes.
    RegisterWorldConfig();
    TempFolder folder;
    const std::vector<std::string> cells{"7", "x", "", "3"};
    auto message = std::make_shared<SysMessageData>();
    // StyleID comes from the fourth cell, so a row of three cells is refused.
    EXPECT_FALSE(message->ReadLine(std::span(cells).first(3)));
    EXPECT_TRUE(message->ReadLine(cells));
    const auto table = std::make_shared<SysMessageConfig>();
    table->mDatas[7] = message;
    ConfigSerializer::SerializeConfig(folder / "SysMessageConfig.dat", base::ToVariant(table));
    const auto read =
        ConfigSerializer::DeserializeConfig(folder / "SysMessageConfig.dat").ToObject().AsShared<SysMessageConfig>();
    ASSERT_TRUE(read);
    EXPECT_EQ(read->mDatas.at(7)->StyleID, 3);

    base::LogRecorder log;
    // Empty data is silent, but an empty file earns a warning.
    EXPECT_TRUE(ConfigSerializer::DeserializeObject({}).IsNone());
    EXPECT_EQ(log.Texts(), std::vector<std::string>()) << "there is nothing that could be damaged";
    base::WriteFile(folder / "empty", "");
    EXPECT_TRUE(ConfigSerializer::DeserializeConfig(folder / "empty").IsNone());
    EXPECT_EQ(log.Texts(base::LogType::Warning).size(), 1u);
    // In turn: no value to write, a folder in place of the file, a missing file, and bytes that
    // form no object.
    ConfigSerializer::SerializeConfig("nothing", {});
    ConfigSerializer::SerializeConfig(folder.Path(), 5);
    EXPECT_TRUE(ConfigSerializer::DeserializeConfig(folder / "missing").IsNone());
    EXPECT_TRUE(ConfigSerializer::DeserializeObject("half").IsNone());
    EXPECT_TRUE(log.Contains("Serializable is null:nothing"));
    EXPECT_TRUE(log.Contains("Faile to serialize object to file"));
    EXPECT_TRUE(log.Contains("can't read"));
}
