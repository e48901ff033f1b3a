// Several orders for one product, each showing other goods, at a store that does with them whatever stores
// do, while the game is killed again and again.

#include "GameServer.h"
#include "GameStage.h"

#include "base/Random.h"
#include "platform/DeviceServices.h"
#include "purchases/PurchaseService.h"

#include <atomic>
#include <set>

namespace {

using enum WhiteboardPredefinedId;
using enum PurchaseFailureReason;

constexpr const char* product = "gold_4.99";

struct Order {
    enum Fate { paidAtOnce, paidLater, neverPaid, refused, failsAndIsPaid, neverAnswered, fates };
    enum State { unheard, asked, awaited, paid, over };
    int coins;  // what the player saw
    Fate fate;
    State state = unheard;
    std::string placedAs = {};
    int brought = 0;

    [[nodiscard]] std::string transaction() const { return std::to_string(coins); }
    [[nodiscard]] std::string receipt() const {  // names the order otherwise
        const Json named = {{"orderId", "paid " + transaction()}}, payload = {{"json", named.dump()}};
        return Json{{"Payload", payload.dump()}}.dump();
    }
};

// What outlives a game that is killed: the store's orders, and the moment of the next kill.
struct World {
    SeededRandom random;
    std::vector<Order> orders = {};
    int momentsLeft = 0;  // until the game is killed; 0: it isn't
    std::function<void()> kill = {};
    std::atomic<bool> isKilled = false;

    bool oneIn(int times) { return random.next(times) == 0; }
    Order& anyOrder() {
        return orders[static_cast<std::size_t>(random.next(static_cast<int>(orders.size())))];
    }
    // The game may be killed now. What it still does then hasn't happened.
    bool isKilledNow() {
        if (momentsLeft > 0 && --momentsLeft == 0) {
            kill();
            isKilled = true;
        }
        return isKilled;
    }
};

class AnyStore : public StorePurchasing {
public:
    explicit AnyStore(World& world) : m_world(world) {}
    [[nodiscard]] bool available() const override { return true; }
    [[nodiscard]] const std::vector<StoreProduct>& products() const override { return m_products; }

    void initialize(std::vector<StoreProduct>) override { OnInitialized(); }
    // Money may have come while the game was closed.
    void begin() {
        for (Order& order : m_world.orders) {
            if (order.fate == Order::paidAtOnce && order.state == Order::asked) order.state = Order::paid;
            if (order.state == Order::paid || m_world.oneIn(3)) goOn(order);
        }
    }
    void buy(const std::string&, const std::string& placedAs) override {
        if (m_world.isKilledNow()) return;
        m_world.orders.back().placedAs = placedAs;
        m_world.orders.back().state = Order::asked;
        m_world.isKilledNow();
    }
    void confirm(const StoreProduct& purchase) override {
        if (!m_world.isKilledNow()) find(purchase).state = Order::over;
    }
    Order& find(const StoreProduct& purchase) const {
        return *std::ranges::find(m_world.orders, purchase.transactionId, &Order::transaction);
    }

    // Says the next thing that there is to say of an order, if any. It may say that again.
    void goOn(Order& order) {
        const bool isPaid = order.state == Order::paid ||
                            (order.state == Order::asked && order.fate == Order::paidAtOnce) ||
                            (order.state == Order::awaited && order.fate != Order::neverPaid);
        StoreProduct told = m_products.front();
        told.placedAs = order.placedAs;
        if (order.state == Order::unheard || order.state == Order::over || order.fate == Order::neverAnswered)
            return;
        if (isPaid) {
            order.state = Order::paid;
            told.transactionId = order.transaction();
            told.receipt = order.receipt();
            OnPurchased(told);
        } else if (order.fate == Order::refused) {
            OnPurchaseFailed(told, UserCancelled);
        } else {
            order.state = Order::awaited;
            OnPurchaseFailed(told, order.fate == Order::failsAndIsPaid ? Unknown : PaidLater);
        }
    }

private:
    World& m_world;
    std::vector<StoreProduct> m_products = {{product, {}}};
};

}  // namespace

TEST(OrdersAtRandom, EachBringsOnceWhatItShowed) {
    constexpr int starts = 5, startCoins = 500;
    World world{.random = SeededRandom(1)};
    GameServer server;
    std::set<std::string> counted;
    int reports = 0;
    server.on("RequestReportTransaction", [&](GameServer::Player&, const Json& request) {
        if (world.isKilled) return Json();
        const std::string id = request["t"];
        const int result = counted.insert(id).second ? 0 : 3;
        if (++reports % 5 == 0) return Json();  // the answer gets lost
        return reply("ReplyReportTransaction", {{"t", id}, {"result", result}});
    });
    const TemporaryFolder player;
    for (int start = 1; start <= starts; ++start) {
        world.isKilled = false;
        world.momentsLeft = start < starts ? 1 + world.random.next(60) : 0;
        AnyStore* store = nullptr;
        GameStage stage(
            {.player = player.path(), .gameServer = server.url(), .services = [&](DeviceServices& services) {
                 auto made = std::make_unique<AnyStore>(world);
                 store = made.get();
                 services.store = std::move(made);
             }});
        world.kill = [&] {
            removeAll(player.path());
            copyFolder(stage.engine.writable, player.path());
        };
        PurchaseService& service = *stage.game().feature<PurchaseService>();
        service.OnTransaction.connect([&](const PurchaseService::Transaction& made) {
            store->find(made.product).brought = made.sold.goods()[COINS];
        });
        store->begin();
        while (start < starts && !world.isKilledNow()) {
            if (world.oneIn(4)) {
                BankPrice shown(product, "");
                shown.AddReward(COINS, 1000 + static_cast<int>(world.orders.size()));
                world.orders.push_back(
                    {shown.goods()[COINS], static_cast<Order::Fate>(world.random.next(Order::fates))});
                service.BuyProduct(shown);
            } else if (!world.orders.empty() && world.oneIn(2)) {
                store->goOn(world.anyOrder());
            } else {
                stage.driver.wait(world.oneIn(8) ? 70 : world.random.nextDouble());
            }
        }
        if (start < starts) continue;
        for (Order& order : world.orders)
            for (int word = 0; word < 2; ++word) store->goOn(order);
        stage.driver.wait(45);
        int coins = startCoins, paid = 0;
        for (const Order& order : world.orders) {
            EXPECT_NE(order.state, Order::paid) << order.coins << " never came";
            if (order.state != Order::over) continue;
            EXPECT_EQ(order.brought, order.coins);
            coins += order.coins;
            ++paid;
        }
        EXPECT_EQ(stage.valueOf(COINS), coins);
        EXPECT_GT(paid, 5);
    }
}
