/*
 * Passes the registration of the logic's classes on to RegisterConfig.
 */
#include "logic/Register.h"

namespace ClientLogic {

void RegisterLogic() { RegisterConfig(); }

} // namespace ClientLogic
