/*
 * Keeps the daily shelf's stock in the player's save and builds the shelf's slots on it, period by
 * period. Initialize settles whether the shelf is unlocked, converts the day records of older
 * saves and then starts a period if it may; UpdateFeature starts the next one when the current one
 * has ended, and OnLevelUp starts one when the player reaches the unlock level. These paths meet
 * in StartStockPeriod, which finds or creates the saved period, rebuilds the slots and saves the
 * player data.
 */
namespace RibbonRoom;

/// <summary>Offers a few items each day for free, for an ad or for gems.</summary>
public sealed class DailySuppliesHandler : FeatureHandlerBase, IFeatureUpdatedOnEventBoard, IFeatureWithShopSection, IShopShelf
{
    private const string LogPrefix = "Daily Supplies: ";
    private const int MaxDaysTakenFromOlderSaves = 7,
        LegacyFreeSlotId = 1,
        LegacyAdSlotId = 2;

    /// <summary>The last second of 2024, from which all daily periods are counted. They end just before midnight UTC.</summary>
    private const long FirstStockPeriodEndMs = 1_735_689_599_000;

    private readonly DailySuppliesConfig _config;
    private readonly PlayerSave _player;
    private ShelfStockPeriod? _stockPeriod;

    public DailySuppliesHandler(DailySuppliesConfig config, PlayerSave playerSave)
    {
        ID = FeatureIDs.DailySupplies;
        _config = config;
        _player = playerSave;
        playerSave.GetShopEntity().CreateMissingSaveParts();
    }

    public static DailySuppliesHandler? Current => CurrentGame.Features?.GetHandler<DailySuppliesHandler>();

    public List<DailySupplySlot> Slots { get; } = [];
    public bool IsUnlocked { get; private set; }
    public override bool IsActive => IsUnlocked;
    public int UnlockLevel => _config.UnlockedLevel;
    /// <summary>
    /// Negative before a period has started, because a missing period counts as ending at 0.
    /// </summary>
    public long MsUntilRestock => (_stockPeriod?.GetEndTimeMs() ?? 0) - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// The shop sees a filtered view: slots whose item belongs to a feature that is not running
    /// stay in the public list but are hidden here.
    /// </summary>
    IEnumerable<ShelfSlot> IShopShelf.Slots => Slots.Where(slot => slot.IsRewardAvailable);

    private Dictionary<DateTime, ShelfStockPeriod> StockPeriodsByEndDate => _player.GetShopEntity().DailySuppliesEntity.DailySupplies;

    public override void Initialize()
    {
        // Players who have had the daily supplies before keep them, even if their level is now too low.
        IsUnlocked = _player.User.Level >= UnlockLevel || StockPeriodsByEndDate.Count > 0;
        // Must run before StartStockPeriod, so that the converted days are already in the
        // dictionary in which the current period is looked up.
        ConvertStockOfOlderSaves();
        if (IsUnlocked)
            StartStockPeriod();
        IsAvailable = true;
    }

    public override void UpdateFeature()
    {
        // The period cannot be null once IsUnlocked is true, because Initialize and OnLevelUp both
        // start one after setting it.
        if (!IsUnlocked || _stockPeriod!.IsInProgress())
            return;
        StartStockPeriod();
        EventBus<ShopShelfEvents.ShelfRestocked>.Raise(new(this));
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public override void OnLevelUp()
    {
        if (IsUnlocked || _player.User.Level < UnlockLevel)
            return;
        IsUnlocked = true;
        StartStockPeriod();
        EventBus<ShopShelfEvents.ShelfAvailabilityChanged>.Raise(new());
    }

    public ShopSectionOrder ShopSectionOrder => ShopSectionOrder.DailySupplies;

    public void AddShopSection(ShopPagesController shop)
    {
        if (IsActive)
            shop.AddSectionToTodayPage<ShopDailySuppliesSection>("SuppliesSection").Initialize(this);
        else
            shop.AddLockedSectionToTodayPage("key_daily_supplies", "shop/bundle-2", UnlockLevel);
    }

    /// <summary>
    /// Availability is checked as well as stock, so a free slot that is hidden from the shop does
    /// not count.
    /// </summary>
    public bool HasFreeItemInStock() =>
        Slots.Exists(slot => slot is { PriceType: ShelfSlotPriceType.Free, IsRewardAvailable: true } && slot.IsInStock());

    private void StartStockPeriod()
    {
        // Boundaries are counted from a fixed moment, not from the player's first visit. The start
        // of the next period serves as the end of the current one.
        var periodEnd = ShelfRestocker.GetNextStockPeriodStart(
            FirstStockPeriodEndMs,
            _config.DurationMs,
            DateUtils.GetCurrentUnixMilliseconds()
        );
        (_stockPeriod, var isNewPeriod) = ShelfRestocker.GetOrStartCurrentStockPeriod(StockPeriodsByEndDate, periodEnd);
        CreateSlots(_stockPeriod, isNewPeriod);

        if (isNewPeriod)
            LogManager.Log($"{LogPrefix}New Daily Supplies are created");
        // Saved after CreateSlots, which may have added stock entries to the period.
        SavePlayerData();
    }

    private void CreateSlots(ShelfStockPeriod stockPeriod, bool isNewPeriod)
    {
        Slots.Clear();
        foreach (var config in _config.DailySuppliesList.OrderBy(config => config.SlotID))
        {
            // Slots without a valid price or with several rewards are left out, because a slot can show only one reward.
            if (!config.IsPriceValid || config.GetValidRewards().Count != 1)
            {
                LogManager.LogWarningAlways($"{LogPrefix}Warning103 Wrong vesk combination in slot {config.SlotID}");
                continue;
            }

            // Must be looked up before GetOrAddSlotStock, which adds the missing entry and would
            // make the slot look as if it had been saved.
            var hasSavedStock = stockPeriod.SlotEntities.Exists(stock => stock.ID == config.SlotID);
            if (!isNewPeriod && !hasSavedStock)
                LogManager.LogWarning($"{LogPrefix}Warning101 Wrong slot count! Slot {config.SlotID} has come since the period began");
            Slots.Add(new(config, stockPeriod.GetOrAddSlotStock(config)));
        }
    }

    /// <summary>
    /// Moves at most the last seven day records into the new dictionary: of ten records, the tenth
    /// to the fourth are converted and the first three are dropped. Newest come first because
    /// TryAdd keeps the entry that is already there, so a later record wins over an earlier one of
    /// the same date, and a saved period wins over both.
    /// </summary>
    private void ConvertStockOfOlderSaves()
    {
        var days = _player.GetShopEntity().DayDetailsEntity.DayDetails;
        var newestDaysFirst = days.TakeLast(MaxDaysTakenFromOlderSaves).Reverse();
        foreach (var day in newestDaysFirst)
        {
            var date = DateUtils.ParseUtcDateText(day.Day);
            StockPeriodsByEndDate.TryAdd(date, ConvertDayToStockPeriod(day, date));
        }

        if (days.Count > 0)
            LogManager.Log(
                $"{LogPrefix}Old entity is converted:\nOld: {JsonUtils.SerializeWithRetries(days)}\nNew: {JsonUtils.SerializeWithRetries(StockPeriodsByEndDate)}"
            );
        // Emptied so that a later call finds nothing to convert, but only after the log has
        // printed the old records.
        days.Clear();
    }

    /// <summary>
    /// Turns the two claimed flags into stock counts: a day with only the free item claimed becomes
    /// slot 1 with 0 left and slot 2 with 1 left.
    /// </summary>
    private static ShelfStockPeriod ConvertDayToStockPeriod(OldDailySuppliesDayEntity day, DateTime date) =>
        new()
        {
            FinishDateTime = date,
            SlotEntities =
            [
                new() { ID = LegacyFreeSlotId, RemainingCount = day.DailySupplyFreeClaimed ? 0 : 1 },
                new() { ID = LegacyAdSlotId, RemainingCount = day.DailySupplyRewardedClaimed ? 0 : 1 },
            ],
        };
}
