namespace RibbonRoom;

/// <summary>Sees to it that each day has its party and each week its track of prizes.</summary>
public sealed partial class DailyChallengeHandlerManager : FeatureHandlerBase, IBoardEventProcessHandler, IItemRewardConvertHandler
{
    private long _dayStartTime;

    /// <summary>Yesterday's party, while she may still claim its prizes and use its things.</summary>
    private DailyChallengeDayHandler? _yesterday;

    public DailyChallengeHandlerManager(DailyChallengeConfig config)
    {
        (ID, Config) = (FeatureIDs.DailyChallengeTemp, config);
        // The list says which tasks are golden, whatever their own flags say.
        foreach (var day in config.Days)
        {
            day.TaskConfigList.ForEach(task => task.IsExtraTask = false);
            day.ExtraTaskConfigList.ForEach(task => task.IsExtraTask = true);
        }
    }

    public static DailyChallengeHandlerManager? Current => CurrentGame.Features?.GetHandler<DailyChallengeHandlerManager>();

    public DailyChallengeConfig Config { get; }

    /// <summary>None below the level of the challenge.</summary>
    public DailyChallengeDayHandler? Day { get; private set; }

    public DailyChallengeWeekHandler? Week { get; private set; }

    public override bool IsActive => Day?.IsActive == true;

    /// <summary>
    /// Nobody's party packs up under her hands: on the board it stays until she leaves, and at home until its popup closes. What she was paid there
    /// waits for her next visit to the board.
    /// </summary>
    private bool IsYesterdayInUse =>
        _yesterday?.IsAwaitedOnBoard == true
        || (!CurrentGame.IsEventScreen && (CurrentGame.IsBoardShown || PopupManager.GetActivePopup<DailyChallengeDayPopup>()?.Day == _yesterday));

    public static DailyChallengeEntity Record =>
        (CurrentGame.Player!.FeatureEntity ??= FeatureEntity.GetFeatureEntity()).DailyChallengeEntity ??= new();

    private static bool IsSameDay(long start, long other) =>
        DailyChallengeEntity.IsSameTurn(start, other, FeatureCalendarResolver.MsPerDay);

    /// <summary>The level is asked only of who has not joined today.</summary>
    private bool MayJoin(long now)
    {
        if (CurrentGame.PlayerLevel >= Config.UnlockLevel)
            return true;
        foreach (var day in Record.DailyChallengeDayEntityList)
            if (IsSameDay(day.StartUnix, Config.GetDayStartTime(now)))
                return true;
        return false;
    }

    /// <summary>
    /// The jobs of a party that has begun follow the plans, so that one that nobody can do is mended the same day. Where the plans have
    /// another party by now, or none, it goes on as it was.
    /// </summary>
    private DailyChallengeDayConfig? Plan
    {
        get
        {
            var today = Config.GetDay(_dayStartTime + FeatureCalendarResolver.MsPerDay / 2);
            var begun = Record.DailyChallengeDayEntityList.Find(day => IsSameDay(day.StartUnix, _dayStartTime))?.Plan;
            return begun == null || begun.ConceptID == today?.ConceptID ? today : begun;
        }
    }

    /// <summary>The configuration may move the hour at which days begin. The one that she is in ends when it said.</summary>
    private static long FindStart(IEnumerable<long> known, long length, long planned, long now) =>
        known.Where(start => FeatureCalendarResolver.IsHers(start, start + length, isOwing: false, now)).DefaultIfEmpty(planned).Max();

    public override void Initialize()
    {
        IsInitialized = true;
        InitializeItemRewardConversion();
        RequestContent();
        // Switched on again before its day is over, the party brings her things back.
        if (Config.Disable && !DailyChallengeFeature.Config.IsAwaited)
            Record.DailyChallengeDayEntityList.FindAll(day => !day.IsFinishedCompletely).ForEach(day => day.PackUp());
        Process();
        LogManager.Log("DailyChallengeHandlerManager Initialized finished");
    }

    public override void Process()
    {
        if (_yesterday != null && !IsYesterdayInUse)
            EndYesterday();
        var now = DateUtils.CurrentMillisecond();
        if (Config.Disable || (Day == null && !MayJoin(now)))
            return;
        if (!FeatureCalendarResolver.IsHers(_dayStartTime, _dayStartTime + FeatureCalendarResolver.MsPerDay, isOwing: false, now))
            Turn(now);
        else if (Day == null && _awaited is { IsHere: true })
            OpenDay();
    }

    public void ProcessBoardEvent() => Process();

    public void InitializeItemRewardConversion() => ItemRewardConvertHandler.TryAddConvertHandler(this);

    /// <summary>A party's spawners lay the stand-ins on the board.</summary>
    public void ItemRewardConvertUpdated(ItemRewardConvertEvent.FeatureStatusUpdated e)
    {
        var days = Config.Days.Concat(Record.DailyChallengeDayEntityList.Select(day => day.Plan).OfType<DailyChallengeDayConfig>());
        foreach (var output in days.SelectMany(day => day.PerishableSpawnerList).SelectMany(spawner => spawner.SpawnedItems))
        {
            var item = StringUtils.ParseSetIDAndLevelItemInfo(output.SetIDLevel);
            var (setID, level) = e.Converted(item.SetID, item.Level);
            output.SetIDLevel = $"{setID}_{level}";
        }
    }

    private void Turn(long now)
    {
        // A game that stays open for weeks looks ahead, too.
        if (_dayStartTime > 0)
            RequestContent();
        _dayStartTime = FindStart(
            Record.DailyChallengeDayEntityList.Select(day => day.StartUnix),
            FeatureCalendarResolver.MsPerDay,
            Config.GetDayStartTime(now),
            now
        );
        EndYesterday();
        if (TutorialController.Instance.SequentialTutorial.Feature is DailyChallengeDayHandler or DailyChallengeWeekHandler)
            TutorialController.Instance.BreakOffSequence();
        (_yesterday, Day) = (Day, null);
        if (!IsYesterdayInUse || Plan?.ConceptID == _yesterday?.ID)
            EndYesterday();
        // The game may have been closed since then.
        foreach (var day in Record.DailyChallengeDayEntityList)
            if (!day.IsFinishedCompletely && day != _yesterday?.Entity && !IsSameDay(day.StartUnix, _dayStartTime))
                day.PackUp();
        if (!MayJoin(now))
        {
            _dayStartTime = 0;
            return;
        }
        var weekStartTime = FindStart(
            Record.DailyChallengeWeekEntityList.Select(week => week.StartUnix),
            FeatureCalendarResolver.MsPerWeek,
            Config.GetWeekStartTime(now),
            now
        );
        if (Week?.StartTime != weekStartTime)
        {
            Week?.FinishCompletely();
            Week = FindWeek(weekStartTime) is { DailyChallengeWeekType: DailyChallengeWeekType.SimpleWeek, RewardList.Count: > 0 } week
                ? new(week, weekStartTime)
                : null;
            Start(Week);
        }
        OpenDay();
    }

    /// <summary>So does the week's track.</summary>
    private DailyChallengeWeekConfig? FindWeek(long start) =>
        Record.DailyChallengeWeekEntityList.Find(week =>
            week.Rewards != null && DailyChallengeEntity.IsSameTurn(week.StartUnix, start, FeatureCalendarResolver.MsPerWeek)
        )
            is { } begun
            ? new()
            {
                WeekID = begun.WeekID,
                DailyChallengeWeekType = DailyChallengeWeekType.SimpleWeek,
                RewardList = begun.Rewards!,
            }
            : Config.GetWeek(start + FeatureCalendarResolver.MsPerWeek / 2);

    private void EndYesterday()
    {
        _yesterday?.FinishCompletely();
        _yesterday = null;
    }

    private void OpenDay()
    {
        _awaited = null;
        Day = Plan is { DailyChallengeType: >= DailyChallengeType.NonProgressive and <= DailyChallengeType.PickChest } day
            ? CreateDay(day)
            : null;
        Start(Day);
        Day?.Entity.Unpack();
    }

    /// <summary>A party that is not here may still come in a pack. Until then the day has none.</summary>
    private DailyChallengeDayHandler? CreateDay(DailyChallengeDayConfig day)
    {
        if (DailyChallengeConcept.Find(day.ConceptID) is { } concept)
            return new(this, day, concept, _dayStartTime);
        LogManager.LogWarningToAll($"There is no party {day.ConceptID} yet: the day is without one");
        _awaited = new(() => DailyChallengeConcept.Find(day.ConceptID));
        return null;
    }

    private void Start(FeatureHandlerBase? handler)
    {
        if (handler != null)
            GetMasterFeatureHandler().StartHandler(handler);
    }
}
