namespace RibbonRoom;

public sealed partial class ShopOfferManager
{
    /// <summary>
    /// True if the starter pack is on offer. It is not offered while the player cannot pay, because its countdown runs only once and would
    /// run out unused.
    /// </summary>
    public bool IsStarterPackActive()
    {
        bool canBeOffered =
            IAPController.CanTakePayments
            && CurrentGame.Player?.User.Level >= MinPlayerLevelForStarterPack
            && ShopPackagesConfig.NewShopActive;
        if (!canBeOffered)
            return false;
        long remaining = UpdateAndGetStarterPackRemainingMs();
        return remaining > 0;
    }

    /// <summary>
    /// Returns the remaining time of the starter pack in milliseconds, or -1 if it is not offered. Ends the offer permanently if its time
    /// is over.
    /// </summary>
    public long UpdateAndGetStarterPackRemainingMs()
    {
        const long notOffered = -1;
        if (StarterPackConfig is null || GetShopEntity() is not { StarterPackEntity.StarterPackDisabled: false } shop)
            return notOffered;
        bool hasCountdownStarted = shop.StarterPackEntity.StarterPackFinishTime >= 1;
        long remaining = hasCountdownStarted ? shop.GetStarterPackRemainingMs() : StarterPackConfig.StarterPackDurationSecond * 1000L;
        bool canStillBeOffered = remaining >= 0 && shop.CreatedAtLevel <= MaxPlayerLevelForStarterPack;
        if (canStillBeOffered)
            return remaining;
        shop.DisableStarterPack();
        return notOffered;
    }

    public void DisableStarterPackInOldShop()
    {
        if (!ShopPackagesConfig.NewShopActive && CurrentGame.Player?.User.Level > MaxPlayerLevelForStarterPack)
            GetShopEntity()?.DisableStarterPack();
    }
}

public partial class StarterPackEntity : IExpiring
{
    public int StarterPackShownAtLevel;
    public long StarterPackFinishTime;
    public int StarterPackAutoShowCount;
    public long StarterPackLastShowTimeMs;
    public bool StarterPackDisabled;

    public ClockMeasuredAbsence? DoubtfulTime { get; set; }

    long IExpiring.EndsAtMs
    {
        get => StarterPackDisabled ? 0 : StarterPackFinishTime;
        set => StarterPackFinishTime = value;
    }

    public StarterPackEntity() { }

    public StarterPackEntity(int createdAtLevel) => StarterPackDisabled = createdAtLevel > ShopOfferManager.MaxPlayerLevelForStarterPack;

    /// <summary>
    /// True if the starter pack should open automatically now. It opens when it becomes available, then at growing intervals, and once more
    /// shortly before the offer ends.
    /// </summary>
    public bool IsAutoPopupDue()
    {
        var config = GameRoot.GetShopOfferManager()?.StarterPackConfig;
        if (config is null || CurrentGame.PlayerLevel < ShopOfferManager.MinPlayerLevelForStarterPack)
            return false;
        bool isEndingSoon = GetRemainingMs() <= config.GuaranteedTriggerOffsetSecond * 1000L;
        if (isEndingSoon)
            return true;
        var intervals = config.StarterPackIntervalListSecond;
        if (intervals is not { Count: > 0 })
            return false;
        int intervalSeconds = intervals[Math.Min(StarterPackAutoShowCount, intervals.Count - 1)];
        return DateUtils.GetCurrentUnixMilliseconds() >= StarterPackLastShowTimeMs + intervalSeconds * 1000L;
    }

    public long GetRemainingMs() => StarterPackFinishTime - DateUtils.GetCurrentUnixMilliseconds();

    public void MarkAutoPopupAsShown()
    {
        StarterPackLastShowTimeMs = DateUtils.GetCurrentUnixMilliseconds();
        if (StarterPackFinishTime != 0)
            StarterPackAutoShowCount++;
        EventBusRaiser.SavePlayerData();
    }
}
