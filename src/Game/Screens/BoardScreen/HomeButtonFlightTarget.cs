namespace RibbonRoom;

/// <summary>Makes the home button the target of rewards that cannot be used on this board.</summary>
public class HomeButtonFlightTarget : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public void OnEvent(BoardEvents.BoardInitialized e) => CurrentGame.RewardFlights.FlightTargets.SetBoardHomeButton(Node);
}
