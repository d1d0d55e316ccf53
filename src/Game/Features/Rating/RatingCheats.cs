namespace RibbonRoom;

internal static class RatingCheats
{
    [Cheat("So many tasks count as done, as if the last had been finished just now: at some numbers the game asks whether it is liked")]
    public static void SetDoneTasks(int count = 13)
    {
        var tasks = CurrentGame.Player!.BoardTask;
        if (count < tasks.GetCompletedDesignedTaskCount())
            throw new CheatRefusedException($"{tasks.GetCompletedDesignedTaskCount()} tasks have been done already");
        tasks.TotalCompletedTaskCount = count;
        EventBusRaiser.SaveBoard();
        RatingHandler.Current?.OpenRatingPopupIfDue();
    }
}
