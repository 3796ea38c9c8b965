#include "engine/device/Device.h"

#include <filesystem>
#include <thread>

#include <SDL.h>
#include <malloc.h>
#include <sys/utsname.h>
#include <unicode/uloc.h>
#include <unistd.h>

#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/device/Keychain.h"
#include "engine/device/Preferences.h"

#ifdef __SANITIZE_ADDRESS__
extern "C" size_t __sanitizer_get_current_allocated_bytes();  // its header is not installed everywhere
#endif

namespace {

// Returns the memory of large pictures to the system as soon as they are freed. By default, the allocator
// soon keeps pieces of up to 32 MB, and little fits into the gaps. Memory of meshes and bundles is reused,
// because getting new memory takes longer than filling it.
[[maybe_unused]] const int returned = mallopt(M_MMAP_THRESHOLD, 4 * 1024 * 1024);
// Also keeps the memory that each frame allocates and frees again, most of it in the driver.
[[maybe_unused]] const int kept = mallopt(M_TRIM_THRESHOLD, 32 * 1024 * 1024);

Vec2 screenSize(1280, 720);
Reachability network = Reachability::Lan;
std::string version = "1.0.0";
std::string dataFolder, cacheFolder;
std::string locale;
std::optional<int32_t> memoryMegabytes;
Action<const std::string&> browser;

std::string RandomUuid() {
  std::string bytes = Crypto::RandomBytes(16);
  bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
  bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
  std::string text = Crypto::Hex(bytes);
  for (const size_t place : {20, 16, 12, 8}) text.insert(place, "-");
  return text;
}

// The system's locale, "en_US" for a system without one. The first of these that is set decides.
std::string SystemLocale() {
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* variable = std::getenv(name);
    const std::string_view value = variable ? variable : "";
    if (value.empty()) continue;
    return value == "C" || value.starts_with("C.") || value == "POSIX" ? "en_US" : std::string(value);
  }
  return "en_US";
}

const std::string& LocaleId() {
  if (locale.empty()) Device::SetLocale(SystemLocale());
  return locale;
}

}  // namespace

std::string Device::OperatingSystem() {
  utsname system{};
  uname(&system);
  return "Android OS 13 / API-33 (" + std::string(system.sysname) + " " + system.release + ")";
}
std::string Device::Model() {
  return "Ostrel Desktop";
}
std::string Device::Name() {
  return "";
}

std::string Device::Identifier() {
  std::string identifier = Keychain::Get("Device");
  if (identifier.empty()) {
    identifier = RandomUuid();
    Keychain::Set("Device", identifier);
  }
  return identifier;
}

int32_t Device::Cores() {
  return std::max(1, static_cast<int32_t>(std::thread::hardware_concurrency()));
}
void Device::SetMemoryMegabytes(std::optional<int32_t> megabytes) {
  memoryMegabytes = megabytes;
}
int32_t Device::MemoryMegabytes() {
  if (memoryMegabytes) return *memoryMegabytes;
  return static_cast<int32_t>(int64_t(sysconf(_SC_PHYS_PAGES)) * sysconf(_SC_PAGESIZE) / (1024 * 1024));
}

int64_t Device::AllocatedMemory() {
#ifdef __SANITIZE_ADDRESS__  // the sanitizer has its own allocator
  return static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
#else
  const struct mallinfo2 memory = mallinfo2();
  return static_cast<int64_t>(memory.uordblks + memory.hblkhd);
#endif
}

float Device::BatteryLevel() {
  int percent = 100;
  SDL_GetPowerInfo(nullptr, &percent);
  return percent < 0 ? 1 : static_cast<float>(percent) / 100;
}

std::string Device::Language() {
  char code[ULOC_LANG_CAPACITY] = "";
  UErrorCode error = U_ZERO_ERROR;
  uloc_getLanguage(LocaleId().c_str(), code, sizeof code, &error);
  if (std::string_view(code) == "zh") {
    char likely[ULOC_FULLNAME_CAPACITY] = "";
    uloc_addLikelySubtags(LocaleId().c_str(), likely, sizeof likely, &error);
    return std::string_view(likely).find("Hant") == std::string_view::npos ? "ChineseSimplified"
                                                                           : "ChineseTraditional";
  }
  UChar name[64];
  const int32_t length = uloc_getDisplayLanguage(code, "en", name, 64, &error);
  return U_SUCCESS(error) ? std::string(name, name + length) : "Unknown";
}

std::string Device::Country() {
  char code[ULOC_COUNTRY_CAPACITY] = "";
  UErrorCode error = U_ZERO_ERROR;
  uloc_getCountry(LocaleId().c_str(), code, sizeof code, &error);
  return *code ? code : "US";
}

void Device::SetLocale(const std::string& name) {
  char canonical[ULOC_FULLNAME_CAPACITY] = "";
  UErrorCode error = U_ZERO_ERROR;
  uloc_getBaseName(name.c_str(), canonical, sizeof canonical, &error);
  locale = *canonical ? canonical : "en_US";
}

Vec2 Device::ScreenSize() {
  return screenSize;
}
void Device::SetScreenSize(Vec2 size) {
  screenSize = size;
}
Reachability Device::Network() {
  return network;
}
void Device::SetNetwork(Reachability reachability) {
  network = reachability;
}

const std::string& Device::Version() {
  return version;
}
void Device::SetVersion(std::string text) {
  version = std::move(text);
}
const std::string& Device::DataFolder() {
  return dataFolder;
}
const std::string& Device::CacheFolder() {
  return cacheFolder;
}

void Device::SetFolders(std::string data, std::string cache) {
  dataFolder = std::move(data);
  cacheFolder = std::move(cache);
  for (const std::string& folder : {dataFolder, cacheFolder}) {
    std::error_code error;
    if (!folder.empty()) std::filesystem::create_directories(folder, error);
    if (error) Log::Error("Cannot make the folder " + folder + ": " + error.message());
  }
  Preferences::Reload();
  Keychain::Reload();
}

int64_t Device::FreeSpace() {
  std::error_code error;
  const std::filesystem::space_info space =
      std::filesystem::space(dataFolder.empty() ? "." : dataFolder, error);
  return error ? 0 : static_cast<int64_t>(space.available);
}

void Device::SetCanSleep(bool state) {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  state ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
}

bool Device::OpenUrl(const std::string& url) {
  std::string scheme = url.substr(0, url.find("://") + 3);
  std::ranges::transform(scheme, scheme.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
  const bool printable = std::ranges::all_of(url, [](char c) { return static_cast<uint8_t>(c) > ' '; });
  if ((scheme != "http://" && scheme != "https://") || !printable) {
    Log::Warning("Not a web address: " + url);
    return false;
  }
  if (browser) {
    browser(url);
    return true;
  }
  return SDL_OpenURL(url.c_str()) == 0;  // starts the browser directly, without a shell
}
void Device::SetBrowser(Action<const std::string&> action) {
  browser = std::move(action);
}
