namespace RibbonRoom;

/// <summary>What the wand and the scissors do to an item of a saved board.</summary>
public sealed class BoosterEffects(BoardData board)
{
    private static int PieceCount => CurrentGame.Balance.BoostersConfig.GetScissorsPieceCount();

    public static bool CanSplit(ItemEntity item, int freePositionCount) => item.Level > 1 && freePositionCount >= PieceCount - 1;

    /// <summary>Replaces an item with the next level of its set.</summary>
    /// <returns>False if the item has the highest level.</returns>
    public bool TryRaiseLevel(BoardPositionEntity position)
    {
        if (FindItemOfOtherLevel(position.Item!, levelChange: 1) is not { } nextLevelData)
            return false;
        BoardPositionEntity.SetItems((position, CreateItem(nextLevelData, "booster_2")));
        return true;
    }

    /// <summary>Replaces an item with several items of the level below.</summary>
    /// <param name="freePositions">The free positions of the board. The first ones are used.</param>
    /// <returns>The positions of all pieces. Null if the item cannot be split, or if there is too little room.</returns>
    public List<BoardPositionEntity>? Split(BoardPositionEntity position, List<BoardPositionEntity> freePositions)
    {
        var item = position.Item!;
        if (!CanSplit(item, freePositions.Count) || FindItemOfOtherLevel(item, levelChange: -1) is not { } pieceData)
            return null;
        List<BoardPositionEntity> piecePositions = [position, .. freePositions.Take(PieceCount - 1)];
        BoardPositionEntity.SetItems([.. piecePositions.Select(piece => (piece, CreateItem(pieceData, "booster_1")))]);
        return piecePositions;
    }

    private BoardItemData? FindItemOfOtherLevel(ItemEntity item, int levelChange) =>
        board.GetItemData(item.SetID, item.Level + levelChange);

    private ItemEntity? CreateItem(BoardItemData data, string reason) =>
        ItemStartState.Initialize(ItemEntityFactory.Create(data.ToItemInfo().ToSavedItem(), reason), board);
}
