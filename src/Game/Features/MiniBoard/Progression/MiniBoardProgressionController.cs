namespace VevazAzovaz.RecurringEvents;

/// <summary>A room of the doll's house. It watches for finer furniture, and leads on when the one that is wanted was made.</summary>
public sealed partial class MiniBoardProgressionController : BaseMiniBoardController
{
    public MiniBoardProgressionItemProgressController ItemProgress = null!;

    /// <summary>The wallpaper.</summary>
    public Picture Wall = null!;

    private InputHold? _hold;

    private MiniBoardProgressionHandler House => (MiniBoardProgressionHandler)Handler;

    public override void Build()
    {
        base.Build();
        Wall.Sprite = House.Content.RoomOf(House.BoardIndex).Wall ?? Wall.Sprite;
    }

    protected override void OnItemCreated(MiniBoardItemController item)
    {
        var (kind, record) = (item.Entity.ToItemInfo(), House.MiniBoardProgressionExtraEntity);
        if (kind.SetID != House.ExtraConfig.MainItemSetID)
        {
            if (item.Data is not (BoardItemRewardHolder or BoardItemCollectable) && record.TryAddSideItemProgress(kind))
                EventBus<FirebaseEvent.BoardItemSpawn>.Raise(new(item.Data, true, ""));
            return;
        }
        if (record.IsLastBoardCompleted)
            return;
        var isFinest = House.TryProcessMaxLevelItemSeen(kind.Level);
        if (kind.Level >= House.TargetItemLevel)
            Leave(item).Forget();
        else if (isFinest)
            FlyToShelf(item, kind.Level).Forget();
    }
}
