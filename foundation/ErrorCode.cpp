#include "ErrorCode.h"

#include <map>

namespace {
std::map<int, ErrorFlows::Flow>& flows() {
    static std::map<int, ErrorFlows::Flow> all;
    return all;
}
}  // namespace

void ErrorFlows::add(int code, Flow flow) { flows()[code] = std::move(flow); }
const ErrorFlows::Flow* ErrorFlows::find(int code) {
    const auto found = flows().find(code);
    return found == flows().end() ? nullptr : &found->second;
}
void ErrorFlows::clear() { flows().clear(); }
