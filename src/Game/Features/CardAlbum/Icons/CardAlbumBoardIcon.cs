namespace RibbonRoom;

/// <summary>The book comes up over the Home button, catches the cards that the player has just got, and closes.</summary>
public sealed class CardAlbumBoardIcon : BoardFeatureIcon
{
    private const float FlightSeconds = 0.5f,
        ClosingDelaySeconds = 0.07f;

    /// <summary>By how much a card waits for each cell that it lies above the lowest.</summary>
    private const float DelaySecondsPerCell = 0.05f;

    public Figure BookFigure = null!;

    private CardAlbumHandler Album => (CardAlbumHandler)Feature!;

    protected override void OnStart()
    {
        base.OnStart();
        CatchFlyingCards().FireAndForget();
    }

    private async Task CatchFlyingCards()
    {
        BookFigure.PlayClip("OPEN");
        await Async.Delay(0.3f, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardMetaThrow);
        // The lowest row leaves first.
        float lowestY = Album.FlyingCards.Select(card => card.WorldPosition.Y).DefaultIfEmpty().Min();
        float longestDelay = 0;
        foreach (var card in Album.FlyingCards)
        {
            float delay = DelaySecondsPerCell * (card.WorldPosition.Y - lowestY);
            longestDelay = Math.Max(longestDelay, delay);
            FlyCardToBook(card, delay);
        }
        await Async.Delay(FlightSeconds + longestDelay + ClosingDelaySeconds, DestroyToken);
        await BookFigure.PlayClipToEnd("CLOSE");
        Album.FlyingCards.Clear();
    }

    private void FlyCardToBook(Node card, float delay)
    {
        card.Jump(Node.WorldPosition, 0.8f, 1, FlightSeconds).SetDelay(delay);
        card.Rotate(-30, FlightSeconds).SetDelay(delay);
        card.ScaleTo(0.12f * card.Scale.X, FlightSeconds)
            .SetEase(Ease.InQuad)
            .SetDelay(delay)
            .OnComplete(() =>
            {
                card.Destroy();
                BookFigure.PlayClip("HIT");
            });
    }
}
