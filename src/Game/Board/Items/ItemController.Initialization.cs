namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Initializes the pooled object for a saved item.</summary>
    public void Initialize(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        if (_board != board)
            ConnectToBoard(board);
        _runtimeData = CreateRuntimeData(board, boardItemData, itemEntity);
        ItemEffectsController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetPlacedInCell(false);
        var isShineCreatedAfterPlacement = board.IsInitialized;
        if (!isShineCreatedAfterPlacement)
            ItemEffectsController.CreateMaxLevelShineIfNeeded();

        InitializeIcon();
        InitializeBubbleJellyAndBox();
        if (IsSpawner())
            Board.SpawnerControl.RegisterSpawner(this);
        InitializeForItemType(showsSpeechBubble: board.IsInitialized);
        UpdateMaxLevelBadge();
        if (Data is RechargingSpawnerBoardItem spawner && new SpawnerCharge(spawner, Entity).IsRechargeForbidden)
            LogManager.Log("SpawnerCharge won't be active. It is prevented in vesk config");
        IsInitialized = true;
        if (Data is ChestBoardItem && Entity.ChestState == ChestState.CHARGED)
            ShowAsOpenedChest();
        UpdateSpawnerIndicators();
    }

    private void ConnectToBoard(BoardController board)
    {
        _board = board;
        Charging = new(this, board.Tutorial, board.SpawnerControl, board.ItemSpawner);
        Bubble = new(this, board.BoardData, board.Tutorial, board.BubblePopper);
        Jelly = new(this, board.Session, board.Grid, board.Reports, board.Discoveries, board.MergeParticleController);
        SpawnerTaps = new(this, board.Session, board.Grid, board.Tutorial, board.ScreenParts, board.ItemSpawner);
    }

    private static ItemRuntimeData CreateRuntimeData(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity) =>
        new()
        {
            ItemEntity = itemEntity,
            BoardItemData = boardItemData,
            BubbleCountdown = new(itemEntity),
            Name = boardItemData.Name,
            FullChargingTimeMs = boardItemData.GetChargeTimeMs(),
            SellPrice = board.BoardData.GetSellPrice(itemEntity),
            CellWorldPosition = board.Grid.GetWorldPosition(itemEntity.BoardIndex),
        };

    private void InitializeBubbleJellyAndBox()
    {
        if (Entity.IsBubbled)
            Bubble.Initialize();
        ResetDragStatus();
        UpdateJelly();
        Sorting.UpdateCellFrame();
        if (Entity.IsBoxed)
            Parts.Show<ItemBoxView>();
    }

    /// <summary>Shows only the picture of an item whose initialization has failed.</summary>
    public void InitializeAsPictureOnly(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        RemoveAllViewParts();
        SetScale(0);
        Initialize(board, new PlaceholderBoardItem(boardItemData), itemEntity);
    }

    public void DestroyItem()
    {
        if (!IsInitialized)
            return;
        IsInitialized = false;
        Animations.KillAll();
        if (ItemRuntimeData.DragLock)
            Drag.CleanUp();
        if (ItemRuntimeData.InventoryRetrievalHighlight.IsAlive())
            ItemRuntimeData.InventoryRetrievalHighlight!.Destroy();
        RemoveAllViewParts();
        _runtimeData = new ItemRuntimeData();
        Board.ObjectPool.ReturnViewCopy(Node);
    }

    private void InitializeForItemType(bool showsSpeechBubble)
    {
        switch (Data)
        {
            case MachineBoardItem machine:
                MachineProgress.ShowMachine(machine);
                if (Board.IsEventBoard && showsSpeechBubble)
                    MachineProgress.ShowWantedItem();
                break;
            case PerishableSpawnerBoardItem { ChargeSetID: not 0 } spawner:
                MachineProgress.ShowChargedSpawner(spawner);
                break;
            case ChargeableBoardItem chargeable:
                MachineProgress.ShowChargeableItem(chargeable);
                break;
        }
    }
}
