namespace RibbonRoom;

/// <summary>The others' way to the parts of the home screen; it also opens the character's edit screen.</summary>
public partial class HomeScreenService
    : SceneService<HomeScreenService>,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<MetaEvents.RevealSceneContinueClicked>
{
    public ScreenSpace HomeCanvas = null!;
    public HomeUIController HomeUIController = null!;

    public MetaData? MetaData { get; private set; }
    public Node? CharacterVisitParent => ServiceLocator.Instance.Find<HomeOverlayCanvas>()?.Node;
    public Button CoinButton => TopBar.CoinButton;
    public Button GemButton => TopBar.GemButton;
    public Button EnergyButton => TopBar.EnergyButton;
    public Button PlayButton => BottomBar.PlayButtonView.PlayButton;
    public Node CoinCounter => TopBar.CoinPanel;
    public Node MakeoverButtonNode => BottomBar.MakeoverButton.Node;
    public Node PlayButtonNode => HomeUIController.PlayButtonNode;
    public Node? EditTaskPanel => HomeUIController.EditTaskPanel;
    public Node? OptionPanel => HomeUIController.OptionPanel;
    public Node CharacterArea => HomeUIController.CharacterArea;

    private HomeTopBar TopBar => HomeUIController.TopBar;
    private HomeBottomBar BottomBar => HomeUIController.BottomBar;
    private static MasterController MasterController => MasterController.Instance;

    protected override void OnStart()
    {
        base.OnStart();
        CoinButton.Clicked += HomeCounterActions.OnCoinCounterClicked;
        GemButton.Clicked += HomeCounterActions.OnGemCounterClicked;
        EnergyButton.Clicked += HomeCounterActions.OnEnergyCounterClicked;
        EventBus<MetaEvents.MainSceneOpened>.Raise(new());
    }

    public void OnEvent(BoardEvents.BoardInitialized e) => MetaData = e.MetaData;

    public void SetPlayButtonEnabled(bool isEnabled, string reason)
    {
        PlayButton.Interactable = isEnabled;
        var state = isEnabled ? "enabled." : "disabled.";
        LogManager.LogAlways($"Meta play button {state} Trigger: {reason}. Time: {Device.ProgramUptime:0.###}");
    }

    public void CloseCharacterVisit(Node visitScreen)
    {
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        ScreenInput.StartScreenChange();
        MasterController
            .LoadingScreenController.CoverAndUncoverScreen(visitScreen.Destroy, () => ScreenInput.EndScreenChange())
            .FireAndForget();
    }

    /// <summary>Goes to see a friend whose makeover is done. The curtain opens once she has arrived.</summary>
    public void VisitCharacter(int characterLevel)
    {
        SoundEffects.Play(SoundController.Sounds.LoadingScreen);
        MasterController
            .LoadingScreenController.CoverScreen(() =>
            {
                HomeUIController.HideBottomBar();
                OpenVisitScreen(characterLevel);
            })
            .FireAndForget();
    }

    /// <summary>The friend has been admired. The next one knocks once the rewards have landed.</summary>
    public void ShowNextCharacterAfterReveal()
    {
        if (MetaData?.FindCharacter(CurrentGame.Player!.Meta.MetaLevel + 1) != null)
            PopupManager.OpenWhenIdle<NewCharacterPopup>(NewCharacterPopup.Open);
    }

    public void OnEvent(MetaEvents.RevealSceneContinueClicked e)
    {
        CurrentGame.Home?.MakeoverButton.UpdateUI();
        MetaTasksPopup.Open(opensMakeoverChest: true);
    }

    private void OpenVisitScreen(int characterLevel)
    {
        PopupManager.Close<CharacterCollectionPopup>(isSilent: true);
        Views
            .Create<CharacterVisitScreen>("CharacterEditScreen", CharacterVisitParent)
            .Initialize(CurrentGame.Player!, MetaData!, characterLevel)
            .FireAndForget();
    }
}

/// <summary>Marks the canvas above the home screen on which the character's edit screen opens.</summary>
public class HomeOverlayCanvas : SceneService<HomeOverlayCanvas>;
