/*
 * Flies one coin from the counter to the image on the button. The coin waits at scale 0 for its
 * delay, takes its share off the counter as it starts and destroys its node at the end, so
 * awaiting Fly means awaiting the whole flight.
 */
namespace RibbonRoom;

/// <summary>One coin of a task's price, on its way from the counter into the button.</summary>
public sealed class MetaAnimatedCollectableController : Component
{
    private const float FlightSeconds = 0.5f,
        Swerve = 1.3f;

    public SpriteSheetAnimation CoinAnimation = null!;

    public async Task Fly(RewardPiece piece, Vector2 from, Node targetCoinImage)
    {
        Node.WorldPosition = from;
        Node.SetScale(0);
        await Async.Delay(piece.Delay, Life);
        CurrentGame.Counters?.LandCoins(-piece.Amount);
        CoinAnimation.StartAnimation();

        var to = targetCoinImage.WorldPosition;
        var bend = Vector2.Lerp(from, to, 0.45f) + new Vector2(Rng.Cosmetic(0.2f, Swerve), 0);
        _ = Node.ScaleTo(1, FlightSeconds / 3).With(Ease.OutBack);
        await Node.FollowPath([bend, to], FlightSeconds).With(Ease.InSine).Wait(Life);

        // Coins 0, 2, 4 and so on make a sound, which halves the sounds of a dense stream.
        if (piece.Index % 2 == 0)
            SoundRaiser.Raise(SoundController.Sounds.CollectCoin);
        Effects.Play("HitBurst", to);
        Node.Destroy();
    }
}
