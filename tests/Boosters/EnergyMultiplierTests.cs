using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class EnergyMultiplierTests : IDisposable
{
    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard();

    private EnergyMultiplierHandler Handler => _game.Board.EnergyMultiplierHandler;

    private static string? ReportedPopupName => PopupManager.FindActivePopup<EnergyMultiplierPopup>()?.GetReportedName();

    public void Dispose() => _game.Dispose();

    /// <summary>The config announces the double energy at level 13, and unlocks it with 80 energy.</summary>
    [Fact]
    public void TheMultiplierIsAnnouncedAtItsLevelAndUnlockedWithEnoughEnergy()
    {
        SetLevelAndEnergy(12, 500);
        Assert.Null(ReportedPopupName);
        SetLevelAndEnergy(13, 20);
        Assert.Equal("energy_multiplier_level_unlock_x2", ReportedPopupName);
        Tap("OkButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("MultiplierButton"));

        SetLevelAndEnergy(13, 80);
        Assert.Equal("energy_multiplier_energy_unlock_x2", ReportedPopupName);
        Tap("OkButton");
        _game.Restart();
        Assert.Null(ReportedPopupName);
    }

    [Fact]
    public void EnergyThatArrivesWhileAnotherPopupIsOpenUnlocksTheMultiplierAfterwards()
    {
        SetLevelAndEnergy(13, 20);
        Tap("OkButton");
        // The energy is in the save, but has not reached its counter yet.
        _game.User.ChangeEnergy(80, sendUpdate: false);
        EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
        Assert.Null(ReportedPopupName);

        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"));
        CurrentGame.CurrencyCounters?.ShowEnergyChange(80);
        _game.RunFor(1);
        Assert.Null(ReportedPopupName);
        _game.PressKey(Key.Escape);
        _game.RunFor(1);
        Assert.Equal("energy_multiplier_energy_unlock_x2", ReportedPopupName);
    }

    [Fact]
    public void WithDoubleEnergyATapCostsTwoAndGivesAnItemOfAHigherLevel()
    {
        SetLevelAndEnergy(13, 20);
        Tap("OkButton");
        SetLevelAndEnergy(13, 100);
        Tap("OkButton");
        var spawner = _game.PutItem(MakeupBag4, 3, 4);
        var (energy, capacity) = (_game.User.Energy, spawner.Entity.CurrentCapacity);
        Tap("3,4");
        Tap("3,4");

        const float CapacityCostOfConfig = 1.5f;
        Assert.Equal((energy - 2, capacity - CapacityCostOfConfig), (_game.User.Energy, spawner.Entity.CurrentCapacity));
        var spawnedItem = _game.Board.Items.Single(item => item != spawner && !item.Entity.IsJelly);
        Assert.True(spawnedItem.Entity.Level >= 2);
        Assert.Equal(Sprite.Get("energy-mark-x2"), spawner.Node.GetComponentInChildren<ItemSpawnerEnergyView>()!.Picture.Sprite);
    }

    [Fact]
    public void AMultiplierThatWasDeclinedStaysOffAndIsSuggestedOnlyOnce()
    {
        UnlockAllMultipliersButDecline();
        Assert.Equal((1, null), (Handler.Entity!.Multiplier, ReportedPopupName));

        var shownElements = new RecordedEvents<ReportEvents.ScreenElementShown>();
        _game.PutItem(MakeupBag4, 3, 4);
        for (var i = 0; i < 3; i++)
            Tap("3,4");
        Assert.Single(shownElements, element => element.ToString().Contains("Higher Boost Available x4"));
    }

    [Fact]
    public void TheChangeButtonCyclesThroughAllUnlockedMultipliers()
    {
        UnlockAllMultipliersButDecline();
        var previews = new RecordedEvents<EnergyMultiplierEvents.ShownMultiplierChanged>();
        Tap("MultiplierButton");
        for (var i = 0; i < 4; i++)
            Tap("ChangeMultiplierButton");
        Assert.Equal([2, 4, 1, 2], previews.Select(preview => preview.Multiplier));
        Tap("EnergyMultiplierPopup/CloseButton");
        Assert.Equal(2, Handler.Entity!.Multiplier);
    }

    [Fact]
    public void AnUnlockedMultiplierCanBeAffordedOnlyWithItsUnlockEnergy()
    {
        const int UnlockEnergyOfFourfold = 200;
        UnlockAllMultipliersButDecline();
        _game.User.Energy = UnlockEnergyOfFourfold;
        Assert.Equal([1, 2, 4], Handler.GetAffordableMultipliers());
        _game.User.Energy = UnlockEnergyOfFourfold - 1;
        Assert.Equal([1, 2], Handler.GetAffordableMultipliers());
        Assert.Equal([1, 2, 4], Handler.GetUnlockedMultipliers());
    }

    private void UnlockAllMultipliersButDecline()
    {
        Handler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        SetLevelAndEnergy(1, 300);
        Assert.Equal("energy_multiplier_energy_unlock_x4", ReportedPopupName);
        Tap("Switch");
        Tap("OkButton");
    }

    [Fact]
    public void FourfoldEnergyRaisesASpawnedItemByTwoLevelsUpToTheHighestOne()
    {
        Handler.Entity!.Multiplier = 4;
        Assert.Equal(1 + 2, GetRaisedMakeupLevel(1, isEventBoard: false));
        const int HighestMakeupLevel = 9;
        Assert.Equal(HighestMakeupLevel, GetRaisedMakeupLevel(8, isEventBoard: false));
    }

    [Fact]
    public void TheMultiplierCostsMoreEnergyAndCapacityOnlyWithSpawnersOfItsConfig()
    {
        const int OtherSpawnerSet = 50;
        Handler.Entity!.Multiplier = 4;
        Assert.Equal(4, Handler.GetEnergyCost(MakeupBagSetId, isEventBoard: false));
        Assert.Equal(2.5f, Handler.GetCapacityCost(MakeupBagSetId, isEventBoard: false));
        Assert.Equal(1, Handler.GetEnergyCost(OtherSpawnerSet, isEventBoard: false));
    }

    [Fact]
    public void TheMultiplierHasNoEffectOnEventBoards()
    {
        Handler.Entity!.Multiplier = 4;
        Assert.Equal(1, GetRaisedMakeupLevel(1, isEventBoard: true));
        Assert.Equal(1, Handler.GetEnergyCost(MakeupBagSetId, isEventBoard: true));
        Assert.Equal(1, Handler.GetCapacityCost(MakeupBagSetId, isEventBoard: true));
    }

    [Fact]
    public void AMultiplierThatIsNotUnlockedIsResetAtTheNextStart()
    {
        Handler.Entity!.Multiplier = 4;
        _game.Board.Save();
        _game.Restart();
        Assert.Equal(1, Handler.Entity.Multiplier);
    }

    private int GetRaisedMakeupLevel(int level, bool isEventBoard)
    {
        var board = _game.Board.BoardData;
        return Handler.GetItemWithLevelIncrease(board.GetExactItemData(MakeupSetId, level)!, spentEnergy: 4, board, isEventBoard).Level;
    }

    /// <summary>
    /// The tutorial of the vending machine merges tokens of level 1, so the first three tokens of a run of the game keep that level. After
    /// three runs the player gets higher tokens, even if the tutorial has never started.
    /// </summary>
    [Fact]
    public void WithDoubleEnergyTheFirstTokensKeepTheirLevelForTheTutorial()
    {
        const int TokenSet = 91,
            MakeupSet = 11;
        using var game = new TutorialTests.TutorialGame().StartWithTutorials(13, (int)TutorialStepId.MergeTokens);
        List<string> levelsPerRun = [];
        for (var run = 0; run < 4; run++)
        {
            levelsPerRun.Add(string.Concat(Enumerable.Range(0, 5).Select(_ => GetSpawnedLevel(TokenSet))));
            game.RestartOnBoard();
        }
        Assert.Equal(["11122", "11122", "11122", "22222"], levelsPerRun);
        Assert.Equal(2, GetSpawnedLevel(MakeupSet));

        int GetSpawnedLevel(int setId)
        {
            var board = game.Board.BoardData;
            var item = board.GetExactItemData(setId, 1)!;
            return game.Board.EnergyMultiplierHandler.GetItemWithLevelIncrease(item, spentEnergy: 2, board, isEventBoard: false).Level;
        }
    }

    [Fact]
    public void TheMultiplierIsReducedWithTheEnergyAndMoreEnergyIsOfferedOnlyWhenNoneIsLeft()
    {
        Handler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        SetLevelAndEnergy(1, 300);
        Tap("OkButton");
        _game.PutItem(MakeupBag4, 3, 4);
        Tap("3,4");
        _game.User.Energy = 7;
        var afterEachTap = new List<(int Energy, int Multiplier, bool IsMoreOffered)>();
        for (var i = 0; i < 4; i++)
        {
            Tap("3,4");
            afterEachTap.Add((_game.User.Energy, Handler.Entity!.Multiplier, PopupManager.IsPopupActive<OutOfEnergyBannerPopup>()));
        }
        Assert.Equal([(7 - 4, 4, false), (3 - 2, 2, false), (1 - 1, 1, false), (0, 1, true)], afterEachTap);
    }

    private void SetLevelAndEnergy(int level, int energy)
    {
        _game.User.ChangeEnergy(energy - _game.User.Energy);
        _game.User.Level = level;
        EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
        _game.RunFor(0.6f);
    }

    private void Tap(string place)
    {
        _game.Tap(place);
        _game.RunFor(0.6f);
    }
}
