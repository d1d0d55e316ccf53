namespace RibbonRoom;

// Packs and jokers are opened where they lie, above the main board.
public sealed partial class CardCollectionHandler : INonSpawnableBoardItemHandler
{
    private const float LongestFlight = 6;

    /// <summary>Cards on their way from a popup to the book; the icon over the Home button comes for them.</summary>
    internal List<Node> FlyingCards { get; private set; } = [];

    /// <summary>She can open it within a day, and packs wait for it.</summary>
    internal bool WillTakePacks =>
        _content.IsHere
        && !IsCollectionFinished
        && _player.User.Level >= Album.UnlockLevel
        && Album.StartTime < DateUtils.CurrentMillisecond() + DateUtils.OneDayInMilliSeconds;

    public void OnNonSpawnableBoardItemClick(ItemInfo itemInfo)
    {
        if (!IsActive || !IsShown)
            return;
        if (!CardPackRewardController.Open(itemInfo))
            CardPackRewardController.ExchangeUnknown();
        else if (ItemSetIDs.IsJoker(itemInfo.SetID))
            PopupManager.Open<CardCollectionJokerRewardPopup>(popup => popup.Initialize(this));
        else
            PopupManager.Open<CardCollectionCardPackRewardPopup>(popup => popup.Initialize(this));
    }

    public CardPackBubbleInfo? GetCardPackBubbleInfo(ItemInfo pack) =>
        Album.CardPackData.GetNormalCardPack(pack) is { } known && pack.SetID is ItemSetIDs.CardPack or ItemSetIDs.ShinyCardPack
            ? new CardPackBubbleInfo(
                pack,
                Localizer.Text($"key_item_{known.ItemSetIDLevel}"),
                // The texts of older albums tell the number, too.
                Text("key_card_pack_item_bubble_info", known.PackRewards.Count),
                known.PackRewards.Count,
                known.GetPackItemMaxStarReward()
            )
            : null;

    /// <summary>Takes the cards from a popup that closes. When they are in the book, its full pages are celebrated.</summary>
    internal async Task BringHome(IEnumerable<Node> cards)
    {
        // Nothing comes by itself between the cards and what they have completed.
        using (ScreenInput.Show())
        {
            FlyingCards = [.. cards];
            await Async.Until(() => FlyingCards.Count == 0, LongestFlight);
            // The screen may have gone with them.
            FlyingCards.ForEach(card => card.Destroy());
            FlyingCards = [];
        }
        // They come before whatever waits for her at home.
        await Async.Until(() => !PopupManager.IsAnyPopupActive());
        CelebrateFullPages();
    }
}
