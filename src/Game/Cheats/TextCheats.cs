namespace RibbonRoom;

/// <summary>What the items of the board that is shown are called in the player's language.</summary>
public static class TextCheats
{
    private static BoardData Board => CurrentGame.ShownBoardData;

    [Cheat("Logs the items that have no name")]
    public static void CheckItemNames(bool passCoins = false)
    {
        var items = Board.GetAllSets().SelectMany(set => set.Items).Where(item => !passCoins || !IsCoin(item)).ToList();
        var nameless = items.FindAll(item => NameOf(item) is var name && (name == "" || name == "There is no " + KeyOf(item)));
        if (nameless.Count == 0)
            LogManager.LogPanel($"Looked at {items.Count} items for {Board.Label} and all Items have localization key");
        else
            LogManager.LogPanelWarning(
                $"Looked at {items.Count} items for {Board.Label} whose items have empty localization keys \n"
                    + string.Concat(nameless.Select(item => $"{item.SetID}_{item.Level} localizationKey: {KeyOf(item)}\n"))
            );
    }

    [Cheat("Logs the key and name of every item")]
    public static void ListItemNames()
    {
        var items = Board.GetAllSets().SelectMany(set => set.Items).ToList();
        LogManager.LogPanel(
            $"Looked at {items.Count} items for {Board.Label} Mapping of the board:\n"
                + string.Concat(items.Select(item => $"-{item.SetID}_{item.Level} --> {KeyOf(item)} --> {NameOf(item)}\n"))
        );
    }

    private static string KeyOf(BoardItemData item) => Localizer.GetBoardItemLocalizationKey(item);

    private static string NameOf(BoardItemData item) => Localizer.Instance.GetLocalizedBoardItemSting(item);

    private static bool IsCoin(BoardItemData item) => item is BoardItemCollectable { collectableType: CounterKind.Coin };
}
