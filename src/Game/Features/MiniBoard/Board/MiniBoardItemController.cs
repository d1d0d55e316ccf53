namespace RibbonRoom;

/// <summary>What is known about an item only while it lies on a small board.</summary>
public sealed class MiniBoardItemRuntimeData : ItemRuntimeDataBase
{
    public MiniBoardItemEntity ItemEntity = new();
}

/// <summary>An item on an event's small board. Under the fingers it is like any other; a second tap collects, opens or empties it.</summary>
public sealed class MiniBoardItemController : ItemControllerBase
{
    private MiniBoardItemRuntimeData _data = new();
    private BaseMiniBoardController _board = null!;

    public override MiniBoardItemRuntimeData ItemRuntimeData => _data;
    public override MiniBoardItemEntity Entity => _data.ItemEntity;
    public override BaseMiniBoardController Board => _board;

    public override MiniBoardCellController GetCell() => Board.GetPosition(Entity.BoardIndex)!.Cell;

    public void Initialize(BaseMiniBoardController board, BoardItemData data, MiniBoardItemEntity entity)
    {
        _board = board;
        _data = new()
        {
            ItemEntity = entity,
            BoardItemData = data,
            Name = data.Name,
            PreviousIndexForSellable = entity.BoardIndex,
        };
        ItemParticleController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetLanded(false);
        ShowIcon();
        ResetMovable();
        CheckItemLock();
        SetCellSortingData();
        if (entity.IsBoxed)
            GetBox();
        SetMaxLevelBadge();
        if (entity.GameMainReward is { } present && !entity.IsBoxed)
            Attach<MiniBoardItemControllerRewardIcon>(IconTransform).Show(present);
        IsBound = true;
        ArrangeSpawnerParticle();
        ItemParticleController.TryCreateLastLevelShiningParticle();
    }

    /// <summary>Gives the object back to the pool. The board has taken the item off its place.</summary>
    public void DestroyItem()
    {
        if (!IsBound)
            return;
        KillTweens();
        if (_data.DragLock)
            EndDrag();
        IsBound = false;
        Strip();
        _data = new();
        Board.ObjectPool.Restore(Node);
    }

    public void Unbox()
    {
        Entity.IsBoxed = false;
        ResetMovable();
        ItemIcon.SetShown(true);
        CheckItemLock();
        SetMaxLevelBadge();
        DestroyItemBox();
        SoundRaiser.Raise(SoundController.Sounds.GrassOpen);
        Effects.Play("BoxBurst", Node.WorldPosition, Board.EffectParent);
    }

    public void ArrangeSpawnerParticle() =>
        ItemParticleController.ArrangeSpawnerParticle(Data is BoardItemPerishableSpawner && !Entity.IsInactiveItem());

    public override void Tapped(bool isMovable)
    {
        if (!IsOnBoard)
            return;
        var data = _data;
        if (isMovable)
        {
            CommonClickArrangement();
            if (IsSelected)
                Board.UseSelected(this);
        }
        else if (!ProcessNonMovableItemClick())
            return;
        if (Holds(data))
            Board.Select(this);
    }
}
