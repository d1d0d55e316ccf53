/*
 * Fills the home screen's bar from the player's board, and ignores event boards, so the bar keeps
 * its own board data while one is played.
 */
namespace RibbonRoom;

public class HomeTopBar : TopBarController, IEventReceiver<BoardEvents.BoardInitialized>
{
    public override bool IsOnHomeScreen => true;

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        if (e.IsEventBoard)
            return;
        SetRewardFlightTargets();
        PlayerAvatar!.Initialize(e.CurrentLevelRow, e.PlayerSave, e.BoardData);
        Initialize(e, boardWeekEntity: null);
    }

    /// <summary>
    /// Coins play the stars for each landed piece, the other currencies for every second one.
    /// </summary>
    protected override int GetLandedPiecesPerStarBurst(CounterKind currency) => currency == CounterKind.Coin ? 1 : 2;
}
