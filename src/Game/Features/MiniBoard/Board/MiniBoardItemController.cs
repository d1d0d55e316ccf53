namespace RibbonRoom;

/// <summary>The part of an item's state that is not saved.</summary>
public sealed class MiniBoardItemRuntimeData : ItemRuntimeDataBase
{
    public MiniBoardItemEntity ItemEntity = new();
}

/// <summary>An item on a mini board. A tap selects it, and a second tap uses it.</summary>
public sealed class MiniBoardItemController : ItemControllerBase
{
    private MiniBoardItemRuntimeData _runtimeData = new();
    private MiniBoardProgressionController _board = null!;

    public override MiniBoardItemRuntimeData ItemRuntimeData => _runtimeData;
    public override MiniBoardItemEntity Entity => _runtimeData.ItemEntity;
    public override MiniBoardProgressionController Board => _board;

    public override MiniBoardCellController GetCell() => Board.Grid.GetPosition(Entity.BoardIndex)!.Cell;

    public void Initialize(MiniBoardProgressionController board, BoardItemData data, MiniBoardItemEntity entity)
    {
        _board = board;
        _runtimeData = new()
        {
            ItemEntity = entity,
            BoardItemData = data,
            Name = data.Name,
        };
        ItemEffectsController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetPlacedInCell(false);
        Appearance.ShowPicture();
        ResetDragStatus();
        ShowItemState(entity);
        IsInitialized = true;
        UpdateSpawnerParticleVisibility();
        ItemEffectsController.CreateMaxLevelShineIfNeeded();
    }

    private void ShowItemState(MiniBoardItemEntity entity)
    {
        Appearance.ShowJellyAndBox();
        Appearance.UpdateMaxLevelBadge();
        if (entity.GameMainReward is { } present && !entity.IsBoxed)
            Parts.ShowOnIcon<MiniBoardPresentContentsView>().ShowContentsOfPresent(present);
    }

    /// <summary>Returns the item's object to the object pool. The board must remove the item from its position first.</summary>
    public void DestroyItem()
    {
        if (!IsInitialized)
            return;
        Animations.KillAll();
        if (Locks.IsDragged)
            Drag.CleanUp();
        IsInitialized = false;
        Appearance.Reset();
        _runtimeData = new();
        Board.ObjectPool.ReturnViewCopy(Node);
    }

    public void ShowWithoutBox()
    {
        ResetDragStatus();
        Appearance.ShowWithoutBox();
        SoundEffects.Play(SoundController.Sounds.GrassOpen);
        VisualEffects.Play("BoxBurst", Node.WorldPosition, Board.EffectsParent);
    }

    public void UpdateSpawnerParticleVisibility() =>
        ItemEffectsController.SetSpawnerParticleActive(Data is PerishableSpawnerBoardItem && !Entity.IsInJellyOrBubbleOrBox());

    public override void OnTapped(bool isUnlocked)
    {
        if (!IsOnBoard)
            return;
        if (!isUnlocked)
        {
            if (TryRespondToClickWhileLocked())
                Board.SelectItem(this);
            return;
        }
        var dataBeforeTap = _runtimeData;
        var isSecondTap = Board.SelectedItem == this;
        Log.RunAndLogErrors(RespondToClick);
        if (isSecondTap)
            Board.CollectOrOpenItem(this);
        var isStillOnBoard = IsStillSameItem(dataBeforeTap);
        if (isStillOnBoard)
            Board.SelectItem(this);
    }
}
