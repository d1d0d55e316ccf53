namespace RibbonRoom;

/// <summary>Shows the publisher's mark, behind which the whole start goes on.</summary>
public sealed class CompanySplashController : Component
{
    protected override void OnStart() => LoadSplashScene().FireAndForget();

    private async Task LoadSplashScene()
    {
        // The mark is seen first, and once more if the window was still opening: the frames that follow are long.
        await Async.WaitForFrames(2, DestroyToken);
        await Async.WaitUntil(() => GameBoot.ContentPreloading.IsCompleted, DestroyToken);
        DateCheats.LoadClockOffsets();
        DateUtils.RecordGameStartTime();
        Localizer.Instance.Initialize();
        Node.AddComponent<ConfigStarter>();
        await GameScene.Load(GameScene.SplashSceneIndex);
    }
}
