namespace RibbonRoom;

// A prize is paid and its spin used up in one step, when the player presses stop. Until then a spin that has cost something is owed.
public sealed partial class PrizeWheelHandler
{
    public const string RewardReason = "daily_jackpot";

    /// <summary>One thing, or all that a jackpot holds.</summary>
    public List<RewardEntry> GetRewards(PrizeWheelItemData slice) =>
        slice.IsJackpot()
            ? WheelConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).GetValidEntries()
            : [.. slice.GetValidEntries().Take(1)];

    /// <summary>A clip was watched for this spin.</summary>
    public void AddSpinPaidByAd(NextSpin spin)
    {
        User.PaidSpins.Add(new(spin.SpinIndex, DateUtils.GetCurrentMilliseconds()));
        SaveBoard();
    }

    /// <summary>The golden spin was bought.</summary>
    public static void AddPurchasedGoldenSpin(long time) => User.PaidSpins.Add(new(GoldenSpinIndex, time, IsGolden: true));

    /// <param name="hasStartedYesterday">The spin began before midnight, so it takes nothing from the new day.</param>
    public GrantedRewards CompleteSpinAndGrantReward(NextSpin spin, PrizeWheelItemData slice, bool hasStartedYesterday)
    {
        var paidSpin = User.PaidSpins.Find(paid => FindWheelIndex(paid) == spin.SpinIndex);
        if (paidSpin != null)
            User.PaidSpins.Remove(paidSpin);
        var wasPaidOnAnotherDay = paidSpin != null && DateUtils.GetCalendarDaysSince(paidSpin.Time) != 0;

        User.LastFreeSpinCompletedMs = DateUtils.GetCurrentLocalMilliseconds();
        if (!hasStartedYesterday && !wasPaidOnAnotherDay)
        {
            User.DailyJackpotSpinLevel = spin.SpinIndex + 1;
            if (spin.IsGolden)
                User.AllDailyJackpotCompleted = true;
        }
        // It tells of the purse into which the prize comes.
        EventBus<ReportEvents.PrizeWheelSpun>.Raise(new(slice.GetReportName(), spin.SpinIndex, CurrentGame.Player!));
        var rewardReason = slice.IsJackpot() ? $"{RewardReason}_jackpot_{slice.JackpotLevel}" : RewardReason;
        var grantedRewards = GetRewards(slice).GrantReward(rewardReason);
        CurrentGame.Features!.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnJackpotSpun), feature =>
            feature.OnJackpotSpun()
        );
        return grantedRewards;
    }
}
