namespace RibbonRoom;

/// <summary>Shows the publisher's mark, behind which the whole start goes on.</summary>
public sealed class CompanySplashController : Component
{
    protected override void OnStart() => GoOn().Forget();

    private async Task GoOn()
    {
        // The mark is seen first, and once more if the window was still opening: the frames that follow are long.
        await Async.Frames(2, Life);
        await Async.Until(() => GameBoot.Reading.IsCompleted, Life);
        DateCheats.ReadOffsets();
        DateUtils.SetFirstMillisecond();
        Localizer.Instance.Initialize();
        Node.Add<ConfigStarter>();
        await GameScene.Load(GameScene.SplashSceneIndex);
    }
}
