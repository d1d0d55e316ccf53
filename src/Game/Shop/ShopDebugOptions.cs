// Debug options of the shop's shelves.
public sealed partial class DebugOptions
{
    private const string HotSales = "54 - Hot Sales";

    [Option("26-RemoveShopEntity")]
    public void RemoveShopEntity() => RunCheatAndRestartApp(PlayerCheats.RemoveShopEntity);

    [Option(HotSales)]
    public void ResetCaps() => ShopCheats.ResetRefreshes();

    [Option(HotSales)]
    public void Refresh() => ShopCheats.RefreshHotSales();

    [Option(HotSales)]
    public void RemoveEntity() => RunCheatAndRestartApp(ShopCheats.ForgetHotSales);

    [Option(HotSales)]
    public void OpenHotSalesTestPopup() => DebugController.OpenTesterPopup(FeatureIDs.HotSales);

    [Option(HotSales)]
    public void SpawnHotSalesItems() => ShopCheats.SpawnHotSalesItems();

    [Option("55 - Daily Supplies")]
    public void DailySuppliesReset() => RunCheatAndRestartApp(ShopCheats.ForgetDailySupplies);
}
