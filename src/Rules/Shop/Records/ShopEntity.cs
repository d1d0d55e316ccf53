namespace RibbonRoom;

public partial class ShopEntity
{
    public int CreatedAtLevel;
    public StarterPackEntity StarterPackEntity = null!;
    public DailyBundlesEntity DailyBundlesEntity = null!;
    public OldDailySuppliesEntity DayDetailsEntity = null!;
    public OutOfEnergyPackEntity OutOfEnergyPackEntity = null!;
    public DailySuppliesEntity DailySuppliesEntity = null!;

    public ShopEntity() { }

    public ShopEntity(int level)
    {
        CreatedAtLevel = level;
        CreateMissingSaveParts();
    }

    /// <summary>Creates the parts that are missing in the save of an older version.</summary>
    public void CreateMissingSaveParts()
    {
        if (CreatedAtLevel == 0)
            CreatedAtLevel = CurrentGame.Player?.User.Level ?? 1;
        StarterPackEntity ??= new(CreatedAtLevel);
        DailyBundlesEntity ??= new([]);
        DayDetailsEntity ??= new();
        OutOfEnergyPackEntity ??= new();
        DailySuppliesEntity ??= new();
    }

    public void CountSessionOfToday(PlayerSave playerSave, IReadOnlyDictionary<int, int> tierIncrementsByBundleId)
    {
        DailyBundlesEntity.Days ??= [];
        var today = DailyBundlesEntity.FindBundlesOfToday();
        if (today == null)
        {
            StartNewDayForDailyBundles(playerSave, sessionCount: 1, tierIncrementsByBundleId);
            return;
        }
        DailyBundlesEntity.UpdatePriceTierAndBundleVersion(playerSave, isNewDay: false, tierIncrementsByBundleId);
        today.SessionCount++;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Adds an entry for the current UTC day to the saved days of the daily bundles.</summary>
    /// <param name="playerSave">The save that contains this shop.</param>
    /// <param name="sessionCount">How many sessions have started today.</param>
    /// <param name="tierIncrementsByBundleId">By how many tiers the price rises after a bundle was bought.</param>
    public void StartNewDayForDailyBundles(PlayerSave playerSave, int sessionCount, IReadOnlyDictionary<int, int> tierIncrementsByBundleId)
    {
        DailyBundlesEntity.UpdatePriceTierAndBundleVersion(playerSave, isNewDay: true, tierIncrementsByBundleId);
        string dayToken = DateUtils.GetUtcDateText(DateUtils.GetCurrentUnixMilliseconds());
        DailyBundlesEntity.Days.Add(new() { Day = dayToken, SessionCount = sessionCount });
        EventBus<ShopEvents.DailyBundlesChanged>.Raise(new());
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Starts the starter pack's countdown, unless it has already started.</summary>
    public void StartStarterPackCountdown(StarterPackConfig? config, int playerLevel)
    {
        if (StarterPackEntity.StarterPackShownAtLevel >= 1)
            return;
        int seconds = config?.StarterPackDurationSecond ?? 0;
        StarterPackEntity.StarterPackFinishTime = DateUtils.GetCurrentUnixMilliseconds() + seconds * 1000L;
        StarterPackEntity.StarterPackShownAtLevel = playerLevel;
        EventRaiser.RequestPlayerDataSave();
    }

    public long GetStarterPackRemainingMs() => StarterPackEntity.GetRemainingMs();

    public void DisableStarterPack()
    {
        CreateMissingSaveParts();
        StarterPackEntity.StarterPackDisabled = true;
        EventRaiser.RequestPlayerDataSave();
    }
}
