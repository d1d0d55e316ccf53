using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class EnergyMultiplierTests : IDisposable
{
    private readonly BoardTestGame _table = BoardTestGame.StartWithEmptyBoard();

    private EnergyMultiplierHandler Handler => _table.Board.EnergyMultiplierHandler;

    private static string? ReportedPopupName => PopupManager.FindActivePopup<EnergyMultiplierPopup>()?.GetReportedName();

    public void Dispose() => _table.Dispose();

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
        _table.Restart();
        Assert.Null(ReportedPopupName);
    }

    [Fact]
    public void EnergyThatArrivesWhileAnotherPopupIsOpenUnlocksTheMultiplierAfterwards()
    {
        SetLevelAndEnergy(13, 20);
        Tap("OkButton");
        // The energy is in the save, but has not reached its counter yet.
        _table.User.ChangeEnergy(80, sendUpdate: false);
        EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
        Assert.Null(ReportedPopupName);

        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"));
        CurrentGame.CurrencyCounters?.ShowEnergyChange(80);
        _table.RunFor(1);
        Assert.Null(ReportedPopupName);
        _table.PressKey(Key.Escape);
        _table.RunFor(1);
        Assert.Equal("energy_multiplier_energy_unlock_x2", ReportedPopupName);
    }

    [Fact]
    public void WithDoubleEnergyATapCostsTwoAndGivesAnItemOfAHigherLevel()
    {
        SetLevelAndEnergy(13, 20);
        Tap("OkButton");
        SetLevelAndEnergy(13, 100);
        Tap("OkButton");
        var spawner = _table.PutItem(MakeupBag4, 3, 4);
        var (energy, capacity) = (_table.User.Energy, spawner.Entity.CurrentCapacity);
        Tap("3,4");
        Tap("3,4");

        const float CapacityCostOfConfig = 1.5f;
        Assert.Equal((energy - 2, capacity - CapacityCostOfConfig), (_table.User.Energy, spawner.Entity.CurrentCapacity));
        var spawnedItem = _table.Board.Items.Single(item => item != spawner && !item.Entity.IsJelly);
        Assert.True(spawnedItem.Entity.Level >= 2);
        Assert.Equal(Sprite.Get("energy-mark-x2"), spawner.Node.GetComponentInChildren<ItemSpawnerEnergyView>()!.Picture.Sprite);
    }

    [Fact]
    public void AMultiplierThatWasDeclinedStaysOffAndIsSuggestedOnlyOnce()
    {
        UnlockAllMultipliersButDecline();
        Assert.Equal((1, null), (Handler.Entity!.Multiplier, ReportedPopupName));

        var shownElements = new RecordedEvents<ReportEvents.ElementShown>();
        _table.PutItem(MakeupBag4, 3, 4);
        for (var i = 0; i < 3; i++)
            Tap("3,4");
        Assert.Single(shownElements, element => element.ToString().Contains("Higher Boost Available x4"));
    }

    [Fact]
    public void ThePopupOfTheMultiplierGoesThroughAllThatAreUnlocked()
    {
        UnlockAllMultipliersButDecline();
        var previews = new RecordedEvents<EnergyMultiplierEvents.ShownMultiplierChanged>();
        Tap("MultiplierButton");
        for (var i = 0; i < 4; i++)
            Tap("ChangeButton");
        Assert.Equal([2, 4, 1, 2], previews.Select(preview => preview.Multiplier));
        Tap("EnergyMultiplierPopup/CloseButton");
        Assert.Equal(2, Handler.Entity!.Multiplier);
    }

    [Fact]
    public void AnUnlockedMultiplierCanBeAffordedOnlyWithItsUnlockEnergy()
    {
        const int UnlockEnergyOfFourfold = 200;
        UnlockAllMultipliersButDecline();
        _table.User.Energy = UnlockEnergyOfFourfold;
        Assert.Equal([1, 2, 4], Handler.GetAffordableMultipliers());
        _table.User.Energy = UnlockEnergyOfFourfold - 1;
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
        Assert.Equal(4, Handler.GetEnergyCost(MakeupBagSet, isEventBoard: false));
        Assert.Equal(2.5f, Handler.GetCapacityCost(MakeupBagSet, isEventBoard: false));
        Assert.Equal(1, Handler.GetEnergyCost(OtherSpawnerSet, isEventBoard: false));
    }

    [Fact]
    public void TheMultiplierHasNoEffectOnEventBoards()
    {
        Handler.Entity!.Multiplier = 4;
        Assert.Equal(1, GetRaisedMakeupLevel(1, isEventBoard: true));
        Assert.Equal(1, Handler.GetEnergyCost(MakeupBagSet, isEventBoard: true));
        Assert.Equal(1, Handler.GetCapacityCost(MakeupBagSet, isEventBoard: true));
    }

    [Fact]
    public void AMultiplierThatIsNotUnlockedIsResetAtTheNextStart()
    {
        Handler.Entity!.Multiplier = 4;
        _table.Board.Save();
        _table.Restart();
        Assert.Equal(1, Handler.Entity.Multiplier);
    }

    private int GetRaisedMakeupLevel(int level, bool isEventBoard)
    {
        var board = _table.Board.BoardData;
        return Handler.GetMultipliedItem(board.GetExactItemData(MakeupSet, level)!, spentEnergy: 4, board, isEventBoard).Level;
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
            return game.Board.EnergyMultiplierHandler.GetMultipliedItem(item, spentEnergy: 2, board, isEventBoard: false).Level;
        }
    }

    [Fact]
    public void TheMultiplierFallsWithTheEnergyAndOnlyAPlayerWithoutEnergyIsOfferedMore()
    {
        Handler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        SetLevelAndEnergy(1, 300);
        Tap("OkButton");
        _table.PutItem(MakeupBag4, 3, 4);
        Tap("3,4");
        _table.User.Energy = 7;
        var afterEachTap = new List<(int Energy, int Multiplier, bool IsMoreOffered)>();
        for (var i = 0; i < 4; i++)
        {
            Tap("3,4");
            afterEachTap.Add((_table.User.Energy, Handler.Entity!.Multiplier, PopupManager.IsPopupActive<OutOfEnergyBannerPopup>()));
        }
        Assert.Equal([(7 - 4, 4, false), (3 - 2, 2, false), (1 - 1, 1, false), (0, 1, true)], afterEachTap);
    }

    private void SetLevelAndEnergy(int level, int energy)
    {
        _table.User.ChangeEnergy(energy - _table.User.Energy);
        _table.User.Level = level;
        EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
        _table.RunFor(0.6f);
    }

    private void Tap(string place)
    {
        _table.Tap(place);
        _table.RunFor(0.6f);
    }
}
