/*
 * Routes XP, level and popup events to one of two controllers, one for the main board and one for
 * board weeks. Both are created in OnCreate, so Initialize must come later; it records the event
 * entity, and a null entity means the main board. It also opens the chest popup for main board
 * levels, at once or when the player is idle, and redraws the XP bars when the home screen
 * appears.
 */
namespace RibbonRoom;

/// <summary>Forwards experience and level-ups to the controller of the current board.</summary>
public partial class UserXPController
    : SceneService<UserXPController>,
        IEventReceiver<CanvasEvents.LevelUpPopupClosed>,
        IEventReceiver<EntityUpdateEvents.LevelXpChanged>,
        IEventReceiver<CameraEvents.CameraChangedRequest>,
        IEventReceiver<TaskEvents.LevelUpClosed>,
        IEventReceiver<MetaEvents.HomeScreenToggled>
{
    private MainBoardXPController _mainBoardController = null!;
    private BoardWeekXPController _boardWeekController = null!;
    private EventEntity? _eventEntity;

    private BaseXPController ActiveController => GetController(_eventEntity);

    /// <summary>
    /// False without a player, and when the stored popup info lacks either flag.
    /// </summary>
    private static bool IsLevelUpChestPending => CurrentGame.Player?.User.TempLevelUpPopupInfo is { Set: true, PrePopup: true };

    protected override void OnCreate()
    {
        base.OnCreate();
        _mainBoardController = new(DestroyToken);
        _boardWeekController = new(DestroyToken);
    }

    public void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity)
    {
        // Assigned first because ActiveController chooses by this field; the other way round, the
        // previous board's controller would be initialized.
        _eventEntity = eventEntity;
        ActiveController.Initialize(levelItem, boardData, eventEntity);
    }

    public bool IsForEventBoard() => _eventEntity != null;

    /// <summary>
    /// Chosen by the event's own entity and not by the field, so the level-up reaches the board it
    /// belongs to even if another was initialized last.
    /// </summary>
    public void OnLevelCompleted(EntityUpdateEvents.LevelIncreased e) => GetController(e.EventEntity).OnLevelCompleted(e);

    /// <summary>Opens the chest of a completed level. Event boards open theirs automatically.</summary>
    public void OpenLevelUpPopup()
    {
        var waiting = CurrentGame.Player!.User.TempLevelUpPopupInfo;
        // Needs both the reward and the new level's row; if either is null, nothing opens.
        if (!IsForEventBoard() && waiting is { TempLevelUpReward: { } reward, NewLevelData: { } level })
            SceneController.Instance?.ScreenNavigator.ShowLevelUp(new(reward, level, IsFromEventBoard: false));
    }

    /// <summary>
    /// Waits until the player is idle, then opens the chest of a completed level. Used for experience that was not earned on the board,
    /// such as a purchase in the shop.
    /// </summary>
    public async Task OpenPendingChestWhenIdle()
    {
        // The wait also ends when the chest stops pending, for instance because it was opened
        // another way, which is why the flag is tested again afterwards.
        await Async.WaitUntil(
            () =>
                !IsLevelUpChestPending || (PlayerActivity.IsIdleWithoutPopup && !MasterController.Instance.RewardFlights.AreRewardsFlying),
            DestroyToken
        );
        if (IsLevelUpChestPending)
            OpenLevelUpPopup();
    }

    public void OnEvent(CanvasEvents.LevelUpPopupClosed e) => ActiveController.OnLevelUpPopupDismissed(e);

    public void OnEvent(EntityUpdateEvents.LevelXpChanged e) => ActiveController.OnXPUpdated(e);

    public void OnEvent(TaskEvents.LevelUpClosed e) => ActiveController.ShowNewLevel();

    public void OnEvent(CameraEvents.CameraChangedRequest e)
    {
        // A camera change reveals the new level for the main board; an event board waits for
        // LevelUpClosed.
        if (!IsForEventBoard())
            ActiveController.ShowNewLevel();
    }

    public void OnEvent(MetaEvents.HomeScreenToggled e)
    {
        if (e.IsEnabled && !IsForEventBoard())
            XpBars.ShowXP(e.BoardEntity.User);
    }

    private BaseXPController GetController(EventEntity? eventEntity) => eventEntity == null ? _mainBoardController : _boardWeekController;
}
