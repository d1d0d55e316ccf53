/*
 * Plays twenty minutes of game time with a mix of random taps and useful actions, then checks in
 * the log that no counter had to be corrected. The limit for input blocks is set before the first
 * tap, so it applies to the whole run. The random numbers have a fixed seed.
 */
namespace Tests.RewardFxTests;

public sealed class RandomTapTests : RewardTestBase
{
    private readonly Random _random = new(8);

    [Fact]
    public void RandomTapsNeverBlockTheInputForLongOrFalsifyTheCounters()
    {
        Game.ThrowOnLongInputBlocks(maxSeconds: 10);

        // Between two actions, 1 to 11 frames pass, so taps can also hit running animations.
        for (double end = Time.GameSeconds + 20 * 60; Time.GameSeconds < end; Game.RunFrames(_random.Next(1, 12), 0.1f))
        {
            // Random taps alone would hardly ever earn a reward.
            if (_random.Next(3) == 0)
                Game.Tap(new Vector2(_random.Next(1125), _random.Next(2436)));
            else
                PerformActionTowardsNextReward();
        }

        // Below the second level, the player would have earned too few rewards for this test.
        Assert.True(User.Level >= 2, Game.DescribeGameState());
        // The game logs this when it corrects a wrong counter.
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));
    }

    private void PerformActionTowardsNextReward()
    {
        // At zero energy, only about one action in twenty refills it, so the game is also played
        // without energy.
        if (User.Energy == 0 && _random.Next(20) == 0)
            User.ChangeEnergy(100);
        if (Game.PopupName != "none")
            Game.Tap(HeadlessEngine.FindVisibleNode("CloseButton") is null ? "px:560,2200" : "CloseButton");
        else if (Game.ScreenName == "home")
            Game.Tap("px:850,2230");
        else if (HeadlessEngine.FindVisibleNode("DoneButton") is not null)
            Game.Tap("DoneButton");
        else if (!TryMergeItems() && Game.Board.Items.Where(item => item.IsSpawner()).ToList() is [_, ..] spawners)
            Game.Tap(GetScreenPosition(spawners[_random.Next(spawners.Count)]));
    }

    private bool TryMergeItems()
    {
        // Items that customers want are kept out of the merges, so that tasks can be completed.
        var wanted = CurrentGame
            .TaskStrip!.Row.TaskCards.SelectMany(card => card.CustomerTask.SplitIntoSingleItemGoals())
            .Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}")
            .ToList();
        var open = Game.Board.Items.Where(item => !item.Entity.IsBoxed && !item.GetCell().CellEntity.IsLocked).ToList();
        // A pair occurs in both orders if both items may move. The partner only has to be open.
        var pairs = open.Where(item => item.Entity.IsMovable() && !wanted.Contains(item.Entity.ToString()))
            .SelectMany(item => open.Where(other => other != item && other.Entity.ToString() == item.Entity.ToString()), (a, b) => (a, b))
            .ToList();
        // Gives up one time in three even if a merge is possible, so that spawners are tapped too.
        if (pairs.Count == 0 || _random.Next(3) == 0)
            return false;
        var (item, partner) = pairs[_random.Next(pairs.Count)];
        Game.Drag(GetScreenPosition(item), GetScreenPosition(partner), 0.05f);
        return true;
    }

    private static Vector2 GetScreenPosition(ItemController item) => Camera.WorldToScreen(item.Node.WorldPosition);
}
