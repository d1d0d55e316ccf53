public sealed partial class DebugOptions
{
    private const string DailyChallengeDayGroup = "39-DailyChallengeDay",
        DailyChallengeWeekGroup = "40-DailyChallengeWeek";
    private const int FirstChallengeConceptId = 102,
        LastChallengeConceptId = 108;

    [Option(DailyChallengeDayGroup)]
    public int DailyChallengeDayID { get; set; }

    [Option(DailyChallengeDayGroup)]
    public bool DailyChallengeDayShowTaskIDDebug
    {
        get;
        set => RaiseEvent(new DebugEvents.ShowDailyChallengeDayTaskID(field = value));
    }

    /// <summary>0 means all open tasks.</summary>
    [Option(DailyChallengeDayGroup)]
    public int DailyChallengeDayTaskID { get; set; }

    [Option(DailyChallengeWeekGroup)]
    public int DailyChallengeWeekProgressAddition { get; set; }

    [Option(DailyChallengeWeekGroup)]
    public int DailyChallengeWeekID { get; set; }

    [Option(DailyChallengeWeekGroup)]
    public int DailyChallengeWeekStep { get; set; }

    [Option(DailyChallengeDayGroup)]
    public void ResetAllDailyChallengeDayAndCompleteTutorial()
    {
        for (var concept = FirstChallengeConceptId; concept <= LastChallengeConceptId; concept++)
            RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeDay(concept));
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDayGroup)]
    public void ResetDailyChallengeDayAndCompleteTutorial()
    {
        ResetDailyChallenge();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDayGroup)]
    public void ResetDailyChallenge() => RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeDay(DailyChallengeDayID));

    [Option(DailyChallengeDayGroup)]
    public void CompleteTaskByID() => DailyChallengeCheats.CompleteChallengeTask(DailyChallengeDayTaskID);

    [Option(DailyChallengeWeekGroup)]
    public void ResetDailyChallengeWeekAndCompleteTutorial()
    {
        ResetDailyChallengeWeek();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeWeekGroup)]
    public void ResetDailyChallengeWeek() => RunCheatAndRestartApp(() => DailyChallengeCheats.ForgetChallengeWeek(DailyChallengeWeekID));

    [Option(DailyChallengeWeekGroup)]
    public void AddDailyChallengeWeek() => DailyChallengeCheats.SetChallengeWeek(0, DailyChallengeWeekProgressAddition);

    [Option(DailyChallengeWeekGroup)]
    public void SetDailyChallengeWeekStep() => DailyChallengeCheats.SetChallengeWeek(DailyChallengeWeekStep, 0);

    [Option(DailyChallengeWeekGroup)]
    public void ResetWeekTutorial() => DailyChallengeCheats.ForgetChallengeLesson();
}

public static partial class DebugEvents
{
    public record struct ShowDailyChallengeDayTaskID(bool IsActive) : IEvent;
}
