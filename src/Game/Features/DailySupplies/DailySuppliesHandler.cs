namespace RibbonRoom;

/// <summary>A few things to take for free, for an ad or for gems, whose stock is renewed every day.</summary>
public sealed class DailySuppliesHandler : FeatureHandlerBase, IBoardEventProcessHandler, IShelf
{
    private const string LOG_PREFIX = "Daily Supplies: ";
    private const int LegacyDaysKept = 7;

    /// <summary>The last second of 2024, so that periods of a day end just before midnight, UTC.</summary>
    private const long Epoch = 1_735_689_599_000;

    private readonly DailySuppliesConfig _config;
    private readonly BoardEntity _player;
    private StockPeriod? _period;

    public DailySuppliesHandler(DailySuppliesConfig config, BoardEntity boardEntity)
    {
        (ID, _config, _player) = (FeatureIDs.DailySupplies, config, boardEntity);
        boardEntity.GetShopEntity().GenerateEntitiesIfNull();
    }

    public static DailySuppliesHandler? Current => CurrentGame.Features?.GetHandler<DailySuppliesHandler>();

    public List<DailySupplySlot> Slots { get; } = [];
    public bool IsUnlocked { get; private set; }
    public override bool IsActive => IsUnlocked;
    public int UnlockedLevel => _config.UnlockedLevel;
    public long RemainingTime => (_period?.GetFinishUnix() ?? 0) - DateUtils.CurrentMillisecond();

    IEnumerable<ShelfSlot> IShelf.Slots => Slots.Where(slot => slot.IsActive);

    private Dictionary<DateTime, StockPeriod> Periods => _player.GetShopEntity().DailySuppliesEntity.DailySupplies;

    public override void Initialize()
    {
        // Whoever has had them keeps them, whatever level they ask of newcomers.
        IsUnlocked = _player.User.Level >= UnlockedLevel || Periods.Count > 0;
        ConvertLegacyDays();
        if (IsUnlocked)
            OpenPeriod();
        IsInitialized = true;
    }

    public override void Process()
    {
        if (!IsUnlocked || _period!.IsUnderWay())
            return;
        OpenPeriod();
        EventBus<ShelfEvents.Restocked>.Raise(new(this));
    }

    public void ProcessBoardEvent() => Process();

    public override void ProcessLevelUp()
    {
        if (IsUnlocked || _player.User.Level < UnlockedLevel)
            return;
        IsUnlocked = true;
        OpenPeriod();
        EventBus<ShelfEvents.Opened>.Raise(new());
    }

    public bool HasFreeFilledSlot() => Slots.Exists(slot => slot is { SlotType: SupplyPriceType.Free, IsActive: true } && slot.HasCount());

    private void OpenPeriod()
    {
        var finish = ShopHandler.NextOnGrid(Epoch, _config.DurationMs, DateUtils.CurrentMillisecond());
        (_period, var isNew) = ShopHandler.OpenPeriod(Periods, finish);
        Slots.Clear();
        foreach (var config in _config.DailySuppliesList.OrderBy(config => config.SlotID))
        {
            // There is room, and a name, for one thing.
            if (!config.HasPrice || config.Read().Count != 1)
            {
                LogManager.LogWarningToAll($"{LOG_PREFIX}Warning103 Wrong vesk combination in slot {config.SlotID}");
                continue;
            }

            if (!isNew && !_period.SlotEntities.Exists(stock => stock.ID == config.SlotID))
                LogManager.LogWarning($"{LOG_PREFIX}Warning101 Wrong slot count! Slot {config.SlotID} has come since the period began");
            Slots.Add(new(config, _period.StockOf(config)));
        }

        if (isNew)
            LogManager.Log($"{LOG_PREFIX}New Daily Supplies are created");
        SaveBoard();
    }

    private void ConvertLegacyDays()
    {
        var days = _player.GetShopEntity().DayDetailsEntity.DayDetails;
        foreach (var day in days.TakeLast(LegacyDaysKept).Reverse())
        {
            var date = DateUtils.ToDateTimeDD_MM_YYYY(day.Day);
            Periods.TryAdd(
                date,
                new()
                {
                    FinishDateTime = date,
                    SlotEntities =
                    [
                        new() { ID = 1, RemainingCount = day.DailySupplyFreeClaimed ? 0 : 1 },
                        new() { ID = 2, RemainingCount = day.DailySupplyRewardedClaimed ? 0 : 1 },
                    ],
                }
            );
        }

        if (days.Count > 0)
            LogManager.Log(
                $"{LOG_PREFIX}Old entity is converted:\nOld: {JsonUtils.ForceSerializeToJson(days)}\nNew: {JsonUtils.ForceSerializeToJson(Periods)}"
            );
        days.Clear();
    }
}
