namespace Tests.MetaTests;

/// <summary>A player at home with coins to spend, and the short cuts that the makeover's tests share.</summary>
public abstract class MakeoverTest : IDisposable
{
    protected const int Purse = 1000;

    protected PlayedGame Game { get; } = new PlayedGame().Start();
    protected UserEntity User => Game.User;
    protected MetaEntity Meta => Game.Master.BoardEntity.Meta;
    protected static HomeUIController Home => SceneController.Instance!.MetaContextService!.HomeUIController;
    protected static Figure Heroine => Home.SpineCharacterController.CurrentCharacterItem!.SkeletonGraphic;

    /// <summary>The room of her story, or the sunny one.</summary>
    protected static string? RoomAtHome =>
        Home.SceneBackgroundAnimation.Node.Active ? Home.SceneBackgroundAnimation.Data?.Name : Home.SceneBackground.Sprite?.Name;

    public virtual void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static bool Sees(string path) => Bench.Visible(path) != null;

    protected int PriceOf(int level, int taskNo) => Game.Master.MainBoardData.MetaData.GetMetaTaskItem(level, taskNo)!.CoinAmount;

    protected void Arrange(int level, int tasksDone, int coins = Purse)
    {
        User.ChangeCoin(coins - User.Coin);
        Game.SkipMakeoverTo(level, tasksDone);
        GoHome();
    }

    protected void GoHome()
    {
        Settle();
        if (Game.ScreenName != "home")
            Back();
    }

    protected void Crash()
    {
        Game.Kill();
        Game.Start();
        GoHome();
    }

    protected void Back()
    {
        Game.PressKey(Key.Escape);
        Settle();
    }

    /// <summary>Taps each place, and waits until all that follows has given the input back.</summary>
    protected void Tap(params string[] places)
    {
        foreach (var place in places)
        {
            Game.Tap(place);
            Settle();
        }
    }

    protected void Settle()
    {
        var freeFrames = 0;
        Game.StepUntil(() => (freeFrames = Game.TakesInput && !Game.Master.IsAnimating() ? freeFrames + 1 : 0) > 55);
    }
}
