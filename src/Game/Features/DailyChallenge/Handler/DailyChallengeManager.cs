namespace RibbonRoom;

/// <summary>Starts and ends the challenge of each day and the reward track of each week.</summary>
public sealed partial class DailyChallengeManager
    : FeatureHandlerBase,
        IFeatureUpdatedOnEventBoard,
        IHasRewardsWithFeatureItems,
        IFeatureWithItemsForOneDay
{
    private const long NoCurrentDay = 0;

    private long _currentDayStartMs = NoCurrentDay;

    /// <summary>Yesterday's challenge, while the player still uses it.</summary>
    private DailyChallengeDayHandler? _yesterdaysChallenge;

    public DailyChallengeManager(DailyChallengeConfig config)
    {
        ID = FeatureIDs.DailyChallengeManager;
        // A copy, because the remote config is shared.
        Config = InMemorySaveCopier.CreateCopy(config);
        // A task is an extra task only if it is in the list of extra tasks. The task's own flag is ignored.
        foreach (var day in Config.DayConfigs)
        {
            day.TaskConfigList.ForEach(task => task.IsExtraTask = false);
            day.ExtraTaskConfigList.ForEach(task => task.IsExtraTask = true);
        }
    }

    public static DailyChallengeManager? Current => CurrentGame.Features?.GetHandler<DailyChallengeManager>();

    public DailyChallengeConfig Config { get; }

    public List<int> ItemSetIdsForOneDay => Config.BoardItemSetIDList;

    /// <summary>Null below the unlock level, and on days without a challenge.</summary>
    public DailyChallengeDayHandler? CurrentDayHandler { get; private set; }

    public DailyChallengeWeekHandler? CurrentWeekHandler { get; private set; }

    public override bool IsActive => CurrentDayHandler?.IsActive == true;

    public static DailyChallengeEntity SavedChallenges =>
        (CurrentGame.Player!.FeatureEntity ??= FeatureEntity.CreateFeatureEntity()).DailyChallengeEntity ??= new();

    private static bool IsSameDay(long dayStartMs, long otherDayStartMs) =>
        DailyChallengeEntity.IsSameDayOrWeek(dayStartMs, otherDayStartMs, DateUtils.MsPerDay);

    /// <summary>True if the player has reached the unlock level, or has already joined today's challenge.</summary>
    private bool CanJoinTodaysChallenge(long nowMs)
    {
        if (CurrentGame.PlayerLevel >= Config.UnlockLevel)
            return true;
        foreach (var day in SavedChallenges.DailyChallengeDayEntityList)
            if (IsSameDay(day.StartUnix, Config.GetDayStartMs(nowMs)))
                return true;
        return false;
    }

    /// <summary>
    /// Returns the config of the day's challenge. A started challenge follows changes of the config, but continues unchanged if the config
    /// now plans a different challenge or none.
    /// </summary>
    private DailyChallengeDayConfig? FindDayConfig(long dayStartMs)
    {
        var timeSafelyInsideDay = dayStartMs + DateUtils.MsPerDay / 2;
        var planned = Config.GetDayConfig(timeSafelyInsideDay);
        var started = SavedChallenges.DailyChallengeDayEntityList.Find(day => IsSameDay(day.StartUnix, dayStartMs))?.Plan;
        var isAnotherChallengePlanned = started != null && started.ConceptID != planned?.ConceptID;
        return isAnotherChallengePlanned ? started : planned;
    }

    /// <summary>
    /// Returns the start of the current day or week. A period that the player has started keeps its time, even if the config has changed
    /// it.
    /// </summary>
    private static long GetCurrentDayOrWeekStartMs(IEnumerable<long> savedStartsMs, long periodMs, long plannedStartMs, long nowMs)
    {
        var startsInProgress = savedStartsMs.Where(start => IsDayOrWeekInProgress(start, periodMs, nowMs));
        return startsInProgress.DefaultIfEmpty(plannedStartMs).Max();
    }

    private static bool IsDayOrWeekInProgress(long startMs, long periodMs, long nowMs) =>
        FeatureCalendar.IsEventRunActiveForPlayer(startMs, startMs + periodMs, isEndPopupPending: false, nowMs);

    public override void Initialize()
    {
        IsAvailable = true;
        RegisterWithFeatureItemReplacer();
        DownloadContentOfNextDays();
        // Disabling the challenge in the config ends it and removes its items. If it is enabled again on the same day, the player gets the
        // items back.
        if (Config.Disable && !DailyChallengeFeature.RemoteConfig.IsUsingBuiltInFallback)
        {
            foreach (var day in SavedChallenges.DailyChallengeDayEntityList.Where(day => !day.IsFinishedCompletely))
                day.FinishDayAndRemoveChallengeItems(DailyChallengeContent.GetItemSetIds(day.ConceptID));
        }
        UpdateFeature();
        LogManager.Log("DailyChallengeHandlerManager Initialized finished");
    }

    public override void UpdateFeature()
    {
        if (_yesterdaysChallenge != null && !IsPlayerStillUsingYesterdaysChallenge)
            EndYesterdaysChallenge();
        if (Config.Disable)
            return;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (CurrentDayHandler == null && !CanJoinTodaysChallenge(now))
            return;
        if (!IsDayOrWeekInProgress(_currentDayStartMs, DateUtils.MsPerDay, now))
        {
            StartNewDay(now);
            return;
        }
        var hasContentArrived = CurrentDayHandler == null && _contentToDownload is { IsAvailable: true };
        if (hasContentArrived)
            CreateCurrentDayHandler();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public void RegisterWithFeatureItemReplacer() => InactiveFeatureItemReplacer.RegisterObjectWithRewards(this);

    /// <summary>Replaces spawned items of features that are not running, and restores them when the feature runs again.</summary>
    public void ReplaceUnavailableItemRewards(ItemRewardConversionEvents.ItemReplacementRule replacementRule)
    {
        var savedDays = SavedChallenges.DailyChallengeDayEntityList.Select(day => day.Plan).OfType<DailyChallengeDayConfig>();
        var spawners = Config.DayConfigs.Concat(savedDays).SelectMany(day => day.PerishableSpawnerList);
        foreach (var spawnedItem in spawners.SelectMany(spawner => spawner.SpawnedItems))
        {
            var item = ItemKeyConverter.ParseItemInfo(spawnedItem.SetIDLevel);
            var (setID, level) = replacementRule.GetReplacementItem(item.SetID, item.Level);
            spawnedItem.SetIDLevel = $"{setID}_{level}";
        }
    }

    private void StartNewDay(long nowMs)
    {
        // The game may stay open for weeks, so the content of the next days is requested on each new day. For the first day, Initialize has
        // already done this.
        var hasJoinedEarlierDay = _currentDayStartMs != NoCurrentDay;
        if (hasJoinedEarlierDay)
            DownloadContentOfNextDays();
        var newDayStartMs = GetCurrentDayStartMs(nowMs);
        var canJoin = CanJoinTodaysChallenge(nowMs);
        _currentDayStartMs = canJoin ? newDayStartMs : NoCurrentDay;
        TurnCurrentChallengeIntoYesterdays(newDayStartMs);
        FinishPastDays(newDayStartMs);
        if (!canJoin)
            return;
        UpdateCurrentWeek(nowMs);
        CreateCurrentDayHandler();
    }

    private long GetCurrentDayStartMs(long nowMs) =>
        GetCurrentDayOrWeekStartMs(
            SavedChallenges.DailyChallengeDayEntityList.Select(day => day.StartUnix),
            DateUtils.MsPerDay,
            Config.GetDayStartMs(nowMs),
            nowMs
        );

    /// <summary>Finishes the days that ended while the game was closed.</summary>
    private void FinishPastDays(long newDayStartMs)
    {
        foreach (var day in SavedChallenges.DailyChallengeDayEntityList)
        {
            var isInUse = day == _yesterdaysChallenge?.SavedDay || IsSameDay(day.StartUnix, newDayStartMs);
            if (!day.IsFinishedCompletely && !isInUse)
                day.FinishDayAndRemoveChallengeItems(DailyChallengeContent.GetItemSetIds(day.ConceptID));
        }
    }

    private void CreateCurrentDayHandler()
    {
        _contentToDownload = null;
        var config = FindDayConfig(_currentDayStartMs);
        if (config is { DailyChallengeType: >= DailyChallengeType.NonProgressive and <= DailyChallengeType.PickChest })
            CurrentDayHandler = CreateDayHandler(config);
        else
            CurrentDayHandler = null;
        StartFeatureHandler(CurrentDayHandler);
        CurrentDayHandler?.SavedDay.ReturnRemovedItemsToPlayer();
    }

    /// <summary>Returns null if the challenge's content is not installed. It may still arrive in a content pack.</summary>
    private DailyChallengeDayHandler? CreateDayHandler(DailyChallengeDayConfig dayConfig)
    {
        var concept = DailyChallengeContent.FindChallenge(dayConfig.ConceptID);
        if (concept != null)
            return new(this, dayConfig, concept, _currentDayStartMs);
        LogManager.LogWarningAlways($"The content of challenge {dayConfig.ConceptID} is not available, so this day has no challenge");
        _contentToDownload = new(() => DailyChallengeContent.FindChallenge(dayConfig.ConceptID));
        return null;
    }

    private void StartFeatureHandler(FeatureHandlerBase? handler)
    {
        if (handler != null)
            GetFeatureManager().StartHandler(handler);
    }
}
