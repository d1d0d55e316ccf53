namespace RibbonRoom;

/// <summary>The pack or joker that the player looks at, and those that wait among the won items.</summary>
public sealed partial class CardCollectionCardPackRewardController(BoardEntity player, CardCollectionHandler handler)
{
    private readonly CardPicker _draw = new(handler.Album, handler.AlbumEntity);
    private RewardEntity? _opened;

    /// <summary>The cards of the open pack.</summary>
    public List<CardCollectionCardViewInfo> RewardCardViewList { get; } = [];

    public NormalCardPack NormalCardPack { get; private set; } = null!;

    public JokerCardPack SelectedJokerCardPack { get; private set; } = null!;

    internal bool IsPackOpen => _opened is { } pack && !ItemSetIDs.IsJoker(pack.SetID);

    /// <summary>When the joker is lost; 0 if it can wait.</summary>
    public long JokerEndTime { get; private set; }

    /// <summary>How often the cards can still be drawn anew.</summary>
    public int LeftSlotCount => Math.Max(0, Config.SlotCount - Album.RewardReplaceCount);

    public bool UseReplace => Config is { UseReplace: true, SlotCount: > 0 };

    public long ReplaceResetRemainingTime => Album.RewardReplaceResetTime - DateUtils.CurrentMillisecond();

    private CardCollectionAlbumEntity Album => handler.AlbumEntity;

    private CardPackConfig Config => handler.Album.CardPackData;

    /// <summary>An item has come to lie on top of the other packs and jokers.</summary>
    public void OnActiveRewardAdded(ItemInfo item)
    {
        int place = player.User.ActiveRewards.Count(IsCard);
        if (ItemSetIDs.IsJoker(item.SetID))
            Remember(Album.RewardJokerPacks, place).EndTime = 0;
        else
            Remember(Album.RewardCardPacks, place).Cards = [];
        EventBusRaiser.SaveBoard();
    }

    /// <summary>Takes up the topmost won item. A pack that was opened before has the same cards.</summary>
    /// <returns>False for one that the configuration does not know.</returns>
    public bool Open(ItemInfo item)
    {
        _opened = player.User.ActiveRewards.FindLast(reward => (reward.SetID, reward.Level) == (item.SetID, item.Level));
        if (_opened == null)
            return false;
        if (ItemSetIDs.IsJoker(item.SetID))
            return CreateJokerCardPackReward(item);
        if (Config.GetNormalCardPack(item) is not { } pack)
            return false;
        NormalCardPack = pack;
        RewardCardViewList.Clear();
        RewardCardViewList.AddRange(
            from saved in Remember(Album.RewardCardPacks, PlaceOf(_opened)).Cards
            let card = handler.Album.GetCardConfig(saved.CategoryID, saved.CardID)
            where card != null
            select CardCollectionCardViewInfo.Of(saved.CategoryID, card, Album)
        );
        if (RewardCardViewList.Count == 0)
            CreateCardPackRewardCards();
        EventBusRaiser.SaveBoard();
        return true;
    }

    /// <summary>Draws all cards anew, which uses up one of the few chances to do so.</summary>
    public void RewardReplaceCompleted()
    {
        Album.RewardReplaceCount++;
        if (LeftSlotCount == 0)
            Album.RewardReplaceResetTime = DateUtils.CurrentMillisecond() + Config.SlotResetEndTime;
        CreateCardPackRewardCards();
        EventBusRaiser.SaveBoard();
    }

    public int GetReplaceGemPrice() => Config.GetReplaceGemPrice(LeftSlotCount > 0 ? Album.RewardReplaceCount : 0);

    /// <summary>Puts the cards of the pack into the album. All that follows from it is booked in the same moment.</summary>
    public void ClaimCardPackReward()
    {
        RemovePackRewardFromRewardArea();
        foreach (var card in RewardCardViewList)
            Album.OnCardClaimed(card.StarCount);
        Claim(RewardCardViewList, NormalCardPack.ItemSetIDLevel, "card_pack");
    }

    public void ClaimJokerReward(CardCollectionCardViewInfo card)
    {
        RemovePackRewardFromRewardArea();
        Claim([card], SelectedJokerCardPack.ItemSetIDLevel, "joker");
    }

    /// <summary>Every frame.</summary>
    public void ProcessCardPackReward()
    {
        if (Config.SlotCount > 0 && Album.RewardReplaceCount >= Config.SlotCount)
            ProcessReplaceReset();
        if (handler.Album.UseJokerTimer)
            ProcessRewardJokerCards();
    }

    private void ProcessReplaceReset()
    {
        // A clock that ran ahead and was set right again makes the wait no longer than it ever is.
        long latest = DateUtils.CurrentMillisecond() + Config.SlotResetEndTime;
        Album.RewardReplaceResetTime = Math.Min(Album.RewardReplaceResetTime, latest);
        if (ReplaceResetRemainingTime > 0)
            return;
        Album.RewardReplaceCount = 0;
        EventBus<CardCollectionEvent.CardPackRewardReplaceReset>.Raise(new());
    }

    private static bool IsCard(RewardEntity reward) => CardCollectionHandlerManager.IsCardItem(new(reward.SetID, reward.Level));

    private static T Remember<T>(List<T> records, int place)
        where T : ICardItemRecord, new()
    {
        if (records.Find(record => record.Index == place) is { } known)
            return known;
        records.Add(new() { Index = place });
        return records[^1];
    }

    private void CreateCardPackRewardCards()
    {
        _draw.Draw(NormalCardPack, RewardCardViewList);
        Remember(Album.RewardCardPacks, PlaceOf(_opened!)).Cards = RewardCardViewList.ConvertAll(card => new CardCollectionOpenedCard
        {
            CategoryID = card.CategoryID,
            CardID = card.ID,
        });
    }

    private void Claim(IEnumerable<CardCollectionCardViewInfo> cards, string packSetIDLevel, string trigger)
    {
        int stars = Album.StarCount;
        foreach (var card in cards)
        {
            bool isNew = Album.TrySetCardAsTaken(card.CategoryID, card.ID);
            LogManager.LogToAll(
                $"CardCollection Claiming Card Info CategoryID: {card.CategoryID} CardID: {card.ID} "
                    + $"CardType: {card.CardType} StarCount: {card.StarCount} IsNewCard: {card.IsNewCard} isSuccess: {isNew}"
            );
            if (!isNew)
            {
                Album.StarCount += card.StarCount;
                EventBus<ReportEvent.CardCollectionCardStarGet>.Raise(
                    new(card.StarCount, handler.ID, card.CategoryID, card.ID, trigger, Album.StarCount)
                );
            }
            EventBus<ReportEvent.CardCollectionCardGet>.Raise(
                new(handler.ID, card.CategoryID, card.ID, packSetIDLevel, isNew ? "NEW" : "DUPE", trigger, card.StarCount, card.CardType)
            );
        }
        if (stars != Album.StarCount)
            EventBus<CardCollectionEvent.StarCountChanged>.Raise(new(Album.StarCount));
        handler.PayFullPages();
        EventBusRaiser.RewardAreaUIUpdate();
    }
}
