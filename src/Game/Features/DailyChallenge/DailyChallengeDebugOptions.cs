public sealed partial class DebugOptions
{
    private const string DailyChallengeDayMenuGroup = "39-DailyChallengeDay",
        DailyChallengeWeekMenuGroup = "40-DailyChallengeWeek";
    /// <summary>
    /// Both ends are included, so resetting all days makes seven calls, for ids 102 to 108. A
    /// challenge with an id outside this range can only be forgotten through DailyChallengeDayID.
    /// </summary>
    private const int FirstDailyChallengeId = 102,
        LastDailyChallengeId = 108;

    /// <summary>
    /// Picks the challenge that ResetDailyChallenge forgets. It is 0 until it is set, and it isn't
    /// checked against the range above.
    /// </summary>
    [Option(DailyChallengeDayMenuGroup)]
    public int DailyChallengeDayID { get; set; }

    [Option(DailyChallengeDayMenuGroup)]
    public bool DailyChallengeDayShowTaskIDDebug
    {
        get;
        // The assignment stores the value and yields it for the event, so listeners are told on
        // each set, even when the value stays the same.
        set => RaiseEvent(new DebugEvents.DailyChallengeTaskIdsShownOrHidden(field = value));
    }

    /// <summary>The id of the task that the options change; 0 for all open tasks.</summary>
    [Option(DailyChallengeDayMenuGroup)]
    public int DailyChallengeDayTaskID { get; set; }

    /// <summary>
    /// Goes to SetChallengeWeek as the second argument, with 0 as the first. DailyChallengeWeekStep
    /// is passed the other way round.
    /// </summary>
    [Option(DailyChallengeWeekMenuGroup)]
    public int DailyChallengeWeekProgressAddition { get; set; }

    [Option(DailyChallengeWeekMenuGroup)]
    public int DailyChallengeWeekID { get; set; }

    [Option(DailyChallengeWeekMenuGroup)]
    public int DailyChallengeWeekStep { get; set; }

    [Option(DailyChallengeDayMenuGroup)]
    public void ResetAllDailyChallengeDayAndCompleteTutorial()
    {
        for (var challengeId = FirstDailyChallengeId; challengeId <= LastDailyChallengeId; challengeId++)
            RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeDay(challengeId));
        CompleteTutorialStepRange();
    }

    /// <summary>
    /// Forgets only the challenge selected in DailyChallengeDayID, whereas the method above ignores
    /// that option and walks the fixed id range.
    /// </summary>
    [Option(DailyChallengeDayMenuGroup)]
    public void ResetDailyChallengeDayAndCompleteTutorial()
    {
        ResetDailyChallenge();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDayMenuGroup)]
    public void ResetDailyChallenge() => RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeDay(DailyChallengeDayID));

    [Option(DailyChallengeDayMenuGroup)]
    public void CompleteTaskByID() => DailyChallengeCheats.CompleteChallengeTask(DailyChallengeDayTaskID);

    [Option(DailyChallengeWeekMenuGroup)]
    public void ResetDailyChallengeWeekAndCompleteTutorial()
    {
        ResetDailyChallengeWeek();
        CompleteTutorialStepRange();
    }

    /// <summary>
    /// The lambda reads DailyChallengeWeekID when it runs, not when it is created.
    /// </summary>
    [Option(DailyChallengeWeekMenuGroup)]
    public void ResetDailyChallengeWeek() => RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeWeek(DailyChallengeWeekID));

    [Option(DailyChallengeWeekMenuGroup)]
    public void AddDailyChallengeWeek() => DailyChallengeCheats.SetChallengeWeek(0, DailyChallengeWeekProgressAddition);

    [Option(DailyChallengeWeekMenuGroup)]
    public void SetDailyChallengeWeekStep() => DailyChallengeCheats.SetChallengeWeek(DailyChallengeWeekStep, 0);

    [Option(DailyChallengeWeekMenuGroup)]
    public void ResetWeekTutorial() => DailyChallengeCheats.ForgetChallengeLesson();
}

public static partial class DebugEvents
{
    public record struct DailyChallengeTaskIdsShownOrHidden(bool AreTaskIdsShown) : IBusEvent;
}
