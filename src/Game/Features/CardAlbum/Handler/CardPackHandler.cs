namespace RibbonRoom;

/// <summary>Handles the opened pack or joker, and the saved data of all packs and jokers.</summary>
public sealed partial class CardPackHandler(PlayerSave player, CardAlbum handler)
{
    private readonly RandomCardPicker _cardPicker = new(handler.AlbumConfig, handler.AlbumEntity);
    private WonItemEntity? _clickedPackOrJoker;

    public List<AlbumCard> CardsInPack { get; } = [];

    public NormalCardPackConfig OpenedPack { get; private set; } = null!;

    internal bool IsPackOpen => _clickedPackOrJoker is { } pack && !ItemSetIDs.IsJoker(pack.SetID);

    private CardCollectionAlbumEntity AlbumEntity => handler.AlbumEntity;

    private CardPackConfig PackConfig => handler.AlbumConfig.CardPackData;

    /// <summary>Clears the saved data at the position of a new pack or joker, because an earlier pack may have left data there.</summary>
    public void OnPackAddedToRewardsArea(ItemInfo item)
    {
        int topPosition = player.User.ActiveRewards.Count(IsPackOrJoker);
        if (ItemSetIDs.IsJoker(item.SetID))
            GetOrAddSavedPackOrJoker(AlbumEntity.RewardJokerPacks, topPosition).EndTime = 0;
        else
            GetOrAddSavedPackOrJoker(AlbumEntity.RewardCardPacks, topPosition).Cards = [];
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Opens the topmost pack or joker of this kind in the rewards area. A pack that was opened before contains the same cards again.
    /// </summary>
    /// <returns>False if the config does not contain the item.</returns>
    public bool TryOpenPackOrJoker(ItemInfo item)
    {
        _clickedPackOrJoker = player.User.ActiveRewards.FindLast(reward => reward.SetID == item.SetID && reward.Level == item.Level);
        if (_clickedPackOrJoker == null)
            return false;
        if (ItemSetIDs.IsJoker(item.SetID))
            return TryOpenJoker(item);
        var pack = PackConfig.GetNormalCardPack(item);
        if (pack == null)
            return false;
        OpenedPack = pack;
        CardsInPack.Clear();
        CardsInPack.AddRange(LoadSavedCardsOfPack(_clickedPackOrJoker));
        var isOpenedForFirstTime = CardsInPack.Count == 0;
        if (isOpenedForFirstTime)
            PickAndSaveCardsInPack();
        EventRaiser.RequestPlayerDataSave();
        return true;
    }

    private List<AlbumCard> LoadSavedCardsOfPack(WonItemEntity reward)
    {
        List<AlbumCard> cards = [];
        var savedPack = GetOrAddSavedPackOrJoker(AlbumEntity.RewardCardPacks, GetPositionAmongPacksAndJokers(reward));
        foreach (var savedCard in savedPack.Cards)
        {
            var card = handler.AlbumConfig.GetCardConfig(savedCard.CategoryID, savedCard.CardID);
            if (card != null)
                cards.Add(AlbumCard.Create(savedCard.CategoryID, card, AlbumEntity));
        }
        return cards;
    }

    private static bool IsPackOrJoker(WonItemEntity reward) => CardAlbumManager.IsCardPackOrJoker(new(reward.SetID, reward.Level));

    private static T GetOrAddSavedPackOrJoker<T>(List<T> savedPacksOrJokers, int position)
        where T : ISavedCardPackOrJoker, new()
    {
        var savedPack = savedPacksOrJokers.Find(record => record.Index == position);
        if (savedPack == null)
        {
            savedPack = new() { Index = position };
            savedPacksOrJokers.Add(savedPack);
        }
        return savedPack;
    }

    private void PickAndSaveCardsInPack()
    {
        _cardPicker.PickCards(OpenedPack, CardsInPack);
        var savedPack = GetOrAddSavedPackOrJoker(AlbumEntity.RewardCardPacks, GetPositionAmongPacksAndJokers(_clickedPackOrJoker!));
        savedPack.Cards = CardsInPack.ConvertAll(card => new SavedPackCard { CategoryID = card.PageId, CardID = card.ID });
    }
}
