namespace Tests.MetaTests;

public class MakeoverTaskTests : MakeoverTestBase
{
    private const int EnergyRewardOfTask = 10;

    [Fact]
    public void ATaskNeedsItsFullPriceAndChangesTheCharacterAtOnce()
    {
        StartMakeoverAt(1, 0, GetTaskPrice(1, 1) - 1);
        Tap("TaskButton", "PayButton");
        Assert.Equal(nameof(EarnCoinsPopup), Game.PopupName);
        Assert.Equal("mud", Heroine.GetWornVariant("mess"));

        StartMakeoverAt(1, 0, GetTaskPrice(1, 1));
        Tap("TaskButton", "PayButton");
        Assert.Equal((0, 1, "none"), (User.Coin, Meta.GetCompletedTaskCount(), Game.PopupName));
        Assert.Null(Heroine.GetWornVariant("mess"));
    }

    [Fact]
    public void TheTaskPopupShowsTheCharacterTheNextTaskItsPriceAndItsReward()
    {
        StartMakeoverAt(2, 2, GetTaskPrice(2, 3));
        Assert.Equal(($"{GetTaskPrice(2, 3)}", true), (GetText("TaskButton/PriceText"), IsVisible("TaskButton/NotificationBadge")));
        Tap("TaskButton");
        var popup = PopupManager.FindActivePopup<MetaTasksPopup>()!;
        Assert.Equal(("Amara", "Episode 2"), (popup.TitleText!.Text, popup.EpisodeText.Text));
        Assert.Equal($"{GetTaskPrice(2, 3)}", popup.PriceText.Text);
        Assert.Equal("2/10", popup.ProgressBar.ProgressText!.Text);
        var task = Game.Master.MainBoardData.MetaData.FindTask(2, 3)!;
        Assert.Equal((LocalizedTexts.Get(task.GetTitleKey()), task.Visuals!.TaskImage), (popup.TaskNameText.Text, popup.TaskImage.Sprite));
        Assert.Equal("10", popup.RewardsRow.GetComponentInChildren<RewardView>()!.AmountText.Text);
        PressEscape();

        StartMakeoverAt(2, 3, GetTaskPrice(2, 4) - 1);
        Assert.False(IsVisible("TaskButton/NotificationBadge"));
        Tap("TaskButton");
        Assert.False(PopupManager.FindActivePopup<MetaTasksPopup>()!.RewardsPanel.Active);
        PressEscape();
    }

    [Fact]
    public void TheCollectionShowsFinishedCurrentAndLockedCharacters()
    {
        StartMakeoverAt(2, 3);

        Tap("CharacterCollectionButton");
        var cards = Node.Root.GetComponentsInChildren<CharacterCard>(activeOnly: true);
        Assert.Equal(
            [("Poppy", true, true, false, false), ("Amara", false, false, true, false), ("Mei", false, false, false, true)],
            new[] { "Card1", "Card2", "Card3" }
                .Select(name => cards.Single(card => card.Node.Name == name))
                .Select(card =>
                    (
                        card.NameText.Text,
                        card.VisitButton.Active,
                        card.CompletedPanel.Active,
                        card.TaskProgressBar.Node.Active,
                        card.LockIcon.Active
                    )
                )
        );
        var amara = cards.Single(card => card.Node.Name == "Card2");
        Assert.Equal(("3/10", false), (amara.TaskProgressBar.ProgressText!.Text, amara.StoryPanel.Active));
        amara.OnStoryButtonClicked();
        Assert.Equal("The golden whisk", amara.StoryTitleText.Text);
        Assert.Equal("Amara baked all night and won. Now for the photo!", amara.StoryText.Text);
        Assert.Equal((true, false), (amara.StoryPanel.Active, amara.FrontSide.Active));
        // The list reuses its cards, and each must show its front again.
        PopupManager.FindActivePopup<CharacterCollectionPopup>()!.CardList.ReloadFromFirstRow();
        Assert.DoesNotContain(Node.Root.GetComponentsInChildren<CharacterCard>(), card => card.StoryPanel.Active || !card.FrontSide.Active);
    }

    [Fact]
    public void OnlyTheAppliedOptionIsPaidForWornAndReported()
    {
        StartMakeoverAt(1, 2);
        var (energy, reports) = (User.Energy, new RecordedEvents<ReportEvents.MetaTaskCompleted>());
        Tap("TaskButton", "PayButton");
        Assert.False(IsVisible("ApplyOptionButton"));
        Tap("Option0", "Option1");
        Assert.Equal(StartCoins, User.Coin);

        Tap("ApplyOptionButton");
        Assert.Equal(
            ("B", 1, 3, "meta"),
            reports.Select(report => (report.Selection, report.MetaLevel, report.TaskNo, report.Reason)).Single()
        );
        Assert.Equal($"{StartCoins - GetTaskPrice(1, 3)}", Home.TopBar.CoinPanel.GetComponentInChildren<Label>()!.Text);
        Crash();
        Assert.Equal((StartCoins - GetTaskPrice(1, 3), energy + EnergyRewardOfTask), (User.Coin, User.Energy));
        Assert.Equal(
            ("tutu", null, null),
            (Heroine.GetWornVariant("outfit"), Heroine.GetWornVariant("sleeve-left"), Heroine.GetWornVariant("cuff-left"))
        );
    }

    [Fact]
    public void TheCountersChangeOnceByThePriceAndTheRewardHoweverLongThePlayerTakesToChoose()
    {
        StartMakeoverAt(1, 2);
        var (counters, energy, reports) = (Game.Master.CurrencyCounters, User.Energy, new RecordedEvents<ReportEvents.MetaTaskCompleted>());
        Tap("TaskButton", "PayButton");
        Game.FrameCompleted = () =>
            Assert.True(counters.DisplayedCoins == StartCoins - GetTaskPrice(1, 3) && counters.DisplayedEnergy <= energy + 10);
        Game.RunFor(5);
        Tap("Option1", "ApplyOptionButton");
        Assert.Equal((User.Coin, energy + 10), (counters.DisplayedCoins, counters.DisplayedEnergy));

        // On the board no coins fly to the task, but the counter must lose the price as well.
        Game.FrameCompleted = null;
        PressEscape();
        Tap("PlayButton");
        MetaTasksPopup.Open();
        WaitUntilIdle();
        Tap("PayButton", "Option1", "ApplyOptionButton");
        Assert.Equal((StartCoins - GetTaskPrice(1, 3) - GetTaskPrice(1, 4), User.Coin), (User.Coin, counters.DisplayedCoins));
        Assert.Equal(["meta", "board"], reports.Select(report => report.Reason));
    }

    [Fact]
    public void AMakeoverInProgressKeepsItsRewardWhenTheConfigChanges()
    {
        StartMakeoverAt(1, 2);
        Tap("TaskButton", "PayButton", "Option1", "ApplyOptionButton");
        var before = DescribeChest();
        Assert.NotEmpty(before);
        Balance.BalanceMetaTaskConfig.MetaCharacterRewardList.Clear();
        Assert.Equal(before, DescribeChest());

        static List<string> DescribeChest() =>
            [.. (MakeoverRewards.FindLastTaskChest(1)?.Contents ?? []).Select(prize => prize.GetDescription())];
    }

    [Theory]
    [InlineData(0.02f, false)]
    [InlineData(1f, true)]
    [InlineData(4f, true)]
    public void AfterACrashATaskIsEitherDonePaidAndRewardedOrNotDoneAtAll(float seconds, bool mustBeSaved)
    {
        StartMakeoverAt(1, 2);
        var energy = User.Energy;
        Tap("TaskButton", "PayButton", "Option2");
        Game.Tap("ApplyOptionButton");
        Game.RunFor(seconds);
        Crash();

        var isDone = Meta.FindCompletedTaskByNo(1, 3) != null;
        Assert.True(isDone || !mustBeSaved);
        Assert.Equal(isDone ? (StartCoins - GetTaskPrice(1, 3), energy + 10) : (StartCoins, energy), (User.Coin, User.Energy));
    }

    [Fact]
    public void ACrashWhileTheOptionsAreTriedOnCostsNothing()
    {
        StartMakeoverAt(1, 1);
        Tap("TaskButton", "PayButton", "Option1");
        Crash();
        Assert.Equal((StartCoins, 1, "bedhead"), (User.Coin, Meta.GetCompletedTaskCount(), Heroine.GetWornVariant("hair-front")));
    }

    /// <param name="extraCoins">The player's coins besides the price.</param>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(-1, 0)]
    public void ATaskPaidForOnTheBoardStartsAtHomeAndOneThatIsTooExpensiveDoesNotStart(int extraCoins, int completedTasks)
    {
        StartMakeoverAt(1, 0, GetTaskPrice(1, 1) + extraCoins);
        Tap("PlayButton");
        MetaTasksPopup.Open();
        WaitUntilIdle();
        Tap("PayButton");
        Assert.Equal(("home", "none", completedTasks), (Game.ScreenName, Game.PopupName, Meta.GetCompletedTaskCount()));
        Assert.True(User.Coin >= 0);
    }

    [Fact]
    public void ChangingAnOptionLaterIsFreeAndSavedOnlyWhenApplied()
    {
        StartMakeoverAt(1, 3);
        Tap("EditCharacterIcon", "Task4");
        Assert.False(IsVisible("OptionPanel"));

        Tap("Task3", "Option2", "ApplyOptionButton", "MakeupButton", "Task2", "Option1");
        PressEscape();
        Assert.Equal("waves", Heroine.GetWornVariant("hair-front"));
        Tap("Task2", "ApplyOptionButton", "BackButton");
        Assert.True(IsVisible("PlayButton"));
        Crash();
        Tap("EditCharacterIcon", "Task3");
        Assert.Equal(
            2,
            Node.Root.GetComponentsInChildren<MakeoverOptionButton>().Single(option => option.SelectedFrame.Active).OptionIndex
        );
        PressEscape();
        Tap("BackButton");
        Assert.Equal((StartCoins, "denim", "waves"), (User.Coin, Heroine.GetWornVariant("outfit"), Heroine.GetWornVariant("hair-front")));
        Assert.Equal(0, Meta.FindCompletedTaskByNo(1, 3)!.FirstSelectedOptionIndex);
    }

    [Fact]
    public void EachCharacterIsVisitedInHerOwnRoom()
    {
        foreach (var (character, room) in new[] { (2, "room-bakery"), (3, "room-observatory") })
        {
            StartMakeoverAt(character + 1, 0);
            Tap("CharacterCollectionButton", $"Card{character}/VisitButton");
            var screen = Node.Root.GetComponentInChildren<CharacterVisitScreen>()!;
            Assert.Equal((room, false), (screen.CharacterRoom.Data?.Name, screen.DefaultRoom.Active));
            Assert.Equal(Game.Master.MainBoardData.MetaData.FindCharacter(character)!.CardColor, screen.Wall.Color);
            PressEscape();
        }
    }

    [Fact]
    public void VisitingAFinishedCharacterChangesOnlyHerAndNotTheCurrentOne()
    {
        var journal = Game.StartReportJournal();
        StartMakeoverAt(2, 3);
        var before = Heroine.Skin;
        Tap("CharacterCollectionButton");
        Assert.False(IsVisible("Card2/VisitButton"));
        Tap("EventTab");
        Assert.Equal((true, false), (IsVisible("ComingSoonPanel"), IsVisible("Card1")));
        Tap("StoryTab");
        Tap("Card1/VisitButton");
        // The first character has no room of her own.
        Assert.True(Node.Root.GetComponentInChildren<CharacterVisitScreen>()!.DefaultRoom.Active);
        Tap("CharacterEditScreen/Task3", "Option1", "ApplyOptionButton");
        Assert.Equal(before, Heroine.Skin);
        Assert.Equal(
            ["edit_click trigger=home", "char_update_pfp_update meta_char_id=character_1"],
            journal.TakeNewEntries("edit_click", "char_update_pfp_update").Select(report => report.ToShortString())
        );
        PressEscape();
        Assert.Equal(
            (1, 0),
            (Meta.FindCompletedTaskByNo(1, 3)!.SelectedOptionIndex, Meta.FindCompletedTaskByNo(2, 3)!.SelectedOptionIndex)
        );

        Assert.Equal("room-bakery", ShownRoomName);
        Tap("TaskButton", "PayButton", "Option0", "ApplyOptionButton");
        Assert.Equal(("room", nameof(MetaTasksPopup)), (ShownRoomName, Game.PopupName));
        Assert.Equal([2], Meta.BegunRewards!.Select(reward => reward.CharacterLevel).Distinct());
    }

    [Fact]
    public void GoingToTheBoardEndsAVisit()
    {
        StartMakeoverAt(2, 3);
        Tap("CharacterCollectionButton", "Card1/VisitButton");
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        WaitUntilIdle();
        Tap("HomeButton");
        Assert.Equal((false, true), (IsVisible("CharacterEditScreen"), IsVisible("TaskButton")));
    }
}
