namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Initializes the pooled object for a saved item.</summary>
    public void Initialize(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        _board = board;
        _runtimeData = new ItemRuntimeData
        {
            ItemEntity = itemEntity,
            BoardItemData = boardItemData,
            Name = boardItemData.Name,
            SellPrice = board.BoardData.GetSellPrice(itemEntity),
            CellWorldPosition = board.GetWorldPosition(itemEntity.BoardIndex),
            CoordinateBeforeSale = itemEntity.BoardIndex,
        };
        ItemParticleController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetLanded(false);
        if (!board.IsInitialized)
            ItemParticleController.CreateMaxLevelShineIfNeeded();

        InitializeIcon();
        if (itemEntity.IsBubbled)
            InitializeBubble();
        ResetDragStatus();

        UpdateJelly();
        UpdateCellFrameSorting();
        if (itemEntity.IsBoxed)
            ShowBox();
        if (IsSpawner())
            Board.RegisterSpawner(this);
        InitializeForItemType(showsDialogue: board.IsInitialized);
        UpdateMaxLevelBadge();
        if (IsRechargeForbidden)
            LogManager.Log("SpawnerCharge won't be active. It is prevented in vesk config");
        HasSavedItem = true;
        InitializeCapacity();
        UpdateSpawnerMarks();
    }

    /// <summary>Shows only the picture of an item whose initialization has failed. The saved item is kept.</summary>
    public void InitializePlaceholder(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        RemoveAllParts();
        SetScale(0);
        Initialize(board, new BoardItemPlaceholder(boardItemData), itemEntity);
    }

    /// <summary>Clears the object and returns it to the pool.</summary>
    public void DestroyItem()
    {
        if (!HasSavedItem)
            return;
        HasSavedItem = false;
        KillTweens();
        if (ItemRuntimeData.DragLock)
            EndDrag();
        // A sold item has already left its cell, and another item may be there now.
        if (GetBoardPosition() is { } position && position.Item == this)
            position.Clear();
        if (ItemRuntimeData.InventoryRemovalRing.IsAlive())
            ItemRuntimeData.InventoryRemovalRing!.Destroy();
        RemoveAllParts();
        _runtimeData = new ItemRuntimeData();
        Board.ObjectPool.ReturnCopy(Node);
    }

    public void Unbox(bool withAnimation)
    {
        Entity.IsBoxed = false;
        if (Entity.IsJelly)
            Board.ItemCollection?.TryMarkSeenElsewhere(UnarchivedItemInfo);
        else
            Board.ItemCollection?.TryMarkFound(UnarchivedItemInfo);
        InitializeForItemType(showsDialogue: false);
        UpdateSpawnerMarks();
        Board.Save();
        if (!Entity.IsJelly)
            DraggableItem.SetDragStatus(DraggableItem.DragStatus.DEFAULT);
        ItemIcon.SetShown(true);
        UpdateJelly();
        UpdateMaxLevelBadge();
        HideBox();
        if (withAnimation)
        {
            SoundEffects.Play(SoundController.Sounds.GrassOpen);
            VisualEffects.Play(Board.BoardData.UnboxParticle, Node.WorldPosition);
        }
        ShowWantedItem();
    }

    private void InitializeForItemType(bool showsDialogue)
    {
        switch (Data)
        {
            case BoardItemChestSpawner:
                Board.UpdateUnopenedChestMarks(this);
                break;
            case BoardItemProgressive progressive:
                InitializeProgressiveItem(progressive, showsDialogue);
                break;
            case BoardItemPerishableSpawner { ChargeSetID: not 0 } perishable:
                InitializePerishableSpawner(perishable);
                break;
            case BoardItemChargeable { HasProgressText: true } chargeable when !Entity.IsBoxed:
                ShowProgressText().SetRatioText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
                break;
        }
    }

    private void InitializeProgressiveItem(BoardItemProgressive data, bool showsDialogue)
    {
        var goals = data.Config;
        var isNew = Entity.CurrentTaskIndex == 0;
        if (isNew && !Board.IsTutorialStepDone(TutorialStepId.UseSewingMachine))
            Entity.CurrentTaskIndex = 1;
        else if (isNew || Entity.CurrentTaskIndex > goals.ProgressiveItemGoals.Count)
            Entity.CurrentTaskIndex = goals.GetLoopStartIndex();
        ItemRuntimeData.CurrentGoal = data.GetGoal(Entity.CurrentTaskIndex);
        ItemRuntimeData.HasProgressBar = true;
        var levelCount = Board.BoardData.GetExactItemSet(Entity.SetID)?.Items.Count ?? 1;
        UpdateProgressBar(isActive: !Entity.IsBoxed, maxProgress: levelCount - 1, currentProgress: Entity.Level - 1);
        if (Board.IsEventBoard && showsDialogue)
            ShowWantedItem();
    }

    private void InitializePerishableSpawner(BoardItemPerishableSpawner data)
    {
        ItemRuntimeData.HasProgressBar = true;
        UpdateProgressBar(!Entity.IsBoxed && data.HasProgressBar, data.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (!Entity.IsBoxed && data.Config.HasProgressText)
            ShowProgressText().SetRatioText(data.ChargeCountToCovertPerishable, data.ChargeCountToCovertPerishable);
    }
}
