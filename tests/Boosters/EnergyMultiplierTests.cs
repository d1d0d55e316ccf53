/*
 * Checks the energy multiplier, which makes a spawner use more energy and give better items. The
 * tests cover its announcement and unlocking, the choice in its popup, its costs and level gains,
 * and its lowering when energy runs short. Tests of the popups set level and energy, raise the
 * event that lets a due popup open, and then tap through it. Tests of the calculations set the
 * multiplier directly and query the handler without any taps. Both act on the handler and config
 * of the current game, so the multiplier must be set or unlocked before costs and levels are read.
 */
using Tests.BoardTests;
using static Tests.ItemCodes;

namespace Tests.BoostersTests;

public sealed class EnergyMultiplierTests : IDisposable
{
    /// <summary>
    /// With double energy, a spawner uses twice the energy and gives items of a higher level. The game announces it at this level, and
    /// unlocks it with this much energy.
    /// </summary>
    private const int PlayerLevelForDoubleEnergy = 13,
        MinEnergyToUnlockDoubleEnergy = 80;

    private readonly BoardTestGame _game = BoardTestGame.StartWithEmptyBoard();

    private EnergyMultiplierHandler MultiplierHandler => CurrentGame.EnergyMultiplier;

    /// <summary>
    /// Null if the popup is closed. Otherwise the name tells both the occasion and the multiplier:
    /// "level_unlock" for the announcement, "energy_unlock" for the unlocking, followed by x2 or
    /// x4.
    /// </summary>
    private static string? ReportedPopupName => PopupManager.FindActivePopup<EnergyMultiplierPopup>()?.GetNameForAnalytics();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void DoubleEnergyIsAnnouncedAtItsPlayerLevelBeforeItIsUnlocked()
    {
        // At level 12 even 500 energy must not open the popup, so the level is checked on its own.
        // At level 13 with 20 energy the popup only announces the multiplier, and its button stays
        // hidden.
        SetPlayerLevelAndEnergy(PlayerLevelForDoubleEnergy - 1, energy: 500);
        AssertNoMultiplierPopupIsOpen();
        SetPlayerLevelAndEnergy(PlayerLevelForDoubleEnergy, TooLittleEnergyToUnlockDoubleEnergy);
        Assert.Equal("energy_multiplier_level_unlock_x2", ReportedPopupName);
        Tap("OkButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("MultiplierButton"));
    }

    [Fact]
    public void DoubleEnergyIsUnlockedOnceWhenThePlayerHasEnoughEnergy()
    {
        ReachPlayerLevelForDoubleEnergy();
        SetPlayerLevelAndEnergy(PlayerLevelForDoubleEnergy, MinEnergyToUnlockDoubleEnergy);
        Assert.Equal("energy_multiplier_energy_unlock_x2", ReportedPopupName);
        Tap("OkButton");
        // The conditions still hold after the restart, so the popup would open again if the game
        // had not remembered that it was shown.
        _game.Restart();
        AssertNoMultiplierPopupIsOpen();
    }

    private const int TooLittleEnergyToUnlockDoubleEnergy = 20,
        MultiplierWhenOff = 1;

    /// <summary>The player has too little energy to unlock double energy.</summary>
    private void ReachPlayerLevelForDoubleEnergy()
    {
        SetPlayerLevelAndEnergy(PlayerLevelForDoubleEnergy, TooLittleEnergyToUnlockDoubleEnergy);
        Tap("OkButton");
    }

    private static void AssertNoMultiplierPopupIsOpen() => Assert.Null(ReportedPopupName);

    [Fact]
    public void EnergyThatArrivesWhileAnotherPopupIsOpenUnlocksTheMultiplierAfterwards()
    {
        ReachPlayerLevelForDoubleEnergy();
        // The energy has not arrived at the counter.
        _game.User.ChangeEnergy(MinEnergyToUnlockDoubleEnergy, updatesCounter: false);
        EventBus<ScreenEvents.NoDuePopupFound>.Raise(new());
        AssertNoMultiplierPopupIsOpen();

        OpenOtherPopup();
        LetEnergyArriveAtCounter();
        AssertNoMultiplierPopupIsOpen();
        // Closing the other popup is enough to bring up the waiting one; the test raises no
        // further event.
        CloseOtherPopup();
        Assert.Equal("energy_multiplier_energy_unlock_x2", ReportedPopupName);

        void OpenOtherPopup() => PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"));

        void LetEnergyArriveAtCounter()
        {
            CurrentGame.CurrencyCounters?.ShowEnergyChange(MinEnergyToUnlockDoubleEnergy);
            _game.RunFor(1);
        }

        void CloseOtherPopup()
        {
            _game.PressKey(Key.Escape);
            _game.RunFor(1);
        }
    }

    [Fact]
    public void WithDoubleEnergyATapCostsMoreEnergyAndCapacityAndGivesAnItemOfAHigherLevel()
    {
        const int EnergyCost = 2,
            DefaultItemLevel = 1;
        // Twice the energy uses one and a half times the capacity, so the spawner yields fewer but
        // better items.
        const float CapacityCostOfConfig = 1.5f;
        UnlockDoubleEnergy();
        var spawner = _game.PutItem(MakeupBagLevel4, 3, 4);
        var (energy, capacity) = (_game.User.Energy, spawner.Entity.CurrentCapacity);
        // The first tap only selects the spawner.
        Tap("3,4");
        Tap("3,4");

        Assert.Equal(energy - EnergyCost, _game.User.Energy);
        Assert.Equal(capacity - CapacityCostOfConfig, spawner.Entity.CurrentCapacity);
        // Leaving out the spawner and the items in jelly leaves just the spawned item. Single
        // fails if the tap gave none or more than one.
        var spawnedItem = _game.Board.Items.Single(item => item != spawner && !item.Entity.IsJelly);
        Assert.True(spawnedItem.Entity.Level > DefaultItemLevel);
    }

    [Fact]
    public void ASpawnerIsMarkedWithDoubleEnergy()
    {
        UnlockDoubleEnergy();
        var spawner = _game.PutItem(MakeupBagLevel4, 3, 4);
        Assert.Equal(Sprite.Get("energy-mark-x2"), spawner.Node.GetComponentInChildren<ItemSpawnerEnergyView>()!.Picture.Sprite);
    }

    /// <summary>
    /// Confirming without touching the switch leaves double energy turned on.
    /// UnlockAllMultipliersAndDeclineThem taps the switch first to turn it off.
    /// </summary>
    private void UnlockDoubleEnergy()
    {
        ReachPlayerLevelForDoubleEnergy();
        SetPlayerLevelAndEnergy(PlayerLevelForDoubleEnergy, MinEnergyToUnlockDoubleEnergy);
        Tap("OkButton");
    }

    [Fact]
    public void DecliningAMultiplierLeavesItOff()
    {
        UnlockAllMultipliersAndDeclineThem();

        Assert.Equal(MultiplierWhenOff, MultiplierHandler.Entity!.Multiplier);
        AssertNoMultiplierPopupIsOpen();
    }

    [Fact]
    public void AMultiplierThatWasDeclinedIsSuggestedOnlyOnceWhenThePlayerTapsASpawner()
    {
        UnlockAllMultipliersAndDeclineThem();
        // The recorder must exist before the taps, because it has to witness the suggestion when
        // it is raised.
        var shownElements = new RecordedBusEvents<AnalyticsEvents.ScreenElementShown>();
        _game.PutItem(MakeupBagLevel4, 3, 4);
        // The first tap only selects the spawner. Only one of the other two may suggest the multiplier.
        for (var tap = 0; tap < 3; tap++)
            Tap("3,4");
        Assert.Single(shownElements, element => element.ToString().Contains("Higher Boost Available x4"));
    }

    [Fact]
    public void TheChangeButtonCyclesThroughAllUnlockedMultipliers()
    {
        UnlockAllMultipliersAndDeclineThem();
        var previews = new RecordedBusEvents<EnergyMultiplierEvents.ShownMultiplierChanged>();
        Tap("MultiplierButton");
        for (var tap = 0; tap < 4; tap++)
            Tap("ChangeMultiplierButton");
        // The multiplier was off, so the four taps show 2, 4, then 1 again after the highest, and
        // 2. Opening the popup raises no event of its own.
        Assert.Equal([2, 4, 1, 2], previews.Select(preview => preview.Multiplier));
        // Closing the popup selects the multiplier that it shows.
        Tap("EnergyMultiplierPopup/CloseButton");
        Assert.Equal(2, MultiplierHandler.Entity!.Multiplier);
    }

    /// <summary>
    /// Unlocking is permanent, but being affordable depends on the current energy. With 200 the
    /// fourfold multiplier is on offer, with 199 it is not, although it stays unlocked.
    /// </summary>
    [Fact]
    public void AMultiplierIsAffordableOnlyIfThePlayerHasTheEnergyThatUnlocksIt()
    {
        const int UnlockEnergyOfFourfold = 200;
        UnlockAllMultipliersAndDeclineThem();
        _game.User.Energy = UnlockEnergyOfFourfold;
        Assert.Equal([1, 2, 4], MultiplierHandler.GetAffordableMultipliers());
        _game.User.Energy = UnlockEnergyOfFourfold - 1;
        Assert.Equal([1, 2], MultiplierHandler.GetAffordableMultipliers());
        Assert.Equal([1, 2, 4], MultiplierHandler.GetUnlockedMultipliers());
    }

    private void UnlockAllMultipliersAndDeclineThem()
    {
        // With all unlock levels at 1, the energy alone decides. 300 is enough for each
        // multiplier, and the popup presents the highest one, x4.
        MultiplierHandler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        SetPlayerLevelAndEnergy(level: 1, energy: 300);
        Assert.Equal("energy_multiplier_energy_unlock_x4", ReportedPopupName);
        Tap("Switch");
        Tap("OkButton");
    }

    [Fact]
    public void FourfoldEnergyRaisesASpawnedItemByTwoLevelsUpToItsHighestLevel()
    {
        MultiplierHandler.Entity!.Multiplier = 4;
        Assert.Equal(1 + 2, GetMakeupItemLevelRaisedByMultiplier(itemLevel: 1, isEventBoard: false));
        const int HighestMakeupLevel = 9;
        // Two levels above 8 would be 10, but makeup ends at level 9, so the gain is cut to one
        // level.
        Assert.Equal(HighestMakeupLevel, GetMakeupItemLevelRaisedByMultiplier(HighestMakeupLevel - 1, isEventBoard: false));
    }

    [Fact]
    public void TheMultiplierRaisesTheCostsOnlyOfSpawnersInItsConfig()
    {
        const float CapacityCostOfConfig = 2.5f;
        const int SetOutsideOfConfig = ItemSetIDs.CoffeeMachine;
        MultiplierHandler.Entity!.Multiplier = 4;
        Assert.Equal(4, MultiplierHandler.GetEnergyCostOfSpawn(MakeupBagSetId, isEventBoard: false));
        Assert.Equal(CapacityCostOfConfig, MultiplierHandler.GetSpawnerCapacityUsedPerSpawn(MakeupBagSetId, isEventBoard: false));
        // The coffee machine is not in the config, so it keeps the normal cost of 1 although the
        // multiplier is 4.
        Assert.Equal(1, MultiplierHandler.GetEnergyCostOfSpawn(SetOutsideOfConfig, isEventBoard: false));
    }

    /// <summary>
    /// The same calls with isEventBoard set to false give 3, 4 and 2.5 in the two tests above.
    /// </summary>
    [Fact]
    public void TheMultiplierHasNoEffectOnEventBoards()
    {
        MultiplierHandler.Entity!.Multiplier = 4;
        Assert.Equal(1, GetMakeupItemLevelRaisedByMultiplier(itemLevel: 1, isEventBoard: true));
        Assert.Equal(1, MultiplierHandler.GetEnergyCostOfSpawn(MakeupBagSetId, isEventBoard: true));
        Assert.Equal(1, MultiplierHandler.GetSpawnerCapacityUsedPerSpawn(MakeupBagSetId, isEventBoard: true));
    }

    [Fact]
    public void AMultiplierThatIsNotUnlockedIsResetAtTheNextStart()
    {
        // Set without unlocking and then saved, so that the restart loads a multiplier the player
        // may not use.
        MultiplierHandler.Entity!.Multiplier = 4;
        _game.Board.SavePlayerData();
        _game.Restart();
        Assert.Equal(MultiplierWhenOff, MultiplierHandler.Entity.Multiplier);
    }

    private int GetMakeupItemLevelRaisedByMultiplier(int itemLevel, bool isEventBoard)
    {
        var board = _game.Board.BoardData;
        return MultiplierHandler
            .GetItemUpgradedByMultiplier(board.GetItemData(MakeupSetId, itemLevel)!, spentEnergy: 4, board, isEventBoard)
            .Level;
    }

    /// <summary>
    /// The vending machine's tutorial merges tokens of level 1, so the first three tokens in each of the first three runs of the game keep
    /// that level.
    /// </summary>
    [Fact]
    public void DoubleEnergyDoesNotRaiseTheLevelOfTheFirstTokensInTheTutorial()
    {
        // A game of its own with the tutorial running, separate from the `_game` of the other
        // tests.
        using var game = new TutorialTests.TutorialTestGame().StartWithTutorials(13, (int)TutorialStepId.MergeTokens);
        // Other items rise from level 1 to 2 at once, so the exception concerns the tokens alone.
        Assert.Equal(2, GetSpawnedLevel(MakeupSetId));
        for (var run = 1; run <= 3; run++)
        {
            Assert.Equal([1, 1, 1, 2, 2], SpawnFiveTokens());
            game.RestartOnBoard();
        }
        // The loop restarts after each of its three runs, so this is the fourth run, in which no
        // token is held back.
        Assert.Equal([2, 2, 2, 2, 2], SpawnFiveTokens());

        // Each call counts as a spawned token, so the order and number of calls matter. The list
        // is built at once, before the game restarts.
        List<int> SpawnFiveTokens() => [.. Enumerable.Range(0, 5).Select(_ => GetSpawnedLevel(ItemSetIDs.Tokens))];

        int GetSpawnedLevel(int setId)
        {
            const int EnergyCostWithDoubleEnergy = 2;
            var board = game.Board.BoardData;
            var item = board.GetItemData(setId, 1)!;
            return CurrentGame
                .EnergyMultiplier.GetItemUpgradedByMultiplier(item, EnergyCostWithDoubleEnergy, board, isEventBoard: false)
                .Level;
        }
    }

    [Fact]
    public void AMultiplierThatIsTooExpensiveIsLoweredBeforeMoreEnergyIsOffered()
    {
        MultiplierHandler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        SetPlayerLevelAndEnergy(level: 1, energy: 300);
        // The switch is left alone, so the fourfold multiplier is on when the taps begin.
        Tap("OkButton");
        _game.PutItem(MakeupBagLevel4, 3, 4);
        // This tap only selects the spawner.
        Tap("3,4");
        // With 7 energy the first tap costs 4 and leaves 3. That is too little for x4, so the next
        // tap uses x2 and leaves 1, and the one after uses x1 and leaves 0. Only then is more
        // energy offered. Each step starts from the energy the previous one left, so their order
        // is fixed.
        _game.User.Energy = 7;
        TapSpawnerAndAssert(remainingEnergy: 7 - 4, usedMultiplier: 4, isMoreEnergyOffered: false);
        TapSpawnerAndAssert(remainingEnergy: 3 - 2, usedMultiplier: 2, isMoreEnergyOffered: false);
        TapSpawnerAndAssert(remainingEnergy: 1 - 1, usedMultiplier: 1, isMoreEnergyOffered: false);
        TapSpawnerAndAssert(remainingEnergy: 0, usedMultiplier: 1, isMoreEnergyOffered: true);

        void TapSpawnerAndAssert(int remainingEnergy, int usedMultiplier, bool isMoreEnergyOffered)
        {
            Tap("3,4");
            Assert.Equal(remainingEnergy, _game.User.Energy);
            Assert.Equal(usedMultiplier, MultiplierHandler.Entity!.Multiplier);
            Assert.Equal(isMoreEnergyOffered, PopupManager.IsPopupActive<OutOfEnergyBannerPopup>());
        }
    }

    private void SetPlayerLevelAndEnergy(int level, int energy)
    {
        // ChangeEnergy takes a difference: going from 20 to 80 adds 60. Level and energy must both
        // be set before the event is raised, because the game then looks for a popup that is due.
        // The wait gives the popup time to open.
        _game.User.ChangeEnergy(energy - _game.User.Energy);
        _game.User.Level = level;
        EventBus<ScreenEvents.NoDuePopupFound>.Raise(new());
        _game.RunFor(0.6f);
    }

    /// <summary>
    /// The wait after the tap lets popups open or close and spawned items appear, so callers can
    /// tap again or assert at once.
    /// </summary>
    private void Tap(string target)
    {
        _game.Tap(target);
        _game.RunFor(0.6f);
    }
}
