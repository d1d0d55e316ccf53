using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class BoosterTests : IDisposable
{
    private const int TargetColumn = 3,
        TargetRow = 4;

    private const float SecondsUntilBothWandsAreUsed = 6;

    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard(8);

    public BoosterTests()
    {
        _game.SetLevelAndBoosters(8, 1);
        _game.Restart();
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("Scissors", Makeup4, 13)]
    [InlineData("Wand", Makeup4, 30)]
    [InlineData("Charger", $"{MakeupBag4} empty", 74)]
    [InlineData("Dart", $"{Makeup4} bubbled", 3)]
    public void ABoosterIsSpentWhenItsAnimationHitsTheItemAndItsSoundIsLoudest(string name, string item, int hitFrame)
    {
        PutTargetItem(item);
        double secondsAtLoudestChord = 0;
        _game.Master.SoundController.SoundPlayed += sound =>
        {
            if (sound.Clip.EndsWith("Booster"))
                secondsAtLoudestChord = Time.GameSeconds + GetSecondsUntilLoudestChord(sound.Clip);
        };
        var button = UseBoosterOnTarget(name);
        Assert.Equal(hitFrame, RunUntilBoosterIsSpentAndGetFrame());
        const double Tolerance = 0.08;
        Assert.InRange(Time.GameSeconds - secondsAtLoudestChord, -Tolerance, Tolerance);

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

    [Theory]
    [InlineData("Scissors", Makeup4)]
    [InlineData("Wand", Makeup4)]
    [InlineData("Charger", $"{MakeupBag4} empty")]
    [InlineData("Dart", $"{Makeup4} bubbled")]
    public void TheButtonOfASpentBoosterOffersToBuyMore(string name, string item)
    {
        PutTargetItem(item);
        var button = UseBoosterUntilItsAnimationEnds(name);
        Assert.True(button.PlusIcon.Active, "The button does not offer to buy more");
        Assert.False(button.CountBadge.Active, "The button still shows a count");
        Assert.False(button.BoosterTool.Node.Active, "The booster is still on the board");

        _game.Restart();
        Assert.Equal(0, GetBoosterButton(name).BoosterEntity!.BoosterCount);
        Assert.Equal(1, GetBoosterButton(name).BoosterEntity!.TotalUseCount);
    }

    [Fact]
    public void TheScissorsSplitAnItemIntoTwoItemsOfTheLevelBelow()
    {
        PutTargetItem(Makeup4);
        UseBoosterUntilItsAnimationEnds("Scissors");
        _game.Restart();
        Assert.Equal([Makeup3, Makeup3], GetItemCodesOutsideJelly());
    }

    [Fact]
    public void TheWandRaisesAnItemByALevel()
    {
        PutTargetItem(Makeup4);
        UseBoosterUntilItsAnimationEnds("Wand");
        _game.Restart();
        Assert.Equal([Makeup5], GetItemCodesOutsideJelly());
    }

    [Fact]
    public void TheChargerFillsAnEmptySpawner()
    {
        PutTargetItem($"{MakeupBag4} empty");
        UseBoosterUntilItsAnimationEnds("Charger");
        _game.Restart();
        Assert.Equal([MakeupBag4], GetItemCodesOutsideJelly());
        Assert.NotEqual(SpawnerState.NO_CAPACITY, FindTargetItem().Entity.SpawnerState);
    }

    [Fact]
    public void TheDartFreesAnItemFromItsBubble()
    {
        PutTargetItem($"{Makeup4} bubbled");
        UseBoosterUntilItsAnimationEnds("Dart");
        _game.Restart();
        Assert.Equal([Makeup4], GetItemCodesOutsideJelly());
        Assert.False(FindTargetItem().Entity.IsBubbled);
    }

    [Theory]
    [InlineData(FirstColumn)]
    [InlineData(LastColumn)]
    public void TheWandStaysOnTheBoardWhenItsItemIsAtTheEdge(int column)
    {
        PutTargetItem(Makeup4, column);
        var tool = UseBoosterOnTarget("Wand", column).BoosterTool;
        _game.RunUntil(() => GetBoosterButton("Wand").BoosterEntity!.BoosterCount == 0);
        // The wand must be nearer to the middle of the board (X = 0) than the item.
        Assert.True(MathF.Abs(tool.Node.WorldPosition.X) < MathF.Abs(_game.Board.GetWorldPosition(new(column, TargetRow)).X));
    }

    // Returns the time from the start of the sound to its loudest chord, at which the booster must hit its item.
    private static double GetSecondsUntilLoudestChord(string soundName)
    {
        var recipe = SoundDefinitions.Load().SoundRecipesByName[soundName];
        return new MusicNotationReader(recipe)
                .Notes.GroupBy(note => note.StartStep)
                .MaxBy(chord => chord.Sum(note => note.VolumeFactor))!
                .Key * recipe.Step;
    }

    [Fact]
    public void ThePlayerCanMoveItemsAndUseASecondWandWhileTheFirstOneWorks()
    {
        _game.PutItem(SportsGear1, 1, 5);
        var wands = PutTwoItemsAndUseWandsOnThem();
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(1, 5), BoardTestGame.GetScreenPositionOfCell(1, 4));
        Assert.Equal(SportsGear1, _game.GetItemCodeInCell(1, 4));
        Assert.True(wands.BoosterTool.Node.Active);

        _game.RunFor(SecondsUntilBothWandsAreUsed);
        AssertBothItemsGainedLevel(wands);
    }

    [Fact]
    public void ATapOnTheWandOffersToBuyMoreWhileAllWandsAreInUse()
    {
        var wands = PutTwoItemsAndUseWandsOnThem();
        _game.Tap("Wand");
        _game.RunFor(0.3f);
        Assert.Equal(nameof(BoosterBuyPopup), _game.PopupName);
        _game.PressKey(Key.Escape);
        _game.RunFor(SecondsUntilBothWandsAreUsed);
        AssertBothItemsGainedLevel(wands);
    }

    [Fact]
    public void AWandThatIsWonAfterTheLastOneWasUsedWorksAtOnce()
    {
        var wands = PutTwoItemsAndUseWandsOnThem();
        _game.RunFor(SecondsUntilBothWandsAreUsed);
        WinWand();
        UseBoosterOnTarget("Wand");
        _game.RunFor(4);
        const string RaisedTwice = Makeup6;
        Assert.Equal(RaisedTwice, GetTargetItemCode());
        Assert.Equal(0, wands.BoosterEntity!.BoosterCount);

        void WinWand() => wands.BoosterEntity!.BoosterCount = 1;
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARestartBeforeTheScissorsHitKeepsTheScissorsAndTheItem(bool isCrash)
    {
        const int FrameBeforeHit = 11;
        PutTargetItem(Makeup4);
        _game.Restart();
        var scissors = UseBoosterOnTarget("Scissors");
        _game.RunUntil(() => scissors.BoosterTool.Figure.GetPlayback()?.ClipFrameNumber == FrameBeforeHit);
        if (isCrash)
            _game.CrashAndRestart();
        else
            _game.Restart();
        Assert.Equal(1, GetBoosterButton("Scissors").BoosterEntity!.BoosterCount);
        Assert.Equal(Makeup4, GetTargetItemCode());
    }

    [Fact]
    public void TheDartIsKeptIfItsBubbleVanishesBeforeItHits()
    {
        PutTargetItem($"{Makeup4} bubbled");
        var dart = UseBoosterOnTarget("Dart");
        const float SecondsBeforeHit = 0.3f;
        _game.RunFor(SecondsBeforeHit);
        _game.Board.RemoveItemAt(new Coordinate(TargetColumn, TargetRow));
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(1, dart.BoosterEntity!.BoosterCount);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void TheScissorsAreKeptIfTheBoardIsFullBeforeTheyHit()
    {
        PutTargetItem(Makeup4);
        var scissors = UseBoosterOnTarget("Scissors");
        FillBoard();
        _game.RunFor(0.3f);
        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(1, scissors.BoosterEntity!.BoosterCount);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void EachBoosterCanBeUsedOnlyOnCertainItems()
    {
        (string Item, string Boosters)[] cases =
        [
            (Makeup1, "Wand"),
            (Makeup2, "Scissors Wand"),
            (Makeup9, "Scissors"),
            ($"{Makeup2} jelly", ""),
            ($"{Makeup2} boxed", ""),
            ($"{Makeup2} bubbled", "Dart"),
            (MakeupBag2, ""),
            (MakeupBag4, ""),
            ($"{MakeupBag4} empty", "Charger"),
            ($"{MakeupBag4} empty jelly", ""),
            (Coin2, ""),
            (BathroomDiscoveryBox, ""),
            (WelcomeChest, ""),
            ($"{WelcomeChest} charging", "Charger"),
            ($"{PinkChest} charging", ""),
        ];
        Assert.All(cases, row => Assert.Equal(row.Boosters, GetNamesOfUsableBoosters(row.Item)));
    }

    [Fact]
    public void TheConfigCanAllowTheWandForMakeupBagsButNotForOtherSpawners()
    {
        BalanceConfig.GetActiveBalanceValues().BoostersConfig.WandCanUpgradeSpawners = true;
        Assert.Equal("Wand", GetNamesOfUsableBoosters(MakeupBag4));
        Assert.Equal("", GetNamesOfUsableBoosters(SewingBox4));
        Assert.Equal("", GetNamesOfUsableBoosters(Coin2));
    }

    [Fact]
    public void NoBoosterWorksUnderACloud()
    {
        _game.Board.GetPosition(new Coordinate(TargetColumn, TargetRow))!.Cell.CellEntity.IsLocked = true;
        Assert.Equal("", GetNamesOfUsableBoosters(Makeup2));
    }

    private string GetNamesOfUsableBoosters(string item)
    {
        var cell = PutTargetItem(item).Entity.BoardIndex;
        var usable = BoosterButtons.Where(button => button.FindTargetPositions(out _)!.Exists(target => target.Index == cell));
        return string.Join(' ', usable.Select(button => button.Node.Name));
    }

    [Theory]
    [InlineData(Hair2, "That won’t work on this one")]
    [InlineData($"{Envelope} bubbled", "Story bubbles are too precious for darts")]
    public void AWarningExplainsWhyTheDartCannotBeUsedOnAnItem(string item, string expectedWarning)
    {
        // The dart can be selected only if the board has an item on which it can be used.
        _game.PutItem($"{Makeup4} bubbled", 1, 5);
        PutTargetItem(item);
        _game.Tap("Dart");
        _game.RunFor(0.5f);
        _game.Tap($"{TargetColumn},{TargetRow}");
        _game.RunFor(0.3f);
        var warnings = Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true);
        Assert.Equal(expectedWarning, Assert.Single(warnings).Text.Text);
    }

    [Fact]
    public void APopupExplainsThatTheScissorsNeedAnItemToSplit() =>
        Assert.Equal(LocalizedTexts.Get("key_boosternotusable1"), TapScissorsAndGetExplanation());

    [Fact]
    public void APopupExplainsThatTheScissorsNeedAFreeCell()
    {
        PutTargetItem(Makeup4);
        FillBoard();
        Assert.Equal(LocalizedTexts.Get("key_boosternotenoughspace"), TapScissorsAndGetExplanation());
    }

    [Fact]
    public void OneFreeCellIsEnoughForTheScissors()
    {
        PutTargetItem(Makeup4);
        FillBoard();
        _game.Board.RemoveItemAt(new Coordinate(2, 4));
        Assert.Single(GetBoosterButton("Scissors").FindTargetPositions(out _)!);
    }

    [Fact]
    public void ADoubleClickSelectsABoosterAndTheNextDoubleClickDeselectsIt()
    {
        PutTargetItem(Makeup4);
        DoubleClickWand();
        Assert.True(GetBoosterButton("Wand").IsChoosingTarget);
        DoubleClickWand();
        Assert.False(GetBoosterButton("Wand").IsChoosingTarget);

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
        const int LevelBelowDart = 6;
        (_game.User.Level, GetBoosterButton("Dart").BoosterEntity!.IsUnlocked) = (LevelBelowDart, false);
        _game.Restart();
        var padlock = GetBoosterButton("Dart").LockIcon;
        for (var round = 0; round < 2; round++)
        {
            TapDart();
            Assert.NotEqual(0, padlock.Rotation);
            TapDart();
            TapDart();
            TapDart();
            _game.RunFor(1);
            Assert.True(padlock.Active);
            Assert.Equal(0, padlock.Rotation);
        }

        // Taps the dart, and waits for less time than the animation of the padlock takes.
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
        AssertScissorsAreKeptAndItemsCanBeMoved();
    }

    [Fact]
    public void TappingOutsideOfTheBoardDeselectsABoosterAndUnblocksTheBoard()
    {
        SelectScissors();
        const string PlaceOutsideOfBoard = "px:100,2320";
        _game.Tap(PlaceOutsideOfBoard);
        AssertScissorsAreKeptAndItemsCanBeMoved();
    }

    [Fact]
    public void ASelectedBoosterIsNotSpentWhenTheGameClosesItsPanel()
    {
        SelectScissors();
        PopupManager.Close<BoosterTargetPopup>();
        AssertScissorsAreKeptAndItemsCanBeMoved();
    }

    [Fact]
    public void ANewlySelectedBoosterStaysSelectedWhileThePanelOfThePreviousOneCloses()
    {
        PutTargetItem(Makeup4);
        _game.Tap("Wand");
        _game.RunFor(0.5f);
        // The second tap puts the wand back.
        _game.Tap("Wand");
        _game.RunFor(0.1f);
        _game.Tap("Scissors");
        _game.RunFor(1);
        Assert.True(GetBoosterButton("Scissors").IsChoosingTarget);
        Assert.NotNull(HeadlessEngine.FindVisibleNode("BoosterTargetPopup/Panel"));

        _game.Tap("Scissors");
        _game.RunFor(1);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void ABoughtBoosterPackCostsTheConfiguredPriceAndFliesToItsButton()
    {
        const int Price = 7,
            PackCount = 5;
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
        var shopRequests = new RecordedBusEvents<PurchaseEvents.OpenShopForMissingGems>();
        _game.Tap("BuyButton");
        _game.RunFor(0.4f);
        Assert.Null(Node.Root.GetComponentInChildren<FlyingReward>());

        _game.RunUntil(() => _game.AcceptsInput);
        Assert.Equal(Price - 1, _game.User.Gem);
        Assert.Equal(0, wands.BoosterEntity!.BoosterCount);
        var request = Assert.Single(shopRequests);
        Assert.Equal(Price, request.RequiredGems);
        Assert.Equal($"booster_{wands.ID}", request.Reason);
    }

    private BoosterButton OpenWandPurchasePopup(int price, int wandsPerPack, int gems)
    {
        var wands = GetBoosterButton("Wand");
        (_game.User.Gem, wands.BoosterEntity!.BoosterCount, wands.BoosterData.PackCount) = (gems, 0, wandsPerPack);
        CurrentGame.Balance.BoostersConfig.Values.Find(booster => booster.ID == wands.ID)!.BoosterPrice = price;
        _game.Tap("Wand");
        _game.RunFor(0.6f);
        return wands;
    }

    private static List<BoosterButton> BoosterButtons => BoardSceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons;

    private static BoosterButton GetBoosterButton(string boosterName) => BoosterButtons.Single(button => button.Node.Name == boosterName);

    /// <summary>Puts an item on the board, on which <see cref="UseBoosterOnTarget"/> then uses a booster.</summary>
    private ItemController PutTargetItem(string item, int column = TargetColumn) => _game.PutItem(item, column, TargetRow);

    private ItemController FindTargetItem() => _game.FindItem(TargetColumn, TargetRow)!;

    private string GetTargetItemCode() => _game.GetItemCodeInCell(TargetColumn, TargetRow);

    private BoosterButton UseBoosterOnTarget(string boosterName, int column = TargetColumn)
    {
        _game.Tap(boosterName);
        _game.RunFor(0.2f);
        _game.Tap($"{column},{TargetRow}");
        return GetBoosterButton(boosterName);
    }

    private const int FirstColumn = 0,
        LastColumn = 6;

    private BoosterButton UseBoosterUntilItsAnimationEnds(string boosterName)
    {
        var button = UseBoosterOnTarget(boosterName);
        _game.RunUntil(() => button.BoosterEntity!.BoosterCount == 0);
        _game.RunUntil(() => !button.BoosterTool.Node.Active);
        _game.RunFor(0.5f);
        _game.AssertSaveMatchesBoard();
        return button;
    }

    /// <summary>The player uses the second wand while the first one is still on the board.</summary>
    private BoosterButton PutTwoItemsAndUseWandsOnThem()
    {
        PutTargetItem(Makeup4);
        _game.PutItem(Hair3, 5, 5);
        var wands = GetBoosterButton("Wand");
        wands.BoosterEntity!.BoosterCount = 2;
        UseBoosterOnTarget("Wand");
        _game.RunFor(0.3f);
        _game.Tap("Wand");
        _game.RunFor(0.2f);
        _game.Tap("5,5");
        _game.RunFor(0.3f);
        return wands;
    }

    private void AssertBothItemsGainedLevel(BoosterButton wandButton)
    {
        Assert.Equal(Makeup5, GetTargetItemCode());
        Assert.Equal(Hair4, _game.GetItemCodeInCell(5, 5));
        Assert.Equal(0, wandButton.BoosterEntity!.BoosterCount);
        _game.AssertSaveMatchesBoard();
    }

    private IEnumerable<string> GetItemCodesOutsideJelly() =>
        _game.Board.Items.Where(item => !item.Entity.IsJelly).Select(item => $"{item.Entity}");

    private void FillBoard()
    {
        foreach (var free in _game.Board.GetFreePositions().ToList())
            _game.PutItem(Makeup1, free.Coordinate.x, free.Coordinate.y);
    }

    private string TapScissorsAndGetExplanation()
    {
        _game.Tap("Scissors");
        _game.RunFor(0.6f);
        return PopupManager.FindActivePopup<BoosterNotUsablePopup>()!.NotUsableReasonText.Text;
    }

    /// <summary>Selects the scissors, and taps an item that they cannot split. This must not change the selection.</summary>
    private void SelectScissors()
    {
        PutTargetItem(Makeup4);
        _game.PutItem(Makeup1, 4, 4);
        _game.Tap("Scissors");
        _game.RunFor(0.3f);
        _game.Tap("4,4");
        _game.RunFor(0.3f);
        Assert.True(GetBoosterButton("Scissors").IsChoosingTarget);
    }

    private void AssertScissorsAreKeptAndItemsCanBeMoved()
    {
        _game.RunFor(0.3f);
        _game.DragAndDrop(BoardTestGame.GetScreenPositionOfCell(4, 4), BoardTestGame.GetScreenPositionOfCell(5, 5));
        Assert.Equal(Makeup4, GetTargetItemCode());
        Assert.Equal(Makeup1, _game.GetItemCodeInCell(5, 5));
        Assert.Equal("board", _game.ScreenName);
        Assert.Equal(1, GetBoosterButton("Scissors").BoosterEntity!.BoosterCount);
    }
}
