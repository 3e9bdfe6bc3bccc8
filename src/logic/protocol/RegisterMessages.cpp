#include "logic/protocol/RegisterMessages.h"

namespace ClientLogic {

// Each group of messages has a function in its own source file that names its classes; they are called from here.
void RegisterMessages() {}

} // namespace ClientLogic
