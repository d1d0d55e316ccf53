/*
 * Binds a pooled object to a saved item and later empties it for reuse. Initialize connects the
 * board, replaces the runtime data and then builds the looks from them, so it has to run before
 * the object is used as an item. DestroyItem takes the reverse way and ends by returning the node
 * to the pool. IsInitialized marks the time between the two.
 */
namespace RibbonRoom;

public partial class ItemController
{
    /// <summary>Initializes the pooled object for a saved item.</summary>
    public void Initialize(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        // The parts are created for one board, so an object reused on the same board keeps them
        // and a change of board creates new ones.
        if (_board != board)
            ConnectToBoard(board);
        _runtimeData = CreateRuntimeData(board, boardItemData, itemEntity);
        ItemEffectsController.Initialize(board.MergeParticleController.BoardParticleFactory);
        SetPlacedInCell(false);
        // While the board is still loading, the shine is created right here; on a running board
        // this step is left out.
        var isShineCreatedAfterPlacement = board.IsInitialized;
        if (!isShineCreatedAfterPlacement)
            ItemEffectsController.CreateMaxLevelShineIfNeeded();

        Appearance.ShowPicture();
        if (Entity.IsBubbled)
            Bubble.Initialize();
        ResetDragStatus();
        Appearance.ShowJellyAndBox();
        MachineProgress.Show();
        if (board is { IsEventBoard: true, IsInitialized: true })
            MachineProgress.ShowWantedItem();
        Appearance.UpdateMaxLevelBadge();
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
        (Charging, Bubble, Box, Jelly, SpawnerTaps) = board.CreatePartsOfItem(this);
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

    /// <summary>Shows only the picture of an item whose initialization has failed.</summary>
    public void InitializeAsPictureOnly(BoardController board, BoardItemData boardItemData, ItemEntity itemEntity)
    {
        // Clears what an earlier attempt may have left on show before Initialize runs with the
        // placeholder definition.
        Appearance.Reset();
        SetScale(0);
        Initialize(board, new PlaceholderBoardItem(boardItemData), itemEntity);
    }

    public void DestroyItem()
    {
        // A repeated call ends here, so the node is not returned to the pool twice.
        if (!IsInitialized)
            return;
        IsInitialized = false;
        Animations.KillAll();
        if (Locks.IsDragged)
            Drag.CleanUp();
        if (ItemRuntimeData.InventoryRetrievalHighlight.IsAlive())
            ItemRuntimeData.InventoryRetrievalHighlight!.Destroy();
        // Looks and runtime data are emptied before the node goes back, so its next user does not
        // start with the old item's state.
        Appearance.Reset();
        _runtimeData = new ItemRuntimeData();
        Board.ObjectPool.ReturnViewCopy(Node);
    }
}
