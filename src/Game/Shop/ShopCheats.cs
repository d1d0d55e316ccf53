/*
 * Offers cheats that reset or refill the shop's limited offers. Some act on the running hot sales
 * handler, while others replace saved records and need a restart before the game works with them.
 * A cheat that can't apply throws a CheatRefusedException with the reason.
 */
namespace RibbonRoom;

internal static class ShopCheats
{
    /// <summary>
    /// Refuses the cheat when no sale is running, so the cheats that use it need no null check.
    /// </summary>
    private static HotSalesHandler ActiveHotSalesHandler =>
        HotSalesHandler.Current ?? throw new CheatRefusedException("There are no hot sales now");

    /// <summary>Throws if no payment store is open, for cheats that need one.</summary>
    public static void ThrowIfPaymentsAreDisabled()
    {
        if (!IAPController.CanTakePayments)
            throw new CheatRefusedException(
                $"The store is closed: start with the setting {LocalPaymentStore.PaymentStoreSettingName} = demo"
            );
    }

    [Cheat("Allows the player to refresh the hot sales for gems and ads again")]
    public static void ResetRefreshes() => ActiveHotSalesHandler.ResetPaidStockRefreshCounts();

    [Cheat("Replaces the items of the hot sales")]
    public static void RefreshHotSales() => ActiveHotSalesHandler.StartNewSalePeriod();

    [Cheat("Resets the hot sales", NeedsRestart = true)]
    public static void ForgetHotSales()
    {
        // Only the save is changed here; the running handler isn't touched, which is why the cheat
        // needs a restart.
        CurrentGame.Player!.FeatureEntity.HotSalesEntity = null;
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Adds the items of the hot sales to the items above the board")]
    public static void SpawnHotSalesItems()
    {
        // Adds each slot's item without buying it, so neither gems nor stock are used up.
        foreach (var slot in ActiveHotSalesHandler.Slots)
            CurrentGame.Player!.User.AddWonItem(slot.ItemInfo.SetID, slot.ItemInfo.Level, PlayerCheats.CheatReasonForAnalytics);
        EventRaiser.RequestRewardsAreaUpdate();
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Refills the daily supplies", NeedsRestart = true)]
    public static void ForgetDailySupplies()
    {
        if (DailySuppliesHandler.Current == null)
            throw new CheatRefusedException("There are no daily supplies");
        // The new record contains no stock periods, so no used-up counts are left in it.
        CurrentGame.Player!.GetShopEntity().DailySuppliesEntity = new();
        EventRaiser.RequestPlayerDataSave();
    }
}
