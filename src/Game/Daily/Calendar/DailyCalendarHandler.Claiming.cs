namespace RibbonRoom;

// A gift is checked in and paid in one step, and shown after.
public sealed partial class DailyCalendarHandler
{
    private const string Trigger = "calendar";

    /// <summary>The first six days. One record reports the claim, with the last kind paid.</summary>
    public (GrantedRewards Payment, ReportEvent.CalendarRewardClaimed Report) ClaimDay(DailyRewardData day)
    {
        int week = CurrentDayIndex / DaysInWeek;
        Record.ProgressReward();
        var payment = day.Pay(Trigger);
        var report = ReportOf(day, payment.Prizes.LastOrDefault(), week);
        EventBus<ReportEvent.CalendarRewardClaimed>.Raise(report);
        return (payment, report);
    }

    /// <summary>A clip doubles only the first thing that the day held.</summary>
    public static void PayAgain(GrantedRewards payment, ReportEvent.CalendarRewardClaimed report)
    {
        payment.Prizes.Take(1).Pay(Trigger).Keep();
        EventBus<ReportEvent.CalendarRewardClaimed>.Raise(report with { RewardedAdShown = true });
    }

    /// <summary>The seventh day, of which every part is reported.</summary>
    public GrantedRewards ClaimGiftBox(DailyRewardData day)
    {
        Record.ProgressReward();
        var payment = PayOpened(day.Read());
        foreach (var prize in day.Read())
            EventBus<ReportEvent.CalendarRewardClaimed>.Raise(ReportOf(day, prize, day.ID / DaysInWeek));
        return payment;
    }

    /// <summary>A chest of the track. Its items are not reported.</summary>
    public GrantedRewards ClaimChest(int index)
    {
        // An older version began rounds with chests that can't open.
        var chest = Chests[index].CanOpen ? Chests[index] : NextChests[Math.Min(index, NextChests.Count - 1)];
        var payment = PayOpened(CalendarChestPicker.Draw(chest.ChestData));
        // Its number means one of these.
        Record.ChestEntity.Chests = Chests;
        Record.ChestEntity.ClaimedChests.Add(index);
        StartRoundIfAllAreTaken();
        var reported = payment.Prizes.Where(prize => prize.Kind != GameRewardType.Item);
        foreach (var (amount, type) in reported.OrderByDescending(prize => prize.Kind == GameRewardType.UnlimitedEnergy).Select(ClaimOf))
            EventBus<ReportEvent.CalendarRewardClaimed>.Raise(
                new(
                    amount,
                    type,
                    Record.TotalProgress,
                    "calendar_chest",
                    0,
                    RewardedAvailable: false,
                    RewardedAdShown: false,
                    index + 9 * Record.ChestEntity.Week
                )
            );
        EventBusRaiser.SaveBoard();
        return payment;
    }

    /// <summary>What comes out of a box or a chest. Where its items are reported, the claim does it.</summary>
    private static GrantedRewards PayOpened(IEnumerable<RewardEntry> prizes)
    {
        var isItem = prizes.ToLookup(prize => prize.Kind == GameRewardType.Item);
        return GrantedRewards.Join([isItem[false].Pay(Trigger), isItem[true].Pay("")]);
    }

    private ReportEvent.CalendarRewardClaimed ReportOf(DailyRewardData day, RewardEntry? prize, int week)
    {
        var (amount, type) = prize == null ? ("", "") : ClaimOf(prize);
        return new(amount, type, Record.TotalProgress, "calendar_daily", week, day.Rewarded, RewardedAdShown: false, day.ID % DaysInWeek);
    }

    private static (string Amount, string Type) ClaimOf(RewardEntry prize) =>
        prize.Kind switch
        {
            GameRewardType.UnlimitedEnergy => ($"{prize.Amount / 60}", "unlimited_energy"),
            GameRewardType.Booster => ($"{prize.Amount}", $"booster_{prize.Id}"),
            GameRewardType.Item when CurrentGame.MainBoard.GetBoardItemData(prize.Id, prize.Level) is BoardItemSurpriseBox => (
                $"{prize.Amount}",
                $"surprise_box_{prize.Id}"
            ),
            GameRewardType.Item => ($"{prize.Amount}", $"item_{prize.Id}_{prize.Level}"),
            _ => ($"{prize.Amount}", $"{(CollectableType)prize.Id}".ToLowerInvariant()),
        };
}
