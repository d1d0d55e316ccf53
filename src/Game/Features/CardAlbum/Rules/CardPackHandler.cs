namespace RibbonRoom;

/// <summary>Handles the opened pack or joker, and the saved data of all packs and jokers.</summary>
public sealed partial class CardPackHandler(PlayerSave player, CardAlbum handler)
{
    private readonly CardPicker _cardPicker = new(handler.AlbumConfig, handler.AlbumEntity);
    private WonItemEntity? _openedPackItem;

    public List<AlbumCard> CardsInPack { get; } = [];

    public NormalCardPackConfig OpenedPack { get; private set; } = null!;

    public JokerCardPackConfig OpenedJoker { get; private set; } = null!;

    internal bool IsPackOpen => _openedPackItem is { } pack && !ItemSetIDs.IsJoker(pack.SetID);

    /// <summary>The time when the joker expires, or 0 if it does not expire.</summary>
    public long JokerEndTimeMs { get; private set; }

    public int RemainingCardReplacementCount => Math.Max(0, PackConfig.SlotCount - AlbumEntity.RewardReplaceCount);

    public bool AreCardReplacementsEnabled => PackConfig is { UseReplace: true, SlotCount: > 0 };

    public long MsUntilCardReplacementReset => AlbumEntity.RewardReplaceResetTime - DateUtils.GetCurrentUnixMilliseconds();

    private CardCollectionAlbumEntity AlbumEntity => handler.AlbumEntity;

    private CardPackConfig PackConfig => handler.AlbumConfig.CardPackData;

    /// <summary>Clears the saved data for the position of a new pack or joker, which may belong to an earlier pack.</summary>
    public void OnPackAddedToRewardsArea(ItemInfo item)
    {
        int topPosition = player.User.ActiveRewards.Count(IsPackOrJoker);
        if (ItemSetIDs.IsJoker(item.SetID))
            GetOrAddSavedPack(AlbumEntity.RewardJokerPacks, topPosition).EndTime = 0;
        else
            GetOrAddSavedPack(AlbumEntity.RewardCardPacks, topPosition).Cards = [];
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>Opens the topmost won item of this kind. A pack that was opened before contains the same cards.</summary>
    /// <returns>False if the config does not contain the item.</returns>
    public bool TryOpenPackOrJoker(ItemInfo item)
    {
        _openedPackItem = player.User.ActiveRewards.FindLast(reward => reward.SetID == item.SetID && reward.Level == item.Level);
        if (_openedPackItem == null)
            return false;
        if (ItemSetIDs.IsJoker(item.SetID))
            return TryOpenJoker(item);
        var pack = PackConfig.GetNormalCardPack(item);
        if (pack == null)
            return false;
        OpenedPack = pack;
        LoadSavedPackCards(_openedPackItem);
        var isOpenedForFirstTime = CardsInPack.Count == 0;
        if (isOpenedForFirstTime)
            PickPackCards();
        EventBusRaiser.SavePlayerData();
        return true;
    }

    private void LoadSavedPackCards(WonItemEntity reward)
    {
        CardsInPack.Clear();
        var savedPack = GetOrAddSavedPack(AlbumEntity.RewardCardPacks, GetPackNumber(reward));
        foreach (var savedCard in savedPack.Cards)
        {
            var card = handler.AlbumConfig.GetCardConfig(savedCard.CategoryID, savedCard.CardID);
            if (card != null)
                CardsInPack.Add(AlbumCard.Create(savedCard.CategoryID, card, AlbumEntity));
        }
    }

    /// <summary>Replaces all cards of the pack, which uses up one of the replacements.</summary>
    public void ReplacePackCards()
    {
        AlbumEntity.RewardReplaceCount++;
        if (RemainingCardReplacementCount == 0)
            AlbumEntity.RewardReplaceResetTime = DateUtils.GetCurrentUnixMilliseconds() + PackConfig.SlotResetEndTime;
        PickPackCards();
        EventBusRaiser.SavePlayerData();
    }

    public int GetCardReplacementGemPrice() =>
        PackConfig.GetCardReplacementGemPrice(RemainingCardReplacementCount > 0 ? AlbumEntity.RewardReplaceCount : 0);

    /// <summary>Adds the cards of the pack to the album, and grants the rewards that they complete.</summary>
    public void ClaimPackCards()
    {
        RemoveOpenedPackItem();
        foreach (var card in CardsInPack)
            AlbumEntity.IncrementCardCountFromPacks(card.StarCount);
        AddCardsToAlbum(CardsInPack, OpenedPack.ItemSetIDLevel, "card_pack");
    }

    public void ClaimJokerCard(AlbumCard card)
    {
        RemoveOpenedPackItem();
        AddCardsToAlbum([card], OpenedJoker.ItemSetIDLevel, "joker");
    }

    /// <summary>Allows new card replacements and removes expired jokers when their time has come.</summary>
    public void UpdateCardReplacementsAndJokers()
    {
        if (PackConfig.SlotCount > 0 && AlbumEntity.RewardReplaceCount >= PackConfig.SlotCount)
            ResetCardReplacementsIfDue();
        if (handler.AlbumConfig.UseJokerTimer)
            RemoveExpiredJokers();
    }

    private void ResetCardReplacementsIfDue()
    {
        // After a correction of the clock, the saved reset time may be too far in the future, so the wait is limited.
        long latest = DateUtils.GetCurrentUnixMilliseconds() + PackConfig.SlotResetEndTime;
        AlbumEntity.RewardReplaceResetTime = Math.Min(AlbumEntity.RewardReplaceResetTime, latest);
        if (MsUntilCardReplacementReset > 0)
            return;
        AlbumEntity.RewardReplaceCount = 0;
        EventBus<CardAlbumEvents.CardReplacementsReset>.Raise(new());
    }

    private static bool IsPackOrJoker(WonItemEntity reward) => CardAlbumManager.IsPackOrJoker(new(reward.SetID, reward.Level));

    private static T GetOrAddSavedPack<T>(List<T> savedPacks, int packNumber)
        where T : ISavedCardPackOrJoker, new()
    {
        var savedPack = savedPacks.Find(record => record.Index == packNumber);
        if (savedPack == null)
        {
            savedPack = new() { Index = packNumber };
            savedPacks.Add(savedPack);
        }
        return savedPack;
    }

    private void PickPackCards()
    {
        _cardPicker.PickCards(OpenedPack, CardsInPack);
        var savedPack = GetOrAddSavedPack(AlbumEntity.RewardCardPacks, GetPackNumber(_openedPackItem!));
        savedPack.Cards = CardsInPack.ConvertAll(card => new SavedPackCard { CategoryID = card.CategoryID, CardID = card.ID });
    }

    private void AddCardsToAlbum(IEnumerable<AlbumCard> cards, string packItemKey, string reason)
    {
        int starsBefore = AlbumEntity.StarCount;
        foreach (var card in cards)
            AddCardOrItsStars(card, packItemKey, reason);
        if (starsBefore != AlbumEntity.StarCount)
            EventBus<CardAlbumEvents.StarCountChanged>.Raise(new(AlbumEntity.StarCount));
        handler.GrantCompletionRewards();
        EventBusRaiser.RequestRewardsAreaUpdate();
    }

    /// <summary>A card that the player already owns becomes stars.</summary>
    private void AddCardOrItsStars(AlbumCard card, string packItemKey, string reason)
    {
        bool isNew = AlbumEntity.TryAddCard(card.CategoryID, card.ID);
        LogManager.LogAlways(
            $"CardCollection Claiming Card Info CategoryID: {card.CategoryID} CardID: {card.ID} "
                + $"CardType: {card.CardType} StarCount: {card.StarCount} IsNewCard: {card.IsNewCard} isSuccess: {isNew}"
        );
        if (!isNew)
        {
            AlbumEntity.StarCount += card.StarCount;
            EventBus<AnalyticsEvents.CardStarsReceived>.Raise(
                new(card.StarCount, handler.ID, card.CategoryID, card.ID, reason, AlbumEntity.StarCount)
            );
        }
        EventBus<AnalyticsEvents.AlbumCardReceived>.Raise(
            new(handler.ID, card.CategoryID, card.ID, packItemKey, isNew ? "NEW" : "DUPE", reason, card.StarCount, card.CardType)
        );
    }
}
