/*
 * Fills the row and keeps its shared list in order. InitializeBoard works in stages: the rewards
 * area, then either an event icon or the main board's icons and task watches, and last the
 * customers' cards. Elements join through AddToScrollableItems, which finds their place by rank;
 * SortedUpdate puts the whole list in order again when Refresh asks for it. Camera events hide the
 * elements that can be animated and bring them back one after another.
 */
namespace RibbonRoom;

/// <summary>The row above the board: it keeps task cards, the rewards area and feature icons sorted, laid out and in view.</summary>
public partial class BoardScrollableAreaController
    : BaseSubscriber,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<CameraEvent.CameraChangeCompleted>
{
    private const float CameraChangeStagger = 0.05f;

    public ScrollView ScrollView = null!;
    public BoardTaskPoolController BoardTaskPoolController = null!;

    /// <summary>
    /// AddToScrollableItems searches this as a list sorted by ListOrder, so a changed rank calls
    /// for Refresh.
    /// </summary>
    private readonly List<ScrollableItem> _scrollableItems = [];
    private Dictionary<ScrollableItemType, int> _ranks = [];
    private Layout _layout = null!;
    private int _arrivals;
    private BoardEntity _boardEntity = null!;
    private BoardData? _boardData;
    private FeatureIcons<ScrollableItem>? _featureIcons;

    public BoardTaskController BoardTaskController { get; private set; } = null!;

    public TimeLimitedTaskHandler? TimeLimitedTaskHandler { get; private set; }

    public SpecialTaskIconCreator? SpecialTaskIconCreator { get; private set; }

    public BoardController? BoardController => CurrentGame.ShownBoard;

    /// <summary>The cards are there and no completion is under way.</summary>
    public bool IsAtRest => _stillness.Count == 0 && BoardTaskController.IsAtRest;

    /// <summary>From the tap until those behind her have moved up.</summary>
    public bool IsSomebodyLeaving => _scrollableItems.Exists(static item => item is BoardTaskItemController { IsCompleted: true });

    /// <summary>
    /// The item needs its Order and InternalOrder beforehand, for its place is worked out from
    /// them. Among list orders 100000, 200000, 200000 and 300000, a new 200000 finds index 2 as the
    /// last that is not greater and goes in at 3. If all are greater, FindLastIndex gives -1 and
    /// the item goes to 0.
    /// </summary>
    public void AddToScrollableItems(ScrollableItem item, AnimationLoop? slide = null)
    {
        // Behind its equals: a new customer joins the end of the queue.
        int index = _scrollableItems.FindLastIndex(other => other.CompareTo(item) <= 0) + 1;
        _scrollableItems.Insert(index, item);
        // SortedUpdate orders equals by this number, so a later sort leaves the newcomer behind
        // them.
        item.Arrival = ++_arrivals;
        item.Node.SiblingIndex = index;
        Glide(UpdateLayout, item, slide);
    }

    public void RemoveFromScrollableItems(ScrollableItem item) => _scrollableItems.Remove(item);

    public List<BoardTaskItemController> GetBoardTaskItemControllers() => [.. _scrollableItems.OfType<BoardTaskItemController>()];

    /// <summary>
    /// Tells only what the last scroll status event allowed; HoldStill may still block the player.
    /// </summary>
    public bool IsScrollable() => _mayScroll;

    public void OnEvent(BoardEvent.InitializeBoard e) => InitializeBoard(e).Forget();

    public void OnEvent(CameraEvent.CameraChangedRequest e) => ArrangeAnimationsAfterCameraChange(appear: false).Forget();

    public void OnEvent(CameraEvent.CameraChangeCompleted e)
    {
        if (e.CurrentCamera != e.CameraController.GameplayCamera)
            return;
        ArrangeAnimationsAfterCameraChange(appear: true).Forget();
        TimeLimitedTaskHandler?.TryCreateTaskWatch();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        _ranks = Assets.Json<Dictionary<ScrollableItemType, int>>("tasks/strip-order.json");
        _layout = Node.Get<Layout>()!;
        BoardTaskController = Node.Add<BoardTaskController>();
    }

    private async Task InitializeBoard(BoardEvent.InitializeBoard e)
    {
        (_boardEntity, _boardData) = (e.BoardEntity, e.BoardData);
        // Behind the splash nobody sees it settle.
        float delay =
            MasterController.Instance is { IsMainSceneStarted: false } ? 0
            : e.BoardData.IsEvent() ? 0.02f
            : 0.1f;
        await Async.Delay(delay, Life);
        SetUpRewardsArea(e);
        if (e.EventEntity != null)
            CreateBoardEventIcon(e.EventEntity);
        else
        {
            SpecialTaskIconCreator = new(e.BoardEntity, e.BoardData, this);
            SpecialTaskIconCreator.InitCreation();
            TimeLimitedTaskHandler = new(e.BoardEntity, e.BoardData, this);
            TimeLimitedTaskHandler.TryCreateTaskWatch();
            CreateArchiveTaskIcons();
            // Stays null on event boards, where UpdateTick then has no icons to watch.
            _featureIcons = new(FeatureIconPosition.TaskStrip, Node, PlaceFeatureIcon, Close);
            _featureIcons.Look();
        }
        await Async.Delay(delay, Life);
        BoardTaskController.Initialize(e, _ => EventBus<TaskEvent.BoardTasksSpawned>.Raise(new()));
    }

    private async Task ArrangeAnimationsAfterCameraChange(bool appear)
    {
        await Async.Until(() => _scrollableItems.Count > 0, Life);
        // FindAll makes a copy, so elements may join or leave during the delays without breaking
        // the loop. Three elements appear after about 0.05, 0.10 and 0.15 seconds, while hiding
        // takes no delay.
        foreach (var item in _scrollableItems.FindAll(item => item is IPerformCameraChangeAnimation))
        {
            // They come one by one, but none may still stand there as the curtain opens.
            if (appear)
                await Async.Delay(CameraChangeStagger, Life);
            // It may have left the row while the loop waited.
            if (_scrollableItems.Contains(item))
                ((IPerformCameraChangeAnimation)item).PerformCameraChangeAnimation(appear);
        }
    }
}
