/*
 * Plays through the event by tapping tiles and buttons of a CaseGame, and checks what the player
 * sees together with what the save holds. Tests join the event, give hammers, hit tiles and let
 * simulated time pass; only the lesson test starts from the invitation instead. Several tests go
 * through more than one situation in a row, so the later parts rely on the state that the earlier
 * ones leave behind. Waiting times are chosen to fall within or after the flight of an item, a
 * reward or coins.
 */
using Tests.DiariesTests;
using Tests.RecurringEventsTests;
using Tests.TasksTests;

namespace Tests.GuessWhoTests;

/// <summary>A case as it is played, by pointer.</summary>
public sealed class GuessWhoPlayTests
{
    [Fact]
    [NeedsFonts]
    public void ThePupilBreaksHerFirstTile()
    {
        using var game = new CaseGame(lessons: true);
        Assert.Equal(EventState.StartTime, game.Form);
        game.RunFor(1);
        game.PressPlay();
        // Holds what the most recent step lit up, since each step replaces the list. It is empty
        // if the step points at nothing.
        List<Picture> lit = [];
        // Opened with the first step and kept for the others, so the comparison covers the lesson
        // as a whole.
        Diary? diary = null;
        var pupil = new TutorialFollower(game)
        {
            StepOpened = step =>
            {
                lit = TutorialController.Instance.Guide.Target?.GetComponentsInChildren<Picture>(activeOnly: true) ?? [];
                (diary ??= new(game)).Write($"{(TutorialStepId)step}");
            },
        };
        pupil.PlayUntil(() => game.Case.IsActive, timeoutSeconds: 120);
        diary!.Compare("lesson case");
        // The order counts too: a step that is left out or comes twice fails here.
        Assert.Equal([1001, 1002, 1008, 1011], pupil.SeenSteps);
        Assert.Contains(lit, picture => picture.Sprite != null);
        game.RunFor(2);
        // The lesson has cost one hammer, and the event has changed from its invitation to its
        // active state.
        Assert.Equal((7, EventState.Active), (game.Hammers, game.Form));
        Assert.Single(game.Broken);
        // The one she was shown hides something.
        Assert.Contains(game.Case.TileArea.Items, thing => thing.Cells.Any(cell => cell.IsDestroyed));
    }

    [Fact]
    public void ThreeQuickTapsWithTwoHammersAreTwoHitsAndARefusal()
    {
        using var game = new CaseGame();
        game.Join();
        // Sets the exact amount, whatever joining has given. With 2 hammers, the third of the taps
        // below finds none left.
        game.Case.RecurringEventEntity.EventCurrency = 2;
        // The hits follow each other without any running time, as from a quick finger.
        foreach (var (x, y) in ((int, int)[])[(0, 0), (0, 1), (2, 0)])
            game.Hit(x, y);
        game.RunFor(2);
        Assert.Equal((0, 2), (game.Hammers, game.Broken.Count));

        // What energy brings on the board flies in with its number.
        game.ListenFor(() => false);
        game.Tap("PlayButtonView/PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
        var bag = game.Board.Spawners[0];
        // Tells the features about 300 spent energy without a tap on the bag. One report is enough
        // for several hammers, and these must fly as one number.
        CurrentGame.Features!.NotifyOfSpawnerTap(new(bag, HasSpentEnergy: true, 300, bag.Entity.ToItemInfo(), bag.Entity.BoardIndex));
        game.RunFor(0.1f);
        Assert.InRange(game.Hammers, 2, 300);
        // The hammers were at 0 before, as asserted above, so the present count is also the gain.
        // Only 0.1 seconds have passed, and the flight is still there to be read.
        Assert.Equal($"+{game.Hammers}", Node.Root.GetComponentInChildren<GainedCurrencyFlight>()!.AmountText.Text);
    }

    [Fact]
    public void WhatIsTappedAheadOfAFindStaysWholeAndKeepsItsHammer()
    {
        using var game = new CaseGame();
        game.Join();
        game.GiveCurrency(10);
        game.RunFor(1);
        var things = game.Case.TileArea.Items;
        // Both are read before the first hit: the later assertions need the number of hammers from
        // before the find, and a tile of another item.
        var (hammers, ahead) = (game.Hammers, things[1].Cells[0].Position);
        foreach (var cell in things[0].Cells)
            game.Hit(cell.Position.x, cell.Position.y);
        game.Hit(ahead.x, ahead.y);
        game.RunFor(4);
        // The order is that of the hits. The tile tapped ahead is missing from it even after 4
        // seconds, so the tap was dropped and not merely postponed.
        Assert.Equal(things[0].Cells.Select(cell => cell.Position), game.Broken);
        Assert.Equal(hammers - things[0].Cells.Count, game.Hammers);

        // The same tile can be hit once the find has landed, so nothing about the tile itself
        // prevented the first tap.
        game.Hit(ahead.x, ahead.y);
        game.RunFor(1);
        Assert.Contains(ahead, game.Broken);
    }

    [Fact]
    public void AFindLandsOnItsPlaceInTheListAndFitsThere()
    {
        using var game = new CaseGame();
        game.Join();
        game.GiveCurrency(10);
        game.RunFor(1);
        var popup = PopupManager.FindTopLayerPopup<GuessWhoMainPopup>()!;
        // With unequal sides, an error in either width or height changes the fit. A square item
        // could hide it.
        var find = game.Case.TileArea.Items.First(item => item.Columns != item.Rows);
        var picture = popup
            .SearchedItemRow.Node.GetComponentsInChildren<GuessWhoSearchedItemView>()
            .Find(target => target.ItemId == find.ID)!
            .Image.Node;
        Rect landed = default;
        // Follows the flying view as long as it is a child of the popup. When it has gone,
        // "landed" keeps the area of its last frame.
        game.FrameCompleted += () =>
        {
            if (popup.Node.Children.FirstOrDefault(child => child.Name == "GuessWhoTileItemView") is { } flying)
                landed = Seen.PlaceOf(flying);
        };
        foreach (var cell in find.Cells)
            game.Hit(cell.Position.x, cell.Position.y);
        game.RunFor(4);
        var place = Seen.PlaceOf(picture);
        // Allows half the height of the picture as distance between the centres, as the last frame
        // comes just before the arrival.
        Assert.InRange(Vector2.Distance(landed.Center, place.Center), 0, place.Height / 2);
        // Its last frame is not quite its end.
        Assert.InRange(MathF.Max(landed.Width, landed.Height) / place.Height, 0.8f, 1.4f);
    }

    /// <summary>To the help, or home.</summary>
    [Theory]
    [InlineData("InfoButton", nameof(RecurringEventInfoPopup))]
    [InlineData("CloseButton", "none")]
    public void WhoTurnsAwaySeesAFindHomeFirst(string button, string popup)
    {
        using var game = new CaseGame();
        game.Join();
        game.GiveCurrency(10);
        game.RunFor(1);
        foreach (var cell in game.Case.TileArea.Items[0].Cells)
        {
            game.Hit(cell.Position.x, cell.Position.y);
            game.RunFor(0.4f);
        }
        // The find is on its way at this moment, so this is the popup that both taps must leave in
        // place.
        var scene = game.PopupName;
        game.Tap($"GuessWhoMainPopup/{button}");
        game.RunFor(0.3f);
        // The second tap must not undo or double the first: with "InfoButton", the help is open
        // afterwards, and with "CloseButton", no popup is.
        game.Tap($"GuessWhoMainPopup/{button}");
        game.RunFor(0.3f);
        Assert.Equal(scene, game.PopupName);
        // Together with the 0.6 seconds of the taps and the 0.4 after the last hit, 3.5 seconds
        // have passed, enough for the landing.
        game.RunFor(2.5f);
        Assert.Equal(popup, game.PopupName);
        Assert.Equal(1, game.Case.TileArea.GetFoundItemCount());
    }

    /// <summary>In mid-wall, while the last find flies, and in the chest's show.</summary>
    [Theory]
    [InlineData(0.1f)]
    [InlineData(3)]
    [InlineData(5)]
    public void ACrashCostsNeitherTilesNorPrizes(float seconds)
    {
        using var game = new CaseGame();
        game.Join();
        game.GiveCurrency(40);
        game.Hit(0, 0);
        game.RunFor(1);
        game.CrashAndStart();
        // First crash: one broken tile on an unsolved wall must come back from the save, and no
        // other.
        Assert.Equal([new(0, 0)], game.Broken);

        // The wall is not open after the restart, so the way to it leads through the home screen
        // again.
        game.GoHome();
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        // Skips the tile that is already broken and returns with the solving hit, from which the
        // seconds of the case are counted.
        game.SolveWall(stopAtLastHit: true);
        game.RunFor(seconds);
        var coins = game.User.Coin;
        // The wall has paid at the hit itself, before its show is over, so the amount is the same
        // for 0.1, 3 and 5 seconds.
        Assert.Equal(50, coins);
        game.CrashAndStart();
        // Second crash: the next wall is open and whole, and the coins are still 50, neither lost
        // nor paid again.
        Assert.Equal((2, coins, 0), (game.Case.Step, game.User.Coin, game.Broken.Count));
    }

    [Fact]
    public void TheLastTwoWallsLeadToTheCulpritAndTheFarewell()
    {
        using var game = new CaseGame();
        // Joining comes before the cheat and the hammers, as both act on the running event.
        game.Join();
        game.CallCheat("SetWall", "wall=4");
        game.GoHome();
        game.GiveCurrency(80);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        HashSet<Sprite?> shown = [];
        // Runs after each frame, because the rewards can be seen only while their show is open.
        // The set keeps one of each sprite.
        void Look()
        {
            if (game.PopupName == nameof(RewardsShowPopup))
                shown.UnionWith(Node.Root.GetComponentsInChildren<DisplayedReward>().Select(plate => plate.Reward.Sprite));
        }
        game.FrameCompleted += Look;
        game.SolveWall();
        game.FrameCompleted -= Look;
        // Solving wall 4 leads to step 5, with a wall on which nothing is broken yet.
        Assert.Equal((5, 0), (game.Case.Step, game.Broken.Count));
        // The clue that was behind this wall.
        Assert.Equal([false, true, false], Enumerable.Range(3, 3).Select(step => shown.Contains(game.Case.GetEvidenceSprite(step))));
        // Nothing is left of the wall before, nor of what was sought behind it and what it paid.
        var (popup, wall) = (PopupManager.FindTopLayerPopup<GuessWhoMainPopup>()!, game.Case.TileArea);
        // Compares the new wall with the views: one wall, one picture for each different item ID,
        // and one view for each reward. Remains of wall 4 would raise the counts on the right.
        Assert.Equal(
            (1, wall.Items.DistinctBy(thing => thing.ID).Count(), game.Case.CurrentWallRewards.Count),
            (popup.WallParent.ChildCount, popup.SearchedItemRow.Node.ChildCount, popup.ChestRewards.Node.ChildCount)
        );
        Assert.Equal(("5", $"0/{wall.Items.Count}"), (popup.WallNumberText.Text, popup.ProgressBar.ProgressTextRatio!.Text));
        Assert.NotNull(HeadlessEngine.FindVisibleNode("GuessWhoMainPopup/GuessWhoSearchedItemView"));
        var clues = popup.EvidenceRow.Node.GetComponentsInChildren<GuessWhoEvidenceCard>();
        // One card for each of the five walls, in order. Four are solved, the last is not.
        Assert.Equal([true, true, true, true, false], clues.Select(clue => clue.CheckMark.Active));
        // What it has paid flies as she leaves.
        game.PressKey(Key.Escape);
        game.RunFor(6);
        game.ListenFor(() => false);
        // The coins have had 6 seconds to fly, and the counter must now show what the save holds.
        Assert.Equal($"{game.User.Coin}", TopBarController.CurrentTopBar!.CoinText.Text);
        game.Tap("RecurringEventHomeIcon/Button");
        game.RunFor(2);
        game.SolveWall();
        Assert.True(game.Case.AreAllRewardsClaimed());
        // 220 coins from walls 4 and 5. The walls passed over by the cheat add none.
        Assert.Equal(80 + 140, game.User.Coin);
        game.Tap("GuessWhoEndScreen/EndButton");
        game.RunUntil(() => game.Form == EventState.Finished);
        // Read after the event has finished, when the hammers that were not used must be gone.
        var hammers = game.Hammers;
        Assert.True(game.Case.RecurringEventEntity.IsFinishedCompletely);
        Assert.Equal(0, hammers);
    }
}
