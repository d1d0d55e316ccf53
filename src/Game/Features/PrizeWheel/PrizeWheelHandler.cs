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
    public static int PickSliceIndex(List<PrizeWheelItemData> prizes, float roll)
    {
        float sum = 0;
        int last = Math.Min(prizes.Count, SliceCount) - 1;
        for (int index = 0; index < last; index++)
            if ((sum += prizes[index].Probability) >= roll)
                return index;
        return last;
    }

    /// <summary>Only what can be had is offered: spins for an ad are passed over without one, the golden spin without a store.</summary>
    public NextSpin? GetNextSpin()
    {
        if (CurrentGame.Player == null)
            return null;
        int cap = GoldenSpinIndex;
        if (User.PaidSpins is [var paid, ..])
            return FindWheelIndex(paid) is { } wheel ? new(wheel, SpinPaymentKind.Nothing, paid.IsGolden || paid.Level >= cap) : null;
        // Whoever has met the wheel keeps it, whatever level it asks of newcomers.
        if ((User.Level < WheelConfig.Level && !User.SeenDailyJackpotBefore) || User.AllDailyJackpotCompleted)
            return null;
        bool hasAds = AdController.HasRewardedAds;
        if (IsNextSpinFree)
            return Offer(0, SpinPaymentKind.Nothing);
        if (NextSpinIndex < cap && hasAds)
            return Offer(NextSpinIndex, SpinPaymentKind.Ad);
        if (NextSpinIndex > cap || IAPController.Instance is not { } store)
            return null;
        bool isOnSale = IAPController.CanTakePayments && store.IAPPackagesConfig.GetPrizeWheelPackage() != null;
        return isOnSale ? Offer(cap, SpinPaymentKind.Purchase) : null;

        NextSpin? Offer(int level, SpinPaymentKind price) => HasWheelRewards(level) ? new(level, price, level >= cap) : null;
    }

    public override void Initialize()
    {
        IsInitialized = NeedsInitializedBoard = true;
    }

    public void MarkWheelAsSeen()
    {
        if (User.SeenDailyJackpotBefore)
            return;
        (User.SeenDailyJackpotBefore, User.FirstDailyJackpotOpeningMs) = (true, DateUtils.GetCurrentMilliseconds());
        EventBusRaiser.SaveBoard();
    }

    /// <summary>The balance may have taken the wheel away that was paid for, or put others before the golden one: the nearest is turned.</summary>
    private int? FindWheelIndex(PaidSpin spin)
    {
        int level = spin.IsGolden ? GoldenSpinIndex : spin.Level;
        return Enumerable
            .Range(0, WheelConfig.SpinDataList.Count)
            .Where(HasWheelRewards)
            .Select(wheel => (int?)wheel)
            .MinBy(wheel => Math.Abs(wheel!.Value - level));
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
    public bool IsNextSpinFree =>
        NextSpinIndex == 0
        && (
            !User.SeenDailyJackpotBefore
            || DateUtils.GetDaysSince(User.FirstDailyJackpotOpeningMs) == 0
            || Lessons.IsPending(TutorialStepId.PrizeWheelStop)
            || (WheelConfig.FreeSpinWithoutAds && !AdController.HasRewardedAds)
        );
}
