namespace RibbonRoom;

/// <summary>One day's party.</summary>
public sealed partial class DailyChallengeDayHandler : FeatureHandlerBase
{
    private readonly DailyChallengeHandlerManager _challenge;
    private readonly bool _hasBigReward;

    public DailyChallengeDayHandler(
        DailyChallengeHandlerManager challenge,
        DailyChallengeDayConfig config,
        DailyChallengeConcept concept,
        long startTime
    )
    {
        (_challenge, Config, Concept, StartTime, ID) = (challenge, config, concept, startTime, config.ConceptID);
        Week = challenge.Week;
        _hasBigReward = config.BigReward?.Parts().Any() == true;
    }

    public DailyChallengeDayConfig Config { get; }

    public DailyChallengeConcept Concept { get; }

    public long StartTime { get; }

    public long RemainingTimeToEnd => StartTime + DateUtils.OneDayInMilliSeconds - DateUtils.CurrentMillisecond();

    public DailyChallengeDayEntity Entity { get; private set; } = null!;

    public DailyChallengeWeekHandler? Week { get; }

    /// <summary>All jobs were claimed before the game started.</summary>
    public bool WasFinished { get; private set; }

    public override bool IsActive => IsToday && RemainingTimeToEnd > 0 && !Entity.IsFinishedCompletely;

    private bool IsToday => _challenge.Day == this;

    public override void Initialize()
    {
        LogManager.LogToAll($"Daily Challenge OnReceiveAddressable started {ID}");
        var days = DailyChallengeHandlerManager.Record.DailyChallengeDayEntityList;
        var known = days.Find(day =>
            day.ConceptID == ID && DailyChallengeEntity.IsSameTurn(day.StartUnix, StartTime, FeatureCalendarResolver.MsPerDay)
        );
        Entity = known ?? new() { ConceptID = ID };
        if (Entity.IsFinishedCompletely)
            LogManager.Log("Daily challenge day handler init: finish completely");
        (Entity.StartUnix, Entity.IsStarted, Entity.IsFinishedCompletely) = (StartTime, true, false);
        Entity.Follow(Config);
        // The configuration may have taken a golden one among the others.
        OpenTasks(Config.TaskConfigList, showsLock: false);
        if (IsExtraTasksOpened)
            OpenTasks(Config.ExtraTaskConfigList);
        // Some may ask for less than when she was last here.
        foreach (var task in Config.GetAllTasks())
            Advance(task, 0);
        WasFinished = IsAllTasksCompleted;
        if (known == null)
            LogManager.Log($"Daily Challenge new entity {ID} : remaining time to end: {RemainingTimeToEnd}");
        DailyChallengeEntity.PutFirst(days, Entity);
        days.ForEach(day => day.Plan = day == Entity ? Config : null);
        ItemCollectionHandler.Current?.CreateItemCollectionItems(GetBoardItemDictionary().Values);
        IsInitialized = true;
        SaveBoard();
        LogManager.LogToAll($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    /// <summary>The party packs up and takes its things along. What was not claimed is lost.</summary>
    public void FinishCompletely()
    {
        Entity.PackUp();
        RemoveCompletely();
        SpawnerManager.Instance.Rebuild();
        SaveBoard();
    }
}
