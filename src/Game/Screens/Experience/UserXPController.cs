namespace RibbonRoom;

/// <summary>Routes experience and level-ups to the controller of the board that is played.</summary>
public partial class UserXPController
    : SceneService<UserXPController>,
        IEventReceiver<CanvasEvent.DismissLevelUpPopup>,
        IEventReceiver<EntityUpdateEvent.LevelXPUpdate>,
        IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<TaskEvent.LevelUpDismissed>,
        IEventReceiver<MetaEvent.MetaEnabled>
{
    private DefaultBoardXPController _defaultBoardController = null!;
    private BoardWeekXPController _boardEventController = null!;
    private EventEntity? _eventEntity;

    private BaseXPController ActiveController => ControllerOf(_eventEntity);

    private static bool IsChestWaiting => CurrentGame.Player?.User.TempLevelUpPopupInfo is { Set: true, PrePopup: true };

    protected override void OnCreate()
    {
        base.OnCreate();
        _defaultBoardController = new(Life);
        _boardEventController = new(Life);
    }

    public void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity)
    {
        _eventEntity = eventEntity;
        ActiveController.Initialize(levelItem, boardData, eventEntity);
    }

    public bool IsEventScene() => _eventEntity != null;

    public void ProcessLevelUpdateEntity(EntityUpdateEvent.LevelUpdateEntity e) => ControllerOf(e.EventEntity).ProcessLevelUpdateEntity(e);

    /// <summary>Opens the chest that waits for the player. An event board opens its chest by itself.</summary>
    public void OpenLevelUpPopup()
    {
        var waiting = CurrentGame.Player!.User.TempLevelUpPopupInfo;
        if (!IsEventScene() && waiting is { TempLevelUpReward: { } reward, NewLevelData: { } level })
            SceneController.Instance?.ScreenNavigator.ShowLevelUp(new(reward, level, IsEvent: false));
    }

    /// <summary>For experience that was not earned on the board: it may have completed the level amid a visit to the shop.</summary>
    public async Task OpenWaitingChest()
    {
        await Async.Until(() => !IsChestWaiting || (PlayerActivity.IsFree && !MasterController.Instance.Flights.Animating), Life);
        if (IsChestWaiting)
            OpenLevelUpPopup();
    }

    public void OnEvent(CanvasEvent.DismissLevelUpPopup e) => ActiveController.DismissLevelUpPopup(e);

    public void OnEvent(EntityUpdateEvent.LevelXPUpdate e) => ActiveController.ProcessXPUpdate(e);

    public void OnEvent(TaskEvent.LevelUpDismissed e) => ActiveController.ProcessLevelUpdateUI();

    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        if (!IsEventScene())
            ActiveController.ProcessLevelUpdateUI();
    }

    public void OnEvent(MetaEvent.MetaEnabled e)
    {
        if (e.IsEnable && !IsEventScene())
            XpBars.Reset(e.BoardEntity.User);
    }

    private BaseXPController ControllerOf(EventEntity? eventEntity) =>
        eventEntity == null ? _defaultBoardController : _boardEventController;
}
