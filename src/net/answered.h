#pragma once

namespace Net {

// The number of the request that this thread's present message answers, or 0 for news: on the socket's thread
// while a frame is read, on the main thread while a message is heard.
inline thread_local int answeredRequest = 0;

}  // namespace Net
