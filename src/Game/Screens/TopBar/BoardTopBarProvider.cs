/*
 * When a board is initialized, points the reward flights at this bar's counters, and then fills
 * the bar, the avatar and the level-up controller from the same event.
 */
namespace RibbonRoom;

/// <summary>Provides and initializes the top bar of the current board.</summary>
public class BoardTopBarProvider : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public BoardTopBar BoardTopBar = null!;

    public BoardTopBar ActiveTopBar => BoardTopBar;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        var topBar = ActiveTopBar;
        var avatar = topBar.PlayerAvatar;
        CurrentGame.RewardFlights.FlightTargets.SetBoardCounters(
            topBar.CoinImage.Node,
            topBar.GemImage.Node,
            topBar.EnergyImage.Node,
            avatar?.XPBarBackground.Node
        );
        topBar.InitializeForBoard(e);

        var savedBoard = (ISavedBoard?)e.EventEntity ?? e.PlayerSave;
        // A pending chest that carries a level row takes precedence over the current row. The
        // avatar and the level-up controller must get the same result.
        var level = savedBoard.FindPendingChest()?.NewLevelRow ?? e.CurrentLevelRow;
        if (e.BoardData.UsesEventEnergy())
            topBar.EnergyImage.Sprite = e.BoardData.EnergyTopUI;
        avatar?.Initialize(level, e.PlayerSave, e.BoardData);
        CurrentGame.LevelUpController?.Initialize(level, e.BoardData, e.EventEntity);
    }
}
