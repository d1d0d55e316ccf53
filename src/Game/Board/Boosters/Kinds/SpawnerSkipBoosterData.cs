namespace RibbonRoom;

/// <summary>The charger: it ends the wait of a spawner or a chest.</summary>
public sealed class SpawnerSkipBoosterData : BoosterItemData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Charger;

    /// <summary>Where something waits that it can't hurry, nobody is told that nothing does.</summary>
    public override List<BoardPositionEntity>? FindTargetPositions(
        BoardEntity boardEntity,
        EventEntity? eventEntity,
        BoardData boardData,
        out string keySuffix
    )
    {
        keySuffix = GetBoardPositions(boardEntity, eventEntity)
            .Exists(position =>
                position is { Cell.IsLocked: false, Item: { } item }
                && !item.IsInactiveItem()
                && boardData.GetExactItemData(item.SetID, item.Level) is { } data
                && IsUsableOn(item, data, boardData)
            )
            ? "_patient"
            : "";
        return base.FindTargetPositions(boardEntity, eventEntity, boardData, out _);
    }

    protected override bool IsUsableOn(ItemEntity item, BoardItemData data, BoardData boardData) =>
        data switch
        {
            BoardItemTapSpawner or BoardItemAutoSpawner => item.SpawnerState == SpawnerState.NO_CAPACITY,
            BoardItemChestSpawner => item.ChestState == ChestState.CHARGING,
            _ => false,
        };

    /// <summary>The lesson is given on a spawner that the player taps.</summary>
    public bool HasTutorialTarget(BoardEntity boardEntity, BoardData boardData) =>
        FindTargetPositions(boardEntity, eventEntity: null, boardData, out _)!
            .Exists(position => boardData.GetExactItemData(position.Item!.ToItemInfo()) is BoardItemTapSpawner);

    public override void ApplyToItem(BoardController board, ItemController target) => board.SkipChargingWithCharger(target);
}
