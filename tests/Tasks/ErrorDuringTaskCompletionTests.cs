/*
 * Provokes errors while a task is completed and checks what the player has afterwards. One test
 * lets event receivers throw and expects the same possessions as without them; the others let
 * saving or the choice of the next tasks fail and expect the state from before the tap. The
 * expected error text is set before the error is provoked, and the tests with a failed tap also
 * check that an error was logged, as they would otherwise pass without any failure.
 */
namespace Tests.TasksTests;

/// <summary>An error in the game's own code costs the player nothing, and grants nothing twice.</summary>
public sealed class ErrorDuringTaskCompletionTests
{
    private const string ErrorText = "error of this test";

    [Fact]
    public void ALevelUpGrantsTheSameIfReceiversOfItsEventsThrow()
    {
        var undisturbed = CompleteLevelAndCountPossessions(_ => { });
        var disturbed = CompleteLevelAndCountPossessions(game =>
        {
            game.ExpectedErrorText = ErrorText;
            EventBus.Register(new ThrowingReceiver());
        });
        Assert.Equal(undisturbed, disturbed);
    }

    /// <summary>
    /// The restart before the reading makes this a comparison of what was saved, not of what was in
    /// memory. The won items are sorted, so their order makes no difference.
    /// </summary>
    private static string CompleteLevelAndCountPossessions(Action<HeadlessGame> prepare)
    {
        using var game = StartBeforeLastTaskOfLevel();
        prepare(game);
        game.CompleteTask(game.TaskCards[0]);
        game.Restart();
        var wonItems = game.User.ActiveRewards.Select(item => $"{item.SetID}_{item.Level}").Order(StringComparer.Ordinal);
        return $"{game.User.Level} {game.User.TotalXP} {game.User.Coin} {game.User.Gem} {game.User.Energy} {string.Join(' ', wonItems)}";
    }

    [Fact]
    public void AFailedLevelUpLeavesTheCheckMarksOnRequiredItems()
    {
        using var game = StartBeforeLastTaskOfLevel();
        game.ExpectedErrorText = ErrorText;
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        int markedItemCount = CountMarkedItems();
        // With no marks at the start, the equality at the end would prove nothing.
        Assert.NotEqual(0, markedItemCount);

        var savePlayer = CurrentGame.SavePlayer;
        // Fails only while a level-up is pending; other saves still reach the real method. The
        // error thus strikes in the middle of the level-up.
        CurrentGame.SavePlayer = () =>
        {
            if (game.User.IsLevelUpPending())
                throw new InvalidOperationException(ErrorText);
            savePlayer!();
        };
        game.TapNode(card.DoneButton.Node);
        game.RunFor(3);
        Assert.NotEmpty(game.LoggedExpectedErrors);
        Assert.False(game.User.IsLevelUpPending());
        Assert.Equal(markedItemCount, CountMarkedItems());

        int CountMarkedItems() => game.Board.Items.Count(item => item.Parts.Find<ItemCheckMarkView>() != null);
    }

    private static HeadlessGame StartBeforeLastTaskOfLevel()
    {
        const int XpBeforeLastTaskOfLevel = 49;
        // Both values rise by the same 49, so that the total stays in step with the level's own
        // count.
        var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        (game.User.LevelXP, game.User.TotalXP) = (XpBeforeLastTaskOfLevel, game.User.TotalXP + XpBeforeLastTaskOfLevel);
        return game;
    }

    [Fact]
    public void ATaskThatCannotBeCompletedChangesNothingAndCanBeCompletedAgain()
    {
        using var game = new HeadlessGame().StartAtBeginningOfLevel(3);
        game.ExpectedErrorText = nameof(NullReferenceException);
        var card = game.TaskCards[0];
        game.PutTaskItemsOnBoard(card);
        var (coinsBefore, coinReward) = (game.User.Coin, card.CustomerTask.CoinReward);
        var itemsBefore = GetItemsOnBoard();

        // The next tasks are chosen while the completed task is saved.
        var taskList = game.Board.Session.DesignedTasks.TaskList;
        // The null entry causes a NullReferenceException when the next tasks are chosen, which is
        // after the completion has begun. Coins and items must therefore be put back.
        taskList.Add(null!);
        game.TapNode(card.DoneButton.Node);
        game.RunFor(3);
        Assert.NotEmpty(game.LoggedExpectedErrors);
        Assert.Equal(coinsBefore, game.User.Coin);
        Assert.Equal(itemsBefore, GetItemsOnBoard());

        // With the cause gone, the same card must work again and pay its reward exactly once.
        taskList.Remove(null!);
        game.TapDoneButton(card);
        game.WaitForIdleTaskStrip();
        Assert.Equal(coinsBefore + coinReward, game.User.Coin);
        Assert.NotEqual(itemsBefore, GetItemsOnBoard());

        // Copies the items into a new list, so a later change of the board does not alter an
        // earlier result. Lists are compared item by item, in order.
        List<ItemInfo> GetItemsOnBoard() => [.. game.Board.Items.Select(item => item.Entity.ToItemInfo())];
    }

    /// <summary>
    /// Throws the same text for all four events, so that the one expected error text covers them.
    /// </summary>
    private sealed class ThrowingReceiver
        : IEventReceiver<PlayerDataEvents.CurrencyChanged>,
            IEventReceiver<PlayerDataEvents.PlayerOrEventLevelIncreased>,
            IEventReceiver<CustomerTaskEvents.CustomerTaskCompleted>,
            IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
    {
        public void OnEvent(PlayerDataEvents.CurrencyChanged e) => throw new InvalidOperationException(ErrorText);

        public void OnEvent(PlayerDataEvents.PlayerOrEventLevelIncreased e) => throw new InvalidOperationException(ErrorText);

        public void OnEvent(CustomerTaskEvents.CustomerTaskCompleted e) => throw new InvalidOperationException(ErrorText);

        public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => throw new InvalidOperationException(ErrorText);
    }
}
