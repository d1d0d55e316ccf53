namespace RibbonRoom;

/// <summary>A room of the doll's house. It watches for finer furniture, and leads on when the one that is wanted was made.</summary>
public sealed partial class MiniBoardProgressionController : BaseMiniBoardController
{
    public MiniBoardProgressionItemProgressController ItemProgress = null!;

    /// <summary>The wallpaper.</summary>
    public Picture Wall = null!;

    private InputBlock? _hold;

    private MiniBoardProgressionHandler House => (MiniBoardProgressionHandler)Handler;

    public override void Build()
    {
        base.Build();
        Wall.Sprite = House.Content.RoomOf(House.BoardIndex).Wall ?? Wall.Sprite;
    }

    protected override void OnItemCreated(MiniBoardItemController item)
    {
        var (kind, record) = (item.Entity.ToItemInfo(), House.MiniBoardProgressionExtraEntity);
        if (kind.SetID != House.ExtraConfig.MainItemSetID || record.IsLastBoardCompleted)
            return;
        var isFinest = House.TryProcessMaxLevelItemSeen(kind.Level);
        if (kind.Level >= House.TargetItemLevel)
            ProcessBoardLevelUp(item).Forget();
        else if (isFinest)
            FlyToShelf(item, kind.Level).Forget();
        else
            return;
        House.OnMaxLevelItemChanged();
    }

    /// <summary>Testers may not lay furniture into a room that is finer than what opens its door.</summary>
    public bool CanSpawnItemByCheat(ItemInfo kind) =>
        House.MiniBoardProgressionExtraEntity.IsLastBoardCompleted
        || kind.SetID != House.ExtraConfig.MainItemSetID
        || kind.Level <= House.TargetItemLevel;

    /// <summary>Once for each kind in a room. Furniture is told of by how fine it is.</summary>
    protected override bool ReportsBoardItemSpawn(BoardItemData boardItemData) =>
        boardItemData is not (BoardItemRewardHolder or BoardItemStaticInteractable or BoardItemCollectable)
        && boardItemData.SetID != House.ExtraConfig.MainItemSetID
        && House.MiniBoardProgressionExtraEntity.TryAddSideItemProgress(boardItemData.ToItemInfo());
}
