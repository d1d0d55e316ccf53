/*
 * Checks the boosters of the board (scissors, wand, charger and dart) by driving a headless game
 * with taps and simulated time. The tests cover when a booster is spent, what it does to its item,
 * which items it accepts, what happens if it is interrupted, and how more are bought. A typical
 * test puts an item on the target cell, taps the booster's button and then the cell, lets game
 * time pass, and reads the board, the booster's count or the open popup. The tests work on the
 * shared `_game`, which the constructor prepares, and nothing moves on unless they run it. An item
 * must therefore be on the board before its booster is tapped, and waits must separate the taps
 * from the assertions.
 */
using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class BoosterTests : IDisposable
{
    /// <summary>
    /// The helpers for the target item use this cell. Other tests place their extra items at 1,5,
    /// 4,4, 5,5 or in column 0 so that they do not collide with it.
    /// </summary>
    private const int TargetColumn = 3,
        TargetRow = 4;

    /// <summary>
    /// Game time in which two wands finish although the second starts about half a second after the
    /// first. AssertWandsRaisedLevelOfBothItems fails if this is too short.
    /// </summary>
    private const float SecondsUntilBothWandsAreUsed = 6;

    /// <summary>
    /// The board is empty apart from items in jelly, which is why GetItemCodesOutsideJelly filters
    /// them out.
    /// </summary>
    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard(8);

    public BoosterTests()
    {
        // Each booster gets a count of 1, so a single use takes it to 0. Many tests wait for that
        // 0 or expect the 1 to remain after an interrupted use.
        _game.SetPlayerLevelAndBoosters(8, 1);
        _game.Restart();
    }

    public void Dispose() => _game.Dispose();

    /// <param name="hitFrame">The frame of the booster's animation in which the booster hits the item.</param>
    [Theory]
    [InlineData("Scissors", MakeupLevel4, 13)]
    [InlineData("Wand", MakeupLevel4, 30)]
    [InlineData("Charger", $"{MakeupBagLevel4} empty", 74)]
    [InlineData("Dart", $"{MakeupLevel4} bubbled", 3)]
    public void ABoosterIsSpentWhenItsAnimationHitsTheItemAndItsSoundIsLoudest(string name, string item, int hitFrame)
    {
        PutTargetItemOnBoard(item);
        double secondsWhenSoundIsLoudest = 0;
        // The handler must be attached before the booster is used, or it would miss the sound. It
        // adds the offset of the loudest chord to the current time, which gives the moment at
        // which the hit is due.
        _game.GameRoot.SoundController.SoundPlayed += sound =>
        {
            if (sound.Clip.EndsWith("Booster"))
                secondsWhenSoundIsLoudest = Time.GameSeconds + GetSecondsUntilSoundIsLoudest(sound.Clip);
        };
        var button = UseBoosterOnTarget(name);
        Assert.Equal(hitFrame, RunUntilBoosterIsSpentAndGetFrame());
        const double Tolerance = 0.08;
        // RunUntil stopped as soon as the count was 0, so the current game time is the moment of
        // the hit. It may be at most 0.08 seconds before or after the loudest chord.
        Assert.InRange(Time.GameSeconds - secondsWhenSoundIsLoudest, -Tolerance, Tolerance);

        // The frame is noted only while the booster is unspent, so the result is the last frame
        // seen before the count fell to 0. It stays null if the figure never had a playback, and
        // then the assertion fails.
        int? RunUntilBoosterIsSpentAndGetFrame()
        {
            int? frame = null;
            _game.RunUntil(() =>
            {
                if (button.BoosterEntity!.BoosterCount > 0)
                    frame = button.BoosterTool.Figure.GetPlayback()?.ClipFrameNumber;
                return button.BoosterEntity.BoosterCount == 0;
            });
            return frame;
        }
    }

    /// <summary>
    /// The count badge and the plus icon exclude each other: with a count of 0 the button must show
    /// the plus.
    /// </summary>
    [Theory]
    [InlineData("Scissors", MakeupLevel4)]
    [InlineData("Wand", MakeupLevel4)]
    [InlineData("Charger", $"{MakeupBagLevel4} empty")]
    [InlineData("Dart", $"{MakeupLevel4} bubbled")]
    public void TheButtonOfASpentBoosterOffersToBuyMore(string name, string item)
    {
        PutTargetItemOnBoard(item);
        var button = UseBoosterUntilItsAnimationEnds(name);
        Assert.True(button.PlusIcon.Active, "The button does not offer to buy more");
        Assert.False(button.CountBadge.Active, "The button still shows a count");
        Assert.False(button.BoosterTool.Node.Active, "The booster is still on the board");
    }

    [Theory]
    [InlineData("Scissors", MakeupLevel4)]
    [InlineData("Wand", MakeupLevel4)]
    [InlineData("Charger", $"{MakeupBagLevel4} empty")]
    [InlineData("Dart", $"{MakeupLevel4} bubbled")]
    public void ASpentBoosterIsStillSpentAfterARestart(string name, string item)
    {
        PutTargetItemOnBoard(item);
        // The buttons are looked up again after the restart, so the counts come from the restarted
        // game. A total of 1 shows that the use was counted exactly once.
        UseBoosterAndRestart(name);
        Assert.Equal(0, GetBoosterButton(name).BoosterEntity!.BoosterCount);
        Assert.Equal(1, GetBoosterButton(name).BoosterEntity!.TotalUseCount);
    }

    /// <summary>
    /// Comparing the whole list also proves that the original item is gone: one item of level 4
    /// becomes two of level 3, with nothing left over.
    /// </summary>
    [Fact]
    public void TheScissorsSplitAnItemIntoTwoItemsOfTheLevelBelow()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        UseBoosterAndRestart("Scissors");
        Assert.Equal([MakeupLevel3, MakeupLevel3], GetItemCodesOutsideJelly());
    }

    [Fact]
    public void TheWandRaisesAnItemByALevel()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        UseBoosterAndRestart("Wand");
        Assert.Equal([MakeupLevel5], GetItemCodesOutsideJelly());
    }

    [Fact]
    public void TheChargerFillsAnEmptySpawner()
    {
        PutTargetItemOnBoard($"{MakeupBagLevel4} empty");
        UseBoosterAndRestart("Charger");
        Assert.Equal([MakeupBagLevel4], GetItemCodesOutsideJelly());
        Assert.NotEqual(SpawnerState.NO_CAPACITY, FindTargetItem().Entity.SpawnerState);
    }

    /// <summary>
    /// The item must survive at its own level. The expected code has no "bubbled", and the flag on
    /// the entity is checked as well.
    /// </summary>
    [Fact]
    public void TheDartFreesAnItemFromItsBubble()
    {
        PutTargetItemOnBoard($"{MakeupLevel4} bubbled");
        UseBoosterAndRestart("Dart");
        Assert.Equal([MakeupLevel4], GetItemCodesOutsideJelly());
        Assert.False(FindTargetItem().Entity.IsBubbled);
    }

    [Theory]
    [InlineData(FirstBoardColumn)]
    [InlineData(LastBoardColumn)]
    public void TheWandIsShownInsideTheBoardWhenItsTargetItemIsAtTheEdge(int column)
    {
        PutTargetItemOnBoard(MakeupLevel4, column);
        var tool = UseBoosterOnTarget("Wand", column).BoosterTool;
        // The position is read at the moment the wand is spent, while its tool is still at the
        // item. Absolute values let one assertion serve both edges, because X is 0 in the middle
        // of the board.
        _game.RunUntil(() => GetBoosterButton("Wand").BoosterEntity!.BoosterCount == 0);
        // The wand must be nearer to the middle of the board than the item.
        Assert.True(MathF.Abs(tool.Node.WorldPosition.X) < MathF.Abs(_game.Board.Grid.GetWorldPosition(new(column, TargetRow)).X));
    }

    // The booster must hit its item at the loudest chord of the sound.
    private static double GetSecondsUntilSoundIsLoudest(string soundName)
    {
        // Notes that start at the same time step form a chord, and its loudness is the sum of
        // their volume factors. For example, a single note of 0.5 at step 0 loses to notes of 0.4
        // and 0.3 at step 6, because they add up to 0.7. With a step of 0.1 seconds the result is
        // 0.6 seconds. If chords are equally loud, the one that comes first in the notes wins. A
        // recipe without notes fails here, as there is no loudest chord.
        var recipe = SoundDefinitions.Load().SoundRecipesByName[soundName];
        return new MusicNotationReader(recipe)
                .Notes.GroupBy(note => note.StartInTimeSteps)
                .MaxBy(chord => chord.Sum(note => note.VolumeFactor))!
                .Key * recipe.Step;
    }

    [Fact]
    public void ThePlayerCanMoveItemsAndUseASecondWandWhileTheFirstOneWorks()
    {
        _game.PutItem(SportsGearLevel1, 1, 5);
        var wands = PutTwoItemsOnBoardAndUseWands();
        // The drag follows while the wands are at work, so it fails if a flying booster blocks the
        // board.
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(1, 5), BoardTestGame.GetScreenPositionOfCell(1, 4));
        Assert.Equal(SportsGearLevel1, _game.GetItemCodeInCell(1, 4));
        // This guards the test itself: if the wands had already finished, the drag would prove
        // nothing.
        Assert.True(wands.BoosterTool.Node.Active);

        _game.RunFor(SecondsUntilBothWandsAreUsed);
        AssertWandsRaisedLevelOfBothItems(wands);
    }

    /// <summary>
    /// The second wand is selected while the first is in flight, and its tap on the same item must
    /// be ignored silently. The selection has to survive that, because the later tap goes straight
    /// to the cell without touching the wand's button again. The item thus rises from level 4 to 5
    /// and then to 6.
    /// </summary>
    [Fact]
    public void AnItemToWhichAWandFliesCanBeTappedForTheNextWandAfterwardsAndShowsNoWarning()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        GetBoosterButton("Wand").BoosterEntity!.BoosterCount = 2;
        UseBoosterOnTarget("Wand");
        _game.RunFor(0.3f);
        UseBoosterOnTarget("Wand");
        // A warning would have appeared by now; the test for the dart's warnings waits equally
        // long before it reads one.
        _game.RunFor(0.3f);
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));

        _game.RunUntil(() => GetTargetItemCode() == MakeupLevel5);
        _game.RunFor(1);
        _game.Tap($"{TargetColumn},{TargetRow}");
        _game.RunUntil(() => GetTargetItemCode() == MakeupLevel6);
    }

    /// <summary>
    /// Both wands already have a target, so another tap on the button must not start a third use.
    /// Closing the popup must not disturb the two that are under way.
    /// </summary>
    [Fact]
    public void ATapOnTheWandOffersToBuyMoreWhileAllWandsAreInUse()
    {
        var wands = PutTwoItemsOnBoardAndUseWands();
        _game.Tap("Wand");
        _game.RunFor(0.3f);
        Assert.Equal(nameof(BoosterBuyPopup), _game.PopupName);
        _game.PressKey(Key.Escape);
        _game.RunFor(SecondsUntilBothWandsAreUsed);
        AssertWandsRaisedLevelOfBothItems(wands);
    }

    [Fact]
    public void AWandThatIsWonAfterTheLastOneWasUsedWorksAtOnce()
    {
        var wands = PutTwoItemsOnBoardAndUseWands();
        // Both wands must be finished first, so that the count is 0 and the target item is at
        // level 5. The wand that is won then raises it to level 6.
        _game.RunFor(SecondsUntilBothWandsAreUsed);
        WinWand();
        UseBoosterOnTarget("Wand");
        _game.RunFor(4);
        const string RaisedTwice = MakeupLevel6;
        Assert.Equal(RaisedTwice, GetTargetItemCode());
        Assert.Equal(0, wands.BoosterEntity!.BoosterCount);

        void WinWand() => wands.BoosterEntity!.BoosterCount = 1;
    }

    /// <summary>
    /// A booster is spent only when it hits, so leaving the game before that must cost neither the
    /// booster nor the item, whether the game ends normally or crashes.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARestartBeforeTheScissorsHitKeepsTheScissorsAndTheItem(bool isCrash)
    {
        // The scissors hit at frame 13, as the first test states. This number must stay below that
        // if the animation changes.
        const int FrameBeforeHit = 11;
        PutTargetItemOnBoard(MakeupLevel4);
        // This restart saves the item before the crash.
        _game.Restart();
        var scissors = UseBoosterOnTarget("Scissors");
        // While the figure has no playback, the comparison with null is false and the game simply
        // runs on.
        _game.RunUntil(() => scissors.BoosterTool.Figure.GetPlayback()?.ClipFrameNumber == FrameBeforeHit);
        if (isCrash)
            _game.CrashAndRestart();
        else
            _game.Restart();
        Assert.Equal(1, GetBoosterButton("Scissors").BoosterEntity!.BoosterCount);
        Assert.Equal(MakeupLevel4, GetTargetItemCode());
    }

    [Fact]
    public void TheDartIsKeptAndNoPopupOpensIfTheBubbleVanishesBeforeTheDartHits()
    {
        PutTargetItemOnBoard($"{MakeupLevel4} bubbled");
        var dart = UseBoosterOnTarget("Dart");
        _game.RunFor(SecondsBeforeBoosterReachesItem);
        // This takes away the item with its bubble while the dart is in flight, so the dart
        // arrives at an empty cell.
        _game.Board.Placer.RemoveItemAt(new Coordinate(TargetColumn, TargetRow));
        WaitUntilBoosterAnimationEnds();
        Assert.Equal(1, dart.BoosterEntity!.BoosterCount);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void TheScissorsAreKeptAndNoPopupOpensIfTheBoardIsFullBeforeTheyHit()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        var scissors = UseBoosterOnTarget("Scissors");
        _game.RunFor(SecondsBeforeBoosterReachesItem);
        // Splitting needs a free cell for the second piece. Cells were free when the scissors were
        // selected, so the lack of space arises only during their animation.
        FillBoard();
        WaitUntilBoosterAnimationEnds();
        Assert.Equal(1, scissors.BoosterEntity!.BoosterCount);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    /// <summary>
    /// After the board is filled, the only free cell lies beside a spawner that is ready to use it.
    /// If the spawner took it, the scissors would have no room and the item would stay at level 4.
    /// </summary>
    [Fact]
    public void AnAutoSpawnerLeavesTheLastFreeCellToTheScissorsEvenIfThePlayerSelectsAnotherItem()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        UseBoosterOnTarget("Scissors");
        FillBoardExceptCellBesideAutoSpawner();
        // Selecting another item must not release the cell that is kept for the scissors.
        _game.Tap("5,5");
        WaitUntilBoosterAnimationEnds();
        Assert.Equal(MakeupLevel3, GetTargetItemCode());
    }

    /// <summary>
    /// The undo needs the cell of the sold item. The wand finishes between the sale and the undo,
    /// and its end must not give the cell to the spawner.
    /// </summary>
    [Fact]
    public void AnAutoSpawnerLeavesTheCellOfASoldItemFreeEvenIfAWandIsUsedUpMeanwhile()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        var wand = UseBoosterOnTarget("Wand");
        FillBoardExceptCellBesideAutoSpawner();
        _game.PutItem(HairLevel3, CellBesideAutoSpawner.x, CellBesideAutoSpawner.y);
        _game.Tap(HairLevel3);
        _game.RunFor(0.5f);
        _game.Tap("SellButtonController");
        _game.RunUntil(() => GetTargetItemCode() == MakeupLevel5 && !wand.BoosterTool.Node.Active);
        // This gives the spawner time to fill the cell if nothing holds it back.
        _game.RunFor(2);
        _game.Tap("UndoButton");
        Assert.Equal(HairLevel3, _game.GetItemCodeInCell(CellBesideAutoSpawner.x, CellBesideAutoSpawner.y));
    }

    /// <summary>
    /// Directly next to the coffee machine, which FillBoardExceptCellBesideAutoSpawner puts at 0,6.
    /// </summary>
    private static readonly Coordinate CellBesideAutoSpawner = new(0, 5);

    /// <summary>
    /// The machine comes first, because FillBoard would otherwise occupy its cell. Its charging is
    /// skipped so that it can spawn at once, and the cell beside it is emptied last, so the machine
    /// finds no room before the board is full.
    /// </summary>
    private void FillBoardExceptCellBesideAutoSpawner()
    {
        _game.PutItem(CoffeeMachineLevel6, 0, 6).Charging.SkipCharging();
        FillBoard();
        _game.Board.Placer.RemoveItem(_game.FindItem(CellBesideAutoSpawner.x, CellBesideAutoSpawner.y)!);
    }

    /// <summary>After this time, a booster is still on its way to the item.</summary>
    private const float SecondsBeforeBoosterReachesItem = 0.3f;

    /// <summary>
    /// Suits boosters that may end unspent. UseBoosterUntilItsAnimationEnds would wait in vain for
    /// them, because it needs the count to reach 0.
    /// </summary>
    private void WaitUntilBoosterAnimationEnds() => _game.RunUntil(() => _game.AcceptsInput);

    /// <summary>
    /// Each row names the boosters that accept the item, separated by spaces and in the order of
    /// the buttons in the tray. "Scissors Wand" would therefore fail if the tray listed the wand
    /// first. All rows use the same cell, so each item takes the place of the one before.
    /// </summary>
    [Fact]
    public void EachBoosterCanBeUsedOnlyOnCertainItems()
    {
        (string Item, string Boosters)[] cases =
        [
            (MakeupLevel1, "Wand"),
            (MakeupLevel2, "Scissors Wand"),
            (MakeupLevel9, "Scissors"),
            ($"{MakeupLevel2} jelly", ""),
            ($"{MakeupLevel2} boxed", ""),
            ($"{MakeupLevel2} bubbled", "Dart"),
            (MakeupBagLevel2, ""),
            (MakeupBagLevel4, ""),
            ($"{MakeupBagLevel4} empty", "Charger"),
            ($"{MakeupBagLevel4} empty jelly", ""),
            (CoinLevel2, ""),
            (BathroomDiscoveryBox, ""),
            (WelcomeChest, ""),
            ($"{WelcomeChest} charging", "Charger"),
            ($"{PinkChest} charging", ""),
        ];
        Assert.All(cases, row => Assert.Equal(row.Boosters, GetNamesOfBoostersUsableOnItem(row.Item)));
    }

    [Fact]
    public void TheConfigCanAllowTheWandForMakeupBagsButNotForSewingBoxesOrCoins()
    {
        // Without this setting the wand refuses makeup bags, as the table in the test above shows.
        // The setting must not open up other spawners or coins.
        BalanceConfig.GetActiveBalanceValues().BoostersConfig.WandCanUpgradeSpawners = true;
        Assert.Equal("Wand", GetNamesOfBoostersUsableOnItem(MakeupBagLevel4));
        Assert.Equal("", GetNamesOfBoostersUsableOnItem(SewingBoxLevel4));
        Assert.Equal("", GetNamesOfBoostersUsableOnItem(CoinLevel2));
    }

    [Fact]
    public void NoBoosterWorksUnderACloud()
    {
        // A locked cell stands for the cloud. Without it, the same item would accept the scissors
        // and the wand.
        CoverTargetCellWithCloud();
        Assert.Equal("", GetNamesOfBoostersUsableOnItem(MakeupLevel2));

        void CoverTargetCellWithCloud() =>
            _game.Board.Grid.GetBoardPosition(new Coordinate(TargetColumn, TargetRow))!.Cell.CellEntity.IsLocked = true;
    }

    private string GetNamesOfBoostersUsableOnItem(string item)
    {
        // The item is identified by the index of its cell. A button counts as usable if that index
        // is among its targets, so targets elsewhere on the board do not affect the result.
        var cell = PutTargetItemOnBoard(item).Entity.BoardIndex;
        var usable = BoosterButtons.Where(button => button.FindTargetPositions(out _)!.Exists(target => target.Index == cell));
        return string.Join(' ', usable.Select(button => button.Node.Name));
    }

    [Theory]
    [InlineData(HairLevel2, "That won’t work on this one")]
    [InlineData($"{Envelope} bubbled", "The dart can’t open this bubble. It holds a story!")]
    public void AWarningExplainsWhyTheDartCannotBeUsedOnAnItem(string item, string expectedWarning)
    {
        // The dart can be selected only if the board has a target for it.
        _game.PutItem($"{MakeupLevel4} bubbled", 1, 5);
        PutTargetItemOnBoard(item);
        _game.Tap("Dart");
        _game.RunFor(0.5f);
        // The tap must not use the dart but show exactly one warning, whose text depends on the
        // item: a general one for an item without a bubble, a special one for the bubbled
        // envelope.
        _game.Tap($"{TargetColumn},{TargetRow}");
        _game.RunFor(0.3f);
        var warnings = Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true);
        Assert.Equal(expectedWarning, Assert.Single(warnings).Text.Text);
    }

    [Fact]
    public void APopupExplainsThatTheScissorsNeedAnItemToSplit()
    {
        // The scissors cannot split items in jelly.
        Assert.Empty(GetItemCodesOutsideJelly());
        Assert.Equal(LocalizedTexts.Get("key_boosternotusable1"), TapScissorsAndGetNotUsableReason());
    }

    [Fact]
    public void APopupExplainsThatTheScissorsNeedAFreeCell()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        // The item itself could be split, so the missing space is the only reason left for the
        // popup.
        FillBoard();
        Assert.Equal(LocalizedTexts.Get("key_boosternotenoughspace"), TapScissorsAndGetNotUsableReason());
    }

    [Fact]
    public void OneFreeCellIsEnoughForTheScissors()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        FillBoard();
        _game.Board.Placer.RemoveItemAt(new Coordinate(2, 4));
        // The cells around it hold items of level 1, which the scissors cannot split, so the
        // target item is the single result.
        Assert.Single(GetBoosterButton("Scissors").FindTargetPositions(out _)!);
    }

    /// <summary>The second click of a double click would undo the first one.</summary>
    [Fact]
    public void ADoubleClickSelectsABoosterAndTheNextDoubleClickDeselectsIt()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        DoubleClickWand();
        Assert.True(GetBoosterButton("Wand").IsChoosingTarget);
        DoubleClickWand();
        Assert.False(GetBoosterButton("Wand").IsChoosingTarget);

        // The short pause makes the two taps a double click. The long one at the end separates it
        // from the next, so that the following tap counts as a new action.
        void DoubleClickWand()
        {
            _game.Tap("Wand");
            _game.RunFor(0.15f);
            _game.Tap("Wand");
            _game.RunFor(1);
        }
    }

    [Fact]
    public void FastTapsDoNotLeaveThePadlockOfABoosterTilted()
    {
        // The dart is locked and the player is one level short of it. The restart applies both
        // before the padlock is looked up.
        const int LevelBelowDart = 6;
        (_game.User.Level, GetBoosterButton("Dart").BoosterEntity!.IsUnlocked) = (LevelBelowDart, false);
        _game.Restart();
        var padlock = GetBoosterButton("Dart").LockIcon;
        // The padlock must also return to its upright position after a second shake.
        for (var round = 0; round < 2; round++)
        {
            TapDart();
            Assert.NotEqual(0, padlock.Rotation);
            // These taps arrive while the padlock is still shaking. A shake that took the current
            // tilt as its resting position would leave the padlock crooked, which the exact
            // comparison with 0 would reveal.
            TapDart();
            TapDart();
            TapDart();
            _game.RunFor(1);
            Assert.True(padlock.Active);
            Assert.Equal(0, padlock.Rotation);
        }

        // The padlock is still shaking after this wait.
        void TapDart()
        {
            _game.Tap("Dart");
            _game.RunFor(0.13f);
        }
    }

    [Fact]
    public void TappingTheButtonOfASelectedBoosterDeselectsItAndUnblocksTheBoard()
    {
        SelectScissors();
        _game.Tap("Scissors");
        AssertScissorsAreUnusedAndItemsMovable();
    }

    [Fact]
    public void TappingOutsideOfTheBoardDeselectsABoosterAndUnblocksTheBoard()
    {
        SelectScissors();
        // A target can be a node name, a cell as "column,row" or, as here, a position in pixels.
        const string PlaceOutsideOfBoard = "px:100,2320";
        _game.Tap(PlaceOutsideOfBoard);
        AssertScissorsAreUnusedAndItemsMovable();
    }

    [Fact]
    public void ASelectedBoosterIsNotSpentWhenTheGameClosesItsPanel()
    {
        SelectScissors();
        // Closes the panel from code, without a tap by the player. The selection must end just as
        // it does after a tap.
        PopupManager.Close<BoosterTargetPopup>();
        AssertScissorsAreUnusedAndItemsMovable();
    }

    [Fact]
    public void ANewlySelectedBoosterStaysSelectedWhileThePanelOfThePreviousOneCloses()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        _game.Tap("Wand");
        _game.RunFor(0.5f);
        // The second tap deselects the wand and starts to close its panel. The scissors are tapped
        // 0.1 seconds later, during that closing, whose end must not clear the new selection or
        // hide its panel.
        _game.Tap("Wand");
        _game.RunFor(0.1f);
        _game.Tap("Scissors");
        _game.RunFor(1);
        Assert.True(GetBoosterButton("Scissors").IsChoosingTarget);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("BoosterTargetPopup/Panel"));

        // Deselecting the scissors closes their panel.
        _game.Tap("Scissors");
        _game.RunFor(1);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    /// <param name="scissorsPieceCount">The scissors have another text if they cut an item into three pieces.</param>
    [TheoryWithGameFonts]
    [InlineData(2)]
    [InlineData(3)]
    public void TheDescriptionOfEachSelectedBoosterIsReadableInEveryLanguage(int scissorsPieceCount)
    {
        CurrentGame.Balance.BoostersConfig.AxeSplitCount = scissorsPieceCount;
        foreach (var language in Localizer.LanguageCodes)
        {
            LocalizedTexts.CurrentLanguage = language;
            foreach (var (name, open) in PopupOpeners.GetBoosterTargetPopupOpeners())
            {
                // Each popup is opened, measured and closed before the next, because all of them
                // show their text in the same description field.
                open();
                var description = BoardSceneController.Instance!.BoardScreenView.BoosterTargetPopup.BoosterDescriptionText;
                Assert.False(PopupGallery.IsHardToRead(description), $"{language} {name}: {description.Text}");
                BoosterTargetPopup.ClosePopup();
            }
        }
    }

    [Fact]
    public void ABoughtBoosterPackCostsTheConfiguredPriceAndFliesToItsButton()
    {
        const int Price = 7,
            PackCount = 5;
        // The player owns exactly the price, so the purchase must succeed and leave 0 gems.
        var wands = OpenWandPurchasePopup(Price, PackCount, gems: Price);
        _game.Tap("BuyButton");
        _game.RunFor(0.4f);
        Assert.Equal($"x{PackCount}", Node.Root.GetComponentInChildren<FlyingReward>()!.AmountText!.Text);

        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(0, _game.User.Gem);
        Assert.Equal(PackCount, wands.BoosterEntity!.BoosterCount);
        Assert.Equal($"{PackCount}", wands.BoosterCountText.Text);
    }

    [Fact]
    public void ABoosterPackOpensTheShopIfThePlayerHasTooFewGems()
    {
        const int Price = 7;
        var wands = OpenWandPurchasePopup(Price, wandsPerPack: 5, gems: Price - 1);
        _game.Tap("BuyButton");
        _game.RunFor(0.4f);
        Assert.Null(Node.Root.GetComponentInChildren<FlyingReward>());

        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(Price - 1, _game.User.Gem);
        Assert.Equal(0, wands.BoosterEntity!.BoosterCount);
        // The shop is told the full price of 7, not the single gem that is missing.
        Assert.Equal(Price, PopupManager.FindPopupInTopLayer<ShopPopup>()!.ShopOpenReason.RequiredGems);
    }

    [Fact]
    public void ABoosterPackThatAnErrorHasUndoneCostsNothingAndCanBeBoughtAgain()
    {
        const int Price = 7,
            PackCount = 5;
        var wands = OpenWandPurchasePopup(Price, PackCount, gems: Price);
        var savePlayer = CurrentGame.SavePlayer;
        // Saving fails only once the wands have been added, that is, during the purchase. Other
        // saves still reach the real method. The game must then take back both the wands and the
        // payment.
        CurrentGame.SavePlayer = () =>
        {
            if (wands.BoosterEntity!.BoosterCount > 0)
                throw new InvalidOperationException("error of this test");
            savePlayer!();
        };
        _game.ExpectedErrorText = "error of this test";
        _game.Tap("BuyButton");
        _game.RunFor(0.4f);
        Assert.NotEmpty(_game.LoggedExpectedErrors);
        Assert.Equal((Price, 0), (_game.User.Gem, wands.BoosterEntity!.BoosterCount));

        CurrentGame.SavePlayer = savePlayer;
        // The popup is still open after the error, so the same button can be tapped again now that
        // saving works.
        _game.Tap("BuyButton");
        _game.RunFor(0.4f);
        Assert.Equal((0, PackCount), (_game.User.Gem, wands.BoosterEntity.BoosterCount));
    }

    /// <summary>
    /// The count is set to 0 because a tap on a booster that is in stock would select it instead of
    /// offering a purchase. Price and pack size are set before the tap, so that the popup opens
    /// with them.
    /// </summary>
    private BoosterButton OpenWandPurchasePopup(int price, int wandsPerPack, int gems)
    {
        var wands = GetBoosterButton("Wand");
        (_game.User.Gem, wands.BoosterEntity!.BoosterCount, wands.BoosterData.PackCount) = (gems, 0, wandsPerPack);
        CurrentGame.Balance.BoostersConfig.Values.Find(booster => booster.ID == wands.ID)!.BoosterPrice = price;
        _game.Tap("Wand");
        _game.RunFor(0.6f);
        return wands;
    }

    /// <summary>
    /// Read through the current scene on each access, so a lookup after a restart uses the scene of
    /// that moment.
    /// </summary>
    private static List<BoosterButton> BoosterButtons => BoardSceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons;

    private static BoosterButton GetBoosterButton(string boosterName) => BoosterButtons.Single(button => button.Node.Name == boosterName);

    /// <summary>Puts an item on the board for <see cref="UseBoosterOnTarget"/>.</summary>
    private ItemController PutTargetItemOnBoard(string item, int column = TargetColumn) => _game.PutItem(item, column, TargetRow);

    private ItemController FindTargetItem() => _game.FindItem(TargetColumn, TargetRow)!;

    private string GetTargetItemCode() => _game.GetItemCodeInCell(TargetColumn, TargetRow);

    /// <summary>
    /// The wait lets the booster become selected before the cell is tapped. The method returns
    /// right after that second tap, before the booster has reached its item, so callers must run
    /// the game to see a result.
    /// </summary>
    private BoosterButton UseBoosterOnTarget(string boosterName, int column = TargetColumn)
    {
        _game.Tap(boosterName);
        _game.RunFor(0.2f);
        _game.Tap($"{column},{TargetRow}");
        return GetBoosterButton(boosterName);
    }

    private const int FirstBoardColumn = 0,
        LastBoardColumn = 6;

    private BoosterButton UseBoosterUntilItsAnimationEnds(string boosterName)
    {
        var button = UseBoosterOnTarget(boosterName);
        // Waiting for the count first ensures that the use has really happened. The tool alone
        // would not tell a finished booster from one that has not appeared yet.
        _game.RunUntil(() => button.BoosterEntity!.BoosterCount == 0);
        _game.RunUntil(() => !button.BoosterTool.Node.Active);
        _game.RunFor(0.5f);
        _game.AssertSaveMatchesBoard();
        return button;
    }

    /// <summary>The restart shows whether the result was saved.</summary>
    private void UseBoosterAndRestart(string boosterName)
    {
        UseBoosterUntilItsAnimationEnds(boosterName);
        _game.Restart();
    }

    /// <summary>The player uses the second wand while the first one is still on the board.</summary>
    private BoosterButton PutTwoItemsOnBoardAndUseWands()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        _game.PutItem(HairLevel3, 5, 5);
        var wands = GetBoosterButton("Wand");
        // The count must cover both uses. On return both wands have their targets, at 3,4 and 5,5,
        // and the caller decides how long they go on working.
        wands.BoosterEntity!.BoosterCount = 2;
        UseBoosterOnTarget("Wand");
        _game.RunFor(0.3f);
        _game.Tap("Wand");
        _game.RunFor(0.2f);
        _game.Tap("5,5");
        _game.RunFor(0.3f);
        return wands;
    }

    private void AssertWandsRaisedLevelOfBothItems(BoosterButton wandButton)
    {
        Assert.Equal(MakeupLevel5, GetTargetItemCode());
        Assert.Equal(HairLevel4, _game.GetItemCodeInCell(5, 5));
        Assert.Equal(0, wandButton.BoosterEntity!.BoosterCount);
        _game.AssertSaveMatchesBoard();
    }

    private IEnumerable<string> GetItemCodesOutsideJelly() =>
        _game.Board.Items.Where(item => !item.Entity.IsJelly).Select(item => $"{item.Entity}");

    private void FillBoard()
    {
        // The list is copied first, because putting items on the board changes which positions are
        // free. Items of level 1 are used since the scissors cannot split them and so gain no
        // further target.
        foreach (var free in _game.Board.Grid.GetFreePositions().ToList())
            _game.PutItem(MakeupLevel1, free.Coordinate.x, free.Coordinate.y);
    }

    private string TapScissorsAndGetNotUsableReason()
    {
        _game.Tap("Scissors");
        _game.RunFor(0.6f);
        return PopupManager.FindActivePopup<BoosterNotUsablePopup>()!.NotUsableReasonText.Text;
    }

    /// <summary>Also taps an item that the scissors cannot split, which must not change the selection.</summary>
    private void SelectScissors()
    {
        PutTargetItemOnBoard(MakeupLevel4);
        _game.PutItem(MakeupLevel1, 4, 4);
        _game.Tap("Scissors");
        _game.RunFor(0.3f);
        _game.Tap("4,4");
        _game.RunFor(0.3f);
        Assert.True(GetBoosterButton("Scissors").IsChoosingTarget);
    }

    /// <summary>
    /// Relies on the items that SelectScissors placed. Dragging the one at 4,4 to 5,5 proves that
    /// the board reacts again, and the unchanged target item and count prove that the scissors did
    /// nothing.
    /// </summary>
    private void AssertScissorsAreUnusedAndItemsMovable()
    {
        _game.RunFor(0.3f);
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(4, 4), BoardTestGame.GetScreenPositionOfCell(5, 5));
        Assert.Equal(MakeupLevel4, GetTargetItemCode());
        Assert.Equal(MakeupLevel1, _game.GetItemCodeInCell(5, 5));
        Assert.Equal("board", _game.ScreenName);
        Assert.Equal(1, GetBoosterButton("Scissors").BoosterEntity!.BoosterCount);
    }
}
