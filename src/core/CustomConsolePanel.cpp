/*
 * Shows the console's lines as cells in a scrolling list. Every frame addText() fetches the lines
 * prepared since the last time and makes a cell from each. A change of type or search text
 * destroys the cells, lets the console rebuild its lines and fetches them in the same call. Since
 * fetched lines are gone from the console, the cells are the panel's only copy of them.
 */
#include "core/CustomConsolePanel.h"

#include "core/CustomConsole.h"
#include "engine/device.h"
#include "engine/dropdown.h"
#include "engine/hotfix.h"
#include "engine/inputField.h"
#include "engine/scrollView.h"
#include "engine/text.h"

MEMBERS(CustomConsolePanel, Component, logpannel, clearfindbtn, content, tcell, listtype, scrollRect, find,
        updateLogShow, onTypeChanged, onFindString, clearFindString, clearLog, CopyString, addText)

namespace {

constexpr size_t mostCells = 1000;
constexpr Vec2 newest{0, 0};

}  // namespace

void CustomConsolePanel::started() {
  listtype->setValue(0);
  find->setText("");
  clearfindbtn->setActive(false);
}

void CustomConsolePanel::updateLogShow() {
  HOTFIX(this);
  // Switched before addText(), which does nothing while the panel is hidden; so an opening panel
  // is filled at once.
  logpannel->setActive(!logpannel->active());
  addText();
  scrollRect->setPosition(newest);
}

void CustomConsolePanel::destroyCells() {
  for (const Ref<SceneObject>& cell : celllist)
    if (cell) cell->destroy();
  celllist.clear();
}

void CustomConsolePanel::onTypeChanged() {
  HOTFIX(this);
  // The console is about to prepare every matching line anew, and cells left here would show them
  // a second time.
  destroyCells();
  if (CustomConsole::instance) CustomConsole::instance->updateFindType(listtype->value());
  addText();
  scrollRect->setPosition(newest);
}

void CustomConsolePanel::onFindString() {
  HOTFIX(this);
  destroyCells();
  if (CustomConsole::instance) CustomConsole::instance->updateFindString(find->text());
  clearfindbtn->setActive(!find->text().empty());
  addText();
  scrollRect->setPosition(newest);
}

void CustomConsolePanel::clearFindString() {
  HOTFIX(this);
  find->setText("");
  onFindString();  // a text set by code tells nobody
}

void CustomConsolePanel::clearLog() {
  HOTFIX(this);
  destroyCells();
  // This drops the waiting lines too, or the next frame would bring them back as cells.
  if (CustomConsole::instance) CustomConsole::instance->clear();
}

void CustomConsolePanel::CopyString() {
  HOTFIX(this);
  std::string all;
  // A cell hidden for its empty text is copied as well, as an empty line.
  for (const Ref<SceneObject>& cell : celllist) all += cell->get<Text>()->text() + "\n";
  Device::copyText(all);
}

void CustomConsolePanel::addText() {
  HOTFIX(this);
  if (!logpannel->active()) return;  // the console keeps the lines until they can be seen
  for (const std::string& line : CustomConsole::takeLines()) {
    SceneObject& cell = copy(*tcell, content.get());
    cell.setActive(!line.empty());  // takes no room without a text
    cell.get<Text>()->setText(line);
    celllist.push_back(cell);
  }
  // New cells go to the back, so the front is the oldest: of 1003 cells the first three are
  // destroyed.
  for (; celllist.size() > mostCells; celllist.pop_front())
    if (celllist.front()) celllist.front()->destroy();
}
