/*
 * Lets the player skip the wait of a spawner that has run out of capacity or of a chest that is
 * charging. IsUsableOn holds that rule, and the scan that picks the message suffix applies it too.
 */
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
        // The suffix comes from this scan and does not depend on whether the base method returns
        // targets; the base method's own suffix is discarded.
        var isAnyItemCharging = GetBoardPositions(boardEntity, eventEntity).Exists(position => IsItemCharging(position, boardData));
        keySuffix = isAnyItemCharging ? "_patient" : "";
        return base.FindTargetPositions(boardEntity, eventEntity, boardData, out _);
    }

    private bool IsItemCharging(BoardPositionEntity position, BoardData boardData)
    {
        // Locked cells, empty cells and inactive items do not count as charging, and neither does
        // an item without exact data.
        if (position is not { Cell.IsLocked: false, Item: { } item } || item.IsInactiveItem())
            return false;
        var data = boardData.GetExactItemData(item.SetID, item.Level);
        return data != null && IsUsableOn(item, data, boardData);
    }

    /// <summary>
    /// A spawner that still has capacity is not usable, nor is a chest in a state other than
    /// CHARGING.
    /// </summary>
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
