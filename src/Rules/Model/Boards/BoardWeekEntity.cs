namespace RibbonRoom;

/// <summary>The saved board and progress of one run of a board week.</summary>
public partial class BoardWeekEntity
{
    /// <summary>The points collected in the current level.</summary>
    public int Progress;

    /// <summary>The current level, from 1.</summary>
    public int Step;

    /// <summary>
    /// <see cref="BegunStepXP"/> is the number of points that a level needs, saved when the player reached the level.
    /// <see cref="BegunStep"/> is the number of that level.
    /// </summary>
    public int BegunStep,
        BegunStepXP;

    /// <summary>The rewards of all levels, as they were when the player joined the event.</summary>
    public List<LevelUpReward> Chests = [];
    public List<BoardPositionEntity> Positions = [];
    public SavedTasksEntity BoardTask = null!;

    [SavedTime(SavedTimeKind.Date)]
    public long EventEndUnix;

    [SavedTime(SavedTimeKind.Date)]
    public long EventStartUnix;
    public bool IsInitialized;
    public List<WonItemEntity> ActiveRewards = [];
    public InventoryEntity Inventory = null!;
    public bool IsEventFinished;
    public bool IsFinishPopupShown;
    public bool IsAllLevelsCompleted;
    public int Index;

    [SavedTime(SavedTimeKind.Timer)]
    public long NextEnergyUpdatesAt;
    public int SpecialEnergy;
    public LevelUpReward? TempLevelUpGameplayReward;
    public PendingLevelUp TempLevelUpGameplayPopupInfo;
    public int CurrentEnergyPriceIndex;
    public bool UseDefaultEnergy;
    public List<string> PurchasedPackages = [];
    public bool IsProgressPopupShown;
    public List<BoardWeekDayEntity> EventDayInfo = [];
    public int LevelGemGet;
    public int LevelGemSpend;
    public int LevelEnergySpend;

    /// <summary>
    /// The save of the previous event run, which may have ended too early due to a wrong clock. It is kept until the player opens the board
    /// of the current run.
    /// </summary>
    [JsonProperty("EarlierTurn")]
    public BoardWeekEntity? PreviousRun;

    public BoardWeekEntity() { }

    public BoardWeekEntity(BoardWeekConfig item)
    {
        Index = item.Index;
        Step = 1;
        EventStartUnix = item.EventStartUnix;
        EventEndUnix = item.GetEventEndUnixMs();
        BoardTask = new SavedTasksEntity(enableSpecialTask: false);
        Inventory = new InventoryEntity(item.InitInventorySize);
        UseDefaultEnergy = item.UseDefaultEnergies;
        if (UseDefaultEnergy)
            return;
        SpecialEnergy = item.SpecialEnergyInitialCount;
        NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() + item.GetEnergyRefillIntervalMs();
    }

    public void SavePlayerData() => EventRaiser.RequestPlayerDataSave();

    /// <summary>
    /// True if this save belongs to the event run in the config. A run in progress continues even if the calendar has changed, unless it
    /// started due to a wrong clock.
    /// </summary>
    public bool BelongsToEventRun(BoardWeekConfig config) =>
        EventStartUnix == config.EventStartUnix || (EventStartUnix > config.EventStartUnix && IsInProgress());

    /// <summary>
    /// True if the event's end time has passed. A player on its board can continue, but can't buy anything for the event.
    /// </summary>
    public bool HasEndTimePassed() => EventEndUnix <= DateUtils.GetCurrentUnixMilliseconds();

    public bool IsInProgress() =>
        FeatureCalendar.IsEventRunActiveForPlayer(
            EventStartUnix,
            EventEndUnix,
            isEndPopupPending: false,
            DateUtils.GetCurrentUnixMilliseconds()
        );

    /// <summary>Continues an event that ended while the clock was wrong.</summary>
    public void ContinueEventIfEndedTooEarly()
    {
        if (!IsEventFinished || IsAllLevelsCompleted || !IsInProgress())
            return;
        IsEventFinished = false;
        IsFinishPopupShown = false;
    }

    public void ResetCurrencyTotalsOfCurrentLevel()
    {
        LevelGemGet = LevelGemSpend = LevelEnergySpend = 0;
        SavePlayerData();
    }

    public int GetPurchasedPackageCount() => PurchasedPackages?.Count ?? 0;

    public void AddPurchasedPackage(string packageID)
    {
        (PurchasedPackages ??= []).Add(packageID);
        SavePlayerData();
    }
}

/// <summary>Counts how often the player opened the board on one day, and saves which of the event's popups were shown.</summary>
public class BoardWeekDayEntity
{
    public string Day = "";
    public int EnterCount;
    public bool TeaserPopupShown;
    public bool StartPopupShown;
}
