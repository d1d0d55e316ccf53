namespace RibbonRoom;

/// <summary>Sees to it that each day has its party and each week its track of prizes.</summary>
public sealed partial class DailyChallengeManager : FeatureHandlerBase, IEventBoardUpdateHandler, IFeatureItemRewardHolder
{
    private long _dayStartTime;

    /// <summary>Yesterday's party, while she may still claim its prizes and use its things.</summary>
    private DailyChallengeDayHandler? _yesterday;

    public DailyChallengeManager(DailyChallengeConfig config)
    {
        ID = FeatureIDs.DailyChallengeManager;
        Config = config;
        // The list says which tasks are golden, whatever their own flags say.
        foreach (var day in config.Days)
        {
            day.TaskConfigList.ForEach(task => task.IsExtraTask = false);
            day.ExtraTaskConfigList.ForEach(task => task.IsExtraTask = true);
        }
    }

    public static DailyChallengeManager? Current => CurrentGame.Features?.GetHandler<DailyChallengeManager>();

    public DailyChallengeConfig Config { get; }

    /// <summary>None below the level of the challenge.</summary>
    public DailyChallengeDayHandler? CurrentDay { get; private set; }

    public DailyChallengeWeekHandler? CurrentWeek { get; private set; }

    public override bool IsActive => CurrentDay?.IsActive == true;

    /// <summary>
    /// Nobody's party packs up under her hands: on the board it stays until she leaves, and at home until its popup closes. What she was paid there
    /// waits for her next visit to the board.
    /// </summary>
    private bool IsYesterdayInUse
    {
        get
        {
            if (_yesterday == null)
                return false;
            if (_yesterday.HasUnusedBoardRewards)
                return true;
            if (CurrentGame.IsEventBoardScreenSelected)
                return false;
            return CurrentGame.IsBoardShown || PopupManager.FindActivePopup<DailyChallengeDayPopup>()?.Day == _yesterday;
        }
    }

    public static DailyChallengeEntity ChallengeEntity =>
        (CurrentGame.Player!.FeatureEntity ??= FeatureEntity.CreateFeatureEntity()).DailyChallengeEntity ??= new();

    private static bool IsSameDay(long start, long other) =>
        DailyChallengeEntity.IsSamePeriod(start, other, FeatureCalendarResolver.MsPerDay);

    /// <summary>The level is asked only of who has not joined today.</summary>
    private bool CanJoin(long now)
    {
        if (CurrentGame.PlayerLevel >= Config.UnlockLevel)
            return true;
        foreach (var day in ChallengeEntity.DailyChallengeDayEntityList)
            if (IsSameDay(day.StartUnix, Config.GetDayStartTime(now)))
                return true;
        return false;
    }

    /// <summary>
    /// The jobs of a party that has begun follow the plans, so that one that nobody can do is mended the same day. Where the plans have
    /// another party by now, or none, it goes on as it was.
    /// </summary>
    private DailyChallengeDayConfig? TodaysConfig
    {
        get
        {
            var planned = Config.GetDayConfig(_dayStartTime + FeatureCalendarResolver.MsPerDay / 2);
            var started = ChallengeEntity.DailyChallengeDayEntityList.Find(day => IsSameDay(day.StartUnix, _dayStartTime))?.Plan;
            var hasPartyChanged = started != null && started.ConceptID != planned?.ConceptID;
            return hasPartyChanged ? started : planned;
        }
    }

    /// <summary>The configuration may move the hour at which days begin. The one that she is in ends when it said.</summary>
    private static long GetPeriodStart(IEnumerable<long> savedStarts, long length, long planned, long now)
    {
        var startsInProgress = savedStarts.Where(start => IsPeriodInProgress(start, length, now));
        return startsInProgress.DefaultIfEmpty(planned).Max();
    }

    private static bool IsPeriodInProgress(long start, long length, long now) => start <= now && now < start + length;

    public override void Initialize()
    {
        IsInitialized = true;
        InitializeItemRewardConversion();
        RequestContent();
        // Switched on again before its day is over, the party brings her things back.
        if (Config.Disable && !DailyChallengeFeature.Config.IsUsingFallback)
        {
            foreach (var day in ChallengeEntity.DailyChallengeDayEntityList.Where(day => !day.IsFinishedCompletely))
                day.FinishAndRemoveItems();
        }
        UpdateFeature();
        LogManager.Log("DailyChallengeHandlerManager Initialized finished");
    }

    public override void UpdateFeature()
    {
        if (_yesterday != null && !IsYesterdayInUse)
            EndYesterday();
        if (Config.Disable)
            return;
        var now = DateUtils.GetCurrentMilliseconds();
        if (CurrentDay == null && !CanJoin(now))
            return;
        if (!IsPeriodInProgress(_dayStartTime, FeatureCalendarResolver.MsPerDay, now))
        {
            StartNewDay(now);
            return;
        }
        var hasContentArrived = CurrentDay == null && _missingConcept is { IsAvailable: true };
        if (hasContentArrived)
            CreateCurrentDayHandler();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public void InitializeItemRewardConversion() => FeatureItemReplacer.RegisterRewardHolder(this);

    /// <summary>A party's spawners lay the stand-ins on the board.</summary>
    public void ConvertRewards(ItemRewardConvertEvents.FeatureAvailabilityChanged e)
    {
        var savedDays = ChallengeEntity.DailyChallengeDayEntityList.Select(day => day.Plan).OfType<DailyChallengeDayConfig>();
        var spawners = Config.Days.Concat(savedDays).SelectMany(day => day.PerishableSpawnerList);
        foreach (var spawnedItem in spawners.SelectMany(spawner => spawner.SpawnedItems))
        {
            var item = ItemKeyParser.ParseItemInfo(spawnedItem.SetIDLevel);
            var (setID, level) = e.ConvertItem(item.SetID, item.Level);
            spawnedItem.SetIDLevel = $"{setID}_{level}";
        }
    }

    private void StartNewDay(long now)
    {
        // A game that stays open for weeks looks ahead, too.
        if (_dayStartTime > 0)
            RequestContent();
        _dayStartTime = GetPeriodStart(
            ChallengeEntity.DailyChallengeDayEntityList.Select(day => day.StartUnix),
            FeatureCalendarResolver.MsPerDay,
            Config.GetDayStartTime(now),
            now
        );
        RetireCurrentDay();
        FinishMissedDays();
        if (!CanJoin(now))
        {
            _dayStartTime = 0;
            return;
        }
        UpdateCurrentWeek(now);
        CreateCurrentDayHandler();
    }

    /// <summary>Makes the current party yesterday's, and ends it at once unless the player still uses it.</summary>
    private void RetireCurrentDay()
    {
        EndYesterday();
        if (TutorialController.Instance.TutorialSequence.Feature is DailyChallengeDayHandler or DailyChallengeWeekHandler)
            TutorialController.Instance.CancelSequence();
        _yesterday = CurrentDay;
        CurrentDay = null;
        // Ending yesterday's party removes its items, so it must not happen after the same party has started again.
        var returnsToday = _yesterday != null && _yesterday.ID == TodaysConfig?.ConceptID;
        if (returnsToday || !IsYesterdayInUse)
            EndYesterday();
    }

    /// <summary>Finishes the days that ended while the game was closed.</summary>
    private void FinishMissedDays()
    {
        foreach (var day in ChallengeEntity.DailyChallengeDayEntityList)
        {
            var isInUse = day == _yesterday?.Entity || IsSameDay(day.StartUnix, _dayStartTime);
            if (!day.IsFinishedCompletely && !isInUse)
                day.FinishAndRemoveItems();
        }
    }

    private void UpdateCurrentWeek(long now)
    {
        var startTime = GetPeriodStart(
            ChallengeEntity.DailyChallengeWeekEntityList.Select(week => week.StartUnix),
            FeatureCalendarResolver.MsPerWeek,
            Config.GetWeekStartTime(now),
            now
        );
        if (CurrentWeek?.StartTime == startTime)
            return;
        CurrentWeek?.EndWeek();
        var config = FindWeekConfig(startTime);
        if (config is { DailyChallengeWeekType: DailyChallengeWeekType.SimpleWeek, RewardList.Count: > 0 })
            CurrentWeek = new(config, startTime);
        else
            CurrentWeek = null;
        StartHandler(CurrentWeek);
    }

    /// <summary>So does the week's track.</summary>
    private DailyChallengeWeekConfig? FindWeekConfig(long start)
    {
        var startedWeek = ChallengeEntity.DailyChallengeWeekEntityList.Find(week =>
            week.Rewards != null && DailyChallengeEntity.IsSamePeriod(week.StartUnix, start, FeatureCalendarResolver.MsPerWeek)
        );
        if (startedWeek == null)
            return Config.GetWeekConfig(start + FeatureCalendarResolver.MsPerWeek / 2);
        return new()
        {
            WeekID = startedWeek.WeekID,
            DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
            RewardList = startedWeek.Rewards!,
        };
    }

    private void EndYesterday()
    {
        _yesterday?.EndDay();
        _yesterday = null;
    }

    private void CreateCurrentDayHandler()
    {
        _missingConcept = null;
        var config = TodaysConfig;
        if (config is { DailyChallengeType: >= DailyChallengeType.NonProgressive and <= DailyChallengeType.PickChest })
            CurrentDay = CreateDayHandler(config);
        else
            CurrentDay = null;
        StartHandler(CurrentDay);
        CurrentDay?.Entity.RestoreRemovedItems();
    }

    /// <summary>A party that is not here may still come in a pack. Until then the day has none.</summary>
    private DailyChallengeDayHandler? CreateDayHandler(DailyChallengeDayConfig day)
    {
        var concept = DailyChallengeConcept.Find(day.ConceptID);
        if (concept != null)
            return new(this, day, concept, _dayStartTime);
        LogManager.LogWarningAlways($"There is no party {day.ConceptID} yet: the day is without one");
        _missingConcept = new(() => DailyChallengeConcept.Find(day.ConceptID));
        return null;
    }

    private void StartHandler(FeatureHandlerBase? handler)
    {
        if (handler != null)
            GetMasterFeatureHandler().StartHandler(handler);
    }
}
