namespace RibbonRoom;

/// <summary>How the player pays for a spin.</summary>
public enum SpinPaymentKind
{
    Nothing,
    Ad,
    Purchase,
}

public readonly record struct PrizeWheelSpin(int SpinIndex, SpinPaymentKind PaymentKind, bool IsGolden);

/// <summary>The rules of the prize wheel: which spin is available, and which reward it gives.</summary>
public sealed partial class PrizeWheelHandler : FeatureHandlerBase
{
    public const int SliceCount = 8;

    public PrizeWheelHandler(PrizeWheelConfig config)
    {
        ID = FeatureIDs.PrizeWheel;
        WheelConfig = config;
    }

    /// <summary>Null until the player's save is loaded.</summary>
    public static PrizeWheelHandler? Current => CurrentGame.Features?.GetHandler<PrizeWheelHandler>();

    public override bool IsActive => GetNextSpin() != null;

    /// <summary>Tests replace this object, because all games in the process share the original one.</summary>
    public PrizeWheelConfig WheelConfig { get; internal set; }

    public int NextSpinIndex => User.DailyJackpotSpinLevel;

    /// <summary>The index of the golden spin. It follows the spins that cost an ad.</summary>
    private static int GoldenSpinIndex => CurrentGame.Balance.RewardedAdsConfig.MaxPrizeWheelAdsPerDay;

    private static UserEntity User => CurrentGame.Player!.User;

    /// <summary>
    /// Picks a slice by its probability. If the probabilities add up to less than the random number <paramref name="roll"/>, the last slice
    /// is used.
    /// </summary>
    public static int PickSliceIndex(List<PrizeWheelSliceData> slices, float roll)
    {
        float probabilitySum = 0;
        int lastIndex = Math.Min(slices.Count, SliceCount) - 1;
        for (int index = 0; index < lastIndex; index++)
        {
            probabilitySum += slices[index].Probability;
            if (probabilitySum >= roll)
                return index;
        }
        return lastIndex;
    }

    /// <summary>
    /// Returns the next available spin, or null. Ad spins are skipped if there are no ads, and the golden spin needs a payment store.
    /// </summary>
    public PrizeWheelSpin? GetNextSpin()
    {
        if (CurrentGame.Player == null)
            return null;
        if (User.PaidSpins.Count > 0)
            return CreateSpinFromPaidSpin(User.PaidSpins[0]);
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

    private PrizeWheelSpin? CreateSpinFromPaidSpin(PaidPrizeWheelSpin paidSpin)
    {
        int? wheelIndex = FindSpinIndexForPaidSpin(paidSpin);
        if (wheelIndex == null)
            return null;
        bool isGolden = paidSpin.IsGolden || paidSpin.Level >= GoldenSpinIndex;
        return new(wheelIndex.Value, SpinPaymentKind.Nothing, isGolden);
    }

    private PrizeWheelSpin? GetSpinIfWheelHasRewards(int spinIndex, SpinPaymentKind paymentKind) =>
        DoesWheelHaveRewards(spinIndex) ? new(spinIndex, paymentKind, IsGolden: spinIndex >= GoldenSpinIndex) : null;

    public override void Initialize()
    {
        IsInitialized = IsWaitingForBoardInitialization = true;
    }

    public void MarkWheelAsSeen()
    {
        if (User.SeenDailyJackpotBefore)
            return;
        User.SeenDailyJackpotBefore = true;
        User.FirstDailyJackpotOpeningMs = DateUtils.GetCurrentUnixMilliseconds();
        EventBusRaiser.SavePlayerData();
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

    /// <summary>
    /// Returns the slices of a wheel. Slices without a valid reward are left out, and the others are repeated to fill the wheel.
    /// </summary>
    public List<PrizeWheelSliceData> GetWheelSlices(int spinIndex)
    {
        var slices = WheelConfig.SpinDataList[spinIndex].ItemDataList.FindAll(DoesSliceHaveReward);
        return [.. Enumerable.Range(0, SliceCount).Select(slot => slices[slot % slices.Count])];
    }

    private bool DoesWheelHaveRewards(int spinIndex) =>
        WheelConfig.SpinDataList.ElementAtOrDefault(spinIndex)?.ItemDataList.Exists(DoesSliceHaveReward) == true;

    private bool DoesSliceHaveReward(PrizeWheelSliceData slice) =>
        slice.IsJackpot() ? WheelConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).HasAnyReward() : slice.HasAnyReward();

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
