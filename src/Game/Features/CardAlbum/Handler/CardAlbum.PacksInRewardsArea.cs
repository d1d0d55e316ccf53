namespace RibbonRoom;

// Packs and jokers are opened in the rewards area above the main board.
public sealed partial class CardAlbum : IFeatureWithRewardsAreaItems
{
    /// <summary>True if this album can start within a day. The player then keeps unopened packs until it starts.</summary>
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
}
