namespace RibbonRoom;

/// <summary>A room of the doll's house. It watches for finer furniture, and leads on when the one that is wanted was made.</summary>
public sealed partial class MiniBoardProgressionController : BaseMiniBoardController
{
    public MiniBoardFurnitureShelf FurnitureShelf = null!;

    /// <summary>The wallpaper.</summary>
    public Picture WallPicture = null!;

    private InputBlock? _inputBlock;

    private MiniBoardProgressionHandler ProgressionHandler => (MiniBoardProgressionHandler)Handler;

    public override void BuildRoom()
    {
        base.BuildRoom();
        WallPicture.Sprite = ProgressionHandler.Content.GetRoomTheme(ProgressionHandler.BoardIndex).Wall ?? WallPicture.Sprite;
    }

    protected override void OnItemCreated(MiniBoardItemController item)
    {
        var kind = item.Entity.ToItemInfo();
        var isFurniture = kind.SetID == ProgressionHandler.ExtraConfig.MainItemSetID;
        if (!isFurniture || ProgressionHandler.MiniBoardProgressionExtraEntity.IsLastBoardCompleted)
            return;
        var isFinestSoFar = ProgressionHandler.TrySaveHigherFurnitureLevel(kind.Level);
        var completesRoom = kind.Level >= ProgressionHandler.TargetItemLevel;
        if (!completesRoom && !isFinestSoFar)
            return;
        if (completesRoom)
            CompleteRoom(item).FireAndForget();
        else
            FlyPieceToShelf(item, kind.Level).FireAndForget();
        ProgressionHandler.ReportMaxFurnitureLevel();
    }

    /// <summary>Testers may not lay furniture into a room that is finer than what opens its door.</summary>
    public bool CanSpawnItemByCheat(ItemInfo kind) =>
        ProgressionHandler.MiniBoardProgressionExtraEntity.IsLastBoardCompleted
        || kind.SetID != ProgressionHandler.ExtraConfig.MainItemSetID
        || kind.Level <= ProgressionHandler.TargetItemLevel;

    /// <summary>Once for each kind in a room. Furniture is told of by how fine it is.</summary>
    protected override bool ShouldReportNewItem(BoardItemData boardItemData) =>
        boardItemData is not (BoardItemRewardHolder or BoardItemFixture or BoardItemCollectable)
        && boardItemData.SetID != ProgressionHandler.ExtraConfig.MainItemSetID
        && ProgressionHandler.MiniBoardProgressionExtraEntity.TryAddSeenItem(boardItemData.ToItemInfo());
}
