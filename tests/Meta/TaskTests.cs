/*
 * Plays single makeover tasks from the home screen and the board: paying, choosing an option,
 * earning the reward, and later visiting finished friends to restyle them for free. Arrange sets
 * the character, her finished tasks and, where given, the coins, so the next task is the finished
 * count plus one. Tests then compare the saved user and records with what the character wears and
 * what the counters show. Crash stands where a result must survive a restart, and for tasks broken
 * off halfway it shows what was not charged.
 */
namespace Tests.MetaTests;

public class TaskTests : MakeoverTest
{
    [Fact]
    public void OneCoinShortLeadsToEarningAndTheExactPriceWashesHerFace()
    {
        // One coin below the price: the popup for earning coins opens and the mud stays. The
        // second half has the exact price, which must be enough and leave zero.
        Arrange(1, 0, PriceOf(1, 1) - 1);
        Tap("TaskButton", "TaskDoneButton");
        Assert.Equal(nameof(EarnCoinsPopup), Game.PopupName);
        Assert.Equal("mud", Heroine.Worn("mess"));

        Arrange(1, 0, PriceOf(1, 1));
        Tap("TaskButton", "TaskDoneButton");
        Assert.Equal((0, 1, "none"), (User.Coin, Meta.GetNumberOfCompletedMetaTasks(), Game.PopupName));
        Assert.Null(Heroine.Worn("mess"));
    }

    [Fact]
    public void WhoIsMadeOverWhatComesNextAndWhatItCostsAndPaysIsTold()
    {
        // Two tasks are done and the purse holds just the price of the third, so the indicator
        // shows. Further down one coin is missing for the fourth, and it is hidden.
        Arrange(2, 2, PriceOf(2, 3));
        Assert.Equal(($"{PriceOf(2, 3)}", true), (TextOf("TaskButton/Price"), Sees("MetaTaskIndicatorContainer")));
        Tap("TaskButton");
        var popup = PopupManager.GetActivePopup<MetaTasksPopup>()!;
        Assert.Equal(
            ("Amara", "Episode 2", $"{PriceOf(2, 3)}", "2/10"),
            (popup.TitleText!.Text, popup.EpisodeText.Text, popup.CoinText.Text, popup.ProgressBar.ProgressTextRatio!.Text)
        );
        var task = Game.Master.MainBoardData.MetaData.GetMetaTaskItem(2, 3)!;
        Assert.Equal((LocalizedTexts.Get(task.GetTitleKey()), task.MetaTaskItemData!.TaskImage), (popup.TaskNameText.Text, popup.TaskImage.Sprite));
        Assert.Equal("10", popup.RewardsRow.GetInChildren<BaseRewardImage>()!.AmountText.Text);
        Back();

        Arrange(2, 3, PriceOf(2, 4) - 1);
        Assert.False(Sees("MetaTaskIndicatorContainer"));
        Tap("TaskButton");
        Assert.False(PopupManager.GetActivePopup<MetaTasksPopup>()!.RewardParent.Active);
        Back();

        Tap("MetaVisitIconController");
        var cards = Node.Root.GetAllInChildren<CollectionCharGroupItemController>(activeOnly: true);
        // The columns are name, visit button, completed panel, progress and lock. Poppy is
        // finished, Amara is in progress and can't be visited yet, and Mei is locked.
        Assert.Equal(
            [("Poppy", true, true, false, false), ("Amara", false, false, true, false), ("Mei", false, false, false, true)],
            new[] { "Card1", "Card2", "Card3" }
                .Select(name => cards.Single(card => card.Node.Name == name))
                .Select(card =>
                    (
                        card.NameText.Text,
                        card.VisitButton.Active,
                        card.CompletedPanel.Active,
                        card.Progress.Node.Active,
                        card.LockIcon.Active
                    )
                )
        );
        var amara = cards.Single(card => card.Node.Name == "Card2");
        Assert.Equal(("3/10", false), (amara.Progress.ProgressTextRatio!.Text, amara.Info.Active));
        amara.OnInfoButtonClicked();
        Assert.Equal(
            ("The golden whisk", "Amara baked all night and won. Now they want a photo.", true, false),
            (amara.InfoTitle.Text, amara.InfoText.Text, amara.Info.Active, amara.Facts.Active)
        );
        // The cards are used again, and each begins with its front.
        PopupManager.GetActivePopup<CharacterScreenController>()!.List.RefillCells();
        // The search includes inactive cards too, so a recycled card that still has its info side
        // open is found even when it isn't on screen.
        Assert.DoesNotContain(Node.Root.GetAllInChildren<CollectionCharGroupItemController>(), card =>
            card.Info.Active || !card.Facts.Active
        );
    }

    [Fact]
    public void OnlyTheAppliedOptionIsPaidForWornAndReported()
    {
        Arrange(1, 2);
        // The listener must exist before the task is played, or the report would be missed.
        var (energy, reports) = (User.Energy, new Heard<ReportEvent.MetaTaskCompletion>());
        Tap("TaskButton", "TaskDoneButton");
        // Nothing is selected yet, so there is nothing to apply.
        Assert.False(Sees("MetaOptionApplyButton"));
        Tap("Option0", "Option1");
        // Trying on two options costs nothing. The price is taken by MetaOptionApplyButton.
        Assert.Equal(Purse, User.Coin);

        Tap("MetaOptionApplyButton");
        // The report names options by letter: Option1, the second one, is "B". Single also proves
        // that trying things on sends no report.
        Assert.Equal(
            ("B", 1, 3, "meta"),
            reports.Select(report => (report.Selection, report.MetaLevel, report.TaskNo, report.Trigger)).Single()
        );
        Assert.Equal($"{Purse - PriceOf(1, 3)}", Home.MetaCollectableController.CoinBackground.GetInChildren<Label>()!.Text);
        Crash();
        Assert.Equal((Purse - PriceOf(1, 3), energy + 10), (User.Coin, User.Energy));
        Assert.Equal(("tutu", null, null), (Heroine.Worn("outfit"), Heroine.Worn("sleeve-left"), Heroine.Worn("cuff-left")));
    }

    [Fact]
    public void TheCountersLoseThePriceAndGainTheRewardOnceHoweverLongThePlayerChooses()
    {
        Arrange(1, 2);
        var (counters, energy, reports) = (Game.Master.TopCollectableController, User.Energy, new Heard<ReportEvent.MetaTaskCompletion>());
        Tap("TaskButton", "TaskDoneButton");
        // Checked after each frame. The counter already shows the price as gone while the player
        // is still choosing, although the user's coins are taken on applying. Energy may not pass
        // one reward of 10, which would reveal a double payment.
        Game.AfterFrame = () => Assert.True(counters.Coin == Purse - PriceOf(1, 3) && counters.Energy <= energy + 10);
        Game.Step(5);
        Tap("Option1", "MetaOptionApplyButton");
        Assert.Equal((User.Coin, energy + 10), (counters.Coin, counters.Energy));

        // From the board no coins fly, and the counter loses the price all the same.
        Game.AfterFrame = null;
        // The frame check has to end here, because the next task lowers the coins further and
        // would break its condition.
        Back();
        Tap("PlayButton");
        MetaTasksPopup.Open();
        Settle();
        Tap("TaskDoneButton", "Option1", "MetaOptionApplyButton");
        // Two comparisons in one: the user's coins equal the purse less both prices, and the
        // counter equals the user's coins.
        Assert.Equal((Purse - PriceOf(1, 3) - PriceOf(1, 4), User.Coin), (User.Coin, counters.Coin));
        Assert.Equal(["meta", "board"], reports.Select(report => report.Trigger));
    }

    [Fact]
    public void AMakeoverThatHasBegunPaysAsItWasPromised()
    {
        Arrange(1, 2);
        Tap("TaskButton", "TaskDoneButton", "Option1", "MetaOptionApplyButton");
        // The first applied task starts the makeover's rewards, and the chest's contents are kept
        // from then on. Clearing the configured rewards afterwards may not change them.
        var promised = InTheChest();
        // Without this check, two empty lists would pass as equal, since a missing chest also
        // gives an empty list.
        Assert.NotEmpty(promised);
        Balance.BalanceMetaTaskConfig.MetaCharacterRewardList.Clear();
        Assert.Equal(promised, InTheChest());

        static List<string> InTheChest() => [.. (MetaCharacterHandler.GetLastChest(1)?.Contents ?? []).Select(prize => prize.Describe())];
    }

    [Theory]
    [InlineData(0.02f, false)]
    [InlineData(1f, true)]
    [InlineData(4f, true)]
    public void ACrashAfterApplyingKeepsTaskPriceAndRewardTogether(float seconds, bool mustBeSaved)
    {
        Arrange(1, 2);
        var energy = User.Energy;
        Tap("TaskButton", "TaskDoneButton", "Option2");
        Game.Tap("MetaOptionApplyButton");
        // The crash comes a measured time after the tap. At 0.02 seconds the task may or may not
        // be saved, from one second on it must be.
        Game.Step(seconds);
        Crash();

        var isDone = Meta.GetMetaTaskItemEntity(1, 3) != null;
        Assert.True(isDone || !mustBeSaved);
        // Whichever way it went, the three belong together: a saved task has cost its price and
        // paid 10 energy, an unsaved one has changed neither.
        Assert.Equal(isDone ? (Purse - PriceOf(1, 3), energy + 10) : (Purse, energy), (User.Coin, User.Energy));
    }

    [Fact]
    public void ACrashWhileTryingThingsOnCostsNothing()
    {
        Arrange(1, 1);
        Tap("TaskButton", "TaskDoneButton", "Option1");
        Crash();
        // Still one finished task, a full purse and the old hair: an option tried on isn't saved
        // until it is applied.
        Assert.Equal((Purse, 1, "bedhead"), (User.Coin, Meta.GetNumberOfCompletedMetaTasks(), Heroine.Worn("hair-front")));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(-1, 0)]
    public void FromTheBoardTheTaskStartsAtHomeIfItCanBePaid(int spare, int done)
    {
        // With spare 0 the first task is just affordable and is done at home. With -1 the player
        // also ends at home, but with no task done and the coins not below zero.
        Arrange(1, 0, PriceOf(1, 1) + spare);
        Tap("PlayButton");
        MetaTasksPopup.Open();
        Settle();
        Tap("TaskDoneButton");
        Assert.Equal(("home", "none", done), (Game.ScreenName, Game.PopupName, Meta.GetNumberOfCompletedMetaTasks()));
        Assert.True(User.Coin >= 0);
    }

    [Fact]
    public void EditingIsFreeAndOnlyApplyingChangesTheRecord()
    {
        Arrange(1, 3);
        Tap("EditIcon", "Task4");
        // Three tasks are done, so the fourth has no choice to edit and opens no panel.
        Assert.False(Sees("MetaOptionPanel"));

        Tap("Task3", "Option2", "MetaOptionApplyButton", "MakeupButton", "Task2", "Option1");
        Back();
        // Option1 of task 2 was tried but not applied, so Back restores the hair worn before.
        Assert.Equal("waves", Heroine.Worn("hair-front"));
        Tap("Task2", "MetaOptionApplyButton", "BackIcon");
        Assert.True(Sees("PlayButton"));
        Crash();
        Tap("EditIcon", "Task3");
        // Read after a crash: the frame marks option 2 of task 3, which was applied and must be
        // saved.
        Assert.Equal(2, Node.Root.GetAllInChildren<MetaOptionController>().Single(option => option.SelectedFrame.Active).Index);
        Back();
        Tap("BackIcon");
        Assert.Equal((Purse, "denim", "waves"), (User.Coin, Heroine.Worn("outfit"), Heroine.Worn("hair-front")));
        // Editing changes the selected option but leaves the one first chosen, index 0, in the
        // record.
        Assert.Equal(0, Meta.GetMetaTaskItemEntity(1, 3)!.FirstSelectedOptionIndex);
    }

    [Fact]
    public void EachFriendIsVisitedInARoomOfHerOwn()
    {
        foreach (var (friend, room) in new[] { (2, "room-bakery"), (3, "room-observatory") })
        {
            // Making the next character current finishes the friend, which gives her card its
            // visit button.
            Arrange(friend + 1, 0);
            Tap("MetaVisitIconController", $"Card{friend}/VisitButton");
            var screen = Node.Root.GetInChildren<CharacterEditScreenController>()!;
            Assert.Equal((room, false), (screen.Room.Data?.Name, screen.CommonRoom.Active));
            Assert.Equal(Game.Master.MainBoardData.MetaData.GetMetaCharacter(friend)!.MetaCollectionBackground, screen.Wall.Color);
            Back();
        }
    }

    [Fact]
    public void AVisitDressesTheFriendAndLeavesTheCurrentCharacterHerRewards()
    {
        var journal = Game.KeepJournal();
        Arrange(2, 3);
        // Remembered to show that dressing the visited friend doesn't change the clothes of the
        // character at home.
        var before = Heroine.Skin;
        Tap("MetaVisitIconController");
        Assert.False(Sees("Card2/VisitButton"));
        Tap("EventTab");
        Assert.Equal((true, false), (Sees("ComingSoonParent"), Sees("Card1")));
        Tap("StoryTab");
        Tap("Card1/VisitButton");
        // The first friend has no room of her own.
        Assert.True(Node.Root.GetInChildren<CharacterEditScreenController>()!.CommonRoom.Active);
        Tap("CharacterEditScreen/Task3", "Option1", "MetaOptionApplyButton");
        Assert.Equal(before, Heroine.Skin);
        // Both reports are expected in this order: the visit opened from home, then the portrait
        // update for character_1.
        Assert.Equal(
            ["edit_click trigger=home", "char_update_pfp_update meta_char_id=character_1"],
            journal.Take("edit_click", "char_update_pfp_update").Select(report => report.ToShortString())
        );
        Back();
        // The new choice is recorded for character 1 alone, and task 3 of character 2 keeps option
        // 0.
        Assert.Equal(
            (1, 0),
            (Meta.GetMetaTaskItemEntity(1, 3)!.SelectedOptionIndex, Meta.GetMetaTaskItemEntity(2, 3)!.SelectedOptionIndex)
        );

        Assert.Equal("room-bakery", RoomAtHome);
        Tap("TaskButton", "TaskDoneButton", "Option0", "MetaOptionApplyButton");
        Assert.Equal(("room", nameof(MetaTasksPopup)), (RoomAtHome, Game.PopupName));
        // Rewards are begun for character 2 by her own task. Restyling character 1 must not add an
        // entry for her.
        Assert.Equal([2], Meta.BegunRewards!.Select(reward => reward.CharacterLevel).Distinct());
    }

    [Fact]
    public void AVisitEndsWithTheWayToTheBoard()
    {
        Arrange(2, 3);
        Tap("MetaVisitIconController", "Card1/VisitButton");
        // The board is opened directly while the visit is still on screen. Coming home afterwards
        // must show the normal home screen and not the visit.
        SceneController.Instance!.ScreenNavigator.OpenGameplayScreen();
        Settle();
        Tap("HomeButton");
        Assert.Equal((false, true), (Sees("CharacterEditScreen"), Sees("TaskButton")));
    }
}
