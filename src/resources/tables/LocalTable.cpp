/*
 * Finds the table object of a class through GameTable and logs what can go wrong with tables in
 * general.
 */
#include "resources/tables/LocalTable.h"

#include "logic/support/Debug.h"
#include "resources/tables/GameTable.h"

void ILocalConfig::Load() {
    ClientLogic::Debug::LogWarning("NotImplementedException:", base::ClassRegistry::NameOf(typeid(*this)));
}

std::shared_ptr<ILocalConfig> ILocalConfig::Find(const base::ClassInfo* type, bool& isReported) {
    auto found = GameTable::Instance().CreateConfig(base::Deref(type, "class of a configuration table"));
    // The flag is the caller's, one for each table class, so a table that is absent and asked for
    // again and again is logged once.
    if (!found && !std::exchange(isReported, true))
        ClientLogic::Debug::LogErrorFormat("{0}: there is no such table", type->ShortName());
    return found;
}

void ILocalConfig::ReportRepeated(const base::ClassInfo* type, int id) {
    ClientLogic::Debug::LogErrorFormat("{0}: the id {1} is there twice", base::Deref(type).ShortName(), id);
}
