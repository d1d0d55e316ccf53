namespace RibbonRoom;

public static class ShopHelper
{
    /// <summary>Returns where the shop was opened, for reports.</summary>
    public static string GetShopOpenLocationForReports(bool isShopIconClick)
    {
        if (CurrentGame.ShownBoard is { IsEventBoard: true } board)
            return $"{board.BoardData.EventData?.EventTag}_{(isShopIconClick ? "shop_icon" : "gem_hud")}";
        return CurrentGame.IsHomeScreenSelected ? "gem_hud_meta"
            : isShopIconClick ? "shop_icon"
            : "gem_hud_board";
    }

    public static void ShowWarningAtNode(Node node, string localizationKey) =>
        GameRoot.Instance.CrossSceneViewPool.WarningTextFactory.Show(node.WorldPosition, Localizer.GetText(localizationKey));

    public static void ShowItemInfo(ItemInfo item) => ItemTreePopup.Open(item, isFromShop: true);
}
