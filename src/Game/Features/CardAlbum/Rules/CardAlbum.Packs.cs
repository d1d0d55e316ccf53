namespace RibbonRoom;

// Packs and jokers are opened in the rewards area above the main board.
public sealed partial class CardAlbum : IFeatureWithRewardsAreaItems
{
    private const float MaxCardFlightSeconds = 6;

    /// <summary>Cards that fly from a popup to the album's icon.</summary>
    internal List<Node> FlyingCards { get; private set; } = [];

    /// <summary>True if this album can start within a day. The player's packs are then kept for it.</summary>
    internal bool CanStartWithinOneDay =>
        _content.IsAvailable
        && !IsAlbumFinished
        && _player.User.Level >= AlbumConfig.UnlockLevel
        && AlbumConfig.StartTime < DateUtils.GetCurrentUnixMilliseconds() + DateUtils.MsPerDay;

    public void OnRewardsAreaItemClicked(ItemInfo itemInfo)
    {
        if (!IsActive || !IsCurrentAlbum)
            return;
        var isMissingInConfig = !CardPackHandler.TryOpenPackOrJoker(itemInfo);
        if (isMissingInConfig)
            CardPackHandler.ReplaceClickedPackMissingInConfig();
        else if (ItemSetIDs.IsJoker(itemInfo.SetID))
            PopupManager.Open<CardAlbumJokerPopup>(popup => popup.Initialize(this));
        else
            PopupManager.Open<CardPackOpeningPopup>(popup => popup.Initialize(this));
    }

    public CardPackTooltipContent? GetCardPackTooltipContent(ItemInfo pack)
    {
        if (pack.SetID is not (ItemSetIDs.CardPack or ItemSetIDs.ShinyCardPack))
            return null;
        var config = AlbumConfig.CardPackData.GetNormalCardPack(pack);
        if (config == null)
            return null;
        return new(
            pack,
            Localizer.GetText($"key_item_{config.ItemSetIDLevel}"),
            // The texts of older albums contain the number of cards.
            GetAlbumText("key_card_pack_item_bubble_info", config.PackRewards.Count),
            config.PackRewards.Count,
            config.GetHighestGuaranteedStarCount()
        );
    }

    /// <summary>Flies the cards of a closing popup to the album, and then shows the rewards of completed pages.</summary>
    internal async Task FlyCardsToAlbum(IEnumerable<Node> cards)
    {
        // No popup may open automatically between the flight of the cards and their rewards.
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
