namespace RibbonRoom;

/// <summary>Forwards experience and level-ups to the handler of the current board.</summary>
public partial class LevelUpController
    : GameComponent,
        IEventReceiver<PlayerDataEvents.XpAddedWithinLevel>,
        IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
        IEventReceiver<HomeScreenEvents.HomeScreenToggled>
{
    private MainBoardLevelUpHandler _mainBoardLevelUpHandler = null!;
    private BoardWeekLevelUpHandler _boardWeekLevelUpHandler = null!;
    private BoardWeekEntity? _boardWeekEntity;

    private LevelUpHandlerBase ActiveLevelUpHandler => GetLevelUpHandler(_boardWeekEntity);

    private static bool IsLevelUpPending => CurrentGame.Player!.User.IsLevelUpPending();

    protected override void OnCreate()
    {
        base.OnCreate();
        _mainBoardLevelUpHandler = new(DestroyToken);
        _boardWeekLevelUpHandler = new(DestroyToken);
    }

    public void Initialize(LevelTableRow levelRow, BoardData boardData, BoardWeekEntity? boardWeekEntity)
    {
        _boardWeekEntity = boardWeekEntity;
        ActiveLevelUpHandler.Initialize(levelRow, boardData, boardWeekEntity);
    }

    public bool IsForEventBoard() => _boardWeekEntity != null;

    /// <summary>Starts the new level, and grants what the chest of the completed level contains besides currencies.</summary>
    public void OnLevelUpPopupClosed(LevelUpChest chest) => ActiveLevelUpHandler.OnLevelUpPopupClosed(chest);

    /// <summary>Opens the chest of a completed level on the main board. The chests of event boards open automatically.</summary>
    public void OpenLevelUpPopup()
    {
        if (!IsForEventBoard() && CurrentGame.Player!.User.FindPendingChest() is { } chest)
            BoardSceneController.Instance?.ScreenNavigator.ShowLevelUp(chest);
    }

    /// <summary>Waits until the player is idle, then opens the chest of a completed level.</summary>
    public async Task OpenLevelUpPopupWhenIdle()
    {
        await Async.WaitUntil(
            () => !IsLevelUpPending || (ScreenIdleCheck.IsScreenIdleWithoutPopup && !CurrentGame.RewardFlights.AreRewardsFlying),
            DestroyToken
        );
        if (IsLevelUpPending)
            OpenLevelUpPopup();
    }

    public void OnEvent(PlayerDataEvents.XpAddedWithinLevel e) => ActiveLevelUpHandler.OnXPAddedWithinLevel(e);

    public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) => GetLevelUpHandler(e.EventEntity).OnLevelIncreased(e);

    public void OnEvent(HomeScreenEvents.HomeScreenToggled e)
    {
        if (e.IsHomeScreenOpen && !IsForEventBoard())
            XpBars.ShowXP(e.PlayerSave.User);
    }

    private LevelUpHandlerBase GetLevelUpHandler(BoardWeekEntity? boardWeekEntity) =>
        boardWeekEntity == null ? _mainBoardLevelUpHandler : _boardWeekLevelUpHandler;
}
