namespace RibbonRoom;

/// <summary>A closed album that appears over the home button and catches the player's new cards.</summary>
public sealed class CardAlbumBoardIcon : BoardFeatureIcon
{
    private const float CardFlightSeconds = 0.5f,
        AlbumCloseDelaySeconds = 0.07f;

    /// <summary>Cards that are higher on the screen start later. This is the delay for each unit of height above the lowest card.</summary>
    private const float FlightDelaySecondsPerUnitOfHeight = 0.05f;

    public Figure AlbumFigure = null!;

    private CardAlbum Album => (CardAlbum)Feature!;

    protected override void OnStart()
    {
        base.OnStart();
        FlyCardsIntoAlbum().FireAndForget();
    }

    private async Task FlyCardsIntoAlbum()
    {
        AlbumFigure.PlayClip("OPEN");
        await Async.Delay(0.3f, DestroyToken);
        SoundEffects.Play(SoundController.Sounds.CardCollectionCardMetaThrow);
        float longestDelay = StartCardFlightsAndGetLongestDelay();
        await Async.Delay(CardFlightSeconds + longestDelay + AlbumCloseDelaySeconds, DestroyToken);
        await AlbumFigure.PlayClipToEnd("CLOSE");
        // The album shows the rewards of completed pages only when its list of flying cards is empty.
        Album.FlyingCards.Clear();
    }

    /// <returns>The longest delay before a card starts to fly.</returns>
    private float StartCardFlightsAndGetLongestDelay()
    {
        float lowestY = Album.FlyingCards.Select(card => card.WorldPosition.Y).DefaultIfEmpty().Min();
        float longestDelay = 0;
        foreach (var card in Album.FlyingCards)
        {
            float delay = FlightDelaySecondsPerUnitOfHeight * (card.WorldPosition.Y - lowestY);
            longestDelay = Math.Max(longestDelay, delay);
            FlyCardToAlbum(card, delay);
        }
        return longestDelay;
    }

    private void FlyCardToAlbum(Node card, float delaySeconds)
    {
        card.Jump(Node.WorldPosition, 0.8f, 1, CardFlightSeconds).SetDelay(delaySeconds);
        card.RotateTo(-30, CardFlightSeconds).SetDelay(delaySeconds);
        card.ScaleTo(0.12f * card.Scale.X, CardFlightSeconds)
            .SetEase(Ease.InQuad)
            .SetDelay(delaySeconds)
            .OnComplete(() =>
            {
                card.Destroy();
                AlbumFigure.PlayClip("HIT");
            });
    }
}
