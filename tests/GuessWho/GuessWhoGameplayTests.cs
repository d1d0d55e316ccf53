/*
 * Plays the hidden item event in a running headless game: tests tap tiles and buttons, let
 * simulated time pass, and then compare the handler, the save and the visible nodes. A test owns
 * one GuessWhoTestGame, which "using" disposes. Apart from the tutorial test, which accepts the
 * invitation itself, tests call JoinEvent first, because hammers and walls belong to a run of the
 * event. The RunFor calls matter as much as the taps, since found items, rewards and coins fly for
 * some seconds, and many assertions hold only during or only after such a flight.
 */
using Tests.DiariesTests;
using Tests.RecurringEventsTests;
using Tests.StartupTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

public sealed class GuessWhoGameplayTests
{
    /// <summary>
    /// Tests that count hammers read HammerCount after this call and compare with that number, so
    /// they do not depend on how many hammers the player had before.
    /// </summary>
    private static void GiveHammers(GuessWhoTestGame game, int count) => game.GiveEventCurrency(count);

    /// <summary>
    /// Overwrites the saved amount instead of adding to it, for tests that need an exact count such
    /// as 0 or 2. It needs a current run, so it comes after JoinEvent.
    /// </summary>
    private static void SetHammerCount(GuessWhoTestGame game, int count) =>
        game.GuessWhoHandler.CurrentRun.SavedEvent.EventCurrency = count;

    [FactWithGameFonts]
    public void TheTutorialLetsThePlayerBreakATileThatHidesAnItem()
    {
        using var game = new GuessWhoTestGame(hasTutorials: true);
        AcceptInvitation();
        // Replaced whenever a step opens, so after the tutorial it holds the pictures of the last
        // step alone.
        List<Picture> picturesHighlightedInLastStep = [];
        // Created when the first step opens, and then reused, so that all steps become entries of
        // one snapshot.
        SnapshotRecorder? snapshot = null;
        var follower = new TutorialAutoPlayer(game)
        {
            StepOpened = step =>
            {
                // A step may have no target for the hand or arrow. The list is then empty rather
                // than null, and the assertion on it below can still run.
                picturesHighlightedInLastStep = TutorialController.Instance.Overlay.HandOrArrowTarget?.GetComponentsInChildren<Picture>(
                    activeOnly: true
                ) ?? [];
                (snapshot ??= new(game)).AddEntry($"{(TutorialStepId)step}");
            },
        };
        follower.PlayUntil(() => game.GuessWhoHandler.IsActive, timeoutSeconds: 120);
        snapshot!.CompareWithRecordedSnapshot("lesson case");
        TutorialStepId[] steps =
        [
            TutorialStepId.FeatureIcon,
            TutorialStepId.FeaturePurpose,
            TutorialStepId.FeatureInfoButton,
            TutorialStepId.FeatureOpenOne,
        ];
        // Compares the order as well as the steps themselves: a skipped, repeated or additional
        // step fails.
        Assert.Equal(steps, follower.SeenSteps);
        // The last step asks for a tile, so its highlight must contain a picture that really has a
        // sprite. An empty highlight would leave the player without a hint.
        Assert.Contains(picturesHighlightedInLastStep, picture => picture.Sprite != null);

        game.RunFor(2);
        const int HammersAtStart = 8;
        // The tile broken in the tutorial costs a hammer like any other: 8 at the start, 7
        // afterwards.
        Assert.Equal(HammersAtStart - 1, game.HammerCount);
        Assert.Equal(RecurringEventState.Active, game.ShownEventState);
        Assert.Single(game.BrokenTiles);
        // Exactly one tile is broken, so an item with a broken cell can only be the one under the
        // tile that the tutorial chose.
        var itemsUnderBrokenTiles = game.GuessWhoHandler.CurrentWall.Items.Where(item => item.Cells.Any(cell => cell.IsTileBroken));
        Assert.NotEmpty(itemsUnderBrokenTiles);

        void AcceptInvitation()
        {
            Assert.Equal(RecurringEventState.StartTime, game.ShownEventState);
            game.RunFor(1);
            game.PressPlayButton();
        }
    }

    [Fact]
    public void TwoHammersBreakOnlyTwoTilesHoweverQuicklyThePlayerTaps()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        // Two hammers for three taps. No time is run between the taps, so the third comes before
        // the game has had two seconds to finish the first two hits.
        SetHammerCount(game, 2);
        game.TapTile(0, 0);
        game.TapTile(0, 1);
        game.TapTile(2, 0);
        game.RunFor(2);
        // The count stops at 0 and does not become negative, and the third tile stays whole.
        Assert.Equal(0, game.HammerCount);
        Assert.Equal(2, game.BrokenTiles.Count);
    }

    [Fact]
    public void HammersThatFlyInForSpentEnergyShowHowManyThereAre()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        // Starting from 0 makes the later hammer count equal to the number gained, which is what
        // the flying text must show.
        SetHammerCount(game, 0);
        GoToBoard();
        // No real tap costs so much energy.
        const int EnergyForSeveralHammers = 300;
        var spawner = game.Board.SpawnerControl.Spawners.First();
        // Reports the spent energy to the features directly instead of tapping the spawner, so
        // that one report is large enough for several hammers.
        CurrentGame.Features!.NotifyOfSpawnerTap(
            new(HasSpentEnergy: true, EnergyForSeveralHammers, spawner.Entity.ToItemInfo(), spawner.Entity.BoardIndex)
        );
        // Kept short because the flight must still be on the screen when its text is read.
        game.RunFor(0.1f);
        // The exact number depends on the hammer table, so only bounds are checked: at least 2, to
        // prove that several hammers share one flight, and at most one for each unit of energy.
        Assert.InRange(game.HammerCount, 2, EnergyForSeveralHammers);
        Assert.Equal($"+{game.HammerCount}", Node.Root.GetComponentInChildren<EventCurrencyFlight>()!.AmountText.Text);

        void GoToBoard()
        {
            game.CloseAllPopups();
            game.Tap("PlayButtonView/PlayButton");
            game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        }
    }

    [Fact]
    public void ATapWhileAFoundItemFliesBreaksNoTileAndCostsNoHammer()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        GiveHammers(game, 10);
        game.RunFor(1);
        var items = game.GuessWhoHandler.CurrentWall.Items;
        // Copied before the taps, in the order in which the tiles will be hit. The list of broken
        // tiles is later compared with it in that same order.
        var tilesOfFoundItem = items[0].Cells.Select(cell => cell.Position).ToList();
        var otherTile = items[1].Cells[0].Position;
        var hammersBefore = game.HammerCount;
        foreach (var tile in tilesOfFoundItem)
            game.TapTile(tile.x, tile.y);
        // The found item flies to its picture now.
        game.TapTile(otherTile.x, otherTile.y);
        // Long enough for the item to land, so a tap that was merely delayed would have broken its
        // tile by now and would fail the next assertion.
        game.RunFor(4);
        Assert.Equal(tilesOfFoundItem, game.BrokenTiles);
        // The early tap must not cost a hammer either. If the item covers 2 tiles, exactly 2
        // hammers are gone after 3 taps.
        Assert.Equal(hammersBefore - tilesOfFoundItem.Count, game.HammerCount);

        // After the landing, the same tap breaks the tile.
        game.TapTile(otherTile.x, otherTile.y);
        game.RunFor(1);
        Assert.Contains(otherTile, game.BrokenTiles);
    }

    [Fact]
    public void AFoundItemLandsOnItsPictureInTheListAtTheSameSize()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        GiveHammers(game, 10);
        game.RunFor(1);
        var popup = PopupManager.FindPopupInTopLayer<GuessWhoMainPopup>()!;
        // An item that is not square reveals a wrong width as well as a wrong height.
        var found = game.GuessWhoHandler.CurrentWall.Items.First(item => item.ColumnCount != item.RowCount);
        // Looked up by the ID of the item before any tile is hit, so that the place of landing is
        // known independently of the flight.
        var picture = popup
            .ItemsToFindRow.Node.GetComponentsInChildren<GuessWhoItemToFindView>()
            .Find(target => target.ItemId == found.ID)!
            .ItemImage.Node;
        Rect lastAreaOfFlyingItem = default;
        // The flying view is a child of the popup only while it flies. Measuring it after each
        // frame keeps its last area, which could no longer be measured once the view is gone.
        game.FrameCompleted += () =>
        {
            if (popup.Node.Children.FirstOrDefault(child => child.Name == "GuessWhoTileItemView") is { } flying)
                lastAreaOfFlyingItem = VisibleElement.GetScreenArea(flying);
        };
        foreach (var cell in found.Cells)
            game.TapTile(cell.Position.x, cell.Position.y);
        game.RunFor(4);
        // In the last frame, the item has not quite reached its target.
        var target = VisibleElement.GetScreenArea(picture);
        // The centres may differ by up to half the height of the picture, because the last
        // measured frame lies shortly before the end of the flight.
        Assert.InRange(Vector2.Distance(lastAreaOfFlyingItem.Center, target.Center), 0, target.Height / 2);
        // The picture is square, so the longer side must fit.
        var longerSideOfItem = MathF.Max(lastAreaOfFlyingItem.Width, lastAreaOfFlyingItem.Height);
        // With a picture 100 high, a longer side from 80 to 140 passes. An item that kept a much
        // larger size from the wall would fail.
        Assert.InRange(longerSideOfItem / target.Height, 0.8f, 1.4f);
    }

    [Theory]
    [InlineData("InfoButton", nameof(RecurringEventInfoPopup))]
    [InlineData("CloseButton", "none")]
    public void TheHelpAndCloseButtonsWaitUntilAFoundItemHasLanded(string button, string popupAfterLanding)
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        GiveHammers(game, 10);
        game.RunFor(1);
        foreach (var cell in game.GuessWhoHandler.CurrentWall.Items[0].Cells)
        {
            game.TapTile(cell.Position.x, cell.Position.y);
            // Lets each hit take effect before the next. After the last tile, the found item is
            // still in flight when this time is over.
            game.RunFor(0.4f);
        }
        var popupDuringFlight = game.PopupName;
        // An impatient player taps twice. This has the same effect as a single tap.
        for (var tap = 0; tap < 2; tap++)
        {
            game.Tap($"GuessWhoMainPopup/{button}");
            game.RunFor(0.3f);
        }
        // The second tap ended 0.6 seconds after the first, about 1 second after the last hit, and
        // the popup must still be the same. The request is kept and carried out after the landing.
        Assert.Equal(popupDuringFlight, game.PopupName);
        const float SecondsUntilLanding = 2.5f;
        game.RunFor(SecondsUntilLanding);
        Assert.Equal(popupAfterLanding, game.PopupName);
        // Leaving during the flight must not lose the find: the item still counts as found.
        Assert.Equal(1, game.GuessWhoHandler.CurrentWall.GetFoundItemCount());
    }

    [Fact]
    public void BrokenTilesStayBrokenAfterACrash()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        GiveHammers(game, 40);
        game.TapTile(0, 0);
        game.RunFor(1);
        game.SaveThenCrashAndWaitForTaskStrip();
        // The broken tile must come from the save, since the game has been started again. The
        // comparison of the whole list also excludes additional tiles.
        Assert.Equal([new(0, 0)], game.BrokenTiles);
    }

    [Theory]
    [InlineData("while the last found item flies", 0.1f)]
    [InlineData("at the beginning of the rewards show", 3)]
    [InlineData("during the rewards show", 5)]
    public void TheRewardsOfASolvedWallAreGrantedOnceDespiteACrash(string momentOfCrash, float secondsAfterLastHit)
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        GiveHammers(game, 40);
        // Returns at the hit that solves the wall, so that the seconds of the test case are
        // counted from that moment and the rewards show is not closed first.
        game.BreakAllTilesOverItems(stopsWhenWallIsSolved: true);
        game.RunFor(secondsAfterLastHit);
        const int CoinsOfFirstWall = 50;
        // The coins are in the save in all three cases, even 0.1 seconds after the hit. The show
        // only presents what has already been granted.
        Assert.Equal(CoinsOfFirstWall, game.User.Coin);
        game.SaveThenCrashAndWaitForTaskStrip();
        // A second grant after the restart would give 100 coins, a lost one 0.
        Assert.True(CoinsOfFirstWall == game.User.Coin, $"{game.User.Coin} coins after a crash {momentOfCrash}");
        // The step must be saved together with the coins. If the game came back on wall 1, the
        // player could solve it again and be paid twice.
        Assert.Equal(2, game.GuessWhoHandler.Progress.CurrentStepNumber);
        Assert.Empty(game.BrokenTiles);
    }

    [Fact]
    public void SolvingTheLastTwoWallsShowsTheirCluesAndEndsTheEvent()
    {
        using var game = new GuessWhoTestGame();
        game.JoinEvent();
        // Jumps to the fourth of five walls, so that one test covers both the change to another
        // wall and the end of the event.
        game.CallCheat("SetWall", "wall=4");
        game.GoHome();
        GiveHammers(game, 80);
        OpenWallFromHome();

        var shownRewards = SolveWallAndGetShownRewards();
        Assert.Equal(5, game.GuessWhoHandler.Progress.CurrentStepNumber);
        Assert.Empty(game.BrokenTiles);
        // The evidence of a wall belongs to its own step: solving wall 4 shows clue 4, and neither
        // the one before nor the one after.
        Assert.DoesNotContain(game.GuessWhoHandler.GetEvidenceSprite(3), shownRewards);
        Assert.Contains(game.GuessWhoHandler.GetEvidenceSprite(4), shownRewards);
        Assert.DoesNotContain(game.GuessWhoHandler.GetEvidenceSprite(5), shownRewards);
        AssertPopupShowsOnlyWallFive();
        LeavePopupAndAssertCoinsFlyToCounter();

        OpenWallFromHome();
        game.BreakAllTilesOverItems();
        Assert.True(game.GuessWhoHandler.Progress.AreAllStepsCompleted);
        const int CoinsOfFourthWall = 80,
            CoinsOfLastWall = 140;
        // 80 + 140 = 220. The walls skipped by the cheat have paid nothing, and neither wall has
        // paid twice.
        Assert.Equal(CoinsOfFourthWall + CoinsOfLastWall, game.User.Coin);
        game.Tap("GuessWhoEndScreen/EndButton");
        game.RunUntil(() => game.ShownEventState == RecurringEventState.Finished);
        Assert.True(game.GuessWhoHandler.CurrentRun.SavedEvent.IsFinishedCompletely);
        // 80 hammers were given, more than needed, yet none may be left once the event is
        // finished.
        Assert.Equal(0, game.HammerCount);

        void OpenWallFromHome()
        {
            game.Tap("RecurringEventHomeIcon/Button");
            game.RunFor(2);
        }

        HashSet<Sprite?> SolveWallAndGetShownRewards()
        {
            // A set, because the same reward is seen in many frames.
            HashSet<Sprite?> rewards = [];
            // Rewards are visible only while the wall is being solved and its show runs, so they
            // are collected frame by frame. The handler is removed afterwards so that the next
            // wall does not add to this set.
            game.FrameCompleted += RecordShownRewards;
            game.BreakAllTilesOverItems();
            game.FrameCompleted -= RecordShownRewards;
            return rewards;

            void RecordShownRewards()
            {
                // Other popups may show rewards too, so frames outside the presentation are
                // ignored.
                if (game.PopupName == nameof(RewardPresentationPopup))
                    rewards.UnionWith(Node.Root.GetComponentsInChildren<PopOutReward>().Select(plate => plate.Reward.Sprite));
            }
        }

        void AssertPopupShowsOnlyWallFive()
        {
            var (popup, wall) = (PopupManager.FindPopupInTopLayer<GuessWhoMainPopup>()!, game.GuessWhoHandler.CurrentWall);
            // Views left over from wall 4 would make these child counts too high.
            Assert.Equal(1, popup.WallParent.ChildCount);
            // Items with the same ID share one picture in the row, whereas the progress text below
            // counts each item.
            Assert.Equal(wall.Items.DistinctBy(item => item.ID).Count(), popup.ItemsToFindRow.Node.ChildCount);
            Assert.Equal(game.GuessWhoHandler.CurrentWallRewards.Count, popup.WallRewardsLayout.Node.ChildCount);
            Assert.Equal("5", popup.WallNumberText.Text);
            Assert.Equal($"0/{wall.Items.Count}", popup.ProgressBar.ProgressText!.Text);
            Assert.NotNull(HeadlessEngine.FindVisibleNode("GuessWhoMainPopup/GuessWhoItemToFindView"));
            var clues = popup.EvidenceRow.Node.GetComponentsInChildren<GuessWhoEvidenceCard>();
            // The cards stand in the order of the walls: the clues of walls 1 to 4 are checked,
            // and that of wall 5 is still open.
            Assert.Equal([true, true, true, true, false], clues.Select(clue => clue.CheckMark.Active));
        }

        void LeavePopupAndAssertCoinsFlyToCounter()
        {
            game.PressKey(Key.Escape);
            game.RunFor(6);
            game.CloseAllPopups();
            // The counter is compared with the saved coins after the flight. A flight that is
            // missing or stops early would leave an old number there.
            Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        }
    }
}
