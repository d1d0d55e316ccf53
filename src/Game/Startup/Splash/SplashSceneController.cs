/*
 * Runs startup as a chain that begins in OnStart. InitializeScene creates the controllers and
 * waits for them, LoadFirstScene waits for the config and chooses between an update dialog, a
 * message dialog and the main scene, and OpenFirstScene waits for the content and the init
 * response before it loads. If a dialog is shown, the chain ends there, and the OpenFirstScene
 * event is what enters the last step again.
 */
namespace RibbonRoom;

/// <summary>Creates the long-lived controllers, starts the initialisation, and loads the main scene when all is ready.</summary>
public sealed class SplashSceneController : BaseSubscriber, IEventReceiver<CanvasEvent.OpenFirstScene>
{
    private const float MaxConfigFetchTime = 10;

    public Node Dialogs = null!;

    private bool _firstSceneLoadStarted;

    private static MasterController Master => MasterController.Instance;

    /// <summary>Whether the remote dialog is due, which counts as one showing of it.</summary>
    public static bool ShowSplashDialog(SplashDialogConfig? splashDialog)
    {
        // The pattern also rejects null. With retry = 2 the saved count goes 0, 1, 2: the first
        // two calls return true, the third returns false and leaves the count alone.
        if (splashDialog is not { retry: > 0 } || string.IsNullOrWhiteSpace(splashDialog.attribute))
            return false;
        var shown = ConfigClient.GetConfigPrefInt(splashDialog.attribute);
        if (shown >= splashDialog.retry)
            return false;
        ConfigClient.SetConfigPrefInt(splashDialog.attribute, shown + 1);
        return true;
    }

    public void OnEvent(CanvasEvent.OpenFirstScene e) => OpenFirstScene().Forget();

    protected override void OnStart() => InitializeScene().Forget();

    private async Task InitializeScene()
    {
        // The online logic reads its group when it is created.
        OnlineLogicAbController.Initialize();
        new Node(nameof(OnlineLogicController)).Add<OnlineLogicController>();
        Views.Create(nameof(MasterController));
        await Async.NextFrame(Life);
        new Node(nameof(SDKController)).Add<SDKController>();
        await Async.Until(() => Master.IsStarted && SDKController.Instance is { IsStarted: true }, Life);

        Master.SplashScreen.Open();
        // Not awaited, so the config wait runs alongside it. OpenFirstScene later waits for
        // InitRequestResponded.
        Master.Initialize().Forget();
        await LoadFirstScene();
    }

    private async Task LoadFirstScene()
    {
        // Goes on after 10 seconds even if the features are not activated, and then uses whatever
        // values RemoteFeatures holds.
        await Async.Until(() => ConfigClient.FeaturesActivated, MaxConfigFetchTime, Life);
        LogManager.Log("VeskClient Main config Is Responded : " + ConfigClient.FeaturesActivated);

        var config = RemoteFeatures.Main.Value;
        SplashSceneData.RememberConceptSplash(config.use_concept_splash, config.concept_splash);
        if (config.IsUpdatePresent() || config.IsForceUpdatePresent())
        {
            Views
                .Create<UpdateRequiredPopup>(nameof(UpdateRequiredPopup), Dialogs)
                .Initialize(config.IsForceUpdatePresent(), config.update_desc);
            Master.SplashScreen.HideStatusTexts();
            return;
        }

        var dialog = RemoteFeatures.SplashDialog.Value;
        // Being online is tested first, because ShowSplashDialog counts a showing and an offline
        // start must not use one up.
        if (Device.IsOnline && ShowSplashDialog(dialog))
            Views.Create<SplashScreenMessagePopup>(nameof(SplashScreenMessagePopup), Dialogs).Initialize(dialog!);
        else
            await OpenFirstScene();
    }

    private async Task OpenFirstScene()
    {
        Master.SessionFunnelController.SetGameStatus(GameSessionStatus.MainSceneWaitAddressable, GameStatusState.Start);
        if (!Master.InitRequestResponded)
            LogManager.LogToAll("Waiting init response");
        await Async.Until(() => Master.GetContentStatus() == ContentStatus.Valid && Master.InitRequestResponded, Life);
        Master.SessionFunnelController.SetGameStatus(GameSessionStatus.MainSceneWaitAddressable, GameStatusState.Finish);

        // Tested after the wait, so that of several calls waiting at once only the first to get
        // here loads the scene.
        if (_firstSceneLoadStarted)
            return;
        _firstSceneLoadStarted = true;
        var mainScene = new SceneData
        {
            PreviousSceneIndex = GameScene.SplashSceneIndex,
            SceneIndex = GameScene.MainSceneIndex,
            EventIndex = -1,
        };
        Master.LoadingScreenController.StartSceneLoading(mainScene, appOpen: true);
    }
}
