/*
 * Checks and lists the localized names of the items on the board that is shown, for the log of the
 * debug panel. Both cheats flatten the board's item sets into one list and ask Localizer for each
 * item's key and name through the small helpers below. Nothing on the board is changed.
 */
namespace RibbonRoom;

public static class ItemNameCheats
{
    private static BoardData BoardData => CurrentGame.ShownBoardData;

    [Cheat("Logs the items that have no name")]
    public static void CheckItemNames(bool passCoins = false)
    {
        // ToList makes a separate list, so removing coins below leaves the board's own sets alone.
        var items = BoardData.GetAllItemSets().SelectMany(set => set.Items).ToList();
        // Coins go before the check, so the logged item count leaves them out too.
        if (passCoins)
            items.RemoveAll(IsCoinItem);
        // A missing name shows in two ways: as an empty text, or as "There is no " followed by the
        // key. Both have to be tested; if the wording in Localizer changes, this comparison must
        // change with it.
        var nameless = items.FindAll(item =>
            GetLocalizedItemName(item) == "" || GetLocalizedItemName(item) == "There is no " + GetItemNameKey(item)
        );
        if (nameless.Count == 0)
            LogManager.LogDebugPanelMessage($"Looked at {items.Count} items for {BoardData.Label} and all Items have localization key");
        else
            LogManager.LogDebugPanelWarning(
                $"Looked at {items.Count} items for {BoardData.Label} whose items have empty localization keys \n"
                    + string.Concat(nameless.Select(item => $"{item.SetID}_{item.Level} localizationKey: {GetItemNameKey(item)}\n"))
            );
    }

    [Cheat("Logs the key and name of every item")]
    public static void ListItemNames()
    {
        var items = BoardData.GetAllItemSets().SelectMany(set => set.Items).ToList();
        LogManager.LogDebugPanelMessage(
            $"Looked at {items.Count} items for {BoardData.Label} Mapping of the board:\n"
                + string.Concat(
                    items.Select(item => $"-{item.SetID}_{item.Level} --> {GetItemNameKey(item)} --> {GetLocalizedItemName(item)}\n")
                )
        );
    }

    private static string GetItemNameKey(BoardItemData item) => Localizer.GetItemNameTextKey(item);

    private static string GetLocalizedItemName(BoardItemData item) => Localizer.Instance.GetItemName(item);

    private static bool IsCoinItem(BoardItemData item) => item is CollectableBoardItem { collectableType: CounterKind.Coin };
}
