namespace RibbonRoom;

/// <summary>The shop's saved state.</summary>
public partial class ShopEntity
{
    public int CreatedAtLevel;
    public StarterPackEntity StarterPackEntity = null!;
    public DailyBundlesEntity DailyBundlesEntity = null!;
    public DayDetailsEntity DayDetailsEntity = null!;
    public OutOfEnergyPackEntity OutOfEnergyPackEntity = null!;
    public DailySuppliesEntity DailySuppliesEntity = null!;

    public ShopEntity() { }

    public ShopEntity(int level)
    {
        CreatedAtLevel = level;
        CreateMissingEntities();
    }

    /// <summary>Completes a record that an older version saved.</summary>
    public void CreateMissingEntities()
    {
        if (CreatedAtLevel == 0)
            CreatedAtLevel = CurrentGame.Player?.User.Level ?? 1;
        StarterPackEntity ??= new(CreatedAtLevel);
        DailyBundlesEntity ??= new([]);
        DayDetailsEntity ??= new();
        OutOfEnergyPackEntity ??= new();
        DailySuppliesEntity ??= new();
    }

    /// <summary>Counts a session of the daily bundles. True when it began a new day.</summary>
    public bool CountDailyBundlesSession(BoardEntity boardEntity, bool isProgramStart)
    {
        var days = DailyBundlesEntity.Days ??= [];
        var today = DailyBundlesEntity.FindTodaysRecord();
        DailyBundlesEntity.UpdateTiers(boardEntity, today is null);
        if (today != null)
            today.SessionCount++;
        else
        {
            days.Add(new() { Day = DateUtils.GetDateToken(DateUtils.GetCurrentMilliseconds()), SessionCount = isProgramStart ? 1 : 0 });
            EventBus<ShopEvents.DailyBundlesChanged>.Raise(new());
        }

        EventBusRaiser.SaveBoard();
        return today is null;
    }

    /// <summary>The first showing starts the pack's clock.</summary>
    public void StartStarterPackCountdown(int playerLevel)
    {
        if (StarterPackEntity.StarterPackShownAtLevel >= 1)
            return;
        int seconds = MasterController.GetShopOfferManager()?.StarterPackConfig?.StarterPackDurationSecond ?? 0;
        StarterPackEntity.StarterPackFinishTime = DateUtils.GetCurrentMilliseconds() + seconds * 1000L;
        StarterPackEntity.StarterPackShownAtLevel = playerLevel;
        EventBusRaiser.SaveBoard();
    }

    public long GetStarterPackRemainingMs() => StarterPackEntity.GetRemainingMs();

    public void DisableStarterPack()
    {
        CreateMissingEntities();
        StarterPackEntity.StarterPackDisabled = true;
        EventBusRaiser.SaveBoard();
    }
}
