namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Initializes the pooled object for a saved item.</summary>
    public void Initialize(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        _board = board;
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
        Charging.InitializeCapacity();
        UpdateSpawnerIndicators();
    }

    private static ItemRuntimeData CreateRuntimeData(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity) =>
        new()
        {
            ItemEntity = itemEntity,
            BoardItemData = boardItemData,
            Name = boardItemData.Name,
            SellPrice = board.BoardData.GetSellPrice(itemEntity),
            CellWorldPosition = board.Grid.GetWorldPosition(itemEntity.BoardIndex),
        };

    private void InitializeBubbleJellyAndBox()
    {
        if (Entity.IsBubbled)
            Bubble.Initialize();
        ResetDragStatus();
        UpdateJelly();
        UpdateCellFrameSorting();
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
            case ChestBoardItem:
                Board.ItemMarks.UpdateUnopenedChestMarks(this);
                break;
            case MachineBoardItem progressive:
                InitializeMachine(progressive, showsSpeechBubble);
                break;
            case PerishableSpawnerBoardItem { ChargeSetID: not 0 } perishable:
                InitializePerishableSpawner(perishable);
                break;
            case ChargeableBoardItem { HasProgressText: true } chargeable when !Entity.IsBoxed:
                Parts.Show<ItemProgressTextView>(IconNode).SetProgressText(Entity.ChargeAmount, chargeable.ChargeCountToCovertPerishable);
                break;
        }
    }

    private void InitializeMachine(MachineBoardItem machineData, bool showsSpeechBubble)
    {
        Entity.CurrentTaskIndex = GetValidMachineTaskIndex(machineData.Config);
        ItemRuntimeData.ItemWantedByThisMachine = machineData.GetGoalOfMachineTask(Entity.CurrentTaskIndex);
        ItemRuntimeData.HasProgressBar = true;
        var levelCount = Board.BoardData.GetItemSet(Entity.SetID)?.Items.Count ?? 1;
        UpdateProgressBar(isShown: !Entity.IsBoxed, maxProgress: levelCount - 1, currentProgress: Entity.Level - 1);
        if (Board.IsEventBoard && showsSpeechBubble)
            ShowItemWantedByMachine();
    }

    /// <summary>Returns the saved index of the machine's task, or a start index if the saved one is missing or too high.</summary>
    private int GetValidMachineTaskIndex(MachineConfig config)
    {
        var savedIndex = Entity.CurrentTaskIndex;
        var isNew = savedIndex == 0;
        if (isNew && Board.Tutorial.NeedsFirstMachineTask)
            return 1;
        var isValid = !isNew && savedIndex <= config.ProgressiveItemGoals.Count;
        return isValid ? savedIndex : config.GetGoalNumberWhereLoopStarts();
    }

    private void InitializePerishableSpawner(PerishableSpawnerBoardItem spawnerData)
    {
        ItemRuntimeData.HasProgressBar = true;
        UpdateProgressBar(!Entity.IsBoxed && spawnerData.HasProgressBar, spawnerData.Config.ChargedCapacity, (int)Entity.CurrentCapacity);
        if (!Entity.IsBoxed && spawnerData.Config.HasProgressText)
            Parts
                .Show<ItemProgressTextView>(IconNode)
                .SetProgressText(spawnerData.ChargeCountToCovertPerishable, spawnerData.ChargeCountToCovertPerishable);
    }
}
