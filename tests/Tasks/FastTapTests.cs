/*
 * Taps customer cards in a headless game at different speeds and checks who gets served, how the
 * strip moves and when the makeover icon shows. The constructor gives each test the same start: a
 * level 3 game, a balance one coin below the cheapest makeover and a strip whose customers can all
 * be served. The tests turn the position of a done button into a screen place and tap there again
 * after the cards have moved, so the movement decides what lies under the finger. RunFor and
 * RunUntil let the time between taps pass.
 */
using static Tests.ItemCodes;

namespace Tests.TasksTests;

/// <summary>All customers on the strip can be served, and their coins are enough for a makeover.</summary>
public sealed class FastTapTests : IDisposable
{
    private const float SecondsBeforeMakeoverIcon = 3;
    private const int LowestItemLevel = 6;

    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so every case gets its own
    /// game.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().StartAtBeginningOfLevel(3);

    public FastTapTests()
    {
        _game.CallCheat("ResetRewardsArea");
        // Sets the balance to one coin below the price. With a price of 100 and 30 coins, the
        // change is 69 and the balance 99, so a single further coin makes the makeover affordable.
        _game.User.ChangeCoins(GetPriceOfMakeover() - 1 - _game.User.Coin);
        // Each customer wants an item that no other customer needs, not even the next ones.
        foreach (var (index, card) in _game.TaskCards.Index())
        {
            // The wanted level grows with the index, 6 for the first card and 7 for the second, so
            // the item put on the board for one card cannot satisfy another.
            card.CustomerTask.SetGoals([new(MakeupSetId, LowestItemLevel + index, 1)]);
            _game.PutTaskItemsOnBoard(card);
        }
        // PutTaskItemsOnBoard has scrolled the strip to one card after the other, so it is
        // scrolled once more, without a target card, before a test reads the places of buttons.
        ScrollTo(null);
    }

    public void Dispose() => _game.Dispose();

    /// <summary>
    /// The second tap calls the next customer. From then on, each tap serves somebody, unless it follows the last customer too soon.
    /// </summary>
    [Theory]
    [InlineData(0.3f, 2)]
    [InlineData(0.5f, 1)]
    [InlineData(0.7f, 1)]
    [InlineData(1.2f, 1)]
    public void TapsOnTheSamePlaceServeAllCustomersOneAfterTheOther(float secondsBetweenTaps, int tapsPerCalledCustomer)
    {
        var place = GetPlaceOfDoneButton(_game.TaskCards[0]);
        var tasks = _game.TaskCards.ConvertAll(card => card.CustomerTask);
        // With four customers this is 2 + 3 * 1 = 5, or 2 + 3 * 2 = 8 for the fastest taps, which
        // need two taps per further customer. It bounds the loop, so a strip that stops answering
        // fails the test instead of hanging it.
        int maxTapCount = 2 + (tasks.Count - 1) * tapsPerCalledCustomer;
        List<CustomerTask> servedTasks = [];
        for (int tap = 0; tap <= maxTapCount && servedTasks.Count < tasks.Count; tap++)
        {
            _game.Tap(place);
            // A task counts as served once it has left the active tasks of the save. Appending
            // just the new ones records the order of serving, which is later compared with the
            // order of the cards.
            servedTasks.AddRange(tasks.Except(_game.SavedTasks.ActiveTasks).Except(servedTasks));
            Assert.False(IsMakeoverIconVisible());
            _game.RunFor(secondsBetweenTaps);
        }
        Assert.Equal(tasks, servedTasks);

        // The makeover icon does not appear under the finger.
        for (int tap = 0; tap < 10; tap++)
        {
            _game.Tap(place);
            Assert.Equal("none", _game.PopupName);
            _game.RunFor(secondsBetweenTaps);
        }
    }

    /// <summary>
    /// The called customer is the right neighbour of the served one, but after card 3 it is card 2,
    /// the left neighbour.
    /// </summary>
    [Theory]
    [InlineData(0, 1)]
    [InlineData(1, 2)]
    [InlineData(3, 2)]
    public void SecondTapCallsTheNextCustomerToTheSamePlaceButDoesNotServeThem(int indexOfServedCard, int indexOfCalledCard)
    {
        // Both cards are picked before the first tap, because the indexes can point to other cards
        // once somebody has been served.
        var (served, called) = (_game.TaskCards[indexOfServedCard], _game.TaskCards[indexOfCalledCard]);
        ScrollTo(served);
        var place = GetPlaceOfDoneButton(served);
        _game.TapDoneButton(served);
        // The pause keeps the next tap from being a double click, which would not call anybody.
        _game.RunFor(0.5f);

        _game.Tap(place);
        _game.RunFor(0.6f);
        Assert.True(IsUnderPointer(called, place));
        // The rewards that land beside the cards do not move them.
        _game.RunFor(1.5f);
        Assert.True(IsUnderPointer(called, place));
        Assert.False(called.IsCompleted);

        // After a rest, the strip has its usual order and position again.
        _game.RunFor(5);
        Assert.InRange(_game.TaskStrip.ScrollView.ScrollOffset.X, 0, _game.TaskStrip.ScrollView.MaxScrollOffset.X);
        Assert.Equal(_game.TaskCards.OrderBy(card => card.GetSortOrder()), _game.TaskCards);
        // TapDoneButton asserts that the card is completed, so this also proves that the strip
        // serves customers normally again.
        _game.TapDoneButton(_game.TaskCards[0]);
    }

    [Fact]
    public void DoubleClickServesOnlyOneCustomerAndDoesNotHurryThem()
    {
        var (first, second) = (_game.TaskCards[0], _game.TaskCards[1]);
        var place = GetPlaceOfDoneButton(first);
        _game.TapDoneButton(first);
        _game.RunFor(0.1f);
        _game.Tap(place);
        _game.RunFor(1);
        // A hurried customer would already be fading out after this second.
        Assert.Equal(1, first.CardContentGroup.Alpha);
        _game.RunFor(4);
        Assert.False(second.IsCompleted);
    }

    [Fact]
    public void CustomersKeepTheirOrderWhileThePlayerServesThem()
    {
        var (first, last) = (_game.TaskCards[0], _game.TaskCards[^1]);
        var itemOfLast = last.CustomerTask.SplitIntoSingleItemGoals()[0].ToSavedItem();
        // Without this item the last customer is not ready. No other customer wants it, so the
        // rest of the strip stays ready.
        _game.Board.Placer.RemoveItemsWhere(item => item.Entity.ToItemInfo() == itemOfLast);
        _game.RunFor(1);
        var place = GetPlaceOfDoneButton(first);
        _game.TapDoneButton(first);
        _game.RunFor(0.4f);
        _game.Tap(place);
        var order = _game.TaskCards;
        // Its reward would move this customer to the front.
        last.CustomerTask.CoinReward = 1000;
        BoardCheats.ThrowItemToFreeCell(ItemEntityFactory.Create(itemOfLast, ItemOriginHistoryEntity.CreateEmpty()));
        // The strip is usually sorted when a new customer has arrived.
        _game.RunUntil(() => _game.TaskCards.Except(order).Any());
        _game.RunFor(0.2f);
        Assert.True(last.AreGoalsSatisfied);
        // Intersect yields the cards in their current order and drops new ones, so this fails if a
        // card of the earlier order has moved or left.
        Assert.Equal(order, _game.TaskCards.Intersect(order));

        _game.RunFor(4);
        // Once the player rests, the strip is sorted and the ready customer with the reward of
        // 1000 coins comes first.
        Assert.Same(last, _game.TaskCards[0]);
    }

    [Fact]
    public void MakeoverIconWaitsUntilThePlayerRests()
    {
        _game.TapDoneButton(_game.TaskCards[0]);
        _game.WaitForIdleTaskStrip();
        // This tap starts the wait anew: the icon must still be hidden 2.5 seconds later and
        // visible after 3.5 seconds.
        _game.Tap(new Vector2(560, 2400));
        _game.RunFor(SecondsBeforeMakeoverIcon - 0.5f);
        Assert.False(IsMakeoverIconVisible());
        _game.RunFor(1);
        Assert.True(IsMakeoverIconVisible());
    }

    [Fact]
    public void TapsAfterTheLastRewardItemHitNothing()
    {
        // Adds the one coin that the constructor left missing, so the makeover is affordable while
        // the reward items are still waiting.
        _game.User.ChangeCoins(1);
        _game.CallCheat("SpawnItem", $"ItemSet={MakeupSetId}", "ItemLevel=1", "SpawnItemCount=2");
        _game.RunFor(5);
        Assert.True(IsMakeoverIconVisible());
        var rewardsArea = _game.TaskStrip.RewardsAreaController!;
        var place = Camera.WorldToScreen(rewardsArea.Button.Node.WorldPosition);
        // Eight taps are more than the two spawned items need, so the later ones land where the
        // button used to be and must not open anything.
        for (int tap = 0; tap < 8; tap++)
        {
            _game.Tap(place);
            _game.RunFor(0.4f);
            Assert.Equal("none", _game.PopupName);
        }
        Assert.Empty(rewardsArea.GetRewardsAreaItems());
        _game.RunFor(1);
        Assert.False(rewardsArea.TakesSpaceOnStrip);
    }

    [Fact]
    public void TapOnTheMovingCardsServesTheCustomerWhoStoodThere()
    {
        var (first, second, third) = (_game.TaskCards[0], _game.TaskCards[1], _game.TaskCards[2]);
        var placeOfSecond = GetPlaceOfDoneButton(second);
        _game.TapDoneButton(first);
        // Stops while the strip is moving, at the moment when the third card's button has reached
        // the old place of the second one. The tap must still go to the second customer.
        _game.RunUntil(() => IsUnderPointer(third, placeOfSecond));

        _game.Tap(placeOfSecond);

        Assert.True(second.IsCompleted);
        Assert.False(third.IsCompleted);
    }

    [Fact]
    public void StripScrollsToTheFirstReadyCustomerOnlyIfNoneIsVisible()
    {
        var (third, fourth) = (_game.TaskCards[2], _game.TaskCards[3]);
        ScrollTo(fourth);
        float offset = _game.TaskStrip.ScrollView.ScrollOffset.X;
        Assert.True(offset > 0);

        // The fourth customer is ready and stays visible, so the strip has no reason to scroll.
        // After the fourth is served too, the first ready one is out of view and the offset
        // returns to 0.
        _game.TapDoneButton(third);
        _game.WaitForIdleTaskStrip();
        Assert.Equal(offset, _game.TaskStrip.ScrollView.ScrollOffset.X);

        _game.TapDoneButton(fourth);
        _game.WaitForIdleTaskStrip();
        Assert.Equal(0, _game.TaskStrip.ScrollView.ScrollOffset.X);
    }

    /// <summary>
    /// Takes the cheapest of the active makeovers. Min throws if there is none.
    /// </summary>
    private int GetPriceOfMakeover() =>
        _game.Board.BoardData.MakeoverData!.GetActiveTasks(_game.Board.PlayerSave.Meta).Min(makeover => makeover.CoinAmount);

    private static bool IsMakeoverIconVisible() => Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()!.IsMakeoverIconVisible;

    private static Vector2 GetPlaceOfDoneButton(TaskCardController card) => Camera.WorldToScreen(card.DoneButton.Node.WorldPosition);

    /// <summary>
    /// If nothing is hit, the comparison with true turns the null into false.
    /// </summary>
    private static bool IsUnderPointer(TaskCardController card, Vector2 place) =>
        Pointer.HitTest(place)?.IsSelfOrDescendantOf(card.DoneButton.Node) == true;

    private void ScrollTo(TaskCardController? card)
    {
        _game.TaskStrip.ScrollToEntry(card?.Node);
        _game.RunFor(1);
    }
}
