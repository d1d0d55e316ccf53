/*
 * Checks and lists the item names of the board that is shown. Both commands flatten the board's
 * item sets into single items, ask the localizer for each key and name, and log the result as one
 * message. CheckItemNames reports only items without a name, as a warning if there are any.
 */
namespace RibbonRoom;

/// <summary>Logs the names of all items of the current board in the player's language.</summary>
public static class TextCheats
{
    private static BoardData BoardData => CurrentGame.ShownBoardData;

    [Cheat("Logs the items that have no name")]
    public static void CheckItemNames(bool passCoins = false)
    {
        // With passCoins, coins are left out of the logged count too.
        var items = BoardData.GetAllItemSets().SelectMany(set => set.Items).Where(item => !passCoins || !IsCoin(item)).ToList();
        // A name also counts as missing if it is the placeholder: for the key "abc", that is
        // "There is no abc". The wording has to match the localizer's exactly, or such items would
        // pass as named.
        var nameless = items.FindAll(item => GetName(item) == "" || GetName(item) == "There is no " + GetNameKey(item));
        if (nameless.Count == 0)
            LogManager.LogDebugPanelMessage($"Looked at {items.Count} items for {BoardData.Label} and all Items have localization key");
        else
            LogManager.LogDebugPanelWarning(
                $"Looked at {items.Count} items for {BoardData.Label} whose items have empty localization keys \n"
                    + string.Concat(nameless.Select(item => $"{item.SetID}_{item.Level} localizationKey: {GetNameKey(item)}\n"))
            );
    }

    [Cheat("Logs the key and name of every item")]
    public static void ListItemNames()
    {
        var items = BoardData.GetAllItemSets().SelectMany(set => set.Items).ToList();
        LogManager.LogDebugPanelMessage(
            $"Looked at {items.Count} items for {BoardData.Label} Mapping of the board:\n"
                + string.Concat(items.Select(item => $"-{item.SetID}_{item.Level} --> {GetNameKey(item)} --> {GetName(item)}\n"))
        );
    }

    private static string GetNameKey(BoardItemData item) => Localizer.GetItemNameKey(item);

    private static string GetName(BoardItemData item) => Localizer.Instance.GetItemName(item);

    /// <summary>
    /// Collectables of other kinds are still checked.
    /// </summary>
    private static bool IsCoin(BoardItemData item) => item is BoardItemCollectable { collectableType: CounterKind.Coin };
}
