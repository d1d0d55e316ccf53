namespace RibbonRoom;

/// <summary>The charger: it ends the wait of a spawner or a chest.</summary>
public sealed class SpawnerSkipBoosterData : BoosterItemData
{
    public override TutorialIndex ButtonStep => TutorialIndex.Charger;

    /// <summary>Where something waits that it can't hurry, nobody is told that nothing does.</summary>
    public override List<BoardPositionEntity>? GetAvailablePositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = PositionsOf(boardEntity, eventEntity)
            .Exists(position =>
                position is { Cell.IsLocked: false, Item: { } item }
                && !item.IsInactiveItem()
                && boardData.GetExactItemData(item.SetID, item.Level) is { } data
                && IsUsableOn(item, data, boardData)
            )
            ? "_patient"
            : "";
        return base.GetAvailablePositions(boardEntity, eventEntity, boardData, out _);
    }

    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData) =>
        data switch
        {
            BoardItemDefaultSpawner or BoardItemAutoSpawner => item.SpawnerState == SpawnerState.NO_CAPACITY,
            BoardItemChestSpawner => item.ChestState == ChestState.CHARGING,
            _ => false,
        };

    /// <summary>The lesson is given on a spawner that the player taps.</summary>
    public bool IsValidForTutorial(BoardEntity boardEntity, BoardData boardData) =>
        GetAvailablePositions(boardEntity, eventEntity: null, boardData, out _)!
            .Exists(position => boardData.GetExactItemData(position.Item!.ToItemInfo()) is BoardItemDefaultSpawner);

    public override void Apply(BoardController board, ItemController target) => board.ProcessCharger(target);
}
