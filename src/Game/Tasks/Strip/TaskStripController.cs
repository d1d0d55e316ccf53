namespace RibbonRoom;

/// <summary>The strip above the board with task cards, the rewards area and feature icons.</summary>
public partial class TaskStripController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CameraEvents.CameraChangedRequest>,
        IEventReceiver<CameraEvents.CameraChangeCompleted>
{
    private const float SecondsBetweenAppearingElements = 0.05f,
        EventBoardStartDelaySeconds = 0.02f,
        MainBoardStartDelaySeconds = 0.1f;

    public ScrollView ScrollView = null!;
    public TaskCardPool TaskCardPool = null!;

    private readonly List<TaskStripElement> _elements = [];
    private Dictionary<TaskStripElementType, int> _orderByElementType = [];
    private Layout _layout = null!;
    private int _addedElementCount;
    private PlayerSave _playerSave = null!;
    private BoardData? _boardData;
    private FeatureIcons<TaskStripElement>? _featureIcons;

    public CustomerTaskController CustomerTaskController { get; private set; } = null!;

    public TimeLimitedTaskHandler? TimeLimitedTaskHandler { get; private set; }

    public SpecialTaskIconCreator? SpecialTaskIconCreator { get; private set; }

    public BoardController? BoardController => CurrentGame.ShownBoard;

    /// <summary>True if all cards have been added and no task is being completed.</summary>
    public bool IsTaskStripIdle => _scrollLocks.Count == 0 && CustomerTaskController.AreTaskCardsIdle;

    /// <summary>True from the tap on a done button until the other cards have filled the space of the completed card.</summary>
    public bool IsCustomerLeaving => _elements.Exists(static item => item is TaskCardController { IsCompleted: true });

    public void AddElement(TaskStripElement element, AnimationPreset? slide = null)
    {
        // Inserts the element after others with the same sort order, so that new customers are last.
        int index = _elements.FindLastIndex(other => other.CompareTo(element) <= 0) + 1;
        _elements.Insert(index, element);
        _addedElementCount++;
        element.InsertionOrder = _addedElementCount;
        element.Node.SiblingIndex = index;
        AnimateLayoutChange(UpdateLayout, element, slide);
    }

    public void RemoveElementFromList(TaskStripElement element) => _elements.Remove(element);

    public List<TaskCardController> GetTaskCards() => [.. _elements.OfType<TaskCardController>()];

    public bool CanPlayerScrollTaskStrip() => _isScrollingEnabled;

    public void OnEvent(BoardEvents.BoardInitialized e) => InitializeBoard(e).FireAndForget();

    public void OnEvent(CameraEvents.CameraChangedRequest e) => AnimateElementsOnScreenChange(isAppearing: false).FireAndForget();

    public void OnEvent(CameraEvents.CameraChangeCompleted e)
    {
        if (e.CurrentCamera != e.CameraController.BoardCamera)
            return;
        AnimateElementsOnScreenChange(isAppearing: true).FireAndForget();
        TimeLimitedTaskHandler?.CreateTaskIfDue();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _orderByElementType = Assets.ReadJson<Dictionary<TaskStripElementType, int>>("tasks/strip-order.json");
        _layout = Node.GetComponent<Layout>()!;
        CustomerTaskController = Node.AddComponent<CustomerTaskController>();
    }

    private async Task InitializeBoard(BoardEvents.BoardInitialized e)
    {
        _playerSave = e.PlayerSave;
        _boardData = e.BoardData;
        float delay = e.BoardData.IsEventBoard() ? EventBoardStartDelaySeconds : MainBoardStartDelaySeconds;
        // The splash screen hides the layout change, so no delay is needed.
        if (MasterController.Instance is { IsMainSceneStarted: false })
            delay = 0;
        await Async.Delay(delay, DestroyToken);
        CreateRewardsArea(e);
        if (e.EventEntity != null)
            CreateBoardWeekIcon(e.EventEntity);
        else
            CreateMainBoardElements(e);
        await Async.Delay(delay, DestroyToken);
        CustomerTaskController.Initialize(e, _ => EventBus<TaskEvents.BoardTasksSpawned>.Raise(new()));
    }

    private void CreateMainBoardElements(BoardEvents.BoardInitialized e)
    {
        SpecialTaskIconCreator = new(e.PlayerSave, e.BoardData, this);
        SpecialTaskIconCreator.CreateIconOnBoardStart();
        TimeLimitedTaskHandler = new(e.PlayerSave, e.BoardData, this);
        TimeLimitedTaskHandler.CreateTaskIfDue();
        CreateArchiveTaskIcons();
        _featureIcons = new(FeatureIconPosition.TaskStrip, Node, AddFeatureIcon, DestroyElement);
        _featureIcons.UpdateIcons();
    }

    private async Task AnimateElementsOnScreenChange(bool isAppearing)
    {
        await Async.WaitUntil(() => _elements.Count > 0, DestroyToken);
        foreach (var item in _elements.FindAll(item => item is IAnimatedOnScreenChange))
        {
            // The elements appear one after the other, but disappear together, so that none is left when the next screen opens.
            if (isAppearing)
                await Async.Delay(SecondsBetweenAppearingElements, DestroyToken);
            if (_elements.Contains(item))
                ((IAnimatedOnScreenChange)item).PlayScreenChangeAnimation(isAppearing);
        }
    }
}
