/*
 * Lists popups with the names of their pictures and the calls that open them. Each entry goes
 * through Show, which checks the name filter, opens the popup, waits, takes the picture and closes
 * it again, so the entries run strictly one after the other. AtHome and AtBoard hold fixed lists,
 * while OfEvent builds its names from an event ID and the moment to which it sets the event.
 */
using VevazAzovaz.DailyChallenge;
using VevazAzovaz.RecurringEvents;

namespace Workbench;

// What there is to see, and how it opens.
internal sealed partial class Gallery
{
    /// <summary>
    /// Names are matched by their beginning, so related popups share a prefix. "Safe" on the
    /// command line also selects SafeInfo, and "Season" selects all entries from SeasonStart to
    /// SeasonFinish.
    /// </summary>
    private void AtHome()
    {
        // These lookups run outside Show, so an exception here leaves the method before the first
        // picture. Exceptions inside the lambdas below are caught by Try and cost only one entry.
        var player = _game.Master.BoardEntity;
        var boardData = _game.Master.MainBoardData;
        var challenge = Live.Features!.GetHandler<DailyChallengeDayHandler>();
        var season = _game.Master.ActiveSeason;
        Show("Settings", () => PopupManager.ShowSettingsPopup(true));
        Show("TermsPrivacy", PopupManager.ShowTermsPrivacyPopup);
        Show("DeleteAccount", PopupManager.ShowDeleteAccountPopup);
        Show("SaveLoad", PopupManager.ShowSaveLoadProgress);
        Show("Language", PopupManager.ShowChooseLanguage);
        Show("LanguageWarning", () => PopupManager.ShowChooseLanguageWarning("de"));
        Show("Quit", PopupManager.ShowQuitPopup);
        Show("Avatar", () => PopupManager.ShowAvatar(player, boardData));
        Show("Name", () => PopupManager.ShowChangeNamePopup(_game.Master.LeaderboardController));
        // Called directly, so it runs even if the filter skips the Name popup, and Try does not
        // catch its exceptions.
        _game.Master.LeaderboardController.KeepName();
        Show("Visit", () => PopupManager.ShowMetaVisit(player));
        Show("Download", () => PopupManager.ShowDownloadCharacter(2, isVisit: false));
        Show("MetaTask", () => PopupManager.ShowMetaTaskOrNewCharacter(false, false, null));
        Show("EarnCoins", () => PopupManager.ShowEarnCoinsPopup(true, true));
        Show("Leaderboard", PopupManager.ShowLeaderboard);
        Show("Inbox", PopupManager.ShowInboxPopup);
        // The mail is created here, so this entry does not need one in the inbox.
        Show("Mail", () => PopupManager.ShowInboxMailPopup(new(new() { CouponId = "letter" })));
        Show("ItemCollection", PopupManager.ShowItemCollection);
        Show("DiscoveryBox", PopupManager.ShowDiscoveryBoxClick);
        Show("Calendar", () => PopupManager.ShowCalendarPopup(true));
        Show("Shop", () => PopupManager.ShowShopClick(true));
        Show("StarterPack", () => PopupManager.ShowInstantStarterPackClick(true));
        Show("ChallengeMain", () => PopupManager.ShowDailyChallengeMain(challenge!));
        Show("ChallengeInfo", () => PopupManager.ShowDailyChallengeInfo(challenge!));
        Show("ChallengeWeek", () => PopupManager.ShowDailyChallengeWeekInfo(challenge!));
        Show("BoardEvent", PopupManager.ShowBoardEventPopupClick);
        Show("BoardEventInfo", PopupManager.ShowBoardEventInfoPopup);
        Show("Wheel", () => PopupManager.ShowDailyJackpotClick(true));
        Show("Trail", () => PopupManager.ShowInstantEndlessClick(true));
        Show("Safe", () => PopupManager.ShowInstantOrlansSafe(true));
        Show("SafeInfo", PopupManager.ShowInstantOrlansSafeInfo);
        Show("DailyBundle", () => PopupManager.ShowSegmentedDailyBundlePopup(true));
        Show("SeasonStart", () => PopupManager.ShowSeasonPassStart(season));
        Show("SeasonMain", () => PopupManager.ShowSeasonPassMain(season));
        Show("SeasonInfo", () => PopupManager.ShowSeasonPassInfo(season));
        Show("SeasonGold", () => PopupManager.ShowSeasonGoldPassPurchase(season));
        Show("SeasonLast", () => PopupManager.ShowSeasonPassLastChance(season));
        Show("SeasonClaim", () => PopupManager.ShowSeasonPassClaimRewards(season));
        Show("SeasonFinish", () => PopupManager.ShowSeasonPassFinish(season));
        // The enum name becomes the picture name, so "CardCollection" on the command line selects
        // all seven. The handler is looked up inside the lambda, so if that fails, each kind
        // prints its own message and the loop continues.
        foreach (
            var kind in (PopupType[])
                [
                    PopupType.CardCollectionTeaser,
                    PopupType.CardCollectionStart,
                    PopupType.CardCollectionMain,
                    PopupType.CardCollectionInfo,
                    PopupType.CardCollectionStarStore,
                    PopupType.CardCollectionProbability,
                    PopupType.CardCollectionAlmostFinished,
                ]
        )
            Show(kind.ToString(), () =>
                PopupManager.ShowCardCollection(CardCollectionHandlerManager.Current!.ActiveCardCollectionHandler!, kind)
            );
    }

    /// <summary>
    /// Some of these entries change the board when they open, so their order matters more than in
    /// AtHome.
    /// </summary>
    private void AtBoard()
    {
        var boardData = _game.Master.MainBoardData;
        Show("Energy", () => PopupManager.ShowEnergyPopup(true, false, true));
        Show("OutOfEnergy", PopupManager.ShowOutOfEnergyPackPopup);
        Show("Inventory", () => PopupManager.ShowInventoryClick(true));
        Show("InventoryInfo", () => PopupManager.ShowInventoryInfoPopup(true));
        Show("ItemTree", () => PopupManager.ShowItemTree(new(11, 2), false, null, null));
        // Shows the last item of the set. The set is looked up only when the entry runs, so a
        // missing one is reported under this name.
        Show("ItemDetails", () => PopupManager.ShowItemTreeDetails(boardData.GetBoardItemSet(150)!.Items[^1]));
        Show("BoosterBuy", () => PopupManager.ShowBoosterBuy(boardData.BoosterItemList[0], true));
        // This entry and the next two put their items at the same place, 3, 4, one after the
        // other. Put is inside the lambda, so an entry that the filter skips leaves the board as
        // it is.
        Show("Bubble", () => PopupManager.ShowBubblePopPopup(_game.Put("11_3 bubbled", 3, 4)));
        Show("PickBox", () => PopupManager.ShowPickBoxSelectionPopup(_game.Put("510_1", 3, 4)));
        Show("ChallengeChest", () => PopupManager.ShowDailyChallengePickChestConceptReward(_game.Put("3032_1", 3, 4)));
        Show("RateUs", () => PopupManager.ShowRateUsPopup(13, isQueued: false));
        Show("Review", () => PopupManager.ShowReviewPopup(60, isAtOnce: true));
        Show("PurchaseFail", () => PopupManager.ShowPurchaseFail(PurchaseFailureReason.UserCancelled, ""));
        // The cheats are given as text, so the compiler does not notice when one is renamed.
        Show("Multiplier", () => _game.CallCheat("ShowMultiplier"));
        Show("AutoSpawner", PopupManager.ShowAutoSpawnerTutorialPopup);
        Show("Story", () => _game.CallCheat("ShowStory"));
        Show("Offer", () => _game.CallCheat("ShowOffer"));
    }

    /// <summary>
    /// Event 3 gives, in this order, Event3-Teaser, Event3-Info, Event3-Start, Event3-Lesson,
    /// Event3-LastMinute and Event3-End.
    /// </summary>
    private void OfEvent(int id)
    {
        foreach (var moment in (EventMoment[])[EventMoment.Teaser, EventMoment.Start, EventMoment.LastMinute, EventMoment.End])
        {
            // Uses the same name as the picture below, so a failure to set the moment is printed
            // under that name, and the loop goes on.
            Try($"Event{id}-{moment}", () => RecurringEventCheats.SetEventTime(id, moment));
            Settle();
            // The change of the moment may have opened popups. They have to go before Show opens
            // its own.
            CloseAll();
            if (moment == EventMoment.Start)
                Show($"Event{id}-Info", () => PopupManager.ShowRecurringEventInfo(Handler()));
            Show($"Event{id}-{moment}", () => PopupManager.ShowRecurringEventMainPopup(Handler(), false, true));
            if (moment == EventMoment.Start)
                Show($"Event{id}-Lesson", () => PopupManager.ShowRecurringEventMainPopup(Handler(), true, true));
        }

        // Asks for the handler each time, because the moment changes between the calls.
        RecurringEventHandlerBase Handler() => Live.Features!.GetHandlerWithoutCheck<RecurringEventHandlerBase>(id)!;
    }
}
