namespace RibbonRoom;

/// <summary>The saved board and progress of one turn of a board week.</summary>
public partial class EventEntity
{
    /// <summary>The points collected inside the present level.</summary>
    public int Progress;

    /// <summary>The present level, from 1.</summary>
    public int Step;

    /// <summary>What a level takes, as it was when the player came to it.</summary>
    public int BegunStep,
        BegunStepXP;

    /// <summary>What the levels pay, the last one's grand prize among them, as it was when the player came to the event.</summary>
    public List<LevelUpReward> Chests = [];
    public List<BoardPositionEntity> Positions = [];
    public BoardTaskEntity BoardTask = null!;
    public long EventEndUnix;
    public long EventStartUnix;
    public bool IsInitialized;
    public List<RewardEntity> ActiveRewards = [];
    public InventoryEntity Inventory = null!;
    public bool IsEventFinished;
    public bool IsFinishPopupShown;
    public bool IsAllLevelsCompleted;
    public int Index;
    public long NextEnergyUpdatesAt;
    public int SpecialEnergy;
    public LevelUpReward? TempLevelUpGameplayReward;
    public UserEntity.LevelUpPopupInfo TempLevelUpGameplayPopupInfo;
    public int CurrentEnergyPriceIndex;
    public bool UseDefaultEnergy;
    public List<string> PurchasedPackages = [];
    public bool IsProgressPopupShown;
    public List<EventDayInfo> EventDayInfo = [];
    public int LevelGemGet;
    public int LevelGemSpend;
    public int LevelEnergySpend;

    /// <summary>The turn before this one, until this one's board is opened: a wrong clock may have ended it too early.</summary>
    public EventEntity? EarlierTurn;

    public EventEntity() { }

    public EventEntity(EventBoardConfigItem item)
    {
        Index = item.Index;
        Step = 1;
        EventStartUnix = item.EventStartUnix;
        EventEndUnix = item.GetEventEndUnixMs();
        BoardTask = new BoardTaskEntity(enableSpecialTask: false);
        Inventory = new InventoryEntity(item.InitInventorySize);
        UseDefaultEnergy = item.UseDefaultEnergies;
        if (UseDefaultEnergy)
            return;
        SpecialEnergy = item.SpecialEnergyInitialCount;
        NextEnergyUpdatesAt = DateUtils.GetCurrentMilliseconds() + item.GetEnergyRefillIntervalMs();
    }

    public void SaveBoard() => EventBusRaiser.SaveBoard();

    /// <summary>A turn that is being played stays, even if the calendar has been changed; one of a wrong clock does not.</summary>
    public bool IsSameEventRun(EventBoardConfigItem item) =>
        EventStartUnix == item.EventStartUnix || (EventStartUnix > item.EventStartUnix && IsInProgress());

    /// <summary>Whoever is on its board plays on, but nothing more is sold that goes with it.</summary>
    public bool IsTimeUp() => EventEndUnix <= DateUtils.GetCurrentMilliseconds();

    public bool IsInProgress() =>
        FeatureCalendarResolver.IsActiveForPlayer(
            EventStartUnix,
            EventEndUnix,
            isEndPopupPending: false,
            DateUtils.GetCurrentMilliseconds()
        );

    /// <summary>An event that ended while the clock was wrong goes on.</summary>
    public void ReopenIfInProgress()
    {
        if (!IsEventFinished || IsAllLevelsCompleted || !IsInProgress())
            return;
        IsEventFinished = false;
        IsFinishPopupShown = false;
    }

    /// <summary>It has ended, and who knew of it has yet to hear farewell.</summary>
    public bool ShouldShowEndPopup()
    {
        if (IsFinishPopupShown)
            return false;
        var hasEnded = IsEventFinished || IsTimeUp();
        return hasEnded && (IsInitialized || HasSeenTeaser() || HasSeenStart());
    }

    public void SetFinishPopupShown()
    {
        IsFinishPopupShown = true;
        SaveBoard();
    }

    public void ResetLevelCurrencyCounts()
    {
        LevelGemGet = LevelGemSpend = LevelEnergySpend = 0;
        SaveBoard();
    }

    public EventDayInfo GetTodaysEventDayInfo()
    {
        var today = DateUtils.GetDateToken(DateUtils.GetCurrentMilliseconds());
        EventDayInfo ??= [];
        var dayInfo = EventDayInfo.Find(entry => entry.Day == today);
        if (dayInfo == null)
        {
            dayInfo = new() { Day = today };
            EventDayInfo.Add(dayInfo);
        }
        return dayInfo;
    }

    public void CountEventEntry() => GetTodaysEventDayInfo().EnterCount++;

    public int GetEventEntryCount() => EventDayInfo?.Sum(day => day.EnterCount) ?? 0;

    public bool HasSeenTeaser() => EventDayInfo?.Exists(day => day.TeaserPopupShown) == true;

    public bool HasSeenStart() => EventDayInfo?.Exists(day => day.StartPopupShown) == true;

    public int GetEventEnergy() => UseDefaultEnergy ? CurrentGame.Player?.User.Energy ?? 0 : SpecialEnergy;

    public long GetNextEnergyRefillTime() =>
        UseDefaultEnergy && CurrentGame.Player is { } player ? player.User.NextEnergyUpdatesAt : NextEnergyUpdatesAt;

    public void ChangeEnergy(int amount, bool sendUpdate)
    {
        if (UseDefaultEnergy)
        {
            CurrentGame.Player?.User.ChangeEnergy(amount, sendUpdate);
            return;
        }
        SpecialEnergy = Math.Max(0, SpecialEnergy + amount);
        CurrentGame.CurrencyCounters?.AddChangeInFlight(new(CollectableType.Energy, IsEventEnergy: true), amount);
        if (amount > 0)
            LogManager.Log("Change Energy Special Event: " + amount);
        else
            LevelEnergySpend -= amount;
        SaveBoard();
        if (sendUpdate)
            CurrentGame.CurrencyCounters?.ShowEnergyChange(amount, eventIndex: Index);
    }

    public int GetPurchasedPackageCount() => PurchasedPackages?.Count ?? 0;

    public void AddToPurchasedPackages(string packageID)
    {
        (PurchasedPackages ??= []).Add(packageID);
        SaveBoard();
    }

    public int GetActiveBoardItemCount(int level, int setID) => Positions.CountActiveItems(new(setID, level));
}

/// <summary>What the player saw of a board week on one day.</summary>
public class EventDayInfo
{
    public string Day = "";
    public int EnterCount;
    public bool TeaserPopupShown;
    public bool StartPopupShown;
}
