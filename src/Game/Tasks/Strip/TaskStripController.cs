namespace RibbonRoom;

/// <summary>The strip above the board with task cards, the rewards area and feature icons.</summary>
public partial class TaskStripController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeStarted>,
        IEventReceiver<ScreenChangeEvents.ScreenChangeCompleted>
{
    private const float SecondsBetweenAppearingEntries = 0.05f;

    public ScrollView ScrollView = null!;
    public TaskCardPool TaskCardPool = null!;
    public ServingPlace ServingPlace = null!;

    private readonly List<TaskStripEntry> _entries = [];
    private readonly List<TaskCardController> _cardsFadingOut = [];
    private Dictionary<TaskStripEntryType, int> _sortOrderByEntryType = [];
    private Layout _layout = null!;
    private int _totalAddedEntryCount;
    private PlayerSave _playerSave = null!;
    private BoardData? _boardData;
    private FeatureIcons<TaskStripEntry>? _featureIcons;

    public CustomerTaskController CustomerTaskController { get; private set; } = null!;

    public TimeLimitedTaskHandler? TimeLimitedTaskHandler { get; private set; }

    public SpecialTaskIconCreator? SpecialTaskIconCreator { get; private set; }

    public BoardController? BoardController => CurrentGame.ShownBoard;

    /// <summary>True if all cards have been added and no task is being completed.</summary>
    public bool IsTaskStripIdle => _scrollLocks.Count == 0 && CustomerTaskController.AreTaskCardsIdle;

    /// <summary>True from the tap on a done button until the other cards have filled the space of the completed card.</summary>
    public bool IsCustomerLeaving =>
        _cardsFadingOut.Count > 0 || _entries.Exists(static item => item is TaskCardController { IsCompleted: true });

    public bool IsAnyCustomerReady => _entries.Exists(static item => item is TaskCardController { AreGoalsSatisfied: true });

    public void RemoveEntryFromList(TaskStripEntry entry)
    {
        _entries.Remove(entry);
        _cardsFadingOut.RemoveAll(card => card == entry);
    }

    public List<TaskCardController> GetTaskCards() => [.. _entries.OfType<TaskCardController>()];

    public bool CanPlayerScrollTaskStrip() => _isScrollingEnabled;

    public void OnEvent(BoardEvents.BoardInitialized e) => FillStripForBoard(e).FireAndForget();

    public void OnEvent(ScreenChangeEvents.ScreenChangeStarted e) => AnimateEntriesOnScreenChange(isAppearing: false).FireAndForget();

    public void OnEvent(ScreenChangeEvents.ScreenChangeCompleted e)
    {
        if (e.CameraOfNewScreen != e.CameraController.BoardCamera)
            return;
        AnimateEntriesOnScreenChange(isAppearing: true).FireAndForget();
        TimeLimitedTaskHandler?.CreateTaskIfDue();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _sortOrderByEntryType = Assets.ReadJson<Dictionary<TaskStripEntryType, int>>("tasks/strip-order.json");
        _layout = Node.GetComponent<Layout>()!;
        CustomerTaskController = Node.AddComponent<CustomerTaskController>();
        ServingPlace.Initialize(this);
    }

    private async Task AnimateEntriesOnScreenChange(bool isAppearing)
    {
        await Async.WaitUntil(() => _entries.Count > 0, DestroyToken);
        foreach (var item in _entries.FindAll(item => item is IAnimatedOnScreenChange))
        {
            // The elements appear one after the other, but disappear together, so that none is left when the next screen opens.
            if (isAppearing)
                await Async.Delay(SecondsBetweenAppearingEntries, DestroyToken);
            if (_entries.Contains(item))
                ((IAnimatedOnScreenChange)item).PlayScreenChangeAnimation(isAppearing);
        }
    }
}
