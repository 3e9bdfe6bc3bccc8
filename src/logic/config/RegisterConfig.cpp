/*
 * Enters three configuration classes into base::ClassRegistry under their full names, such as
 * "ClientLogic.Common.ConfigBase.RowData", each with LogicClient as its library.
 */
#include "base/ClassRegistry.h"
#include "logic/Register.h"
#include "logic/config/ConfigTable.h"

namespace ClientLogic {

void RegisterConfig() {
    using Classes = base::ClassRegistry;
    const std::string space = "ClientLogic.Common.ConfigBase.", library = "LogicClient";
    Classes::Register<DBCKeyValue>(space + "DBCKeyValue").Library(library);
    Classes::Register<RowData>(space + "RowData").Library(library);
    Classes::Register<ConfigTable>(space + "ConfigTable").Library(library);
}

} // namespace ClientLogic
