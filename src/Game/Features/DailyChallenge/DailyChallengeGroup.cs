public sealed partial class DPOptions
{
    private const string DailyChallengeDay = "39-DailyChallengeDay",
        DailyChallengeWeek = "40-DailyChallengeWeek";
    private const int FirstConcept = 102,
        LastConcept = 108;

    [Option(DailyChallengeDay)]
    public int DailyChallengeDayID { get; set; }

    [Option(DailyChallengeDay)]
    public bool DailyChallengeDayShowTaskIDDebug
    {
        get;
        set => Raise(new DpDebuggerEvent.ShowDailyChallengeDayTaskID(field = value));
    }

    /// <summary>0 for all that are open.</summary>
    [Option(DailyChallengeDay)]
    public int DailyChallengeDayTaskID { get; set; }

    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekProgressAddition { get; set; }

    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekID { get; set; }

    [Option(DailyChallengeWeek)]
    public int DailyChallengeWeekStep { get; set; }

    [Option(DailyChallengeDay)]
    public void ResetAllDailyChallengeDayAndCompleteTutorial()
    {
        for (var concept = FirstConcept; concept <= LastConcept; concept++)
            Raise(new DpDebuggerEvent.ResetDailyChallengeDay(concept));
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDay)]
    public void ResetDailyChallengeDayAndCompleteTutorial()
    {
        ResetDailyChallenge();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeDay)]
    public void ResetDailyChallenge() => Raise(new DpDebuggerEvent.ResetDailyChallengeDay(DailyChallengeDayID));

    [Option(DailyChallengeDay)]
    public void CompleteTaskByID() => Raise(new DpDebuggerEvent.CompleteDailyChallengeDayTask(DailyChallengeDayTaskID));

    [Option(DailyChallengeWeek)]
    public void ResetDailyChallengeWeekAndCompleteTutorial()
    {
        ResetDailyChallengeWeek();
        CompleteTutorialStepRange();
    }

    [Option(DailyChallengeWeek)]
    public void ResetDailyChallengeWeek() => Raise(new DpDebuggerEvent.ResetDailyChallengeWeek(DailyChallengeWeekID));

    [Option(DailyChallengeWeek)]
    public void AddDailyChallengeWeek() =>
        Raise(new DpDebuggerEvent.SetDailyChallengeWeek(DailyChallengeWeekID, DailyChallengeWeekProgressAddition, 0));

    [Option(DailyChallengeWeek)]
    public void SetDailyChallengeWeekStep() =>
        Raise(new DpDebuggerEvent.SetDailyChallengeWeek(DailyChallengeWeekID, 0, DailyChallengeWeekStep));

    [Option(DailyChallengeWeek)]
    public void ResetWeekTutorial() => Raise(new DpDebuggerEvent.ResetDailyChallengeWeekTutorial(DailyChallengeWeekID));
}

public static partial class DpDebuggerEvent
{
    public record struct ResetDailyChallengeDay(int ID) : IEvent;

    public record struct ShowDailyChallengeDayTaskID(bool IsActive) : IEvent;

    public record struct CompleteDailyChallengeDayTask(int TaskID) : IEvent;

    public record struct SetDailyChallengeWeek(int ID, int AddProgress, int Step) : IEvent;

    public record struct ResetDailyChallengeWeek(int ID) : IEvent;

    public record struct ResetDailyChallengeWeekTutorial(int ID) : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.ResetDailyChallengeDay>,
        IEventReceiver<DpDebuggerEvent.CompleteDailyChallengeDayTask>,
        IEventReceiver<DpDebuggerEvent.SetDailyChallengeWeek>,
        IEventReceiver<DpDebuggerEvent.ResetDailyChallengeWeek>,
        IEventReceiver<DpDebuggerEvent.ResetDailyChallengeWeekTutorial>
{
    public void OnEvent(DpDebuggerEvent.ResetDailyChallengeDay e) => RunWithRestart(() => DailyChallengeCheats.ForgetChallengeDay(e.ID));

    public void OnEvent(DpDebuggerEvent.CompleteDailyChallengeDayTask e) => DailyChallengeCheats.CompleteChallengeTask(e.TaskID);

    public void OnEvent(DpDebuggerEvent.SetDailyChallengeWeek e) => DailyChallengeCheats.SetChallengeWeek(e.Step, e.AddProgress);

    public void OnEvent(DpDebuggerEvent.ResetDailyChallengeWeek e) => RunWithRestart(() => DailyChallengeCheats.ForgetChallengeWeek(e.ID));

    public void OnEvent(DpDebuggerEvent.ResetDailyChallengeWeekTutorial e) => DailyChallengeCheats.ForgetChallengeLesson();
}
