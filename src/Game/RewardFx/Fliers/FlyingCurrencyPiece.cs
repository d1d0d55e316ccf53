namespace RibbonRoom;

/// <summary>A piece of a currency on its way. The pieces scatter, and the first to settle sends them all off.</summary>
public sealed class FlyingCurrencyPiece : FlyingObject, IEventReceiver<AnimationEvent.MoveDispersedCurrency>
{
    public AnimationLoop ArrivalSequence = null!;
    public AnimationLoop MoveSequence = null!;

    private bool _moving;

    public void OnEvent(AnimationEvent.MoveDispersedCurrency e) => _moving = true;

    public void Initialize(CounterCurrency pocket, RewardPiece piece, Node target, bool isAtHome)
    {
        Carry(pocket, piece.Amount);
        ShowPiece(pocket.Sprite);
        Launch(
            async () =>
            {
                await Play(ArrivalSequence, Scattered(0.5f));
                if (!_moving)
                    EventBus<AnimationEvent.MoveDispersedCurrency>.Raise(new());
                await Pause(piece.Delay);
                await FlyTo(target, MoveSequence);
            },
            () => CurrencyArrival.Land(pocket, piece.Amount, isAtHome, piece.IsLast)
        );
    }
}
