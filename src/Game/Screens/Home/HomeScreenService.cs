namespace RibbonRoom;

/// <summary>The others' way to the parts of the home screen; it also opens the character's edit screen.</summary>
public partial class HomeScreenService
    : SceneService<HomeScreenService>,
        IEventReceiver<BoardEvent.InitializeBoard>,
        IEventReceiver<MetaEvent.RevealContinueClicked>
{
    public ScreenSpace MetaCanvas = null!;
    public HomeUIController HomeUIController = null!;

    public MetaData? MetaData { get; private set; }
    public Node? MetaEditParent => ServiceLocator.Instance.Find<MetaOverlayCanvasController>()?.Node;
    public Button CoinBackground => TopBar.CoinButton;
    public Button GemBackgound => TopBar.GemButton;
    public Button EnergyBackground => TopBar.EnergyButton;
    public Button PlayButton => BottomBar.PlayButtonView.PlayButton;
    public Node MetaCoinBackground => TopBar.CoinBackground;
    public Node MetaTasksButton => BottomBar.MetaTaskButtonController.Node;
    public Node MetaPlayButton => HomeUIController.PlayButtonRectTransform;
    public Node? OptionGroupPanel => HomeUIController.OptionGroupPanel;
    public Node? MetaOptionPanel => HomeUIController.MetaOptionPanel;
    public Node MainScreenCharacterArea => HomeUIController.MainScreenCharacterArea;

    private MetaCollectableController TopBar => HomeUIController.MetaCollectableController;
    private HomeUIBottomViewController BottomBar => HomeUIController.HomeUIBottomViewController;
    private static MasterController Master => MasterController.Instance;

    protected override void OnStart()
    {
        base.OnStart();
        CoinBackground.Clicked += MetaButtonUIManager.OnClickCoinBackground;
        GemBackgound.Clicked += MetaButtonUIManager.OnClickGemBackground;
        EnergyBackground.Clicked += MetaButtonUIManager.OnClickEnergyBackground;
        EventBus<MetaEvent.MainSceneOpened>.Raise(new());
    }

    public void OnEvent(BoardEvent.InitializeBoard e) => MetaData = e.MetaData;

    public void TogglePlayButton(bool enable, string trigger)
    {
        PlayButton.Interactable = enable;
        var state = enable ? "enabled." : "disabled.";
        LogManager.LogToAll($"Meta play button {state} Trigger: {trigger}. Time: {Device.Uptime:0.###}");
    }

    public void CloseCharacterEdit(Node screen)
    {
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        ScreenInput.BeginScreenChange();
        Master.LoadingScreenController.CloseAndOpen(screen.Destroy, () => ScreenInput.EndScreenChange()).Forget();
    }

    /// <summary>Goes to see a friend whose makeover is done. The curtain opens once she has arrived.</summary>
    public void Visit(int metaLevel)
    {
        SoundRaiser.Raise(SoundController.Sounds.LoadingScreen);
        Master
            .LoadingScreenController.Close(() =>
            {
                HomeUIController.HideMenuBar();
                OpenCharacterEdit(metaLevel);
            })
            .Forget();
    }

    /// <summary>The friend has been admired. The next one knocks once the rewards have landed.</summary>
    public void EndReveal()
    {
        if (MetaData?.GetMetaCharacter(CurrentGame.Player!.Meta.MetaLevel + 1) != null)
            PopupManager.OpenLater<NewCharacterPopup>(NewCharacterPopup.Open);
    }

    public void OnEvent(MetaEvent.RevealContinueClicked e)
    {
        CurrentGame.Home?.TaskButton.UpdateUI();
        MetaTasksPopup.Open(opensChest: true);
    }

    private void OpenCharacterEdit(int metaLevel)
    {
        PopupManager.Close<CharacterScreenController>(isSilent: true);
        Views
            .Create<CharacterEditScreenController>("CharacterEditScreen", MetaEditParent)
            .Initialize(CurrentGame.Player!, MetaData!, metaLevel)
            .Forget();
    }
}

/// <summary>Marks the canvas above the home screen on which the character's edit screen opens.</summary>
public class MetaOverlayCanvasController : SceneService<MetaOverlayCanvasController>;
