/*
 * Joins the board screen's buttons to their handlers when BoardScreenService starts and calls
 * Initialize. Energy and coins are handled here and open a popup unless the top bar's buttons are
 * disabled, while gems, home and inventory go to BoardButtonActions.
 */
namespace RibbonRoom;

/// <summary>The views of the board screen, and the buttons of its top bar and bottom row.</summary>
public partial class BoardScreenView : GameComponent
{
    public Button HomeButton = null!;
    public InventoryButton InventoryButton = null!;
    public BoosterTray BoosterTray = null!;
    public BoosterTargetPopup BoosterTargetPopup = null!;
    public Node TaskStripArea = null!;
    public TaskStripController TaskStrip = null!;
    public Node BottomPanel = null!;
    public Node BoardArea = null!;
    public BoardTopBarProvider TopBarProvider = null!;

    public Button EnergyButton => TopBar.EnergyButton;
    public Button CoinButton => TopBar.CoinButton;
    public Button GemButton => TopBar.GemButton;

    /// <summary>
    /// Read anew at each access, so Initialize subscribes to the buttons of the bar that is active
    /// at that moment.
    /// </summary>
    private BoardTopBar TopBar => TopBarProvider.ActiveTopBar;

    /// <summary>
    /// Call it once: the handlers are added, not replaced, so a second call would make each click
    /// count twice.
    /// </summary>
    public void Initialize(BoardButtonActions buttonActions)
    {
        EnergyButton.Clicked += OnEnergyClicked;
        CoinButton.Clicked += OnCoinsClicked;
        GemButton.Clicked += buttonActions.OnGemCounterClicked;
        HomeButton.Clicked += buttonActions.OpenHomeScreen;
        InventoryButton.Button.Clicked += buttonActions.OnInventoryClicked;
    }

    private static void OnEnergyClicked()
    {
        if (!TopBarController.AreTopBarButtonsDisabled)
            EnergyPopup.Open();
    }

    private static void OnCoinsClicked()
    {
        if (!TopBarController.AreTopBarButtonsDisabled)
            EarnCoinsPopup.Open();
    }
}
