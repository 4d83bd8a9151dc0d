#pragma once

#include <deque>
#include <string>

// Somebody who may play: how he logs in, and what he has proved.
struct Account {
  int id = 0;  // also the player's
  std::string name, passwordHash;
  std::string phone;
  std::string wechat, channel;  // what these call him
  std::string token;            // for the account and the route service, from the last login
  std::string gameToken;        // for the game connection, from the route service
  bool verified = false;        // the real name
  int age = -1;                 // as far as that is known
  bool shop = false;            // has one with the makers
};

// All accounts: server.of<Accounts>().
struct Accounts {
  std::deque<Account> all;  // each stays where it is
  int before = 10000;       // the first one's number

  Account& add();
  // The account with this value: with(&Account::name, "xiaomai"). None for an empty one.
  Account* with(std::string Account::* field, const std::string& value);
  // Somebody who can log in at once.
  Account& addReady(const std::string& name, const std::string& password);

  static std::string hash(const std::string& password);
  static std::string newToken();
};

// The text messages that were sent to phones: server.of<Messages>().
struct Messages {
  struct Code {
    std::string phone, purpose, code;  // no code when the phone has no account
    int64_t sent = 0;
    bool delivered = false;
  };
  std::deque<Code> codes;  // only the last to each phone counts, and only once

  bool accept(const std::string& phone, const std::string& purpose, const std::string& code, int64_t now);
};

// How the route service receives the players: server.of<Route>().
struct Route {
  int gamePort = 0;  // where the game connection is taken
  int refusal = 0;   // 151 to 155, for everybody
  int agreementVersion = 1;
  std::string agreement;
  struct Notice {
    std::string title, text;
  };
  std::deque<Notice> notices;

  Route();
};
