/*
 * Sets itself up whenever a board other than an event's is initialised, claiming the flight
 * targets and passing no event, so its energy counter starts from the player's own energy.
 */
namespace RibbonRoom;

/// <summary>The home screen's top bar.</summary>
public class MetaCollectableController : BaseCollectableController, IEventReceiver<BoardEvent.InitializeBoard>
{
    public override bool IsMeta => true;

    public void OnEvent(BoardEvent.InitializeBoard e)
    {
        if (e.IsEventBoard)
            return;
        SetAnimationTargets();
        AvatarButtonController!.Initialize(e.LevelData, e.BoardEntity, e.BoardData);
        Initialize(e, eventEntity: null);
    }

    protected override int LandingsPerStars(CounterKind currency) => currency == CounterKind.Coin ? 1 : 2;
}
