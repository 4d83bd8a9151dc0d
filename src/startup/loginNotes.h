#pragma once

#include <functional>
#include <string>

class ServiceReply;

// What all parts of the login window tell: the player, and the log server.
namespace LoginNotes {

// `afterwards` runs when the text has faded.
void say(const std::string& text, std::function<void()> afterwards = nullptr);
void sayFailure(const std::string& text);  // with a sound
std::string tipText(int id);
void tip(int id, const std::string& more = {});
void sayRefusal(const ServiceReply& reply);

void showBox(bool mayCancel, const std::string& title, const std::string& text,
             std::function<void()> confirmed, const std::string& button = "确定");

// A step that the player has taken.
void report(const char* event, const char* name);

// Has a reply read, and answers whether it leads on. No reply, or one that makes no sense, is told to the
// player; what it says is neither shown nor logged, since it may hold a token.
bool read(const std::string& ret, const std::function<bool(const ServiceReply&)>& use);

}  // namespace LoginNotes
