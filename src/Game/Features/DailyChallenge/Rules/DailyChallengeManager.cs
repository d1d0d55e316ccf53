namespace RibbonRoom;

/// <summary>Sees to it that each day has its party and each week its track of prizes.</summary>
public sealed partial class DailyChallengeManager : FeatureHandlerBase, IEventBoardUpdateHandler, IFeatureItemRewardHolder
{
    private long _dayStartTime;

    /// <summary>Yesterday's party, while she may still claim its prizes and use its things.</summary>
    private DailyChallengeDayHandler? _yesterday;

    public DailyChallengeManager(DailyChallengeConfig config)
    {
        (ID, Config) = (FeatureIDs.DailyChallengeManager, config);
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
    private bool IsYesterdayInUse =>
        _yesterday?.HasUnusedBoardRewards == true
        || (
            !CurrentGame.IsEventBoardScreenSelected
            && (CurrentGame.IsBoardShown || PopupManager.FindActivePopup<DailyChallengeDayPopup>()?.Day == _yesterday)
        );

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
            var today = Config.GetDayConfig(_dayStartTime + FeatureCalendarResolver.MsPerDay / 2);
            var begun = ChallengeEntity.DailyChallengeDayEntityList.Find(day => IsSameDay(day.StartUnix, _dayStartTime))?.Plan;
            return begun == null || begun.ConceptID == today?.ConceptID ? today : begun;
        }
    }

    /// <summary>The configuration may move the hour at which days begin. The one that she is in ends when it said.</summary>
    private static long GetPeriodStart(IEnumerable<long> savedStarts, long length, long planned, long now) =>
        savedStarts
            .Where(start => FeatureCalendarResolver.IsActiveForPlayer(start, start + length, isEndPopupPending: false, now))
            .DefaultIfEmpty(planned)
            .Max();

    public override void Initialize()
    {
        IsInitialized = true;
        InitializeItemRewardConversion();
        RequestContent();
        // Switched on again before its day is over, the party brings her things back.
        if (Config.Disable && !DailyChallengeFeature.Config.IsUsingFallback)
            ChallengeEntity
                .DailyChallengeDayEntityList.FindAll(day => !day.IsFinishedCompletely)
                .ForEach(day => day.FinishAndRemoveItems());
        UpdateFeature();
        LogManager.Log("DailyChallengeHandlerManager Initialized finished");
    }

    public override void UpdateFeature()
    {
        if (_yesterday != null && !IsYesterdayInUse)
            EndYesterday();
        var now = DateUtils.GetCurrentMilliseconds();
        if (Config.Disable || (CurrentDay == null && !CanJoin(now)))
            return;
        if (
            !FeatureCalendarResolver.IsActiveForPlayer(
                _dayStartTime,
                _dayStartTime + FeatureCalendarResolver.MsPerDay,
                isEndPopupPending: false,
                now
            )
        )
            StartNewDay(now);
        else if (CurrentDay == null && _missingConcept is { IsAvailable: true })
            CreateCurrentDayHandler();
    }

    public void UpdateOnEventBoard() => UpdateFeature();

    public void InitializeItemRewardConversion() => FeatureItemReplacer.RegisterRewardHolder(this);

    /// <summary>A party's spawners lay the stand-ins on the board.</summary>
    public void ConvertRewards(ItemRewardConvertEvents.FeatureAvailabilityChanged e)
    {
        var days = Config.Days.Concat(
            ChallengeEntity.DailyChallengeDayEntityList.Select(day => day.Plan).OfType<DailyChallengeDayConfig>()
        );
        foreach (var output in days.SelectMany(day => day.PerishableSpawnerList).SelectMany(spawner => spawner.SpawnedItems))
        {
            var item = ItemKeyParser.ParseItemInfo(output.SetIDLevel);
            var (setID, level) = e.ConvertItem(item.SetID, item.Level);
            output.SetIDLevel = $"{setID}_{level}";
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
        EndYesterday();
        if (TutorialController.Instance.TutorialSequence.Feature is DailyChallengeDayHandler or DailyChallengeWeekHandler)
            TutorialController.Instance.CancelSequence();
        (_yesterday, CurrentDay) = (CurrentDay, null);
        if (!IsYesterdayInUse || TodaysConfig?.ConceptID == _yesterday?.ID)
            EndYesterday();
        // The game may have been closed since then.
        foreach (var day in ChallengeEntity.DailyChallengeDayEntityList)
            if (!day.IsFinishedCompletely && day != _yesterday?.Entity && !IsSameDay(day.StartUnix, _dayStartTime))
                day.FinishAndRemoveItems();
        if (!CanJoin(now))
        {
            _dayStartTime = 0;
            return;
        }
        var weekStartTime = GetPeriodStart(
            ChallengeEntity.DailyChallengeWeekEntityList.Select(week => week.StartUnix),
            FeatureCalendarResolver.MsPerWeek,
            Config.GetWeekStartTime(now),
            now
        );
        if (CurrentWeek?.StartTime != weekStartTime)
        {
            CurrentWeek?.EndWeek();
            CurrentWeek = FindWeekConfig(weekStartTime)
                is { DailyChallengeWeekType: DailyChallengeWeekType.SimpleWeek, RewardList.Count: > 0 } week
                ? new(week, weekStartTime)
                : null;
            StartHandler(CurrentWeek);
        }
        CreateCurrentDayHandler();
    }

    /// <summary>So does the week's track.</summary>
    private DailyChallengeWeekConfig? FindWeekConfig(long start) =>
        ChallengeEntity.DailyChallengeWeekEntityList.Find(week =>
            week.Rewards != null && DailyChallengeEntity.IsSamePeriod(week.StartUnix, start, FeatureCalendarResolver.MsPerWeek)
        )
            is { } begun
            ? new()
            {
                WeekID = begun.WeekID,
                DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
                RewardList = begun.Rewards!,
            }
            : Config.GetWeekConfig(start + FeatureCalendarResolver.MsPerWeek / 2);

    private void EndYesterday()
    {
        _yesterday?.EndDay();
        _yesterday = null;
    }

    private void CreateCurrentDayHandler()
    {
        _missingConcept = null;
        CurrentDay = TodaysConfig is { DailyChallengeType: >= DailyChallengeType.NonProgressive and <= DailyChallengeType.PickChest } day
            ? CreateDayHandler(day)
            : null;
        StartHandler(CurrentDay);
        CurrentDay?.Entity.RestoreRemovedItems();
    }

    /// <summary>A party that is not here may still come in a pack. Until then the day has none.</summary>
    private DailyChallengeDayHandler? CreateDayHandler(DailyChallengeDayConfig day)
    {
        if (DailyChallengeConcept.Find(day.ConceptID) is { } concept)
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
