#include <openssl/evp.h>

#include "json/Parser.h"
#include "server/Database.h"
#include "server/Feature.h"
#include "server/Store.h"
#include "server/Text.h"

namespace {

// A receipt of the device's store: {"signedData": text, "signature": .., "key": ..}.
struct Receipt {
  std::string text;
  std::string signedData, signature, key;
  std::string order = {}, product = {};  // what the signed data say
  bool isGenuine = false;
};

std::string FromHex(std::string_view digits) {
  const auto value = [](char digit) { return std::string_view("0123456789abcdef").find(digit); };
  std::string bytes;
  for (size_t i = 0; i + 1 < digits.size(); i += 2) {
    if (value(digits[i]) > 15 || value(digits[i + 1]) > 15) return "";
    bytes += static_cast<char>(value(digits[i]) * 16 + value(digits[i + 1]));
  }
  return bytes;
}

bool IsSigned(const Receipt& receipt) {
  const std::string bytes = FromHex(receipt.key), signature = FromHex(receipt.signature);
  const auto unsignedBytes = [](const std::string& text) {
    return reinterpret_cast<const uint8_t*>(text.data());
  };
  const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(
      EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, unsignedBytes(bytes), bytes.size()),
      &EVP_PKEY_free);
  const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> work(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
  return key && EVP_DigestVerifyInit(work.get(), nullptr, nullptr, nullptr, key.get()) == 1 &&
         EVP_DigestVerify(work.get(), unsignedBytes(signature), signature.size(),
                          unsignedBytes(receipt.signedData), receipt.signedData.size()) == 1;
}

// Each device signs with its own key. The first key after a login is the only valid one until the player logs
// in again, perhaps on another device.
bool IsTheirKey(const Call& call, const std::string& key) {
  const Json::Value billing = call.player.Hidden("Billing");
  const std::string session = Sha256(call.token);
  if (billing["Session"].View() != session) {
    billing.SetItem("Session", session);
    billing.SetItem("Key", key);
  }
  return billing["Key"].View() == key;
}

Json::Value Read(const std::string& text) {
  try {
    return Json::Parser::Parse(text);
  } catch (const std::exception&) {
    return {};
  }
}

// Do not trust the contents of a receipt unless it is genuine.
Receipt ReadReceipt(const Call& call) {
  constexpr size_t longest = 4000;
  const std::string text = call.body["receipt"].Text(longest);
  const Json::Value receipt = Read(text);
  Receipt read{text, receipt["signedData"].Text(), receipt["signature"].Text(), receipt["key"].Text()};
  const Json::Value purchase = Read(read.signedData);
  read.order = purchase["orderId"].Text();
  read.product = purchase["productId"].Text();
  read.isGenuine = !read.order.empty() && IsSigned(read) && IsTheirKey(call, read.key);
  return read;
}

// Players get what they have paid for, even if it was sold out in the meantime by a purchase on another
// device. A refusal is final, and the purchase is used up. If an order that was delivered comes again, the
// reply contains no rewards.
Json::Value ValidatePurchase(Call& call) {
  const Receipt receipt = ReadReceipt(call);
  const Json::Value product =
      Json::Value::Object({{"productId", receipt.product}, {"orderId", receipt.order}});
  const Json::Value result = Json::Value::Object({{"rewards", Json::Value::Array()},
                                                  {"initialReceipt", receipt.text},
                                                  {"receiptData", Json::Value::Array({product})}});
  const auto refuse = [&result](const char* error) {
    result.SetItem("message", Json::Value::Object({{"error", error}}));
    return result;
  };
  if (!receipt.isGenuine) return refuse("The receipt is not genuine");
  const Store store(call.player);
  const std::string offer = store.OfferOfProduct(receipt.product);
  if (offer.empty()) return refuse("Nothing is sold under that name");

  const auto owner = call.database.One("SELECT account FROM orders WHERE id = ?", {receipt.order});
  if (owner) return *owner == call.player.Id() ? result : refuse("Somebody else has had this");
  call.database.Run("INSERT INTO orders VALUES (?, ?, ?, ?)",
                    {receipt.order, call.player.Id(), receipt.product, call.now});
  result.SetItem("rewards", store.Deliver(offer));
  return result;
}

const Feature feature({.name = "Purchases",
                       .tables = {
                           "CREATE TABLE IF NOT EXISTS orders (id TEXT PRIMARY KEY, account TEXT NOT NULL, "
                           "product TEXT NOT NULL, time INTEGER NOT NULL)"}});
const Controller controller("PurchaseController", {{"ValidatePurchase", ValidatePurchase}});

}  // namespace
