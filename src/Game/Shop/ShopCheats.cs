namespace RibbonRoom;

/// <summary>Cheats that restock the shelves.</summary>
internal static class ShopCheats
{
    private static HotSalesHandler ActiveHotSales => HotSalesHandler.Current ?? throw new CheatRefusedException("No hot sales run");

    /// <summary>Refuses a cheat that needs a payment store if no store is open.</summary>
    public static void RequirePaymentStore()
    {
        if (!IAPController.CanTakePayments)
            throw new CheatRefusedException($"The store is closed: start with the setting {LocalPaymentStore.SettingName} = demo");
    }

    [Cheat("The hot sales may be refreshed for gems and ads again")]
    public static void ResetRefreshes() => ActiveHotSales.ResetPaidRefreshCounts();

    [Cheat("Puts new items on the shelf of the hot sales")]
    public static void RefreshHotSales() => ActiveHotSales.StartNewPeriod();

    [Cheat("Forgets what is on sale", NeedsRestart = true)]
    public static void ForgetHotSales()
    {
        CurrentGame.Player!.FeatureEntity.HotSalesEntity = null;
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Lays what the hot sales offer among the won items")]
    public static void SpawnHotSalesItems()
    {
        foreach (var slot in ActiveHotSales.Slots)
            CurrentGame.Player!.User.AddWonItem(slot.ItemInfo.SetID, slot.ItemInfo.Level, PlayerCheats.CheatReason);
        EventBusRaiser.RaiseUpdateRewardsArea();
        EventBusRaiser.SaveBoard();
    }

    [Cheat("Puts the day's supplies on their shelf again", NeedsRestart = true)]
    public static void ForgetDailySupplies()
    {
        if (DailySuppliesHandler.Current == null)
            throw new CheatRefusedException("There are no daily supplies");
        CurrentGame.Player!.GetShopEntity().DailySuppliesEntity = new();
        EventBusRaiser.SaveBoard();
    }
}
