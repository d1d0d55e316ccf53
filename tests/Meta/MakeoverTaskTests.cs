namespace Tests.MetaTests;

public class MakeoverTaskTests : MakeoverTest
{
    private const int EnergyOfTask = 10;

    [Fact]
    public void ATaskNeedsItsFullPriceAndChangesTheCharacterAtOnce()
    {
        Arrange(1, 0, PriceOf(1, 1) - 1);
        Tap("TaskButton", "PayButton");
        Assert.Equal(nameof(EarnCoinsPopup), Game.PopupName);
        Assert.Equal("mud", Heroine.GetWornVariant("mess"));

        Arrange(1, 0, PriceOf(1, 1));
        Tap("TaskButton", "PayButton");
        Assert.Equal((0, 1, "none"), (User.Coin, Meta.GetCompletedTaskCount(), Game.PopupName));
        Assert.Null(Heroine.GetWornVariant("mess"));
    }

    [Fact]
    public void TheTaskPopupShowsTheCharacterTheNextTaskItsPriceAndItsReward()
    {
        Arrange(2, 2, PriceOf(2, 3));
        Assert.Equal(($"{PriceOf(2, 3)}", true), (TextOf("TaskButton/PriceText"), Sees("TaskButton/NotificationBadge")));
        Tap("TaskButton");
        var popup = PopupManager.FindActivePopup<MetaTasksPopup>()!;
        Assert.Equal(("Amara", "Episode 2"), (popup.TitleText!.Text, popup.EpisodeText.Text));
        Assert.Equal($"{PriceOf(2, 3)}", popup.PriceText.Text);
        Assert.Equal("2/10", popup.ProgressBar.ProgressTextRatio!.Text);
        var task = Game.Master.MainBoardData.MetaData.FindTask(2, 3)!;
        Assert.Equal((LocalizedTexts.Get(task.GetTitleKey()), task.Visuals!.TaskImage), (popup.TaskNameText.Text, popup.TaskImage.Sprite));
        Assert.Equal("10", popup.RewardsRow.GetComponentInChildren<RewardView>()!.AmountText.Text);
        Back();

        Arrange(2, 3, PriceOf(2, 4) - 1);
        Assert.False(Sees("TaskButton/NotificationBadge"));
        Tap("TaskButton");
        Assert.False(PopupManager.FindActivePopup<MetaTasksPopup>()!.RewardsPanel.Active);
        Back();
    }

    [Fact]
    public void TheCollectionShowsFinishedCurrentAndLockedCharacters()
    {
        Arrange(2, 3);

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
        Assert.Equal(("3/10", false), (amara.TaskProgressBar.ProgressTextRatio!.Text, amara.StoryPanel.Active));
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
        Arrange(1, 2);
        var (energy, reports) = (User.Energy, new Heard<ReportEvents.MetaTaskCompleted>());
        Tap("TaskButton", "PayButton");
        Assert.False(Sees("ApplyOptionButton"));
        Tap("Option0", "Option1");
        Assert.Equal(Purse, User.Coin);

        Tap("ApplyOptionButton");
        Assert.Equal(
            ("B", 1, 3, "meta"),
            reports.Select(report => (report.Selection, report.MetaLevel, report.TaskNo, report.Reason)).Single()
        );
        Assert.Equal($"{Purse - PriceOf(1, 3)}", Home.TopBar.CoinPanel.GetComponentInChildren<Label>()!.Text);
        Crash();
        Assert.Equal((Purse - PriceOf(1, 3), energy + EnergyOfTask), (User.Coin, User.Energy));
        Assert.Equal(
            ("tutu", null, null),
            (Heroine.GetWornVariant("outfit"), Heroine.GetWornVariant("sleeve-left"), Heroine.GetWornVariant("cuff-left"))
        );
    }

    [Fact]
    public void TheCountersChangeByThePriceAndTheRewardOnceHoweverLongThePlayerChooses()
    {
        Arrange(1, 2);
        var (counters, energy, reports) = (Game.Master.CurrencyCounters, User.Energy, new Heard<ReportEvents.MetaTaskCompleted>());
        Tap("TaskButton", "PayButton");
        Game.FrameCompleted = () => Assert.True(counters.Coin == Purse - PriceOf(1, 3) && counters.Energy <= energy + 10);
        Game.RunFor(5);
        Tap("Option1", "ApplyOptionButton");
        Assert.Equal((User.Coin, energy + 10), (counters.Coin, counters.Energy));

        // On the board no coins fly to the task, but the counter must lose the price as well.
        Game.FrameCompleted = null;
        Back();
        Tap("PlayButton");
        MetaTasksPopup.Open();
        Settle();
        Tap("PayButton", "Option1", "ApplyOptionButton");
        Assert.Equal((Purse - PriceOf(1, 3) - PriceOf(1, 4), User.Coin), (User.Coin, counters.Coin));
        Assert.Equal(["meta", "board"], reports.Select(report => report.Reason));
    }

    [Fact]
    public void AMakeoverInProgressKeepsItsRewardWhenTheConfigChanges()
    {
        Arrange(1, 2);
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
        Arrange(1, 2);
        var energy = User.Energy;
        Tap("TaskButton", "PayButton", "Option2");
        Game.Tap("ApplyOptionButton");
        Game.RunFor(seconds);
        Crash();

        var isDone = Meta.FindCompletedTaskByNo(1, 3) != null;
        Assert.True(isDone || !mustBeSaved);
        Assert.Equal(isDone ? (Purse - PriceOf(1, 3), energy + 10) : (Purse, energy), (User.Coin, User.Energy));
    }

    [Fact]
    public void ACrashWhileTheOptionsAreTriedOnCostsNothing()
    {
        Arrange(1, 1);
        Tap("TaskButton", "PayButton", "Option1");
        Crash();
        Assert.Equal((Purse, 1, "bedhead"), (User.Coin, Meta.GetCompletedTaskCount(), Heroine.GetWornVariant("hair-front")));
    }

    /// <param name="extraCoins">The player's coins besides the price.</param>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(-1, 0)]
    public void ATaskPaidForOnTheBoardStartsAtHomeAndOneThatIsTooExpensiveDoesNotStart(int extraCoins, int completedTasks)
    {
        Arrange(1, 0, PriceOf(1, 1) + extraCoins);
        Tap("PlayButton");
        MetaTasksPopup.Open();
        Settle();
        Tap("PayButton");
        Assert.Equal(("home", "none", completedTasks), (Game.ScreenName, Game.PopupName, Meta.GetCompletedTaskCount()));
        Assert.True(User.Coin >= 0);
    }

    [Fact]
    public void ChangingAnOptionLaterIsFreeAndSavedOnlyWhenApplied()
    {
        Arrange(1, 3);
        Tap("EditCharacterIcon", "Task4");
        Assert.False(Sees("OptionPanel"));

        Tap("Task3", "Option2", "ApplyOptionButton", "MakeupButton", "Task2", "Option1");
        Back();
        Assert.Equal("waves", Heroine.GetWornVariant("hair-front"));
        Tap("Task2", "ApplyOptionButton", "BackButton");
        Assert.True(Sees("PlayButton"));
        Crash();
        Tap("EditCharacterIcon", "Task3");
        Assert.Equal(
            2,
            Node.Root.GetComponentsInChildren<MakeoverOptionButton>().Single(option => option.SelectedFrame.Active).OptionIndex
        );
        Back();
        Tap("BackButton");
        Assert.Equal((Purse, "denim", "waves"), (User.Coin, Heroine.GetWornVariant("outfit"), Heroine.GetWornVariant("hair-front")));
        Assert.Equal(0, Meta.FindCompletedTaskByNo(1, 3)!.FirstSelectedOptionIndex);
    }

    [Fact]
    public void EachCharacterIsVisitedInHerOwnRoom()
    {
        foreach (var (character, room) in new[] { (2, "room-bakery"), (3, "room-observatory") })
        {
            Arrange(character + 1, 0);
            Tap("CharacterCollectionButton", $"Card{character}/VisitButton");
            var screen = Node.Root.GetComponentInChildren<CharacterVisitScreen>()!;
            Assert.Equal((room, false), (screen.CharacterRoom.Data?.Name, screen.DefaultRoom.Active));
            Assert.Equal(Game.Master.MainBoardData.MetaData.FindCharacter(character)!.CardColor, screen.Wall.Color);
            Back();
        }
    }

    [Fact]
    public void VisitingAFinishedCharacterChangesOnlyHerAndNotTheCurrentOne()
    {
        var journal = Game.StartReportJournal();
        Arrange(2, 3);
        var before = Heroine.Skin;
        Tap("CharacterCollectionButton");
        Assert.False(Sees("Card2/VisitButton"));
        Tap("EventTab");
        Assert.Equal((true, false), (Sees("ComingSoonPanel"), Sees("Card1")));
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
        Back();
        Assert.Equal(
            (1, 0),
            (Meta.FindCompletedTaskByNo(1, 3)!.SelectedOptionIndex, Meta.FindCompletedTaskByNo(2, 3)!.SelectedOptionIndex)
        );

        Assert.Equal("room-bakery", RoomAtHome);
        Tap("TaskButton", "PayButton", "Option0", "ApplyOptionButton");
        Assert.Equal(("room", nameof(MetaTasksPopup)), (RoomAtHome, Game.PopupName));
        Assert.Equal([2], Meta.BegunRewards!.Select(reward => reward.CharacterLevel).Distinct());
    }

    [Fact]
    public void GoingToTheBoardEndsAVisit()
    {
        Arrange(2, 3);
        Tap("CharacterCollectionButton", "Card1/VisitButton");
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        Settle();
        Tap("HomeButton");
        Assert.Equal((false, true), (Sees("CharacterEditScreen"), Sees("TaskButton")));
    }
}
