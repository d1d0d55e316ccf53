/*
 * Runs one challenge for one day, joining its config and content with the player's saved entity of
 * that day. The constructor only stores what it is given. Initialize finds or creates the saved
 * entity, so SavedDay must not be used before it has run. It then marks the day as started,
 * applies the config to the saved tasks and saves the player data. EndDay finishes the saved day
 * and removes the handler.
 */
namespace RibbonRoom;

public sealed partial class DailyChallengeDayHandler : FeatureHandlerBase
{
    private readonly DailyChallengeManager _manager;
    private readonly bool _hasBigReward;

    public DailyChallengeDayHandler(
        DailyChallengeManager challenge,
        DailyChallengeDayConfig config,
        DailyChallengeContent concept,
        long startTime
    )
    {
        ID = config.ConceptID;
        _manager = challenge;
        DayConfig = config;
        Content = concept;
        StartTimeMs = startTime;
        WeekHandler = challenge.CurrentWeekHandler;
        // False both for a missing big reward and for one that contains no rewards, since null ==
        // true is false.
        _hasBigReward = config.BigReward?.GetAllRewards().Any() == true;
    }

    public DailyChallengeDayConfig DayConfig { get; }

    public DailyChallengeContent Content { get; }

    public long StartTimeMs { get; }

    /// <summary>
    /// Turns negative after the day has ended: 25 hours after the start, it is minus one hour.
    /// </summary>
    public long MsUntilEnd => StartTimeMs + DateUtils.MsPerDay - DateUtils.GetCurrentUnixMilliseconds();

    public DailyChallengeDayEntity SavedDay { get; private set; } = null!;

    public DailyChallengeWeekHandler? WeekHandler { get; }

    /// <summary>True if all tasks were claimed before the game was started.</summary>
    public bool WasCompletedBeforeGameStart { get; private set; }

    /// <summary>
    /// A handler kept as yesterday's challenge is inactive at once, because the manager no longer
    /// has it as CurrentDayHandler.
    /// </summary>
    public override bool IsActive => IsTodaysChallenge && MsUntilEnd > 0 && !SavedDay.IsFinishedCompletely;

    private bool IsTodaysChallenge => _manager.CurrentDayHandler == this;

    public override void Initialize()
    {
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable started {ID}");
        var days = DailyChallengeManager.SavedChallenges.DailyChallengeDayEntityList;
        // Both the ID and the start must match, since the same challenge can return on another day
        // and then needs its own entity.
        var existingDay = days.Find(day =>
            day.ConceptID == ID && DailyChallengeEntity.IsSameDayOrWeek(day.StartUnix, StartTimeMs, DateUtils.MsPerDay)
        );
        SavedDay = existingDay ?? new() { ConceptID = ID };
        StartOrResumeDay();
        UpdateTasksFromConfig();
        // Set before the player can claim anything through this handler, so later claims do not
        // change it.
        WasCompletedBeforeGameStart = AreAllTaskRewardsClaimed;
        if (existingDay == null)
            LogManager.Log($"Daily Challenge new entity {ID} : remaining time to end: {MsUntilEnd}");
        DailyChallengeEntity.MoveCurrentDayOrWeekToFront(days, SavedDay);
        // Only the current day keeps its plan. The manager's FindDayConfig reads it to continue a
        // started challenge when the config plans another one.
        days.ForEach(day => day.Plan = day == SavedDay ? DayConfig : null);
        ItemCollectionHandler.Current?.AddItemsToCollection(GetItemSetsById().Values);
        IsAvailable = true;
        SavePlayerData();
        LogManager.LogAlways($"Daily Challenge OnReceiveAddressable finished {ID}");
    }

    /// <summary>Starts the challenge with the saved data of its day, even if a wrong clock has already ended it.</summary>
    private void StartOrResumeDay()
    {
        if (SavedDay.IsFinishedCompletely)
            LogManager.Log("Daily challenge day handler init: finish completely");
        SavedDay.StartUnix = StartTimeMs;
        SavedDay.IsStarted = true;
        SavedDay.IsFinishedCompletely = false;
    }

    private void UpdateTasksFromConfig()
    {
        SavedDay.ApplyConfigChanges(DayConfig);
        // The config may have changed a locked extra task into an ordinary task.
        UnlockTasks(DayConfig.TaskConfigList, showsUnlockAnimation: false);
        if (AreExtraTasksUnlocked)
            UnlockTasks(DayConfig.ExtraTaskConfigList);
        CompleteTasksWithLoweredGoal();
    }

    /// <summary>Completes tasks whose goal is lower in a new config.</summary>
    private void CompleteTasksWithLoweredGoal()
    {
        // Adding zero points checks the saved progress against the current goal. A task with 8
        // points is completed here if its goal fell from 10 to 8.
        foreach (var task in DayConfig.GetAllTasks())
            AddTaskProgress(task, addedPoints: 0);
    }

    /// <summary>Ends the challenge and removes its items. Unclaimed rewards are lost.</summary>
    public void EndDay()
    {
        SavedDay.FinishDayAndRemoveChallengeItems(DailyChallengeContent.GetItemSetIds(SavedDay.ConceptID));
        RemoveFeatureHandler();
        ItemConfigRegistry.Instance.ReloadConfigs();
        // Saved last, so that the finished state is included.
        SavePlayerData();
    }
}
