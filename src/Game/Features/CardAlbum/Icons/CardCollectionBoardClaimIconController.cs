namespace RibbonRoom.TimedFeatures;

/// <summary>The book comes up over the Home button, catches the cards that the player has just got, and closes.</summary>
public sealed class CardCollectionBoardClaimIconController : GameplayFeatureIcon
{
    private const float FlightSeconds = 0.5f,
        Gap = 0.07f;

    public Figure Book = null!;

    private CardCollectionHandler Album => (CardCollectionHandler)Feature!;

    protected override void OnStart()
    {
        base.OnStart();
        Catch().Forget();
    }

    private async Task Catch()
    {
        Book.Play("OPEN");
        await Async.Delay(0.3f, Life);
        SoundRaiser.Raise(SoundController.Sounds.CardCollectionCardMetaThrow);
        // The lowest row leaves first.
        var cards = Album.FlyingCards.OrderBy(card => card.WorldPosition.Y).ToList();
        foreach (var (i, card) in cards.Index())
            Fly(card, i * Gap);
        await Async.Delay(FlightSeconds + Gap * cards.Count, Life);
        await Book.PlayOnce("CLOSE");
        Album.FlyingCards.Clear();
    }

    private void Fly(Node card, float delay)
    {
        card.Jump(Node.WorldPosition, 0.8f, 1, FlightSeconds).Delay(delay);
        card.Rotate(-30, FlightSeconds).Delay(delay);
        card.ScaleTo(0.12f * card.Scale.X, FlightSeconds)
            .With(Ease.InQuad)
            .Delay(delay)
            .OnComplete(() =>
            {
                card.Destroy();
                Book.Play("HIT");
            });
    }
}
