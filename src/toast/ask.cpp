#include "toast/ask.h"

#include "toast/ToastManager.h"

namespace {

void show(int type, const std::string& title, const std::string& text, std::function<void()> confirmed) {
  if (ToastManager::Instance)
    ToastManager::Instance->showMsgBox(type, title, text, std::move(confirmed), nullptr, "", false);
}

}  // namespace

void tellPlayer(const std::string& text, std::function<void()> then, const std::string& title) {
  show(MessageBox::OK, title, text, std::move(then));
}

void askPlayer(const std::string& question, std::function<void()> confirmed, const std::string& title) {
  show(MessageBox::OK_OR_CANCEL, title, question, std::move(confirmed));
}
