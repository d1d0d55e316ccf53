/*
 * Plays task completions in a headless game and checks the save, the strip and the coin counter
 * afterwards. Several tests disturb the completion on purpose, with a crash, a visit to the home
 * screen, a full board or a pending level-up. They note the player's possessions before the done
 * button is used, let a chosen time pass and compare the result with what the task promised.
 * PutTaskItemsOnBoard must come before the button, because a customer without items cannot be
 * served. Local functions hold the steps that a single test repeats.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

public class TaskCompletionTests
{
    [Fact]
    public void NewPlayerCanMergeAndDeliverTheFirstThreeTasks()
    {
        const int CoinsOfFirstThreeTasks = 18,
            XpOfFirstThreeTasks = 4;
        using var game = new HeadlessGame().Start();
        game.WaitForIdleTaskStrip();
        int coinsBefore = game.User.Coin;

        MergeAndDeliver(taskNo: 1, MakeupSetId, level: 4);
        MergeAndDeliver(taskNo: 2, MakeupSetId, level: 3);
        MergeAndDeliver(taskNo: 3, HairSetId, level: 3);
        // The restart makes the assertions look at what was saved and not at what was in memory.
        game.Restart();

        Assert.Equal(3, game.SavedTasks.CompletedMaxTaskNoInRow);
        Assert.Equal(coinsBefore + CoinsOfFirstThreeTasks, game.User.Coin);
        Assert.Equal(XpOfFirstThreeTasks, game.User.TotalXP);
        Assert.Equal([4, 5, 6], game.TaskCards.Select(card => card.CustomerTask.TaskNo).Order());

        void MergeAndDeliver(int taskNo, int set, int level)
        {
            // A new player has one customer at a time until the third task is done, and
            // Assert.Single checks this before each delivery.
            var card = Assert.Single(game.TaskCards);
            Assert.Equal(taskNo, card.CustomerTask.TaskNo);
            // One move is a merge or a tap on the spawner. The limit of 40 ends the loop if the
            // wanted item never appears, and TapDoneButton then fails.
            for (int move = 0; move < 40 && FindMovableItems(set, level).Count == 0; move++)
            {
                Assert.False(card.DoneButtonNode.Active);
                MergeOrSpawnItems(set, level);
            }
            game.TapDoneButton(card);
            // A second click must not complete the task again.
            card.OnDoneButtonClicked();
            game.WaitForIdleTaskStrip();
            Assert.Empty(FindMovableItems(set, level));
        }

        void MergeOrSpawnItems(int set, int wantedLevel)
        {
            // Covers the levels below the wanted one, such as 1 to 3 for an item of level 4, so a
            // finished item is never merged away.
            var wantedItems = Enumerable.Range(1, wantedLevel - 1).Select(level => FindMovableItems(set, level));
            var otherSet = set == MakeupSetId ? HairSetId : MakeupSetId;
            // Items of the other set are merged just when the board is full, to free a cell for
            // the spawner.
            var otherItems = game.Board.Grid.IsFull() ? Enumerable.Range(1, 3).Select(level => FindMovableItems(otherSet, level)) : [];
            // Takes the lowest level with at least two items, wanted items first. Without such a
            // pair, a new item is spawned.
            if (wantedItems.Concat(otherItems).FirstOrDefault(items => items.Count > 1) is { } pair)
                game.Drag(Camera.WorldToScreen(pair[0].Node.WorldPosition), Camera.WorldToScreen(pair[1].Node.WorldPosition));
            else
                TapSpawner();
            // The merged or spawned item must have arrived before the next move looks for pairs.
            game.RunFor(0.8f);
        }

        void TapSpawner() => game.Tap("3,3");

        List<ItemController> FindMovableItems(int set, int level) =>
            [.. game.Board.Items.Where(item => item.Entity.SetID == set && item.Entity.Level == level && item.Entity.IsMovable())];
    }

    [Theory]
    // The items fly to the customer.
    [InlineData(0.1f, 0, 3)]
    // The coins fly to the player.
    [InlineData(1.2f, 0, 3)]
    // The task completes level 3.
    [InlineData(0.1f, 49, 4)]
    // The level-up chest is open.
    [InlineData(7f, 49, 4)]
    public void CrashAfterACompletedTaskNeitherLosesNorRepeatsItsRewards(float secondsUntilCrash, int levelXpBefore, int levelAfterwards)
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        (game.User.LevelXP, game.User.TotalXP) = (levelXpBefore, game.User.TotalXP + levelXpBefore);
        var card = game.TaskCards[0];
        var task = card.CustomerTask;
        // Read after the XP were set, so that the 49 XP of some cases are not mistaken for a
        // reward of the task.
        var (coinsBefore, totalXpBefore) = (game.User.Coin, game.User.TotalXP);
        game.PutTaskItemsOnBoard(card);
        game.TapDoneButton(card);
        game.RunFor(secondsUntilCrash);
        // The next start grants the coins of an open level-up chest.
        var coinsInOpenChest = game.User.FindPendingChest()?.ChestContents.MaxCoinCount ?? 0;

        game.SaveThenCrashAndWaitForTaskStrip();

        Assert.True(game.SavedTasks.IsTaskCompleted(task.TaskNo));
        // The customer's items are gone from the save as well, so the same task cannot be
        // delivered twice.
        Assert.False(task.CanBeCompleted(game.Board.PlayerSave));
        Assert.Equal(coinsBefore + task.CoinReward + coinsInOpenChest, game.User.Coin);
        Assert.Equal(totalXpBefore + task.XP, game.User.TotalXP);
        Assert.Equal(levelAfterwards, game.User.Level);
        // The strip is filled up to its limit again. Cards that do not count towards the limit are
        // left out.
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.TaskCards.Count(shown => shown.CustomerTask.CountsTowardsTaskLimit));
    }

    /// <summary>
    /// An item that a customer gets leaves the save at once, but stays in its cell for a while, so the board still looks full.
    /// </summary>
    [Fact]
    public void WonItemTakenWhileACustomerGetsItemsFromAFullBoardIsNotLost()
    {
        const int LevelOfWonItem = 2;
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        game.User.AddWonItem(HairSetId, LevelOfWonItem, "gift");
        EventRaiser.RequestRewardsAreaUpdate();
        // The board is filled after the customer's items are on it, so the won item finds a free
        // cell only if the served items make room.
        FillBoard();
        game.RunFor(1);

        game.TapDoneButton(card);
        // Tapped directly after the done button, while the save already has room but the cells
        // still look occupied.
        game.Tap("RewardsAreaController/Button");
        game.RunFor(10);

        var wonItemsInRewardsArea = game.User.ActiveRewards.Count(reward => reward is { SetID: HairSetId, Level: LevelOfWonItem });
        var wonItemsOnBoard = game.Board.Items.Count(item => item.Entity is { SetID: HairSetId, Level: LevelOfWonItem });
        // The item may lie on the board or still wait in the rewards area. A sum of 0 would mean
        // that it was lost, 2 that it was doubled.
        Assert.Equal(1, wonItemsInRewardsArea + wonItemsOnBoard);

        void FillBoard()
        {
            // FirstOrDefault returns null once no position is free, which ends the loop.
            while (game.Board.Grid.GetFreePositions().FirstOrDefault() is { } free)
                BoardCheats.PutItemOnCell(new(MakeupSetId, 1), free.Coordinate, []);
        }
    }

    [Theory]
    // The items fly to the customer.
    [InlineData(0.1f)]
    // The customer has the items.
    [InlineData(0.7f)]
    // The coins fly to their counter.
    [InlineData(1.5f)]
    public void LeavingTheBoardDuringATaskCompletionLosesNeitherTheNextTaskNorTheCoins(float secondsUntilPlayerLeaves)
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var card = game.TaskCards[0];
        // Calculated before the tap, because the coins are in the save before they reach their
        // counter.
        int expectedCoins = game.User.Coin + card.CustomerTask.CoinReward;
        game.PutTaskItemsOnBoard(card);
        game.TapDoneButton(card);
        game.RunFor(secondsUntilPlayerLeaves);
        game.Tap("HomeButton");
        // Also returns to the board.
        game.WaitForIdleTaskStrip();

        AssertEveryActiveTaskHasACard(game);
        Assert.Equal(expectedCoins, game.User.Coin);
        // The counter must show the full amount too, even if the flight of the coins was cut
        // short.
        Assert.Equal(expectedCoins, CurrentGame.CurrencyCounters!.DisplayedCoins);
    }

    [Fact]
    public void LevelUpChestOpensOnlyWhenTheServedCustomerIsLeaving()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var (first, second) = (game.TaskCards[0], game.TaskCards[1]);
        game.PutTaskItemsOnBoard(first);
        game.PutTaskItemsOnBoard(second);
        // Leaves the level one XP short after the first customer. If the level needs 50 XP and the
        // first task gives 2, the player starts with 47 and has 49 before the second customer
        // completes the level.
        game.User.LevelXP = XpBars.GetCurrentLevelRow(game.User)!.TotalXP - first.CustomerTask.XP - 1;
        // Clicks the button itself, so it does not matter where the moving strip has taken the
        // card.
        first.DoneButton.Click();
        game.RunFor(1);
        second.DoneButton.Click();

        game.RunUntil(() => RewardPresentationPopup.IsLevelUpShown);
        // Checked in the moment in which the level-up appears. The second customer gave the
        // missing XP, so this is the one who must be leaving.
        Assert.True(second.MaskOfLeavingCharacter.Enabled);
    }

    [Fact]
    public void ATaskCompletesNoLevelWhileTheChestOfThePreviousLevelIsUnopened()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        var (first, second) = (game.TaskCards[0].CustomerTask, game.TaskCards[1].CustomerTask);
        var xpOfLevel = XpBars.GetCurrentLevelRow(game.User)!.TotalXP;

        game.User.LevelXP = xpOfLevel;
        Assert.True(CustomerTaskCompletion.CompleteTask(first, game.Board.Session).HasCompletedLevel);
        // Sets the full XP again, so that the second task lacks nothing but an opened chest.
        game.User.LevelXP = xpOfLevel;
        Assert.False(CustomerTaskCompletion.CompleteTask(second, game.Board.Session).HasCompletedLevel);
    }

    [Fact]
    public void OfferToExchangeOldItemsOpensAfterAllCoinsOfServedCustomersHaveArrived()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(9);
        var (first, second) = (game.TaskCards[0], game.TaskCards[1]);
        game.PutTaskItemsOnBoard(first);
        game.PutTaskItemsOnBoard(second);
        // The offer is due before the first click, so it could open at any time from then on, also
        // between the two customers.
        MakeOfferToExchangeOldMakeupDue();
        first.DoneButton.Click();
        game.RunFor(1);
        second.DoneButton.Click();

        game.RunUntil(PopupManager.IsPopupActive<ArchiveItemsPopup>);
        // Equal amounts mean that no coin was still on its way when the popup opened.
        Assert.Equal(game.User.Coin, CurrentGame.CurrencyCounters!.DisplayedCoins);

        // Records an archived version of the makeup chain together with the end time that a new
        // exchange task would get.
        void MakeOfferToExchangeOldMakeupDue() =>
            game.Board.PlayerSave.Inventory.ArchiveTaskItems.Add(
                new(
                    CurrentGame.ItemChains.ArchivedItemExchange.GetEndUnixSecondsOfNewTask(),
                    CurrentGame.ItemChains.FindChainVersionOfItemSet(MakeupSetId)!.VersionId
                )
            );
    }

    [Fact]
    public void CompletingThreeTasksAtOnceFillsTheStripAgain()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        // The cards are copied to a list, because the strip changes its own while they are served.
        var cards = game.TaskCards.Take(3).ToList();
        cards.ForEach(card => game.PutTaskItemsOnBoard(card));

        // No time passes between the three clicks, so all three customers leave together.
        cards.ForEach(card => card.DoneButton.Click());
        game.WaitForIdleTaskStrip();

        AssertEveryActiveTaskHasACard(game);
        Assert.Equal(game.Board.BoardData.MaxActiveTaskCount, game.TaskCards.Count);
        // The right edge of each card must touch the left edge of the next, so no gap remains
        // where the served customers stood.
        Assert.All(game.TaskCards.Zip(game.TaskCards.Skip(1)), pair =>
            Assert.Equal(pair.First.Node.WorldRect.Max.X, pair.Second.Node.WorldRect.Min.X, 0.01f)
        );
    }

    [Fact]
    public void TwoHundredTasksCanBeCompletedWithoutLeakingNodes()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(1);
        // The timed task would change the number of nodes.
        game.Board.BoardData.TimeLimitedTaskData.TimeLimitedTaskConfig.IsActive = false;
        var nodeCounts = new List<int>();
        for (int served = 0; served < 200; served++)
        {
            // Always serves the lowest task number. If no card is left, MinBy returns null and the
            // assertion reports how far the run came.
            var card = game.TaskCards.Where(shown => shown.CustomerTask.CountsTowardsTaskLimit).MinBy(shown => shown.CustomerTask.TaskNo);
            Assert.True(card != null, $"No task after {served}.\n{game.DescribeGameState()}");
            game.CompleteTask(card);
            AssertEveryActiveTaskHasACard(game);
            // CompleteTask has waited for an idle strip, so cards that are leaving are not
            // counted. The comparison at the end uses the minimum of twenty counts, which ignores
            // short peaks, and thus shows a lasting growth.
            nodeCounts.Add(Node.AliveNodeCount);
        }

        Assert.True(game.SavedTasks.DynamicTaskEnabled);
        Assert.InRange(game.User.Level, 10, int.MaxValue);
        // The last twenty tasks need about as many nodes as tasks 120 to 140.
        Assert.InRange(nodeCounts[^20..].Min() - nodeCounts[120..140].Min(), -60, 60);
    }

    [Fact]
    public void IfOneCellIsFreeTwoTapsOnTheRewardsAreaPlaceOnlyTheNewestWonItem()
    {
        const int OlderItemLevel = 2,
            NewestItemLevel = 5;
        using var game = new HeadlessGame().StartAtBeginningOfLevel(2);
        // Won items from the start of the game would break the check for a single remaining item.
        game.User.RemoveAllWonItems();
        FillBoardExceptOneCell();
        game.User.ActiveRewards.AddRange(new WonItemEntity(BathSetId, OlderItemLevel), new WonItemEntity(BathSetId, NewestItemLevel));
        EventRaiser.RequestRewardsAreaUpdate();
        game.RunFor(1);

        TapRewardsArea();
        // The first tap has used the last free cell, so this one must neither place the older item
        // nor remove it.
        TapRewardsArea();
        // After the restart, board and rewards area come from the save, so an item that was lost
        // or doubled there would be noticed.
        game.SaveThenCrashAndWaitForTaskStrip();

        Assert.Equal(NewestItemLevel, game.Board.Items.Single(item => item.Entity.SetID == BathSetId).Entity.Level);
        Assert.Equal(OlderItemLevel, game.User.ActiveRewards.Single().Level);

        void FillBoardExceptOneCell()
        {
            // Flowers are used as filler, so that the won item is the only one of its set on the
            // board.
            while (game.Board.Grid.GetFreeCells().Count > 1)
                BoardCheats.ThrowItemToFreeCell(ItemEntityFactory.Create(new(FlowerSetId, 1), ItemOriginHistoryEntity.CreateEmpty()));
        }

        void TapRewardsArea()
        {
            game.TapNode(game.TaskStrip.RewardsAreaController!.Button.Node);
            game.RunFor(1);
        }
    }

    [Theory]
    [InlineData(2)]
    [InlineData(3)]
    public void PlayerCanActAgainWithinNineSecondsAfterTheLastTaskOfALevel(int level)
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(level);
        // One XP is missing. If the level needs 50, the player has 49, and TotalXP grows by the
        // same 49 to stay in step.
        game.User.LevelXP = XpBars.GetCurrentLevelRow(game.User)!.TotalXP - 1;
        game.User.TotalXP += game.User.LevelXP;
        // A task without XP would not complete the level, and the loop below would run into its
        // limit.
        var card = game.TaskCards.First(card => card.CustomerTask.XP > 0);
        game.PutTaskItemsOnBoard(card);

        // The time is taken after the items were put on the board, so that the preparation does
        // not count.
        var start = Time.RealSeconds;
        game.TapDoneButton(card);
        // After the level's rewards, the game shows the home screen.
        while (game.ScreenName != "home" || !game.AcceptsInput)
        {
            if (game.AcceptsInput && game.PopupName == nameof(RewardPresentationPopup))
                // A tap beside the rewards closes the popup.
                game.Tap("px:12,1300");
            game.RunFrames();
            // Checked in every frame, so a popup that never closes ends the test after 30 seconds.
            Assert.InRange(Time.RealSeconds - start, 0, 30);
        }

        Assert.Equal(level + 1, game.User.Level);
        // In less than three seconds, the player could not have seen the rewards.
        Assert.InRange(Time.RealSeconds - start, 3, 9);
    }

    /// <summary>
    /// Compares sorted task numbers, because the strip has an order of its own. A missing card
    /// fails as well as a superfluous or doubled one.
    /// </summary>
    private static void AssertEveryActiveTaskHasACard(HeadlessGame game) =>
        Assert.Equal(
            game.SavedTasks.ActiveTasks.Select(task => task.TaskNo).Order(),
            game.TaskCards.Select(card => card.CustomerTask.TaskNo).Order()
        );
}
