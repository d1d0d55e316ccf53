/*
 * Offers cheats that complete tasks, add points and reset the daily challenge or its weekly reward
 * track. They change the saved data directly or through the running day and week handlers, and
 * then request a save. CurrentDayHandler and CurrentWeekHandler refuse the cheat with a message if
 * nothing is running.
 */
namespace RibbonRoom;

internal static class DailyChallengeCheats
{
    private static DailyChallengeDayHandler CurrentDayHandler =>
        DailyChallengeManager.Current?.CurrentDayHandler ?? throw new CheatRefusedException("No challenge is running");

    private static DailyChallengeWeekHandler CurrentWeekHandler =>
        CurrentDayHandler.WeekHandler ?? throw new CheatRefusedException("There is no weekly reward track now");

    [Cheat("Completes a task of today's challenge, so that its reward can be claimed; TaskID: 0 for all open tasks")]
    public static void CompleteChallengeTask(int taskID = 0)
    {
        var day = CurrentDayHandler;
        // Only tasks with a saved record in the Default state get progress. A task without a
        // record is skipped, because the comparison with null is false.
        foreach (var task in day.DayConfig.GetAllTasks().Where(task => taskID == 0 || task.TaskID == taskID))
            if (day.SavedDay.FindTask(task.TaskID)?.TaskState == DailyChallengeTaskState.Default)
                day.AddTaskProgress(task, task.RewardData.NeededPoint);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Adds points to the weekly reward track, and grants the rewards that are reached")]
    public static void AddChallengePoints(int points = 50)
    {
        CurrentWeekHandler.AddPointsAndGrantRewards(points);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Restarts today's challenge; Week: also restarts the weekly reward track", NeedsRestart = true)]
    public static void ResetChallenge(bool week = false)
    {
        var record = DailyChallengeManager.SavedChallenges;
        record.DailyChallengeDayEntityList.Clear();
        if (week)
            record.DailyChallengeWeekEntityList.Clear();
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Restarts a daily challenge; ConceptID: 0 for today's", NeedsRestart = true)]
    public static void ForgetChallengeDay(int conceptID = 0)
    {
        // The running challenge is needed only for 0, so a given ID also works when none is
        // running.
        var id = conceptID == 0 ? CurrentDayHandler.ID : conceptID;
        DailyChallengeManager.SavedChallenges.DailyChallengeDayEntityList.RemoveAll(day => day.ConceptID == id);
        // The tutorial step is known from the running handler, so it is reset only if the
        // forgotten day is the current one.
        if (DailyChallengeManager.Current?.CurrentDayHandler is IFeatureWithTutorial today && today.ID == id)
            CurrentGame.Player!.ResetTutorialStep(today.TutorialId);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Restarts a weekly reward track of the daily challenge, with its tutorial; WeekID: 0 for the current one", NeedsRestart = true)]
    public static void ForgetChallengeWeek(int weekID = 0)
    {
        var id = weekID == 0 ? CurrentWeekHandler.ID : weekID;
        DailyChallengeManager.SavedChallenges.DailyChallengeWeekEntityList.RemoveAll(week => week.WeekID == id);
        // This also requests the save, so the removal above needs no request of its own.
        ForgetChallengeLesson();
    }

    [Cheat("Shows the tutorial for the weekly reward track of the daily challenge again")]
    public static void ForgetChallengeLesson()
    {
        CurrentGame.Player!.ResetTutorialStep(TutorialStepId.WeeklyChallenge);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Jumps to a step of the weekly reward track, and adds points; Step: 0 keeps the current step")]
    public static void SetChallengeWeek(int step = 0, int addPoints = 0)
    {
        var week = CurrentWeekHandler;
        if (step != 0)
        {
            // Steps count from 1, and values outside the track are moved to its nearest end. With
            // five rewards, 9 becomes 5 and -2 becomes 1. The track needs at least one reward,
            // since Clamp throws if the maximum is below the minimum.
            week.SavedWeek.Step = Math.Clamp(step, 1, week.Rewards.Count);
            // Progress has to match the new step. Step 3 starts with the points that the second
            // reward needs, Rewards[1], and step 1 starts with 0.
            week.SavedWeek.Progress = GetPointsNeededByPreviousReward(week, week.SavedWeek.Step);
        }
        // Points are added after the jump, so they count from the start of the chosen step.
        if (addPoints != 0)
            week.AddPointsAndGrantRewards(addPoints);
        EventRaiser.RequestPlayerDataSave();
    }

    // Returns the points at the start of a step of the week, which are the points that the previous reward needs.
    private static int GetPointsNeededByPreviousReward(DailyChallengeWeekHandler week, int step) =>
        step == 1 ? 0 : week.Rewards[step - 2].NeededPoint;
}
