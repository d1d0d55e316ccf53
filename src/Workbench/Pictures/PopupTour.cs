/*
 * Yields names with actions for the popups of two places, the home screen and the board, and
 * leaves it to the caller when to invoke them. Most of what the actions need comes from
 * game.Master or from the static CurrentGame, so the game must be loaded before the enumeration
 * starts. Both public methods are iterators, which means that their statements run piece by piece
 * as pairs are requested. Most actions go through PopupManager, while some call a static method of
 * the popup, a rating prompt or a cheat. OfAlbum and AtLevel build the actions that need the
 * current card collection or a temporary level.
 */
namespace Workbench;

/// <summary>Every popup that can be called up at home and on the board, and how.</summary>
public static class PopupTour
{
    /// <summary>
    /// Challenge and season are read once, at the first step of the enumeration, and captured by
    /// the lambdas. Pairs that outlive a change of season still open their popups with the old one.
    /// </summary>
    public static IEnumerable<(string Name, Action Open)> AtHome(HeadlessGame game)
    {
        var player = game.Master.BoardEntity;
        var boardData = game.Master.MainBoardData;
        // A missing handler is not noticed here, because the value is first used when a challenge
        // opener is invoked.
        var challenge = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>();
        var season = CurrentGame.Season!;
        yield return ("Settings", () => PopupManager.Open<SettingsPopup>(popup => popup.Initialize()));
        yield return ("TermsPrivacy", () => PopupManager.Open<TermsPrivacyPopup>());
        yield return ("DeleteAccount", () => PopupManager.Open<DeleteAccountPopup>());
        yield return ("SaveLoad", () => PopupManager.Open<SaveLoadProgressPopup>(popup => popup.Initialize()));
        yield return ("Language", () => PopupManager.Open<ChooseLanguagePopup>(popup => popup.Initialize()));
        yield return ("LanguageWarning", () => PopupManager.Open<ChooseLanguageWarningPopup>(popup => popup.Initialize("de")));
        yield return ("Quit", () => PopupManager.Open<QuitPopup>());
        yield return ("Avatar", () => PopupManager.Open<AvatarPopup>(popup => popup.Initialize()));
        yield return ("Name", () =>
            PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(game.Master.LeaderboardController), byItself: true)
        );
        // A statement between two yields: it runs when the pair after "Name" is requested. If the
        // caller invokes the actions while it enumerates, the name popup has been opened before
        // this call. With a list made in advance, the call comes before all the popups.
        game.Master.LeaderboardController.KeepName();
        yield return ("Visit", () => PopupManager.Open<CharacterScreenController>(popup => popup.Initialize()));
        yield return ("Download", () => PopupManager.Open<DownloadCharPopup>(popup => popup.Initialize(2, isVisit: false)));
        yield return ("MetaTask", () => MetaTasksPopup.Open());
        yield return ("EarnCoins", () => EarnCoinsPopup.Open(isInsufficientCoin: true));
        yield return ("Leaderboard", () => PopupManager.Open<LeaderboardControllerView>());
        yield return ("Inbox", () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()));
        // The time stamp is taken when the popup is initialized, so the mail is new however long
        // the pair was kept.
        yield return ("Mail", () =>
            PopupManager.Open<InboxMailPopup>(popup =>
                popup.Initialize(new(new() { CouponId = "letter", CreatedAt = DateUtils.CurrentMillisecond() }))
            )
        );
        yield return ("ItemCollection", () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize()));
        // Only the opening itself runs at level 9. AtLevel puts the old level back before this
        // action returns.
        yield return ("DiscoveryBox", () => AtLevel(9, () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize())));
        yield return ("Calendar", () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()));
        yield return ("Shop", () => ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true)));
        yield return ("StarterPack", () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()));
        yield return ("ChallengeMain", () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(challenge!)));
        yield return ("ChallengeInfo", () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(challenge!)));
        // The second argument selects a different view for the class that "ChallengeInfo" also
        // uses, and InitializeWeek fills it instead of Initialize.
        yield return ("ChallengeWeek", () =>
            PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeWeek(challenge!), "DailyChallengeWeekInfoPopup")
        );
        yield return ("BoardEvent", () => PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize()));
        yield return ("BoardEventInfo", () => PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize()));
        yield return ("Wheel", () => PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize()));
        // Current is read at the time of the call, both for the handler and its view, so this
        // entry depends on a treasure offer that is running then.
        yield return ("Trail", () =>
            PopupManager.Open<EndlessTreasureUIController>(popup => popup.Initialize(), EndlessTreasureOfferHandler.Current!.PopupView)
        );
        yield return ("Safe", () => PopupManager.Open<SafePopup>(popup => popup.Initialize()));
        yield return ("SafeInfo", () => PopupManager.Open<SafeInfoPopup>(popup => popup.Initialize()));
        yield return ("DailyBundle", () => PopupManager.Open<SegmentedDailyOfferPopup>(popup => popup.Initialize()));
        yield return ("SeasonStart", () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonMain", () => SeasonPassUIController.Open(season));
        yield return ("SeasonInfo", () => PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonGold", () => SeasonPassOfferPopup.Open(season, ""));
        yield return ("SeasonLast", () => PopupManager.Open<SeasonPassLastChancePopup>(popup => popup.Initialize(season)));
        yield return ("SeasonClaim", () => PopupManager.Open<SeasonPassPresentsPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonFinish", () => PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season)));
        // The names of these entries are the class names. Code that refers to an entry by name has
        // to follow when a class is renamed.
        yield return OfAlbum<CardCollectionTeaserPopup>();
        yield return OfAlbum<CardCollectionStartPopup>();
        yield return OfAlbum<CardCollectionMainPopup>();
        yield return OfAlbum<CardCollectionInfoPopup>();
        yield return OfAlbum<CardCollectionStarStorePopup>();
        yield return OfAlbum<CardCollectionCardProbabilityPopup>();
        yield return OfAlbum<CardCollectionAlmostFinishedPopup>();
    }

    /// <summary>
    /// Nothing is put on the board during the enumeration. Only the actions do that, so skipping an
    /// entry also skips its change to the board.
    /// </summary>
    public static IEnumerable<(string Name, Action Open)> AtBoard(HeadlessGame game)
    {
        var boardData = game.Master.MainBoardData;
        yield return ("Energy", () => EnergyPopup.Open());
        yield return ("OutOfEnergy", () => PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), byItself: true));
        yield return ("Inventory", () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()));
        // The package is looked up in the shop configuration when the popup is initialized, and
        // the configuration has to contain one for inventory slots.
        yield return ("InventorySlots", () =>
            PopupManager.Open<SpecialOfferBundlePopup>(
                popup => popup.Initialize(IAPController.GetIAPConfig().GetInventorySlotPackage()!),
                byItself: true
            )
        );
        yield return ("InventoryInfo", () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()));
        yield return ("ItemTree", () => ItemTreePopup.Open(new(11, 2)));
        // The index ^1 means the last item, so an empty set 150 would throw here.
        yield return ("ItemDetails", () =>
            PopupManager.Open<AutoSpawnerDetailsPopup>(popup => popup.Initialize(boardData.GetBoardItemSet(150)!.Items[^1]))
        );
        yield return ("BoosterBuy", () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])));
        // Put returns the item that the popup is about, so it has to run before Initialize.
        // "PickBox" and "ChallengeChest" pass the same 3 and 4, so the three entries share one
        // place on the board.
        yield return ("Bubble", () =>
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(game.Put("11_3 bubbled", 3, 4)), byItself: true)
        );
        yield return ("PickBox", () => PopupManager.Open<ItemPickBoxSelectionPopup>(popup => popup.Initialize(game.Put("510_1", 3, 4))));
        yield return ("PickBoxInfo", () =>
            PopupManager.Open<ItemInfoPickBoxPopup>(popup => popup.Initialize(boardData.GetBoardItemSet(11)!.Items[1]))
        );
        yield return ("ChallengeChest", () =>
            PopupManager.Open<PickChestConceptRewardPickPopup>(popup => popup.Initialize(game.Put("3032_1", 3, 4)))
        );
        // Ask is started without waiting for it, and no delay is given, so its default applies.
        // The next entry passes a delay of 0. In both cases the action may return before the popup
        // is visible, and the game has to keep running for it to appear.
        yield return ("RateUs", () => RatingPrompt.Ask<RateUsPopup>(popup => popup.Initialize(13)).Forget());
        yield return ("Review", () => RatingPrompt.Ask<ReviewPopup>(popup => popup.Initialize(60), delay: 0).Forget());
        yield return ("PurchaseFail", () =>
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(PurchaseFailureReason.UserCancelled, ""))
        );
        // The cheat is chosen by a string, so a wrong name is not found at compile time.
        yield return ("Multiplier", () => game.CallCheat("ShowMultiplier"));
        yield return ("AutoSpawner", () => AutoSpawnerDetailsPopup.Teach().Forget());
        yield return ("Story", () => game.CallCheat("ShowStory"));
        yield return ("Offer", () => game.CallCheat("ShowOffer"));
    }

    /// <summary>
    /// The collection handler is fetched inside the lambda, so only the invocation needs an active
    /// collection. The constraint makes sure that T has the Initialize method for it.
    /// </summary>
    private static (string, Action) OfAlbum<T>()
        where T : CardCollectionPopup =>
        (typeof(T).Name, () =>
            PopupManager.Open<T>(popup => popup.Initialize(CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!))
        );

    /// <summary>For what later levels no longer have.</summary>
    private static void AtLevel(int level, Action open)
    {
        // The right side is evaluated completely before either assignment, so the variable
        // receives the old level although the same statement overwrites it. With a level of 25 and
        // an argument of 9, it holds 25 while the property holds 9.
        var user = CurrentGame.Player!.User;
        (var now, user.Level) = (user.Level, level);
        // The action must do its level check before it returns, because the next line ends the
        // temporary level.
        open();
        user.Level = now;
    }
}
