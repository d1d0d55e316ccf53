/*
 * Animates one coin of a payment. It waits at scale 0 for its piece's delay, lowers the coin
 * counter by the piece's amount, flies along a bent path to the button's image and destroys its
 * node; the returned task ends after that, so a caller can wait for the flight.
 */
namespace RibbonRoom;

/// <summary>A coin that flies from the coin counter to the button that pays for a makeover task.</summary>
public sealed class FlyingPaymentCoin : Component
{
    private const float FlightSeconds = 0.5f,
        MaxPathOffsetX = 1.3f;

    public SpriteSheetAnimation CoinSpinAnimation = null!;

    public async Task FlyToPayButton(RewardPiece piece, Vector2 startPosition, Node targetCoinImage)
    {
        Node.WorldPosition = startPosition;
        Node.SetScale(0);
        await Async.Delay(piece.DelaySeconds, DestroyToken);
        CurrentGame.CurrencyCounters?.ShowCoinChange(-piece.Amount);
        CoinSpinAnimation.StartAnimation();

        var to = targetCoinImage.WorldPosition;
        // The bend lies 45% of the way along, pushed sideways by a random 0.2 to 1.3, so coins
        // spread out.
        var bend = Vector2.Lerp(startPosition, to, 0.45f) + new Vector2(Rng.PickInRangeForVisualEffect(0.2f, MaxPathOffsetX), 0);
        _ = Node.ScaleTo(1, FlightSeconds / 3).SetEase(Ease.OutBack);
        await Node.FollowPath([bend, to], FlightSeconds).SetEase(Ease.InSine).WaitForEnd(DestroyToken);

        var isEverySecondCoin = piece.Index % 2 == 0;
        if (isEverySecondCoin)
            SoundEffects.Play(SoundController.Sounds.CollectCoin);
        VisualEffects.Play("HitBurst", to);
        Node.Destroy();
    }
}
