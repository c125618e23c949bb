/*
 * Keeps one function per error code; adding a code again replaces its function.
 */
#include "ErrorCode.h"

#include <map>

#include "Util/FindIn.h"

namespace {
std::map<int, ErrorFlows::Flow>& flows() {
    // Created on first use, so add() also works during static initialization.
    static std::map<int, ErrorFlows::Flow> all;
    return all;
}
}  // namespace

void ErrorFlows::add(int code, Flow flow) { flows()[code] = std::move(flow); }
const ErrorFlows::Flow* ErrorFlows::find(int code) { return findIn(flows(), code); }
void ErrorFlows::clear() { flows().clear(); }
