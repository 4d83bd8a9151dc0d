#pragma once

// The weather over all towns: server.of<Weather>(). The client knows it by these numbers.
struct Weather {
  enum : int { winter = 100, snow = 101, spring = 200, summer = 300, autumn = 400 };
  int chosen = 0;  // by a tester; 0 follows the year
};
