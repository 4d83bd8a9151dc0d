// The templates behind assets.h. Values are kept by type and address; the types are told apart by assetKind.
#pragma once

namespace Assets {

using Anything = std::shared_ptr<const void>;
using Load = std::function<Anything(const std::string& address)>;

void fileLoader(const void* kind, Load load, void (*prepare)(const std::string& address));
void keep(const void* kind, const std::string& address, Anything value);
void later(const void* kind, const std::string& address, std::function<void(Anything)> done);

template <class T>
std::shared_ptr<const T> load(const std::string& address) {
  return std::static_pointer_cast<const T>(loadAsset(&assetKind<T>, address));
}

template <class T>
Later<T> loadLater(const std::string& address) {
  auto state = std::make_shared<typename Later<T>::State>();
  later(&assetKind<T>, address, [state](Anything value) {
    state->value = std::static_pointer_cast<const T>(value);
    state->done = true;
  });
  return Later<T>(state);
}

template <class T>
bool filed(std::shared_ptr<const T> (*load)(const std::string& address),
           void (*prepare)(const std::string& address)) {
  fileLoader(&assetKind<T>, load, prepare);
  return true;
}

template <class T>
void provide(const std::string& address, std::shared_ptr<const T> value) {
  keep(&assetKind<T>, address, std::move(value));
}

}  // namespace Assets
