/*
 * Checks how spawners recharge and how a chest opens as time passes. Most tests start from a full
 * bag with 60 items, take some out with `ChangeCapacity`, and let `PassTimeAndRecharge` move the
 * clock and apply what has become due. Capacity, state and the next recharge time are kept in the
 * item, so a test can imitate an older save by editing the item. `Initialize` is the step that
 * prepares a loaded or new item.
 */
namespace RulesTests;

public sealed class ChargingTests : RulesTestBase
{
    private const int SecondsPerItem = 3;

    private readonly SpawnerCharge _charge;

    public ChargingTests() => _charge = CreateFullSpawner();

    private ItemEntity Bag => _charge.Item;

    /// <summary>A make-up bag that can be used again with 10 items, and holds 60.</summary>
    private static SpawnerCharge CreateFullSpawner()
    {
        // The charge time covers the full 60 items, so one item takes 180 / 60 = 3 seconds.
        ItemInfo info = new(ItemSetIDs.MakeUpBag, 4);
        var spawner = (RechargingSpawnerBoardItem)Board.GetItemData(info)!;
        (spawner.Config.SmallCapacity, spawner.Config.BigCapacity, spawner.Config.ChargeTime) = (10, 60, 60 * SecondsPerItem);
        (spawner.Config.GemSkipAmount, spawner.Config.GemDecreaseCount) = (20, 5);
        var item = ItemEntityFactory.Create(info, "");
        (item.CurrentCapacity, item.SpawnerState) = (60, SpawnerState.BIG_CAPACITY);
        return new(spawner, item);
    }

    private void PassTimeAndRecharge(double seconds)
    {
        PassTime(seconds);
        var nowMs = DateUtils.GetCurrentUnixMilliseconds();
        // The correction must come before the loop. After the clock was set back, the stored time
        // would otherwise lie far in the future and nothing would become due.
        _charge.CorrectNextRechargeTime(nowMs);
        // Several recharges can be due after a long time, so the loop runs until none is left,
        // with the same `nowMs` throughout.
        while (_charge.TryStartDueRecharge(nowMs, out var dueTimeMs))
            _charge.ChangeCapacity(_charge.GetRechargedCapacity(dueTimeMs), "test");
    }

    /// <summary>
    /// Taking 60 leaves the bag empty. It stays unusable with 9 items, becomes usable with 10 and
    /// stops at 60 however long it waits. Taking 20 leaves 40, and five intervals make 45.
    /// </summary>
    [Theory]
    [InlineData(-60, 2, 0, SpawnerState.NO_CAPACITY)]
    [InlineData(-60, 9 * SecondsPerItem, 9, SpawnerState.NO_CAPACITY)]
    [InlineData(-60, 10 * SecondsPerItem, 10, SpawnerState.SMALL_CAPACITY)]
    [InlineData(-60, 1000 * SecondsPerItem, 60, SpawnerState.BIG_CAPACITY)]
    [InlineData(-20, 5 * SecondsPerItem, 45, SpawnerState.SMALL_CAPACITY)]
    public void ASpawnerRechargesItemByItem(float change, double seconds, float capacity, SpawnerState state)
    {
        _charge.ChangeCapacity(change, "test");
        PassTimeAndRecharge(seconds);
        Assert.Equal((capacity, state), (Bag.CurrentCapacity, Bag.SpawnerState));
    }

    [Fact]
    public void TheConfigCanLetOnlyEmptySpawnersRecharge()
    {
        CurrentGame.Balance.SpawnersConfig.PreventRecharge = true;
        _charge.ChangeCapacity(-20, "test");
        PassTimeAndRecharge(1000 * SecondsPerItem);
        Assert.Equal(40, Bag.CurrentCapacity);
        _charge.ChangeCapacity(-40, "test");
        PassTimeAndRecharge(1000 * SecondsPerItem);
        // The empty bag recharges to the small capacity of 10 and stops there, because it is no
        // longer empty.
        Assert.Equal(10, Bag.CurrentCapacity);
    }

    [Fact]
    public void AClockThatIsSetBackDelaysARechargeByOneIntervalAtMost()
    {
        _charge.ChangeCapacity(-20, "test");
        PassTimeAndRecharge(-DateUtils.SecondsPerDay);
        PassTimeAndRecharge(SecondsPerItem);
        // The bag had 40 items, and one interval after the clock was set back it has one more.
        Assert.Equal(41, Bag.CurrentCapacity);
    }

    /// <summary>
    /// The price starts at 20 and falls by 5 with each quarter of the time: at 0.74 two quarters
    /// have passed, so it is 20 - 2 * 5 = 10. It stays at 5 even after twice the full time.
    /// </summary>
    [Theory]
    [InlineData(0, 20)]
    [InlineData(0.24, 20)]
    [InlineData(0.26, 15)]
    [InlineData(0.74, 10)]
    [InlineData(2, 5)]
    public void ThePriceToSkipChargingFallsInSteps(double shareOfTime, int price)
    {
        _charge.ChangeCapacity(-60, "test");
        var fullTimeMs = _charge.Spawner.GetChargeTimeMs();
        PassTime(shareOfTime * fullTimeMs / 1000);
        Assert.Equal(price, ChargingRules.GetGemPriceToSkipCharging(_charge.Spawner, Bag, fullTimeMs));
    }

    [Fact]
    public void OnlyANewSpawnerGetsItsStartCapacity()
    {
        _charge.ChangeCapacity(-20, "test");
        // The bag already has a state, so its 40 items must not be filled up to 60.
        _charge.Initialize(defaultRechargeStartMs: 0);
        Assert.Equal(40, Bag.CurrentCapacity);

        var newBag = ItemEntityFactory.Create(Bag.ToItemInfo(), "");
        new SpawnerCharge(_charge.Spawner, newBag).Initialize(defaultRechargeStartMs: 0);
        Assert.Equal((60, SpawnerState.BIG_CAPACITY), (newBag.CurrentCapacity, newBag.SpawnerState));
    }

    [Fact]
    public void ASpawnerOfAnOlderSaveAlsoRechargesForTheTimeAway()
    {
        _charge.ChangeCapacity(-5, "test");
        Bag.NextRechargeAt = 0;

        // The save has no next recharge time, so the given start is used. It lies two intervals
        // back, and 55 items become 57.
        _charge.Initialize(defaultRechargeStartMs: DateUtils.GetCurrentUnixMilliseconds() - 2 * SecondsPerItem * 1000);
        PassTimeAndRecharge(0);
        Assert.Equal(57, Bag.CurrentCapacity);
    }

    [Fact]
    public void AChestAlsoOpensWhileTheGameIsClosed()
    {
        var data = (ChestBoardItem)Board.GetItemData(ItemSetIDs.WelcomeChest, 1)!;
        ChestLock chest = new(data, new ItemEntity());
        AssertState(ChestState.WAITING);

        chest.SetState(ChestState.CHARGING);
        AssertState(ChestState.CHARGING);
        PassTime(data.Config.ChargeTime);
        AssertState(ChestState.CHARGED);

        void AssertState(ChestState expectedState)
        {
            // Initializing before each check imitates loading the save again, so the state must
            // follow from the saved item and the clock.
            chest.Initialize();
            Assert.Equal(expectedState, chest.Item.ChestState);
        }
    }
}
