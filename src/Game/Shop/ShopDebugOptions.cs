public sealed partial class DebugOptions
{
    /// <summary>
    /// Attribute arguments must be compile-time constants, so this has to stay a const; the options
    /// that use it share one group string.
    /// </summary>
    private const string HotSalesGroup = "54 - Hot Sales";

    [Option("26-RemoveShopEntity")]
    public void RemoveShopEntity() => RunCheatAndRestartApp(PlayerCheats.RemoveShopEntity);

    [Option(HotSalesGroup)]
    public void ResetCaps() => ShopCheats.ResetRefreshes();

    [Option(HotSalesGroup)]
    public void Refresh() => ShopCheats.RefreshHotSales();

    /// <summary>
    /// Passes the cheat to RunCheatAndRestartApp, whereas ResetCaps and Refresh call ShopCheats
    /// directly.
    /// </summary>
    [Option(HotSalesGroup)]
    public void RemoveEntity() => RunCheatAndRestartApp(ShopCheats.ForgetHotSales);

    [Option(HotSalesGroup)]
    public void OpenHotSalesTestPopup() => DebugPanelController.OpenFeatureStatePopup(FeatureIDs.HotSales);

    [Option(HotSalesGroup)]
    public void SpawnHotSalesItems() => ShopCheats.SpawnHotSalesItems();

    [Option("55 - Daily Supplies")]
    public void DailySuppliesReset() => RunCheatAndRestartApp(ShopCheats.ForgetDailySupplies);
}
