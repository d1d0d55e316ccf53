namespace VevazAzovaz.TimedFeatures;

/// <summary>One day's party.</summary>
public sealed partial class DailyChallengeDayHandler : FeatureHandlerBase
{
    private readonly DailyChallengeHandlerManager _challenge;

    public DailyChallengeDayHandler(
        DailyChallengeHandlerManager challenge,
        VeskDailyChallengeDayConfig config,
        DailyChallengeConcept concept,
        long startTime
    ) => (_challenge, Config, Concept, StartTime, ID) = (challenge, config, concept, startTime, config.ConceptID);

    public VeskDailyChallengeDayConfig Config { get; }

    public DailyChallengeConcept Concept { get; }

    public long StartTime { get; }

    public long RemainingTimeToEnd => StartTime + DateUtils.OneDayInMilliSeconds - DateUtils.CurrentMillisecond();

    public DailyChallengeDayEntity Entity { get; private set; } = null!;

    public DailyChallengeWeekHandler? Week => _challenge.Week;

    /// <summary>All was claimed before the game started.</summary>
    public bool WasFinished { get; private set; }

    public override bool IsActive => RemainingTimeToEnd > 0 && !Entity.IsFinishedCompletely;

    public override void Initialize()
    {
        var days = DailyChallengeHandlerManager.Record.DailyChallengeDayEntityList;
        var known = days.Find(day => day.ConceptID == ID);
        Entity =
            known != null && DailyChallengeHandlerManager.IsSameTurn(known.StartUnix, StartTime)
                ? known
                : new() { ConceptID = ID, StartUnix = StartTime };
        Entity.IsStarted = true;
        Entity.Follow(Config);
        if (IsExtraTasksOpened)
            SetExtraTaskEntities();
        WasFinished = IsAllRewardsClaimed;
        if (Entity != known)
        {
            LogManager.Log($"Daily Challenge new entity {ID} : remaining time to end: {RemainingTimeToEnd}");
            days.RemoveAll(day => day.ConceptID == ID);
            days.Add(Entity);
            // The game may have been closed since the party's last day.
            DestroyBoardItems();
        }
        Live.Features?.GetItemCollectionHandler()?.CreateItemCollectionItems(GetBoardItemDictionary().Values);
        IsInitialized = true;
        SaveBoard();
    }

    /// <summary>The party packs up and takes its things along. What was not claimed is lost.</summary>
    public void FinishCompletely()
    {
        // When a clock that ran ahead is put right, the day is still to come.
        Entity.IsFinishedCompletely = DateUtils.CurrentMillisecond() >= StartTime;
        if (_isPopupQueued)
            PopupManager.RemoveDailyChallengeLocationPopupRequests(ID);
        DestroyBoardItems();
        RemoveCompletely();
        VeskSpawnerManager.Instance.Rebuild();
        SaveBoard();
    }
}
