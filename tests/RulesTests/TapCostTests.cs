/*
 * Checks what a tap on a spawner costs, when it is refused and what paying does to the player's
 * energy. The class plays the part of a shown board without an event, and passes on the Player and
 * Board of its base class. GetTapCost creates a new TapCost from the current state, so the tests
 * set energy, spawner state and event handlers before they call it.
 */
namespace RulesTests;

public sealed class TapCostTests : RulesTestBase, IShownBoard
{
    private const long RefillIntervalMs = 90_000;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so a spawner state set in one
    /// case does not reach the next.
    /// </summary>
    private readonly ItemEntity _bag = new() { SetID = ItemSetIDs.MakeUpBag, Level = 4 };

    PlayerSave IShownBoard.PlayerSave => Player;
    BoardWeekEntity? IShownBoard.EventEntity => null;
    BoardData IShownBoard.BoardData => Board;
    bool IShownBoard.IsEventBoard => false;

    /// <summary>
    /// Working out or paying a cost must not remove items, so such a call makes the test fail.
    /// </summary>
    void IShownBoard.RemoveItemsOfSet(int itemSetId) => throw new NotSupportedException();

    private TapCost GetTapCost(bool isFreeInTutorial = false) =>
        new(_bag, Board.GetItemData(_bag.ToItemInfo())!, this, Features, isFreeInTutorial);

    [Fact]
    public void ATapCostsOneEnergyAndOneItemOfTheSpawner()
    {
        var cost = GetTapCost();
        Assert.Equal((true, 1, 1f), (cost.NeedsEnergy, cost.FullEnergy, cost.Capacity));
    }

    [Fact]
    public void ATutorialStepCanMakeTapsFree() => Assert.False(GetTapCost(isFreeInTutorial: true).NeedsEnergy);

    [Theory]
    [InlineData(ItemSetIDs.MakeUpBag, true)]
    [InlineData(ItemSetIDs.SportsBag, false)]
    public void ASpawnThatGivesTheCurrencyOfAnEventIsFree(int spawnerOfEvent, bool isFree)
    {
        // The event names one spawner set. If that is the set of the tapped bag, the tap needs no
        // energy and Capacity is null; with another set the usual cost applies.
        Features.Handlers.Add(new EventWithCurrencyReadyToSpawn(spawnerOfEvent));
        var cost = GetTapCost();
        Assert.Equal((!isFree, isFree), (cost.NeedsEnergy, cost.Capacity is null));
    }

    [Theory]
    [InlineData(SpawnerState.BIG_CAPACITY, 1, null)]
    [InlineData(SpawnerState.BIG_CAPACITY, 2, TapRefusal.EnergyTooLow)]
    [InlineData(SpawnerState.NO_CAPACITY, 1, TapRefusal.SpawnerEmpty)]
    public void ATapIsRefusedIfTheSpawnerIsEmptyOrThePlayerLacksEnergy(SpawnerState state, int energyCost, TapRefusal? refusal)
    {
        // With an energy of 1, a cost of 1 is just affordable and a cost of 2 is not. In the last
        // case the energy suffices, so the refusal can only come from the empty spawner.
        Player.User.Energy = 1;
        _bag.SpawnerState = state;
        Assert.Equal(refusal, GetTapCost().FindRefusal(energyCost));
    }

    [Theory]
    [InlineData(ChestState.WAITING, TapRefusal.ChestLocked)]
    [InlineData(ChestState.CHARGING, TapRefusal.ChestLocked)]
    [InlineData(ChestState.CHARGED, null)]
    public void AChestGivesItemsOnceItIsUnlocked(ChestState state, TapRefusal? refusal)
    {
        ItemEntity chest = new()
        {
            SetID = ItemSetIDs.WelcomeChest,
            Level = 1,
            ChestState = state,
        };
        TapCost cost = new(chest, Board.GetItemData(chest.ToItemInfo())!, this, Features);
        // A cost of 0 keeps energy out of the result, so only the state of the chest decides.
        Assert.Equal(refusal, cost.FindRefusal(0));
    }

    /// <summary>The refill timer only starts when the player spends from full energy. It must not start again later.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(1, false)]
    public void SpendingFromFullEnergyStartsTheRefillTimer(int missingEnergy, bool isTimerStarted)
    {
        // A time far in the past, which cannot be mistaken for a newly started timer.
        const long OldRefillTime = 1;
        Player.User.Energy = Board.GetMaxEnergy() - missingEnergy;
        Player.User.NextEnergyUpdatesAt = OldRefillTime;

        // From full energy, paying 2 leaves the maximum minus 2 and starts the timer. With 1
        // already missing, it leaves the maximum minus 3 and the old refill time has to survive.
        GetTapCost().Pay(2, RefillIntervalMs);

        Assert.Equal(Board.GetMaxEnergy() - missingEnergy - 2, Player.User.Energy);
        // The comparison is exact, so the clock must give the same time here as it did during Pay.
        var newRefillTime = DateUtils.GetCurrentUnixMilliseconds() + RefillIntervalMs;
        Assert.Equal(isTimerStarted ? newRefillTime : OldRefillTime, Player.User.NextEnergyUpdatesAt);
    }

    /// <summary>
    /// Stays ready whatever SetCurrencyReadyToSpawn is told, so building a TapCost repeatedly would
    /// give the same result.
    /// </summary>
    private sealed class EventWithCurrencyReadyToSpawn(int spawnerSetId) : IEventWithSpawnedCurrency
    {
        public List<int> ItemSetIdsOfSpawnersWithCountedTaps => [spawnerSetId];

        public bool IsCurrencyReadyToSpawn() => true;

        public void SetCurrencyReadyToSpawn(bool isReady) { }

        public int GetLevelOfNextCurrencyItem() => 1;

        public void OnSpawnerTapped(SpawnerTap tap) { }
    }
}
