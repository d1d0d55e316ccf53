using static Tests.ItemCodes;

namespace Tests.TasksTests;

/// <summary>All customers on the strip can be served, and their coins are enough for a makeover.</summary>
public sealed class FastTapTests : IDisposable
{
    private const float SecondsBeforeMakeoverIcon = 3;
    private const int LowestItemLevel = 6;

    private readonly HeadlessGame _game = new HeadlessGame().StartAtBeginningOfLevel(3);

    public FastTapTests()
    {
        _game.CallCheat("ResetRewardsArea");
        _game.User.ChangeCoins(GetPriceOfMakeover() - 1 - _game.User.Coin);
        // Each customer wants an item that no other customer needs, not even the next ones.
        foreach (var (index, card) in _game.TaskCards.Index())
        {
            card.CustomerTask.SetGoals([new(MakeupSetId, LowestItemLevel + index, 1)]);
            _game.PutTaskItemsOnBoard(card);
        }
        ScrollTo(null);
    }

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.5f)]
    [InlineData(0.7f)]
    public void TapsOnTheSamePlaceServeAllCustomersOneAfterTheOther(float secondsBetweenTaps)
    {
        var place = GetPlaceOfDoneButton(_game.TaskCards[0]);
        var tasks = _game.TaskCards.ConvertAll(card => card.CustomerTask);
        List<CustomerTask> servedTasks = [];
        for (int tap = 0; tap < 60 && servedTasks.Count < tasks.Count; tap++)
        {
            _game.Tap(place);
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

    [Fact]
    public void MakeoverIconWaitsUntilThePlayerRests()
    {
        _game.TapDoneButton(_game.TaskCards[0]);
        _game.WaitForIdleTaskStrip();
        _game.Tap(new Vector2(560, 2400));
        _game.RunFor(SecondsBeforeMakeoverIcon - 0.5f);
        Assert.False(IsMakeoverIconVisible());
        _game.RunFor(1);
        Assert.True(IsMakeoverIconVisible());
    }

    [Fact]
    public void TapOnTheMovingCardsServesTheCustomerWhoStoodThere()
    {
        var (first, second, third) = (_game.TaskCards[0], _game.TaskCards[1], _game.TaskCards[2]);
        var placeOfSecond = GetPlaceOfDoneButton(second);
        _game.TapDoneButton(first);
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

        _game.TapDoneButton(third);
        _game.WaitForIdleTaskStrip();
        Assert.Equal(offset, _game.TaskStrip.ScrollView.ScrollOffset.X);

        _game.TapDoneButton(fourth);
        _game.WaitForIdleTaskStrip();
        Assert.Equal(0, _game.TaskStrip.ScrollView.ScrollOffset.X);
    }

    private int GetPriceOfMakeover() =>
        _game.Board.BoardData.MakeoverData!.GetActiveTasks(_game.Board.PlayerSave.Meta).Min(makeover => makeover.CoinAmount);

    private static bool IsMakeoverIconVisible() => Node.Root.GetComponentInChildren<RewardsAreaAndMakeoverIcon>()!.IsMakeoverIconVisible;

    private static Vector2 GetPlaceOfDoneButton(TaskCardController card) => Camera.WorldToScreen(card.DoneButton.Node.WorldPosition);

    private static bool IsUnderPointer(TaskCardController card, Vector2 place) =>
        Pointer.HitTest(place)?.IsSelfOrDescendantOf(card.DoneButton.Node) == true;

    private void ScrollTo(TaskCardController? card)
    {
        EventBus<CustomerTaskEvents.ScrollToTaskStripEntry>.Raise(new(card?.Node));
        _game.RunFor(1);
    }
}
