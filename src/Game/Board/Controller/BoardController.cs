namespace RibbonRoom;

/// <summary>
/// The main board or an event board. It creates the parts that do the work, and passes events and the requests of items on to them.
/// </summary>
public partial class BoardController : BoardControllerBase, IShownBoard, ITaskBoard
{
    public Node BoardFrame = null!;

    public MergeHintController MergeHintController = null!;
    public BoosterAnimationController BoosterAnimationController = null!;

    /// <summary>Null if the board cannot be created, for example because the file of an event's board is broken.</summary>
    private Func<Task>? _startBoard;

    public override MergeHintControllerBase MergeHints => MergeHintController;

    // The parts that items, popups and other screens use. Whoever only wants to know what the player has asks the save.
    public LastSale LastSale { get; } = new();
    public BoardSession Session { get; private set; } = null!;
    public BoardGrid Grid { get; private set; } = null!;
    public BoardTutorial Tutorial { get; private set; } = null!;
    public SpawnerControl SpawnerControl { get; private set; } = null!;
    public ItemMarks ItemMarks { get; private set; } = null!;
    public ItemSelection Selection { get; private set; } = null!;
    public ItemPlacer Placer { get; private set; } = null!;
    public ItemSales Sales { get; private set; } = null!;
    public ItemPurchases Purchases { get; private set; } = null!;
    public BoardInventory Inventory { get; private set; } = null!;
    public BoosterActions BoosterActions { get; private set; } = null!;

    // The parts that only the board and the parts of its items use.
    private InventoryRetrievalHighlights InventoryRetrievalHighlights { get; set; } = null!;
    private BoardScreenParts ScreenParts { get; set; } = null!;
    private BoardActionReports Reports { get; set; } = null!;
    private ItemDiscoveries Discoveries { get; set; } = null!;
    private MissingPointsAndSpawnersRestorer MissingPointsAndSpawners { get; set; } = null!;
    private ItemMover Mover { get; set; } = null!;
    private BubblePopper BubblePopper { get; set; } = null!;
    private CloudAndBoxOpener CloudAndBoxOpener { get; set; } = null!;
    private ItemMerger Merger { get; set; } = null!;
    private ItemSpawner ItemSpawner { get; set; } = null!;
    private BoosterTargeting BoosterTargeting { get; set; } = null!;
    private CurrencyCollector CurrencyCollector { get; set; } = null!;
    private ItemClicks ItemClicks { get; set; } = null!;

    public BoardData BoardData => Session.BoardData;
    public PlayerSave PlayerSave => Session.PlayerSave;

    /// <summary>The save of the board week; null on the main board.</summary>
    public BoardWeekEntity? EventEntity => Session.EventEntity;
    public ISavedBoard SavedBoard => Session.SavedBoard;
    public bool IsEventBoard => Session.IsEventBoard;

    /// <summary>False if the board could not be created, because then it has no session.</summary>
    public bool IsInitialized => Session is { IsInitialized: true };

    public IEnumerable<ItemController> Items => Grid.Items;

    private static GameRoot GameRoot => GameRoot.Instance!;

    ITaskCustomers? ITaskBoard.Customers => ScreenParts.TaskStrip?.CustomerTaskController;

    protected override void OnCreate()
    {
        base.OnCreate();
        var eventIndex = GameRoot.SceneData?.BoardWeekId ?? -1;
        LogManager.Log("event index" + eventIndex);
        var boardWeeks = GameRoot.FeatureManager.BoardWeekHandler;
        Session =
            eventIndex > 0
                ? BoardSession.CreateForBoardWeek(
                    boardWeeks.LoadBoardData(eventIndex)!,
                    GameRoot.PlayerSave,
                    boardWeeks.FindWeekConfig(eventIndex)!
                )
                : BoardSession.CreateForMainBoard(CurrentGame.MainBoardData, GameRoot.PlayerSave);
        CreateParts();
    }

    /// <summary>Creates the parts in the order in which they depend on each other.</summary>
    private void CreateParts()
    {
        InventoryRetrievalHighlights = new InventoryRetrievalHighlights(this, BoardParticleData);
        Grid = new(Session, BoardItemsParent);
        ScreenParts = new();
        Reports = new(Session);
        Tutorial = new(Session, Grid);
        SpawnerControl = new(Session, Grid, Tutorial, LastSale);
        ItemMarks = new(Session, Grid);
        Selection = new(LastSale, ScreenParts);
        Discoveries = new(Session, Reports);
        MissingPointsAndSpawners = new(Session);
        var itemViews = new ItemViews(Grid, this);
        var animator = new ItemPlacementAnimator(Discoveries, Tutorial, SpawnerControl, Selection, this);
        Placer = new(Session, Grid, itemViews, animator, Discoveries, Selection, Reports, Tutorial, InventoryRetrievalHighlights);
        Sales = new(LastSale, Grid, Placer, itemViews, ItemInputBlocks, Selection, Reports, Tutorial);
        Purchases = new(Session, Tutorial);
        Inventory = new(Session, Grid, Placer, Reports, Tutorial, ScreenParts, InventoryRetrievalHighlights);
        Mover = new(Session, Grid, Reports, Selection, Placer, this);
        BubblePopper = new(Session, Placer, Node);
        CloudAndBoxOpener = new(Session, Grid, Placer, DestroyToken);
        Merger = new(Session, Grid, Reports, Selection, Placer, CloudAndBoxOpener, MergeParticleController);
        ItemSpawner = new(Session, Grid, Reports, Tutorial, Placer, BoardParticleData);
        BoosterTargeting = new(Grid, Selection, ItemInputBlocks, this);
        BoosterActions = new(Session, Grid, Tutorial, Selection, Placer, MergeParticleController, BoosterAnimationController);
        CurrencyCollector = new(Session, Reports, Placer, Node);
        ItemClicks = new(Selection, CurrencyCollector, ScreenParts);
        var cellAndItemLoader = new CellAndItemLoader(Session, Grid, Placer, this);
        var loader = new BoardLoader(Session, cellAndItemLoader, Reports, SpawnerControl, ItemMarks, this);
        _startBoard = IsEventBoard
            ? new EventBoardStarter(Session, loader, CloudAndBoxOpener, BoardFrame, BoardItemsParent).StartBoard
            : new MainBoardStarter(Session, loader).StartBoard;
    }

    /// <summary>Creates the parts with which an item acts on this board.</summary>
    public (ItemCharging, ItemBubble, ItemBox, ItemJelly, SpawnerTaps) CreatePartsOfItem(ItemController item) =>
        (
            new(item, Tutorial, SpawnerControl, ItemSpawner),
            new(item, BoardData, Tutorial, BubblePopper),
            new(item, Session),
            new(item, Session, Grid, Reports, Discoveries, MergeParticleController),
            new(item, Session, Grid, Tutorial, ScreenParts, ItemSpawner)
        );

    protected override void OnStart()
    {
        if (_startBoard != null)
            _startBoard().FireAndForget();
        else if (GameRoot.SceneData is { BoardWeekId: > 0 and var boardWeekId })
            EventBoardStarter.CloseBrokenEventAndRestartApp(boardWeekId);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (IsInitialized)
            SavePlayerData();
        Session.IsInitialized = false;
        if (IsEventBoard)
            CurrentGame.Features?.BoardWeekHandler.UnloadBoardData(Session.BoardWeekId);
        MergeHintController.DetachBoard();
    }

    protected override void UpdateEveryFrame()
    {
        if (IsInitialized && !IsEventBoard && CurrentGame.IsBoardShown)
            Tutorial.UpdateGapsBetweenCells();
    }

    protected override void LateUpdate()
    {
        // There is no session if the board's data could not be loaded.
        if (Session is { IsInitialized: true })
            ItemMarks.Update();
    }

    public BoardItemData? FindItemData(int itemSetId, int level) => Session.FindItemData(itemSetId, level);

    /// <summary>Saves the player's data, including all boards.</summary>
    public void SavePlayerData() => EventRaiser.RequestPlayerDataSave();

    public void CancelItemDrags() => Mover.CancelItemDrags();

    public void RemoveItemsOfSet(int itemSetId) => Placer.RemoveItemsWhere(item => item.Entity.SetID == itemSetId);
}
