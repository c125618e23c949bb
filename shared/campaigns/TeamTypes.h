#pragma once

// The kinds of rooms in which lords fight together. A player can be in one room of each kind.
enum class TeamType {
    kWarTeam = 1,  // drill ground (校场)
    kTowerTeam,    // river tower (镇河塔)
    kWarTowerTeam  // war tower (战役塔)
};

enum class WarfareType {
    kSingle = 1,  // a campaign that a lord fights alone
    kForTwo,
    kForThree,
    kBoss = 5,   // a bandit chief
    kAnimal = 6  // a beast
};
