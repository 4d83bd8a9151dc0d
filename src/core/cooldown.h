#pragma once

// Whether something may be asked for again yet. The same key, mostly the request's message, is refused for
// 300 ms, or `rate` times as long.
bool mayAsk(int key, float rate = 1);

// One lock for all buttons: a tap on one blocks the others for a moment.
bool tapped(float rate = 1);
