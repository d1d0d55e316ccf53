namespace RibbonRoom;

/// <summary>The book comes up over the Home button, catches the cards that the player has just got, and closes.</summary>
public sealed class CardCollectionBoardClaimIconController : GameplayFeatureIcon
{
    private const float FlightSeconds = 0.5f,
        RestSeconds = 0.07f;

    /// <summary>By how much a card waits for each cell that it lies above the lowest.</summary>
    private const float SecondsPerCell = 0.05f;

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
        float lowest = Album.FlyingCards.Select(card => card.WorldPosition.Y).DefaultIfEmpty().Min(),
            longest = 0;
        foreach (var card in Album.FlyingCards)
        {
            float delay = SecondsPerCell * (card.WorldPosition.Y - lowest);
            longest = Math.Max(longest, delay);
            Fly(card, delay);
        }
        await Async.Delay(FlightSeconds + longest + RestSeconds, Life);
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
