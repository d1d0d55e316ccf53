/*
 * Checks the energy multiplier, with which one tap on a spawner costs more energy and gives an
 * item of a higher level. `Arrive` sets level and energy and raises the event that opens due
 * popups, and `Tap` gives the game time to react. The tests then read the popup's name, the user's
 * energy and the state and sums of `Handler`. The test of the vending machine's lesson plays in a
 * tutorial game instead of `_table`.
 */
using Tests.BoardTests;

namespace Tests.BoostersTests;

public sealed class MultiplierTests : IDisposable
{
    private readonly Table _table = Table.Empty();

    private EnergyMultiplierHandler Handler => _table.Board.EnergyMultiplierHandler;

    /// <summary>
    /// Null if the popup is not open. The name tells both the reason and the factor, so one
    /// comparison checks the two.
    /// </summary>
    private static string? PopupName => PopupManager.FindActivePopup<EnergyMultiplierPopup>()?.GetReportedName();

    public void Dispose() => _table.Dispose();

    [Fact]
    public void ItIsAnnouncedByLevelUnlockedByEnergyAndThenDoublesATap()
    {
        // At level 12 even 500 energy announces nothing. At level 13 the popup comes with only 20
        // energy, but the button stays hidden.
        Arrive(12, 500);
        Assert.Null(PopupName);
        Arrive(13, 20);
        Assert.Equal("energy_multiplier_level_unlock_x2", PopupName);
        Tap("OkButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("MultiplierButton"));

        // Raises the energy from 20 to 100 without an update. The event alone then opens nothing:
        // the popup follows from `ShowEnergyChange` below.
        _table.User.ChangeEnergy(80, sendUpdate: false);
        EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
        Assert.Null(PopupName);
        // What comes while she reads something else is told when she has closed that.
        PopupManager.Open<NoticePopup>(popup => popup.Initialize("key_ok", "key_ok", "notice"));
        CurrentGame.CurrencyCounters?.ShowEnergyChange(80);
        _table.RunFor(1);
        Assert.Null(PopupName);
        _table.PressKey(Key.Escape);
        _table.RunFor(1);
        Assert.Equal("energy_multiplier_energy_unlock_x2", PopupName);
        Tap("OkButton");

        _table.Return();
        Assert.Null(PopupName);
        var spawner = _table.PutItem("10_4", 3, 4);
        var (energy, capacity) = (_table.User.Energy, spawner.Entity.CurrentCapacity);
        Tap("3,4");
        Tap("3,4");
        // The two taps produce a single item. At x2 it costs 2 energy, but only 1.5 of the
        // spawner's capacity.
        Assert.Equal((energy - 2, capacity - 1.5f), (_table.User.Energy, spawner.Entity.CurrentCapacity));
        Assert.True(_table.Board.Items.Single(item => item != spawner && !item.Entity.IsJelly).Entity.Level >= 2);
        Assert.Equal(Sprite.Get("energy-mark-x2"), spawner.Node.GetComponentInChildren<ItemSpawnerEnergyView>()!.Picture.Sprite);
    }

    [Fact]
    public void DeclinedItStaysOffIsSuggestedOnceAndGoesRoundInItsPopup()
    {
        // With all factors unlocked from level 1, only the energy decides which one is offered.
        // 300 is enough for x4.
        Handler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        Arrive(1, 300);
        Assert.Equal("energy_multiplier_energy_unlock_x4", PopupName);
        Tap("Switch");
        Tap("OkButton");
        Assert.Equal((1, null), (Handler.Entity!.Multiplier, PopupName));

        // Hears only what is raised from now on, so it has to exist before the taps.
        var shown = new Heard<ReportEvents.ElementShown>();
        _table.PutItem("10_4", 3, 4);
        for (var i = 0; i < 3; i++)
            Tap("3,4");
        Assert.Single(shown, element => element.ToString().Contains("Higher Boost Available x4"));

        var previews = new Heard<EnergyMultiplierEvents.ShownMultiplierChanged>();
        Tap("MultiplierButton");
        for (var i = 0; i < 4; i++)
            Tap("ChangeButton");
        // Starting from 1, the button goes through 2 and 4, back to 1 and on to 2. Closing the
        // popup keeps the last one shown.
        Assert.Equal([2, 4, 1, 2], previews.Select(preview => preview.Multiplier));
        Tap("EnergyMultiplierPopup/CloseButton");
        Assert.Equal(2, Handler.Entity.Multiplier);

        _table.User.Energy = 200;
        // x4 needs 200 energy and drops out at 199. The unlocked factors don't depend on the
        // energy at hand.
        Assert.Equal([1, 2, 4], Handler.GetAffordableMultipliers());
        _table.User.Energy = 199;
        Assert.Equal([1, 2], Handler.GetAffordableMultipliers());
        Assert.Equal([1, 2, 4], Handler.GetUnlockedMultipliers());
    }

    [Fact]
    public void ItIsNeutralOnEventBoardsStopsAtTheTopOfAChainAndNeedsItsUnlock()
    {
        Handler.Entity!.Multiplier = 4;
        var data = _table.Board.BoardData;
        int Raised(int level, bool isEvent) => Handler.GetMultipliedItem(data.GetExactItemData(11, level)!, 4, data, isEvent).Level;
        // x4 is two doublings, so level 1 becomes 3. Level 8 would become 10, but the chain ends
        // at 9. On an event board the level stays.
        Assert.Equal((3, 9, 1), (Raised(1, isEvent: false), Raised(8, isEvent: false), Raised(1, isEvent: true)));
        Assert.Equal(
            (4, 1, 1),
            (
                Handler.GetEnergyCost(10, isEventBoard: false),
                Handler.GetEnergyCost(10, isEventBoard: true),
                Handler.GetEnergyCost(50, isEventBoard: false)
            )
        );
        Assert.Equal((2.5f, 1f), (Handler.GetCapacityCost(10, isEventBoard: false), Handler.GetCapacityCost(10, isEventBoard: true)));

        _table.Board.Save();
        _table.Return();
        // The player never unlocked x4 here, so the saved factor falls back to 1 on return.
        Assert.Equal(1, Handler.Entity.Multiplier);
    }

    /// <summary>Three at a time, and not for ever: a lesson that never comes must not keep the finer ones back.</summary>
    [Fact]
    public void TheVendingMachinesLessonGetsItsPlainTokens()
    {
        using var game = new TutorialTests.School().Enrol(13, 103);
        var levels = "";
        for (var run = 0; run < 4; run++)
        {
            for (var token = 0; token < 5; token++)
                levels += Next(91);
            game.Revisit();
        }
        // Each visit gives three plain tokens before the raised ones, and the count starts again
        // with the next visit. After three visits, or nine plain tokens, the fourth gives none.
        Assert.Equal("11122" + "11122" + "11122" + "22222", levels);
        // Other items are raised at once, without plain ones first.
        Assert.Equal(2, Next(11));

        // Each call counts as one produced token, so the order and number of calls matter.
        int Next(int setID)
        {
            var data = game.Board.BoardData;
            return game
                .Board.EnergyMultiplierHandler.GetMultipliedItem(data.GetExactItemData(setID, 1)!, 2, data, isEventBoard: false)
                .Level;
        }
    }

    [Fact]
    public void ItStepsDownWithTheEnergyAndOnlyAPlayerWithoutAnyIsOut()
    {
        Handler.Config!.MultiplierOptions.ForEach(option => option.UnlockLevel = 1);
        Arrive(1, 300);
        Tap("OkButton");
        _table.PutItem("10_4", 3, 4);
        Tap("3,4");
        _table.User.Energy = 7;
        var steps = new List<(int, int, bool)>();
        for (var i = 0; i < 4; i++)
        {
            Tap("3,4");
            steps.Add((_table.User.Energy, Handler.Entity!.Multiplier, PopupManager.IsPopupActive<OutOfEnergyBannerPopup>()));
        }
        // 7 energy pays for 4, 2 and 1 in turn. The factor only drops at the tap that can't pay
        // for it, so it is still 4 with 3 energy left. The fourth tap finds no energy and opens
        // the banner.
        Assert.Equal([(3, 4, false), (1, 2, false), (0, 1, false), (0, 1, true)], steps);
    }

    private void Arrive(int level, int energy)
    {
        // `ChangeEnergy` takes a difference: to get from 20 to 300, it is given 280.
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
