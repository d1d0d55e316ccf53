/*
 * Passes on the buttons and nodes of the home screen, so that callers need not know the bars they
 * belong to. OnStart connects the counter buttons to HomeCounterClickHandlers and then announces
 * the scene with MainSceneOpened. BoardInitialized supplies MakeoverData, which decides whether a
 * next character can be introduced.
 */
namespace RibbonRoom;

/// <summary>Gives other classes access to the parts of the home screen, and opens the screen for visits to characters.</summary>
public partial class HomeScreenService : GameComponent, IEventReceiver<BoardEvents.BoardInitialized>
{
    public ScreenSpaceRoot HomeCanvas = null!;
    public HomeUIController HomeUIController = null!;
    public HomeCharacterScene CharacterScene = null!;
    public MakeoverTaskSequence MakeoverTaskSequence = null!;

    /// <summary>The canvas in front of the home screen.</summary>
    public Node CharacterVisitScreenParent = null!;

    /// <summary>
    /// Null until BoardInitialized arrives.
    /// </summary>
    public MakeoverData? MakeoverData { get; private set; }
    public Button CoinButton => TopBar.CoinButton;
    public Button GemButton => TopBar.GemButton;
    public Button EnergyButton => TopBar.EnergyButton;
    public Button PlayButton => BottomBar.PlayButtonView.PlayButton;
    public Node CoinCounter => TopBar.CoinPanel;
    public Node MakeoverButtonNode => BottomBar.MakeoverButton.Node;
    public Node PlayButtonNode => HomeUIController.PlayButtonNode;

    private HomeTopBar TopBar => HomeUIController.TopBar;
    private HomeBottomBar BottomBar => HomeUIController.BottomBar;
    private static GameRoot GameRoot => GameRoot.Instance;

    protected override void OnStart()
    {
        base.OnStart();
        CoinButton.Clicked += HomeCounterClickHandlers.OnCoinCounterClicked;
        GemButton.Clicked += HomeCounterClickHandlers.OnGemCounterClicked;
        EnergyButton.Clicked += HomeCounterClickHandlers.OnEnergyCounterClicked;
        // Raised last, so receivers that run at once find the counter buttons already connected.
        EventBus<HomeScreenEvents.MainSceneOpened>.Raise(new());
    }

    public void OnEvent(BoardEvents.BoardInitialized e) => MakeoverData = e.BoardData.MakeoverData;

    /// <summary>
    /// The last call decides the state, as requests aren't counted. The reason only goes into the
    /// log.
    /// </summary>
    public void SetPlayButtonEnabled(bool isEnabled, string reason)
    {
        PlayButton.Interactable = isEnabled;
        var state = isEnabled ? "enabled." : "disabled.";
        LogManager.LogAlways($"Meta play button {state} Trigger: {reason}. Time: {Device.ProgramUptimeSeconds:0.###}");
    }

    /// <summary>Opens the popup that introduces the next character after a makeover is complete.</summary>
    public void OpenNewCharacterPopupWhenIdle()
    {
        // With MetaLevel 3 this looks for character 4. If there is none, or no board data yet, no
        // popup is queued.
        if (MakeoverData?.FindCharacter(CurrentGame.Player!.Meta.MetaLevel + 1) != null)
            PopupManager.OpenWhenIdle<NewCharacterPopup>(NewCharacterPopup.Open);
    }
}
