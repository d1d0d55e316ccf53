/*
 * Lets testers set discovery states for one item, a set or the whole collection. Both cheats
 * change states through the handler, so the saved lists, events and gems follow as in normal play,
 * and then request a save. They are refused if there is no collection.
 */
using State = RibbonRoom.DiscoverableItem.Type;

namespace RibbonRoom;

internal static class ItemCollectionCheats
{
    private static ItemCollectionHandler CollectionHandler =>
        ItemCollectionHandler.Current ?? throw new CheatRefusedException("There is no collection");

    [Cheat("Sets whether an item is discovered; ItemLevel: 0 for the whole set")]
    public static void SetDiscovered(int itemSet, int itemLevel = 0, State state = State.Discovered)
    {
        // The main board is searched first, then the shown one. An unknown set gives an empty
        // list, which SetDiscoveryStates refuses.
        var items = CurrentGame.MainBoardData.FindItems(itemSet) ?? CurrentGame.ShownBoardData.FindItems(itemSet) ?? [];
        SetDiscoveryStates(items.Where(item => itemLevel == 0 || item.Level == itemLevel), state);
    }

    [Cheat("Sets whether all items are discovered")]
    public static void SetAllDiscovered(State state = State.Discovered)
    {
        // Loops over a copy, because setting a state raises events along the way.
        foreach (var element in CollectionHandler.DiscoverableItems.ToList())
            CollectionHandler.SetDiscoveryStateAndGrantGemIfDue(element, state);
        ClearSavedItemsWithOtherDiscoveryStates(state);
        EventRaiser.RequestPlayerDataSave();
    }

    // Clears the saved lists directly, because they may contain items that are no longer in the collection, and whose state cannot be set.
    private static void ClearSavedItemsWithOtherDiscoveryStates(State state)
    {
        // The list that belongs to the chosen state is kept; Unknown has none, so it empties all
        // three.
        var player = CurrentGame.Player!;
        if (state != State.Discovered)
            player.SeenItemList.Clear();
        if (state != State.RewardCollectable)
            player.RewardClaimableItemList.Clear();
        if (state != State.SeenElseWhere)
            player.SeenElseWhereItemList.Clear();
    }

    private static void SetDiscoveryStates(IEnumerable<BoardItemData> items, State state)
    {
        var elements = items.Select(item => CollectionHandler.FindDiscoverableItem(item.ToItemInfo())).ToList();
        // Checked before the first change, so a single item outside the collection refuses the
        // whole call and leaves the other items as they were.
        if (elements.Count == 0 || elements.Contains(null))
            throw new CheatRefusedException("The item is not in the collection");
        elements.ForEach(element => CollectionHandler.SetDiscoveryStateAndGrantGemIfDue(element!, state));
        EventRaiser.RequestPlayerDataSave();
    }
}
