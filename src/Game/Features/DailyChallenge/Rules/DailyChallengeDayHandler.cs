/*
 * Runs one day of the challenge by joining the day's config and concept to the saved entity that
 * holds the player's progress. The manager constructs it, and Initialize then finds or creates the
 * entity and aligns it with the config, which the task code relies on. Player actions add points
 * only while IsActive holds, and EndDay closes the entity and removes the feature.
 */
namespace RibbonRoom;

public sealed partial class DailyChallengeDayHandler : FeatureHandlerBase
{
    private readonly DailyChallengeManager _manager;
    private readonly bool _hasBigReward;

    public DailyChallengeDayHandler(
        DailyChallengeManager challenge,
        DailyChallengeDayConfig config,
        DailyChallengeConcept concept,
        long startTime
    )
    {
        ID = config.ConceptID;
        _manager = challenge;
        Config = config;
        Concept = concept;
        StartTimeMs = startTime;
        // The manager updates its week before it creates the day, so this is the week that the day
        // belongs to, or null if there is none.
        Week = challenge.CurrentWeek;
        // A missing or empty big reward gives false, and IsDayCompleted then depends on the
        // ordinary tasks alone.
        _hasBigReward = config.BigReward?.GetUnvalidatedEntries().Any() == true;
    }

    public DailyChallengeDayConfig Config { get; }

    public DailyChallengeConcept Concept { get; }

    public long StartTimeMs { get; }

    public long RemainingMs => StartTimeMs + DateUtils.OneDayInMilliSeconds - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// Null until Initialize has run, so the task properties must not be read before that.
    /// </summary>
    public DailyChallengeDayEntity Entity { get; private set; } = null!;

    public DailyChallengeWeekHandler? Week { get; }

    /// <summary>True if all tasks were claimed before the game was started.</summary>
    public bool WasCompletedBeforeLaunch { get; private set; }

    /// <summary>
    /// A party that the manager keeps as yesterday's is no longer the current day, so it gains no
    /// more points even if its entity is unfinished.
    /// </summary>
    public override bool IsActive => IsToday && RemainingMs > 0 && !Entity.IsFinishedCompletely;

    private bool IsToday => _manager.CurrentDay == this;

    public override void Initialize()
    {
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable started {ID}");
        var days = DailyChallengeManager.ChallengeEntity.DailyChallengeDayEntityList;
        // Both the concept and the day must match, so a party that returns on another date starts
        // with a new entity.
        var savedDay = days.Find(day =>
            day.ConceptID == ID && DailyChallengeEntity.IsSamePeriod(day.StartUnix, StartTimeMs, FeatureCalendarResolver.MsPerDay)
        );
        Entity = savedDay ?? new() { ConceptID = ID };
        if (Entity.IsFinishedCompletely)
            LogManager.Log("Daily challenge day handler init: finish completely");
        Entity.StartUnix = StartTimeMs;
        Entity.IsStarted = true;
        Entity.IsFinishedCompletely = false;
        Entity.ApplyConfigChanges(Config);
        // The config may have changed an extra task into an ordinary one.
        UnlockTasks(Config.TaskConfigList, showsUnlocking: false);
        if (AreExtraTasksUnlocked)
            UnlockTasks(Config.ExtraTaskConfigList);
        // Must follow the unlocking, because a locked task never becomes ready to claim here.
        CompleteTasksWithLoweredGoal();
        WasCompletedBeforeLaunch = AreAllTasksCompleted;
        if (savedDay == null)
            LogManager.Log($"Daily Challenge new entity {ID} : remaining time to end: {RemainingMs}");
        DailyChallengeEntity.MoveCurrentPeriodToFront(days, Entity);
        // The manager reads Plan to keep a started party when the config switches to another one,
        // so only the current day holds it.
        days.ForEach(day => day.Plan = day == Entity ? Config : null);
        ItemCollectionHandler.Current?.AddItems(GetItemSetsById().Values);
        IsInitialized = true;
        SaveBoard();
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    /// <summary>The config may have lowered the goal of a task to progress that the player has already made.</summary>
    private void CompleteTasksWithLoweredGoal()
    {
        // With progress 8 and a goal lowered from 10 to 7, adding 0 still runs the check 8 >= 7
        // and makes the task ready to claim.
        foreach (var task in Config.GetAllTasks())
            AddTaskProgress(task, points: 0);
    }

    /// <summary>Ends the challenge and removes its items. Rewards that were not claimed are lost.</summary>
    public void EndDay()
    {
        Entity.FinishAndRemoveItems();
        RemoveFeature();
        ItemConfigRegistry.Instance.ReloadConfigs();
        SaveBoard();
    }
}
