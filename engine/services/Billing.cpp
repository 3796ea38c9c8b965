#include "engine/services/Billing.h"

#include "engine/base/Crypto.h"
#include "engine/content/Asset.h"
#include "engine/content/Resources.h"
#include "engine/device/Keychain.h"
#include "engine/objects/Object.h"
#include "engine/services/Outside.h"
#include "json/Parser.h"
#include "json/Writer.h"

namespace {

constexpr const char* signingKeyName = "Billing.SigningKey";
constexpr const char* purchasesName = "Billing.Purchases";  // not consumed yet: {order: receipt}

std::string listener, method;
Billing::Dialog dialog;
Billing::Mood mood = Billing::Mood::Well;
bool isFinishing = false;  // somebody waits until all purchases are consumed

void Tell(const std::string& event, const std::string& data = "") {
  if (mood == Billing::Mood::Silent) return;
  const std::string message =
      Json::Writer::Write(Json::Value::Object({{"event", event}, {"data", data}}), false);
  Outside::Answer([message] {
    if (const Ref<Object> object = Object::Find(listener)) object->Send(method, message);
  });
}

// --- the products

std::vector<Billing::Product> Products() {
  const Ref<TextAsset> file = Resources::Load<TextAsset>("Data/BillingProducts");
  const Json::Value list = file ? Json::Parser::Parse(file->Text()) : Json::Value();
  Resources::Unload(file);
  std::vector<Billing::Product> products;
  for (const Json::Value one : list.Elements()) {
    products.push_back({one["identifier"].Text(), one["title"].Text(), one["localizedPrice"].Text(),
                        one["currencyCode"].Text(), one["price"].AsFloat()});
  }
  return products;
}

bool IsListed(const std::string& skus, const std::string& sku) {
  return ("," + skus + ",").find("," + sku + ",") != std::string::npos;
}

// --- the purchases

Json::Value Purchases() {
  const Json::Value kept = Json::Parser::Parse(Keychain::Get(purchasesName));
  return kept.IsObject() ? kept : Json::Value::Object();
}

void Keep(const Json::Value& purchases) {
  Keychain::Set(purchasesName, Json::Writer::Write(purchases, false));
}

std::string SigningKey() {
  std::string key = Keychain::Get(signingKeyName);
  if (key.empty()) Keychain::Set(signingKeyName, key = Crypto::Hex(Crypto::RandomBytes(16)));
  return key;  // its 32 digits are used directly
}

std::string ReceiptFor(const std::string& order, const std::string& sku, const std::string& payload) {
  const std::string signedData = Json::Writer::Write(
      Json::Value::Object({{"orderId", order}, {"productId", sku}, {"developerPayload", payload}}), false);
  const std::string key = SigningKey();
  return Json::Writer::Write(Json::Value::Object({{"signedData", signedData},
                                                  {"signature", Crypto::Hex(Crypto::Sign(signedData, key))},
                                                  {"key", Crypto::Hex(Crypto::PublicKeyOf(key))}}),
                             false);
}

void Report(const std::string& receipt) {
  Tell("IAPPurchaseSuccessfulPendingVerificationEvent", receipt);
}

void Sell(const std::string& sku, const std::string& payload) {
  const std::string order = "order-" + Crypto::Hex(Crypto::RandomBytes(12));
  const std::string receipt = ReceiptFor(order, sku, payload);
  const Json::Value purchases = Purchases();
  purchases.SetItem(order, receipt);
  Keep(purchases);
  Report(receipt);
}

// The receipt of a purchase of this product that is not consumed yet; "" if there is none.
std::string PaidReceiptOf(const std::string& sku) {
  for (const auto& [order, receipt] : Purchases().Members()) {
    const Json::Value purchase =
        Json::Parser::Parse(Json::Parser::Parse(receipt.Text())["signedData"].Text());
    if (purchase["productId"].View() == sku) return receipt.Text();
  }
  return "";
}

void TellWhenFinished() {
  if (isFinishing && Purchases().IsEmpty()) Tell("IAPPendingPurchasesDoneEvent");
  isFinishing = isFinishing && !Purchases().IsEmpty();
}

}  // namespace

void Billing::Init(const std::string&, const std::string& object, const std::string& methodName) {
  Outside::Note("Billing.Init");
  listener = object;
  method = methodName;
  Tell(mood == Mood::DoesNotStart ? "IAPInitFailedEvent" : "IAPInitSuccessEvent");
}

void Billing::QueryInventory(const std::string& skus) {
  Outside::Note("Billing.QueryInventory " + skus);
  if (mood == Mood::KnowsNoProducts) return Tell("IAPProductListRequestFailedEvent");
  const Json::Value list = Json::Value::Array();
  for (const Product& product : Products()) {
    if (!IsListed(skus, product.identifier)) continue;
    list.Append(Json::Value::Object({{"identifier", product.identifier},
                                     {"localizedPrice", product.localizedPrice},
                                     {"currencyCode", product.currencyCode},
                                     {"price", static_cast<float>(product.price)}}));
  }
  Tell("IAPProductListReceivedEvent", Json::Writer::Write(list, false));
}

void Billing::PurchaseProduct(const std::string& sku, const std::string& payload) {
  Outside::Note("Billing.PurchaseProduct " + sku);
  Tell("IAPPurchaseInProgressEvent", sku);
  const std::vector<Product> products = Products();
  const auto product = std::ranges::find(products, sku, &Product::identifier);
  if (product == products.end()) return Tell("IAPPurchaseInvalidProductEvent", sku);
  if (mood == Mood::Fails) return Tell("IAPPurchaseFailedEvent", sku);
  if (mood == Mood::Forbidden) return Tell("IAPPurchaseDisabledEvent", sku);
  // If the player has paid, but not received it yet, nothing is paid again.
  if (const std::string paid = PaidReceiptOf(sku); !paid.empty()) return Report(paid);
  if (!dialog) return Tell("IAPPurchaseCancelledEvent", sku);
  dialog(*product, [sku, payload, answered = std::make_shared<bool>(false)](bool pays) {
    if (std::exchange(*answered, true)) return;
    pays ? Sell(sku, payload) : Tell("IAPPurchaseCancelledEvent", sku);
  });
}

void Billing::ConsumeProduct(const std::string& receipt) {
  const Json::Value purchases = Purchases();
  std::string order;
  for (const auto& [paid, itsReceipt] : purchases.Members()) {
    if (itsReceipt.View() == receipt) order = paid;
  }
  Outside::Note("Billing.ConsumeProduct " + order);
  if (order.empty()) return Tell("IAPPurchaseConsumeFailedEvent");
  purchases.Remove(order);
  Keep(purchases);
  Tell("IAPPurchaseConsumeProvisionItemEvent", order);
  TellWhenFinished();
}

void Billing::FinishPendingTransactions() {
  Outside::Note("Billing.FinishPendingTransactions");
  isFinishing = true;
  for (const auto& [order, receipt] : Purchases().Members()) Report(receipt.Text());
  TellWhenFinished();
}

void Billing::SetDialog(Dialog newDialog) {
  dialog = std::move(newDialog);
}
void Billing::SetMood(Mood newMood) {
  mood = newMood;
}
