namespace RibbonRoom;

/// <summary>Shows the publisher's logo while the game starts.</summary>
public sealed class CompanySplashController : Component
{
    protected override void OnStart() => LoadSplashScene().FireAndForget();

    private async Task LoadSplashScene()
    {
        // Waits until the logo is visible, because the next frames take long. It takes two frames, because the window may still be opening
        // during the first.
        await Async.WaitForFrames(2, DestroyToken);
        await Async.WaitUntil(() => GameBoot.ContentPreloadTask.IsCompleted, DestroyToken);
        ClockCheats.LoadClockOffsets();
        DateUtils.SetSplashScreenStartTimeToNow();
        Localizer.Instance.Initialize();
        Node.AddComponent<ConfigClientStarter>();
        await GameScenes.LoadScene(GameScenes.SplashSceneIndex);
    }
}
