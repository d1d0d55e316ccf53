using VevazAzovaz.DailyChallenge;

namespace Workbench;

/// <summary>Every popup that can be called up at home and on the board, and how.</summary>
public static class PopupTour
{
    public static IEnumerable<(string Name, Action Open)> AtHome(PlayedGame game)
    {
        var player = game.Master.BoardEntity;
        var boardData = game.Master.MainBoardData;
        var challenge = Live.Features!.GetHandler<DailyChallengeDayHandler>();
        var season = game.Master.ActiveSeason;
        yield return ("Settings", () => PopupManager.ShowSettingsPopup(true));
        yield return ("TermsPrivacy", PopupManager.ShowTermsPrivacyPopup);
        yield return ("DeleteAccount", PopupManager.ShowDeleteAccountPopup);
        yield return ("SaveLoad", PopupManager.ShowSaveLoadProgress);
        yield return ("Language", PopupManager.ShowChooseLanguage);
        yield return ("LanguageWarning", () => PopupManager.ShowChooseLanguageWarning("de"));
        yield return ("Quit", PopupManager.ShowQuitPopup);
        yield return ("Avatar", () => PopupManager.ShowAvatar(player, boardData));
        yield return ("Name", () => PopupManager.ShowChangeNamePopup(game.Master.LeaderboardController));
        game.Master.LeaderboardController.KeepName();
        yield return ("Visit", () => PopupManager.ShowMetaVisit(player));
        yield return ("Download", () => PopupManager.ShowDownloadCharacter(2, isVisit: false));
        yield return ("MetaTask", () => PopupManager.ShowMetaTaskOrNewCharacter(false));
        yield return ("EarnCoins", () => PopupManager.ShowEarnCoinsPopup(true, true));
        yield return ("Leaderboard", PopupManager.ShowLeaderboard);
        yield return ("Inbox", () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()));
        yield return ("Mail", () => PopupManager.ShowInboxMailPopup(new(new() { CouponId = "letter" })));
        yield return ("ItemCollection", PopupManager.ShowItemCollection);
        yield return ("DiscoveryBox", () => AtLevel(9, PopupManager.ShowDiscoveryBoxClick));
        yield return ("Calendar", () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()));
        yield return ("Shop", () => PopupManager.ShowShopClick(true));
        yield return ("StarterPack", () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()));
        yield return ("ChallengeMain", () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(challenge!)));
        yield return ("ChallengeInfo", () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(challenge!)));
        yield return ("ChallengeWeek", () =>
            PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeWeek(challenge!), "DailyChallengeWeekInfoPopup")
        );
        yield return ("BoardEvent", () => PopupManager.Open<BoardEventPopup>(popup => popup.Initialize()));
        yield return ("BoardEventInfo", () => PopupManager.Open<BoardEventInfoPopup>(popup => popup.Initialize()));
        yield return ("Wheel", () => PopupManager.Open<DailyJackpot>(popup => popup.Initialize()));
        yield return ("Trail", () =>
            PopupManager.Open<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current!.PopupView)
        );
        yield return ("Safe", () => PopupManager.Open<OrlanSafeMainPopup>(popup => popup.Initialize()));
        yield return ("SafeInfo", () => PopupManager.Open<OrlanSafeInfoPopup>(popup => popup.Initialize()));
        yield return ("DailyBundle", () => PopupManager.Open<SegmentedDailyOfferPopup>(popup => popup.Initialize()));
        yield return ("SeasonStart", () => SeasonPassGenericPopup.Open(season, SeasonPassGenericContent.START));
        yield return ("SeasonMain", () => SeasonPassUIController.Open(season));
        yield return ("SeasonInfo", () => PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonGold", () => SeasonPassGenericPopup.Open(season, SeasonPassGenericContent.GOLD_PASS_PURCHASE));
        yield return ("SeasonLast", () => SeasonPassGenericPopup.Open(season, SeasonPassGenericContent.LAST_CHANCE));
        yield return ("SeasonClaim", () => SeasonPassGenericPopup.Open(season, SeasonPassGenericContent.CLAIM_REWARDS));
        yield return ("SeasonFinish", () => SeasonPassGenericPopup.Open(season, SeasonPassGenericContent.FINISH));
        yield return OfAlbum<CardCollectionTeaserPopup>();
        yield return OfAlbum<CardCollectionStartPopup>();
        yield return OfAlbum<CardCollectionMainPopup>();
        yield return OfAlbum<CardCollectionInfoPopup>();
        yield return OfAlbum<CardCollectionStarStorePopup>();
        yield return OfAlbum<CardCollectionCardProbabilityPopup>();
        yield return OfAlbum<CardCollectionAlmostFinishedPopup>();
    }

    public static IEnumerable<(string Name, Action Open)> AtBoard(PlayedGame game)
    {
        var boardData = game.Master.MainBoardData;
        yield return ("Energy", () => EnergyPopup.Open());
        yield return ("OutOfEnergy", PopupManager.ShowOutOfEnergyPackPopup);
        yield return ("Inventory", () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()));
        yield return ("InventoryInfo", () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()));
        yield return ("ItemTree", () => ItemTreePopup.Open(new(11, 2)));
        yield return ("ItemDetails", () => PopupManager.ShowItemTreeDetails(boardData.GetBoardItemSet(150)!.Items[^1]));
        yield return ("BoosterBuy", () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])));
        yield return ("Bubble", () => PopupManager.ShowBubblePopPopup(game.Put("11_3 bubbled", 3, 4)));
        yield return ("PickBox", () => PopupManager.ShowPickBoxSelectionPopup(game.Put("510_1", 3, 4)));
        yield return ("ChallengeChest", () =>
            PopupManager.Open<PickChestConceptRewardPickPopup>(popup => popup.Initialize(game.Put("3032_1", 3, 4)))
        );
        yield return ("RateUs", () => PopupManager.ShowRateUsPopup(13, isQueued: false));
        yield return ("Review", () => PopupManager.ShowReviewPopup(60, isAtOnce: true));
        yield return ("PurchaseFail", () => PopupManager.ShowPurchaseFail(PurchaseFailureReason.UserCancelled, ""));
        yield return ("Multiplier", () => game.CallCheat("ShowMultiplier"));
        yield return ("AutoSpawner", PopupManager.ShowAutoSpawnerTutorialPopup);
        yield return ("Story", () => game.CallCheat("ShowStory"));
        yield return ("Offer", () => game.CallCheat("ShowOffer"));
    }

    private static (string, Action) OfAlbum<T>()
        where T : CardCollectionPopup =>
        (typeof(T).Name, () =>
            PopupManager.Open<T>(popup => popup.Initialize(CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!))
        );

    /// <summary>For what later levels no longer have.</summary>
    private static void AtLevel(int level, Action open)
    {
        var user = Live.Player!.User;
        (var now, user.Level) = (user.Level, level);
        open();
        user.Level = now;
    }
}
