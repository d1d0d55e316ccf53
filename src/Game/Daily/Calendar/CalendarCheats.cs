namespace RibbonRoom;

internal static class CalendarCheats
{
    private static UserEntity.DailyRewardEntity Calendar =>
        CurrentGame.Player?.User.DailyReward ?? throw new CheatRefusedException("There is no player yet");

    [Cheat("Sets how many gifts of the calendar have been taken, of all time or in a row")]
    public static void SetCalendarDays(int days, bool inARow = false)
    {
        if (days < 0)
            return;
        if (inARow)
            Calendar.VolatileProgress = days;
        else
            Calendar.TotalProgress = days;
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Begins the calendar anew; today's gift can be taken")]
    public static void ResetCalendar()
    {
        var calendar = Calendar;
        calendar.CurrentStartTimeSecond = 0;
        calendar.TotalProgress = calendar.VolatileProgress = 0;
        calendar.CheckedInToday = calendar.UpdatedForBalanceChanges = false;
        calendar.ChestEntity = new(true);
    }
}
