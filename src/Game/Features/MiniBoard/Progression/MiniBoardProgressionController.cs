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
        var (kind, record) = (item.Entity.ToItemInfo(), ProgressionHandler.MiniBoardProgressionExtraEntity);
        if (kind.SetID != ProgressionHandler.ExtraConfig.MainItemSetID || record.IsLastBoardCompleted)
            return;
        var isFinest = ProgressionHandler.TrySaveHigherFurnitureLevel(kind.Level);
        if (kind.Level >= ProgressionHandler.TargetItemLevel)
            CompleteRoom(item).FireAndForget();
        else if (isFinest)
            FlyPieceToShelf(item, kind.Level).FireAndForget();
        else
            return;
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
