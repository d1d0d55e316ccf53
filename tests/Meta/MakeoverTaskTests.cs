/*
 * Plays makeover tasks through the screens, from the task popup and the payment to the options,
 * the collection and visits to finished characters. A test starts a makeover with a number of
 * completed tasks, taps its way to the step in question and then reads the save, the coin counter
 * or the figure. Where saving matters, a simulated crash comes before the checks. User.Coin and
 * the displayed coins are checked separately, because the counter drops when the pay button is
 * tapped and the real payment follows later.
 */
namespace Tests.MetaTests;

public class MakeoverTaskTests : MakeoverTestBase
{
    /// <summary>The first three characters have ten tasks each.</summary>
    private const int CharacterLevelOfPoppy = 1,
        CharacterLevelOfAmara = 2,
        CharacterLevelOfMei = 3;
    private const string RoomOfAmara = "room-bakery",
        RoomOfMei = "room-observatory";
    /// <summary>
    /// The energy expected from the outfit task of Poppy and from the third task of Amara. Not all
    /// tasks have a reward.
    /// </summary>
    private const int TaskEnergyReward = 10;

    /// <summary>
    /// These numbers count from 1. Tests pass the number minus 1 as the completed tasks to make
    /// this task the next one, or the number itself to have it done already.
    /// </summary>
    private const int PoppysHairTaskNumber = 2,
        PoppysOutfitTaskNumber = 3;

    [Fact]
    public void ATaskIsNotDoneIfThePlayerHasOneCoinTooFew()
    {
        // One coin below the price is the smallest shortage, so this checks the exact limit
        // together with the next test, which starts with just the price.
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 0, GetTaskPrice(CharacterLevelOfPoppy, taskNumber: 1) - 1);
        Tap("TaskButton", "PayButton");
        Assert.Equal(nameof(EarnCoinsPopup), Game.PopupName);
        // The first task washes the mud off.
        Assert.Equal("mud", CurrentCharacterFigure.GetVariantWornInSlot("mess"));
    }

    [Fact]
    public void APaidTaskChangesTheCharacterAtOnce()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 0, GetTaskPrice(CharacterLevelOfPoppy, taskNumber: 1));
        Tap("TaskButton", "PayButton");
        Assert.Equal(0, User.Coin);
        Assert.Equal(1, MakeoverSave.GetCompletedMakeoverTaskCount());
        // This task has no options, so it is done right after the pay button, and the popup is
        // gone without another tap.
        Assert.Equal("none", Game.PopupName);
        Assert.Null(CurrentCharacterFigure.GetVariantWornInSlot("mess"));
    }

    [Fact]
    public void TheTaskPopupShowsTheCharacterTheNextTaskItsPriceAndItsReward()
    {
        // Two completed tasks make the third the next one, which is why the progress reads 2/10
        // while price, name and picture belong to task 3.
        var price = GetTaskPrice(CharacterLevelOfAmara, taskNumber: 3);
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 2, coins: price);
        Tap("TaskButton");
        var popup = PopupManager.FindActivePopup<MakeoverTaskPopup>()!;
        Assert.Equal("Amara", popup.TitleText!.Text);
        Assert.Equal("Episode 2", popup.EpisodeText.Text);
        Assert.Equal("2/10", popup.ProgressBar.ProgressText!.Text);
        Assert.Equal($"{price}", popup.PriceText.Text);
        var task = CurrentGame.MainBoardData.MakeoverData.FindTask(CharacterLevelOfAmara, 3)!;
        Assert.Equal(LocalizedTexts.Get(task.GetTitleTextKey()), popup.TaskNameText.Text);
        Assert.Equal(task.Visuals!.TaskImage, popup.TaskImage.Sprite);
        Assert.Equal($"{TaskEnergyReward}", popup.RewardsRow.GetComponentInChildren<RewardView>()!.AmountText.Text);
    }

    [Fact]
    public void TheTaskPopupHasNoRewardsPanelForATaskWithoutAReward()
    {
        const int TaskWithoutReward = 4;
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: TaskWithoutReward - 1);
        Tap("TaskButton");
        // The whole panel must be hidden, so that no empty frame is left where the reward would
        // be.
        Assert.False(PopupManager.FindActivePopup<MakeoverTaskPopup>()!.RewardsPanel.Active);
    }

    [Fact]
    public void TheTaskButtonShowsThePriceAndHasABadgeIfThePlayerCanPayIt()
    {
        var price = GetTaskPrice(CharacterLevelOfAmara, taskNumber: 3);
        // The coins equal the price exactly, which must be enough for the badge.
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 2, coins: price);
        Assert.Equal($"{price}", GetText("TaskButton/PriceText"));
        Assert.True(IsVisible("TaskButton/NotificationBadge"));

        // Starts again one task further and one coin short of its price, so that the badge must be
        // gone.
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3, coins: GetTaskPrice(CharacterLevelOfAmara, taskNumber: 4) - 1);
        Assert.False(IsVisible("TaskButton/NotificationBadge"));
    }

    [Fact]
    public void TheCollectionShowsFinishedCurrentAndLockedCharacters()
    {
        // Amara is the second character, which makes Poppy finished, Amara current and Mei locked.
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton");

        var (poppysCard, amarasCard, meisCard) = (
            FindCharacterCard(CharacterLevelOfPoppy),
            FindCharacterCard(CharacterLevelOfAmara),
            FindCharacterCard(CharacterLevelOfMei)
        );
        Assert.Equal("Poppy", poppysCard.NameText.Text);
        // The whole list is compared, so the parts that it does not name must be hidden.
        Assert.Equal(["visit button", "completed"], GetVisibleParts(poppysCard));
        Assert.Equal("Amara", amarasCard.NameText.Text);
        Assert.Equal(["progress"], GetVisibleParts(amarasCard));
        Assert.Equal("3/10", amarasCard.TaskProgressBar.ProgressText!.Text);
        Assert.Equal("Mei", meisCard.NameText.Text);
        Assert.Equal(["lock"], GetVisibleParts(meisCard));

        // Returns the names of the active parts in the order of this array, which the expected
        // lists must follow.
        static IEnumerable<string> GetVisibleParts(CharacterCard card) =>
            new (string Name, Node Node)[]
            {
                ("visit button", card.VisitButton),
                ("completed", card.CompletedPanel),
                ("progress", card.TaskProgressBar.Node),
                ("lock", card.LockIcon),
            }
                .Where(part => part.Node.Active)
                .Select(part => part.Name);
    }

    [Fact]
    public void TheBackOfACharactersCardTellsHerStory()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton");
        var card = FindCharacterCard(CharacterLevelOfAmara);
        Assert.False(card.StoryPanel.Active);
        // Calls the handler of the button directly instead of tapping it.
        card.OnStoryButtonClicked();
        Assert.True(card.StoryPanel.Active);
        // Both sides are checked, because the story would be drawn over the front if that stayed
        // active.
        Assert.False(card.FrontSide.Active);
        Assert.Equal("The golden whisk", card.StoryTitleText.Text);
        Assert.Equal("Amara baked all night and won the cake contest. Now for the photo!", card.StoryText.Text);
    }

    /// <summary>The list reuses its cards for other characters.</summary>
    [Fact]
    public void AllCardsShowTheirFrontAfterTheCharacterListIsReloaded()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton");
        var card = FindCharacterCard(CharacterLevelOfAmara);
        card.OnStoryButtonClicked();
        // Confirms that one card is turned around, because the check after the reload would
        // otherwise prove nothing.
        Assert.True(card.StoryPanel.Active);
        PopupManager.FindActivePopup<CharacterCollectionPopup>()!.CharacterCardList.ReloadAndJumpToStart();
        // Looks at the cards under the root and not just at Amara's, because a card that was
        // turned around may now belong to another character.
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<CharacterCard>(), each => each.StoryPanel.Active || !each.FrontSide.Active);
    }

    /// <summary>
    /// Finds a card by the name of its node, such as Card2 for Amara. Single throws unless exactly
    /// one active card has that name.
    /// </summary>
    private static CharacterCard FindCharacterCard(int characterLevel) =>
        Node.Root.GetComponentsInChildren<CharacterCard>(activeOnly: true).Single(card => card.Node.Name == $"Card{characterLevel}");

    [Fact]
    public void TheReportOfATaskContainsTheTaskItsPaymentScreenAndTheAppliedOption()
    {
        // Option indexes count from 0, while the report uses letters, so index 1 is reported as B.
        const string SecondOptionInReports = "B";
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        // The recording has to begin before the taps, or the report would be missed.
        var reports = new RecordedBusEvents<AnalyticsEvents.MakeoverTaskCompleted>();
        Tap("TaskButton", "PayButton", "Option0", "Option1", "ApplyOptionButton");
        // Trying on the first option must not cause a report, so exactly one is expected for the
        // two options tapped.
        var report = Assert.Single(reports);
        Assert.Equal(SecondOptionInReports, report.SelectedOption);
        Assert.Equal(CharacterLevelOfPoppy, report.CharacterLevel);
        Assert.Equal(PoppysOutfitTaskNumber, report.TaskNumber);
        // A task paid at home reports "meta"; one paid on the board reports "board".
        Assert.Equal("meta", report.PaymentScreenName);
    }

    [Fact]
    public void ATaskIsPaidForWhenAnOptionIsAppliedAndNotWhenItIsTriedOn()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        var energy = User.Energy;
        // For a task with options, the pay button only opens the options.
        Tap("TaskButton", "PayButton");
        // The button to apply appears only after an option was chosen, so nothing can be paid
        // without a choice.
        Assert.False(IsVisible("ApplyOptionButton"));
        Tap("Option0", "Option1");
        // The player's coins are still complete here, although the counter on the screen already
        // shows the price as spent.
        Assert.Equal(InitialCoinCount, User.Coin);

        Tap("ApplyOptionButton");
        var coinsLeft = InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, PoppysOutfitTaskNumber);
        Assert.Equal($"{coinsLeft}", HomeScreen.HomeUIController.TopBar.CoinPanel.GetComponentInChildren<Label>()!.Text);
        // The top bar was checked before the crash; coins and energy are read after it, to see
        // that payment and reward were both saved.
        SimulateCrashAndGoHome();
        Assert.Equal(coinsLeft, User.Coin);
        Assert.Equal(energy + TaskEnergyReward, User.Energy);
    }

    [Fact]
    public void TheCharacterWearsOnlyTheAppliedOption()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        // The first option is tried on before the second is applied, so its dress has to be taken
        // off completely. Sleeves left behind would show under the tutu.
        Tap("TaskButton", "PayButton", "Option0", "Option1", "ApplyOptionButton");
        SimulateCrashAndGoHome();
        // The dress of the other option has sleeves and cuffs.
        Assert.Equal("tutu", CurrentCharacterFigure.GetVariantWornInSlot("outfit"));
        Assert.Null(CurrentCharacterFigure.GetVariantWornInSlot("sleeve-left"));
        Assert.Null(CurrentCharacterFigure.GetVariantWornInSlot("cuff-left"));
    }

    /// <summary>The counter already shows the coins that will be left after the payment.</summary>
    [Fact]
    public void TheCoinCounterLosesThePriceOnlyOnceAndBeforeThePlayerChoosesAnOption()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        var (counters, energy) = (Game.GameRoot.CurrencyCounters, User.Energy);
        var coinsLeft = InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, PoppysOutfitTaskNumber);
        Tap("TaskButton", "PayButton");
        // Checks each frame until the end of the test.
        Game.FrameCompleted = () =>
        {
            // A second deduction or a short return to the full amount would be visible in some
            // frame, even if the last value were right.
            Assert.Equal(coinsLeft, counters.DisplayedCoins);
            // The energy may still be counting up, so only its upper limit is checked here and the
            // exact value at the end.
            Assert.True(counters.DisplayedEnergy <= energy + TaskEnergyReward);
        };
        const int SecondsUntilPlayerChooses = 5;
        // Waits with the options open, to see that the lowered amount does not return while the
        // player hesitates.
        Game.RunFor(SecondsUntilPlayerChooses);
        Tap("Option1", "ApplyOptionButton");
        Assert.Equal(User.Coin, counters.DisplayedCoins);
        Assert.Equal(energy + TaskEnergyReward, counters.DisplayedEnergy);
    }

    [Fact]
    public void AfterAFailedPaymentTheCoinCounterShowsAllCoins()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        const string ErrorText = "error of this test";
        Game.ExpectedErrorText = ErrorText;
        // The old action is kept in a variable, because the new one has to call it and would
        // otherwise call itself.
        var savePlayer = CurrentGame.SavePlayer;
        CurrentGame.SavePlayer = () =>
        {
            // Fails only once the task counts as completed. Earlier saves go through, so the error
            // hits exactly the save that belongs to the payment.
            if (MakeoverSave.GetCompletedMakeoverTaskCount() == PoppysOutfitTaskNumber)
                throw new InvalidOperationException(ErrorText);
            savePlayer!();
        };
        Tap("TaskButton", "PayButton", "Option1", "ApplyOptionButton");
        AssertCoinsAreUnspentAfterError();
    }

    [Fact]
    public void IfATaskCannotStartTheCoinCounterShowsAllCoins()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 0);
        Game.ExpectedErrorText = nameof(NullReferenceException);
        // Without the panel, starting the task throws a NullReferenceException. By then the
        // counter has to be put back, because no task was done.
        HomeScreen.CharacterScene.CharacterMakeoverController.OptionPanel = null!;
        Tap("TaskButton", "PayButton");
        AssertCoinsAreUnspentAfterError();
    }

    /// <summary>
    /// The first check proves that the planted error really happened. The second compares the
    /// player's coins and the counter together, because the counter was lowered in advance and must
    /// return to the full amount.
    /// </summary>
    private void AssertCoinsAreUnspentAfterError()
    {
        Assert.NotEmpty(Game.LoggedExpectedErrors);
        Assert.Equal((InitialCoinCount, InitialCoinCount), (User.Coin, Game.GameRoot.CurrencyCounters.DisplayedCoins));
    }

    [Fact]
    public void ThePriceOfATaskPaidOnTheBoardIsDeductedFromTheCoinCounter()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 3);
        OpenTaskPopupOnBoardScreen();
        // After the pay button the options are open and can be tapped, so a task with options can
        // be started from the board too.
        Tap("PayButton", "Option1", "ApplyOptionButton");
        Assert.Equal(InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, taskNumber: 4), User.Coin);
        Assert.Equal(User.Coin, Game.GameRoot.CurrencyCounters.DisplayedCoins);
    }

    [Fact]
    public void TheReportOfATaskPaidOnTheBoardNamesTheBoardAsPaymentScreen()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 3);
        var reports = new RecordedBusEvents<AnalyticsEvents.MakeoverTaskCompleted>();
        OpenTaskPopupOnBoardScreen();
        Tap("PayButton", "Option1", "ApplyOptionButton");
        Assert.Equal("board", Assert.Single(reports).PaymentScreenName);
    }

    [Fact]
    public void AMakeoverInProgressKeepsItsRewardWhenTheConfigChanges()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        Tap("TaskButton", "PayButton", "Option1", "ApplyOptionButton");
        var chestBefore = DescribeChest();
        // An empty chest before and after would also be equal, so the comparison needs some
        // content to mean anything.
        Assert.NotEmpty(chestBefore);
        // Empties the config while the makeover is running. The chest can stay the same only if
        // its rewards come from the save.
        Balance.MakeoverTasksConfig.MetaCharacterRewardList.Clear();
        Assert.Equal(chestBefore, DescribeChest());

        // A missing chest becomes an empty list, so that losing it shows up as a difference and
        // not as an exception.
        static List<string> DescribeChest() =>
            [
                .. (MakeoverRewardHandler.FindChestOfFinalTask(CharacterLevelOfPoppy)?.ChestContents ?? []).Select(prize =>
                    prize.GetDebugDescription()
                ),
            ];
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void ACrashAtLeastOneSecondAfterATaskWasDoneLosesNothing(float secondsUntilCrash)
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        var energy = User.Energy;
        ApplyMakeoverOptionAndSimulateCrash(secondsUntilCrash);
        // Task, price and energy are checked together, because they must be saved as one: each
        // without the others would cheat the player or give something away.
        Assert.NotNull(MakeoverSave.FindCompletedTaskByNumber(CharacterLevelOfPoppy, PoppysOutfitTaskNumber));
        Assert.Equal(InitialCoinCount - GetTaskPrice(CharacterLevelOfPoppy, PoppysOutfitTaskNumber), User.Coin);
        Assert.Equal(energy + TaskEnergyReward, User.Energy);
    }

    [Fact]
    public void ATaskThatIsLostInACrashIsNeitherPaidNorRewarded()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber - 1);
        var energy = User.Energy;
        // The crash comes so soon that the task is not saved. The checks expect the state from
        // before the payment in all three values.
        const float SecondsTooShortForSaving = 0.02f;
        ApplyMakeoverOptionAndSimulateCrash(SecondsTooShortForSaving);
        Assert.Null(MakeoverSave.FindCompletedTaskByNumber(CharacterLevelOfPoppy, PoppysOutfitTaskNumber));
        Assert.Equal(InitialCoinCount, User.Coin);
        Assert.Equal(energy, User.Energy);
    }

    private void ApplyMakeoverOptionAndSimulateCrash(float secondsUntilCrash)
    {
        Tap("TaskButton", "PayButton", "Option2");
        // Taps and then runs the game for the given time, so that the test decides how long after
        // the tap the crash comes.
        Game.Tap("ApplyOptionButton");
        Game.RunFor(secondsUntilCrash);
        SimulateCrashAndGoHome();
    }

    [Fact]
    public void ACrashWhileThePlayerTriesOptionsCostsNoCoins()
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysHairTaskNumber - 1);
        Tap("TaskButton", "PayButton", "Option1");
        SimulateCrashAndGoHome();
        // Trying on an option lowers the counter but must leave the save alone, so after the crash
        // coins, task count and hair are as before.
        Assert.Equal(InitialCoinCount, User.Coin);
        Assert.Equal(PoppysHairTaskNumber - 1, MakeoverSave.GetCompletedMakeoverTaskCount());
        const string HairBeforeTheTask = "bedhead";
        Assert.Equal(HairBeforeTheTask, CurrentCharacterFigure.GetVariantWornInSlot("hair-front"));
    }

    [Fact]
    public void ATaskThatIsPaidOnTheBoardIsDoneAtHome()
    {
        // The first task has no options, so the pay button alone completes it, and with exactly
        // the price no coins are left.
        TapPayButtonOnBoardScreen(coins: GetTaskPrice(CharacterLevelOfPoppy, taskNumber: 1));
        Assert.Equal("home", Game.ScreenName);
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(1, MakeoverSave.GetCompletedMakeoverTaskCount());
        Assert.Equal(0, User.Coin);
    }

    [Fact]
    public void APlayerOnTheBoardWhoCannotPayATaskGoesHomeAndKeepsTheCoins()
    {
        var tooFewCoins = GetTaskPrice(CharacterLevelOfPoppy, taskNumber: 1) - 1;
        TapPayButtonOnBoardScreen(tooFewCoins);
        Assert.Equal("home", Game.ScreenName);
        // At home a missing coin opens the popup for earning coins. From the board the player just
        // arrives at home without a popup.
        Assert.Equal("none", Game.PopupName);
        Assert.Equal(0, MakeoverSave.GetCompletedMakeoverTaskCount());
        Assert.Equal(tooFewCoins, User.Coin);
    }

    private void TapPayButtonOnBoardScreen(int coins)
    {
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 0, coins);
        OpenTaskPopupOnBoardScreen();
        Tap("PayButton");
    }

    /// <summary>
    /// Opens the popup by a call instead of a tap on the board, and then has to wait itself until
    /// the popup is ready.
    /// </summary>
    private void OpenTaskPopupOnBoardScreen()
    {
        Tap("PlayButton");
        MakeoverTaskPopup.Open();
        WaitUntilIdle();
    }

    [Fact]
    public void ATaskThatIsNotDoneYetHasNoOptionsToChange()
    {
        // Three tasks are done, so the fourth is the next one and has no chosen option that could
        // be changed.
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: 3);
        Tap("EditCharacterIcon", "Task4");
        Assert.False(IsVisible("OptionPanel"));
    }

    [Fact]
    public void ChangingTheOptionOfACompletedTaskIsFreeAndSaved()
    {
        // The tasks that are completed by the start of the test have the first option, so index 0
        // is the old choice here.
        const int FirstChosenOption = 0,
            OtherOption = 2;
        const string OutfitOfOtherOption = "denim";
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber);
        Tap("EditCharacterIcon", $"Task{PoppysOutfitTaskNumber}", $"Option{OtherOption}", "ApplyOptionButton", "BackButton");
        SimulateCrashAndGoHome();
        // Opens the task again after the crash, to see that the saved option is also the one
        // selected in the panel.
        Assert.Equal(OtherOption, OpenOutfitTaskAndGetSelectedOption());
        PressEscape();
        Tap("BackButton");
        Assert.Equal(InitialCoinCount, User.Coin);
        Assert.Equal(OutfitOfOtherOption, CurrentCharacterFigure.GetVariantWornInSlot("outfit"));
        var savedTask = MakeoverSave.FindCompletedTaskByNumber(CharacterLevelOfPoppy, PoppysOutfitTaskNumber)!;
        // The new choice must not overwrite the first one, which is stored in a field of its own.
        Assert.Equal(FirstChosenOption, savedTask.FirstSelectedOptionIndex);

        int OpenOutfitTaskAndGetSelectedOption()
        {
            Tap("EditCharacterIcon", $"Task{PoppysOutfitTaskNumber}");
            // Single also checks that exactly one button has a visible frame, because it throws
            // for none or several.
            return Node.Root.GetComponentsInChildren<MakeoverOptionButton>().Single(option => option.SelectionFrame.Active).OptionIndex;
        }
    }

    [Fact]
    public void TryingAnotherOptionOfACompletedTaskIsFreeAndDoesNotReplaceTheOldOne()
    {
        const string HairBefore = "waves";
        StartMakeoverAtTask(CharacterLevelOfPoppy, completedTaskCount: PoppysOutfitTaskNumber);
        Tap("EditCharacterIcon", "MakeupButton");
        // Leaves the options with Escape instead of applying one, which has to put the old hair
        // back at once.
        TryOtherHairWithoutApplyingIt();
        Assert.Equal(HairBefore, CurrentCharacterFigure.GetVariantWornInSlot("hair-front"));
        // The old hairstyle is still selected, so the hair does not change.
        Tap($"Task{PoppysHairTaskNumber}", "ApplyOptionButton", "BackButton");
        // Applying the option that is already worn must still close the panel, so that the back
        // button leads home.
        Assert.True(IsVisible("PlayButton"));
        SimulateCrashAndGoHome();
        Assert.Equal(InitialCoinCount, User.Coin);
        Assert.Equal(HairBefore, CurrentCharacterFigure.GetVariantWornInSlot("hair-front"));

        void TryOtherHairWithoutApplyingIt()
        {
            Tap($"Task{PoppysHairTaskNumber}", "Option1");
            PressEscape();
        }
    }

    [Fact]
    public void EachCharacterIsVisitedInHerOwnRoomWithAWallInHerColor()
    {
        AssertRoomDuringVisit(CharacterLevelOfAmara, RoomOfAmara);
        AssertRoomDuringVisit(CharacterLevelOfMei, RoomOfMei);

        void AssertRoomDuringVisit(int character, string room)
        {
            // Only a finished character can be visited, so the game starts at the one after her:
            // level 3 for a visit to Amara and level 4 for Mei.
            StartMakeoverAtTask(character + 1, completedTaskCount: 0);
            Tap("CharacterCollectionButton", $"Card{character}/VisitButton");
            var screen = Node.Root.GetComponentInChildren<CharacterVisitScreen>()!;
            Assert.Equal(room, screen.AnimatedCharacterRoom.Data?.Name);
            Assert.False(screen.FallbackRoom.Active);
            Assert.Equal(CurrentGame.MainBoardData.MakeoverData.FindCharacter(character)!.CardColor, screen.Wall.Color);
            // Ends the visit, so that the next call does not start from this room.
            PressEscape();
        }
    }

    [Fact]
    public void ChangingAVisitedCharacterDoesNotChangeTheCurrentCharacter()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        // Taken before the visit, because both characters are dressed by the same kind of tasks
        // and a mix-up would show in this value.
        var amarasSkin = CurrentCharacterFigure.Skin;
        VisitFirstCharacterAndChangeHerOutfit();
        Assert.Equal(amarasSkin, CurrentCharacterFigure.Skin);
        Assert.Equal(1, MakeoverSave.FindCompletedTaskByNumber(CharacterLevelOfPoppy, PoppysOutfitTaskNumber)!.SelectedOptionIndex);
        // Both characters have a task with this number. Only Poppy's may have the new option, so
        // the character's level must take part in finding the task.
        Assert.Equal(0, MakeoverSave.FindCompletedTaskByNumber(CharacterLevelOfAmara, PoppysOutfitTaskNumber)!.SelectedOptionIndex);
    }

    [Fact]
    public void AVisitAndTheNewPortraitOfTheVisitedCharacterAreReported()
    {
        // Started before the makeover, so that the visit cannot be reported before the journal
        // listens.
        var journal = Game.StartAnalyticsReportJournal();
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        VisitFirstCharacterAndChangeHerOutfit();
        const string ReportOfVisit = "edit_click trigger=home",
            ReportOfNewPortrait = "char_update_pfp_update meta_char_id=character_1";
        // The list must match exactly: one report of the visit, then one of the portrait, and no
        // second one of either kind.
        Assert.Equal(
            [ReportOfVisit, ReportOfNewPortrait],
            journal.GetReportsSinceLastCall("edit_click", "char_update_pfp_update").Select(report => report.ToShortString())
        );
    }

    [Fact]
    public void ACharacterWithoutARoomOfHerOwnIsVisitedInTheDefaultRoom()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton", $"Card{CharacterLevelOfPoppy}/VisitButton");
        // Poppy has no room data of her own, unlike Amara and Mei, for whom the default room must
        // stay hidden.
        Assert.True(Node.Root.GetComponentInChildren<CharacterVisitScreen>()!.FallbackRoom.Active);
    }

    [Fact]
    public void AfterAVisitTheMakeoverOfTheCurrentCharacterContinues()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        VisitFirstCharacterAndChangeHerOutfit();
        // Leaves the visit first, because the task button belongs to the home screen of the
        // current character.
        PressEscape();
        Assert.Equal(RoomOfAmara, ShownRoomName);
        // Completes a task of Amara after Poppy was changed. If the visit had replaced the current
        // character, the saved rewards would belong to level 1.
        Tap("TaskButton", "PayButton", "Option0", "ApplyOptionButton");
        // The save keeps the rewards of the makeover to which the completed task belongs.
        Assert.Equal([CharacterLevelOfAmara], MakeoverSave.BegunRewards!.Select(reward => reward.CharacterLevel).Distinct());
    }

    [Fact]
    public void TheCurrentCharacterCannotBeVisited()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton");
        // She can be changed at home already, so her card shows her progress instead of the
        // button.
        Assert.False(IsVisible($"Card{CharacterLevelOfAmara}/VisitButton"));
    }

    [Fact]
    public void TheEventTabOfTheCollectionSaysThatCharactersAreComingSoon()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton", "EventTab");
        Assert.True(IsVisible("ComingSoonPanel"));
        // The tab must also hide the cards of the other tab, not just show its message on top of
        // them.
        Assert.False(IsVisible($"Card{CharacterLevelOfPoppy}"));
    }

    [Fact]
    public void ACharacterWhoBecomesHappyLeavesHerRoomForTheStudio()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Assert.Equal(RoomOfAmara, ShownRoomName);
        // The fourth task makes Amara happy.
        Tap("TaskButton", "PayButton", "Option0", "ApplyOptionButton");
        const string Studio = "room";
        // With three tasks done she is still in the bakery, so the change of room comes from this
        // one task. The popup for the next task opens after it.
        Assert.Equal(Studio, ShownRoomName);
        Assert.Equal(nameof(MakeoverTaskPopup), Game.PopupName);
    }

    [Fact]
    public void GoingToTheBoardEndsTheVisitToACharacter()
    {
        StartMakeoverAtTask(CharacterLevelOfAmara, completedTaskCount: 3);
        Tap("CharacterCollectionButton", $"Card{CharacterLevelOfPoppy}/VisitButton");
        // Goes to the board directly through the navigator, without closing the visit first.
        BoardSceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        WaitUntilIdle();
        Tap("HomeButton");
        // The visit must not still be open on the way back; the home screen of the current
        // character is expected instead.
        Assert.False(IsVisible("CharacterEditScreen"));
        Assert.True(IsVisible("TaskButton"));
    }
}
