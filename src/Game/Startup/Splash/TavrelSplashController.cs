namespace VevazAzovaz.Startup;

/// <summary>Shows the publisher's mark, behind which the whole start goes on.</summary>
public sealed class TavrelSplashController : Component
{
    protected override void OnStart() => GoOn().Forget();

    private async Task GoOn()
    {
        // The mark is seen first: the frames that follow are long.
        await Async.NextFrame(Life);
        DateUtils.SetFirstMillisecond();
        Localizer.Instance.Initialize();
        Node.Add<VeskInjector>();
        await GameScene.Load(GameScene.SplashSceneIndex);
    }
}
