#include <nlohmann/json.hpp>

#include "Chat/ChatKind.h"
#include "Dialog.h"
#include "Serialize.h"

// A report that its owner shares: the line holds its id.
static const ChatKind report(ChatType::kShareReport,
                             {.text = [](const auto&) { return Serialize::text("chat_report"); },
                              .onTap =
                                  [](const auto& id) {
                                      g_scene->openDialog("ReportDetailPanel", {{"id", id}});
                                  },
                              .mark = "swords",
                              .posted = "chat_ChatManager_8"});
