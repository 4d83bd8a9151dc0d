#pragma once

#include <atomic>
#include <filesystem>
#include <string>

// What the version service tells the clients, and the content that it sends them to: server.of<Updates>().
struct Updates {
  std::filesystem::path content;  // the packed catalogue, below /ServerData/ and /down/pack/

  int packVersion = 0;       // of the newest client package
  bool gameCanEnter = true;  // with an older one, too
  std::string hotUrl;        // where the content lies, when not below /ServerData/

  size_t breakAfter = 0;  // bytes after which the next bundle's download breaks off, once; 0 for never
};
