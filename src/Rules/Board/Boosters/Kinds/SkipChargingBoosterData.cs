namespace RibbonRoom;

/// <summary>The charger, which lets a spawner or chest be used immediately instead of after a wait.</summary>
public sealed class SkipChargingBoosterData : BoosterData
{
    public override TutorialStepId ButtonTutorialStep => TutorialStepId.Charger;

    /// <summary>If items are charging but the booster can be used on none of them, the popup shows a different text.</summary>
    public override List<BoardPositionEntity>? FindTargetPositions(ISavedBoard board, BoardData boardData, out string reasonKeySuffix)
    {
        var isAnyItemCharging = board.Positions.Exists(position => IsItemCharging(position, boardData));
        reasonKeySuffix = isAnyItemCharging ? "_patient" : "";
        return base.FindTargetPositions(board, boardData, out _);
    }

    private bool IsItemCharging(BoardPositionEntity position, BoardData boardData)
    {
        if (position is not { Cell.IsLocked: false, Item: { } item } || item.IsInJellyOrBubbleOrBox())
            return false;
        var data = boardData.GetItemData(item.SetID, item.Level);
        return data != null && IsUsableOnItem(item, data, boardData);
    }

    protected override bool IsUsableOnItem(ItemEntity item, BoardItemData data, BoardData boardData) =>
        SpawnerRules.FindReadiness(data, item) is SpawnerReadiness.Empty or SpawnerReadiness.Unlocking;

    /// <summary>Returns true if the board contains an empty tap spawner, on which the tutorial can show the booster.</summary>
    public bool HasTutorialTarget(PlayerSave playerSave, BoardData boardData) =>
        FindTargetPositions(playerSave, boardData, out _)!
            .Exists(position => boardData.GetItemData(position.Item!.ToItemInfo()) is TapSpawnerBoardItem);
}
