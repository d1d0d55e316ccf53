namespace RibbonRoom;

/// <summary>What a spin of the wheel costs.</summary>
public enum SpinPrice
{
    Nothing,
    Ad,
    Purchase,
}

/// <summary>The spin that the player can have next.</summary>
public readonly record struct SpinOffer(int Level, SpinPrice Price, bool IsGolden);

/// <summary>The rules of the prize wheel: which spin is on offer, and what it draws.</summary>
public sealed partial class PrizeWheelHandler : FeatureHandlerBase
{
    public const int Slots = 8;

    public PrizeWheelHandler(BalanceJackpotConfigModel config)
    {
        ID = FeatureIDs.PrizeWheel;
        BalanceJackpotConfig = config;
    }

    /// <summary>Exists once the player's record does.</summary>
    public static PrizeWheelHandler? Current => CurrentGame.Features?.GetHandler<PrizeWheelHandler>();

    public override bool IsActive => GetOffer() != null;

    /// <summary>Shared by every game of this process: a test gives the wheel another instead of changing it.</summary>
    public BalanceJackpotConfigModel BalanceJackpotConfig { get; internal set; }

    public int SpinLevel => User.DailyJackpotSpinLevel;

    /// <summary>The spin that follows those for a clip.</summary>
    private static int GoldenLevel => CurrentGame.Balance.BalanceRewardedAdConfig.JackpotSpinAdCap;

    private static UserEntity User => CurrentGame.Player!.User;

    /// <summary>The first prize whose running share reaches the roll. Shares that fall short of 1 leave the rest to the last.</summary>
    public static int Draw(List<PrizeWheelItemData> prizes, float roll)
    {
        float sum = 0;
        int last = Math.Min(prizes.Count, Slots) - 1;
        for (int index = 0; index < last; index++)
            if ((sum += prizes[index].Probability) >= roll)
                return index;
        return last;
    }

    /// <summary>Only what can be had is offered: spins for an ad are passed over without one, the golden spin without a store.</summary>
    public SpinOffer? GetOffer()
    {
        if (CurrentGame.Player == null)
            return null;
        int cap = GoldenLevel;
        if (User.PaidSpins is [var paid, ..])
            return WheelOf(paid) is { } wheel ? new(wheel, SpinPrice.Nothing, paid.IsGolden || paid.Level >= cap) : null;
        // Whoever has met the wheel keeps it, whatever level it asks of newcomers.
        if ((User.Level < BalanceJackpotConfig.Level && !User.SeenDailyJackpotBefore) || User.AllDailyJackpotCompleted)
            return null;
        bool hasAds = AdController.HasRewardedAds;
        if (HasFreeSpin)
            return Offer(0, SpinPrice.Nothing);
        if (SpinLevel < cap && hasAds)
            return Offer(SpinLevel, SpinPrice.Ad);
        if (SpinLevel > cap || IAPController.Instance is not { } store)
            return null;
        bool isOnSale = IAPController.TakesPayments && store.IAPPackagesConfig.GetPrizeWheelPackage() != null;
        return isOnSale ? Offer(cap, SpinPrice.Purchase) : null;

        SpinOffer? Offer(int level, SpinPrice price) => HasPrizes(level) ? new(level, price, level >= cap) : null;
    }

    public override void Initialize()
    {
        IsInitialized = SetReadyForInitialize = true;
    }

    public void MarkSeen()
    {
        if (User.SeenDailyJackpotBefore)
            return;
        (User.SeenDailyJackpotBefore, User.FirstDailyJackpotOpeningMs) = (true, DateUtils.CurrentMillisecond());
        EventBusRaiser.SaveBoard();
    }

    /// <summary>The balance may have taken the wheel away that was paid for, or put others before the golden one: the nearest is turned.</summary>
    private int? WheelOf(PaidSpin spin)
    {
        int level = spin.IsGolden ? GoldenLevel : spin.Level;
        return Enumerable
            .Range(0, BalanceJackpotConfig.SpinDataList.Count)
            .Where(HasPrizes)
            .Select(wheel => (int?)wheel)
            .MinBy(wheel => Math.Abs(wheel!.Value - level));
    }

    /// <summary>A slice that holds nothing gives way, and the others stand on the wheel again.</summary>
    public List<PrizeWheelItemData> GetSlices(int level)
    {
        var slices = BalanceJackpotConfig.SpinDataList[level].ItemDataList.FindAll(HoldsAnything);
        return [.. Enumerable.Range(0, Slots).Select(slot => slices[slot % slices.Count])];
    }

    private bool HasPrizes(int level) =>
        BalanceJackpotConfig.SpinDataList.ElementAtOrDefault(level)?.ItemDataList.Exists(HoldsAnything) == true;

    private bool HoldsAnything(PrizeWheelItemData slice) =>
        slice.IsJackpot()
            ? BalanceJackpotConfig.JackpotHitLevels.Find(hit => hit.Level == slice.JackpotLevel).HoldsAnything()
            : slice.HoldsAnything();

    /// <summary>On most days the first spin asks for a clip, too.</summary>
    public bool HasFreeSpin =>
        SpinLevel == 0
        && (
            !User.SeenDailyJackpotBefore
            || DateUtils.ReturnDaysSince(User.FirstDailyJackpotOpeningMs) == 0
            || Lessons.IsPending(TutorialIndex.PrizeWheelStop)
            || (BalanceJackpotConfig.FreeSpinWithoutAds && !AdController.HasRewardedAds)
        );
}
