/*
 * Seals texts before they enter the settings and opens them again on reading; an empty one is
 * stored as it is.
 */
#include "startup/secrets.h"

#include "engine/keystore.h"
#include "engine/settings.h"

std::string Secrets::get(std::string_view key) {
  const std::string sealed = Settings::getText(key);
  return sealed.empty() ? "" : KeyStore::current().open(sealed).value_or("");
}

void Secrets::set(std::string_view key, const std::string& secret) {
  Settings::setText(key, secret.empty() ? "" : KeyStore::current().seal(secret));
}
