/*
 * Cheats that write straight to the calendar's saved progress for the current player, shared by
 * the console and the debug menu. They reach the save through CalendarSave, which refuses the
 * cheat while there is no player.
 */
namespace RibbonRoom;

internal static class CalendarCheats
{
    private static DailyRewardEntity CalendarSave =>
        CurrentGame.Player?.User.DailyReward ?? throw new CheatRefusedException("There is no player yet");

    [Cheat("Sets how many rewards of the calendar the player has claimed, in total or in a row")]
    public static void SetCalendarDays(int days, bool inARow = false)
    {
        // A negative count changes nothing and requests no save.
        if (days < 0)
            return;
        if (inARow)
            CalendarSave.VolatileProgress = days;
        else
            CalendarSave.TotalProgress = days;
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Resets the calendar, so that today's reward can be claimed")]
    public static void ResetCalendar()
    {
        // Fetched once up front, so a missing player stops the reset before any field changes.
        var calendar = CalendarSave;
        calendar.CurrentStartTimeSecond = 0;
        calendar.TotalProgress = calendar.VolatileProgress = 0;
        calendar.CheckedInToday = calendar.UpdatedForBalanceChanges = false;
        calendar.ChestEntity = new(true);
    }
}
