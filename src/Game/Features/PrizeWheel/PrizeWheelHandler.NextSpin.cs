namespace RibbonRoom;

// Decides which spin is available next, and whether it is free or costs an ad or a purchase.
public sealed partial class PrizeWheelHandler
{
    /// <summary>
    /// Returns the next available spin, or null. Ad spins are skipped if there are no ads, and the golden spin needs a payment store.
    /// </summary>
    public PrizeWheelSpin? GetNextSpin()
    {
        if (User.PaidSpins.Count > 0)
            return CreateAlreadyPaidSpin(User.PaidSpins[0]);
        // A player who has already seen the wheel can keep using it, even if the required level was raised.
        bool isPlayerLevelTooLow = User.Level < WheelConfig.Level && !User.SeenDailyJackpotBefore;
        if (isPlayerLevelTooLow || User.AllDailyJackpotCompleted)
            return null;
        if (IsNextSpinFree)
            return GetSpinIfWheelHasRewards(0, SpinPaymentKind.Nothing);
        if (NextSpinIndex < GoldenSpinIndex && AdController.SupportsRewardedAds)
            return GetSpinIfWheelHasRewards(NextSpinIndex, SpinPaymentKind.Ad);
        if (NextSpinIndex <= GoldenSpinIndex && CanBuyGoldenSpin)
            return GetSpinIfWheelHasRewards(GoldenSpinIndex, SpinPaymentKind.Purchase);
        return null;
    }

    private static bool CanBuyGoldenSpin =>
        IAPController.Instance is { } store && IAPController.CanTakePayments && store.IAPPackagesConfig.GetPrizeWheelPackage() != null;

    private PrizeWheelSpin? GetSpinIfWheelHasRewards(int spinIndex, SpinPaymentKind paymentKind) =>
        DoesWheelHaveRewards(spinIndex) ? new(spinIndex, paymentKind, IsGolden: spinIndex >= GoldenSpinIndex) : null;

    /// <summary>True if the next spin needs neither an ad nor a purchase.</summary>
    public bool IsNextSpinFree
    {
        get
        {
            if (NextSpinIndex != 0)
                return false;
            bool isFirstDay = !User.SeenDailyJackpotBefore || DateUtils.GetFullDaysSince(User.FirstDailyJackpotOpeningMs) == 0;
            if (isFirstDay || Tutorials.IsStepPending(TutorialStepId.PrizeWheelStop))
                return true;
            return WheelConfig.FreeSpinWithoutAds && !AdController.SupportsRewardedAds;
        }
    }
}
