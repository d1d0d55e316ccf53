/*
 * Pairs names with actions that open popups, so that a caller can walk through the screens of the
 * game one at a time. The methods for home and board are iterators: taking a pair opens nothing,
 * and the popup appears only when the caller invokes the action. Their bodies read shared state
 * from CurrentGame, so a running game with its board, features and season has to exist before the
 * first pair is requested. Code between two yields runs when the next pair is requested, which
 * ties some side effects to the order of the entries. The private helpers cover the album popups
 * and the popup that needs a lower player level.
 */
namespace Workbench;

/// <summary>Lists the popups of the home screen and the board, with a function that opens each.</summary>
public static class PopupOpeners
{
    /// <summary>
    /// The body starts with the first step of the enumeration, not with the call, and a second
    /// enumeration reads the state again. The lambdas capture the values found then, so a pair that
    /// is kept for later still uses the challenge and season of that moment.
    /// </summary>
    public static IEnumerable<(string Name, Action Open)> GetHomePopupOpeners(HeadlessGame game)
    {
        var player = game.GameRoot.PlayerSave;
        var boardData = CurrentGame.MainBoardData;
        // The handler may be null here without any effect on the other entries. The null only
        // reaches a popup when one of the three challenge openers is invoked.
        var challenge = CurrentGame.Features!.GetHandler<DailyChallengeDayHandler>();
        var season = CurrentGame.Season!;
        yield return ("Settings", () => PopupManager.Open<SettingsPopup>(popup => popup.Initialize()));
        yield return ("TermsPrivacy", () => PopupManager.Open<TermsPrivacyPopup>());
        yield return ("DeleteAccount", () => PopupManager.Open<DeleteAccountPopup>());
        yield return ("SaveLoad", () => PopupManager.Open<LinkAccountPopup>(popup => popup.Initialize()));
        yield return ("Language", () => PopupManager.Open<ChooseLanguagePopup>(popup => popup.Initialize()));
        yield return ("LanguageWarning", () => PopupManager.Open<ChooseLanguageWarningPopup>(popup => popup.Initialize("de")));
        yield return ("Quit", () => PopupManager.Open<QuitPopup>());
        yield return ("Avatar", () => PopupManager.Open<PlayerProfilePopup>(popup => popup.Initialize()));
        yield return ("Name", () =>
            PopupManager.Open<ChangeNamePopup>(popup => popup.Initialize(game.GameRoot.BackendAccountController), isAutomatic: true)
        );
        // Runs when the caller asks for the pair after "Name". A caller that opens each popup as
        // it receives it has therefore already opened the name popup, while a caller that first
        // collects the pairs in a list runs this before it opens anything. Keep it directly behind
        // that entry.
        game.GameRoot.BackendAccountController.StopAskingForPlayerName();
        yield return ("Visit", () => PopupManager.Open<CharacterCollectionPopup>(popup => popup.Initialize()));
        yield return ("Download", () => PopupManager.Open<DownloadContentPopup>(popup => popup.Initialize(2, isVisitingCharacter: false)));
        yield return ("MetaTask", () => MakeoverTaskPopup.Open());
        yield return ("EarnCoins", () => EarnCoinsPopup.Open(hasTooFewCoins: true));
        yield return ("Leaderboard", () => PopupManager.Open<LeaderboardPopup>());
        yield return ("Inbox", () => PopupManager.Open<InboxPopup>(popup => popup.Initialize()));
        // The mail is created inside the lambda, so its creation time is the moment of opening and
        // not the moment of enumeration.
        yield return ("Mail", () =>
            PopupManager.Open<InboxMailPopup>(popup =>
                popup.Initialize(new(new() { CouponId = "letter", CreatedAt = DateUtils.GetCurrentUnixMilliseconds() }))
            )
        );
        yield return ("ItemCollection", () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize()));
        // The level is 9 only while Open runs. Whatever the popup reads in later frames is the
        // real level of the player again.
        yield return ("DiscoveryBox", () =>
            RunWithTemporaryPlayerLevel(9, () => PopupManager.Open<DiscoveryBoxPopup>(popup => popup.Initialize()))
        );
        yield return ("Calendar", () => PopupManager.Open<CalendarPopup>(popup => popup.Initialize()));
        yield return ("Shop", () => ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true)));
        yield return ("StarterPack", () => PopupManager.Open<StarterPackPopup>(popup => popup.Initialize()));
        yield return ("ChallengeMain", () => PopupManager.Open<DailyChallengeDayPopup>(popup => popup.Initialize(challenge!)));
        yield return ("ChallengeInfo", () => PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.Initialize(challenge!)));
        // Uses the same class as "ChallengeInfo", but with another initializer and an explicit
        // view name, so the type alone does not determine what is shown.
        yield return ("ChallengeWeek", () =>
            PopupManager.Open<DailyChallengeInfoPopup>(popup => popup.InitializeForWeekRewards(challenge!), "DailyChallengeWeekInfoPopup")
        );
        yield return ("BoardEvent", () => PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize()));
        yield return ("BoardEventInfo", () => PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize()));
        yield return ("Wheel", () => PopupManager.Open<PrizeWheelPopup>(popup => popup.Initialize()));
        // The view name comes from the current handler and is read when the opener runs, so a
        // handler must be current at that time.
        yield return ("Trail", () =>
            PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), EndlessTreasureHandler.Current!.PopupViewName)
        );
        yield return ("Safe", () => PopupManager.Open<GemSafePopup>(popup => popup.Initialize()));
        yield return ("SafeInfo", () => PopupManager.Open<GemSafeInfoPopup>(popup => popup.Initialize()));
        yield return ("DailyBundle", () => PopupManager.Open<DailyBundlesPopup>(popup => popup.Initialize()));
        yield return ("SeasonStart", () => PopupManager.Open<SeasonPassStartPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonMain", () => SeasonPassTrackPopup.OpenTrackPopup(season));
        yield return ("SeasonInfo", () => PopupManager.Open<SeasonPassInfoPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonGold", () => SeasonPassOfferPopup.OpenOffer(season, ""));
        yield return ("SeasonLast", () => PopupManager.Open<SeasonPassLastChancePopup>(popup => popup.Initialize(season)));
        yield return ("SeasonClaim", () => PopupManager.Open<SeasonPassRemainingRewardsPopup>(popup => popup.Initialize(season)));
        yield return ("SeasonFinish", () => PopupManager.Open<SeasonPassFinishPopup>(popup => popup.Initialize(season)));
        // The entries from here on take their names from the popup class, so renaming a class also
        // renames its entry.
        yield return CreateAlbumPopupOpener<CardAlbumTeaserPopup>();
        yield return CreateAlbumPopupOpener<CardAlbumStartPopup>();
        yield return CreateAlbumPopupOpener<CardAlbumMainPopup>();
        yield return CreateAlbumPopupOpener<CardAlbumInfoPopup>();
        yield return CreateAlbumPopupOpener<CardAlbumStarStorePopup>();
        yield return CreateAlbumPopupOpener<CardPackChancesPopup>();
        yield return CreateAlbumPopupOpener<CardAlbumAlmostFinishedPopup>();
    }

    /// <summary>
    /// Also an iterator. The board data is read once at the first step, but items and sets are
    /// looked up in it only when an opener runs.
    /// </summary>
    public static IEnumerable<(string Name, Action Open)> GetBoardPopupOpeners(HeadlessGame game)
    {
        var boardData = CurrentGame.MainBoardData;
        yield return ("Energy", () => EnergyPopup.Open());
        yield return ("OutOfEnergy", () => PopupManager.Open<OutOfEnergyPackPopup>(popup => popup.Initialize(), isAutomatic: true));
        yield return ("Inventory", () => PopupManager.Open<InventoryPopup>(popup => popup.Initialize()));
        yield return ("InventorySlots", () =>
            PopupManager.Open<PackageOfferPopup>(
                popup => popup.Initialize(IAPController.GetPackagesConfig().GetInventorySlotPackage()!),
                isAutomatic: true
            )
        );
        yield return ("InventoryInfo", () => PopupManager.Open<InventoryInfoPopup>(popup => popup.Initialize()));
        yield return ("ItemTree", () => ItemTreePopup.Open(new(11, 2)));
        // Takes the last item of set 150, so the set must exist and contain at least one item.
        yield return ("ItemDetails", () =>
            PopupManager.Open<AutoSpawnerInfoPopup>(popup => popup.Initialize(boardData.GetItemSetInCurrentChainVersion(150)!.Items[^1]))
        );
        yield return ("BoosterBuy", () => PopupManager.Open<BoosterBuyPopup>(popup => popup.Initialize(boardData.BoosterItemList[0])));
        // PutItem runs inside the initializer because the popup needs the item that it returns.
        // The opener thus changes the board as well as showing a popup, and "PickBox" and
        // "ChallengeChest" put their items with the same arguments 3 and 4.
        yield return ("Bubble", () =>
            PopupManager.Open<BubblePopPopup>(popup => popup.Initialize(game.PutItem("11_3 bubbled", 3, 4)), isAutomatic: true)
        );
        yield return ("PickBox", () => PopupManager.Open<PickBoxSelectionPopup>(popup => popup.Initialize(game.PutItem("510_1", 3, 4))));
        // Index 1 is the second item, so set 11 needs at least two.
        yield return ("PickBoxInfo", () =>
            PopupManager.Open<PickBoxItemInfoPopup>(popup => popup.Initialize(boardData.GetItemSetInCurrentChainVersion(11)!.Items[1]))
        );
        yield return ("ChallengeChest", () =>
            PopupManager.Open<DailyChallengeRewardChoicePopup>(popup => popup.Initialize(game.PutItem("3032_1", 3, 4)))
        );
        yield return ("RateUs", () =>
            PopupManager.Open<DoYouLikeTheGamePopup>(popup => popup.Initialize(completedTaskCount: 13), isAutomatic: true)
        );
        yield return ("Review", () => PopupManager.Open<RateUsPopup>(popup => popup.Initialize(completedTaskCount: 60), isAutomatic: true));
        yield return ("PurchaseFail", () =>
            PopupManager.Open<PurchaseFailPopup>(popup => popup.Initialize(PurchaseFailureReason.UserCancelled, ""))
        );
        // This entry, "Story" and "Offer" go through a cheat that is found by its name. The
        // compiler does not check these strings, so a renamed cheat only shows up when the opener
        // runs.
        yield return ("Multiplier", () => game.CallCheat("ShowMultiplier"));
        // The task is not awaited, so the action can return before the popup is open. The caller
        // has to let the game run on before it looks at the result.
        yield return ("AutoSpawner", () => AutoSpawnerInfoPopup.OpenTutorialAfterDelay().FireAndForget());
        yield return ("Story", () => game.CallCheat("ShowStory"));
        yield return ("Offer", () => game.CallCheat("ShowOffer"));
    }

    /// <summary>Lists the strip with the description of each booster. The game shows it while the player chooses an item.</summary>
    public static IEnumerable<(string Name, Action Open)> GetBoosterTargetPopupOpeners() =>
        BoardSceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons.Select(button =>
            ($"BoosterTarget-{button.Node.Name}", (Action)(() => BoosterTargetPopup.Open(button, button.BoosterEntity!)))
        );

    /// <summary>
    /// One type argument supplies both the name and the popup, so the two cannot drift apart. The
    /// constraint gives access to the Initialize method that takes an album. The current album is
    /// looked up when the opener runs, so it has to be active then, not yet during the enumeration.
    /// </summary>
    private static (string, Action) CreateAlbumPopupOpener<T>()
        where T : CardAlbumPopupBase =>
        (typeof(T).Name, () => PopupManager.Open<T>(popup => popup.Initialize(CardAlbumManager.Current!.CurrentAlbum!)));

    /// <summary>Used for popups that the game no longer shows at higher levels.</summary>
    private static void RunWithTemporaryPlayerLevel(int level, Action open)
    {
        var user = CurrentGame.Player!.User;
        // The old level must be saved before the next line overwrites it. For a player at level 30
        // and an argument of 9, the level goes from 30 to 9 and back to 30.
        var currentLevel = user.Level;
        user.Level = level;
        open();
        // Restored as soon as the action returns, so that the openers after this one see the real
        // level.
        user.Level = currentLevel;
    }
}
