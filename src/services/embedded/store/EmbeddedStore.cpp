#include "services/embedded/store/EmbeddedStore.h"

#include "engine/Engine.h"
#include "engine/content/Content.h"
#include "engine/records/Files.h"
#include "engine/text/Texts.h"
#include "engine/text/Translations.h"
#include "engine/views/Views.h"
#include "services/Conditions.h"
#include "services/Secrets.h"
#include "services/embedded/Sheet.h"
#include "services/online/Line.h"

namespace services {

using namespace engine;

namespace {
class PurchaseSheet : public Sheet {
public:
    Ref<Text> product;
    Ref<Text> price;

    void Describe(Fields& f) override {
        Sheet::Describe(f);
        FIELDS(product, price);
    }
};
REGISTER(PurchaseSheet);

// Pending purchases by their transaction: [product, payload].
std::string PendingFile() { return Files::DataFolder() + "/purchases.json"; }

bool IsPurchase(const Value& kept) {
    return kept.IsArray() && kept.Items().size() == 2 && kept.Items()[0].IsText() && kept.Items()[1].IsText();
}

// What can't be read is set aside: the store goes on with the rest.
Value ReadPending() {
    if (!Files::Exists(PendingFile())) return Value::EmptyObject();
    try {
        Value pending = Value::Parse(Files::Read(PendingFile()));
        if (pending.IsObject()) return pending;
    } catch (const std::exception& error) {
        Log::Error(PendingFile() + ": " + error.what());
    }
    Files::SetAside(PendingFile());
    return Value::EmptyObject();
}

void Charge(const PurchaseStore::Purchase& purchase, bool isWanted, const Reply<PurchaseStore::Purchase>& reply) {
    const auto told = [isWanted, reply](const Answer& answer, const PurchaseStore::Purchase& made) {
        reply(isWanted ? answer : Answer::Cancelled(), made);
    };
    Line::Ask<PurchaseStore::Purchase>("Buy " + purchase.productId, told, [purchase, isWanted] {
        if (!isWanted) return PurchaseStore::Purchase{};
        if (Conditions::purchase == Conditions::Purchase::Fail) throw Refused(FAILED_PRECONDITION, "PaymentDeclined");
        Value pending = ReadPending();
        pending.Set(purchase.transaction, Value::Array{purchase.productId, purchase.payload});
        Files::Write(PendingFile(), pending.ToJson());
        return purchase;
    });
}
}  // namespace

void EmbeddedStore::Init(std::vector<std::string> productIds, Reply<std::vector<Purchase>> reply) {
    Line::Ask("Store Init", std::move(reply), [this, productIds = std::move(productIds)] {
        const std::shared_ptr<const Value> table = Content::Table("store");
        for (const std::string& id : productIds) {
            const Value& row = (*table)["products"][id.substr(id.rfind('.') + 1)];
            if (row.IsNull()) continue;
            const double price = row.Items().at(0).Fraction();
            const std::string priceText = (*table)["sign"].Text() + ToText(static_cast<float>(price), "0.00");
            listings[id] = {{id, "", priceText, (*table)["currency"].Text(), price}, row.Items().at(1).Text()};
        }
        std::vector<Purchase> purchases;
        const Value pending = ReadPending();
        for (const auto& [transaction, kept] : pending.Fields())
            if (IsPurchase(kept)) purchases.push_back({kept.Items()[0].Text(), transaction, kept.Items()[1].Text()});
            else Log::Error("no purchase can be read from " + kept.ToJson());
        return purchases;
    });
}

const PurchaseStore::Product* EmbeddedStore::Find(const std::string& id) const {
    const auto found = listings.find(id);
    if (found == listings.end()) return nullptr;
    found->second.product.title = Translations::Get(found->second.titleTerm);
    return &found->second.product;
}

void EmbeddedStore::Buy(const std::string& productId, std::string payload, Reply<Purchase> reply) {
    const Product* product = Find(productId);
    if (!product)
        return Line::Ask("Buy " + productId, std::move(reply), []() -> Purchase { throw Refused(NOT_FOUND, "ProductUnavailable"); });
    const Purchase purchase{productId, RandomText(20), std::move(payload)};
    if (Conditions::purchase != Conditions::Purchase::Ask)
        return Charge(purchase, Conditions::purchase != Conditions::Purchase::Cancel, reply);
    const Ref<Object> view = Instantiate(Content::GetTemplate("PurchaseSheet"));
    KeepAcrossScenes(view);
    const Ref<PurchaseSheet> sheet = view->GetComponent<PurchaseSheet>();
    sheet->product->text = product->title;
    sheet->price->text = product->priceText;
    sheet->answer = [purchase, reply = std::move(reply)](bool isWanted) {
        if (isWanted) Deliberate::Expect("money");
        Charge(purchase, isWanted, reply);
    };
}

void EmbeddedStore::Confirm(const std::string& transaction) {
    Line::Ask("Store Confirm", Reply<>(), [transaction] {
        Value pending = ReadPending();
        if (pending.Remove(transaction)) Files::Write(PendingFile(), pending.ToJson());
    });
}

}  // namespace services
