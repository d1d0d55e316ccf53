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
        Logo.ScaleTo(1, 0.4f).With(Ease.OutBack);
        Tween.After(ShownSeconds, () => GameScene.Load(GameScene.SplashSceneIndex).Forget(), Node);
    }
}
