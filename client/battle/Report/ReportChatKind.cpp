#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Report/ReportManager.h"
#include "Serialize.h"

// A report that its owner shares: the line holds its id.
static const ChatKind reportKind(ChatType::kShareReport,
                                 {.text = [](const auto&) { return Serialize::text("chat_report"); },
                                  .onTap =
                                      [](const nlohmann::json& id) {
                                          // What is no id is a report that nobody has.
                                          ReportManager::instance().onGetBattleSimpleReportRequest(
                                              id.is_number_integer() ? id.get<int64_t>() : 0);
                                      },
                                  .mark = "swords",
                                  .posted = "chat_ChatManager_8"});
