namespace RibbonRoom;

/// <summary>The albums of cards that the player has met.</summary>
public class CardCollectionEntity
{
    public List<CardCollectionAlbumEntity> AlbumEntities = [];
}

/// <summary>What a player has of one album.</summary>
public class CardCollectionAlbumEntity : SeasonTurnEntity
{
    public bool IsTeaserShown;
    public bool IsStarted;
    public bool IsAlmostFinishShown;

    /// <summary>The player has seen how it ended: it never comes back.</summary>
    public bool IsFinishedCompletely;
    public bool IsAlbumRewardTaken;
    public List<CardCollectionCategoryEntity> CategoryEntities = [];
    public int StarCount;
    public int RewardReplaceCount;
    public long RewardReplaceResetTime;

    // The cards that came out of packs, doubles included: the more, the rarer are new ones.
    public int OneStarCardCount;
    public int TwoStarCardCount;
    public int ThreeStarCardCount;
    public int FourStarCardCount;
    public int FiveStarCardCount;
    public List<CardCollectionOpenedCardPack> RewardCardPacks = [];
    public List<CardCollectionOpenedJoker> RewardJokerPacks = [];
    public CardSalesEntity? CardSalesEntity;

    /// <summary>What the full album pays, as it was when she began it.</summary>
    public GameMainReward? BegunReward;

    public CardCollectionAlbumEntity() { }

    public CardCollectionAlbumEntity(CardAlbumConfig album)
    {
        ID = album.ID;
        SetDatesAndContent(album.StartTime, album.EndTime, album.ContentLabel);
        AddMissingPages(album);
    }

    public override bool IsEndPopupPending() => IsStarted && !IsFinishedCompletely;

    /// <summary>Makes room for all pages: a running album may get further ones.</summary>
    public void AddMissingPages(CardAlbumConfig album) =>
        CategoryEntities.AddRange(
            from page in album.Categories
            where FindCategory(page.ID) == null
            select new CardCollectionCategoryEntity { ID = page.ID }
        );

    /// <summary>An album that has begun keeps its pages, and pays to its end what it promised then; a page that is new, what it promises now.</summary>
    public void FreezeRewards(CardAlbumConfig album)
    {
        if (!IsStarted)
            return;
        BegunReward ??= album.Reward;
        album.Reward = BegunReward;
        List<CardCategoryConfig> pages = [];
        foreach (var page in album.Categories)
        {
            var savedPage = FindCategory(page.ID);
            pages.Add(savedPage == null ? page : savedPage.FreezeReward(page));
        }
        foreach (var savedPage in CategoryEntities)
        {
            var isMissingInConfig = !album.Categories.Exists(page => page.ID == savedPage.ID);
            if (!isMissingInConfig || savedPage.BegunCards == null)
                continue;
            pages.Add(
                new()
                {
                    ID = savedPage.ID,
                    Reward = savedPage.BegunReward,
                    Cards = savedPage.BegunCards,
                }
            );
        }
        album.Categories = pages;
    }

    /// <summary>Of an album that never comes back only that it is over matters.</summary>
    public void ClearCards()
    {
        CategoryEntities.Clear();
        RewardCardPacks.Clear();
        RewardJokerPacks.Clear();
        CardSalesEntity = null;
    }

    public void IncrementPulledCardCount(int starCount)
    {
        switch (starCount)
        {
            case 1:
                OneStarCardCount++;
                break;
            case 2:
                TwoStarCardCount++;
                break;
            case 3:
                ThreeStarCardCount++;
                break;
            case 4:
                FourStarCardCount++;
                break;
            case 5:
                FiveStarCardCount++;
                break;
        }
    }

    public int GetPulledCardCount(int starCount) =>
        starCount switch
        {
            1 => OneStarCardCount,
            2 => TwoStarCardCount,
            3 => ThreeStarCardCount,
            4 => FourStarCardCount,
            5 => FiveStarCardCount,
            _ => 0,
        };

    /// <returns>False for a double.</returns>
    public bool TryAddCard(int categoryID, int cardID) => FindCategory(categoryID)?.TryAddCard(cardID) == true;

    public bool HasCard(int categoryID, int cardID) => FindCategory(categoryID)?.FindCard(cardID) != null;

    public bool IsCardNew(int categoryID, int cardID) => FindCategory(categoryID)?.FindCard(cardID)?.IsNew == true;

    public int GetOwnedCardCount(int categoryID) => FindCategory(categoryID)?.TakenCards.Count ?? 0;

    public int GetTotalOwnedCardCount() => CategoryEntities.Sum(category => category.TakenCards.Count);

    public int GetNewCardCount(int categoryID) => FindCategory(categoryID)?.TakenCards.Count(card => card.IsNew) ?? 0;

    public bool HasNewCards() => CategoryEntities.Exists(category => category.TakenCards.Exists(card => card.IsNew));

    /// <summary>True once for a full page: whoever asks has to pay for it.</summary>
    public bool TryCompleteCategory(int categoryID)
    {
        var category = FindCategory(categoryID);
        if (category == null || category.IsRewardTaken)
            return false;
        if (category.TakenCards.Count < CardCollectionCategoryEntity.CardsPerCategory)
            return false;
        category.IsRewardTaken = true;
        return true;
    }

    /// <summary>True once, when all pages that the album has now are paid: whoever asks has to pay for the album.</summary>
    public bool TryCompleteAlbum(CardAlbumConfig album)
    {
        if (IsAlbumRewardTaken || album.Categories.Count == 0)
            return false;
        var areAllPagesCompleted = album.Categories.TrueForAll(page => FindCategory(page.ID) is { IsRewardTaken: true });
        if (!areAllPagesCompleted)
            return false;
        IsAlbumRewardTaken = true;
        return true;
    }

    private CardCollectionCategoryEntity? FindCategory(int categoryID) => CategoryEntities.Find(category => category.ID == categoryID);
}

/// <summary>What a player has of one page.</summary>
public class CardCollectionCategoryEntity
{
    public const int CardsPerCategory = 9;

    public int ID;
    public List<CardCollectionCardEntity> TakenCards = [];
    public bool IsRewardTaken;

    /// <summary>What the full page pays, as it was when she began the album.</summary>
    public GameMainReward? BegunReward;
    public CardConfig[]? BegunCards;

    public CardCategoryConfig FreezeReward(CardCategoryConfig page)
    {
        BegunCards = page.Cards;
        BegunReward ??= page.Reward;
        return page.CopyWithReward(BegunReward);
    }

    public void ClearCards()
    {
        TakenCards.Clear();
        IsRewardTaken = false;
    }

    public CardCollectionCardEntity? FindCard(int cardID) => TakenCards.Find(card => card.CardID == cardID);

    public bool TryAddCard(int cardID)
    {
        if (FindCard(cardID) != null)
            return false;
        TakenCards.Add(new() { CardID = cardID, IsNew = true });
        return true;
    }
}

/// <summary>A card that the player has.</summary>
public class CardCollectionCardEntity
{
    public int CardID;

    /// <summary>Until its page has been looked at.</summary>
    public bool IsNew;
}

/// <summary>A pack that waits among the won items. Once it has been torn open, its cards stay the same.</summary>
public class CardCollectionOpenedCardPack : ISavedCardPackOrJoker
{
    public int Index { get; set; }
    public List<CardCollectionOpenedCard> Cards = [];
}

/// <summary>A card drawn for a pack.</summary>
public class CardCollectionOpenedCard
{
    public int CategoryID;
    public int CardID;
}

/// <summary>A joker that waits among the won items.</summary>
public class CardCollectionOpenedJoker : ISavedCardPackOrJoker
{
    public int Index { get; set; }

    /// <summary>0 until the player has first looked at it.</summary>
    public long EndTime;
}

/// <summary>Remembers something about a pack or joker among the won items.</summary>
public interface ISavedCardPackOrJoker
{
    /// <summary>Its place among the packs and jokers there, from 1 for the one at the bottom.</summary>
    int Index { get; set; }
}
