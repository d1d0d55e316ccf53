/*
 * Runs tables of player actions and compares the feedback of each with an expected line. A row
 * holds the items to place, the steps to perform and the echo as one string, so the order of the
 * echoes counts too. Compare places the items, lets Do perform the steps while Echo.Of listens,
 * and gathers the differences. The rows of a test share one running game and start from what
 * earlier rows left behind: the undo row, for example, needs the sale just before it. Moving or
 * inserting a row can therefore change the echo of others.
 */
namespace Tests.ScreensTests;

/// <summary>Whatever a player does has its echo: a sound, a burst, a word or a popup.</summary>
public sealed class EchoTests : ScreenTest
{
    [Fact]
    public void OnTheBoard()
    {
        // The first item lies on 3,4 and the second one on 3,5.
        (string Items, string Doing, string Echo)[] rows =
        [
            (
                "",
                "stock; DoneButton",
                "BoardTaskDone TaskItemArrival *ThanksParticles *TaskBurst *HitBurst CollectCoin *CounterStars CollectGem"
            ),
            ("", "ShopButton", "ShopOpen ShopPopup"),
            ("11_3 & 11_3", "3,4 > 3,5", "BoardItemMerge_3 *MergeBurstBright"),
            ("11_3 & 11_3 jelly", "3,4 > 3,5", "BoardItemRemoveJelly *JellyBurst"),
            ("11_7 & 11_7", "3,4 > 3,5", "BoardItemMerge_7 *MergeBurstGrand"),
            ("11_3 & 12_3", "3,4 > 3,5", ""),
            ("95_1 & 11_3", "3,5 > 3,4", ""),
            ("10_4", "3,4; 3,4", "BoardItemSpawn"),
            ("10_4 empty", "3,4; 3,4", "“Taking a little break!”"),
            ("111_1", "3,4; StartUnlockingButton", "ButtonPress"),
            ("111_1 charged", "3,4; 3,4", "BoardItemSpawn"),
            ("11_3 bubbled", "3,4; 3,4", "“It’s in a bubble!”"),
            ("11_3 bubbled", "3,4; PopBubbleButton", "ButtonPress BubblePopPopup"),
            ("11_3 jelly", "3,4; FreeItemWithGemsButton", "BoardItemRemoveJelly *JellyBurst"),
            ("510_1", "3,4; 3,4", "ButtonPress PickBoxSelectionPopup"),
            ("11_3", "3,4 > InventoryButton", "ItemInInventory"),
            ("111_1 charging", "3,4 > InventoryButton", "“That won’t go in the handbag”"),
            ("61_2", "3,4; 3,4", "*CollectSparks CollectEnergy *CounterStars"),
            ("62_2", "3,4; 3,4", "*CollectSparks CollectGem *CounterStars"),
            ("63_2", "3,4; 3,4", "*CollectSparks CollectCoin *CounterStars"),
            ("11_4", "3,4; SellButtonController", "ItemSell"),
            ("", "UndoButton", "ButtonPress"),
            ("11_4", "Scissors/Button; 3,4", "ButtonPress BoosterTargetPopup SplitBooster *ScissorsHit"),
            ("11_4", "Wand/Button; 3,4", "ButtonPress BoosterTargetPopup UpgradeBooster *WandHit *MergeBurstBright"),
            ("10_4 empty", "Charger/Button; 3,4", "ButtonPress BoosterTargetPopup ChargerBooster *HitBurst"),
            ("111_1 charging", "Dart/Button; 3,4", "ButtonPress BoosterNotUsablePopup"),
            ("11_3 boxed", "3,4", "GrassOpen"),
            ("", "EnergyPanel; GemRefillButton", "ButtonPress EnergyPopup CollectEnergy *CounterStars"),
            ("", "InventoryButton", "ButtonPress InventoryPopup"),
            ("11_3", "3,4; InfoButton", "ButtonPress ItemTreePopup"),
        ];
        // The gems pay for the rows that free an item or refill energy.
        Arrange(user => (user.Level, user.Gem) = (9, 500));
        PlayerCheats.Equip(9, 3);
        Game.Restart(60);
        Settle();
        ItemCollectionCheats.SetAllDiscovered();
        Compare(rows);

        // The level drops without a restart. Selling and the handbag, which worked in the table
        // above, must now answer with a hint.
        User.Level = 1;
        Compare([
            ("11_4", "3,4; SellButtonController", "ButtonPress “Keep playing to unlock!”"),
            ("", "InventoryButton", "ButtonPress “Keep playing to unlock!”"),
            ("10_4", "Wand/Button; 3,4", "ButtonPress BoosterTargetPopup “That won’t work on this one”"),
        ]);
    }

    [Fact]
    public void AtHome()
    {
        (string Items, string Doing, string Echo)[] rows =
        [
            (
                "",
                "HomeButton",
                "ButtonPress LoadingScreen RewardArrival *CollectSparks MetaPurchaseArrival *HitBurst MetaCrown DiscoveryBoxPopup"
            ),
            ("", "SettingsButtonController; CopyButton", "ButtonPress SettingsPopup “Copied!”"),
            ("", "AvatarButton; TextField; !; SaveButton", "ButtonPress AvatarPopup"),
            ("", "AvatarButton; SaveButton", "ButtonPress AvatarPopup"),
            ("", "CharacterCollectionButton", "ButtonPress CharacterCollectionPopup"),
            ("", "AlbumButton", "ButtonPress ItemCollectionPopup"),
            ("", "TaskButton; PayButton", "ButtonPress MetaTasksPopup EarnCoinsPopup"),
            ("", "ShopButton", "ShopOpen ShopPopup"),
            ("", "PlayButton", "ButtonPress LoadingScreen"),
        ];
        Arrange(user => (user.Level, user.Gem) = (5, 500));
        Compare(rows);
        // With these coins, the steps "TaskButton; PayButton" pay for the task, where in the table
        // above they led to EarnCoinsPopup.
        User.ChangeCoin(Purse);
        Game.SkipMakeoverTo(1, 9);
        Settle();
        // These rows are one continuous scene: each taps a button that the row before has brought
        // up. Escape between them would break it off, hence closes is false.
        Compare(
            [
                (
                    "",
                    "TaskButton; PayButton",
                    "ButtonPress MetaTasksPopup CollectCoin *HitBurst MetaTaskTick PrizeScreen *Firework *ConfettiRain"
                ),
                ("", "ContinueButton", "ButtonPress *Firework RevealLikes"),
                ("", "ContinueButton", "MetaTaskTick ButtonPress MetaTasksPopup ChestAppearance *ConfettiRain ChestPlace"),
                (
                    "",
                    "px:560,1500; px:560,1500",
                    "ChestJump ChestOpen RewardArrival *ChestLight CollectEnergy *CounterStars CollectGem ButtonPress NewCharacterPopup"
                ),
                ("", "UnlockButton", "ButtonPress CardSuccess *Confetti"),
            ],
            closes: false
        );
    }

    private const int Purse = 1000;

    /// <summary>
    /// Gathers the faults of all rows before it fails, so one run shows each row that differs. A
    /// row that went wrong can upset those after it, so start with the first fault.
    /// </summary>
    private void Compare((string Items, string Doing, string Echo)[] rows, bool closes = true)
    {
        List<string> faults = [];
        foreach (var (items, doing, expected) in rows)
        {
            // "11_3 & 12_3" puts the first item on 3,4 and the second on 3,5. An empty text places
            // nothing, because RemoveEmptyEntries drops the empty piece that Split would return.
            foreach (var (row, item) in items.Split(" & ", StringSplitOptions.RemoveEmptyEntries).Index())
                Game.PutItem(item, 3, 4 + row);
            // Effects of placing the items must be over before the listening starts, or they would
            // count as echo.
            Settle();
            var echo = Echo.Of(Game, () => Do(doing));
            if (echo != expected)
                faults.Add($"{items} {doing}\n  had the echo {echo}\n  in place of  {expected}");
            // Closes what the row has opened, so that the next one starts without a popup. Settle
            // runs after each Escape and before the name is read again; five tries keep a popup
            // that stays open from hanging the test.
            for (var tries = 0; closes && tries < 5 && Game.PopupName != "none"; tries++, Settle())
                Game.PressKey(Key.Escape);
        }
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// Turns a row's text into input: "3,4; 3,4" is two taps, "3,4 &gt; 3,5" a drag, "stock" puts
    /// the task items on the board and "!" is typed. Anything else is taken as a place to tap, so a
    /// misspelt keyword ends up there.
    /// </summary>
    private void Do(string doing)
    {
        foreach (var step in doing.Split("; "))
        {
            if (step == "!")
                Keyboard.QueueInput(step);
            else if (step == "stock")
                Game.PutTaskItems();
            else if (step.Split(" > ") is [var from, var to])
                Game.Drag(from, to);
            else
                Game.Tap(step);
            // This second is still within the listening, so echoes that come late are heard as
            // well.
            Game.RunFor(1);
        }
    }
}
