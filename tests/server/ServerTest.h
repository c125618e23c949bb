#pragma once

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "Server.h"
#include "proto/Mail.pb.h"

// A fixture for tests of the development server. The field `player` is a lord who is logged in without a client. The
// messages that he receives are stored until his next request. Each test starts with a new world.
//
// After each test, the server is saved and loaded, and each player must get the same messages at his next login. The
// requests without fields that he has sent must also get the same replies. This finds fields that are missing in
// SAVED_AS.
//
//   TEST_F(ServerTest, SoldItemPaysCoins) {
//       ask<msg::msgc10602>("id: 4 num: 2");
//       EXPECT_EQ(gains(), "铁剑 -2, 金币 +40");
//   }
class ServerTest : public testing::Test {
protected:
    struct Player : Peer {
        void send(const google::protobuf::Message& message) override;
        std::string address() const override { return place; }
        // True if one of the stored messages contains this text. Deletes the stored messages.
        testing::AssertionResult hasReceived(const std::string& part);
        // Returns what the lord has paid and gained since the start of his last request, costs first:
        // "元宝 -900, 金币 +150000". This includes currencies, the bag and heroes, but no mails and no goods of a
        // legion.
        std::string gains();
        std::vector<std::string> names, texts;
        std::map<int64_t, int64_t> owned;  // item ids and counts before the last request
        std::string place;
        std::set<int> queries;  // the requests without fields that he has sent
    } player;

    ServerTest();
    ~ServerTest() override;
    void TearDown() override { expectSameLoginAfterSaving(); }
    // Replaces the lord of `player`.
    void play(std::shared_ptr<Role> role);
    // Adds another player with a lord. The first one has the id 100002.
    Player& meet(const std::string& name, int level = 1);

    // Sends a request and returns the reply as text: the fields in protobuf's text format, in one line. An error code
    // is replaced by the text that the player reads: "err_code: 尚未达到条件".
    template <class Request>
    std::string ask(const std::string& fields = {}) {
        return askAs<Request>(player, fields);
    }
    template <class Request>
    std::string askAs(Player& who, const std::string& fields = {}) {
        return inWords(sendText<Request>(who, fields));
    }
    // Like ask(), but returns the reply as a message.
    template <class Reply, class Request>
    Reply get(const std::string& fields = {}) {
        return getAs<Reply, Request>(player, fields);
    }
    template <class Reply, class Request>
    Reply getAs(Player& who, const std::string& fields = {}) {
        Reply reply;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(sendText<Request>(who, fields), &reply)) << fields;
        return reply;
    }
    std::string gains() { return player.gains(); }
    // Returns the change of an item as in gains(): changeOf(101, -40) is "金币 -40".
    static std::string changeOf(int64_t item, int64_t change);
    // Runs a command for developers. It is sent as a chat message, as a client would do.
    std::string command(const std::string& line);
    // Sets how many of an item the lord has.
    void setItems(int itemId, int64_t count);
    // Moves the server's clock forward and runs everything that is due by then.
    void pass(double seconds);
    // Saves and loads the data of a lord or of the world, as at a restart of the server.
    static void reload(States& states);
    // Returns fields with the ids of some of the lord's heroes: "card_list: 1 card_list: 2 ".
    std::string cards(const std::string& field = "card_list", int first = 0, int count = 6) {
        return cardsOf(player, field, first, count);
    }
    static std::string cardsOf(Peer& who, const std::string& field = "card_list", int first = 0, int count = 6);
    // True if the text contains this part. EXPECT_TRUE(has(…)) shows both if it fails.
    static testing::AssertionResult has(const std::string& text, const std::string& part);
    // letters() returns the mails with this title from the last stored list of mails. lettersBrought() returns how many
    // of an item they contain.
    std::vector<msg::msgmail> letters(const std::string& title) const { return lettersOf(player, title); }
    static std::vector<msg::msgmail> lettersOf(const Player& who, const std::string& title);
    int64_t lettersBrought(const std::string& title, int item) const;
    // The names of the stored messages, the oldest first.
    const std::vector<std::string>& received() const { return player.names; }
    void clearReceived();
    // True if the stored messages contain an announcement of the system in the chat with this text.
    bool wasAnnounced(const std::string& part) const;

private:
    static constexpr const char *kAccount = "dev", *kOthers = "others";
    static std::string send(Player& who, const google::protobuf::Message& request);
    template <class Request>
    static std::string sendText(Player& who, const std::string& fields) {
        Request request;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &request)) << fields;
        return send(who, request);
    }
    static std::string inWords(std::string reply);
    void expectSameLoginAfterSaving();
    std::vector<std::unique_ptr<Player>> m_others;
};
