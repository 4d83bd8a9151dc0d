// Colliders that meet and part. They move by their transforms alone, so each physics step compares where they
// are.
#include <algorithm>
#include <map>

#include "engine/colliders.h"
#include "engine/loop.h"

namespace {

// One direction of a meeting: self is the one that is told. When both objects listen there are two
// entries, with the numbers swapped.
struct Contact {
  Ref<SceneObject> self, other;
  int64_t seen = 0;   // the last step in which they touched
  bool told = false;  // that it has begun
};
std::map<std::pair<uint32_t, uint32_t>, Contact> contacts;  // by both objects' numbers

using Handler = void (Component::*)(SceneObject&);

void tell(const Contact& contact, Handler handler) {
  if (!contact.self || !contact.self->activeInScene()) return;
  // The takers are collected first, since a handler may add or remove components. Each is checked
  // again before its turn, as is the other object.
  std::vector<Ref<Component>> takers;
  for (const auto& component : contact.self->components())
    if (component->type().handles & hContact) takers.push_back(component.get());
  for (const Ref<Component>& taker : takers)
    if (taker && taker->active() && contact.other) guarded([&] { ((*taker).*handler)(*contact.other); });
}

void note(const Colliders::Seated& one, const Colliders::Seated& other, int64_t step) {
  SceneObject &self = one.collider->object(), &partner = other.collider->object();
  if (&self == &partner || one.onMap != other.onMap) return;
  if (!one.bounds.overlaps(other.bounds) || !one.shape.touches(other.shape)) return;
  // However many colliders of the two objects touch, they share one contact. A new entry starts
  // with told unset, and an old one keeps it.
  Contact& contact = contacts[{self.number(), partner.number()}];
  contact = {self, partner, step, contact.told};
}

bool listens(const Colliders::Seated& one) {
  return one.collider->object().has(hContact);
}

void stepContacts() {
  static int64_t step = 0;
  ++step;
  const auto& all = Colliders::all();
  // Contacts that are left must still be ended, even when nobody listens any more.
  if (contacts.empty() && std::none_of(all.begin(), all.end(), &listens)) return;
  Colliders::settle();
  for (const auto& one : all)
    if (listens(one))
      for (const auto& other : all) note(one, other, step);

  // Handlers may erase contacts, through partFromAll() for one, so the loop goes by copied keys
  // and looks each up again.
  std::vector<std::pair<uint32_t, uint32_t>> keys;
  for (const auto& [key, contact] : contacts) keys.push_back(key);
  for (const auto& key : keys) {
    const auto found = contacts.find(key);
    if (found == contacts.end()) continue;  // ended by one of the calls before
    const Contact contact = found->second;
    // Touching in steps 5 and 6 and apart in 7 gives Enter, Stay and Exit in turn.
    if (contact.seen != step) {
      contacts.erase(found);
      tell(contact, &Component::OnTriggerExit);
    } else if (!contact.told) {
      // Set before the call, which may erase the entry.
      found->second.told = true;
      tell(contact, &Component::OnTriggerEnter);
    } else {
      tell(contact, &Component::OnTriggerStay);
    }
  }
}

const bool stepping = Loop::at(Phase::Physics, &stepContacts);

}  // namespace

void partFromAll(SceneObject& object) {
  std::vector<Contact> ended;
  // First all entries go, then the calls follow, so that no handler runs while the map is being
  // changed. Contacts whose beginning was never told end silently.
  std::erase_if(contacts, [&](const auto& entry) {
    const Contact& contact = entry.second;
    const bool own = contact.self == &object || contact.other == &object;
    if (own && contact.told) ended.push_back(contact);
    return own;
  });
  for (const Contact& contact : ended) tell(contact, &Component::OnTriggerExit);
}
