namespace RibbonRoom;

/// <summary>Makes the home button the goal of rewards that have no place on this board.</summary>
public class GameplayBackButtonController : BaseSubscriber, IEventReceiver<BoardEvent.InitializeBoard>
{
    public void OnEvent(BoardEvent.InitializeBoard e) => MasterController.Instance.Flights.AnimationEndTargets.SetBackButton(Node);
}
