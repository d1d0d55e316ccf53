namespace RibbonRoom;

public static class ShopHelper
{
    /// <summary>
    /// Returns where the shop was opened, for reports. On a board, this is always the shop icon, unless the shop was reopened.
    /// </summary>
    public static string GetShopOpenLocationForAnalytics(bool isReopened)
    {
        if (CurrentGame.ShownBoardData.EventData is { EventTag: var eventTag })
            return $"{eventTag}_{(isReopened ? "gem_hud" : "shop_icon")}";
        return CurrentGame.IsHomeScreenSelected ? "gem_hud_meta"
            : isReopened ? "gem_hud_board"
            : "shop_icon";
    }

    public static void ShowWarningAtNode(Node node, string localizationKey) =>
        CurrentGame.WarningTexts.Show(node.WorldPosition, Localizer.GetText(localizationKey));

    public static void ShowItemInfo(ItemInfo item) => ItemTreePopup.Open(item, isFromShop: true);
}
