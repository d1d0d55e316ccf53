/*
 * Checks what the player hears and sees after each action, as tables of items, actions and
 * expected feedback. AssertFeedback puts a row's items on the board, lets PerformActions carry out
 * its steps while GameReactionRecorder listens, and compares the recorded text with the expected
 * one. The rows of a table share one running game, so their order matters where a row leaves the
 * screen or a popup changed.
 */
using Tests.StartupTests;
using static Tests.ItemCodes;

namespace Tests.ScreensTests;

/// <summary>The tables list the sounds, effects (*), messages (“”) and popups that follow taps and drags.</summary>
public sealed class ActionFeedbackTests : ScreenTestBase
{
    [Fact]
    public void EachActionOnTheBoardHasTheExpectedFeedback()
    {
        // The first item lies in cell 3,4 and the second one in cell 3,5.
        (string Items, string Actions, string Feedback)[] rows =
        [
            (
                "",
                "stock; DoneButton",
                "BoardTaskDone TaskItemArrival *ThanksParticles *TaskBurst *HitBurst CollectCoin *CounterStars CollectGem"
            ),
            ("", "ShopButton", "ShopOpen ShopPopup"),
            ($"{MakeupLevel3} & {MakeupLevel3}", "3,4 > 3,5", "BoardItemMerge_3 *MergeBurstBright"),
            ($"{MakeupLevel3} & {MakeupLevel3} jelly", "3,4 > 3,5", "BoardItemRemoveJelly *JellyBurst"),
            ($"{MakeupLevel7} & {MakeupLevel7}", "3,4 > 3,5", "BoardItemMerge_7 *MergeBurstGrand"),
            ($"{MakeupLevel3} & {HairLevel3}", "3,4 > 3,5", ""),
            ($"{VendingMachineLevel1} & {MakeupLevel3}", "3,5 > 3,4", ""),
            (MakeupBagLevel4, "3,4; 3,4", "BoardItemSpawn"),
            ($"{MakeupBagLevel4} empty", "3,4; 3,4", "“Still refilling!”"),
            (WoodenChest, "3,4; StartUnlockingButton", "ButtonPress"),
            ($"{WoodenChest} charged", "3,4; 3,4", "BoardItemSpawn"),
            ($"{MakeupLevel3} bubbled", "3,4; 3,4", "“It’s in a bubble!”"),
            ($"{MakeupLevel3} bubbled", "3,4; OpenBubblePopupButton", "ButtonPress BubblePopPopup"),
            ($"{MakeupLevel3} jelly", "3,4; RemoveJellyWithGemsButton", "BoardItemRemoveJelly *JellyBurst"),
            (WishBox, "3,4; 3,4", "ButtonPress PickBoxSelectionPopup"),
            (MakeupLevel3, "3,4 > InventoryButton", "ItemInInventory"),
            ($"{WoodenChest} charging", "3,4 > InventoryButton", "“That won’t go in the handbag”"),
            (EnergyLevel2, "3,4; 3,4", "*CollectSparks CollectEnergy *CounterStars"),
            (GemLevel2, "3,4; 3,4", "*CollectSparks CollectGem *CounterStars"),
            (CoinLevel2, "3,4; 3,4", "*CollectSparks CollectCoin *CounterStars"),
            (MakeupLevel4, "3,4; SellButtonController", "ItemSell"),
            ("", "UndoButton", "ButtonPress"),
            (MakeupLevel4, "Scissors/Button; 3,4", "ButtonPress BoosterTargetPopup SplitBooster *ScissorsHit"),
            (MakeupLevel4, "Wand/Button; 3,4", "ButtonPress BoosterTargetPopup UpgradeBooster *WandHit *MergeBurstBright"),
            ($"{MakeupBagLevel4} empty", "Charger/Button; 3,4", "ButtonPress BoosterTargetPopup ChargerBooster *HitBurst"),
            ($"{WoodenChest} charging", "Dart/Button; 3,4", "ButtonPress BoosterNotUsablePopup"),
            ($"{MakeupLevel3} boxed", "3,4", "GrassOpen"),
            ("", "EnergyPanel; GemRefillButton", "ButtonPress EnergyPopup CollectEnergy *CounterStars"),
            ("", "InventoryButton", "ButtonPress InventoryPopup"),
            (MakeupLevel3, "3,4; InfoButton", "ButtonPress ItemTreePopup"),
        ];
        // Some rows pay with gems, such as those that remove jelly or refill energy, so the player
        // gets 500.
        RestartWithChangedSave(user => (user.Level, user.Gem) = (9, 500));
        PlayerCheats.Equip(9, 3);
        Game.Restart(60);
        WaitUntilIdle();
        // Everything counts as discovered, so that a merge does not add the feedback of a first
        // discovery to its row.
        ItemCollectionCheats.SetAllDiscovered();
        AssertFeedback(rows);

        // Set in the running game, without a restart. At level 1 selling and the inventory are
        // still locked, so taps that worked above now bring a message.
        User.Level = 1;
        AssertFeedback([
            (MakeupLevel4, "3,4; SellButtonController", "ButtonPress “Keep playing to unlock!”"),
            ("", "InventoryButton", "ButtonPress “Keep playing to unlock!”"),
            (MakeupBagLevel4, "Wand/Button; 3,4", "ButtonPress BoosterTargetPopup “That won’t work on this one”"),
        ]);
    }

    [Fact]
    public void EachActionOnTheHomeScreenHasTheExpectedFeedback()
    {
        RestartWithChangedSave(user => (user.Level, user.Gem) = (5, 500));
        // The first row has to go home, for the buttons of the rows after it are there, and
        // PlayButton comes last because it leaves the home screen.
        AssertFeedbackOfTaps([
            // The rewards of skipped levels arrive now.
            (
                "HomeButton",
                "ButtonPress LoadingScreen RewardArrival *CollectSparks MetaPurchaseArrival *HitBurst MetaCrown DiscoveryBoxPopup"
            ),
            ("SettingsButtonController; CopyButton", "ButtonPress SettingsPopup “Copied!”"),
            ("AvatarButton; TextField; type !; SaveButton", "ButtonPress PlayerProfilePopup"),
            ("AvatarButton; SaveButton", "ButtonPress PlayerProfilePopup"),
            ("CharacterCollectionButton", "ButtonPress CharacterCollectionPopup"),
            ("AlbumButton", "ButtonPress ItemCollectionPopup"),
            ("TaskButton; PayButton", "ButtonPress MakeoverTaskPopup EarnCoinsPopup"),
            ("ShopButton", "ShopOpen ShopPopup"),
            ("PlayButton", "ButtonPress LoadingScreen"),
        ]);
    }

    [Fact]
    public void EachTapFromTheLastMakeoverTaskToTheNextCharacterHasTheExpectedFeedback()
    {
        const string Chest = "px:560,1500";
        // With nine tasks done, the one payment in the first row completes the makeover and leads
        // to the prize screen.
        const int TasksBeforeLastTask = 9;
        RestartWithChangedSave(user => (user.Level, user.Gem) = (5, 500));
        User.ChangeCoins(CoinsForMakeover);
        Game.SetMakeoverProgress(character: 1, completedTaskCount: TasksBeforeLastTask);
        Game.GoHomeAndCloseAllPopups();
        // Each row starts from what the one before it left open: the first ends on the prize
        // screen, whose ContinueButton the second taps. Closing popups between the rows would
        // break this chain.
        AssertFeedbackOfTaps(
            [
                (
                    "TaskButton; PayButton",
                    "ButtonPress MakeoverTaskPopup CollectCoin *HitBurst MetaTaskTick PrizeScreen *Firework *ConfettiRain"
                ),
                ("ContinueButton", "ButtonPress *Firework RevealLikes"),
                ("ContinueButton", "MetaTaskTick ButtonPress MakeoverTaskPopup ChestAppearance *ConfettiRain ChestPlace"),
                (
                    $"{Chest}; {Chest}",
                    "ChestJump ChestOpen RewardArrival *ChestLight CollectEnergy *CounterStars CollectGem ButtonPress NewCharacterPopup"
                ),
                ("UnlockButton", "ButtonPress CardSuccess *Confetti"),
            ],
            closesPopups: false
        );
    }

    /// <param name="rows">The sounds, effects (*), messages (“”) and popups that follow one tap or several.</param>
    private void AssertFeedbackOfTaps((string Taps, string Feedback)[] rows, bool closesPopups = true) =>
        AssertFeedback([.. rows.Select(row => (Items: "", row.Taps, row.Feedback))], closesPopups);

    /// <summary>
    /// Lets PayButton pay. In the home screen test, where no coins are added, the same two taps end
    /// in EarnCoinsPopup.
    /// </summary>
    private const int CoinsForMakeover = 1000;

    /// <summary>
    /// With closesPopups, every row starts without the popups of the row before it; pass false when
    /// the rows form one sequence.
    /// </summary>
    private void AssertFeedback((string Items, string Actions, string Feedback)[] rows, bool closesPopups = true)
    {
        // Collected and not asserted row by row, so that one run lists all rows that differ.
        List<string> errors = [];
        foreach (var (items, actions, expected) in rows)
        {
            // "A & B" puts A in cell 3,4 and B in cell 3,5, as the index is added to the second
            // number. Empty entries are removed, so a row with "" puts nothing on the board.
            foreach (var (row, item) in items.Split(" & ", StringSplitOptions.RemoveEmptyEntries).Index())
                Game.PutItem(item, 3, 4 + row);
            // Waits before the recording starts, so that the feedback of placing the items or of
            // the last row does not count for this one.
            WaitUntilIdle();
            // All steps of a row are recorded together and compared as one string, so the order of
            // the feedback counts as well as its content.
            var echo = GameReactionRecorder.PerformActionAndGetReactions(Game, () => PerformActions(actions));
            if (echo != expected)
                errors.Add($"{items} {actions}\n  had the feedback {echo}\n  in place of      {expected}");
            // Several popups may lie on top of each other, so Escape is pressed until none is
            // left, with a wait each time for the closing to finish. Five tries keep a popup that
            // will not close from hanging the test.
            for (var tries = 0; closesPopups && tries < 5 && Game.PopupName != "none"; tries++, WaitUntilIdle())
                Game.PressKey(Key.Escape);
        }
        Assert.True(errors.Count == 0, string.Join('\n', errors));
    }

    private void PerformActions(string actions)
    {
        // "3,4; InfoButton" is two taps, first on a cell and then on a button, while "3,4 > 3,5"
        // is one drag. The list pattern matches exactly two parts, so any other step is taken as
        // the target of a tap.
        foreach (var step in actions.Split("; "))
        {
            // "stock" puts the items for the first customer on the board.
            if (step == "type !")
                Keyboard.QueueInput("!");
            else if (step == "stock")
                Game.PutItemsForNextTaskOnBoard();
            else if (step.Split(" > ") is [var from, var to])
                Game.Drag(from, to);
            else
                Game.Tap(step);
            // Gives each step a second to take effect, as the next one often needs the popup or
            // button that it brought.
            Game.RunFor(1);
        }
    }
}
