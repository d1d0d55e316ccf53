/*
 * Builds and runs the strip above the board: OnCreate makes the helpers for the row, cards,
 * scrolling, sorting and icons, and the event handlers pass their work on to them.
 * BoardInitialized starts the filling: first the rewards area, then either the board week icon or
 * the main board's icons, and last the customer task cards. The handlers for special tasks,
 * time-limited tasks and feature icons stay null until a main board has been filled, so events
 * reach them through null checks. Every frame the layout is switched off while a customer leaves,
 * and delayed sorting runs only when the entries need not keep their places.
 */
namespace RibbonRoom;

/// <summary>The strip above the board with task cards, the rewards area and feature icons.</summary>
public partial class TaskStripController
    : GameComponent,
        IEventReceiver<AnalyticsEvents.SpecialTaskCompleted>,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<BoardEvents.ExpiredTasksAndOffersRestored>,
        IEventReceiver<BoardEvents.RemoveArchiveTaskIcon>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    /// <summary>
    /// The two filling delays are each waited twice, before the first icons and before the task
    /// cards, so cards start after about 0.2 seconds on the main board and 0.04 on an event board.
    /// </summary>
    private const float SecondsBetweenAppearingEntries = 0.05f,
        SecondsBeforeFillingTaskStripOnEventBoard = 0.02f,
        SecondsBeforeFillingTaskStripOnMainBoard = 0.1f;

    public ScrollView ScrollView = null!;
    public TaskCardPool TaskCardPool = null!;
    public ServingPlace ServingPlace = null!;

    private Layout _layout = null!;
    private PlayerSave _playerSave = null!;
    private BoardData? _boardData;
    /// <summary>
    /// Also serves as the sign that the main board's entries exist. It is set after _playerSave, so
    /// code that finds it non-null can use the save.
    /// </summary>
    private FeatureIcons<TaskStripEntry>? _featureIcons;

    public TaskStripEntryFactory EntryFactory { get; private set; } = null!;

    public TaskStripRow Row { get; private set; } = null!;

    public TaskStripCards Cards { get; private set; } = null!;

    public TaskStripScrolling Scrolling { get; private set; } = null!;

    public TaskStripSorting Sorting { get; private set; } = null!;

    public TaskStripIcons Icons { get; private set; } = null!;

    public CustomerTaskController CustomerTaskController { get; private set; } = null!;

    public TimeLimitedTaskHandler? TimeLimitedTaskHandler { get; private set; }

    public SpecialTaskIconCreator? SpecialTaskIconCreator { get; private set; }

    /// <summary>
    /// Read anew on each access, so it can change or become null between two calls.
    /// </summary>
    public BoardController? BoardController => CurrentGame.ShownBoard;

    /// <summary>True if all cards have been added and no task is being completed.</summary>
    public bool IsTaskStripIdle => !Scrolling.IsLocked && CustomerTaskController.AreTaskCardsIdle;

    public void OnEvent(BoardEvents.BoardInitialized e) => FillStripForBoard(e).FireAndForget();

    public void OnEvent(BoardEvents.RemoveArchiveTaskIcon e)
    {
        // Removes at most one icon per event, the last match in the row, and does nothing if there
        // is none.
        if (Icons.FindArchiveTaskIcon(e.ItemChainVersionId) is { } icon)
            Row.Destroy(icon);
    }

    public void OnEvent(BoardEvents.ExpiredTasksAndOffersRestored e)
    {
        // Adds the icons of archive tasks, which only the main board has. If the strip is not initialized yet, they are added later.
        if (_featureIcons != null)
            Icons.AddMissingArchiveTaskIcons(_playerSave, BoardController!);
    }

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) => SpecialTaskIconCreator?.OnLevelUp(e.NewLevel);

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => SpecialTaskIconCreator?.CreateIconIfDue();

    public void OnEvent(AnalyticsEvents.SpecialTaskCompleted e) => SpecialTaskIconCreator?.OnSpecialTaskCompleted();

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => AnimateEntriesOnScreenChange(isAppearing: false).FireAndForget();

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        // Entries are told to disappear at the start of any screen change, but to appear only when
        // the new screen uses the board camera.
        if (e.CameraOfNewScreen != e.CameraController.BoardCamera)
            return;
        AnimateEntriesOnScreenChange(isAppearing: true).FireAndForget();
        TimeLimitedTaskHandler?.CreateTaskIfDue();
    }

    /// <summary>Scrolls to an entry, or to the first one.</summary>
    public void ScrollToEntry(Node? entryNode = null, bool ignoresTutorial = false)
    {
        // An empty row ends the call even if a node was given, and keeps the access to the first
        // entry below within range.
        if (Row.Entries.Count == 0)
            return;
        var target = entryNode ?? Row.Entries[0].Node;
        if (!target.IsDestroyed)
            Scrolling.ScrollToEntry(target, ignoresTutorial);
        else
            LogManager.LogWarning("FocusBoardTaskItem wont perform");
    }

    /// <summary>Moves the entries to their places after one has changed its size, unless a customer is leaving.</summary>
    public void UpdatePlaces()
    {
        // While the layout is disabled the request is dropped, not queued.
        if (_layout.Enabled)
            Row.UpdatePlaces();
    }

    public void SetScrollable(bool isScrollable)
    {
        LogManager.Log($"UpdateScrollableAreaScrolltatus ChangeScrollable {isScrollable}");
        Scrolling.IsEnabled = isScrollable;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _layout = Node.GetComponent<Layout>()!;
        // Each helper receives ones built before it, so the order matters: Sorting created before
        // Scrolling would be handed null. ServingPlace gets the whole controller and therefore
        // comes after all of them.
        EntryFactory = new(Node);
        Row = new(_layout, ServingPlace);
        Cards = new(EntryFactory, Row, TaskCardPool, Node, DestroyToken);
        Scrolling = new(ScrollView, Row, DestroyToken);
        Sorting = new(Row, Scrolling, ServingPlace, DestroyToken);
        Icons = new(EntryFactory, Row, Sorting);
        CustomerTaskController = Node.AddComponent<CustomerTaskController>();
        ServingPlace.Initialize(this);
    }

    protected override void UpdateEveryFrame()
    {
        // While a customer leaves, the layout is disabled. Entries can then change their size, but the others move only after the customer
        // has left.
        _layout.Enabled = !Cards.IsCustomerLeaving;
        // The layout is switched before this return, so it follows a leaving customer even while
        // entries are held in place. A delayed sorting waits for the first frame that gets past
        // this check.
        if (Sorting.MustEntriesKeepTheirPlaces)
            return;
        Sorting.RunDelayedSorting();
        _featureIcons?.UpdateIconsIfDue();
    }

    private async Task FillStripForBoard(BoardEvents.BoardInitialized e)
    {
        _playerSave = e.PlayerSave;
        _boardData = e.BoardData;
        float delay = e.BoardData.IsEventBoard() ? SecondsBeforeFillingTaskStripOnEventBoard : SecondsBeforeFillingTaskStripOnMainBoard;
        // The splash screen hides the layout change, so no delay is needed.
        if (GameRoot.Instance is { Progress.IsMainSceneStarted: false })
            delay = 0;
        await Async.Delay(delay, DestroyToken);
        CreateRewardsArea(e);
        if (e.EventEntity != null)
            Icons.AddBoardWeekIcon(e.EventEntity, e.BoardData);
        else
            CreateMainBoardEntries(e);
        await Async.Delay(delay, DestroyToken);
        // TaskCardsInitialized is raised when the callback runs, not when this method ends.
        CustomerTaskController.Initialize(BoardController!, _ => EventBus<CustomerTaskEvents.TaskCardsInitialized>.Raise(new()));
    }

    private void CreateMainBoardEntries(BoardEvents.BoardInitialized e)
    {
        SpecialTaskIconCreator = new(e.PlayerSave, e.BoardData, this);
        SpecialTaskIconCreator.CreateIconOnBoardStart();
        TimeLimitedTaskHandler = new(e.PlayerSave, e.BoardData, this);
        TimeLimitedTaskHandler.CreateTaskIfDue();
        Icons.AddMissingArchiveTaskIcons(e.PlayerSave, BoardController!);
        _featureIcons = new(FeatureIconPosition.TaskStrip, Node, Icons.AddFeatureIcon, Row.Destroy);
        _featureIcons.UpdateIcons();
    }

    private async Task AnimateEntriesOnScreenChange(bool isAppearing)
    {
        // The strip may still be empty when the screen changes, because filling it is delayed.
        await Async.WaitUntil(() => Row.Entries.Count > 0, DestroyToken);
        // The copy is needed because entries can be added or removed during the waits, which would
        // break enumeration of the live row. With three animated entries, they appear after about
        // 0.05, 0.10 and 0.15 seconds.
        foreach (var item in Row.Entries.Where(item => item is IAnimatedOnScreenChange).ToList())
        {
            // The elements appear one after the other, but disappear together, so that none is left when the next screen opens.
            if (isAppearing)
                await Async.Delay(SecondsBetweenAppearingEntries, DestroyToken);
            // An entry may have left the row while earlier ones were appearing.
            if (Row.Entries.Contains(item))
                ((IAnimatedOnScreenChange)item).PlayScreenChangeAnimation(isAppearing);
        }
    }
}
