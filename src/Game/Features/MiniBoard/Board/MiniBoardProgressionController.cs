namespace RibbonRoom;

/// <summary>
/// The board of the doll's house. It leads to the next room when the player has made the piece of furniture that is the room's goal.
/// </summary>
public sealed partial class MiniBoardProgressionController : BaseMiniBoardController
{
    public MiniBoardFurnitureShelf FurnitureShelf = null!;

    public Picture WallPicture = null!;

    private InputBlock? _inputBlock;

    private MiniBoardProgressionHandler ProgressionHandler => (MiniBoardProgressionHandler)MiniBoardHandler;

    public override void ShowSavedRoom()
    {
        base.ShowSavedRoom();
        WallPicture.Sprite = ProgressionHandler.Content.GetRoomTheme(ProgressionHandler.RoomIndex).Wall ?? WallPicture.Sprite;
    }

    protected override void OnItemCreated(MiniBoardItemController item)
    {
        var kind = item.Entity.ToItemInfo();
        var isFurniture = kind.SetID == ProgressionHandler.RoomsAndItemsConfig.MainItemSetID;
        if (!isFurniture || ProgressionHandler.SavedProgress.IsLastBoardCompleted)
            return;
        var isHighestLevelSoFar = ProgressionHandler.TrySaveNewMaxFurnitureLevel(kind.Level);
        var completesRoom = kind.Level >= ProgressionHandler.GoalFurnitureLevel;
        if (!completesRoom && !isHighestLevelSoFar)
            return;
        if (completesRoom)
            CompleteRoom(item).FireAndForget();
        else
            FlyFurnitureToShelf(item, kind.Level).FireAndForget();
        ProgressionHandler.ReportMaxFurnitureLevel();
    }

    /// <summary>
    /// True if a cheat may add the item. Furniture above the goal's level is not allowed, because only the goal opens the door.
    /// </summary>
    public bool CanItemBeAddedByCheat(ItemInfo itemInfo) =>
        ProgressionHandler.SavedProgress.IsLastBoardCompleted
        || itemInfo.SetID != ProgressionHandler.RoomsAndItemsConfig.MainItemSetID
        || itemInfo.Level <= ProgressionHandler.GoalFurnitureLevel;

    /// <summary>True for the first item of its kind in a room. Furniture is reported separately.</summary>
    protected override bool ShouldReportNewItem(BoardItemData boardItemData) =>
        boardItemData is not (RewardDisplayBoardItem or ImmovableBoardItem or CollectableBoardItem)
        && boardItemData.SetID != ProgressionHandler.RoomsAndItemsConfig.MainItemSetID
        && ProgressionHandler.SavedProgress.TryMarkItemAsReported(boardItemData.ToItemInfo());
}
