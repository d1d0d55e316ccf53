namespace RibbonRoom.Daily;

// A gift is checked in and paid in one step, and shown after.
public sealed partial class DailyCalendarHandler
{
    private const string Trigger = "calendar";

    /// <summary>The first six days. One record reports the claim, with the last kind paid.</summary>
    public (Payment Payment, ReportEvent.CalendarRewardClaimed Report) ClaimDay(DailyRewardData day)
    {
        int week = CurrentDayIndex / DaysInWeek;
        Record.ProgressReward();
        var payment = day.Pay(Trigger);
        var report = ReportOf(day, payment.Prizes.LastOrDefault(), week);
        EventBus<ReportEvent.CalendarRewardClaimed>.Raise(report);
        return (payment, report);
    }

    /// <summary>A clip doubles only the first thing that the day held.</summary>
    public static void PayAgain(Payment payment, ReportEvent.CalendarRewardClaimed report)
    {
        payment.Prizes.Take(1).Pay(Trigger).Keep();
        EventBus<ReportEvent.CalendarRewardClaimed>.Raise(report with { RewardedAdShown = true });
    }

    /// <summary>The seventh day, of which every part is reported.</summary>
    public Payment ClaimGiftBox(DailyRewardData day)
    {
        Record.ProgressReward();
        var payment = day.Pay(Trigger);
        foreach (var prize in day.Read())
            EventBus<ReportEvent.CalendarRewardClaimed>.Raise(ReportOf(day, prize, day.ID / DaysInWeek));
        return payment;
    }

    /// <summary>A chest of the track. Its items are reported by themselves.</summary>
    public Payment ClaimChest(int index)
    {
        var payment = CalendarChance.Draw(Chests[index].ChestData).Pay(Trigger);
        Record.ChestEntity.ClaimedChests.Add(index);
        StartRoundIfAllAreTaken();
        foreach (var (amount, type) in payment.Prizes.Where(prize => prize.Kind != GameRewardType.Item).Select(ClaimOf))
            EventBus<ReportEvent.CalendarRewardClaimed>.Raise(
                new(amount, type, Record.TotalProgress, "calendar_chest", 0, false, false, index + 9 * Record.ChestEntity.Week)
            );
        EventBusRaiser.SaveBoard();
        return payment;
    }

    private ReportEvent.CalendarRewardClaimed ReportOf(DailyRewardData day, Prize? prize, int week)
    {
        var (amount, type) = prize == null ? ("", "") : ClaimOf(prize);
        return new(amount, type, Record.TotalProgress, "calendar_daily", week, day.Rewarded, false, day.ID % DaysInWeek);
    }

    private static (string Amount, string Type) ClaimOf(Prize prize) =>
        prize.Kind switch
        {
            GameRewardType.UnlimitedEnergy => ($"{prize.Amount / 60}", "unlimited_energy"),
            GameRewardType.Booster => ($"{prize.Amount}", $"booster_{prize.Id}"),
            GameRewardType.Item when Live.MainBoard.GetBoardItemData(prize.Id, prize.Level) is BoardItemSurpriseBox => (
                $"{prize.Amount}",
                $"surprise_box_{prize.Id}"
            ),
            GameRewardType.Item => ($"{prize.Amount}", $"item_{prize.Id}_{prize.Level}"),
            _ => ($"{prize.Amount}", $"{(CollectableType)prize.Id}".ToLowerInvariant()),
        };
}
