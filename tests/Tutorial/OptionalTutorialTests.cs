/*
 * Checks the tutorials that open on occasion: when a topic may start, what happens when the player
 * closes it, and which first uses stay free without it. A test starts a TutorialTestGame with the
 * named steps open, acts through taps and drags, lets game time pass and then reads ActiveStepId.
 * Whether a topic may open depends on saved state, namely completed steps, how often a topic was
 * closed, and the last lesson with its time and customer count. Helpers write that state directly
 * to reach a case without playing up to it.
 */
using Tests.TasksTests;
using static Tests.ItemCodes;
using Step = RibbonRoom.TutorialStepId;

namespace Tests.TutorialTests;

public sealed class OptionalTutorialTests
{
    /// <summary>
    /// DescribeEnergyOffer returns one of these two texts, and the tests compare against them.
    /// </summary>
    private const string PaidRefillDescription = "a price and an ad",
        FreeRefillDescription = "a free refill";

    /// <summary>
    /// The free refill is still open, but with 40 energy left the popup has to show the normal
    /// offer and start no step.
    /// </summary>
    [Fact]
    public void EnergyPopupOffersNoFreeRefillWhileThereIsEnergy()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.FreeRefill);
        game.User.Energy = 40;

        EnergyPopup.Open(isAutomatic: true);
        game.RunFor(1.5f);

        Assert.Equal(nameof(EnergyPopup), game.PopupName);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.Equal(PaidRefillDescription, DescribeEnergyOffer());
    }

    /// <summary>
    /// Runs once with the close button and once with Escape, since both ways of closing must have
    /// the same effect on the saved state.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void FreeRefillIsOfferedAgainAfterThePlayerClosedItsPopup(bool pressesEscape)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.FreeRefill);
        game.User.Energy = 0;
        OpenFreeEnergyRefill(game);
        Assert.Equal(FreeRefillDescription, DescribeEnergyOffer());

        ClosePopup();
        Assert.Equal("none", game.PopupName);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.False(game.Player.IsTutorialStepCompleted(Step.FreeRefill));
        OpenFreeEnergyRefill(game);
        Assert.Equal(FreeRefillDescription, DescribeEnergyOffer());

        // After the second closing, the tutorial does not open again, but the refill is still free.
        ClosePopup();
        EnergyPopup.Open(isAutomatic: true);
        game.RunFor(1.5f);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.Equal(FreeRefillDescription, DescribeEnergyOffer());

        // The second after closing lets the popup go before the caller checks PopupName or opens
        // it again.
        void ClosePopup()
        {
            if (pressesEscape)
                game.PressKey(Key.Escape);
            else
                game.Tap("EnergyPopup/CloseButton");
            game.RunFor(1);
        }
    }

    /// <summary>
    /// After the free refill the energy is emptied a second time, and the popup must then ask for a
    /// price. That shows the gift is tied to the completed step and not to having no energy.
    /// </summary>
    [Fact]
    public void FreeRefillCostsNothingAndIsGrantedOnce()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.FreeRefill);
        const int EnergyOfOneRefill = 100;
        game.User.Energy = 0;
        var gemsBefore = game.User.Gem;
        OpenFreeEnergyRefill(game);

        game.Tap("GemRefillButton");
        game.RunFor(2);

        Assert.Equal(gemsBefore, game.User.Gem);
        // A free refill does not make the next one more expensive.
        Assert.Equal(0, game.User.CurrentEnergyPriceIndex);
        Assert.True(game.Player.IsTutorialStepCompleted(Step.FreeRefill));
        // One more energy may have refilled.
        Assert.InRange(game.User.Energy, EnergyOfOneRefill, EnergyOfOneRefill + 1);

        game.User.Energy = 0;
        EnergyPopup.Open(isAutomatic: true);
        game.RunFor(1.5f);
        Assert.Equal(PaidRefillDescription, DescribeEnergyOffer());
    }

    /// <summary>
    /// The same tap is made twice, before and after the step is completed, so the saved step is
    /// what makes the difference.
    /// </summary>
    [Fact]
    public void EnergyPopupOpensAtHomeOnlyAfterTheFreeRefillWasTaken()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 2, Step.FreeRefill);
        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.Tap("EnergyPanel");
        game.RunFor(1);
        Assert.Equal("none", game.PopupName);

        game.Player.CompleteTutorialStep(Step.FreeRefill);
        game.Tap("EnergyPanel");
        game.RunFor(1);
        Assert.Equal(nameof(EnergyPopup), game.PopupName);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnlyTheFirstRefillOfASpawnerIsFree(bool hasPlayerClosedTutorialTwice)
    {
        // Level 12 with only this step open; the tutorial is then kept from opening, so the free
        // refill has to come from the spawner itself.
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 12, Step.EmptySpawner);
        PreventTutorial(game, Step.EmptySpawner, hasPlayerClosedTutorialTwice);
        var gemsBefore = game.User.Gem;

        Assert.True(RefillEmptySpawnerAndCheckIfFree());
        Assert.Equal(gemsBefore, game.User.Gem);

        Assert.False(RefillEmptySpawnerAndCheckIfFree());
        Assert.True(game.User.Gem < gemsBefore);

        // Whether it is free is read before the button is tapped, because paying ends the offer.
        // The first call must return true and leave the gems alone; the second must return false
        // and cost some.
        bool RefillEmptySpawnerAndCheckIfFree()
        {
            game.TapItem(game.PutItem($"{CameraLevel6} empty", 2, 5));
            game.RunFor(0.5f);
            var refillButton = HeadlessEngine.FindVisibleNode("RechargeSpawnerWithGemsButtonView")!.GetComponent<GemPriceButton>()!;
            var isFree = refillButton.FreeText.Node.Active;
            game.Tap("RechargeSpawnerWithGemsButtonView");
            game.RunFor(1);
            Assert.Equal(Step.None, game.ActiveStepId);
            return isFree;
        }
    }

    [Fact]
    public void ChargerTutorialEndsWhenTheSpawnerRefillsWithoutACharger()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 12, Step.Charger, Step.UseCharger);
        game.EmptyFirstSpawner();
        game.PlayUntilStep(Step.Charger);
        game.RunFor(0.5f);
        const int SecondsUntilSpawnerHasRefilled = 1000;
        // The clock jumps while the charger step is open, so the spawner refills and the lesson
        // loses its purpose. Both steps then count as completed, and every item must accept
        // dragging again.
        game.ShiftClock(SecondsUntilSpawnerHasRefilled);
        game.RunUntil(() => game.ActiveStepId == Step.None);
        game.RunFor(1);

        Assert.True(game.Player.IsTutorialStepCompleted(Step.UseCharger));
        Assert.All(game.Board.Items, item => Assert.Equal(AllowedItemInput.Drag, item.AllowedInput));
        Assert.Equal("none", game.PopupName);
    }

    /// <summary>
    /// An empty coffee machine alone must not start the lesson, as it is no spawner that needs
    /// taps. Only when the empty bag joins it does the lesson open, and the hand must point at the
    /// bag, not at the machine placed earlier.
    /// </summary>
    [Fact]
    public void ChargerTutorialUsesASpawnerThatNeedsTapsInsteadOfAnAutoSpawner()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 12, Step.Charger, Step.UseCharger);
        var autoSpawner = $"{CoffeeMachineLevel6} empty";
        game.PutItem(autoSpawner, 2, 5);
        MakeGameCheckForTutorials();
        Assert.Equal(Step.None, game.ActiveStepId);

        var bag = game.PutItem($"{MakeupBagLevel5} empty", 3, 5);
        MakeGameCheckForTutorials();
        game.PlayUntilStep(Step.UseCharger);
        game.RunFor(1);
        Assert.Same(bag.Node, game.Overlay.Hand.Target);

        // The game checks for tutorials after each merge.
        void MakeGameCheckForTutorials()
        {
            game.PutItem(MakeupLevel1, 4, 5);
            game.PutItem(MakeupLevel1, 5, 5);
            game.Drag("4,5", "5,5");
            game.RunFor(2);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void BoosterCanBeUsedForFreeBeforeItsTutorialEvenIfThePlayerHasNone(bool hasPlayerClosedTutorialTwice)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, Step.Scissors, Step.UseScissors);
        // In the code, the scissors are called an axe.
        var scissors = BoosterButtonTutorialStep.FindBoosterButton(BoosterType.Axe);
        // With none in stock, the cut further down can only succeed if the first use is given
        // free. Checking the gems at the end shows that it was not paid for in another way.
        scissors.BoosterEntity!.BoosterCount = 0;
        PreventTutorial(game, Step.Scissors, hasPlayerClosedTutorialTwice);
        var gemsBefore = game.User.Gem;
        game.PutItem(SportsGearLevel3, 2, 5);
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);
        Assert.False(scissors.LockIcon.Active);

        game.Tap(Camera.WorldToScreen(scissors.Node.WorldRect.Center));
        game.RunFor(1);
        game.Tap("2,5");
        game.RunFor(3);

        // Scissors cut an item into two of the level below.
        Assert.Contains(game.Board.Items, item => item.Entity is { SetID: SportsGearSetId, Level: 2 });
        Assert.True(game.Player.IsTutorialStepCompleted(Step.UseScissors));
        Assert.Equal(gemsBefore, game.User.Gem);
    }

    /// <summary>
    /// Brings about the two ways in which a topic stays shut: for good, because it was closed
    /// twice, or for now, because new topics are held back. Callers run both, since the free first
    /// use must hold in either. The step passed has to be the topic's main one, such as Scissors
    /// for UseScissors.
    /// </summary>
    private static void PreventTutorial(TutorialTestGame game, Step mainStepOfTopic, bool hasPlayerClosedTutorialTwice)
    {
        if (hasPlayerClosedTutorialTwice)
            game.SaveThatTopicWasClosedTwice(mainStepOfTopic);
        else
            game.DelayNewTutorialTopics();
    }

    private const int SecondsUntilBubbleDisappears = 60;

    /// <summary>
    /// A bubble outlives its 60 seconds while its tutorial is still to come: after 65 it is still
    /// there. Once the tutorial is closed, in its first or its second step, another 65 seconds must
    /// remove it.
    /// </summary>
    [Theory]
    [InlineData(Step.Bubble)]
    [InlineData(Step.PopBubble)]
    public void BubblesDisappearAfterThePlayerHasClosedTheirTutorialButTheFirstPopStaysFree(Step closedStep)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 5, Step.Bubble, Step.PopBubble);
        game.PutItem($"{MakeupLevel4} bubbled", 3, 5);
        game.RunFor(SecondsUntilBubbleDisappears + 5);
        Assert.True(game.FindItem(3, 5)!.Entity.IsBubbled);
        game.PlayUntilStep(closedStep);
        game.RunFor(1);
        game.PressKey(Key.Escape);
        game.RunFor(SecondsUntilBubbleDisappears + 5);
        Assert.DoesNotContain(game.Board.Items, item => item.Entity.IsBubbled);

        game.RestartOnBoard();
        // Marks the topic as finished with, so that tapping the new bubble opens no step and the
        // pop button is reached without a guide. The pop must still cost no gems.
        game.SaveThatTopicWasClosedTwice(Step.Bubble);
        var gemsBefore = game.User.Gem;
        game.TapItem(game.PutItem($"{MakeupLevel4} bubbled", 3, 5));
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);
        game.Tap("PopWithGemsButton");
        game.RunFor(1);
        Assert.False(game.FindItem(3, 5)!.Entity.IsBubbled);
        Assert.Equal(gemsBefore, game.User.Gem);
    }

    [Fact]
    public void TutorialMayUseAnItemThatATaskNeedsOnlyIfThereIsASecondOne()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9);
        // All tasks are first turned to hair items, so that afterwards the first task alone wants
        // sports gear. One such item is then needed; with a second on the board, the first is free
        // to be used.
        game.SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([new(HairSetId, 3, 1)]));
        game.SavedTasks.ActiveTasks[0].SetGoals([new(SportsGearSetId, 3, 1)]);
        var wanted = game.PutItem(SportsGearLevel3, 2, 5);
        Assert.True(TutorialStepBase.IsNeededByTaskOrMachine(wanted));
        game.PutItem(SportsGearLevel3, 3, 5);
        Assert.False(TutorialStepBase.IsNeededByTaskOrMachine(wanted));
    }

    [Fact]
    public void ClosedTutorialReopensOnlyAtTheNextVisitToTheBoard()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 7, Step.SewingMachineStartsOver);
        game.PutItem(SewingMachineLevel1, 2, 2);
        game.RunUntil(() => game.ActiveStepId == Step.SewingMachineStartsOver);
        game.RunFor(1);
        game.PressKey(Key.Escape);

        // Serving a customer could open a tutorial, but the closed one stays closed.
        game.ServeFirstCustomer();
        // Looks once a second, beginning at once, so that a step that opens and closes again
        // within the eight seconds is more likely to be caught than by one look at the end.
        for (var second = 0; second < 8; second++, game.RunFor(1))
            Assert.Equal(Step.None, game.ActiveStepId);

        game.Tap("HomeButton");
        game.RunUntil(() => game.ScreenName == "home" && game.AcceptsInput);
        game.GoToBoard();
        game.RunUntil(() => game.ActiveStepId == Step.SewingMachineStartsOver);
    }

    [Fact]
    public void NextTutorialTopicWaitsUntilACustomerWasServed()
    {
        using var game = new TutorialTestGame().StartWithTutorials(
            playerLevel: 7,
            Step.Bubble,
            Step.PopBubble,
            Step.SewingMachineStartsOver
        );
        game.PutItem(SewingMachineLevel1, 2, 2);
        // Finishing this lesson makes it the latest one. The bubble's topic is a different one, so
        // the second FollowTutorial finds no step to follow until a customer has been served.
        game.AutoPlayer.FollowTutorial();
        game.PutItem($"{MakeupLevel4} bubbled", 3, 5);
        game.AutoPlayer.FollowTutorial();
        Assert.Equal([Step.SewingMachineStartsOver], game.SeenSteps);

        game.ServeFirstCustomer();
        game.RunUntil(() => game.ActiveStepId == Step.Bubble);
        // The tutorial has waited until the customer had left.
        Assert.DoesNotContain(game.TaskCards, card => card.IsCompleted);
    }

    [Fact]
    public void OnTheFirstDayANewTutorialTopicNeedsNoPauseAfterAServedCustomer()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9);
        Assert.True(
            CanStartTopicAfterScissorsTutorial(game, Step.Bubble, daysSinceInstall: 0, customersSinceScissors: 1, minutesSinceScissors: 0)
        );
    }

    [Fact]
    public void NewTutorialTopicNeedsAServedCustomerEvenAfterAnHour()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9);
        Assert.False(
            CanStartTopicAfterScissorsTutorial(game, Step.Bubble, daysSinceInstall: 0, customersSinceScissors: 0, minutesSinceScissors: 60)
        );
        // On later days, a new topic needs both a served customer and a pause of five minutes.
        Assert.False(
            CanStartTopicAfterScissorsTutorial(game, Step.Bubble, daysSinceInstall: 2, customersSinceScissors: 0, minutesSinceScissors: 5)
        );
    }

    /// <summary>
    /// Pins down the limit: with one customer served, four minutes are too few and exactly five are
    /// enough.
    /// </summary>
    [Fact]
    public void AfterTheFirstDayANewTutorialTopicNeedsAPauseOfFiveMinutes()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9);
        Assert.False(
            CanStartTopicAfterScissorsTutorial(game, Step.Bubble, daysSinceInstall: 2, customersSinceScissors: 1, minutesSinceScissors: 4)
        );
        Assert.True(
            CanStartTopicAfterScissorsTutorial(game, Step.Bubble, daysSinceInstall: 2, customersSinceScissors: 1, minutesSinceScissors: 5)
        );
    }

    /// <summary>
    /// The topic asked about is the one of the last lesson, so neither a customer nor a pause is
    /// needed, even on a later day.
    /// </summary>
    [Fact]
    public void MostRecentTutorialTopicCanContinueAtOnce()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9);
        Assert.True(
            CanStartTopicAfterScissorsTutorial(game, Step.Scissors, daysSinceInstall: 2, customersSinceScissors: 0, minutesSinceScissors: 0)
        );
    }

    /// <summary>
    /// Writes a last lesson on scissors that lies the given distance back, then only asks whether
    /// the topic could start; no step is opened. With one customer and five minutes,
    /// CustomersServed is one below the current total and EndedAt is 300,000 ms before now. Both
    /// times come from a single reading of the clock, so they fit together.
    /// </summary>
    private static bool CanStartTopicAfterScissorsTutorial(
        TutorialTestGame game,
        Step topic,
        int daysSinceInstall,
        int customersSinceScissors,
        int minutesSinceScissors
    )
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        game.Player.InstallDate = now - daysSinceInstall * DateUtils.MsPerDay;
        game.Player.LastLesson = new()
        {
            Topic = (int)Step.Scissors,
            CustomersServed = game.Player.BoardTask.TotalCompletedTaskCount - customersSinceScissors,
            EndedAt = now - minutesSinceScissors * 60_000,
        };
        return TutorialController.Instance.Topics.CanStart(topic);
    }

    /// <summary>
    /// While the last vending machine step is open, the machine must stay on the board. Completing
    /// that step or having closed the topic twice must each release it.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void MachineCanBeStoredInTheInventoryOnlyAfterItsTutorial(bool hasPlayerClosedTutorialTwice)
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 9, Step.VendingMachineBar);
        var machine = game.PutItem(VendingMachineLevel1, 3, 5);
        game.RunFor(0.5f);
        game.Drag("3,5", "InventoryButton");
        game.RunFor(0.3f);
        // The machine returns to its cell without a warning.
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
        game.RunFor(1);
        // Same compares the object itself, so a new machine of the same kind in that cell would
        // not pass.
        Assert.Same(machine, game.FindItem(3, 5));

        if (hasPlayerClosedTutorialTwice)
            game.SaveThatTopicWasClosedTwice(mainStepOfTopic: Step.GetToken);
        else
            game.Player.CompleteTutorialStep(Step.VendingMachineBar);
        game.Drag("3,5", "InventoryButton");
        game.RunFor(1);
        Assert.Null(game.FindItem(3, 5));
    }

    /// <summary>
    /// The first machine needs only one token, but <see cref="Step.MergeTokens"/> needs two more and may open much later.
    /// </summary>
    [Fact]
    public void SecondVendingMachineCanBeStoredWhileTheTutorialOfTheFirstWaitsForMoreTokens()
    {
        using var game = new TutorialTestGame().StartWithTutorials(
            playerLevel: 9,
            Step.GetToken,
            Step.SelectToken,
            Step.InsertToken,
            Step.UseVendingMachine,
            Step.VendingMachineCharge,
            Step.MergeTokens,
            Step.TopUpVendingMachine,
            Step.VendingMachineBar
        );
        game.PutItem(VendingMachineLevel1, 2, 5);
        game.PutItem(TokenLevel1, 4, 5);
        // Feeding the token by hand does the work of GetToken, SelectToken and InsertToken, so the
        // guide starts at UseVendingMachine. After the charge step it stops, because there are no
        // two tokens to merge.
        game.Drag("4,5", "2,5");

        const string CellOfSecondMachine = "3,5";
        game.PutItem(VendingMachineLevel1, 3, 5);
        game.AutoPlayer.FollowTutorial();
        Assert.Equal([Step.UseVendingMachine, Step.VendingMachineCharge], game.SeenSteps);
        game.Drag(CellOfSecondMachine, "InventoryButton");
        game.RunFor(1);
        Assert.Null(game.FindItem(3, 5));
    }

    [Fact]
    public void ChestTutorialWaitsUntilAnotherChestIsUnlocked()
    {
        using var game = new TutorialTestGame().StartWithTutorials(playerLevel: 5, Step.SelectChest, Step.UnlockChest, Step.SkipChest);
        // Only one chest can be unlocked at a time.
        game.PutItem($"{WoodenChest} charging", 2, 5);
        // The tap selects the welcome chest while another is still unlocking, so no step may open
        // yet. The selection has to last through the clock shift of 86,400 seconds, a whole day,
        // because the lesson then starts at UnlockChest and passes over SelectChest.
        game.TapItem(game.PutItem(WelcomeChest, 3, 5));
        game.RunFor(1);
        Assert.Equal(Step.None, game.ActiveStepId);

        const int SecondsUntilOtherChestIsUnlocked = 86_400;
        game.ShiftClock(SecondsUntilOtherChestIsUnlocked);
        game.RunUntil(() => game.ActiveStepId != Step.None);
        // The player has already selected the chest.
        Assert.Equal(Step.UnlockChest, game.ActiveStepId);
        game.Tap("StartUnlockingButton");
        game.RunUntil(() => game.ActiveStepId == Step.SkipChest);
    }

    /// <summary>
    /// Works only while the tutorial may still open; after two closings the wait for the step would
    /// not be met, so that test opens the popup itself.
    /// </summary>
    private static void OpenFreeEnergyRefill(TutorialTestGame game)
    {
        EnergyPopup.Open(isAutomatic: true);
        game.RunUntil(() => game.ActiveStepId == Step.FreeRefill);
        game.RunFor(0.5f);
    }

    /// <summary>
    /// Needs an open EnergyPopup, as the result of the search is used unchecked. A mix of panels
    /// that fits neither offer is returned as the tuple's text, for example "(True, True, False)",
    /// so a failed assertion shows which panels were visible.
    /// </summary>
    private static string DescribeEnergyOffer()
    {
        var popup = PopupManager.FindActivePopup<EnergyPopup>()!;
        return (popup.GemPricePanel.Active, popup.FreeRefillText.Active, popup.AdRefillPanel.Active) switch
        {
            (true, false, true) => PaidRefillDescription,
            (false, true, false) => FreeRefillDescription,
            var others => $"{others}",
        };
    }
}
