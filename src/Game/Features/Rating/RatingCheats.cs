/*
 * Sets and saves the count of completed tasks, then lets the rating handler, if there is one,
 * decide at once whether a popup is due.
 */
namespace RibbonRoom;

internal static class RatingCheats
{
    [Cheat("Sets the number of completed tasks; some numbers open the rating popup")]
    public static void SetDoneTasks(int count = 13)
    {
        var tasks = CurrentGame.Player!.BoardTask;
        // A count equal to the completed designed tasks is still accepted.
        if (count < tasks.GetCompletedDesignedTaskCount())
            throw new CheatRefusedException(
                $"The player has already completed {tasks.GetCompletedDesignedTaskCount()} tasks: choose a higher number"
            );
        tasks.TotalCompletedTaskCount = count;
        EventRaiser.RequestPlayerDataSave();
        GameRatingHandler.Current?.OpenRatingPopupIfDue();
    }
}
