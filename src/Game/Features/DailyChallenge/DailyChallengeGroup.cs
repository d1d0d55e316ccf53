public sealed partial class DebugOptions
{
    private const string DailyChallengeDay = "39-DailyChallengeDay",
        DailyChallengeWeek = "40-DailyChallengeWeek";
    /// <summary>
    /// The loop in ResetAllDailyChallengeDayAndCompleteTutorial includes both bounds. A challenge
    /// with id 109 would be left out until LastConcept is raised.
    /// </summary>
    private const int FirstConcept = 102,
        LastConcept = 108;

    [Option(DailyChallengeDay)]
    public int DailyChallengeDayID { get; set; }

    [Option(DailyChallengeDay)]
    public bool DailyChallengeDayShowTaskIDDebug
    {
        get;
        // Stores the value in the backing field first, then raises the event with that same value,
        // so a listener that reads the property back sees the new state.
        set => Raise(new DebugEvent.ShowDailyChallengeDayTaskID(field = value));
    }

    /// <summary>0 for all that are open.</summary>
    [Option(DailyChallengeDay)]
    public int DailyChallengeDayTaskID { get; set; }

    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekProgressAddition { get; set; }

    /// <summary>
    /// Used only to choose which week to forget. The actions that set the step or add progress
    /// don't pass it on.
    /// </summary>
    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekID { get; set; }

    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekStep { get; set; }

    [Option(DailyChallengeDay)]
    public void ResetAllDailyChallengeDayAndCompleteTutorial()
    {
        for (var concept = FirstConcept; concept <= LastConcept; concept++)
            RunWithRestart(() => DailyChallengeCheats.ForgetChallengeDay(concept));
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDay)]
    public void ResetDailyChallengeDayAndCompleteTutorial()
    {
        ResetDailyChallenge();
        CompleteTutorialStepRange();
    }

    /// <summary>
    /// Reads DailyChallengeDayID inside the lambda, so the id that counts is the one set when the
    /// lambda runs.
    /// </summary>
    [Option(DailyChallengeDay)]
    public void ResetDailyChallenge() => RunWithRestart(() => DailyChallengeCheats.ForgetChallengeDay(DailyChallengeDayID));

    [Option(DailyChallengeDay)]
    public void CompleteTaskByID() => DailyChallengeCheats.CompleteChallengeTask(DailyChallengeDayTaskID);

    [Option(DailyChallengeWeek)]
    public void ResetDailyChallengeWeekAndCompleteTutorial()
    {
        ResetDailyChallengeWeek();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeWeek)]
    public void ResetDailyChallengeWeek() => RunWithRestart(() => DailyChallengeCheats.ForgetChallengeWeek(DailyChallengeWeekID));

    /// <summary>
    /// Passes 0 as the step, so only the progress addition carries a value.
    /// SetDailyChallengeWeekStep does the reverse.
    /// </summary>
    [Option(DailyChallengeWeek)]
    public void AddDailyChallengeWeek() => DailyChallengeCheats.SetChallengeWeek(0, DailyChallengeWeekProgressAddition);

    [Option(DailyChallengeWeek)]
    public void SetDailyChallengeWeekStep() => DailyChallengeCheats.SetChallengeWeek(DailyChallengeWeekStep, 0);

    [Option(DailyChallengeWeek)]
    public void ResetWeekTutorial() => DailyChallengeCheats.ForgetChallengeLesson();
}

public static partial class DebugEvent
{
    /// <summary>
    /// Carries the new value of DailyChallengeDayShowTaskIDDebug, whose setter raises it.
    /// </summary>
    public record struct ShowDailyChallengeDayTaskID(bool IsActive) : IEvent;
}
