namespace RibbonRoom;

/// <summary>
/// The main board or an event board. Creates the cells and items from the save, and changes the board when an item is moved, merged or
/// tapped.
/// </summary>
public partial class BoardController : BoardControllerBase, IShownBoard, ITaskBoard
{
    public Node BoardFrame = null!;
    public MergeHintController MergeHintController = null!;

    private readonly List<BoardPosition> _positions = [];
    private readonly List<ItemController> _spawners = [];
    private TaskStripController? _taskStrip;

    public override MergeHintControllerBase MergeHints => MergeHintController;

    public BoardData BoardData { get; set; } = null!;
    public PlayerSave PlayerSave { get; private set; } = null!;

    /// <summary>The save of the board week; null on the main board.</summary>
    public BoardWeekEntity? EventEntity { get; private set; }
    public DesignedTaskData DesignedTasks { get; private set; } = null!;
    public LevelData LevelTable { get; private set; } = null!;
    public ItemCollectionHandler? ItemCollection { get; private set; }

    public InventoryRetrievalHighlights InventoryRetrievalHighlights { get; private set; } = null!;

    public int BoardWeekId { get; private set; }
    public bool IsEventBoard => BoardWeekId > 0;
    public bool IsInitialized { get; private set; }
    public bool IsOfflineEnergyGranted { get; private set; }
    public bool IsLevelUpPending { get; set; }

    public List<BoardPosition> Positions => _positions;
    public List<ItemController> Spawners => _spawners;

    /// <summary>All items on the board, in the order of their positions.</summary>
    public IEnumerable<ItemController> Items => _positions.Select(position => position.Item).OfType<ItemController>();

    public FeatureManager Features => GameRoot.FeatureManager;
    public EnergyMultiplierHandler EnergyMultiplierHandler => Features.EnergyMultiplierHandler;
    public CameraController? CameraController => BoardSceneController.Instance?.CameraController;
    public SelectedItemButtons? SelectedItemButtons => BoardSceneController.Instance?.SelectedItemButtons;
    public BoardScreenView? BoardScreenView => BoardSceneController.Instance?.BoardScreenView;
    public SelectedItemInfoController? SelectedItemInfoController => SelectedItemButtons?.SelectedItemInfoController;
    public SellButtonController? SellButtonController => SelectedItemButtons?.SellButtonController;

    public TaskStripController TaskStripController => _taskStrip ??= Node.Root.GetComponentInChildren<TaskStripController>()!;

    /// <summary>The saved part of this board: the player's save, or the save of the board week.</summary>
    public ISavedBoard SavedBoard => (ISavedBoard?)EventEntity ?? PlayerSave;
    public SavedTasksEntity SavedTasks => SavedBoard.Tasks;

    private static GameRoot GameRoot => GameRoot.Instance!;
    private static BalanceValues Balance => CurrentGame.Balance;
    private UserEntity User => PlayerSave.User;
    private List<BoardPositionEntity> SavedPositions => SavedBoard.Positions;

    public BoardType GetBoardType() => IsEventBoard ? BoardType.EVENT : BoardType.DEFAULT;

    public InventoryEntity GetInventoryEntity() => SavedBoard.Inventory;

    public List<WonItemEntity> GetRewardsAreaItems() => SavedBoard.RewardsAreaItems;

    public CustomerTaskController? GetCustomerTaskController() => TaskStripController?.CustomerTaskController;

    ITaskCustomers? ITaskBoard.Customers => GetCustomerTaskController();

    public List<TaskCardController>? GetTaskCards() => GetCustomerTaskController()?.TaskCards;

    public BoardItemData? FindItemData(int itemSetId, int level) => BoardData.GetItemData(itemSetId, level);

    public void MarkOfflineEnergyGranted() => IsOfflineEnergyGranted = true;

    /// <summary>Saves the player's data, including all boards.</summary>
    public void SavePlayerData() => EventRaiser.RequestPlayerDataSave();

    protected override void OnCreate()
    {
        base.OnCreate();
        ServiceLocator.Instance.Register(this);
        var eventIndex = GameRoot.SceneData?.BoardWeekId ?? -1;
        LogManager.Log("event index" + eventIndex);
        BoardWeekId = Math.Max(0, eventIndex);
        BoardData = IsEventBoard ? Features.BoardWeekHandler.LoadBoardData(BoardWeekId)! : GameRoot.MainBoardData;
        _boardLastPlayedTimeMs = LastSessionTimes.GetLastKnownBoardTime(BoardData.Label);
        InventoryRetrievalHighlights = new InventoryRetrievalHighlights(this, BoardParticleData);
    }

    protected override void OnStart()
    {
        StartBoard().FireAndForget();
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        ServiceLocator.Instance.Unregister<BoardController>();
        if (IsInitialized)
            SavePlayerData();
        IsInitialized = false;
        if (IsEventBoard)
            GameRoot.Instance?.FeatureManager.BoardWeekHandler.UnloadBoardData(BoardWeekId);
        MergeHintController.DetachBoard();
    }

    protected override void UpdateEveryFrame()
    {
        if (!IsInitialized)
            return;
        if (IsEventBoard)
        {
            Features.UpdateFeaturesOnEventBoard();
            return;
        }
        Features.UpdateFeatures();
        if (CurrentGame.IsBoardShown)
            UpdateGapsBetweenCells();
    }
}
