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

    private Dictionary<TaskStripEntryType, int> _sortOrderByEntryType = [];
    private Layout _layout = null!;
    private PlayerSave _playerSave = null!;
    private BoardData? _boardData;
    private FeatureIcons<TaskStripEntry>? _featureIcons;

    public TaskStripRow Row { get; private set; } = null!;

    public TaskStripScrolling Scrolling { get; private set; } = null!;

    public CustomerTaskController CustomerTaskController { get; private set; } = null!;

    public TimeLimitedTaskHandler? TimeLimitedTaskHandler { get; private set; }

    public SpecialTaskIconCreator? SpecialTaskIconCreator { get; private set; }

    public BoardController? BoardController => CurrentGame.ShownBoard;

    /// <summary>True if all cards have been added and no task is being completed.</summary>
    public bool IsTaskStripIdle => !Scrolling.IsLocked && CustomerTaskController.AreTaskCardsIdle;

    public void RemoveEntryFromList(TaskStripEntry entry)
    {
        Row.Remove(entry);
        _cardsFadingOut.RemoveAll(card => card == entry);
    }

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
        Row = new(_layout, ServingPlace);
        Scrolling = new(ScrollView, Row, DestroyToken);
        CustomerTaskController = Node.AddComponent<CustomerTaskController>();
        ServingPlace.Initialize(this);
    }

    private async Task AnimateEntriesOnScreenChange(bool isAppearing)
    {
        await Async.WaitUntil(() => Row.Entries.Count > 0, DestroyToken);
        foreach (var item in Row.Entries.Where(item => item is IAnimatedOnScreenChange).ToList())
        {
            // The elements appear one after the other, but disappear together, so that none is left when the next screen opens.
            if (isAppearing)
                await Async.Delay(SecondsBetweenAppearingEntries, DestroyToken);
            if (Row.Entries.Contains(item))
                ((IAnimatedOnScreenChange)item).PlayScreenChangeAnimation(isAppearing);
        }
    }
}
