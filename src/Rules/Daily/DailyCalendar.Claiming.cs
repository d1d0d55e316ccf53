namespace RibbonRoom;

// Claims gifts and chests. A gift is granted together with the day's check-in, before it is shown.
public sealed partial class DailyCalendar
{
    private const string RewardReasonForAnalytics = "calendar";
    private const int DaysPerChestRoundInReports = 9;

    /// <summary>Claims the gift of one of the first six days. Only one report is sent, with the last reward.</summary>
    public (GrantedRewards Payment, AnalyticsEvents.CalendarRewardClaimed Report) ClaimDayReward(DailyRewardData day) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            int week = CurrentDayIndex / DaysInWeek;
            CalendarSave.CheckInToday();
            var payment = day.GrantReward(RewardReasonForAnalytics);
            var report = CreateClaimReport(day, payment.Rewards.LastOrDefault(), week);
            EventBus<AnalyticsEvents.CalendarRewardClaimed>.Raise(report);
            return (payment, report);
        });

    /// <summary>Grants the first reward of the day again after an ad clip.</summary>
    public static GrantedRewards GrantDoubledReward(GrantedRewards grantedRewards, AnalyticsEvents.CalendarRewardClaimed report) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var doubledReward = grantedRewards.Rewards.Take(1).GrantReward(RewardReasonForAnalytics);
            EventBus<AnalyticsEvents.CalendarRewardClaimed>.Raise(report with { WasDoubledByAdClip = true });
            return doubledReward;
        });

    /// <summary>Claims the seventh day, and reports each of its rewards.</summary>
    public GrantedRewards ClaimSeventhDayRewards(DailyRewardData day) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            CalendarSave.CheckInToday();
            var payment = GrantChestContents(day.GetValidRewards());
            foreach (var reward in day.GetValidRewards())
                EventBus<AnalyticsEvents.CalendarRewardClaimed>.Raise(CreateClaimReport(day, reward, day.ID / DaysInWeek));
            return payment;
        });

    /// <summary>Claims a chest of the track. Its items are not reported.</summary>
    public GrantedRewards ClaimChest(int chestIndex) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var chest = GetChestOrReplacementIfIncomplete(chestIndex);
            var grantedRewards = GrantChestContents(CalendarChestRewardPicker.PickRewards(chest.ChestData));
            // The chests are saved, because the indexes of claimed chests refer to this list.
            CalendarSave.ChestEntity.Chests = ChestsOfCurrentRound;
            CalendarSave.ChestEntity.ClaimedChests.Add(chestIndex);
            TryStartNextChestRound();
            ReportChestRewards(grantedRewards.Rewards, chestIndex);
            EventRaiser.RequestPlayerDataSave();
            return grantedRewards;
        });

    /// <summary>Replaces a chest with incomplete reward tables, which older versions could save, by one from the current config.</summary>
    private CheckInCalendarConfig.CalendarChestConfig GetChestOrReplacementIfIncomplete(int chestIndex)
    {
        var chest = ChestsOfCurrentRound[chestIndex];
        return chest.HasCompleteRewardTables ? chest : ChestsOfNextRound[Math.Min(chestIndex, ChestsOfNextRound.Count - 1)];
    }

    private void ReportChestRewards(IEnumerable<RewardEntry> rewards, int chestIndex)
    {
        var reportedRewards = rewards
            .Where(reward => reward.Kind != RewardKind.Item)
            .OrderByDescending(reward => reward.Kind == RewardKind.UnlimitedEnergy);
        foreach (var reward in reportedRewards)
        {
            var (amount, type) = GetAmountAndTypeForAnalytics(reward);
            EventBus<AnalyticsEvents.CalendarRewardClaimed>.Raise(
                new(
                    amount,
                    type,
                    CalendarSave.TotalProgress,
                    "calendar_chest",
                    WeekIndex: 0,
                    CanBeDoubledByAdClip: false,
                    WasDoubledByAdClip: false,
                    RewardDay: chestIndex + DaysPerChestRoundInReports * CalendarSave.ChestEntity.Week
                )
            );
        }
    }

    /// <summary>
    /// Grants the contents of a box or a chest, without a report reason for the items. Otherwise, they would be reported in addition to the
    /// claim.
    /// </summary>
    private static GrantedRewards GrantChestContents(IEnumerable<RewardEntry> rewards)
    {
        var rewardsByIsItem = rewards.ToLookup(reward => reward.Kind == RewardKind.Item);
        var otherRewards = rewardsByIsItem[false].GrantReward(RewardReasonForAnalytics);
        var items = rewardsByIsItem[true].GrantReward("");
        return GrantedRewards.CombineGrantedRewards([otherRewards, items]);
    }

    private AnalyticsEvents.CalendarRewardClaimed CreateClaimReport(DailyRewardData day, RewardEntry? reward, int week)
    {
        var (amount, type) = reward == null ? ("", "") : GetAmountAndTypeForAnalytics(reward);
        return new(
            amount,
            type,
            CalendarSave.TotalProgress,
            "calendar_daily",
            WeekIndex: week,
            CanBeDoubledByAdClip: day.Rewarded,
            WasDoubledByAdClip: false,
            RewardDay: day.ID % DaysInWeek
        );
    }

    private static (string Amount, string Type) GetAmountAndTypeForAnalytics(RewardEntry reward) =>
        reward.Kind switch
        {
            RewardKind.UnlimitedEnergy => ($"{reward.Amount / 60}", "unlimited_energy"),
            RewardKind.Booster => ($"{reward.Amount}", $"booster_{reward.Id}"),
            RewardKind.Item
                when CurrentGame.MainBoardData.GetItemInCurrentChainVersion(reward.Id, reward.ItemLevel) is SurpriseBoxBoardItem => (
                $"{reward.Amount}",
                $"surprise_box_{reward.Id}"
            ),
            RewardKind.Item => ($"{reward.Amount}", $"item_{reward.Id}_{reward.ItemLevel}"),
            _ => ($"{reward.Amount}", $"{(CollectableType)reward.Id}".ToLowerInvariant()),
        };
}
