namespace VevazAzovaz.Sdk;

/// <summary>Stands for ads, analytics and attribution. The desktop has none of them, so none keeps a start waiting.</summary>
public sealed partial class SDKController
    : BaseSubscriber,
        IEventReceiver<SDKEvents.ShowRewarded>,
        IEventReceiver<SDKEvents.SaveAnalyticsEntity>
{
    /// <summary>Exists from the splash scene on.</summary>
    public static SDKController? Instance { get; private set; }

    public bool IsStarted { get; private set; }

    public long SdkInitStartTime { get; private set; }

    public AnalyticsEntity? AnalyticsEntity => VeskClient.AnalyticsEntity;

    public FirebaseController FirebaseController { get; private set; } = null!;

    public MediationSDKController MediationSDKController => MediationSDKController.Instance;

    public bool IsTester() => VeskClient.IsTester();

    public bool IsInterstitialDisabled() => true;

    public long GetLastServerTime() => AnalyticsEntity?.GetLastServerTime() ?? 0;

    public void InitializeThirdPartySdks()
    {
        SdkInitStartTime = DateUtils.CurrentMillisecond();
        // The desktop knows no advertising id. Testers are listed by this one.
        VeskClient.SetIDFA(Device.Id);
        FirebaseController.Initialize(AnalyticsEntity).Forget();
        NotificationManager.Instance.Initialize();
    }

    public void OnEvent(SDKEvents.ShowRewarded e) => MediationSDKController.ShowRewarded(e.Trigger);

    public void OnEvent(SDKEvents.SaveAnalyticsEntity e) => VeskClient.SaveAnalyticsEntity();

    protected override void OnCreate()
    {
        base.OnCreate();
        Instance = this;
        Node.Persistent = true;
        FirebaseController = Node.Add<FirebaseController>();
        Node.Add<PerformanceController>();
    }

    protected override void OnStart() => IsStarted = true;

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Instance = null;
    }
}
