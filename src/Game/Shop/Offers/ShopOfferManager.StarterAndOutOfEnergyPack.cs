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
            && CurrentGame.Player?.User.Level >= StarterPackConfig.MinPlayerLevel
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
        bool canStillBeOffered = remaining >= 0 && shop.CreatedAtLevel <= StarterPackConfig.MaxPlayerLevel;
        if (canStillBeOffered)
            return remaining;
        shop.DisableStarterPack();
        return notOffered;
    }

    public void DisableStarterPackIfNewShopIsOff()
    {
        if (!ShopPackagesConfig.NewShopActive && CurrentGame.Player?.User.Level > StarterPackConfig.MaxPlayerLevel)
            GetShopEntity()?.DisableStarterPack();
    }

    public bool CanOfferOutOfEnergyPack() =>
        !IsStarterPackActive()
        && CurrentGame.Player?.User.Level >= ShopPackagesConfig.OutOfEnergyPackLevel
        && CountOutOfEnergyPacksLeftToday() > 0
        && ShopPackagesConfig.NewShopActive;

    public static int CountOutOfEnergyPacksLeftToday() =>
        ShopPackagesConfig.OutOfEnergyPackDailyCap - (GetShopEntity()?.OutOfEnergyPackEntity.DailyPacksPurchased ?? 0);
}
