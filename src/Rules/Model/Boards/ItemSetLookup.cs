using System.Diagnostics.CodeAnalysis;
using SetDictionary = Groundwork.InsertionOrderDictionary<int, RibbonRoom.BoardItemSetData>;

namespace RibbonRoom;

/// <summary>
/// Finds item sets by their IDs, first those of the board, then those of the active features. The board's config selects one of its two
/// dictionaries.
/// </summary>
public class ItemSetLookup(BoardData board)
{
    public List<SetDictionary> FeatureItemSetsById =>
        CurrentGame.RunningFeatures?.GetHandlers<IFeatureWithItemSets>().ConvertAll(handler => handler.GetItemSetsById()) ?? [];

    public List<BoardItemSetData> ItemSets
    {
        get
        {
            var boardSets = GetBoardItemSetsById();
            // Leaves out features whose items never lie on the board. TryGetItemSet finds their sets too.
            var handlersWithBoardItems = CurrentGame
                .RunningFeatures?.GetHandlers<IFeatureWithItemSets>()
                .FindAll(handler => handler.AddsItemsToTaskRewards())
                ?? [];
            return
            [
                .. boardSets?.Values.AsEnumerable() ?? [],
                .. handlersWithBoardItems.SelectMany(handler => handler.GetItemSetsById().Values),
            ];
        }
    }

    private SetDictionary? GetBoardItemSetsById() =>
        board.ItemSetsConfig.UseVariantItemDictionary ? board.BoardItemDictionaryVariant : board.BoardItemDictionary;

    public bool TryGetItemSet(int itemSetId, [NotNullWhen(true)] out BoardItemSetData? setData)
    {
        var boardSets = GetBoardItemSetsById();
        return TryGetItemSetFromDictionary(boardSets, itemSetId, out setData) || TryGetFeatureItemSet(itemSetId, out setData);
    }

    public bool TryGetFeatureItemSet(int itemSetId, [NotNullWhen(true)] out BoardItemSetData? setData)
    {
        foreach (var dictionary in FeatureItemSetsById)
            if (TryGetItemSetFromDictionary(dictionary, itemSetId, out setData))
                return true;
        setData = CurrentGame.RunningFeatures?.FindItemSetOfFeatureWithoutConfig(itemSetId);
        return setData != null;
    }

    private static bool TryGetItemSetFromDictionary(SetDictionary? dictionary, int itemSetId, [NotNullWhen(true)] out BoardItemSetData? set)
    {
        set = null;
        return dictionary != null && dictionary.TryGetValue(itemSetId, out set);
    }
}
