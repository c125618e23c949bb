#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Report/ReportManager.h"
#include "Serialize.h"

// A report that a player has shared in the chat. The chat message contains only its id.
static const ChatKind reportKind(ChatType::kShareReport,
                                 {.text = [](const auto&) { return Serialize::text("chat_report"); },
                                  .onTap =
                                      [](const nlohmann::json& id) {
                                          // Malformed messages request the id 0, which the server refuses.
                                          ReportManager::instance().onGetBattleSimpleReportRequest(
                                              id.is_number_integer() ? id.get<int64_t>() : 0);
                                      },
                                  .mark = "swords",
                                  .posted = "chat_ChatManager_8"});
