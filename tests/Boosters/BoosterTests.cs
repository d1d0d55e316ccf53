using Tests.BoardTests;

namespace Tests.BoostersTests;

public sealed class BoosterTests : IDisposable
{
    private readonly Table _table = Table.Empty(8);

    public BoosterTests()
    {
        _table.SetLevelAndBoosters(8, 1);
        _table.Return();
    }

    public void Dispose() => _table.Dispose();

    [Theory]
    [InlineData("Scissors", "11_4", 13, "11_3 11_3")]
    [InlineData("Wand", "11_4", 30, "11_5")]
    [InlineData("Charger", "10_4 empty", 74, "10_4")]
    [InlineData("Dart", "11_4 bubbled", 3, "11_4")]
    public void ABoosterIsSpentAndTakesEffectAtItsHitFrame(string name, string item, int frame, string result)
    {
        _table.PutItem(item, 3, 4);
        double heardAt = 0;
        _table.Master.SoundController.SoundPlayed += sound =>
            heardAt = sound.Clip.EndsWith("Booster") ? Time.GameSeconds + LoudestMomentOf(sound.Clip) : heardAt;
        var button = Aim(name);
        int? shownFrame = null;
        _table.RunUntil(() =>
        {
            if (button.BoosterEntity!.BoosterCount > 0)
                shownFrame = button.BoosterTool.Figure.GetPlayback()?.FrameNumber;
            return button.BoosterEntity.BoosterCount == 0;
        });
        Assert.Equal(frame, shownFrame);
        Assert.InRange(Time.GameSeconds - heardAt, -0.08, 0.08);
        _table.RunUntil(() => !button.BoosterTool.Node.Active);
        _table.RunFor(0.5f);
        _table.AssertRecordMatchesBoard();
        Assert.True(button.PlusIcon.Active && !button.CountBadge.Active && !button.BoosterTool.Node.Active);

        _table.Return();
        Assert.Equal(result, string.Join(' ', _table.Board.Items.Where(each => !each.Entity.IsJelly).Select(each => each.Entity)));
        Assert.False(_table.FindItem(3, 4)!.Entity.IsBubbled);
        if (name == "Charger")
            Assert.NotEqual(SpawnerState.NO_CAPACITY, _table.FindItem(3, 4)!.Entity.SpawnerState);
        Assert.Equal((0, 1), (Button(name).BoosterEntity!.BoosterCount, Button(name).BoosterEntity!.TotalUseCount));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(6)]
    public void NearTheEdgeTheWandWorksFromTheInside(int column)
    {
        _table.PutItem("11_4", column, 4);
        var tool = Aim("Wand", column).BoosterTool;
        _table.RunUntil(() => Button("Wand").BoosterEntity!.BoosterCount == 0);
        Assert.True(MathF.Abs(tool.Node.WorldPosition.X) < MathF.Abs(_table.Board.GetWorldPosition(new(column, 4)).X));
    }

    // A tool is heard flying before it strikes.
    private static double LoudestMomentOf(string clip)
    {
        var recipe = SoundLibrary.Load().Recipes[clip];
        return new NotationReader(recipe).Notes.GroupBy(note => note.Start).MaxBy(chord => chord.Sum(note => note.Gain))!.Key * recipe.Step;
    }

    [Fact]
    public void WhoeverUsesThreeInARowPlaysOnMeanwhileAndNoneIsUsedThatIsNotThere()
    {
        _table.PutItem("11_4", 3, 4);
        _table.PutItem("12_3", 5, 5);
        _table.PutItem("22_1", 1, 5);
        var button = Button("Wand");
        button.BoosterEntity!.BoosterCount = 2;
        Aim("Wand");
        _table.RunFor(0.3f);
        _table.Tap("Wand");
        _table.RunFor(0.2f);
        _table.Tap("5,5");
        _table.RunFor(0.3f);
        _table.Drop(Table.At(1, 5), Table.At(1, 4));
        Assert.Equal(("22_1", true), (_table.KindAt(1, 4), button.BoosterTool.Node.Active));
        _table.Tap("Wand");
        _table.RunFor(0.3f);
        Assert.Equal(nameof(BoosterBuyPopup), _table.PopupName);
        _table.PressKey(Key.Escape);
        _table.RunFor(6);
        Assert.Equal(("11_5", "12_4", 0), (_table.KindAt(3, 4), _table.KindAt(5, 5), button.BoosterEntity.BoosterCount));
        _table.AssertRecordMatchesBoard();

        // One that she wins afterwards is hers to use at once.
        button.BoosterEntity.BoosterCount = 1;
        Aim("Wand");
        _table.RunFor(4);
        Assert.Equal(("11_6", 0), (_table.KindAt(3, 4), button.BoosterEntity.BoosterCount));
    }

    [Fact]
    public void KilledWhileTheScissorsFlyThePlayerKeepsThemAndTheItem()
    {
        _table.PutItem("11_4", 3, 4);
        var button = Aim("Scissors");
        _table.RunUntil(() => button.BoosterTool.Figure.GetPlayback()?.FrameNumber == 11);
        _table.Return();
        Assert.Equal((1, "11_4"), (Button("Scissors").BoosterEntity!.BoosterCount, _table.KindAt(3, 4)));

        Aim("Scissors");
        _table.RunFor(0.4f);
        _table.KillAndReopen();
        Assert.Equal((1, "11_4"), (Button("Scissors").BoosterEntity!.BoosterCount, _table.KindAt(3, 4)));
    }

    [Theory]
    [InlineData("Dart", "11_4 bubbled")]
    [InlineData("Scissors", "11_4")]
    public void ABoosterWhoseChanceHasGoneIsKeptAndGivesTheInputBack(string name, string item)
    {
        _table.PutItem(item, 3, 4);
        var button = Aim(name);
        if (name == "Scissors")
            FillBoard();
        _table.RunFor(0.3f);
        if (name == "Dart")
            _table.Board.DestroyItemAt(new Coordinate(3, 4));
        _table.RunUntil(() => _table.AcceptsInput);
        Assert.Equal(1, button.BoosterEntity!.BoosterCount);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Fact]
    public void EachBoosterKnowsItsTargets()
    {
        (string Item, string Boosters)[] cases =
        [
            ("11_1", "Wand"),
            ("11_2", "Scissors Wand"),
            ("11_9", "Scissors"),
            ("11_2 jelly", ""),
            ("11_2 boxed", ""),
            ("11_2 bubbled", "Dart"),
            ("10_2", ""),
            ("10_4", ""),
            ("10_4 empty", "Charger"),
            ("10_4 empty jelly", ""),
            ("63_2", ""),
            ("202_1", ""),
            ("112_1", ""),
            ("112_1 charging", "Charger"),
            ("170_1 charging", ""),
        ];
        Assert.All(cases, row => Assert.Equal(row.Boosters, Usable(row.Item)));

        BalanceConfig.GetActiveBalanceValues().BalanceBoosterConfig.WandCanUpgradeSpawners = true;
        Assert.Equal(("Wand", "", ""), (Usable("10_4"), Usable("80_4"), Usable("63_2")));
        _table.Board.GetPosition(new Coordinate(3, 4))!.Cell.CellEntity.IsLocked = true;
        Assert.Equal("", Usable("11_2"));

        string Usable(string item)
        {
            var cell = _table.PutItem(item, 3, 4).Entity.BoardIndex;
            return string.Join(
                ' ',
                Tray.Where(button => button.FindTargetPositions(out _)!.Exists(at => at.Index == cell)).Select(button => button.Node.Name)
            );
        }
    }

    [Theory]
    [InlineData("12_2", "That won’t work on this one")]
    [InlineData("2011_2 bubbled", "Story bubbles are too precious for darts")]
    public void TheDartSaysWhatItIsNotFor(string item, string answer)
    {
        _table.PutItem("11_4 bubbled", 1, 5);
        _table.PutItem(item, 3, 4);
        _table.Tap("Dart");
        _table.RunFor(0.5f);
        _table.Tap("3,4");
        _table.RunFor(0.3f);
        Assert.Equal(answer, Assert.Single(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true)).Text.Text);
    }

    [Fact]
    public void TheScissorsTellNoTargetFromNoRoom()
    {
        Assert.Equal(LocalizedTexts.Get("key_boosternotusable1"), Refusal());
        _table.PutItem("11_4", 3, 4);
        FillBoard();
        Assert.Equal(LocalizedTexts.Get("key_boosternotenoughspace"), Refusal());
        _table.Board.DestroyItemAt(new Coordinate(2, 4));
        Assert.Single(Button("Scissors").FindTargetPositions(out _)!);

        string Refusal()
        {
            _table.Tap("Scissors");
            _table.RunFor(0.6f);
            var text = PopupManager.FindActivePopup<BoosterNotUsablePopup>()!.NotUsableText.Text;
            _table.Tap("px:560,200");
            _table.RunFor(0.4f);
            return text;
        }
    }

    [Fact]
    public void ADoubleClickTakesAToolUpAndTheNextPutsItAway()
    {
        _table.PutItem("11_4", 3, 4);
        foreach (var isInHand in new[] { true, false })
        {
            _table.Tap("Wand");
            _table.RunFor(0.15f);
            _table.Tap("Wand");
            _table.RunFor(1);
            Assert.Equal(isInHand, Button("Wand").IsChoosingTarget);
        }
    }

    [Fact]
    public void HoweverHastilyALockedToolIsTappedItsLockStandsStraightAgain()
    {
        (_table.User.Level, Button("Dart").BoosterEntity!.IsUnlocked) = (6, false);
        _table.Return();
        var padlock = Button("Dart").LockIcon;
        for (var round = 0; round < 2; round++)
        {
            for (var taps = 0; taps < 4; taps++)
            {
                _table.Tap("Dart");
                _table.RunFor(0.13f);
                Assert.True(taps > 0 || padlock.Rotation != 0);
            }
            _table.RunFor(1);
            Assert.Equal((true, 0), (padlock.Active, padlock.Rotation));
        }
    }

    [Theory]
    [InlineData("button")]
    [InlineData("dim")]
    [InlineData("swept")]
    public void APanelThatIsClosedSpendsNothingAndFreesTheBoard(string way)
    {
        _table.PutItem("11_4", 3, 4);
        _table.PutItem("11_1", 4, 4);
        _table.Tap("Scissors");
        _table.RunFor(0.3f);
        _table.Tap("4,4");
        _table.RunFor(0.3f);
        Assert.True(Button("Scissors").IsChoosingTarget);
        if (way == "swept")
            PopupManager.Close<BoosterTargetPopup>();
        else
            _table.Tap(way == "button" ? "Scissors" : "px:100,2320");
        _table.RunFor(0.3f);

        _table.Drop(Table.At(4, 4), Table.At(5, 5));
        Assert.Equal(("11_4", "11_1", "board"), (_table.KindAt(3, 4), _table.KindAt(5, 5), _table.ScreenName));
        Assert.Equal(1, Button("Scissors").BoosterEntity!.BoosterCount);
    }

    [Fact]
    public void AToolThatIsTakenUpWhileTheLastPanelFadesStaysInHand()
    {
        _table.PutItem("11_4", 3, 4);
        foreach (var (tool, pause) in new[] { ("Wand", 0.5f), ("Wand", 0.1f), ("Scissors", 1) })
        {
            _table.Tap(tool);
            _table.RunFor(pause);
        }
        Assert.Equal(
            (true, true),
            (Button("Scissors").IsChoosingTarget, HeadlessEngine.FindVisibleNode("BoosterTargetPopup/Panel") != null)
        );
        _table.Tap("Scissors");
        _table.RunFor(1);
        Assert.False(PopupManager.IsAnyPopupActive());
    }

    [Theory]
    [InlineData(7, 0, 5)]
    [InlineData(6, 6, 0)]
    public void APackCostsTheRemotePriceAndShowsWhatWasBought(int gems, int gemsLeft, int bought)
    {
        var button = Button("Wand");
        (_table.User.Gem, button.BoosterEntity!.BoosterCount, button.BoosterItemData.PackCount) = (gems, 0, 5);
        CurrentGame.Balance.BalanceBoosterConfig.Values.Find(booster => booster.ID == button.ID)!.BoosterPrice = 7;
        var lacks = new Heard<PurchaseEvents.OpenShopForMissingGems>();
        _table.Tap("Wand");
        _table.RunFor(0.6f);
        _table.Tap("BuyButton");
        _table.RunFor(0.4f);
        Assert.Equal(bought > 0 ? "x5" : null, Node.Root.GetComponentInChildren<FlyingReward>()?.AmountText!.Text);
        _table.RunUntil(() => _table.AcceptsInput);
        Assert.Equal((gemsLeft, bought), (_table.User.Gem, button.BoosterEntity.BoosterCount));
        if (bought > 0)
            Assert.Equal("5", button.BoosterCountText.Text);
        else
            Assert.Equal((7, "booster_2"), (Assert.Single(lacks).RequiredGems, lacks[0].Reason));
    }

    private static List<BoosterButton> Tray => SceneController.Instance!.BoardScreenView.BoosterTray.BoosterButtons;

    private static BoosterButton Button(string name) => Tray.Single(button => button.Node.Name == name);

    private BoosterButton Aim(string name, int column = 3)
    {
        _table.Tap(name);
        _table.RunFor(0.2f);
        _table.Tap($"{column},4");
        return Button(name);
    }

    private void FillBoard()
    {
        foreach (var free in _table.Board.GetFreePositions().ToList())
            _table.PutItem("11_1", free.Coordinate.x, free.Coordinate.y);
    }
}
