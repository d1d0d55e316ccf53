namespace RibbonRoom;

// Grants the reward when the player presses stop. Until then, a spin that was paid for is kept in PaidSpins.
public sealed partial class PrizeWheelHandler
{
    public const string RewardReasonForAnalytics = "daily_jackpot";

    /// <summary>Returns the reward of a slice, or all contents of a jackpot.</summary>
    public List<RewardEntry> GetSliceRewards(PrizeWheelSliceData slice) =>
        slice.IsJackpot()
            ? WheelConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).GetValidRewards()
            : [.. slice.GetValidRewards().Take(1)];

    /// <summary>Saves that the player has watched an ad for this spin.</summary>
    public void AddSpinPaidByWatchingAd(PrizeWheelSpin spin)
    {
        User.PaidSpins.Add(new(spin.SpinIndex, DateUtils.GetCurrentUnixMilliseconds()));
        SavePlayerData();
    }

    /// <summary>Saves that the player has bought the golden spin.</summary>
    public static void AddPurchasedGoldenSpin(long purchaseTimeMs) =>
        User.PaidSpins.Add(new(GoldenSpinIndex, purchaseTimeMs, IsGolden: true));

    /// <param name="isSpinFromYesterday">True if the spin began before midnight. It then does not count as a spin of the new day.</param>
    public GrantedRewards CompleteSpinAndGrantReward(PrizeWheelSpin spin, PrizeWheelSliceData slice, bool isSpinFromYesterday) =>
        CurrentGame.ChangeSaveOrRestore(() =>
        {
            var paidSpin = RemoveSpinFromPaidSpins(spin);
            var wasPaidOnAnotherDay = paidSpin != null && DateUtils.GetCalendarDaysSince(paidSpin.Time) != 0;

            SaveSpinCompletionTime();
            var countsAsSpinOfToday = !isSpinFromYesterday && !wasPaidOnAnotherDay;
            if (countsAsSpinOfToday)
                CountSpinAsCompletedToday(spin);
            // Raised before the reward is granted, because the report contains the player's earlier balances.
            EventBus<AnalyticsEvents.PrizeWheelSpun>.Raise(new(slice.GetNameForAnalytics(), spin.SpinIndex, CurrentGame.Player!));
            var rewardReason = slice.IsJackpot() ? $"{RewardReasonForAnalytics}_jackpot_{slice.JackpotLevel}" : RewardReasonForAnalytics;
            var grantedRewards = GetSliceRewards(slice).GrantReward(rewardReason);
            CurrentGame.Features!.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnJackpotSpun), feature =>
                feature.OnJackpotSpun()
            );
            return grantedRewards;
        });

    /// <summary>Removes the payment for this spin from the save and returns it, or null for a free spin.</summary>
    private PaidPrizeWheelSpin? RemoveSpinFromPaidSpins(PrizeWheelSpin spin)
    {
        var paidSpin = User.PaidSpins.Find(paid => FindSpinIndexForPaidSpin(paid) == spin.SpinIndex);
        if (paidSpin != null)
            User.PaidSpins.Remove(paidSpin);
        return paidSpin;
    }

    /// <summary>Saves the time of this spin. Paid spins count too, although the saved field is named after free spins.</summary>
    private static void SaveSpinCompletionTime() => User.LastFreeSpinCompletedMs = DateUtils.GetCurrentUnixMilliseconds();

    private static void CountSpinAsCompletedToday(PrizeWheelSpin spin)
    {
        User.DailyJackpotSpinLevel = spin.SpinIndex + 1;
        if (spin.IsGolden)
            User.AllDailyJackpotCompleted = true;
    }

    private PrizeWheelSpin? CreateAlreadyPaidSpin(PaidPrizeWheelSpin paidSpin)
    {
        int? wheelIndex = FindSpinIndexForPaidSpin(paidSpin);
        if (wheelIndex == null)
            return null;
        bool isGolden = paidSpin.IsGolden || paidSpin.Level >= GoldenSpinIndex;
        return new(wheelIndex.Value, SpinPaymentKind.Nothing, isGolden);
    }

    /// <summary>
    /// Returns the wheel for a paid spin. If a new configuration has moved or removed that wheel, the nearest one is used.
    /// </summary>
    private int? FindSpinIndexForPaidSpin(PaidPrizeWheelSpin spin)
    {
        int wantedIndex = spin.IsGolden ? GoldenSpinIndex : spin.Level;
        var wheelsWithRewards = Enumerable.Range(0, WheelConfig.SpinDataList.Count).Where(DoesWheelHaveRewards).ToList();
        if (wheelsWithRewards.Count == 0)
            return null;
        return wheelsWithRewards.MinBy(wheelIndex => Math.Abs(wheelIndex - wantedIndex));
    }
}
