/*
 * Plays a week-long board event from the player's side in a headless game and checks the save, the
 * open popups, the top bar and the analytics reports. Each test builds its own BoardWeekTestGame,
 * whose constructor ends on the home screen, normally with the event's invitation open. A test
 * then enters the event's board with OpenEventBoard, changes the save, the config or the clock,
 * lets the game run, and compares the result with values it read before. Popups, features and the
 * top bar are reached through static members, so a test must read them after the step that creates
 * them. Energy, won items and price steps exist both in EventSave and in User, and many tests
 * check that one changes while the other stays.
 */
using Newtonsoft.Json.Linq;
using Tests.PopupsTests;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.BoardWeeksTests;

public class BoardWeekTests
{
    /// <summary>
    /// The helper MergeSpawnerAndTapIt and the tests that use it share these numbers. Each tap
    /// costs one energy, so eight taps turn 100 into 92. The count must stay above five, because
    /// the pause comes before the sixth tap.
    /// </summary>
    private const int TapCountOnMergedSpawner = 8,
        PauseBetweenTapsSeconds = 60;

    private const int SecondsPerDay = BoardWeekTestGame.SecondsPerDay;

    /// <summary>
    /// These ids have to agree with the texts in ItemCodes. Set 10101 at level 5, for instance, is
    /// written as "10101_5" and compared with GardenSpawnerLevel5.
    /// </summary>
    private const int GardenSpawnerSetId = 10101,
        FlowerSetId = 10102;

    /// <summary>The end popup is the invitation popup, but reports add this suffix to its name.</summary>
    private const string EndPopupNameSuffix = "_finish";

    /// <summary>
    /// The save looks up tutorial steps by number, so the enum values are cast here once. The tests
    /// hand the array to IsTutorialStepCompleted to check the three steps together.
    /// </summary>
    private static readonly int[] s_boardWeekTutorialSteps =
    [
        (int)TutorialStepId.BoardEventIcon,
        (int)TutorialStepId.BoardEventInfo,
        (int)TutorialStepId.BoardEventPlay,
    ];

    [Fact]
    public void APlayerBelowTheEventsUnlockLevelSeesNothingOfTheEvent()
    {
        // The player gets level 6 - 1 = 5, the highest level without access, so a comparison that
        // is off by one would already make the icon or the invitation appear.
        const int UnlockLevelOfEvent = 6;
        using var game = new BoardWeekTestGame(level: UnlockLevelOfEvent - 1);
        Assert.False(BoardWeekTestGame.IsHomeIconVisible);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void OnlyPopupsThatThePlayerRequestsOpenOnTheEventsBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // The test feature asks for the news popup as long as this flag is false. ShowNews sets it
        // when the popup really opens, so a request that is refused on the event's board stays due
        // and can succeed later at home.
        var wasNewsShown = false;
        PopupRequestingTestFeature.StartTestFeatureThatRequestsPopups(() => wasNewsShown ? null : new(PopupPriority.News, ShowNews));
        // Forces an attempt at once. Without it, the missing popup two seconds later could simply
        // mean that nobody had tried to open one yet.
        DuePopupOpener.TryOpenDuePopupImmediately();
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);

        // The same popup type is used for both requests, so the flag isAutomatic is what decides
        // whether it may open on the event's board.
        PopupManager.OpenWhenIdle<NoticePopup>(() => OpenNotice("requested by player", isAutomatic: false));
        game.RunFor(1);
        Assert.Equal("requested by player", GetReportedPopupName());

        // This key press closes the notice. ReturnToMainBoard presses Escape again, and that
        // second press has to reach the board and not a popup.
        game.PressKey(Key.Escape);
        game.RunFor(1);
        game.ReturnToMainBoard();
        // The news is still due because its request was held back and not dropped. The call
        // returns true when the popup with the reported name "news" is found.
        Assert.True(game.GoHomeAndClosePopupsUntil(() => GetReportedPopupName() == "news"));

        void ShowNews()
        {
            wasNewsShown = true;
            OpenNotice("news", isAutomatic: true);
        }

        // The last argument of Initialize is the name that GetReportedPopupName returns, which
        // tells the two notices apart although their type is the same.
        static void OpenNotice(string name, bool isAutomatic) =>
            PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", name), isAutomatic: isAutomatic);
    }

    [Theory]
    [InlineData("tasks", nameof(NullReferenceException))]
    [InlineData("board file", "events/10100/board.json is broken")]
    public void AnEventWhoseBoardCannotBeCreatedIsClosedForADay(string missingPart, string expectedErrorText)
    {
        // The error is announced before it happens, as the game records errors with this text in
        // LoggedExpectedErrors, and the test waits for that list to fill.
        using var game = new BoardWeekTestGame { ExpectedErrorText = expectedErrorText };
        using (var content = new ContentFolderCopy())
        {
            // Both cases break the creation of the board at different points: a config without
            // tasks leads to a null reference, and an empty board file leads to the error that
            // names the file.
            if (missingPart == "tasks")
                game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!.Tasks = null!;
            else
                content.WriteFile("events/10100/board.json", "");
            game.RunFor(1);
            game.Tap("BoardWeekPopup/PlayButton");
            game.RunUntil(() => game.LoggedExpectedErrors.Count > 0);
            // After the error the player must land on the main board with input enabled. Waiting
            // for the error alone would not show that the game recovers from the half-finished
            // change of boards.
            game.RunUntil(() =>
                BoardSceneController.Instance?.BoardController.Session is { IsEventBoard: false, IsInitialized: true } && game.AcceptsInput
            );
        }
        // The block above has ended, so the changed content folder is already disposed before the
        // visit on the next day, which has to succeed.
        game.GoHome();
        Assert.False(GameRoot.Instance.LoadingScreenController.LoadingScreenParent.Active);
        Assert.False(BoardWeekTestGame.IsHomeIconVisible);

        // One day later the event must be open again. The last call is itself the check:
        // OpenEventBoard waits until the event's board is initialized and accepts input, so it
        // cannot finish if the event is still closed.
        game.ShiftClock(SecondsPerDay);
        game.GoHome();
        game.OpenEventBoard();
    }

    [Fact]
    public void ABoardCellWithoutAConfigIsEmpty()
    {
        using var game = new BoardWeekTestGame();
        // Each cell takes a config from this list, so none is left for the last cell.
        game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!.InitialPositionData.RemoveAt(0);
        // The entry has to be removed before this first visit, because the cells are filled when
        // the board is created. Removing the first entry shifts the others forward by one, which
        // is why the last cell goes without and not the first.
        game.OpenEventBoard();
        var lastCell = game.EventSave.Positions[^1];
        Assert.Null(lastCell.Item);
    }

    [Fact]
    public void ItemsThatNoLongerFitOnASmallerBoardAreMovedToTheWonItemsOnce()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // Rows are counted from zero, so RowCount as a row index is one past the last row. With 9
        // rows the last one has index 8, and a cell in row 9 lies outside the board.
        var cellBelowBoard = new Coordinate(0, game.Board.BoardData.RowCount);
        // Neither may become a won item: older saves hold an empty item in each empty cell, and an item in a bubble must be bought.
        var emptyItem = new ItemEntity();
        // Two spawners that differ in level are used, so the list of won items shows which of them
        // was moved: "10101_4" would mean the bubble, "10101_5" the free item.
        var bubble = ItemEntityFactory.Create(new(GardenSpawnerSetId, 4), "", cellBelowBoard);
        bubble.IsBubbled = true;
        var freeItem = ItemEntityFactory.Create(new(GardenSpawnerSetId, 5), "", cellBelowBoard);
        foreach (var item in (ItemEntity[])[emptyItem, bubble, freeItem])
            game.EventSave.Positions.Add(new(cellBelowBoard, new BoardCellEntity(cellBelowBoard), item));
        // Read before the board is opened again, so the expected list is whatever had been won
        // until then plus the one free item at its end.
        var wonBefore = GetWonItems();

        game.GoHome();
        // The first visit moves the item, and the second one must find nothing left to move. If
        // the item stayed in its old cell, "10101_5" would appear twice after the second visit.
        for (var visit = 1; visit <= 2; visit++)
        {
            game.OpenEventBoard();
            Assert.Equal([.. wonBefore, GardenSpawnerLevel5], GetWonItems());
            game.GoHome();
        }

        List<string> GetWonItems() => game.EventSave.ActiveRewards.ConvertAll(won => $"{won.SetID}_{won.Level}");
    }

    [Fact]
    public void TheInvitationToARunningEventLetsThePlayerEnter()
    {
        using var game = new BoardWeekTestGame();
        AssertEventInvitationHasTextAndButton(game, "The garden party has begun!", "Play");
    }

    [Fact]
    public void TheInvitationNamesTheUnlockLevelToAPlayerWhoIsBelowIt()
    {
        using var game = new BoardWeekTestGame();
        var handler = game.GameRoot.FeatureManager.BoardWeekHandler;
        // The invitation is already open for the player of level 9 when the level is raised to 12,
        // so it has to take over the new condition during the second that the helper lets pass.
        handler.ShownOrRunningWeekConfig!.EventLevel = 12;
        AssertEventInvitationHasTextAndButton(game, "Reach level 12 to join the garden party!", "OK");
    }

    [Fact]
    public void TheInvitationOpensAutomaticallyOnlyOnceForAPlayerBelowTheUnlockLevel()
    {
        using var game = new BoardWeekTestGame();
        var handler = game.GameRoot.FeatureManager.BoardWeekHandler;
        // The player is exactly one level short, 9 against 10, which is the closest case to being
        // allowed in.
        handler.ShownOrRunningWeekConfig!.EventLevel = game.User.Level + 1;
        game.RunFor(1);
        Assert.Equal(nameof(BoardWeekPopup), game.PopupName);
        // The popup that is open now came from the automatic request. No further request may be
        // due, or the invitation would come back after it is closed.
        Assert.Null(handler.GetDuePopupRequest());
    }

    [Fact]
    public void TheInvitationToAnEventThatStartsSoonLeadsBackToTheHomeScreen()
    {
        using var game = new BoardWeekTestGame();
        const int OneMinuteInMs = 60_000;
        var week = game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!;
        // Moves the start from the past to one minute ahead, so the event is announced but not
        // running. The following steps take only a few seconds and stay before the start.
        week.EventStartUnix = DateUtils.GetCurrentUnixMilliseconds() + OneMinuteInMs;
        AssertEventInvitationHasTextAndButton(game, "The gate opens soon!", "OK");
        // The button has the same path in both states of the popup. Before the start it merely
        // closes the invitation, so the player stays at home and no board is loaded.
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1);
        Assert.Equal("home", game.ScreenName);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void TheInvitationShowsTheRewardsOfTheLastLevel()
    {
        using var game = new BoardWeekTestGame();
        // The event's config contains these rewards for the last level.
        const string Gems = "40",
            Coins = "300",
            Boosters = "x2",
            ChestWithoutText = "";
        // The comparison below includes the order, so it fails both when an amount in the last
        // level's config changes and when the reward views are arranged differently.
        var rewards = PopupManager.FindActivePopup<BoardWeekPopup>()!.GrandPrizeRewardsParent.GetComponentsInChildren<RewardView>();
        Assert.Equal([Gems, Coins, Boosters, ChestWithoutText], rewards.Select(reward => reward.AmountText.Text));
    }

    [Fact]
    public void ClosingTheInfoPopupReturnsToTheInvitation()
    {
        using var game = new BoardWeekTestGame();
        game.Tap("InfoButton");
        game.RunFor(1.5f);
        Assert.Equal(nameof(BoardWeekInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.Equal(nameof(BoardWeekPopup), game.PopupName);
    }

    [Fact]
    public void TheInvitationOpensOncePerEventRun()
    {
        const int OneHour = 3600;
        using var game = new BoardWeekTestGame();
        game.Tap("BoardWeekPopup/CloseButton");
        // The three restarts add up: one hour, then one day, then six days make 7 days and 1 hour.
        // The first two stay within the current run, and the third reaches the next one, where the
        // invitation is due again.
        game.Restart(OneHour);
        game.GoHome();
        Assert.Equal("none", game.PopupName);
        Assert.True(BoardWeekTestGame.IsHomeIconVisible);
        game.Restart(SecondsPerDay);
        game.GoHome();
        Assert.Equal("none", game.PopupName);

        // The next event run starts a week after this one.
        game.Restart(6 * SecondsPerDay);
        game.GoHome();
        Assert.Equal(nameof(BoardWeekPopup), game.PopupName);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AWeekLaterTheEndPopupOpensBeforeTheInvitationToANewEventRunWithoutProgress(bool isGameClosedMeanwhile)
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        // Must be read before the clock moves, since EventSave describes the new run once that has
        // begun.
        var startOfFirstWeek = game.EventSave.EventStartUnix;
        // A week can pass in two ways. A restart loads the save anew, while a minimized game keeps
        // its objects in memory and has to notice the end of the run by itself. Both must give the
        // same order of popups.
        if (isGameClosedMeanwhile)
            game.Restart(7 * SecondsPerDay);
        else
            game.MinimizeWindowFor(7 * SecondsPerDay);
        game.GoHome();
        Assert.EndsWith(EndPopupNameSuffix, GetReportedPopupName());

        // The end popup has to be closed first. It has the same type as the invitation, so the
        // condition in the next line would otherwise be met at once by the wrong popup.
        game.PressKey(Key.Escape);
        game.ClosePopupsUntil(() => game.PopupName == nameof(BoardWeekPopup));
        var reportedNameOfInvitation = $"BoardEvent{BoardWeekTestGame.DefaultBoardWeekId}";
        // Compares the whole name, "BoardEvent10100", and so also proves that the suffix of the
        // end popup is gone.
        Assert.Equal(reportedNameOfInvitation, GetReportedPopupName());
        // The new run starts exactly one week after the old one, not at the moment of the player's
        // return: 7 × 86,400 × 1,000 = 604,800,000 milliseconds later.
        Assert.Equal(startOfFirstWeek + 7 * SecondsPerDay * 1000L, game.EventSave.EventStartUnix);
        game.OpenEventBoard();
        const int FirstLevel = 1;
        Assert.Equal(FirstLevel, game.EventSave.Step);
    }

    [Fact]
    public void AnAdClipOnTheEventsBoardGivesEventEnergy()
    {
        const int EnergyPerAdClip = 30;
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        var (eventEnergy, playerEnergy) = (game.EventSave.SpecialEnergy, game.User.Energy);
        game.Tap("EnergyPanel");
        game.RunFor(1);
        game.Tap("AdRefillButton");
        // Lets the clip play to its end and adds four seconds, within which the reward must have
        // reached the save and the energy text.
        game.RunFor(AdClip.DurationSeconds + 4);
        Assert.Equal(eventEnergy + EnergyPerAdClip, game.EventSave.SpecialEnergy);
        Assert.Equal(playerEnergy, game.User.Energy);
        // On the event's board the energy text in the top bar shows the event's energy, so it has
        // to follow the save of the event and not that of the player.
        Assert.Equal($"{eventEnergy + EnergyPerAdClip}", TopBarController.CurrentTopBar!.EnergyText.Text);
    }

    [Fact]
    public void BuyingEventEnergyForGemsRaisesOnlyThePriceOfEventEnergy()
    {
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        var (eventEnergy, playerEnergy) = (game.EventSave.SpecialEnergy, game.User.Energy);
        const int Gems = 500,
            LowestPriceIndex = 0;
        // A fixed amount makes the purchase affordable whatever the player starts with. The test
        // then asks only whether gems were spent, so it does not depend on the price.
        game.User.Gem = Gems;
        game.Tap("EnergyPanel");
        game.RunFor(1);
        game.Tap("GemRefillButton");
        game.RunFor(4);
        Assert.True(game.User.Gem < Gems, "No gems were spent");
        Assert.True(game.EventSave.SpecialEnergy > eventEnergy, "The event's energy has not grown");
        Assert.Equal(playerEnergy, game.User.Energy);
        // The event and the player each keep their own price step. The purchase moves the event's
        // step from 0 to 1, and the player's step stays at 0, so energy on the main board costs no
        // more than before.
        Assert.Equal(LowestPriceIndex + 1, game.EventSave.CurrentEnergyPriceIndex);
        Assert.Equal(LowestPriceIndex, game.User.CurrentEnergyPriceIndex);
    }

    [Fact]
    public void ItemsOfAnOldEventSaveGetAnOriginHistory()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // Old versions did not save where an item came from.
        foreach (var saved in game.EventSave.Positions)
            saved.Item?.RewardHistoryEntity = null;
        // The histories are added when a board is built from the save. The player therefore has to
        // leave and come back, because the items that are already on the board would not be loaded
        // again.
        game.GoHome();
        game.OpenEventBoard();
        Assert.All(game.Board.Items, item => Assert.NotNull(item.Entity.RewardHistoryEntity));
    }

    [Fact]
    public void EachItemAndItemSetOfTheEventHasAName()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var texts = Localizer.Instance;
        // The name of the set is appended to the names of its items, so one check covers both, and
        // Assert.All reports the sets that fail.
        Assert.All(game.Board.BoardData.GetAllItemSets(), set =>
            Assert.DoesNotContain("", set.Items.Select(texts.GetItemName).Append(texts.GetItemSetName(set)))
        );
    }

    [Fact]
    public void TheProgressPopupShowsWhichLevelsAreLockedCurrentOrCompleted()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        OpenBoardWeekProgressPopup(game);
        // The rows go from the highest level down to the first. The grand prize above the list is a level of its own without a row.
        var rowCount = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.Levels.LevelItems.Count - 1;
        // With five levels, for example, there are four rows: three locked ones and at the bottom
        // the current first level.
        Assert.Equal([.. Enumerable.Repeat("locked", rowCount - 1), "current: 1"], DescribeRows());

        game.PressKey(Key.Escape);
        game.RunFor(1);
        // The step is changed while the popup is closed, so the next popup builds its rows from
        // level 3. Levels 2 and 1 lie below it and count as completed, which leaves rowCount - 3
        // locked rows above.
        game.EventSave.Step = 3;
        OpenBoardWeekProgressPopup(game);
        Assert.Equal([.. Enumerable.Repeat("locked", rowCount - 3), "current: 3", "completed", "completed"], DescribeRows());

        // Turns each row into a text by what is visible. The lock is checked first, a completed
        // level needs both the check mark and the colored line, and a row that matches nothing
        // becomes "unknown" and fails the comparison.
        static IEnumerable<string> DescribeRows() =>
            Node
                .Root.GetComponentsInChildren<BoardWeekLevelRow>()
                .Select(level =>
                    level.LockImage.Active ? "locked"
                    : level.CheckMarkImage.Active && level.LineToNextLevel.Color == level.CompletedLineColor ? "completed"
                    : level.ProgressBar.Node.Active ? $"current: {level.LevelText.Text}"
                    : "unknown"
                );
    }

    [Fact]
    public void TheProgressPopupShowsTheLevelOfTheGrandPrizeAndTheRemainingDays()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        OpenBoardWeekProgressPopup(game);
        var popup = PopupManager.FindActivePopup<BoardWeekProgressPopup>()!;
        var levelCount = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.Levels.LevelItems.Count;
        Assert.Equal($"{levelCount}", popup.GrandPrizeLevelText.Text);
        // The event lasts a week, and the test starts on its second day.
        const string FiveOrSixDays = "^[56]d";
        Assert.Matches(FiveOrSixDays, popup.Countdown.CountdownText.Text);
    }

    [Fact]
    public void EventSpawnersSpendEventEnergyInsteadOfPlayerEnergy()
    {
        const int EnergyAtStart = 100;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        MergeSpawnerAndTapIt(game);
        // Both kinds of energy start at 100. The eight taps lower the event's to 92, and the next
        // line shows that the player's is untouched.
        Assert.Equal(EnergyAtStart - TapCountOnMergedSpawner, game.EventSave.SpecialEnergy);
        Assert.Equal(EnergyAtStart, game.User.Energy);
    }

    [Fact]
    public void TheCountdownToNewEventEnergyStartsWithTheFirstTapOnASpawner()
    {
        const int MaxSecondsOfTaps = 8;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        MergeSpawnerAndTapIt(game);
        // The time already waited is the full interval minus what is left of it. The taps take at
        // least 8 × 0.5 = 4 seconds and the pause 60, so about 64 seconds are expected. A
        // countdown that started before the helper's five idle minutes would give more than 360.
        var remainingMs = game.EventSave.NextEnergyUpdatesAt - DateUtils.GetCurrentUnixMilliseconds();
        var fullWaitMs = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.GetEnergyRefillIntervalMs();
        var waitedSeconds = (fullWaitMs - remainingMs) / 1000.0;
        // The wait excludes the five minutes with full energy before the first tap.
        Assert.InRange(waitedSeconds, PauseBetweenTapsSeconds, PauseBetweenTapsSeconds + MaxSecondsOfTaps);
    }

    [Fact]
    public void BothBoardsAndTheVisitCountOfTheEventAreKeptWhenBalanceValuesChange()
    {
        using var game = new BoardWeekTestGame();
        // Read at home, where game.Board is still the main board. After the next line the same
        // property leads to the event's board.
        var itemsOfMainBoard = GetItemsOnBoard(game);
        game.OpenEventBoard();
        MergeSpawnerAndTapIt(game);
        var itemsOfEventBoard = GetItemsOnBoard(game);

        UseNewBalanceValuesAtNextStart(game);
        game.Restart();
        // The game starts on the main board, so this list is compared before the event is opened
        // again.
        Assert.Equal(itemsOfMainBoard, GetItemsOnBoard(game));
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(itemsOfEventBoard, GetItemsOnBoard(game));
        // One visit before the restart and one after it make two. A count of one would mean that
        // the event's save had been replaced when the balance values changed.
        const int VisitsBeforeAndAfterRestart = 2;
        Assert.Equal(VisitsBeforeAndAfterRestart, game.EventSave.GetBoardVisitCount());
    }

    [Fact]
    public void TheEventsEnergyIsRefilledWhileTheGameIsClosedEvenIfBalanceValuesChange()
    {
        const int RefilledEnergy = 3;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        MergeSpawnerAndTapIt(game);
        var energy = game.EventSave.SpecialEnergy;
        var refillSeconds = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.GetEnergyRefillIntervalMs() / 1000;
        UseNewBalanceValuesAtNextStart(game);
        const int SecondsAfterLastRefill = 10;
        // The countdown has already run for about 64 seconds when the game closes, so the total is
        // three intervals plus about 74 seconds. Exactly three points are expected as long as one
        // interval is longer than that rest.
        game.Restart(RefilledEnergy * refillSeconds + SecondsAfterLastRefill);
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(energy + RefilledEnergy, game.EventSave.SpecialEnergy);
        Assert.Equal($"{energy + RefilledEnergy}", TopBarController.CurrentTopBar!.EnergyText.Text);
    }

    [Fact]
    public void AVisitOfTheEventsBoardKeepsTheWonItemsOfTheMainBoard()
    {
        using var game = new BoardWeekTestGame();
        // The item goes to the player's won items, a list apart from EventSave.ActiveRewards. It
        // is added before the visit, so the change of boards has a chance to lose it.
        game.User.AddWonItem(HairSetId, 3, "test");
        game.OpenEventBoard();
        Assert.Contains(game.User.ActiveRewards, reward => reward is { SetID: HairSetId, Level: 3 });
    }

    [Fact]
    public void TheSpawnerOfAnEventItemIsFoundOnTheEventsBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        Assert.NotEmpty(new ItemSourceFinder(game.Board).FindSpawnedItemsOrSources(new(FlowerSetId, 1)));
    }

    [Fact]
    public void DiscoveredItemsOfTheEventStayDiscoveredWhenBalanceValuesChange()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        MergeSpawnerAndTapIt(game);
        var discoveredItems = GetDiscoveredItems();
        // Makes sure that the taps really discovered a flower. Without this, the comparison after
        // the restart could succeed although nothing of the event had been recorded.
        Assert.Contains(discoveredItems, item => item.SetID == FlowerSetId);

        UseNewBalanceValuesAtNextStart(game);
        game.Restart();
        Assert.Equal(discoveredItems, GetDiscoveredItems());

        List<ItemInfo> GetDiscoveredItems()
        {
            var player = game.GameRoot.PlayerSave;
            // A discovered item can be in any of three lists, depending on whether its reward is
            // still claimable or it was seen elsewhere, so they are joined in a fixed order.
            return [.. player.SeenItemList, .. player.RewardClaimableItemList, .. player.SeenElseWhereItemList];
        }
    }

    /// <summary>
    /// Merges two parts to a spawner, waits with full energy, and taps the spawner eight times, with one pause.
    /// </summary>
    private static void MergeSpawnerAndTapIt(BoardWeekTestGame game)
    {
        const int FiveMinutes = 300;
        // Dragging one part onto the other leaves the merged spawner in the target cell "3,3",
        // which is the cell that the loop taps.
        game.Drag("2,3", "3,3");
        game.RunFor(1);
        // Energy is still full here, so these 300 seconds must not count toward the next refill.
        // The countdown test relies on them to tell the first tap from an earlier start.
        game.ShiftClock(FiveMinutes);
        for (var tap = 0; tap < TapCountOnMergedSpawner; tap++)
        {
            // Taps are counted from zero, so five taps come before the pause and three after it.
            // The pause therefore lies inside a running countdown.
            if (tap == 5)
                game.ShiftClock(PauseBetweenTapsSeconds);
            game.Tap("3,3");
            game.RunFor(0.5f);
        }
    }

    /// <summary>
    /// Sets the flag in the config and in the save, as the save already exists at this point with
    /// its own copy. Both must be set before the board opens.
    /// </summary>
    private static void OpenEventBoardThatUsesPlayerEnergy(BoardWeekTestGame game)
    {
        game.GameRoot.FeatureManager.BoardWeekHandler.ShownOrRunningWeekConfig!.UseDefaultEnergies = true;
        game.EventSave.UseDefaultEnergy = true;
        game.OpenEventBoard();
    }

    private static void OpenBoardWeekProgressPopup(BoardWeekTestGame game)
    {
        PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
        game.RunFor(1);
    }

    /// <summary>Only an invitation with the button "Play" also has an information button.</summary>
    private static void AssertEventInvitationHasTextAndButton(BoardWeekTestGame game, string text, string buttonText)
    {
        game.RunFor(1);
        var popup = PopupManager.FindActivePopup<BoardWeekPopup>()!;
        // The description is checked for a part of its text, but the caption of the button must
        // match completely, because it also decides whether the information button is expected.
        Assert.Contains(text, popup.EventDescriptionText.Text);
        Assert.Equal(buttonText, popup.PlayButtonText.Text);
        Assert.Equal(buttonText == "Play", popup.InfoButton.Node.Active);
    }

    /// <summary>Removes the player's group for balance tests.</summary>
    private static void UseNewBalanceValuesAtNextStart(BoardWeekTestGame game)
    {
        // Takes effect only at the next start, so the callers restart the game afterwards. The
        // save is written at once so that the restart reads the changed group.
        game.User.BalanceTestEntity = new() { SavedGroup = -1 };
        game.User.SavePlayerData();
    }

    /// <summary>
    /// Items are compared as texts because a restart creates new objects for them. The texts can
    /// still be equal when the objects are not.
    /// </summary>
    private static List<string> GetItemsOnBoard(BoardWeekTestGame game) => [.. game.Board.Items.Select(item => $"{item.Entity}")];

    /// <summary>
    /// Returns null when no popup is open. The reported name says more than game.PopupName, which
    /// is the type's name: the invitation and the end popup differ only here.
    /// </summary>
    private static string? GetReportedPopupName() => PopupManager.FindActivePopup()?.GetNameForAnalytics();

    [Fact]
    public void AStartedLevelStillNeedsTheSamePointsWhenTheConfigChanges()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // The current config needs fewer points than the level needed at its start.
        const int PointsAtStart = 99;
        // The points needed are stored in the save when a level begins. Writing 99 there imitates
        // a level that was begun under another config, and the restart makes the game read the
        // save and the config together.
        game.EventSave.BegunStepXP = PointsAtStart;
        game.Restart();
        game.GoHome();
        game.OpenEventBoard();
        OpenBoardWeekProgressPopup(game);
        // Only the row of the current level shows a progress bar. Single fails if there is no such
        // row or more than one.
        var currentLevel = Node.Root.GetComponentsInChildren<BoardWeekLevelRow>().Single(row => row.ProgressBar.Node.Active);
        Assert.Equal(PointsAtStart, currentLevel.ProgressBar.MaxValue);
    }

    [Fact]
    public void AnOpenInvitationBecomesTheEndPopupWhenTheEventEnds()
    {
        using var game = new BoardWeekTestGame();
        // The popup is kept in a variable to show that this very object turns into the end popup
        // and is not closed and replaced.
        var popup = FindInvitationToRunningEvent();
        ShiftClockToEventEnd(game);
        game.RunFor(1);
        AssertIsEndPopup(popup);
        CloseEndPopupAndAssertHomeScreenIsBack(game);
    }

    [Fact]
    public void ClosingTheInfoPopupAfterTheEndOfTheEventOpensTheEndPopup()
    {
        using var game = new BoardWeekTestGame();
        game.Tap("InfoButton");
        game.RunFor(1.5f);
        ShiftClockToEventEnd(game);
        game.RunFor(1);
        // The end of the event leaves the information popup open, so the player is not interrupted
        // while reading. The change becomes visible only after it is closed.
        Assert.Equal(nameof(BoardWeekInfoPopup), game.PopupName);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        var endPopup = PopupManager.FindActivePopup<BoardWeekPopup>()!;
        AssertIsEndPopup(endPopup);
        Assert.Equal("click_meta", endPopup.GetOpenReason());
        CloseEndPopupAndAssertHomeScreenIsBack(game);
    }

    [Fact]
    public void TheEndOfTheEventDoesNotCompleteATutorialThatHasNotStarted()
    {
        using var game = new BoardWeekTestGame();
        ShiftClockToEventEnd(game);
        game.RunFor(1);
        AssertIsEndPopup(PopupManager.FindActivePopup<BoardWeekPopup>()!);
        // The counterpart to the next test: the end of the event may complete the steps only when
        // the tutorial was in progress.
        Assert.DoesNotContain(s_boardWeekTutorialSteps, game.GameRoot.PlayerSave.IsTutorialStepCompleted);
    }

    [Fact]
    public void ATutorialThatExplainsTheInvitationIsCompletedWhenTheEventEnds()
    {
        using var game = new BoardWeekTestGame(hasTutorials: true);
        WaitForTutorialStep(game, TutorialStepId.BoardEventIcon);
        game.Tap(BoardWeekTestGame.HomeIconNodePath);
        WaitForTutorialStep(game, TutorialStepId.BoardEventInfo);
        var popup = FindInvitationToRunningEvent();
        ShiftClockToEventEnd(game);
        game.RunFor(1);
        AssertIsEndPopup(popup);
        // The third step was never reached, yet it counts as completed too. Otherwise the tutorial
        // would still wait for a button that no longer starts the event.
        Assert.All(s_boardWeekTutorialSteps, step => Assert.True(game.GameRoot.PlayerSave.IsTutorialStepCompleted(step)));
        CloseEndPopupAndAssertHomeScreenIsBack(game);
    }

    [Fact]
    public void TheEventsTutorialLeadsFromTheIconToTheBoard()
    {
        using var game = new BoardWeekTestGame(hasTutorials: true);
        WaitForTutorialStep(game, TutorialStepId.BoardEventIcon);
        game.Tap(BoardWeekTestGame.HomeIconNodePath);
        WaitForTutorialStep(game, TutorialStepId.BoardEventInfo);
        game.Tap("InfoButton");
        game.RunFor(2);
        game.Tap("BoardWeekInfoPopup/CloseButton");
        WaitForTutorialStep(game, TutorialStepId.BoardEventPlay);
        game.Tap("BoardWeekPopup/PlayButton");
        // Waits for the progress popup directly instead of using OpenEventBoard, which would also
        // wait for the end of its animation and close it.
        game.RunUntil(() => game.PopupName == nameof(BoardWeekProgressPopup));
        Assert.All(s_boardWeekTutorialSteps, step => Assert.True(game.GameRoot.PlayerSave.IsTutorialStepCompleted(step)));
    }

    [Fact]
    public void OneTapClosesTheFirstProgressPopupDuringItsAnimation()
    {
        using var game = new BoardWeekTestGame();
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunUntil(() => game.PopupName == nameof(BoardWeekProgressPopup));
        // 1.8 seconds lie within the animation, which the check below confirms. If the animation
        // is made shorter, this value has to shrink with it.
        const float SecondsDuringAnimation = 1.8f;
        game.RunFor(SecondsDuringAnimation);
        // The save marks the popup as shown only after its animation.
        Assert.False(game.EventSave.IsProgressPopupShown);
        game.Tap("BoardWeekProgressPopup/CloseButton");
        game.RunFor(1.5f);
        Assert.Equal("none", game.PopupName);
        // Closing the popup early must mark it as shown as well, or it would open again at the
        // next visit.
        Assert.True(game.EventSave.IsProgressPopupShown);
    }

    [Fact]
    public void AnInterruptedTutorialOfTheEventStartsAgainAtTheIcon()
    {
        using var game = new BoardWeekTestGame(hasTutorials: true);
        WaitForTutorialStep(game, TutorialStepId.BoardEventIcon);
        game.Tap(BoardWeekTestGame.HomeIconNodePath);
        WaitForTutorialStep(game, TutorialStepId.BoardEventInfo);
        // The game closes at the second step. The tutorial then returns to the icon, because after
        // the restart the player stands on the home screen and has to open the invitation again.
        game.Restart(SecondsPerDay);
        game.GoHome();
        WaitForTutorialStep(game, TutorialStepId.BoardEventIcon);
    }

    private static void WaitForTutorialStep(BoardWeekTestGame game, TutorialStepId step)
    {
        // The step alone is not enough: taps count only once the game accepts input, and the
        // further second gives the tutorial time to settle before the next action.
        game.RunUntil(() => Tutorials.ActiveStepId == step && game.AcceptsInput, description: $"the tutorial step {step}");
        game.RunFor(1);
    }

    /// <summary>
    /// The division drops the remaining milliseconds, and the added second makes up for it. With
    /// 1,500 ms left, the clock moves by 1 + 1 = 2 seconds and so lands after the end, not just
    /// before it.
    /// </summary>
    private static void ShiftClockToEventEnd(BoardWeekTestGame game) =>
        game.ShiftClock((game.EventSave.EventEndUnix - DateUtils.GetCurrentUnixMilliseconds()) / 1000 + 1);

    private static BoardWeekPopup FindInvitationToRunningEvent()
    {
        var popup = PopupManager.FindActivePopup<BoardWeekPopup>()!;
        Assert.Equal(Localizer.GetText("key_play"), popup.PlayButtonText.Text);
        return popup;
    }

    private static void AssertIsEndPopup(BoardWeekPopup popup)
    {
        Assert.EndsWith(EndPopupNameSuffix, popup.GetNameForAnalytics());
        Assert.Equal(Localizer.GetText("key_ok"), popup.PlayButtonText.Text);
        // These parts make sense only while the event runs, so none may stay visible when the same
        // popup is reused as the end popup.
        Node[] partsOfInvitation = [popup.GrandPrizeParent, popup.EventDescriptionText.Node, popup.Countdown.Node, popup.InfoButton.Node];
        Assert.DoesNotContain(partsOfInvitation, part => part.Active);
        Assert.Null(Tutorials.ActiveStep);
    }

    private static void CloseEndPopupAndAssertHomeScreenIsBack(BoardWeekTestGame game)
    {
        // The end popup reuses the button of the invitation. It must lead to the home screen with
        // the main board behind it and not into the event.
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1.5f);
        Assert.Equal("home", game.ScreenName);
        Assert.False(game.Board.IsEventBoard);
        Assert.True(game.AcceptsInput);
    }

    /// <summary>The second purchase is made in the offer that opens after a visit of the shop.</summary>
    [Fact]
    public void TheEventsOfferGivesTheEventsEnergyAndCanBeBoughtOnlyTwice()
    {
        // Two purchases of 300 on top of 100 give 700. The player's own energy stays at 100
        // although the offer is paid for like any other.
        const int EnergyAtStart = 100,
            EnergyOfOffer = 300,
            EnergyAfterPurchases = EnergyAtStart + 2 * EnergyOfOffer;
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        BuyEventOfferTwice(game);
        Assert.Equal(EnergyAfterPurchases, game.EventSave.SpecialEnergy);
        Assert.Equal($"{EnergyAfterPurchases}", TopBarController.CurrentTopBar!.EnergyText.Text);
        Assert.Equal(EnergyAtStart, game.User.Energy);
        Assert.Null(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
    }

    [Fact]
    public void ReportsDistinguishOffersThatThePlayerOpenedFromThoseThatOpenedAutomatically()
    {
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        // The recorders start after the board has opened and before the first purchase, so they
        // hold just what the two purchases cause.
        var purchases = new RecordedBusEvents<AnalyticsEvents.PurchaseFinished>();
        var popupChanges = new RecordedBusEvents<AnalyticsEvents.PopupOpenedOrClosed>();
        // The second offer opens after a visit of the shop, so its reported reason is the shop's icon.
        BuyEventOfferTwice(game);
        Assert.Equal(["BoardEventData10100_offer", "BoardEventData10100_shop_icon"], purchases.Select(purchase => purchase.Reason));
        var openedOffers = popupChanges.Where(popup => !popup.IsClosed && popup.PopupName.StartsWith("board_event_offer"));
        // The first offer was opened with a button and the second one by the game after the shop
        // was closed, which the reported reasons must show in this order.
        Assert.Equal(["click_gameplay", "auto_gameplay"], openedOffers.Select(popup => popup.OpenReason));
    }

    /// <summary>
    /// Waits for the popup that follows a purchase and closes it. The five seconds at the end let
    /// the rewards arrive and any following popup open before the caller goes on.
    /// </summary>
    private static void ConfirmPurchaseAndCloseThankYouPopup(BoardWeekTestGame game)
    {
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(5);
    }

    /// <summary>Buys the first pack through a button, and the second one after a visit of the shop.</summary>
    private static void BuyEventOfferTwice(BoardWeekTestGame game)
    {
        game.Tap("BoardWeekOfferButton/Button");
        game.RunFor(2);
        BuyPack(packsLeft: 2);
        game.Tap("ShopButton");
        game.RunFor(2);
        game.PressKey(Key.Escape);
        // No button is tapped for the second offer. The wait at the start of BuyPack ends when
        // closing the shop has opened the offer by itself.
        BuyPack(packsLeft: 1);

        void BuyPack(int packsLeft)
        {
            game.RunUntil(() => game.PopupName == nameof(BoardWeekOfferPopup) && game.AcceptsInput);
            // The number is read before the purchase, so it still includes the pack that is about
            // to be bought: 2 at first, then 1.
            Assert.Contains($"{packsLeft}", PopupManager.FindActivePopup<BoardWeekOfferPopup>()!.RemainingPackagesText.Text);
            game.Tap("PurchaseButton");
            ConfirmPurchaseAndCloseThankYouPopup(game);
        }
    }

    /// <summary>After the event, the energy and slots in the pack would be useless.</summary>
    private static void AssertPackageIsForSaleOnlyDuringEvent<TPopup>(Action openPopup)
    {
        using var game = new BoardWeekTestGame(developer: true);
        // The game starts with a starter pack on offer, which affects what else is for sale, so it
        // is removed before the board opens.
        game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
        game.OpenEventBoard();
        openPopup();
        game.RunFor(2);
        Assert.Equal(typeof(TPopup).Name, game.PopupName);
        Assert.True(IsPackageShown());

        ShiftClockToEventEnd(game);
        game.RunFor(2);
        // An offer that is open when the event ends has to close without any action of the player,
        // so it cannot be bought a moment too late.
        Assert.Equal("none", game.PopupName);
        Assert.False(PackageOfferPopup.TryOpenInventorySlotOffer(wasShopJustClosed: false));
        // Tries the same way of opening again after the end. The check looks for a visible package
        // and not for the popup's name, so it holds whether the popup stays closed or opens
        // without a package.
        openPopup();
        game.RunFor(2);
        Assert.False(IsPackageShown());

        static bool IsPackageShown() => Node.Root.GetComponentsInChildren<ShopPackageView>(activeOnly: true).Count > 0;
    }

    [Fact]
    public void ThePlayerWhoWantsEnergyOnTheEventsBoardGetsOneOfferAndNoEnergyPack()
    {
        using var game = new BoardWeekTestGame(developer: true);
        // The energy pack is not for sale during the starter offer.
        game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
        game.OpenEventBoard();
        // Without energy the tap on the panel opens the energy popup in the situation where a
        // player is most likely to be shown offers.
        game.EventSave.SpecialEnergy = 0;
        game.Tap("EnergyPanel");
        game.RunFor(2);
        Assert.False(PopupManager.FindActivePopup<EnergyPopup>()!.EnergyPack.Node.Active);
        game.Tap("EnergyPopup/CloseButton");
        game.RunFor(2);
        Assert.Equal(nameof(BoardWeekOfferPopup), game.PopupName);
        // Closing the offer must end the chain. Another popup after it would mean that one wish
        // for energy leads to several offers.
        game.PressKey(Key.Escape);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void TheEnergyPackReplacesTheEventsOfferWhenThatIsSoldOutUntilTheEventEnds()
    {
        using var game = new BoardWeekTestGame(developer: true);
        game.GameRoot.PlayerSave.GetShopEntity().DisableStarterPack();
        game.OpenEventBoard();
        BuyEventOfferTwice(game);
        var (eventEnergy, playerEnergy) = (game.EventSave.SpecialEnergy, game.User.Energy);
        game.Tap("EnergyPanel");
        game.RunFor(2);
        // This path exists on the screen only if the pack is visible, so the tap also shows that
        // the pack has taken the place of the sold-out offer.
        game.Tap("EnergyPack/PurchaseButton");
        ConfirmPurchaseAndCloseThankYouPopup(game);
        var energyOfPack = IAPController.GetPackagesConfig().GetOutOfEnergyPackage()!.Contents.Energy;
        // The expected gain is read from the packages config, so the test keeps working when the
        // pack's energy is rebalanced.
        Assert.Equal(eventEnergy + energyOfPack, game.EventSave.SpecialEnergy);
        Assert.Equal(playerEnergy, game.User.Energy);

        // Opens the energy popup once more so that it is on the screen when the event ends. It
        // sells energy for the event and has to close then.
        game.Tap("EnergyPanel");
        game.RunFor(2);
        Assert.Equal(nameof(EnergyPopup), game.PopupName);
        ShiftClockToEventEnd(game);
        game.RunFor(2);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void TheEventsOfferVanishesFromTheBoardWhenTheEventEnds()
    {
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        // Confirms that the button was there before the end. The later check for its absence would
        // otherwise succeed for a wrong path too.
        Assert.NotNull(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
        ShiftClockToEventEnd(game);
        game.RunFor(2);
        Assert.Null(HeadlessEngine.FindVisibleNode("BoardWeekOfferButton/Button"));
        Assert.False(BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: false));
    }

    [Fact]
    public void TheEventsOfferIsForSaleOnlyDuringTheEvent() =>
        AssertPackageIsForSaleOnlyDuringEvent<BoardWeekOfferPopup>(() => BoardWeekOfferPopup.TryOpen(isOpenedByPlayer: true));

    [Fact]
    public void ThePackOfInventorySlotsIsForSaleOnTheEventsBoardOnlyUntilTheEventEnds() =>
        AssertPackageIsForSaleOnlyDuringEvent<PackageOfferPopup>(() =>
            PopupManager.Open<PackageOfferPopup>(
                offer => offer.Initialize(IAPController.GetPackagesConfig().GetInventorySlotPackage()!),
                isAutomatic: true
            )
        );

    [Fact]
    public void APackageBoughtOnTheEventsBoardGivesItsItemsAndEnergyToTheEvent()
    {
        using var game = new BoardWeekTestGame(developer: true);
        game.OpenEventBoard();
        const int EnergyOfPackage = 20,
            FlowersOfPackage = 2;
        var flower = new ItemInfo(FlowerSetId, 3);
        // The package is built here so that its contents are known: 20 energy and two flowers of
        // level 3. It has to be in the config before the purchase starts.
        var package = new ShopTieredPackage
        {
            ID = 900,
            SerializedAndroidPackageID = "seeds",
            Name = "key_event_hamper",
            EnergyAmount = EnergyOfPackage,
            BundleItemsExtra =
            [
                new()
                {
                    SetID = flower.SetID,
                    LevelID = flower.Level,
                    Amount = FlowersOfPackage,
                },
            ],
        };
        IAPController.GetPackagesConfig().Packages.Add(package);
        var (wonFlowers, eventEnergy, playerEnergy) = (CountWonFlowers(), game.EventSave.SpecialEnergy, game.User.Energy);
        PurchaseButton.StartPurchase(package);
        ConfirmPurchaseAndCloseThankYouPopup(game);
        // Bought items are stored among the won items.
        Assert.Equal(wonFlowers + FlowersOfPackage, CountWonFlowers());
        Assert.Equal(eventEnergy + EnergyOfPackage, game.EventSave.SpecialEnergy);
        Assert.Equal(playerEnergy, game.User.Energy);

        // The crash comes right after the purchase, without a regular save by the test. The
        // flowers must therefore have been written to the save as part of the purchase.
        game.SimulateCrash();
        game.Start();
        Assert.Equal(wonFlowers + FlowersOfPackage, CountWonFlowers());

        // Counts entries of the list, so an amount of two has to appear as two separate won items.
        int CountWonFlowers() => game.EventSave.ActiveRewards.Count(reward => reward.ToItemInfo() == flower);
    }

    [Fact]
    public void AVisitOfTheEventsBoardDoesNotRestartTheEndlessTreasure()
    {
        using var game = new BoardWeekTestGame(level: 12, developer: true);
        HeadlessGame.EnableGameFeatures("EndlessTreasure");
        // The feature is switched on after the constructor has started the game, so a restart is
        // needed for its handler to exist.
        game.Restart();
        game.GoHome();
        EndlessTreasureHandler.Current!.ClaimRewardsOfFreeStep();
        game.OpenEventBoard();
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.RunFor(2);
        const int ClaimedSteps = 1;
        // One claimed step leaves the index at 1. If the change of boards started the treasure
        // anew, it would be back at 0.
        Assert.Equal(ClaimedSteps, EndlessTreasureHandler.Current!.CurrentStepIndex);
    }

    [Fact]
    public void ALevelChestGivesItsRewardsOnceDespiteACrashWhileItIsOpen()
    {
        const int EnergyOfFirstLevel = 10,
            CoinsOfFirstLevel = 20;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (eventEnergy, coins) = (game.EventSave.SpecialEnergy, game.User.Coin);
        CompleteFirstLevelOfEventAndCrash(game);
        // The crash happens after the level is completed but before the chest is closed. Rewards
        // that were lost would leave the old values, and rewards given again after the start would
        // add 20 energy instead of 10.
        Assert.Equal(eventEnergy + EnergyOfFirstLevel, game.EventSave.SpecialEnergy);
        Assert.Equal(coins + CoinsOfFirstLevel, game.User.Coin);
    }

    [Fact]
    public void TheBoxOfTheNextLevelOpensDespiteACrashWhileTheLevelChestIsOpen()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        CompleteFirstLevelOfEventAndCrash(game);
        // The items are looked up after the restart, so they come from the save. The box of level
        // 2 must be open, while the other shows that boxes of later levels are not opened along
        // with it.
        var (boxOfSecondLevel, boxOfLaterLevel) = (game.FindItem(2, 1)!.Entity, game.FindItem(1, 1)!.Entity);
        Assert.False(boxOfSecondLevel.IsBoxed);
        Assert.True(boxOfLaterLevel.IsBoxed);
    }

    private static void AssertSecondLevelOfEventHasStarted(BoardWeekTestGame game)
    {
        // The three checks belong together: the step has advanced by exactly one, no points are
        // carried over, and the tasks 4 to 6 are ready in their order.
        Assert.Equal(2, game.EventSave.Step);
        Assert.Equal(0, game.EventSave.Progress);
        int[] tasksOfSecondLevel = [4, 5, 6];
        Assert.Equal(tasksOfSecondLevel, game.EventSave.BoardTask.ActiveTasks.Select(task => task.TaskNo));
    }

    /// <summary>
    /// The 20 gems are the worth of the single GemLevel4 item that LeaveGemsOnEventBoard places, so
    /// both have to change together.
    /// </summary>
    private const int GemsLeftOnEventBoard = 20,
        OtherBoardWeekId = 10900;

    private static void LeaveGemsOnEventBoard(BoardWeekTestGame game)
    {
        game.OpenEventBoard();
        var place = game.Board.Grid.GetFreePositions().First().Coordinate;
        game.PutItem(GemLevel4, place.x, place.y);
        game.ReturnToMainBoard();
    }

    private static void RestartDuringAnotherEvent(BoardWeekTestGame game)
    {
        // Saves first, because the gem item and any change to EventSave would otherwise be missing
        // after the restart. The calendar then names a different event, and the clock moves on by
        // a week so that the old run is over.
        EventRaiser.RequestPlayerDataSave();
        var calendar = JObject.FromObject(RemoteFeatures.FeatureCalendar.Value);
        calendar["DefaultBoardEventIndexes"] = new JArray(OtherBoardWeekId);
        game.StartFakeOnlineServices().PublishRemoteFeature(RemoteFeatures.FeatureCalendar.Key, calendar);
        game.Restart(7 * SecondsPerDay);
    }

    private static bool IsEndPopupShownOnHomeScreen(BoardWeekTestGame game)
    {
        // The condition is never true, so this closes whatever is open. The search after it then
        // starts from a clean screen and returns false if the end popup does not come up.
        game.ClosePopupsUntil(() => false);
        return game.GoHomeAndClosePopupsUntil(() =>
            GetReportedPopupName() == $"BoardEvent{BoardWeekTestGame.DefaultBoardWeekId}{EndPopupNameSuffix}"
        );
    }

    private static void AssertPlayerHasGemsEvenAfterCrash(BoardWeekTestGame game, int expectedGems)
    {
        Assert.Equal(expectedGems, game.User.Gem);
        // The gems must already be in the save when the game crashes, together with the note that
        // they were given. Otherwise they would be lost or given a second time at the next start.
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        Assert.Equal(expectedGems, game.User.Gem);
        Assert.Equal("none", game.PopupName);
        Assert.Equal(OtherBoardWeekId, CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig?.Index);
    }

    /// <summary>
    /// Completing tasks opens no popup until a level is full, so the first popup marks the chest.
    /// It has to be called on the event's board with no popup open, or it returns without
    /// completing a task.
    /// </summary>
    private static void CompleteTasksUntilLevelChestOpens(BoardWeekTestGame game)
    {
        while (game.PopupName == "none")
            game.CompleteFirstTask();
    }

    /// <summary>Crashes the game while the first level's chest is open, and returns to the event's board.</summary>
    private static void CompleteFirstLevelOfEventAndCrash(BoardWeekTestGame game)
    {
        CompleteTasksUntilLevelChestOpens(game);
        // Four seconds let the chest appear and its rewards be shown, but nothing is tapped, so
        // the crash comes before the player has claimed it.
        game.RunFor(4);
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        game.OpenEventBoard();
        AssertSecondLevelOfEventHasStarted(game);
    }

    /// <summary>The grand prize ends the event, so event energy would be worthless.</summary>
    [Fact]
    public void TheGrandPrizeGivesPlayerEnergyInsteadOfEventEnergy()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var levels = CurrentGame.Features!.BoardWeekHandler.ShownOrRunningWeekConfig!.Levels.LevelItems;
        const int Energy = 30,
            UnlimitedEnergyMsOfLevel1 = 300_000;
        // Equal minimum and maximum remove the chance from the contents, so the chest gives
        // exactly 30 energy.
        game.EventSave.Chests[^1] = new()
        {
            MinEnergyCount = Energy,
            MaxEnergyCount = Energy,
            UnlimitedEnergyLevel = 1,
        };
        // One point is missing for the last level.
        (game.EventSave.Step, game.EventSave.Progress) = (levels.Count, levels[^1].TotalXP - 1);
        var energy = game.User.Energy;
        // Any task is enough here, since a single point completes the last level.
        game.CompleteFirstTask();
        game.RunFor(2);
        var images = Node.Root.GetComponentsInChildren<PopOutReward>().Select(reward => $"{reward.Image.Sprite}");
        Assert.Equal(["energy", "energy-unlimited"], images);
        Assert.Equal(energy + Energy, game.User.Energy);
        // The unlimited energy goes to the player too: 300,000 ms are five minutes for level 1.
        Assert.Equal(UnlimitedEnergyMsOfLevel1, game.User.UnlimitedEnergyEntity.Duration);
    }

    /// <param name="daysAhead">Leads to a time after the event run, or before it.</param>
    [Theory]
    [InlineData(8)]
    [InlineData(-9)]
    public void NoLevelIsLostIfTheClockIsWrongWhileTheChestOfALevelIsOpen(int daysAhead)
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        CompleteTasksUntilLevelChestOpens(game);
        // The game starts on the second day of the run, so 8 days ahead lies after its end and 9
        // days back lies before its start. The second restart undoes the shift, and the level must
        // then continue as if the clock had been right.
        game.Restart(daysAhead * SecondsPerDay);
        game.Restart(-daysAhead * SecondsPerDay);
        game.GoHome();
        game.OpenEventBoard();
        AssertSecondLevelOfEventHasStarted(game);
    }

    /// <param name="days">The days until the player returns: in the next event run, or four weeks after that.</param>
    [Theory]
    [InlineData(7)]
    [InlineData(35)]
    public void TheRewardsOfAChestThatWasOpenWhenTheEventEndedAreGivenOnce(int days)
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        const int BoostersInChest = 2;
        var (boosters, chests) = (CountBoosters(), CountWonChests());
        // The save keeps the contents of an open chest here.
        game.EventSave.TempLevelUpGameplayPopupInfo = new()
        {
            Set = true,
            TempLevelUpReward = new()
            {
                Boosters = [new() { ID = 1, Amount = BoostersInChest }],
                Rewards = [new() { ItemSet = ItemSetIDs.PinkChest, ItemLevel = 1 }],
                UnlimitedEnergyLevel = 1,
            },
        };
        game.EventSave.SavePlayerData();
        // The test writes the state of an open chest directly into the save and closes the game,
        // so the rewards can only come from that record when the player returns.
        game.Restart(days * SecondsPerDay);
        AssertChestWasGivenOnce();
        // A second start a minute later must find the record used up. If it were still set, there
        // would be four more boosters instead of two and a second chest.
        game.Restart(60);
        AssertChestWasGivenOnce();

        void AssertChestWasGivenOnce()
        {
            game.RunFor(2);
            Assert.Equal(boosters + BoostersInChest, CountBoosters());
            Assert.Equal(chests + 1, CountWonChests());
            Assert.Equal(CurrentGame.MainBoardData.UnlimitedEnergyDurationByLevel[1], game.User.UnlimitedEnergyEntity.Duration);
        }

        int CountBoosters() => game.User.Boosters.Sum(booster => booster.BoosterCount);
        int CountWonChests() => game.User.ActiveRewards.Count(won => won.SetID == ItemSetIDs.PinkChest);
    }

    /// <summary>The end popup gives all coins and gems that are left, except for those in a box or in jelly.</summary>
    /// <param name="days">The days until the player returns. After 7 days the same event runs again, and after 21 days another one.</param>
    /// <param name="wasEndPopupShown">True in saves of an older version, which showed the end popup without these rewards.</param>
    [Theory]
    [InlineData(7, false)]
    [InlineData(21, false)]
    [InlineData(7, true)]
    [InlineData(21, true)]
    public void TheEndPopupGivesRemainingEventCoinsAndGemsOnce(int days, bool wasEndPopupShown)
    {
        // The expected amounts come from three places: CoinLevel4 on the board gives 20 coins, a
        // level 3 coin among the won items gives 8, and a level 3 gem in the inventory gives 8
        // gems. The boxed gem and the coin in jelly add nothing.
        const int CoinsOnBoard = 20,
            CoinsAmongWonItems = 8,
            CoinsLeft = CoinsOnBoard + CoinsAmongWonItems,
            GemsLeft = 8;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        LeaveCurrencyInEvent();
        (game.EventSave.IsEventFinished, game.EventSave.IsFinishPopupShown) = (wasEndPopupShown, wasEndPopupShown);
        game.EventSave.SavePlayerData();
        var (coins, gems) = (game.User.Coin, game.User.Gem);

        game.Restart(days * SecondsPerDay);
        // Starting the game alone gives nothing yet. The currency is added when the end popup
        // opens on the home screen, so that the player sees where it comes from.
        AssertPlayerHas(coins, gems);
        game.GoHome();
        var shownRewards = PopupManager.FindActivePopup<BoardWeekPopup>()!.RemainingRewardsList.GetComponentsInChildren<RewardView>();
        Assert.Equal([$"{CoinsLeft}", $"{GemsLeft}"], shownRewards.Select(reward => reward.AmountText.Text));
        // The amounts are already in the save while the popup is still open, so the crash below
        // cannot take them away.
        AssertPlayerHas(coins + CoinsLeft, gems + GemsLeft);

        game.RunFor(4);
        game.SimulateCrash();
        game.Start();
        game.GoHome();
        AssertPlayerHas(coins + CoinsLeft, gems + GemsLeft);
        // The popup may be missing or may be the invitation to the new run, in which case it has
        // no remaining rewards. NotEqual with true accepts both null and false.
        Assert.NotEqual(true, PopupManager.FindActivePopup<BoardWeekPopup>()?.RemainingRewardsParent.Active);

        void LeaveCurrencyInEvent()
        {
            // Pairs the four items with the first four free cells and stops after the last item.
            // Starlight stands for an item that is not a currency and must not be counted.
            foreach (
                var (position, item) in game
                    .Board.Grid.GetFreePositions()
                    .Zip([CoinLevel4, $"{GemLevel2} boxed", $"{CoinLevel5} jelly", Starlight])
            )
                game.PutItem(item, position.Coordinate.x, position.Coordinate.y);
            game.EventSave.Inventory.InventoryItems.Add(ItemEntityFactory.Create(new((int)CollectableType.Gem, 3), "DP"));
            game.EventSave.ActiveRewards.Add(new((int)CollectableType.Coin, 3));
        }

        void AssertPlayerHas(int expectedCoins, int expectedGems)
        {
            Assert.Equal(expectedCoins, game.User.Coin);
            Assert.Equal(expectedGems, game.User.Gem);
        }
    }

    [Fact]
    public void RemainingEventGemsAreGivenOnceWhenAnotherEventFollows()
    {
        using var game = new BoardWeekTestGame();
        LeaveGemsOnEventBoard(game);
        var gems = game.User.Gem;
        RestartDuringAnotherEvent(game);
        Assert.True(IsEndPopupShownOnHomeScreen(game));
        AssertPlayerHasGemsEvenAfterCrash(game, gems + GemsLeftOnEventBoard);
    }

    [Fact]
    public void RemainingEventGemsAreGivenWithoutAPopupIfTheEventsContentPackIsMissing()
    {
        const int BoardWeekIdWithoutPack = 10800;
        using var game = new BoardWeekTestGame();
        LeaveGemsOnEventBoard(game);
        // The save now names an event for which no content pack exists, so no popup can be built
        // for it. The gems still have to reach the player.
        game.EventSave.Index = BoardWeekIdWithoutPack;
        var gems = game.User.Gem;
        RestartDuringAnotherEvent(game);
        Assert.False(IsEndPopupShownOnHomeScreen(game));
        AssertPlayerHasGemsEvenAfterCrash(game, gems + GemsLeftOnEventBoard);
    }

    [Fact]
    public void ALevelUpByAStarOnTheEventsBoardIsShownOnTheHomeScreen()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // The star gives the last missing point for the next level.
        game.User.LevelXP = CurrentGame.MainBoardData.GetPlayerOrEventLevelData().GetCurrentLevelRow(game.User).TotalXP - 1;
        var place = game.Board.Grid.GetFreePositions().First().Coordinate;
        game.PutItem(StarLevel1, place.x, place.y);
        // The first tap only selects the star.
        game.Tap(StarLevel1);
        game.Tap(StarLevel1);
        game.RunFor(4);
        // The level-up must not interrupt the event: the player stays on its board and can go on
        // playing, and the popup waits for the home screen.
        Assert.True(game.AcceptsInput && game.Board.IsEventBoard);
        game.ReturnToMainBoard();
        Assert.True(game.GoHomeAndClosePopupsUntil<RewardPresentationPopup>());
    }

    [Fact]
    public void AMergeBesideABoxedSpawnerOpensTheBoxAndShowsTheEnergyMark()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // The boxed spawner lies in cell "2,3", next to "3,3", where the two flowers are merged. A
        // merge opens boxes in the neighboring cells.
        var spawner = game.PutItem($"{GardenSpawnerLevel3} boxed", 2, 3);
        game.PutItem(FlowerLevel1, 3, 3);
        game.PutItem(FlowerLevel1, 4, 3);
        game.Drag("4,3", "3,3");
        game.RunUntil(() => !spawner.Entity.IsBoxed);
        Assert.NotNull(spawner.Parts.Find<ItemSpawnerEnergyView>());
    }

    [Fact]
    public void ABoxOfTheReachedLevelThatAMergeOpensFirstIsNotOpenedAgainWhileThePlayerDragsItsItem()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var item = game.PutItem($"{FlowerLevel5} boxed", 2, 3);
        // Ties the box to the level that has been reached, so the level-up event below will want
        // to open it as well, after a delay. The merge gets there first.
        item.Entity.UnboxLevel = game.EventSave.Step;
        game.PutItem(FlowerLevel1, 3, 3);
        game.PutItem(FlowerLevel1, 4, 3);
        EventBus<CustomerTaskEvents.PlayerOrEventLevelUpFinished>.Raise(new(game.User, IsOnEventBoard: true));
        game.Drag("4,3", "3,3");
        game.RunUntil(() => !item.Entity.IsBoxed);
        game.PressPointer(game.GetScreenPosition("2,3"));
        game.MovePointerTo(game.GetScreenPosition("3,4"));
        Assert.True(item.Locks.IsDragged);
        const float SecondsUntilBoxesOfLevelOpen = 2;
        // Runs past the moment when the boxes of the level open. If the item's box were opened a
        // second time, the drag would be broken off and the status would change.
        game.RunFor(SecondsUntilBoxesOfLevelOpen);
        Assert.Equal(ItemPointerInput.DragStatus.DRAGGING, item.PointerInput.CurrentDragStatus);
    }

    [Fact]
    public void EventEnergyIsRefilledPointByPointEvenWhileTheGameIsMinimized()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var refillSeconds = (int)(game.GameRoot.EnergyRefill.IntervalMs / 1000);
        const int Energy = 10;
        game.EventSave.SpecialEnergy = Energy;
        // The countdown is set to one second, so the following steps give one point each: 11 after
        // two seconds, 12 after a full interval in frames of one second, and 13 after another
        // interval with the window minimized.
        LetNextEnergyComeInOneSecond();
        game.RunFor(2);
        Assert.Equal(Energy + 1, game.EventSave.SpecialEnergy);
        game.RunFrames(refillSeconds, secondsPerFrame: 1);
        Assert.Equal(Energy + 2, game.EventSave.SpecialEnergy);
        game.MinimizeWindowFor(refillSeconds);
        Assert.Equal(Energy + 3, game.EventSave.SpecialEnergy);

        void LetNextEnergyComeInOneSecond() => game.EventSave.NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() + 1000;
    }

    /// <summary>Several energy points come at once only after the game was closed or minimized.</summary>
    [Fact]
    public void WhileTheGameRunsALongOverdueRefillGivesOnlyOneEventEnergy()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        const int Energy = 10;
        game.EventSave.SpecialEnergy = Energy;
        // The refill is overdue by four intervals.
        game.EventSave.NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() - 4 * game.GameRoot.EnergyRefill.IntervalMs;
        // Four missed intervals could give several points at once, but a running game adds one, so
        // 10 becomes 11. The countdown then starts anew, and one more interval while minimized
        // leads to 12.
        game.RunFor(1);
        Assert.Equal(Energy + 1, game.EventSave.SpecialEnergy);
        game.MinimizeWindowFor((int)(game.GameRoot.EnergyRefill.IntervalMs / 1000));
        Assert.Equal(Energy + 2, game.EventSave.SpecialEnergy);
    }

    [Fact]
    public void ThePriceOfTheEventsEnergyIsResetOnTheNextDay()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        const int LowestPriceIndex = 0;
        game.EventSave.CurrentEnergyPriceIndex = LowestPriceIndex + 2;
        // The board stays open across the change of day, so the reset from step 2 to 0 must happen
        // in the running game and does not need a restart.
        game.ShiftClock(SecondsPerDay);
        game.RunFor(1);
        Assert.Equal(LowestPriceIndex, game.EventSave.CurrentEnergyPriceIndex);
    }

    [Fact]
    public void CompletingAnEventGivesAllRewardsWithoutChangingTheMainBoard()
    {
        // The levels give 510 coins and 58 gems in total. Together with the 28 coins and 11 gems
        // left on the board, the player must end up with 538 coins and 69 gems more than at the
        // start.
        const int CoinsOfLevels = 20 + 30 + 60 + 100 + 300,
            GemsOfLevels = 3 + 5 + 10 + 40;
        int[] chestsOfLevels = [121, 124, 130];
        // Some of these coins and gems are in boxes that the levels open.
        const int CoinsLeftOnBoard = 20 + 8,
            GemsLeftOnBoard = 3 + 8;
        using var game = new BoardWeekTestGame();
        // The journal is started before the restart so that it covers the whole event. The helpers
        // that read reports need it and would fail without it.
        game.StartAnalyticsReportJournal();
        game.Restart();
        game.GoHome();
        game.OpenEventBoard();
        var (coins, gems, level, xp) = (game.User.Coin, game.User.Gem, game.User.Level, game.User.TotalXP);
        var tasksOfMainBoard = game.GameRoot.PlayerSave.BoardTask.ActiveTasks.Count;
        var completedTasksOfMainBoard = game.GameRoot.PlayerSave.BoardTask.TotalCompletedTaskCount;
        (game.EventSave.LevelEnergySpend, game.EventSave.LevelGemSpend, game.EventSave.LevelGemGet) = (7, 5, 3);

        // The order of these steps matters: the coins that fly to the top bar can be checked only
        // while the end popup is still to be closed, and the last check needs an event that is
        // completely over.
        CompleteAllLevels();
        AssertEventHasNoFurtherTasks();
        AssertAllRewardsWereGiven();
        AssertMainBoardIsUnchanged();
        AssertReportsOfSecondLevelStartAtZero();
        game.GoHome();
        AssertCoinsLeftOnBoardFlyWhenEndPopupCloses();
        AssertNoPopupOfEventOpens();

        void CompleteAllLevels()
        {
            // The game leaves the event's board by itself after the last chest, which ends the
            // loop. The limit of 40 tasks turns an event without an end into a clear failure.
            for (var tasks = 0; game.Board.IsEventBoard; tasks++)
            {
                Assert.True(tasks < 40, "The event does not end");
                CompleteTaskAndAssertReports(game);
                if (game.PopupName != "none")
                    game.ClaimOpenChest();
                // The screen is compared only while the event's board is shown, because the last
                // chest may already have led back to the main board.
                if (game.Board.IsEventBoard && TopBarController.CurrentTopBar is { } counters)
                    AssertEventScreenMatchesSave(game, counters);
            }
        }

        // Completing another task while the last chest opens must not add new tasks either.
        void AssertEventHasNoFurtherTasks()
        {
            Assert.Empty(game.EventSave.BoardTask.ActiveTasks);
            Assert.Empty(game.Board.Session.Tasks.AddTasksUpToLimit());
        }

        void AssertAllRewardsWereGiven()
        {
            Assert.Equal(coins + CoinsOfLevels + CoinsLeftOnBoard, game.User.Coin);
            Assert.Equal(gems + GemsOfLevels + GemsLeftOnBoard, game.User.Gem);
            // The range 121 to 130 picks out the chests among all won items, and sorting makes the
            // check independent of the order in which they were won.
            Assert.Equal(chestsOfLevels, game.User.ActiveRewards.Select(won => won.SetID).Where(set => set is > 120 and <= 130).Order());
            Assert.Contains(game.EventSave.ActiveRewards, won => won.SetID == GardenSpawnerSetId);
        }

        void AssertMainBoardIsUnchanged()
        {
            Assert.Equal(level, game.User.Level);
            Assert.Equal(xp, game.User.TotalXP);
            Assert.Equal(tasksOfMainBoard, game.GameRoot.PlayerSave.BoardTask.ActiveTasks.Count);
            Assert.Equal(completedTasksOfMainBoard, game.GameRoot.PlayerSave.BoardTask.TotalCompletedTaskCount);
        }

        void AssertReportsOfSecondLevelStartAtZero()
        {
            var levelReports = game.AnalyticsReportJournal!.GetReportsSinceLastCall("board_event_level_complete").Take(2);
            // The first report contains the 7 energy, 5 spent gems and 3 received gems written
            // into the save earlier. The second must start from zero, which shows that the
            // counters are cleared with each new level.
            Assert.Equal(
                ["7 5 3", "0 0 0"],
                levelReports.Select(report => $"{report["total_energy_spent"]} {report["level_gem_spend"]} {report["level_gem_get"]}")
            );
            Assert.Contains(
                "level_up_8",
                game.AnalyticsReportJournal.GetReportsSinceLastCall("reward_spawn").Select(won => $"{won["trigger"]}")
            );
        }

        void AssertCoinsLeftOnBoardFlyWhenEndPopupCloses()
        {
            Assert.Equal("What a night!", PopupManager.FindActivePopup<BoardWeekPopup>()!.EventEndTitleText.Text);
            // The save already contains the remaining coins, but the top bar still shows 28 fewer.
            // It catches up once the popup is closed and the coins have flown in.
            Assert.Equal($"{game.User.Coin - CoinsLeftOnBoard}", TopBarController.CurrentTopBar!.CoinText.Text);
            game.Tap("BoardWeekPopup/PlayButton");
            game.RunFor(3);
            Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
            Assert.False(BoardWeekTestGame.IsHomeIconVisible || game.Board.IsEventBoard);
        }

        void AssertNoPopupOfEventOpens()
        {
            // Each popup is requested directly, past the usual conditions. After the event is
            // completed none of them may stay open.
            PopupManager.Open<BoardWeekPopup>(popup => popup.Initialize());
            PopupManager.Open<BoardWeekInfoPopup>(popup => popup.Initialize());
            PopupManager.Open<BoardWeekProgressPopup>(popup => popup.Initialize());
            game.RunFor(1);
            Assert.Equal("none", game.PopupName);
        }
    }

    private static void CompleteTaskAndAssertReports(BoardWeekTestGame game)
    {
        // These values must be read before the task is completed, since that removes the task and
        // can change both the points and the level.
        var (pointsOfTask, points, level) = (game.Board.SavedBoard.Tasks.ActiveTasks[0].XP, game.EventSave.Progress, game.EventSave.Step);
        var pointsOfLevel = game.Board.Session.LevelTable.GetCurrentLevelRow(game.EventSave).TotalXP;
        game.CompleteFirstTask();
        // The report joins the task's points, the new total, the points of the level and the
        // level. A task worth 5 points at a total of 10 in level 2 with 30 points gives
        // "BoardEventData10100_5_15_30_2".
        Assert.Equal(
            $"BoardEventData{BoardWeekTestGame.DefaultBoardWeekId}_{pointsOfTask}_{points + pointsOfTask}_{pointsOfLevel}_{level}",
            game.AnalyticsReportJournal!.GetReportsSinceLastCall("boardevent_currency_get").Single()["boardevent_params"]
        );
        // After a completed level, the points start at zero again.
        Assert.Equal(
            $"{(points + pointsOfTask) % pointsOfLevel}_{pointsOfLevel}",
            game.AnalyticsReportJournal.GetReportsSinceLastCall("boardevent_task_done").Single()["boardevent_level_balance"]
        );
    }

    private static void AssertEventScreenMatchesSave(BoardWeekTestGame game, TopBarController topBar)
    {
        Assert.Equal($"{game.EventSave.SpecialEnergy}", topBar.EnergyText.Text);
        Assert.Equal($"{game.User.Gem}", topBar.GemText.Text);
        Assert.Equal($"{game.User.Coin}", topBar.CoinText.Text);
        Assert.Equal(game.EventSave.Progress, Node.Root.GetComponentInChildren<BoardWeekTaskStripIcon>()!.ProgressRing.currentValue);
        // The panels grow or shrink during their animations, so a scale of one shows that they
        // have all come to rest at full size.
        Assert.All(game.TaskCards, card => Assert.Equal(Vector2.One, card.RewardsPanel.Node.Scale));
    }

    [Fact]
    public void PointsThatArriveWhileAChestIsOpenCountForTheNextLevel()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (save, board, levels) = (game.EventSave, game.Board.BoardData, game.Board.Session.LevelTable);
        var pointsOfLevel = levels.GetCurrentLevelRow(save).TotalXP;
        // The player gets this item when the next level has two points.
        levels.LevelItems[1].RegularRewards =
        [
            new()
            {
                RequiredXP = 2,
                ItemSet = FlowerSetId,
                ItemLevel = 6,
            },
        ];

        const int SurplusPoints = 1;
        // With a level of 30 points, this grants 31. The level is then complete, but its chest
        // opens later, so the save stays at the first level for now.
        save.GrantTaskRewards(board, new() { XP = pointsOfLevel + SurplusPoints }, levels);
        Assert.True(save.IsCurrentLevelCompleted());
        // The chest of the first level is still open.
        Assert.False(save.DoPointsCompleteLevel(levels.GetCurrentLevelRow(save), pointsOfLevel));
        save.GrantTaskRewards(board, new() { XP = pointsOfLevel }, levels);
        game.RunUntil(() => game.PopupName != "none");
        game.ClaimOpenChest();
        const int SecondLevel = 2;
        Assert.Equal(SecondLevel, save.Step);
        // In the example, another 30 points bring the total to 61. The chest takes off the 30 of
        // the first level, and the second starts with 31, that is the surplus plus everything that
        // arrived meanwhile.
        Assert.Equal(SurplusPoints + pointsOfLevel, save.Progress);
        // The item for two points is passed over in one leap, not reached point by point. It must
        // still be given, and just once.
        Assert.Single(save.ActiveRewards, won => $"{won.ToItemInfo()}" == FlowerLevel6);
    }

    [Fact]
    public void AnUndoneLevelUpOnTheEventsBoardOpensNoChest()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (save, board, levels) = (game.EventSave, game.Board.BoardData, game.Board.Session.LevelTable);
        var pointsOfLevel = levels.GetCurrentLevelRow(save).TotalXP;
        // The exception makes ChangeSaveOrRestore take back the change and is then passed on to
        // the test. The check inside proves that the level really was complete before that.
        Assert.Throws<InvalidOperationException>(() =>
            CurrentGame.ChangeSaveOrRestore(() =>
            {
                save.GrantTaskRewards(board, new() { XP = pointsOfLevel }, levels);
                Assert.True(save.IsCurrentLevelCompleted());
                throw new InvalidOperationException();
            })
        );
        const float LongerThanDelayOfChest = 4;
        // A chest that had been scheduled during the undone change would open within these four
        // seconds.
        game.RunFor(LongerThanDelayOfChest);
        Assert.Equal("none", game.PopupName);
    }

    [Fact]
    public void PlayerEnergyIsRefilledDuringAnEventWithoutItsOwnEnergy()
    {
        using var game = new BoardWeekTestGame();
        OpenEventBoardThatUsesPlayerEnergy(game);
        const int Energy = 10;
        game.User.Energy = Energy;
        LetNextEnergyComeInOneSecond();
        game.RunFor(2);
        Assert.Equal(Energy + 1, game.User.Energy);
        var refillSeconds = CurrentGame.MainBoardData.GetEnergyRefillIntervalMs() / 1000.0;
        // 3.2 intervals contain three full ones, and the rest is too short for a fourth point. The
        // energy therefore goes from 10 to 11 and then to 14.
        game.MinimizeWindowFor(3.2 * refillSeconds);
        Assert.Equal(Energy + 1 + 3, game.User.Energy);

        void LetNextEnergyComeInOneSecond() => game.User.NextEnergyUpdatesAt = DateUtils.GetCurrentUnixMilliseconds() + 1000;
    }

    [Fact]
    public void SpawnersSpendPlayerEnergyIfTheEventHasNoEnergyOfItsOwn()
    {
        using var game = new BoardWeekTestGame();
        OpenEventBoardThatUsesPlayerEnergy(game);
        const int Energy = 14;
        game.User.Energy = Energy;
        var place = game.Board.Grid.GetFreePositions().First().Coordinate;
        game.PutItem(GardenSpawnerLevel4, place.x, place.y);
        // The first tap only selects the spawner.
        game.Tap(GardenSpawnerLevel4);
        // This tap uses the spawner and costs one energy, so 14 becomes 13 in the player's save
        // and in what the event reports as its energy.
        game.Tap(GardenSpawnerLevel4);
        Assert.Equal(Energy - 1, game.User.Energy);
        // The event uses the player's energy as its own.
        Assert.Equal(Energy - 1, game.EventSave.GetEventEnergy());
    }

    [Fact]
    public void AWonItemStaysAmongTheWonItemsUntilTheEventsBoardHasAFreeCell()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // Items won earlier would be offered first and spoil the counts, so the list is emptied
        // and then holds just the two flowers.
        game.EventSave.ActiveRewards.Clear();
        const int WonFlowers = 2;
        game.EventSave.AddWonItem(game.Board.BoardData, FlowerSetId, 5, "test", WonFlowers);
        // The save was changed directly, so the area with the won items has to be told to refresh
        // before it can be tapped.
        EventRaiser.RequestRewardsAreaUpdate();
        var freeCells = game.Board.Grid.GetFreePositions().Select(position => position.Coordinate).ToList();
        // Fills the board completely. The flowers placed here have another level than the won
        // ones, so the item that arrives later can be recognized.
        foreach (var cell in freeCells)
            game.PutItem(FlowerLevel6, cell.x, cell.y);
        game.RunFor(1);
        // With no free cell the tap must change nothing but show a warning. After one cell is
        // cleared, the same tap places one flower there and leaves the other among the won items.
        TapWonItem();
        Assert.Equal(WonFlowers, game.EventSave.ActiveRewards.Count);
        Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));

        game.Board.Placer.RemoveItemAt(freeCells[0]);
        TapWonItem();
        Assert.Single(game.EventSave.ActiveRewards);
        Assert.Equal(FlowerLevel5, $"{game.FindItem(freeCells[0].x, freeCells[0].y)!.Entity}");

        void TapWonItem()
        {
            game.Tap("ContentNode/Button");
            game.RunFor(1);
        }
    }

    [Fact]
    public void ANewBoardWeekStartsWithoutProgressIfThePlayerIsStillOnThePreviousEventsBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // An unusual number, which shows whether the new week wrongly keeps the old rewards.
        const int GemsOfOldWeek = 777;
        game.EventSave.Chests[0] = new() { MinGemCount = GemsOfOldWeek, MaxGemCount = GemsOfOldWeek };
        // Gives the old week some progress, so that the zeros expected later can only come from a
        // fresh start of the new week.
        game.CompleteFirstTask();
        game.ShiftClock(7 * SecondsPerDay);
        game.RunFor(1);
        game.GoHome();
        // This title belongs to an event that ran out. A completed one ends with "What a night!"
        // instead.
        Assert.Equal("The party is over", PopupManager.FindActivePopup<BoardWeekPopup>()!.EventEndTitleText.Text);
        game.Tap("BoardWeekPopup/PlayButton");
        game.RunFor(1.5f);
        Assert.True(BoardWeekTestGame.IsHomeIconVisible);
        game.GoHome();
        game.OpenEventBoard();
        // The new week must start at level 1 with no points and with the first task, and its
        // chests must be created anew.
        Assert.Equal(1, game.EventSave.Step);
        Assert.Equal(0, game.EventSave.Progress);
        Assert.Equal(1, game.EventSave.BoardTask.ActiveTasks[0].TaskNo);
        Assert.NotEqual(GemsOfOldWeek, game.EventSave.Chests[0].MaxGemCount);
    }

    [Fact]
    public void TheSimulatedPlayerVisitsTheEventAndThenReturnsToTheMainBoard()
    {
        using var game = new BoardWeekTestGame();
        // The restart prevents this time from counting as idle time of the simulated player.
        game.RunFrames(100, secondsPerFrame: 10);
        game.Restart();
        game.GoHome();
        var player = new SimulatedPlayer(game);
        // The simulated player stops after this time.
        const int MaxMinutes = 1;
        player.PlayBoardWeek(MaxMinutes);
        // The log has to show more than the allowed minute, which proves that the player stayed in
        // the event until the limit and did not stop early.
        Assert.True(player.PlayerLevelLog.BoardWeekEntry.PlayedMinutes > MaxMinutes);
        // Completing a task of the main board shows that the simulated player found its way back
        // and goes on playing there.
        player.PlayUntil(() => player.PlayerLevelLog.CompletedTaskCount > 0);
        Assert.False(game.Board.IsEventBoard);
    }

    [Fact]
    public void ACheatOnTheEventsBoardAddsCoinsAndGemsButNoExperience()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var (coins, gems, experience) = (game.User.Coin, game.User.Gem, game.User.TotalXP);
        const int AddedCoins = 100,
            AddedGems = 10;
        // The cheat asks for experience as well, but on the event's board that part must have no
        // effect, while coins and gems arrive as usual.
        game.CallCheat("UpdateUserCurrencies", "AddXP=50", $"AddCoin={AddedCoins}", $"AddGem={AddedGems}");
        Assert.Equal(coins + AddedCoins, game.User.Coin);
        Assert.Equal(gems + AddedGems, game.User.Gem);
        Assert.Equal(experience, game.User.TotalXP);
    }

    [Fact]
    public void ACheatThatSkipsLevelsLeadsFromTheEventsBoardToTheMainBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        game.CallCheat("UpdateGameplayLevel", "SkipToGameplayLevel=70");
        // The cheat replaces the board while the event's board is open. The pattern also waits
        // through the time when no board is shown at all, since it does not match null.
        game.RunUntil(() => game.AcceptsInput && CurrentGame.ShownBoard is { IsEventBoard: false }, 60);
        // This type means a generated task, which only the main board has.
        Assert.Contains(game.Board.SavedBoard.Tasks.ActiveTasks, task => task.BoardTaskType == BoardTaskType.GemIndex);
    }
}
