namespace VevazAzovaz.Board;

/// <summary>The charger: it ends the wait of a spawner or a chest.</summary>
public sealed class SpawnerSkipBoosterData : BoosterItemData
{
    public List<int> BlockedIds = [];

    public override TutorialIndex ButtonStep => TutorialIndex.Charger;

    public override List<BoardPositionEntity> GetAvailablePositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = "";
        return Matching(PositionsOf(boardEntity, eventEntity), boardData, (item, data) => !BlockedIds.Contains(item.SetID)
            && data switch
            {
                BoardItemDefaultSpawner or BoardItemAutoSpawner => item.SpawnerState == SpawnerState.NO_CAPACITY,
                BoardItemChestSpawner => item.ChestState == ChestState.CHARGING,
                _ => false,
            });
    }

    /// <summary>The lesson is given on a spawner: it speaks of one that sleeps.</summary>
    public bool IsValidForTutorial(BoardEntity boardEntity, BoardData boardData) =>
        GetAvailablePositions(boardEntity, null, boardData, out _)
            .Exists(position =>
                boardData.GetBoardItemDataFallback(position.Item!.ToItemInfo()) is BoardItemDefaultSpawner or BoardItemAutoSpawner
            );

    public override void Apply(BoardController board, ItemController target) => board.ProcessCharger(target);
}
