namespace RibbonRoom;

/// <summary>The board week's icon at home. It also keeps the event's schedule up to date.</summary>
public class BoardWeekMetaButtonController
    : BaseHomeIcon,
        IUpdateable,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<MetaEvent.MetaEnabled>,
        IEventDressed
{
    private const float PassSeconds = 0.5f;

    private static readonly TutorialIndex[] EventLessons =
    [
        TutorialIndex.BoardEventIcon,
        TutorialIndex.BoardEventInfo,
        TutorialIndex.BoardEventPlay,
    ];

    public Picture Emblem = null!;
    public Figure Figure = null!;
    public CountdownBackgroundController Countdown = null!;

    private BoardEntity? _boardEntity;
    private float _elapsedTime;
    private EventData? _worn;

    public bool WearsEventDress => true;

    private static BoardWeekHandler Handler => MasterController.Instance.MasterFeatureHandler.BoardWeekHandler;

    public static void SkipLessons()
    {
        foreach (var lesson in EventLessons.Where(Lessons.IsPending))
            Lessons.Skip(lesson);
    }

    public void OnClick()
    {
        Lessons.Finish(TutorialIndex.BoardEventIcon);
        PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
    }

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        _boardEntity = e.BoardEntity;
        Handler.HomeIcon = ButtonRectTransform;
        RestartLessons(_boardEntity);
        CalculateEvents();
    }

    public void OnEvent(MetaEvent.MetaEnabled e)
    {
        if (e.IsEnable)
            CalculateEvents();
    }

    // A hidden icon lies in an inactive part of the screen, where components get no ticks.
    void IUpdateable.Update()
    {
        if (!Live.IsHomeShown)
            return;
        if ((_elapsedTime += Time.Delta) >= PassSeconds)
            CalculateEvents();
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        MasterController.Instance?.MasterUpdateHandler.AddUpdatable(this);
    }

    protected override void OnDestroy()
    {
        MasterController.Instance?.MasterUpdateHandler.RemoveUpdatable(this);
        base.OnDestroy();
    }

    /// <summary>Lessons that were broken off halfway begin again with the first.</summary>
    private static void RestartLessons(BoardEntity player)
    {
        if (!EventLessons.All(player.IsTutorialStepCompleted) && EventLessons.Count(player.RemoveFromCompletedTutorials) > 0)
            EventBusRaiser.SaveBoard();
    }

    private void CalculateEvents()
    {
        _elapsedTime = 0;
        if (_boardEntity == null || !Handler.IsInitialized())
            return;
        Handler.WatchCalendar();
        if (
            Handler.GetFinishWaitingEventBoardConfigItem() is { } ended
            && !(Handler.GetTurnToTellOf(ended.Index) is { IsEventFinished: true } turn && turn.OwesFarewell())
        )
            Handler.RemoveFinishWaitingEvent();
        Handler.FindFinishWaitingBoardEvent(_boardEntity);
        Handler.FindActiveBoardEvent(_boardEntity);

        var eventData = Handler.GetCurrentEventData();
        if (eventData != null)
            Show(eventData);
        SetShown(eventData != null);
    }

    /// <summary>The icon stays as long as the game does, and meanwhile one event follows the other.</summary>
    private void Wear(EventData eventData)
    {
        if (_worn == eventData)
            return;
        _worn = eventData;
        Dressed.Dress(Node, eventData);
    }

    private void SetFigureIcon(EventData eventData)
    {
        Emblem.Sprite = eventData.Emblem;
        Emblem.Node.SetActive(eventData.IconAnimation == null);
        Figure.Node.SetActive(eventData.IconAnimation != null);
        if (eventData.IconAnimation is not { } name || Figure.Data?.Name == name)
            return;
        Figure.Data = FigureData.Get(name);
        Figure.Play(eventData.MetaIconAnimName, loop: true);
    }

    private void Show(EventData eventData)
    {
        Wear(eventData);
        SetFigureIcon(eventData);
        if (Handler.GetFinishWaitingEventBoardConfigItem() == null)
            Countdown.ArrangeCountdown(Handler.RemainingTime);
        else
        {
            Countdown.ArrangeFinished();
            Lessons.Finish(TutorialIndex.BoardEventIcon);
        }
    }
}
