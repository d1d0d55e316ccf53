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
        GenerateEntitiesIfNull();
    }

    /// <summary>Completes a record that an older version saved.</summary>
    public void GenerateEntitiesIfNull()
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
    public bool ArrangeDaySessionAndPackageTiers(BoardEntity boardEntity, bool isFirstInit)
    {
        var days = DailyBundlesEntity.Days ??= [];
        var today = DailyBundlesEntity.FindToday();
        DailyBundlesEntity.CalculateTiers(boardEntity, today is null);
        if (today != null)
            today.SessionCount++;
        else
        {
            days.Add(new() { Day = DateUtils.GetDateToken(DateUtils.CurrentMillisecond()), SessionCount = isFirstInit ? 1 : 0 });
            EventBus<ShopEvents.DailyBundlesChanged>.Raise(new());
        }

        EventBusRaiser.SaveBoard();
        return today is null;
    }

    /// <summary>The first showing starts the pack's clock.</summary>
    public void SetStarterPackShown(int level)
    {
        if (StarterPackEntity.StarterPackShownAtLevel >= 1)
            return;
        int seconds = MasterController.GetIAPPackageManager()?.StarterPackConfig?.StarterPackDurationSecond ?? 0;
        StarterPackEntity.StarterPackFinishTime = DateUtils.CurrentMillisecond() + seconds * 1000L;
        StarterPackEntity.StarterPackShownAtLevel = level;
        EventBusRaiser.SaveBoard();
    }

    public long GetStarterPackRemainingTime() => StarterPackEntity.GetRemainingTime();

    public void SetStarterPackDisabled()
    {
        GenerateEntitiesIfNull();
        StarterPackEntity.StarterPackDisabled = true;
        EventBusRaiser.SaveBoard();
    }
}
