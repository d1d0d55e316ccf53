/*
 * Connects the home screen's buttons and keeps the play button in step with the player's level.
 * OnCreate stores the resting positions that later slides return to. An initialized board
 * registers the play button as a target for reward flights and refreshes it, and a finished
 * level-up refreshes it again. The coin counter can also be lifted above popups and lowered after
 * they close.
 */
namespace RibbonRoom;

/// <summary>The layout of the home screen: the top bar, the icons, and the two large buttons for the board and the makeover.</summary>
public partial class HomeUIController
    : GameComponent,
        IEventReceiver<BoardEvents.BoardInitialized>,
        IEventReceiver<CustomerTaskEvents.PlayerOrEventLevelUpFinished>
{
    /// <summary>
    /// Length of one half of the pulse, so the whole pulse takes 0.08 seconds.
    /// </summary>
    private const float PlayButtonPulseSeconds = 0.04f;

    public HomeIcons Icons = null!;
    public HomeBottomBar BottomBar = null!;
    public HomeTopBar TopBar = null!;
    public Button ItemCollectionButton = null!;

    private Tween? _playButtonPulseTween;
    private bool _isCoinCounterAbovePopups;

    public Node PlayButtonParent => PlayButtonView.ButtonParent;
    public Node PlayButtonNode => PlayButtonView.ButtonNode;
    public Node ShopButtonNode => TopBar.GetShopButtonNode();
    public MakeoverTaskButton MakeoverButton => BottomBar.MakeoverButton;

    private PlayButtonView PlayButtonView => BottomBar.PlayButtonView;
    /// <summary>
    /// Needs a current player; reading it earlier throws.
    /// </summary>
    private static UserEntity User => CurrentGame.Player!.User;

    protected override void OnCreate()
    {
        base.OnCreate();
        ItemCollectionButton.Clicked += () => PopupManager.Open<ItemCollectionPopup>(popup => popup.Initialize());
        CacheDefaultUIPositions();
    }

    public void OnEvent(BoardEvents.BoardInitialized e)
    {
        // Set before the refresh, so that rewards can find the button as soon as the board is
        // ready.
        CurrentGame.RewardFlights.FlightTargets.HomePlayButton = PlayButtonNode;
        UpdateUI();
    }

    public void OnEvent(CustomerTaskEvents.PlayerOrEventLevelUpFinished e) => UpdateUI();

    /// <summary>Animates the play button after a reward has landed on it.</summary>
    public void PulsePlayButton()
    {
        // Rewards that land in quick succession share the running pulse instead of starting a
        // second one on the same scale.
        if (_playButtonPulseTween is { IsRunning: true })
            return;
        var button = PlayButtonNode;
        // Stretches the button to 105% width and 95% height, then returns it to scale 1.
        _playButtonPulseTween = Tween
            .CreateSequence(button)
            .Append(button.ScaleTo(new Vector2(1.05f, 0.95f), PlayButtonPulseSeconds).SetEase(Ease.InBack))
            .Append(button.ScaleTo(1, PlayButtonPulseSeconds).SetEase(Ease.OutBack));
    }

    public void SetCoinCounterAbovePopups(bool isAbovePopups)
    {
        _isCoinCounterAbovePopups = isAbovePopups;
        TopBar.CoinButton.Enabled = !isAbovePopups;
        // The counter rises at once but sinks only after the popup's closing animation, or it
        // would drop behind a popup that is still visible.
        if (isAbovePopups)
            UpdateCoinCounterLayer();
        else
            Tween.CallAfter(PopupCloseAnimation.DurationSeconds, UpdateCoinCounterLayer, Node);
    }

    /// <summary>
    /// Reads the field when it runs, not when it was scheduled. If the counter is raised again
    /// during the delay, the late call leaves it on top.
    /// </summary>
    private void UpdateCoinCounterLayer() =>
        SortingLayerManager.SetLayerAndOrder(TopBar.CoinPanel, _isCoinCounterAbovePopups ? SortingLayer.TopLayer : SortingLayer.Meta, 1);

    private void UpdateUI()
    {
        PlayButtonView.ShowPlayerLevel(User.Level);
        // Without a row for the current level, the difficulty shown before stays.
        if (XpBars.GetCurrentLevelRow(User) is { } level)
            PlayButtonView.ShowDifficultyOfPlayerLevel(level.LevelType);
    }
}
