namespace RibbonRoom;

internal static class CalendarCheats
{
    private static UserEntity.DailyRewardEntity CalendarSave =>
        CurrentGame.Player?.User.DailyReward ?? throw new CheatRefusedException("There is no player yet");

    [Cheat("Sets how many gifts of the calendar have been taken, of all time or in a row")]
    public static void SetCalendarDays(int days, bool inARow = false)
    {
        if (days < 0)
            return;
        if (inARow)
            CalendarSave.VolatileProgress = days;
        else
            CalendarSave.TotalProgress = days;
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Begins the calendar anew; today's gift can be taken")]
    public static void ResetCalendar()
    {
        var calendar = CalendarSave;
        calendar.CurrentStartTimeSecond = 0;
        calendar.TotalProgress = calendar.VolatileProgress = 0;
        calendar.CheckedInToday = calendar.UpdatedForBalanceChanges = false;
        calendar.ChestEntity = new(true);
    }
}
