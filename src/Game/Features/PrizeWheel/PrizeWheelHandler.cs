namespace RibbonRoom;

/// <summary>What a spin of the wheel costs.</summary>
public enum SpinPaymentKind
{
    Nothing,
    Ad,
    Purchase,
}

/// <summary>The spin that the player can have next.</summary>
public readonly record struct NextSpin(int SpinIndex, SpinPaymentKind PaymentKind, bool IsGolden);

/// <summary>The rules of the prize wheel: which spin is on offer, and what it draws.</summary>
public sealed partial class PrizeWheelHandler : FeatureHandlerBase
{
    public const int SliceCount = 8;

    public PrizeWheelHandler(PrizeWheelConfig config)
    {
        ID = FeatureIDs.PrizeWheel;
        WheelConfig = config;
    }

    /// <summary>Exists once the player's record does.</summary>
    public static PrizeWheelHandler? Current => CurrentGame.Features?.GetHandler<PrizeWheelHandler>();

    public override bool IsActive => GetNextSpin() != null;

    /// <summary>Shared by every game of this process: a test gives the wheel another instead of changing it.</summary>
    public PrizeWheelConfig WheelConfig { get; internal set; }

    public int NextSpinIndex => User.DailyJackpotSpinLevel;

    /// <summary>The spin that follows those for a clip.</summary>
    private static int GoldenSpinIndex => CurrentGame.Balance.BalanceRewardedAdConfig.JackpotSpinAdCap;

    private static UserEntity User => CurrentGame.Player!.User;

    /// <summary>The first prize whose running share reaches the roll. Shares that fall short of 1 leave the rest to the last.</summary>
    public static int PickSliceIndex(List<PrizeWheelItemData> slices, float roll)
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

    /// <summary>Only what can be had is offered: spins for an ad are passed over without one, the golden spin without a store.</summary>
    public NextSpin? GetNextSpin()
    {
        if (CurrentGame.Player == null)
            return null;
        if (User.PaidSpins.Count > 0)
            return GetPaidSpin(User.PaidSpins[0]);
        // Whoever has met the wheel keeps it, whatever level it asks of newcomers.
        bool isPlayerLevelTooLow = User.Level < WheelConfig.Level && !User.SeenDailyJackpotBefore;
        if (isPlayerLevelTooLow || User.AllDailyJackpotCompleted)
            return null;
        if (IsNextSpinFree)
            return GetSpinIfWheelHasRewards(0, SpinPaymentKind.Nothing);
        if (NextSpinIndex < GoldenSpinIndex && AdController.HasRewardedAds)
            return GetSpinIfWheelHasRewards(NextSpinIndex, SpinPaymentKind.Ad);
        if (NextSpinIndex <= GoldenSpinIndex && IsGoldenSpinOnSale)
            return GetSpinIfWheelHasRewards(GoldenSpinIndex, SpinPaymentKind.Purchase);
        return null;
    }

    private static bool IsGoldenSpinOnSale =>
        IAPController.Instance is { } store && IAPController.CanTakePayments && store.IAPPackagesConfig.GetPrizeWheelPackage() != null;

    private NextSpin? GetPaidSpin(PaidSpin paidSpin)
    {
        int? wheelIndex = FindWheelIndex(paidSpin);
        if (wheelIndex == null)
            return null;
        bool isGolden = paidSpin.IsGolden || paidSpin.Level >= GoldenSpinIndex;
        return new(wheelIndex.Value, SpinPaymentKind.Nothing, isGolden);
    }

    private NextSpin? GetSpinIfWheelHasRewards(int spinIndex, SpinPaymentKind paymentKind) =>
        HasWheelRewards(spinIndex) ? new(spinIndex, paymentKind, IsGolden: spinIndex >= GoldenSpinIndex) : null;

    public override void Initialize()
    {
        IsInitialized = NeedsInitializedBoard = true;
    }

    public void MarkWheelAsSeen()
    {
        if (User.SeenDailyJackpotBefore)
            return;
        User.SeenDailyJackpotBefore = true;
        User.FirstDailyJackpotOpeningMs = DateUtils.GetCurrentMilliseconds();
        EventBusRaiser.SaveBoard();
    }

    /// <summary>The balance may have taken the wheel away that was paid for, or put others before the golden one: the nearest is turned.</summary>
    private int? FindWheelIndex(PaidSpin spin)
    {
        int wantedIndex = spin.IsGolden ? GoldenSpinIndex : spin.Level;
        var wheelsWithRewards = Enumerable.Range(0, WheelConfig.SpinDataList.Count).Where(HasWheelRewards).ToList();
        if (wheelsWithRewards.Count == 0)
            return null;
        return wheelsWithRewards.MinBy(wheelIndex => Math.Abs(wheelIndex - wantedIndex));
    }

    /// <summary>A slice that holds nothing gives way, and the others stand on the wheel again.</summary>
    public List<PrizeWheelItemData> GetWheelSlices(int spinIndex)
    {
        var slices = WheelConfig.SpinDataList[spinIndex].ItemDataList.FindAll(HasReward);
        return [.. Enumerable.Range(0, SliceCount).Select(slot => slices[slot % slices.Count])];
    }

    private bool HasWheelRewards(int spinIndex) =>
        WheelConfig.SpinDataList.ElementAtOrDefault(spinIndex)?.ItemDataList.Exists(HasReward) == true;

    private bool HasReward(PrizeWheelItemData slice) =>
        slice.IsJackpot() ? WheelConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).HasAnyReward() : slice.HasAnyReward();

    /// <summary>On most days the first spin asks for a clip, too.</summary>
    public bool IsNextSpinFree
    {
        get
        {
            if (NextSpinIndex != 0)
                return false;
            bool isFirstDay = !User.SeenDailyJackpotBefore || DateUtils.GetDaysSince(User.FirstDailyJackpotOpeningMs) == 0;
            if (isFirstDay || Lessons.IsPending(TutorialStepId.PrizeWheelStop))
                return true;
            return WheelConfig.FreeSpinWithoutAds && !AdController.HasRewardedAds;
        }
    }
}
