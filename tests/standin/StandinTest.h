#pragma once

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "Server.h"
#include "proto/Mail.pb.h"

// One lord on the stand-in server, without a client: what he is told is kept. The world is as at its start.
//
//   TEST_F(StandinTest, WhatIsSoldPays) {
//       EXPECT_EQ(ask<msg::msgc10602>("id: 4 num: 2"), "money_type: 8 money_num: 40");
//       EXPECT_EQ(received(), (std::vector<std::string>{"msgs10601", "msgs10201", "msgs10602"}));
//   }
class StandinTest : public testing::Test {
protected:
    struct Player : Peer {
        void send(const google::protobuf::Message& message) override;
        std::string address() const override { return place; }
        // Since the last time that this was asked.
        bool hasReceived(const std::string& part);
        std::vector<std::string> names, texts;
        std::string place;
    } player;

    StandinTest();
    ~StandinTest() override;
    // Another lord in his place.
    void play(std::shared_ptr<Role> role);
    // Somebody else who plays in this world, too: 100002 and so on.
    Player& meet(const std::string& name, int level = 1);

    // Gives the last message of the request's number, as protobuf prints it on one line.
    template <class Request>
    std::string ask(const std::string& fields = {}) {
        return askAs<Request>(player, fields);
    }
    template <class Request>
    std::string askAs(Player& who, const std::string& fields = {}) {
        Request request;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &request)) << fields;
        return send(who, request);
    }
    // The same as a message.
    template <class Reply, class Request>
    Reply get(const std::string& fields = {}) {
        return getAs<Reply, Request>(player, fields);
    }
    template <class Reply, class Request>
    Reply getAs(Player& who, const std::string& fields = {}) {
        Reply reply;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(askAs<Request>(who, fields), &reply)) << fields;
        return reply;
    }
    // A developers' command, by the road that it takes from the client.
    std::string command(const std::string& line);
    // So many of an item and no more.
    void setItems(int itemId, int64_t count);
    // Lets time pass; what the server does by itself happens then.
    void pass(double seconds);
    // So many of the lord's heroes, from one on: "card_list: 1 card_list: 2 ".
    std::string cards(const std::string& field = "card_list", int first = 0, int count = 6) {
        return cardsOf(player, field, first, count);
    }
    static std::string cardsOf(Peer& who, const std::string& field = "card_list", int first = 0, int count = 6);
    static bool has(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }
    // The letters of this title, as the last push told, and what they bring of an item.
    std::vector<msg::msgmail> letters(const std::string& title) const { return lettersOf(player, title); }
    static std::vector<msg::msgmail> lettersOf(const Player& who, const std::string& title);
    int64_t lettersBrought(const std::string& title, int item) const;
    // The names of the messages since the last request, or since clearReceived().
    const std::vector<std::string>& received() const { return player.names; }
    void clearReceived();
    // The system has said this in the chat since then.
    bool wasAnnounced(const std::string& part) const;

private:
    static constexpr const char *kAccount = "dev", *kOthers = "others";
    static std::string send(Player& who, const google::protobuf::Message& request);
    std::vector<std::unique_ptr<Player>> m_others;
};
