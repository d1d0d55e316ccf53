namespace VevazAzovaz.Startup;

/// <summary>Shows the publisher's mark while the texts are read.</summary>
public sealed class TavrelSplashController : Component
{
    private const float ShownSeconds = 0.6f;

    public Node Logo = null!;

    protected override void OnCreate()
    {
        DateUtils.SetFirstMillisecond();
        Localizer.Instance.Initialize();
        Logo.SetScale(0.6f);
        // Setting up the remote configuration is the longest single step of a cold start; it fits into the logo's still moment.
        Logo.ScaleTo(1, 0.35f).With(Ease.OutBack).OnComplete(() => Node.Add<VeskInjector>());
        Tween.After(ShownSeconds, () => GameScene.Load(GameScene.SplashSceneIndex).Forget(), Node);
    }
}
