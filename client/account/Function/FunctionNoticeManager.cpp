#include "Function/FunctionNoticeManager.h"

// Nothing opens before the notices know their conditions.
bool FunctionNoticeManager::checkOpen(FunctionOpenId) const { return false; }
