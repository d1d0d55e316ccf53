/*
 * Scatters one piece of a currency amount, waits out its delay, flies it to the counter and adds
 * its share there on landing.
 */
namespace RibbonRoom;

/// <summary>A flying piece of a currency reward. All pieces of the reward scatter, and then fly to the counter together.</summary>
public sealed class FlyingCurrencyPiece : FlyingObject, IEventReceiver<RewardAnimationEvents.CurrencyPiecesLaunched>
{
    public AnimationPreset ScatterAnimation = null!;
    public AnimationPreset FlyAnimation = null!;

    private bool _wasLaunchEventRaised;

    public void OnEvent(RewardAnimationEvents.CurrencyPiecesLaunched e) => _wasLaunchEventRaised = true;

    public void Initialize(CurrencyKind currency, FlyingRewardPiece piece, Node target, bool isAtHome)
    {
        // Set before the flight starts, so that OnDestroy can still credit the amount if the piece
        // is destroyed early. A normal landing clears it first, which prevents paying twice.
        SetCarriedCurrency(currency, piece.Amount);
        ShowCurrencyPiece(currency.Sprite);
        StartFlight(
            async () =>
            {
                await PlayAnimation(ScatterAnimation, GetRandomNearbyPosition(0.5f));
                // A piece that has already received this event from another one does not raise it
                // again.
                if (!_wasLaunchEventRaised)
                    EventBus<RewardAnimationEvents.CurrencyPiecesLaunched>.Raise(new());
                await Wait(piece.DelaySeconds);
                await FlyTo(target, FlyAnimation);
            },
            () => CurrencyCounterUpdater.AddToCounterWithSound(currency, piece.Amount, isAtHome, piece.IsLast)
        );
    }
}
