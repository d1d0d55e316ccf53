namespace Tests.RewardFxTests;

public sealed class RestlessPlayerTests : RewardGame
{
    private readonly Random _whim = new(8);

    [Fact]
    public void Twenty_minutes_of_taps_never_block_the_input_for_long_nor_leave_a_counter_behind()
    {
        Game.LimitInputBlocks(10);

        for (double end = Time.GameSeconds + 20 * 60; Time.GameSeconds < end; Game.RunFrames(_whim.Next(1, 12), 0.1f))
        {
            // Blind taps alone would hardly ever earn a reward.
            if (_whim.Next(3) == 0)
                Game.Tap(new Vector2(_whim.Next(1125), _whim.Next(2436)));
            else
                Play();
        }

        Assert.True(User.Level >= 2, Game.DescribeState());
        Assert.DoesNotContain(Game.LogMessages, message => message.Contains("Counters reloaded"));
    }

    private void Play()
    {
        if (User.Energy == 0 && _whim.Next(20) == 0)
            User.ChangeEnergy(100);
        if (Game.PopupName != "none")
            Game.Tap(HeadlessEngine.FindVisibleNode("CloseButton") is null ? "px:560,2200" : "CloseButton");
        else if (Game.ScreenName == "home")
            Game.Tap("px:850,2230");
        else if (HeadlessEngine.FindVisibleNode("DoneButton") is not null)
            Game.Tap("DoneButton");
        else if (!Merge() && Game.Board.Items.Where(item => item.IsSpawner()).ToList() is [_, ..] spawners)
            Game.Tap(OnScreen(spawners[_whim.Next(spawners.Count)]));
    }

    private bool Merge()
    {
        var wanted = Game
            .Board.GetBoardTaskController()!
            .TaskCards.SelectMany(card => card.BoardTaskItem.GetSingleItemGoals())
            .Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}")
            .ToList();
        var open = Game.Board.Items.Where(item => !item.Entity.IsBoxed && !item.GetCell().CellEntity.IsLocked).ToList();
        var pairs = open.Where(item => item.Entity.IsMovable() && !wanted.Contains(item.Entity.ToString()))
            .SelectMany(item => open.Where(other => other != item && other.Entity.ToString() == item.Entity.ToString()), (a, b) => (a, b))
            .ToList();
        if (pairs.Count == 0 || _whim.Next(3) == 0)
            return false;
        var (item, partner) = pairs[_whim.Next(pairs.Count)];
        Game.Drag(OnScreen(item), OnScreen(partner), 0.05f);
        return true;
    }

    private static Vector2 OnScreen(ItemController item) => Camera.WorldToScreen(item.Node.WorldPosition);
}
