#pragma once

#include <functional>
#include <string>

// Message boxes in short; without a toast layer nobody is there to read them.
void tellPlayer(const std::string& text, std::function<void()> then = {}, const std::string& title = {});
void askPlayer(const std::string& question, std::function<void()> confirmed, const std::string& title = {});
