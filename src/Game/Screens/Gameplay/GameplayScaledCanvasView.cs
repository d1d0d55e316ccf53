/*
 * Exposes the parts of the scaled canvas and connects its five buttons. Energy and coins open
 * their popups from here, whereas gems, home and inventory go through the button manager.
 */
namespace RibbonRoom;

/// <summary>The parts of the board screen that others point at, and the buttons of its top bar and bottom row.</summary>
public partial class GameplayScaledCanvasView : SceneService<GameplayScaledCanvasView>
{
    public Button HomeButton = null!;
    public Button InventoryButton = null!;
    public BoosterListController BoosterListController = null!;
    public BoosterActivePopup BoosterActivePopup = null!;
    public Node ScrollableTaskArea = null!;
    public Node BottomPanelSubparentTransform = null!;
    public Node BoardArea = null!;
    public UserInfoController UserInfoController = null!;

    /// <summary>
    /// These three resolve through the top bar active at the moment of access, so
    /// UserInfoController must be set before Initialize subscribes to them.
    /// </summary>
    public Button EnergyBackground => TopBar.EnergyButton;
    public Button CoinBackground => TopBar.CoinButton;
    public Button GemBackground => TopBar.GemButton;

    private GameplayCollectableController TopBar => UserInfoController.ActiveCollectableController;

    /// <summary>
    /// Meant to run once, since every call subscribes again.
    /// </summary>
    public void Initialize(GameplayButtonUIManager buttons)
    {
        EnergyBackground.Clicked += OnClickEnergyBackground;
        CoinBackground.Clicked += OnClickCoinBackground;
        GemBackground.Clicked += buttons.ClickGem;
        HomeButton.Clicked += buttons.OpenMetaScreen;
        InventoryButton.Clicked += buttons.InventoryClicked;
    }

    private static void OnClickEnergyBackground()
    {
        // While the bar is lifted for browsing, a tap on it does nothing; the coin handler keeps
        // the same rule.
        if (!BaseCollectableController.IsLiftedForBrowsing)
            EnergyPopup.Open();
    }

    private static void OnClickCoinBackground()
    {
        if (!BaseCollectableController.IsLiftedForBrowsing)
            EarnCoinsPopup.Open();
    }
}
