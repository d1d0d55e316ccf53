namespace RibbonRoom;

public class CardCollectionEntity
{
    public List<CardCollectionAlbumEntity> AlbumEntities = [];
}

public class CardCollectionAlbumEntity : SeasonRunEntity
{
    public bool IsTeaserShown;
    public bool IsStarted;
    public bool IsAlmostFinishShown;

    /// <summary>True after the player has seen the popup at the end of the album.</summary>
    public bool IsFinishedCompletely;
    public bool IsAlbumRewardTaken;
    public List<CardCollectionCategoryEntity> CategoryEntities = [];
    public int StarCount;
    public int RewardReplaceCount;

    [SavedTime(SavedTimeKind.Date)]
    public long RewardReplaceResetTime;

    // For each star count, the number of cards from packs, duplicates included. The higher this number, the lower the chance of a new card.
    public int OneStarCardCount;
    public int TwoStarCardCount;
    public int ThreeStarCardCount;
    public int FourStarCardCount;
    public int FiveStarCardCount;
    public List<SavedOpenedCardPack> RewardCardPacks = [];
    public List<SavedJoker> RewardJokerPacks = [];
    public CardPackOffersEntity? CardSalesEntity;

    /// <summary>The reward for the full album, as it was when the player started the album.</summary>
    public CombinedReward? BegunReward;

    public CardCollectionAlbumEntity() { }

    public CardCollectionAlbumEntity(CardAlbumConfig album)
    {
        ID = album.ID;
        SetDatesAndContentLabel(album.StartTime, album.EndTime, album.ContentLabel);
        AddMissingPages(album);
    }

    public override bool IsEndPopupPending() => IsStarted && !IsFinishedCompletely;

    /// <summary>Adds the saved data of pages that the config has added to a running album.</summary>
    public void AddMissingPages(CardAlbumConfig album) =>
        CategoryEntities.AddRange(
            from page in album.Categories
            where FindPageEntity(page.ID) == null
            select new CardCollectionCategoryEntity { ID = page.ID }
        );

    /// <summary>
    /// Replaces the rewards and pages in the config by those that were saved when the player started the album. Pages that were added later
    /// keep the reward of the config.
    /// </summary>
    public void ApplySavedRewardsAndPagesToConfig(CardAlbumConfig albumConfig)
    {
        if (!IsStarted)
            return;
        SaveConfiguredCardsAndRewards(albumConfig);
        albumConfig.Reward = BegunReward;
        var configuredPages = albumConfig.Categories.ConvertAll(page =>
            FindPageEntity(page.ID) is { } saved ? page.CopyWithReward(saved.BegunReward) : page
        );
        var pagesWithSavedCards = CategoryEntities.FindAll(saved => saved.BegunCards != null);
        var removedPages = pagesWithSavedCards.FindAll(saved => !albumConfig.Categories.Exists(page => page.ID == saved.ID));
        var restoredPages = removedPages.Select(saved => saved.CreatePageConfigFromSave());
        // The album's popup finds a page by its number, so the pages must be in order.
        albumConfig.Categories = [.. configuredPages.Concat(restoredPages).OrderBy(page => page.ID)];
    }

    private void SaveConfiguredCardsAndRewards(CardAlbumConfig albumConfig)
    {
        BegunReward ??= albumConfig.Reward;
        foreach (var page in albumConfig.Categories)
            FindPageEntity(page.ID)?.SaveConfiguredCardsAndReward(page);
    }

    /// <summary>Deletes the cards and packs of an album that is over.</summary>
    public void DeleteCardsAndPacks()
    {
        CategoryEntities.Clear();
        RewardCardPacks.Clear();
        RewardJokerPacks.Clear();
        CardSalesEntity = null;
    }

    public void CountCardFromPack(int starsOfCard)
    {
        switch (starsOfCard)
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

    public int GetCardCountFromPacksByStars(int starsOfCard) =>
        starsOfCard switch
        {
            1 => OneStarCardCount,
            2 => TwoStarCardCount,
            3 => ThreeStarCardCount,
            4 => FourStarCardCount,
            5 => FiveStarCardCount,
            _ => 0,
        };

    /// <returns>False for a duplicate.</returns>
    public bool TryAddCard(int pageId, int cardID) => FindPageEntity(pageId)?.TryAddCard(cardID) == true;

    public bool HasCard(int pageId, int cardID) => FindPageEntity(pageId)?.FindCard(cardID) != null;

    public bool IsCardNew(int pageId, int cardID) => FindPageEntity(pageId)?.FindCard(cardID)?.IsNew == true;

    public int GetOwnedCardCount(int pageId) => FindPageEntity(pageId)?.TakenCards.Count ?? 0;

    public int GetTotalOwnedCardCount() => CategoryEntities.Sum(category => category.TakenCards.Count);

    public int GetNewCardCount(int pageId) => FindPageEntity(pageId)?.TakenCards.Count(card => card.IsNew) ?? 0;

    public bool HasNewCards() => CategoryEntities.Exists(category => category.TakenCards.Exists(card => card.IsNew));

    /// <summary>Marks a full page as completed. Returns true only the first time, and the caller must then grant the reward.</summary>
    public bool TryCompletePage(int pageId)
    {
        var category = FindPageEntity(pageId);
        if (category == null || category.IsRewardTaken)
            return false;
        if (category.TakenCards.Count < CardCollectionCategoryEntity.CardsPerPage)
            return false;
        category.IsRewardTaken = true;
        return true;
    }

    /// <summary>
    /// Marks the album as completed if all its pages are. Returns true only the first time, and the caller must then grant the reward.
    /// </summary>
    public bool TryCompleteAlbum(CardAlbumConfig album)
    {
        if (IsAlbumRewardTaken || album.Categories.Count == 0)
            return false;
        var areAllPagesCompleted = album.Categories.TrueForAll(page => FindPageEntity(page.ID) is { IsRewardTaken: true });
        if (!areAllPagesCompleted)
            return false;
        IsAlbumRewardTaken = true;
        return true;
    }

    private CardCollectionCategoryEntity? FindPageEntity(int pageId) => CategoryEntities.Find(category => category.ID == pageId);
}

/// <summary>The saved data of one album page, which the save and the config call a category.</summary>
public class CardCollectionCategoryEntity
{
    public const int CardsPerPage = 9;

    public int ID;
    public List<CardCollectionCardEntity> TakenCards = [];
    public bool IsRewardTaken;

    /// <summary>The reward for the full page, as it was when the player started the album.</summary>
    public CombinedReward? BegunReward;
    public CardConfig[]? BegunCards;

    internal CardCategoryConfig CreatePageConfigFromSave() =>
        new()
        {
            ID = ID,
            Reward = BegunReward,
            Cards = BegunCards ?? [],
        };

    internal void SaveConfiguredCardsAndReward(CardCategoryConfig pageConfig)
    {
        BegunCards = pageConfig.Cards;
        BegunReward ??= pageConfig.Reward;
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

    /// <summary>True until the player has looked at the card's page.</summary>
    public bool IsNew;
}

/// <summary>The saved cards of a pack in the rewards area. They are picked when the pack is opened for the first time.</summary>
public class SavedOpenedCardPack : ISavedCardPackOrJoker
{
    public int Index { get; set; }
    public List<SavedPackCard> Cards = [];
}

public class SavedPackCard
{
    public int CategoryID;
    public int CardID;
}

/// <summary>The saved data of a joker in the rewards area, which can become any card of the album.</summary>
public class SavedJoker : ISavedCardPackOrJoker
{
    public int Index { get; set; }

    /// <summary>The time when the joker expires, or 0 before it is first opened.</summary>
    [SavedTime(SavedTimeKind.Expiry)]
    public long EndTime;
}

/// <summary>Saved data about a card pack or joker in the rewards area.</summary>
public interface ISavedCardPackOrJoker
{
    /// <summary>The position among all packs and jokers in the rewards area, counted from 1 at the bottom.</summary>
    int Index { get; set; }
}
