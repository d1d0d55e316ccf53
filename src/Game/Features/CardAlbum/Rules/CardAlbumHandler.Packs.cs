namespace RibbonRoom;

// Packs and jokers are opened where they lie, above the main board.
public sealed partial class CardAlbumHandler : IRewardsAreaItemHandler
{
    private const float MaxFlightSeconds = 6;

    /// <summary>Cards on their way from a popup to the book; the icon over the Home button comes for them.</summary>
    internal List<Node> FlyingCards { get; private set; } = [];

    /// <summary>She can open it within a day, and packs wait for it.</summary>
    internal bool CanStartWithinOneDay =>
        _content.IsAvailable
        && !IsAlbumFinished
        && _player.User.Level >= AlbumConfig.UnlockLevel
        && AlbumConfig.StartTime < DateUtils.GetCurrentMilliseconds() + DateUtils.OneDayInMilliSeconds;

    public void OnRewardsAreaItemClicked(ItemInfo itemInfo)
    {
        if (!IsActive || !IsCurrentAlbum)
            return;
        if (!PackHandler.TryOpen(itemInfo))
            PackHandler.ConvertUnknownPack();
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
            // The texts of older albums tell the number, too.
            GetText("key_card_pack_item_bubble_info", config.PackRewards.Count),
            config.PackRewards.Count,
            config.GetGuaranteedStarCount()
        );
    }

    /// <summary>Takes the cards from a popup that closes. When they are in the book, its full pages are celebrated.</summary>
    internal async Task FlyCardsToAlbum(IEnumerable<Node> cards)
    {
        // Nothing comes by itself between the cards and what they have completed.
        using (ScreenInput.BlockAutomaticActions())
        {
            FlyingCards = [.. cards];
            await Async.WaitUntil(() => FlyingCards.Count == 0, MaxFlightSeconds);
            // The screen may have gone with them.
            FlyingCards.ForEach(card => card.Destroy());
            FlyingCards = [];
        }
        // They come before whatever waits for her at home.
        await Async.WaitUntil(() => !PopupManager.IsAnyPopupActive());
        ShowCompletionRewards();
    }
}
