namespace VevazAzovaz.TimedFeatures;

/// <summary>Short cuts through the day and the week.</summary>
internal static class DailyChallengeCheats
{
    private static DailyChallengeDayHandler Day =>
        Live.Features?.GetHandler<DailyChallengeDayHandler>() ?? throw new CheatRefusedException("No challenge is running");

    [Cheat("Finishes a task of the day's challenge, ready to be claimed; TaskID: 0 for all that are open")]
    public static void CompleteChallengeTask(int taskID = 0)
    {
        var day = Day;
        foreach (var task in day.Config.GetAllTasks().Where(task => taskID == 0 || task.TaskID == taskID))
            if (day.Entity.GetTaskByID(task.TaskID)?.TaskState == DailyChallengeTaskState.Default)
                day.Advance(task, task.RewardData.NeededPoint);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Adds points to the week's prizes, and pays those that are reached")]
    public static void AddChallengePoints(int points = 50)
    {
        var week = Day.Week ?? throw new CheatRefusedException("No week is running");
        week.AddPoints(points);
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Begins the day's challenge anew, and the week if asked", NeedsRestart = true)]
    public static void ResetChallenge(bool week = false)
    {
        var record = DailyChallengeHandlerManager.Record;
        record.DailyChallengeDayEntityList.Clear();
        if (week)
            record.DailyChallengeWeekEntityList.Clear();
        EventBusRaiser.SaveBoard();
    }
}
