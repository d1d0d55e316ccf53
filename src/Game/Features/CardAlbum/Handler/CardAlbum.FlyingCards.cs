namespace RibbonRoom;

// The cards of a closing popup fly to the album's icon.
public sealed partial class CardAlbum
{
    private const float MaxCardFlightSeconds = 6;

    internal List<Node> FlyingCards { get; private set; } = [];

    /// <summary>Flies the cards of a closing popup to the album, and then shows the rewards of completed pages.</summary>
    internal async Task FlyCardsToAlbum(IEnumerable<Node> cards)
    {
        // No popup may open automatically between the flight of the cards and the popups with the rewards.
        using (InputBlocker.BlockAutomaticActions())
        {
            FlyingCards = [.. cards];
            await Async.WaitUntil(HasAlbumIconClearedFlyingCards, timeoutSeconds: MaxCardFlightSeconds);
            // If the album's icon was removed together with its screen, the cards must be destroyed here.
            FlyingCards.ForEach(card => card.Destroy());
            FlyingCards = [];
        }
        // Does not wait for popups that are still due on the home screen, so the rewards appear before them.
        await Async.WaitUntil(() => !PopupManager.IsAnyPopupActive());
        ShowPageAndAlbumCompletionRewards();

        bool HasAlbumIconClearedFlyingCards() => FlyingCards.Count == 0;
    }
}
